// The first generation of digital pre-distortion (DPD), of the CIM3 correction and of the power
// amplifier's profile. A call moves one table of one band. When the target reports a status other
// than 1 it gives VELK_FAILED, and leaves the result as it was.
#ifndef VELK_MMRF_DPD_H
#define VELK_MMRF_DPD_H

#include "velk/mmrf/radios.h"

// --- DPD

typedef struct MMRfTestCmdDpdFacStartReq {
  uint16_t rat_idx;
  uint16_t rf_band_idx;
} MMRfTestCmdDpdFacStartReq;

// Of `am_pm_param_type`. Any other value means the frequencies too.
typedef enum MMRfDpdParamType VELK_ENUM {
  MMRF_DPD_SUBBAND_FREQ = 0,
  MMRF_DPD_AM_LUT = 1,
  MMRF_DPD_PM_LUT = 2,
  MMRF_DPD_IMPLICIT = 3,
} MMRfDpdParamType;

// A table for each of 15 subbands, each with 8 rows of 32 values. MMRfDpdLutConfig has as many
// entries in `eachLutIdxInfo` as there are rows here, each with a `paIdx` and a `pgaIdx`.
typedef struct MMRfTestDPDAMLutPerBand {
  struct {
    uint16_t lut[8][32];
  } am_lut[15];  // of each subband
} MMRfTestDPDAMLutPerBand;

// Shaped like the AM tables, but signed. The limits in `valueRangeCheck` differ in sign in the
// same way, so the two can't share one check.
typedef struct MMRfTestDPDPMLutPerBand {
  struct {
    int16_t lut[8][32];
  } pm_lut[15];
} MMRfTestDPDPMLutPerBand;

typedef struct MMRfTestDPDFacParamResult {
  uint16_t dpd_cal_done;
  int16_t dpdImplicitArray[512];
} MMRfTestDPDFacParamResult;

// One frequency for each of the 15 subbands that the AM and PM tables are indexed by.
typedef struct MMRfTestDPDFacParamToolSet {
  uint16_t dpd_subband_freq[15];
} MMRfTestDPDFacParamToolSet;

// `am_pm_param_type` tells which arm is meant: 0 for `tool_set`, 1 for `am`, 2 for `pm`, 3 for
// `result`. The union always takes the 7,680 bytes of a full table (15 * 8 * 32 values of two
// bytes), even when only the 30 bytes of the frequencies count.
typedef union MMRfTestDPDFacIO {
  MMRfTestDPDFacParamToolSet tool_set;
  MMRfTestDPDAMLutPerBand am;
  MMRfTestDPDPMLutPerBand pm;
  MMRfTestDPDFacParamResult result;
} MMRfTestDPDFacIO;

// The same four fields lead the request that writes, so a read and a write address a table alike.
// AM and PM tables are separate types, and each takes a call of its own.
typedef struct MMRfTestDpdGetFacParamReq {
  uint16_t rat_idx;
  uint16_t rf_band_idx;
  uint16_t am_pm_param_type;  // MMRfDpdParamType
  uint16_t signal_path;
} MMRfTestDpdGetFacParamReq;

typedef struct MMRfTestDpdSetFacParamReq {
  uint16_t rat_idx;
  uint16_t rf_band_idx;
  uint16_t am_pm_param_type;
  uint16_t signal_path;
  MMRfTestDPDFacIO table VELK_UNUSED;
} MMRfTestDpdSetFacParamReq;
// What a read returns has the type that a write takes, so it can be changed and passed on to the
// Set call once its four leading fields name the table to write. Check the result of the read
// first: after a failure the structure still has its earlier contents, and these would be written.
typedef MMRfTestDpdSetFacParamReq MMRfTestDpdGetFacParamCnf;

// Has no band, so the switch can't be narrowed to one as the tables can.
typedef struct MMRfTestDpdFacEnDisReq {
  uint16_t rat_idx;
  uint16_t dpd_switch;
} MMRfTestDpdFacEnDisReq;

// The functions of this header come in pairs. The form with `_r` takes a handle as its first
// argument and otherwise has the same parameters.
VELK_API VELK_RESULT VELK_MMRf_StartDpdFacCal(uint32_t ms_timeout,
                                              const MMRfTestCmdDpdFacStartReq* req);
VELK_API VELK_RESULT VELK_MMRf_StartDpdFacCal_r(int handle, uint32_t ms_timeout,
                                                const MMRfTestCmdDpdFacStartReq* req);
