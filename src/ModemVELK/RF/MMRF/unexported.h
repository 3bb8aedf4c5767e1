// What the library knows and doesn't export.
#pragma once

#include <cstdint>
#include <vector>

#include "VelkHandle/fun_log_sentry.h"
#include "messages/modem/rf_mmrf_front_end.h"
#include "velk/mmrf/config_items.h"

// The link between baseband and transceiver. What the result means is the target's affair.
VELK_RESULT VELK_MMRf_Start_serdes_test(std::uint32_t ms_timeout,
                                        modem::MMRfTestCmd_SerdesTest_Cnf* cnf);
VELK_RESULT VELK_MMRf_Start_serdes_test_r(int handle, std::uint32_t ms_timeout,
                                          modem::MMRfTestCmd_SerdesTest_Cnf* cnf);

// VELK_INVALID_ARGUMENTS when an entry isn't one that writes.
VELK_RESULT VELK_MMRf_SetBpiData_v7_r(int handle, std::uint32_t ms_timeout,
                                      const modem::MMRfTestCmd_GetSetBPIDATA_V7_ReqPdu* req);
VELK_RESULT VELK_MMRf_GetBpiData_v7_r(int handle, std::uint32_t ms_timeout,
                                      const modem::MMRfTestCmd_GetSetBPIDATA_V7_ReqPdu* req,
                                      modem::MMRfTestCmd_Get_SetBPIDATA_V7_CnfPdu* cnf);

// One of the lists of dynamic_query.h in a single call.
using MMTST_TX_ROUTE_INFO_EXT_DQ_T = std::vector<MMTST_TX_INFO_EXT_T>;
VELK_RESULT VELK_MMRf_GetMaxPrfPerRoute_V7_DQ_r(const CVELKFunLogSentry& call,
                                                std::uint32_t ms_timeout, MMTST_RAT_E rat,
                                                MMTST_TX_ROUTE_INFO_EXT_DQ_T* list);
