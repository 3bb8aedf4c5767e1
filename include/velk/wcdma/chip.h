// The WCDMA radio itself: what it can do, its chip, and the code words of its MIPI bus.
#ifndef VELK_WCDMA_CHIP_H
#define VELK_WCDMA_CHIP_H

#include "velk/rf_types.h"

typedef struct URfTargetCapability {
  uint32_t capability;
  uint32_t band_support;
  uint32_t rxd_band_support;      // 0 unless `capability` has the bit 0x40
  uint32_t padrift_band_support;  // 0 unless it has 0x200
  uint32_t dpd_band_support;      // only written when it has 0x40000
} URfTargetCapability;

// The places in `capabilityItems`.
typedef enum URfCapabilityItem VELK_ENUM {
  URF_CAPABILITY_ITEM_MIPI_PA_SUPPORT_BAND = 0,
  URF_CAPABILITY_ITEM_RX_GAIN_SWEEP_SUPPORT = 1,
} URfCapabilityItem;

// The places in `calibrationItems`.
typedef enum URfCalibrationItem VELK_ENUM {
  URF_CALIBRATION_ITEM_TADC_CAL = 0,
  URF_CALIBRATION_ITEM_MULTI_RAT_TADC_BITMAP = 1,
  URF_CALIBRATION_ITEM_MULTI_RAT_AFC_BITMAP = 2,
  URF_CALIBRATION_ITEM_MIPI_PA_LEVEL_AND_CW_NUM = 3,
  URF_CALIBRATION_ITEM_TEMPERATURE_INFO = 4,
  URF_CALIBRATION_ITEM_LIST_MODE_SUPPORT = 5,
  URF_CALIBRATION_ITEM_THERMAL_SENSOR_TYPE = 6,
  URF_CALIBRATION_ITEM_UBIN_MODE_SWITCH_SUPPORT = 7,
  URF_CALIBRATION_ITEM_NVRAM_ACCESS_INTERFACE = 8,
  URF_CALIBRATION_ITEM_RX_GAIN_LPM_OFFSET = 9,
  URF_CALIBRATION_ITEM_NSFT_GET_RSSI = 10,
  URF_CALIBRATION_ITEM_NEW_PRF_SELECT_METHOD = 11,
  URF_CALIBRATION_ITEM_NSFT_RESET_BER_RESULT = 12,
  URF_CALIBRATION_ITEM_ELNA_ADDITION = 13,
  URF_CALIBRATION_ITEM_APC_EXTEND = 14,
  URF_CALIBRATION_ITEM_ELNA_ADDITION_DIVERSITY_PATH = 15,
  URF_CALIBRATION_ITEM_CANCEL_POLLING_ACTION_WHEN_GET_FHC_RESULT = 16,
  URF_CALIBRATION_ITEM_WCDMA_MD_CAL_GENERATION = 17,
  URF_CALIBRATION_ITEM_DPD_GENERATION = 18,
  URF_CALIBRATION_ITEM_WCDMA_IQ_DUMP = 19,
  URF_CALIBRATION_ITEM_WCDMA_AFC_RSCP_GENERATION = 20,
} URfCalibrationItem;

// How many bytes the caller's record has for each table.
typedef struct URfTestCmdGetRfCapabilityReq {
  uint32_t capabilityItemsSize;
  uint32_t calibrationItemsSize;
} URfTestCmdGetRfCapabilityReq;

typedef struct URfTestResultGetRfCapabilityCnf {
  uint32_t done;  // 1 when the target has answered
  // 1: the target has told more than this record holds; 2: the request names less room for a table
  // than this record has; 4: more.
  uint32_t sizeFlags;
  uint32_t capabilityItems[2];
  uint32_t calibrationItems[22];  // the last has no name
} URfTestResultGetRfCapabilityCnf;

