// What the GSM radio of a target can do.
#include <algorithm>
#include <cstddef>
#include <cstring>
#include <optional>
#include <string>

#include "CommonUtility/bit_picture.h"
#include "ModemVELK/RF/GSM/gsm.h"
#include "ModemVELK/RF/rf_capability.h"
#include "System/text.h"
#include "velk/gsm/chip.h"

namespace {

// --- Two words

constexpr const char* kBandBits[] = {"GSM400", "GSM850", "GSM900", "DCS1800", "PCS1900"};
constexpr const char* kCapabilityBits[][4] = {
    {"GSM", "GPRS", "EDGE_RX", "EDGE_8PSK_TX"},
    {"Calibration_8PM", "Calibration_FDT", "Calibration_33Steps", "NSFT"},
    {"AFCType", "GMSKClosedLoopPowerControl", "OpenLoopPowerControl",
     "ClosedLoopPowerControlTemperature"},
    {"EPSKClosedLoopPowerControl", "MiddleLowLnaCalibration", "AuxTempADC", "BsiTempADC"},
};

// "GSM(1),GPRS(0)", from bit 0 on.
std::string NamedBits(std::span<const char* const> names, std::uint32_t word) {
  std::string text;
  for (const char* name : names) {
    text += sys::Format("%s%s(%u)", text.empty() ? "" : ",", name, word & 1);
    word >>= 1;
  }
  return text;
}

void TraceWords(const Exchange& exchange, const RfMsCapabilityEx_S* cap) {
  const auto line = exchange.trace().Info();
  if (!line) return;
  const auto print = [&](const char* name, std::uint32_t word) {
    line.Print("%s(token=%d): p_ms_cap(%p)->%s=%s. ", exchange.function(),
               exchange.answer().confirm().token, static_cast<const void*>(cap), name,
               FormatBitRangeString(word).c_str());
  };
  print("capability", cap->capability);
  print("band_support", cap->band_support);
  if (exchange.message().operation != RF_TEST_CMD_QUERY_MS_CAPABILITY_EX2) return;
  line.Print("Band Support(0x%X) = %s", cap->band_support,
             NamedBits(kBandBits, cap->band_support).c_str());
  line.Print("Capability(0x%X) = %s", cap->capability,
             NamedBits(kCapabilityBits[0], cap->capability).c_str());
  for (std::size_t row = 1; row < std::size(kCapabilityBits); ++row) {
    line.Print("  %s", NamedBits(kCapabilityBits[row], cap->capability >> 4 * row).c_str());
  }
}

VELK_RESULT QueryWords(const CVELKFunLogSentry& call, unsigned ms_timeout, std::uint32_t code,
                       RfMsCapabilityEx_S* cap) {
  return Exchange(call, GsmCommand(code))
      .NeedFirst(cap)
      .Wait(Effective(ms_timeout))
      .ExpectSet("param.ms_capability_ex.ok", kGsmRefused)
      .Get("param.ms_capability_ex", cap)
      .Then(TraceWords, cap);
}

// --- Two tables

constexpr const char* kCapabilityItems[] = {
    "support_gsm",  "support_gprs", "support_edge_rx",      "support_epsk_tx", "support_8pm",
    "support_fhc",  "support_nsft", "band_gsm400",          "band_gsm850",     "band_gsm900",
    "band_dcs1800", "band_pcs1900", "ps_unsupport_edge_tx",
};
constexpr const char* kCalibrationItems[] = {
    "cap_id",
    "afc",
    "rx_pathloss",
    "tx_pcl",
    "tx_subband",
    "trx_offset",
    "tx_iq",
    "tx_fb_dac",
    "tx_slope_skew",
    "w_coef",
    "txpc",
    "temp_adc",
    "remove_32k_xo",
    "co_crystal",
    "high_lna_sp",
    "mid_lna_sp",
    "low_lna_sp",
    "bat_temp_comp",
    "dts_gain_cmb",
    "uts_band_cmb",
    "co_temp_adc",
    "adjustable_lna_mode_pathloss",
    "gain_rf_cal",
    "bypass_check_fixafc",
    "multi_rat_tadc_bitmap",
    "multi_rat_afc_bitmap",
    "reduce_rx_lna_cal",
    "temperature_info",
    "dt_coexistence_info",
    "thermal_sensor_type",
    "list_mode_nsft",
    "worldmode_id_info;",
    "crystal_on_pmic_enable",
    "low_pcl_subband_cal",
    "fhc_dts_extra_fb_enable",
    "sawless_lna_sp",
    "nvram_access_interface",
    "elna_support_band_bitmap",
    "elna_high_sp",
    "elna_mid_sp",
    "elna_low_sp",
    "elna_w_coef_sp",
    "elna_mid_sawless_sp",
    "elna_high_sensitivity_sp",
    "elna_bypass_low_maxpin_sp",
    "elna_bypass_gain_threshold",
    "elna_bypass_support_band_bitmap",
    "sinwave_afc_get_temp_freq",
    "wcoef_setget_cmd_support",
    "tx_setget_cmd_support",
    "nsft_adjust_tpo_support",
    "enhance_rx_cmd_support",
    "rxd_support_band_bitmap",
    "mlna_type_v7",
    "rxlev_precision_extend",
    "telematics_volt_temp_enhance",
};
static_assert(std::size(kCalibrationItems) == RF_CALIBRATION_ITEM_TELEMATICS_VOLT_TEMP_ENHANCE + 1);

using Tables = RfMsCapabilityEx3_Cnf;

// A tool that was built with a newer header has more room than this library knows of.
void ClearTables(const RfMsCapabilityEx3_Req& req, Tables* cnf) {
  char* const bytes = reinterpret_cast<char*>(cnf);
  cnf->valid = cnf->status = 0;
  std::memset(bytes + offsetof(Tables, capabilityItems), 0, req.capabilityItemsSize);
  std::memset(bytes + offsetof(Tables, calibrationItems), 0, req.calibrationItemsSize);
}

void TraceTables(const HandleTrace::Line& line, const Tables& told, std::size_t callers_items) {
  for (std::size_t i = 0; i < std::size(kCapabilityItems); ++i) {
    line.Print("ms_cap->capabilityItems[%2zu] %-20s = %u", i, kCapabilityItems[i],
               told.capabilityItems >> i & 1);
  }
  const auto bits = [&](std::size_t i) {
    return FormatBitRangeString(i < std::size(told.calibrationItems) ? told.calibrationItems[i]
                                                                     : std::uint16_t{0});
  };
  std::size_t i = 0;
  for (; i < std::size(kCalibrationItems); ++i) {
    line.Print("ms_cap->calibrationItems[%2zu] %-31s = %s", i, kCalibrationItems[i],
               bits(i).c_str());
  }
  for (; i < callers_items; ++i)
    line.Print("ms_cap->calibrationItems[%2zu] = %s", i, bits(i).c_str());
}

VELK_RESULT GetTables(const Exchange& exchange, const RfMsCapabilityEx3_Req* req, Tables* cnf) {
  constexpr char kStruct[] = "RfQueryMsCapabilityEx3";
  const Answer& answer = exchange.answer();
  std::uint32_t capability, calibration;
  Tables told{};
  std::optional<std::uint32_t> flags;
  if (answer.GetPeer(kStruct, "cap_itm_offset", &capability) &&
      answer.GetPeer(kStruct, "fmc_itm_offset", &calibration)) {
    flags = ReadCapability(answer.payload(), capability, calibration,
                           {std::span(&told.capabilityItems, 1), req->capabilityItemsSize},
                           {told.calibrationItems, req->calibrationItemsSize});
  }
  if (!flags) return RefuseCapability(exchange);
  cnf->valid = 1;
  cnf->status = *flags;
  std::memcpy(&cnf->capabilityItems, &told.capabilityItems,
              std::min<std::size_t>(req->capabilityItemsSize, sizeof told.capabilityItems));
  std::memcpy(cnf->calibrationItems, told.calibrationItems,
              std::min<std::size_t>(req->calibrationItemsSize, sizeof told.calibrationItems));
  if (const auto line = exchange.trace().Info()) {
    TraceTables(line, told, req->calibrationItemsSize / sizeof told.calibrationItems[0]);
  }
  return VELK_SUCCESS;
}

}  // namespace

