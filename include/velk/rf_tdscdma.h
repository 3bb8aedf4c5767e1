// Tests and calibration of the TD-SCDMA radio.
//
// All functions wait for the target, at least as long as VELK_SetAPITimoutValue says. A negative
// handle is the default one, and the forms without a handle pass -1. Numbers that a call tells are
// 0 when it has failed; records stay as they were.
//
// Levels, gains, powers, frequencies and times pass through as they are. Where no unit stands
// beside them, they have that of the target's software.
#ifndef VELK_RF_TDSCDMA_H
#define VELK_RF_TDSCDMA_H

#include "velk/tdscdma/lists.h"
#include "velk/tdscdma/nvram.h"
#include "velk/tdscdma/tests.h"

// The auxiliary channel, over which all of them speak, for commands of the caller's own making.
//
// A command has 1 to 2,000 bytes: the length of its parameters (16 bits, little-endian), its code,
// a spare byte, the parameters. The answer is alike, with a return code in place of the code, which
// this function doesn't look at. `data_out` has room for 2,000 bytes; a longer answer is cut there.
// VELK_FAILED, with a length of 0, when the target refuses to pass the command on.
VELK_API VELK_RESULT VELK_Aux_Func(int ms_timeout, const unsigned char* data_in, int data_in_len,
                                   unsigned char* data_out, int* data_out_len);
VELK_API VELK_RESULT VELK_Aux_Func_r(int handle, int ms_timeout, const unsigned char* data_in,
                                     int data_in_len, unsigned char* data_out, int* data_out_len);

#endif
