// Envelope tracking, V1 and V2.
#include "ModemVELK/RF/MMRF/by_path.h"

namespace {

constexpr RowLayout kSettingV2{"MMRfTestCmdEtCalResultV2"};

constexpr Report CheckReport(const char* path, const char* echo) {
  return {path, "et_path_delay_check_status", "et_path_delay_check_error_code", echo};
}
constexpr Report SearchReport(const char* path, const char* echo) {
  return {path, "et_path_delay_start_status", "et_path_delay_start_error_code", echo};
}

VELK_RESULT CheckPathDelayV2(const CVELKFunLogSentry& call, const Message& message,
                             std::uint32_t ms_timeout,
                             const MMRfTestCmdEtPathDelayCheckResultV2* req,
                             const char* struct_name, const Destination& cnf) {
  return Exchange(call, message)
      .Put("param.et_path_delay_check_dim_v2", req)
      .Wait(Effective(ms_timeout))
      .Then(ExpectReport<std::uint16_t>, CheckReport("param.et_path_delay_check_rpt_v2", "rat_idx"))
      .Then(UpdateFromData, struct_name, cnf);
}

}  // namespace

VELK_RESULT VELK_MMRf_StartEtCal_r(int handle, uint32_t ms_timeout,
                                   const MMRfTestCmdStartEtCalReq* req) {
  return Exchange(handle, __func__,
                  MmrfCommand(MMRF_TEST_CMD_START_ETCAL, "GetStartEtCalMessageHandler"))
      .Put("param.et_cal_start_dim", req)
      .PutData(
          [&](RequestData& data) { data.Append("MMRfTestCmdETCalStartParam", req->start_param); })
      .Wait(Effective(ms_timeout))
      .Then(ExpectReport<std::uint16_t>,
            Report{"param.et_start_fac_rpt", "et_cal_start_status", "et_cal_start_error_code",
                   "et_cal_start_dim.rat_idx"});
}

VELK_RESULT VELK_MMRf_GetEtCalSetting_r(int handle, uint32_t ms_timeout,
                                        const MMRfTestCmdGetEtCalSetting* req,
                                        MMRfTestResultGetEtCalSetting* cnf) {
  return Exchange(handle, __func__,
                  MmrfCommand(MMRF_TEST_CMD_GET_ETCAL_SETTING, "GetEtCalSettingMessageHandler"))
      .Put("param.et_cal_set_get_dim", req)
      .Wait(Effective(ms_timeout))
      .Then(ExpectReport<MMRfTestCmdGetEtCalSetting>,
            Report{"param.et_get_fac_rpt", "et_cal_get_status", "et_cal_get_error_code",
                   "et_cal_set_get_dim"})
      .Then(UpdateFromData, "MMRfTestCmdEtCalResult", cnf);
}

VELK_RESULT VELK_MMRf_SetEtCalSetting_r(int handle, uint32_t ms_timeout,
                                        const MMRfTestCmdSetEtCalSetting* req) {
  return Exchange(handle, __func__,
                  MmrfCommand(MMRF_TEST_CMD_SET_ETCAL_SETTING, "GetSetEtCalSettingMessageHandler"))
      .Put("param.et_cal_set_get_dim", req)
      .PutData([&](RequestData& data) { data.Append("MMRfTestCmdEtCalResult", req->setting); })
      .Wait(Effective(ms_timeout))
      .Then(ExpectReport<MMRfTestCmdGetEtCalSetting>,
            Report{"param.et_set_fac_rpt", "et_cal_set_status", "et_cal_set_error_code",
                   "et_cal_set_get_dim"});
}

VELK_RESULT VELK_MMRf_GetEtPathDelayCheckResult_r(int handle, uint32_t ms_timeout,
                                                  const MMRfTestCmdEtPathDelayCheckResult* req,
                                                  MMRfTestResultEtPathDelayCheckResult* cnf) {
  return Exchange(handle, __func__,
                  MmrfCommand(MMRF_TEST_CMD_CHECK_ET_PATH_DELAY_SEARCH,
                              "GetEtPathDelayCheckResultMessageHandler"))
      .Put("param.et_path_delay_check_dim", req)
      .Wait(Effective(ms_timeout))
      .Then(ExpectReport<std::uint16_t>,
            CheckReport("param.et_path_delay_check_rpt", "et_path_delay_check_dim.rat_idx"))
      .Then(UpdateFromData, "MMRfTestCmdEtPathDelayCheckResult", cnf);
}

