// What the download agent found on the target.
#ifndef BURNKIT_REPORT_H
#define BURNKIT_REPORT_H

#include <assert.h>
#include <stddef.h>

#include "burnkit/status.h"

// Sizes are in bytes. Every ..._ret field is a STATUS_E: S_DONE when that memory was found, and
// S_UNDEFINED_ERROR when the connect failed before the agent told of it.
typedef struct DA_REPORT {
  uint8_t m_expected_da_major_ver, m_expected_da_minor_ver;  // 3 and 2
  uint8_t m_da_major_ver, m_da_minor_ver;

  uint32_t m_bbchip_type;
  char m_bbchip_name[32];
  uint16_t m_bbchip_hw_ver, m_bbchip_sw_ver, m_bbchip_hw_code;
  uint32_t m_ext_clock;               // EXT_...
  uint8_t m_brom_ver, m_bloader_ver;  // see BOOT_RESULT

  STATUS_E m_nor_ret;
  uint32_t m_nor_chip_select[2];  // CS_...
  uint16_t m_nor_flash_id;
  uint32_t m_nor_flash_size;
  uint16_t m_nor_flash_dev_code_1, m_nor_flash_dev_code_2;
  uint16_t m_nor_flash_dev_code_3, m_nor_flash_dev_code_4;
  STATUS_E m_nor_flash_otp_status;
  uint32_t m_nor_flash_otp_size;

  STATUS_E m_nand_ret;
  uint32_t m_nand_chip_select;  // CS_...
  uint16_t m_nand_flash_id;
  uint64_t m_nand_flash_size;
  uint16_t m_nand_flash_id_count;  // of the codes; at most 16
  uint16_t m_nand_flash_dev_code[16];
  uint16_t m_nand_pagesize, m_nand_sparesize, m_nand_pages_per_block;
  uint8_t m_nand_io_interface, m_nand_addr_cycle, m_nand_bmt_exist;  // bits, a count, 0 or 1

  STATUS_E m_int_sram_ret;
  uint32_t m_int_sram_size;
  STATUS_E m_ext_ram_ret;
  uint32_t m_ext_ram_type, m_ext_ram_chip_select;  // HW_RAM_..., CS_...
  uint64_t m_ext_ram_size;

  uint8_t m_brom_error_code;
  STATUS_E m_download_status, m_boot_style;
  uint32_t m_fw_ver_len;
  char m_fw_ver[64];
  uint32_t m_random_id[4];
  uint32_t m_reserved;  // 0

  STATUS_E m_emmc_ret;
  uint64_t m_emmc_boot1_size, m_emmc_boot2_size, m_emmc_rpmb_size;
  uint64_t m_emmc_gp1_size, m_emmc_gp2_size, m_emmc_gp3_size, m_emmc_gp4_size;
  uint64_t m_emmc_ua_size;
  uint32_t m_emmc_cid[4];  // 16 bytes, from the low one of the first word, the manufacturer's
  uint8_t m_emmc_fwver[8];

  STATUS_E m_sdmmc_ret;
  uint64_t m_sdmmc_ua_size;
  uint32_t m_sdmmc_cid[4];  // in the same order

  STATUS_E m_extra_storage_ret;  // no storage fills it: S_DA_INVALID_STORAGE_TYPE
  uint8_t m_reserved2[188];
} DA_REPORT;

static_assert(sizeof(DA_REPORT) == 600, "part of the binary interface");
static_assert(offsetof(DA_REPORT, m_nor_ret) == 56, "part of the binary interface");
static_assert(offsetof(DA_REPORT, m_nand_flash_size) == 104, "part of the binary interface");
static_assert(offsetof(DA_REPORT, m_ext_ram_size) == 176, "part of the binary interface");
static_assert(offsetof(DA_REPORT, m_random_id) == 264, "part of the binary interface");
static_assert(offsetof(DA_REPORT, m_emmc_ret) == 284, "part of the binary interface");
static_assert(offsetof(DA_REPORT, m_sdmmc_ret) == 376, "part of the binary interface");
static_assert(offsetof(DA_REPORT, m_extra_storage_ret) == 408, "part of the binary interface");

// The name of a flash by the report's id. No table of flashes is known: "Unnamed Flash".
VELK_API const char* GetNorFlashNameByTypeId(uint16_t id);
VELK_API const char* GetNandFlashNameByTypeId(uint16_t id);

// Writes a line about the storage and a page about chip and memories; either buffer may be null.
VELK_API STATUS_E ConvertDAReportToString(const DA_REPORT* report, char* summary,
                                          uint32_t summary_size, char* details,
                                          uint32_t details_size);

#endif
