// The final test of the GSM radio without signalling (NSFT), step by step or as a list.
#ifndef VELK_GSM_NSFT_H
#define VELK_GSM_NSFT_H

#include "velk/gsm/types.h"

// --- Step by step. Bands and coding schemes go by name; an unknown scheme is sent as 0.

typedef struct RfNsft_Req {
  FrequencyBand band;
  int16_t BCH_ARFCN;
  int16_t TCH_ARFCN;
  int16_t BCH_gain;
  int16_t TCH_gain;
  int8_t tsc;
  int8_t TCH_slot;
  int16_t tx_power_level;
  uint8_t is_EPSK_tx;  // only 1 means yes
  CodingScheme epsk_cs;
} RfNsft_Req;

typedef struct RfNsft_V5_Req {
  FrequencyBand band;
  int16_t BCH_ARFCN;
  int16_t TCH_ARFCN;
  int16_t BCH_DL_Power;
  int16_t TCH_DL_Power;
  int8_t tsc;
  int8_t TCH_slot;
  int16_t tx_power_level;
  uint8_t is_EPSK_tx;  // only 1 means yes
  CodingScheme epsk_cs;
  uint8_t Antenna;
} RfNsft_V5_Req;

typedef struct RfNsftChangePower_Req {
  int16_t tx_power_level;
} RfNsftChangePower_Req;

typedef struct RfNsftChangeToEpsk_Req {
  int16_t tx_power_level;
  CodingScheme epsk_cs;
  int8_t TCH_slot;
} RfNsftChangeToEpsk_Req;

// The bit errors that the target counts by itself.
typedef struct RfNsftSber_Cnf {
  uint32_t m_u4NSFTSBERSum;
  uint32_t m_u4NSFTSBERCurrentCount;
} RfNsftSber_Cnf;

typedef struct RfNsftRxLevel_V5_Cnf {
  uint16_t rx_level[2];
} RfNsftRxLevel_V5_Cnf;

VELK_API VELK_RESULT VELK_Rf_NSFT_Start(unsigned ms_timeout, const RfNsft_Req* req);
VELK_API VELK_RESULT VELK_Rf_NSFT_Start_r(int handle, unsigned ms_timeout, const RfNsft_Req* req);
VELK_API VELK_RESULT VELK_Rf_NSFT_Start_V5(unsigned ms_timeout, const RfNsft_V5_Req* req);
VELK_API VELK_RESULT VELK_Rf_NSFT_Start_V5_r(int handle, unsigned ms_timeout,
                                             const RfNsft_V5_Req* req);
VELK_API VELK_RESULT VELK_Rf_NSFT_ChangeSettings(unsigned ms_timeout, const RfNsft_Req* req);
VELK_API VELK_RESULT VELK_Rf_NSFT_ChangeSettings_r(int handle, unsigned ms_timeout,
                                                   const RfNsft_Req* req);
VELK_API VELK_RESULT VELK_Rf_NSFT_ChangeSettings_V5(unsigned ms_timeout, const RfNsft_V5_Req* req);
VELK_API VELK_RESULT VELK_Rf_NSFT_ChangeSettings_V5_r(int handle, unsigned ms_timeout,
                                                      const RfNsft_V5_Req* req);
VELK_API VELK_RESULT VELK_Rf_NSFT_ChangePower(unsigned ms_timeout,
                                              const RfNsftChangePower_Req* req);
VELK_API VELK_RESULT VELK_Rf_NSFT_ChangePower_r(int handle, unsigned ms_timeout,
                                                const RfNsftChangePower_Req* req);
VELK_API VELK_RESULT VELK_Rf_NSFT_ChangeToEPSK(unsigned ms_timeout,
                                               const RfNsftChangeToEpsk_Req* req);
VELK_API VELK_RESULT VELK_Rf_NSFT_ChangeToEPSK_r(int handle, unsigned ms_timeout,
                                                 const RfNsftChangeToEpsk_Req* req);
VELK_API VELK_RESULT VELK_Rf_NSFT_Stop(unsigned ms_timeout);
VELK_API VELK_RESULT VELK_Rf_NSFT_Stop_r(int handle, unsigned ms_timeout);
VELK_API VELK_RESULT VELK_Rf_NSFT_ConfigSBER(unsigned ms_timeout, uint32_t test_count);
VELK_API VELK_RESULT VELK_Rf_NSFT_ConfigSBER_r(int handle, unsigned ms_timeout,
                                               uint32_t test_count);
VELK_API VELK_RESULT VELK_Rf_NSFT_GetSBER(unsigned ms_timeout, RfNsftSber_Cnf* cnf);
VELK_API VELK_RESULT VELK_Rf_NSFT_GetSBER_r(int handle, unsigned ms_timeout, RfNsftSber_Cnf* cnf);
VELK_API VELK_RESULT VELK_Rf_SetNsftRxlevPrecision(unsigned ms_timeout, const uint8_t* precision);
VELK_API VELK_RESULT VELK_Rf_SetNsftRxlevPrecision_r(int handle, unsigned ms_timeout,
                                                     const uint8_t* precision);
