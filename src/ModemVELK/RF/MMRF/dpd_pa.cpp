// The calibration of power amplifier and pre-distortion in one, V2 to V5. Each command sends or
// gets a record for each route or band of one radio.
#include <algorithm>

#include "CommonUtility/bounded.h"
#include "ModemVELK/RF/MMRF/by_path.h"

namespace {

constexpr RadioNames kRequestArms{"lte_dpd_req", "wcdma_dpd_req", "c2k_dpd_req"};
constexpr RadioNames kAnswerArms{"lte_dpd_cnf", "wcdma_dpd_cnf", "c2k_dpd_cnf"};
constexpr RadioNames kProgressArms{"lte_dpd_status", "wcdma_dpd_status", "c2k_dpd_status"};

struct Command {
  Message message;
  const char* path;
  RowLayout lte = {}, wcdma = {}, c2k = {};  // without a name the radio isn't served
  RadioNames answer_arms = kAnswerArms;
  const char* answer_path = path;

  bool Serves(Radio radio) const {
    return RadioNames{lte.struct_name, wcdma.struct_name, c2k.struct_name}.Of(radio) != nullptr;
  }
};

constexpr RowLayout kLteAllV3{"ERfTestCmdSetDpdPaAndDpdFacCalAllOneRouteV3", kUnchanged};
constexpr RowLayout kLteAllV5{"ERfTestCmdSetDpdPaAndDpdFacCalAllOneRouteV5", kUnchanged};
constexpr RowLayout kWcdmaAllV3{"URfTestCmdSetDpdPaAndDpdFacCalAllOneBandV3", kUnchanged};
constexpr RowLayout kWcdmaPartialV3{"URfTestCmdSetDpdPaAndDpdFacCalPartialOneBandV3"};
constexpr RowLayout kWcdmaChannelV3{"URfTestCmdAptRefChannelOneBandV3"};

constexpr Command kStartV2{.message = MmrfCommand(MMRF_TEST_CMD_START_DPD_PA_AND_DPD_FAC_CAL_V2,
                                                  "GetStartDpdPaAndDpdFacCalV2MessageHandler"),
                           .path = "param.startDpdPaAndDpdFacCal",
                           .lte = {"MMRfTestCmdLteAptRefChannelOneRoute"},
                           .wcdma = {"MMRfTestCmdWcdmaAptRefChannelOneBand"},
                           .answer_arms = kProgressArms};
constexpr Command kGetV2{.message = MmrfCommand(MMRF_TEST_CMD_GET_DPD_PA_AND_DPD_FAC_CAL_ALL_V2,
                                                "GetDpdPaAndDpdFacCalAllV2MessageHandler"),
                         .path = "param.getDpdPaAndDpdFacCalAll",
                         .lte = {"MMRfTestResultGetLteDpdPaAndDpdFacCalAllOneRoute"},
                         .wcdma = {"MMRfTestResultGetWcdmaDpdPaAndDpdFacCalAllOneBand"}};
constexpr Command kSetAllV2{.message = MmrfCommand(MMRF_TEST_CMD_SET_DPD_PA_AND_DPD_FAC_CAL_ALL_V2,
                                                   "GetSetDpdPaAndDpdFacCalAllV2MessageHandler"),
                            .path = "param.setDpdPaAndDpdFacCalAll",
                            .lte = {"MMRfTestCmdSetLteDpdPaAndDpdFacCalAllOneRoute"},
                            .wcdma = {"MMRfTestCmdSetWcdmaDpdPaAndDpdFacCalAllOneBand"}};
constexpr Command kSetPartialV2{
    .message = MmrfCommand(MMRF_TEST_CMD_SET_DPD_PA_AND_DPD_FAC_CAL_PARTIAL_V2,
                           "GetSetDpdPaAndDpdFacCalPartialV2MessageHandler"),
    .path = "param.setDpdPaAndDpdFacCalPartial",
    .lte = {"MMRfTestCmdSetLteDpdPaAndDpdFacCalPartialOneRoute"},
    .wcdma = {"MMRfTestCmdSetWcdmaDpdPaAndDpdFacCalPartialOneBand"}};

constexpr Command kStartV3{.message = MmrfCommand(MMRF_TEST_CMD_START_DPD_FAC_CAL_V3,
                                                  "GetStartDpdPaAndDpdFacCalV3MessageHandler"),
                           .path = "param.startDpdPaAndDpdFacCalV3",
                           .lte = {"ERfTestCmdAptRefChannelOneRouteV3"},
                           .wcdma = kWcdmaChannelV3,
                           .c2k = {"C2kTestCmdAptRefChannelOneBandV3"},
                           .answer_arms = kProgressArms};
constexpr Command kGetV3{.message = MmrfCommand(MMRF_TEST_CMD_GET_DPD_FAC_CAL_ALL_V3,
                                                "GetDpdPaAndDpdFacCalAllV3MessageHandler"),
                         .path = "param.getDpdPaAndDpdFacCalAllV3",
                         .lte = kLteAllV3,
                         .wcdma = kWcdmaAllV3,
                         .c2k = {"C2kTestResultGetDpdPaAndDpdFacCalAllOneBandV3"}};
constexpr Command kSetAllV3{.message = MmrfCommand(MMRF_TEST_CMD_SET_DPD_FAC_CAL_ALL_V3,
                                                   "GetSetDpdPaAndDpdFacCalAllV3MessageHandler"),
                            .path = "param.setDpdPaAndDpdFacCalAllV3",
                            .lte = kLteAllV3,
                            .wcdma = kWcdmaAllV3,
                            .c2k = {"C2kTestCmdSetDpdPaAndDpdFacCalAllOneBandV3"}};
constexpr Command kSetPartialV3{
    .message = MmrfCommand(MMRF_TEST_CMD_SET_DPD_FAC_CAL_PARTIAL_V3,
                           "GetSetDpdPaAndDpdFacCalPartialV3MessageHandler"),
    .path = "param.setDpdPaAndDpdFacCalPartialV3",
    .lte = {"ERfTestCmdSetDpdPaAndDpdFacCalPartialOneRouteV3"},
    .wcdma = kWcdmaPartialV3,
    .c2k = {"C2kTestCmdSetDpdPaAndDpdFacCalPartialOneBandV3"}};

// It is answered as that of V3 is.
constexpr Command kStartV5{
    .message = MmrfCommand(MMRF_TEST_CMD_START_DPD_FAC_CAL_V5, kStartV3.message.handler),
    .path = "param.startDpdPaAndDpdFacCalV5",
    .wcdma = kWcdmaChannelV3,
    .answer_arms = kProgressArms,
    .answer_path = kStartV3.path};
constexpr Command kGetV5{.message = MmrfCommand(MMRF_TEST_CMD_GET_DPD_FAC_CAL_ALL_V5,
                                                "GetDpdPaAndDpdFacCalAllV5MessageHandler"),
                         .path = "param.getDpdPaAndDpdFacCalAllV5",
                         .lte = kLteAllV5,
                         .wcdma = kWcdmaAllV3};
constexpr Command kSetAllV5{.message = MmrfCommand(MMRF_TEST_CMD_SET_DPD_FAC_CAL_ALL_V5,
                                                   "GetSetDpdPaAndDpdFacCalAllV5MessageHandler"),
                            .path = "param.setDpdPaAndDpdFacCalAllV5",
                            .lte = kLteAllV5,
                            .wcdma = kWcdmaAllV3};
constexpr Command kSetPartialV5{
    .message = MmrfCommand(MMRF_TEST_CMD_SET_DPD_FAC_CAL_PARTIAL_V5,
                           "GetSetDpdPaAndDpdFacCalPartialV5MessageHandler"),
    .path = "param.setDpdPaAndDpdFacCalPartialV5",
    .lte = {"ERfTestCmdSetDpdPaAndDpdFacCalPartialOneRouteV5"},
    .wcdma = kWcdmaPartialV3};

template <class LteArm>
std::size_t RouteCount(const LteArm& arm) {
  if constexpr (requires { arm.route_num; }) {
    return arm.route_num;
  } else if constexpr (requires { arm.route_ps_num; }) {
    return arm.route_ps_num;
  } else {
    return arm.num_of_route_and_ps;
  }
}

template <class Request>
void AppendRecords(RequestData& data, const Command& command, const Request& req) {
  const Radio radio = RadioByValue(req.rat_idx);
  const auto& info = req.mm_dpd_info;
  if (radio == Radio::kWcdma) {
    AppendRows(data, command.wcdma, req.records.wcdma, info.wcdma_dpd_req.num_of_band);
  } else if (radio == Radio::kLte) {
    if constexpr (requires { req.records.lte; }) {
      AppendRows(data, command.lte, req.records.lte, RouteCount(info.lte_dpd_req));
    }
  } else if constexpr (requires { req.records.c2k; }) {
    AppendRows(data, command.c2k, req.records.c2k, info.c2k_dpd_req.num_of_band);
  }
}

template <class Confirm>
void TakeRecords(AnswerData& data, const Command& command, Confirm& cnf) {
  const Radio radio = RadioByValue(cnf.rat_idx);
  const auto& told = cnf.mm_dpd_cnf;
  if (radio == Radio::kWcdma) {
    TakeRows(data, command.wcdma, cnf.records.wcdma, told.wcdma_dpd_cnf.num_of_band);
  } else if (radio == Radio::kLte) {
    TakeRows(data, command.lte, cnf.records.lte, RouteCount(told.lte_dpd_cnf));
  } else if constexpr (requires { cnf.records.c2k; }) {
    TakeRows(data, command.c2k, cnf.records.c2k, told.c2k_dpd_cnf.num_of_band);
  }
}

// Only V5 looks at counts and statuses, and only at those of LTE.

VELK_RESULT CheckRequest(const void*) { return VELK_SUCCESS; }
VELK_RESULT CheckRequest(const MMRfTestCmdGetDpdPaAndDpdFacCalAllReqV5* req) {
  const MMRfLteDpdRoutesV3& lte = req->mm_dpd_req.lte_dpd_req;
  const bool is_too_many = RadioByValue(req->rat_idx) == Radio::kLte &&
                           lte.num_of_route_and_ps > std::size(lte.route_info);
  return is_too_many ? VELK_INTERNAL_DB_ERROR : VELK_SUCCESS;
}

template <class LteArm>
bool HasAllRoutes(const LteArm& lte) {
  return lte.coarse_status == 1 &&
         std::ranges::all_of(UpTo(lte.route_status, lte.num_of_route_and_ps),
                             [](std::uint8_t status) { return status == 1; });
}
bool IsGoodLte(const void*) { return true; }
bool IsGoodLte(const MMRfTestResultSetDpdPaAndDpdFacCalAllCnfV5* cnf) {
  return HasAllRoutes(cnf->mm_dpd_cnf.lte_dpd_cnf);
}
bool IsGoodLte(const MMRfTestResultSetDpdPaAndDpdFacCalPartialCnfV5* cnf) {
  return HasAllRoutes(cnf->mm_dpd_cnf.lte_dpd_cnf);
}
bool IsGoodLte(const MMRfTestResultGetDpdPaAndDpdFacCalAllCnfV5* cnf) {
  return cnf->mm_dpd_cnf.lte_dpd_cnf.get_status == 1;
}

// The answer's own `rat_idx` chooses its arm.
template <class Confirm>
Exchange& GetAnswer(Exchange& exchange, const Command& command, Confirm* cnf) {
  return exchange.Get(command.answer_path, cnf, {LeftOut("mm_dpd_cnf")}).Then([&]() -> VELK_RESULT {
    const Radio radio = RadioByValue(cnf->rat_idx);
    if (radio == Radio::kNone) return VELK_FAILED;
    return exchange
        .Update(command.answer_path, cnf,
                {LeftOut("rat_idx"), Arm("mm_dpd_cnf", command.answer_arms.Of(radio))})
        .Then([&] { return radio != Radio::kLte || IsGoodLte(cnf) ? VELK_SUCCESS : VELK_FAILED; });
  });
}

// The records are in the request or in the result.
template <class Request, class Confirm>
VELK_RESULT Ask(const CVELKFunLogSentry& call, const Command& command, std::uint32_t ms_timeout,
                const Request* req, Confirm* cnf) {
  constexpr bool kSendsRecords = requires { req->records; };
  Exchange exchange(call, command.message);
  exchange.Need(req).Then(
      [&] { return command.Serves(RadioByValue(req->rat_idx)) ? CheckRequest(req) : VELK_FAILED; });
  if constexpr (kSendsRecords) {
    exchange.PutData([&](RequestData& data) { AppendRecords(data, command, *req); });
  }
  if (exchange != VELK_SUCCESS) return exchange;

  exchange.Put(command.path, req,
               {Arm(kSendsRecords ? "mm_dpd_info" : "mm_dpd_req",
                    kRequestArms.Of(RadioByValue(req->rat_idx)))});
  // More bands than their array holds, for which these commands have another result than the rest.
  if (exchange == VELK_INVALID_ARGUMENTS) return VELK_INTERNAL_DB_ERROR;

  GetAnswer(exchange.Wait(Effective(ms_timeout)), command, cnf);
  if constexpr (!kSendsRecords) {
    exchange.GetData([&](AnswerData& data) { TakeRecords(data, command, *cnf); });
  }
  return exchange;
}

}  // namespace

