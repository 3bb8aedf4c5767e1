// The radio calibrates itself, and hands the results to a tool that keeps them and writes them
// back. A result is written only on success. Whether the calibration was good is for the caller to
// see, in `is_error_occur` and `stage_set_sts`.
#ifndef VELK_MMRF_SELF_CAL_H
#define VELK_MMRF_SELF_CAL_H

#include "velk/mmrf/radios.h"

// --- V1: a result is a number of records. `lid_index` names one.

typedef struct MMRfTestCmdStartRfSelfKReq {
  uint16_t rat_idx;
  uint16_t do_self_k;
} MMRfTestCmdStartRfSelfKReq;

typedef struct MMRfTestResultStartRfSelfKCnf {
  uint16_t rat_idx;
  uint16_t lid_total_num;  // records
  uint16_t is_error_occur;
} MMRfTestResultStartRfSelfKCnf;

typedef struct MMRfTestCmdGetRfSelfKReq {
  uint16_t rat_idx;
  uint16_t lid_index;
} MMRfTestCmdGetRfSelfKReq;
typedef MMRfTestCmdGetRfSelfKReq MMRfTestCmdGetRfSelfKDataLenReq;
typedef MMRfTestCmdGetRfSelfKReq MMRfTestResultSetRfSelfKCnf;

typedef struct MMRfTestCmdGetRfSelfKDataLenCnf {
  uint16_t rat_idx;
  uint16_t lid_index;
  uint16_t lid_size;  // bytes
} MMRfTestCmdGetRfSelfKDataLenCnf;

typedef struct MMRfTestCmdGetRfSelfKCnf {
  uint16_t rat_idx;
  uint16_t lid_index;
  uint16_t lid_size;
  uint8_t data[16384] VELK_UNUSED;
} MMRfTestCmdGetRfSelfKCnf;

typedef struct MMRfTestCmdSetRfSelfKReq {
  uint16_t rat_idx;
  uint16_t lid_index;
  uint16_t lid_size;
  uint8_t data[MMRF_ROOM_FOR(uint8_t)] VELK_UNUSED;
} MMRfTestCmdSetRfSelfKReq;

typedef struct MMRfTestCmdGetRfSelfKStrReq {
  uint16_t rat_idx;
} MMRfTestCmdGetRfSelfKStrReq;
typedef MMRfTestCmdGetRfSelfKStrReq MMRfTestCmdGetRfSelfKDbgInfo;

// In keys and debug information, what the target doesn't send is zeros.
typedef struct MMRfTestCmdGetRfSelfKStrCnf {
  uint16_t rat_idx;
  uint16_t lid_total_num;
  char keys[4096] VELK_UNUSED;  // a text that describes the records
} MMRfTestCmdGetRfSelfKStrCnf;

typedef struct MMRfTestResultGetRfSelfKDbgInfo {
  uint16_t rat_idx;
  uint16_t lid_entry_num;
  uint8_t dbg_info[8192] VELK_UNUSED;
} MMRfTestResultGetRfSelfKDbgInfo;

VELK_API VELK_RESULT VELK_MMRf_StartSelfCal(uint32_t ms_timeout,
                                            const MMRfTestCmdStartRfSelfKReq* req,
                                            MMRfTestResultStartRfSelfKCnf* cnf);
VELK_API VELK_RESULT VELK_MMRf_StartSelfCal_r(int handle, uint32_t ms_timeout,
                                              const MMRfTestCmdStartRfSelfKReq* req,
                                              MMRfTestResultStartRfSelfKCnf* cnf);
VELK_API VELK_RESULT VELK_MMRf_GetSelfCalDataLen(uint32_t ms_timeout,
                                                 const MMRfTestCmdGetRfSelfKDataLenReq* req,
                                                 MMRfTestCmdGetRfSelfKDataLenCnf* cnf);
VELK_API VELK_RESULT VELK_MMRf_GetSelfCalDataLen_r(int handle, uint32_t ms_timeout,
                                                   const MMRfTestCmdGetRfSelfKDataLenReq* req,
                                                   MMRfTestCmdGetRfSelfKDataLenCnf* cnf);
VELK_API VELK_RESULT VELK_MMRf_GetSelfCalData(uint32_t ms_timeout,
                                              const MMRfTestCmdGetRfSelfKReq* req,
                                              MMRfTestCmdGetRfSelfKCnf* cnf);
