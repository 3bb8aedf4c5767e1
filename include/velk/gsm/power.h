// The power of the GSM transmitter: its levels, offsets and roll-backs, and its closed loop (TXPC).
#ifndef VELK_GSM_POWER_H
#define VELK_GSM_POWER_H

#include "velk/gsm/types.h"
#include "velk/nvram_gsm_types.h"

// --- Levels

typedef struct RfSetRampApcLevel_Req {
  FrequencyBand rf_band;
  int32_t power_level;
  int32_t apc_dac;
} RfSetRampApcLevel_Req;

typedef struct RfSetTxOctPaCoef_Req {
  uint8_t rf_band;
  uint16_t pa_gain[16];
} RfSetTxOctPaCoef_Req;

typedef struct RfPowerRollback_Req {
  FrequencyBand band;
  struct {
    int8_t rollback_2t;
    int8_t rollback_3t;
    int8_t rollback_4t;
    int8_t rollback_5t;
  } PowerRollbackTable;
} RfPowerRollback_Req;

typedef struct RfTestCmdGetGmskWantedPowerV8 {
  int16_t GSM850_wanted_power[16];
  int16_t GSM900_wanted_power[16];
  int16_t DCS1800_wanted_power[16];
  int16_t PCS1900_wanted_power[16];
} RfTestCmdGetGmskWantedPowerV8;

VELK_API VELK_RESULT VELK_Rf_SetRampApcLevel(const RfSetRampApcLevel_Req* req,
                                             VELK_RfOkCallback callback, int16_t* token,
                                             void* user);
VELK_API VELK_RESULT VELK_Rf_SetRampApcLevel_r(int handle, const RfSetRampApcLevel_Req* req,
                                               VELK_RfOkCallback callback, int16_t* token,
                                               void* user);
VELK_API VELK_RESULT VELK_Rf_SetRampApcLevel_Ex(unsigned ms_timeout,
                                                const RfSetRampApcLevel_Req* req);
VELK_API VELK_RESULT VELK_Rf_SetRampApcLevel_Ex_r(int handle, unsigned ms_timeout,
                                                  const RfSetRampApcLevel_Req* req);
VELK_API VELK_RESULT VELK_Rf_EPSK_SetRampApcLevel(unsigned ms_timeout,
                                                  const RfSetRampApcLevel_Req* req);
VELK_API VELK_RESULT VELK_Rf_EPSK_SetRampApcLevel_r(int handle, unsigned ms_timeout,
                                                    const RfSetRampApcLevel_Req* req);
// VELK_SUCCESS when the target has two, VELK_FAILED when it hasn't.
VELK_API VELK_RESULT VELK_Rf_QueryIfTwoApcDCOffsetSupport(unsigned ms_timeout);
VELK_API VELK_RESULT VELK_Rf_QueryIfTwoApcDCOffsetSupport_r(int handle, unsigned ms_timeout);
VELK_API VELK_RESULT VELK_Rf_EPSK_SetTxPaOctLevData_Ex(unsigned ms_timeout,
                                                       const RfSetTxOctPaCoef_Req* req);
VELK_API VELK_RESULT VELK_Rf_EPSK_SetTxPaOctLevData_Ex_r(int handle, unsigned ms_timeout,
                                                         const RfSetTxOctPaCoef_Req* req);
VELK_API VELK_RESULT VELK_Rf_SetTXPowerRollbackGMSK(unsigned ms_timeout,
                                                    const RfPowerRollback_Req* req);
VELK_API VELK_RESULT VELK_Rf_SetTXPowerRollbackGMSK_r(int handle, unsigned ms_timeout,
                                                      const RfPowerRollback_Req* req);
VELK_API VELK_RESULT VELK_Rf_SetTXPowerRollbackEPSK(unsigned ms_timeout,
                                                    const RfPowerRollback_Req* req);
VELK_API VELK_RESULT VELK_Rf_SetTXPowerRollbackEPSK_r(int handle, unsigned ms_timeout,
                                                      const RfPowerRollback_Req* req);
VELK_API VELK_RESULT VELK_Rf_SetGmskWantedTxPowerV8(unsigned ms_timeout,
                                                    const RfTestCmdGetGmskWantedPowerV8* req);
