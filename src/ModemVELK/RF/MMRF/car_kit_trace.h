// The tables of car kits in the trace.
#pragma once

#include <span>

#include "CommonUtility/handle_trace.h"
#include "velk/mmrf/car_kit.h"

// The entries in use.
struct CarKitTables {
  std::span<const MMRfTestParamCarKintNameMapping> car_kits;
  std::span<const MMRfCarKitOfBand> gsm, tdscdma, c2k, wcdma;
  std::span<const MMRfCarKitOfTxRoute> lte_tx;
  std::span<const MMRfCarKitOfRxRoute> lte_rx;
};

void TraceCarKits(const HandleTrace& trace, const CarKitTables& tables);
// Those that V7 adds.
void TraceNrCarKits(const HandleTrace& trace, std::span<const MMRfCarKitOfTxRoute> tx,
                    std::span<const MMRfCarKitOfRxRoute> rx);
