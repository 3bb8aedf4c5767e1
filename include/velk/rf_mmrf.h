// Tests and calibration that the radios of a target share: LTE, NR and the crystal behind them all.
//
// All functions wait for the target, at least as long as VELK_SetAPITimoutValue says. They give
// VELK_NOT_IMPLEMENTED when the target doesn't know the command and VELK_FAILED when it refuses.
#ifndef VELK_RF_MMRF_H
#define VELK_RF_MMRF_H

#include "velk/rf_mmrf_config_items.h"
#include "velk/rf_mmrf_crystal.h"
#include "velk/rf_mmrf_cw.h"

#endif
