// The NR radio calibrates its millimetre waves (FR2) itself, by a profile. The results are items of
// NVRAM, which a tool may read and write back. No function judges what a result says.
#ifndef VELK_NR_FR2_SELF_CAL_H
#define VELK_NR_FR2_SELF_CAL_H

#include "velk/types.h"

typedef struct FR2SelfCalDataResult {
  uint32_t length;  // bytes
  char* data;
} FR2SelfCalDataResult;

// --- The profile

typedef struct NL1TST_FR2_GetProfileInfo_CnfParam {
  uint16_t reserved;
} NL1TST_FR2_GetProfileInfo_CnfParam;

typedef struct NL1TST_FR2_GetProfileInfo_CnfPdu {
  uint8_t profile[64000];  // 0 behind what the target sends
} NL1TST_FR2_GetProfileInfo_CnfPdu;

typedef struct NL1TST_FR2_WriteProfile_ReqParam {
  uint8_t reserved[514];
} NL1TST_FR2_WriteProfile_ReqParam;

typedef struct NL1TST_FR2_WriteProfile_CnfParam {
  uint8_t reserved[514];
} NL1TST_FR2_WriteProfile_CnfParam;

VELK_API VELK_RESULT VELK_NRf_GetFR2ProfileInfo(int handle, uint32_t ms_timeout,
                                                NL1TST_FR2_GetProfileInfo_CnfParam* cnf,
                                                NL1TST_FR2_GetProfileInfo_CnfPdu* pdu);
VELK_API VELK_RESULT VELK_NRf_WriteFR2ProfileInfo(int handle, uint32_t ms_timeout,
                                                  NL1TST_FR2_WriteProfile_ReqParam* req,
                                                  FR2SelfCalDataResult* data,
                                                  NL1TST_FR2_WriteProfile_CnfParam* cnf);

// --- The calibration, and what the target says about it

typedef struct NL1TST_FR2_StartSelfCal_CnfParam {
  uint8_t result;
  uint8_t reserved[259];
} NL1TST_FR2_StartSelfCal_CnfParam;

typedef struct NRfFr2SelfCalRecord {
  uint8_t reserved[128];
} NRfFr2SelfCalRecord;

typedef struct NL1TST_FR2_GetRfSelfCalInfo_CnfParam {
  uint16_t record_count;
} NL1TST_FR2_GetRfSelfCalInfo_CnfParam;
typedef NL1TST_FR2_GetRfSelfCalInfo_CnfParam NL1TST_FR2_GetRfSelfCalDbgInfo_CnfParam;

typedef struct NL1TST_FR2_GetRfSelfCalInfo_CnfPdu {
  NRfFr2SelfCalRecord records[511];
} NL1TST_FR2_GetRfSelfCalInfo_CnfPdu;

// A list in the caller's array, which grows with each call until the caller sets `count` to 0.
typedef struct NL1TST_FR2_GetRfSelfCalDbgInfo_CnfPdu {
  NRfFr2SelfCalRecord* records;
  uint32_t capacity;
  uint32_t count;
} NL1TST_FR2_GetRfSelfCalDbgInfo_CnfPdu;

VELK_API VELK_RESULT VELK_NRf_StartFR2SelfCal(int handle, uint32_t ms_timeout,
                                              NL1TST_FR2_StartSelfCal_CnfParam* cnf);
VELK_API VELK_RESULT VELK_NRf_GetFR2SelfCalInfo(int handle, uint32_t ms_timeout,
                                                NL1TST_FR2_GetRfSelfCalInfo_CnfParam* cnf,
                                                NL1TST_FR2_GetRfSelfCalInfo_CnfPdu* pdu);
// `cnf` counts the new records, at most 511. Without room for all of them the result is
// VELK_BUFFER_SIZE_MISMATCH, and none is added.
VELK_API VELK_RESULT VELK_NRf_GetFR2SelfCalDebugInfo(int handle, uint32_t ms_timeout,
                                                     NL1TST_FR2_GetRfSelfCalDbgInfo_CnfParam* cnf,
                                                     NL1TST_FR2_GetRfSelfCalDbgInfo_CnfPdu* pdu);

// --- Its results

enum { NRF_FR2_SELF_CAL_DATA_SIZE = 65535 };  // no target sends more

typedef struct NL1TST_FR2_RfSelfCalItem_T {
  uint16_t module;
  uint16_t nvram_lid;
  uint16_t nvram_rid;
  uint16_t item_size;  // bytes
} NL1TST_FR2_RfSelfCalItem_T;

typedef struct NL1TST_FR2_RfSelfCal_ResultInfo_T {
  NL1TST_FR2_RfSelfCalItem_T item;
  uint16_t mem_offset;  // where it begins in the data
} NL1TST_FR2_RfSelfCal_ResultInfo_T;

typedef struct NL1TST_FR2_GetRfSelfCalResult_ReqParam {
  uint16_t total_item_cnt;
  NL1TST_FR2_RfSelfCalItem_T items[64] VELK_COUNTED_BY(total_item_cnt);
} NL1TST_FR2_GetRfSelfCalResult_ReqParam;
typedef NL1TST_FR2_GetRfSelfCalResult_ReqParam NL1TST_FR2_SetRfSelfCalResult_CnfParam;

typedef struct NL1TST_FR2_SetRfSelfCalResult_ReqParam {
  uint16_t total_item_cnt;
  NL1TST_FR2_RfSelfCal_ResultInfo_T items[64] VELK_COUNTED_BY(total_item_cnt);
} NL1TST_FR2_SetRfSelfCalResult_ReqParam;
typedef NL1TST_FR2_SetRfSelfCalResult_ReqParam NL1TST_FR2_GetRfSelfCalResult_CnfParam;

// `data` gets the bytes up to the end of the items, wherever the target puts them. So it needs
// room for NRF_FR2_SELF_CAL_DATA_SIZE.
VELK_API VELK_RESULT VELK_NRf_GetFR2SelfCalResult(int handle, uint32_t ms_timeout,
                                                  const NL1TST_FR2_GetRfSelfCalResult_ReqParam* req,
                                                  NL1TST_FR2_GetRfSelfCalResult_CnfParam* cnf,
                                                  char* data);
VELK_API VELK_RESULT VELK_NRf_SetFR2SelfCalResult(int handle, uint32_t ms_timeout,
                                                  NL1TST_FR2_SetRfSelfCalResult_ReqParam* req,
                                                  FR2SelfCalDataResult* data,
                                                  NL1TST_FR2_SetRfSelfCalResult_CnfParam* cnf);

#endif
