// The settings of the memory controller that a boot loader carries, and the one that fits a target.
#pragma once

#include <memory>

#include "BurnkitLib/images/rom_file.h"
#include "burnkit/files.h"
#include "burnkit/report.h"

namespace burnkit {

// What the agent asks before it can use the target's DRAM. One object serves one connect; it may
// borrow the boot loader's bytes and the report it was made from.
class EMISetting {
 public:
  // How the agent wants to be told.
  enum Type : uint32_t {
    kOneRecord,
    kComboDiscrete,  // one record, then one for the DRAM manufacturer that the agent reports
    kDramInfo,       // the agent describes its DRAM first
    kAllRecords,
    kNone,
  };
  static constexpr uint32_t kAgentDefault = 0xFFFFFFFF;  // as a version

  virtual ~EMISetting() = default;
  // Finds the record for the target.
  virtual STATUS_E GetDramEMISetting(DRAM_SETTING& setting) = 0;
  virtual STATUS_E QueryDramEMISettingByManufacturerID(uint32_t id, DRAM_SETTING& setting) = 0;
  // What the agent receives.
  virtual const uint8_t* GetDramEMISettingData(const DRAM_SETTING& setting) const = 0;
  virtual uint32_t GetDramEMISettingLength() const = 0;
  virtual Type GetDramEMISettingType() const = 0;
  virtual uint32_t GetDramEMISettingVersion() const = 0;
};

// S_DL_GET_DRAM_SETTING_FAIL when the boot loader has no setting, S_UNSUPPORTED_OPERATION for chips
// whose settings aren't known; *out is null then.
STATUS_E CreateEMISetting(const DA_REPORT& report, const RomFile& preloader,
                          std::unique_ptr<EMISetting>* out);

}  // namespace burnkit
