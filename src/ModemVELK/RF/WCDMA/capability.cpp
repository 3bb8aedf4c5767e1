// What the WCDMA radio of a target is and can do.
#include <algorithm>
#include <cstddef>
#include <cstring>
#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "ModemVELK/Platform/function_support.h"
#include "ModemVELK/RF/WCDMA/urf.h"
#include "ModemVELK/RF/rf_capability.h"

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
static_assert(std::size(kCalibrationNames) == URF_CALIBRATION_ITEM_WCDMA_AFC_RSCP_GENERATION + 1);

// Fills as many bytes of a table as the caller says it has. A tool that was built with a newer
// header has more than this library knows of, and gets zeros there. Answers their number.
std::size_t CopyItems(std::span<const std::uint32_t> items, std::span<std::byte> room,
                      std::size_t callers_size) {
  room = room.first(std::min(room.size(), callers_size));
  const auto told = std::as_bytes(items).first(std::min(items.size_bytes(), room.size()));
  std::ranges::fill(std::ranges::copy(told, room.begin()).out, room.end(), std::byte{0});
  return room.size();
}

// The sizes are those of the caller's tables.
void TraceItems(const HandleTrace::Line& line, const URfTestResultGetRfCapabilityCnf& told,
                std::size_t capability_size, std::size_t calibration_size) {
  const auto bits = [](std::span<const std::uint32_t> items, std::size_t i) {
    return FormatBitRangeString(i < items.size() ? items[i] : 0);
  };
  std::size_t i = 0;
  for (; i < std::size(kCapabilityNames); ++i) {
    line.Print("UrfCapability->capabilityItems[%zu] %-21s = %s. ", i, kCapabilityNames[i],
               bits(told.capabilityItems, i).c_str());
  }
  for (; i < capability_size / sizeof(std::uint32_t); ++i) {
    line.Print("UrfCapability->capabilityItems[%zu] = %s. ", i,
               bits(told.capabilityItems, i).c_str());
  }
  for (i = 0; i < std::size(kCalibrationNames); ++i) {
    line.Print("UrfCapability->calibrationItems[%2zu] %-46s = %s ", i, kCalibrationNames[i],
               bits(told.calibrationItems, i).c_str());
  }
  for (; i < calibration_size / sizeof(std::uint32_t); ++i) {
    line.Print("UrfCapability->calibrationItems[%zu] = %s ", i,
               bits(told.calibrationItems, i).c_str());
  }
}

VELK_RESULT GetRfCapability(const Exchange& exchange, const URfTestCmdGetRfCapabilityReq* req,
                            URfTestResultGetRfCapabilityCnf* cnf, std::size_t response_length) {
  using Cnf = URfTestResultGetRfCapabilityCnf;
  constexpr char kStruct[] = "UL1TSTResultGetRfCapability";
  const Answer& answer = exchange.answer();
  std::uint32_t capability, calibration;
  Cnf told{};
  std::optional<std::uint32_t> flags;
  if (answer.GetPeer(kStruct, "capability_item_offset", &capability) &&
      answer.GetPeer(kStruct, "calibration_item_offset", &calibration)) {
    flags = ReadCapability(answer.payload(), capability, calibration,
                           {told.capabilityItems, req->capabilityItemsSize},
                           {told.calibrationItems, req->calibrationItemsSize});
  }
  if (!flags) return RefuseCapability(exchange);
  cnf->done = 1;
  cnf->sizeFlags = *flags;
  const std::span record(reinterpret_cast<std::byte*>(cnf), std::max(response_length, sizeof(Cnf)));
  const std::size_t capability_size =
      CopyItems(told.capabilityItems, record.subspan(offsetof(Cnf, capabilityItems)),
                req->capabilityItemsSize);
  const std::size_t calibration_size =
      CopyItems(told.calibrationItems, record.subspan(offsetof(Cnf, calibrationItems)),
                req->calibrationItemsSize);
  if (const auto line = exchange.trace().Info()) {
    TraceItems(line, told, capability_size, calibration_size);
  }
  return VELK_SUCCESS;
}

// Bits of URfTargetCapability::capability: the target tells the bands that have these.
constexpr std::uint32_t kDiversity = 0x40;
constexpr std::uint32_t kPaDrift = 0x200;
constexpr std::uint32_t kDpd = 0x40000;