VELK_API VELK_RESULT VELK_MMRf_GetSelfCalData_r(int handle, uint32_t ms_timeout,
                                                const MMRfTestCmdGetRfSelfKReq* req,
                                                MMRfTestCmdGetRfSelfKCnf* cnf);
VELK_API VELK_RESULT VELK_MMRf_SetSelfCalData(uint32_t ms_timeout,
                                              const MMRfTestCmdSetRfSelfKReq* req,
                                              MMRfTestResultSetRfSelfKCnf* cnf);
VELK_API VELK_RESULT VELK_MMRf_SetSelfCalData_r(int handle, uint32_t ms_timeout,
                                                const MMRfTestCmdSetRfSelfKReq* req,
                                                MMRfTestResultSetRfSelfKCnf* cnf);
VELK_API VELK_RESULT VELK_MMRf_GetSelfCalDataString(uint32_t ms_timeout,
                                                    const MMRfTestCmdGetRfSelfKStrReq* req,
                                                    MMRfTestCmdGetRfSelfKStrCnf* cnf);
VELK_API VELK_RESULT VELK_MMRf_GetSelfCalDataString_r(int handle, uint32_t ms_timeout,
                                                      const MMRfTestCmdGetRfSelfKStrReq* req,
                                                      MMRfTestCmdGetRfSelfKStrCnf* cnf);
VELK_API VELK_RESULT VELK_MMRf_GetSelfCalDebugInfo(uint32_t ms_timeout,
                                                   const MMRfTestCmdGetRfSelfKDbgInfo* req,
                                                   MMRfTestResultGetRfSelfKDbgInfo* cnf);
VELK_API VELK_RESULT VELK_MMRf_GetSelfCalDebugInfo_r(int handle, uint32_t ms_timeout,
                                                     const MMRfTestCmdGetRfSelfKDbgInfo* req,
                                                     MMRfTestResultGetRfSelfKDbgInfo* cnf);

// --- V2: stages, each with its items, of which a call moves up to 16

typedef struct MMRfTestCmdStartRfSelfKReqV2 {
  uint16_t rat_idx;
  uint16_t self_k_stage;
  uint16_t do_self_k;
} MMRfTestCmdStartRfSelfKReqV2;

typedef struct MMRfTestResultStartRfSelfKV2_Pdu {
  uint16_t item_index[256];
  uint16_t item_size[256];  // bytes
} MMRfTestResultStartRfSelfKV2_Pdu;

typedef struct MMRfTestResultStartRfSelfKCnfV2 {
  uint16_t rat_idx;
  uint16_t self_k_stage;
  uint16_t stage_set_sts;
  uint16_t total_item_cnt;
  MMRfTestResultStartRfSelfKV2_Pdu items VELK_UNUSED;  // zeros when status or count is 0
} MMRfTestResultStartRfSelfKCnfV2;

typedef struct MMRfTestCmdGetRfSelfKReqV2 {
  uint16_t rat_idx;
  uint16_t self_k_stage;
  uint16_t total_item_cnt;
  uint16_t item_index[16];
} MMRfTestCmdGetRfSelfKReqV2;

typedef struct MMRfTestCmdGetRfSelfKCnfV2 {
  uint16_t rat_idx;
  uint16_t self_k_stage;
  uint16_t stage_set_sts;  // 0: the items may have no data
  uint16_t total_item_cnt;
  uint16_t item_index[16];
  uint16_t item_size[16];   // bytes
  uint16_t mem_offset[16];  // in data_buffer
  uint8_t data_buffer[61440] VELK_UNUSED;
} MMRfTestCmdGetRfSelfKCnfV2;

typedef struct MMRfTestCmdSetRfSelfKReqV2 {
  uint16_t rat_idx;
  uint16_t self_k_stage;
  uint16_t total_item_cnt;
  uint16_t item_index[16];
  uint16_t item_size[16];   // bytes
  uint16_t mem_offset[16];  // in data_buffer
  uint8_t data_buffer[61440] VELK_UNUSED;
} MMRfTestCmdSetRfSelfKReqV2;

