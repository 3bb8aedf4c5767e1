#include "ModemVELK/RF/rf_chips.h"

#include <algorithm>

#include "VelkHandle/handle_table.h"

const char* RfChipName(int handle, const char* function, std::span<const RfChip> chips,
                       std::uint32_t id) {
  const auto chip = std::ranges::find(chips, id, &RfChip::id);
  const char* const name = chip != chips.end() ? chip->name : "Unknown ID";
  const VELK_HANDLE* const owner = MHA::Instance().FindHandle(handle);
  const HandleTrace trace = owner != nullptr ? owner->trace() : LibraryTrace(handle);
  if (const auto line = trace.Info()) {
    line.Print("%s(): id(%u)", function, id);
    line.Print("%s(): id(%u) name(%s)", function, id, name);
  }
  return name;
}
