// The final test without signalling (NSFT) of the LTE radio. The target finds a cell's downlink,
// and then steps through a list of bands, frequencies and powers on its own.
//
// But for the third generation, a count above its array is sent as it is, with the entries that
// there are.
#ifndef VELK_LTE_NSFT_H
#define VELK_LTE_NSFT_H

#include "velk/types.h"

// The status of layer 1 after a list.
typedef enum ERfNsftStatus VELK_ENUM {
  ERF_NSFT_NO_ERROR = 0,
  ERF_NSFT_CELL_NOT_EXIST = 1,
  ERF_NSFT_DL_SYNC_ERROR = 2,
  ERF_NSFT_MB_MIB_DECODE_ERROR = 3,
  ERF_NSFT_SI_PERIOD_TOO_SHORT = 4,
  ERF_NSFT_SI_PERIOD_ERROR = 5,
  ERF_NSFT_SRV_MEAS_CNT_ERROR = 6,
  ERF_NSFT_DATABASE_INCORRECT = 7,
  ERF_NSFT_CS_VRFY_ERROR = 8,
  ERF_NSFT_SRV_NBR_RX_OVERLAP = 9,
  ERF_NSFT_RX_FSM_STRT_OFFST_ERROR = 10,
  ERF_NSFT_RX_FSM_RX_CID_CNT_ERROR = 11,
  ERF_NSFT_DL_SYNC_DATA_RX_CONFLICT = 12,
  ERF_NSFT_DL_SYNC_CMD_WITH_RX_ERROR = 13,
  ERF_NSFT_CELL_TBL_SET_WAIT_CSR_ROT = 14,
  ERF_NSFT_NRML_MIB_DECODE_ERROR = 15,
  ERF_NSFT_INVALID_CTI_ERROR = 16,
  ERF_NSFT_NO_MATCH_CELL_IN_CS_RLT = 17,
} ERfNsftStatus;

// The powers on a frequency, one by one or as a ramp.
typedef union ERfNsftPowerCommand {
  struct {
    uint8_t pwr_step_num;
    int16_t pwr_step_tx_power[8] VELK_CAPPED_BY(pwr_step_num);
    uint8_t pwr_step_VRB_strt[8] VELK_CAPPED_BY(pwr_step_num);
    uint8_t pwr_step_VRB_len[8] VELK_CAPPED_BY(pwr_step_num);
  } specify_tx_pwr_cmd;  // cmd_type 0
  struct {
    int16_t start_power;
    int16_t pwr_step_value;
    uint8_t pwr_step_num;
    uint8_t pwr_step_VRB_strt_p1;
    uint8_t pwr_step_VRB_len_p1;
    uint8_t pwr_step_VRB_strt_p2;
    uint8_t pwr_step_VRB_len_p2;
    uint8_t step_for_change_tx_VRB;
  } specify_pwr_step_cmd;  // cmd_type 1
} ERfNsftPowerCommand;

// --- Lists that only transmit

typedef struct ERfNsftFrequency {
  uint16_t ul_freq;
  uint8_t ul_bw;
  uint8_t pwr_step_MCS_mode;
  int8_t cmd_type;
  ERfNsftPowerCommand pwr_cmd;
} ERfNsftFrequency;

typedef struct ERfNsftBand {
  uint8_t band_index;
  uint8_t freq_num;
  uint16_t dl_sync_freq;
  ERfNsftFrequency freq_param[13] VELK_CAPPED_BY(freq_num);
} ERfNsftBand;

typedef struct ERf_NSFT_List_Cmd {
  uint8_t phy_cell_id;
  uint8_t fdd_band_start_index;
  uint8_t fdd_band_end_index;
  uint8_t tdd_band_start_index;
  uint8_t tdd_band_end_index;
  uint8_t fdd_to_tdd_switch_time;
  uint8_t fdd_freq_switch_time;
  uint8_t tdd_freq_switch_time;
  uint8_t fdd_band_switch_time;
  uint8_t tdd_band_switch_time;
  uint16_t fdd_dl_sync_time;
  uint16_t tdd_dl_sync_time;
  struct {
    uint8_t fdd_tx_step_width;
    uint8_t tdd_tx_step_width;
    uint8_t band_num;
    ERfNsftBand band_param[10] VELK_CAPPED_BY(band_num);
    int16_t freq_offst;
    int16_t afc_dac;
    uint8_t afc_data_type;
    uint8_t close_loop_disable;
  } txCmd;
} ERf_NSFT_List_Cmd;

