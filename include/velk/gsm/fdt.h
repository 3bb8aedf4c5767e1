// Calibration lists that the GSM radio runs by itself (FDT), for the downlink and for the uplink.
//
// The downlink lists of "50", "100" and "512" points have room for 48, 98 and 510 steps. Bands,
// coding schemes and patterns are sent as the caller numbers them.
#ifndef VELK_GSM_FDT_H
#define VELK_GSM_FDT_H

#include "velk/gsm/types.h"

// --- Downlink: what to measure. `afc_cal` asks for the AFC step, `pl_cal` for the path losses.

typedef struct RfFdtAfcStep {
  FrequencyBand band VELK_LOW_BYTES;
  int16_t arfcn;
  int16_t dac_value[33];
  int16_t gain;
  int16_t repeat_cnt;
  uint8_t capid_cal;   // also find the cap id, between the two below
  uint8_t linear_cal;  // also the linear calibration
  int32_t capid_min;
  int32_t capid_max;
} RfFdtAfcStep;

typedef struct RfFdtPathLossStep {
  FrequencyBand band VELK_LOW_BYTES;
  int16_t arfcn;
  int16_t gain[6];
  int16_t repeat_cnt;
} RfFdtPathLossStep;

typedef struct RfFdtPathLossStep512P {
  FrequencyBand band VELK_LOW_BYTES;
  int16_t arfcn;
  int16_t gain[6];
  int16_t repeat_cnt;
  uint8_t gsm_lna_mode;
} RfFdtPathLossStep512P;

typedef struct RfFdtPathLossStepV5 {
  FrequencyBand band VELK_LOW_BYTES;
  int16_t arfcn;
  int16_t repeat_cnt;
  int16_t dl_power;
  int32_t gsm_lna_mode[2];
} RfFdtPathLossStepV5;

// The shorter lists are sent whole, whatever `step_cnt` says.
typedef struct Rf_DTS_REQ_T {
  uint8_t afc_cal;
  uint8_t pl_cal;
  int8_t sync_sb_num;
  int16_t power;
  RfFdtAfcStep AfcDSS;
  int8_t step_cnt;
  RfFdtPathLossStep PathLossDSS[48];
} Rf_DTS_REQ_T;

typedef struct Rf_DTS_REQ_BIG_T {
  uint8_t afc_cal;
  uint8_t pl_cal;
  int8_t sync_sb_num;
  int16_t power;
  RfFdtAfcStep AfcDSS;
  int8_t step_cnt;
  RfFdtPathLossStep PathLossDSS[98];
} Rf_DTS_REQ_BIG_T;

// With a calibration of the low-power mode (LPM), as all that follow.
typedef struct Rf_DTS_REQ_EX_T {
  uint8_t afc_cal;
  uint8_t pl_cal;
  int8_t sync_sb_num;
  int16_t power;
  RfFdtAfcStep AfcDSS;
  int8_t step_cnt;
  RfFdtPathLossStep PathLossDSS[48];
  int16_t lpm_sb_num;
} Rf_DTS_REQ_EX_T;

typedef struct Rf_DTS_REQ_BIG_EX_T {
  uint8_t afc_cal;
  uint8_t pl_cal;
  int8_t sync_sb_num;
  int16_t power;
  RfFdtAfcStep AfcDSS;
  int8_t step_cnt;
  RfFdtPathLossStep PathLossDSS[98];
  int16_t lpm_sb_num;
} Rf_DTS_REQ_BIG_EX_T;

// Also of the third generation.
typedef struct Rf_DTS_REQ_512P_T {
  uint8_t afc_cal;
  uint8_t pl_cal;
  int8_t sync_sb_num;
  int16_t power;
  RfFdtAfcStep AfcDSS;
  uint16_t step_cnt;  // up to 510
  RfFdtPathLossStep512P PathLossDSS[510] VELK_COUNTED_BY(step_cnt);
  int16_t lpm_sb_num;
} Rf_DTS_REQ_512P_T;

typedef struct Rf_DTS_REQ_512P_V5_T {
  uint8_t afc_cal;
  uint8_t pl_cal;
  int8_t sync_sb_num;
  int16_t power;
  RfFdtAfcStep AfcDSS;
  uint16_t step_cnt;  // up to 510
  RfFdtPathLossStepV5 PathLossDSS[510] VELK_COUNTED_BY(step_cnt);
  int16_t lpm_sb_num;
  uint8_t Antenna;  // only the start that doesn't wait sends it
} Rf_DTS_REQ_512P_V5_T;

// --- Downlink: what was measured. `status` is 0 when the list has run; a result that is fetched
// before has only zeros beside it. `valid_sample` is the number of valid samples behind each power.

