// Calibration data that the LTE radio has for each band, and its general settings.
#ifndef VELK_LTE_SETTINGS_H
#define VELK_LTE_SETTINGS_H

#include "velk/rf_types.h"

// --- Transmit power control. Band indexes begin with 1; but for the first two functions they end
// with ERF_MAX_TPC_BAND_INDEX.

enum { ERF_MAX_TPC_BAND_INDEX = 44 };

// Arrays of 8 and the rows of tables go by the mode of the power amplifier, the rows of the power
// detector by the temperature. Columns go by ulFrequency.
typedef struct ERfTestCmdGetSetTpcSetting {
  uint8_t paControlLevel;
  uint8_t calRoomTempIdx;  // the power detector's row for the room's temperature
  int16_t hysteresisStart0;
  int16_t hysteresisEnd0;
  int16_t hysteresisStart1;
  int16_t hysteresisEnd1;
  uint8_t paMode[8];
  int16_t pRf[8];
  uint16_t paGain[8];
  uint8_t dc2dcLevel[8];
  uint16_t vBiasDac[8];
  uint8_t vm0[8];
  uint8_t vm1[8];
  uint16_t ulFrequency[21];
  int16_t paGainHigh[8][21];
  int16_t paGainMiddle[8][21];
  int16_t paGainLow[8][21];
  int16_t couplerLossHigh;
  int16_t couplerLossMiddle;
  int16_t couplerLossLow;
  int16_t powerDetectorHigh[8][21];
  int16_t powerDetectorMiddle[8][21];
  int16_t powerDetectorLow[8][21];
} ERfTestCmdGetSetTpcSetting;

// Older targets have the power detector's values for the room's temperature only. They go into row
// 3, and the other rows stay as they were.
VELK_API VELK_RESULT VELK_ERf_GetTpcSetting(uint8_t band_index, uint32_t ms_timeout,
                                            ERfTestCmdGetSetTpcSetting* result);
VELK_API VELK_RESULT VELK_ERf_GetTpcSetting_r(int handle, uint8_t band_index, uint32_t ms_timeout,
                                              ERfTestCmdGetSetTpcSetting* result);
