// The envelope tracking (ET) of LTE and NR, V8. Reserved bytes are the target's, and travel as they
// are. The statuses are the caller's to judge.
#ifndef VELK_MMRF_ET_V8_H
#define VELK_MMRF_ET_V8_H

#include "velk/mmrf/dpd_v8.h"
#include "velk/mmrf/et_bias_v7.h"

// --- The items of the calibration data, by their bits in `et_cal_data_bitmap`

typedef struct MMET_BW_INFO_V8_T {  // bit 0
  // A block is named by these values in three places: as an item here, in the lists that reads and
  // calibrations take, and among the candidates of a search.
  uint16_t band;
  uint16_t comp_route;
  uint16_t blk_num;
  uint32_t bw_boundary_khz;
} MMET_BW_INFO_V8_T;

typedef struct MMET_FAC_CAL_INFO_V8_T {  // bit 1
  // The item has bit 1, so its mask is 1 << 1 = 2. Asking for it along with the block info means a
  // bitmap of 3.
  uint8_t reserved[80];
} MMET_FAC_CAL_INFO_V8_T;

typedef struct MMET_CAL_CONTROL_DATA_V8_T {  // bit 2
  // At 1,280 bytes for a block this is the second largest item, after the 2,088 of bit 5, which
  // matters for how many blocks fit into the shared buffer.
  uint8_t reserved[1280];
} MMET_CAL_CONTROL_DATA_V8_T;

typedef struct MMET_ETM_VPA_CONFIG_V8_T {  // bit 3
  // Eleven is an odd size, so in an array entry 3 starts at byte 33. Copy such bytes out instead
  // of reading wider values in place.
  uint8_t reserved[11];
} MMET_ETM_VPA_CONFIG_V8_T;

typedef struct MMET_TPC_CAL_DATA_V8_T {  // bit 4
  uint8_t reserved[128];
} MMET_TPC_CAL_DATA_V8_T;

typedef struct MMET_CAL_DATA_V8_T {  // bit 5
  // This is the largest item. The five reserved ones add up to 80 + 1280 + 11 + 128 + 2088 = 3,587
  // bytes for one block.
  uint8_t reserved[2088];
} MMET_CAL_DATA_V8_T;

typedef struct MMRfTestCmd_EtDataV8_DynSize_T {
  // All the items share this one buffer, so its size limits the sum over blocks and items and not
  // each item alone.
  uint8_t data[MMTST_MAX_PEER_BUF_SIZE];
  // Six entries match the bits 0 to 5 of the bitmap. With all of them set the bitmap is 0x3F, or
  // 63.
  MMRfTestDataItem items[6];
} MMRfTestCmd_EtDataV8_DynSize_T;

// --- Writing and reading them

typedef struct MMRfTestCmd_SetEtV8_ReqParam {
  uint8_t is_last_cmd;
  uint8_t is_write_to_nvram;
  uint16_t rat_idx;
  // Bit n stands for the item marked "bit n" above. These numbers hold for calibration data; the
  // searches below number other items with the same bits.
  uint32_t et_cal_data_bitmap;
} MMRfTestCmd_SetEtV8_ReqParam;

typedef struct MMRfTestCmd_SetEtV8_CnfParam {
  uint16_t rat_idx;
  uint16_t num_of_bw;
  // The size is fixed at 32 bytes whatever `num_of_bw` says, so limit reading by the array.
  uint8_t coarse_status[32];
} MMRfTestCmd_SetEtV8_CnfParam;

VELK_API VELK_RESULT VELK_MMRf_SetEt_V8_r(int handle, uint32_t ms_timeout,
                                          const MMRfTestCmd_SetEtV8_ReqParam* req,
                                          const MMRfTestCmd_EtDataV8_DynSize_T* data,
                                          MMRfTestCmd_SetEtV8_CnfParam* cnf);

