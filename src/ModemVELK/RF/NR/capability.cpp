// What the NR radio of a target can do, and on which bands.
#include "CommonUtility/bit_picture.h"
#include "ModemVELK/RF/NR/nrf.h"
#include "ModemVELK/RF/rf_capability.h"
#include "VelkHandle/trace_table.h"

namespace {

// By NRfCalibrationItem.
constexpr const char* kItemNames[] = {
    "generation_version",
    "fhc_sw_time",
    "fhc_rx_measurement_info",
    "fhc_tx_measurement_info",
    "used_cc_num_info",
    "dpd_support_info",
    "et_support_info",
    "dpd_performance_check_support_info",
    "et_special_function_bitmap",
    "sensitivity_cal_dl_power",
    "nr_sync_free_nsft_info",
    "dpd_special_function_bitmap",
    "rx_ant_mask_updt_info",
    "fr2_rf_self_cal",
    "fr2_support",
    "fr2_dpd_support_info",
    "nr_tx_sfft_version_info",
    "nr_rx_sfft_version_info",
    "nr_fr2_antenna_char_support",
    "nr_multi_cluster_pusch_tx",
    "support_endc_rf_scan_cmd_dyn_struct",
    "fr2_sfft_support",
    "nr_cmdline_list_mode_support",
    "et_special_function_bitmap_v8",
    "dpd_special_function_bitmap_v8",
    "nr_dpd_otfc_capability",
    "fr2_tx_beam_index_conversion_support",
    "nr_atc_support",
    "nr_fr2_bw_scs_special_handle",
    "nr_get_ds_endc_pd_rpt_v8",
    "nr_multicarrier_cmd_support",
};
static_assert(std::size(kItemNames) ==
              std::extent_v<decltype(NRfTestCmdRfCapabilityCnf::calibrationItems)>);

void TraceCapability(const Exchange& exchange, const NRfTestCmdRfCapabilityCnf& cnf) {
  const auto line = exchange.trace().Info();
  if (!line) return;
  line.Print("%s(): Capbility size check status = %u ( 0 = No problem) ", exchange.handler(),
             cnf.sizeFlags);
  for (std::size_t i = 0; i < std::size(kItemNames); ++i) {
    line.Print("NrfCapability->calibrationItems[%zu] %-36s = %s ", i, kItemNames[i],
               FormatBitRangeString(cnf.calibrationItems[i]).c_str());
  }
}

std::optional<std::uint32_t> ReadTables(const Answer& answer, const NRfTestCmdRfCapabilityReq& req,
                                        NRfTestCmdRfCapabilityCnf* told) {
  constexpr char kStruct[] = "NRfTestResultRfCapability";
  std::uint32_t offset;
  if (!answer.GetPeer(kStruct, "rfId", &told->rfId) ||
      !answer.GetPeer(kStruct, "calibration_item_offset", &offset)) {
    return {};
  }
  const CapabilityTable none{std::span(told->calibrationItems, 0), 0};  // NR has only the second
  return ReadCapability(answer.payload(), offset, offset, none,
                        {told->calibrationItems, req.calibrationItemsSize});
}

constexpr CapabilityQuery<NRfTestCmdRfCapabilityReq, NRfTestCmdRfCapabilityCnf> kCapability{
    VELK_NRF_TRANSACTION(NL1TST_VELK_CMD_GET_RF_CAPABILITY,
                         "VELK_NRFCMD_CNF::GetRfCapabilityMessageHandler"),
    ReadTables, TraceCapability};

void TraceMimoBands(const Exchange& exchange, const NRfTestCmd_GetMimoBandCnfV7* cnf) {
  TraceTable(exchange.trace(),
             {"------------------------------MIMO band info (%d)------------------------------",
              "Band,  Tx Type(0: 1x1, 1:2x2),  RX Type(0: 2x2, 1:4x4)",
              "------------------------------MIMO band info------------------------------"},
             cnf->band, cnf->bandCount, [=](const auto& line, int band, int i) {
               line.Print("%5d,%20d, %20d                        ", band, cnf->tx_band_type[i],
                          cnf->rx_band_type[i]);
             });
}

}  // namespace

VELK_RESULT VELK_NRf_GetRfCapability_r(int handle, uint32_t ms_timeout,
                                       const NRfTestCmdRfCapabilityReq* req,
                                       uint32_t request_length, NRfTestCmdRfCapabilityCnf* cnf,
                                       uint32_t response_length) {
  return QueryCapability({handle, __func__}, kCapability, ms_timeout, req, request_length, cnf,
                         response_length);
}

VELK_RESULT VELK_NRf_GetMIMOBandInfo_V7_r(int handle, uint32_t ms_timeout,
                                          NRfTestCmd_GetMimoBandCnfV7* cnf) {
  return Exchange(handle, __func__, VELK_NRF_TRANSACTION(NL1TST_VELK_CMD_GET_MIMO_BAND))
      .Need(cnf)
      .PutParam()
      .Wait(Effective(ms_timeout))
      .GetParam(cnf)
      .Then(TraceMimoBands, cnf);
}
