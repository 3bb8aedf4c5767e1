// Continuous waves of the later generations. An array of two has a value for each path. Reserved
// bytes are the target's, and travel as they are.
#ifndef VELK_MMRF_CW_V9_H
#define VELK_MMRF_CW_V9_H

#include "velk/mmrf/types.h"

// There is no union and no structure type in this generation: the modes of the amplifiers go in
// with one value for each path, and the gains come back in the same shape. Their fields match
// `rf_gain` and `digital_gain` of the V9 RSSI request, so the query can feed the measurement.
typedef struct MMRfTestCmd_EnGetRxGainInfoV9_ReqParam {
  MMTST_RAT_E rat;
  MMTST_PWR_MODE_E power_mode;
  uint8_t elna_type[2];
  uint8_t mlna_mode[2];
  uint8_t ilna_mode[2];
  uint8_t aelna_mode[2];
} MMRfTestCmd_EnGetRxGainInfoV9_ReqParam;

typedef struct MMRfTestCmd_EnGetRxGainInfoV9_CnfPdu {
  int16_t dl_power;
  int16_t rf_gain[2];
  int16_t digital_gain[2];
} MMRfTestCmd_EnGetRxGainInfoV9_CnfPdu;

// The gains are one level down, in `cnfPeer`. The V9 RSSI call differs in this: it fills a bare
// CnfPdu without a local part.
typedef struct MMRfTestCmd_EnGetRxGainInfoV9_Cnf {
  uint32_t cnfLocal;  // what the target says beside the gains
  MMRfTestCmd_EnGetRxGainInfoV9_CnfPdu cnfPeer;
} MMRfTestCmd_EnGetRxGainInfoV9_Cnf;

VELK_API VELK_RESULT VELK_MMRf_EN_GetRxGainInfo_V9_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EnGetRxGainInfoV9_ReqParam* req,
    MMRfTestCmd_EnGetRxGainInfoV9_Cnf* cnf);

// The gains are given directly, whatever the route. `num_freq` counts the entries of `dl_freq_khz`
// in use, at most five.
typedef struct MMRfTestCmd_EnCwRssiV9_ReqParam {
  MMTST_RAT_E rat;
  MMTST_PWR_MODE_E power_mode;
  uint32_t dl_freq_khz[5];
  uint16_t band;
  uint16_t verify_idx;
  uint8_t num_freq;
  uint8_t is_bypass_pathloss_flag;
  int16_t rf_gain[2];
  int16_t digital_gain[2];
} MMRfTestCmd_EnCwRssiV9_ReqParam;

typedef struct MMRfTestCmd_EnCwRssiV9_CnfPdu {
  uint8_t num_freq;
  uint32_t dl_freq_khz[5];
  // Frequency first, then path. With a `num_freq` of 3, the values are in `rssi[0]` to `rssi[2]`,
  // six in all.
  int16_t rssi[5][2];
  uint8_t mlna_mode[2];
  uint8_t ilna_mode[2];
  uint8_t aelna_mode[2];
} MMRfTestCmd_EnCwRssiV9_CnfPdu;

VELK_API VELK_RESULT VELK_MMRf_EN_Rssi_V9_r(int handle, uint32_t ms_timeout,
                                            const MMRfTestCmd_EnCwRssiV9_ReqParam* req,
                                            MMRfTestCmd_EnCwRssiV9_CnfPdu* cnf);

typedef struct MMRfTestCmd_EnStartCwContRxV8_ReqParam {
  MMTST_RAT_E rat;
  MMTST_PWR_MODE_E powermode;
  uint32_t bw;
  uint16_t band;
  uint16_t verifyidx;
  int16_t rf_gain[2];
  uint32_t dl_freq_khz;
} MMRfTestCmd_EnStartCwContRxV8_ReqParam;

// Has the same field types in the same order as the V8 request, and only the spelling of two names
// differs. They are still separate types, so each call needs its own.
typedef struct MMRfTestCmd_EnStartCwContRxV9_ReqParam {
  MMTST_RAT_E rat;
  MMTST_PWR_MODE_E power_mode;
  uint32_t bw;
  uint16_t band;
  uint16_t verify_idx;
  int16_t rf_gain[2];
  uint32_t dl_freq_khz;
} MMRfTestCmd_EnStartCwContRxV9_ReqParam;

VELK_API VELK_RESULT VELK_MMRf_EN_ContRx_V8_r(int handle, uint32_t ms_timeout,
                                              const MMRfTestCmd_EnStartCwContRxV8_ReqParam* req);
VELK_API VELK_RESULT VELK_MMRf_EN_ContRx_V9_r(int handle, uint32_t ms_timeout,
                                              const MMRfTestCmd_EnStartCwContRxV9_ReqParam* req);

// --- The crystal's frequency, calibrated with a tone that the target sends or receives

typedef struct MMRfTestCmdAfcSingleToneTx {
  uint32_t reserved[5];
} MMRfTestCmdAfcSingleToneTx;

typedef struct MMRfTestCmd_EN_RxAfcCal_ReqParam {
  uint32_t reserved[10];
} MMRfTestCmd_EN_RxAfcCal_ReqParam;

typedef struct MMRfTestCmd_EnRxAfcCal_CnfParam {
  // Four bytes ahead of the status, which therefore isn't the first word of the answer.
  uint32_t reserved_1;
  // Zero is the good value here, whereas the calls of dpd.h take 1 for success.
  uint32_t status;  // any but 0 gives VELK_FAILED
  uint32_t reserved_2[3];
} MMRfTestCmd_EnRxAfcCal_CnfParam;

// Has no confirmation, so the result code is all that the caller learns. The calibration by
// reception below also hands back a status.
VELK_API VELK_RESULT VELK_MMRf_AfcSingleToneTx_r(int handle, uint32_t ms_timeout,
                                                 const MMRfTestCmdAfcSingleToneTx* req);
VELK_API VELK_RESULT VELK_MMRf_RxAfcCal_r(int handle, uint32_t ms_timeout,
                                          const MMRfTestCmd_EN_RxAfcCal_ReqParam* req,
                                          MMRfTestCmd_EnRxAfcCal_CnfParam* cnf);

#endif
