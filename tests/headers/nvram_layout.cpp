#include "velk/nvram.h"

static_assert(sizeof(LID_Info) == 72 && offsetof(LID_Info, lid_name) == 8);
static_assert(sizeof(NVRAM_GetDiskInfo_Cnf) == 20 && offsetof(NVRAM_GetDiskInfo_Cnf, status) == 16);
static_assert(sizeof(FT_NVRAM_WRITE_CNF) == 6 && sizeof(FT_NVRAM_4BYTES_LID_WRITE_CNF) == 8);
