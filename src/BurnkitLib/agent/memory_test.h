// The agent tests or dumps a memory. Results are those of the agent's commands (commands.h).
#pragma once

#include "BurnkitLib/agent/da_cmd.h"
#include "burnkit/memory_test.h"

namespace burnkit {

// The arguments have been checked. `result->m_ret` is set only by the agent's verdict and by the
// test's own stop word.
STATUS_E CMD_Memory_Test(DA_cmd& da, const Burnkit_MemoryTest_Arg& arg,
                         Burnkit_MemoryTest_Result* result);

}  // namespace burnkit
