// What the LTE radio answers, in the message or after it, where callers have no such record.
#pragma once

#include "velk/rf_lte.h"

namespace modem {

struct ERfTestCmdGeneralResult {
  uint32_t result;
  uint8_t l1cStatus;  // 0 when all went well
};

struct ERfTestCmd_DefaultCnfParam {
  uint32_t result;
};

struct ERfTestResultPowerDetector {
  int16_t value;
};

struct ERfTestResultTempAuxAdc {
  uint32_t result;
  int32_t auxadc_temp;
};

// Begins the data after an answer about capabilities. Both tables stand behind it.
struct ERfTestResultRfCapability {
  uint32_t rfId;
  uint32_t capability_item_offset;
  uint32_t calibration_item_offset;
};

// --- Settings

// What older targets send in place of ERfTestCmdGetSetTpcSetting.
struct ERfTestCmdGetSetTpcSetting_Bc {
  uint8_t paControlLevel;
  int16_t hysteresisStart0;  // in units of 32
  int16_t hysteresisEnd0;
  int16_t hysteresisStart1;
  int16_t hysteresisEnd1;
  uint8_t paMode[8];
  int16_t pRf[8];
  uint16_t paGain[8];
  uint8_t dc2dcLevel[8];
  uint16_t vBiasDac[8];
  uint8_t vm0[8];
  uint8_t vm1[8];
  uint16_t ulFrequency[21];
  int16_t paGainHigh[8][21];
  int16_t paGainMiddle[8][21];
  int16_t paGainLow[8][21];
  int16_t couplerLossHigh;
  int16_t couplerLossMiddle;
  int16_t couplerLossLow;
  int16_t powerDetectorHigh[21];  // at room temperature
  int16_t powerDetectorMiddle[21];
  int16_t powerDetectorLow[21];
};
static_assert(sizeof(ERfTestCmdGetSetTpcSetting_Bc) == 1272);

struct ERfGetNVRAMInfo {
  ERfNVRAMRecord nvramInfo[255];
};

struct ERfTestCmdPaMipiData {
  ERfPaMipiRoute lte_mipi_tpc_sec_table[27];
};

struct ERfTestCmdEtPaMipiData {
  ERfEtPaMipiRoute lte_et_mipi_tpc_sec_table[27];
};

// A block of the data after a message.
struct ERfTestParamDynamicEntryElm {
  uint16_t count;
  uint16_t offset;
};

struct ERfTestResultGetRxTxSettingCnfParam_T {
  uint32_t result;
  uint16_t get_status;  // 1 when there are settings
  ERfTestParamDynamicEntryElm rx_type1_data;
  ERfTestParamDynamicEntryElm rx_type2_data;
  ERfTestParamDynamicEntryElm tx_type1_data;
};
static_assert(sizeof(ERfTestResultGetRxTxSettingCnfParam_T) == 20);
static_assert(offsetof(ERfTestResultGetRxTxSettingCnfParam_T, rx_type1_data) == 6);

// --- Tables

struct ERfPartialBandPlaces {
  uint32_t ok;
  uint16_t rx_info_num;
  uint16_t rx_info_memory_offset;
  uint16_t tx_info_num;
  uint16_t tx_info_memory_offset;
};

struct ERfTestVarTblInfo {
  uint16_t tbl_offset;
  uint16_t tbl_size;  // bytes
};

// Begins the data with the first generation's table of carriers.
struct ERfCaConfigHead {
  uint32_t support_route_map[4];
  uint32_t ltea_vco_srx_sel;
  ERfTestSupportVcoSrxLnaCfg support_vco_srx_lna_cfg[21];
  ERfTestVarTblInfo ca_comb_tbl;
  ERfTestSupportCaCombTblIdx support_ca_cfg_tbl_idx[21];
  ERfTestVarTblInfo rx_usg_tbl;
  ERfTestSupportRxUsageByBand support_rx_usage_by_band[21];
  ERfTestSupportCaCalDim ca_cal_dim[21];
  ERfTestSupportRxGainModeMask support_rx_gain_mode_mask;
  ERfTestSupportRxGain support_rx_gain_mode_setting;
  ERfTestNccaGbgBypassCheck ncca_gbg_bypass_check_setting;
  uint32_t band_mapping_table[64];  // older targets have none
};
static_assert(offsetof(ERfCaConfigHead, ca_comb_tbl) == 356);
static_assert(offsetof(ERfCaConfigHead, rx_usg_tbl) == 696);
static_assert(offsetof(ERfCaConfigHead, band_mapping_table) == 1224);

struct ERfElnaUnits {
  uint8_t unit_num;
  uint8_t reserved;
  uint16_t unit_size;
  uint32_t memory_offset;
};

struct ERfTestResultExtractElnaInfoV5 {
  ERfElnaUnits t1_elna;
  ERfElnaUnits t2_elna;
};
static_assert(sizeof(ERfTestResultExtractElnaInfoV5) == 16);

// --- Lists

struct ERfTestCmd_StartFhcV3_CnfParam {
  uint32_t status;  // 1 when there are reports
  ERfTestParamDynamicEntryElm rx_type1;
  ERfTestParamDynamicEntryElm rx_type2;
  ERfTestParamDynamicEntryElm tx_type1;
};

struct ERf_NSFT_List_RxTx_Rpt {
  uint8_t band_num;
  ERfNsftBandReport band[8];
};

using DB_ERf_NSFT_List_RxTx_Rpt = ERf_NSFT_List_RxTx_Rpt;

// After a list that only transmits: its powers, or where it failed.
struct ERfNsftResultUlPwr {
  uint16_t index;
  uint16_t p_o_pusch[800];
};

struct ERfNsftResultErrParam {
  uint16_t dlFreq;
  uint8_t bandIndx;
  uint8_t reSyncCnt;
  uint32_t PCI;
  uint32_t vfyRlt;
  uint8_t rxPath0Enbl;
  uint8_t rxPath1Enbl;
  struct {
    uint32_t strt_high;
    uint32_t strt_low;
  } mib_mb_en_strt, mib_rnti_strt;
};

}  // namespace modem
