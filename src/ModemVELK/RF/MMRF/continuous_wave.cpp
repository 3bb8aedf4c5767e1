// Continuous waves of the LTE and the NR radio.
#include <cstring>

#include "ModemVELK/RF/MMRF/mmrf.h"
#include "messages/modem/rf_mmrf.h"

namespace {

constexpr char kRssiPeer[] = "MMRfTestCmd_EnCwRssi_CnfPeerBuf";

UnionMembers FormOfType(std::uint32_t rx_struct_type) {
  return {rx_struct_type == MMTST_RX_STRUCTURE_TYPE_GBG ? "gbg" : "sc"};
}

template <class Request>
UnionMembers FormOfRoute(const Request& req) {
  return {req.routeidx >= 512 && !req.is_partialon ? "gbg" : "sc"};
}

VELK_RESULT ReadRxGains(Exchange& exchange, MMRfTestResult_En_GetRxGainInfoV7* result) {
  std::memset(result, 0, sizeof *result);
  modem::MMRfTestResult_En_GetRxGainInfoV7 status;
  modem::MMRfTestCmd_EnGetRxGainInfo_CnfPeerBuf gains;
  exchange.GetParam(&status).GetPeerBytes(
      &gains, {.members = [&] { return FormOfType(status.rx_struct_type); }});
  if (exchange != VELK_SUCCESS) return exchange;
  result->dl_power = gains.dl_power;
  result->rx_struct_type = status.rx_struct_type;
  const bool gain_by_gain = status.rx_struct_type == MMTST_RX_STRUCTURE_TYPE_GBG;
  std::memcpy(&result->output, &gains.output,
              gain_by_gain ? sizeof gains.output.gbg : sizeof gains.output.sc);
  return VELK_SUCCESS;
}

}  // namespace

VELK_RESULT VELK_MMRf_EN_TestStop_V7_r(int handle, uint32_t ms_timeout, MMTST_RAT_E rat) {
  return VELK_MMRf_SendCommandInternal({handle, __func__}, ms_timeout, MMRF_TEST_CMD_EN_STOP, &rat);
}

VELK_RESULT VELK_MMRf_EN_StartSingleToneTx_V7_r(int handle, uint32_t ms_timeout,
                                                const MMRfTestCmd_En_SartTxCwToneV7* req) {
  return VELK_MMRf_SendCommandInternal({handle, __func__}, ms_timeout,
                                       MMRF_TEST_CMD_EN_START_CW_TX_TONE, req);
}

VELK_RESULT VELK_MMRf_EN_FetchTxPdValue_V7_r(int handle, uint32_t ms_timeout, MMTST_RAT_E rat,
                                             int16_t* value) {
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_EN_FETCH_CW_TX_PD_VALUE))
      .Need(value)
      .PutParam(&rat)
      .Wait(Effective(ms_timeout))
      .GetParam(value)
      .Then([=](const Exchange& exchange) {
        exchange.trace().Info().Print("param.en_TxPdValue = %d", *value);
        return VELK_SUCCESS;
      });
}

VELK_RESULT VELK_MMRf_EN_GetRxGainInfo_V7_r(int handle, uint32_t ms_timeout,
                                            const MMRfTestCmd_En_GetRxGainInfoV7* req,
                                            MMRfTestResult_En_GetRxGainInfoV7* result) {
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_EN_GET_RX_GAIN_INFO))
      .Need(result)
      .PutParam(req, {.members = [=] { return FormOfType(req->rxInfoType); }})
      .Wait(Effective(ms_timeout))
      .Then(ReadRxGains, result);
}

VELK_RESULT VELK_MMRf_EN_Rssi_V7_r(int handle, uint32_t ms_timeout,
                                   const MMRfTestCmd_En_RssiV7* req,
                                   MMRfTestResult_En_RssiV7* result) {
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_EN_CW_RSSI))
      .Need(result)
      .PutParam(req, {.members = [=] { return FormOfRoute(*req); }})
      .Wait(Effective(ms_timeout))
      .GetPeerBytes(result, {kRssiPeer, [=] { return FormOfType(result->rx_struct_type); }});
}

VELK_RESULT VELK_MMRf_EN_Rssi_V8_r(int handle, uint32_t ms_timeout,
                                   const MMRfTestCmd_En_RssiV8* req,
                                   MMRfTestResult_En_RssiV8* result) {
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_EN_CW_RSSI_V8))
      .Need(result)
      .PutParam(req, {.members = [=] { return FormOfRoute(*req); }})
      .Wait(Effective(ms_timeout))
      .GetPeerBytes(result, {kRssiPeer, [=] { return FormOfType(result->rx_struct_type); }});
}

VELK_RESULT VELK_MMRf_EN_ContRx_V7_r(int handle, uint32_t ms_timeout,
                                     const MMRfTestCmd_En_SartCwContRxV7* req) {
  return VELK_MMRf_SendCommandInternal({handle, __func__}, ms_timeout,
                                       MMRF_TEST_CMD_EN_START_CW_CONT_RX, req,
                                       ShownAs{.members = [=] { return FormOfRoute(*req); }});
}
