// Continuous waves of the later generations.
#include "ModemVELK/RF/MMRF/transaction.h"

VELK_RESULT VELK_MMRf_EN_GetRxGainInfo_V9_r(int handle, uint32_t ms_timeout,
                                            const MMRfTestCmd_EnGetRxGainInfoV9_ReqParam* req,
                                            MMRfTestCmd_EnGetRxGainInfoV9_Cnf* cnf) {
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_EN_GET_RX_GAIN_INFO_V9))
      .Need(cnf)
      .PutParam(req)
      .Wait(Effective(ms_timeout))
      .Then([&](Exchange& exchange) {
        exchange.GetPeerBytes(&cnf->cnfPeer).GetParam(Padded(&cnf->cnfLocal, 0));
      });
}

VELK_RESULT VELK_MMRf_EN_Rssi_V9_r(int handle, uint32_t ms_timeout,
                                   const MMRfTestCmd_EnCwRssiV9_ReqParam* req,
                                   MMRfTestCmd_EnCwRssiV9_CnfPdu* cnf) {
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_EN_CW_RSSI_V9))
      .Need(cnf)
      .PutParam(req)
      .Wait(Effective(ms_timeout))
      .GetPeerBytes(cnf);
}

VELK_RESULT VELK_MMRf_EN_ContRx_V8_r(int handle, uint32_t ms_timeout,
                                     const MMRfTestCmd_EnStartCwContRxV8_ReqParam* req) {
  return VELK_MMRf_SendCommandInternal({handle, __func__}, ms_timeout,
                                       MMRF_TEST_CMD_EN_START_CW_CONT_RX_V8, req);
}

VELK_RESULT VELK_MMRf_EN_ContRx_V9_r(int handle, uint32_t ms_timeout,
                                     const MMRfTestCmd_EnStartCwContRxV9_ReqParam* req) {
  return VELK_MMRf_SendCommandInternal({handle, __func__}, ms_timeout,
                                       MMRF_TEST_CMD_EN_START_CW_CONT_RX_V9, req);
}

VELK_RESULT VELK_MMRf_AfcSingleToneTx_r(int handle, uint32_t ms_timeout,
                                        const MMRfTestCmdAfcSingleToneTx* req) {
  return VELK_MMRf_SendCommandInternal({handle, __func__}, ms_timeout,
                                       MMRF_TEST_CMD_START_AFC_SINGLE_TONE_TX, req);
}

VELK_RESULT VELK_MMRf_RxAfcCal_r(int handle, uint32_t ms_timeout,
                                 const MMRfTestCmd_EN_RxAfcCal_ReqParam* req,
                                 MMRfTestCmd_EnRxAfcCal_CnfParam* cnf) {
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_EN_RX_AFC_CAL))
      .Need(cnf)
      .PutParam(req)
      .Wait(Effective(ms_timeout))
      .GetParam(cnf)
      .Then([&](const Exchange& exchange) {
        if (cnf->status == 0) return VELK_SUCCESS;
        exchange.trace().Error().Print("Get RX AFC result status(%d) != SUCCESS(0)", cnf->status);
        return VELK_FAILED;
      });
}
