// What the WCDMA radio of a target is and can do.
#include <algorithm>
#include <cstring>

#include "ModemVELK/RF/WCDMA/urf.h"
#include "ModemVELK/RF/rf_capability.h"
#include "velk/utility.h"

namespace {

constexpr const char* kCapabilityNames[] = {"mipi_pa_support_band", "rx_gain_sweep_support"};
constexpr const char* kCalibrationNames[] = {
    "tadc_cal",
    "multi_rat_tadc_bitmap",
    "multi_rat_afc_bitmap",
    "mipi_pa_level_and_cw_num",
    "temperature_info",
    "list_mode_support",
    "thermal_sensor_type",
    "ubin_mode_switch_support",
    "nvram_access_interface",
    "rx_gain_lpm_offset",
    "nsft_get_RSSI",
    "new_prf_select_method",
    "nsft_reset_ber_result",
    "elna_addition",
    "apc_extend",
    "elna_addition_diversity_path",
    "cancel_polling_action_when_get_fhc_result",
    "wcdma_md_cal_generation",
    "dpd_generation",
    "wcdma_iq_dump",
    "wcdma_afc_rscp_generation",
};

VELK_RESULT Decode(const Exchange& exchange, const URfTestCmdGetRfCapabilityReq& req,
                   URfTestResultGetRfCapabilityCnf* cnf) {
  constexpr char kStruct[] = "UL1TSTResultGetRfCapability";
  const Answer& answer = exchange.answer();
  std::uint32_t capability, calibration;
  answer.GetPeer(kStruct, "capability_item_offset", &capability);
  answer.GetPeer(kStruct, "calibration_item_offset", &calibration);
  URfTestResultGetRfCapabilityCnf told{};
  const auto flags = ReadCapability(answer.payload(), capability, calibration,
                                    {told.capabilityItems, req.capabilityItemsSize},
                                    {told.calibrationItems, req.calibrationItemsSize});
  if (answer.payload().empty() || !flags) return VELK_FAILED;
  cnf->done = 1;
  cnf->sizeFlags = *flags;
  const auto copy = [](const auto& from, auto& to, std::size_t callers_size) {
    std::memcpy(to, from, std::min(callers_size, sizeof from));
  };
  copy(told.capabilityItems, cnf->capabilityItems, req.capabilityItemsSize);
  copy(told.calibrationItems, cnf->calibrationItems, req.calibrationItemsSize);

  if (const auto line = exchange.trace().Info()) {
    for (std::size_t i = 0; i < std::size(kCapabilityNames); ++i) {
      line.Print("UrfCapability->capabilityItems[%zu] %-21s = %s. ", i, kCapabilityNames[i],
                 FormatBitRangeString(told.capabilityItems[i]).c_str());
    }
    for (std::size_t i = 0; i < std::size(kCalibrationNames); ++i) {
      line.Print("UrfCapability->calibrationItems[%2zu] %-46s = %s ", i, kCalibrationNames[i],
                 FormatBitRangeString(told.calibrationItems[i]).c_str());
    }
  }
  return VELK_SUCCESS;
}

// What targets with these radio chips can do, when they can't say it.
constexpr std::uint32_t kChipsWithMoreBands[] = {2, 3, 4, 5, 7};

VELK_RESULT GuessCapability(int handle, URfTargetCapability* cnf) {
  std::uint32_t chip = 0;
  const VELK_RESULT result = VELK_3Grf_GetRFID_r(handle, 5000, &chip);
  const bool more = result == VELK_SUCCESS && std::ranges::count(kChipsWithMoreBands, chip) != 0;
  cnf->band_support = more ? 0x13 : 1;
  return result;
}

}  // namespace

VELK_RESULT VELK_3Grf_GetRFID_r(int handle, unsigned ms_timeout, uint32_t* id) {
  return Exchange(handle, __func__, UrfCommand(8))
      .Need(id)
      .Wait(Effective(ms_timeout))
      .Get("param.rfid.m_u4Rfid", id);
}

VELK_RESULT VELK_3Grf_SetImmediateBSI_r(int handle, unsigned ms_timeout, const uint32_t* data) {
  return Exchange(handle, __func__, UrfCommand(13))
      .Put("param.m_rBSIData", data)
      .Wait(Effective(ms_timeout))
      .ExpectSet("param.ok");
}

VELK_RESULT VELK_3Grf_GetImmediateBSI_r(int handle, unsigned ms_timeout, const uint32_t* address,
                                        uint32_t* data) {
  return Exchange(handle, __func__, UrfCommand(14))
      .Need(data)
      .Put("param.m_rBSIAddr", address)
      .Wait(Effective(ms_timeout))
      .Get("param.bsi_data", data);
}

VELK_RESULT VELK_3Grf_UbinModeSetup_r(int handle, unsigned ms_timeout, uint32_t fdd_mode) {
  return Exchange(handle, __func__, UrfCommand(52))
      .Put("param.ubin_fdd_mode_init", static_cast<std::uint8_t>(fdd_mode))
      .Wait(Effective(ms_timeout))
      .ExpectSet("param.ubinModeSteup.ok");
}

VELK_RESULT VELK_3Grf_GetRfCapability_r(int handle, unsigned ms_timeout,
                                        const URfTestCmdGetRfCapabilityReq* req,
                                        unsigned request_length,
                                        URfTestResultGetRfCapabilityCnf* cnf,
                                        unsigned response_length) {
  Exchange exchange(handle, __func__, UrfCommand(44));
  return exchange.Need(req, cnf)
      .Step([&] {
        return CheckCapabilityLengths(exchange, records::RecordOf(req), request_length,
                                      records::RecordOf(cnf), response_length);
      })
      .Wait(Effective(ms_timeout))
      .Step([&] { return Decode(exchange, *req, cnf); });
}

VELK_RESULT VELK_3Grf_QueryTargetCapability_r(int handle, unsigned ms_timeout,
                                              URfTargetCapability* cnf) {
  if (cnf == nullptr) return VELK_INVALID_ARGUMENTS;
  cnf->capability = 0;
  if (VELK_QueryIfFunctionSupportedByTarget_r(handle, 5000, __func__) != VELK_SUCCESS) {
    return GuessCapability(handle, cnf);
  }
  URfTargetCapability told;
  Exchange exchange(handle, __func__, UrfCommand(23));
  return exchange.Wait(Effective(ms_timeout)).Get("param.m_rTargetCapability", &told).Step([&] {
    cnf->capability = told.capability;
    cnf->band_support = told.band_support;
    cnf->rxd_band_support = (told.capability & 0x40) != 0 ? told.rxd_band_support : 0;
    cnf->padrift_band_support = (told.capability & 0x200) != 0 ? told.padrift_band_support : 0;
    if ((told.capability & 0x40000) != 0) {  // callers' older records end before this word
      exchange.trace().Info().Print(
          "Target support the DPD. It need to fetch the dpd band support info");
      cnf->dpd_band_support = told.dpd_band_support;
    } else {
      exchange.trace().Info().Print("Target doesn't not support the DPD.");
    }
    return VELK_SUCCESS;
  });
}
