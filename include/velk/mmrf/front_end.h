// The front end: the switch of the transmit antenna (TAS), average power tracking (APT), and the
// components on the MIPI bus.
#ifndef VELK_MMRF_FRONT_END_H
#define VELK_MMRF_FRONT_END_H

#include "velk/mmrf/radios.h"

// --- TAS

typedef struct MMRfTestCmdCfgTas {
  uint16_t rat_idx;
  uint8_t tas_cfg;
} MMRfTestCmdCfgTas;

typedef struct MMRfTestResultCfgTas {
  uint16_t rat_idx;
} MMRfTestResultCfgTas;

typedef struct MMRfTestCmdFGetTasStateCfg {
  uint16_t rat_idx;
} MMRfTestCmdFGetTasStateCfg;

typedef struct MMRfTasStateOfBand {
  uint16_t band;
  uint16_t tas_state_up_bound;
  uint16_t tas_state_bitmap;
} MMRfTasStateOfBand;

typedef struct MMRfTestResultGetTasStateCfg {
  uint16_t rat_idx;
  uint16_t tas_ver;
  uint16_t band_cnt;  // the target's, which may be above 32
  MMRfTasStateOfBand tas_state_cfg[32] VELK_UNUSED;
} MMRfTestResultGetTasStateCfg;

typedef struct MMRfTestCmdTasStateConfigV5_Entry_T {
  uint16_t band;
  uint16_t cal_default_state;
  uint8_t valid_state_num;
  uint8_t toggled_state_num;
  uint16_t valid_state_list[64] VELK_CAPPED_BY(valid_state_num);
  uint16_t toggled_state_list[64] VELK_CAPPED_BY(toggled_state_num);
} MMRfTestCmdTasStateConfigV5_Entry_T;

typedef struct MMRfTestCmdGetTasStateCfgV5Cnf {
  uint16_t band_cnt;  // the target's, which may be above 32
  MMRfTestCmdTasStateConfigV5_Entry_T tas_state_cfg[32] VELK_UNUSED;
} MMRfTestCmdGetTasStateCfgV5Cnf;

VELK_API VELK_RESULT VELK_MMRf_ForceTasSwitch(uint32_t ms_timeout, const MMRfTestCmdCfgTas* req,
                                              MMRfTestResultCfgTas* cnf);
VELK_API VELK_RESULT VELK_MMRf_ForceTasSwitch_r(int handle, uint32_t ms_timeout,
                                                const MMRfTestCmdCfgTas* req,
                                                MMRfTestResultCfgTas* cnf);
VELK_API VELK_RESULT VELK_MMRf_GetTasStateCfg(uint32_t ms_timeout,
                                              const MMRfTestCmdFGetTasStateCfg* req,
                                              MMRfTestResultGetTasStateCfg* cnf);
VELK_API VELK_RESULT VELK_MMRf_GetTasStateCfg_r(int handle, uint32_t ms_timeout,
                                                const MMRfTestCmdFGetTasStateCfg* req,
                                                MMRfTestResultGetTasStateCfg* cnf);
VELK_API VELK_RESULT VELK_MMRf_GetUtasStateCfg(uint32_t ms_timeout,
                                               const MMRfTestCmdFGetTasStateCfg* req,
                                               MMRfTestCmdGetTasStateCfgV5Cnf* cnf);
VELK_API VELK_RESULT VELK_MMRf_GetUtasStateCfg_r(int handle, uint32_t ms_timeout,
                                                 const MMRfTestCmdFGetTasStateCfg* req,
                                                 MMRfTestCmdGetTasStateCfgV5Cnf* cnf);

// --- APT. The statuses are for the caller to look at.

typedef struct MMRfTestCmdForceTradCalIntoAptModeReq {
  uint16_t rat_idx;
  uint32_t exe_status;
} MMRfTestCmdForceTradCalIntoAptModeReq;

typedef struct MMRfTestResultForceTradCalIntoAptModeCnf {
  uint16_t rat_idx;
  uint32_t cmd_status;
} MMRfTestResultForceTradCalIntoAptModeCnf;

typedef enum MMRfTestCmdPaOctMode VELK_ENUM {
  MMRF_PA_OCT_MODE_0 = 0,
  MMRF_PA_OCT_MODE_1 = 1,
  MMRF_PA_OCT_MODE_2 = 2,
  MMRF_PA_OCT_MODE_3 = 3,
  MMRF_PA_OCT_MODE_4 = 4,
  MMRF_PA_OCT_MODE_5 = 5,
  MMRF_PA_OCT_MODE_6 = 6,
  MMRF_PA_OCT_MODE_7 = 7,
  MMRF_PA_OCT_MODE_CNT = 8,
} MMRfTestCmdPaOctMode;

typedef struct MMRfVbiasMipiInfo {
  uint16_t address VELK_UNUSED;  // isn't sent
  uint16_t data;
} MMRfVbiasMipiInfo;

typedef struct MMRfTestCmdSetAptPaSettingV2 {
  uint16_t rat_idx;  // of LTE; any other gives VELK_FAILED
  uint16_t reserved VELK_UNUSED;
  uint16_t fe_route;
  uint16_t control_bitmap;
  uint8_t dc2dc;
  uint8_t path_select;
  MMRfTestCmdPaOctMode pa_mode;
  MMRfVbiasMipiInfo vbias_mipi_info[3];
} MMRfTestCmdSetAptPaSettingV2;

