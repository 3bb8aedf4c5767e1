// Test transmissions of the GSM radio. Patterns and coding schemes go by name. Unless said
// otherwise, VELK_INTERNAL_DB_ERROR for one that the target lacks.
#ifndef VELK_GSM_TRANSMISSION_H
#define VELK_GSM_TRANSMISSION_H

#include "velk/gsm/types.h"

// --- Bursts

typedef struct RfNbtx_Req {
  int16_t arfcn;
  int8_t bsic;
  int16_t power;
  int16_t frames;
  int16_t dacValue;
  APCTxPattern burstTypeNB;  // up to NB_TX_RANDOM_WITH_TSC
} RfNbtx_Req;

typedef struct RfMultiSlotTX_Req {
  int16_t arfcn;
  int8_t bsic;
  int8_t timeSlotmask;
  int16_t powerLev[4];  // for each slot
  CodingScheme cs[4];   // CodingSchemeCS1 to CodingSchemePRACh11; else VELK_INVALID_ARGUMENTS
  uint8_t ta;
  int32_t frames;
  int16_t dacValue;
} RfMultiSlotTX_Req;

typedef struct Rf_MultiSlotTXEx_Req {
  int16_t arfcn;
  int8_t bsic;
  int8_t timeSlotmask;
  int16_t powerLev[4];
  CodingScheme cs[4];  // an unknown one is CodingSchemeNone
  uint8_t ta;
  int32_t frames;
  int16_t dacValue;
  APCTxPattern pattern;
  uint16_t pattern_data;
} Rf_MultiSlotTXEx_Req;

typedef struct RfGainRfTx_Req {
  int16_t arfcn;
  int8_t bsic;
  CodingScheme cs;  // one that is unknown, or that the target lacks, is sent as 0
  uint8_t ta;
  int32_t frames;
  int16_t dacValue;
  APCTxPattern pattern;  // one that the target lacks is sent as 0
  uint16_t pattern_data;
  uint16_t pa_gain;
  uint16_t pa_vbias;
  uint8_t rf_gain_index;
} RfGainRfTx_Req;

VELK_API VELK_RESULT VELK_Rf_NB_TX(const RfNbtx_Req* req, VELK_RfOkCallback callback,
                                   int16_t* token, void* user);
VELK_API VELK_RESULT VELK_Rf_NB_TX_r(int handle, const RfNbtx_Req* req, VELK_RfOkCallback callback,
                                     int16_t* token, void* user);
VELK_API VELK_RESULT VELK_Rf_NB_TX_Ex(unsigned ms_timeout, const RfNbtx_Req* req);
VELK_API VELK_RESULT VELK_Rf_NB_TX_Ex_r(int handle, unsigned ms_timeout, const RfNbtx_Req* req);
VELK_API VELK_RESULT VELK_Rf_MultiSlot_TX(const RfMultiSlotTX_Req* req, VELK_RfOkCallback callback,
                                          int16_t* token, void* user);
VELK_API VELK_RESULT VELK_Rf_MultiSlot_TX_r(int handle, const RfMultiSlotTX_Req* req,
                                            VELK_RfOkCallback callback, int16_t* token, void* user);
VELK_API VELK_RESULT VELK_Rf_MultiSlot_TX_Ex1(unsigned ms_timeout, const RfMultiSlotTX_Req* req);
VELK_API VELK_RESULT VELK_Rf_MultiSlot_TX_Ex1_r(int handle, unsigned ms_timeout,
                                                const RfMultiSlotTX_Req* req);
VELK_API VELK_RESULT VELK_Rf_MultiSlot_TX_Ex(unsigned ms_timeout, const Rf_MultiSlotTXEx_Req* req);
VELK_API VELK_RESULT VELK_Rf_MultiSlot_TX_Ex_r(int handle, unsigned ms_timeout,
                                               const Rf_MultiSlotTXEx_Req* req);
VELK_API VELK_RESULT VELK_Rf_MultiSlot_TX_Ex_AuxADCRead(unsigned ms_timeout,
                                                        const RfMultiSlotTX_Req* req,
                                                        uint16_t* temperature);
VELK_API VELK_RESULT VELK_Rf_MultiSlot_TX_Ex_AuxADCRead_r(int handle, unsigned ms_timeout,
                                                          const RfMultiSlotTX_Req* req,
                                                          uint16_t* temperature);
