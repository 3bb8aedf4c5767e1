// Tests and calibration of the GSM radio.
//
// The older functions return once the request is sent, and call back with the answer; without a
// callback nobody learns what became of it. Those with a time-out wait for the answer, at least as
// long as VELK_SetAPITimoutValue says, and give VELK_FAILED when the target refuses.
#ifndef VELK_RF_GSM_H
#define VELK_RF_GSM_H

#include "velk/types.h"

typedef struct RfPm_Req {
  int16_t arfcn;
  int8_t sampleNoPerFrame;
  int16_t gain;
  int16_t frames;
} RfPm_Req;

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

typedef struct RfCnRx_Req {
  int16_t arfcn;
  int16_t gain;
  uint8_t OnOff;
} RfCnRx_Req;

typedef struct RfSetAfcDacValue_Req {
  int16_t dacValue;
} RfSetAfcDacValue_Req;

typedef struct RfSetCrystalCfg_Req {
  int32_t cap_id;
} RfSetCrystalCfg_Req;

typedef enum AFC_SINWAVE_DETECTION_E VELK_ENUM {
  AFC_SINWAVE_DETECTION_OFF = 0,
  AFC_SINWAVE_DETECTION_ON = 1,
} AFC_SINWAVE_DETECTION_E;

// Called once with the answer, on the thread of the handle's callbacks.
typedef void (*VELK_RfPmCallback)(const RfPm_Cnf* cnf, int16_t token, void* user);
typedef void (*VELK_RfAfcCallback)(const RfAfc_Cnf* cnf, int16_t token, void* user);
typedef void (*VELK_RfOkCallback)(uint8_t ok, int16_t token, void* user);

VELK_API VELK_RESULT VELK_Rf_PM(const RfPm_Req* req, VELK_RfPmCallback callback, int16_t* token,
                                void* user);
VELK_API VELK_RESULT VELK_Rf_PM_r(int handle, const RfPm_Req* req, VELK_RfPmCallback callback,
                                  int16_t* token, void* user);
VELK_API VELK_RESULT VELK_Rf_AFC(const RfAfc_Req* req, VELK_RfAfcCallback callback, int16_t* token,
                                 void* user);
VELK_API VELK_RESULT VELK_Rf_AFC_r(int handle, const RfAfc_Req* req, VELK_RfAfcCallback callback,
                                   int16_t* token, void* user);
VELK_API VELK_RESULT VELK_Rf_CONTINUE_RX(const RfCnRx_Req* req, VELK_RfOkCallback callback,
                                         int16_t* token, void* user);
VELK_API VELK_RESULT VELK_Rf_CONTINUE_RX_r(int handle, const RfCnRx_Req* req,
                                           VELK_RfOkCallback callback, int16_t* token, void* user);
VELK_API VELK_RESULT VELK_Rf_SetAfcDacValue(const RfSetAfcDacValue_Req* req,
                                            VELK_RfOkCallback callback, int16_t* token, void* user);
VELK_API VELK_RESULT VELK_Rf_SetAfcDacValue_r(int handle, const RfSetAfcDacValue_Req* req,
                                              VELK_RfOkCallback callback, int16_t* token,
                                              void* user);
VELK_API VELK_RESULT VELK_Rf_SetAfcSinWaveDetection(unsigned ms_timeout,
                                                    AFC_SINWAVE_DETECTION_E mode);
VELK_API VELK_RESULT VELK_Rf_SetAfcSinWaveDetection_r(int handle, unsigned ms_timeout,
                                                      AFC_SINWAVE_DETECTION_E mode);
VELK_API VELK_RESULT VELK_Rf_SetCrystalCapId(unsigned ms_timeout, const RfSetCrystalCfg_Req* req);
VELK_API VELK_RESULT VELK_Rf_SetCrystalCapId_r(int handle, unsigned ms_timeout,
                                               const RfSetCrystalCfg_Req* req);

#endif
