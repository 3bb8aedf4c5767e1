// The configuration of a V7 target in the trace.
#pragma once

#include <span>

#include "ModemVELK/RF/MMRF/dynamic_query.h"
#include "ModemVELK/RF/MMRF/trace_list.h"
#include "velk/mmrf/config_v7.h"

// For MMRfTestResult_EN_QueryConfigV7 and MMRfTestResult_EN_QueryConfigV7_2.
template <class Config>
void PrintENCaConfigV7(const HandleTrace& trace, const Config& config);

// The flags choose the second layouts.
void VELK_MMRf_EN_QueryConfig_Log_Print(const HandleTrace& trace,
                                        const MMRfTestResult_EN_QueryConfigV7_DYN& config,
                                        bool extendedGain, bool txCaFiveBw);

// --- How many blocks each route has. An empty table is left out.

void TraceRxBlockCounts(const HandleTrace& trace, std::span<const MMTST_ROUTE_BLK_INFO_T> type1,
                        std::span<const MMTST_ROUTE_BLK_INFO_T> type2);

void PrintTxBlockCounts(TraceLine line, const MMTST_ROUTE_BLK_INFO_T (&route)[4]);
void PrintTxBlockCounts(TraceLine line, const MMTST_TX_ROUTE_BLK_INFO_T& route);
void PrintTxBlockCounts(TraceLine line, const MMTST_TX_ROUTE_BLK_INFO_V2_T& route);

template <class Routes>
void TraceTxBlockCounts(const HandleTrace& trace, const Routes& routes) {
  if (routes.empty()) return;
  TraceTable(
      trace,
      {"----------------------------- TX runtime blk info ------------------------------",
       "Route,   BW(blknum) ",
       "----------------------------- TX runtime blk info done ------------------------------"},
      routes, routes.size(),
      [](TraceLine line, const auto& route) { PrintTxBlockCounts(line, route); });
}
