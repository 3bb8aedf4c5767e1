// What the agent and a CDMA2000 modem send each other, behind the 16-bit id of a message. A
// response has the id of its request. Those that are one number have no struct here.
#pragma once

#include "messages/c2k/numbers.h"

namespace c2k {

enum MessageId : std::uint16_t {
  kLoopback = 0,
  kPsPowerPrepare = 13,
  kStartUpRange = 100,
  kStartUp = 101,
  kChipCapability = 226,
  kClearRfNvram = 300,
  kFlushNvram = 302,
  kReadSegment = 303,
  kWriteSegment = 304,
  kGetCalibrationFlag = 308,
  kSetCalibrationFlag = 310,
  kReadRecord = 313,
  kWriteRecord = 314,
  kNsftPowerUp = 990,
  kNsftTrafficChannel = 991,
  kNsftExitTestMode = 992,
  kNsftListMode = 993,
  kNsftRssi = 995,
  kNsftListRssi = 996,
  kNsftListPower = 997,
  kPsPower = 1301,
  kNsftSetTestMode = 1305,
  kWriteIdentity = 1328,
  kBandCapability = 1332,
  kIdentityMode = 1335,
  kCalInitNvram = 1411,
  kCalInitNvramEx = 1432,
  kCurrentTemperature = 1435,
  kWriteRegister = 1458,
  kReadRegister = 1459,
  kLogIq = 1460,
  kTemperatureAdc = 1461,
  kTransmitterCtrl = 1462,
  kReceiverCtrl = 1463,
  kAfcConfig = 1464,
  kAfcGetParam = 1465,
  kTxTone = 1466,
  kTxCdma = 1467,
  kTxAgcConfig = 1468,
  kCurrentTxPower = 1469,
  kRxAgcSetGain = 1470,
  kFhcRequest = 1471,
  kFhcConfirm = 1472,
  kRxTxSpy = 1473,
  kRssiReport = 1474,
  kPocCalibration = 1486,
  kCurrentTxPowerEx = 1489,
  kTemperatureAdcEx = 1502,
  kSimState = 1779,
  kMpaTestRelease = 8193,
  kReadIdentity = 20737,
  kAtMode = 23296,
  kAtCommand = 23297,
};

// The modem counts its modes from 1.
struct RfMode {
  RfMode(unsigned callers = 0) : number(callers + 1) {}
  U8 number;
};

// --- The modem

// After the first loopback: kStartUp with 3 zeros, these with 4, and then the ranges.
inline constexpr std::uint16_t kStartUpWords[] = {2200, 2201, 3200, 3201};
struct StartUpRange {
  static constexpr unsigned kTotal = 5121;
  U16 zero, start, count;
  U8 zeros[275];  // `count` of them
};

struct ChipCapability {
  U8 unused1[4], chip, unused2[5], has_diversity, unused3[43], capabilities[3], unused4[2];
};
static_assert(sizeof(ChipCapability) == 59);

// The response ends before the last byte of its fifth entry, so each has the byte before it here.
struct BandEntry {
  U8 before, band_class, unused[4], type;
};
struct BandCapability {
  U8 count;
  BandEntry entries[5];
};
static_assert(sizeof(BandCapability) == 36);

struct SimState {
  U16 unused, state;
};
// Of the calibration flag and the POC calibration.
struct WordResponse {
  U32 value;
  U8 unused;
};

// --- Registers. The oldest chip gets those of its SPI without what begins at `is_mipi`.

struct WriteRegister {
  U8 type;
  U32 address = 0, data = 0;
  U8 is_mipi = 0, mipi_port = 0;
  U32 mipi_usid = 0, mipi_address = 0, mipi_data = 0;
};
struct ReadRegister {
  U8 type;
  U32 address = 0;
  U8 is_mipi = 0, mipi_port = 0;
  U32 mipi_usid = 0, mipi_address = 0;
};
struct LogIq {
  U8 bytes[5];
  U16 words[5];
};
static_assert(sizeof(WriteRegister) == 23 && sizeof(ReadRegister) == 15 && sizeof(LogIq) == 15);

// --- The radio

struct TransmitterCtrl {
  bool enable;
  RfMode rf_mode;
  U8 band;
  U16 channel;
};
struct ReceiverCtrl {
  bool enable;
  RfMode rf_mode;
  U8 path_bitmap, band;
  U16 channel;
};
struct AfcConfig {
  RfMode rf_mode;
  U8 ctrl_mode;
  bool cap_id_valid;
  U16 cap_id;
  bool dac_valid;
  U16 init_dac;
};
struct AfcConfigEx {
  AfcConfig config;
  bool foe_valid;
  S16 foe_ppb;
};
struct AfcParam {
  U16 first, second;
};
struct TxTone {
  bool enable;
  U32 frequency_hz;
};
struct TxCdma {
  bool enable;
  RfMode rf_mode;
  U8 fixed[5] = {2, 2, 1, 0, 0};
};
struct TxAgcConfig {
  RfMode rf_mode;
  U8 ctrl_mode;
  U16 ddpc_ctrl, zero1 = 0;
  Q5 couple_loss;
  U8 pa_mode;
  Q5 prf, pa_gain;
  U8 vm1, vm2;
  U16 volt_ctrl;
  U8 zero2 = 0;
};
struct TxPowerEx {
  Q5 power;
  U8 unused[10];
};
struct RxAgcSetGain {
  U8 ctrl_mode;
  RfMode rf_mode;
  U8 path_bitmap, lna_mode;
  Q5 gain;
};
struct AntennaReport {
  U8 indicator;
  Q5 power, aux;
  U16 unused = 0;
};
struct RssiReport {
  AntennaReport main, diversity;
};
static_assert(sizeof(AfcConfigEx) == 11 && sizeof(TxAgcConfig) == 18 && sizeof(RssiReport) == 14);

// --- The non-signalling test

struct NsftPowerUp {
  U8 band;
  U16 channel;
  U8 walsh_code, rc;
  U16 frames;
  bool afc_enable;
};
struct FerReport {
  U16 bad_frames, total_frames;
};
struct NsftTrafficChannel {
  U8 rc, power_ctrl_mode;
  Q6 tx_power;
};
struct NsftRssiRequest {
  U8 band;
  U16 channel;
};
struct NsftRssi {
  U8 ok;
  U16 pn_offset, strength;
  Q5 main, diversity;
};
struct ListMode {
  U8 count, index[50], protocol[50], offset[50], band[50];
  U16 channel[50];
  U8 walsh_code[50], rc[50];
  U16 frames[50];
  U8 extra[50];
  Q6 tx_power[50];
};
struct ListFerReport {
  U8 count, index[50], band[50];
  U16 channel[50], bad_frames[50], total_frames[50];
};
struct ListRssiReport {
  U8 list_count, index, rssi_count;
  Q5 main[50], diversity[50];
};
struct ListPower {
  U8 count;
  Q6 power[10];
};
static_assert(sizeof(ListMode) == 651 && sizeof(ListFerReport) == 401 &&
              sizeof(ListRssiReport) == 203 && sizeof(ListPower) == 21);

// --- Fast hopping calibration: a request and its results, each in several messages

enum FhcRequestType : U8 { kFhcCommon, kFhcTx, kFhcRx };
struct FhcHeader {
  U8 type, total, index;
};
struct FhcCommon {
  FhcHeader header;
  U8 settings[494];  // C2K_FHC_COMMON_REQ
};
// 5 bits of band and 11 of channel: the one word whose high byte comes first.
struct FhcFrequency {
  FhcFrequency(unsigned band = 0, unsigned channel = 0)
      : high(band << 3 | (channel >> 8 & 7)), low(channel) {}
  U8 high, low;
};
struct FhcTxStep {
  U8 retune;
  FhcFrequency frequency;
  U8 pa_mode;
  Q5 prf, pa_gain, coupler_loss;
};
struct FhcRxStep {
  U8 retune;
  FhcFrequency frequency;
  U8 lna_mode;
  Q5 cell_power;
};
template <class Step, int kRoom>
struct FhcSteps {
  FhcHeader header;
  U8 count;
  Step steps[kRoom];
};
using FhcTxSteps = FhcSteps<FhcTxStep, 80>;
using FhcRxSteps = FhcSteps<FhcRxStep, 144>;
static_assert(sizeof(FhcCommon) == 497 && sizeof(FhcTxSteps) == 804 && sizeof(FhcRxSteps) == 868);

enum FhcResultType : U8 { kFhcTxResults, kFhcRxResults };
struct FhcTxResults {
  FhcHeader header;
  U8 count;
  Q5 detector[360];
};
struct FhcRxResults {
  FhcHeader header;
  U8 count;
  Q5 main[144], diversity[144];
  S8 temperature[144];
};
static_assert(sizeof(FhcTxResults) == 724 && sizeof(FhcRxResults) == 724);

}  // namespace c2k
