// The GSM radio itself: what it can do, its chip, its supply and its temperature.
#ifndef VELK_RF_GSM_CHIP_H
#define VELK_RF_GSM_CHIP_H

#include "velk/rf_gsm_types.h"

// --- Capabilities

typedef struct RfMsCapability_S {
  uint32_t capability;
  struct {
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
  // From bit 0 on: GSM, GPRS, EDGE reception, EPSK transmission, 8PM, FHC, NSFT; the five bands of
  // FrequencyBand; "the protocol stack has no EDGE transmission".
  uint16_t capabilityItems;
  uint16_t calibrationItems[57];  // the trace shows them by their names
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
  uint32_t id;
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
