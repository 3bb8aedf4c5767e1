// All families of commands. A new one needs its line here, and nothing else outside of its folder.
#include "VelkHandle/handle_state.h"

extern const Family kBaseband, kVersion;

std::span<const Family* const> Families() {
  static constexpr const Family* kFamilies[] = {
      &kBaseband,
      &kVersion,
  };
  return kFamilies;
}
