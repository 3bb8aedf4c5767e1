// Envelope tracking (ET), V1 and V2. All functions give VELK_FAILED when the target reports a
// status other than 1.
#ifndef VELK_MMRF_ET_H
#define VELK_MMRF_ET_H

#include "velk/mmrf/radios.h"

// --- V1: calibration

typedef struct MMRfTestCmdETCalStartParam {
  uint16_t GainComp_dB_0[31][8];
  int16_t GainComp_dB_1[31][8];
  int16_t pa_gain_adjustment[31];
  int16_t GrpDelayoffset_0[31][8][16];
  int16_t GrpDelayoffset_1[31][8][16];
  uint16_t ETKStep2VpaTarget[31][8];
  uint16_t ETKStep2Gain[31][8];
  uint16_t ETKStep2DC[31][8];
  uint16_t ETKFlag;
} MMRfTestCmdETCalStartParam;

typedef struct MMRfTestCmdStartEtCalReq {
  uint16_t rat_idx;
  MMRfTestCmdETCalStartParam start_param VELK_UNUSED;
} MMRfTestCmdStartEtCalReq;

// The tables lead from the input voltage to the amplifier's supply voltage ("Vpa"), phase and
// amplitude. "Pout" is the output power, "GrpDly" the group delay.
typedef struct MMRfTestCmdEtCalResult_0 {
  uint16_t VinVpaLut[8][32];
  int16_t VinPmLut[8][32];
  uint16_t VinAmLut[8][32];
  int16_t PathDelay[8][6];
  int16_t Pout_max[8];
  int16_t Pout_gain_offset[8];
  uint16_t GainComp_dB[8];
  uint16_t GainComp_dB_delta[8];
  int16_t PathDelayOffsetByTemp[8][6][8];
  int16_t GrpDlyOfstBySubband[8][16];
  int16_t PaGainAdjustStep1;
  int16_t PaGainFineTuneStep1[8];
  uint16_t TwoLUTPwrThreshold[8];
  uint32_t EtCalDoneFlag;
} MMRfTestCmdEtCalResult_0;

typedef struct MMRfTestCmdEtCalResult_1 {
  uint16_t VinVpaLut[8][32];
  int16_t VinPmLut[8][32];
  uint16_t VinAmLut[8][32];
  int16_t PathDelay[8][6];
  int16_t Pout_max[8];
  int16_t Pout_gain_offset[8];
  uint16_t GainComp_dB[8];
  uint16_t GainComp_dB_delta[8];
  int16_t GrpDlyOfstBySubband[8][16];
} MMRfTestCmdEtCalResult_1;

typedef struct MMRfTestCmdEtCalResult {
  MMRfTestCmdEtCalResult_0 et_cal_fac_param_0;
  MMRfTestCmdEtCalResult_1 et_cal_fac_param_1;
} MMRfTestCmdEtCalResult;
typedef MMRfTestCmdEtCalResult MMRfTestResultGetEtCalSetting;

typedef struct MMRfTestCmdGetEtCalSetting {
  uint16_t rat_idx;
  uint16_t rf_band_idx;
  uint16_t signal_path;
} MMRfTestCmdGetEtCalSetting;

typedef struct MMRfTestCmdSetEtCalSetting {
  uint16_t rat_idx;
  uint16_t rf_band_idx;
  uint16_t signal_path;
  MMRfTestCmdEtCalResult setting VELK_UNUSED;
} MMRfTestCmdSetEtCalSetting;

VELK_API VELK_RESULT VELK_MMRf_StartEtCal(uint32_t ms_timeout, const MMRfTestCmdStartEtCalReq* req);
VELK_API VELK_RESULT VELK_MMRf_StartEtCal_r(int handle, uint32_t ms_timeout,
                                            const MMRfTestCmdStartEtCalReq* req);
VELK_API VELK_RESULT VELK_MMRf_GetEtCalSetting(uint32_t ms_timeout,
                                               const MMRfTestCmdGetEtCalSetting* req,
                                               MMRfTestResultGetEtCalSetting* cnf);
