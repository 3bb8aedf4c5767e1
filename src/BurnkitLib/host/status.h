// Writes all status codes and their names to the log.
#pragma once

#include "burnkit/enums.h"
#include "burnkit/status.h"

namespace burnkit {

void DumpStatusCodeTable();

}  // namespace burnkit
