// Envelope tracking, V3 and V5, which serve LTE alone.
#include "ModemVELK/RF/MMRF/lte_part.h"
#include "VelkHandle/handle_table.h"

namespace {

// A command that sends a record for each route.
struct Transfer {
  Message message;
  LtePart request, answer;
  RowLayout routes;
};

constexpr RowLayout kResultV3{"ERfTestSetGetEtFacCalResultOneRouteV3"};

constexpr RowLayout kAllV5{"ERfTestEtOneRouteAllDataV5", kUnchanged};

constexpr Transfer kStartV3{
    MmrfCommand(MMRF_TEST_CMD_START_ET_FAC_CAL_V3, "GetStartEtFacCalResultV3MessageHandler"),
    {"param.startEtFacCalV3", "start_info.lte_start_info"},
    {"param.startEtFacCalV3", "et_error_msg.lte_et_error_msg"},
    {"ERfTestCmdStartEtFacCalReqPeerOneRouteV3"}};
constexpr Transfer kSetV3{
    MmrfCommand(MMRF_TEST_CMD_SET_ET_CAL_RESULT_V3, "GetSetEtFacCalResultV3MessageHandler"),
    {"param.setEtFacCalResultV3", "set_req_info.lte_set_req_info"},
    {"param.setEtFacCalResultV3", "set_cnf_info.lte_set_cnf_info"},
    kResultV3};
constexpr Transfer kStartV5{
    MmrfCommand(MMRF_TEST_CMD_START_ET_FAC_CAL_V5, "GetStartEtCalResultV5MessageHandler"),
    {"param.startEtFacCalV5", "start_info.lte_start_info"},
    {"param.startEtCalV5", "et_error_msg.lte_et_error_msg"},
    {"ERfTestStartEtCalOneRouteV5"}};
constexpr Transfer kSetV5{
    MmrfCommand(MMRF_TEST_CMD_SET_ET_CAL_RESULT_V5, "GetSetEtCalResultV5MessageHandler"),
    {"param.setEtCalResultV5", "set_req_info.lte_set_req_info"},
    {"param.setEtCalResultV5", "set_cnf_info.lte_set_cnf_info"},
    kAllV5};

template <class Request, class Confirm>
VELK_RESULT SendRoutes(const CVELKFunLogSentry& call, const Transfer& transfer,
                       std::uint32_t ms_timeout, const Request* req, Confirm* cnf) {
  Exchange exchange(call, transfer.message);
  PutLte(exchange, transfer.request, req)
      .PutData([&](RequestData& data) {
        AppendRows(data, transfer.routes, req->routes, req->route_num);
      })
      .Wait(Effective(ms_timeout));
  return GetLte(exchange, transfer.answer, cnf);
}

VELK_RESULT PutRoutesToGet(Exchange& exchange, const MMRfTestCmdGetEtCalResultReqV5* req) {
  using Routes = decltype(MMRfTestResultGetEtCalResultCnfV5::routes);
  const std::size_t room = req->is_get_all ? std::extent_v<decltype(Routes::all)>
                                           : std::extent_v<decltype(Routes::partial)>;
  if (RadioByValue(req->rat_idx) != Radio::kLte) return VELK_FAILED;
  if (req->is_get_all > 1 || req->route_num > room) return VELK_INTERNAL_DB_ERROR;
  const char* const arm = req->is_get_all ? "get_req_info.get_all_req_info.lte_get_req_info"
                                          : "get_req_info.get_partial_req_info.lte_get_req_info";
  return PutArm(exchange, {"param.getEtCalResultV5", arm}, req)
      .Put("param.getEtCalResultV5.is_get_all", req->is_get_all);
}

void TakeRoutes(Exchange& exchange, MMRfTestResultGetEtCalResultCnfV5* cnf) {
  exchange.Get("param.getEtCalResultV5.is_get_all", &cnf->is_get_all)
      .GetData([&](AnswerData& data) {
        if (cnf->is_get_all == 0) {
          data.Slice(0, cnf->route_num, cnf->routes.partial);
        } else if (cnf->is_get_all == 1) {
          TakeRows(data, kAllV5, cnf->routes.all, cnf->route_num);
        } else {
          data.Fail(VELK_FAILED);
        }
      });
}

}  // namespace

