// The GSM radio itself: what it can do, its chip, its supply and its temperature.
#ifndef VELK_GSM_CHIP_H
#define VELK_GSM_CHIP_H

#include "velk/gsm/types.h"

// --- Capabilities

typedef struct RfMsCapability_S {
  uint32_t capability;  // 3 when it can transmit EDGE (8-PSK)
  struct {              // 1 for a band that it has
    uint32_t GSM400;
    uint32_t GSM850;
    uint32_t GSM900;
    uint32_t DCS1800;
    uint32_t PCS1900;
  } band_support;
} RfMsCapability_S;

typedef enum RfCapabilityBit VELK_ENUM {
  RF_CAPABILITY_GSM = 0x0001,
  RF_CAPABILITY_GPRS = 0x0002,
  RF_CAPABILITY_EDGE_RX = 0x0004,
  RF_CAPABILITY_EDGE_8PSK_TX = 0x0008,
  RF_CAPABILITY_CALIBRATION_8PM = 0x0010,
  RF_CAPABILITY_CALIBRATION_FDT = 0x0020,
  RF_CAPABILITY_CALIBRATION_33_STEPS = 0x0040,
  RF_CAPABILITY_NSFT = 0x0080,
  RF_CAPABILITY_AFC_TYPE = 0x0100,
  RF_CAPABILITY_GMSK_CLOSED_LOOP_POWER_CONTROL = 0x0200,
  RF_CAPABILITY_OPEN_LOOP_POWER_CONTROL = 0x0400,
  RF_CAPABILITY_CLOSED_LOOP_POWER_CONTROL_TEMPERATURE = 0x0800,
  RF_CAPABILITY_EPSK_CLOSED_LOOP_POWER_CONTROL = 0x1000,
  RF_CAPABILITY_MIDDLE_LOW_LNA_CALIBRATION = 0x2000,
  RF_CAPABILITY_AUX_TEMP_ADC = 0x4000,
  RF_CAPABILITY_BSI_TEMP_ADC = 0x8000,
} RfCapabilityBit;

typedef struct RfMsCapabilityEx_S {
  uint32_t capability;    // of RfCapabilityBit
  uint32_t band_support;  // 1 << FrequencyBand for each band
} RfMsCapabilityEx_S;
typedef RfMsCapabilityEx_S RfMsCapabilityEx2_S;

typedef enum RfCapabilityItemBit VELK_ENUM {
  RF_CAPABILITY_ITEM_GSM = 0x0001,
  RF_CAPABILITY_ITEM_GPRS = 0x0002,
  RF_CAPABILITY_ITEM_EDGE_RX = 0x0004,
  RF_CAPABILITY_ITEM_EPSK_TX = 0x0008,
  RF_CAPABILITY_ITEM_8PM = 0x0010,
  RF_CAPABILITY_ITEM_FHC = 0x0020,
  RF_CAPABILITY_ITEM_NSFT = 0x0040,
  RF_CAPABILITY_ITEM_BAND_GSM400 = 0x0080,
  RF_CAPABILITY_ITEM_BAND_GSM850 = 0x0100,
  RF_CAPABILITY_ITEM_BAND_GSM900 = 0x0200,
  RF_CAPABILITY_ITEM_BAND_DCS1800 = 0x0400,
  RF_CAPABILITY_ITEM_BAND_PCS1900 = 0x0800,
  RF_CAPABILITY_ITEM_PS_UNSUPPORT_EDGE_TX = 0x1000,  // the protocol stack can't transmit EDGE
} RfCapabilityItemBit;

