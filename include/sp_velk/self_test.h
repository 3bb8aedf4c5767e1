// Numbered tests of the library against the phone of handle 0, which the caller has connected.
//
// NEVER RUN THE WHOLE LIST ON A PHONE THAT IS TO BE SOLD. These tests
//   wipe or format its storage      5003, 5004, 72001 to 72005
//   reset or overwrite its NVRAM    31005, 31006; of Wi-Fi 402, 11005; of Bluetooth 802;
//                                   of the sensors 51003, 54003
//   install keys                    94001, 97001
//   change its settings             61005, 73003, 81004, 81007, 95007, 95010
//   write registers or pins         11003, 14005, 92001
//   transmit                        404 to 407, 11009, 11017, 14009
//   reboot it or end the link       3080, 5008, 5011, 41004, 41005
//
// A test appends "PASS!" or "Fail!" for each call to WmVelkUnitTestLogFile.log in the state folder,
// ~/.local/state/velk/. That is the call's result: what the phone has told isn't judged. The files
// of 31004, 31005 and 61002 lie there too.
//
//   5005 to 5008, 5011, 5021, 5022, 11018, 41001, 61001 to 61006 and 81003 write no verdict.
//   5015 and 13002 write "PASS!" without a call.
//   31002 and 31003 name no record, so the library refuses them.
//   61002 switches the library's log on; without a file, that goes to the standard output.
//   12002 begins its sentence with "$P817", where a real chip wants its maker's letters after "P".
//
// Four tests need settings of unit_test_config.ini beside the program:
//   31001   [NVRAM] NVRAM_DataBase_Path       94001   [DRMKEY] DRMKEY_Install_Path
//   73002   [ENCRYPTED] Password              97001   [HDCP] HDCP_File_Path, HDCP_CekFile_Path
#ifndef SP_VELK_SELF_TEST_H
#define SP_VELK_SELF_TEST_H

#include "velk/self_test.h"

// As VELK_QueryTestCase.
VELK_API int* SP_VELK_QueryTestCase(const VELK_TestCase** table_out, int* count_out);

// Runs the tests in the order of the list. Ids that don't exist are skipped. Only a missing setting
// ends the run. The standard error output says when the log can't be opened or written.
VELK_API void SP_VELK_UnitTest(const uint32_t* ids, int count);

#endif