typedef struct MMRfTestResultSetAptPaSettingV2 {
  uint16_t rat_idx;
  uint16_t reserved VELK_UNUSED;
  uint16_t comp_route[2];
  uint16_t set_status;
  uint16_t reserved2 VELK_UNUSED;
} MMRfTestResultSetAptPaSettingV2;

VELK_API VELK_RESULT VELK_MMRf_ForceTradCalIntoAptMode(
    uint32_t ms_timeout, const MMRfTestCmdForceTradCalIntoAptModeReq* req,
    MMRfTestResultForceTradCalIntoAptModeCnf* cnf);
VELK_API VELK_RESULT VELK_MMRf_ForceTradCalIntoAptMode_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmdForceTradCalIntoAptModeReq* req,
    MMRfTestResultForceTradCalIntoAptModeCnf* cnf);
VELK_API VELK_RESULT VELK_MMRf_SetAptPaSettingV2(uint32_t ms_timeout,
                                                 const MMRfTestCmdSetAptPaSettingV2* req,
                                                 MMRfTestResultSetAptPaSettingV2* cnf);
VELK_API VELK_RESULT VELK_MMRf_SetAptPaSettingV2_r(int handle, uint32_t ms_timeout,
                                                   const MMRfTestCmdSetAptPaSettingV2* req,
                                                   MMRfTestResultSetAptPaSettingV2* cnf);

// --- Which MIPI components are there. The results of the check are for the caller to look at.

typedef struct MMTST_CheckMipiComponentResult {
  uint32_t mipi_elm_type;
  uint32_t mipi_port;
  uint32_t unique_slave_id;
  uint32_t manufacturer_id;
  uint32_t product_id;
  uint32_t check_result;
} MMTST_CheckMipiComponentResult;

typedef struct MMRfTestResultCheckMipiComponent {
  uint32_t entry_count;  // the target's, which may be above 10
  uint32_t overall_check_result;
  MMTST_CheckMipiComponentResult mipi[10] VELK_UNUSED;
} MMRfTestResultCheckMipiComponent;

VELK_API VELK_RESULT VELK_MMRf_CheckMipiComponent(uint32_t ms_timeout,
                                                  MMRfTestResultCheckMipiComponent* cnf);
VELK_API VELK_RESULT VELK_MMRf_CheckMipiComponent_r(int handle, uint32_t ms_timeout,
                                                    MMRfTestResultCheckMipiComponent* cnf);

// --- One register of a MIPI component

typedef struct MMRfTestCmdGetMipiDataReq {
  uint8_t port_sel;
  uint8_t rw_type;
  uint8_t usid;   // slave id of the component
  uint16_t addr;  // of the register
} MMRfTestCmdGetMipiDataReq;

typedef struct MMRfMipiCodeWord {
  uint8_t port_sel;
  uint8_t rw_type;
  uint8_t usid;
  uint16_t addr;
  uint32_t data1;
  uint32_t data2;
  uint32_t wait_us;
} MMRfMipiCodeWord;

// Only the first entry is written or read.
typedef struct MMRfTestCmdSetMipiDataReq {
  MMRfMipiCodeWord mipi_ctrl[64];
} MMRfTestCmdSetMipiDataReq;

VELK_API VELK_RESULT VELK_MMRf_SetMipiData(uint32_t ms_timeout,
                                           const MMRfTestCmdSetMipiDataReq* req);
VELK_API VELK_RESULT VELK_MMRf_SetMipiData_r(int handle, uint32_t ms_timeout,
                                             const MMRfTestCmdSetMipiDataReq* req);
VELK_API VELK_RESULT VELK_MMRf_GetMipiData(uint32_t ms_timeout,
                                           const MMRfTestCmdGetMipiDataReq* req,
                                           MMRfTestCmdSetMipiDataReq* cnf);
VELK_API VELK_RESULT VELK_MMRf_GetMipiData_r(int handle, uint32_t ms_timeout,
                                             const MMRfTestCmdGetMipiDataReq* req,
                                             MMRfTestCmdSetMipiDataReq* cnf);

// --- Up to 64 of them, V7

typedef struct MMRfMipiCodeWordV7 {
  uint8_t port_sel;
  uint8_t seq_type;
  uint8_t bc;
  uint8_t usid;
  uint16_t addr;
  uint8_t data[7];
  uint32_t wait_us;
} MMRfMipiCodeWordV7;

typedef struct MMRfTestCmd_GetSetMIPICW_V7_ReqPdu {
  struct {
    uint8_t gpt_mipi_enable;
    MMRfMipiCodeWordV7 mipi_ctrl;
  } mipi[64];
} MMRfTestCmd_GetSetMIPICW_V7_ReqPdu;
typedef MMRfTestCmd_GetSetMIPICW_V7_ReqPdu MMRfTestCmd_GetSetMIPICW_V7_CnfPdu;

VELK_API VELK_RESULT VELK_MMRf_SetMipiData_V7_r(int handle, uint32_t ms_timeout,
                                                const MMRfTestCmd_GetSetMIPICW_V7_ReqPdu* req);
VELK_API VELK_RESULT VELK_MMRf_GetMipiData_V7_r(int handle, uint32_t ms_timeout,
                                                const MMRfTestCmd_GetSetMIPICW_V7_ReqPdu* req,
                                                MMRfTestCmd_GetSetMIPICW_V7_CnfPdu* cnf);

#endif
