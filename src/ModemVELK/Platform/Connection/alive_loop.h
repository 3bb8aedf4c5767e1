// The second half of a connect: waits until the modem answers, and then asks it for what the
// library must know of it.
#pragma once

#include "ModemVELK/Platform/Connection/boot_wait.h"

// Both work on an open port, and give VELK_SUCCESS or what BootWait gives.

// Opens the target's end of the port, where the protocol has such a thing.
VELK_RESULT VELK_InternalInitCOMPort_r(BootWait* wait);
// The report, which may be null, learns the final baud rate. Also VELK_COMMUNICATION_ERROR when the
// port can't be set, and VELK_NVRAM_DB_INCONSISTENT from a modem that otherwise is connected.
VELK_RESULT CheckAlive(BootWait* wait, VELK_Connect_Report* report);