VELK_API VELK_RESULT VELK_MMRf_GetDpdFacCalParam(uint32_t ms_timeout,
                                                 const MMRfTestDpdGetFacParamReq* req,
                                                 MMRfTestDpdGetFacParamCnf* cnf);
VELK_API VELK_RESULT VELK_MMRf_GetDpdFacCalParam_r(int handle, uint32_t ms_timeout,
                                                   const MMRfTestDpdGetFacParamReq* req,
                                                   MMRfTestDpdGetFacParamCnf* cnf);
VELK_API VELK_RESULT VELK_MMRf_SetDpdFacCalParam(uint32_t ms_timeout,
                                                 const MMRfTestDpdSetFacParamReq* req);
VELK_API VELK_RESULT VELK_MMRf_SetDpdFacCalParam_r(int handle, uint32_t ms_timeout,
                                                   const MMRfTestDpdSetFacParamReq* req);
VELK_API VELK_RESULT VELK_MMRf_DpdEnable(uint32_t ms_timeout, const MMRfTestDpdFacEnDisReq* req);
VELK_API VELK_RESULT VELK_MMRf_DpdEnable_r(int handle, uint32_t ms_timeout,
                                           const MMRfTestDpdFacEnDisReq* req);

// --- CIM3

typedef struct MMRfTestCmdCim3FacStartReq {
  uint16_t rat_idx;
  uint16_t rf_band_idx;
} MMRfTestCmdCim3FacStartReq;

// One pair takes 4 bytes. A full set for a band has 15 * 60 * 2 = 1,800 pairs, or 7,200 bytes.
typedef struct MMRfCim3Coefficients {
  int16_t A1;
  int16_t A2;
} MMRfCim3Coefficients;

typedef struct MMRfTestCIM3LutPerBand {
  struct {
    // The 60 rows match the 60 entries of `eachLutIdxInfo` in MMRfCim3LutConfig; the DPD tables
    // have only 8.
    MMRfCim3Coefficients lut[60][2];
  } cim3_lut_subband[15];
} MMRfTestCIM3LutPerBand;

typedef struct MMRfTestCIM3FacParamSet {
  uint16_t cim3_subband_freq[15];
  struct {
    // These six belong to the band as a whole, unlike the frequencies before them, of which each
    // subband has one.
    uint16_t lte_cim3_meas_ofst_reg[6];  // measurement offsets
  } cim3_algo_param;
} MMRfTestCIM3FacParamSet;

typedef union MMRfTestCIM3FacIO {
  MMRfTestCIM3FacParamSet param_set;  // when lut_param_type is 0
  MMRfTestCIM3LutPerBand lut;         // otherwise
} MMRfTestCIM3FacIO;

typedef struct MMRfTestCim3GetFacParamReq {
  uint16_t rat_idx;
  uint16_t rf_band_idx;
  // Works differently from the type of the DPD calls: there 1, 2 and 3 are different tables, while
  // here each value but 0 means the look-up table.
  uint16_t lut_param_type;
  uint16_t signal_path;
} MMRfTestCim3GetFacParamReq;

typedef struct MMRfTestCim3SetFacParamReq {
  uint16_t rat_idx;
  uint16_t rf_band_idx;
  uint16_t lut_param_type;
  uint16_t signal_path;
  MMRfTestCIM3FacIO table VELK_UNUSED;
} MMRfTestCim3SetFacParamReq;
// As with DPD, a set that was read can go straight into the write, under the same condition that
// the read succeeded.
typedef MMRfTestCim3SetFacParamReq MMRfTestCim3GetFacParamCnf;

typedef struct MMRfTestCim3FacEnDisReq {
  uint16_t rat_idx;
  uint16_t cim3_switch;
} MMRfTestCim3FacEnDisReq;

VELK_API VELK_RESULT VELK_MMRf_StartCim3FacCal(uint32_t ms_timeout,
                                               const MMRfTestCmdCim3FacStartReq* req);
VELK_API VELK_RESULT VELK_MMRf_StartCim3FacCal_r(int handle, uint32_t ms_timeout,
                                                 const MMRfTestCmdCim3FacStartReq* req);
VELK_API VELK_RESULT VELK_MMRf_GetCim3FacCalParam(uint32_t ms_timeout,
                                                  const MMRfTestCim3GetFacParamReq* req,
                                                  MMRfTestCim3GetFacParamCnf* cnf);
VELK_API VELK_RESULT VELK_MMRf_GetCim3FacCalParam_r(int handle, uint32_t ms_timeout,
                                                    const MMRfTestCim3GetFacParamReq* req,
                                                    MMRfTestCim3GetFacParamCnf* cnf);
