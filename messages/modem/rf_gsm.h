// Tests of the GSM radio. Where the callers' records have an enumeration, a message has one byte.
#pragma once

#include "messages/modem/link.h"
#include "messages/modem/rf_gsm_data.h"
#include "velk/rf_gsm.h"

namespace modem {

struct RfPmV5Param {
  int32_t band;
  int16_t arfcn;
  int8_t sampleNoPerFrame;
  int16_t gain[2];
  int16_t frames;
  uint8_t Antenna;
  uint8_t elna_mode[2];
};

// Where the tables of one type stand in the data after the message, and which they are.
struct RfTablesHeader {
  uint16_t count;
  uint16_t offset;
  uint16_t bitmap;
};

struct FT_RF_TEST_REQ {
  FT_H header;
  uint8_t type;
  union {
    // Reception
    RfPm_Req pm;
    RfIfPm_Req m_IfPm;
    RfPmV5Param pm_v5;
    struct {
      RfPmV5Param m_Pm_v5;
      int8_t m_IfFlag;
    } m_IfPm_v5;
    RfCnRx_Req contRx;
    struct {
      int32_t band;
      int16_t arfcn;
      int16_t gain[2];
      uint8_t elna_mode[2];
      uint8_t onOff;
      uint8_t Antenna;
    } contRxV5;
    RfRxGainCalculate_V5_Req rx_gain_calculate_req;

    // The crystal
    RfAfc_Req afc;
    RfSetAfcDacValue_Req setAfcDacValue;
    RF_SET_AFC_DAC_OFFSET_REQ_T set_afc_offset_req;
    RfSetCrystalCfg_Req setCrystalCfg;
    struct {
      uint8_t is_sinwave;
    } setAfcSinWave;
    uint8_t dcxoMode;

    // Transmission
    struct {
      int16_t arfcn;
      int8_t bsic;
      int8_t bitmask;
      int16_t power;
      int16_t frames;
      int16_t dacValue;
      uint8_t burstTypeNB;
    } nbTx;
    struct {
      int16_t arfcn;
      int8_t bsic;
      int8_t timeSlotmask;
      int16_t powerLev[4];
      uint8_t cs[4];
      uint8_t ta;
      int32_t frames;
      int16_t dacValue;
    } msTx;
    struct {
      int16_t arfcn;
      int8_t bsic;
      int8_t timeSlotmask;
      int16_t powerLev[4];
      uint8_t cs[4];
      uint8_t ta;
      int32_t frames;
      int16_t dacValue;
      uint8_t pattern;
      uint16_t pattern_data;
    } msTxEx;
    struct {
      int16_t arfcn;
      int8_t bsic;
      uint8_t cs;
      uint8_t ta;
      int32_t frames;
      int16_t dacValue;
      uint8_t pattern;
      uint16_t pattern_data;
      uint16_t pa_gain;
      uint16_t pa_vbias;
      uint8_t rf_gain_index;
    } gainRfTx;
    struct {
      int16_t arfcn;
      uint8_t pattern;
      uint8_t OnOff;
    } contTx;
    struct {
      int16_t arfcn;
      uint8_t pattern;
      uint16_t pattern_data;
      uint8_t onOff;
      uint16_t modtype;
    } contTxEx;
    struct {
      int16_t arfcn;
      uint8_t pattern;
      uint16_t pattern_data;
      uint8_t onOff;
      uint16_t modtype;
      int16_t powerLev;
    } contTxEx2;
    uint8_t selectPCS1900;
    int8_t dummy;
    RfSetBBTXCfg_Req setBBTXCfg;
    RfBBTXCfg2 BBTxCfg2;
    RfBBTXCfg3 BBTxCfg3;
    RfBBTXCfg4 BBTxCfg4;

