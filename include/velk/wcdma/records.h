// Tables that the WCDMA radio takes in the form in which NVRAM stores them.
//
// The NVRAM database tells that form, so it must be loaded: VELK_FAILED when it has the record for
// no band.
#ifndef VELK_WCDMA_RECORDS_H
#define VELK_WCDMA_RECORDS_H

#include "velk/nvram_wcdma_types.h"
#include "velk/rf_types.h"

typedef struct URfTestCmdSetTxDacData_B {
  uint8_t m_u1RfBand;
  ul1cal_txdacData_T_B data;
} URfTestCmdSetTxDacData_B;

typedef struct URfTestCmdSetTxPaOctLevData {
  uint8_t m_u1RfBand;
  ul1cal_txPaOctLevData_T data;
} URfTestCmdSetTxPaOctLevData;

VELK_API VELK_RESULT VELK_3Grf_SetTxDacData_B(unsigned ms_timeout,
                                              const URfTestCmdSetTxDacData_B* req);
VELK_API VELK_RESULT VELK_3Grf_SetTxDacData_B_r(int handle, unsigned ms_timeout,
                                                const URfTestCmdSetTxDacData_B* req);
VELK_API VELK_RESULT VELK_3Grf_SetTxPaOctLevData(unsigned ms_timeout,
                                                 const URfTestCmdSetTxPaOctLevData* req);
VELK_API VELK_RESULT VELK_3Grf_SetTxPaOctLevData_r(int handle, unsigned ms_timeout,
                                                   const URfTestCmdSetTxPaOctLevData* req);

#endif
