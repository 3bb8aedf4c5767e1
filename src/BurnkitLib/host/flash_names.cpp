#include "BurnkitLib/host/flash_names.h"

#include <algorithm>

#include "BurnkitLib/host/trace.h"
#include "burnkit/report.h"

namespace burnkit {

const char* FlashDeviceNameMap::GetName(uint16_t id) const {
  const auto entry = std::ranges::find(m_entries, id, &Entry::id);
  return entry == m_entries.end() ? "Unnamed Flash" : entry->name;
}

void FlashDeviceNameMap::DumpDebug() const {
  VelkTrace().Print("FlashDeviceNameMap::DumpDebug():  ");
  for (const auto& [id, name] : m_entries) VelkTrace().Print("\t[%d] %-40s", id, name);
}

}  // namespace burnkit

const char* GetNorFlashNameByTypeId(uint16_t id) { return burnkit::kNorFlashNames.GetName(id); }

const char* GetNandFlashNameByTypeId(uint16_t id) { return burnkit::kNandFlashNames.GetName(id); }