VELK_RESULT VELK_MMRf_StartDpdPaAndDpdFacCal_V2_r(int handle, uint32_t ms_timeout,
                                                  const MMRfTestCmdStartDpdPaAndDpdFacCalReq* req,
                                                  MMRfTestResultStartDpdPaAndDpdFacCalCnf* cnf) {
  return Ask({handle, __func__}, kStartV2, ms_timeout, req, cnf);
}

VELK_RESULT VELK_MMRf_GetDpdPaAndDpdFacCalAll_V2_r(int handle, uint32_t ms_timeout,
                                                   const MMRfTestCmdGetDpdPaAndDpdFacCalAllReq* req,
                                                   MMRfTestResultGetDpdPaAndDpdFacCalAllCnf* cnf) {
  return Ask({handle, __func__}, kGetV2, ms_timeout, req, cnf);
}

VELK_RESULT VELK_MMRf_SetDpdPaAndDpdFacCalAll_V2_r(int handle, uint32_t ms_timeout,
                                                   const MMRfTestSetDpdPaAndDpdFacCalAllReq* req,
                                                   MMRfTestSetDpdPaAndDpdFacCalAllCnf* cnf) {
  return Ask({handle, __func__}, kSetAllV2, ms_timeout, req, cnf);
}

VELK_RESULT VELK_MMRf_SetDpdPaAndDpdFacCalPartial_V2_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmdSetDpdPaAndDpdFacCalPartialReq* req,
    MMRfTestResultSetDpdPaAndDpdFacCalPartialCnf* cnf) {
  return Ask({handle, __func__}, kSetPartialV2, ms_timeout, req, cnf);
}

