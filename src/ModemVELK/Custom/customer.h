// The channel to a customer's own code on the target.
#pragma once

#include "VelkHandle/fun_log_sentry.h"

// VELK_Customer_Func_r with another limit for both directions, as the self-tests need it.
VELK_RESULT VELK_Customer_InternalGeneralFunction_r(const CVELKFunLogSentry& call,
                                                    unsigned ms_timeout,
                                                    const unsigned char* data_in, int data_in_len,
                                                    unsigned char* data_out, int* data_out_len,
                                                    int limit);
