#include "ModemVELK/RF/MMRF/config_v9_trace.h"

#include <cstdio>
#include <span>
#include <string>

#include "CommonUtility/bounded.h"
#include "ModemVELK/RF/MMRF/config_rows.h"

namespace {

// Prints the lists of one result.
class Sections {
 public:
  Sections(const HandleTrace& trace, MMTST_RAT_E rat, const MMRfTestResult_EN_QueryConfigV9& lists)
      : trace_(trace), rat_(rat), lists_(lists) {}

  // The title has a "%3s" for the radio.
  template <class Entry, class Print>
  void Show(int item, std::string title, const char* header, Print print) const {
    title.replace(title.find("%3s"), 3, rat_ == MMTST_RAT_LTE ? "LTE" : "-NR");
    const auto* const entries = static_cast<const Entry*>(lists_.item_data[item]);
    TraceList(trace_, title.c_str(), header, std::span(entries, lists_.item_num[item]), print);
  }

 private:
  const HandleTrace& trace_;
  const MMTST_RAT_E rat_;
  const MMRfTestResult_EN_QueryConfigV9& lists_;
};

void PrintVerifyIndex(TraceLine line, const MMTST_VERIFY_IDX_INFO_V9_T& row, int index) {
  line.Print("%5d,%5d,%11d,%8d,%7d,%13d,%7d,%4d,%11d,%9d,%13d,%12d", index, row.band,
             row.verify_idx, row.fe_unit, row.fe_lgp, row.rf_route_idx, row.source, row.cid,
             row.start_freq, row.end_freq, row.is_default_path, row.is_single_band);
}

template <class Steps>
void PrintCalSteps(TraceLine line, const char* name, const Steps& steps) {
  line.Print("  [%s] Seq Num=%d", name, steps.seq_num);
  const int count = UpTo(steps.nv_idx, steps.seq_num).size();
  for (int i = 0; i < count; ++i) {
    line.Print("%5d, DL Power(%7.1f,%7.1f,%7.1f), RXM(%6d,%5d,%5d,%6d), RXD(%6d,%5d,%5d,%6d)", i,
               Scaled(steps.dlpow_default[i]), Scaled(steps.dlpow_max[i]),
               Scaled(steps.dlpow_min[i]), steps.nv_idx[i][0], steps.mlna[i][0], steps.ilna[i][0],
               steps.aelna[i][0], steps.nv_idx[i][1], steps.mlna[i][1], steps.ilna[i][1],
               steps.aelna[i][1]);
  }
}

void PrintGainMode(TraceLine line, const MMTST_RX_GM_INFO_V9_T& mode, int index) {
  line.Print("Index: %d, RXM ELNA Type: %d, RXD ELNA Type: %d", index, mode.rxm_elna_type,
             mode.rxd_elna_type);
  line.Print("  Seq, RXM(nv_idx, MLNA, ILNA, AELNA), RXD(nv_idx, MLNA, ILNA, AELNA)");
  int step = 0;
  for (const auto& [rxm, rxd] : UpTo(mode.gain_table, mode.seq_num)) {
    line.Print("%5d, RXM(%6d,%5d,%5d,%6d), RXD(%6d,%5d,%5d,%6d)", step++, rxm.nv_idx, rxm.mlna,
               rxm.ilna, rxm.aelna, rxd.nv_idx, rxd.mlna, rxd.ilna, rxd.aelna);
  }
  line.Print(
      "  Seq, DL Power(Default,    Max,    Min), RXM(nv_idx, MLNA, ILNA, AELNA), RXD(nv_idx, MLNA, "
      "ILNA, AELNA)");
  PrintCalSteps(line, "Base", mode.base);
  if (mode.sx_offset.seq_num != 0) PrintCalSteps(line, "SX OFFSET", mode.sx_offset);
}

void PrintRxHardware(TraceLine line, const MMRfTestResult_QUERY_RX_HW_INFO_V9_T& row, int index) {
  line.Print("%5d,%11d,%16s,%16s", index, row.verify_idx, FieldText(row.rxm_port).c_str(),
             FieldText(row.rxd_port).c_str());
}

void PrintTxHardware(TraceLine line, const MMRfTestResult_QUERY_TX_HW_INFO_V9_T& row, int index) {
  const auto& bw = row.bw_khz;
  line.Print("%5d,%11d,%16s,%10d,%8d,%8d,%8d,%8d,%8d", index, row.verify_idx,
             FieldText(row.port).c_str(), row.bw_number, bw[0], bw[1], bw[2], bw[3], bw[4]);
}

void PrintGears(TraceLine line, const MMTST_MRX_CAL_INFO_T& row) {
  int number = 0;
  for (const MMTST_MRX_CAL_GEAR_T& gear : row.gear) {
    line.Print("%3d,%7.1f,%12d,%12d", number++, Scaled(gear.prf), gear.channels & 1,
               gear.channels >> 1 & 1);
  }
}

void PrintTasGain(TraceLine line, const MMTST_RX_TAS_CAL_GAIN_INFO_V9_T& row, int index) {
  line.Print("%5d,(%2d,%2d),%11s,%4d,(%2d,%2d)", index, row.elna[0], row.elna[1],
             row.power_mode == MMTST_RX_HPM ? "HPM" : "LPM", row.num, row.seq_idx[0],
             row.seq_idx[1]);
}

void PrintBandwidths(TraceLine line, const MMTST_SCS_CBW_INFO_T& row, int index) {
  std::string bandwidths;
  for (const std::uint32_t bandwidth : row.cbw) {
    char column[16];
    std::snprintf(column, sizeof column, ",%8d", bandwidth);
    bandwidths += column;
  }
  line.Print("%5d,%5d,%4d%s", index, row.band, row.scs, bandwidths.c_str());
}

void ShowPaths(const Sections& sections) {
  sections.Show<MMTST_TRX_BAND_INFO_T>(
      MMTST_ITEM_BAND,
      "---1------------------------%3s Band Information----------------------------",
      "Index, Band, RX Only,   SUL", kBandRow);
  sections.Show<MMTST_VERIFY_IDX_INFO_V9_T>(
      MMTST_ITEM_TX_VERIFY_IDX,
      "---2------------------%3s TX Verify Index Information-----------------------",
      "Index, Band, Verify Idx, FE Unit, FE LGP, RF route Idx, Source, CID, Start Freq, End Freq, "
      "Default Path, Single Band",
      PrintVerifyIndex);
  sections.Show<MMTST_VERIFY_IDX_INFO_V9_T>(
      MMTST_ITEM_RX_VERIFY_IDX,
      "---3------------------%3s RX Verify Index Information-----------------------",
      "Index, Band, Verify Idx, FE Unit, FE LGP, RF Route Idx, Source, CID, Start Freq, End Freq, "
      "Default Path, Single Band",
      PrintVerifyIndex);
  sections.Show<MMTST_RX_GM_INFO_V9_T>(
      MMTST_ITEM_RX_HPM,
      "--18-----------------------%3s RX HPM Information---------------------------", nullptr,
      PrintGainMode);
  sections.Show<MMTST_RX_GM_INFO_V9_T>(
      MMTST_ITEM_RX_LPM,
      "--19-----------------------%3s RX LPM Information---------------------------", nullptr,
      PrintGainMode);
  sections.Show<MMRfTestResult_QUERY_RX_HW_INFO_V9_T>(
      MMTST_ITEM_RX_HW,
      "---4-----------------------%3s RX HW Information----------------------------",
      "Index, Verify Idx,        RXM port,        RXD port", PrintRxHardware);
  sections.Show<MMRfTestResult_QUERY_TX_HW_INFO_V9_T>(
      MMTST_ITEM_TX_HW,
      "---5-----------------------%3s TX HW Information----------------------------",
      "Index, Verify Idx,            Port, BW Number,    BW 0,    BW 1,    BW 2,    BW 3,    BW 4",
      PrintTxHardware);
  sections.Show<MMTST_RX_ELNA_INFO_V9_T>(
      MMTST_ITEM_RX_ELNA,
      "--17----------------------%3s RX ELNA Information---------------------------",
      "Index, CID, RXM Type, RXD Type", [](TraceLine line, const auto& row, int index) {
        line.Print("%5d,%4d,%9d,%9d", index, row.cid, row.rxm_elna_type, row.rxd_elna_type);
      });
  sections.Show<MMTST_TX_RX_VERIFY_INFO_V9_T>(
      MMTST_ITEM_TX_TO_RX,
      "---6------------------%3s TX To RX Verify Information-----------------------", kTxToRxHeader,
      kTxToRxRow);
  sections.Show<MMTST_RX_TX_VERIFY_INFO_V9_T>(
      MMTST_ITEM_RX_TO_TX,
      "---7------------------%3s RX To TX Verify Information-----------------------",
      "Index, Band, RX Verify Idx, TX Verify Idx", [](TraceLine line, const auto& row, int index) {
        line.Print("%5d,%5d,%14d,%14d", index, row.band, row.rx_verify_idx, row.tx_verify_idx);
      });
  sections.Show<MMTST_CID_BLK_INFO_RX_V9_T>(
      MMTST_ITEM_RX_BLK,
      "---8-----------------------%3s RX BLK Information---------------------------",
      "Index, CID, BLK Num", RxBlocksRow(4));
  sections.Show<MMTST_CID_BLK_INFO_TX_BW_V9_T>(
      MMTST_ITEM_TX_BLK,
      "---9-----------------------%3s TX BLK Information---------------------------",
      "Index, CID + BLK Num 0 , CID + BLK Num 1 , CID + BLK Num 2 , CID + BLK Num 3 , CID + BLK "
      "Num 4 ",
      TxBlocksRow(3, 9));
  sections.Show<MMTST_TX_INFO_V9_T>(
      MMTST_ITEM_TX_MAX_PRF,
      "--10---------------------%3s TX Max Prf Information-------------------------", kMaxPrfHeader,
      kMaxPrfRow);
  sections.Show<MMTST_GET_MIMO_BAND_INFO_V9_T>(
      MMTST_ITEM_MIMO_BAND,
      "--11---------------------%3s MIMO band Information--------------------------", kMimoHeader,
      kMimoRow);
}

void ShowCalibrations(const Sections& sections) {
  sections.Show<MMTST_DPD_ROUTE_INFO_V8_T>(
      MMTST_ITEM_DPD_ROUTE,
      "--12---------------------%3s DPD Route Information--------------------------",
      "Index, Band, CID, BW Seg,     BW0,     BW1,     BW2,     BW3,     BW4, BLK0, BLK1, BLK2, "
      "BLK3, BLK4, DPD0, DPD1, DPD2, DPD3, DPD4",
      RouteRow(4, 8, 5));
  sections.Show<MMTST_DPD_CAL_DATA_INFO_V8_T>(
      MMTST_ITEM_DPD_CAL_DATA,
      "--14--------------------%3s DPD Cal Data Information------------------------",
      kCalDataHeader, kCalDataRow);
  sections.Show<MMTST_ET_ROUTE_INFO_V8_T>(
      MMTST_ITEM_ET_ROUTE,
      "--13----------------------%3s ET Route Information--------------------------",
      "Index, Band, CID, BW Seg,     BW0,     BW1,     BW2,     BW3,     BW4, BLK0, BLK1, BLK2, "
      "BLK3, BLK4, ET0, ET1, ET2, ET3, ET4",
      RouteRow(4, 8, 4));
  sections.Show<MMTST_ET_CAL_DATA_INFO_V8_T>(
      MMTST_ITEM_ET_CAL_DATA,
      "--15--------------------%3s ET Cal Data Information-------------------------",
      kCalDataHeader, kCalDataRow);
  sections.Show<MMTST_MRX_CAL_PRF_USED_BOUNDARY_INFO_V8_T>(
      MMTST_ITEM_MRX_PRF_BOUNDARY,
      "--16-------------%3s MRX Cal Prf Used Boundary Information------------------",
      kBoundaryHeader, kBoundaryRow);
  sections.Show<MMTST_SPLIT_BAND_INFO_V9_T>(
      MMTST_ITEM_TX_SPLIT_BAND,
      "--20-------------------%3s TX Split Band Information------------------------",
      kSplitBandHeader, kSplitBandRows);
  sections.Show<MMTST_SPLIT_BAND_INFO_V9_T>(
      MMTST_ITEM_RX_SPLIT_BAND,
      "--21-------------------%3s RX Split Band Information------------------------",
      kSplitBandHeader, kSplitBandRows);
  sections.Show<MMTST_GDN_BLK_INFO_RX_V9_T>(
      MMTST_ITEM_GOLDEN_RX_BLK,
      "--22----------------------%3s Golden RX Blk Number--------------------------",
      "Index, GID, BLK Num", RxBlocksRow(4));
  sections.Show<MMTST_GDN_BLK_INFO_TX_BW_V9_T>(
      MMTST_ITEM_GOLDEN_TX_BLK,
      "--23----------------------%3s Golden TX Blk Number--------------------------",
      "Index, GID + BLK Num 0 , GID + BLK Num 1 , GID + BLK Num 2 , GID + BLK Num 3 , GID + BLK "
      "Num 4 ",
      TxBlocksRow(3, 9));
  sections.Show<MMTST_MRX_CAL_INFO_T>(
      MMTST_ITEM_PD_GEAR_CAL,
      "--24------------------------%3s PD Gear Cal Info----------------------------",
      "Seq,    prf, Mid Channel, Sub Channel", PrintGears);
  sections.Show<MMTST_RX_TAS_CAL_GAIN_INFO_V9_T>(
      MMTST_ITEM_RX_TAS_CAL_GAIN,
      "--25----------------------%3s RX TAS Cal Gain Info--------------------------",
      "Index,   eLna, Power Mode, Num, SeqIdx", PrintTasGain);
  sections.Show<MMTST_TRX_CALDATA_VERSION_INFO_T>(
      MMTST_ITEM_CALDATA_VERSION,
      "--26-----------------%3s Multi TRx CalData Version Info---------------------",
      "Index, Attribute, Version", [](TraceLine line, const auto& row, int index) {
        line.Print("%5d,%10d,%8d", index, row.attribute, row.version);
      });
  sections.Show<MMTST_FHC_TRX_TYPE_VERSION_INFO_T>(
      MMTST_ITEM_FHC_TYPE_VERSION,
      "--27-------------------%3s FHC TRx Type Version Info------------------------",
      "Index, Attribute, Type Version", [](TraceLine line, const auto& row, int index) {
        line.Print("%5d,%10d,%13d", index, row.attribute, row.type_version);
      });
}

}  // namespace

