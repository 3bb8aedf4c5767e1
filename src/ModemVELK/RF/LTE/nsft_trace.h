// The lists of the LTE radio's final test as the trace shows them. Counts end with their arrays.
#pragma once

#include <cstdint>

#include "VelkHandle/exchange.h"
#include "velk/lte/nsft.h"

// After a list that only transmits: what the status means, and the details that came with it.
void TraceNsftStatus(const Exchange& exchange, std::uint8_t status);

void TraceNsftCommand(const HandleTrace& trace, const ERf_NSFT_List_RxTx_V3_Cmd& cmd);
void TraceNsftReport(const HandleTrace& trace, const ERf_NSFT_List_RxTx_Rpt& report);
