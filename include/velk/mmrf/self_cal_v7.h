// The self-calibration of V7. The target keeps its results as numbered items of bytes; what a read
// fills can be passed to the write as it is.
#ifndef VELK_MMRF_SELF_CAL_V7_H
#define VELK_MMRF_SELF_CAL_V7_H

#include "velk/mmrf/types.h"

typedef struct MMRfTestCmdStartRfSelfKReqV7 {
  uint16_t self_k_stage;
} MMRfTestCmdStartRfSelfKReqV7;

typedef struct MMRfTestResultStartRfSelfKCnfV7 {
  uint16_t self_k_stage;
  uint16_t status;  // any but 1 gives VELK_FAILED
} MMRfTestResultStartRfSelfKCnfV7;

typedef struct MMRfTestCmdRfSelfKDataStringInfo_T {
  uint16_t item_index;
  uint16_t item_size;  // bytes
  char key[64];
} MMRfTestCmdRfSelfKDataStringInfo_T;

typedef struct MMRfTestCmdGetRfSelfKStrCnfV7 {
  uint16_t count;
  MMRfTestCmdRfSelfKDataStringInfo_T items[960];
} MMRfTestCmdGetRfSelfKStrCnfV7;

typedef struct MMRfTestResultGetRfSelfKDbgInfoCnfV7 {
  uint16_t dbg_info_entry_num;
  uint8_t data[32768];
} MMRfTestResultGetRfSelfKDbgInfoCnfV7;

typedef struct MMRfTestCmdGetRfSelfKReqV7 {
  uint16_t item_index;
} MMRfTestCmdGetRfSelfKReqV7;

typedef struct MMRfTestCmdSetRfSelfKReqV7 {
  uint16_t item_index;
  uint16_t item_size;  // bytes in use of data
  uint8_t data[MMTST_MAX_PEER_BUF_SIZE];
} MMRfTestCmdSetRfSelfKReqV7;

VELK_API VELK_RESULT VELK_MMRf_StartSelfCal_V7_r(int handle, uint32_t ms_timeout,
                                                 const MMRfTestCmdStartRfSelfKReqV7* req,
                                                 MMRfTestResultStartRfSelfKCnfV7* cnf);
// Lists the items.
VELK_API VELK_RESULT VELK_MMRf_GetSelfCalDataString_V7_r(int handle, uint32_t ms_timeout,
                                                         MMRfTestCmdGetRfSelfKStrCnfV7* cnf);
VELK_API VELK_RESULT VELK_MMRf_GetSelfCalData_V7_r(int handle, uint32_t ms_timeout,
                                                   const MMRfTestCmdGetRfSelfKReqV7* req,
                                                   MMRfTestCmdSetRfSelfKReqV7* item);
VELK_API VELK_RESULT VELK_MMRf_SetSelfCalData_V7_r(int handle, uint32_t ms_timeout,
                                                   const MMRfTestCmdSetRfSelfKReqV7* item);
// Of the last run.
VELK_API VELK_RESULT VELK_MMRf_GetSelfCalDebugInfo_V7_r(int handle, uint32_t ms_timeout,
                                                        MMRfTestResultGetRfSelfKDbgInfoCnfV7* cnf);

#endif
