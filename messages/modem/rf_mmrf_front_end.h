// Self-calibration, self-test and front end up to V5, where the messages differ from what callers
// pass.
#pragma once

#include "messages/modem/rf_mmrf_queries.h"
#include "velk/mmrf/car_kit.h"
#include "velk/mmrf/front_end.h"
#include "velk/mmrf/self_cal.h"
#include "velk/mmrf/self_test.h"

namespace modem {

// --- Self-calibration

struct MMRfSelfKKeysCnf {
  uint16_t rat_idx, lid_total_num;
};
struct MMRfSelfKDbgInfoCnf {
  uint16_t rat_idx, lid_entry_num;
};
struct MMRfSelfKStageCnfV2 {
  uint16_t rat_idx, self_k_stage, stage_set_sts, total_item_cnt;
};
struct MMRfSelfKDbgInfoCnfV2 {
  uint16_t rat_idx, self_k_stage, stage_set_sts, dbg_info_entry_num;
};
struct MMRfSelfKGetCnfV2 {
  uint16_t rat_idx, self_k_stage, stage_set_sts, total_item_cnt;
  // The three arrays run in parallel: index i gives the number, the size and the place of one
  // item. total_item_cnt must not exceed 16 when it bounds a loop over them.
  uint16_t item_index[16], item_size[16], mem_offset[16];
};
struct MMRfSelfKSetReqV2 {
  // There is no stage_set_sts here, so the arrays begin at offset 6 and not at 8 as in
  // MMRfSelfKGetCnfV2. An answer has to be copied field by field to be set again.
  uint16_t rat_idx, self_k_stage, total_item_cnt;
  uint16_t item_index[16], item_size[16], mem_offset[16];
};
struct MMRfTestCmdSetRfSelfKV2_Pdu {
  // This is 60 KiB, so 16 bits, as mem_offset has, can express a position anywhere in it.
  uint8_t data_buffer[61440];
};

// --- Self-test

struct MMRfSelfTestAnalyzerEcho {
  int32_t rat_idx, ca_band[5], band, route, test_idx, test_item, mode_idx, cbw_idx, dump_cfg[2],
      reserve[8];
};
using MMRfTestCmdGetTadcSetting = MMRfTestResultGetTadcSetting;
struct MMRfTestCmd_SerdesTest_Cnf {
  uint16_t test_result;
};

// --- TAS and APT

struct MMRfTasStateCfgCnf {
  uint16_t rat_idx, tas_ver, band_cnt;
};
struct MMRfUtasStateCfgCnf {
  uint16_t band_cnt;
};
struct MMRfTestResultGetTasStateCfgPeerBuffer {
  // The band_cnt of the message must be held to 32 before it serves as a bound here.
  MMRfTasStateOfBand tas_state_cfg[32];
};
struct MMRfTestCmdGetTasStateCfgV5CnfPdu {
  MMRfTestCmdTasStateConfigV5_Entry_T tas_state_cfg[32];
};

struct MMRfTradCalReq {
  uint16_t rat_idx;
  union {
    // The 32-bit member aligns the union to 4, so two bytes of padding follow rat_idx and the
    // request is 8 bytes long.
    struct {
      uint32_t exe_status;
    } wcdma_trad_cal_info;
  } mm_trad_cal_info;
};
struct MMRfTradCalCnf {
  uint16_t rat_idx;
  union {
    struct {
      uint32_t cmd_status;
    } wcdma_trad_cal_info;
  } mm_trad_cal_info;
};
struct MMRfAptPaSettingReq {
  uint16_t rat_idx;
  union {
    struct {
      uint16_t fe_route, control_bitmap;
      uint8_t dc2dc, path_select;
      MMRfTestCmdPaOctMode pa_mode;
      MMRfVbiasMipiInfo vbias_mipi_info[3];
    } erf_req;
  } input_param;
};
struct MMRfAptPaSettingCnf {
  uint16_t rat_idx;
  union {
    struct {
      uint16_t comp_route[2], set_status;
    } erf_req;
  } output_param;
};

// --- MIPI and BPI

struct MMRfCheckMipiComponentCnf {
  uint32_t entry_count, overall_check_result;
};
struct MMRfTestCmd_CheckMipiComponent_CnfPeerData {
  // The entry_count of the confirmation has 32 bits, but there are just ten places.
  MMTST_CheckMipiComponentResult mipi[10];
};
struct MMRfTestCmdGetSetMipiData {
  struct {
    uint8_t gpt_mipi_enable;
    uint8_t w_r;  // 0 writes, 1 reads
    MMRfMipiCodeWord mipi_ctrl;
  } mipi[64];
};
// With 64 entries this fixes an entry at 24 bytes. A change to MMRfMipiCodeWord that alters its
// size stops the build here.
static_assert(sizeof(MMRfTestCmdGetSetMipiData) == 1536);

struct MMRfTestCmd_GetSetMIPICW_V7_ReqParam {
  // The message itself says nothing. For BPI, the entries to write or read are in
  // MMRfTestCmd_GetSetBPIDATA_V7_ReqPdu.
  uint32_t meaningless;
};
using MMRfTestCmd_GetSetBPIDATA_V7_ReqParam = MMRfTestCmd_GetSetMIPICW_V7_ReqParam;
struct MMRfTestCmd_GetSetBPIDATA_V7_ReqPdu {
  struct {
    uint8_t gpt_bpi_data_enable;
    int8_t w_r;  // 0 writes
    uint8_t die;
    uint32_t data;
  } bpi[2];
};
// An entry is 3 bytes, one of padding and 4 of data, so two make 16.
static_assert(sizeof(MMRfTestCmd_GetSetBPIDATA_V7_ReqPdu) == 16);
using MMRfTestCmd_Get_SetBPIDATA_V7_CnfPdu = MMRfTestCmd_GetSetBPIDATA_V7_ReqPdu;

// --- Car kits. The tables are in the data.

struct MMRfQueryCmrCnf {
  uint8_t status;
  MMRfTestParamCmrInfo common_info;
  // V7 has two more lists behind these six and another type for common_info, so its answer needs
  // MMRfTestCmdQueryCarKitMappingInfoV7Cnf.
  MMRfTestParamDynamicEntryElm_T gl1d_cmr_indicator, tl1d_cmr_indicator, cl1d_cmr_indicator,
      ul1d_cmr_indicator, el1d_tx_cmr_indicator, el1d_rx_cmr_indicator;
};

}  // namespace modem
