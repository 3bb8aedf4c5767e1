#include "ModemVELK/RF/MMRF/config_v7_trace.h"

#include <string>
#include <utility>
#include <vector>

#include "CommonUtility/bounded.h"

namespace {

constexpr int kPowerScale = 32;

template <class Row>
using Rows = std::span<const Row>;

void TraceBands(const HandleTrace& trace, Rows<MMTST_TRX_BAND_INFO_T> bands) {
  TraceList(
      trace, "------------------------------Target band information------------------------------",
      "Index, Band, RX only,  SUL", bands, [](TraceLine line, const auto& row, int index) {
        line.Print("%5d,%5d,%8s,%5s", index, row.band, Flag(row.is_rx_only), Flag(row.is_sul));
      });
}

std::vector<MMTST_PARTIAL_FREQ_INFO_T> RowsOf(const MMTST_PARTIAL_FREQ_TABLE_T& table) {
  std::vector<MMTST_PARTIAL_FREQ_INFO_T> rows;
  for (std::size_t i = 0; i < UpTo(table.band, table.count).size(); ++i) {
    rows.push_back(
        {table.band[i], table.comp_route[i], table.start_freq_khz[i], table.end_freq_khz[i]});
  }
  return rows;
}

void TracePartialBands(const HandleTrace& trace, Rows<MMTST_PARTIAL_FREQ_INFO_T> tx,
                       Rows<MMTST_PARTIAL_FREQ_INFO_T> rx) {
  constexpr char kHeader[] = "Index, Band, Comp route, start freq (khz), end freq (khz)";
  const auto print = [](TraceLine line, const auto& row, int index) {
    line.Print("%5d,%5d,%11d,%17d,%15d", index, row.band, row.comp_route, row.start_freq_khz,
               row.end_freq_khz);
  };
  TraceList(trace,
            "--------------------------TX Partial frequency information-------------------------",
            kHeader, tx, print);
  TraceList(trace,
            "--------------------------RX Partial frequency information-------------------------",
            kHeader, rx, print);
}

// A row for each bandwidth segment of each route.
template <class Routes>
void TraceTxRoutes(const HandleTrace& trace, const Routes& routes, bool numbers_segments) {
  int index = 0;
  TraceList(
      trace, "------------------------------TX CA information table------------------------------",
      numbers_segments ? "Index, Band, Comp route, BW Index, BW start, BW end"
                       : "Index, Band, Comp route, BW start, BW end",
      routes, [&](TraceLine line, const auto& route) {
        int segment = 0;
        std::uint32_t start = 0;
        for (const std::uint32_t end : UpTo(route.bw_boundary_khz, route.bw_segment)) {
          if (numbers_segments) {
            line.Print("%5d,%5d,%11d,%9d,%9d,%7d", index++, route.band, route.comp_route, segment++,
                       start, end);
          } else {
            line.Print("%5d,%5d,%11d,%9d,%7d", index++, route.band, route.comp_route, start, end);
          }
          start = end;
        }
      });
}

void TraceRxRoutes(const HandleTrace& trace, Rows<MMTST_RX_T1_INFO_T> type1,
                   Rows<MMTST_RX_T2_INFO_T> type2) {
  TraceList(trace,
            "---------------------------RX Type1 CA information table----------------------------",
            "Index, Band, Comp route", type1, [](TraceLine line, const auto& row, int index) {
              line.Print("%5d,%5d,%11d", index, row.band, row.comp_route);
            });
  TraceList(trace,
            "---------------------------RX Type2 CA information table----------------------------",
            "Index, Band, Comp route, T1 route on Path0, T2 route on Path0, Is EN route", type2,
            [](TraceLine line, const auto& row, int index) {
              line.Print("%5d,%5d,%11d,%18d,%18d,%12s", index, row.band, row.comp_route,
                         row.t1_route_for_path0, row.t2_route_for_path1, Flag(row.is_en_route));
            });
}

void PrintPowers(TraceLine line, const char* mode, const char* name, Rows<std::int16_t> powers) {
  int step = 0;
  for (const int power : powers) {
    line.Print("Cal Info [%s] %s[%d] = %d (After scale: %d)", mode, name, step++, power,
               power / kPowerScale);
  }
}

template <class Steps>
void PrintType1Steps(TraceLine line, const char* mode, const Steps& steps) {
  const int count = UpTo(steps.t1_nv_idx, steps.seq_t1_num).size();
  line.Print("Cal Info [%s] seq_t1_num = %d", mode, steps.seq_t1_num);
  PrintPowers(line, mode, "t1_dlpow_default", UpTo(steps.t1_dlpow_default, count));
  PrintPowers(line, mode, "t1_dlpow_max", UpTo(steps.t1_dlpow_max, count));
  PrintPowers(line, mode, "t1_dlpow_min", UpTo(steps.t1_dlpow_min, count));
  for (int i = 0; i < count; ++i) {
    line.Print("Cal Info [%s] (elna_idx, ilna_idx)[%d] = (%d, %d)", mode, i,
               steps.t1_lna_idx[i].elna_idx, steps.t1_lna_idx[i].ilna_idx);
  }
  for (int i = 0; i < count; ++i) {
    line.Print("Cal Info [%s] t1_nv_idx[%d] = %d", mode, i, steps.t1_nv_idx[i]);
  }
}

template <class Steps>
void PrintType2Steps(TraceLine line, const char* mode, const Steps& steps) {
  const int count = UpTo(steps.t2_nv_idx, steps.seq_t2_num).size();
  line.Print("Cal Info [%s] seq_t2_num = %d", mode, steps.seq_t2_num);
  PrintPowers(line, mode, "t2_dlpow_default", UpTo(steps.t2_dlpow_default, count));
  PrintPowers(line, mode, "t2_dlpow_max", UpTo(steps.t2_dlpow_max, count));
  PrintPowers(line, mode, "t2_dlpow_min", UpTo(steps.t2_dlpow_min, count));
  for (int i = 0; i < count; ++i) {
    const MMTST_RX_T2_GAIN_IDX_T& gain = steps.t2_nv_idx[i];
    line.Print("Cal Info [%s] (G_idx, g_p0_idx, g_p1_idx)[%d] = (%d, %d, %d)", mode, i, gain.G_idx,
               gain.g_p0_idx, gain.g_p1_idx);
  }
}

bool IsUsed(std::uint8_t entry) { return entry == 1; }
template <class Entry>
bool IsUsed(const Entry& entry) {
  return IsUsed(entry.is_used);
}

template <class Entry, int kGains>
void PrintUsed(TraceLine line, const char* mode, const Entry (&used)[kGains][3]) {
  for (int i = 0; i < kGains * 3; ++i) {
    if (IsUsed(used[i / 3][i % 3])) line.Print("Used info [%s] ( G%d, g%d)", mode, i / 3, i % 3);
  }
}

template <class Entry, int kGains>
void PrintUsed(TraceLine line, const char* mode, const Entry (&used)[kGains][3][3]) {
  for (int i = 0; i < kGains * 9; ++i) {
    if (IsUsed(used[i / 9][i / 3 % 3][i % 3])) {
      line.Print("Used info [%s] ( G%d, g%d, g%d)", mode, i / 9, i / 3 % 3, i % 3);
    }
  }
}

template <class GainMode>
void TraceGainModes(const HandleTrace& trace, const GainMode& hpm, const GainMode& lpm) {
  constexpr char kType1[] =
      "-----------------------RX Type1 Gain Mode information table-------------------------";
  constexpr char kType2[] =
      "-----------------------RX Type2 Gain Mode information table-------------------------";
  const auto line = trace.Info();
  line.Print(kType1);
  PrintType1Steps(line, "HPM", hpm.rx_cal_info);
  PrintType1Steps(line, "LPM", lpm.rx_cal_info);
  PrintUsed(line, "HPM", hpm.rx_used_info.t1_used);
  PrintUsed(line, "LPM", lpm.rx_used_info.t1_used);
  line.Print(kType1);
  line.Print(kType2);
  PrintType2Steps(line, "HPM", hpm.rx_cal_info);
  PrintType2Steps(line, "LPM", lpm.rx_cal_info);
  PrintUsed(line, "HPM", hpm.rx_used_info.t2_used);
  PrintUsed(line, "LPM", lpm.rx_used_info.t2_used);
  line.Print(kType2);
}

void TraceRoutePairs(const HandleTrace& trace, Rows<MMTST_TRX_ROUTE_PAIRING_INFO_T> pairs) {
  TraceTable(trace,
             {"-----------------------TX to RX route pair table start-------------------------",
              "Index, Band, TX comp route, RX comp route",
              "-----------------------TX to RX route pair table end-------------------------"},
             pairs, pairs.size(), [](TraceLine line, const auto& row, int index) {
               line.Print("%5u, %5u, %13u, %13u", index, row.band, row.tx_comp_route,
                          row.rx_comp_route);
             });
}

void TraceRxBlockCounts(const HandleTrace& trace, int type, Rows<MMTST_ROUTE_BLK_INFO_T> routes) {
  const auto line = trace.Info();
  if (routes.empty() || !line) return;
  line.Print(
      "----------------------------- RX Type%d runtime blk info ------------------------------",
      type);
  line.Print("Route,  blknum");
  for (const auto& route : routes) line.Print("%3d, %5d", route.comp_route, route.total_blk_num);
  line.Print(
      "----------------------------- RX Type%d runtime blk info done "
      "------------------------------",
      type);
}

}  // namespace

