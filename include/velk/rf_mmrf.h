// Tests and calibration that the radios of a target share: LTE, NR and the crystal behind them all.
//
// All functions wait for the target, at least as long as VELK_SetAPITimoutValue says. They give
// VELK_NOT_IMPLEMENTED when the target doesn't know the command and VELK_FAILED when it refuses.
#ifndef VELK_RF_MMRF_H
#define VELK_RF_MMRF_H

#include "velk/rf_mmrf_capability.h"
#include "velk/rf_mmrf_car_kit.h"
#include "velk/rf_mmrf_config_v7.h"
#include "velk/rf_mmrf_config_v8.h"
#include "velk/rf_mmrf_config_v9.h"
#include "velk/rf_mmrf_crystal.h"
#include "velk/rf_mmrf_cw.h"

#endif
