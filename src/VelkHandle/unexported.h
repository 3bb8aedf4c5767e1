// What the library knows and doesn't export.
#pragma once

#include "VelkHandle/velk_handle.h"

// The modules between which requests to the application processor travel, as its database numbers
// them; 0 where it doesn't.
struct ApAddresses {
  int source = 0, destination = 0, service = 0;
};
ApAddresses GetApAddresses(VELK_HANDLE& handle);