VELK_API VELK_RESULT VELK_Rf_SetGmskWantedTxPowerV8_r(int handle, unsigned ms_timeout,
                                                      const RfTestCmdGetGmskWantedPowerV8* req);
VELK_API VELK_RESULT VELK_Rf_GetGmskWantedTxPowerV8(unsigned ms_timeout,
                                                    RfTestCmdGetGmskWantedPowerV8* cnf);
VELK_API VELK_RESULT VELK_Rf_GetGmskWantedTxPowerV8_r(int handle, unsigned ms_timeout,
                                                      RfTestCmdGetGmskWantedPowerV8* cnf);

// --- The offset of a band's power (TPO)

typedef struct RfGetTpo_Req {
  FrequencyBand band;
  uint8_t is_epsk;
} RfGetTpo_Req;

typedef struct RfGetTpo_Cnf {
  uint8_t ok;
  int16_t power_offset;
} RfGetTpo_Cnf;

typedef struct RfSetTpo_Req {
  FrequencyBand band;
  uint8_t is_epsk;
  int16_t power_offset;
} RfSetTpo_Req;

typedef struct RfGetTpo_V5_Cnf {
  uint8_t ok;
  int16_t power_apcdac_offset;
  int16_t power_db_offset;
} RfGetTpo_V5_Cnf;

typedef struct RfSetTpo_V5_Req {
  FrequencyBand band;
  uint8_t is_epsk;
  int16_t power_apcdac_offset;
  int16_t power_db_offset;
} RfSetTpo_V5_Req;

// Both succeed also when the target refuses: its verdict is the result's `ok`.
VELK_API VELK_RESULT VELK_Rf_GetTpoValue(unsigned ms_timeout, const RfGetTpo_Req* req,
                                         RfGetTpo_Cnf* cnf);
VELK_API VELK_RESULT VELK_Rf_GetTpoValue_r(int handle, unsigned ms_timeout, const RfGetTpo_Req* req,
                                           RfGetTpo_Cnf* cnf);
VELK_API VELK_RESULT VELK_Rf_GetTpoValueV5(unsigned ms_timeout, const RfGetTpo_Req* req,
                                           RfGetTpo_V5_Cnf* cnf);
VELK_API VELK_RESULT VELK_Rf_GetTpoValueV5_r(int handle, unsigned ms_timeout,
                                             const RfGetTpo_Req* req, RfGetTpo_V5_Cnf* cnf);

VELK_API VELK_RESULT VELK_Rf_SetTpoValue(unsigned ms_timeout, const RfSetTpo_Req* req);
VELK_API VELK_RESULT VELK_Rf_SetTpoValue_r(int handle, unsigned ms_timeout,
                                           const RfSetTpo_Req* req);
VELK_API VELK_RESULT VELK_Rf_SetTpoValueV5(unsigned ms_timeout, const RfSetTpo_V5_Req* req);
VELK_API VELK_RESULT VELK_Rf_SetTpoValueV5_r(int handle, unsigned ms_timeout,
                                             const RfSetTpo_V5_Req* req);

// --- The closed loop and its power detector

typedef struct RfTxpcDetector_Req {
  uint8_t band;
  int16_t pcl;  // power control level
} RfTxpcDetector_Req;

typedef struct RfTestResultTXPCAllPD {
  int8_t is_calibrated;
  struct {
    uint16_t data[16];
  } adc[5];
  uint8_t reserved[2] VELK_UNUSED;
  struct {
    uint16_t data[8];
  } temp[5];
} RfTestResultTXPCAllPD;

typedef struct RfTxpcSubbandCompensation {
  uint16_t compensation[11];
} RfTxpcSubbandCompensation;

typedef struct RfTxpcResetPdData_Req {
  uint8_t rf_band;
  int8_t cTxAdc_State;
  int8_t is_EPSK;
} RfTxpcResetPdData_Req;

VELK_API VELK_RESULT VELK_Rf_GetTXPCDetectorValueByPCLGMSK(unsigned ms_timeout,
                                                           const RfTxpcDetector_Req* req,
                                                           uint16_t* value);
