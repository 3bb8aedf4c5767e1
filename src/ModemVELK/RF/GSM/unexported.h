// What the library knows and doesn't export.
#pragma once

#include "velk/gsm/fdt.h"
#include "velk/nvram_gsm_types.h"

VELK_RESULT VELK_Rf_StartFdtDL_Lpm_512p(unsigned ms_timeout, const Rf_DTS_REQ_512P_T* req,
                                        Rf_DTS_CNF_512P_T* cnf);
VELK_RESULT VELK_Rf_StartFdtDL_Lpm_512p_r(int handle, unsigned ms_timeout,
                                          const Rf_DTS_REQ_512P_T* req, Rf_DTS_CNF_512P_T* cnf);

VELK_RESULT VELK_Rf_EPSK_SetRampTable_Ex(unsigned ms_timeout, FrequencyBand band,
                                         const l1cal_rampTable_T_Ex* table);
VELK_RESULT VELK_Rf_EPSK_SetRampTable_Ex_r(int handle, unsigned ms_timeout, FrequencyBand band,
                                           const l1cal_rampTable_T_Ex* table);
VELK_RESULT VELK_Rf_EPSK_SetRampTable_Ex2(unsigned ms_timeout, FrequencyBand band,
                                          const l1cal_rampTable_T_Ex2* table);
VELK_RESULT VELK_Rf_EPSK_SetRampTable_Ex2_r(int handle, unsigned ms_timeout, FrequencyBand band,
                                            const l1cal_rampTable_T_Ex2* table);
