// The settings of a chip's memory controller (EMI), without which its DRAM can't be used.
//
// A preloader carries records of one version, each for one memory device. A connect and a download
// find the record by themselves. The members that are named after a register hold its value, which
// means nothing to this library.
#ifndef BURNKIT_DRAM_H
#define BURNKIT_DRAM_H

#include <assert.h>
#include <stddef.h>

#include "burnkit/report.h"

// In all records m_type tells the memory: its low byte the kind of DRAM, its second byte 0 for a
// discrete DRAM, 1 or 2 for a package with the flash in it. m_id is what that flash says of itself,
// and the lengths count bytes.

typedef struct EMI_SETTINGS_v06 {
  uint32_t m_nand_id;  // the first two codes of the NAND
  uint32_t m_emi_coni, m_emi_drva, m_emi_drvb, m_emi_conj, m_emi_conk, m_emi_conl, m_emi_iocl;
  uint32_t m_emi_gena, m_emi_gend, m_emi_drct, m_emi_ppct, m_emi_slct, m_emi_abct, m_emi_dutb;
} EMI_SETTINGS_v06;

typedef struct EMI_SETTINGS_v07 {
  uint32_t m_nand_id;
  uint32_t m_emi_coni, m_emi_drva, m_emi_drvb, m_emi_conj, m_emi_conk, m_emi_conl, m_emi_iocl;
  uint32_t m_emi_gena, m_emi_gend, m_emi_drct, m_emi_ppct, m_emi_slct, m_emi_abct, m_emi_dutb;
  uint32_t m_emi_conn;
} EMI_SETTINGS_v07;

typedef struct EMI_SETTINGS_v09 {
  uint32_t m_type;
  uint8_t m_id[12];
  uint32_t m_id_number;  // bytes of m_id that count, 1 to 5
  uint32_t m_bloader_sub_version;
  uint32_t m_emi_coni, m_emi_drva, m_emi_drvb, m_emi_conj, m_emi_conk, m_emi_conl, m_emi_iocl;
  uint32_t m_emi_gena, m_emi_gend, m_emi_drct, m_emi_ppct, m_emi_slct, m_emi_abct, m_emi_dutb;
  uint32_t m_emi_conn;
  uint32_t reserved_words[4];
} EMI_SETTINGS_v09;

// The mode registers of a DRAM, as its kind numbers them.
typedef struct EMI_DDR1_MODES {
  uint32_t m_mode, m_ext_mode;
} EMI_DDR1_MODES;
typedef struct EMI_DDR2_MODES {
  uint32_t m_mode1, m_mode2, m_mode3, m_mode10, m_mode63;
} EMI_DDR2_MODES;
typedef struct EMI_DDR2_VENDOR_MODES {
  uint32_t m_mode1, m_mode2, m_mode3, m_mode10, m_mode63;
  uint32_t m_vender_id;  // the DRAM's maker
} EMI_DDR2_VENDOR_MODES;
typedef struct EMI_DDR3_MODES {
  uint32_t m_mode0, m_mode1, m_mode2, m_mode3;
} EMI_DDR3_MODES;
typedef struct EMI_LP_DDR1_MODES {
  uint32_t m_mode_reg, m_ext_mode_reg;
} EMI_LP_DDR1_MODES;
typedef struct EMI_LP_DDR_MODES {
  uint32_t m_mode_reg_1, m_mode_reg_2, m_mode_reg_3;
  uint32_t m_mode_reg_5;  // the DRAM's maker
  uint32_t m_mode_reg_10, m_mode_reg_63;
} EMI_LP_DDR_MODES;
typedef struct EMI_PC_DDR3_MODES {
  uint32_t m_mode_reg_1, m_mode_reg_2, m_mode_reg_3, m_mode_reg_5;
} EMI_PC_DDR3_MODES;

