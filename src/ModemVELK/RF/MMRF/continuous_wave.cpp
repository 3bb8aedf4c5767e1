// Continuous waves of the LTE and the NR radio.
#include <cstring>

#include "ModemVELK/RF/MMRF/mmrf.h"
#include "messages/modem/rf_mmrf.h"
#include "velk/rf_mmrf.h"

VELK_RESULT VELK_MMRf_EN_TestStop_V7_r(int handle, uint32_t ms_timeout, MMTST_RAT_E rat) {
  return Exchange(handle, __func__, MmrfCommand(103)).PutParam(&rat).Wait(Effective(ms_timeout));
}

VELK_RESULT VELK_MMRf_EN_StartSingleToneTx_V7_r(int handle, uint32_t ms_timeout,
                                                const MMRfTestCmd_En_SartTxCwToneV7* req) {
  return Exchange(handle, __func__, MmrfCommand(108)).PutParam(req).Wait(Effective(ms_timeout));
}

VELK_RESULT VELK_MMRf_EN_FetchTxPdValue_V7_r(int handle, uint32_t ms_timeout, MMTST_RAT_E rat,
                                             int16_t* value) {
  return Exchange(handle, __func__, MmrfCommand(109))
      .Need(value)
      .PutParam(&rat)
      .Wait(Effective(ms_timeout))
      .GetParam(value);
}

VELK_RESULT VELK_MMRf_EN_GetRxGainInfo_V7_r(int handle, uint32_t ms_timeout,
                                            const MMRfTestCmd_En_GetRxGainInfoV7* req,
                                            MMRfTestResult_En_GetRxGainInfoV7* result) {
  modem::MMRfRxGainInfoStatus status;
  modem::MMRfTestCmd_EnGetRxGainInfo_CnfPeerBuf gains;
  return Exchange(handle, __func__, MmrfCommand(110))
      .Need(result)
      .PutParam(req)
      .Wait(Effective(ms_timeout))
      .Step([&] {
        *result = {};
        return VELK_SUCCESS;
      })
      .GetPeerBytes(&gains)
      .GetParam(&status)
      .Step([&] {
        result->dl_power = gains.dl_power;
        result->rx_struct_type = status.rx_struct_type;
        const bool gain_by_gain = status.rx_struct_type == MMTST_RX_STRUCTURE_TYPE_GBG;
        std::memcpy(&result->output, &gains.output,
                    gain_by_gain ? sizeof gains.output.gbg : sizeof gains.output.sc);
        return VELK_SUCCESS;
      });
}

VELK_RESULT VELK_MMRf_EN_Rssi_V7_r(int handle, uint32_t ms_timeout,
                                   const MMRfTestCmd_En_RssiV7* req,
                                   MMRfTestResult_En_RssiV7* result) {
  return Exchange(handle, __func__, MmrfCommand(111))
      .Need(result)
      .PutParam(req)
      .Wait(Effective(ms_timeout))
      .GetPeerBytes(result);
}

VELK_RESULT VELK_MMRf_EN_Rssi_V8_r(int handle, uint32_t ms_timeout,
                                   const MMRfTestCmd_En_RssiV8* req,
                                   MMRfTestResult_En_RssiV8* result) {
  return Exchange(handle, __func__, MmrfCommand(237))
      .Need(result)
      .PutParam(req)
      .Wait(Effective(ms_timeout))
      .GetPeerBytes(result);
}

VELK_RESULT VELK_MMRf_EN_ContRx_V7_r(int handle, uint32_t ms_timeout,
                                     const MMRfTestCmd_En_SartCwContRxV7* req) {
  return Exchange(handle, __func__, MmrfCommand(112)).PutParam(req).Wait(Effective(ms_timeout));
}