typedef struct RfFdtPathLossResult50P {
  int32_t power[48];
  int16_t valid_sample[48];
  bool ok;
} RfFdtPathLossResult50P;

typedef struct RfFdtPathLossResult100P {
  int32_t power[98];
  int16_t valid_sample[98];
  bool ok;
} RfFdtPathLossResult100P;

typedef struct RfFdtPathLossResult512P {
  int32_t power[510];
  int16_t valid_sample[510];
  bool ok;
} RfFdtPathLossResult512P;

// Of the main receiver and of the one for diversity.
typedef struct RfFdtPathLossResultV5 {
  int32_t power[2][510];
  int16_t valid_sample[2][510];
  bool ok;
} RfFdtPathLossResultV5;

typedef struct RfFdtAfcResult {
  int32_t freq_offset[33];
  int32_t deviation[33];
  int16_t fcb_ok_number[33];
  int32_t capid;
  int16_t init_dac_value;
  int32_t slope;
  bool ok;
} RfFdtAfcResult;

// How far the target has come with the list.
typedef struct RfFdtState {
  int32_t path_loss_cnt;
  int32_t freq_offset;
  int32_t capid_freq_offset_min;
  int32_t capid_freq_offset[16];
  int32_t capid_search_order[16];
  int32_t capid;
  int32_t capid_high;
  int32_t capid_low;
  int32_t capid_best;
  int16_t afc_dac;
  int16_t arfcn;
  int16_t capid_cnt;
  int16_t repeat_index;
  int8_t state;
  int8_t capid_index;
  int8_t capid_okay_cnt;
  int8_t afc_dac_index;
  int8_t sb_okay_cnt;
  uint8_t sb_fail_cnt;
  uint8_t fb_fail_cnt;
  bool pl_started;
  bool pre_capid_cal_ok[9];
} RfFdtState;

typedef struct RfFdtLpmResult {
  int32_t cload_freq_offset;
  uint8_t ok;
  uint8_t is_perform_cal;
} RfFdtLpmResult;

typedef struct Rf_DTS_CNF_T {
  uint32_t status VELK_UNUSED;
  RfFdtPathLossResult50P PLResult;
  RfFdtAfcResult AfcResult;
  RfFdtState m_rDtsmInfo;
} Rf_DTS_CNF_T;

typedef struct Rf_DTS_CNF_EX_T {
  uint32_t status VELK_UNUSED;
  RfFdtPathLossResult50P PLResult;
  RfFdtAfcResult AfcResult;
  RfFdtState m_rDtsmInfo;
  RfFdtLpmResult LpmResult;
} Rf_DTS_CNF_EX_T;

typedef struct Rf_DTS_CNF_BIG_T {
  uint32_t status VELK_UNUSED;
  RfFdtPathLossResult100P PLResult;
  RfFdtAfcResult AfcResult;
  RfFdtState m_rDtsmInfo;
} Rf_DTS_CNF_BIG_T;

typedef struct Rf_DTS_CNF_BIG_EX_T {
  uint32_t status VELK_UNUSED;
  RfFdtPathLossResult100P PLResult;
  RfFdtAfcResult AfcResult;
  RfFdtState m_rDtsmInfo;
  RfFdtLpmResult LpmResult;
} Rf_DTS_CNF_BIG_EX_T;

typedef struct Rf_DTS_CNF_512P_T {
  uint32_t status VELK_UNUSED;
  RfFdtPathLossResult512P PLResult;
  RfFdtAfcResult AfcResult;
  RfFdtState m_rDtsmInfo;
  RfFdtLpmResult LpmResult;
} Rf_DTS_CNF_512P_T;

typedef struct Rf_DTS_CNF_512P_V5_T {
  uint32_t status VELK_UNUSED;
  RfFdtPathLossResultV5 PLResult;
  RfFdtAfcResult AfcResult;
  RfFdtState m_rDtsmInfo;
  RfFdtLpmResult LpmResult;
} Rf_DTS_CNF_512P_V5_T;

// These return when the list has run, so their time-out must cover all of it.
VELK_API VELK_RESULT VELK_Rf_StartFdtDL(unsigned ms_timeout, const Rf_DTS_REQ_T* req,
                                        Rf_DTS_CNF_T* cnf);
VELK_API VELK_RESULT VELK_Rf_StartFdtDL_r(int handle, unsigned ms_timeout, const Rf_DTS_REQ_T* req,
                                          Rf_DTS_CNF_T* cnf);
VELK_API VELK_RESULT VELK_Rf_StartFdtDL_Big(unsigned ms_timeout, const Rf_DTS_REQ_BIG_T* req,
                                            Rf_DTS_CNF_BIG_T* cnf);
