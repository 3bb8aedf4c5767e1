// A target.ini of a test's own.
#pragma once

#include <string>

#include "BurnkitLib/host/target_settings.h"
#include "support/scratch_folder.h"

namespace burnkit {

// Holds while the object lives: ScopedSettings settings("SoftwareResetKey=0x1234\n");
class ScopedSettings {
 public:
  explicit ScopedSettings(const std::string& lines) {
    const ScratchFolder folder;
    TargetSettings::Replace(TargetSettings::Read(folder.Write("target.ini", "[Target]\n" + lines)));
  }
  ~ScopedSettings() { TargetSettings::Replace({}); }
  ScopedSettings(const ScopedSettings&) = delete;
};

}  // namespace burnkit
