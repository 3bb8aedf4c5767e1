// The chips that can be downloaded to, as one table of rows.
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "burnkit/enums.h"
#include "burnkit/status.h"

namespace burnkit {

// Who a chip is. A new record, and what a look-up gives that finds nothing, is the unidentified
// one. Texts are constant.
struct BBChipID {
  uint32_t m_bbchip_type = UNKNOWN_BBCHIP_TYPE;
  struct {
    uint16_t hw_ver = 0, sw_ver = 0, hw_code = 0, hw_subcode = 0, dsp_ver = 0;
    uint32_t reg_hw_ver = 0, reg_sw_ver = 0, reg_hw_code = 0;  // 0: there is no such register
  } DigitalDie;
  struct {
    uint16_t hw_ver = 0, hw_code = 0;
    uint32_t reg_hw_ver = 0, reg_hw_code = 0;
  } AnalogDie;
  const char* m_bbchip_name = "UNKNOWN_BBCHIP_TYPE";

  bool operator==(const BBChipID& other) const;  // the sub-code takes no part
  bool IsKnown() const { return m_bbchip_type != UNKNOWN_BBCHIP_TYPE; }
  // S_DONE when an image for this chip fits `other`.
  STATUS_E CompareHWVersion(const BBChipID& other) const;
  // The same for the chip of a name; S_SKIP_BBCHIP_HW_VER_CHECK without one, and
  // S_UNKNOWN_TARGET_BBCHIP when no chip has it.
  STATUS_E CompareBBChipHWID(const char* bbchip_name) const;
};

// The first row that fits wins. Names compare in any letter case.
namespace BBChipIDMap {
bool GetRow(size_t index, BBChipID* chip);  // false behind the last
BBChipID Find(uint16_t hw_code);
BBChipID Find(uint16_t hw_code, uint16_t hw_subcode);
BBChipID Find(uint16_t hw_code, uint16_t hw_subcode, uint16_t sw_ver);
BBChipID FindByName(std::string_view name);
BBChipID FindByType(uint32_t bbchip_type);
// The revision of an identified chip that runs the DSP firmware in its dsp_ver.
BBChipID FindByDSPVersion(const BBChipID& chip);
}  // namespace BBChipIDMap

// One for each run of rows of one type: a type that comes back later is listed again.
std::vector<uint32_t> ListBBChipTypes();
std::vector<std::string_view> ListBBChipNames();

// The chip whose code serves this one.
uint32_t GetBaseBBChipType(uint32_t bbchip_type);

// Whether a layout for the first fits a target that was found to be the second. Of some chips that
// share a hardware code nothing tells which it is.
bool IsTakenForSameChip(uint32_t layout_type, uint32_t found_type);

}  // namespace burnkit
