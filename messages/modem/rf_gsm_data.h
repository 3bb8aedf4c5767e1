// The data after the messages of the GSM radio, where they aren't a caller's record of their name.
#pragma once

#include "velk/rf_gsm.h"

namespace modem {

// The two tables follow, at these offsets.
struct RfQueryMsCapabilityEx3 {
  uint16_t cap_itm_offset;
  uint16_t fmc_itm_offset;
};

// --- Downlink lists

struct RfAfcDss {
  uint8_t band;
  int16_t arfcn;
  int16_t dac_value[33];
  int16_t gain;
  int16_t repeat_cnt;
  uint8_t capid_cal;
  uint8_t linear_cal;
  int32_t capid_min;
  int32_t capid_max;
};

struct RfPathLossDss {
  uint8_t band;
  int16_t arfcn;
  int16_t gain[6];
  int16_t repeat_cnt;
};

struct RFTestCmdDTS_50P {
  uint8_t afc_cal, pl_cal;
  int8_t sync_sb_num;
  int16_t power;
  RfAfcDss AfcDSS;
  int8_t step_cnt;
  RfPathLossDss PathLossDSS[48];
};

struct RFTestCmdDTS_Lpm_50P {
  uint8_t afc_cal, pl_cal;
  int8_t sync_sb_num;
  int16_t power;
  RfAfcDss AfcDSS;
  int8_t step_cnt;
  RfPathLossDss PathLossDSS[48];
  int16_t lpm_sb_num;
};

struct RFTestCmdDTS_100P {
  uint8_t afc_cal, pl_cal;
  int8_t sync_sb_num;
  int16_t power;
  RfAfcDss AfcDSS;
  int8_t step_cnt;
  RfPathLossDss PathLossDSS[98];
};

struct RFTestCmdDTS_Lpm_100P {
  uint8_t afc_cal, pl_cal;
  int8_t sync_sb_num;
  int16_t power;
  RfAfcDss AfcDSS;
  int8_t step_cnt;
  RfPathLossDss PathLossDSS[98];
  int16_t lpm_sb_num;
};

struct RFTestCmdDTS_Lpm_512P {
  uint8_t afc_cal, pl_cal;
  int8_t sync_sb_num;
  int16_t power;
  RfAfcDss AfcDSS;
  uint16_t step_cnt;
  struct {
    uint8_t band;
    int16_t arfcn;
    int16_t gain[6];
    int16_t repeat_cnt;
    uint8_t gsm_lna_mode;
  } PathLossDSS[510];
  int16_t lpm_sb_num;
};
using RFTestCmdDTS_Lpm_512P_V3 = RFTestCmdDTS_Lpm_512P;

struct RFTestCmdDTS_Lpm_512P_V5 {
  uint8_t afc_cal, pl_cal;
  int8_t sync_sb_num;
  int16_t power;
  RfAfcDss AfcDSS;
  uint16_t step_cnt;
  struct {
    uint8_t band;
    int16_t arfcn;
    int16_t repeat_cnt;
    int16_t dl_power;
    int32_t gsm_lna_mode[2];
  } PathLossDSS[510];
  int16_t lpm_sb_num;
  uint8_t Antenna;
};

struct RfTestResultDTS_50P {
  RfFdtPathLossResult50P PLResult;
  RfFdtAfcResult AfcResult;
  RfFdtState m_rDtsmInfo;
};

struct RfTestResultDTS_Lpm_50P {
  RfFdtPathLossResult50P PLResult;
  RfFdtAfcResult AfcResult;
  RfFdtState m_rDtsmInfo;
  RfFdtLpmResult LpmResult;
};

struct RfTestResultDTS_100P {
  RfFdtPathLossResult100P PLResult;
  RfFdtAfcResult AfcResult;
  RfFdtState m_rDtsmInfo;
};

struct RfTestResultDTS_Lpm_100P {
  RfFdtPathLossResult100P PLResult;
  RfFdtAfcResult AfcResult;
  RfFdtState m_rDtsmInfo;
  RfFdtLpmResult LpmResult;
};

struct RfTestResultDTS_Lpm_512P {
  RfFdtPathLossResult512P PLResult;
  RfFdtAfcResult AfcResult;
  RfFdtState m_rDtsmInfo;
  RfFdtLpmResult LpmResult;
};

struct RFTestResultDTS_Lpm_512P_V5 {
  RfFdtPathLossResultV5 PLResult;
  RfFdtAfcResult AfcResult;
  RfFdtState m_rDtsmInfo;
  RfFdtLpmResult LpmResult;
};

// --- Uplink lists

struct RfApcUss {
  uint8_t band;
  int16_t arfcn;
  int8_t timeslot_per_frame;
  int8_t apc_dac_pcl_sel;
  int16_t apc_dac_pcl_value[4];
  uint8_t pa_vbias_val[4];
  uint8_t is_low_pcl[4];
  uint8_t cs[4];
  int32_t repeat_cnt;
  int16_t afc_dac_value;
  int8_t tsc;
  uint8_t pattern;
  uint16_t pattern_data;
};

struct RfTestCmdUTS_50P {
  int8_t step_cnt;
  int16_t high_apc_dcoffset[5];
  RfApcUss ApcUSS[50];
};

struct RfTestCmdUTS_100P {
  int8_t step_cnt;
  int16_t high_apc_dcoffset[5];
  RfApcUss ApcUSS[100];
};

struct RfTestCmdUTS_512P {
  uint16_t step_cnt;
  int16_t high_apc_dcoffset[5];
  RfApcUss ApcUSS[512];
};

// --- The final test as a list

struct RfTestCmdListModeNSFT {
  RfNsftCommand param[60];
};

struct RfTestCmdListModeNSFTV5 {
  RfNsftCommandV5 param[60];
};

struct RfNsftReportCommon {
  uint16_t status;
};

struct RfNsftSyncResult {
  RfNsftReportCommon common;
  uint16_t retry_counts;
  int16_t new_afc_dac;
  int32_t detected_foe;
};

struct RfNsftTriggerResult {
  RfNsftReportCommon common;
};

struct RfTestResultListModeNSFTParam {
  uint8_t cmd_type[60];
  union {
    RfNsftSyncResult sync;
    RfNsftTriggerResult trigger;
    struct {
      RfNsftReportCommon common;
      uint16_t RX_level;
      uint32_t BER_sum;
      uint32_t BER_frame_count;
    } test;
  } report[60];
};

struct RfTestResultListModeNSFTParamV5 {
  uint8_t cmd_type[60];
  union {
    RfNsftSyncResult sync;
    RfNsftTriggerResult trigger;
    struct {
      RfNsftReportCommon common;
      uint16_t RX_level[2];
      uint32_t BER_sum;
      uint32_t BER_frame_count;
    } test;
  } report[60];
};

}  // namespace modem
