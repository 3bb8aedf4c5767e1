#include "ModemVELK/RF/LTE/nsft_trace.h"

#include <initializer_list>
#include <utility>

#include "CommonUtility/bounded.h"

namespace {

using Line = HandleTrace::Line;
using Named = std::initializer_list<std::pair<const char*, int>>;

// By ERfNsftStatus.
constexpr const char* kCauses[] = {
    "No error",
    "Cell not exist",
    "DL sync error",
    "MB MIB decode error",
    "SI period too short",
    "SI period error",
    "SRV meas cnt error",
    "Database incorrect",
    "CS vrfy error",
    "SRV nbr RX overlap",
    "RX fsm strt offst error",
    "RX fsm RX cid cnt error",
    "DL sync data RX conflict",
    "DL sync cmd with RX error",
    "Cell tbl set wait csr rot",
    "Nrml_MIB_decode_error",
    "Invalid cti error",
    "No match cell in cs rlt",
};

// What is read goes into the message log.
void LogDetails(const Answer& answer, std::uint8_t status) {
  std::uint32_t value;
  if (status == ERF_NSFT_NO_ERROR) {
    std::uint16_t powers[800];
    answer.GetPeer("ERfNsftResultUlPwr", "index", &value);
    answer.GetPeer("ERfNsftResultUlPwr", "p_o_pusch", &powers);
  } else if (status == ERF_NSFT_CELL_NOT_EXIST || status == ERF_NSFT_MB_MIB_DECODE_ERROR ||
             status == ERF_NSFT_NRML_MIB_DECODE_ERROR) {
    for (const char* path : {"dlFreq", "bandIndx", "reSyncCnt", "PCI", "vfyRlt", "rxPath0Enbl",
                             "rxPath1Enbl", "mib_mb_en_strt.strt_high", "mib_mb_en_strt.strt_low",
                             "mib_rnti_strt.strt_high", "mib_rnti_strt.strt_low"}) {
      answer.GetPeer("ERfNsftResultErrParam", path, &value);
    }
  }
}

void TracePowers(const Line& line, const ERfNsftSignal& signal) {
  if (signal.cmd_type == 0) {
    const auto& list = signal.pwr_cmd.specify_tx_pwr_cmd;
    line.Print("                specify_tx_pwr_cmd->pwr_step_num: %d", list.pwr_step_num);
    for (int k = 0; const int power : UpTo(list.pwr_step_tx_power, list.pwr_step_num)) {
      line.Print(
          "                    pwr_step_tx_power [%d]: %d, pwr_step_VRB_strt[%d]: %d, "
          "pwr_step_VRB_len[%d]: %d",
          k, power, k, list.pwr_step_VRB_strt[k], k, list.pwr_step_VRB_len[k]);
      ++k;
    }
  } else if (signal.cmd_type == 1) {
    const auto& ramp = signal.pwr_cmd.specify_pwr_step_cmd;
    for (const auto& [name, value] :
         Named{{"start_power", ramp.start_power},
               {"pwr_step_value", ramp.pwr_step_value},
               {"pwr_step_num", ramp.pwr_step_num},
               {"pwr_step_VRB_strt_p1", ramp.pwr_step_VRB_strt_p1},
               {"pwr_step_VRB_len_p1", ramp.pwr_step_VRB_len_p1},
               {"pwr_step_VRB_strt_p2", ramp.pwr_step_VRB_strt_p2},
               {"pwr_step_VRB_len_p2", ramp.pwr_step_VRB_len_p2},
               {"step_for_change_tx_VRB", ramp.step_for_change_tx_VRB}}) {
      line.Print("                specify_pwr_step_cmd->%s: %d", name, value);
    }
  }
}

void TraceFrequency(const Line& line, int f, const ERfNsftRxTxFrequencyV3& frequency) {
  line.Print("            freq_param[%d]  tx_route_num: %d", f, frequency.tx_route_num);
  for (int i = 0; const auto& route : UpTo(frequency.tx_route_path_info, frequency.tx_route_num)) {
    line.Print("                tx_route_path_info[%d]  tx_route_idx: %d, routePathSel: %d", i++,
               route.tx_route_idx, route.routePathSel);
  }
  line.Print("            freq_param[%d]  rx_route_num: %d", f, frequency.rx_route_num);
  for (int i = 0; const int route : UpTo(frequency.rx_route_id, frequency.rx_route_num)) {
    line.Print("                rx_route_id [%d]: %d ", i++, route);
  }
  line.Print("            freq_param[%d]  rx_step_num: %d", f, frequency.rx_step_num);
  for (int i = 0; const int width : UpTo(frequency.rx_step_width, frequency.rx_step_num)) {
    line.Print("                rx_step_width [%d]: %d ", i++, width);
  }
  const ERfNsftSignal& signal = frequency.rxtx_freq_param;
  line.Print("            freq_param[%d] -> rxtx_freq_param ", f);
  line.Print(
      "                ul_freq : %d, dl_freq : %d, ul_bw : %d, pwr_step_MCS_mode: %d, cmd_type: %d",
      signal.ul_freq, signal.dl_freq, signal.ul_bw, signal.pwr_step_MCS_mode, signal.cmd_type);
  TracePowers(line, signal);
}

void TraceRoute(const Line& line, int r, const ERfNsftRouteReport& route) {
  line.Print("            Index[%d]- route_idx: %d, rx_step_num:%d", r, route.route_idx,
             route.rx_step_num);
  for (int s = 0; const ERfNsftStepReport& step : UpTo(route.rx_step, route.rx_step_num)) {
    for (const auto& [name, value] : Named{{"rssiPath0", step.rssiPath0},
                                           {"rssiPath1", step.rssiPath1},
                                           {"rsrpPath0", step.rsrpPath0},
                                           {"rsrpPath1", step.rsrpPath1},
                                           {"rsrqPath0", step.rsrqPath0},
                                           {"rsrqPath1", step.rsrqPath1},
                                           {"crcOK_cnt", step.crcOK_cnt},
                                           {"crcNG_cnt", step.crcNG_cnt}}) {
      line.Print("                rx_step[%d] - %s: %d", s, name, value);
    }
    ++s;
  }
}

}  // namespace

