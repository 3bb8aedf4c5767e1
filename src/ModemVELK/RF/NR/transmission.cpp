// Test transmissions of the NR radio.
#include "ModemVELK/RF/NR/nrf.h"
#include "messages/modem/rf_nr.h"
#include "velk/rf_nr.h"

VELK_RESULT VELK_NRf_TestStop_V7_r(int handle, uint32_t ms_timeout) {
  return Exchange(handle, __func__, NrfCommand(1)).PutParam().Wait(Effective(ms_timeout));
}

VELK_RESULT VELK_NRf_ResetCounter_r(int handle, uint32_t ms_timeout) {
  return Exchange(handle, __func__, NrfCommand(12)).PutParam().Wait(Effective(ms_timeout));
}

VELK_RESULT VELK_NRf_TxPusch_V7_r(int handle, uint32_t ms_timeout,
                                  const NRfTestCmd_StartPuschTxCaV7* req, uint32_t* status) {
  return Exchange(handle, __func__, NrfCommand(3))
      .Need(status)
      .PutParam(req)
      .Wait(Effective(ms_timeout))
      .GetParam(status);
}

VELK_RESULT VELK_NRf_TxPusch_V8(int handle, uint32_t ms_timeout,
                                const NRfTestCmd_StartPuschMultiClusterTxCa_ReqParam* req,
                                uint32_t* status) {
  return Exchange(handle, __func__, NrfCommand(59))
      .Need(status)
      .PutParam(req)
      .Wait(Effective(ms_timeout))
      .GetParam(status);
}

VELK_RESULT VELK_NRf_GetPuschTxDLFreq_V7_r(int handle, uint32_t ms_timeout,
                                           const NRfTestCmd_GetDlFreqV7* req,
                                           NRfTestResult_GetDlFreqV7* cnf) {
  Exchange exchange(handle, __func__, NrfCommand(11));
  modem::NRfTestResult_GetDLFreqV7 told;
  return exchange.Need(cnf).PutParam(req).Wait(Effective(ms_timeout)).GetParam(&told).Step([&] {
    *cnf = {told.status.l1cStatus, told.dlFreq};
    if (cnf->status == 0) return VELK_SUCCESS;
    exchange.trace().Error().Print("L1 sync status(%u) != SUCCESS(0)", cnf->status);
    return VELK_FAILED;
  });
}

VELK_RESULT VELK_NRf_TrxCfgUpdateCfg_r(int handle, uint32_t ms_timeout,
                                       NRfTestCmd_TRX_Updt_ReqParam* req) {
  Exchange exchange(handle, __func__, NrfCommand(14));
  return exchange.Need(req)
      .Step([&, function = __func__] {
        if (req->opMode <= 1) return VELK_SUCCESS;
        exchange.trace().Error().Print("%s(): Not Support this mode: %d!", function, req->opMode);
        return VELK_FAILED;
      })
      .PutParam(req)
      .Wait(Effective(ms_timeout));
}
