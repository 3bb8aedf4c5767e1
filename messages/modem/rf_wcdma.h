// Tests of the WCDMA radio.
#pragma once

#include "messages/modem/link.h"
#include "messages/modem/rf_wcdma_data.h"
#include "velk/rf_3g.h"

namespace modem {

struct URfSetCalDataParam {
  uint8_t is_uplate_to_NVRAM;
  uint8_t rxm_count;
  uint8_t rxd_count;
  uint8_t tx_count;
  uint16_t rxm_offset, rxd_offset, tx_offset;  // each from the start of the data
};

struct FT_URF_TEST_REQ {
  FT_H header;
  uint8_t type;
  union {
    URfTestCmdTxAccess txaccess;
    struct {
      uint16_t ul_freq;
      int16_t psc;
      uint32_t sc_code;
      uint8_t power_ctrl_mode;
      uint8_t pa_mode;
      uint16_t idx;
      uint16_t afc_dac;
      uint8_t dpcch_pwr;
      uint8_t dpdch_pwr;
      uint8_t no_loop_ctrl;
      uint8_t rf_band;
      uint8_t vm1;
      uint8_t vm2;
      uint16_t dc2dc_dac;
      uint16_t vbias_dac;
      uint8_t pwr_det;
      uint16_t apc_dac;
    } txdpch;
    URfTestCmdRxDpch rxdpch;
    URfTestCmdRSCP rscp;
    URfTestCmdRSCPV3 rscp_v3;
    URfTestCmdAFC afc;
    URfTestCmdAFCV3 afc_v3;
    URfTestCmdTxPaApc m_rTxPaApc;
    struct {
      uint8_t rf_band;
    } m_rGetPwrThr;
    struct {
      uint16_t measure_count;
    } rfTemperature;
    uint16_t m_u2TxPclIndex;
    uint8_t m_u1PwrCtrlMode;
    uint8_t m_u1TableType;
    uint32_t m_rBSIData;
    uint32_t m_rBSIAddr;
    uint32_t m_u4CapId;
    uint8_t is_5mhz;
    uint8_t is_main;
    uint8_t is_PaDrift;
    int32_t m_i4IcsCellPower;
    uint8_t ubin_fdd_mode_init;
    uint8_t m_u1RfBand;
    uint8_t m_u1ILPCStep;
    struct {
      uint16_t rf_band_idx;
      uint16_t power_level_num;
      uint16_t code_word_num;
    } set_mipi_cw_param;
    uint16_t rf_band_idx;
    URfTestCmdGetRxPathLoss getRxPathLossParam;
    struct {
      uint8_t version_number;
      uint8_t is_uplate_to_NVRAM;
    } set_cal_data_command_lp;
    struct {
      uint8_t version_number;
    } get_cal_data_command_lp;