VELK_API VELK_RESULT VELK_Rf_StartFdtDL_Big_r(int handle, unsigned ms_timeout,
                                              const Rf_DTS_REQ_BIG_T* req, Rf_DTS_CNF_BIG_T* cnf);
VELK_API VELK_RESULT VELK_Rf_StartFdtDLWaitResult_Lpm_512p_V5(unsigned ms_timeout,
                                                              const Rf_DTS_REQ_512P_V5_T* req,
                                                              Rf_DTS_CNF_512P_V5_T* cnf);
VELK_API VELK_RESULT VELK_Rf_StartFdtDLWaitResult_Lpm_512p_V5_r(int handle, unsigned ms_timeout,
                                                                const Rf_DTS_REQ_512P_V5_T* req,
                                                                Rf_DTS_CNF_512P_V5_T* cnf);

// These return when the target has taken the list. Ask the function behind each for the result
// until it no longer gives VELK_RF_NOT_FINISHED.
VELK_API VELK_RESULT VELK_Rf_StartFdtDLNotWaitResult(unsigned ms_timeout, const Rf_DTS_REQ_T* req);
VELK_API VELK_RESULT VELK_Rf_StartFdtDLNotWaitResult_r(int handle, unsigned ms_timeout,
                                                       const Rf_DTS_REQ_T* req);
VELK_API VELK_RESULT VELK_Rf_GetFdtDL(unsigned ms_timeout, Rf_DTS_CNF_T* cnf);
VELK_API VELK_RESULT VELK_Rf_GetFdtDL_r(int handle, unsigned ms_timeout, Rf_DTS_CNF_T* cnf);
VELK_API VELK_RESULT VELK_Rf_StartFdtDLNotWaitResult_Ex(unsigned ms_timeout,
                                                        const Rf_DTS_REQ_EX_T* req);
VELK_API VELK_RESULT VELK_Rf_StartFdtDLNotWaitResult_Ex_r(int handle, unsigned ms_timeout,
                                                          const Rf_DTS_REQ_EX_T* req);
VELK_API VELK_RESULT VELK_Rf_GetFdtDL_Ex(unsigned ms_timeout, Rf_DTS_CNF_EX_T* cnf);
VELK_API VELK_RESULT VELK_Rf_GetFdtDL_Ex_r(int handle, unsigned ms_timeout, Rf_DTS_CNF_EX_T* cnf);
VELK_API VELK_RESULT VELK_Rf_StartFdtDLNotWaitResult_Big(unsigned ms_timeout,
                                                         const Rf_DTS_REQ_BIG_T* req);
VELK_API VELK_RESULT VELK_Rf_StartFdtDLNotWaitResult_Big_r(int handle, unsigned ms_timeout,
                                                           const Rf_DTS_REQ_BIG_T* req);
VELK_API VELK_RESULT VELK_Rf_GetFdtDL_Big(unsigned ms_timeout, Rf_DTS_CNF_BIG_T* cnf);
VELK_API VELK_RESULT VELK_Rf_GetFdtDL_Big_r(int handle, unsigned ms_timeout, Rf_DTS_CNF_BIG_T* cnf);
VELK_API VELK_RESULT VELK_Rf_StartFdtDLNotWaitResult_Big_Ex(unsigned ms_timeout,
                                                            const Rf_DTS_REQ_BIG_EX_T* req);
VELK_API VELK_RESULT VELK_Rf_StartFdtDLNotWaitResult_Big_Ex_r(int handle, unsigned ms_timeout,
                                                              const Rf_DTS_REQ_BIG_EX_T* req);
VELK_API VELK_RESULT VELK_Rf_GetFdtDL_Big_Ex(unsigned ms_timeout, Rf_DTS_CNF_BIG_EX_T* cnf);
VELK_API VELK_RESULT VELK_Rf_GetFdtDL_Big_Ex_r(int handle, unsigned ms_timeout,
                                               Rf_DTS_CNF_BIG_EX_T* cnf);
VELK_API VELK_RESULT VELK_Rf_StartFdtDLNotWaitResult_Lpm_512p(unsigned ms_timeout,
                                                              const Rf_DTS_REQ_512P_T* req);
VELK_API VELK_RESULT VELK_Rf_StartFdtDLNotWaitResult_Lpm_512p_r(int handle, unsigned ms_timeout,
                                                                const Rf_DTS_REQ_512P_T* req);
VELK_API VELK_RESULT VELK_Rf_GetFdtDL_Lpm_512p(unsigned ms_timeout, Rf_DTS_CNF_512P_T* cnf);
VELK_API VELK_RESULT VELK_Rf_GetFdtDL_Lpm_512p_r(int handle, unsigned ms_timeout,
                                                 Rf_DTS_CNF_512P_T* cnf);