VELK_RESULT VELK_MMRf_StartEtPathDelaySearch_r(int handle, uint32_t ms_timeout,
                                               const MMRfTestCmdEtPathDelayStartSetting* req) {
  return Exchange(handle, __func__,
                  MmrfCommand(MMRF_TEST_CMD_START_ET_PATH_DELAY_SEARCH,
                              "GetStartEtPathDelaySearchMessageHandler"))
      .Put("param.et_path_delay_start_dim", req)
      .Wait(Effective(ms_timeout))
      .Then(ExpectReport<MMRfTestCmdEtPathDelayStartSetting>,
            SearchReport("param.et_path_delay_start_rpt", "et_path_delay_start_dim"));
}

VELK_RESULT VELK_MMRf_EtModeSetting_r(int handle, uint32_t ms_timeout,
                                      const MMRfTestCmdEtModeSetting* req) {
  const bool is_forced = req != nullptr && req->et_mode == MMRF_ET_MODE_FORCED;
  return Exchange(handle, __func__,
                  MmrfCommand(MMRF_TEST_CMD_ET_MODE_SETTING, "GetEtModeSettingMessageHandler"))
      .Put("param.et_mode_setting", req,
           {is_forced ? Called("force_et_setting", "et_setting.force_et_setting")
                      : LeftOut("force_et_setting")})
      .Wait(Effective(ms_timeout))
      .Then(ExpectGood, Report{"param.et_mode_setting_rtp", "et_status", "et_error_code"});
}

VELK_RESULT VELK_MMRf_SetToolUsage_r(int handle, uint32_t ms_timeout,
                                     const MMRfTestCmdEtSetToolUsage* req) {
  return Exchange(handle, __func__,
                  MmrfCommand(MMRF_TEST_CMD_SET_TOOL_USAGE_TO_L1, "GetSetToolUsageMessageHandler"))
      .Put("param.set_tool_usage_to_l1_dim", req)
      .Wait(Effective(ms_timeout))
      .Then(ExpectReport<MMRfTestCmdEtSetToolUsage>,
            Report{"param.set_tool_usage_to_l1_rpt", "set_tool_usage_to_l1_status",
                   "set_tool_usage_to_l1_error_code", "set_tool_usage_to_l1_dim"});
}

VELK_RESULT VELK_MMRf_StartEtCal_V2_r(int handle, uint32_t ms_timeout,
                                      const MMRfTestCmdStartEtCalReqV2* req) {
  std::uint16_t echo;
  return Exchange(handle, __func__,
                  MmrfCommand(MMRF_TEST_CMD_START_ETCAL_V2, "GetStartEtCalV2MessageHandler"))
      .Put("param.et_cal_start_dim_v2", req)
      .PutData([&](RequestData& data) {
        AppendRows(data, {"MMRfTestCmdEtCalStartParamV2"}, req->routes, req->route_num);
      })
      .Wait(Effective(ms_timeout))
      .Then(ExpectReport<std::uint16_t>,
            Report{"param.et_start_fac_rpt_v2", "et_status", "et_error_code", "et_dim_v2.rat_idx"})
      .Get("param.et_start_fac_rpt_v2.et_dim_v2.route_num", &echo)
      .Get("param.et_start_fac_rpt_v2.et_dim_v2.cmd_set_done", &echo);
}