// VELK_3Grf_GetRfChipIdName names the id.
VELK_API VELK_RESULT VELK_3Grf_GetRFID(unsigned ms_timeout, uint32_t* id);
VELK_API VELK_RESULT VELK_3Grf_GetRFID_r(int handle, unsigned ms_timeout, uint32_t* id);
VELK_API VELK_RESULT VELK_3Grf_SetImmediateBSI(unsigned ms_timeout, const uint32_t* data);
VELK_API VELK_RESULT VELK_3Grf_SetImmediateBSI_r(int handle, unsigned ms_timeout,
                                                 const uint32_t* data);
VELK_API VELK_RESULT VELK_3Grf_GetImmediateBSI(unsigned ms_timeout, const uint32_t* address,
                                               uint32_t* data);
VELK_API VELK_RESULT VELK_3Grf_GetImmediateBSI_r(int handle, unsigned ms_timeout,
                                                 const uint32_t* address, uint32_t* data);
// Only the lowest byte of the mode counts.
VELK_API VELK_RESULT VELK_3Grf_UbinModeSetup(unsigned ms_timeout, uint32_t fdd_mode);
VELK_API VELK_RESULT VELK_3Grf_UbinModeSetup_r(int handle, unsigned ms_timeout, uint32_t fdd_mode);
// Older targets don't know the question. `band_support` is what their radio chip can do then, and
// the rest is 0, but for `dpd_band_support`, which isn't written.
VELK_API VELK_RESULT VELK_3Grf_QueryTargetCapability(unsigned ms_timeout, URfTargetCapability* cnf);
VELK_API VELK_RESULT VELK_3Grf_QueryTargetCapability_r(int handle, unsigned ms_timeout,
                                                       URfTargetCapability* cnf);
// Each table gets as many bytes as the request says. Behind the end of this record they are 0, and
// written only as far as `response_length` reaches.
VELK_API VELK_RESULT VELK_3Grf_GetRfCapability(unsigned ms_timeout,
                                               const URfTestCmdGetRfCapabilityReq* req,
                                               unsigned request_length,
                                               URfTestResultGetRfCapabilityCnf* cnf,
                                               unsigned response_length);
VELK_API VELK_RESULT VELK_3Grf_GetRfCapability_r(int handle, unsigned ms_timeout,
                                                 const URfTestCmdGetRfCapabilityReq* req,
                                                 unsigned request_length,
                                                 URfTestResultGetRfCapabilityCnf* cnf,
                                                 unsigned response_length);

// "Unknown ID" for an unknown one.
VELK_API const char* VELK_3Grf_GetRfChipIdName(uint32_t id);

// --- MIPI code words, a row for each power level

typedef struct URfTestCmdSetMIPICodeWord {
  uint16_t rf_band_idx;
  uint16_t power_level_num;  // up to 16
  uint16_t code_word_num;    // up to 16
  uint32_t code_word[16][16];
} URfTestCmdSetMIPICodeWord;

// What the counts don't reach is 0.
typedef struct URfTestResultGetMIPICodeWord {
  uint16_t power_level_num;
  uint16_t code_word_num;
  uint32_t code_word[16][16];
} URfTestResultGetMIPICodeWord;

VELK_API VELK_RESULT VELK_3Grf_SetMIPICodeWord(unsigned ms_timeout,
                                               const URfTestCmdSetMIPICodeWord* req);
VELK_API VELK_RESULT VELK_3Grf_SetMIPICodeWord_r(int handle, unsigned ms_timeout,
                                                 const URfTestCmdSetMIPICodeWord* req);
// Only the lower 16 bits of the index count. VELK_FAILED when the target refuses.
VELK_API VELK_RESULT VELK_3Grf_GetMIPICodeWord(unsigned ms_timeout, uint32_t rf_band_idx,
                                               URfTestResultGetMIPICodeWord* cnf);
VELK_API VELK_RESULT VELK_3Grf_GetMIPICodeWord_r(int handle, unsigned ms_timeout,
                                                 uint32_t rf_band_idx,
                                                 URfTestResultGetMIPICodeWord* cnf);

#endif
