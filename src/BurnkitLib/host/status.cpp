#include "BurnkitLib/host/status.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "BurnkitLib/host/trace.h"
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

void burnkit::DumpStatusCodeTable() {
  constexpr std::pair<STATUS_E, STATUS_E> kFamilies[] = {
      {0, 0}, {1000, 1042}, {2000, 2048}, {3000, 3185}, {4000, 4059}, {5000, 5085}, {6000, 6128}};
  VelkTrace().Print("================= STATUS_E CODE BEGIN ===================");
  for (const auto& [first, last] : kFamilies) {
    for (STATUS_E status = first; status <= last; ++status) {
      VelkTrace().Print("(%4d) %-50s", status, StatusToString(status));
    }
  }
  VelkTrace().Print("================== STATUS_E CODE END ====================");
}