VELK_API VELK_RESULT VELK_MMRf_GetEtCalSetting_r(int handle, uint32_t ms_timeout,
                                                 const MMRfTestCmdGetEtCalSetting* req,
                                                 MMRfTestResultGetEtCalSetting* cnf);
VELK_API VELK_RESULT VELK_MMRf_SetEtCalSetting(uint32_t ms_timeout,
                                               const MMRfTestCmdSetEtCalSetting* req);
VELK_API VELK_RESULT VELK_MMRf_SetEtCalSetting_r(int handle, uint32_t ms_timeout,
                                                 const MMRfTestCmdSetEtCalSetting* req);

// --- V1: path delay and mode

typedef struct MMRfTestCmdEtPathDelayCheckResult {
  uint16_t rat_idx;
} MMRfTestCmdEtPathDelayCheckResult;

// An entry for each band.
typedef struct MMRfTestResultEtPathDelayCheckResult {
  uint32_t EtCalDoneFlag[31];
  uint16_t Band[31];
  uint16_t SubbandFreq[31][8];
} MMRfTestResultEtPathDelayCheckResult;

typedef struct MMRfTestCmdEtPathDelayStartSetting {
  uint16_t rat_idx;
  uint16_t Band;
  uint16_t SubbandFreq;
  uint16_t RbIdx;
  int16_t Offset;
  uint16_t signal_path;
} MMRfTestCmdEtPathDelayStartSetting;

#define MMRF_ET_MODE_FORCED 2

typedef struct MMRfEtForcedSetting {
  int16_t la_gain;
  int16_t la_dac;
  int16_t lfp_dac;
  int16_t hfp_dac;
} MMRfEtForcedSetting;

typedef struct MMRfTestCmdEtModeSetting {
  uint16_t rat_idx;
  uint16_t et_mode;
  MMRfEtForcedSetting force_et_setting;  // only with MMRF_ET_MODE_FORCED
} MMRfTestCmdEtModeSetting;

typedef struct MMRfTestCmdEtSetToolUsage {
  uint16_t rat_idx;
  uint16_t toolUsage;
} MMRfTestCmdEtSetToolUsage;

VELK_API VELK_RESULT VELK_MMRf_GetEtPathDelayCheckResult(
    uint32_t ms_timeout, const MMRfTestCmdEtPathDelayCheckResult* req,
    MMRfTestResultEtPathDelayCheckResult* cnf);
VELK_API VELK_RESULT VELK_MMRf_GetEtPathDelayCheckResult_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmdEtPathDelayCheckResult* req,
    MMRfTestResultEtPathDelayCheckResult* cnf);
VELK_API VELK_RESULT VELK_MMRf_StartEtPathDelaySearch(
    uint32_t ms_timeout, const MMRfTestCmdEtPathDelayStartSetting* req);
VELK_API VELK_RESULT VELK_MMRf_StartEtPathDelaySearch_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmdEtPathDelayStartSetting* req);
VELK_API VELK_RESULT VELK_MMRf_EtModeSetting(uint32_t ms_timeout,
                                             const MMRfTestCmdEtModeSetting* req);
VELK_API VELK_RESULT VELK_MMRf_EtModeSetting_r(int handle, uint32_t ms_timeout,
                                               const MMRfTestCmdEtModeSetting* req);
// Tells the target that a calibration tool is in use.
VELK_API VELK_RESULT VELK_MMRf_SetToolUsage(uint32_t ms_timeout,
                                            const MMRfTestCmdEtSetToolUsage* req);
VELK_API VELK_RESULT VELK_MMRf_SetToolUsage_r(int handle, uint32_t ms_timeout,
                                              const MMRfTestCmdEtSetToolUsage* req);

// --- V2: calibration, route by route

typedef struct MMRfTestCmdEtCalStartParamV2 {
  uint16_t rf_band;
  uint16_t route_idx;
  uint16_t path_select;
  uint16_t pa_supply_voltage_et;
  uint16_t GainComp_dB_0[8];
  uint16_t GainComp_dB_1[8];
  int16_t pa_gain_adjustment[8];
  int16_t GrpDelayoffset_0[8][36];
  int16_t GrpDelayoffset_1[8][36];
  uint16_t ETKStep2VpaTarget[8];
  uint16_t ETKStep2Gain[8];
  uint16_t ETKStep2DC[8];
  uint16_t ETKFlag;
} MMRfTestCmdEtCalStartParamV2;