VELK_API VELK_RESULT VELK_Rf_NSFT_StartRxLevel(unsigned ms_timeout);
VELK_API VELK_RESULT VELK_Rf_NSFT_StartRxLevel_r(int handle, unsigned ms_timeout);
VELK_API VELK_RESULT VELK_Rf_NSFT_GetRxLevel(unsigned ms_timeout, uint16_t* rx_level);
VELK_API VELK_RESULT VELK_Rf_NSFT_GetRxLevel_r(int handle, unsigned ms_timeout, uint16_t* rx_level);
VELK_API VELK_RESULT VELK_Rf_NSFT_GetRxLevel_V5(unsigned ms_timeout, RfNsftRxLevel_V5_Cnf* cnf);
VELK_API VELK_RESULT VELK_Rf_NSFT_GetRxLevel_V5_r(int handle, unsigned ms_timeout,
                                                  RfNsftRxLevel_V5_Cnf* cnf);
// Only the lower 16 bits of the decile count.
VELK_API VELK_RESULT VELK_Rf_NSFT_GetRxQual(unsigned ms_timeout, uint32_t ber_decile,
                                            uint8_t* rx_qual);
VELK_API VELK_RESULT VELK_Rf_NSFT_GetRxQual_r(int handle, unsigned ms_timeout, uint32_t ber_decile,
                                              uint8_t* rx_qual);

// --- As a list. `sync_power` and `rx_power` are whole numbers, such as -60: the target gets them
// in eighths.

// What a command is, and what its report is.
typedef enum RfNsftCommandType VELK_ENUM {
  RF_NSFT_SYNC = 1,
  RF_NSFT_TRIGGER = 2,
  RF_NSFT_MEASURE = 3,
} RfNsftCommandType;

typedef struct RfNsftCommon {
  uint8_t cmd_type;  // RfNsftCommandType; a command of another type is sent empty
} RfNsftCommon;

typedef struct RfNsftSync {
  RfNsftCommon common;
  uint8_t band;
  uint16_t arfcn;
  int16_t sync_power;
  uint8_t sync_slot_offset;
} RfNsftSync;

typedef struct RfNsftSyncV5 {
  RfNsftCommon common;
  uint8_t band;
  uint16_t arfcn;
  int16_t sync_power;
  uint8_t sync_slot_offset;
  uint8_t trx_type;
} RfNsftSyncV5;

typedef struct RfNsftTrigger {
  RfNsftCommon common;
  uint8_t band;
  uint16_t arfcn;
  uint8_t tsc;
  uint8_t trx_type;
  int16_t tx_power;
} RfNsftTrigger;

typedef struct RfNsftMeasure {
  RfNsftCommon common;
  uint8_t band;
  uint16_t arfcn;
  uint8_t tsc;
  uint8_t trx_type;
  int8_t tx_pcl[8];
  int16_t rx_power;
  int8_t repeat_count[8];
} RfNsftMeasure;

typedef union RfNsftCommand {
  RfNsftSync sync;
  RfNsftTrigger trigger;
  RfNsftMeasure measure;
} RfNsftCommand;

typedef union RfNsftCommandV5 {
  RfNsftSyncV5 sync;
  RfNsftTrigger trigger;
  RfNsftMeasure measure;
} RfNsftCommandV5;

typedef struct RfNsftList_Req {
  uint8_t cmd_count;  // up to 60
  RfNsftCommand command[60];
} RfNsftList_Req;

typedef struct RfNsftList_V5_Req {
  uint8_t cmd_count;  // up to 60
  uint8_t Antenna;
  RfNsftCommandV5 command[60];
} RfNsftList_V5_Req;

typedef struct RfNsftSyncReport {
  uint16_t retry_counts;
  int16_t new_afc_dac;
  int32_t detected_foe;
} RfNsftSyncReport;

// Of a trigger there is only the status. A report of an unknown type is all 0.
typedef struct RfNsftReport {
  uint8_t cmd_type;  // RfNsftCommandType
  uint16_t status;   // 3 when a sync has succeeded
  union {
    RfNsftSyncReport sync;
    struct {
      uint16_t RX_level;
      uint32_t BER_sum;
      uint32_t BER_frame_count;
    } test;
  } result;
} RfNsftReport;

typedef struct RfNsftReportV5 {
  uint8_t cmd_type;
  uint16_t status;
  union {
    RfNsftSyncReport sync;
    struct {
      uint16_t RX_level[2];
      uint32_t BER_sum;
      uint32_t BER_frame_count;
    } test;
  } result;
} RfNsftReportV5;

typedef struct RfNsftList_Cnf {
  uint8_t report_count;  // up to 60
  RfNsftReport report[60];
} RfNsftList_Cnf;

typedef struct RfNsftList_V5_Cnf {
  uint8_t report_count;
  RfNsftReportV5 report[60];
} RfNsftList_V5_Cnf;

// Both return when the list has run. VELK_FAILED when there is no report, or when the last sync has
// failed; the reports are there then too.
VELK_API VELK_RESULT VELK_Rf_List_Mode_NSFT_Start(unsigned ms_timeout, const RfNsftList_Req* req,
                                                  RfNsftList_Cnf* cnf);
VELK_API VELK_RESULT VELK_Rf_List_Mode_NSFT_Start_r(int handle, unsigned ms_timeout,
                                                    const RfNsftList_Req* req, RfNsftList_Cnf* cnf);
VELK_API VELK_RESULT VELK_Rf_List_Mode_NSFT_Start_V5(unsigned ms_timeout,
                                                     const RfNsftList_V5_Req* req,
                                                     RfNsftList_V5_Cnf* cnf);
VELK_API VELK_RESULT VELK_Rf_List_Mode_NSFT_Start_V5_r(int handle, unsigned ms_timeout,
                                                       const RfNsftList_V5_Req* req,
                                                       RfNsftList_V5_Cnf* cnf);

#endif
