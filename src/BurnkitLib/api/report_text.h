// The agent's report in words, for people.
#pragma once

#include "burnkit/report.h"

namespace burnkit {

// Tells the log who has made the storage that the agent found, and how it is divided.
void DumpDevice(const DA_REPORT& report);

}  // namespace burnkit
