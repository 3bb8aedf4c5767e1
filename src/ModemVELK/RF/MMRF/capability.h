// Which calibrations the target supports, for commands that depend on it.
#pragma once

#include <cstdint>

#include "VelkHandle/fun_log_sentry.h"
#include "velk/mmrf/capability.h"

// As a part of another call. It first asks whether the target knows the command at all:
// VELK_NOT_IMPLEMENTED when it doesn't.
VELK_RESULT QueryCalibrationItems(const CVELKFunLogSentry& call, std::uint32_t ms_timeout,
                                  MMRfCalibrationItems* items);
