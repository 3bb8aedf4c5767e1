// The auxiliary channel, which carries the commands of the TD-SCDMA radio as bytes.
#pragma once

#include "VelkHandle/fun_log_sentry.h"

// VELK_Aux_Func_r as one of several in a call.
VELK_RESULT VELK_Aux_InternalGeneralFunction_r(const CVELKFunLogSentry& call, unsigned ms_timeout,
                                               const unsigned char* data_in, int data_in_len,
                                               unsigned char* data_out, int* data_out_len);
