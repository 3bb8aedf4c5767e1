// Envelope tracking, V5. It serves LTE; another `rat_idx` gives VELK_FAILED. The statuses in an
// answer don't decide the result: the caller must look at them.
#ifndef VELK_MMRF_ET_V5_H
#define VELK_MMRF_ET_V5_H

#include "velk/mmrf/radios.h"

// --- What is kept for a route

typedef struct ERfEtLabResultV5 {
  // The nesting makes an entry read as GainComp_dB_subband[s].GainComp[i], with s below 8 and i
  // below 3. It holds 24 signed bytes.
  struct {
    int8_t GainComp[3];
  } GainComp_dB_subband[8];
  // A row has 44 entries here and 36 in V3, so the tables can't be copied as one block: row 1
  // starts at element 44 here but at element 36 there. Copy row by row.
  int16_t GroupDelay[8][44];
} ERfEtLabResultV5;

typedef struct ERfEtLabGainIndexV5 {
  struct {
    // The shape is that of GainComp_dB_subband, so the same pair of indexes works for both, but
    // the entries here are unsigned.
    uint8_t txrf_gain_idx[3];
  } txrf_gain_idx_subband[8];
} ERfEtLabGainIndexV5;

typedef struct ERfEtControlDataV5 {
  int16_t cca_poutgain[8];
  int16_t step2_define_cal_dly[2][3];
  uint16_t step2_define_cal_cbw[8];
  // V3 keeps this as a signed 16-bit value ahead of the tables; here it is unsigned, 32 bits wide
  // and last. Assigning a V3 value of -1 would give 4294967295.
  uint32_t ETK_algorithm;
} ERfEtControlDataV5;

typedef struct ERfEtDpdCoefficientsV5 {
  // This 16-bit value stands before 32-bit ones, so natural alignment adds two bytes of padding
  // and makes the record 20 bytes, not 18.
  uint16_t etdpd_p;
  uint32_t etdpd_i_0;
  uint32_t etdpd_q_0;
  uint32_t etdpd_i_1;
  uint32_t etdpd_q_1;
} ERfEtDpdCoefficientsV5;

typedef struct ERfEtCalResultV5 {
  // Entries are 8-bit, from -128 to 127, and a row has ten of them, where V3 has nine 16-bit ones.
  // Values from V3 have to be checked against that range before they are narrowed.
  int8_t PathDelay[8][10];
  struct {
    struct {
      // There are three sets of 16 for each of the eight subbands, 384 bytes in all. Entries are
      // 8-bit, while V3 uses 16-bit ones in a single set.
      uint8_t VinVpaLut[16];
    } VinVpaLut_set[3];
  } VinVpaLut_subband[8];
  struct {
    // Three of these and the two single records below make five sets of coefficients for a
    // subband, and so 40 for a route.
    ERfEtDpdCoefficientsV5 etdpd_hp[3];
    ERfEtDpdCoefficientsV5 etdpd_hp_srb;
    ERfEtDpdCoefficientsV5 etdpd_norm;
  } etdpd_subband[8];
  struct {
    int16_t Pout_max[3];
  } Pout_max_subband[8];
  struct {
    int16_t PaGainFineTuneStep1[3];
  } PaGainFineTune_subband[8];
} ERfEtCalResultV5;

// Writing it gives VELK_INTERNAL_DB_ERROR when the target's has another size.
typedef struct ERfTestEtOneRouteAllDataV5 {
  uint16_t band;
  uint16_t comp_route;
  uint16_t path_select;
  uint32_t EtCalDoneFlag;
  ERfEtCalResultV5 cal_result;
  // This member and the two after it have the types used in the start request, so they can be
  // assigned from a record that was read to a new request.
  ERfEtLabResultV5 labk_result;
  ERfEtLabGainIndexV5 labk_gain_idx;
  ERfEtControlDataV5 control_data;
} ERfTestEtOneRouteAllDataV5;