VELK_RESULT VELK_MMRf_StartEtCal_V3_r(int handle, uint32_t ms_timeout,
                                      const MMRfTestCmdStartEtFacCalReqV3* req,
                                      MMRfTestResultStartEtFacCalCnfV3* cnf) {
  return SendRoutes({handle, __func__}, kStartV3, ms_timeout, req, cnf);
}

VELK_RESULT VELK_MMRf_SetEtFacCalResult_V3_r(int handle, uint32_t ms_timeout,
                                             const MMRfTestCmdSetEtFacCalResultReqV3* req,
                                             MMRfTestResultSetEtFacCalResultCnfV3* cnf) {
  return SendRoutes({handle, __func__}, kSetV3, ms_timeout, req, cnf);
}

VELK_RESULT VELK_MMRf_GetEtFacCalResult_V3_r(int handle, uint32_t ms_timeout,
                                             const MMRfTestCmdGetEtFacCalResultReqV3* req,
                                             MMRfTestResultGetEtFacCalResultCnfV3* cnf) {
  Exchange exchange(
      handle, __func__,
      MmrfCommand(MMRF_TEST_CMD_GET_ET_CAL_RESULT_V3, "GetEtFacCalResultV3MessageHandler"));
  PutLte(exchange, {"param.getEtFacCalResultV3", "get_req_info.lte_get_req_info"}, req)
      .Wait(Effective(ms_timeout));
  return GetLte(exchange, {"param.getEtFacCalResultV3", "get_cnf_info.lte_get_cnf_info"}, cnf)
      .GetData([&](AnswerData& data) { TakeRows(data, kResultV3, cnf->routes, cnf->route_num); });
}

VELK_RESULT VELK_MMRf_GetEtPathDelayCheckResult_V3_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmdGetEtPathDelayCheckResultReqV3* req,
    MMRfTestResultGetEtPathDelayCheckResultCnfV3* cnf) {
  Exchange exchange(handle, __func__,
                    MmrfCommand(MMRF_TEST_CMD_CHECK_ET_PATH_DELAY_SEARCH_V3,
                                "GetEtPathDelayCheckResultV3MessageHandler"));
  exchange.Put("param.getEtPathDelayCheckResultV3", req).Wait(Effective(ms_timeout));
  return GetLte(exchange, {"param.getEtPathDelayCheckResultV3", "et_path_delay_check_status"}, cnf)
      .GetData([&](AnswerData& data) {
        data.Get("ERfTestResultGetEtPathDelayCheckResultCnfPeerV3", &cnf->routes);
      });
}

VELK_RESULT VELK_MMRf_GetEtPathDelayCheckResult_V3(
    int, uint32_t ms_timeout, const MMRfTestCmdGetEtPathDelayCheckResultReqV3* req,
    MMRfTestResultGetEtPathDelayCheckResultCnfV3* cnf) {
  return VELK_MMRf_GetEtPathDelayCheckResult_V3_r(g_DefaultHandle, ms_timeout, req, cnf);
}

