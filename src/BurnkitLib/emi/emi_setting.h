// Which of a preloader's records brings a target's DRAM up, and how the agent wants to be given it.
// Nothing here speaks to the target.
#pragma once

#include <optional>
#include <vector>

#include "BurnkitLib/emi/bloader_info.h"
#include "BurnkitLib/images/layout.h"
#include "burnkit/dram.h"

namespace burnkit {

enum class DramKind : uint32_t {
  kOneRecord,
  kComboDiscrete,  // a first record, then the one for the maker that the DRAM names
  kByDramInfo,     // the agent tells what the DRAM is, then it gets the record
  kWholeList,      // the agent chooses
  kNone,
};

// Announced in place of a version: the agent uses a setting of its own.
inline constexpr uint32_t kAgentsOwnSetting = 0xFFFFFFFF;

struct DRAM_INFO {
  uint32_t dram_type = 0, vendor_id = 0, rank0_size = 0, rank1_size = 0;
};

// For one target; the layout must outlive it.
struct EMISetting {
  using Select = STATUS_E (*)(EMISetting& emi, DRAM_SETTING* setting);

  // Places the record for the target's memory. Kind, version and length are final only after this,
  // since a board that no record is for may have a discrete DRAM.
  STATUS_E GetDramEMISetting(DRAM_SETTING* setting) { return select(*this, setting); }
  // For kComboDiscrete.
  STATUS_E QueryDramEMISettingByManufacturerID(uint32_t id, DRAM_SETTING* setting) const;
  // What the agent gets: of the placed record, or for kWholeList all records.
  std::vector<uint8_t> GetDramEMISettingData(const DRAM_SETTING& setting) const;
  // Whether the eMMC has the firmware that the placed record was made for, where records tell that.
  bool IsEMMCFWVerMatched(const DRAM_SETTING& setting) const;

  EMIBloaderInfo info;
  DA_REPORT report;
  DRAM_INFO dram_info = {};  // for kByDramInfo, before the record is asked for

  Select select = nullptr;
  DramKind kind = DramKind::kNone;
  uint32_t version = EMIBloaderInfo::kUnknownVersion;  // that is announced
  uint32_t length = 0;                                 // of a record on the wire
  std::vector<EMI_SETTINGS> records = {};              // each filled up with zeros
  std::vector<EMI_SETTINGS> discrete_list = {};        // for kComboDiscrete
};

// Nothing when the layout has no preloader that is loaded.
std::optional<EMISetting> CreateEMISetting(const Layout& layout, const DA_REPORT& report);

// IsEMMCFWVerMatched, unless "brom.ini" beside the program switches that check off.
bool DoEMMCFWVerCheck(const EMISetting& emi, const DRAM_SETTING& setting);

}  // namespace burnkit