VELK_RESULT VELK_MMRf_GetEtCalSetting_V2_r(int handle, uint32_t ms_timeout,
                                           const MMRfTestCmdGetEtCalSettingV2* req,
                                           MMRfTestResultGetEtCalSettingV2* cnf) {
  return Exchange(
             handle, __func__,
             MmrfCommand(MMRF_TEST_CMD_GET_ETCAL_SETTING_V2, "GetEtCalSettingV2MessageHandler"))
      .Put("param.et_cal_get_dim_v2", req)
      .Wait(Effective(ms_timeout))
      .Update("param.et_get_fac_rpt_v2", cnf)
      .Expect("param.et_get_fac_rpt_v2.get_status", 1)
      .GetData([&](AnswerData& data) { TakeRows(data, kSettingV2, cnf->routes, cnf->route_num); });
}

VELK_RESULT VELK_MMRf_SetEtCalSetting_V2_r(int handle, uint32_t ms_timeout,
                                           const MMRfTestCmdSetEtCalSettingV2* req) {
  std::uint16_t route_num;
  std::uint8_t route_status[13];
  return Exchange(
             handle, __func__,
             MmrfCommand(MMRF_TEST_CMD_SET_ETCAL_SETTING_V2, "GetSetEtCalSettingV2MessageHandler"))
      .Put("param.et_cal_set_dim_v2", req)
      .PutData(
          [&](RequestData& data) { AppendRows(data, kSettingV2, req->routes, req->route_num); })
      .Wait(Effective(ms_timeout))
      .Get("param.et_set_fac_rpt_v2.route_num", &route_num)
      .Expect("param.et_set_fac_rpt_v2.coarse_status", 1)
      .Get("param.et_set_fac_rpt_v2.route_status", std::span(route_status));
}

VELK_RESULT VELK_MMRf_GetEtPathDelayCheckResult_V2_r(int handle, uint32_t ms_timeout,
                                                     const MMRfTestCmdEtPathDelayCheckResultV2* req,
                                                     MMRfTestResultEtPathDelayCheckResultV2* cnf) {
  return CheckPathDelayV2({handle, __func__},
                          MmrfCommand(MMRF_TEST_CMD_CHECK_ET_PATH_DELAY_SEARCH_V2,
                                      "GetEtPathDelayCheckResultV2MessageHandler"),
                          ms_timeout, req, "MMRfTestResultEtPathDelayCheckResultV2", cnf);
}

VELK_RESULT VELK_MMRf_GetEtPathDelayCheckResultEx_V2_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmdEtPathDelayCheckResultV2* req,
    MMRfTestResultEtPathDelayCheckResultExV2* cnf) {
  return CheckPathDelayV2({handle, __func__},
                          MmrfCommand(MMRF_TEST_CMD_CHECK_ET_PATH_DELAY_SEARCH_EX_V2,
                                      "GetEtPathDelayCheckResultExV2MessageHandler"),
                          ms_timeout, req, "MMRfTestResultEtPathDelayCheckResultExV2", cnf);
}

VELK_RESULT VELK_MMRf_StartEtPathDelaySearch_V2_r(int handle, uint32_t ms_timeout,
                                                  const MMRfTestCmdEtPathDelayStartSettingV2* req) {
  return Exchange(handle, __func__,
                  MmrfCommand(MMRF_TEST_CMD_START_ET_PATH_DELAY_SEARCH_V2,
                              "GetStartEtPathDelaySearchV2MessageHandler"))
      .Put("param.et_path_delay_start_dim_v2", req)
      .Wait(Effective(ms_timeout))
      .Then(ExpectReport<MMRfTestCmdEtPathDelayStartSettingV2>,
            SearchReport("param.et_path_delay_start_rpt_v2", "et_path_delay_start_dim_v2"));
}

VELK_RESULT VELK_MMRf_StartEtPaGainAdjust_r(int handle, uint32_t ms_timeout,
                                            const MMRfTestCmdPaGainAdjustReqParam* req) {
  return Exchange(handle, __func__,
                  MmrfCommand(MMRF_TEST_CMD_ET_PA_GAIN_ADJUST, "GetEtPaGainAdjustMessageHandler"))
      .Put("param.et_pa_gain_adjuest", req)
      .Wait(Effective(ms_timeout))
      .Then(ExpectGood, Report{"param.et_pa_gain_adjust_rpt", "pa_gain_adjust_status",
                               "pa_gain_adjust_error_code"});
}
