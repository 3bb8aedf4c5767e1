// The factory calibration of the digital pre-distortion of NR's millimetre-wave paths (FR2), V8.
// Tables travel whole; the statuses are the caller's to judge.
#ifndef VELK_MMRF_DPD_FR2_H
#define VELK_MMRF_DPD_FR2_H

#include "velk/mmrf/dpd_v7.h"

// How many there are of each.
typedef struct NRfTestCmd_Fr2QueryDPDConfig_CnfParam {
  // The counts bound the indices of the later requests. With 2 heads, 2 bandwidths, 1 antenna
  // configuration and 20 subbands, for instance, there are 80 blocks, more than the 77 that one
  // read can ask for.
  uint16_t pattern_num;
  uint16_t subband_num;
  uint8_t head_num;
  uint8_t ant_cfg_num;
  uint8_t cbw_num;
  uint8_t path_num;
  uint8_t gain_num;
  uint8_t rb_num;
  uint8_t tap_num;
} NRfTestCmd_Fr2QueryDPDConfig_CnfParam;

VELK_API VELK_RESULT VELK_NRf_QueryFr2DpdConfig_r(int handle, uint32_t ms_timeout,
                                                  NRfTestCmd_Fr2QueryDPDConfig_CnfParam* cnf);

// --- The pattern, one pack with each call

typedef struct NRfTestCmd_Fr2SetDpdPattern_ReqParam {
  // A pattern larger than one pack is split by the caller. One of 150,000 bytes takes 3 packs, of
  // 61,440, 61,440 and 27,120 bytes; `total_pack_size` is 150,000 for each of them and
  // `current_pack_size` changes.
  uint8_t total_pack_num;
  uint8_t current_pack_idx;
  uint16_t verno;
  uint32_t current_pack_size;  // bytes in use of raw_data
  uint32_t total_pack_size;    // bytes of the whole pattern
} NRfTestCmd_Fr2SetDpdPattern_ReqParam;

typedef struct NRfTestCmd_Fr2SetDpdPattern_ReqPdu {
  // Counted in words, while the sizes in the request are in bytes: 15,360 words are 61,440 bytes.
  uint32_t raw_data[15360];
} NRfTestCmd_Fr2SetDpdPattern_ReqPdu;

typedef struct NRfTestCmd_Fr2SetDpdPattern_CnfParam {
  uint8_t set_status;
  char status_msg[32];
} NRfTestCmd_Fr2SetDpdPattern_CnfParam;

// The result code doesn't reflect `set_status`. Look at both after each pack before sending the
// next.
VELK_API VELK_RESULT VELK_NRf_SetFr2DpdPattern_V8_r(
    int handle, uint32_t ms_timeout, const NRfTestCmd_Fr2SetDpdPattern_ReqParam* req,
    const NRfTestCmd_Fr2SetDpdPattern_ReqPdu* req_pdu, NRfTestCmd_Fr2SetDpdPattern_CnfParam* cnf);

// --- Starting

typedef struct NRfTestCmd_Fr2StartDpdFacCalV8_ReqParam {
  uint32_t cal_bitmap;
  uint32_t performance_bitmap;
  // Counts the entries of `band_idx` in use, at most 16.
  uint16_t band_num;
  uint16_t band_idx[16];
} NRfTestCmd_Fr2StartDpdFacCalV8_ReqParam;

// A message together with the place in the calibration that it is about, down to the gain, the
// band and the frequency.
typedef struct NL1TST_CTF_FR2_DPD_ERROE_MSG_T {
  char status_msg[32];
  uint8_t head_idx;
  uint8_t bank_idx;
  uint8_t path_idx;
  uint8_t bw_idx;
  uint8_t sb_idx;
  uint8_t ant_cfg_idx;
  uint8_t rb_idx;
  uint8_t gain_idx;
  uint8_t rfc_idx;
  uint8_t phase_idx;
  uint8_t process;
  uint16_t band;
  uint32_t freq_khz;
} NL1TST_CTF_FR2_DPD_ERROE_MSG_T;

typedef struct NRfTestCmd_Fr2StartDpdFacCalV8_CnfParam {
  uint8_t cal_status;
  // No count comes with the 50 entries.
  NL1TST_CTF_FR2_DPD_ERROE_MSG_T status_msg[50];
} NRfTestCmd_Fr2StartDpdFacCalV8_CnfParam;