typedef struct EMI_SETTINGS_v08 {
  uint32_t m_type;
  uint8_t m_id[12];
  int32_t m_emi_cona, m_dramc_dvctl0, m_dramc_dvctl1, m_dramc_dle, m_dramc_actim, m_dramc_gddr3ctl;
  int32_t m_dramc_conf1, m_dramc_ddr2ctl, m_dramc_test2_3, m_dramc_conf2, m_dramc_pd_ctrl;
  int32_t m_dramc_padctl3, m_dramc_dqodly, m_dramc_addr_output_dly, m_dramc_clk_output_dly;
  uint32_t reserved_words[10];
  union {
    EMI_DDR1_MODES ddr1;
    EMI_DDR2_MODES ddr2;
    EMI_DDR3_MODES ddr3;
  };
} EMI_SETTINGS_v08;

// Version 8 with sub-version 1.
typedef struct EMI_SETTINGS_v0801 {
  uint32_t m_type;
  uint8_t m_id[12];
  int32_t m_emi_cona, m_dramc_dvctl0, m_dramc_dvctl1, m_dramc_dle, m_dramc_actim, m_dramc_gddr3ctl;
  int32_t m_dramc_conf1, m_dramc_ddr2ctl, m_dramc_test2_3, m_dramc_conf2, m_dramc_pd_ctrl;
  int32_t m_dramc_padctl3, m_dramc_dqodly, m_dramc_addr_output_dly, m_dramc_clk_output_dly;
  int32_t DRAM_RANK_SIZE[4];
  uint32_t reserved_pair[2];
  int8_t m_emmc_fw_version[8];
  int32_t m_id_length;  // of an eMMC 9 bytes of m_id, then those of m_emmc_fw_version
  int32_t m_bloader_sub_version;
  union {
    EMI_DDR1_MODES ddr1;
    EMI_DDR2_MODES ddr2;
    EMI_DDR3_MODES ddr3;
  };
} EMI_SETTINGS_v0801;

typedef struct EMI_SETTINGS_v10 {
  uint32_t sub_version, m_type;
  int32_t m_id_length, m_fw_id_length;
  uint8_t m_id[16], m_emmc_fw_version[8];
  int32_t m_emi_cona, m_dramc_dvctl0, m_dramc_dvctl1, m_dramc_dle, m_dramc_actim, m_dramc_gddr3ctl;
  int32_t m_dramc_conf1, m_dramc_ddr2ctl, m_dramc_test2_3, m_dramc_conf2, m_dramc_pd_ctrl;
  int32_t m_dramc_padctl3, m_dramc_dqodly, m_dramc_addr_output_dly, m_dramc_clk_output_dly;
  int32_t m_dramc_actim1, m_dramc_misctl0;
  uint32_t reserved_words[14];
  union {
    EMI_DDR1_MODES ddr1;
    EMI_DDR2_MODES ddr2;
    EMI_DDR3_MODES ddr3;
  };
} EMI_SETTINGS_v10;

// Version 10 with sub-version 1.
typedef struct EMI_SETTINGS_v1001 {
  uint32_t sub_version, m_type;
  int32_t m_id_length, m_fw_id_length;
  uint8_t m_id[16], m_emmc_fw_version[8];
  int32_t m_emi_cona, m_dramc_dvctl0, m_dramc_dvctl1, m_dramc_dle, m_dramc_actim, m_dramc_gddr3ctl;
  int32_t m_dramc_conf1, m_dramc_ddr2ctl, m_dramc_test2_3, m_dramc_conf2, m_dramc_pd_ctrl;
  int32_t m_dramc_padctl3, m_dramc_dqodly, m_dramc_addr_output_dly, m_dramc_clk_output_dly;
  int32_t m_dramc_actim1, m_dramc_misctl0;
  uint32_t reserved_words[4];
  int32_t m_mmd;
  uint32_t reserved_words_2[8];
  union {
    EMI_DDR1_MODES ddr1;
    EMI_DDR2_VENDOR_MODES ddr2;
    EMI_DDR3_MODES ddr3;
  };
} EMI_SETTINGS_v1001;