// The same with a signal path for each frequency.
typedef struct ERfNsftFrequencyEx {
  uint16_t ul_freq;
  uint8_t ul_bw;
  uint8_t pwr_step_MCS_mode;
  int8_t cmd_type;
  ERfNsftPowerCommand pwr_cmd;
  uint8_t singnal_path;
} ERfNsftFrequencyEx;

typedef struct ERfNsftBandEx {
  uint8_t band_index;
  uint8_t freq_num;
  uint16_t dl_sync_freq;
  ERfNsftFrequencyEx freq_param[13] VELK_CAPPED_BY(freq_num);
} ERfNsftBandEx;

typedef struct ERf_NSFT_List_Ex_Cmd {
  uint8_t phy_cell_id;
  uint8_t fdd_band_start_index;
  uint8_t fdd_band_end_index;
  uint8_t tdd_band_start_index;
  uint8_t tdd_band_end_index;
  uint8_t fdd_to_tdd_switch_time;
  uint8_t fdd_freq_switch_time;
  uint8_t tdd_freq_switch_time;
  uint8_t fdd_band_switch_time;
  uint8_t tdd_band_switch_time;
  uint16_t fdd_dl_sync_time;
  uint16_t tdd_dl_sync_time;
  struct {
    uint8_t fdd_tx_step_width;
    uint8_t tdd_tx_step_width;
    uint8_t band_num;
    ERfNsftBandEx band_param[10] VELK_CAPPED_BY(band_num);
    int16_t freq_offst;
    int16_t afc_dac;
    uint8_t afc_data_type;
    uint8_t close_loop_disable;
  } txCmd;
} ERf_NSFT_List_Ex_Cmd;

// `l1_status` gets one of ERfNsftStatus, also when the result is VELK_FAILED.
VELK_API VELK_RESULT VELK_ERf_Start_TxNsft(const ERf_NSFT_List_Cmd* cmd, uint32_t ms_timeout,
                                           uint32_t* l1_status);
VELK_API VELK_RESULT VELK_ERf_Start_TxNsft_r(int handle, const ERf_NSFT_List_Cmd* cmd,
                                             uint32_t ms_timeout, uint32_t* l1_status);
VELK_API VELK_RESULT VELK_ERf_Start_TxNsftWithSignalPath(const ERf_NSFT_List_Ex_Cmd* cmd,
                                                         uint32_t ms_timeout, uint32_t* l1_status);
VELK_API VELK_RESULT VELK_ERf_Start_TxNsftWithSignalPath_r(int handle,
                                                           const ERf_NSFT_List_Ex_Cmd* cmd,
                                                           uint32_t ms_timeout,
                                                           uint32_t* l1_status);

// --- Lists that also receive

typedef struct ERfNsftTxRoute {
  uint16_t tx_route_idx;
  uint16_t routePathSel;
} ERfNsftTxRoute;

typedef struct ERfNsftSignal {
  uint16_t ul_freq;
  uint16_t dl_freq;
  uint8_t ul_bw;
  uint8_t pwr_step_MCS_mode;
  int8_t cmd_type;
  ERfNsftPowerCommand pwr_cmd;
} ERfNsftSignal;

typedef struct ERfNsftRxTxFrequency {
  uint16_t tx_route_num;
  ERfNsftTxRoute tx_route_path_info[8];
  uint16_t rx_route_num;
  uint16_t rx_route_idx[8];
  uint16_t rx_step_num;
  uint16_t rx_step_width[5];
  ERfNsftSignal rxtx_freq_param;
} ERfNsftRxTxFrequency;

typedef struct ERfNsftRxTxBand {
  uint8_t band_index;
  uint16_t dl_sync_freq;
  uint8_t freq_num;
  ERfNsftRxTxFrequency freq_param[8] VELK_CAPPED_BY(freq_num);
} ERfNsftRxTxBand;

