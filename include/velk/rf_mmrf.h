// Tests and calibration that the radios of a target share: LTE, NR and the crystal behind them all.
//
// All functions wait for the target, at least as long as VELK_SetAPITimoutValue says. They give
// VELK_NOT_IMPLEMENTED when the target doesn't know the command and VELK_FAILED when it refuses.
#ifndef VELK_RF_MMRF_H
#define VELK_RF_MMRF_H

#include "velk/rf_mmrf_anchor.h"
#include "velk/rf_mmrf_antenna.h"
#include "velk/rf_mmrf_capability.h"
#include "velk/rf_mmrf_car_kit.h"
#include "velk/rf_mmrf_config_v7.h"
#include "velk/rf_mmrf_config_v8.h"
#include "velk/rf_mmrf_config_v9.h"
#include "velk/rf_mmrf_coupler.h"
#include "velk/rf_mmrf_crystal.h"
#include "velk/rf_mmrf_cw.h"
#include "velk/rf_mmrf_cw_v9.h"
#include "velk/rf_mmrf_dpd_fr2.h"
#include "velk/rf_mmrf_dpd_v7.h"
#include "velk/rf_mmrf_dpd_v8.h"
#include "velk/rf_mmrf_dpd_v9.h"
#include "velk/rf_mmrf_et_bias_v7.h"
#include "velk/rf_mmrf_et_delay_v7.h"
#include "velk/rf_mmrf_et_log.h"
#include "velk/rf_mmrf_et_v7.h"
#include "velk/rf_mmrf_et_v8.h"
#include "velk/rf_mmrf_et_v9.h"
#include "velk/rf_mmrf_factory.h"
#include "velk/rf_mmrf_fhc.h"
#include "velk/rf_mmrf_fhc_v9.h"
#include "velk/rf_mmrf_lab_tuning.h"
#include "velk/rf_mmrf_power.h"
#include "velk/rf_mmrf_routes.h"
#include "velk/rf_mmrf_self_cal_v7.h"
#include "velk/rf_mmrf_srs.h"
#include "velk/rf_mmrf_tas_v9.h"
#include "velk/rf_mmrf_trx.h"
#include "velk/rf_mmrf_trx_tuning.h"
#include "velk/rf_mmrf_trx_v9.h"

#endif
