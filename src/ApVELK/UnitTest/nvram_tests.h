// The self-tests of VELK_UnitTest that work with the application processor's NVRAM.
#pragma once

#include "ModemVELK/UnitTest/modem_tests.h"

bool UT_SP_VELK_NVRAM_Init(const ModemTestRun& run);
bool UT_SP_VELK_NVRAM_Read(const ModemTestRun& run);
bool UT_SP_VELK_NVRAM_Write(const ModemTestRun& run);
bool UT_SP_VELK_NVRAM_Backup(const ModemTestRun& run);
bool UT_SP_VELK_NVRAM_Restore(const ModemTestRun& run);