typedef struct MMRfTestCmdStartEtCalReqV2 {
  uint16_t rat_idx;
  uint16_t route_num;
  uint16_t cmd_set_done;
  MMRfTestCmdEtCalStartParamV2 routes[MMRF_ROOM_FOR(MMRfTestCmdEtCalStartParamV2)] VELK_UNUSED;
} MMRfTestCmdStartEtCalReqV2;

typedef struct MMRfTestCmdEtCalResultV2_0 {
  uint16_t rf_band;
  uint16_t route_idx;
  uint16_t path_select;
  uint16_t VinVpaLut[8][32];
  int16_t VinPmLut[8][32];
  uint16_t VinAmLut[8][32];
  int16_t PathDelay[8][9];
  int16_t Pout_max[8];
  int16_t Pout_gain_offset[8];
  uint16_t GainComp_dB[8];
  uint16_t GainComp_dB_delta[8];
  int16_t GrpDlyOfstBySubband[8][36];
  int16_t PaGainAdjustStep1[8];
  int16_t PaGainFineTuneStep1[8];
  uint16_t TwoLUTPwrThreshold[8];
  uint32_t EtCalDoneFlag;
} MMRfTestCmdEtCalResultV2_0;

typedef struct MMRfTestCmdEtCalResultV2_1 {
  uint16_t VinVpaLut[8][32];
  int16_t VinPmLut[8][32];
  uint16_t VinAmLut[8][32];
  int16_t PathDelay[8][9];
  int16_t Pout_max[8];
  int16_t Pout_gain_offset[8];
  uint16_t GainComp_dB[8];
  uint16_t GainComp_dB_delta[8];
  int16_t GrpDlyOfstBySubband[8][36];
  uint16_t reserve1;
  uint16_t reserve2[2];
  int16_t reserve3[4];
  uint16_t pa_supply_voltage_et;
} MMRfTestCmdEtCalResultV2_1;

typedef struct MMRfTestCmdEtCalResultV2 {
  MMRfTestCmdEtCalResultV2_0 et_cal_fac_param_v2_0;
  MMRfTestCmdEtCalResultV2_1 et_cal_fac_param_v2_1;
} MMRfTestCmdEtCalResultV2;

typedef struct MMRfTestCmdGetEtCalSettingV2 {
  uint16_t route_num;
  MMRfRoutePath route_info[13];
} MMRfTestCmdGetEtCalSettingV2;

typedef struct MMRfTestResultGetEtCalSettingV2 {
  uint32_t get_status;  // it and the count are stored also when it isn't 1
  uint16_t route_num;
  MMRfTestCmdEtCalResultV2 routes[13] VELK_UNUSED;
} MMRfTestResultGetEtCalSettingV2;

typedef struct MMRfTestCmdSetEtCalSettingV2 {
  uint16_t rat_idx;
  uint16_t route_num;
  MMRfTestCmdEtCalResultV2 routes[MMRF_ROOM_FOR(MMRfTestCmdEtCalResultV2)] VELK_UNUSED;
} MMRfTestCmdSetEtCalSettingV2;

VELK_API VELK_RESULT VELK_MMRf_StartEtCal_V2(uint32_t ms_timeout,
                                             const MMRfTestCmdStartEtCalReqV2* req);
VELK_API VELK_RESULT VELK_MMRf_StartEtCal_V2_r(int handle, uint32_t ms_timeout,
                                               const MMRfTestCmdStartEtCalReqV2* req);
VELK_API VELK_RESULT VELK_MMRf_GetEtCalSetting_V2(uint32_t ms_timeout,
                                                  const MMRfTestCmdGetEtCalSettingV2* req,
                                                  MMRfTestResultGetEtCalSettingV2* cnf);
