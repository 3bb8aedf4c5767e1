// The LTE radio's crystal and temperature, and its test mode.
#include "ModemVELK/RF/LTE/erf.h"
#include "messages/modem/rf_lte.h"

namespace {

using VELK_ERFCMD_CNF::ReturnCodeConfirmMessageHandler;

VELK_RESULT QueryNvramInfoConfirmMessageHandler(Exchange& exchange, ERfNVRAMInfoCnf* result) {
  ERfNVRAMInfoCnf told;
  return exchange.Get("param.nvramInfo", &told, {LeftOut("nvramInfo")})
      .GetData([&](AnswerData& data) {
        data.Get({"ERfGetNVRAMInfo", "nvramInfo"}, std::span(told.nvramInfo, told.lid_count));
      })
      .Then([&] {
        if (result == nullptr) return VELK_FAILED;
        *result = told;
        return VELK_SUCCESS;
      });
}

}  // namespace

VELK_RESULT VELK_ERf_GetAfcSetting_r(int handle, uint32_t ms_timeout, ERfFreqAdjustTable* result) {
  return VELK_ERf_SendGenericCommand({handle, __func__}, ms_timeout, ERF_TEST_CMD_GET_AFC_SETTING,
                                     ErfResult::kBehindMessage, result);
}

VELK_RESULT VELK_ERf_SetAfcSetting_r(int handle, const ERfFreqAdjustTable* table,
                                     uint32_t ms_timeout) {
  return Exchange(handle, __func__, ErfCommand(ERF_TEST_CMD_SET_AFC_SETTING))
      .PutPeer("ERfFreqAdjustTable", table)
      .Wait(Effective(ms_timeout))
      .Then(ReturnCodeConfirmMessageHandler);
}

VELK_RESULT VELK_ERf_GetCoTmsData_r(int handle, uint32_t ms_timeout, ERfCoTmsData* result) {
  return VELK_ERf_SendGenericCommand({handle, __func__}, ms_timeout,
                                     ERF_TEST_CMD_GET_GPS_CO_CLOCK_DATA, ErfResult::kInMessage,
                                     result);
}

VELK_RESULT VELK_ERf_SetCoTmsData_r(int handle, const ERfCoTmsData* data, uint32_t ms_timeout) {
  return Exchange(handle, __func__, ErfCommand(ERF_TEST_CMD_SET_GPS_CO_CLOCK_DATA))
      .Put("param.coTmsData", data)
      .Wait(Effective(ms_timeout))
      .Then(ReturnCodeConfirmMessageHandler);
}

VELK_RESULT VELK_ERf_GetTadcSetting_r(int handle, uint32_t ms_timeout, ERfTadcSetting* result) {
  return VELK_ERf_SendGenericCommand({handle, __func__}, ms_timeout, ERF_TEST_CMD_GET_TADC_SETTING,
                                     ErfResult::kBehindMessage, result);
}

VELK_RESULT VELK_ERf_SetTadcSetting_r(int handle, uint32_t ms_timeout,
                                      const ERfTadcSetting* setting) {
  return Exchange(handle, __func__, ErfCommand(ERF_TEST_CMD_SET_TADC_SETTING))
      .PutPeer("ERfTadcSetting", setting)
      .Wait(Effective(ms_timeout))
      .Then(ReturnCodeConfirmMessageHandler);
}

VELK_RESULT VELK_ERf_GetTemperatureInfo_r(int handle, uint32_t ms_timeout,
                                          VELK_Rf_TemperatureInfo_T* result) {
  return VELK_ERf_SendGenericCommand({handle, __func__}, ms_timeout,
                                     ERF_TEST_CMD_GET_TEMPERATURE_INFO, ErfResult::kInMessage,
                                     result, "ERfTestResultRfTemperatureInfo");
}

VELK_RESULT VELK_ERf_GetRfTemperature_r(int handle, uint32_t ms_timeout, uint16_t measure_count,
                                        ERf_TemperatureResult* result) {
  return Exchange(handle, __func__,
                  ErfCommand(ERF_TEST_CMD_GET_RF_TEMP,
                             "VELK_ERFCMD_CNF::GetRfTemperatureConfirmMessageHandler"))
      .Need(result)
      .Require(measure_count != 0)
      .Put("param.measure_count", measure_count)
      .Wait(Effective(ms_timeout))
      .Get("param.rfTemperature", result);
}

VELK_RESULT VELK_ERf_QueryTempAuxAdc_r(int handle, uint32_t ms_timeout, int32_t* value) {
  modem::ERfTestResultTempAuxAdc told;
  return Exchange(handle, __func__, VELK_ERF_TRANSACTION(ERF_TEST_CMD_QUERY_AUXADC_TEMP))
      .Wait(Effective(ms_timeout))
      .GetParam(Padded(&told))
      .FailAs(VELK_FAILED)
      .Then([&] {
        if (told.result == 0) return VELK_FAILED;
        if (value != nullptr) *value = told.auxadc_temp;
        return VELK_SUCCESS;
      });
}

VELK_RESULT VELK_ERf_QueryNVRAMInfo_r(int handle, const ERfNVRAMInfoReq* req, uint32_t ms_timeout,
                                      ERfNVRAMInfoCnf* result) {
  return Exchange(handle, __func__, ErfCommand(ERF_TEST_CMD_QUERY_NVRAM_LID))
      .Put("param.nvramInfo", req)
      .Wait(Effective(ms_timeout))
      .Then(QueryNvramInfoConfirmMessageHandler, result);
}

VELK_RESULT VELK_ERf_SetToolUsage_r(int handle, uint16_t tool_usage, uint32_t ms_timeout) {
  return Exchange(handle, __func__, ErfCommand(ERF_TEST_CMD_SET_TOOL_USAGE_TO_L1))
      .Put("param.tool_usage", tool_usage)
      .Wait(Effective(ms_timeout))
      .Then(ReturnCodeConfirmMessageHandler);
}

VELK_RESULT VELK_ERf_UbinModeSetup_r(int handle, uint32_t ms_timeout, uint8_t ubin_activate) {
  return Exchange(handle, __func__, ErfCommand(ERF_TEST_CMD_UBIN_MODE_SETUP))
      .Put("param.ubinModeSetup.ubin_activate", ubin_activate)
      .Wait(Effective(ms_timeout))
      .Then(ReturnCodeConfirmMessageHandler);
}

VELK_RESULT VELK_ERf_StopTestMode_r(int handle, uint32_t ms_timeout) {
  return VELK_ERf_SendGenericCommand({handle, __func__}, ms_timeout, ERF_TEST_CMD_STOP_TEST_MODE);
}
