// A scan with LTE and NR carriers together (EN-DC). The library doesn't export it.
#pragma once

#include <cstdint>

#include "ModemVELK/RF/NR/nrf.h"
#include "messages/modem/rf_nr.h"

inline VELK_RESULT VELK_NRf_DS_Endc_Rfscan_V7_r(int handle, std::uint32_t ms_timeout,
                                                const modem::NL1TSTCmd_Ds_Endc_Trx_ReqParam* req) {
  return VELK_NRf_SendCommandInternal({handle, __func__}, ms_timeout,
                                      NL1TST_VELK_CMD_DS_ENDC_RFSCAN, req);
}

inline VELK_RESULT VELK_NRf_DS_Endc_Rfscan_Rpt_V7_r(
    int handle, std::uint32_t ms_timeout, modem::NL1TSTCmd_Ds_Endc_Rssi_Rpt_CnfParam* cnf) {
  return AskNr({handle, __func__}, NL1TST_VELK_CMD_GET_DS_ENDC_RFSCAN_RPT, ms_timeout, {}, cnf);
}
