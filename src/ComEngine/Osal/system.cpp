#include "ComEngine/Osal/system.h"

#include <atomic>
#include <cstdio>

#include "System/ports.h"
#include "System/text.h"

namespace {
std::atomic<bool> g_message_box_suppressed{false};
}  // namespace

bool OsalListDriverlessDevices(std::vector<OsalDevicePair>* devices) {
  for (const sys::UnservedDevice& device : sys::ListUnservedDevices()) {
    devices->push_back({sys::Widen(device.description), sys::Widen(device.hardware_id)});
  }
  return true;
}

void OsalMessageBox(int level, const char* text) {
  if (g_message_box_suppressed || *text == '\0') return;
  const char* const kind = level == 1 ? "Warning" : level == 2 ? "Error" : "Information";
  const std::string line = sys::Format("%s: %s\n", kind, text);
  sys::DebugOutput(line);
  std::fputs(line.c_str(), stderr);
}

bool OsalSetMessageBoxSuppressed(bool on) { return g_message_box_suppressed = on; }

bool OsalIsMessageBoxSuppressed() { return g_message_box_suppressed; }
