// Tests and calibration of the LTE radio. What is said here holds for all the headers below.
//
// All functions wait for the target, at least as long as VELK_SetAPITimoutValue says. Unless said
// otherwise they give VELK_FAILED when the target refuses, or when its counts and offsets pass its
// data or the caller's record, and they leave a result as it was when no answer comes. Members that
// only the target's own description tells are reserved here.
//
// Levels, gains, powers, frequencies and times pass through as they are. Where no unit stands
// beside them, they have that of the target's software.
//
// Unless said otherwise, functions that take no more than a time-out and perhaps a result give
// VELK_FAILED for every failure: a time-out, a cancel and an invalid handle too. What the target
// leaves out of their result is 0, but it must tell something, and a count in it may exceed its
// array. The result may be null, but for the tables of bands, routes and carriers.
//
// A list of any length is fetched by two calls, ..._DQ_cnt_r and ..._DQ_data_r, which tell failures
// apart. Each asks the target anew, and the second needs room for as many entries as the first has
// counted. It gives VELK_FAILED when there are more by then, and both do when there are more than
// the count can tell.
#ifndef VELK_RF_LTE_H
#define VELK_RF_LTE_H

#include "velk/lte/amplifier.h"
#include "velk/lte/ca_tables.h"
#include "velk/lte/ca_tables_v3.h"
#include "velk/lte/capability.h"
#include "velk/lte/et.h"
#include "velk/lte/fhc.h"
#include "velk/lte/mixed_rx.h"
#include "velk/lte/nsft.h"
#include "velk/lte/route_settings.h"
#include "velk/lte/routes.h"
#include "velk/lte/rx.h"
#include "velk/lte/sensitivity.h"
#include "velk/lte/settings.h"
#include "velk/lte/tx.h"
#include "velk/lte/tx_routes.h"
#include "velk/rf_sequencer.h"

#endif