void TraceNsftStatus(const Exchange& exchange, std::uint8_t status) {
  if (status < std::size(kCauses)) {
    exchange.trace().Info().Print(
        "VELK_ERFCMD_CNF::GetNsftConfirmMessageHandler() L1cStatus = %d, %s .", status,
        kCauses[status]);
  }
  bool with_param;
  exchange.answer().Get("param.nsftResult.withParam", &with_param);
  if (with_param) LogDetails(exchange.answer(), status);
}

void TraceNsftCommand(const HandleTrace& trace, const ERf_NSFT_List_RxTx_V3_Cmd& cmd) {
  const Line line = trace.Info();
  if (!line) return;
  line.Print("----------- ERf_NSFT_List_RxTx_V3_Cmd ---------");
  line.Print("    op_mode: %d,  phy_cell_id: %d  ", cmd.op_mode, cmd.phy_cell_id);
  const auto& s = cmd.schdlSetting;
  for (const auto& [name, value] : Named{{"fdd_band_start_index", s.fdd_band_start_index},
                                         {"fdd_band_end_index", s.fdd_band_end_index},
                                         {"tdd_band_start_index", s.tdd_band_start_index},
                                         {"tdd_band_end_index", s.tdd_band_end_index},
                                         {"fdd_tx_step_width", s.fdd_tx_step_width},
                                         {"tdd_tx_step_width", s.tdd_tx_step_width},
                                         {"fdd_freq_switch_time", s.fdd_freq_switch_time},
                                         {"tdd_freq_switch_time", s.tdd_freq_switch_time},
                                         {"fdd_band_switch_time", s.fdd_band_switch_time},
                                         {"tdd_band_switch_time", s.tdd_band_switch_time},
                                         {"fdd_to_tdd_switch_time", s.fdd_to_tdd_switch_time},
                                         {"fdd_dl_sync_time", s.fdd_dl_sync_time},
                                         {"tdd_dl_sync_time", s.tdd_dl_sync_time}}) {
    line.Print("    schdlSetting -> %s:  %d", name, value);
  }
  line.Print("    schdlSetting -> reserved:  %d (If Hollin, amprEnbl)", s.reserved);
  line.Print("    rxtxCmd -> freq_offst: %d", cmd.rxtxCmd.freq_offst);
  line.Print("    rxtxCmd -> close_loop_disable: %d", cmd.rxtxCmd.close_loop_disable);
  line.Print("    rxtxCmd -> band_num: %d ", cmd.rxtxCmd.band_num);
  for (int b = 0; const auto& band : UpTo(cmd.rxtxCmd.band_param, cmd.rxtxCmd.band_num)) {
    line.Print("        band_param[%d]:  band_index: %d, freq_num: %d, dl_sync_freq: %d", b++,
               band.band_index, band.freq_num, band.dl_sync_freq);
    for (int f = 0; const auto& frequency : UpTo(band.freq_param, band.freq_num))
      TraceFrequency(line, f++, frequency);
  }
}

void TraceNsftReport(const HandleTrace& trace, const ERf_NSFT_List_RxTx_Rpt& report) {
  const Line line = trace.Info();
  if (!line) return;
  line.Print("----------- DB_ERf_NSFT_List_RxTx_Rpt ---------");
  line.Print("    band_num = %d", report.band_num);
  for (int b = 0; const auto& band : UpTo(report.band, report.band_num)) {
    line.Print("    Index[%d]- band_idx = %d, freq_num:%d", b++, band.band_idx, band.freq_num);
    for (int f = 0; const auto& frequency : UpTo(band.freq, band.freq_num)) {
      line.Print("      Index[%d]- freq_idx: %d, rx_route_num:%d", f++, frequency.freq_idx,
                 frequency.rx_route_num);
      for (int r = 0; const auto& route : UpTo(frequency.rx_route, frequency.rx_route_num))
        TraceRoute(line, r++, route);
    }
  }
}