typedef struct MMRfTestCmd_GetEtV8_ReqParam {
  // The first four members match those of the set request in type and order; the count of blocks
  // is added behind them.
  uint8_t is_last_cmd;
  uint8_t is_write_to_nvram;
  uint16_t rat_idx;
  uint32_t et_cal_data_bitmap;
  uint32_t num_of_bw;  // the same as the `count` of the blocks
} MMRfTestCmd_GetEtV8_ReqParam;

typedef struct MMRfTestCmd_GetEtV8_ReqPeer {
  // This is a pointer and not a table as in V7. It must lead to at least `count` entries that stay
  // alive during the call, and copying this structure copies the pointer, not the blocks.
  const MMET_BW_INFO_V8_T* bw_info;
  uint32_t count;
} MMRfTestCmd_GetEtV8_ReqPeer;

typedef struct MMRfTestCmd_GetEtV8_CnfParam {
  uint16_t rat_idx;
  // It must equal the request's bitmap for the call to succeed. If 63 was asked for and 31 comes
  // back, the result is VELK_FAILED.
  uint32_t et_cal_data_bitmap;
  MMRfTestCmd_GetItems_CnfInfo get_et_cnf;
} MMRfTestCmd_GetEtV8_CnfParam;

// VELK_FAILED unless the answer repeats the request's bitmap and num_of_bw.
VELK_API VELK_RESULT VELK_MMRf_GetEt_V8_r(int handle, uint32_t ms_timeout,
                                          const MMRfTestCmd_GetEtV8_ReqParam* req,
                                          const MMRfTestCmd_GetEtV8_ReqPeer* req_pdu,
                                          MMRfTestCmd_GetEtV8_CnfParam* cnf,
                                          MMRfTestCmd_EtDataV8_DynSize_T* data);

// --- Calibrating, and the searches of the lab

typedef struct MMRfTestCmd_StartEtFacCalV8_ReqParam {
  uint16_t rat_idx;
  MMET_CALIBRATION_E et_cal_type;
  uint16_t num_of_bw;  // the same as the `count` of the blocks
  // Here the bitmap stands beside the count, while V7 has it within its start information, so the
  // two requests need separate code to fill them.
  uint16_t performance_check_switch_bitmap;
} MMRfTestCmd_StartEtFacCalV8_ReqParam;

// Being an alias and not a new type, it lets the same list of blocks go to the calibration and
// then to the read.
typedef MMRfTestCmd_GetEtV8_ReqPeer MMRfTestCmd_StartEtFacCalV8_ReqPeer;

typedef struct MMRfTestCmd_StartEtFacCalV8_CnfParam {
  uint16_t rat_idx;
  uint8_t cal_status;
  // The error list is that of V7, with its limits: 60 entries at most and a status text of 16
  // characters.
  MMRfTestCmd_StartEtFacCal_V7_CnfInfo mm_et_cnf;
} MMRfTestCmd_StartEtFacCalV8_CnfParam;

// `num_of_bw` in `req` and `count` in `req_pdu` have to agree, so set both from one variable.
VELK_API VELK_RESULT VELK_MMRf_StartEtFacCal_V8_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_StartEtFacCalV8_ReqParam* req,
    const MMRfTestCmd_StartEtFacCalV8_ReqPeer* req_pdu, MMRfTestCmd_StartEtFacCalV8_CnfParam* cnf);

// What a search tries are items. Bit 0 is MMET_BW_INFO_V8_T.
typedef struct MMTST_ET_PA_BIAS_CANDIDATE_V8_T {  // bit 1
  // In `candidate_bitmap` bit 1 means this two-byte index, while in `et_cal_data_bitmap` it means
  // an 80-byte record. A bitmap built for one call must not be reused for the other.
  uint16_t pa_candidate_idx;
} MMTST_ET_PA_BIAS_CANDIDATE_V8_T;

typedef struct MMTST_ET_ETM_BIAS_CANDIDATE_V8_T {  // bit 2
  uint16_t etm_candidate_idx;
} MMTST_ET_ETM_BIAS_CANDIDATE_V8_T;

typedef struct MMET_LAB_GC_V8_T {  // bit 3
  // These are 24 signed bytes, the same shape and type as the gain compensation table of a V5
  // route, though without the nested structures.
  int8_t gaincomp_db_subband[8][3];
} MMET_LAB_GC_V8_T;

