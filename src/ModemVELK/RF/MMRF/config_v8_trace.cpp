// The configuration of a V8 target in the trace.
#include <cstdio>

#include "CommonUtility/bounded.h"
#include "ModemVELK/RF/MMRF/config_rows.h"
#include "ModemVELK/RF/MMRF/config_v8.h"

namespace {

using Config = MMRfTestResult_EN_QueryConfigV8;

constexpr int kPowerScale = 32;
constexpr char kTxBlocksHeader[] =
    "Index, Route + BLK Num 0, Route + BLK Num 1, Route + BLK Num 2, Route + BLK Num 3, Route + "
    "BLK Num 4";

void TraceVerifyIndices(const HandleTrace& trace, const Config& config) {
  constexpr char kHeader[] =
      "Index, Band, Verify Idx,    FE,    SX, Source, Idx, Start Freq, End Freq, Default Path, "
      "Single Band, Multi-On, Duplicate-FE";
  const auto print = [](TraceLine line, const auto& row, int index) {
    line.Print("%5d,%5d,%11d,%6d,%6d,%7d,%4d,%11d,%9d,%13d,%12d,%9d,%13d", index, row.band,
               row.verify_idx, row.fe, row.sx, row.source, row.idx, row.start_freq, row.end_freq,
               row.is_default_path, row.is_single_band, row.is_multi_on, row.duplicate_fe);
  };
  TraceList(trace, "-------------------------TX Verify Index Information------------------------",
            kHeader, config.tx_verify_idx_info, print);
  TraceList(trace, "----------------------RX Type 1 Verify Index Information--------------------",
            kHeader, config.rx_t1_verify_idx_info, print);
  TraceList(trace, "----------------------RX Type 2 Verify Index Information--------------------",
            "Index, Band, Verify Idx,    FE,  SX 0,  SX 1, Source, Idx, Start Freq, End Freq, "
            "Default Path, Single Band, Multi-On, Duplicate-FE",
            config.rx_t2_verify_idx_info, [](TraceLine line, const auto& row, int index) {
              line.Print("%5d,%5d,%11d,%6d,%6d,%6d,%7d,%4d,%11d,%9d,%13d,%12d,%9d,%13d", index,
                         row.band, row.verify_idx, row.fe, row.sx[0], row.sx[1], row.source,
                         row.idx, row.start_freq, row.end_freq, row.is_default_path,
                         row.is_single_band, row.is_multi_on, row.duplicate_fe);
            });
}

void PrintTxCalIndex(TraceLine line, const MMTST_TX_CAL_IDX_INFO_V8_T& row, int index) {
  const auto bw = InUse(row.bw_boundary_khz, row.bw_segment);
  const auto sx = InUse(row.sx_list, row.used_sx_num);
  line.Print(
      "%5d,%5d,%8d,%7d,%7d,%7d,%7d,%7d,%7d,%11d,%9d,%13d,%12d,(%5d +%5d),(%5d +%5d),(%5d "
      "+%5d),(%5d +%5d),(%5d +%5d)",
      index, row.band, row.cal_idx, row.bw_segment, bw[0], bw[1], bw[2], bw[3], bw[4],
      row.start_freq, row.end_freq, row.based_sx_idx, row.used_sx_num, sx[0].fe, sx[0].sx, sx[1].fe,
      sx[1].sx, sx[2].fe, sx[2].sx, sx[3].fe, sx[3].sx, sx[4].fe, sx[4].sx);
}

void PrintRxT1CalIndex(TraceLine line, const MMTST_RX_T1_CAL_IDX_INFO_V8_T& row, int index) {
  const auto sx = InUse(row.sx_list, row.used_sx_num);
  line.Print(
      "%5d,%5d,%8d,%11d,%9d,%13d,%16d,%12d,(%5d +%5d),(%5d +%5d),(%5d +%5d),(%5d +%5d),(%5d +%5d)",
      index, row.band, row.cal_idx, row.start_freq, row.end_freq, row.based_sx_idx,
      row.self_k_used_key, row.used_sx_num, sx[0].fe, sx[0].sx, sx[1].fe, sx[1].sx, sx[2].fe,
      sx[2].sx, sx[3].fe, sx[3].sx, sx[4].fe, sx[4].sx);
}

void PrintRxT2CalIndex(TraceLine line, const MMTST_RX_T2_CAL_IDX_INFO_V8_T& row, int index) {
  char groups[std::size(MMTST_RX_T2_CAL_IDX_INFO_V8_T().sx_list) * 32];
  int length = 0;
  for (const MMTST_RX_T2_SX_FE_V8_T& group : row.sx_list) {
    length += std::snprintf(groups + length, sizeof groups - length, ",(%2d+%5d+%4d+%4d)",
                            group.is_en, group.fe, group.sx[0], group.sx[1]);
  }
  line.Print("%5d,%5d,%8d,%11d,%9d,%13d,%12d,%9d,%9d%s", index, row.band, row.cal_idx,
             row.start_freq, row.end_freq, row.based_sx_idx, row.used_sx_num,
             row.self_k_used_key[0], row.self_k_used_key[1], groups);
}

void TraceCalIndices(const HandleTrace& trace, const Config& config) {
  TraceList(
      trace,
      "--------------------------------TX Cal Index Information------------------------------",
      "Index, Band, Cal Idx, BW Seg,   BW 0,   BW 1,   BW 2,   BW 3,   BW 4, Start Freq, End Freq, "
      "Based SX Idx, Used SX Num,     FE + SX 0,     FE + SX 1,     FE + SX 2,     FE + SX 3,     "
      "FE + SX 4",
      config.tx_cal_idx_info, PrintTxCalIndex);
  TraceList(
      trace,
      "-----------------------------RX Type 1 Cal Index Information--------------------------",
      "Index, Band, Cal Idx, Start Freq, End Freq, Based SX Idx, Self K Used Key, Used SX Num,     "
      "FE + SX 0,     FE + SX 1,     FE + SX 2,     FE + SX 3,     FE + SX 4",
      config.rx_t1_cal_idx_info, PrintRxT1CalIndex);
  TraceList(
      trace,
      "-----------------------------RX Type 2 Cal Index Information--------------------------",
      "Index, Band, Cal Idx, Start Freq, End Freq, Based SX Idx, Used SX Num, Self K 0, Self K 1, "
      "EN+   FE+ SX0+ SX1 , EN+   FE+ SX0+ SX1 , EN+   FE+ SX0+ SX1 , EN+   FE+ SX0+ SX1 , EN+   "
      "FE+ SX0+ SX1 , EN+   FE+ SX0+ SX1",
      config.rx_t2_cal_idx_info, PrintRxT2CalIndex);
}

void PrintUsedGains(TraceLine line, const char* mode, const MMTST_RX_GM_USED_INFO_V2_T& used) {
  for (int seq = 0, step = 0; seq < 9 * 3; ++seq) {
    const MMTST_RX_T1_GAIN_USED_T& gain = used.t1_used[seq / 3][seq % 3];
    if (!gain.is_used) continue;
    line.Print("Used [%s] [T1] seq%d, step%d: (Elna:%d, Ilna:%d) = GainName(%2d,%2d)", mode, seq,
               step++, seq / 3, seq % 3, gain.gain_name[0], gain.gain_name[1]);
  }
  for (int seq = 0, step = 0; seq < 8 * 3 * 3; ++seq) {
    const MMTST_RX_T2_GAIN_USED_T& gain = used.t2_used[seq / 9][seq / 3 % 3][seq % 3];
    if (!gain.is_used) continue;
    line.Print(
        "Used [%s] [T2] seq%d, step%d: (Elna:%d, Ilna1:%d, Ilna2:%d) = GainName(%2d,%2d,%2d)", mode,
        seq, step++, seq / 9, seq / 3 % 3, seq % 3, gain.gain_name[0], gain.gain_name[1],
        gain.gain_name[2]);
  }
}

void PrintPower(TraceLine line, const char* mode, int type, int step, int usual, int max, int min) {
  line.Print(
      "Cal [%s] [T%d] DL Power[%2d] (Default, Max, Min) = (%6d,%6d,%6d), After Scale = "
      "(%4d,%4d,%4d)",
      mode, type, step, usual, max, min, usual / kPowerScale, max / kPowerScale, min / kPowerScale);
}

void PrintAnchors(TraceLine line, const char* mode, int type, std::span<const std::uint8_t> steps) {
  int index = 0;
  for (const int step : steps) {
    line.Print("Cal [%s] [T%d] Anchor Type %d Seq Pos[%2d] = %d", mode, type, type, index++, step);
  }
}

void PrintType1Steps(TraceLine line, bool is_high, const MMTST_RX_GM_CAL_INFO_V8_T& cal) {
  const char* const mode = is_high ? "HPM" : "LPM";
  const int count = UpTo(cal.t1_nv_idx, cal.seq_t1_num).size();
  line.Print("Cal [%s] [T1] %sSeq T1 Num = %d", mode, is_high ? "" : " ", cal.seq_t1_num);
  for (int i = 0; i < count; ++i) {
    PrintPower(line, mode, 1, i, cal.t1_dlpow_default[i], cal.t1_dlpow_max[i], cal.t1_dlpow_min[i]);
  }
  for (int i = 0; i < count; ++i) {
    line.Print("Cal [%s] [T1] t1_nv_idx[%d] = %d", mode, i, cal.t1_nv_idx[i]);
  }
  for (int i = 0; i < count; ++i) {
    line.Print("Cal [%s] [T1] t1_lna_idx[%d] (Elna, Ilna) = (%3d,%3d)", mode, i,
               cal.t1_lna_idx[i].elna_idx, cal.t1_lna_idx[i].ilna_idx);
  }
  for (int i = 0; i < count; ++i) {
    line.Print("Cal [%s] [T1] t1_cal_name[%d] (Elna, Ilna) = (%3d,%3d)", mode, i,
               cal.t1_cal_name[i][0], cal.t1_cal_name[i][1]);
  }
  line.Print("Cal [%s] [T1] Anchor Seq T1 Num = %d", mode, cal.anchor_seq_t1_num);
  PrintAnchors(line, mode, 1, UpTo(cal.anchor_t1_seq_pos, cal.anchor_seq_t1_num));
}

void PrintType2Steps(TraceLine line, bool is_high, const MMTST_RX_GM_CAL_INFO_V8_T& cal) {
  const char* const mode = is_high ? "HPM" : "LPM";
  const int count = UpTo(cal.t2_nv_idx, cal.seq_t2_num).size();
  line.Print("Cal [%s] [T2] Seq T2 Num = %d", mode, cal.seq_t2_num);
  for (int i = 0; i < count; ++i) {
    PrintPower(line, mode, 2, i, cal.t2_dlpow_default[i], cal.t2_dlpow_max[i], cal.t2_dlpow_min[i]);
  }
  for (int i = 0; i < count; ++i) {
    const MMTST_RX_T2_GAIN_IDX_T& gain = cal.t2_nv_idx[i];
    line.Print("Cal [%s] [T2] t2_nv_idx[%d] = (G_idx, g_p0_idx, g_p1_idx) = (%d, %d, %d)", mode, i,
               gain.G_idx, gain.g_p0_idx, gain.g_p1_idx);
  }
  for (int i = 0; i < count; ++i) {
    const auto& name = cal.t2_cal_name[i];
    line.Print("Cal [%s] [T2] t2_cal_name[%d] (Elna, Ilna0, Ilna1) = (%3d,%3d,%3d)", mode, i,
               name[0], name[1], name[2]);
  }
  line.Print("Cal [%s] [T2] Anchor Seq T2 %s= %d", mode, is_high ? "" : "Num ",
             cal.anchor_seq_t2_num);
  PrintAnchors(line, mode, 2, UpTo(cal.anchor_t2_seq_pos, cal.anchor_seq_t2_num));
}

void TraceGainMode(const HandleTrace& trace, bool is_high, const MMTST_RX_GM_INFO_V8_T& gains) {
  TraceList(trace,
            is_high
                ? "------------------------------RX HPM Information----------------------------"
                : "------------------------------RX LPM Information----------------------------",
            nullptr, std::span(&gains, 1), [=](TraceLine line, const auto& mode) {
              PrintUsedGains(line, is_high ? "HPM" : "LPM", mode.rx_used_info);
              PrintType1Steps(line, is_high, mode.rx_cal_info);
              PrintType2Steps(line, is_high, mode.rx_cal_info);
            });
}

void TraceRoutes(const HandleTrace& trace, const Config& config) {
  constexpr char kRxBlocksHeader[] = "Index, Verify Idx, BLK Num";
  TraceList(trace, "-----------------------------TX To RX Information---------------------------",
            kTxToRxHeader, config.tx_to_rx_info, kTxToRxRow);
  TraceList(trace, "--------------------------RX Type 1 BLK Information-------------------------",
            kRxBlocksHeader, config.rx_t1_blk_info, RxBlocksRow(11));
  TraceList(trace, "--------------------------RX Type 2 BLK Information-------------------------",
            kRxBlocksHeader, config.rx_t2_blk_info, RxBlocksRow(11));
  TraceList(trace, "-----------------------------TX BLK Information-----------------------------",
            kTxBlocksHeader, config.tx_blk_info, TxBlocksRow(5, 8));
  TraceList(trace, "---------------------------TX Max Prf Information---------------------------",
            kMaxPrfHeader, config.tx_max_prf_info, kMaxPrfRow);
}

void TraceListsOfOneRadio(const HandleTrace& trace, const Config& config) {
  constexpr char kRxToTxHeader[] = "Index, RX Verify Idx, TX Verify Idx";
  const auto print_pair = [](TraceLine line, const auto& row, int index) {
    const auto& [first, second] = row;
    line.Print("%5d,%14d,%14d", index, first, second);
  };
  TraceList(trace, "--------------------------LTE RX To TX Information--------------------------",
            kRxToTxHeader, config.lte_rx_to_tx_info, print_pair);
  TraceList(trace, "----------------------------LTE HPUE Information----------------------------",
            "Index, Band, Verify Idx", config.lte_hpue_info, print_pair);
  TraceList(trace, "----------------------------LTE MIMO Information----------------------------",
            "Index, Band, RX Type", config.lte_mimo_info,
            [](TraceLine line, const auto& row, int index) {
              line.Print("%5d,%5d,%8d", index, row.band, row.rx_band_type);
            });
  TraceList(trace, "---------------------------NR RX To TX Information--------------------------",
            kRxToTxHeader, config.nr_rx_to_tx_info, print_pair);
  TraceList(trace, "----------------------------NR MIMO Information-----------------------------",
            kMimoHeader, config.nr_mimo_info, kMimoRow);
}

}  // namespace