typedef struct ERf_NSFT_List_RxTx_Cmd {
  uint8_t op_mode;  // only with 1 is there a report
  uint8_t phy_cell_id;
  uint8_t fdd_band_start_index;
  uint8_t fdd_band_end_index;
  uint8_t tdd_band_start_index;
  uint8_t tdd_band_end_index;
  uint8_t fdd_to_tdd_switch_time;
  uint8_t fdd_freq_switch_time;
  uint8_t tdd_freq_switch_time;
  uint8_t fdd_band_switch_time;
  uint8_t tdd_band_switch_time;
  uint16_t fdd_dl_sync_time;
  uint16_t tdd_dl_sync_time;
  struct {
    uint8_t fdd_tx_step_width;
    uint8_t tdd_tx_step_width;
    uint16_t freq_offst;
    uint16_t afc_dac;
    uint8_t afc_data_type;
    uint8_t close_loop_disable;
    uint8_t band_num;
    ERfNsftRxTxBand band_param[8] VELK_CAPPED_BY(band_num);
  } rxtxCmd;
} ERf_NSFT_List_RxTx_Cmd;

typedef struct ERfNsftRxTxFrequencyV3 {
  uint16_t tx_route_num;
  ERfNsftTxRoute tx_route_path_info[8] VELK_COUNTED_BY(tx_route_num);
  uint16_t rx_route_num;
  uint16_t rx_route_id[8] VELK_COUNTED_BY(rx_route_num);
  uint16_t rx_step_num;
  uint16_t rx_step_width[5] VELK_COUNTED_BY(rx_step_num);
  ERfNsftSignal rxtx_freq_param;
} ERfNsftRxTxFrequencyV3;

typedef struct ERfNsftRxTxBandV3 {
  uint8_t band_index;
  uint16_t dl_sync_freq;
  uint8_t freq_num;
  ERfNsftRxTxFrequencyV3 freq_param[8] VELK_COUNTED_BY(freq_num);
} ERfNsftRxTxBandV3;

typedef struct ERf_NSFT_List_RxTx_V3_Cmd {
  uint8_t op_mode;
  uint8_t phy_cell_id;
  struct {
    uint8_t fdd_band_start_index;
    uint8_t fdd_band_end_index;
    uint8_t tdd_band_start_index;
    uint8_t tdd_band_end_index;
    uint16_t fdd_dl_sync_time;
    uint16_t tdd_dl_sync_time;
    uint8_t fdd_to_tdd_switch_time;
    uint8_t fdd_freq_switch_time;
    uint8_t tdd_freq_switch_time;
    uint8_t fdd_band_switch_time;
    uint8_t tdd_band_switch_time;
    uint8_t fdd_tx_step_width;
    uint8_t tdd_tx_step_width;
    uint8_t reserved;  // amprEnbl for one generation of targets
  } schdlSetting;
  struct {
    int16_t freq_offst;
    uint8_t close_loop_disable;
    uint8_t band_num;
    ERfNsftRxTxBandV3 band_param[8] VELK_COUNTED_BY(band_num);
  } rxtxCmd;
} ERf_NSFT_List_RxTx_V3_Cmd;

typedef struct ERfNsftStepReport {
  int16_t rssiPath0;
  int16_t rssiPath1;
  int16_t rsrpPath0;
  int16_t rsrpPath1;
  int16_t rsrqPath0;
  int16_t rsrqPath1;
  uint16_t crcOK_cnt;
  uint16_t crcNG_cnt;
} ERfNsftStepReport;

typedef struct ERfNsftRouteReport {
  uint8_t route_idx;
  uint8_t rx_step_num;
  ERfNsftStepReport rx_step[5] VELK_CAPPED_BY(rx_step_num);
} ERfNsftRouteReport;

typedef struct ERfNsftFrequencyReport {
  uint8_t freq_idx;
  uint8_t rx_route_num;
  ERfNsftRouteReport rx_route[8] VELK_CAPPED_BY(rx_route_num);
} ERfNsftFrequencyReport;

typedef struct ERfNsftBandReport {
  uint8_t band_idx;
  uint8_t freq_num;
  ERfNsftFrequencyReport freq[8] VELK_CAPPED_BY(freq_num);
} ERfNsftBandReport;

// Where layer 1 gave up.
typedef struct ERfNsftV2ResultErrParam {
  uint16_t bandIndex;
  uint16_t dlFreq;
  uint16_t ulFreq;
  uint16_t pci;
  uint8_t reSyncCnt;
  uint8_t rxPath0Enbl;
  uint8_t rxPath1Enbl;
} ERfNsftV2ResultErrParam;