// The places in `calibrationItems`.
typedef enum RfCalibrationItem VELK_ENUM {
  RF_CALIBRATION_ITEM_CAP_ID = 0,
  RF_CALIBRATION_ITEM_AFC = 1,
  RF_CALIBRATION_ITEM_RX_PATHLOSS = 2,
  RF_CALIBRATION_ITEM_TX_PCL = 3,
  RF_CALIBRATION_ITEM_TX_SUBBAND = 4,
  RF_CALIBRATION_ITEM_TRX_OFFSET = 5,
  RF_CALIBRATION_ITEM_TX_IQ = 6,
  RF_CALIBRATION_ITEM_TX_FB_DAC = 7,
  RF_CALIBRATION_ITEM_TX_SLOPE_SKEW = 8,
  RF_CALIBRATION_ITEM_W_COEF = 9,
  RF_CALIBRATION_ITEM_TXPC = 10,
  RF_CALIBRATION_ITEM_TEMP_ADC = 11,
  RF_CALIBRATION_ITEM_REMOVE_32K_XO = 12,
  RF_CALIBRATION_ITEM_CO_CRYSTAL = 13,
  RF_CALIBRATION_ITEM_HIGH_LNA_SP = 14,
  RF_CALIBRATION_ITEM_MID_LNA_SP = 15,
  RF_CALIBRATION_ITEM_LOW_LNA_SP = 16,
  RF_CALIBRATION_ITEM_BAT_TEMP_COMP = 17,
  RF_CALIBRATION_ITEM_DTS_GAIN_CMB = 18,
  RF_CALIBRATION_ITEM_UTS_BAND_CMB = 19,
  RF_CALIBRATION_ITEM_CO_TEMP_ADC = 20,
  RF_CALIBRATION_ITEM_ADJUSTABLE_LNA_MODE_PATHLOSS = 21,
  RF_CALIBRATION_ITEM_GAIN_RF_CAL = 22,
  RF_CALIBRATION_ITEM_BYPASS_CHECK_FIXAFC = 23,
  RF_CALIBRATION_ITEM_MULTI_RAT_TADC_BITMAP = 24,
  RF_CALIBRATION_ITEM_MULTI_RAT_AFC_BITMAP = 25,
  RF_CALIBRATION_ITEM_REDUCE_RX_LNA_CAL = 26,
  RF_CALIBRATION_ITEM_TEMPERATURE_INFO = 27,
  RF_CALIBRATION_ITEM_DT_COEXISTENCE_INFO = 28,
  RF_CALIBRATION_ITEM_THERMAL_SENSOR_TYPE = 29,
  RF_CALIBRATION_ITEM_LIST_MODE_NSFT = 30,
  RF_CALIBRATION_ITEM_WORLDMODE_ID_INFO = 31,
  RF_CALIBRATION_ITEM_CRYSTAL_ON_PMIC_ENABLE = 32,
  RF_CALIBRATION_ITEM_LOW_PCL_SUBBAND_CAL = 33,
  RF_CALIBRATION_ITEM_FHC_DTS_EXTRA_FB_ENABLE = 34,
  RF_CALIBRATION_ITEM_SAWLESS_LNA_SP = 35,
  RF_CALIBRATION_ITEM_NVRAM_ACCESS_INTERFACE = 36,
  RF_CALIBRATION_ITEM_ELNA_SUPPORT_BAND_BITMAP = 37,
  RF_CALIBRATION_ITEM_ELNA_HIGH_SP = 38,
  RF_CALIBRATION_ITEM_ELNA_MID_SP = 39,
  RF_CALIBRATION_ITEM_ELNA_LOW_SP = 40,
  RF_CALIBRATION_ITEM_ELNA_W_COEF_SP = 41,
  RF_CALIBRATION_ITEM_ELNA_MID_SAWLESS_SP = 42,
  RF_CALIBRATION_ITEM_ELNA_HIGH_SENSITIVITY_SP = 43,
  RF_CALIBRATION_ITEM_ELNA_BYPASS_LOW_MAXPIN_SP = 44,
  RF_CALIBRATION_ITEM_ELNA_BYPASS_GAIN_THRESHOLD = 45,
  RF_CALIBRATION_ITEM_ELNA_BYPASS_SUPPORT_BAND_BITMAP = 46,
  RF_CALIBRATION_ITEM_SINWAVE_AFC_GET_TEMP_FREQ = 47,
  RF_CALIBRATION_ITEM_WCOEF_SETGET_CMD_SUPPORT = 48,
  RF_CALIBRATION_ITEM_TX_SETGET_CMD_SUPPORT = 49,
  RF_CALIBRATION_ITEM_NSFT_ADJUST_TPO_SUPPORT = 50,
  RF_CALIBRATION_ITEM_ENHANCE_RX_CMD_SUPPORT = 51,
  RF_CALIBRATION_ITEM_RXD_SUPPORT_BAND_BITMAP = 52,
  RF_CALIBRATION_ITEM_MLNA_TYPE_V7 = 53,
  RF_CALIBRATION_ITEM_RXLEV_PRECISION_EXTEND = 54,
  RF_CALIBRATION_ITEM_TELEMATICS_VOLT_TEMP_ENHANCE = 55,
} RfCalibrationItem;

// How many bytes the caller's record has for each table.
typedef struct RfMsCapabilityEx3_Req {
  uint32_t capabilityItemsSize;
  uint32_t calibrationItemsSize;
} RfMsCapabilityEx3_Req;

typedef struct RfMsCapabilityEx3_Cnf {
  uint32_t valid;  // 1 when the target has answered
  // 1: the target has told more than this record holds; 2: the request names less room for a table
  // than this record has; 4: more.
  uint32_t status;
  uint16_t capabilityItems;       // of RfCapabilityItemBit
  uint16_t calibrationItems[57];  // by RfCalibrationItem; the last has no name
} RfMsCapabilityEx3_Cnf;

