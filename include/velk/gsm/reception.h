// Measurements of what the GSM radio receives, and of its crystal.
#ifndef VELK_GSM_RECEPTION_H
#define VELK_GSM_RECEPTION_H

#include "velk/gsm/types.h"

// --- Power

typedef struct RfPm_Req {
  int16_t arfcn;
  int8_t sampleNoPerFrame;  // how many samples are measured in each frame
  int16_t gain;             // of the receiver
  int16_t frames;           // over how many it measures
} RfPm_Req;

typedef struct RfIfPm_Req {
  RfPm_Req m_Pm;
  int8_t m_IfFlag;
} RfIfPm_Req;

typedef struct RfPm_Cnf {
  int32_t power;
  int32_t deviation;
  int16_t usedGain;
  uint8_t ok;              // from a target that tells no verdict: whether it tells the values above
  uint32_t iqOffsetValid;  // whether the target tells the three values behind it
  int32_t iOffset;
  int32_t qOffset;
  int32_t validSamples;
} RfPm_Cnf;

// The fifth generation has two receivers, and a value for each.
typedef struct RfPm_V5_Req {
  FrequencyBand band;
  int16_t arfcn;
  int8_t sampleNoPerFrame;
  int16_t gain[2];
  int16_t frames;
  uint8_t Antenna;
  int32_t elna_mode[2] VELK_LOW_BYTES;
} RfPm_V5_Req;

typedef struct RfIfPm_V5_Req {
  RfPm_V5_Req m_Pm_v5;
  int8_t m_IfFlag;
} RfIfPm_V5_Req;

typedef struct RfPm_V5_Cnf {
  int32_t power[2];
  int32_t deviation[2];
  int16_t usedGain[2];
  uint8_t iqOffsetValid[2];  // whether the target tells the three values behind it
  int32_t iOffset[2];
  int32_t qOffset[2];
  int32_t validSamples[2];
  uint32_t elna_mode[2];
  int32_t ok;  // 1 from a target that tells no verdict
} RfPm_V5_Cnf;

// Called once with the answer, on the thread of the handle's callbacks.
typedef void (*VELK_RfPmCallback)(const RfPm_Cnf* cnf, int16_t token, void* user);

VELK_API VELK_RESULT VELK_Rf_PM(const RfPm_Req* req, VELK_RfPmCallback callback, int16_t* token,
                                void* user);
VELK_API VELK_RESULT VELK_Rf_PM_r(int handle, const RfPm_Req* req, VELK_RfPmCallback callback,
                                  int16_t* token, void* user);
// These succeed when the target tells a measurement. Its verdict is the result's `ok`.
VELK_API VELK_RESULT VELK_Rf_PmEx(unsigned ms_timeout, const RfPm_Req* req, RfPm_Cnf* cnf);
VELK_API VELK_RESULT VELK_Rf_PmEx_r(int handle, unsigned ms_timeout, const RfPm_Req* req,
                                    RfPm_Cnf* cnf);
VELK_API VELK_RESULT VELK_Rf_IfPm(unsigned ms_timeout, const RfIfPm_Req* req, RfPm_Cnf* cnf);
VELK_API VELK_RESULT VELK_Rf_IfPm_r(int handle, unsigned ms_timeout, const RfIfPm_Req* req,
                                    RfPm_Cnf* cnf);
VELK_API VELK_RESULT VELK_Rf_Sawless_Pm(unsigned ms_timeout, const RfPm_Req* req, RfPm_Cnf* cnf);
VELK_API VELK_RESULT VELK_Rf_Sawless_Pm_r(int handle, unsigned ms_timeout, const RfPm_Req* req,
                                          RfPm_Cnf* cnf);
VELK_API VELK_RESULT VELK_Rf_Pm_V5(unsigned ms_timeout, const RfPm_V5_Req* req, RfPm_V5_Cnf* cnf);
VELK_API VELK_RESULT VELK_Rf_Pm_V5_r(int handle, unsigned ms_timeout, const RfPm_V5_Req* req,
                                     RfPm_V5_Cnf* cnf);
VELK_API VELK_RESULT VELK_Rf_IfPm_V5(unsigned ms_timeout, const RfIfPm_V5_Req* req,
                                     RfPm_V5_Cnf* cnf);