VELK_API VELK_RESULT VELK_Rf_StartFdtDLNotWaitResult_Lpm_512p_V3(unsigned ms_timeout,
                                                                 const Rf_DTS_REQ_512P_T* req);
VELK_API VELK_RESULT VELK_Rf_StartFdtDLNotWaitResult_Lpm_512p_V3_r(int handle, unsigned ms_timeout,
                                                                   const Rf_DTS_REQ_512P_T* req);
VELK_API VELK_RESULT VELK_Rf_GetFdtDL_Lpm_512p_V3(unsigned ms_timeout, Rf_DTS_CNF_512P_T* cnf);
VELK_API VELK_RESULT VELK_Rf_GetFdtDL_Lpm_512p_V3_r(int handle, unsigned ms_timeout,
                                                    Rf_DTS_CNF_512P_T* cnf);
VELK_API VELK_RESULT VELK_Rf_StartFdtDLNotWaitResult_Lpm_512p_V5(unsigned ms_timeout,
                                                                 const Rf_DTS_REQ_512P_V5_T* req);
VELK_API VELK_RESULT VELK_Rf_StartFdtDLNotWaitResult_Lpm_512p_V5_r(int handle, unsigned ms_timeout,
                                                                   const Rf_DTS_REQ_512P_V5_T* req);
// This one alone gives VELK_FAILED while the list runs; `status` isn't 0 then.
VELK_API VELK_RESULT VELK_Rf_GetFdtDL_Lpm_512p_V5(unsigned ms_timeout, Rf_DTS_CNF_512P_V5_T* cnf);
VELK_API VELK_RESULT VELK_Rf_GetFdtDL_Lpm_512p_V5_r(int handle, unsigned ms_timeout,
                                                    Rf_DTS_CNF_512P_V5_T* cnf);

// --- Uplink

typedef struct RfFdtApcStep {
  FrequencyBand band VELK_LOW_BYTES;
  int16_t arfcn;
  int8_t timeslot_per_frame;
  int8_t apc_dac_pcl_sel;
  int16_t apc_dac_pcl_value[4];  // for four power control levels, as the next three
  uint8_t pa_vbias_val[4];
  uint8_t is_low_pcl[4];
  CodingScheme cs[4] VELK_LOW_BYTES;
  int32_t repeat_cnt;
  int16_t afc_dac_value;
  int8_t tsc;
  APCTxPattern pattern VELK_LOW_BYTES;
  uint16_t pattern_data;
} RfFdtApcStep;

// The shorter lists are sent whole, whatever `step_cnt` says.
typedef struct Rf_UTS_REQ_T {
  int8_t step_cnt;
  int16_t high_apc_dcoffset[5];
  RfFdtApcStep ApcUSS[50];
} Rf_UTS_REQ_T;

typedef struct Rf_UTS_REQ_BIG_T {
  int8_t step_cnt;
  int16_t high_apc_dcoffset[5];
  RfFdtApcStep ApcUSS[100];
} Rf_UTS_REQ_BIG_T;

typedef struct Rf_UTS_REQ_512P_T {
  uint16_t step_cnt;  // up to 512
  int16_t high_apc_dcoffset[5];
  RfFdtApcStep ApcUSS[512] VELK_COUNTED_BY(step_cnt);
} Rf_UTS_REQ_512P_T;

VELK_API VELK_RESULT VELK_Rf_StartFdtUL(unsigned ms_timeout, const Rf_UTS_REQ_T* req);
VELK_API VELK_RESULT VELK_Rf_StartFdtUL_r(int handle, unsigned ms_timeout, const Rf_UTS_REQ_T* req);
// VELK_FAILED when the list doesn't fit into the target's buffer. One whose size the target doesn't
// tell has 2,048 bytes, which are too few.
VELK_API VELK_RESULT VELK_Rf_StartFdtUL_Big(unsigned ms_timeout, const Rf_UTS_REQ_BIG_T* req);
VELK_API VELK_RESULT VELK_Rf_StartFdtUL_Big_r(int handle, unsigned ms_timeout,
                                              const Rf_UTS_REQ_BIG_T* req);
VELK_API VELK_RESULT VELK_Rf_StartFdtUL_512p(unsigned ms_timeout, const Rf_UTS_REQ_512P_T* req);
VELK_API VELK_RESULT VELK_Rf_StartFdtUL_512p_r(int handle, unsigned ms_timeout,
                                               const Rf_UTS_REQ_512P_T* req);

#endif
