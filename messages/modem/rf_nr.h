// Tests of the NR radio.
#pragma once

#include "messages/modem/link.h"
#include "velk/rf_nr.h"

namespace modem {

struct FT_NRF_TEST_REQ {
  FT_H header;
  uint32_t type;
  union {
    NRfTestCmd_StartPuschTxCaV7 startPuschTx;
    NRfTestCmd_StartPuschMultiClusterTxCa_ReqParam startPuschMcTx;
    NRfTestCmd_GetDlFreqV7 getDlFreq;
    NRfTestCmd_TRX_Updt_ReqParam trxUpdt;
  } param;
};
static_assert(offsetof(FT_NRF_TEST_REQ, param) == 12);

struct NRfTestResult_CommonStatus {
  uint32_t l1cStatus;  // 0 when all went well
  uint32_t debug[3];
};
static_assert(sizeof(NRfTestResult_CommonStatus) == 16);

struct NRfTestResult_GetDLFreqV7 {
  NRfTestResult_CommonStatus status;
  uint16_t band;
  uint32_t dlFreq;
};
static_assert(offsetof(NRfTestResult_GetDLFreqV7, dlFreq) == 20);

struct FT_NRF_TEST_CNF {
  FT_H header;
  uint32_t type;
  uint32_t result;  // 1 when the target did it, 2 when it doesn't know the command
  union {
    NRfTestResult_CommonStatus status;
    NRfTestResult_GetDLFreqV7 getDlFreq;
  } param;
};
static_assert(offsetof(FT_NRF_TEST_CNF, param) == 16);

}  // namespace modem
