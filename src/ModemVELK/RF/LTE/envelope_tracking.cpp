// The supply of the LTE radio's power amplifier, which follows the envelope of the signal.
#include "ModemVELK/RF/LTE/erf.h"

namespace {

using VELK_ERFCMD_CNF::ReturnCodeConfirmMessageHandler;

VELK_RESULT SetEtPaParamMessageHandler(const Exchange& exchange) {
  std::uint32_t status;
  exchange.answer().Get("param.setEtPaParamResultV5.status", &status);
  if (status == 1) return VELK_SUCCESS;
  exchange.trace().Error().Print(
      "VELK_ERFCMD_CNF::%s() L1 return status is not OK. (L1 status = %d, SUCCESS code = 1)",
      __func__, static_cast<int>(status));
  return VELK_FAILED;
}

}  // namespace

VELK_RESULT VELK_ERf_GetEtRfCapability_V5_r(int handle, uint32_t ms_timeout,
                                            ERfTestResultGetEtRfCapability* result) {
  return VELK_ERf_SendGenericCommand(
      {handle, __func__}, ms_timeout, ERF_TEST_CMD_GET_ET_RF_CAPABILITY_V5,
      ErfResult::kBehindMessage, result, "ERfTestResultGetEtRfCapabilityV5");
}

VELK_RESULT VELK_ERf_SetEtMode_r(int handle, ERfEtModeSetting* setting, uint32_t ms_timeout) {
  return Exchange(handle, __func__, ErfCommand(ERF_TEST_CMD_SET_ET_MODE))
      .Put("param.etModeSetting", setting)
      .Wait(Effective(ms_timeout))
      .Then(ReturnCodeConfirmMessageHandler);
}

VELK_RESULT VELK_ERf_StartEtCal_r(int handle, uint32_t ms_timeout) {
  return VELK_ERf_SendGenericCommand({handle, __func__}, ms_timeout, ERF_TEST_CMD_START_ETCAL);
}

VELK_RESULT VELK_ERf_GetEtCalSetting_r(int handle, uint16_t band_index, uint32_t ms_timeout,
                                       ERfEtCalSetting* result) {
  return Exchange(handle, __func__,
                  ErfCommand(ERF_TEST_CMD_GET_ETCAL_SETTING,
                             "VELK_ERFCMD_CNF::GetEtCalSettingConfirmMessageHandler"))
      .Put("param.rf_band_idx", band_index)
      .Wait(Effective(ms_timeout))
      .GetData([=](AnswerData& data) {
        if (!data.Holds(0, 1, 1)) return;
        data.PadTo(data.SizeOf("ERfEtCalSetting"));
        data.Get("ERfEtCalSetting", result);
      });
}

VELK_RESULT VELK_ERf_SetEtCalSetting_r(int handle, uint16_t band_index,
                                       const ERfEtCalSetting* setting, uint32_t ms_timeout) {
  return Exchange(handle, __func__, ErfCommand(ERF_TEST_CMD_SET_ETCAL_SETTING))
      .Put("param.rf_band_idx", band_index)
      .PutPeer("ERfEtCalSetting", setting)
      .Wait(Effective(ms_timeout))
      .Then(ReturnCodeConfirmMessageHandler);
}

VELK_RESULT VELK_ERf_StartEtPathDelaySearch_r(int handle,
                                              const ERfTestCmdEtPathDelayStartSetting* setting,
                                              uint32_t ms_timeout) {
  return Exchange(handle, __func__, ErfCommand(ERF_TEST_CMD_START_ET_PATH_DELAY_SEARCH))
      .Put("param.etPathDelayStartSetting", setting)
      .Wait(Effective(ms_timeout))
      .Then(ReturnCodeConfirmMessageHandler);
}

VELK_RESULT VELK_ERf_GetEtPathDelayCheckResult_r(int handle, uint32_t ms_timeout,
                                                 ERfTestCmdEtPathDelayCheckResult* result) {
  return VELK_ERf_SendGenericCommand(
      {handle, __func__}, ms_timeout, ERF_TEST_CMD_CHECK_ET_PATH_DELAY_SEARCH,
      ErfResult::kBehindMessage, result, "ERfEtPathDelayCheckResult");
}

VELK_RESULT VELK_ERf_SetEtPaParameterV5_r(int handle, const ERfTestCmd_SetEtPAParameterV5* req,
                                          uint32_t ms_timeout) {
  return Exchange(handle, __func__, ErfStrictCommand(ERF_TEST_CMD_SET_ET_PA_PARAMETER))
      .Put("param.setEtPaParamReqV5", req, {LeftOut("route")})
      .PutData([=](RequestData& data) { data.AppendBytes(req->route, req->route_num); })
      .Wait(Effective(ms_timeout))
      .Then(SetEtPaParamMessageHandler);
}