VELK_API VELK_RESULT VELK_NRf_StartFr2DpdFacCal_V8_r(
    int handle, uint32_t ms_timeout, const NRfTestCmd_Fr2StartDpdFacCalV8_ReqParam* req,
    NRfTestCmd_Fr2StartDpdFacCalV8_CnfParam* cnf);

// --- The data of a block

typedef struct NL1ETDPD_POLY_T {
  uint32_t dpd_p;
  uint32_t dpd_i;
  uint32_t dpd_q;
} NL1ETDPD_POLY_T;

typedef struct NL1TST_CTF_FR2_DPD_LUT_GAIN_T {
  int16_t parameter[5];
  int16_t dpd_norm[5];
  NL1ETDPD_POLY_T dpd_poly[9];
} NL1TST_CTF_FR2_DPD_LUT_GAIN_T;

typedef struct NL1TST_CTF_FR2_DPD_LUT_PATH_T {
  NL1TST_CTF_FR2_DPD_LUT_GAIN_T dpd_lut_by_gain[3];
} NL1TST_CTF_FR2_DPD_LUT_PATH_T;

// The coefficients of one block, for 2 paths with 3 gains each. With 9 polynomial entries for each
// gain, that makes 54 in a block.
typedef struct NL1TST_CTF_FR2_DPD_LUT_BLOCK_T {
  uint8_t dpd_cal_done_flag;
  uint8_t subband_count;
  uint16_t band;
  uint32_t verno;
  uint32_t dpd_cfreq_khz;
  NL1TST_CTF_FR2_DPD_LUT_PATH_T dpd_lut[2];
} NL1TST_CTF_FR2_DPD_LUT_BLOCK_T;

typedef struct NL1TST_CTF_FR2_DPD_NORM_ADJ_GAIN_T {
  int16_t dpd_norm_adj[5];
} NL1TST_CTF_FR2_DPD_NORM_ADJ_GAIN_T;

typedef struct NL1TST_CTF_FR2_DPD_NORM_ADJ_PATH_T {
  NL1TST_CTF_FR2_DPD_NORM_ADJ_GAIN_T dpd_norm_adj_by_gain[3];
} NL1TST_CTF_FR2_DPD_NORM_ADJ_PATH_T;

typedef struct NL1TST_CTF_FR2_DPD_PARAM_GAIN_T {
  int16_t parameter[5];
} NL1TST_CTF_FR2_DPD_PARAM_GAIN_T;

typedef struct NL1TST_CTF_FR2_DPD_PARAM_PATH_T {
  NL1TST_CTF_FR2_DPD_PARAM_GAIN_T parameter_by_gain[3];
} NL1TST_CTF_FR2_DPD_PARAM_PATH_T;

// --- Writing

typedef struct NRfTestCmd_Fr2SetDpdFacCalV8_ReqParam {
  // Decides how the union is read, and with it the limit of `data_num`: 72 entries when set, 438
  // when not.
  uint8_t is_set_all;   // cal_data_all is sent, else cal_data_par
  // Lets a set that is too large for one call be spread over several. 100 full entries go as 72
  // and 28, and only the second call has this flag set.
  uint8_t is_last_cmd;  // of a series
  uint16_t data_num;    // entries in use
} NRfTestCmd_Fr2SetDpdFacCalV8_ReqParam;

// What a read returns for a block, plus `norm_adj_by_path`. The read doesn't deliver these
// adjustments, so the caller has to supply them when it writes a block back.
typedef struct NL1TST_CTF_FR2_DPD_CAL_SET_DATA_ALL_T {
  uint8_t head_idx;
  uint8_t bw_idx;
  uint8_t ant_cfg_idx;
  uint16_t subband_idx;
  NL1TST_CTF_FR2_DPD_LUT_BLOCK_T dpd_by_block;
  NL1TST_CTF_FR2_DPD_NORM_ADJ_PATH_T norm_adj_by_path[2];
} NL1TST_CTF_FR2_DPD_CAL_SET_DATA_ALL_T;

// The short form: parameters and adjustments without `dpd_norm` and the polynomials, which is why
// far more entries fit into a call.
typedef struct NL1TST_CTF_FR2_DPD_CAL_SET_DATA_PAR_BLOCK_T {
  uint8_t dpd_cal_done_flag;
  uint8_t subband_count;
  uint16_t band;
  uint32_t verno;
  uint32_t subband_khz;
  NL1TST_CTF_FR2_DPD_PARAM_PATH_T dpd_parameter_by_path[2];
  NL1TST_CTF_FR2_DPD_NORM_ADJ_PATH_T norm_adj_by_path[2];
} NL1TST_CTF_FR2_DPD_CAL_SET_DATA_PAR_BLOCK_T;

