// The configuration of a V9 target in the trace. Each array holds as many entries as are counted.
#pragma once

#include "CommonUtility/handle_trace.h"
#include "velk/mmrf/config_v9.h"

void VELK_MMRf_EN_QueryConfig_Log_Print_V9(const HandleTrace& trace, MMTST_RAT_E rat,
                                           const MMRfTestResult_EN_QueryConfigV9& lists);
void VELK_MMRf_EN_Band_QueryConfig_Log_Print(const HandleTrace& trace, MMTST_RAT_E rat,
                                             const MMRfTestResult_EN_Band_QueryConfig& lists);