VELK_RESULT VELK_MMRf_StartDpdPaAndDpdFacCal_V3_r(int handle, uint32_t ms_timeout,
                                                  const MMRfTestCmdStartDpdPaAndDpdFacCalReqV3* req,
                                                  MMRfTestResultStartDpdPaAndDpdFacCalCnfV3* cnf) {
  return Ask({handle, __func__}, kStartV3, ms_timeout, req, cnf);
}

VELK_RESULT VELK_MMRf_GetDpdPaAndDpdFacCalAll_V3_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmdGetDpdPaAndDpdFacCalAllReqV3* req,
    MMRfTestResultGetDpdPaAndDpdFacCalAllCnfV3* cnf) {
  return Ask({handle, __func__}, kGetV3, ms_timeout, req, cnf);
}

VELK_RESULT VELK_MMRf_SetDpdPaAndDpdFacCalAll_V3_r(int handle, uint32_t ms_timeout,
                                                   const MMRfTestSetDpdPaAndDpdFacCalAllReqV3* req,
                                                   MMRfTestSetDpdPaAndDpdFacCalAllCnfV3* cnf) {
  return Ask({handle, __func__}, kSetAllV3, ms_timeout, req, cnf);
}

VELK_RESULT VELK_MMRf_SetDpdPaAndDpdFacCalPartial_V3_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmdSetDpdPaAndDpdFacCalPartialReqV3* req,
    MMRfTestResultSetDpdPaAndDpdFacCalPartialCnfV3* cnf) {
  return Ask({handle, __func__}, kSetPartialV3, ms_timeout, req, cnf);
}

