// The messages of the GSM radio and those that the radios share, of a target that lays them out
// otherwise than the library's own database.
#pragma once

#include "messages/modem/link.h"
#include "messages/modem/rf_mmrf_et.h"
#include "velk/mmrf/dpd_pa.h"
#include "velk/mmrf/dpd_pa_v3.h"
#include "velk/mmrf/trx.h"

namespace target {

struct FT_REG_READ {
  modem::FT_H header;
  uint32_t addr;
};

struct FT_REG_READ_CNF {
  modem::FT_H header;
  uint8_t status, value;
};

enum FrequencyBand { FrequencyBand850 = 20, FrequencyBand900 = 30 };
enum CodingScheme { CodingSchemeNone = 99, CodingSchemeCS2 = 42, CodingSchemeMCS9 = 59 };
enum APCTxPattern {
  NB_TX_RANDOM_WITH_SYNC_SEQ = 70,
  NB_TX_RANDOM_WITH_TSC,
  NB_TX_FIXED_ALL_ZEROS_WITH_TSC,
};
enum ContTxPattern { CONT_TX_ALL_ZEROS = 80, CONT_TX_PATTERN_WITHOUT_TSC };

// Of each command little more than its enumerations.
struct FT_RF_TEST_REQ {
  modem::FT_H header;
  uint8_t type;
  union {
    uint32_t words[5];
    struct {
      uint32_t band, epsk_cs;
    } NSFT_start;
    struct {
      uint32_t burstTypeNB;
    } nbTx;
    struct {
      uint32_t pattern, cs[4];
    } msTxEx;
    struct {
      uint32_t pattern;
    } contTx, contTxEx;
    struct {
      uint32_t band;
    } setTpo;
  } param;
};

struct FT_RF_TEST_CNF {
  modem::FT_H header;
  uint8_t type;
  union {
    uint32_t ok;
    struct {
      uint32_t ok;
    } calibration_32k, BBTxCfg4;
  } param;
};

// An older radio with one receiver, whose power control knows fewer frames, and less of each.
struct FT_URF_TEST_REQ {
  modem::FT_H header;
  uint8_t type;
  union {
    struct {
      uint16_t tx_offset;
      uint8_t tx_count;
    } set_cal_data_v3;
  } param;
};
struct FT_URF_TEST_CNF {
  modem::FT_H header;
  uint8_t type;
  union {
    uint32_t ok;
    struct {
      uint8_t ok;
    } set_cal_data_v3;
  } param;
};
struct URfPathlossV3 {
  uint8_t band;
};
struct URfTestTXDataItem {
  uint8_t band;
};
struct URfTestTxCalDataV3PeerBuffer {
  URfTestTXDataItem tx_cal_data[2];
};
struct UL1D_RF_HWTPC_CONFIG_REQ_T {
  struct {
    uint8_t beta_c;
  } frame_info[2];
};

struct MMRfTestCmdWcdmaAptRefChannelOneBand {
  int32_t tpc_wanted_p_offset;
  uint32_t apt_ref_channel;
  uint8_t rf_band;
};

struct MMRfTestResultGetWcdmaDpdPaAndDpdFacCalAllOneBand {
  uint32_t version;
  MMRfDpdLutsV2 dpd_peer;
  MMRfWcdmaDpdTpcV2 dpdtpc_peer;
};

struct URfTestCmdSetDpdPaAndDpdFacCalAllOneBandV3 {
  struct {
    MMRfDpdPmLutV3 pm_lut_subband[15];
    MMRfDpdAmLutV3 am_lut_subband[15];
    int32_t dpdImplicitArray[240];
  } dpd_peer;
  MMRfWcdmaDpdTpcV3 dpdtpc_peer;
};

struct ERfTestCmdSetDpdPaAndDpdFacCalAllOneRouteV3 {
  uint8_t longer[sizeof(::ERfTestCmdSetDpdPaAndDpdFacCalAllOneRouteV3) + 8];
};

struct ERfTestEtOneRouteAllDataV5 {
  ERfEtControlDataV5 control_data;
  ERfEtLabGainIndexV5 labk_gain_idx;
  ERfEtLabResultV5 labk_result;
  ERfEtCalResultV5 cal_result;
  uint32_t EtCalDoneFlag, path_select, comp_route, band;
};

struct MMRfTestCmdSetRfSelfKV2_Pdu {
  uint8_t data_buffer[61444];
};

struct DpdTable {
  uint32_t signal_path, am_pm_param_type, rf_band_idx;
  uint8_t rat_idx;
};
struct DpdTableReport {
  DpdTable dpd_set_get_dim;
  uint32_t dpd_error_code;
  uint8_t dpd_status;
};
struct MMRfTestDPDPMLutPerBand {
  struct {
    int32_t lut[8][32];
  } pm_lut[15];
};
struct MMRfTestDPDFacIO {
  uint8_t longer[15400];
};
struct MMRfTestDPDFacParamToolSet {
  uint32_t version, dpd_subband_freq[15];
};

struct MMRfTestCmdSetLteDpdPathDelaySearchRouteInfoV2 {
  int32_t dpd_tr[15][6];
  uint32_t subband_freq[15], path_select, comp_route, rf_band;
};
struct MMRfTestCmdSetLteDpdPathDelaySearchInfoPeerV2 {
  MMRfTestCmdSetLteDpdPathDelaySearchRouteInfoV2 route_info[210];
};
struct MMRfTestResultGetLteDpdPathDelaySearchRptPeerV2 {
  uint32_t version;
  struct {
    int32_t dpd_tr[15][6];
    uint8_t path_select, comp_route, rf_band;
  } route_info[260];
};

struct MMRfTestCmdGetTasStateCfgV5CnfPdu {
  struct {
    uint32_t toggled_state_list[64], valid_state_list[64], toggled_state_num, valid_state_num;
    uint8_t cal_default_state, band;
  } tas_state_cfg[32];
};

struct ERfTestCmdStartEtFacCalReqPeerOneRouteV3 {
  uint32_t path_select, comp_route, band;
  int32_t ETK_algorithm, step2_define_cal_dly[2][3];
  uint16_t step2_define_cal_cbw[8], duration_dlyK, Ite_num, duration_of_gainK;
  int16_t cca_poutgain[8], GrpDelayoffset_0[8][36], Tx_gain_idx[8], GainComp_dB_0[8];
};

struct ERfTestResultGetEtPathDelayCheckResultCnfPeerV3 {
  uint32_t SubbandFreq[85][8];
  uint8_t path_select[85], Route[85], Band[85], SwOptMode[85];
};

struct RouteEntry {
  uint32_t raw_data_offset, route_count;
};

struct HoppingEntry {
  uint32_t raw_data_offset;
  uint16_t blk_cnt_by_route[100];
  uint32_t route_cnt;
};

struct MMRfTestCmd_En_TrxRouteCalculatorCnf {
  char status_msg[64];
  uint32_t status;
};

struct MMRfTestCmd_En_TrxRouteCalculatorCnfPeerBuf {
  struct {
    uint8_t port[2][16], srx;
    uint16_t FE_route, comp_route;
  } rx_route_info[6][2];
  struct {
    uint8_t port[16], stx;
    uint16_t FE_route, comp_route;
  } tx_route_info[4];
};

struct MMRfTestCmd_EnGetTrxSetting_ReqPdu {
  MMTST_RX_T1_GET_DATA_INFO_BY_ROUTE_T rx_t1[55];
  MMTST_RX_T2_GET_DATA_INFO_BY_ROUTE_T rx_t2[3];
  MMTST_TX_GET_DATA_INFO_BY_ROUTE_T tx[135];
};

struct MMRfTestCmd_EnQueryTrxRouteHwSettingV7 {
  uint32_t tx_access_route_num, rx_t2_access_route_num, rx_t1_access_route_num, rat;
  struct {
    uint32_t agg_bw_khz, route_idx;
  } tx_route_idx[2];
  uint32_t rx_t2_route_idx[2], rx_t1_route_idx[2];
};

struct MMTST_QUERY_RX_T1_ROUTE_INFO_T {
  uint32_t mimo_comp_route_pair[5], mimo_pair_route_num, srx, fe_route_idx, ant_mask;
  uint8_t port[2][16];
};
struct MMTST_QUERY_RX_T2_ROUTE_INFO_T {
  uint32_t mimo_comp_route_pair[5], mimo_pair_route_num, srx[2], fe_route_idx, ant_mask;
  uint8_t port[2][16];
};
struct MMTST_QUERY_TX_ROUTE_INFO_T {
  uint32_t mimo_comp_route_pair[5], mimo_pair_route_num, stx, fe_route_idx, ant_mask;
  uint8_t port[16];
};

struct MMRfTestResult_EN_TrxBlkInfoByRouteV7 {
  uint16_t tx_comp_route_used, rx_t2_comp_route_used, rx_t1_comp_route_used;
  uint8_t tables[2400];
};

struct MMTST_TX_POWER_OFFSET_REQ_T {
  uint32_t ulFrequency, rat;
};
struct MMRfTestCmd_En_Query_ATC_ReqParam {
  uint32_t is_rx;
  uint32_t reserved[2];
};

// Each with a member that has moved.
struct MMRfShareRouteInfo {
  uint16_t nr_index, band;
};
struct NL1TSTCmd_GetTxRouteElement {
  uint16_t tx_route, rx_route;
};
struct MMTST_DPD_PA_BIAS_CANDIDATE_V8_T {
  uint16_t group, pa_candidate_idx;
};
struct MMTST_DUPLEX_MODE_INFO_T {
  uint16_t duplex_mode, band;
};
struct MMTST_VELK_SET_GET_TX_CARKIT_IND_T {
  uint8_t bw_idx, carkit_idx;
};
struct MMTST_MULTI_CPL_TPC_FOR_BLK_T {
  uint16_t calroomtempidx, bandindex;
};
struct MMTST_VELK_RX_CARKIT_CALDATA_T {
  uint32_t subband_frequency[16];
  uint16_t band_index;
};
union MMET_EtCapability_V7_PeerInfo {
  struct {
    uint32_t et_info, total_route_num;
  } mm_peer_info;
};

struct FT_MMRF_TEST_REQ {
  modem::FT_H header;
  uint32_t type;
  union {
    struct {
      uint8_t CapId;
      int32_t cload_freq_offset;
      uint32_t SlopeInv;
      uint32_t AfcDac;
    } setAfcSettingV2, setAfcSettingV3;  // the second without aac
    struct {
      union {
        struct {
          uint32_t num_of_band, cal_rf_band[5];
        } wcdma_dpd_req;
      } mm_dpd_info;
      uint32_t rat_idx;
    } startDpdPaAndDpdFacCal;
    MMRfTestCmdGetDpdPaAndDpdFacCalAllReq getDpdPaAndDpdFacCalAll;
    MMRfTestCmdGetDpdPaAndDpdFacCalAllReqV3 getDpdPaAndDpdFacCalAllV3;
    modem::MMRfEtGetReqV5 getEtCalResultV5;
    modem::MMRfEtSetReq setEtCalResultV5;
    DpdTable dpd_fac_set_get_dim;
    struct {
      struct {
        struct {
          uint32_t route_num;
        } lte_dpd_delay_req;
      } mm_dpd_delay_req;
      uint32_t rat_idx;
    } set_dpd_delay_req;
    struct {
      struct {
        struct {
          struct {
            uint32_t path_select, comp_route;
          } route_info[260];
          uint32_t route_num;
        } lte_dpd_delay_req;
      } mm_dpd_delay_req;
      uint32_t rat_idx;
    } get_dpd_delay_req;
    struct {
      uint32_t rat_idx;
    } getTasStateCfg;
    struct {
      uint16_t rat_idx;
      MMRfDpdWriteInfoV5 mm_dpd_info;
    } setDpdPaAndDpdFacCalAllV5;
    struct {
      uint16_t rat_idx, self_k_stage, total_item_cnt, item_index[16], item_size[16], mem_offset[16];
    } setRfSelfKparamV2;
    struct {
      union {
        struct {
          uint32_t cmd_set_done, route_num;
          uint8_t cal_band[25];
        } lte_start_info;
      } start_info;
      uint32_t rat_idx;
    } startEtFacCalV3;
    struct {
      uint32_t rat_idx;
    } getEtPathDelayCheckResultV3;
    struct {
      uint32_t tx_bw[4], tx_band[4], tx_freq[4], tx_cc_num;
      uint32_t rx_mimo_layer[6], rx_bw[6], rx_band[6], rx_freq[6], rx_cc_num, rat;
    } en_trxRouteCalculatorV7;
    struct {
      RouteEntry tx_entry, rx_t2_entry, rx_t1_entry;
      uint32_t last_cal_data, rat;
    } en_setTRxSettingV7;
    struct {
      uint32_t tx_access_route_num, rx_t2_access_route_num, rx_t1_access_route_num, rat;
    } en_getTrxSettingV7;
    struct {
      HoppingEntry rx_gbg_2x_data, rx_sc_2x_data, tx_data;
      uint32_t rx_instrument_meas_start_offset, tx_rx_switch_time, switch_time, rat;
    } en_startFHCV7;
    uint16_t rat;
  } param;
};

struct FT_MMRF_TEST_CNF {
  modem::FT_H header;
  uint32_t type;
  uint32_t result;
  union {
    struct {
      uint8_t CapId;
      int16_t cload_freq_offset;
      int32_t SlopeInv;
      uint32_t AfcDac;
    } getAfcSettingV2, getAfcSettingV3;
    MMRfTestResultStartDpdPaAndDpdFacCalCnf startDpdPaAndDpdFacCal;
    DpdTableReport dpd_set_fac_rpt, dpd_get_fac_rpt;
    struct {
      struct {
        struct {
          uint8_t route_status[210], coarse_status;
          uint32_t route_num;
        } lte_dpd_delay_cnf;
      } mm_dpd_delay_cnf;
      uint32_t rat_idx;
    } set_dpd_delay_cnf;
    struct {
      struct {
        struct {
          uint32_t get_status, route_num;
        } lte_dpd_delay_cnf;
      } mm_dpd_delay_cnf;
      uint32_t rat_idx;
    } get_dpd_delay_cnf;
    struct {
      uint32_t band_cnt;
    } getUtasStateCfg;
    struct {
      union {
        struct {
          uint8_t get_status;
          uint32_t num_of_band;
        } wcdma_dpd_cnf;
        struct {
          uint8_t get_status;
          uint32_t num_of_route_and_ps;
        } lte_dpd_cnf;
      } mm_dpd_cnf;
      uint8_t rat_idx;
    } getDpdPaAndDpdFacCalAll, getDpdPaAndDpdFacCalAllV3;
    modem::MMRfEtGetCnfV5 getEtCalResultV5;
    struct {
      union {
        struct {
          uint8_t subband, route, band, status;
        } lte_et_error_msg;
      } et_error_msg;
      uint32_t et_rat_idx;
    } startEtFacCalV3;
    struct {
      union {
        uint8_t lte_et_path_delay_check_status;
      } et_path_delay_check_status;
      uint32_t rat_idx;
    } getEtPathDelayCheckResultV3;
    MMRfTestCmd_En_TrxRouteCalculatorCnf en_trxRouteCalculatorV7;
    struct {
      RouteEntry tx_entry, rx_t2_entry, rx_t1_entry;
    } en_queryTRxHwSettingV7;
    struct {
      HoppingEntry rx_gbg_2x_data, rx_sc_2x_data, tx_data;
      uint32_t status;
    } en_startFHCV7;
  } param;
};

}  // namespace target
