// The names of the API's enumerations.
#include <cstddef>

#include "burnkit/brom.h"
#include "burnkit/enums.h"

namespace {

// The name of a value that counts from 0.
template <size_t N>
const char* Name(const char* const (&names)[N], uint32_t value) {
  return value < N ? names[value] : "??";
}

}  // namespace

const char* ExtClockToName(uint32_t ext_clock) {
  if (ext_clock == AUTO_DETECT_EXT_CLOCK) return "AUTO_DETECT_EXT_CLOCK";
  if (ext_clock == UNKNOWN_EXT_CLOCK) return "UNKNOWN_EXT_CLOCK";
  constexpr const char* kNames[] = {"EXT_13M", "EXT_26M", "EXT_39M", "EXT_52M"};
  return Name(kNames, ext_clock - EXT_13M);
}

const char* HWChipSelectToString(uint32_t chip_select) {
  constexpr const char* kNames[] = {"CS_0", "CS_1", "CS_2", "CS_3",           "CS_4",
                                    "CS_5", "CS_6", "CS_7", "CS_WITH_DECODER"};
  return Name(kNames, chip_select);
}

const char* HWStorageTypeToString(uint32_t storage_type) {
  constexpr const char* kNames[] = {"HW_STORAGE_NOR",     "HW_STORAGE_NAND", "HW_STORAGE_EMMC",
                                    "HW_STORAGE_SDMMC",   "HW_STORAGE_UFS",  "HW_STORAGE_NONE",
                                    "HW_STORAGE_TYPE_END"};
  return Name(kNames, storage_type);
}

const char* HWRamTypeToString(uint32_t ram_type) {
  constexpr const char* kNames[] = {"HW_RAM_UNKNOWN", "HW_RAM_SRAM", "HW_RAM_DRAM",
                                    "HW_RAM_TYPE_END"};
  return Name(kNames, ram_type);
}

const char* HWMemoryTypeToString(uint32_t memory_type) {
  constexpr const char* kNames[] = {"HW_MEM_NOR",      "HW_MEM_NAND", "HW_MEM_EXT_SRAM",
                                    "HW_MEM_EXT_DRAM", "HW_MEM_EMMC", "HW_MEM_SDMMC",
                                    "HW_MEM_UFS"};
  return Name(kNames, memory_type);
}

const char* HWMemoryIOToString(uint32_t memory_io) {
  constexpr const char* kNames[] = {"HW_MEM_IO_8BIT", "HW_MEM_IO_16BIT", "HW_MEM_IO_32BIT"};
  return Name(kNames, memory_io);
}

const char* HWMemoryTestMethodToString(uint32_t method) {
  constexpr const char* kNames[] = {"HW_MEM_DUMP", "HW_MEM_PATTERN_TEST", "HW_MEM_INC_DEC_TEST",
                                    "HW_MEM_ADDR_BUS_TEST", "HW_MEM_DATA_BUS_TEST"};
  return Name(kNames, method);
}

const char* ReadFlagToString(uint32_t read_flag) {
  constexpr const char* kNames[] = {"NUTL_READ_PAGE_SPARE",
                                    "NUTL_READ_PAGE_ONLY",
                                    "NUTL_READ_SPARE_ONLY",
                                    "NUTL_READ_PAGE_WITH_ECC",
                                    "NUTL_READ_PAGE_SPARE_WITH_ECCDECODE",
                                    "NUTL_VERIFY_AFTER_PROGRAM",
                                    "NUTL_READ_PAGE_SPARE_NORANDOM"};
  return Name(kNames, read_flag);
}

const char* EraseFlagToString(uint32_t erase_flag) {
  constexpr const char* kNames[] = {"NUTL_ERASE", "NUTL_FORCE_ERASE", "NUTL_MARK_BAD_BLOCK"};
  return Name(kNames, erase_flag);
}

const char* ProgramFlagToString(uint32_t program_flag) {
  constexpr const char* kNames[] = {"NUTL_PROGRAM_PAGE_SPARE", "NUTL_PROGRAM_PAGE_ONLY",
                                    "NUTL_PROGRAM_SPARE_ONLY", "NUTL_PROGRAM_PAGE_FDM",
                                    "NUTL_PROGRAM_PAGE_SPARE_WITH_ECCENCODE"};
  return Name(kNames, program_flag);
}

const char* AddrTypeFlagToString(uint32_t addr_type) {
  constexpr const char* kNames[] = {"NUTL_ADDR_LOGICAL", "NUTL_ADDR_PHYSICAL"};
  return Name(kNames, addr_type);
}

const char* EmmcPartToString(uint32_t part) {
  constexpr const char* kNames[] = {"EMMC_PART_UNKNOWN", "EMMC_PART_BOOT1", "EMMC_PART_BOOT2",
                                    "EMMC_PART_RPMB",    "EMMC_PART_GP1",   "EMMC_PART_GP2",
                                    "EMMC_PART_GP3",     "EMMC_PART_GP4",   "EMMC_PART_USER"};
  return Name(kNames, part);
}

const char* ParamOpToString(uint32_t operation) {
  constexpr const char* kNames[] = {"PARAM_READ", "PARAM_WRITE"};
  return Name(kNames, operation);
}

const char* OTPOpToString(uint32_t operation) {
  constexpr const char* kNames[] = {"OTP_READ", "OTP_WRITE", "OTP_LOCK", "OTP_WRITE_AND_LOCK"};
  return Name(kNames, operation);
}

const char* USBSpeedStatusToString(uint32_t speed) {
  constexpr const char* kNames[] = {"USB_FULL_SPEED", "USB_HIGH_SPEED", "USB_ULTRA_HIGH_SPEED"};
  return Name(kNames, speed);
}

const char* BROM_USBEnumToString(uint32_t action) {
  constexpr const char* kNames[] = {"DISCONNECT_USB_AND_RELEASE_POWERKEY", "DISCONNECT_USB_ONLY",
                                    "KEEP_USB_AND_RELEASE_POWERKEY", "RELEASE_POWERKEY_ONLY"};
  if (action < std::size(kNames)) return kNames[action];
  return action == DEVICE_STATUS_UNKNOWN ? "STATUS_UNKNOWN" : "??";
}
