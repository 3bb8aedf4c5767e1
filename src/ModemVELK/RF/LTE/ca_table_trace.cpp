#include "ModemVELK/RF/LTE/ca_table_trace.h"

#include <algorithm>
#include <string>

#include "CommonUtility/bounded.h"
#include "VelkHandle/trace_table.h"

namespace {

using Line = HandleTrace::Line;

constexpr char kTxTitle[] =
    "------------------------------TX CA information table------------------------------";
constexpr char kRxType1Title[] =
    "---------------------------RX Type1 CA information table----------------------------";
constexpr char kRxType2Title[] =
    "---------------------------RX Type2 CA information table----------------------------";
constexpr char kCcaTitle[] =
    "---------------------------TX CCA Route information table----------------------------";
constexpr char kFilterTitle[] =
    "---------------------------TX Filter Route information table----------------------------";
constexpr char kElnaType1Title[] =
    "---------------------------RX Type1 eLNA information----------------------------";
constexpr char kElnaType2Title[] =
    "---------------------------RX Type2 eLNA information----------------------------";

// Each table stands between its title and the same title again.
TableText Framed(const char* title, const char* header = nullptr) { return {title, header, title}; }

// Calls print(line, row, band, index of the band, index of the route) for all routes of all bands.
template <class Band, std::size_t kBands, class Print>
void TraceRoutes(const HandleTrace& trace, const TableText& text, const Band (&bands)[kBands],
                 Print print) {
  int row = 0;
  TraceTable(trace, text, bands, kBands, [&](const Line& line, const Band& band, int i) {
    const std::size_t count = UpTo(band.total_route_idx, band.total_route_num).size();
    for (std::size_t k = 0; k < count; ++k) print(line, row++, band, i, k);
  });
}

template <class Groups>
void TraceGroups(const HandleTrace& trace, const char* title, const Groups& groups, int count) {
  int row = 0;
  TraceTable(trace, Framed(title, "Index, Band, Route Index"), groups, count,
             [&](const Line& line, const auto& group) {
               for (const int route : UpTo(group.route_idx, group.total_route_num))
                 line.Print("%5d,%5d,%12d", row++, group.band, route);
             });
}

template <class Table>
void TraceTxGroups(const HandleTrace& trace, const Table& table) {
  TraceGroups(trace, kCcaTitle, table.tx_cca_info.route_info, table.tx_cca_info.total_band_num);
  TraceGroups(trace, kFilterTitle, table.tx_filter_info.route_info,
              table.tx_filter_info.total_band_num);
}

// --- Second generation

// "Name 1, Name 2, ... Name 6", and below it rows of six numbers, each as wide as its name. With
// a `first` column, that numbers the rows. `value` is called with row and column.
template <class Value>
void TraceSixColumns(const Line& line, const std::string& first, const std::string& name, int rows,
                     Value value) {
  const auto add = [](std::string* text, const std::string& cell, std::size_t width) {
    if (!text->empty()) *text += ", ";
    *text += std::string(width - std::min(width, cell.size()), ' ') + cell;
  };
  std::string header = first;
  for (int column = 1; column <= 6; ++column) add(&header, name + ' ' + std::to_string(column), 0);
  line.Print("%s", header.c_str());
  for (int row = 0; row < rows; ++row) {
    std::string text;
    if (!first.empty()) add(&text, std::to_string(row), first.size());
    for (int column = 0; column < 6; ++column)
      add(&text, std::to_string(value(row, column)), name.size() + 2);
    line.Print("%s", text.c_str());
  }
}

void TraceRxUsage(const Line& line, const ERfRxUsageInfo& usage) {
  constexpr char kType1[] =
      "---------------------------RX Usage Type1 information table----------------------------";
  constexpr char kType2[] =
      "---------------------------RX Usage Type2 information table----------------------------";
  const auto table = [&](const char* first, const char* name, const auto* rows, int count) {
    TraceSixColumns(line, first, name, count,
                    [=](int row, int column) { return rows[row][column]; });
  };
  line.Print(kType1);
  table("", "Normal", &usage.normal_used_tbl, 1);
  table("", "LPM", &usage.lpm_used_tbl, 1);
  line.Print(kType1);
  line.Print(kType2);
  table("", "GBG Normal", usage.gbg_normal_used_tbl, 6);
  table("", "GBG LPM", usage.gbg_lpm_used_tbl, 6);
  table("Path", "Partial on Normal", usage.partialon_normal_used_tbl, 2);
  table("Path", "Partial on LPM", usage.partialon_lpm_used_tbl, 2);
  line.Print(kType2);
}

void TraceRxGains(const Line& line, const ERfRxGainInfo& gains) {
  constexpr char kTitle[] =
      "---------------------------RX Gain information table----------------------------";
  line.Print(kTitle);
  TraceSixColumns(line, "Antenna", "Normal", 2,
                  [&](int antenna, int k) { return gains.normalmode_gain[k][antenna]; });
  TraceSixColumns(line, "Antenna", "LPM", 2,
                  [&](int antenna, int k) { return gains.lpm_gain[k][antenna]; });
  line.Print(kTitle);
}

// --- Fifth generation

// A value without a name is shown as the character that has its code.
template <std::size_t kNames>
std::string NameOf(const char* const (&names)[kNames], std::uint8_t value) {
  return value < kNames ? names[value] : std::string(1, static_cast<char>(value));
}
std::string GainName(std::uint8_t gain) { return NameOf({"18_DB", "13_DB"}, gain); }
std::string TypeName(std::uint8_t type) {
  return NameOf(
      {"OFF", "BYPASS_LOW", "BYPASS_HIGH", "ALWAYS_ON_LOW", "ALWAYS_ON_HIGH", "BYPASS_LOW_R"},
      type);
}

template <class Route>
std::string MimoPairs(const Route& route) {
  std::string text;
  for (const int pair : UpTo(route.mimo_pair_route, route.mimo_pair_route_num)) {
    text += (text.empty() ? "" : ",") + std::to_string(pair);
  }
  return '[' + text + ']';
}

template <class Route, std::size_t kRoom>
std::ptrdiff_t CountOf(const Route (&routes)[kRoom]) {
  return std::ranges::find(routes, 0, &Route::band) - routes;
}

// The lines of one eLNA unit.
class UnitLines {
 public:
  UnitLines(const Line& line, const char* array, int index)
      : line_(line), prefix_("elna_cal_info." + std::string(array) + Index(index) + '.') {}

