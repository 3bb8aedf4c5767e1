// What differs among the chips whose fuses are blown unit by unit.
#pragma once

#include <array>
#include <optional>

#include "BurnkitLib/efuse/efuse_fields.h"
#include "BurnkitLib/efuse/efuse_pmic.h"

namespace burnkit {

struct EfuseChip {
  enum Links { kAgent, kEither, kBootRomReadsToo };
  struct Bits {
    int32_t reg_id = 0;
    uint32_t mask = 0;
  };
  struct ReadMode {
    Bits bits;
    uint32_t normal = 0;  // for the margin they are all set
  };
  struct PmicWrite {
    uint16_t address = 0, value = 0;  // address 0 for none
  };

  const char* class_name;
  uint32_t model;  // names its section of brom.ini
  Links links = kAgent;
  const EfuseLayout* layout;
  const PmicRow* pmic;  // null when it must be asked what it is

  Bits reblow_mark, broken_mark;
  Bits ecc_enable = {};  // no mask for a chip without ECC
  ReadMode read_mode;
  std::array<uint32_t, 2> power_down = {};  // bits of kEfuseMacro, cleared one by one

  // All voltages are millivolts.
  uint32_t fsource;
  uint32_t write_vcore = 0;  // 0 for the normal level
  // Low, normal and high; 0 where there is none. All 0 for 90, 100 and 110 % of what the chip has.
  std::array<uint32_t, 3> levels = {};
  // For each pass. All 0 for the low and the normal level.
  std::array<uint32_t, 3> verify_vcores = {};
  uint32_t pdn_vcore = 0;  // of a second rail, for all of these

  PmicWrite before_write = {}, before_read = {};
  PmicWrite before_vcore = {};
  PmicWrite before_chosen_vcore = {};  // one that brom.ini has for the blow
  bool reads_voltages_back = false;
  bool verifies_without_fsource = false;
  bool reads_without_fsource = false;
  bool brom_may_supply = false;   // option.ini can leave the voltages to the boot ROM
  bool reblows_with_ecc = false;  // others are verified without the ECC switch once they are marked
  bool tells_sec_ctrl_bit9 = false;
};

// The type whose row and register map serve this one.
uint32_t EfuseTypeOf(uint32_t bbchip_type);
const EfuseChip* FindEfuseChip(uint32_t efuse_type);  // null for one without a row

}  // namespace burnkit
