// Copying a stretch of the target's storage into a read-back entry's file or buffer. Results are
// those of the agent's commands (commands.h). Broken packets are asked for again; a file keeps what
// has arrived before a failure, or what it held when nothing has.
#pragma once

#include "BurnkitLib/agent/da_cmd.h"
#include "BurnkitLib/images/rb_handle.h"
#include "burnkit/download.h"

namespace burnkit {

// From NOR, eMMC and SD storage.
STATUS_E CMD_ReadBack(DA_cmd& da, const RB_HANDLE& list, const RB_ENTRY& entry,
                      const Burnkit_Readback_Arg& arg);

// The agent decides how many bytes the pages make: that depends on the entry's read flag.
// `bytes_read`, when given, tells how many have arrived, also after a failure.
STATUS_E CMD_NAND_ReadBack(DA_cmd& da, const RB_HANDLE& list, const RB_ENTRY& entry,
                           const Burnkit_Readback_Arg& arg, uint64_t* bytes_read = nullptr);

}  // namespace burnkit