// Also of version 14.
typedef struct EMI_SETTINGS_v11 {
  uint32_t m_type;
  uint8_t m_id[16];
  int32_t m_id_length;
  int32_t m_emi_freq, m_emi_drva, m_emi_drvb;
  int32_t m_emi_odla_value, m_emi_odlb_value, m_emi_odlc_value, m_emi_odld_value, m_emi_odle_value;
  int32_t m_emi_odlf_value, m_emi_odlg_value, m_emi_odlh_value, m_emi_odli_value, m_emi_odlj_value;
  int32_t m_emi_odlk_value, m_emi_odll_value, m_emi_odlm_value, m_emi_odln_value;
  int32_t m_emi_coni_value, m_emi_conj_value, m_emi_conk_value, m_emi_conl_value, m_emi_conn_value;
  int32_t m_emi_duta_value, m_emi_dutb_value, m_emi_dutc_value;
  int32_t m_emi_duca_value, m_emi_ducb_value, m_emi_duce_value, m_emi_iocl_value, m_emi_gend_value;
  int32_t m_dram_rank_size[2];
  uint32_t reserved_pair[2];
  int32_t m_reserved[2];  // the first is the DRAM's maker, 0 for any
} EMI_SETTINGS_v11;

typedef struct EMI_SETTINGS_v12 {
  uint32_t sub_version, m_type;
  int32_t m_id_length, m_fw_id_length;
  uint8_t m_id[16], m_emmc_fw_version[8];
  int32_t m_emi_cona_val, m_dramc_drvctl0_val, m_dramc_drvctl1_val, m_dramc_actim_val;
  int32_t m_dramc_gddr3ctl1_val, m_dramc_conf1_val, m_dramc_ddr2ctl_val, m_dramc_test2_3_val;
  int32_t m_dramc_conf2_val, m_dramc_pd_ctrl_val, m_dramc_padctl3_val, m_dramc_dqodly_val;
  int32_t m_dramc_addr_output_dly, m_dramc_clk_output_dly;
  int32_t m_dramc_actim1_val, m_dramc_misctl0_val, m_dramc_actim05t_val;
  int32_t m_dram_rank_size[4];
  uint32_t reserved_words[10];
  union {
    EMI_LP_DDR1_MODES lp_ddr1;
    EMI_LP_DDR_MODES lp_ddr2, lp_ddr3;
    EMI_PC_DDR3_MODES pc_ddr3;
  };
} EMI_SETTINGS_v12;

// Also of version 16.
typedef struct EMI_SETTINGS_v13 {
  uint32_t sub_version, m_type;
  int32_t m_id_length, m_fw_id_length;
  uint8_t m_id[16], m_emmc_fw_version[8];
  int32_t m_emi_cona_val, m_dramc_drvctl0_val, m_dramc_drvctl1_val, m_dramc_actim_val;
  int32_t m_dramc_gddr3ctl1_val, m_dramc_conf1_val, m_dramc_ddr2ctl_val, m_dramc_test2_3_val;
  int32_t m_dramc_conf2_val, m_dramc_pd_ctrl_val, m_dramc_padctl3_val, m_dramc_dqodly_val;
  int32_t m_dramc_addr_output_dly, m_dramc_clk_output_dly;
  int32_t m_dramc_actim1_val, m_dramc_misctl0_val, m_dramc_actim05t_val;
  int32_t m_dram_rank_size[4];
  uint32_t reserved_words[10];
  union {
    EMI_LP_DDR1_MODES lp_ddr1;
    EMI_LP_DDR_MODES lp_ddr2, lp_ddr3;
    EMI_LP_DDR_MODES pc_ddr3;
  };
} EMI_SETTINGS_v13;

typedef union EMI_SETTINGS {
  EMI_SETTINGS_v13 m_v13;  // none is longer
  EMI_SETTINGS_v12 m_v12;
  EMI_SETTINGS_v11 m_v11;
  EMI_SETTINGS_v1001 m_v1001;
  EMI_SETTINGS_v10 m_v10;
  EMI_SETTINGS_v09 m_v09;
  EMI_SETTINGS_v0801 m_v0801;
  EMI_SETTINGS_v08 m_v08;
  EMI_SETTINGS_v07 m_v07;
  EMI_SETTINGS_v06 m_v06;
} EMI_SETTINGS;

// The record that fits a target's DRAM: see DL_GetDRAMSetting.
typedef struct DRAM_SETTING {
  uint32_t m_valid;  // 1 when it holds a record
  uint8_t m_reserved[152];
  int32_t m_version;  // 6 to 14 and 16; -1 leaves the setting to the agent
  EMI_SETTINGS emi_setting;
} DRAM_SETTING;