VELK_API VELK_RESULT VELK_MMRf_GetEtCalSetting_V2_r(int handle, uint32_t ms_timeout,
                                                    const MMRfTestCmdGetEtCalSettingV2* req,
                                                    MMRfTestResultGetEtCalSettingV2* cnf);
// Only the status of the whole counts, not those of the routes.
VELK_API VELK_RESULT VELK_MMRf_SetEtCalSetting_V2(uint32_t ms_timeout,
                                                  const MMRfTestCmdSetEtCalSettingV2* req);
VELK_API VELK_RESULT VELK_MMRf_SetEtCalSetting_V2_r(int handle, uint32_t ms_timeout,
                                                    const MMRfTestCmdSetEtCalSettingV2* req);

// --- V2: path delay and gain

typedef struct MMRfTestCmdEtPathDelayCheckResultV2 {
  uint16_t rat_idx;
} MMRfTestCmdEtPathDelayCheckResultV2;

// An entry for each route. The "Ex" form only has room for more.
typedef struct MMRfTestResultEtPathDelayCheckResultV2 {
  uint32_t SwOptMode[301];
  uint16_t Band[301];
  uint16_t Route[301];
  uint16_t PathSelect[301];
  uint16_t SubbandFreq[301][8];
} MMRfTestResultEtPathDelayCheckResultV2;

typedef struct MMRfTestResultEtPathDelayCheckResultExV2 {
  uint32_t SwOptMode[522];
  uint16_t Band[522];
  uint16_t Route[522];
  uint16_t PathSelect[522];
  uint16_t SubbandFreq[522][8];
} MMRfTestResultEtPathDelayCheckResultExV2;

typedef struct MMRfTestCmdEtPathDelayStartSettingV2 {
  uint16_t rf_band;
  uint16_t route_idx;
  uint16_t path_select;
  uint16_t rat_idx;
  uint16_t SubbandFreq;
  uint16_t RbIdx;
  int16_t Offset;
} MMRfTestCmdEtPathDelayStartSettingV2;

typedef struct MMRfTestCmdPaGainAdjustReqParam {
  uint16_t rat_idx;
  uint16_t pa_supply_voltage_et;
  uint16_t target_power_level;
  int32_t mode_type;
} MMRfTestCmdPaGainAdjustReqParam;

VELK_API VELK_RESULT VELK_MMRf_GetEtPathDelayCheckResult_V2(
    uint32_t ms_timeout, const MMRfTestCmdEtPathDelayCheckResultV2* req,
    MMRfTestResultEtPathDelayCheckResultV2* cnf);
VELK_API VELK_RESULT VELK_MMRf_GetEtPathDelayCheckResult_V2_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmdEtPathDelayCheckResultV2* req,
    MMRfTestResultEtPathDelayCheckResultV2* cnf);
VELK_API VELK_RESULT VELK_MMRf_GetEtPathDelayCheckResultEx_V2(
    uint32_t ms_timeout, const MMRfTestCmdEtPathDelayCheckResultV2* req,
    MMRfTestResultEtPathDelayCheckResultExV2* cnf);
VELK_API VELK_RESULT VELK_MMRf_GetEtPathDelayCheckResultEx_V2_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmdEtPathDelayCheckResultV2* req,
    MMRfTestResultEtPathDelayCheckResultExV2* cnf);
VELK_API VELK_RESULT VELK_MMRf_StartEtPathDelaySearch_V2(
    uint32_t ms_timeout, const MMRfTestCmdEtPathDelayStartSettingV2* req);
VELK_API VELK_RESULT VELK_MMRf_StartEtPathDelaySearch_V2_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmdEtPathDelayStartSettingV2* req);
VELK_API VELK_RESULT VELK_MMRf_StartEtPaGainAdjust(uint32_t ms_timeout,
                                                   const MMRfTestCmdPaGainAdjustReqParam* req);
VELK_API VELK_RESULT VELK_MMRf_StartEtPaGainAdjust_r(int handle, uint32_t ms_timeout,
                                                     const MMRfTestCmdPaGainAdjustReqParam* req);

#endif
