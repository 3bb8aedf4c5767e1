// Where a caller has his say on the way through the boot ROM. Either callback may be null.
#pragma once

#include "BurnkitLib/bootrom/brom_base.h"

namespace burnkit {

STATUS_E RunComInitStage(CALLBACK_COM_INIT_STAGE callback, void* arg, BRom_Base& brom);
STATUS_E RunBromStage(CALLBACK_IN_BROM_STAGE callback, void* arg, BRom_Base& brom);

}  // namespace burnkit