typedef struct MMET_INITIAL_DELAY_INFO_V8_T {  // bit 4
  // The flag stands next to the two bounds, which are signed so that a range can reach below zero.
  uint8_t fast_search_flag;
  int16_t fast_search_lower_bound;
  int16_t fast_search_upper_bound;
  // Entry i of the steps, starts and ends describes one range. Steps are unsigned, while the ends
  // of the range are signed.
  uint16_t dly_step[5];
  int16_t dly_start[5];
  int16_t dly_end[5];
} MMET_INITIAL_DELAY_INFO_V8_T;

typedef struct MMET_FINAL_DELAY_INFO_V8_T {  // bit 5
  uint16_t dly_step[5];
  // The trials go with the steps at the same index, again five of each. No start or end is given
  // here, unlike in the initial delay item.
  uint16_t dly_trial[5];
} MMET_FINAL_DELAY_INFO_V8_T;

typedef struct MMRfTestCmd_SetEtCandidate_V8_ReqParam {
  uint16_t rat_idx;
  // The bits count the candidate items, from bit 0 for the blocks to bit 5 for the final delay.
  // Blocks with gain compensation alone would be 1 + 8 = 9.
  uint32_t candidate_bitmap;
  uint32_t num_of_bw;
} MMRfTestCmd_SetEtCandidate_V8_ReqParam;

typedef struct MMRfTestCmd_SetEtCandidate_V8_DynSize_T {
  // The layout matches that of the calibration data, but it is a separate type, so the compiler
  // rejects a mix-up of the two sets of items.
  uint8_t data[MMTST_MAX_PEER_BUF_SIZE];
  MMRfTestDataItem items[6];
} MMRfTestCmd_SetEtCandidate_V8_DynSize_T;

// The answer has the type that writing calibration data uses, so its status bytes can be handled
// by the same code.
VELK_API VELK_RESULT VELK_MMRf_SetEtCandidate_V8_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_SetEtCandidate_V8_ReqParam* req,
    const MMRfTestCmd_SetEtCandidate_V8_DynSize_T* data, MMRfTestCmd_SetEtV8_CnfParam* cnf);

typedef struct MMRfTestCmd_GetEtDelayTuningRpt_V8_CnfPdu {
  // That is 60 x 1024 bytes, large enough that a caller may prefer the heap or static storage to
  // the stack.
  uint8_t reserved[61440];
} MMRfTestCmd_GetEtDelayTuningRpt_V8_CnfPdu;

// Request and answer parameters are taken from V7; the report alone has a type of V8.
VELK_API VELK_RESULT VELK_MMRf_GetEtDelayTuningRpt_V8_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_GetEtDelayTuningRpt_V7_ReqParam* req,
    MMRfTestCmd_GetEtDelayTuningRpt_V7_CnfParam* cnf,
    MMRfTestCmd_GetEtDelayTuningRpt_V8_CnfPdu* cnf_pdu);

// --- What the searches have chosen: the parameters of V7 with other tables

typedef struct MMET_ETM_UPDATE_RESULT_V8_T {
  uint8_t reserved[174];
} MMET_ETM_UPDATE_RESULT_V8_T;

typedef struct MMRfTestCmd_SetEtmBiasTuningResult_V8_CnfPdu {
  // The table is 300 x 174 = 52,200 bytes, whatever number of entries is in use.
  MMET_ETM_UPDATE_RESULT_V8_T etm_update_result_tbl[300];
} MMRfTestCmd_SetEtmBiasTuningResult_V8_CnfPdu;

// The request table is still that of V7 and only the returned one is new, unlike in the two calls
// below, where both tables belong to V8.
VELK_API VELK_RESULT VELK_MMRf_SetEtmBiasTuningResult_V8_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_SetEtmBiasTuningResult_V7_ReqParam* req,
    const MMRfTestCmd_SetEtmBiasTuningResult_V7_ReqPdu* req_pdu,
    MMRfTestCmd_SetEtmBiasTuningResult_V7_CnfParam* cnf,
    MMRfTestCmd_SetEtmBiasTuningResult_V8_CnfPdu* cnf_pdu);