// Laid out by the target.
typedef struct ERfTestEtOneRoutePartialDataV5 {
  // No member gives access to the contents, and the set call takes whole records. To change and
  // write results, read them with `is_get_all` at 1.
  uint8_t bytes[1372];
} ERfTestEtOneRoutePartialDataV5;

// --- Start

typedef enum Erf_ET_K_Type VELK_ENUM {
  ETK_INVALID = 0,
  ETK_NORMAL = 1,
  ETK_RF_GAIN_IDX = 2,
  ETK_GC_SEARCH = 3,
  ETK_DELAY_SEARCH = 4,
  // This is the largest unsigned 16-bit value. Held in a signed 16-bit variable it would read as
  // -1 and no longer compare equal.
  ETK_UNUSED = 65535,
} Erf_ET_K_Type;

typedef struct ERfTestStartEtCalOneRouteV5 {
  uint16_t band;
  uint16_t comp_route;
  uint16_t path_select;
  ERfEtLabResultV5 labk_result;
  ERfEtLabGainIndexV5 labk_gain_idx;
  ERfEtControlDataV5 control_data;
} ERfTestStartEtCalOneRouteV5;

typedef struct MMRfTestCmdStartEtCalReqV5 {
  uint16_t rat_idx;
  uint16_t reserved VELK_UNUSED;
  // It says how many entries of `routes` are filled. The declaration doesn't link the two, so the
  // caller must keep them in step.
  uint16_t route_num;
  uint16_t cmd_set_done;
  Erf_ET_K_Type etk_type VELK_LOW_BYTES;
  ERfTestStartEtCalOneRouteV5 routes[MMRF_ROOM_FOR(ERfTestStartEtCalOneRouteV5)] VELK_UNUSED;
} MMRfTestCmdStartEtCalReqV5;

// Where the calibration stopped, and why.
typedef struct MMRfTestResultStartEtCalCnfV5 {
  uint16_t et_rat_idx;
  // The status is one byte here and 32 bits in V3, so code shared between the versions can't use a
  // pointer to it.
  uint8_t status;
  uint16_t band;
  uint16_t route;
  uint16_t subband;
} MMRfTestResultStartEtCalCnfV5;

VELK_API VELK_RESULT VELK_MMRf_StartEtCal_V5(uint32_t ms_timeout,
                                             const MMRfTestCmdStartEtCalReqV5* req,
                                             MMRfTestResultStartEtCalCnfV5* cnf);
VELK_API VELK_RESULT VELK_MMRf_StartEtCal_V5_r(int handle, uint32_t ms_timeout,
                                               const MMRfTestCmdStartEtCalReqV5* req,
                                               MMRfTestResultStartEtCalCnfV5* cnf);

// --- Read and write

// VELK_INTERNAL_DB_ERROR for another `is_get_all`, and for more routes than the result holds.
typedef struct MMRfTestCmdGetEtCalResultReqV5 {
  uint8_t is_get_all;  // 0 for the partial records, 1 for the whole ones
  uint16_t rat_idx;
  // The limit depends on `is_get_all`: 43 for partial records but 27 for whole ones. Thirty routes
  // fit `route_info` either way, yet asking for them whole gives VELK_INTERNAL_DB_ERROR.
  uint16_t route_num;
  MMRfRoutePath route_info[43] VELK_COUNTED_BY(route_num);
} MMRfTestCmdGetEtCalResultReqV5;

typedef struct MMRfTestResultGetEtCalResultCnfV5 {
  // It tells which member of `routes` to read. The two share storage and their records differ in
  // size, so from index 1 on the other member would point into the wrong record.
  uint8_t is_get_all;
  uint16_t rat_idx;
  uint16_t route_num;
  uint8_t get_status;
  union {
    ERfTestEtOneRoutePartialDataV5 partial[43];
    // With natural alignment a whole record takes 2,172 bytes, so 27 of them need 58,644, close to
    // the 58,996 of the 43 partial ones. Growing the record also grows the union once it passes
    // that size.
    ERfTestEtOneRouteAllDataV5 all[27];
  } routes VELK_UNUSED;
} MMRfTestResultGetEtCalResultCnfV5;