VELK_API VELK_RESULT VELK_MMRf_SetCim3FacCalParam(uint32_t ms_timeout,
                                                  const MMRfTestCim3SetFacParamReq* req);
VELK_API VELK_RESULT VELK_MMRf_SetCim3FacCalParam_r(int handle, uint32_t ms_timeout,
                                                    const MMRfTestCim3SetFacParamReq* req);
VELK_API VELK_RESULT VELK_MMRf_Cim3Enable(uint32_t ms_timeout, const MMRfTestCim3FacEnDisReq* req);
VELK_API VELK_RESULT VELK_MMRf_Cim3Enable_r(int handle, uint32_t ms_timeout,
                                            const MMRfTestCim3FacEnDisReq* req);

// --- The profile of the power amplifier

typedef struct MMRfTestCmdDpdPaProfileFacStartReq {
  uint16_t rat_idx;
  uint16_t rf_band_idx;
  uint16_t apt_ref_channel;
} MMRfTestCmdDpdPaProfileFacStartReq;

// "High", "Middle" and "Low" are ranges of the gain.
typedef struct MMRfTestDPDPaProfileFacParam {
  uint8_t paControlLevel;
  uint8_t calRoomTempIdx;
  // Two pairs of start and end, as many as there are borders between the three ranges of the gain.
  int16_t hysteresisStart0;
  int16_t hysteresisEnd0;
  int16_t hysteresisStart1;
  int16_t hysteresisEnd1;
  // From here to `vm1` the arrays of eight run in parallel: the entries with the same index
  // describe one setting of the amplifier.
  uint8_t paMode[8];
  int16_t pRf[8];
  uint16_t paGain[8];
  uint8_t dc2dcLevel[8];
  uint16_t vBiasDac[8];
  uint8_t vm0[8];
  uint8_t vm1[8];
  uint16_t ulFrequency[15];
  // The first index is that of the setting, the second that of `ulFrequency`. So
  // `paGainHigh[2][4]` is the gain of the third setting at `ulFrequency[4]`. The detector tables
  // below are indexed in the same way.
  int16_t paGainHigh[8][15];
  int16_t paGainMiddle[8][15];
  int16_t paGainLow[8][15];
  int16_t couplerLossHigh;
  int16_t couplerLossMiddle;
  int16_t couplerLossLow;
  int16_t powerDetectorHigh[8][15];
  int16_t powerDetectorMiddle[8][15];
  int16_t powerDetectorLow[8][15];
  struct {
    // The same 5 by 6 shape as `tr` in the V1 result of the delay search in dpd_delay.h.
    uint16_t tr[5][6];
  } tr_absolute[2];  // timing
} MMRfTestDPDPaProfileFacParam;

// Laid out like MMRfTestDPDFacParamResult, 1,026 bytes, but a type of its own for the amplifier's
// calibration.
typedef struct MMRfTestDPDPaFacParamResult {
  uint16_t dpd_pa_cal_done;
  int16_t dpdPaImplicitArray[512];
} MMRfTestDPDPaFacParamResult;

typedef struct MMRfTestDpdGetPaProfileFacParamReq {
  uint16_t rat_idx;
  uint16_t rf_band_idx;
  // Only 1 selects the result. The frequencies, which have a type of their own for DPD, are part
  // of the profile here.
  uint16_t pa_param_type;
  uint16_t signal_path;
} MMRfTestDpdGetPaProfileFacParamReq;

typedef struct MMRfTestDpdSetPaProfileFacParamReq {
  uint16_t rat_idx;
  uint16_t rf_band_idx;
  uint16_t pa_param_type;
  uint16_t signal_path;
  union {
    MMRfTestDPDPaFacParamResult result;    // when pa_param_type is 1
    MMRfTestDPDPaProfileFacParam profile;  // otherwise
  } table VELK_UNUSED;
} MMRfTestDpdSetPaProfileFacParamReq;
typedef MMRfTestDpdSetPaProfileFacParamReq MMRfTestDpdGetPaProfileFacParamCnf;

VELK_API VELK_RESULT VELK_MMRf_StartDpdPaProfileFacCal(
    uint32_t ms_timeout, const MMRfTestCmdDpdPaProfileFacStartReq* req);
VELK_API VELK_RESULT VELK_MMRf_StartDpdPaProfileFacCal_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmdDpdPaProfileFacStartReq* req);
// What the table doesn't fill stays as it was.
VELK_API VELK_RESULT VELK_MMRf_GetDpdPaProfileFacCalParam(
    uint32_t ms_timeout, const MMRfTestDpdGetPaProfileFacParamReq* req,
    MMRfTestDpdGetPaProfileFacParamCnf* cnf);