    // The later generations
    URfTestCmdGetCalInfoV3 get_cal_info_v3;
    URfTestCmdGetCalInfoV5 get_cal_info_v5, get_cal_info_v7;
    struct {
      uint8_t cal_band_number;
      uint8_t cal_band[5];
      uint8_t antenna_setting;
      uint8_t step_duration;
    } fhc_v3;
    struct {
      uint8_t cal_band_number;
      uint8_t cal_band[8];
      uint8_t antenna_setting;
      uint8_t step_duration;
    } fhc_v5, fhc_v7;
    URfSetCalDataParam set_cal_data_v3, set_cal_data_v5, set_cal_data_v7;
    URfTestCmdGetCalDataV3 get_cal_data_v3;
    URfTestCmdGetCalDataV5 get_cal_data_v5, get_cal_data_v7;
    URfTestCmdGetRssiV3 get_rssi_v3;
    URfTestCmdGetRssiV5 get_rssi_v5;
    URfTestCmdGetRssiV7 get_rssi_v7;
    URfTestCmdPowerToGainV3 pwr_to_gain_v3;
    URfTestCmdPowerToGainV5 pwr_to_gain_v5;
    URfTestCmdPowerToGainV7 pwr_to_gain_v7;
    URfTestCmdLnaToGainV3 lna_to_gain_v3;
    URfTestCmdLnaToGainV5 lna_to_gain_v5;
    URfTestCmdLnaToGainV7 lna_to_gain_v7;
    URfTestCmdLowPowerCalV3 low_power_cal_v3;
    URfTestCmdTriggerIqDumpV3 trigger_iq_dump_v3;
    struct {
      uint16_t rfeq_set_num;
    } set_rf_eq_v3;
    struct {
      uint8_t band;
    } getTxPowerOffsetv5;
    URfTestCmdSetTxPowerOffsetV5 setTxPowerOffsetv5;
    int8_t adjustPower;
    URfTestCmdTxDPChV7 txdpchv7;
  } param;
};
static_assert(offsetof(FT_URF_TEST_REQ, type) == 8 && offsetof(FT_URF_TEST_REQ, param) == 12);

struct URfSetCalDataResult {
  uint8_t ok;
  uint8_t error_check;
  uint8_t rxm_result_num;
  uint8_t rxd_result_num;
  uint8_t tx_result_num;
  uint8_t rxm_result[8];
  uint8_t rxd_result[8];
  uint8_t tx_result[8];
};

struct URfGetCalDataResult {
  uint8_t ok;
  uint8_t error_check;
  uint8_t rxm_count;
  uint8_t rxd_count;
  uint8_t tx_count;
  uint16_t rxm_offset, rxd_offset, tx_offset;  // each from the start of the block before
};

struct FT_URF_TEST_CNF {
  FT_H header;
  uint8_t type;
  union {
    uint8_t ok;
    URfTestResultRxDpch rx_dpch;
    URfTestResultAFC afc;
    URfTestResultAFCEx afc_ex;
    struct {
      uint32_t m_u4Rfid;
    } rfid;
    struct {
      uint8_t m_u1Result;
    } pwr_dt_step;
    struct {
      uint16_t m_u2Result;
    } pwr_dt_dac;
    struct {
      uint8_t m_u1Result;
    } pwr_dt_default_thr;
    uint32_t bsi_data;
    int16_t m_s2PwrDetResult;
    uint8_t currentLnaMode;
    struct {
      uint8_t ok;
      int8_t m_i1CurGainTableState;
    } replace_gain_table;
    URfTargetCapability m_rTargetCapability;
    uint32_t m_u4MaxCapId;
    URfTestResultRfTemperature rfTemperature;
    VELK_Rf_TemperatureInfo_T rfTemperatureInfo;
    struct {
      uint8_t ok;
      int8_t setup_result;
    } ubinModeSteup;
    URfNsftLinkStatusReport m_rNSFTLinkStatusReport;
    URfNsftBerResult m_rNSFTBERResult;
    URfNsftResetBerResult resetBERResult;
    URfNsftRssiResult rssi_nsft;
    struct {
      uint8_t status;  // 0 for a refusal
      uint16_t power_level_num;
      uint16_t code_word_num;
    } get_mipi_cw_param;
    int8_t nvramAccessResult;  // 0 when it is done
    struct {
      uint8_t ok;
      int8_t error_check;
      uint8_t version_number;
    } calDataProcessResult;

    // The later generations
    struct {
      uint16_t support_band_number;
    } get_cal_info_v3, get_cal_info_v5, get_cal_info_v7;
    struct {
      uint8_t ok;
      uint8_t error_code;
    } fhc_v3, fhc_v5;
    struct {
      uint8_t ok;
      uint8_t band_number;
    } get_fhc_result_v3, get_fhc_result_v5;
    struct {
      uint8_t ok;
      uint8_t error_code;
      uint8_t band_number;
    } get_fhc_result_v7;
    URfSetCalDataResult set_cal_data_v3, set_cal_data_v5, set_cal_data_v7;
    URfGetCalDataResult get_cal_data_v3, get_cal_data_v5, get_cal_data_v7;
    URfTestResultGetRssiV3 get_rssi_v3, get_rssi_v5;
    URfTestResultGetRssiV7 get_rssi_v7;
    URfTestResultPowerToGain pwr_to_gain_v3, pwr_to_gain_v5, pwr_to_gain_v7;
    URfTestResultLnaToGain lna_to_gain_v3, lna_to_gain_v5, lna_to_gain_v7;
    struct {
      uint16_t dump_status;  // 1 when it is done
    } trigger_iq_dump_v3;
    struct {
      uint16_t is_data_ready;  // 1 when they are
      uint16_t data_section_length;
    } get_iq_dump_v3;
    struct {
      uint16_t rfeq_set_status;  // 1 when it is done
    } set_rf_eq_v3;
    URfTestResultGetTxPowerOffsetV5 getTxPowerOffsetv5;
    struct {
      uint8_t ok;
      int16_t current_power;
    } txPowerAdjustv7;
  } param;
};
static_assert(offsetof(FT_URF_TEST_CNF, type) == 8 && offsetof(FT_URF_TEST_CNF, param) == 12);

}  // namespace modem
