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

#include "velk/rf_gsm_baseband.h"
#include "velk/rf_gsm_chip.h"
#include "velk/rf_gsm_fdt.h"
#include "velk/rf_gsm_nsft.h"
#include "velk/rf_gsm_power.h"
#include "velk/rf_gsm_reception.h"
#include "velk/rf_gsm_records.h"
#include "velk/rf_gsm_rx_data.h"
#include "velk/rf_gsm_transmission.h"
#include "velk/rf_gsm_tx_data.h"
#include "velk/rf_gsm_types.h"

#endif