VELK_RESULT VELK_MMRf_StartDpdPaAndDpdFacCal_V5_r(int handle, uint32_t ms_timeout,
                                                  const MMRfTestCmdStartDpdPaAndDpdFacCalReqV5* req,
                                                  MMRfTestResultStartDpdPaAndDpdFacCalCnfV3* cnf) {
  return Ask({handle, __func__}, kStartV5, ms_timeout, req, cnf);
}

VELK_RESULT VELK_MMRf_GetDpdPaAndDpdFacCalAll_V5_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmdGetDpdPaAndDpdFacCalAllReqV5* req,
    MMRfTestResultGetDpdPaAndDpdFacCalAllCnfV5* cnf) {
  return Ask({handle, __func__}, kGetV5, ms_timeout, req, cnf);
}

VELK_RESULT VELK_MMRf_SetDpdPaAndDpdFacCalAll_V5_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmdSetDpdPaAndDpdFacCalAllReqV5* req,
    MMRfTestResultSetDpdPaAndDpdFacCalAllCnfV5* cnf) {
  return Ask({handle, __func__}, kSetAllV5, ms_timeout, req, cnf);
}

VELK_RESULT VELK_MMRf_SetDpdPaAndDpdFacCalPartial_V5_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmdSetDpdPaAndDpdFacCalPartialReqV5* req,
    MMRfTestResultSetDpdPaAndDpdFacCalPartialCnfV5* cnf) {
  return Ask({handle, __func__}, kSetPartialV5, ms_timeout, req, cnf);
}