template <class Config>
void PrintENCaConfigV7(const HandleTrace& trace, const Config& config) {
  if (!trace.Info()) return;
  TraceBands(trace, UpTo(config.band_info, config.band_num));
  TracePartialBands(trace, RowsOf(config.tx_partial_freq_info),
                    RowsOf(config.rx_partial_freq_info));
  TraceTxRoutes(trace, UpTo(config.tx_ca_info, config.tx_ca_num), false);
  TraceRxRoutes(trace, UpTo(config.rx_t1_ca_info, config.rx_t1_ca_num),
                UpTo(config.rx_t2_ca_info, config.rx_t2_ca_num));
  TraceGainModes(trace, config.rx_gain_mode_hpm, config.rx_gain_mode_lpm);
  TraceRoutePairs(trace, UpTo(config.tx_rx_route_pair,
                              std::min<int>(config.tx_rx_route_pair_num, MMTST_MAX_TX_NUM_V7)));
}
template void PrintENCaConfigV7(const HandleTrace&, const MMRfTestResult_EN_QueryConfigV7&);
template void PrintENCaConfigV7(const HandleTrace&, const MMRfTestResult_EN_QueryConfigV7_2&);

void VELK_MMRf_EN_QueryConfig_Log_Print(const HandleTrace& trace,
                                        const MMRfTestResult_EN_QueryConfigV7_DYN& config,
                                        bool extendedGain, bool txCaFiveBw) {
  if (!trace.Info()) return;
  TraceBands(trace, config.band_info);
  TracePartialBands(trace, config.tx_partial_freq_info, config.rx_partial_freq_info);
  if (txCaFiveBw) {
    TraceTxRoutes(trace, config.tx_ca_info_v2, true);
  } else {
    TraceTxRoutes(trace, config.tx_ca_info, true);
  }
  TraceRxRoutes(trace, config.rx_t1_ca_info, config.rx_t2_ca_info);
  if (extendedGain) {
    TraceGainModes(trace, config.rx_gain_mode_v2_hpm, config.rx_gain_mode_v2_lpm);
  } else {
    TraceGainModes(trace, config.rx_gain_mode_hpm, config.rx_gain_mode_lpm);
  }
  TraceRoutePairs(trace, config.tx_rx_route_pair);
}

