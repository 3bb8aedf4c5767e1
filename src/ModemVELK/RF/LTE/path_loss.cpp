// The losses on the LTE radio's receive paths.
#include "ModemVELK/RF/LTE/erf.h"

namespace {

using VELK_ERFCMD_CNF::ReturnCodeConfirmMessageHandler;

constexpr char kCaGainTable[] = "ERfCARSSIBandGainTable";

const char* TableOfType(std::uint8_t type) {
  return type == 1 ? "t1_tbl" : type == 2 ? "t2_tbl" : "";
}

VELK_RESULT ERF_GetPathLossSettingEx(Exchange& exchange, ERfRSSIBandGainTable_Ex* result) {
  std::uint32_t type;
  exchange.answer().Get("param.caPathlossResult.rssiTableType", &type);
  const std::string_view table = TableOfType(static_cast<std::uint8_t>(type));
  return exchange.GetData([&](AnswerData& data) {
    if (!data.Holds(0, 1, data.SizeOf(kCaGainTable))) return;
    if (table.empty()) {
      exchange.trace().Error().Print("%s() rssiTableType(%u)", exchange.handler(), type);
      return data.Fail(VELK_FAILED);
    }
    data.Update(kCaGainTable, result, {Arm("ca_gain_tbl", table)});
  });
}

}  // namespace

VELK_RESULT VELK_ERf_GetPathLossSetting_r(int handle, uint8_t band_index, uint32_t ms_timeout,
                                          ERfRSSIBandGainTable* result) {
  return Exchange(handle, __func__,
                  ErfCommand(ERF_TEST_CMD_GET_RSSI_SETTING,
                             "VELK_ERFCMD_CNF::GetRxRssiPathLossTableConfirmMessageHandler"))
      .Need(result)
      .Put("param.rxRSSITableBandIndex", band_index)
      .Wait(Effective(ms_timeout))
      .Then(ReturnCodeConfirmMessageHandler)
      .GetPeer("ERfRSSIBandGainTable", result);
}

VELK_RESULT VELK_ERf_SetPathLossSetting_r(int handle, uint8_t band_index,
                                          const ERfRSSIBandGainTable* table, uint32_t ms_timeout) {
  return Exchange(handle, __func__, ErfCommand(ERF_TEST_CMD_SET_RSSI_SETTING))
      .PutPeer("ERfRSSIBandGainTable", table)
      .Put("param.rxRSSITableBandIndex", band_index)
      .Wait(Effective(ms_timeout))
      .Then(ReturnCodeConfirmMessageHandler);
}

VELK_RESULT VELK_ERf_GetPathLossSettingEx_r(int handle, uint8_t route_index, uint32_t ms_timeout,
                                            ERfRSSIBandGainTable_Ex* result) {
  return Exchange(handle, __func__,
                  ErfCommand(ERF_TEST_CMD_GET_RSSI_SETTING_EX,
                             "VELK_ERFCMD_CNF::GetRxRssiCaPathLossTableConfirmMessageHandler"))
      .Need(result)
      .Put("param.routeIndex", route_index)
      .Wait(Effective(ms_timeout))
      .Then(ReturnCodeConfirmMessageHandler)
      .Then(ERF_GetPathLossSettingEx, result);
}

VELK_RESULT VELK_ERf_SetPathLossSettingEx_r(int handle, uint8_t table_type,
                                            const ERfRSSIBandGainTable_Ex* table,
                                            uint32_t ms_timeout, ERfTestRSSISetStatus* status) {
  if (status != nullptr) *status = ERF_RSSI_SET_INVALID;
  return Exchange(handle, __func__, ErfCommand(ERF_TEST_CMD_SET_RSSI_SETTING_EX))
      .Need(status)
      .PutPeer(kCaGainTable, {}, table, {Arm("ca_gain_tbl", TableOfType(table_type))})
      .Put("param.rssiTableType", table_type)
      .Wait(Effective(ms_timeout))
      .Then(ReturnCodeConfirmMessageHandler);
}