VELK_API VELK_RESULT VELK_Rf_GainRf_TX(unsigned ms_timeout, const RfGainRfTx_Req* req);
VELK_API VELK_RESULT VELK_Rf_GainRf_TX_r(int handle, unsigned ms_timeout,
                                         const RfGainRfTx_Req* req);
VELK_API VELK_RESULT VELK_Rf_QueryNumOfGainRf(unsigned ms_timeout, uint8_t* count);
VELK_API VELK_RESULT VELK_Rf_QueryNumOfGainRf_r(int handle, unsigned ms_timeout, uint8_t* count);
// Writes `count` values. Targets tell up to 64; the others are 0.
VELK_API VELK_RESULT VELK_Rf_QueryBBPowerList(unsigned ms_timeout, int16_t* powers, uint8_t count);
VELK_API VELK_RESULT VELK_Rf_QueryBBPowerList_r(int handle, unsigned ms_timeout, int16_t* powers,
                                                uint8_t count);

// --- Continuous transmission

typedef struct RfCnTx_Req {
  int16_t arfcn;
  ContTxPattern pattern;  // up to CONT_TX_PSEUDO_RANDOM
  uint8_t OnOff;
} RfCnTx_Req;

typedef struct RfCnTxEx_Req {
  int16_t arfcn;
  ContTxPattern pattern;
  uint16_t pattern_data;
  uint8_t onOff;
  uint16_t modtype;
} RfCnTxEx_Req;

typedef struct RfCnTxEx2_Req {
  int16_t arfcn;
  ContTxPattern pattern;
  uint16_t pattern_data;
  uint8_t onOff;
  uint16_t modtype;
  int16_t powerLev;
} RfCnTxEx2_Req;

VELK_API VELK_RESULT VELK_Rf_CONTINUE_TX(const RfCnTx_Req* req, VELK_RfOkCallback callback,
                                         int16_t* token, void* user);
VELK_API VELK_RESULT VELK_Rf_CONTINUE_TX_r(int handle, const RfCnTx_Req* req,
                                           VELK_RfOkCallback callback, int16_t* token, void* user);
VELK_API VELK_RESULT VELK_Rf_CONTINUE_TX_Ex1(unsigned ms_timeout, const RfCnTx_Req* req);
VELK_API VELK_RESULT VELK_Rf_CONTINUE_TX_Ex1_r(int handle, unsigned ms_timeout,
                                               const RfCnTx_Req* req);
VELK_API VELK_RESULT VELK_Rf_CONTINUE_TX_Ex(unsigned ms_timeout, const RfCnTxEx_Req* req);
VELK_API VELK_RESULT VELK_Rf_CONTINUE_TX_Ex_r(int handle, unsigned ms_timeout,
                                              const RfCnTxEx_Req* req);
VELK_API VELK_RESULT VELK_Rf_CONTINUE_TX_Ex2(unsigned ms_timeout, const RfCnTxEx2_Req* req);
VELK_API VELK_RESULT VELK_Rf_CONTINUE_TX_Ex2_r(int handle, unsigned ms_timeout,
                                               const RfCnTxEx2_Req* req);

// --- For all tests

// PCS 1900 is selected when the lowest byte of `select` is 1.
VELK_API VELK_RESULT VELK_Rf_SelectFrequencyBand1900(uint8_t select, VELK_RfOkCallback callback,
                                                     int16_t* token, void* user);
VELK_API VELK_RESULT VELK_Rf_SelectFrequencyBand1900_r(int handle, uint8_t select,
                                                       VELK_RfOkCallback callback, int16_t* token,
                                                       void* user);
VELK_API VELK_RESULT VELK_Rf_SelectFrequencyBand1900_Ex(unsigned ms_timeout, uint32_t select);
VELK_API VELK_RESULT VELK_Rf_SelectFrequencyBand1900_Ex_r(int handle, unsigned ms_timeout,
                                                          uint32_t select);
// Ends the test that runs.
VELK_API VELK_RESULT VELK_Rf_Stop(VELK_RfOkCallback callback, int16_t* token, void* user);
VELK_API VELK_RESULT VELK_Rf_Stop_r(int handle, VELK_RfOkCallback callback, int16_t* token,
                                    void* user);
VELK_API VELK_RESULT VELK_Rf_Stop_Ex(unsigned ms_timeout);
VELK_API VELK_RESULT VELK_Rf_Stop_Ex_r(int handle, unsigned ms_timeout);

#endif