typedef struct ERf_NSFT_List_RxTx_Rpt {
  uint32_t l1cStatus VELK_UNUSED;  // one of ERfNsftStatus
  uint8_t band_num;
  ERfNsftBandReport band[8] VELK_CAPPED_BY(band_num);
  ERfNsftV2ResultErrParam err_param VELK_UNUSED;
} ERf_NSFT_List_RxTx_Rpt;

// These succeed also when layer 1 failed: look at l1cStatus. The first fills err_param then, and no
// bands.
VELK_API VELK_RESULT VELK_ERf_Start_TrxNsft(const ERf_NSFT_List_RxTx_Cmd* cmd, uint32_t ms_timeout,
                                            ERf_NSFT_List_RxTx_Rpt* report);
VELK_API VELK_RESULT VELK_ERf_Start_TrxNsft_r(int handle, const ERf_NSFT_List_RxTx_Cmd* cmd,
                                              uint32_t ms_timeout, ERf_NSFT_List_RxTx_Rpt* report);
// The report's counts are the target's, also above their arrays; what they don't count stays as it
// was. VELK_COMMUNICATION_ERROR when no answer comes, for whatever reason. The second function is
// for targets that take only the bands in use.
VELK_API VELK_RESULT VELK_ERf_Start_TrxNsftV3(const ERf_NSFT_List_RxTx_V3_Cmd* cmd,
                                              uint32_t ms_timeout, ERf_NSFT_List_RxTx_Rpt* report);
VELK_API VELK_RESULT VELK_ERf_Start_TrxNsftV3_r(int handle, const ERf_NSFT_List_RxTx_V3_Cmd* cmd,
                                                uint32_t ms_timeout,
                                                ERf_NSFT_List_RxTx_Rpt* report);
VELK_API VELK_RESULT VELK_ERf_Start_TrxNsftV3_Ex(const ERf_NSFT_List_RxTx_V3_Cmd* cmd,
                                                 uint32_t ms_timeout,
                                                 ERf_NSFT_List_RxTx_Rpt* report);
VELK_API VELK_RESULT VELK_ERf_Start_TrxNsftV3_Ex_r(int handle, const ERf_NSFT_List_RxTx_V3_Cmd* cmd,
                                                   uint32_t ms_timeout,
                                                   ERf_NSFT_List_RxTx_Rpt* report);

// --- Settings for the lists

typedef struct ERfTestCmdSetTxPowerOffsetAdjustmentReq {
  uint16_t band;
  int16_t powerOffset;
  bool updateToNvram;
} ERfTestCmdSetTxPowerOffsetAdjustmentReq;

typedef struct ERfTestCmdGetTxPowerOffsetAdjustmentReq {
  uint16_t band;
} ERfTestCmdGetTxPowerOffsetAdjustmentReq;

typedef struct ERfTestCmdGetTxPowerOffsetAdjustmentCnf {
  uint16_t band;
  int16_t powerOffset;
} ERfTestCmdGetTxPowerOffsetAdjustmentCnf;

typedef struct ERfTestCmd_NsftRouteSwitchTime_ReqParam {
  uint8_t fdd_band_switch_time;
  uint8_t tdd_band_switch_time;
} ERfTestCmd_NsftRouteSwitchTime_ReqParam;

VELK_API VELK_RESULT VELK_ERf_SetNsftTxPowerOffset(
    uint32_t ms_timeout, const ERfTestCmdSetTxPowerOffsetAdjustmentReq* req);
VELK_API VELK_RESULT VELK_ERf_SetNsftTxPowerOffset_r(
    int handle, uint32_t ms_timeout, const ERfTestCmdSetTxPowerOffsetAdjustmentReq* req);
VELK_API VELK_RESULT VELK_ERf_GetNsftTxPowerOffset(
    uint32_t ms_timeout, const ERfTestCmdGetTxPowerOffsetAdjustmentReq* req,
    ERfTestCmdGetTxPowerOffsetAdjustmentCnf* cnf);
VELK_API VELK_RESULT VELK_ERf_GetNsftTxPowerOffset_r(
    int handle, uint32_t ms_timeout, const ERfTestCmdGetTxPowerOffsetAdjustmentReq* req,
    ERfTestCmdGetTxPowerOffsetAdjustmentCnf* cnf);
// Any answer is a success.
VELK_API VELK_RESULT VELK_ERf_SetListModeRouteSwitchTime_r(
    int handle, uint32_t ms_timeout, const ERfTestCmd_NsftRouteSwitchTime_ReqParam* req);

#endif
