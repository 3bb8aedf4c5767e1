// The fields of the TD-SCDMA blocks, with the labels that the trace gives them.
#pragma once

#include <cstddef>

#include "ModemVELK/RF/TDSCDMA/tda_printer.h"
#include "messages/modem/rf_tdscdma.h"

namespace tda_fields {

// --- Commands

inline constexpr TdaField kQueryApi[] = {
    {"cmd_id", kU8}, {"reserved", kU8}, {"reserved2", kU8}, {"reserved3", kU8}};
inline constexpr TdaField kAfcStart[] = {
    {"Freq", kU16}, {"AFC DAC", kU16}, {"APC DATA", kU16}, {"CAP ID", kU16}, {"PA MODE", kU8}};
inline constexpr TdaField kAgcStart[] = {
    {"Freq", kU16}, {"AFC DAC", kU16}, {"AGC MODE", kU8}, {"RF GAIN", kU8}, {"bTracking", kU8}};
inline constexpr TdaField kApcStartEx[] = {
    {"Freq", kU16},     {"AFC DAC", kU16},   {"APC DATA", kU16}, {"PA MODE", kU8},
    {"TS BitMap", kU8}, {"MOD BitMap", kU8}, {"powerfix", kU8},  {"power", kI8}};
inline constexpr auto kApcStart = std::span(kApcStartEx).first(6);
inline constexpr TdaField kWriteRegister[] = {{"BB addr", kU16}, {"write value", kU16}};
inline constexpr TdaField kSwitch[] = {{"freq", kU16}, {"bOn", kU8}};
inline constexpr TdaField kNsftStart[] = {
    {"Freq", kU16},
    {"cp_id (for midable selection)", kU16},
    {"single_end_loop_enable", kU8},
    {"loopback type", kU8},
    {"dl_timeslot", kU8},
    {"ul_timeslot", kU8},
    {"dl_code", kU32},
    {"ul_code", kU32},
    {"b_bit_pattern_allzero", kU8},
    {"b_afc_dac_valid", kU8},
    {"afc_dac", kU16},
    {"ul_dpdch_pwr", kI8},
    {"ul_ma", kI8},
};
inline constexpr TdaField kNsftModify[] = {{"ul_dpdch_pwr", kI8}, {"ul_tpc_step", kU8}};
inline constexpr TdaField kGetCalInfo[] = {{"get_inf_type", kU32}};

using Fhc = modem::TdaFhcStart;
inline constexpr TdaField kFhcStart[] = {
    {"freq_num", kU8, {}, offsetof(Fhc, freq_num)},
    {"freq_list", kU16, {30}, offsetof(Fhc, freq_list), offsetof(Fhc, freq_num)},
    {"agc_freq_retune_num", kU8, {}, offsetof(Fhc, agc_freq_retune_num)},
    {"agc_step_num", kU8, {}, offsetof(Fhc, agc_step_num)},
    {"agc_mode_list", kU8, {3}, offsetof(Fhc, agc_mode_list), offsetof(Fhc, agc_step_num)},
    {"apc_freq_retune_num", kU8, {}, offsetof(Fhc, apc_freq_retune_num)},
    {"apc_step_num", kU8, {}, offsetof(Fhc, apc_step_num)},
    {"pa_mode_list", kU8, {12}, offsetof(Fhc, pa_mode_list), offsetof(Fhc, apc_step_num)},
    {"apc_data_list", kU16, {12}, offsetof(Fhc, apc_data_list), offsetof(Fhc, apc_step_num)},
};

// A form of FTA_FHC_START_EX that only callers of the channel send. Ours is shorter, and not shown.
struct FhcEx {
  std::uint16_t freq_list[45];
  std::int8_t pow_list[12];
  std::uint8_t rf_gain[5], agc_mode_list[5];
  std::uint8_t freq_num, pow_step_num, agc_step_num, agc_freq_retune_num, apc_freq_retune_num;
};
static_assert(sizeof(FhcEx) == 118);
inline constexpr TdaField kFhcStartEx[] = {
    {"freq_num", kU8, {}, offsetof(FhcEx, freq_num)},
    {"freq_list", kU16, {45}, offsetof(FhcEx, freq_list), offsetof(FhcEx, freq_num)},
    {"agc_freq_retune_num", kU8, {}, offsetof(FhcEx, agc_freq_retune_num)},
    {"agc_step_num", kU8, {}, offsetof(FhcEx, agc_step_num)},
    {"agc_mode_list", kU8, {5}, offsetof(FhcEx, agc_mode_list), offsetof(FhcEx, agc_step_num)},
    {"apc_freq_retune_num", kU8, {}, offsetof(FhcEx, apc_freq_retune_num)},
    {"pow_step_num", kU8, {}, offsetof(FhcEx, pow_step_num)},
    {"pow_list", kI8, {12}, offsetof(FhcEx, pow_list), offsetof(FhcEx, pow_step_num)},
    {"rf_gain", kU8, {5}, offsetof(FhcEx, rf_gain), offsetof(FhcEx, agc_step_num)},
};

using List = T_AST_LIST_MODE_START;
constexpr TdaField InStage(int stage, TdaField field) {
  field.only_if = offsetof(List, segment[0].b_stage1_valid) + stage - 1;
  return field;
}
inline constexpr TdaField kListModeStart[] = {
    {"cp_id", kU16},
    {"dl_k", kU8},
    {"ul_k", kU8},
    {"switch_band_timedelay", kU32},
    {"b_afc_dac_valid", kU8},
    {"afc_dac", kU16},
    {"segment[0].freq_num", kU32},
    {"segment[0].uarfcn", kU16, {2}},
    {"segment[0].b_stage1_valid", kU8},
    {"segment[0].sync_info.subfn_length", kU32},
    {"segment[0].sync_info.ul_pwr", kU32},
    {"segment[0].sync_info.ul_code", kU32},
    {"segment[0].sync_info.timeslot", kU8},
    {"segment[0].sync_info.sync_freq", kU16},
    InStage(1, {"segment[0].stage1_info.subfn_length.subfn_length", kU32}),
    InStage(1, {"segment[0].stage1_info.dl_rscp", kU32}),
    InStage(1, {"segment[0].stage1_info.dl_timeslot_stage1", kU32}),
    InStage(1, {"segment[0].stage1_info.dl_code_stage1", kU32}),
    InStage(1, {"segment[0].stage1_info.ul_timeslot_stage1", kU32}),
    InStage(1, {"segment[0].stage1_info.ul_code_stage1", kU32}),
    InStage(1, {"segment[0].stage1_info.ul_pwr", kU32}),
    InStage(2, {"segment[0].stage2_info.subfn_length.subfn_length", kU32}),
    InStage(2, {"segment[0].stage2_info.dl_rscp", kU32, {3}}),
    InStage(2, {"segment[0].stage2_info.dl_timeslot_stage1", kU32}),
    InStage(2, {"segment[0].stage2_info.dl_code_stage1", kU32}),
    InStage(2, {"segment[0].stage2_info.ul_timeslot_stage2", kU8}),
    InStage(2, {"segment[0].stage2_info.ul_code_stage1", kU32}),
    InStage(2, {"segment[0].stage2_info.ul_pwr", kU32}),
    InStage(3, {"segment[0].stage3_info.subfn_length.subfn_length", kU32}),
    InStage(3, {"segment[0].stage3_info.ul_timeslot_stage1", kU8}),
    InStage(3, {"segment[0].stage3_info.ul_code_stage3", kU32}),
};

// --- Results

inline constexpr TdaField kAgcResult[] = {{"power", kU16}, {"rssi", kI8}, {"used_gain", kU8}};
inline constexpr TdaField kChipIds[] = {{"BB chip ID", kU16}, {"RF chip ID", kU16}};
inline constexpr TdaField kRegisterValue[] = {{"reg read value ", kU16}};
inline constexpr TdaField kBitCount[] = {{"total_bits ", kU32}, {"error_bits ", kU32}};
inline constexpr TdaField kPaStage[] = {{"PA Stage ", kU16}};
inline constexpr TdaField kRscp[] = {{"rscp", kI16}};
inline constexpr TdaField kCapabilityOffsets[] = {{"cap_itm_offset ", kU32},
                                                  {"fmc_itm_offset ", kU32}};
inline constexpr TdaField kTemperature[] = {{"ok", kU8}, {"sum", kU32}};
inline constexpr TdaField kPowerDetector[] = {{"pd", kI16}};
inline constexpr TdaField kTemperatureInfo[] = {
    {"ok", kU16}, {"tadc_dac", kU16}, {"temperature", kU16}, {"temp_idx", kU16}};
inline constexpr TdaField kListModeResult[] = {
    {"total_bits[0]", kU32, {2}}, {"error_bits[0]", kU32, {2}}, {"rscp[0]", kI16, {2, 3}}};

using Info = T_FTA_RFCAL_GET_INF_RSSI;
inline constexpr TdaField kCalInfo[] = {
    {"rssi_cal_mode_num_nromal", kU32, {}, offsetof(Info, rssi_cal_mode_num_nromal)},
    {"rssi_cal_mode_num_elna", kU32},
    {"rssi_cal_mode_num_elnabypass", kU32},
    {"rssi_p_dl_normal", kI32, {8}, offsetof(Info, rssi_p_dl_normal)},
    {"rssi_p_dl_normal_elna", kI32, {8}},
    {"rssi_p_dl_normal_elna_bypass", kI32, {8}},
    {"rssi_gain_index_normal", kI32, {8}},
    {"rssi_gain_index_normal_elna", kI32, {8}},
    {"rssi_gain_index_normal_elna_bypass", kI32, {8}},
};

// --- Stored blocks

inline constexpr TdaField kRequestHeader[] = {
    {"band", kU16}, {"version", kU16}, {"common_code", kU16}, {"reserve", kU16}};
inline constexpr TdaField kResultHeader[] = {
    {"band", kU16}, {"version", kU16}, {"result_code", kU16}, {"common_code", kU16}};

inline constexpr int kBehindHeader = sizeof(T_FTA_RFCAL_NVRAM_HEADER);
inline constexpr TdaField kPathLoss[] = {
    {"agc_nvram_v1.freqTable", kU16, {15}, kBehindHeader},
    {"agc_nvram_v1.compByFreq", kI16, {4, 15}},
    {"agc_nvram_v1.compByTemp", kI16, {4, 8}},
};
inline constexpr TdaField kPathLoss8Level[] = {
    {"agc_nvram_v1.freqTable", kU16, {15}, kBehindHeader},
    {"agc_nvram_v1.compByFreq", kI16, {8, 15}},
    {"agc_nvram_v1.compByTemp", kI16, {8, 8}},
};
inline constexpr TdaField kTxPdData[] = {
    {"pdCompMidChannel", kI16, {3}, kBehindHeader},
    {"pdCompByFreq", kI16, {15}},
};
inline constexpr TdaField kTxDacData[] = {
    {"paData", kU16, {3, 4}, kBehindHeader},
    {"paPower", kI16, {3, 4}},
    {"freqTable", kU16, {15}},
    {"compByFreq", kI16, {3, 15}},
    {"compByTemp", kI16, {3, 8}},
    {"paSwitch", kU16, {2, 2}},
    {"maxPaPower", kI16},
    {"maxPaData", kU16},
    {"max_power_offset", kI16},
    {"midle_gain_offset", kI16},
};

}  // namespace tda_fields