typedef struct MMET_ET_PA_UPDATE_V8_T {
  uint8_t reserved[20];
} MMET_ET_PA_UPDATE_V8_T;

typedef struct MMET_ET_PA_UPDATE_RESULT_V8_T {
  uint8_t reserved[64];
} MMET_ET_PA_UPDATE_RESULT_V8_T;

typedef struct MMRfTestCmd_SetEtPaBiasTuningResult_V8_ReqPdu {
  // With 500 entries of 20 bytes the request is 10,000 bytes; the answer has as many entries of 64
  // bytes and takes 32,000.
  MMET_ET_PA_UPDATE_V8_T pa_update_tbl[500];
} MMRfTestCmd_SetEtPaBiasTuningResult_V8_ReqPdu;

typedef struct MMRfTestCmd_SetEtPaBiasTuningResult_V8_CnfPdu {
  MMET_ET_PA_UPDATE_RESULT_V8_T pa_update_result_tbl[500];
} MMRfTestCmd_SetEtPaBiasTuningResult_V8_CnfPdu;

VELK_API VELK_RESULT VELK_MMRf_SetEtPaBiasTuningResult_V8_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_SetEtPaBiasTuningResult_V7_ReqParam* req,
    const MMRfTestCmd_SetEtPaBiasTuningResult_V8_ReqPdu* req_pdu,
    MMRfTestCmd_SetEtPaBiasTuningResult_V7_CnfParam* cnf,
    MMRfTestCmd_SetEtPaBiasTuningResult_V8_CnfPdu* cnf_pdu);

typedef struct MMET_ET_GC_UPDATE_V8_T {
  uint8_t reserved[60];
} MMET_ET_GC_UPDATE_V8_T;

typedef struct MMET_ET_GC_UPDATE_RESULT_V8_T {
  uint8_t reserved[36];
} MMET_ET_GC_UPDATE_RESULT_V8_T;

typedef struct MMRfTestCmd_GetEtFullGcOptResult_V8_ReqPdu {
  // Despite the "Get" in the name of the call, it takes a table in as well: 250 entries of 60
  // bytes, answered by 250 of 36.
  MMET_ET_GC_UPDATE_V8_T gc_update_tbl[250];
} MMRfTestCmd_GetEtFullGcOptResult_V8_ReqPdu;

typedef struct MMRfTestCmd_GetEtFullGcOptResult_V8_CnfPdu {
  MMET_ET_GC_UPDATE_RESULT_V8_T gc_update_result_tbl[250];
} MMRfTestCmd_GetEtFullGcOptResult_V8_CnfPdu;

VELK_API VELK_RESULT VELK_MMRf_GetEtFullGcOptResult_V8_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_GetEtFullGcOptResult_V7_ReqParam* req,
    const MMRfTestCmd_GetEtFullGcOptResult_V8_ReqPdu* req_pdu,
    MMRfTestCmd_GetEtFullGcOptResult_V7_CnfParam* cnf,
    MMRfTestCmd_GetEtFullGcOptResult_V8_CnfPdu* cnf_pdu);

// --- Smart characterisation

typedef struct MMRfTestCmd_EnEtSCInitDeinitV8_ReqParam {
  uint8_t reserved[8];
} MMRfTestCmd_EnEtSCInitDeinitV8_ReqParam;

// One call serves both for setting up and for ending, so what it does depends on the eight bytes
// of `req`, which must be filled before each use.
VELK_API VELK_RESULT VELK_MMRf_EtSCInitDeinit_V8_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EnEtSCInitDeinitV8_ReqParam* req);
// It has no request and no answer structure, so its result is the return value alone.
VELK_API VELK_RESULT VELK_MMRf_EtSmartCharEnd_V8_r(int handle, uint32_t ms_timeout);