  void Text(const std::string& name, const std::string& text) const {
    line_.Print("%s%s = %s", prefix_.c_str(), name.c_str(), text.c_str());
  }
  void Number(const std::string& name, int value) const { Text(name, std::to_string(value)); }
  template <class Values>
  void Row(const std::string& name, const Values& values, int count) const {
    int k = 0;
    for (const int value : UpTo(values, count)) Number(name + Index(k++), value);
  }
  // Two sequences, each with its count.
  template <class Rows>
  void Sequences(const std::string& name, const Rows& rows, const std::uint8_t (&counts)[2]) const {
    for (int j = 0; j < 2; ++j) Row(name + Index(j), rows[j], counts[j]);
  }

  static std::string Index(int index) { return '[' + std::to_string(index) + ']'; }

 private:
  const Line& line_;
  const std::string prefix_;
};

void TraceElnaType1(const Line& line, const ERfElnaInfoT1V5& unit, int index) {
  const UnitLines out(line, "elna_info_t1", index);
  for (int j = 0; j < 2; ++j) out.Text("elna_gain" + out.Index(j), GainName(unit.elna_gain[j]));
  for (int j = 0; j < 2; ++j) out.Text("elna_type" + out.Index(j), TypeName(unit.elna_type[j]));
  out.Number("gain_table_idx", unit.gain_table_idx);
  out.Row("seq_num", unit.seq_num, 2);
  out.Sequences("dlpow_default", unit.dlpow_default, unit.seq_num);
  out.Sequences("dlpow_lbound", unit.dlpow_lbound, unit.seq_num);
  out.Sequences("dlpow_hbound", unit.dlpow_hbound, unit.seq_num);
  // Here the sequence is the second index.
  const auto both = [&](const std::string& name, const auto& values) {
    for (int j = 0; j < 2; ++j) out.Sequences(name + out.Index(j), values[j], unit.seq_num);
  };
  both("dlpow_lna_mode", unit.dlpow_lna_mode);
  both("dlpow_elna_bypass", unit.dlpow_elna_bypass);
  both("nvram_idx", unit.nvram_idx);
}

void TraceElnaType2(const Line& line, const ERfElnaInfoT2V5& unit, int index) {
  const UnitLines out(line, "elna_info_t2", index);
  out.Text("elna_gain", GainName(unit.elna_gain));
  out.Text("elna_type", TypeName(unit.elna_type));
  out.Number("gain_table_idx", unit.gain_table_idx);
  out.Row("sc_seq_num", unit.sc_seq_num, 2);
  out.Sequences("sc_dlpow_default", unit.sc_dlpow_default, unit.sc_seq_num);
  out.Sequences("sc_dlpow_lbound", unit.sc_dlpow_lbound, unit.sc_seq_num);
  out.Sequences("sc_dlpow_hbound", unit.sc_dlpow_hbound, unit.sc_seq_num);
  out.Sequences("sc_dlpow_lna_mode", unit.sc_dlpow_lna_mode, unit.sc_seq_num);
  out.Sequences("sc_dlpow_elna_bypass", unit.sc_dlpow_elna_bypass, unit.sc_seq_num);
  out.Sequences("sc_nvram_idx", unit.sc_nvram_idx, unit.sc_seq_num);
  out.Row("gbg_seq_num", unit.gbg_seq_num, 2);
  out.Sequences("gbg_dlpow_default", unit.gbg_dlpow_default, unit.gbg_seq_num);
  out.Sequences("gbg_dlpow_lbound", unit.gbg_dlpow_lbound, unit.gbg_seq_num);
  out.Sequences("gbg_dlpow_hbound", unit.gbg_dlpow_hbound, unit.gbg_seq_num);
  // And here it is the first.
  const auto both = [&](const std::string& name, const auto& values) {
    for (int j = 0; j < 2; ++j)
      out.Sequences(name + out.Index(j), values[j], {unit.gbg_seq_num[j], unit.gbg_seq_num[j]});
  };
  both("gbg_dlpow_lna_mode", unit.gbg_dlpow_lna_mode);
  both("gbg_dlpow_elna_bypass", unit.gbg_dlpow_elna_bypass);
  both("gbg_nvram_idx", unit.gbg_nvram_idx);
}

}  // namespace