typedef struct MMRfTestResultSetRfSelfKCnfV2 {
  uint16_t rat_idx;
  uint16_t self_k_stage;
  uint16_t stage_set_sts;
  uint16_t total_item_cnt;
  uint16_t item_index[16];
} MMRfTestResultSetRfSelfKCnfV2;

typedef struct MMRfTestCmdGetRfSelfKStrReqV2 {
  uint16_t rat_idx;
  uint16_t self_k_stage;
} MMRfTestCmdGetRfSelfKStrReqV2;
typedef MMRfTestCmdGetRfSelfKStrReqV2 MMRfTestCmdGetRfSelfKDbgInfoReqV2;

typedef struct MMRfSelfCalKeyV2 {
  char text[64];
} MMRfSelfCalKeyV2;

typedef struct MMRfTestCmdGetRfSelfKStrCnfV2 {
  uint16_t rat_idx;
  uint16_t self_k_stage;
  uint16_t stage_set_sts;
  uint16_t total_item_cnt;
  MMRfSelfCalKeyV2 keys[256] VELK_UNUSED;  // one for each item
} MMRfTestCmdGetRfSelfKStrCnfV2;

typedef struct MMRfTestResultGetRfSelfKDbgInfoCnfV2 {
  uint16_t rat_idx;
  uint16_t self_k_stage;
  uint16_t stage_set_sts;
  uint16_t dbg_info_entry_num;
  uint8_t dbg_info[16384] VELK_UNUSED;
} MMRfTestResultGetRfSelfKDbgInfoCnfV2;

VELK_API VELK_RESULT VELK_MMRf_StartSelfCal_V2(uint32_t ms_timeout,
                                               const MMRfTestCmdStartRfSelfKReqV2* req,
                                               MMRfTestResultStartRfSelfKCnfV2* cnf);
VELK_API VELK_RESULT VELK_MMRf_StartSelfCal_V2_r(int handle, uint32_t ms_timeout,
                                                 const MMRfTestCmdStartRfSelfKReqV2* req,
                                                 MMRfTestResultStartRfSelfKCnfV2* cnf);
VELK_API VELK_RESULT VELK_MMRf_GetSelfCalData_V2(uint32_t ms_timeout,
                                                 const MMRfTestCmdGetRfSelfKReqV2* req,
                                                 MMRfTestCmdGetRfSelfKCnfV2* cnf);
VELK_API VELK_RESULT VELK_MMRf_GetSelfCalData_V2_r(int handle, uint32_t ms_timeout,
                                                   const MMRfTestCmdGetRfSelfKReqV2* req,
                                                   MMRfTestCmdGetRfSelfKCnfV2* cnf);
VELK_API VELK_RESULT VELK_MMRf_SetSelfCalData_V2(uint32_t ms_timeout,
                                                 const MMRfTestCmdSetRfSelfKReqV2* req,
                                                 MMRfTestResultSetRfSelfKCnfV2* cnf);
VELK_API VELK_RESULT VELK_MMRf_SetSelfCalData_V2_r(int handle, uint32_t ms_timeout,
                                                   const MMRfTestCmdSetRfSelfKReqV2* req,
                                                   MMRfTestResultSetRfSelfKCnfV2* cnf);
VELK_API VELK_RESULT VELK_MMRf_GetSelfCalDataString_V2(uint32_t ms_timeout,
                                                       const MMRfTestCmdGetRfSelfKStrReqV2* req,
                                                       MMRfTestCmdGetRfSelfKStrCnfV2* cnf);
VELK_API VELK_RESULT VELK_MMRf_GetSelfCalDataString_V2_r(int handle, uint32_t ms_timeout,
                                                         const MMRfTestCmdGetRfSelfKStrReqV2* req,
                                                         MMRfTestCmdGetRfSelfKStrCnfV2* cnf);
VELK_API VELK_RESULT VELK_MMRf_GetSelfCalDebugInfo_V2(uint32_t ms_timeout,
                                                      const MMRfTestCmdGetRfSelfKDbgInfoReqV2* req,
                                                      MMRfTestResultGetRfSelfKDbgInfoCnfV2* cnf);
VELK_API VELK_RESULT VELK_MMRf_GetSelfCalDebugInfo_V2_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmdGetRfSelfKDbgInfoReqV2* req,
    MMRfTestResultGetRfSelfKDbgInfoCnfV2* cnf);

#endif
