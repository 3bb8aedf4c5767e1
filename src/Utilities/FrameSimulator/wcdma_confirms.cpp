// What the engine answers for the WCDMA radio.
#include <algorithm>

#include "Utilities/FrameSimulator/confirm_table.h"
#include "messages/modem/codes/rf_wcdma.h"

namespace {

constexpr std::size_t kParam = 12;  // where the parameters of a request begin

// In what the commands of two generations differ.
struct Generation {
  const char* suffix;  // of their members
  int most_bands;
  int gain_steps;
  int low_power_steps;
  bool has_gain_tables;
  const char *band_info, *band_infos;
  const char *rxm_data, *rxd_data, *tx_data;
};
constexpr Generation kV3{.suffix = "_v3",
                         .most_bands = 5,
                         .gain_steps = 11,
                         .low_power_steps = 4,
                         .has_gain_tables = false,
                         .band_info = "URfCalBandInfoV3",
                         .band_infos = "URfCalBandInfoV3Pb",
                         .rxm_data = "URfTestRxmCalDataV3PeerBuffer",
                         .rxd_data = "URfTestRxdCalDataV3PeerBuffer",
                         .tx_data = "URfTestTxCalDataV3PeerBuffer"};
constexpr Generation kV5{.suffix = "_v5",
                         .most_bands = 8,
                         .gain_steps = 14,
                         .low_power_steps = 7,
                         .has_gain_tables = true,
                         .band_info = "URfCalBandInfoV5",
                         .band_infos = "URfCalBandInfoV5Pb",
                         .rxm_data = "URfTestRxmCalDataV5PeerBuffer",
                         .rxd_data = "URfTestRxdCalDataV5PeerBuffer",
                         .tx_data = "URfTestTxCalDataV5PeerBuffer"};

SimulatedConfirm::Member Param(SimulatedConfirm& cnf, const std::string& name,
                               const Generation& generation) {
  return cnf.Local("param." + name + generation.suffix);
}

void NsftRssi(SimulatedConfirm& cnf) {
  cnf.Local("param.rssi_nsft")
      .Set({{"ok", 1}, {"NSFT_RSSI", 1}, {"NSFT_RSSI_RXD", 2}, {"cmd_location", 3}});
}

void CalDataProcessed(SimulatedConfirm& cnf) {
  cnf.Local("param.calDataProcessResult")
      .Set({{"ok", 1}, {"error_check", 1}, {"version_number", 0}});
}

void ResetBer(SimulatedConfirm& cnf) {
  cnf.Local("param.resetBERResult").Set({{"ok", 1}, {"u4TotalBits", 50}, {"u4ErrorBits", 100}});
}

void ElnaRssi(SimulatedConfirm& cnf) {
  constexpr int kFrequencies = 36;
  ParamOk(cnf);
  const auto rssi = cnf.Peer();
  rssi.At("num_freq").Set(kFrequencies);
  rssi.At("dl_freq").Fill(kFrequencies, 500);
  rssi.At("rx_rssi").Fill(kFrequencies, 30);
  rssi.At("rxd_rssi").Fill(kFrequencies, 60);
  rssi.At("rx_LNAmode").Fill(kFrequencies, 2);
  rssi.At("rxd_LNAmode").Fill(kFrequencies, 3);
}

template <const Generation& kOf>
void BandInformation(SimulatedConfirm& cnf) {
  const int bands = cnf.RequestByte(kParam);
  cnf.MakeData(bands * cnf.SizeOf(kOf.band_info));
  Param(cnf, "get_cal_info", kOf).At("support_band_number").Set(bands);
  for (int b = 0; b < std::min(bands, kOf.most_bands); ++b) {
    const auto info = cnf.Peer(kOf.band_infos).At(std::string("band_info") + kOf.suffix, b);
    info.At("band").Set(cnf.RequestByte(kParam + 1 + b));
    info.Set({{"rx_elna_mode", 1}, {"rxd_elna_mode", 1}});
    info.Set({{"cal_point_hpm", 8}, {"cal_point_lpm", 3}});
    for (const char* steps : {"rx_cal_sequency", "rx_elna_bypass", "rxd_elna_bypass",
                              "rx_cal_dl_power_min", "rx_cal_dl_power_max", "rx_cal_dl_power"}) {
      info.At(steps).Fill(kOf.gain_steps, 0, 1);
    }
    if (kOf.has_gain_tables) info.Set({{"rx_gain_table", 1}, {"rxd_gain_table", 1}});
  }
}

template <const Generation& kOf>
void StartFhc(SimulatedConfirm& cnf) {
  Param(cnf, "fhc", kOf).Set({{"ok", 1}, {"error_code", 0}});
}

template <const Generation& kOf>
void FhcResult(SimulatedConfirm& cnf) {
  constexpr int kBands = 5;
  Param(cnf, "get_fhc_result", kOf).Set({{"ok", 1}, {"band_number", kBands}});
  for (int b = 0; b < kBands; ++b) {
    const auto report = cnf.Peer().At("band_report", b);
    report.At("band").Set(b);
    for (int i = 0; i < 15; ++i) {
      const auto detector = report.At("pd_result", i);
      detector.At("ul_uarfcn").Set((i + 200) * 50);
      detector.Set({{"pd_value_h", i - 15}, {"pd_value_m", i}, {"pd_value_l", i + 15}});
      const auto rssi = report.At("rx_rssi_result", i);
      rssi.At("dl_uarfcn").Set((200 - i) * 50);
      rssi.At("hpm_rssi").Fill(7, 10 * i, 1);
      rssi.At("lpm_rssi").Fill(kOf.low_power_steps, -10 * i, -1);
    }
  }
}

template <const Generation& kOf>
void ReceivedPower(SimulatedConfirm& cnf) {
  const auto rssi = Param(cnf, "get_rssi", kOf);
  rssi.Set({{"ok", 1}, {"rx_elna_bypass", 1}, {"rxd_elna_bypass", 1}});
  rssi.Set({{"rx_lna_mode", 8}, {"rxd_lna_mode", 8}, {"uarfcn", 18950}});
  rssi.Set({{"rx_rssi", 20}, {"rxd_rssi", -20}, {"rx_used_gain", 20}, {"rxd_used_gain", 20}});
}

void SetGains(const SimulatedConfirm::Member& gains) {
  gains.Set({{"ok", 1}, {"rx_digital_gain", 10}, {"rxd_digital_gain", 11}});
  gains.Set({{"rx_rf_gain", 20}, {"rxd_rf_gain", 21}});
}

template <const Generation& kOf>
void PowerToGain(SimulatedConfirm& cnf) {
  SetGains(Param(cnf, "pwr_to_gain", kOf));
}

template <const Generation& kOf>
void LnaToGain(SimulatedConfirm& cnf) {
  const auto gains = Param(cnf, "lna_to_gain", kOf);
  SetGains(gains);
  gains.At("dl_power").Set(-30);
}

// All three lists begin with the data, as the offsets of 0 in the confirm say.
template <const Generation& kOf>
void GetCalData(SimulatedConfirm& cnf) {
  const int rxm = cnf.RequestByte(kParam);
  const int rxd = cnf.RequestByte(kParam + 1);
  const int tx = cnf.RequestByte(kParam + 2);
  cnf.MakeData((rxm + rxd) * cnf.SizeOf("URfPathlossV3") + tx * cnf.SizeOf("URfTestTXDataItem"));
  const auto result = Param(cnf, "get_cal_data", kOf);
  result.Set({{"ok", 1}, {"error_check", 0}});
  result.Set({{"rxm_count", rxm}, {"rxd_count", rxd}, {"tx_count", tx}});
  const auto number_bands = [&](const char* struct_name, const char* list, int count) {
    for (int i = 0; i < std::min(count, kOf.most_bands); ++i) {
      cnf.Peer(struct_name).At(list, i).At("band").Set(i + 1);
    }
  };
  number_bands(kOf.rxm_data, "rxm_cal_data", rxm);
  number_bands(kOf.rxd_data, "rxd_cal_data", rxd);
  number_bands(kOf.tx_data, "tx_cal_data", tx);
}

template <const Generation& kOf>
void SetCalData(SimulatedConfirm& cnf) {
  Param(cnf, "set_cal_data", kOf)
      .Set({{"ok", 1},
            {"error_check", 0},
            {"rxm_result_num", cnf.RequestByte(kParam + 1)},
            {"rxd_result_num", cnf.RequestByte(kParam + 2)},
            {"tx_result_num", cnf.RequestByte(kParam + 3)}});
}

void TriggerIqDump(SimulatedConfirm& cnf) {
  cnf.Local("param.trigger_iq_dump_v3.dump_status").Set(1);
}

void IqDump(SimulatedConfirm& cnf) {
  cnf.MakeData(20 * cnf.SizeOf("URfIqDumpDataV3"));
  cnf.Local("param.get_iq_dump_v3").Set({{"is_data_ready", 1}, {"data_section_length", 0}});
}

void SetEqualiser(SimulatedConfirm& cnf) { cnf.Local("param.set_rf_eq_v3.rfeq_set_status").Set(1); }

constexpr ConfirmRow kRows[] = {
    {URF_TEST_CMD_NSFT_GET_RSSI, NsftRssi},
    {URF_TEST_CMD_SET_RX_CALIBRATION_DATA, CalDataProcessed},
    {URF_TEST_CMD_GET_RX_CALIBRATION_DATA, CalDataProcessed, "URfRxCalData"},
    {URF_TEST_CMD_SET_TX_CALIBRATION_DATA, CalDataProcessed},
    {URF_TEST_CMD_GET_TX_CALIBRATION_DATA, CalDataProcessed, "URfTxCalData"},
    {URF_TEST_CMD_NSFT_RESET_BER_RESULT, ResetBer},
    {URF_TEST_CMD_FHC_ELNA, ParamOk},
    {URF_TEST_CMD_GET_RSSI_ELNA, ElnaRssi, "URfTestResultELNARSSI"},
    {URF_TEST_CMD_GET_CONTINUOUS_RSSI_ELNA, ParamOk},
    {URF_TEST_CMD_GET_CALIBRATION_INFO_V3, BandInformation<kV3>},
    {URF_TEST_CMD_START_FHC_V3, StartFhc<kV3>},
    {URF_TEST_CMD_GET_FHC_RESULT_V3, FhcResult<kV3>, "URfTestResultGetFhcResultV3Pb"},
    {URF_TEST_CMD_GET_RSSI_V3, ReceivedPower<kV3>},
    {URF_TEST_CMD_GAIN_SELECT_PWR_V3, PowerToGain<kV3>},
    {URF_TEST_CMD_GAIN_SELECT_LNA_V3, LnaToGain<kV3>},
    {URF_TEST_CMD_GET_RXTX_CALIBRATION_DATA_V3, GetCalData<kV3>},
    {URF_TEST_CMD_SET_RXTX_CALIBRATION_DATA_V3, SetCalData<kV3>},
    {URF_TEST_CMD_GET_CALIBRATION_INFO_V5, BandInformation<kV5>},
    {URF_TEST_CMD_START_FHC_V5, StartFhc<kV5>},
    {URF_TEST_CMD_GET_FHC_RESULT_V5, FhcResult<kV5>, "URfTestResultGetFhcResultV5Pb"},
    {URF_TEST_CMD_GET_RXTX_CALIBRATION_DATA_V5, GetCalData<kV5>},
    {URF_TEST_CMD_SET_RXTX_CALIBRATION_DATA_V5, SetCalData<kV5>},
    {URF_TEST_CMD_TRIGGER_IQ_DUMP_MODE_V3, TriggerIqDump},
    {URF_TEST_CMD_GET_IQ_DUMP_RESULT_V3, IqDump},
    {URF_TEST_CMD_SET_RFEQ_SUBBAND_RESULT_V3, SetEqualiser},
    {URF_TEST_CMD_GET_RSSI_V5, ReceivedPower<kV5>},
    {URF_TEST_CMD_GAIN_SELECT_PWR_V5, PowerToGain<kV5>},
    {URF_TEST_CMD_GAIN_SELECT_LNA_V5, LnaToGain<kV5>},
};

}  // namespace

std::span<const ConfirmRow> WcdmaConfirms() { return kRows; }
