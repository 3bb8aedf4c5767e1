// What the engine answers for the LTE and NR radios.
#include <iterator>

#include "Utilities/FrameSimulator/confirm_table.h"
#include "messages/modem/codes/rf_lte.h"
#include "messages/modem/codes/rf_nr.h"
#include "velk/rf_lte.h"

namespace {

void Done(SimulatedConfirm& cnf) { cnf.Local("param.result").Set(1); }

void PuschTx(SimulatedConfirm& cnf) { cnf.Local("param.result").Set(0x5566); }

void MixRxReport(SimulatedConfirm& cnf) {
  constexpr int kReports = 10;
  constexpr const char* kLevels[] = {"rssiPath0", "rssiPath1", "rsrpPath0",
                                     "rsrpPath1", "rsrqPath0", "rsrqPath1"};
  const auto report = cnf.Local("param.mixRxRpt");
  report.Set({{"measRptCnt", kReports}, {"crcOK_cnt", 5978}, {"crcNG_cnt", 5979}});
  int first = 89;
  for (const char* level : kLevels) report.At(level).Fill(kReports, first++, std::size(kLevels));
}

// The k-th record of GenerateTpcSettingTable.
ERfTestCmdGetSetTpcSetting TpcSettingRecord(int k) {
  ERfTestCmdGetSetTpcSetting tpc{};
  tpc.paControlLevel = k % 8;
  tpc.hysteresisStart0 = tpc.couplerLossHigh = k;
  tpc.hysteresisEnd0 = tpc.couplerLossMiddle = k + 1;
  tpc.hysteresisStart1 = tpc.couplerLossLow = k + 2;
  tpc.hysteresisEnd1 = k + 3;
  for (int i = 0; i < 8; ++i) {
    tpc.paMode[i] = (k + i) % 3;
    tpc.pRf[i] = tpc.paGain[i] = tpc.vBiasDac[i] = tpc.dc2dcLevel[i] = k + i;
    tpc.vm0[i] = tpc.vm1[i] = (k + i) % 2;
  }
  for (int m = 0; m < 21; ++m) {
    tpc.ulFrequency[m] = k + m;
    for (auto* table : {tpc.paGainHigh, tpc.paGainMiddle, tpc.paGainLow, tpc.powerDetectorHigh,
                        tpc.powerDetectorMiddle, tpc.powerDetectorLow}) {
      for (int j = 0; j < 8; ++j) table[j][m] = k + j + m;
    }
  }
  return tpc;
}

void TpcSetting(SimulatedConfirm& cnf) {
  constexpr int kBands = 44;
  const int band = cnf.Request("param.tpcSettingBandIndex").Get();
  if (band < 1 || band > kBands) return cnf.Fail("GenerateTpcSettingTable");
  Done(cnf);
  cnf.Peer().SetRecord(TpcSettingRecord(band - 1));
}

void NsftList(SimulatedConfirm& cnf) {
  cnf.Local("param.nsftResult").Set({{"result", 1}, {"l1cStatus", 0}, {"withParam", 1}});
  cnf.Peer().At("index").Set(1);
  cnf.Peer().At("p_o_pusch").Fill(800, 128, 1);
}

// Its one route measures the gains that it was told to use.
void FhcTransmission(const SimulatedConfirm::Member& command,
                     const SimulatedConfirm::Member& route) {
  const int frequencies = command.At("freq_num").Get();
  route.Set({{"route_index", 0}, {"tx_freq_num", frequencies}});
  for (int f = 0; f < frequencies; ++f) {
    const auto report = route.At("tx_freq_rpt", f);
    report.At("ul_freq").Set(command.At("ul_freq", f).Get());
    for (int step = 0; step < 11; ++step) {
      report.At("txPowerDetectorValue", step).Set(command.At("pwr_step_pa_gain", step).Get());
    }
  }
}

void FhcReception(const SimulatedConfirm::Member& command, const SimulatedConfirm::Member& type1,
                  const SimulatedConfirm::Member& type2) {
  const auto band = command.At("band_param", 0);
  const int frequencies = band.At("freq_num").Get();
  type1.Set({{"route_index", 0}, {"rx_freq_num", frequencies}});
  type2.Set({{"route_index", 96}, {"rx_freq_num", frequencies}});
  for (int f = 0; f < frequencies; ++f) {
    const auto first = type1.At("rx_freq_rpt", f);
    const auto second = type2.At("rx_freq_rpt", f);
    first.At("dl_freq").Set(band.At("dl_freq", f).Get());
    second.At("dl_freq").Set(band.At("dl_freq", f).Get());
    for (const auto& [rssi, gain] : {std::pair("rssi_m", "gain_rxm"), {"rssi_d", "gain_rxd"}}) {
      for (int g = 0; g < 7; ++g) {
        first.At(rssi, g).Set(command.At("t1_band", 0).At(gain, g).Get());
      }
      for (int a = 0; a < 2; ++a) {
        for (int b = 0; b < 6; ++b) {
          for (int c = 0; c < 6; ++c) {
            second.At(rssi, a, b, c).Set(command.At("t2_band").At(gain, a, b, c).Get());
          }
        }
      }
    }
  }
}

void FhcCaMode(SimulatedConfirm& cnf) {
  Done(cnf);
  const auto command = cnf.RequestPeer("ERf_FHC_Cmd_CaMode");
  const auto tx_band = command.At("txCmd.band_param", 0);
  const auto report = cnf.Peer();
  report.Set({{"rx_type1_route_num", 1}, {"rx_type2_route_num", 1}, {"tx_type1_route_num", 1}});
  for (const char* routes : {"tx_type1_rpt", "rx_type1_rpt", "rx_type2_rpt"}) {
    report.At(routes, 0).At("band_index").Set(tx_band.At("band_index").Get());
  }
  FhcTransmission(tx_band, report.At("tx_type1_rpt", 0));
  FhcReception(command.At("rxCmd"), report.At("rx_type1_rpt", 0), report.At("rx_type2_rpt", 0));
}

void RssiV2(SimulatedConfirm& cnf) {
  constexpr int kFrequencies = 15;
  Done(cnf);
  const auto rssi = cnf.Peer();
  rssi.At("num_freq").Set(kFrequencies);
  rssi.At("dl_freq").Fill(kFrequencies, 5000);
  for (int p = 0; p < 2; ++p) {
    rssi.At("rssi_path0", p).Fill(kFrequencies, 50);
    rssi.At("rssi_path1", p).Fill(kFrequencies, 65);
  }
  rssi.At("lna_mode_path0").Fill(2, 2);
  rssi.At("lna_mode_path1").Fill(2, 3);
}

void RouteInformation(SimulatedConfirm& cnf) {
  cnf.Local("param.getTxRxRouteInfoParam").Set({{"result", 1}, {"get_status", 2}});
  for (int t = 0; t < 2; ++t) {
    const auto route = cnf.Peer().At("tx_route_info", t);
    route.Set({{"total_route_idx", t}, {"comp_route_idx", t}, {"FE_route_idx", t}, {"stx", t}});
    route.At("port").Fill(8, t);
  }
  for (int r = 0; r < 4; ++r) {
    const auto route = cnf.Peer().At("rx_route_info", r);
    route.Set({{"total_route_idx", r}, {"comp_route_idx", r}, {"FE_route_idx", r}, {"srx", r}});
    for (int antenna = 0; antenna < 2; ++antenna) route.At("port", antenna).Fill(8, antenna);
  }
}

void NsftRoute(const SimulatedConfirm::Member& route) {
  constexpr int kSteps = 5;
  route.Set({{"route_idx", 0}, {"rx_step_num", kSteps}});
  for (int s = 0; s < kSteps; ++s) {
    const auto step = route.At("rx_step", s);
    step.Set({{"rssiPath0", 2}, {"rssiPath1", 3}, {"rsrpPath0", 4}, {"rsrpPath1", 5}});
    step.Set({{"rsrqPath0", 6}, {"rsrqPath1", 7}, {"crcOK_cnt", 8}, {"crcNG_cnt", 9}});
  }
}

void NsftTxRxList(SimulatedConfirm& cnf) {
  constexpr int kBands = 6, kFrequencies = 3, kRoutes = 2;
  cnf.Local("param.generalResult").Set({{"result", 1}, {"l1cStatus", 1}});
  cnf.Peer().At("band_num").Set(kBands);
  for (int b = 0; b < kBands; ++b) {
    const auto band = cnf.Peer().At("band", b);
    band.Set({{"band_idx", 0}, {"freq_num", kFrequencies}});
    for (int f = 0; f < kFrequencies; ++f) {
      const auto frequency = band.At("freq", f);
      frequency.Set({{"freq_idx", 0}, {"rx_route_num", kRoutes}});
      for (int r = 0; r < kRoutes; ++r) NsftRoute(frequency.At("rx_route", r));
    }
  }
}

void Temperature(SimulatedConfirm& cnf) {
  cnf.Local("param.tempAuxAdc").Set({{"result", 1}, {"auxadc_temp", 555}});
}

void PowerOffset(SimulatedConfirm& cnf) {
  cnf.Local("param.txPowerOffsetResult").Set({{"band", 8}, {"powerOffset", 1234}});
}

constexpr ConfirmRow kLteRows[] = {
    {ERF_TEST_CMD_START_PUSCH_TX, PuschTx},
    {ERF_TEST_CMD_GET_MIX_RX_RPT, MixRxReport},
    {ERF_TEST_CMD_GET_TX_TPC_SETTING, TpcSetting, "ERfTestCmdGetSetTpcSetting"},
    {ERF_TEST_CMD_START_NSFT_LIST, NsftList, "ERfNsftResultUlPwr"},
    {ERF_TEST_CMD_START_FHC_CA_MODE, FhcCaMode, "ERf_FHC_TRx_CaMode_Rpt"},
    {ERF_TEST_CMD_START_AFC_SINGLE_TONE_TX_V2, Done},
    {ERF_TEST_CMD_START_TPC_SINGLE_TONE_TX_V2, Done},
    {ERF_TEST_CMD_START_RSSI_V2, RssiV2, "ERfTestResultRSSIV2CnfPdu"},
    {ERF_TEST_CMD_START_CONT_RX_V2, Done},
    {ERF_TEST_CMD_GET_TXRX_ROUTE_INFO, RouteInformation, "ERfTestResultGetTxRxRouteInfoCnfPdu"},
    {ERF_TEST_CMD_START_NSFT_TX_RX_LIST_V2, NsftTxRxList, "ERf_NSFT_List_RxTx_Rpt"},
    {ERF_TEST_CMD_START_NSFT_TX_RX_LIST_V3, NsftTxRxList, "ERf_NSFT_List_RxTx_Rpt"},
    {ERF_TEST_CMD_QUERY_AUXADC_TEMP, Temperature},
    {ERF_TEST_CMD_GET_TX_POWER_OFFSET, PowerOffset},
    {ERF_TEST_CMD_SET_TX_POWER_OFFSET, Done},
};

constexpr ConfirmRow kNrRows[] = {{NL1TST_VELK_CMD_TRX_UPDT, ResultOk}};

}  // namespace

std::span<const ConfirmRow> LteConfirms() { return kLteRows; }
std::span<const ConfirmRow> NrConfirms() { return kNrRows; }
