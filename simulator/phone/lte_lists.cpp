// The lists of the LTE radio, with a report for each step. Its power detector reads just the power
// that was asked for.
#include "messages/modem/codes/rf_lte.h"
#include "messages/modem/rf_lte.h"
#include "simulator/phone/radio_call.h"

namespace simulator {
namespace {

// Calls report(entry, its report) for the counted entries that both have room for, and answers how
// many those are.
template <class Entries, class Reports, class Report>
std::uint8_t Each(const Entries& entries, std::size_t count, Reports& reports, Report report) {
  // The count is cut to the room among the entries, then to that among the reports: 12 counted,
  // with room for 10 and 8, make 8. Callers store the returned number as the report's count, so it
  // agrees with what was filled.
  count = Within(reports, Within(entries, count));
  for (std::size_t i = 0; i < count; ++i) report(entries[i], reports[i]);
  return static_cast<std::uint8_t>(count);
}

void Hop(const RadioCall& call) {
  const auto cmd = call.Data<ERf_FHC_Cmd>();
  ERf_FHC_TRx_Rpt report{};
  // Both lists write to report.band_rpt by position, so the first band to send and the first to
  // receive share an entry. Their frequencies lie apart there, but band_index is that of the
  // receiving band where both lists reach.
  const auto tx_bands =
      Each(cmd.txCmd.band_param, cmd.txCmd.band_num, report.band_rpt, [](auto& band, auto& told) {
        told.band_index = band.band_index;
        told.tx_freq_num =
            Each(band.freq_param, band.freq_num, told.tx_freq_rpt, [](auto& step, auto& told) {
              told.ul_freq = step.ul_freq;
              told.pwr_step_num = step.pwr_step_num;
              // The whole array is copied, and pwr_step_num tells how many of its values count.
              std::ranges::copy(step.pwr_step_value, told.txPowerDetectorValue);
            });
      });
  const auto rx_bands =
      Each(cmd.rxCmd.band_param, cmd.rxCmd.band_num, report.band_rpt, [](auto& band, auto& told) {
        told.band_index = band.band_index;
        told.rx_freq_num =
            Each(band.freq_param, band.freq_num, told.rx_freq_rpt, [](auto& step, auto& told) {
              told.dl_freq = step.dl_freq;
              told.pwr_step_num = step.pwr_step_num;
              Receive(told.rssi);
              Receive(told.rssi_rxd);
            });
      });
  // The longer list decides: 2 bands that send and 3 that receive make 3 entries, and the third
  // has a tx_freq_num of 0.
  report.band_num = std::max(tx_bands, rx_bands);
  call.Send(report);
}

// A route for each band, and those that receive are of type 1.
void HopCaMode(const RadioCall& call) {
  const auto cmd = call.Data<ERf_FHC_Cmd_CaMode>();
  ERf_FHC_CaMode_Rpt report{};
  report.tx_type1_route_num = Each(
      cmd.txCmd.band_param, cmd.txCmd.band_num, report.tx_type1_rpt, [](auto& band, auto& told) {
        told.band_index = band.band_index;
        // In this mode the power steps belong to the band, not to the frequency. The inner
        // function therefore captures band, and every frequency of it reports the same powers.
        told.tx_freq_num =
            Each(band.ul_freq, band.freq_num, told.tx_freq_rpt, [&](auto frequency, auto& told) {
              told.ul_freq = frequency;
              std::ranges::copy(band.pwr_step_value, told.txPowerDetectorValue);
            });
      });
  // Sending and receiving have separate lists in this report, so each keeps its own count, and no
  // longer one has to be chosen as in Hop.
  report.rx_type1_route_num = Each(
      cmd.rxCmd.band_param, cmd.rxCmd.band_num, report.rx_type1_rpt, [](auto& band, auto& told) {
        told.band_index = band.band_index;
        told.rx_freq_num =
            Each(band.dl_freq, band.freq_num, told.rx_freq_rpt, [](auto frequency, auto& told) {
              told.dl_freq = frequency;
              Receive(told.rssi_m);
              Receive(told.rssi_d);
            });
      });
  call.Send(report);
}

// The same for routes up to band 0, with their frequencies up to 0.
template <class Routes, class Reports, class Report>
std::uint8_t EachRoute(const Routes& routes, Reports& reports, Report report) {
  // The list ends before the first route of band 0: bands 3, 41, 0 and 7 give 2 routes, and the 7
  // isn't reached. Without a 0 the search stops at the end, and the count is that of the whole
  // array.
  const std::size_t count =
      std::ranges::find(routes, 0, [](auto& route) { return route.band; }) - routes;
  // Fills what the route reports have in common, then lets the caller's function add the rest.
  // Each also cuts the count to the room among the reports.
  return Each(routes, count, reports, [&](auto& route, auto& told) {
    told.route_idx = route.route_idx;
    told.band = route.band;
    report(route, told);
  });
}
// A full list has no 0 to end it and gives 15, and one that begins with 0 gives 0.
std::uint8_t CountOf(const std::uint16_t (&frequencies)[15]) {
  return static_cast<std::uint8_t>(std::ranges::find(frequencies, 0) - frequencies);
}

void HopV2(const RadioCall& call) {
  const auto cmd = call.Data<ERf_FHC_V2_CaMode_Cmd>();
  ERf_FHC_V2_CaMode_Rpt report{};
  report.rx_type1_route_num =
      EachRoute(cmd.rx_type1_route, report.rx_type1_rpt, [](auto& route, auto& told) {
        told.rx_freq_num = CountOf(route.dl_freq);
        // Every slot gets levels, also those past rx_freq_num, which tells how many of them count.
        for (auto& levels : told.rx_freq_rpt) {
          Receive(levels.rssi_m);
          Receive(levels.rssi_d);
        }
      });
  report.rx_type2_route_num =
      EachRoute(cmd.rx_type2_route, report.rx_type2_rpt, [](auto& route, auto& told) {
        told.rx_freq_num = CountOf(route.dl_freq);
        for (auto& levels : told.rx_freq_rpt) {
          Receive(levels.rssi_m.partialOn);
          Receive(levels.rssi_m.lpm);
          Receive(levels.rssi_m.gainbygain);
          // Copied last, when all three parts of rssi_m are filled. Earlier, rssi_d would miss
          // some of them.
          levels.rssi_d = levels.rssi_m;
        }
      });
  report.tx_type1_route_num =
      EachRoute(cmd.tx_type1_route, report.tx_type1_rpt, [](auto& route, auto& told) {
        told.tx_path_sel = route.tx_path_sel_bitmap;
        // The frequencies to send on are in the route's tpc_settings, and its powers are the same
        // for all of them.
        told.tx_freq_num = CountOf(route.tpc_settings.ulFrequency);
        for (auto& powers : told.tx_freq_rpt)
          std::ranges::copy(route.pwr_step_value, powers.txPowerDetectorValue);
      });
  call.Send(report);
}

// It knows the members of neither: a report begins with the bytes of its route.
template <class Route, class Report>
modem::ERfTestParamDynamicEntryElm EchoRoutes(const RadioCall& call,
                                              modem::ERfTestParamDynamicEntryElm block) {
  // The reports are joined and sent as one piece, so that a single count and place describe the
  // block. An empty block keeps its count of 0.
  std::string reports;
  for (int i = 0; i < block.count; ++i) {
    // The routes lie packed from block.offset, so route i begins i * sizeof(Route) further on.
    reports += call.Bytes(
        call.From<Report>(call.Bytes(call.Data<Route>(block.offset + i * sizeof(Route)))));
  }
  return {block.count, call.SendBytes(reports)};
}

// Values in braces are evaluated from left to right, so the blocks are sent in this order:
// receiving type 1, receiving type 2, then sending type 1.
void HopV3(const RadioCall& call, const modem::ERfTestCmdStartFhcCaV3& cmd) {
  call.Tell(modem::ERfTestCmd_StartFhcV3_CnfParam{
      1, EchoRoutes<FHC_V3_Rx_Type1_Cfg_T, FHC_V3_Rx_Type1_Rpt_T>(call, cmd.rx_type1),
      EchoRoutes<FHC_V3_Rx_Type2_Cfg_T, FHC_V3_Rx_Type2_Rpt_T>(call, cmd.rx_type2),
      EchoRoutes<FHC_V3_Tx_Type1_Cfg_T, FHC_V3_Tx_Type1_Rpt_T>(call, cmd.tx_type1)});
}

// The bands of both generations lie alike. Each step receives ten blocks, all good.
void RunNsft(const RadioCall& call, std::size_t band_num_offset, std::size_t bands_offset) {
  // From the data this takes just the count of bands, a single byte, and the array of bands, at
  // offsets that the caller gives. So it needs no type for the command around them, as long as
  // that has its bands in this layout.
  constexpr std::int16_t kLevel = kReceivedLevel;
  struct Bands {
    ERfNsftRxTxBand band[8];
  };
  const auto bands = call.Data<Bands>(bands_offset);
  modem::DB_ERf_NSFT_List_RxTx_Rpt report{};
  report.band_num =
      Each(bands.band, call.Data<std::uint8_t>(band_num_offset), report.band,
           [&](auto& band, auto& told) {
             told.band_idx = band.band_index;
             told.freq_num =
                 Each(band.freq_param, band.freq_num, told.freq, [&](auto& frequency, auto& told) {
                   // The place of the frequency within its band: the third gets 2. The subtraction
                   // needs frequency to be a reference into band.freq_param, since a copy would
                   // lie elsewhere.
                   told.freq_idx = static_cast<std::uint8_t>(&frequency - band.freq_param);
                   told.rx_route_num =
                       Each(frequency.rx_route_idx, frequency.rx_route_num, told.rx_route,
                            [&](auto route, auto& told) {
                              told.route_idx = static_cast<std::uint8_t>(route);
                              // Each route reports all the steps of its frequency. Their widths
                              // are passed over, as just their number matters for the report.
                              told.rx_step_num =
                                  Each(frequency.rx_step_width, frequency.rx_step_num, told.rx_step,
                                       [&](auto, auto& told) {
                                         told = {kLevel, kLevel, kLevel, kLevel, 0, 0, 10, 0};
                                       });
                            });
                 });
           });
  call.Send(report);
}

}  // namespace

void AnswerLteLists(const RadioCall& call) {
  // Hop, HopCaMode, HopV2 and RunNsft read their command from the data, while HopV3 gets the
  // counts and offsets of its blocks from param. For a code without a case nothing is done here.
  const auto [header, code, param] = call.request.As<modem::FT_ERF_TEST_REQ>();
  switch (code) {
    case ERF_TEST_CMD_START_FHC:
      return Hop(call);
    case ERF_TEST_CMD_START_FHC_CA_MODE:
      return HopCaMode(call);
    case ERF_TEST_CMD_START_FHC_CA_MODE_V2:
      return HopV2(call);
    case ERF_TEST_CMD_START_FHC_CA_MODE_V3:
      return HopV3(call, param.fhcV3);
    case ERF_TEST_CMD_START_NSFT_TX_RX_LIST_V2:
      // The offsets are all that differs between the two generations, so a further one with the
      // same bands needs just its own pair.
      return RunNsft(call, offsetof(ERf_NSFT_List_RxTx_Cmd, rxtxCmd.band_num),
                     offsetof(ERf_NSFT_List_RxTx_Cmd, rxtxCmd.band_param));
    case ERF_TEST_CMD_START_NSFT_TX_RX_LIST_V3:
    case ERF_TEST_CMD_START_NSFT_TX_RX_LIST_V3_EX:
      return RunNsft(call, offsetof(ERf_NSFT_List_RxTx_V3_Cmd, rxtxCmd.band_num),
                     offsetof(ERf_NSFT_List_RxTx_V3_Cmd, rxtxCmd.band_param));
    case ERF_TEST_CMD_LISTMODE_V8:
      return RunList(call, param.list.cmdline_req_cnt);
    case ERF_TEST_RX_TRIGGER_CMDLINE_LISTMODE_V9:
      return RunTriggeredList(call, param.triggeredList.cmdline_list_mode_cmd.cmdline_req_cnt);
    case ERF_TEST_CMDLINE_LISTMODE_REPORT_QUERY_V9:
      return ReportTriggeredList(call);
  }
}

}  // namespace simulator