// The target's database has an output for each input.
typedef struct MMTST_ETSC_GROUP_INPUT_V8_T {
  uint8_t reserved[28];
} MMTST_ETSC_GROUP_INPUT_V8_T;

typedef struct MMTST_ETSC_GROUP_INPUT_V8_2_T {
  // An input is 36 bytes here and 28 in the form above. Entry 1 starts at a different offset, so a
  // table of one can't be passed off as the other.
  uint8_t reserved[36];
} MMTST_ETSC_GROUP_INPUT_V8_2_T;

typedef struct MMTST_ETSC_BLANK_OUTPUT_V8_2_T {
  uint8_t reserved[48];
} MMTST_ETSC_BLANK_OUTPUT_V8_2_T;

typedef struct MMRfTestCmd_EnQueryEtSmartCharDb_V8_ReqPdu {
  MMTST_ETSC_GROUP_INPUT_V8_T blank_input[1024];
} MMRfTestCmd_EnQueryEtSmartCharDb_V8_ReqPdu;

// The answer reuses a type that isn't specific to V8, while V8_2 below defines a table of its own.
typedef MMRfTestCmd_EnQuerySmartCharDb_CnfPdu MMRfTestCmd_EnQueryEtSmartCharDb_V8_CnfPdu;

typedef struct MMRfTestCmd_EnQueryEtSmartCharDb_V8_2_ReqPdu {
  MMTST_ETSC_GROUP_INPUT_V8_2_T blank_input[1024];
} MMRfTestCmd_EnQueryEtSmartCharDb_V8_2_ReqPdu;

typedef struct MMRfTestCmd_EnQueryEtSmartCharDb_V8_2_CnfPdu {
  // The first index is the message and the second the character. Messages of this kind and the
  // next have 70 characters, but those for gain compensation have 32, so one copy length doesn't
  // suit all three.
  char ascii_etm_err_msg[50][70];
  char ascii_pa_err_msg[50][70];
  char ascii_gc_err_msg[50][32];
  // The texts take 3,500 + 3,500 + 1,600 = 8,600 bytes, so the outputs start there. Changing any
  // text size moves them all.
  MMTST_ETSC_BLANK_OUTPUT_V8_2_T blank_output[1024];
} MMRfTestCmd_EnQueryEtSmartCharDb_V8_2_CnfPdu;

VELK_API VELK_RESULT VELK_MMRf_EnQueryEtSmartCharDb_V8_r(
    int handle, uint32_t ms_timeout, const MMRFTestCmd_EnQueryEtSmartCharDb_ReqParam* req,
    const MMRfTestCmd_EnQueryEtSmartCharDb_V8_ReqPdu* req_pdu,
    MMRfTestCmd_EnQueryEtSmartCharDb_CnfParam* cnf,
    MMRfTestCmd_EnQueryEtSmartCharDb_V8_CnfPdu* cnf_pdu);
// The parameters are the same types as for the first form. The choice of function alone tells
// which layout of the tables applies.
VELK_API VELK_RESULT VELK_MMRf_EnQueryEtSmartCharDb_V8_2_r(
    int handle, uint32_t ms_timeout, const MMRFTestCmd_EnQueryEtSmartCharDb_ReqParam* req,
    const MMRfTestCmd_EnQueryEtSmartCharDb_V8_2_ReqPdu* req_pdu,
    MMRfTestCmd_EnQueryEtSmartCharDb_CnfParam* cnf,
    MMRfTestCmd_EnQueryEtSmartCharDb_V8_2_CnfPdu* cnf_pdu);

// The sets of candidates that routes have.
typedef struct MMRfTestCmd_EnQueryEtCandidateSetV8_ReqParam {
  uint16_t lte_comp_route_num;
  // The LTE and NR lists are separate, with 500 entries and a count for each. A route must go into
  // the list of its own radio, and the counts may differ.
  uint16_t lte_comp_route_list[500];
  uint16_t nr_comp_route_num;
  uint16_t nr_comp_route_list[500];
} MMRfTestCmd_EnQueryEtCandidateSetV8_ReqParam;

