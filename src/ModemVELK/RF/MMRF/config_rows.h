// The rows that the tables of V8 and V9 have in common, each with its header.
#pragma once

#include <algorithm>
#include <array>

#include "CommonUtility/bounded.h"
#include "ModemVELK/RF/MMRF/trace_list.h"

// Powers are in 1/32 units.
inline double Scaled(int power) { return power / 32.0; }

// The entries in use, and zeros in place of the others.
template <class Entry, std::size_t kSize>
std::array<Entry, kSize> InUse(const Entry (&entries)[kSize], std::size_t count) {
  std::array<Entry, kSize> used{};
  std::ranges::copy(UpTo(entries, count), used.begin());
  return used;
}

inline constexpr auto kBandRow = [](TraceLine line, const auto& row, int index) {
  line.Print("%5d,%5d,%8s,%6s", index, row.band, Flag(row.is_rx_only), Flag(row.is_sul));
};

inline constexpr char kTxToRxHeader[] = "Index, Band, TX Verify Idx, RX Verify Idx";
inline constexpr auto kTxToRxRow = [](TraceLine line, const auto& row, int index) {
  line.Print("%5d,%5d,%14d,%14d", index, row.band, row.tx_verify_idx, row.rx_verify_idx);
};

inline constexpr char kMaxPrfHeader[] =
    "Index, Band, Verify Idx, BW Seg,    BW 0,    BW 1,    BW 2,    BW 3,    BW 4, Max 0, Max 1, "
    "Max 2, Max 3, Max 4";
inline constexpr auto kMaxPrfRow = [](TraceLine line, const auto& row, int index) {
  const auto& [band, verify_idx, segments, boundaries, powers] = row;
  const auto bw = InUse(boundaries, segments);
  const auto max = InUse(powers, segments);
  line.Print("%5d,%5d,%11d,%7d,%8d,%8d,%8d,%8d,%8d,%6.2f,%6.2f,%6.2f,%6.2f,%6.2f", index, band,
             verify_idx, segments, bw[0], bw[1], bw[2], bw[3], bw[4], Scaled(max[0]),
             Scaled(max[1]), Scaled(max[2]), Scaled(max[3]), Scaled(max[4]));
};

inline constexpr char kMimoHeader[] = "Index, Band, TX Type, RX Type";
inline constexpr auto kMimoRow = [](TraceLine line, const auto& row, int index) {
  line.Print("%5d,%5d,%8d,%8d", index, row.band, row.tx_band_type, row.rx_band_type);
};

// Of DPD or ET. The columns are as wide as each table's header has them.
inline auto RouteRow(int route_width, int bw_width, int switch_width) {
  return [=](TraceLine line, const auto& row, int index) {
    const auto& [band, route, segments, blocks, bw, on] = row;
    const int b = bw_width, s = switch_width;
    line.Print("%5d,%5d,%*d,%7d,%*d,%*d,%*d,%*d,%*d,%5d,%5d,%5d,%5d,%5d,%*d,%*d,%*d,%*d,%*d", index,
               band, route_width, route, segments, b, bw[0], b, bw[1], b, bw[2], b, bw[3], b, bw[4],
               blocks[0], blocks[1], blocks[2], blocks[3], blocks[4], s, on[0], s, on[1], s, on[2],
               s, on[3], s, on[4]);
  };
}

// The blocks of a transmit path, for each bandwidth.
inline auto TxBlocksRow(int path_width, int count_width) {
  return [=](TraceLine line, const auto& row, int index) {
    const auto& [paths, blocks] = row;
    const int p = path_width, c = count_width;
    line.Print("%5d,(%*d + %*d),(%*d + %*d),(%*d + %*d),(%*d + %*d),(%*d + %*d)", index, p,
               paths[0], c, blocks[0], p, paths[1], c, blocks[1], p, paths[2], c, blocks[2], p,
               paths[3], c, blocks[3], p, paths[4], c, blocks[4]);
  };
}

inline auto RxBlocksRow(int path_width) {
  return [=](TraceLine line, const auto& row, int index) {
    const auto& [path, blocks] = row;
    line.Print("%5d,%*d,%8d", index, path_width, path, blocks);
  };
}

inline constexpr char kCalDataHeader[] = "Index, Cal Item, Cal Data Bitmap, Write To NVRAM";
inline constexpr auto kCalDataRow = [](TraceLine line, const auto& row, int index) {
  const auto& [item, bitmap, is_write_to_nvram] = row;
  line.Print("%5d,%9d,%16d,%15d", index, item, bitmap, is_write_to_nvram);
};

inline constexpr char kBoundaryHeader[] = "Index, Prf_0, Prf_1";
inline constexpr auto kBoundaryRow = [](TraceLine line, const auto& row, int index) {
  line.Print("%5d,%6d,%6d", index, row.prf_0, row.prf_1);
};

inline constexpr char kSplitBandHeader[] =
    "Index, Band, Cal Index, Split Band Index, Frequency Start, Frequency End";
inline constexpr auto kSplitBandRows = [](TraceLine line, const auto& row, int index) {
  int number = 0;
  for (const auto& [start, end] : UpTo(row.split_freq_1k, row.split_count)) {
    line.Print("%5d,%5d,%10d,%17d,%16d,%14d", index, row.band, row.cal_idx, number++, start, end);
  }
};
