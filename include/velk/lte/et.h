// Envelope tracking: the supply of the LTE radio's power amplifier follows the signal.
#ifndef VELK_LTE_ET_H
#define VELK_LTE_ET_H

#include "velk/lte/amplifier.h"

typedef struct ERfEtRouteInfo {
  uint16_t rf_band;
  uint16_t total_route_num;
  uint16_t comp_route[6];
  uint16_t et_switch_on[6];
} ERfEtRouteInfo;

typedef struct ERfTestResultGetEtRfCapability {
  uint16_t total_band_num;
  uint16_t total_cca_band_num;
  ERfEtRouteInfo et_info[25];
  ERfEtRouteInfo et_cca_info[25];
} ERfTestResultGetEtRfCapability;

typedef struct ERfEtModeSetting {
  uint16_t et_mode;
  struct {
    uint8_t band;
    uint8_t bandwidth;
    int16_t txPower;
    uint16_t ulFrequency;
  } tx_setting;
  struct {
    int16_t output_vpa_voltage;
  } fd_mode_setting;
  struct {
    uint16_t mode;
    int16_t outer_gain;
    int16_t input_offset_voltage;
    int16_t main_sw_output_voltage;
    int16_t aux_sw_output_voltage;
  } sp_mode_setting;
} ERfEtModeSetting;

typedef struct ERfEtCalSetting {
  uint16_t VinVpaLut[8][33];
  int16_t VinPmLut[8][33];
  int16_t VinAmLut[8][33];
  int16_t PathDelay[8][6];
  int16_t Pout_max[8];
  int16_t Pout_gain_offset[8];
  uint16_t GainComp_0p5_dB;
  uint16_t GainComp_0p5_dB_delta;
  uint16_t PathDelayOffsetByTemp[8][6];
  int16_t GrpDlyOfstBySubband[8][6];
  uint16_t VpaTargetStep2;
  uint16_t SmpValStep2Sec1;
  int16_t PaGainAdjustStep1;
  uint32_t PowThrdStep2;
} ERfEtCalSetting;

typedef struct ERfTestCmdEtPathDelayStartSetting {
  uint16_t Band;
  uint16_t SubbandFreq;
  uint16_t CbwIdx;
  int16_t Offset;
} ERfTestCmdEtPathDelayStartSetting;

typedef struct ERfTestCmdEtPathDelayCheckResult {
  uint8_t reserved[308];
} ERfTestCmdEtPathDelayCheckResult;

typedef struct ERfSetEtPAParameterV5 {
  uint16_t fe_route;
  uint16_t path_select;
  uint16_t data_map;
  uint16_t Vab_min[8][3];
  uint16_t VPA_max[3];
  uint16_t VPA_min[3];
  ERfMipiSection mipi_tpc_sec_table[2];
} ERfSetEtPAParameterV5;

// The record may end behind the routes that it counts.
typedef struct ERfTestCmd_SetEtPAParameterV5 {
  uint16_t route_num;
  ERfSetEtPAParameterV5 route[618] VELK_COUNTED_BY(route_num);
} ERfTestCmd_SetEtPAParameterV5;

VELK_API VELK_RESULT VELK_ERf_GetEtRfCapability_V5(uint32_t ms_timeout,
                                                   ERfTestResultGetEtRfCapability* result);
VELK_API VELK_RESULT VELK_ERf_GetEtRfCapability_V5_r(int handle, uint32_t ms_timeout,
                                                     ERfTestResultGetEtRfCapability* result);
VELK_API VELK_RESULT VELK_ERf_SetEtMode(ERfEtModeSetting* setting, uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_SetEtMode_r(int handle, ERfEtModeSetting* setting,
                                          uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_StartEtCal(uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_StartEtCal_r(int handle, uint32_t ms_timeout);
// What the target leaves out is 0, but it must tell something.
VELK_API VELK_RESULT VELK_ERf_GetEtCalSetting(uint16_t band_index, uint32_t ms_timeout,
                                              ERfEtCalSetting* result);
VELK_API VELK_RESULT VELK_ERf_GetEtCalSetting_r(int handle, uint16_t band_index,
                                                uint32_t ms_timeout, ERfEtCalSetting* result);
VELK_API VELK_RESULT VELK_ERf_SetEtCalSetting(uint16_t band_index, const ERfEtCalSetting* setting,
                                              uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_SetEtCalSetting_r(int handle, uint16_t band_index,
                                                const ERfEtCalSetting* setting,
                                                uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_StartEtPathDelaySearch(
    const ERfTestCmdEtPathDelayStartSetting* setting, uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_StartEtPathDelaySearch_r(
    int handle, const ERfTestCmdEtPathDelayStartSetting* setting, uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_GetEtPathDelayCheckResult(uint32_t ms_timeout,
                                                        ERfTestCmdEtPathDelayCheckResult* result);
VELK_API VELK_RESULT VELK_ERf_GetEtPathDelayCheckResult_r(int handle, uint32_t ms_timeout,
                                                          ERfTestCmdEtPathDelayCheckResult* result);
VELK_API VELK_RESULT VELK_ERf_SetEtPaParameterV5(const ERfTestCmd_SetEtPAParameterV5* req,
                                                 uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_SetEtPaParameterV5_r(int handle,
                                                   const ERfTestCmd_SetEtPAParameterV5* req,
                                                   uint32_t ms_timeout);

#endif
