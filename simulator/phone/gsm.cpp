// A radio for four bands, with EDGE and two receivers. It takes every setting.
#include "simulator/phone/gsm.h"

#include <algorithm>

#include "messages/modem/codes/message_ids.h"
#include "simulator/phone/behaviour.h"

namespace simulator {
namespace {

constexpr std::uint32_t kChip = 0x10000020;
// The FrequencyBand values serve as bit positions here, so a further band needs its bit in this
// mask as well as its item in kFeatures below.
constexpr std::uint32_t kBands =
    1 << FrequencyBand850 | 1 << FrequencyBand900 | 1 << FrequencyBand1800 | 1 << FrequencyBand1900;
constexpr std::uint32_t kCapability = RF_CAPABILITY_GSM | RF_CAPABILITY_GPRS |
                                      RF_CAPABILITY_EDGE_RX | RF_CAPABILITY_EDGE_8PSK_TX |
                                      RF_CAPABILITY_CALIBRATION_FDT | RF_CAPABILITY_NSFT;
constexpr std::uint16_t kTemperature = 25;
constexpr std::uint16_t kRxLevel = 50;  // of a signal at -60 dBm

// Appends three parts: a head with two offsets, the feature mask and the item array. The offsets
// count from the start of the data, so nothing may be appended before, and the parts must keep
// this order: the mask begins at kHead, and the items 2 bytes later.
void TellCapabilityTables(GsmCall& call) {
  constexpr std::uint16_t kFeatures =
      RF_CAPABILITY_ITEM_GSM | RF_CAPABILITY_ITEM_GPRS | RF_CAPABILITY_ITEM_EDGE_RX |
      RF_CAPABILITY_ITEM_EPSK_TX | RF_CAPABILITY_ITEM_FHC | RF_CAPABILITY_ITEM_NSFT |
      RF_CAPABILITY_ITEM_BAND_GSM850 | RF_CAPABILITY_ITEM_BAND_GSM900 |
      RF_CAPABILITY_ITEM_BAND_DCS1800 | RF_CAPABILITY_ITEM_BAND_PCS1900;
  // Indexed by the value of the item itself. Items that aren't named below stay 0, and one of 56
  // or more would lie outside the array.
  std::uint16_t items[56] = {};
  for (const RfCalibrationItem item :
       {RF_CALIBRATION_ITEM_RX_PATHLOSS, RF_CALIBRATION_ITEM_W_COEF, RF_CALIBRATION_ITEM_TXPC,
        RF_CALIBRATION_ITEM_TEMPERATURE_INFO, RF_CALIBRATION_ITEM_LIST_MODE_NSFT,
        RF_CALIBRATION_ITEM_NVRAM_ACCESS_INTERFACE, RF_CALIBRATION_ITEM_WCOEF_SETGET_CMD_SUPPORT,
        RF_CALIBRATION_ITEM_TX_SETGET_CMD_SUPPORT, RF_CALIBRATION_ITEM_NSFT_ADJUST_TPO_SUPPORT,
        RF_CALIBRATION_ITEM_ENHANCE_RX_CMD_SUPPORT}) {
    items[item] = 1;
  }
  constexpr std::uint16_t kHead = sizeof(modem::RfQueryMsCapabilityEx3);
  call.Append(modem::RfQueryMsCapabilityEx3{kHead, kHead + sizeof kFeatures});
  call.Append(kFeatures);
  call.Append(items);
}

void Answer(GsmCall& call) {
  const auto& asked = call.request.param;
  auto& told = call.confirm.param;
  switch (call.request.type) {
    case RF_TEST_CMD_PM:
    case RF_TEST_CMD_IF_PM:
    case RF_TEST_CMD_SAWLESS_PM:
      // The gain that was asked for is told as the gain used, and the level is the same at any
      // gain.
      told.pm = {.power = kReceivedLevel, .usedGain = asked.pm.gain, .ok = 1};
      break;
    case RF_TEST_CMD_PM_V5:
    case RF_TEST_CMD_IF_PM_V5:
      told.pm_v5 = {.power = {kReceivedLevel, kReceivedLevel},
                    .usedGain = {asked.pm_v5.gain[0], asked.pm_v5.gain[1]},
                    .ok = 1};
      break;
    case RF_TEST_CMD_RX_GAIN_CALCULATE_V5:
      told.rx_gain_calculate_cnf = {.recommend_dlpow = kReceivedLevel};
      break;
    case RF_TEST_CMD_AFC:
      // Every test counts as passed, so the number of good ones is the number asked for.
      told.afc = {.fcb_ok_number = asked.afc.testNumber, .ok = 1};
      break;
    case RF_TEST_CMD_NSFT_GET_RXLEV:
    case RF_TEST_CMD_NSFT_GET_RXLEV_V5:
      std::ranges::fill(told.m_u2NSFTRxLevelV5, kRxLevel);
      break;
    case RF_TEST_CMD_GET_TXPC_TEMPERATURE:
    case RF_TEST_CMD_MULTISLOT_TX_WITH_AUXADC_READ:
      told.temperature = kTemperature;
      break;
    case RF_TEST_CMD_GET_TEMPERATURE_INFO:
      told.rfTemperatureInfo = {.temperature = kTemperature};
      break;
    case RF_TEST_CMD_GET_TXPC_PD_VALUE_GMSK:
    case RF_TEST_CMD_GET_TXPC_PD_VALUE_EPSK:
      // The verdict goes into param, and the readings follow as data.
      told.txpc_cnf.ok = 1;
      call.Append(RfTestResultTXPCAllPD{});
      break;
    case RF_TEST_CMD_QUERY_MS_CAPABILITY:
      // This reply takes just the low four bits of kCapability. Those of EX and EX2 take the whole
      // mask, and the bands as a second one.
      told.ms_capability = {1, kCapability & 0xF, {0, 1, 1, 1, 1}};
      break;
    case RF_TEST_CMD_QUERY_MS_CAPABILITY_EX:
    case RF_TEST_CMD_QUERY_MS_CAPABILITY_EX2:
      told.ms_capability_ex = {1, kCapability, kBands};
      break;
    case RF_TEST_CMD_QUERY_MS_CAPABILITY_EX3:
      // The whole reply is in the appended data, so param stays as it was.
      TellCapabilityTables(call);
      break;
    case RF_TEST_CMD_GET_RFID:
      told.rfid = {1, kChip};
      break;
    // These have a value where others have their verdict.
    case RF_TEST_CMD_NSFT_GET_SBER:
    case RF_TEST_CMD_NSFT_GET_RXQUAL:
    case RF_TEST_CMD_GET_TXPC_SUBBAND_GMSK:
    case RF_TEST_CMD_GET_TXPC_SUBBAND_EPSK:
    case RF_TEST_CMD_GET_BB_POWER_LIST:
      break;
    default:
      // A command without a case of its own succeeds. One whose confirm has a value in the place
      // of ok must be listed above, or this 1 would be read as that value.
      told.ok = 1;
  }
}

void TestGsm(Phone& phone, const Message& request, Message* answer) {
  GsmCall call("GSM", {phone, request, answer});
  // The first that knows the command ends the search. Answer has to be the last of the three,
  // since its default accepts whatever reaches it.
  if (!AnswerGsmTables(call) && !AnswerGsmLists(call)) Answer(call);
  // The handlers gather what they tell in call.confirm and call.told, so this must come after
  // them.
  call.Answer();
}

// It has static storage, so the span that GsmBehaviours() returns stays valid.
constexpr Behaviour kBehaviours[] = {{modem_id::FT_RF_TEST_REQ, TestGsm}};

}  // namespace

std::span<const Behaviour> GsmBehaviours() { return kBehaviours; }

}  // namespace simulator
