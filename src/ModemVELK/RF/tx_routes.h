// Targets tell pairs of an RX and a TX route; callers want the TX routes of each RX route.
#pragma once

#include <cstdint>
#include <span>
#include <string_view>

#include "VelkHandle/exchange.h"
#include "velk/rf_en.h"

// Gathers the first `count` pairs in their order, and shows them in the trace under the name
// `composer`. RX routes for which there is no room are left out. VELK_FAILED, with nothing written,
// when the bytes hold fewer pairs, or when an RX route has too many.
VELK_RESULT ComposeTxRouteByRx(Exchange& exchange, const char* composer, std::string_view pairs,
                               std::uint32_t count, std::span<RfTxRoutesOfRxRoute> rx_routes,
                               std::uint16_t* rx_route_num);