void TraceCaConfig(const HandleTrace& trace, const ERfTestCmdCaConfig& table) {
  TraceTable(
      trace,
      Framed("------------------------------CA combination table------------------------------",
             "tbl idx, cfg[0] {band, bw_class, lna_port, lna_group, vco_cfg, srx_cfg} cfg[1] "
             "{band, bw_class, lna_port, lna_group, vco_cfg, srx_cfg}"),
      table.ca_comb, table.ca_comb_num, [](const Line& line, const ERfCaCombination& comb, int i) {
        const auto& [a, b] = comb.cfg;
        line.Print("%7d,%13d,%9d,%9d,%10d,%8d,%8d,%14d,%9d,%9d,%10d,%8d,%8d", i, a.band, a.bw_class,
                   a.lna_port, a.lna_group, a.vco_cfg, a.srx_cfg, b.band, b.bw_class, b.lna_port,
                   b.lna_group, b.vco_cfg, b.srx_cfg);
      });
  TraceTable(trace,
             Framed("------------------------------CA usage array------------------------------",
                    "tbl idx, cc_num, usg_band, cc_band, cc_class, cc_band, cc_class"),
             table.rx_usg, table.rx_usg_num, [](const Line& line, const ERfCaUsage& usage, int i) {
               const auto& [a, b] = usage.cc;
               line.Print("%7d,%7d,%9d,%7d,%9d,%7d,%9d", i, usage.cc_num, usage.usg_band, a.cc_band,
                          a.cc_class, b.cc_band, b.cc_class);
             });
}