VELK_API VELK_RESULT VELK_Rf_GetTXPCDetectorValueByPCLGMSK_r(int handle, unsigned ms_timeout,
                                                             const RfTxpcDetector_Req* req,
                                                             uint16_t* value);
VELK_API VELK_RESULT VELK_Rf_GetTXPCDetectorValueByPCLEPSK(unsigned ms_timeout,
                                                           const RfTxpcDetector_Req* req,
                                                           uint16_t* value);
VELK_API VELK_RESULT VELK_Rf_GetTXPCDetectorValueByPCLEPSK_r(int handle, unsigned ms_timeout,
                                                             const RfTxpcDetector_Req* req,
                                                             uint16_t* value);
VELK_API VELK_RESULT VELK_Rf_GetTXPCDetectorValueGMSK(unsigned ms_timeout,
                                                      RfTestResultTXPCAllPD* cnf);
VELK_API VELK_RESULT VELK_Rf_GetTXPCDetectorValueGMSK_r(int handle, unsigned ms_timeout,
                                                        RfTestResultTXPCAllPD* cnf);
VELK_API VELK_RESULT VELK_Rf_GetTXPCDetectorValueEPSK(unsigned ms_timeout,
                                                      RfTestResultTXPCAllPD* cnf);
VELK_API VELK_RESULT VELK_Rf_GetTXPCDetectorValueEPSK_r(int handle, unsigned ms_timeout,
                                                        RfTestResultTXPCAllPD* cnf);
// The eleven values go into `hi_weight` of the table's first `arfcn_weight`s; the rest stays.
VELK_API VELK_RESULT VELK_Rf_GetTXPCSubbandCompensationGMSK(unsigned ms_timeout, FrequencyBand band,
                                                            l1cal_rampTable_T* table);
VELK_API VELK_RESULT VELK_Rf_GetTXPCSubbandCompensationGMSK_r(int handle, unsigned ms_timeout,
                                                              FrequencyBand band,
                                                              l1cal_rampTable_T* table);
VELK_API VELK_RESULT VELK_Rf_GetTXPCSubbandCompensationEPSK(unsigned ms_timeout, FrequencyBand band,
                                                            l1cal_rampTable_T* table);
VELK_API VELK_RESULT VELK_Rf_GetTXPCSubbandCompensationEPSK_r(int handle, unsigned ms_timeout,
                                                              FrequencyBand band,
                                                              l1cal_rampTable_T* table);

VELK_API VELK_RESULT VELK_Rf_GetTXPCSubbandCompensationGMSKEx(unsigned ms_timeout,
                                                              FrequencyBand band,
                                                              RfTxpcSubbandCompensation* cnf);
VELK_API VELK_RESULT VELK_Rf_GetTXPCSubbandCompensationGMSKEx_r(int handle, unsigned ms_timeout,
                                                                FrequencyBand band,
                                                                RfTxpcSubbandCompensation* cnf);
VELK_API VELK_RESULT VELK_Rf_GetTXPCSubbandCompensationEPSKEx(unsigned ms_timeout,
                                                              FrequencyBand band,
                                                              RfTxpcSubbandCompensation* cnf);
VELK_API VELK_RESULT VELK_Rf_GetTXPCSubbandCompensationEPSKEx_r(int handle, unsigned ms_timeout,
                                                                FrequencyBand band,
                                                                RfTxpcSubbandCompensation* cnf);
VELK_API VELK_RESULT VELK_Rf_GetTXPCTemperature(unsigned ms_timeout, uint16_t* temperature);
VELK_API VELK_RESULT VELK_Rf_GetTXPCTemperature_r(int handle, unsigned ms_timeout,
                                                  uint16_t* temperature);
VELK_API VELK_RESULT VELK_Rf_TXPC_CL_ResetPdData(unsigned ms_timeout,
                                                 const RfTxpcResetPdData_Req* req);
VELK_API VELK_RESULT VELK_Rf_TXPC_CL_ResetPdData_r(int handle, unsigned ms_timeout,
                                                   const RfTxpcResetPdData_Req* req);

#endif
