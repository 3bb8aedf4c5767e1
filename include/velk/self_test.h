// Numbered tests of the library against the target of handle 0, which the caller has connected.
// They run on the caller's thread; the trace of that handle has the details.
//
//   1324          the SIM hardware
//   1325, 1328    the car-kit mapping, up to V5 and from V7. [MMRF TEST] mode, rat, tas
//   1326          SETS, then reads a power offset of the GSM radio. [RF TEST] set_band, set_isEPSK,
//                 set_power_apcdac_offset, set_power_db_offset, get_band, get_isEPSK
//   1327          SETS, then reads one of the WCDMA radio, with set_nvram for good. [URF TEST]
//                 set_nvram, set_band, set_uarfcn, set_offset, get_band
//   3000, 3001    up to 63,488 bytes to the customer's code, which must send them back
//   10006         the serial link to the radio chip
//   23218         the configuration of a V8 radio
//
// These need the application processor (sp_velk.h):
//
//   10001         fetches its NVRAM database and loads it; 10002 and 10003 need that
//   10002         reads the record with the Bluetooth address
//   10003         OVERWRITES that record: the phone loses its Bluetooth address
//   10004         backs its NVRAM up into NVRAM.map and NVRAM.bat, which are replaced
//   10005         OVERWRITES its NVRAM from these files, and then deletes them
//
// All files lie in the current folder, also VELK_UnitTest.ini with the settings above. One that is
// missing is 0, but `mode` of 1328 is 1.
#ifndef VELK_SELF_TEST_H
#define VELK_SELF_TEST_H

#include "velk/types.h"

typedef struct VELK_TestCase {
  uint32_t id;
  const char* description;
} VELK_TestCase;

typedef void (*VELK_UT_Print_CallBack_T)(const char* message, void* param);

// All tests in the order of their ids. The table is the library's, and stays. Both pointers may be
// null; the second is also the result.
VELK_API int* VELK_QueryTestCase(const VELK_TestCase** table_out, int* count_out);

// Runs the tests in the order of the list, up to the first that fails: false then. Ids that don't
// exist are skipped. `print` may be null.
VELK_API bool VELK_UnitTest(const uint32_t* ids, int count, VELK_UT_Print_CallBack_T print,
                            void* param);

#endif
