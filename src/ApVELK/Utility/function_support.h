// Whether the application processor knows the request behind a function.
#pragma once

#include "VelkHandle/fun_log_sentry.h"

// As the exported query, as a part of another call. `function` may be null.
VELK_RESULT SP_VELK_QueryIfFunctionSupportedByTargetInternal_r(const CVELKFunLogSentry& call,
                                                               unsigned ms_timeout,
                                                               const char* function);
