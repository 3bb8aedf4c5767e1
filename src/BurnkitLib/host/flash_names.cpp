#include "burnkit/report.h"

const char* GetNorFlashNameByTypeId(uint16_t) { return "Unnamed Flash"; }

const char* GetNandFlashNameByTypeId(uint16_t) { return "Unnamed Flash"; }