VELK_RESULT VELK_Rf_QueryMSCapability_r(int handle, unsigned ms_timeout, RfMsCapability_S* cap) {
  return Exchange(handle, __func__, GsmCommand(RF_TEST_CMD_QUERY_MS_CAPABILITY))
      .NeedFirst(cap)
      .Wait(Effective(ms_timeout))
      .ExpectSet("param.ms_capability.ok", kGsmRefused)
      .Get("param.ms_capability", cap);
}

VELK_RESULT VELK_Rf_QueryMSCapabilityEx_r(int handle, unsigned ms_timeout,
                                          RfMsCapabilityEx_S* cap) {
  return QueryWords({handle, __func__}, ms_timeout, RF_TEST_CMD_QUERY_MS_CAPABILITY_EX, cap);
}

VELK_RESULT VELK_Rf_QueryMSCapabilityEx2_r(int handle, unsigned ms_timeout,
                                           RfMsCapabilityEx2_S* cap) {
  return QueryWords({handle, __func__}, ms_timeout, RF_TEST_CMD_QUERY_MS_CAPABILITY_EX2, cap);
}

VELK_RESULT VELK_Rf_QueryMSCapabilityEx3_r(int handle, unsigned ms_timeout,
                                           const RfMsCapabilityEx3_Req* req,
                                           RfMsCapabilityEx3_Cnf* cnf) {
  if (req != nullptr && cnf != nullptr) ClearTables(*req, cnf);
  return Exchange(handle, __func__, GsmCommand(RF_TEST_CMD_QUERY_MS_CAPABILITY_EX3))
      .Need(req, cnf)
      .Wait(Effective(ms_timeout))
      .Then(GetTables, req, cnf);
}

int VELK_Rf_OE_Pattern_Ready(void) { return 0; }
int VELK_Rf_AFC_Type_Query_Ready(void) { return 0; }
