// Envelope tracking, V3. It serves LTE; another `rat_idx` gives VELK_FAILED. The statuses in an
// answer don't decide the result: the caller must look at them.
#ifndef VELK_MMRF_ET_V3_H
#define VELK_MMRF_ET_V3_H

#include "velk/mmrf/radios.h"
#include "velk/plain_forms.h"

// --- Calibration

typedef struct ERfTestCmdStartEtFacCalReqPeerOneRouteV3 {
  // Every member is 16 bits wide, so the record has no padding: 6 + 16 + 16 + 576 + 16 + 8 + 12 +
  // 16 gives 666 bytes for a route. MMRF_ROOM_FOR takes this type, so resizing a table here can
  // change how many routes a request holds.
  uint16_t band;
  uint16_t comp_route;
  uint16_t path_select;
  int16_t GainComp_dB_0[8];
  int16_t Tx_gain_idx[8];
  int16_t GrpDelayoffset_0[8][36];
  // This member and those after it appear in the result record with the same types and in the same
  // order, so control settings that were read back can be copied member by member into a new
  // request.
  int16_t cca_poutgain[8];
  int16_t ETK_algorithm;
  uint16_t duration_of_gainK;
  uint16_t Ite_num;
  uint16_t duration_dlyK;
  int16_t step2_define_cal_dly[2][3];
  uint16_t step2_define_cal_cbw[8];
} ERfTestCmdStartEtFacCalReqPeerOneRouteV3;

typedef struct MMRfTestCmdStartEtFacCalReqV3 {
  uint16_t rat_idx;
  // Nothing in the declaration ties this count to `routes`, so the caller has to keep it within
  // the room of that array.
  uint16_t route_num;
  uint16_t cal_band[25];
  uint16_t cmd_set_done;
  ERfTestCmdStartEtFacCalReqPeerOneRouteV3
      routes[MMRF_ROOM_FOR(ERfTestCmdStartEtFacCalReqPeerOneRouteV3)] VELK_UNUSED;
} MMRfTestCmdStartEtFacCalReqV3;

// Where the calibration stopped, and why.
typedef struct MMRfTestResultStartEtFacCalCnfV3 {
  uint16_t et_rat_idx;
  uint32_t status;
  // There is room for one position, so a request with several routes learns of a single stop and
  // not of the state of each route.
  uint16_t band;
  uint16_t route;
  uint16_t subband;
} MMRfTestResultStartEtFacCalCnfV3;

typedef struct ERfTestSetGetEtFacCalResultOneRouteV3 {
  uint16_t band;
  uint16_t comp_route;
  uint16_t path_select;
  // The three lookup tables share the 8 by 16 shape but not the element type: unsigned 16-bit,
  // signed 8-bit, unsigned 8-bit. Reading a VinAmLut entry of 200 as signed would turn it into
  // -56.
  uint16_t VinVpaLut[8][16];
  int8_t VinPmLut[8][16];
  uint8_t VinAmLut[8][16];
  int16_t PathDelay[8][9];
  int16_t Pout_max[8];
  int16_t Pout_gain_offset[8];
  int16_t GainComp_dB[8];
  int16_t GainComp_dB_0[8];
  // It has the 8 by 36 shape of GrpDelayoffset_0 in the start request, under another name, so code
  // that moves values between the two must map it by hand.
  int16_t GrpDlyOfstBySubband[8][36];
  int16_t Tx_gain_idx[8];
  int16_t PaGainFineTuneStep1[8];
  int16_t PaGainFineTuneStep2[8][9];
  // Both flags are part of the route's record, so they are written along with the tables when the
  // record goes to the set call.
  uint32_t EtCalDoneFlag;
  uint32_t EtCalhpueDoneFlag;
  int16_t cca_poutgain[8];
  int16_t ETK_algorithm;
  uint16_t duration_of_gainK;
  uint16_t Ite_num;
  uint16_t duration_dlyK;
  int16_t step2_define_cal_dly[2][3];
  uint16_t step2_define_cal_cbw[8];
} ERfTestSetGetEtFacCalResultOneRouteV3;

typedef struct MMRfTestCmdGetEtFacCalResultReqV3 {
  uint16_t rat_idx;
  // The request, the answer and the statuses of a write all have room for 40 routes, which bounds
  // this count. Fifty routes take two reads, for example of 40 and 10.
  uint16_t route_num;
  MMRfRoutePath route_info[40];
} MMRfTestCmdGetEtFacCalResultReqV3;

typedef struct MMRfTestResultGetEtFacCalResultCnfV3 {
  uint16_t rat_idx;
  // One status covers the whole read; the records carry none of their own.
  uint32_t get_status;
  uint16_t route_num;
  ERfTestSetGetEtFacCalResultOneRouteV3 routes[40] VELK_UNUSED;
} MMRfTestResultGetEtFacCalResultCnfV3;

typedef struct MMRfTestCmdSetEtFacCalResultReqV3 {
  // The records have the type that the read fills, so a caller can read them, alter some fields
  // and pass them back without converting anything.
  uint16_t rat_idx;
  uint16_t route_num;
  ERfTestSetGetEtFacCalResultOneRouteV3
      routes[MMRF_ROOM_FOR(ERfTestSetGetEtFacCalResultOneRouteV3)] VELK_UNUSED;
} MMRfTestCmdSetEtFacCalResultReqV3;

typedef struct MMRfTestResultSetEtFacCalResultCnfV3 {
  uint16_t rat_idx;
  uint16_t reserved VELK_UNUSED;
  uint16_t route_num;
  // Look at the first `route_num` entries: with 3 routes, those are the indexes 0 to 2.
  uint32_t route_status[40] VELK_COUNTED_BY(route_num);
} MMRfTestResultSetEtFacCalResultCnfV3;