VELK_API VELK_RESULT VELK_Rf_QueryMSCapability(unsigned ms_timeout, RfMsCapability_S* cap);
VELK_API VELK_RESULT VELK_Rf_QueryMSCapability_r(int handle, unsigned ms_timeout,
                                                 RfMsCapability_S* cap);
VELK_API VELK_RESULT VELK_Rf_QueryMSCapabilityEx(unsigned ms_timeout, RfMsCapabilityEx_S* cap);
VELK_API VELK_RESULT VELK_Rf_QueryMSCapabilityEx_r(int handle, unsigned ms_timeout,
                                                   RfMsCapabilityEx_S* cap);
VELK_API VELK_RESULT VELK_Rf_QueryMSCapabilityEx2(unsigned ms_timeout, RfMsCapabilityEx2_S* cap);
VELK_API VELK_RESULT VELK_Rf_QueryMSCapabilityEx2_r(int handle, unsigned ms_timeout,
                                                    RfMsCapabilityEx2_S* cap);
// Each table gets as many bytes as the request says, also behind the end of this record, where
// they are 0.
VELK_API VELK_RESULT VELK_Rf_QueryMSCapabilityEx3(unsigned ms_timeout,
                                                  const RfMsCapabilityEx3_Req* req,
                                                  RfMsCapabilityEx3_Cnf* cnf);
VELK_API VELK_RESULT VELK_Rf_QueryMSCapabilityEx3_r(int handle, unsigned ms_timeout,
                                                    const RfMsCapabilityEx3_Req* req,
                                                    RfMsCapabilityEx3_Cnf* cnf);

// Both are 0 and ask nobody. They are names for VELK_QueryIfFunctionSupportedByTarget, which asks
// whether the target has the feature.
VELK_API int VELK_Rf_OE_Pattern_Ready(void);
VELK_API int VELK_Rf_AFC_Type_Query_Ready(void);

// --- The chip

typedef struct RFMod_ID {
  uint32_t id;  // VELK_Rf_GetRfChipIdName names it
} RFMod_ID;

VELK_API VELK_RESULT VELK_Rf_GetRFID(unsigned ms_timeout, RFMod_ID* id);
VELK_API VELK_RESULT VELK_Rf_GetRFID_r(int handle, unsigned ms_timeout, RFMod_ID* id);
// "Unknown ID" for an unknown one. The handle is only for the trace.
VELK_API const char* VELK_Rf_GetRfChipIdName(uint32_t id);
VELK_API const char* VELK_Rf_GetRfChipIdName_r(int handle, uint32_t id);

// Words on the chip's serial interface.
VELK_API VELK_RESULT VELK_Rf_SetRFImmediateBSI(unsigned ms_timeout, uint32_t bsi_data);
VELK_API VELK_RESULT VELK_Rf_SetRFImmediateBSI_r(int handle, unsigned ms_timeout,
                                                 uint32_t bsi_data);
VELK_API VELK_RESULT VELK_Rf_GetRFImmediateBSI(unsigned ms_timeout, uint32_t bsi_addr,
                                               uint32_t* bsi_data);
VELK_API VELK_RESULT VELK_Rf_GetRFImmediateBSI_r(int handle, unsigned ms_timeout, uint32_t bsi_addr,
                                                 uint32_t* bsi_data);

VELK_API VELK_RESULT VELK_Rf_PowerOn(unsigned ms_timeout);
VELK_API VELK_RESULT VELK_Rf_PowerOn_r(int handle, unsigned ms_timeout);
VELK_API VELK_RESULT VELK_Rf_PowerOff(unsigned ms_timeout);
VELK_API VELK_RESULT VELK_Rf_PowerOff_r(int handle, unsigned ms_timeout);
VELK_API VELK_RESULT VELK_Rf_QueryPowerState(unsigned ms_timeout, int8_t* state);
VELK_API VELK_RESULT VELK_Rf_QueryPowerState_r(int handle, unsigned ms_timeout, int8_t* state);
// Only the lowest byte of the flag counts.
VELK_API VELK_RESULT VELK_Rf_SetDtPathFlag(unsigned ms_timeout, uint32_t path_flag);
VELK_API VELK_RESULT VELK_Rf_SetDtPathFlag_r(int handle, unsigned ms_timeout, uint32_t path_flag);
VELK_API VELK_RESULT VELK_Rf_GetTemperatureInfo(unsigned ms_timeout,
                                                VELK_Rf_TemperatureInfo_T* cnf);
VELK_API VELK_RESULT VELK_Rf_GetTemperatureInfo_r(int handle, unsigned ms_timeout,
                                                  VELK_Rf_TemperatureInfo_T* cnf);

#endif