VELK_RESULT GetTargetCapability(Exchange& exchange, URfTargetCapability* cnf) {
  URfTargetCapability told{};
  const std::string head = "param.m_rTargetCapability.";
  exchange.Get(head + "capability", &told.capability)
      .Get(head + "band_support", &told.band_support);
  if (exchange != VELK_SUCCESS) return exchange;
  // Older targets lack the later words.
  const auto get = [&](const char* member, std::uint32_t* word) {
    exchange.Get(head + member, word, {MayBeMissing()});
  };
  const bool has_dpd = (told.capability & kDpd) != 0;
  if ((told.capability & kDiversity) != 0) get("rxd_band_support", &told.rxd_band_support);
  if ((told.capability & kPaDrift) != 0) get("padrift_band_support", &told.padrift_band_support);
  exchange.trace().Info().Print(
      has_dpd ? "Target support the DPD. It need to fetch the dpd band support info"
              : "Target doesn't not support the DPD.");
  if (has_dpd) get("dpd_band_support", &told.dpd_band_support);
  if (exchange != VELK_SUCCESS) return exchange;
  // Callers' older records end before the last word.
  std::memcpy(cnf, &told, has_dpd ? sizeof told : offsetof(URfTargetCapability, dpd_band_support));
  return VELK_SUCCESS;
}

VELK_RESULT GetRfId(const CVELKFunLogSentry& call, unsigned ms_timeout, std::uint32_t* id) {
  return Exchange(call, UrfCommand(URF_TEST_CMD_GET_RFID))
      .Need(id)
      .Wait(Effective(ms_timeout))
      .Get("param.rfid.m_u4Rfid", id);
}

// For what the library asks by itself.
constexpr unsigned kOwnTimeoutMs = 5000;

// What a target can do that can't say it.
VELK_RESULT GuessCapability(const CVELKFunLogSentry& call, URfTargetCapability* cnf) {
  constexpr std::uint32_t kChipsWithMoreBands[] = {2, 3, 4, 5, 7};
  std::uint32_t chip = 0;
  const VELK_RESULT result = GetRfId(call, kOwnTimeoutMs, &chip);
  cnf->band_support = std::ranges::count(kChipsWithMoreBands, chip) != 0 ? 0x13 : 1;
  cnf->rxd_band_support = cnf->padrift_band_support = 0;
  return result;
}

}  // namespace

VELK_RESULT VELK_3Grf_GetRFID_r(int handle, unsigned ms_timeout, uint32_t* id) {
  return GetRfId(CVELKFunLogSentry(handle, __func__), ms_timeout, id);
}

VELK_RESULT VELK_3Grf_GetRfCapability_r(int handle, unsigned ms_timeout,
                                        const URfTestCmdGetRfCapabilityReq* req,
                                        unsigned request_length,
                                        URfTestResultGetRfCapabilityCnf* cnf,
                                        unsigned response_length) {
  Exchange exchange(handle, __func__, UrfCommand(URF_TEST_CMD_GET_RF_CAPABILITY));
  // A wrong length counts before a wrong handle.
  const VELK_RESULT lengths = CheckCapabilityLengths(
      exchange, records::RecordOf(req), request_length, records::RecordOf(cnf), response_length);
  if (lengths != VELK_SUCCESS) return lengths;
  return exchange.Need(req, cnf)
      .Wait(Effective(ms_timeout))
      .Then(GetRfCapability, req, cnf, response_length);
}

VELK_RESULT VELK_3Grf_QueryTargetCapability_r(int handle, unsigned ms_timeout,
                                              URfTargetCapability* cnf) {
  // One scope for all requests, so that a cancel ends the call and not just one of them.
  const CVELKFunLogSentry call(handle, __func__);
  if (cnf == nullptr) return VELK_INVALID_ARGUMENTS;
  cnf->capability = 0;
  const auto ask = [&] { return QueryIfFunctionSupported(call, kOwnTimeoutMs, call.function()); };
  VELK_RESULT support = ask();
  if (support == VELK_TIMEOUT) support = ask();  // a lost answer makes no target an old one
  if (support != VELK_SUCCESS) return GuessCapability(call, cnf);
  return Exchange(call, UrfCommand(URF_TEST_CMD_QUERY_TARGET_CAPABILITY))
      .Wait(Effective(ms_timeout))
      .Then(GetTargetCapability, cnf);
}
