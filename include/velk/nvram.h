// The modem's non-volatile memory.
#ifndef VELK_NVRAM_H
#define VELK_NVRAM_H

#include "velk/nvram_database.h"
#include "velk/types.h"

#endif