// The result arm is much smaller than the profile, so a read with type 1 leaves the bytes behind
// it untouched. Clear the structure first if it is reused for different types.
VELK_API VELK_RESULT VELK_MMRf_GetDpdPaProfileFacCalParam_r(
    int handle, uint32_t ms_timeout, const MMRfTestDpdGetPaProfileFacParamReq* req,
    MMRfTestDpdGetPaProfileFacParamCnf* cnf);
VELK_API VELK_RESULT VELK_MMRf_SetDpdPaProfileFacCalParam(
    uint32_t ms_timeout, const MMRfTestDpdSetPaProfileFacParamReq* req);
VELK_API VELK_RESULT VELK_MMRf_SetDpdPaProfileFacCalParam_r(
    int handle, uint32_t ms_timeout, const MMRfTestDpdSetPaProfileFacParamReq* req);

// --- How the look-up tables are organized

typedef enum MMRfLutType VELK_ENUM {
  MMRF_LUT_DPD = 0,
  MMRF_LUT_CIM3 = 1,
} MMRfLutType;

typedef struct MMRfTestCmdGetLUTConfig {
  uint16_t rat_idx;
  uint16_t lut_type;  // MMRfLutType
} MMRfTestCmdGetLUTConfig;

// The entry names its band itself. Search the 21 entries for `band` instead of indexing them with
// the band's number.
typedef struct MMRfLutSubBandInfo {
  uint16_t band;
  uint16_t supportSubBandNum;
} MMRfLutSubBandInfo;

// Ties a row of a look-up table to the settings of the amplifiers that it is for.
typedef struct MMRfLutIdxInfo {
  uint16_t paIdx;
  uint16_t pgaIdx;
} MMRfLutIdxInfo;

typedef struct MMRfDpdLutConfig {
  uint16_t supportGainNum;
  uint16_t supportpaSettingNum;
  uint16_t pgaMaxNumForEachPA[8];
  MMRfLutSubBandInfo subBandInfo[21];
  // Limits for the values of the AM and PM tables. AM is unsigned and PM signed, as in the tables,
  // so compare each in its own type.
  struct {
    uint16_t dpdAmValueCheckMax;
    uint16_t dpdAmValueCheckMin;
    int16_t dpdPmValueCheckMax;
    int16_t dpdPmValueCheckMin;
  } valueRangeCheck;
  MMRfLutIdxInfo eachLutIdxInfo[8];
} MMRfDpdLutConfig;

// The first 104 bytes, up to the end of `subBandInfo`, are laid out as for DPD. Then the limits
// take 4 bytes instead of 8, so `eachLutIdxInfo` starts at byte 108 and not at 112, and must be
// read through the right arm.
typedef struct MMRfCim3LutConfig {
  uint16_t supportGainNum;
  uint16_t supportpaSettingNum;
  uint16_t pgaMaxNumForEachPA[8];
  MMRfLutSubBandInfo subBandInfo[21];
  struct {
    int16_t cim3ValueCheckMax;
    int16_t cim3ValueCheckMin;
  } valueRangeCheck;
  MMRfLutIdxInfo eachLutIdxInfo[60];
} MMRfCim3LutConfig;

typedef struct MMRfTestResultGetLUTConfig {
  uint16_t rat_idx;
  // Tells the arm of `config`: `dpd` for MMRF_LUT_DPD, `cim3` for MMRF_LUT_CIM3.
  uint16_t lut_type;
  union {
    MMRfDpdLutConfig dpd;
    MMRfCim3LutConfig cim3;
  } config VELK_UNUSED;
} MMRfTestResultGetLUTConfig;

// What the configuration doesn't fill stays as it was.
VELK_API VELK_RESULT VELK_MMRf_GetDpdCim3LUTConfig(uint32_t ms_timeout,
                                                   const MMRfTestCmdGetLUTConfig* req,
                                                   MMRfTestResultGetLUTConfig* cnf);
// The arm for DPD has 144 bytes and the one for CIM3 348, so after a DPD query the end of `config`
// can still be from an earlier one.
VELK_API VELK_RESULT VELK_MMRf_GetDpdCim3LUTConfig_r(int handle, uint32_t ms_timeout,
                                                     const MMRfTestCmdGetLUTConfig* req,
                                                     MMRfTestResultGetLUTConfig* cnf);

#endif
