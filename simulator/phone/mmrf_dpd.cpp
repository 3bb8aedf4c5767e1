// Pre-distortion up to V5. Every calibration succeeds, and a read gets what was written.
#include "simulator/phone/mmrf_by_path.h"

namespace simulator::mmrf {
namespace {

bool IsLte(std::uint16_t rat_idx) { return rat_idx & (MMRF_RAT_LTE | MMRF_RAT_LTE_2); }
bool IsWcdma(std::uint16_t rat_idx) { return !IsLte(rat_idx) && rat_idx & MMRF_RAT_WCDMA; }

// --- V1

constexpr Shelf kDpd{"DPD", sizeof(MMRfTestDPDFacIO)};
constexpr Shelf kCim3{"CIM3", sizeof(MMRfTestCIM3FacIO)};
constexpr Shelf kProfile{"PA profile", sizeof(MMRfTestDPDPaProfileFacParam)};

void TellLutConfig(Call& call) {
  Echo<&Asked::getLutConfigParam, &Told::get_lut_config_rpt>(call);
  call.reply = call.asked.getLutConfigParam.lut_type == MMRF_LUT_DPD
                   ? Raw(MMRfDpdLutConfig{8, 8, {}, {{1, 15}}, {4095, 0, 2047, -2048}, {}})
                   : Raw(MMRfCim3LutConfig{60, 8, {}, {{1, 15}}, {2047, -2048}, {}});
}

// --- With the power amplifier

struct Shelves {
  Shelf lte, wcdma;
};
constexpr Shelves kV2{ByRoute<MMRfTestCmdSetLteDpdPaAndDpdFacCalAllOneRoute>("LTE DPD V2"),
                      ByBand<MMRfTestCmdSetWcdmaDpdPaAndDpdFacCalAllOneBand>("WCDMA DPD V2")};
constexpr Shelves kV3{ByRoute<ERfTestCmdSetDpdPaAndDpdFacCalAllOneRouteV3>("LTE DPD V3"),
                      ByBand<URfTestCmdSetDpdPaAndDpdFacCalAllOneBandV3>("WCDMA DPD V3")};
constexpr Shelves kV5{ByRoute<ERfTestCmdSetDpdPaAndDpdFacCalAllOneRouteV5>("LTE DPD V5"),
                      kV3.wcdma};
constexpr Shelf kC2k{"C2K DPD", sizeof(C2kTestCmdSetDpdPaAndDpdFacCalAllOneBandV3)};

void StartV2(Call& call) {
  call.told.startDpdPaAndDpdFacCal = {call.asked.startDpdPaAndDpdFacCal.rat_idx, {1}};
}

// That of V5 too, whose request begins alike.
void StartV3(Call& call) {
  auto& told = call.told.startDpdPaAndDpdFacCalV3;
  told.rat_idx = call.asked.startDpdPaAndDpdFacCalV3.rat_idx;
  (told.rat_idx == MMRF_RAT_C2K ? told.mm_dpd_cnf.c2k_dpd_status.status
                                : told.mm_dpd_cnf.lte_dpd_status.status) = 1;
}

// "All" and "partial" alike: the size of a record follows from their count.
template <const Shelves& kShelves, auto kAsked, auto kTold>
void SetRecords(Call& call) {
  const auto& [rat_idx, info] = call.asked.*kAsked;
  auto& told = call.told.*kTold;
  told.rat_idx = rat_idx;
  if constexpr (requires { info.c2k_dpd_req; }) {
    if (rat_idx == MMRF_RAT_C2K) {
      const auto bands = First(info.c2k_dpd_req.bandClass, info.c2k_dpd_req.num_of_band);
      for (std::size_t i = 0; i < bands.size(); ++i) {
        const std::size_t size = call.data.size() / bands.size();
        kC2k.Put(call.phone, Raw(bands[i]), Part(call.data, i * size, size));
      }
      told.mm_dpd_cnf.c2k_dpd_cnf = {info.c2k_dpd_req.num_of_band, 1};
      return;
    }
  }
  // The arms of LTE and WCDMA both begin with count and status.
  const std::uint16_t count = info.wcdma_dpd_req.num_of_band;
  if (count != 0 && count <= call.data.size()) {
    (IsLte(rat_idx) ? kShelves.lte : kShelves.wcdma).PutAll(call, call.data.size() / count);
  }
  told.mm_dpd_cnf.lte_dpd_cnf = {count, 1, {}};
  if (IsLte(rat_idx)) AllGood(told.mm_dpd_cnf.lte_dpd_cnf.route_status);
}

void GetV2(Call& call) {
  const auto& [rat_idx, req] = call.asked.getDpdPaAndDpdFacCalAll;
  const std::uint8_t count =
      IsLte(rat_idx)
          ? kV2.lte.GetAll(call, req.lte_dpd_req.route_info, req.lte_dpd_req.route_num)
          : kV2.wcdma.GetAll(call, req.wcdma_dpd_req.rf_band, req.wcdma_dpd_req.num_of_band);
  call.told.getDpdPaAndDpdFacCalAll = {rat_idx, {{count, 1}}};
}

template <class Request>
std::uint8_t GetRecords(Call& call, const Shelves& shelves, const Request& asked) {
  const auto& [rat_idx, req] = asked;
  return IsLte(rat_idx) ? shelves.lte.GetAll(call, req.lte_dpd_req.route_info,
                                             req.lte_dpd_req.num_of_route_and_ps)
                        : shelves.wcdma.GetAll(call, req.wcdma_dpd_req.band_num,
                                               req.wcdma_dpd_req.num_of_band);
}

void GetV3(Call& call) {
  const auto& asked = call.asked.getDpdPaAndDpdFacCalAllV3;
  auto& told = call.told.getDpdPaAndDpdFacCalAllV3;
  told.rat_idx = asked.rat_idx;
  if (asked.rat_idx == MMRF_RAT_C2K) {
    const auto& c2k = asked.mm_dpd_req.c2k_dpd_req;
    told.mm_dpd_cnf.c2k_dpd_cnf = {kC2k.GetAll(call, c2k.bandClass, c2k.num_of_band), 1};
  } else {
    told.mm_dpd_cnf.lte_dpd_cnf = {GetRecords(call, kV3, asked), 1};
  }
}

void GetV5(Call& call) {
  const auto& asked = call.asked.getDpdPaAndDpdFacCalAllV5;
  call.told.getDpdPaAndDpdFacCalAllV5 = {asked.rat_idx, {{1, GetRecords(call, kV5, asked)}}};
}

// --- The path delay. A search finds the delays of the last setting. The messages of V2 are laid
// out as those of V3.

std::string& DelaySetting(Phone& phone, std::uint16_t rat_idx) {
  return phone.mmrf_data[IsLte(rat_idx)     ? "LTE delay"
                         : IsWcdma(rat_idx) ? "WCDMA delay"
                                            : "C2K delay"];
}

void CheckDelay(Call& call) {
  Echo<&Asked::dpd_path_delay_check_dim, &Told::dpd_path_delay_check_rpt>(call);
  call.reply.resize(sizeof(MMRfTestResultDpdPathDelayCheckResult));
}

void SetDelays(Call& call) {
  const auto& [rat_idx, req] = call.asked.set_dpd_delay_req;
  auto& told = call.told.set_dpd_delay_cnf;
  told.rat_idx = rat_idx;
  DelaySetting(call.phone, rat_idx) = call.data;
  if (IsLte(rat_idx) || IsWcdma(rat_idx)) {
    told.mm_dpd_delay_cnf.lte_dpd_delay_cnf = {req.lte_dpd_delay_req.route_num, 1, {}};
    AllGood(told.mm_dpd_delay_cnf.lte_dpd_delay_cnf.route_status);
  } else {
    told.mm_dpd_delay_cnf.c2k_dpd_delay_cnf = {req.c2k_dpd_delay_req.band_num, 1};
  }
}

void SearchDelays(Call& call) {
  call.told.start_dpd_delay_cnf = {call.asked.start_dpd_delay_req.rat_idx, {MMRF_DPD_DELAY_VALID}};
}

// The entries of the setting, which has the frequencies between route and delays.
template <class Entry>
std::uint16_t TellDelays(Call& call, std::string_view setting, std::size_t wanted) {
  std::uint16_t count = 0;
  for (; count < std::min(wanted, setting.size() / sizeof(Entry)); ++count) {
    const auto entry = RecordAt<Entry>(setting, count * sizeof(Entry));
    call.reply += Raw(entry).erase(offsetof(Entry, subband_freq), sizeof entry.subband_freq);
  }
  return count;
}

void GetDelays(Call& call) {
  const auto& [rat_idx, req] = call.asked.get_dpd_delay_req;
  const std::string& setting = DelaySetting(call.phone, rat_idx);
  call.told.get_dpd_delay_cnf.rat_idx = rat_idx;
  auto& told = call.told.get_dpd_delay_cnf.mm_dpd_delay_cnf;
  if (IsLte(rat_idx)) {
    told.lte_dpd_delay_cnf = {TellDelays<MMRfTestCmdSetLteDpdPathDelaySearchRouteInfoV2>(
                                  call, setting, req.lte_dpd_delay_req.route_num),
                              1};
  } else if (IsWcdma(rat_idx)) {
    told.wcdma_dpd_delay_cnf = {TellDelays<MMRfTestCmdSetWcdmaDpdPathDelaySearchBandInfoV2>(
                                    call, setting, req.wcdma_dpd_delay_req.band_num),
                                1};
  } else {
    told.c2k_dpd_delay_cnf = {req.c2k_dpd_delay_req.band_num, 1};
    call.reply = Part(setting, 0, req.c2k_dpd_delay_req.band_num * sizeof(MMRfC2kDpdDelayOfBand));
  }
}

constexpr Command kCommands[] = {
    {MMRF_TEST_CMD_START_DPD_FAC_CAL,
     ByPath<Echo<&Asked::dpd_fac_start_dim, &Told::dpd_start_fac_rpt>>},
    {MMRF_TEST_CMD_GET_DPD_FAC_RESULT,
     ByPath<GetTable<kDpd, &Asked::dpd_fac_set_get_dim, &Told::dpd_get_fac_rpt>>},
    {MMRF_TEST_CMD_SET_DPD_FAC_RESULT,
     ByPath<SetTable<kDpd, &Asked::dpd_fac_set_get_dim, &Told::dpd_set_fac_rpt>>},
    {MMRF_TEST_CMD_DPD_FAC_EN_DIS, ByPath<Echo<&Asked::dpd_fac_en_dis, &Told::dpd_en_dis_rpt>>},
    {MMRF_TEST_CMD_START_CIM3_FAC_CAL,
     ByPath<Echo<&Asked::cim3_fac_start_dim, &Told::cim3_start_fac_rpt>>},
    {MMRF_TEST_CMD_GET_CIM3_FAC_RESULT,
     ByPath<GetTable<kCim3, &Asked::cim3_fac_set_get_dim, &Told::cim3_get_fac_rpt>>},
    {MMRF_TEST_CMD_SET_CIM3_FAC_RESULT,
     ByPath<SetTable<kCim3, &Asked::cim3_fac_set_get_dim, &Told::cim3_set_fac_rpt>>},
    {MMRF_TEST_CMD_CIM3_FAC_EN_DIS, ByPath<Echo<&Asked::cim3_fac_en_dis, &Told::cim3_en_dis_rpt>>},
    {MMRF_TEST_CMD_START_DPD_PA_PROFILE_FAC_CAL,
     ByPath<Echo<&Asked::dpd_pa_profile_fac_start_dim, &Told::dpd_pa_profile_start_fac_rpt>>},
    {MMRF_TEST_CMD_GET_DPD_PA_PROFILE_FAC_RESULT,
     ByPath<GetTable<kProfile, &Asked::dpd_pa_profile_fac_set_get_dim,
                     &Told::dpd_pa_profile_get_fac_rpt>>},
    {MMRF_TEST_CMD_SET_DPD_PA_PROFILE_FAC_RESULT,
     ByPath<SetTable<kProfile, &Asked::dpd_pa_profile_fac_set_get_dim,
                     &Told::dpd_pa_profile_set_fac_rpt>>},
    {MMRF_TEST_CMD_GET_DPD_CIM3_LUT_CONFIG, ByPath<TellLutConfig>},

    {MMRF_TEST_CMD_START_DPD_PA_AND_DPD_FAC_CAL_V2, ByPath<StartV2>},
    {MMRF_TEST_CMD_GET_DPD_PA_AND_DPD_FAC_CAL_ALL_V2, ByPath<GetV2>},
    {MMRF_TEST_CMD_SET_DPD_PA_AND_DPD_FAC_CAL_ALL_V2,
     ByPath<SetRecords<kV2, &Asked::setDpdPaAndDpdFacCalAll, &Told::setDpdPaAndDpdFacCalAll>>},
    {MMRF_TEST_CMD_SET_DPD_PA_AND_DPD_FAC_CAL_PARTIAL_V2,
     ByPath<
         SetRecords<kV2, &Asked::setDpdPaAndDpdFacCalPartial, &Told::setDpdPaAndDpdFacCalPartial>>},
    {MMRF_TEST_CMD_START_DPD_FAC_CAL_V3, ByPath<StartV3>},
    {MMRF_TEST_CMD_GET_DPD_FAC_CAL_ALL_V3, ByPath<GetV3>},
    {MMRF_TEST_CMD_SET_DPD_FAC_CAL_ALL_V3,
     ByPath<SetRecords<kV3, &Asked::setDpdPaAndDpdFacCalAllV3, &Told::setDpdPaAndDpdFacCalAllV3>>},
    {MMRF_TEST_CMD_SET_DPD_FAC_CAL_PARTIAL_V3,
     ByPath<SetRecords<kV3, &Asked::setDpdPaAndDpdFacCalPartialV3,
                       &Told::setDpdPaAndDpdFacCalPartialV3>>},
    {MMRF_TEST_CMD_START_DPD_FAC_CAL_V5, ByPath<StartV3>},
    {MMRF_TEST_CMD_GET_DPD_FAC_CAL_ALL_V5, ByPath<GetV5>},
    {MMRF_TEST_CMD_SET_DPD_FAC_CAL_ALL_V5,
     ByPath<SetRecords<kV5, &Asked::setDpdPaAndDpdFacCalAllV5, &Told::setDpdPaAndDpdFacCalAllV5>>},
    {MMRF_TEST_CMD_SET_DPD_FAC_CAL_PARTIAL_V5,
     ByPath<SetRecords<kV5, &Asked::setDpdPaAndDpdFacCalPartialV5,
                       &Told::setDpdPaAndDpdFacCalPartialV5>>},

    {MMRF_TEST_CMD_CHECK_DPD_PATH_DELAY_SEARCH, ByPath<CheckDelay>},
    {MMRF_TEST_CMD_START_DPD_PATH_DELAY_SEARCH,
     ByPath<Echo<&Asked::dpd_path_delay_start_dim, &Told::dpd_path_delay_start_rpt>>},
    {MMRF_TEST_CMD_SET_DPD_PATH_DELAY_SEARCH_V2, ByPath<SetDelays>},
    {MMRF_TEST_CMD_START_DPD_PATH_DELAY_SEARCH_V2, ByPath<SearchDelays>},
    {MMRF_TEST_CMD_GET_DPD_PATH_DELAY_SEARCH_V2, ByPath<GetDelays>},
    {MMRF_TEST_CMD_SET_DPD_PATH_DELAY_SEARCH_V3, ByPath<SetDelays>},
    {MMRF_TEST_CMD_START_DPD_PATH_DELAY_SEARCH_V3, ByPath<SearchDelays>},
    {MMRF_TEST_CMD_GET_DPD_PATH_DELAY_SEARCH_V3, ByPath<GetDelays>},
};

}  // namespace

std::span<const Command> DpdCommands() { return kCommands; }

}  // namespace simulator::mmrf
