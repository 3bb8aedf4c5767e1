#include <algorithm>
#include <iterator>

#include "burnkit/enums.h"
#include "burnkit/status.h"

namespace {

struct StatusName {
  STATUS_E status;
  const char* name;
};

#define BURNKIT_STATUS(name, value) {static_cast<STATUS_E>(value), #name},
constexpr StatusName kStatusNames[] = {
#include "burnkit/status_codes.def"
};
#undef BURNKIT_STATUS

}  // namespace

const char* StatusToString(STATUS_E status) {
  const auto* found = std::find_if(std::begin(kStatusNames), std::end(kStatusNames),
                                   [&](const StatusName& row) { return row.status == status; });
  return found == std::end(kStatusNames) ? "??" : found->name;
}

const char* ExtClockToName(uint32_t ext_clock) {
  switch (ext_clock) {
    case EXT_13M:
      return "EXT_13M";
    case EXT_26M:
      return "EXT_26M";
    case EXT_39M:
      return "EXT_39M";
    case EXT_52M:
      return "EXT_52M";
    case AUTO_DETECT_EXT_CLOCK:
      return "AUTO_DETECT_EXT_CLOCK";
    case UNKNOWN_EXT_CLOCK:
      return "UNKNOWN_EXT_CLOCK";
    default:
      return "??";
  }
}