void TraceRxBlockCounts(const HandleTrace& trace, std::span<const MMTST_ROUTE_BLK_INFO_T> type1,
                        std::span<const MMTST_ROUTE_BLK_INFO_T> type2) {
  TraceRxBlockCounts(trace, 1, type1);
  TraceRxBlockCounts(trace, 2, type2);
}

void PrintTxBlockCounts(TraceLine line, const MMTST_ROUTE_BLK_INFO_T (&route)[4]) {
  PrintTxBlockCounts(line,
                     MMTST_TX_ROUTE_BLK_INFO_T{{route[0].comp_route},
                                               {route[0].total_blk_num, route[1].total_blk_num,
                                                route[2].total_blk_num, route[3].total_blk_num}});
}

void PrintTxBlockCounts(TraceLine line, const MMTST_TX_ROUTE_BLK_INFO_T& route) {
  const auto& blocks = route.total_blk_num;
  line.Print("%3d,       bw0 (%d)  bw1 (%d)  bw2(%d)  bw3 (%d)", route.comp_route[0], blocks[0],
             blocks[1], blocks[2], blocks[3]);
}

void PrintTxBlockCounts(TraceLine line, const MMTST_TX_ROUTE_BLK_INFO_V2_T& route) {
  const auto& blocks = route.total_blk_num;
  line.Print("%3d,       bw0 (%d)  bw1 (%d)  bw2(%d)  bw3 (%d)  bw4 (%d)", route.comp_route[0],
             blocks[0], blocks[1], blocks[2], blocks[3], blocks[4]);
}
