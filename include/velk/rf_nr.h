// Tests and calibration of the NR radio. What is said here holds for all the headers below.
//
// All functions wait for the target, at least as long as VELK_SetAPITimoutValue says. They give
// VELK_NOT_IMPLEMENTED when the target doesn't know the command, and VELK_FAILED when it refuses or
// when its answer doesn't fill the result. A result stays as it was then.
//
// Requests and results travel as they are. So a number without a unit beside it has that of the
// target's software, and a count in a result may exceed its array. Members that only the target's
// own description tells are reserved here.
//
// The pairs ..._DQ_cnt_r and ..._DQ_data_r work as those of velk/rf_lte.h do.
#ifndef VELK_RF_NR_H
#define VELK_RF_NR_H

#include "velk/nr/capability.h"
#include "velk/nr/fr2.h"
#include "velk/nr/fr2_self_cal.h"
#include "velk/nr/nsft.h"
#include "velk/nr/rx.h"
#include "velk/nr/tx.h"
#include "velk/rf_sequencer.h"

#endif
