// Tests and calibration of the WCDMA radio.
//
// All functions wait for the target, at least as long as VELK_SetAPITimoutValue says. They give
// VELK_FAILED when the answer lacks a table that it announces, and when the target refuses.
//
// Not so the scans and measurements of the first generation: the target's verdict is the result's
// "ok" or "status" there, where it has one. What a target doesn't tell is 0.
//
// Levels, gains, powers, frequencies and times pass through as they are. Where no unit stands
// beside them, they have that of the target's software.
#ifndef VELK_RF_3G_H
#define VELK_RF_3G_H

#include "velk/rf_3g_bands.h"
#include "velk/rf_3g_cal_data.h"
#include "velk/rf_3g_chip.h"
#include "velk/rf_3g_crystal.h"
#include "velk/rf_3g_fhc.h"
#include "velk/rf_3g_gains.h"
#include "velk/rf_3g_hwtpc.h"
#include "velk/rf_3g_nsft.h"
#include "velk/rf_3g_reception.h"
#include "velk/rf_3g_records.h"
#include "velk/rf_3g_transmission.h"

#endif