    // Its power
    RfSetRampApcLevel_Req setRampApcLevel;
    struct {
      int32_t rf_band;
    } setRampTable;
    RfSetTxOctPaCoef_Req setTxOctPaCoef;
    RfPowerRollback_Req PowerRollbackTable;
    RfGetTpo_Req getTpo, getTpoV5;
    RfSetTpo_Req setTpo;
    RfSetTpo_V5_Req setTpoV5;
    RfTxpcDetector_Req txpc_req;
    RfTxpcResetPdData_Req resetTxPcPdData;
    uint8_t band;

    // The chip
    struct {
      uint32_t bsi_data;
    } SetBSI;
    struct {
      uint32_t bsi_addr;
    } GetBSI;
    uint8_t path_flag;

    // The final test
    struct {
      uint8_t band;
      int16_t BCH_ARFCN;
      int16_t TCH_ARFCN;
      int16_t BCH_gain;
      int16_t TCH_gain;
      int8_t tsc;
      int8_t TCH_slot;
      int16_t tx_power_level;
      uint8_t is_EPSK_tx;
      uint8_t epsk_cs;
    } NSFT_start;
    struct {
      uint8_t band;
      int16_t BCH_ARFCN;
      int16_t TCH_ARFCN;
      int16_t BCH_DL_Power;
      int16_t TCH_DL_Power;
      int8_t tsc;
      int8_t TCH_slot;
      int16_t tx_power_level;
      uint8_t Antenna;
      uint8_t is_EPSK_tx;
      uint8_t epsk_cs;
    } NSFT_start_V5;
    RfNsftChangePower_Req NSFT_change_power;
    struct {
      int16_t tx_power_level;
      uint8_t epsk_cs;
      int8_t TCH_slot;
    } NSFT_change_to_EPSK;
    uint32_t m_u4NSFTSBERTestCount;
    uint16_t m_u2NSFTRxQualBerDecile;
    uint8_t rxlev_precision;
    struct {
      uint8_t cmd_count;
    } List_Mode_NSFT_start;
    struct {
      uint8_t cmd_count;
      uint8_t Antenna;
    } List_Mode_NSFT_startV5;

    // Tables
    uint8_t is_uplate_to_NVRAM;
    struct {
      uint16_t is_uplate_to_NVRAM;
      RfTablesHeader type1_ramptable, type2_epskinterramp_table, type3_txpc, type4_epskpa;
    } setTxData;
    struct {
      uint16_t type1_ramptable_count, type1_ramptable_bitmap;
      uint16_t type2_epsk_interramptable_count, type2_epsk_interramptable_bitmap;
      uint16_t type3_txpc_count, type3_txpc_bitmap;
      uint16_t type4_epskpa_count, type4_epskpa_bitmap;
    } getTxData;
    struct {
      uint16_t is_uplate_to_NVRAM;
      RfTablesHeader type1_rxpathloss, type2_wcoef;
    } setRxDataV5;
    struct {
      uint16_t type1_rxpathloss_count, type1_rxpathloss_bitmap;
      uint16_t type2_wcoef_count, type2_wcoef_bitmap;
    } getRxDataV5;
  } param;
};
static_assert(offsetof(FT_RF_TEST_REQ, type) == 8 && offsetof(FT_RF_TEST_REQ, param) == 12);

struct RfTablesResult {
  uint16_t count;
  uint16_t bitmap;
};

struct FT_RF_TEST_CNF {
  FT_H header;
  uint8_t type;
  union {
    uint8_t ok;

    // Reception
    struct {
      int32_t power;
      int32_t deviation;
      int16_t usedGain;
      int32_t ok;
      int32_t iOffset;
      int32_t qOffset;
      int32_t validSamples;
    } pm;
    struct {
      int32_t power[2];
      int32_t deviation[2];
      int16_t usedGain[2];
      int32_t iOffset[2];
      int32_t qOffset[2];
      int32_t validSamples[2];
      uint8_t elna_mode[2];
      int32_t ok;
    } pm_v5;
    struct {
      int16_t recommend_dlpow;
      uint16_t request_gain[2];
      uint8_t calculate_status;
    } rx_gain_calculate_cnf;
    uint8_t dts_get_result_status;  // 0 when the list has run

