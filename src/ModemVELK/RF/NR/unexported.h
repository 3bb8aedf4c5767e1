// What the library knows and doesn't export.
#pragma once

#include <cstdint>

#include "messages/modem/rf_nr.h"

// A scan with LTE and NR carriers together (EN-DC).
VELK_RESULT VELK_NRf_DS_Endc_Rfscan_V7_r(int handle, std::uint32_t ms_timeout,
                                         const modem::NL1TSTCmd_Ds_Endc_Trx_ReqParam* req);
VELK_RESULT VELK_NRf_DS_Endc_Rfscan_Rpt_V7_r(int handle, std::uint32_t ms_timeout,
                                             modem::NL1TSTCmd_Ds_Endc_Rssi_Rpt_CnfParam* cnf);
