// The names of the API's enumerations.
#include <algorithm>
#include <iterator>

#include "burnkit/enums.h"

namespace {

// The name of a value that counts from 0.
template <size_t N>
const char* Name(const char* const (&names)[N], uint32_t value) {
  return value < N ? names[value] : "??";
}

struct ChipName {
  uint8_t type;
  const char* name;
};
constexpr ChipName kChipNames[] = {
    {0, "QX2300"},     {1, "QX2300B"},    {2, "QX2320"},     {4, "QX2320B"},   {5, "QX2330"},
    {6, "QX2310"},     {7, "QX2380"},     {8, "QX2370"},     {9, "QX2390"},    {10, "QX2360"},
    {11, "QX2360M"},   {12, "QX2400"},    {13, "QX2350"},    {14, "QX2530T"},  {15, "QX2340"},
    {16, "QX2370D"},   {17, "QX2360D"},   {18, "QX2340P"},   {19, "QX2430"},   {20, "QX2410"},
    {21, "QX2410B"},   {22, "QY2570_MD"}, {23, "QY2570_AP"}, {24, "QX2530A"},  {25, "QX2570_MD"},
    {26, "QX2570_AP"}, {27, "QX2440"},    {28, "QX2460T"},   {29, "QX2480T"},  {30, "QX2530B"},
    {32, "QX2480"},    {33, "QX2480D"},   {34, "QX2420"},    {35, "QX2540A"},  {128, "QX2550"},
    {129, "QX2460"},   {130, "QX2490"},   {131, "QX2610"},   {132, "QX2630"},  {133, "QX2640"},
    {134, "QX2670"},   {135, "QX2660"},   {136, "QX2600"},   {137, "QX3240"},  {138, "QX2680"},
    {139, "QX2590"},   {140, "QX2690"},   {141, "QX3230"},   {142, "QX3280"},  {143, "QX2820"},
    {144, "QX2030"},   {145, "QX3390"},   {146, "QX3190"},   {147, "QX3200"},  {148, "QX3400"},
    {149, "QX3410"},   {150, "QX3380"},   {151, "QX3210"},   {152, "QX2040"},  {153, "QX3370"},
    {154, "QX2990"},   {155, "QX2770"},   {156, "QX2650"},   {157, "QX2770M"}, {158, "QX2830"},
    {159, "QX2780T"},  {160, "QX2780M"},  {161, "QX3250"},   {162, "QX3300"},  {180, "QX2840"},
    {181, "QX3000"},   {182, "QX3010"},   {183, "QX2000"},   {184, "QX2810"},  {185, "TORVEN"},
    {186, "QX2850"},   {187, "QX2850D"},  {188, "QX2870"},   {189, "QX3260"},  {190, "QX2580"},
    {191, "QX2890"},   {192, "QX2860"},   {193, "QX2800"},   {194, "QX3430"},  {195, "QX2940"},
    {196, "QX2900"},   {197, "QX2930"},   {198, "QX3360"},   {199, "QX2070"},  {200, "QX2880"},
    {201, "QX2950"},   {202, "QX3270"},   {203, "QX2920"},   {204, "QX2760"},  {205, "QX2970"},
    {206, "QX3110"},   {207, "QX3340"},   {208, "QX3070"},   {209, "QX2020"},  {210, "QX3050"},
    {211, "QX3130"},   {212, "QX3030"},   {213, "QX3440"},   {214, "QX3310"},  {215, "QX3080"},
    {216, "QX2960"},   {217, "QX3160"},   {218, "QX3100"},   {219, "QX3140"},  {220, "QX3060"},
    {221, "QX2980"},   {222, "QX3170"},   {223, "QX3150"},   {224, "QX3120"},  {225, "QX3040"},
    {226, "QX3090"},   {227, "QX3180"},
};

}  // namespace

const char* ChipTypeToString(uint32_t bbchip_type) {
  const auto* const found =
      std::find_if(std::begin(kChipNames), std::end(kChipNames),
                   [&](const ChipName& chip) { return chip.type == bbchip_type; });
  return found == std::end(kChipNames) ? "unknown chip type" : found->name;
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
