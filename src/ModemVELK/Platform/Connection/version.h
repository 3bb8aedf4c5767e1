// Brings what a modem says of its versions into its handle's TargetVersions.
#pragma once

#include "VelkHandle/velk_handle.h"

// Asks the modem in operation for its versions, unless they are known.
VELK_RESULT GetActiveTargetVersionInfo(VELK_HANDLE& handle, bool with_flavor = false);