void TraceCaConfigV2(const HandleTrace& trace, const ERfTestCmdCaConfig_V2& table) {
  const Line info = trace.Info();
  if (!info) return;
  TraceRoutes(
      trace,
      Framed(kTxTitle, "Index, Band, Total route, Comp route, FE route, port, ascii port, stx"),
      table.trx_ca_info.tx_type1_ca_info,
      [&](const Line& line, int row, const auto& e, int i, auto k) {
        line.Print("%5d,%5d,%12d,%11d,%9d,%5d,%11s,%4d", row, e.band, e.total_route_idx[k],
                   e.comp_route_idx[k], e.FE_route_idx[k], e.port[k],
                   FieldText(table.tx_type1_ascii_port[i].port[k]).c_str(), e.stx[k]);
      });
  TraceRoutes(trace,
              Framed(kRxType1Title,
                     "Index, Band, Total route, Comp route, FE route, Port0, Port1, ascii Port0, "
                     "ascii Port1, SRX"),
              table.trx_ca_info.rx_type1_ca_info,
              [&](const Line& line, int row, const auto& e, int i, auto k) {
                const auto& names = table.rx_type1_ascii_port[i].port[k];
                line.Print("%5d,%5d,%12d,%11d,%9d,%6d,%6d,%12s,%12s,%4d", row, e.band,
                           e.total_route_idx[k], e.comp_route_idx[k], e.FE_route_idx[k],
                           e.port[k][0], e.port[k][1], FieldText(names[0]).c_str(),
                           FieldText(names[1]).c_str(), e.srx[k]);
              });
  TraceRoutes(trace,
              Framed(kRxType2Title,
                     "Index, Band, Total route, Comp route, FE route, Port0, Port1, ascii Port0, "
                     "ascii Port1, Path1 SRX, Path2 SRX"),
              table.trx_ca_info.rx_type2_ca_info,
              [&](const Line& line, int row, const auto& e, int i, auto k) {
                const auto& names = table.rx_type2_ascii_port[i].port[k];
                line.Print("%5d,%5d,%12d,%11d,%9d,%6d,%6d,%12s,%12s,%10d,%10d", row, e.band,
                           e.total_route_idx[k], e.comp_route_idx[k], e.FE_route_idx[k],
                           e.port[k][0], e.port[k][1], FieldText(names[0]).c_str(),
                           FieldText(names[1]).c_str(), e.srx[k][0], e.srx[k][1]);
              });
  TraceTxGroups(trace, table);
  TraceRxUsage(info, table.rx_usage_info);
  TraceRxGains(info, table.rx_gain_info);
}

template <class Table>
void PrintErfCaConfigV3(Exchange& exchange, const Table& table) {
  const HandleTrace& trace = exchange.trace();
  TraceRoutes(
      trace, Framed(kTxTitle, "Index, Band, Total route, Comp route, FE route, ascii port, stx"),
      table.tx_ca_info, [](const Line& line, int row, const auto& e, int, auto k) {
        line.Print("%5d,%5d,%12d,%11d,%9d,%11s,%4d", row, e.band, e.total_route_idx[k],
                   e.comp_route_idx[k], e.FE_route_idx[k], FieldText(e.port[k]).c_str(), e.stx[k]);
      });
  TraceRoutes(trace,
              Framed(kRxType1Title,
                     "Index, Band, Total route, Comp route, FE route, ascii Port0, ascii Port1, "
                     "SRX, Main eLna, Div eLna"),
              table.rx_type1_ca_info, [](const Line& line, int row, const auto& e, int, auto k) {
                line.Print("%5d,%5d,%12d,%11d,%9d,%12s,%12s,%4d,%10d,%9d", row, e.band,
                           e.total_route_idx[k], e.comp_route_idx[k], e.FE_route_idx[k],
                           FieldText(e.port[k][0]).c_str(), FieldText(e.port[k][1]).c_str(),
                           e.srx[k], e.elna[k][0], e.elna[k][1]);
              });
  TraceRoutes(trace,
              Framed(kRxType2Title,
                     "Index, Band, Total route, Comp route, FE route, ascii Port0, ascii Port1, "
                     "Path1 SRX, Path2 SRX, Main eLna, Div eLna"),
              table.rx_type2_ca_info, [](const Line& line, int row, const auto& e, int, auto k) {
                line.Print("%5d,%5d,%12d,%11d,%9d,%12s,%12s,%10d,%10d,%10d,%9d", row, e.band,
                           e.total_route_idx[k], e.comp_route_idx[k], e.FE_route_idx[k],
                           FieldText(e.port[k][0]).c_str(), FieldText(e.port[k][1]).c_str(),
                           e.srx[k][0], e.srx[k][1], e.elna[k][0], e.elna[k][1]);
              });
  TraceTxGroups(trace, table);
  const auto frame = [&](const char* title, const RawSource& record) {
    trace.Info().Print("%s", title);
    exchange.TraceStructure(record);
    trace.Info().Print("%s", title);
  };
  frame(kElnaType1Title, &table.elna_info_t1);
  frame(kElnaType2Title, &table.elna_info_t2);
}
template void PrintErfCaConfigV3(Exchange&, const ERfTestCmdCaConfig_V3&);
template void PrintErfCaConfigV3(Exchange&, const ERfTestCmdCaConfig_V3_EX&);

