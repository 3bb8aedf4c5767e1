// Whether a layout fits the storage that the agent found.
#pragma once

#include "BurnkitLib/images/layout.h"
#include "burnkit/report.h"

namespace burnkit {

// The storage to work on: the wanted one when the agent found it, else the first that it found.
uint32_t GetTargetStorageType(uint32_t wanted, const DA_REPORT& report);

// What the agent said when it looked for that storage. Agents don't tell of UFS: S_DONE.
STATUS_E DetectionResult(uint32_t storage_type, const DA_REPORT& report);

// In bytes; 0 for a storage that agents don't tell of. An eMMC has its other parts beside its user
// area.
uint64_t GetStorageSize(const DA_REPORT& report, uint32_t storage_type, bool user_area_only);
// How far into its storage an address of the layout lies. Those of a NOR may begin where the bus
// has it.
uint64_t OffsetInStorage(const Layout& layout, uint64_t address);

// Or S_STORAGE_NOT_MATCH and S_NOT_ENOUGH_STORAGE_SPACE, which the last-error message explains.
STATUS_E IsStorageTypeMatch(const Layout& layout, const DA_REPORT& report);
STATUS_E IsStorageSizeEnough(const Layout& layout, const DA_REPORT& report);

}  // namespace burnkit
