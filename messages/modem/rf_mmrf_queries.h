// The parameters of the queries from V7 on, where they aren't the caller's records.
#pragma once

#include "velk/rf_mmrf.h"

namespace modem {

// Where a list stands in the data after its message.
struct MMTST_Dynamic_Size_Elm_T {
  // The count is in entries, so the length of a list in bytes also depends on the size of its
  // element.
  uint16_t entry_cnt;
  uint16_t mem_offset;
};

struct MMRfTestCmd_QueryRunTimeBlkNumByRouteReqParam {
  MMTST_RAT_E rat;
};

using MMRfTestCmd_EN_GetSupportedBandDQConfig_CnfParam =
    MMRfTestCmd_EN_GetSupportedDQConfig_CnfParam;

struct MMRfTestResultRfCapability {
  // Two offsets but no counts travel here, so the end of a list has to be found by other means.
  uint32_t mmrf_capability_verno;
  uint32_t capability_item_offset;
  uint32_t calibration_item_offset;
};

// --- Car kits

struct MMRfTestParamDynamicEntryElm_T {
  uint16_t count;
  uint16_t offset;
};

struct MMRfTestCmdQueryCarKitMappingInfoReqV7 {
  // A byte of padding follows to bring rat_bitmap to offset 2, and another ends the record at 6
  // bytes.
  uint8_t query_mode;
  uint16_t rat_bitmap;
  uint8_t forced_tas_state;
};

struct MMRfTestParamCmrInfoV7 {
  uint32_t support_carkit_num;
  // There are 32 places whatever support_carkit_num says, so hold that 32-bit number to 32 before
  // using it as a bound.
  MMRfTestParamCarKintNameMapping carkit_info[32];
};

struct MMRfTestCmdQueryCarKitMappingInfoV7Cnf {
  uint8_t status;
  MMRfTestParamCmrInfoV7 common_info;
  // The lists have no tag and are told apart by position. The two for NR come last, so the six
  // before them keep the order they have in MMRfQueryCmrCnf.
  MMRfTestParamDynamicEntryElm_T gl1d_cmr_indicator;
  MMRfTestParamDynamicEntryElm_T tl1d_cmr_indicator;
  MMRfTestParamDynamicEntryElm_T cl1d_cmr_indicator;
  MMRfTestParamDynamicEntryElm_T ul1d_cmr_indicator;
  MMRfTestParamDynamicEntryElm_T el1d_tx_cmr_indicator;
  MMRfTestParamDynamicEntryElm_T el1d_rx_cmr_indicator;
  MMRfTestParamDynamicEntryElm_T nl1d_tx_cmr_indicator;
  MMRfTestParamDynamicEntryElm_T nl1d_rx_cmr_indicator;
};

static_assert(sizeof(MMTST_Dynamic_Size_Elm_T) == 4);
static_assert(sizeof(MMRfTestCmd_QueryRunTimeBlkNumByRouteReqParam) == 4);
static_assert(sizeof(MMRfTestResultRfCapability) == 12);
static_assert(sizeof(MMRfTestParamDynamicEntryElm_T) == 4);
static_assert(sizeof(MMRfTestCmdQueryCarKitMappingInfoReqV7) == 6);
static_assert(offsetof(MMRfTestCmdQueryCarKitMappingInfoReqV7, rat_bitmap) == 2);
static_assert(offsetof(MMRfTestCmdQueryCarKitMappingInfoReqV7, forced_tas_state) == 4);
// This is 4 + 32 * 17, so a mapping is 17 bytes long and has no alignment of its own.
static_assert(sizeof(MMRfTestParamCmrInfoV7) == 548);
static_assert(sizeof(MMRfTestCmdQueryCarKitMappingInfoV7Cnf) == 584);
static_assert(offsetof(MMRfTestCmdQueryCarKitMappingInfoV7Cnf, common_info) == 4);
static_assert(offsetof(MMRfTestCmdQueryCarKitMappingInfoV7Cnf, gl1d_cmr_indicator) == 552);
// Seven indicators of 4 bytes stand before this one: 552 + 7 * 4 = 580.
static_assert(offsetof(MMRfTestCmdQueryCarKitMappingInfoV7Cnf, nl1d_rx_cmr_indicator) == 580);

}  // namespace modem
