// Tests and calibration that the radios of a target share. What is said here holds for all the
// headers below.
//
// Commands came in generations: those up to V5 serve LTE, WCDMA and CDMA2000, those from V7 on LTE
// and NR. A target knows some of them. VELK_MMRf_GetRfCapability tells what it supports, and
// VELK_QueryIfFunctionSupportedByTarget whether it knows the command of one function.
//
// All functions wait for the target, at least as long as VELK_SetAPITimoutValue says. They give
// VELK_NOT_IMPLEMENTED when the target doesn't know the command and VELK_FAILED when it refuses.
// Up to V5 many notice a null result only after the target has done its work, and then give
// VELK_FAILED.
#ifndef VELK_RF_MMRF_H
#define VELK_RF_MMRF_H

// What the target has
#include "velk/rf_mmrf_antenna.h"
#include "velk/rf_mmrf_capability.h"
#include "velk/rf_mmrf_car_kit.h"
#include "velk/rf_mmrf_config_v7.h"
#include "velk/rf_mmrf_config_v8.h"
#include "velk/rf_mmrf_config_v9.h"
#include "velk/rf_mmrf_routes.h"

// Single measurements and settings
#include "velk/rf_mmrf_crystal.h"
#include "velk/rf_mmrf_cw.h"
#include "velk/rf_mmrf_cw_v9.h"
#include "velk/rf_mmrf_factory.h"
#include "velk/rf_mmrf_front_end.h"
#include "velk/rf_mmrf_power.h"
#include "velk/rf_mmrf_self_test.h"

// Calibration of the receive and transmit paths
#include "velk/rf_mmrf_anchor.h"
#include "velk/rf_mmrf_coupler.h"
#include "velk/rf_mmrf_fhc.h"
#include "velk/rf_mmrf_fhc_v9.h"
#include "velk/rf_mmrf_self_cal.h"
#include "velk/rf_mmrf_self_cal_v7.h"
#include "velk/rf_mmrf_srs.h"
#include "velk/rf_mmrf_tas_v9.h"
#include "velk/rf_mmrf_trx.h"
#include "velk/rf_mmrf_trx_tuning.h"
#include "velk/rf_mmrf_trx_v9.h"

// Digital pre-distortion
#include "velk/rf_mmrf_dpd.h"
#include "velk/rf_mmrf_dpd_delay.h"
#include "velk/rf_mmrf_dpd_fr2.h"
#include "velk/rf_mmrf_dpd_pa.h"
#include "velk/rf_mmrf_dpd_pa_v3.h"
#include "velk/rf_mmrf_dpd_v7.h"
#include "velk/rf_mmrf_dpd_v8.h"
#include "velk/rf_mmrf_dpd_v9.h"

// Envelope tracking
#include "velk/rf_mmrf_et.h"
#include "velk/rf_mmrf_et_bias_v7.h"
#include "velk/rf_mmrf_et_delay_v7.h"
#include "velk/rf_mmrf_et_log.h"
#include "velk/rf_mmrf_et_v3.h"
#include "velk/rf_mmrf_et_v5.h"
#include "velk/rf_mmrf_et_v7.h"
#include "velk/rf_mmrf_et_v8.h"
#include "velk/rf_mmrf_et_v9.h"
#include "velk/rf_mmrf_lab_tuning.h"

#endif