typedef struct MMRfTestCmdSetEtCalResultReqV5 {
  uint16_t rat_idx;
  // The answer has room for 28 statuses, which bounds the routes of one write. A full read of 27
  // whole records stays below it.
  uint16_t route_num;
  ERfTestEtOneRouteAllDataV5 routes[MMRF_ROOM_FOR(ERfTestEtOneRouteAllDataV5)] VELK_UNUSED;
} MMRfTestCmdSetEtCalResultReqV5;

typedef struct MMRfTestResultSetEtCalResultCnfV5 {
  uint16_t rat_idx;
  uint16_t route_num;
  uint8_t route_status[28] VELK_COUNTED_BY(route_num);
} MMRfTestResultSetEtCalResultCnfV5;

VELK_API VELK_RESULT VELK_MMRf_GetEtCalResult_V5(uint32_t ms_timeout,
                                                 const MMRfTestCmdGetEtCalResultReqV5* req,
                                                 MMRfTestResultGetEtCalResultCnfV5* cnf);
VELK_API VELK_RESULT VELK_MMRf_GetEtCalResult_V5_r(int handle, uint32_t ms_timeout,
                                                   const MMRfTestCmdGetEtCalResultReqV5* req,
                                                   MMRfTestResultGetEtCalResultCnfV5* cnf);
VELK_API VELK_RESULT VELK_MMRf_SetEtCalResult_V5(uint32_t ms_timeout,
                                                 const MMRfTestCmdSetEtCalResultReqV5* req,
                                                 MMRfTestResultSetEtCalResultCnfV5* cnf);
// The records in `req` are whole ones, so fields that the caller doesn't mean to change still have
// to hold valid values, best taken from a read.
VELK_API VELK_RESULT VELK_MMRf_SetEtCalResult_V5_r(int handle, uint32_t ms_timeout,
                                                   const MMRfTestCmdSetEtCalResultReqV5* req,
                                                   MMRfTestResultSetEtCalResultCnfV5* cnf);

// --- What to test when tuning in the lab

typedef struct MMRfTestCmdGetEtLabTuningRouteTestInfoReqV5 {
  uint16_t rat_idx;
} MMRfTestCmdGetEtLabTuningRouteTestInfoReqV5;

// The first index is that of the band.
typedef struct ERfTestResultGetEtLabTuningRouteTestInfoCnfPeerV5 {
  // This and Tx_power have the same shape, so one set of three indexes picks an entry in both.
  uint16_t Tx_rb_num[25][2][3];
  uint8_t Tx_power[25][2][3];
  uint16_t SubbandFreq[25][8][10];
  // Entry b names the band that the tables above describe at first index b. The answer carries no
  // count of the bands in use.
  uint16_t Band_array[25];
} ERfTestResultGetEtLabTuningRouteTestInfoCnfPeerV5;

typedef struct MMRfTestResultGetEtLabTuningRouteTestInfoCnfV5 {
  uint16_t rat_idx;
  uint8_t lte_status;
  ERfTestResultGetEtLabTuningRouteTestInfoCnfPeerV5 bands VELK_UNUSED;
} MMRfTestResultGetEtLabTuningRouteTestInfoCnfV5;

VELK_API VELK_RESULT VELK_MMRf_GetEtLabTuningRouteTestInfo_V5(
    uint32_t ms_timeout, const MMRfTestCmdGetEtLabTuningRouteTestInfoReqV5* req,
    MMRfTestResultGetEtLabTuningRouteTestInfoCnfV5* cnf);
// The result is about 4,400 bytes, mostly SubbandFreq with its 25 x 8 x 10 entries of two bytes.
VELK_API VELK_RESULT VELK_MMRf_GetEtLabTuningRouteTestInfo_V5_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmdGetEtLabTuningRouteTestInfoReqV5* req,
    MMRfTestResultGetEtLabTuningRouteTestInfoCnfV5* cnf);

#endif
