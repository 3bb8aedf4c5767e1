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
#include "velk/mmrf/antenna.h"
#include "velk/mmrf/capability.h"
#include "velk/mmrf/car_kit.h"
#include "velk/mmrf/config_v7.h"
#include "velk/mmrf/config_v8.h"
#include "velk/mmrf/config_v9.h"
#include "velk/mmrf/routes.h"

// Single measurements and settings
#include "velk/mmrf/crystal.h"
#include "velk/mmrf/cw.h"
#include "velk/mmrf/cw_v9.h"
#include "velk/mmrf/factory.h"
#include "velk/mmrf/front_end.h"
#include "velk/mmrf/power.h"
#include "velk/mmrf/self_test.h"

// Calibration of the receive and transmit paths
#include "velk/mmrf/anchor.h"
#include "velk/mmrf/coupler.h"
#include "velk/mmrf/fhc.h"
#include "velk/mmrf/fhc_v9.h"
#include "velk/mmrf/self_cal.h"
#include "velk/mmrf/self_cal_v7.h"
#include "velk/mmrf/srs.h"
#include "velk/mmrf/tas_v9.h"
#include "velk/mmrf/trx.h"
#include "velk/mmrf/trx_tuning.h"
#include "velk/mmrf/trx_v9.h"

// Digital pre-distortion
#include "velk/mmrf/dpd.h"
#include "velk/mmrf/dpd_delay.h"
#include "velk/mmrf/dpd_fr2.h"
#include "velk/mmrf/dpd_pa.h"
#include "velk/mmrf/dpd_pa_v3.h"
#include "velk/mmrf/dpd_v7.h"
#include "velk/mmrf/dpd_v8.h"
#include "velk/mmrf/dpd_v9.h"

// Envelope tracking
#include "velk/mmrf/et.h"
#include "velk/mmrf/et_bias_v7.h"
#include "velk/mmrf/et_delay_v7.h"
#include "velk/mmrf/et_log.h"
#include "velk/mmrf/et_v3.h"
#include "velk/mmrf/et_v5.h"
#include "velk/mmrf/et_v7.h"
#include "velk/mmrf/et_v8.h"
#include "velk/mmrf/et_v9.h"
#include "velk/mmrf/lab_tuning.h"

#endif