void VELK_MMRf_EN_QueryConfig_Log_Print_V9(const HandleTrace& trace, MMTST_RAT_E rat,
                                           const MMRfTestResult_EN_QueryConfigV9& lists) {
  if (!trace.Info()) return;
  const Sections sections(trace, rat, lists);
  ShowPaths(sections);
  ShowCalibrations(sections);
}

void VELK_MMRf_EN_Band_QueryConfig_Log_Print(const HandleTrace& trace, MMTST_RAT_E rat,
                                             const MMRfTestResult_EN_Band_QueryConfig& lists) {
  if (!trace.Info()) return;
  constexpr char kBandwidthsHeader[] =
      "Index, Band, SCS,   CBW 0,   CBW 1,   CBW 2,   CBW 3,   CBW 4,   CBW 5,   CBW 6,   CBW 7,   "
      "CBW 8,   CBW 9,  CBW 10,  CBW 11,  CBW 12,  CBW 13,  CBW 14,  CBW 15,  CBW 16,  CBW 17,  "
      "CBW 18,  CBW 19";
  const Sections sections(trace, rat, lists);
  sections.Show<MMTST_DUPLEX_MODE_INFO_T>(
      MMTST_BAND_ITEM_DUPLEX_MODE,
      "---1--------------------%3s Duplex Mode Information-------------------------",
      "Index, Band, Mode", [](TraceLine line, const auto& row, int index) {
        line.Print("%5d,%5d,%5d", index, row.band, row.duplex_mode);
      });
  sections.Show<MMTST_SCS_CBW_INFO_T>(
      MMTST_BAND_ITEM_TX_SCS_CBW,
      "---2-------------------%3s Tx SCS and CBW Information-----------------------",
      kBandwidthsHeader, PrintBandwidths);
  sections.Show<MMTST_SCS_CBW_INFO_T>(
      MMTST_BAND_ITEM_RX_SCS_CBW,
      "---3-------------------%3s Rx SCS and CBW Information-----------------------",
      kBandwidthsHeader, PrintBandwidths);
}