VELK_API VELK_RESULT VELK_ERf_SetTpcSetting(uint8_t band_index, ERfTestCmdGetSetTpcSetting* setting,
                                            uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_SetTpcSetting_r(int handle, uint8_t band_index,
                                              ERfTestCmdGetSetTpcSetting* setting,
                                              uint32_t ms_timeout);
// For those older targets. They get the row calRoomTempIdx (0 to 7), and the hystereses in steps of
// 32, rounded towards 0.
VELK_API VELK_RESULT VELK_ERf_GetTpcSetting_Bc(uint8_t band_index, uint32_t ms_timeout,
                                               ERfTestCmdGetSetTpcSetting* result);
VELK_API VELK_RESULT VELK_ERf_GetTpcSetting_Bc_r(int handle, uint8_t band_index,
                                                 uint32_t ms_timeout,
                                                 ERfTestCmdGetSetTpcSetting* result);
VELK_API VELK_RESULT VELK_ERf_SetTpcSetting_Bc(uint8_t band_index,
                                               ERfTestCmdGetSetTpcSetting* setting,
                                               uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_SetTpcSetting_Bc_r(int handle, uint8_t band_index,
                                                 ERfTestCmdGetSetTpcSetting* setting,
                                                 uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_GetFilterModeTpcSetting(uint8_t band_index, uint32_t ms_timeout,
                                                      ERfTestCmdGetSetTpcSetting* result);
VELK_API VELK_RESULT VELK_ERf_GetFilterModeTpcSetting_r(int handle, uint8_t band_index,
                                                        uint32_t ms_timeout,
                                                        ERfTestCmdGetSetTpcSetting* result);
VELK_API VELK_RESULT VELK_ERf_SetFilterModeTpcSetting(uint8_t band_index,
                                                      ERfTestCmdGetSetTpcSetting* setting,
                                                      uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_SetFilterModeTpcSetting_r(int handle, uint8_t band_index,
                                                        ERfTestCmdGetSetTpcSetting* setting,
                                                        uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_GetHrmTpcSetting(uint8_t band_index, uint32_t ms_timeout,
                                               ERfTestCmdGetSetTpcSetting* result);
VELK_API VELK_RESULT VELK_ERf_GetHrmTpcSetting_r(int handle, uint8_t band_index,
                                                 uint32_t ms_timeout,
                                                 ERfTestCmdGetSetTpcSetting* result);
VELK_API VELK_RESULT VELK_ERf_SetHrmTpcSetting(uint8_t band_index,
                                               ERfTestCmdGetSetTpcSetting* setting,
                                               uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_SetHrmTpcSetting_r(int handle, uint8_t band_index,
                                                 ERfTestCmdGetSetTpcSetting* setting,
                                                 uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_SetPathFlag(uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_SetPathFlag_r(int handle, uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_SetHrmFlag(uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_SetHrmFlag_r(int handle, uint32_t ms_timeout);

// --- Path loss. The members called lna_mode have it for each mode of the LNA.

typedef struct ERfPathLossOfFrequency {
  int16_t lna_mode[6];
} ERfPathLossOfFrequency;

typedef struct ERfPathLossData {
  ERfPathLossOfFrequency gain_of_dl_freq[15];
} ERfPathLossData;

typedef struct ERfRSSIBandGainTable {
  uint16_t dlMainFrequency[15];
  uint16_t dlDiversityFrequency[15];
  ERfPathLossData pathlossMainData[8];
  ERfPathLossData pathlossDiversityData[8];
} ERfRSSIBandGainTable;

typedef struct ERfPathLossTempData {
  int16_t temp_comp[8];
} ERfPathLossTempData;

typedef struct ERfPathLossType1 {
  int16_t lna_mode[7];
} ERfPathLossType1;

typedef struct ERfCaGainTableType1 {
  uint8_t bandIndex;
  uint8_t routeIndex;
  uint16_t subbandFrequency[15];
  ERfPathLossType1 pathlossMainData[15];
  ERfPathLossType1 pathlossDiversityData[15];
  ERfPathLossTempData pathlossTempData;
} ERfCaGainTableType1;

typedef struct ERfPathLossType2 {
  int16_t lna_mode[2][6][6];
} ERfPathLossType2;

typedef struct ERfCaGainTableType2 {
  uint8_t bandIndex;
  uint8_t routeIndex;
  uint16_t subbandFrequency[15];
  ERfPathLossType2 pathlossMainData[15];
  ERfPathLossType2 pathlossDiversityData[15];
  ERfPathLossTempData pathlossTempData;
} ERfCaGainTableType2;

// For a route with carrier aggregation.
typedef struct ERfRSSIBandGainTable_Ex {
  union {
    ERfCaGainTableType1 t1_tbl;  // table type 1
    ERfCaGainTableType2 t2_tbl;  // 2
  } ca_gain_tbl;
} ERfRSSIBandGainTable_Ex;

typedef enum ERfTestRSSISetStatus VELK_ENUM {
  ERF_RSSI_SET_INVALID = 0,
  ERF_RSSI_SET_OK = 1,  // 2 and 3 are errors
} ERfTestRSSISetStatus;

VELK_API VELK_RESULT VELK_ERf_GetPathLossSetting(uint8_t band_index, uint32_t ms_timeout,
                                                 ERfRSSIBandGainTable* result);
VELK_API VELK_RESULT VELK_ERf_GetPathLossSetting_r(int handle, uint8_t band_index,
                                                   uint32_t ms_timeout,
                                                   ERfRSSIBandGainTable* result);
VELK_API VELK_RESULT VELK_ERf_SetPathLossSetting(uint8_t band_index,
                                                 const ERfRSSIBandGainTable* table,
                                                 uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_SetPathLossSetting_r(int handle, uint8_t band_index,
                                                   const ERfRSSIBandGainTable* table,
                                                   uint32_t ms_timeout);
// The route's type says which table is filled. The rest of the record stays as it was.
VELK_API VELK_RESULT VELK_ERf_GetPathLossSettingEx(uint8_t route_index, uint32_t ms_timeout,
                                                   ERfRSSIBandGainTable_Ex* result);
VELK_API VELK_RESULT VELK_ERf_GetPathLossSettingEx_r(int handle, uint8_t route_index,
                                                     uint32_t ms_timeout,
                                                     ERfRSSIBandGainTable_Ex* result);
// For a type other than 1 and 2 the table travels empty. Targets tell no status, so that is always
// ERF_RSSI_SET_INVALID: go by the result.
VELK_API VELK_RESULT VELK_ERf_SetPathLossSettingEx(uint8_t table_type,
                                                   const ERfRSSIBandGainTable_Ex* table,
                                                   uint32_t ms_timeout,
                                                   ERfTestRSSISetStatus* status);
VELK_API VELK_RESULT VELK_ERf_SetPathLossSettingEx_r(int handle, uint8_t table_type,
                                                     const ERfRSSIBandGainTable_Ex* table,
                                                     uint32_t ms_timeout,
                                                     ERfTestRSSISetStatus* status);

// --- Crystal and temperature

typedef struct ERfFreqAdjustTable {
  uint8_t capid;
  uint16_t afcdac;
  int32_t slopeInv;
} ERfFreqAdjustTable;

typedef struct ERfTadcSetting {
  uint16_t data[8];
} ERfTadcSetting;

// The crystal's coefficients, for a GPS receiver that shares it.
typedef struct ERfCoTmsData {
  int32_t C0;
  int32_t C1;
  uint8_t reserved[8] VELK_UNUSED;
} ERfCoTmsData;

typedef struct ERf_TemperatureResult {
  bool ok;
  uint32_t sum;  // of all measurements
} ERf_TemperatureResult;

VELK_API VELK_RESULT VELK_ERf_GetAfcSetting(uint32_t ms_timeout, ERfFreqAdjustTable* result);
VELK_API VELK_RESULT VELK_ERf_GetAfcSetting_r(int handle, uint32_t ms_timeout,
                                              ERfFreqAdjustTable* result);
VELK_API VELK_RESULT VELK_ERf_SetAfcSetting(const ERfFreqAdjustTable* table, uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_SetAfcSetting_r(int handle, const ERfFreqAdjustTable* table,
                                              uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_GetCoTmsData(uint32_t ms_timeout, ERfCoTmsData* result);
VELK_API VELK_RESULT VELK_ERf_GetCoTmsData_r(int handle, uint32_t ms_timeout, ERfCoTmsData* result);
VELK_API VELK_RESULT VELK_ERf_SetCoTmsData(const ERfCoTmsData* data, uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_SetCoTmsData_r(int handle, const ERfCoTmsData* data,
                                             uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_GetTadcSetting(uint32_t ms_timeout, ERfTadcSetting* result);
VELK_API VELK_RESULT VELK_ERf_GetTadcSetting_r(int handle, uint32_t ms_timeout,
                                               ERfTadcSetting* result);
VELK_API VELK_RESULT VELK_ERf_SetTadcSetting(uint32_t ms_timeout, const ERfTadcSetting* setting);
VELK_API VELK_RESULT VELK_ERf_SetTadcSetting_r(int handle, uint32_t ms_timeout,
                                               const ERfTadcSetting* setting);
VELK_API VELK_RESULT VELK_ERf_GetTemperatureInfo(uint32_t ms_timeout,
                                                 VELK_Rf_TemperatureInfo_T* result);
VELK_API VELK_RESULT VELK_ERf_GetTemperatureInfo_r(int handle, uint32_t ms_timeout,
                                                   VELK_Rf_TemperatureInfo_T* result);
// `measure_count` is 1 or more.
VELK_API VELK_RESULT VELK_ERf_GetRfTemperature(uint32_t ms_timeout, uint16_t measure_count,
                                               ERf_TemperatureResult* result);
VELK_API VELK_RESULT VELK_ERf_GetRfTemperature_r(int handle, uint32_t ms_timeout,
                                                 uint16_t measure_count,
                                                 ERf_TemperatureResult* result);
// What the auxiliary converter reads of the temperature.
VELK_API VELK_RESULT VELK_ERf_QueryTempAuxAdc(uint32_t ms_timeout, int32_t* value);
VELK_API VELK_RESULT VELK_ERf_QueryTempAuxAdc_r(int handle, uint32_t ms_timeout, int32_t* value);

// --- The test mode, and where its data are stored

typedef struct ERfNVRAMInfoReq {
  uint16_t CmdType;
  uint8_t BandIndex;
} ERfNVRAMInfoReq;

typedef struct ERfNVRAMRecord {
  uint16_t LID;  // the logical id
  uint16_t RID;  // the record in it
} ERfNVRAMRecord;

typedef struct ERfNVRAMInfoCnf {
  uint8_t lid_count;
  uint8_t status;  // the target's; the library doesn't judge it
  ERfNVRAMRecord nvramInfo[255] VELK_COUNTED_BY(lid_count);
} ERfNVRAMInfoCnf;

VELK_API VELK_RESULT VELK_ERf_QueryNVRAMInfo(const ERfNVRAMInfoReq* req, uint32_t ms_timeout,
                                             ERfNVRAMInfoCnf* result);
VELK_API VELK_RESULT VELK_ERf_QueryNVRAMInfo_r(int handle, const ERfNVRAMInfoReq* req,
                                               uint32_t ms_timeout, ERfNVRAMInfoCnf* result);
// Tells layer 1 what the tool is used for.
VELK_API VELK_RESULT VELK_ERf_SetToolUsage(uint16_t tool_usage, uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_SetToolUsage_r(int handle, uint16_t tool_usage, uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_UbinModeSetup(uint32_t ms_timeout, uint8_t ubin_activate);
VELK_API VELK_RESULT VELK_ERf_UbinModeSetup_r(int handle, uint32_t ms_timeout,
                                              uint8_t ubin_activate);
VELK_API VELK_RESULT VELK_ERf_StopTestMode(uint32_t ms_timeout);
VELK_API VELK_RESULT VELK_ERf_StopTestMode_r(int handle, uint32_t ms_timeout);

#endif
