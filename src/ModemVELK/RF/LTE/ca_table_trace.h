// The tables of carrier aggregation as the trace shows them. Counts end with their arrays.
#pragma once

#include <cstddef>

#include "VelkHandle/exchange.h"
#include "velk/lte/ca_tables.h"
#include "velk/lte/ca_tables_v3.h"

void TraceCaConfig(const HandleTrace& trace, const ERfTestCmdCaConfig& table);
void TraceCaConfigV2(const HandleTrace& trace, const ERfTestCmdCaConfig_V2& table);
// For ERfTestCmdCaConfig_V3 and ERfTestCmdCaConfig_V3_EX.
template <class Table>
void PrintErfCaConfigV3(Exchange& exchange, const Table& table);
// With so many eLNA units of each type.
void TraceCaConfigV5(const HandleTrace& trace, const ERfTestCmdCaConfig_V5& table,
                     std::size_t type1_count, std::size_t type2_count);
