// All families of commands. A new one needs its line here, and nothing else outside of its folder.
#include "VelkHandle/handle_state.h"

extern const Family kBaseband, kRequirements, kSla, kVersion;

std::span<const Family* const> Families() {
  static constexpr const Family* kFamilies[] = {
      &kBaseband,
      &kRequirements,
      &kSla,
      &kVersion,
  };
  return kFamilies;
}