void VELK_MMRf_EN_QueryConfig_Log_Print_V8(const HandleTrace& trace, const Config& config) {
  if (!trace.Info()) return;
  TraceList(trace, "------------------------------Band Information------------------------------",
            "Index, Band, RX only,   SUL", config.band_info, kBandRow);
  TraceVerifyIndices(trace, config);
  TraceCalIndices(trace, config);
  TraceGainMode(trace, true, config.rx_hpm_info);
  TraceGainMode(trace, false, config.rx_lpm_info);
  TraceRoutes(trace, config);
  TraceListsOfOneRadio(trace, config);
  TraceList(trace, "---------------------------DPD Route Information----------------------------",
            "Index, Band, Verify Idx, BW Seg, BW0, BW1, BW2, BW3, BW4, BLK0, BLK1, BLK2, BLK3, "
            "BLK4, DPD0, DPD1, DPD2, DPD3, DPD4",
            config.dpd_route_info, RouteRow(11, 4, 5));
  TraceList(trace, "--------------------------DPD Cal Data Information--------------------------",
            kCalDataHeader, config.dpd_cal_data_info, kCalDataRow);
  TraceList(
      trace,
      "--------------------------MRX Cal Prf Used Boundary Information--------------------------",
      kBoundaryHeader, config.mrx_cal_prf_used_boundary_info, kBoundaryRow);
  TraceList(trace, "--------------------------TX Split Band Information--------------------------",
            kSplitBandHeader, config.tx_split_band_info, kSplitBandRows);
  TraceList(trace,
            "--------------------------RX Type1 Split Band Information--------------------------",
            kSplitBandHeader, config.rx_t1_split_band_info, kSplitBandRows);
  TraceList(trace,
            "--------------------------RX Type2 Split Band Information--------------------------",
            kSplitBandHeader, config.rx_t2_split_band_info, kSplitBandRows);
}

void VELK_MMRf_EN_Golden_QueryConfig_Log_Print_V8(
    const HandleTrace& trace, const MMRfTestResult_EN_Golden_QueryConfigV8& config) {
  constexpr char kRxHeader[] = "Index, Golden Idx, BLK Num";
  TraceList(trace,
            "--------------------------Golden RX Type 1 BLK Information-------------------------",
            kRxHeader, config.golden_rx_t1_blk_info, RxBlocksRow(11));
  TraceList(trace,
            "--------------------------Golden RX Type 2 BLK Information-------------------------",
            kRxHeader, config.golden_rx_t2_blk_info, RxBlocksRow(11));
  TraceList(trace,
            "-----------------------------Golden TX BLK Information-----------------------------",
            kTxBlocksHeader, config.golden_tx_blk_info, TxBlocksRow(5, 8));
}