VELK_RESULT VELK_MMRf_StartEtPathDelaySearch_V3_r(int handle, uint32_t ms_timeout,
                                                  const MMRfTestCmdEtPathDelayStartSettingV3* req) {
  Exchange exchange(handle, __func__,
                    MmrfCommand(MMRF_TEST_CMD_START_ET_PATH_DELAY_SEARCH_V3,
                                "GetStartEtPathDelaySearchV3MessageHandler"));
  std::uint16_t rat_idx;
  return PutArm(exchange,
                {"param.startEtPathDelaySearchV3", "delay_search_info.lte_delay_search_info"}, req)
      .Wait(Effective(ms_timeout))
      .Get("param.startEtPathDelaySearchV3.rat_idx", &rat_idx)
      .Then([&] { return OnlyLte(RadioByBits(rat_idx)); })
      .ExpectSet(
          "param.startEtPathDelaySearchV3.et_path_delay_start_status.lte_et_path_delay_start_"
          "status",
          "the search didn't start");
}

VELK_RESULT VELK_MMRf_StartEtPathDelaySearch_V3(int, uint32_t ms_timeout,
                                                const MMRfTestCmdEtPathDelayStartSettingV3* req) {
  return VELK_MMRf_StartEtPathDelaySearch_V3_r(g_DefaultHandle, ms_timeout, req);
}

VELK_RESULT VELK_MMRf_StartEtPaParameterSearch_r(int handle, uint32_t ms_timeout,
                                                 const MMRfTestCmdStartEtPaParameterSearch* req) {
  return Exchange(handle, __func__,
                  MmrfCommand(MMRF_TEST_CMD_ET_START_PA_PARAMETER_SEARCH,
                              "GetStartPaParameterSearchMessageHandler"))
      .Put("param.startPaParameterSearch", req)
      .Wait(Effective(ms_timeout))
      .Expect("param.startPaParameterSearch.status", 1);
}

VELK_RESULT VELK_MMRf_StartEtCal_V5_r(int handle, uint32_t ms_timeout,
                                      const MMRfTestCmdStartEtCalReqV5* req,
                                      MMRfTestResultStartEtCalCnfV5* cnf) {
  return SendRoutes({handle, __func__}, kStartV5, ms_timeout, req, cnf);
}

VELK_RESULT VELK_MMRf_SetEtCalResult_V5_r(int handle, uint32_t ms_timeout,
                                          const MMRfTestCmdSetEtCalResultReqV5* req,
                                          MMRfTestResultSetEtCalResultCnfV5* cnf) {
  return SendRoutes({handle, __func__}, kSetV5, ms_timeout, req, cnf);
}

VELK_RESULT VELK_MMRf_GetEtCalResult_V5_r(int handle, uint32_t ms_timeout,
                                          const MMRfTestCmdGetEtCalResultReqV5* req,
                                          MMRfTestResultGetEtCalResultCnfV5* cnf) {
  Exchange exchange(
      handle, __func__,
      MmrfCommand(MMRF_TEST_CMD_GET_ET_CAL_RESULT_V5, "GetEtCalResultV5MessageHandler"));
  exchange.Need(req).Then(PutRoutesToGet, req).Wait(Effective(ms_timeout));
  return GetLte(exchange, {"param.getEtCalResultV5", "get_cnf_info.lte_get_cnf_info"}, cnf)
      .Then(TakeRoutes, cnf);
}

VELK_RESULT VELK_MMRf_GetEtLabTuningRouteTestInfo_V5_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmdGetEtLabTuningRouteTestInfoReqV5* req,
    MMRfTestResultGetEtLabTuningRouteTestInfoCnfV5* cnf) {
  Exchange exchange(handle, __func__,
                    MmrfCommand(MMRF_TEST_CMD_CHECK_ET_PATH_DELAY_SEARCH_V5,
                                "GetEtLabTuningRouteTestInfoV5MessageHandler"));
  exchange.Put("param.getEtLabTuningRouteTestInfoV5", req).Wait(Effective(ms_timeout));
  return GetLte(exchange, {"param.getEtLabTuningRouteTestInfoV5", "et_path_delay_check_status"},
                cnf, RadioByBits)
      .GetData([&](AnswerData& data) {
        data.Get("ERfTestResultGetEtLabTuningRouteTestInfoCnfPeerV5", &cnf->bands);
      });
}
