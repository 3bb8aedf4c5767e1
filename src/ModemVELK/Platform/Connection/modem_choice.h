// What can only be learnt of a modem by switching to it for a while.
#pragma once

#include "VelkHandle/velk_handle.h"

// As GetActiveTargetVersionInfo, for any modem and software of it. The one in operation is the same
// afterwards, also after a failure.
VELK_RESULT GetTargetVersionInfo_Ex(VELK_HANDLE& handle, unsigned modem, unsigned modem_type,
                                    bool with_flavor = false);

// As CheckActiveDbVersion, for any modem and software of it. A target with signatures is only asked
// for that of the modem in operation.
VELK_RESULT CheckDbVersion(VELK_HANDLE& handle, unsigned modem, unsigned modem_type = 0);
