// The enumerations of the flash-download API and their names.
//
// Records hold them as 32-bit numbers. Every ...ToString function gives a constant text, "??" for a
// value outside its enumeration.
#ifndef BURNKIT_ENUMS_H
#define BURNKIT_ENUMS_H

#include "burnkit/types.h"

// Chips are numbered; BBChipTypeFromBBChipName gives the number.
enum { AUTO_DETECT_BBCHIP = 254, UNKNOWN_BBCHIP_TYPE = 255 };
VELK_API const char* BBChipTypeToName(uint32_t bbchip_type);
VELK_API uint32_t BBChipTypeFromBBChipName(const char* name);  // letter case doesn't matter
VELK_API const char* ChipTypeToString(uint32_t bbchip_type);   // knows the older chips too

// External clocks of 13, 26, 39 and 52 MHz.
enum {
  EXT_13M = 1,
  EXT_26M = 2,
  EXT_39M = 3,
  EXT_52M = 4,
  AUTO_DETECT_EXT_CLOCK = 254,
  UNKNOWN_EXT_CLOCK = 255,
};
VELK_API const char* ExtClockToName(uint32_t ext_clock);

enum {
  HW_STORAGE_NOR,
  HW_STORAGE_NAND,
  HW_STORAGE_EMMC,
  HW_STORAGE_SDMMC,
  HW_STORAGE_UFS,
  HW_STORAGE_NONE,
  HW_STORAGE_TYPE_END,
};
VELK_API const char* HWStorageTypeToString(uint32_t storage_type);

enum { CS_0, CS_1, CS_2, CS_3, CS_4, CS_5, CS_6, CS_7, CS_WITH_DECODER };
VELK_API const char* HWChipSelectToString(uint32_t chip_select);

enum { HW_RAM_UNKNOWN, HW_RAM_SRAM, HW_RAM_DRAM, HW_RAM_TYPE_END };
VELK_API const char* HWRamTypeToString(uint32_t ram_type);

enum {
  HW_MEM_NOR,
  HW_MEM_NAND,
  HW_MEM_EXT_SRAM,
  HW_MEM_EXT_DRAM,
  HW_MEM_EMMC,
  HW_MEM_SDMMC,
  HW_MEM_UFS,
};
VELK_API const char* HWMemoryTypeToString(uint32_t memory_type);

enum { HW_MEM_IO_8BIT, HW_MEM_IO_16BIT, HW_MEM_IO_32BIT };
VELK_API const char* HWMemoryIOToString(uint32_t memory_io);

enum {
  HW_MEM_DUMP,
  HW_MEM_PATTERN_TEST,
  HW_MEM_INC_DEC_TEST,
  HW_MEM_ADDR_BUS_TEST,
  HW_MEM_DATA_BUS_TEST,
};
VELK_API const char* HWMemoryTestMethodToString(uint32_t method);

// How a NAND flash is read, erased, programmed and addressed.
enum {
  NUTL_READ_PAGE_SPARE,
  NUTL_READ_PAGE_ONLY,
  NUTL_READ_SPARE_ONLY,
  NUTL_READ_PAGE_WITH_ECC,
  NUTL_READ_PAGE_SPARE_WITH_ECCDECODE,
  NUTL_VERIFY_AFTER_PROGRAM,
  NUTL_READ_PAGE_SPARE_NORANDOM,
};
VELK_API const char* ReadFlagToString(uint32_t read_flag);

enum { NUTL_ERASE, NUTL_FORCE_ERASE, NUTL_MARK_BAD_BLOCK };
VELK_API const char* EraseFlagToString(uint32_t erase_flag);

enum {
  NUTL_PROGRAM_PAGE_SPARE,
  NUTL_PROGRAM_PAGE_ONLY,
  NUTL_PROGRAM_SPARE_ONLY,
  NUTL_PROGRAM_PAGE_FDM,
  NUTL_PROGRAM_PAGE_SPARE_WITH_ECCENCODE,
};
VELK_API const char* ProgramFlagToString(uint32_t program_flag);

enum { NUTL_ADDR_LOGICAL, NUTL_ADDR_PHYSICAL };
VELK_API const char* AddrTypeFlagToString(uint32_t addr_type);

// The hardware partitions of an eMMC.
enum {
  EMMC_PART_UNKNOWN,
  EMMC_PART_BOOT1,
  EMMC_PART_BOOT2,
  EMMC_PART_RPMB,
  EMMC_PART_GP1,
  EMMC_PART_GP2,
  EMMC_PART_GP3,
  EMMC_PART_GP4,
  EMMC_PART_USER,
};
VELK_API const char* EmmcPartToString(uint32_t part);

enum { PARAM_READ, PARAM_WRITE };
VELK_API const char* ParamOpToString(uint32_t operation);

enum { OTP_READ, OTP_WRITE, OTP_LOCK, OTP_WRITE_AND_LOCK };
VELK_API const char* OTPOpToString(uint32_t operation);

enum { USB_FULL_SPEED, USB_HIGH_SPEED, USB_ULTRA_HIGH_SPEED };
VELK_API const char* USBSpeedStatusToString(uint32_t speed);

// What an image is (ROM_INFO.rom_type).
enum {
  NORMAL_ROM = 1,
  SV5_BL_BIN = 7,  // a boot loader
  YAFFS_IMG = 8,
  MBR_BIN = 9,
  UBI_IMG = 16,
  EXT4_IMG = 17,
  FAT_IMG = 18,
  F2FS_IMG = 19,
  FTL20_IMG = 32,
  UNKNOWN_ROM = 255,
};

#endif