static_assert(sizeof(EMI_SETTINGS_v06) == 60, "part of the binary interface");
static_assert(sizeof(EMI_SETTINGS_v07) == 64, "part of the binary interface");
static_assert(sizeof(EMI_SETTINGS_v08) == 136, "part of the binary interface");
static_assert(sizeof(EMI_SETTINGS_v0801) == 136, "part of the binary interface");
static_assert(offsetof(EMI_SETTINGS_v0801, m_id_length) == 108, "part of the binary interface");
static_assert(sizeof(EMI_SETTINGS_v09) == 100, "part of the binary interface");
static_assert(sizeof(EMI_SETTINGS_v10) == 184, "part of the binary interface");
static_assert(sizeof(EMI_SETTINGS_v1001) == 184, "part of the binary interface");
static_assert(offsetof(EMI_SETTINGS_v1001, m_mmd) == 124, "part of the binary interface");
static_assert(sizeof(EMI_SETTINGS_v11) == 168, "part of the binary interface");
static_assert(offsetof(EMI_SETTINGS_v11, m_dram_rank_size) == 144, "part of the binary interface");
static_assert(sizeof(EMI_SETTINGS_v12) == 188, "part of the binary interface");
static_assert(sizeof(EMI_SETTINGS_v13) == 188, "part of the binary interface");
static_assert(offsetof(EMI_SETTINGS_v13, m_dram_rank_size) == 108, "part of the binary interface");
static_assert(sizeof(DRAM_SETTING) == 348, "part of the binary interface");
static_assert(offsetof(DRAM_SETTING, m_version) == 156, "part of the binary interface");

// Finds the record for the memories of `report` in the layout's preloader.
// S_DL_GET_DRAM_SETTING_FAIL when none is loaded, S_UNSUPPORTED_VER_OF_BOOTLOADER when it isn't
// made for such a target, S_DA_DRAM_NOT_SUPPORT when no record fits, and for the chips whose agent
// chooses the record itself, as that of the QX2690 and most later ones does.
VELK_API STATUS_E DL_GetDRAMSetting(DL_HANDLE* handle, DRAM_SETTING* setting, DA_REPORT* report);

// What the agent has found; the connection's report has the same.
typedef struct EXT_RAM_RESULT {
  STATUS_E m_ext_ram_ret;
  uint32_t m_ext_ram_type;         // HW_RAM_...
  uint32_t m_ext_ram_chip_select;  // CS_...
  uint64_t m_ext_ram_size;         // bytes
} EXT_RAM_RESULT;

typedef struct DRAMSettingRecord {
  DRAM_SETTING m_dram_setting;
  EXT_RAM_RESULT* m_p_result;  // filled on success; may be null
} DRAMSettingRecord;

// Has the agent bring the DRAM up. Records of versions 6, 7, 8, 10 and 11 are sent; for any other
// the agent is asked to use its own setting.
VELK_API STATUS_E Burnkit_EnableDRAM(BURNKIT_API_HANDLE* ft_handle, DRAMSettingRecord setting);

// A board's DRAM as a configuration file describes it.
typedef struct ExternalMemorySetting {
  uint32_t m_ram_type;           // HW_RAM_DRAM
  uint32_t m_init_flow_version;  // 1
  uint32_t EMI_CONI, EMI_DRVA, EMI_DRVB, EMI_CONJ, EMI_CONK, EMI_CONL, EMI_IOCL;
  uint32_t EMI_GENA, EMI_GEND, EMI_DRCT, EMI_PPCT, EMI_SLCT, EMI_ABCT, EMI_DUTB;
} ExternalMemorySetting;
static_assert(sizeof(ExternalMemorySetting) == 64, "part of the binary interface");

// Reads a YAML file like this one. Registers that it doesn't name are 0.
//
//   external_memory:
//     type: DDR
//     init_flow_version: 1
//     config: {EMI_CONI: 0x1234, EMI_DRVA: 0x88008800}
//
// S_BKHND_FILE_LOAD_FAIL when it can't be read, S_DL_GET_DRAM_SETTING_FAIL when it holds something
// else; the record then stays as it is.
VELK_API STATUS_E Burnkit_LoadConfigFile(ExternalMemorySetting* setting, const char* path);

#endif