VELK_API VELK_RESULT VELK_Rf_IfPm_V5_r(int handle, unsigned ms_timeout, const RfIfPm_V5_Req* req,
                                       RfPm_V5_Cnf* cnf);

// --- Continuous reception

typedef struct RfCnRx_Req {
  int16_t arfcn;
  int16_t gain;
  uint8_t OnOff;
} RfCnRx_Req;

typedef struct RfCnRx_V5_Req {
  FrequencyBand band;
  int16_t arfcn;
  int16_t gain[2];
  uint8_t Antenna;
  int32_t elna_mode[2] VELK_LOW_BYTES;
  uint8_t onOff;
} RfCnRx_V5_Req;

typedef struct RfRxGainCalculate_V5_Req {
  FrequencyBand band;
  int32_t Antenna;
  int32_t elna_mode[2];
} RfRxGainCalculate_V5_Req;

typedef struct RfRxGainCalculate_V5_Cnf {
  int16_t recommend_dlpow;
  uint16_t request_gain[2];
  uint32_t calculate_status;
} RfRxGainCalculate_V5_Cnf;

VELK_API VELK_RESULT VELK_Rf_CONTINUE_RX(const RfCnRx_Req* req, VELK_RfOkCallback callback,
                                         int16_t* token, void* user);
VELK_API VELK_RESULT VELK_Rf_CONTINUE_RX_r(int handle, const RfCnRx_Req* req,
                                           VELK_RfOkCallback callback, int16_t* token, void* user);
VELK_API VELK_RESULT VELK_Rf_CONTINUE_RX_Ex(unsigned ms_timeout, const RfCnRx_Req* req);
VELK_API VELK_RESULT VELK_Rf_CONTINUE_RX_Ex_r(int handle, unsigned ms_timeout,
                                              const RfCnRx_Req* req);
VELK_API VELK_RESULT VELK_Rf_CONTINUE_RX_V5(unsigned ms_timeout, const RfCnRx_V5_Req* req);
VELK_API VELK_RESULT VELK_Rf_CONTINUE_RX_V5_r(int handle, unsigned ms_timeout,
                                              const RfCnRx_V5_Req* req);
VELK_API VELK_RESULT VELK_Rf_RX_Gain_Calculate_V5(unsigned ms_timeout,
                                                  const RfRxGainCalculate_V5_Req* req,
                                                  RfRxGainCalculate_V5_Cnf* cnf);
VELK_API VELK_RESULT VELK_Rf_RX_Gain_Calculate_V5_r(int handle, unsigned ms_timeout,
                                                    const RfRxGainCalculate_V5_Req* req,
                                                    RfRxGainCalculate_V5_Cnf* cnf);

// --- The crystal

typedef struct RfAfc_Req {
  int16_t arfcn;
  int16_t dacValue;
  int16_t gain;
  int16_t testNumber;
} RfAfc_Req;

typedef struct RfAfc_Cnf {
  int16_t fcb_ok_number;
  int32_t freqOffset;
  int32_t deviation;
  uint8_t ok;  // as in RfPm_Cnf
} RfAfc_Cnf;

typedef struct RfSetAfcDacValue_Req {
  int16_t dacValue;
} RfSetAfcDacValue_Req;

typedef struct RfGetAfcDacValueAtRTXOffsetCal {
  int16_t dacValue;
} RfGetAfcDacValueAtRTXOffsetCal;

typedef struct RF_SET_AFC_DAC_OFFSET_REQ_T {
  int16_t afc_offset[5];
} RF_SET_AFC_DAC_OFFSET_REQ_T;
typedef RF_SET_AFC_DAC_OFFSET_REQ_T RF_GET_AFC_DAC_OFFSET_CNF_T;

typedef struct RfSetCrystalCfg_Req {
  int32_t cap_id;
} RfSetCrystalCfg_Req;

typedef enum AFC_SINWAVE_DETECTION_E VELK_ENUM {
  AFC_SINWAVE_DETECTION_OFF = 0,
  AFC_SINWAVE_DETECTION_ON = 1,
} AFC_SINWAVE_DETECTION_E;

typedef void (*VELK_RfAfcCallback)(const RfAfc_Cnf* cnf, int16_t token, void* user);