typedef struct NL1TST_CTF_FR2_DPD_CAL_SET_DATA_PAR_T {
  uint8_t head_idx;
  uint8_t bw_idx;
  uint8_t ant_cfg_idx;
  uint16_t subband_idx;
  NL1TST_CTF_FR2_DPD_CAL_SET_DATA_PAR_BLOCK_T dpd_param;
} NL1TST_CTF_FR2_DPD_CAL_SET_DATA_PAR_T;

// Both arrays stay within the 61,440 bytes that a pack of the pattern has too. With the usual
// alignment a full entry takes 848 bytes, 72 of them 61,056, and a short one 140, 438 of them
// 61,320. One more of either would go beyond, so a larger entry needs a smaller array.
typedef union NL1TST_CTF_FR2_DPD_SET_CAL_DATA_U {
  NL1TST_CTF_FR2_DPD_CAL_SET_DATA_ALL_T cal_data_all[72];
  NL1TST_CTF_FR2_DPD_CAL_SET_DATA_PAR_T cal_data_par[438];
} NL1TST_CTF_FR2_DPD_SET_CAL_DATA_U;

typedef struct NRfTestCmd_Fr2SetDpdFacCalV8_ReqPdu {
  NL1TST_CTF_FR2_DPD_SET_CAL_DATA_U cal_data;
} NRfTestCmd_Fr2SetDpdFacCalV8_ReqPdu;

typedef struct NRfTestCmd_Fr2SetDpdFacCalV8_CnfParam {
  uint8_t set_status;
  char status_msg[32];
} NRfTestCmd_Fr2SetDpdFacCalV8_CnfParam;

VELK_API VELK_RESULT VELK_NRf_SetFr2DpdFacCal_V8_r(
    int handle, uint32_t ms_timeout, const NRfTestCmd_Fr2SetDpdFacCalV8_ReqParam* req,
    const NRfTestCmd_Fr2SetDpdFacCalV8_ReqPdu* req_pdu, NRfTestCmd_Fr2SetDpdFacCalV8_CnfParam* cnf);

// --- Reading

typedef struct NL1TST_CTF_FR2_DPD_CAL_GET_BLOCK_INFO_T {
  uint8_t head_idx;
  uint8_t bw_idx;
  uint8_t ant_cfg_idx;
  uint16_t subband_idx;
} NL1TST_CTF_FR2_DPD_CAL_GET_BLOCK_INFO_T;

typedef struct NRfTestCmd_Fr2GetDpdFacCalV8_ReqParam {
  // Counts the blocks asked for in `block_info`, at most 77. Ask for the rest in further calls.
  uint16_t block_num;
  NL1TST_CTF_FR2_DPD_CAL_GET_BLOCK_INFO_T block_info[77];
} NRfTestCmd_Fr2GetDpdFacCalV8_ReqParam;

typedef struct NRfTestCmd_Fr2GetDpdFacCalV8_CnfParam {
  uint8_t get_status;
  char status_msg[32];
} NRfTestCmd_Fr2GetDpdFacCalV8_CnfParam;

typedef struct NL1TST_CTF_FR2_DPD_CAL_GET_DATA_ALL_T {
  uint8_t head_idx;
  uint8_t bw_idx;
  uint8_t ant_cfg_idx;
  uint16_t subband_idx;
  NL1TST_CTF_FR2_DPD_LUT_BLOCK_T dpd_by_block;
} NL1TST_CTF_FR2_DPD_CAL_GET_DATA_ALL_T;

typedef struct NRfTestCmd_Fr2GetDpdFacCalV8_CnfPdu {
  // As many entries as a request can name. At 788 bytes each, 77 take 60,676 bytes; a 78th would
  // pass 61,440.
  NL1TST_CTF_FR2_DPD_CAL_GET_DATA_ALL_T cal_data[77];
} NRfTestCmd_Fr2GetDpdFacCalV8_CnfPdu;

// VELK_FAILED when a block that was asked for is missing. What the target leaves out behind them is
// 0.
VELK_API VELK_RESULT VELK_NRf_GetFr2DpdFacCalAll_V8_r(
    int handle, uint32_t ms_timeout, const NRfTestCmd_Fr2GetDpdFacCalV8_ReqParam* req,
    NRfTestCmd_Fr2GetDpdFacCalV8_CnfParam* cnf, NRfTestCmd_Fr2GetDpdFacCalV8_CnfPdu* cnf_pdu);

#endif
