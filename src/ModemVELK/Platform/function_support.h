// Whether the target knows the command behind an exported function.
#pragma once

#include "VelkHandle/fun_log_sentry.h"

// VELK_QueryIfFunctionSupportedByTarget_r as a part of another call, whose cancel it heeds.
VELK_RESULT QueryIfFunctionSupported(const CVELKFunLogSentry& call, unsigned ms_timeout,
                                     const char* function);
