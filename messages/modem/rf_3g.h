// Tests of the WCDMA radio.
#pragma once

#include "messages/modem/link.h"
#include "velk/rf_3g.h"

namespace modem {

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
  } param;
};
static_assert(offsetof(FT_URF_TEST_REQ, type) == 8 && offsetof(FT_URF_TEST_REQ, param) == 12);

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
  } param;
};
static_assert(offsetof(FT_URF_TEST_CNF, type) == 8 && offsetof(FT_URF_TEST_CNF, param) == 12);

// Data after the messages are the callers' records, but for these.
using URfTestCmdRxGainSweep = URfTestCmdRSSI;
struct UL1TSTResultGetRfCapability {
  uint32_t capability_item_offset;
  uint32_t calibration_item_offset;
};

}  // namespace modem
