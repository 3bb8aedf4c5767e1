// Tests and calibration of the GSM radio.
//
// The older functions return once the request is sent, and call back with the answer; without a
// callback nobody learns what became of it. Those with a time-out wait for the answer, at least as
// long as VELK_SetAPITimoutValue says, and give VELK_FAILED when the target refuses, or when its
// answer lacks what it should tell.
//
// A result is valid after VELK_SUCCESS. After a refusal it is either as it was, or has what that
// answer told and zeros; it never has the values of an earlier command.
//
// Levels, gains, powers, frequencies and times pass through as they are. Where no unit stands
// beside them, they have that of the target's software.
#ifndef VELK_RF_GSM_H
#define VELK_RF_GSM_H

#include "velk/gsm/baseband.h"
#include "velk/gsm/chip.h"
#include "velk/gsm/fdt.h"
#include "velk/gsm/nsft.h"
#include "velk/gsm/power.h"
#include "velk/gsm/reception.h"
#include "velk/gsm/records.h"
#include "velk/gsm/rx_data.h"
#include "velk/gsm/transmission.h"
#include "velk/gsm/tx_data.h"
#include "velk/gsm/types.h"

#endif