typedef struct MMRfTestCmd_EnQueryEtCandidateSetV8_CnfParam {
  uint16_t etm_set_num;  // entries in use of etm_set
  uint16_t pa_set_num;   // and of pa_set
} MMRfTestCmd_EnQueryEtCandidateSetV8_CnfParam;

typedef struct MMET_ETM_SET_T {
  // The two indexes name a set and the last member counts its candidates. With three 16-bit
  // members an entry takes 6 bytes, as does one of MMET_PA_SET_T.
  uint16_t etm_block_idx;
  uint16_t etm_gear_idx;
  uint16_t etm_candidate_num;
} MMET_ETM_SET_T;

typedef struct MMET_PA_SET_T {
  uint16_t pa_block_idx;
  uint16_t pa_data_idx;
  uint16_t pa_candidate_num;
} MMET_PA_SET_T;

typedef struct MMRfTestCmd_EnQueryEtCandidateSetV8_CnfPdu {
  MMET_ETM_SET_T etm_set[420];
  // It starts after all 420 entries of `etm_set`, at byte 2,520, even when `etm_set_num` is 10.
  // The sets aren't packed together, so index each array on its own from 0.
  MMET_PA_SET_T pa_set[2380];
} MMRfTestCmd_EnQueryEtCandidateSetV8_CnfPdu;

VELK_API VELK_RESULT VELK_MMRf_QueryEtCandidateSet_V8_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EnQueryEtCandidateSetV8_ReqParam* req,
    MMRfTestCmd_EnQueryEtCandidateSetV8_CnfParam* cnf,
    MMRfTestCmd_EnQueryEtCandidateSetV8_CnfPdu* cnf_pdu);

typedef enum MMTST_ETDPD_BIAS_QUERY_TYPE_V8_E VELK_ENUM {
  // The values cover ET and DPD both, so this query isn't limited to the candidates of envelope
  // tracking.
  MMTST_ETDPD_BIAS_QUERY_ET_ETM = 0,
  MMTST_ETDPD_BIAS_QUERY_ET_PA = 1,
  MMTST_ETDPD_BIAS_QUERY_DPD_PA = 2,
} MMTST_ETDPD_BIAS_QUERY_TYPE_V8_E;

typedef struct MMRfTestCmd_EnQueryEtCandidateResultV8_ReqParam {
  uint16_t query_num;
  // The tables of the query are plain bytes that don't say which kind they hold, so this value is
  // what tells them apart.
  MMTST_ETDPD_BIAS_QUERY_TYPE_V8_E query_type;
} MMRfTestCmd_EnQueryEtCandidateResultV8_ReqParam;

typedef struct MMRfTestCmd_EnQueryEtCandidateResultV8_CnfParam {
  // It is separate from `query_num` in the request; take the number of results from here and not
  // from what was asked.
  uint16_t result_num;
  MMTST_ETDPD_BIAS_QUERY_TYPE_V8_E query_type;
} MMRfTestCmd_EnQueryEtCandidateResultV8_CnfParam;

typedef struct MMRfTestCmd_EnQueryEtCandidateResultV8_ReqPdu {
  uint8_t reserved[4960];
} MMRfTestCmd_EnQueryEtCandidateResultV8_ReqPdu;

typedef struct MMRfTestCmd_EnQueryEtCandidateResultV8_CnfPdu {
  uint8_t reserved[57000];
} MMRfTestCmd_EnQueryEtCandidateResultV8_CnfPdu;

// The sizes of both tables are fixed, 4,960 bytes in and 57,000 out, so neither shows how much of
// it is used.
VELK_API VELK_RESULT VELK_MMRf_QueryEtCandidateResult_V8_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EnQueryEtCandidateResultV8_ReqParam* req,
    const MMRfTestCmd_EnQueryEtCandidateResultV8_ReqPdu* req_pdu,
    MMRfTestCmd_EnQueryEtCandidateResultV8_CnfParam* cnf,
    MMRfTestCmd_EnQueryEtCandidateResultV8_CnfPdu* cnf_pdu);

#endif
