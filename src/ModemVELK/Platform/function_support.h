// Whether the target knows the command behind an exported function.
#pragma once

#include "VelkHandle/fun_log_sentry.h"

// VELK_QueryIfFunctionSupportedByTarget_r as a part of another call, whose cancel it heeds.
VELK_RESULT QueryIfFunctionSupported(const CVELKFunLogSentry& call, unsigned ms_timeout,
                                     const char* function);
// Its first question, which goes to the target's test task. The call has a handle.
VELK_RESULT VELK_QueryIfFunctionSupportedByFtTask_r(const CVELKFunLogSentry& call,
                                                    unsigned ms_timeout, const char* function);
