// The auxiliary channel, and the commands of the TD-SCDMA radio (TDA) that follow its messages.
//
// A command and its answer are a header and a block. No database describes them: all targets lay
// them out as they stand here, or as callers do.
#pragma once

#include "messages/modem/codes/rf_tdscdma.h"
#include "messages/modem/link.h"
#include "velk/rf_tdscdma.h"

namespace modem {

struct FT_AUX_REQ {
  FT_H header;
  uint8_t type;
};

struct FT_AUX_CNF {
  FT_H header;
  uint8_t type;
  uint8_t status;  // 0 when the command was passed on
};

struct TdaHeader {
  uint16_t length;  // of the block
  uint8_t code;     // of the command; in an answer 0 for success
  uint8_t reserved;
};

// --- Parameters. No byte is left to the compiler, for all of them travel.

enum TdaResetMode : uint8_t {
  TDA_RESET_PLAIN = 0,
  TDA_RESET_FOR_NSFT = 209,
  TDA_RESET_FOR_LIST_MODE = 210,
};

struct TdaReset {
  TdaResetMode mode;
  uint8_t reserved[3] = {};
};

struct TdaQueryApi {
  uint8_t cmd_id;
  uint8_t reserved[3] = {};
};

struct TdaAfcStart {
  uint16_t freq;
  uint16_t afc_dac;
  uint16_t apc_data;
  uint16_t cap_id;
  uint8_t pa_mode;
  uint8_t reserved[3] = {};
};

struct TdaAgcStart {
  uint16_t freq;
  uint16_t afc_dac;
  uint8_t agc_mode;
  uint8_t rf_gain;
  uint8_t bTracking;
  uint8_t reserved = 0;
};

struct TdaApcStart {
  uint16_t freq;
  uint16_t afc_dac;
  uint16_t apc_data;
  uint8_t pa_mode;
  uint8_t ts_bmp;
  uint8_t mod_bmp;
  uint8_t powerfix = 0;  // these two only for FTA_RFCAL_APC_START_EX
  int8_t power = 0;
  uint8_t reserved = 0;
};

struct TdaRegister {
  uint16_t addr;
  uint16_t val = 0;
};

struct TdaSwitch {
  uint16_t freq;
  uint8_t bOn;
  uint8_t reserved = 0;
};

struct TdaNsftStart {
  uint16_t freq;
  uint16_t cp_id;
  uint8_t single_end_loop_enable;
  uint8_t loopback_type;
  uint8_t dl_timeslot;
  uint8_t ul_timeslot;
  uint32_t dl_code;
  uint32_t ul_code;
  uint8_t b_bit_pattern_allzero;
  uint8_t b_afc_dac_valid;
  uint16_t afc_dac;
  int8_t ul_dpdch_pwr;
  uint8_t ul_ma;
  uint8_t extension = 0;
  uint8_t reserved = 0;
};

struct TdaNsftModify {
  int8_t ul_dpdch_pwr;
  uint8_t ul_tpc_step;
  uint16_t reserved = 0;
};

struct TdaFhcStart {
  uint16_t freq_list[30];
  uint16_t apc_data_list[12];
  uint8_t pa_mode_list[12];
  uint8_t agc_mode_list[3];
  uint8_t freq_num;
  uint8_t apc_step_num;
  uint8_t agc_step_num;
  uint8_t agc_freq_retune_num;
  uint8_t apc_freq_retune_num;
  uint8_t reserved[4];
};

struct TdaFhcStartEx {
  uint16_t freq_list[40];
  int8_t pow_list[12];
  uint8_t rf_gain_list[9];
  uint8_t agc_mode_list[9];
  uint8_t freq_num;
  uint8_t pow_step_num;
  uint8_t agc_step_num;
  uint8_t agc_freq_retune_num;
  uint8_t apc_freq_retune_num;
  uint8_t reserved;
};

// The long form of FTA_FHC_START_EX2.
struct TdaFhcStartEx3 {
  uint16_t freq_list[40];
  int8_t pow_list[12];
  uint8_t rf_gain_list[32];
  uint8_t agc_mode_list[32];
  uint8_t freq_num;
  uint8_t pow_step_num;
  uint8_t agc_step_num;
  uint8_t agc_freq_retune_num;
  uint8_t apc_freq_retune_num;
  uint8_t reserved;
};

// --- Results

struct TdaAgcResult {
  uint16_t power;
  int8_t rssi;
  uint8_t used_gain;
};

struct TdaAgcResultEx {
  uint16_t power;
  int16_t rssi;
  uint8_t used_gain;
  uint8_t reserved;
};

// Of the chips, the capability, a register and the amplifier's stage.
struct TdaTwoWords {
  uint16_t first;
  uint16_t second;
};

struct TdaBitCount {
  uint32_t total_bits;
  uint32_t error_bits;
};

struct TdaFhcResult {
  uint32_t rssi_num;
  int16_t rssi[90];
};

struct TdaFhcResultEx {
  uint32_t rssi_num;
  int16_t rssi[360];
};

struct TdaFhcResultEx2 {
  uint8_t freq_num;
  uint8_t agc_step_num;
  uint8_t pow_step_num;
  uint8_t reserved;
  int16_t rssi[360];
  int16_t pd_value[360];
};

}  // namespace modem
