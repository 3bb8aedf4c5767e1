// What the library knows and doesn't export.
#pragma once

#include <cstdint>

#include "sp_velk/bluetooth.h"

// Sends the parameters without the opcode and ends with the first answer. Its callback must be
// given, and is never called.
VELK_RESULT SP_VELK_BT_SendHCICommand_Modify_r(int handle, unsigned ms_timeout,
                                               const BT_HCI_COMMAND* req,
                                               BT_HciEventCallback callback, void* user,
                                               std::uint8_t awaited_event);
