// The multi-mode CDMA2000 commands, in the blocks that follow FT_CRF_TEST_REQ and its confirm. A
// request is a 32-bit id and a record. Records that travel as callers lay them out aren't here.
#pragma once

#include "messages/c2k/numbers.h"

namespace c2k::multimode {

enum CommandId : std::uint16_t {
  kQueryCapability = 0,
  kInitRfDriver = 2,
  kSetMipi = 3,
  kGetMipi = 4,
  kSetBsi = 5,
  kGetBsi = 6,
  kTxControl = 7,
  kRxControl = 8,
  kAfcConfig = 9,
  kTxAgcConfig = 10,
  kPowerDetector = 11,
  kRxAgcConfig = 12,
  kRssi = 13,
  kSetAfcData = 14,
  kGetAfcData = 15,
  kSetRxData = 16,
  kGetRxData = 17,
  kSetTxData = 18,
  kGetTxData = 19,
  kStartFhc = 20,
  kGetRxLnaConfig = 26,
  kGetRxGain = 27,
  kGetTxGain = 28,
  kSetBpi = 29,
  kGetBpi = 30,
  kRxAgcConfigV7 = 31,
  kConfigRxIqDump = 32,
  kConfigTxIqDump = 33,
  kConfigTxkIqDump = 34,
  kDumpIqData = 35,
  kSetDpdFlag = 38,
  kGetDpdFlag = 39,
  kSetMeid = 42,
  kGetMeid = 43,
  kUbinModeOn = 44,
  kUbinModeOff = 45,
  kSetPaBias = 46,
  kGetPaBias = 47,
  kNsftPowerUp = 256,
  kNsftGetFer = 257,
  kNsftSetTxPower = 258,
  kNsftGetRssi = 259,
  kNsftListMode = 260,
  kNsftEnterTestMode = 261,
  kNsftExitTestMode = 262,
  kSetRxAntennaMode = 288,
};

inline constexpr std::size_t kLongestRequest = 16384;

// Any other status stands for a command that the target doesn't have.
enum Status : std::uint32_t { kDone = 0, kFailed = 1 };
struct ConfirmHeader {
  U32 id, status;
};

struct Meid {
  U64 meid;
  U32 esn;
};

struct TxControl {
  U8 rf_mode, action, sig_type, band;
  U16 channel, zero1 = 0;
  U32 frequency, extra;
  U8 rc, ch_type, fch_rate, sch_rate;
  U32 zero2 = 0;
  U16 tx_preamble;
  U8 zero3[10] = {};
};
struct TxAgcConfig {
  U8 rf_mode, pa_type, ctrl_mode, ilpc_enable, pa_table_index, pa_mode;
  Q5 antenna_power, tx_power, pa_gain, coupler_loss;
  U16 extra[2];
  U8 vm1, vm2;
  U16 dc2dc_level;
};
struct PowerDetector {
  Q5 power;
  U16 unused = 0;
};
struct Rssi {
  Q5 main, diversity;
};
struct IqBlock {
  U16 is_last, size;
  U32 offset;
  char data[51200];
};
static_assert(sizeof(TxControl) == 36 && sizeof(TxAgcConfig) == 22 && sizeof(IqBlock) == 51208);

// --- The non-signalling test

struct NsftTxPower {
  U16 band, channel;
  Q6 power;
};
struct NsftRssi {
  U32 status;
  U16 extra[2];
  Q5 main, diversity;
};
struct ListRequest {
  U8 count, array1[50], zero;
  U16 array2[50], array3[50];
  U8 array4[50], array5[50];
  U16 array6[50];
  U8 array7[50];
  Q6 powers[50][20];
  U8 array9[50];
};
struct ListResults {
  U32 word;
  U8 count, array1[50], unused;
  U16 array2[50], array3[50];
  U8 array4[50], array5[50];
  Q5 results[2][50][20];
};
static_assert(sizeof(ListRequest) == 2552 && sizeof(ListResults) == 4356);

// --- Calibration data

// Which are meant: mode and band, or for the receiver band and the bit of a path.
struct Selector {
  U8 first = 0, second = 0;
};
struct GetData {
  Selector selector;
  U16 zero = 0;
};
struct SetHeader {
  bool update_nvram;
  Selector selector = {};
  U8 zero = 0;
};
template <class Data>
struct SetData {
  SetHeader header;
  Data data = {};
};

// Stands before each table; only the first is read.
struct Axes {
  S8 temperature[8];
  U16 channel[16];
};
struct PaSection {
  Q5 prf, pa_gain;
  U16 pa_mode, vm1, vm2, dc2dc_level;
};
struct TxData {
  U32 section_count;
  PaSection sections[8];
  Q5 hysteresis_start0, hysteresis_end0, hysteresis_start1, hysteresis_end1;
  S16 phase_comp[3], zero1;
  Axes axes;
  Q5 table_a[8][8][16];
  Axes axes_again;
  Q5 table_b[3][8][16];
  Q5 coupler_loss[3];
  U16 zero2;
};
struct RxData {
  Axes axes;
  Q5 table1[8][8][16];
  Axes axes_again;
  Q5 table2[8][8][16];
};
static_assert(sizeof(SetData<TxData>) == 3024 && sizeof(SetData<RxData>) == 4180);

// --- Fast hopping calibration

struct FhcTxStep {
  U8 rf_mode, step_ind, band, zero;
  U16 channel;
  Q5 power;
};
struct FhcRxStep {
  U8 step_ind, band;
  U16 channel;
  U8 path, power_mode, lna_mode, zero;
};
struct FhcRequest {
  U16 tx_rx_delay, tx_step_length, tx_retune_length, mode_switch_length, rx_step_length,
      rx_retune_length;
  U16 zero1 = 0, tx_count;
  FhcTxStep tx_steps[1000] = {};
  U16 zero2 = 0, rx_count;
  FhcRxStep rx_steps[1000] = {};
};
struct FhcResults {
  U16 words[2];
  Q5 results[3][1000];
};
static_assert(sizeof(FhcRequest) == 16020 && sizeof(FhcResults) == 6004);

}  // namespace c2k::multimode