VELK_API VELK_RESULT VELK_Rf_AFC(const RfAfc_Req* req, VELK_RfAfcCallback callback, int16_t* token,
                                 void* user);
VELK_API VELK_RESULT VELK_Rf_AFC_r(int handle, const RfAfc_Req* req, VELK_RfAfcCallback callback,
                                   int16_t* token, void* user);
// VELK_SUCCESS for any answer: the verdict is the result's `ok`.
VELK_API VELK_RESULT VELK_Rf_AFC_Ex(unsigned ms_timeout, const RfAfc_Req* req, RfAfc_Cnf* cnf);
VELK_API VELK_RESULT VELK_Rf_AFC_Ex_r(int handle, unsigned ms_timeout, const RfAfc_Req* req,
                                      RfAfc_Cnf* cnf);
VELK_API VELK_RESULT VELK_Rf_SetAfcDacValue(const RfSetAfcDacValue_Req* req,
                                            VELK_RfOkCallback callback, int16_t* token, void* user);
VELK_API VELK_RESULT VELK_Rf_SetAfcDacValue_r(int handle, const RfSetAfcDacValue_Req* req,
                                              VELK_RfOkCallback callback, int16_t* token,
                                              void* user);
VELK_API VELK_RESULT VELK_Rf_SetAfcDacValue_Ex(unsigned ms_timeout,
                                               const RfSetAfcDacValue_Req* req);
VELK_API VELK_RESULT VELK_Rf_SetAfcDacValue_Ex_r(int handle, unsigned ms_timeout,
                                                 const RfSetAfcDacValue_Req* req);
VELK_API VELK_RESULT VELK_Rf_GetAfcDacValueAtRTXOffsetCal(unsigned ms_timeout,
                                                          RfGetAfcDacValueAtRTXOffsetCal* cnf);
VELK_API VELK_RESULT VELK_Rf_GetAfcDacValueAtRTXOffsetCal_r(int handle, unsigned ms_timeout,
                                                            RfGetAfcDacValueAtRTXOffsetCal* cnf);
VELK_API VELK_RESULT VELK_Rf_SetAFCDacTRxOffset(unsigned ms_timeout,
                                                const RF_SET_AFC_DAC_OFFSET_REQ_T* req);
VELK_API VELK_RESULT VELK_Rf_SetAFCDacTRxOffset_r(int handle, unsigned ms_timeout,
                                                  const RF_SET_AFC_DAC_OFFSET_REQ_T* req);
VELK_API VELK_RESULT VELK_Rf_GetAFCDacTRxOffset(unsigned ms_timeout,
                                                RF_GET_AFC_DAC_OFFSET_CNF_T* cnf);
VELK_API VELK_RESULT VELK_Rf_GetAFCDacTRxOffset_r(int handle, unsigned ms_timeout,
                                                  RF_GET_AFC_DAC_OFFSET_CNF_T* cnf);
VELK_API VELK_RESULT VELK_Rf_SetAfcSinWaveDetection(unsigned ms_timeout,
                                                    AFC_SINWAVE_DETECTION_E mode);
VELK_API VELK_RESULT VELK_Rf_SetAfcSinWaveDetection_r(int handle, unsigned ms_timeout,
                                                      AFC_SINWAVE_DETECTION_E mode);
VELK_API VELK_RESULT VELK_Rf_SetCrystalCapId(unsigned ms_timeout, const RfSetCrystalCfg_Req* req);
VELK_API VELK_RESULT VELK_Rf_SetCrystalCapId_r(int handle, unsigned ms_timeout,
                                               const RfSetCrystalCfg_Req* req);
// Only the lowest byte of the mode counts.
VELK_API VELK_RESULT VELK_Rf_SetDcxoPowerMode(unsigned ms_timeout, uint32_t mode);
VELK_API VELK_RESULT VELK_Rf_SetDcxoPowerMode_r(int handle, unsigned ms_timeout, uint32_t mode);
VELK_API VELK_RESULT VELK_Rf_32kCalibration(unsigned ms_timeout, int32_t* result);
VELK_API VELK_RESULT VELK_Rf_32kCalibration_r(int handle, unsigned ms_timeout, int32_t* result);

#endif