void TraceCaConfigV5(const HandleTrace& trace, const ERfTestCmdCaConfig_V5& table,
                     std::size_t type1_count, std::size_t type2_count) {
  if (!trace.Info()) return;
  TraceTable(trace,
             Framed("------------------------------Support Band information "
                    "table------------------------------",
                    "Index, Band"),
             table.support_band_info, std::size(table.support_band_info),
             [](const Line& line, const auto& e, int i) { line.Print("%5d, %4d", i, e.band); });
  TraceTable(trace, Framed(kTxTitle, "Index, Band, Comp route, FE route, ascii port, stx"),
             table.tx_ca_info, CountOf(table.tx_ca_info),
             [](const Line& line, const auto& e, int i) {
               line.Print("%5d,%5d,%11d,%9d,%11s,%4d", i, e.band, e.comp_route_idx, e.FE_route_idx,
                          FieldText(e.port).c_str(), e.stx);
             });
  TraceTable(trace,
             Framed(kRxType1Title,
                    "Index, Band, Comp route, Ant mask, FE route, ascii Port0, ascii Port1, SRX, "
                    "Main eLna gain, Div eLna gain, Main eLna type, Div eLna type, Gain table "
                    "index, MIMO type, MIMO pair route"),
             table.rx_type1_ca_info, CountOf(table.rx_type1_ca_info),
             [](const Line& line, const auto& e, int i) {
               line.Print("%5d,%5d,%11d,%9d,%9d,%12s,%12s,%4d,%15s,%14s,%15s,%14s,%17d,%10d,%16s",
                          i, e.band, e.comp_route_idx, e.ant_mask, e.FE_route_idx,
                          FieldText(e.port[0]).c_str(), FieldText(e.port[1]).c_str(), e.srx,
                          GainName(e.elna_gain[0]).c_str(), GainName(e.elna_gain[1]).c_str(),
                          TypeName(e.elna_type[0]).c_str(), TypeName(e.elna_type[1]).c_str(),
                          e.gain_table_idx, e.mimo_type, MimoPairs(e).c_str());
             });
  TraceTable(
      trace,
      Framed(
          kRxType2Title,
          "Index, Band, Comp route, Ant mask, FE route, ascii Port0, ascii Port1, Path1 SRX, Path2 "
          "SRX, Main eLna gain, Div eLna gain, Main eLna type, Div eLna type, Main gain table "
          "index, Div gain table index, Path1 MIMO type, Path2 MIMO type, MIMO pair route"),
      table.rx_type2_ca_info, CountOf(table.rx_type2_ca_info),
      [](const Line& line, const auto& e, int i) {
        line.Print(
            "%5d,%5d,%11d,%9d,%9d,%12s,%12s,%10d,%10d,%15s,%14s,%15s,%14s,%22d,%21d,%16d,%16d,%16s",
            i, e.band, e.comp_route_idx, e.ant_mask, e.FE_route_idx, FieldText(e.port[0]).c_str(),
            FieldText(e.port[1]).c_str(), e.srx[0], e.srx[1], GainName(e.elna_gain[0]).c_str(),
            GainName(e.elna_gain[1]).c_str(), TypeName(e.elna_type[0]).c_str(),
            TypeName(e.elna_type[1]).c_str(), e.gain_table_idx[0], e.gain_table_idx[1],
            e.mimo_type[0], e.mimo_type[1], MimoPairs(e).c_str());
      });
  TraceGroups(trace, kCcaTitle, table.tx_cca_route_info.route_info,
              table.tx_cca_route_info.band_num);
  TraceTable(trace, Framed(kElnaType1Title), table.elna_cal_info.elna_info_t1, type1_count,
             TraceElnaType1);
  TraceTable(trace, Framed(kElnaType2Title), table.elna_cal_info.elna_info_t2, type2_count,
             TraceElnaType2);
}
