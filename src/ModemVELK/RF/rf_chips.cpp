#include "ModemVELK/RF/rf_chips.h"

#include <algorithm>

#include "CommonUtility/HandleTrace.h"

const char* RfChipName(const char* function, std::span<const RfChip> chips, std::uint32_t id) {
  const auto chip = std::ranges::find(chips, id, &RfChip::id);
  const char* const name = chip != chips.end() ? chip->name : "Unknown ID";
  LibraryTrace().Info().Print("%s(): id(%u) name(%s)", function, id, name);
  return name;
}