    // The crystal
    struct {
      int16_t fcb_ok_number;
      int32_t freqOffset;
      int32_t deviation;
      int32_t ok;
    } afc;
    struct {
      uint8_t ok;
      int16_t dacValue;
    } GetAfcDacValueAtRTXOffsetCal;
    struct {
      int16_t afc_offset[5];
      uint8_t ok;
    } afc_result;
    struct {
      uint8_t ok;
      int32_t calibra_result_32k;
    } calibration_32k;

    // Transmission and its power
    uint16_t temperature;
    uint8_t m_ucNumOfGainRf;
    int16_t m_sBBPowerArrary[20];
    struct {
      uint8_t ok;
      RfBBTXCfg2 bbtx_cfg;
    } BBTxCfg2;
    struct {
      uint8_t ok;
      RfBBTXCfg3 bbtx_cfg;
    } BBTxCfg3;
    struct {
      uint8_t ok;
      RfBBTXCfg4 bbtx_cfg;
    } BBTxCfg4;
    RfGetTpo_Cnf getTpo;
    RfGetTpo_V5_Cnf getTpoV5;
    struct {
      uint8_t ok;
      uint16_t m_u2PDValue;
    } txpc_cnf;
    uint16_t m_txpc_subband_compensation[11];

    // The chip
    struct {
      uint8_t ok;
      uint8_t capability;
      struct {
        uint32_t GSM400, GSM850, GSM900, DCS1800, PCS1900;
      } band_support;
    } ms_capability;
    struct {
      uint8_t ok;
      uint32_t capability;
      uint32_t band_support;
    } ms_capability_ex;
    struct {
      uint8_t ok;
      uint32_t id;
    } rfid;
    struct {
      uint8_t ok;
      uint32_t bsi_data;
    } GetBSI;
    int8_t m_i1RfPwrState_FT;
    VELK_Rf_TemperatureInfo_T rfTemperatureInfo;

    // The final test
    RfNsftSber_Cnf m_rNSFTSBER;
    uint16_t m_u2NSFTRxLevel;
    uint16_t m_u2NSFTRxLevelV5[2];
    uint8_t m_u1NSFTRxQual;
    struct {
      uint8_t report_count;
    } result_List_Mode_NSFT_start;

    // Tables
    uint8_t nvramAccessResult;  // 0 when it is done
    struct {
      uint16_t set_txdata_cnf_status;
      RfTablesResult type1_result, type2_result, type3_result, type4_result;
      uint8_t type1_ramptable_result[8];
      uint8_t type2_epsk_interramptable_result[4];
      uint8_t type3_txpc_result[2];
      uint8_t type4_epskpa_result;
    } setTxData;
    struct {
      uint16_t get_txdata_cnf_status;
      RfTablesHeader type1_ramptable_data, type2_epsk_interramptable_data;
      RfTablesHeader type3_txpc_data, type4_epskpa_data;
      uint8_t type1_ramptable_result[8];
      uint8_t type2_epsk_interramptable_result[4];
      uint8_t type3_txpc_result[2];
      uint8_t type4_epskpa_result;
    } getTxData;
    struct {
      uint16_t set_rxdata_cnf_status;
      RfTablesResult type1_result, type2_result;
      uint8_t type1_rxpathloss_result[8];
      uint8_t type2_wcoef_result[2];
    } setRxDataV5;
    struct {
      uint16_t get_rxdata_cnf_status;
      RfTablesHeader type1_rxpathloss_data, type2_wcoef_data;
      uint8_t type1_rxpathloss_result[8];
      uint8_t type2_wcoef_result[2];
    } getRxDataV5;
  } param;
};
static_assert(offsetof(FT_RF_TEST_CNF, type) == 8 && offsetof(FT_RF_TEST_CNF, param) == 12);

}  // namespace modem
