// The download library's log, on for as long as the object lives.
#pragma once

#include <string>

#include "burnkit/debug.h"

namespace burnkit {

class RecordedLog {
 public:
  RecordedLog() {
    Brom_Debug_SetVelkCoreLogObserver(this, [](void* self, uint32_t, const char* line) {
      static_cast<RecordedLog*>(self)->text += line;
    });
    Brom_DebugOn();
  }
  ~RecordedLog() {
    Brom_DebugOff();
    Brom_Debug_SetVelkCoreLogObserver(nullptr, nullptr);
  }
  RecordedLog(const RecordedLog&) = delete;

  std::string text;
};

}  // namespace burnkit
