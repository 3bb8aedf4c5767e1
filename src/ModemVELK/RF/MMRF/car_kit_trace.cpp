#include "ModemVELK/RF/MMRF/car_kit_trace.h"

#include <string>

#include "CommonUtility/bounded.h"
#include "ModemVELK/RF/MMRF/trace_list.h"

namespace {

std::string Title(const std::string& name) {
  return "-----------------" + name + " Mapping Table-----------------";
}

void TraceBands(const HandleTrace& trace, const std::string& radio,
                std::span<const MMRfCarKitOfBand> bands) {
  TraceList(trace, Title(radio).c_str(), " Band, RXM CarKit enum, RXD CarKit enum, TX CarKit enum",
            bands, [](TraceLine line, const auto& row) {
              line.Print("%5d,%16d,%16d,%15d", row.band, row.rxm_carkit, row.rxd_carkit,
                         row.tx_carkit);
            });
}

void TraceRoutes(const HandleTrace& trace, const std::string& radio,
                 std::span<const MMRfCarKitOfTxRoute> tx, std::span<const MMRfCarKitOfRxRoute> rx) {
  TraceList(trace, Title(radio + " TX").c_str(), "Route, Band, TX CarKit enum", tx,
            [](TraceLine line, const auto& row) {
              line.Print("%5d,%5d,%16d", row.route, row.band, row.tx_carkit);
            });
  TraceList(trace, Title(radio + " RX").c_str(), "Route, Band, RXM CarKit enum, RXD CarKit enum",
            rx, [](TraceLine line, const auto& row) {
              line.Print("%5d,%5d,%16d,%16d", row.route, row.band, row.rxm_carkit, row.rxd_carkit);
            });
}

}  // namespace

void TraceCarKits(const HandleTrace& trace, const CarKitTables& tables) {
  if (!trace.Info()) return;
  TraceList(trace, Title("Car Kit").c_str(),
            "        Index,        CarKit enum,        CarKit Name", tables.car_kits,
            [](TraceLine line, const auto& row, int index) {
              line.Print("           %d,                 %d,                 %s", index,
                         row.carkit_enum, FieldText(row.carkit_name).c_str());
            });
  TraceBands(trace, "GSM", tables.gsm);
  TraceBands(trace, "TDSCDMA", tables.tdscdma);
  TraceBands(trace, "CDMA2000", tables.c2k);
  TraceBands(trace, "WCDMA", tables.wcdma);
  TraceRoutes(trace, "LTE", tables.lte_tx, tables.lte_rx);
}

void TraceNrCarKits(const HandleTrace& trace, std::span<const MMRfCarKitOfTxRoute> tx,
                    std::span<const MMRfCarKitOfRxRoute> rx) {
  if (trace.Info()) TraceRoutes(trace, "NR", tx, rx);
}
