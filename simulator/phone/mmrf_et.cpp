// Envelope tracking up to V5. Every calibration succeeds, and a read gets what was written.
#include "simulator/phone/mmrf_by_path.h"

namespace simulator::mmrf {
namespace {

constexpr Shelf kV1{"ET", sizeof(MMRfTestCmdEtCalResult)};
constexpr Shelf kV2 = ByRoute<MMRfTestCmdEtCalResultV2>("ET V2");
constexpr Shelf kV3 = ByRoute<ERfTestSetGetEtFacCalResultOneRouteV3>("ET V3");
constexpr Shelf kV5 = ByRoute<ERfTestEtOneRouteAllDataV5>("ET V5");
constexpr Shelf kPartialV5 = ByRoute<ERfTestEtOneRoutePartialDataV5>(kV5.name);

// For a report that begins with its status.
template <class Table>
void GoodTable(Phone& phone, const Message& request, Message* answer) {
  GoodStatus(phone, request, answer);
  answer->SetPayload(std::string(sizeof(Table), '\0'));
}

// The answers of V3 and V5 that have the status behind the radio.
void GoodForRadio(Call& call) {
  call.told.startEtCalV5 = {call.asked.startEtFacCalV5.rat_idx, {{1, 0, 0, 0}}};
}

template <class Table>
void TableForRadio(Call& call) {
  GoodForRadio(call);
  call.reply.resize(sizeof(Table));
}

void GetV2(Call& call) {
  const auto& asked = call.asked.et_cal_get_dim_v2;
  call.told.et_get_fac_rpt_v2 = {1, kV2.GetAll(call, asked.route_info, asked.route_num)};
}

void SetV2(Call& call) {
  kV2.PutAll(call);
  call.told.et_set_fac_rpt_v2 = {call.asked.et_cal_set_dim_v2.route_num, 1, {}};
  AllGood(call.told.et_set_fac_rpt_v2.route_status);
}

template <const Shelf& kShelf, auto kAsked, auto kTold>
void SetRoutes(Call& call) {
  const auto& [rat_idx, info] = call.asked.*kAsked;
  kShelf.PutAll(call);
  call.told.*kTold = {rat_idx, {{info.lte_set_req_info.route_num, {}}}};
  AllGood((call.told.*kTold).set_cnf_info.lte_set_cnf_info.route_status);
}

void GetV3(Call& call) {
  const auto& [rat_idx, info] = call.asked.getEtFacCalResultV3;
  const auto& [count, routes] = info.lte_get_req_info;
  call.told.getEtFacCalResultV3 = {rat_idx, {{kV3.GetAll(call, routes, count), 1}}};
}

void GetV5(Call& call) {
  const auto& [is_get_all, rat_idx, info] = call.asked.getEtCalResultV5;
  const auto& [count, routes] = info.get_partial_req_info.lte_get_req_info;
  const Shelf& shelf = is_get_all ? kV5 : kPartialV5;
  call.told.getEtCalResultV5 = {is_get_all, rat_idx, {{shelf.GetAll(call, routes, count), 1}}};
}

constexpr Command kCommands[] = {
    {MMRF_TEST_CMD_START_ETCAL, ByPath<Echo<&Asked::et_cal_start_dim, &Told::et_start_fac_rpt>>},
    {MMRF_TEST_CMD_GET_ETCAL_SETTING,
     ByPath<GetTable<kV1, &Asked::et_cal_set_get_dim, &Told::et_get_fac_rpt>>},
    {MMRF_TEST_CMD_SET_ETCAL_SETTING,
     ByPath<SetTable<kV1, &Asked::et_cal_set_get_dim, &Told::et_set_fac_rpt>>},
    {MMRF_TEST_CMD_CHECK_ET_PATH_DELAY_SEARCH, GoodTable<MMRfTestResultEtPathDelayCheckResult>},
    {MMRF_TEST_CMD_START_ET_PATH_DELAY_SEARCH,
     ByPath<Echo<&Asked::et_path_delay_start_dim, &Told::et_path_delay_start_rpt>>},
    {MMRF_TEST_CMD_ET_MODE_SETTING, GoodStatus},
    {MMRF_TEST_CMD_SET_TOOL_USAGE_TO_L1,
     ByPath<Echo<&Asked::set_tool_usage_to_l1_dim, &Told::set_tool_usage_to_l1_rpt>>},

    {MMRF_TEST_CMD_START_ETCAL_V2,
     ByPath<Echo<&Asked::et_cal_start_dim_v2, &Told::et_start_fac_rpt_v2>>},
    {MMRF_TEST_CMD_GET_ETCAL_SETTING_V2, ByPath<GetV2>},
    {MMRF_TEST_CMD_SET_ETCAL_SETTING_V2, ByPath<SetV2>},
    {MMRF_TEST_CMD_CHECK_ET_PATH_DELAY_SEARCH_V2,
     GoodTable<MMRfTestResultEtPathDelayCheckResultV2>},
    {MMRF_TEST_CMD_CHECK_ET_PATH_DELAY_SEARCH_EX_V2,
     GoodTable<MMRfTestResultEtPathDelayCheckResultExV2>},
    {MMRF_TEST_CMD_START_ET_PATH_DELAY_SEARCH_V2,
     ByPath<Echo<&Asked::et_path_delay_start_dim_v2, &Told::et_path_delay_start_rpt_v2>>},
    {MMRF_TEST_CMD_ET_PA_GAIN_ADJUST, GoodStatus},

    {MMRF_TEST_CMD_ET_START_PA_PARAMETER_SEARCH, GoodStatus},
    {MMRF_TEST_CMD_START_ET_FAC_CAL_V3, ByPath<GoodForRadio>},
    {MMRF_TEST_CMD_GET_ET_CAL_RESULT_V3, ByPath<GetV3>},
    {MMRF_TEST_CMD_SET_ET_CAL_RESULT_V3,
     ByPath<SetRoutes<kV3, &Asked::setEtFacCalResultV3, &Told::setEtFacCalResultV3>>},
    {MMRF_TEST_CMD_CHECK_ET_PATH_DELAY_SEARCH_V3,
     ByPath<TableForRadio<ERfTestResultGetEtPathDelayCheckResultCnfPeerV3>>},
    {MMRF_TEST_CMD_START_ET_PATH_DELAY_SEARCH_V3, ByPath<GoodForRadio>},

    {MMRF_TEST_CMD_START_ET_FAC_CAL_V5, ByPath<GoodForRadio>},
    {MMRF_TEST_CMD_GET_ET_CAL_RESULT_V5, ByPath<GetV5>},
    {MMRF_TEST_CMD_SET_ET_CAL_RESULT_V5,
     ByPath<SetRoutes<kV5, &Asked::setEtCalResultV5, &Told::setEtCalResultV5>>},
    {MMRF_TEST_CMD_CHECK_ET_PATH_DELAY_SEARCH_V5,
     ByPath<TableForRadio<ERfTestResultGetEtLabTuningRouteTestInfoCnfPeerV5>>},
};

}  // namespace

std::span<const Command> EtCommands() { return kCommands; }

}  // namespace simulator::mmrf
