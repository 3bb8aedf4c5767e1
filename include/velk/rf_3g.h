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

#include "velk/wcdma/bands.h"
#include "velk/wcdma/cal_data.h"
#include "velk/wcdma/chip.h"
#include "velk/wcdma/crystal.h"
#include "velk/wcdma/fhc.h"
#include "velk/wcdma/gains.h"
#include "velk/wcdma/hwtpc.h"
#include "velk/wcdma/nsft.h"
#include "velk/wcdma/reception.h"
#include "velk/wcdma/records.h"
#include "velk/wcdma/transmission.h"

#endif
