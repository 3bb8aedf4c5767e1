// How many radio modes a chip has, as its fuses tell.
#pragma once

#include "BurnkitLib/bootrom/brom_base.h"

namespace burnkit {

// 1 to 6. S_BK_GET_MODEM_FAIL for a chip whose fuses aren't known; *modem_type is 0 after any
// failure.
STATUS_E Burnkit_GetSupportModemInternal(BRom_Base& brom, uint32_t* modem_type);

}  // namespace burnkit