VELK_API VELK_RESULT VELK_MMRf_StartEtCal_V3(uint32_t ms_timeout,
                                             const MMRfTestCmdStartEtFacCalReqV3* req,
                                             MMRfTestResultStartEtFacCalCnfV3* cnf);
// This form names the handle; the one above has no parameter for it, so a caller that works with a
// chosen handle needs this one.
VELK_API VELK_RESULT VELK_MMRf_StartEtCal_V3_r(int handle, uint32_t ms_timeout,
                                               const MMRfTestCmdStartEtFacCalReqV3* req,
                                               MMRfTestResultStartEtFacCalCnfV3* cnf);
VELK_API VELK_RESULT VELK_MMRf_GetEtFacCalResult_V3(uint32_t ms_timeout,
                                                    const MMRfTestCmdGetEtFacCalResultReqV3* req,
                                                    MMRfTestResultGetEtFacCalResultCnfV3* cnf);
VELK_API VELK_RESULT VELK_MMRf_GetEtFacCalResult_V3_r(int handle, uint32_t ms_timeout,
                                                      const MMRfTestCmdGetEtFacCalResultReqV3* req,
                                                      MMRfTestResultGetEtFacCalResultCnfV3* cnf);
VELK_API VELK_RESULT VELK_MMRf_SetEtFacCalResult_V3(uint32_t ms_timeout,
                                                    const MMRfTestCmdSetEtFacCalResultReqV3* req,
                                                    MMRfTestResultSetEtFacCalResultCnfV3* cnf);
VELK_API VELK_RESULT VELK_MMRf_SetEtFacCalResult_V3_r(int handle, uint32_t ms_timeout,
                                                      const MMRfTestCmdSetEtFacCalResultReqV3* req,
                                                      MMRfTestResultSetEtFacCalResultCnfV3* cnf);

// --- Searches

typedef struct MMRfTestCmdGetEtPathDelayCheckResultReqV3 {
  uint16_t rat_idx;
} MMRfTestCmdGetEtPathDelayCheckResultReqV3;

// An entry for each route.
typedef struct ERfTestResultGetEtPathDelayCheckResultCnfPeerV3 {
  // These are parallel arrays, not an array of records: index i must be the same in all of them to
  // describe one route. The answer carries no count of the entries in use, and 85 is the bound of
  // a loop.
  uint32_t SwOptMode[85];
  uint16_t Band[85];
  uint16_t Route[85];
  uint16_t path_select[85];
  uint16_t SubbandFreq[85][8];
} ERfTestResultGetEtPathDelayCheckResultCnfPeerV3;

typedef struct MMRfTestResultGetEtPathDelayCheckResultCnfV3 {
  uint16_t rat_idx;
  uint32_t lte_et_path_delay_check_status;
  ERfTestResultGetEtPathDelayCheckResultCnfPeerV3 routes VELK_UNUSED;
} MMRfTestResultGetEtPathDelayCheckResultCnfV3;

typedef struct MMRfTestCmdEtPathDelayStartSettingV3 {
  uint16_t rat_idx;
  uint16_t reserved VELK_UNUSED;
  uint16_t band;
  uint16_t route_idx;
  uint16_t path_select;
  uint16_t SubbandFreq;
  uint16_t RbIdx;
  // It is signed, so an offset can go either way. All the settings are single values, which makes
  // a request cover one route at one frequency.
  int16_t Offset;
} MMRfTestCmdEtPathDelayStartSettingV3;

// Both forms without "_r" ignore the handle that they are given, and use the default one.
VELK_API VELK_RESULT VELK_MMRf_GetEtPathDelayCheckResult_V3(
    int handle, uint32_t ms_timeout, const MMRfTestCmdGetEtPathDelayCheckResultReqV3* req,
    MMRfTestResultGetEtPathDelayCheckResultCnfV3* cnf) VELK_HAND_WRITTEN;
VELK_API VELK_RESULT VELK_MMRf_GetEtPathDelayCheckResult_V3_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmdGetEtPathDelayCheckResultReqV3* req,
    MMRfTestResultGetEtPathDelayCheckResultCnfV3* cnf);
// VELK_FAILED when the target reports the status 0.
VELK_API VELK_RESULT VELK_MMRf_StartEtPathDelaySearch_V3(
    int handle, uint32_t ms_timeout,
    const MMRfTestCmdEtPathDelayStartSettingV3* req) VELK_HAND_WRITTEN;
// There is no answer structure, so the return value is all that the caller learns from this call.
VELK_API VELK_RESULT VELK_MMRf_StartEtPathDelaySearch_V3_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmdEtPathDelayStartSettingV3* req);

typedef struct MMRfTestCmdStartEtPaParameterSearch {
  uint16_t band_num;
  uint16_t route_idx;
  uint16_t path_select;
  // Unlike in the other requests here, this member is not the first. An initialiser that relies on
  // position would put it into `band_num`.
  uint16_t rat_idx;
  uint16_t data_map;
  uint16_t PA_BIAS[3];
  uint16_t Vab_min[8];
  uint16_t VPA_max;
  uint16_t VPA_min;
} MMRfTestCmdStartEtPaParameterSearch;

// VELK_FAILED when the target reports a status other than 1.
VELK_API VELK_RESULT VELK_MMRf_StartEtPaParameterSearch(
    uint32_t ms_timeout, const MMRfTestCmdStartEtPaParameterSearch* req);
// The two searches judge the status differently. By the notes on the forms without "_r", a status
// of 2 passes for the path delay search but is VELK_FAILED for this one.
VELK_API VELK_RESULT VELK_MMRf_StartEtPaParameterSearch_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmdStartEtPaParameterSearch* req);

#endif
