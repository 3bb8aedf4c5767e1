// The TD-SCDMA radio behind the auxiliary channel. It keeps its calibration blocks, and finds a
// signal at each step.
#include <algorithm>
#include <optional>

#include "messages/modem/codes/message_ids.h"
#include "messages/modem/rf_tdscdma.h"
#include "simulator/phone/behaviour.h"
#include "simulator/phone/struct_call.h"

namespace simulator {
namespace {

using namespace modem;
using Call = StructCall<FT_AUX_REQ, FT_AUX_CNF>;

constexpr std::uint16_t kCapability = AST_CAPABILITY_FHC | AST_CAPABILITY_NSFT |
                                      AST_CAPABILITY_QUERY_EX_API | AST_CAPABILITY_LIST_MODE;
constexpr std::uint32_t kBits = 1000;

template <class Block>
Block Param(const Call& call) {
  return call.Data<Block>(sizeof(TdaHeader));
}

// --- FHC. What a run has counted is kept in the form of the newest result.

template <class Block>
void StartFhc(Call& call) {
  const auto list = Param<Block>(call);
  TdaFhcResultEx2 result{list.freq_num, list.agc_step_num};
  if constexpr (requires { list.pow_step_num; }) result.pow_step_num = list.pow_step_num;
  std::fill_n(result.rssi,
              std::min<std::size_t>(list.freq_num * list.agc_step_num, std::size(result.rssi)),
              kReceivedLevel);
  call.StartList(RadioCall::Bytes(result));
}

template <class Block>
bool TellLevels(Call& call) {
  const auto bytes = call.ListResult();
  if (!bytes) return false;
  const auto run = RadioCall::From<TdaFhcResultEx2>(*bytes);
  Block result{};
  result.rssi_num = std::min<std::size_t>(run.freq_num * run.agc_step_num, std::size(result.rssi));
  std::copy_n(run.rssi, result.rssi_num, result.rssi);
  call.Append(result);
  return true;
}

// --- Stored blocks

// What stands behind the header of the block that a request means.
std::string& StoredBlock(Call& call, const T_FTA_RFCAL_NVRAM_READ& head) {
  constexpr std::size_t kTxSizes[] = {12, 24, 12, sizeof(T_FTA_RFCAL_NVRAM_TXPDDATA_RES),
                                      sizeof(T_FTA_RFCAL_NVRAM_TXDAC_DATA_RES)};
  const std::size_t tx = std::uint16_t(head.common_code - AST_NVRAM_READ_TX_BLOCK_1) / 2;
  if (tx < std::size(kTxSizes)) {
    return call.Table("TX " + std::to_string(tx), head.band, kTxSizes[tx] - sizeof head);
  }
  return head.version == 2
             ? call.Table("eight levels", head.band,
                          sizeof(T_FTA_RFCAL_NVRAM_WRITE_8LEVEL) - sizeof head)
             : call.Table("four levels", head.band, sizeof(T_FTA_RFCAL_NVRAM_WRITE) - sizeof head);
}

bool AccessNvram(Call& call, bool writes) {
  const auto head = Param<T_FTA_RFCAL_NVRAM_READ>(call);
  std::string& block = StoredBlock(call, head);
  call.Append(T_FTA_RFCAL_NVRAM_WRITE_RES{head.band, head.version, 0, head.common_code});
  if (!writes) {
    call.told += block;
    return true;
  }
  constexpr std::size_t kHeaders = sizeof(TdaHeader) + sizeof head;
  if (call.data.size() != kHeaders + block.size()) return false;
  block = call.data.substr(kHeaders);
  return true;
}

// Whether it has succeeded.
bool Answer(Call& call) {
  const auto header = call.Data<TdaHeader>();
  switch (header.code) {
    case FTA_RFCAL_QUERY_API:
      call.Append(std::uint32_t{1});
      break;
    case FTA_RFCAL_GET_CHIPID:
      call.Append(TdaTwoWords{1, 1});
      break;
    case FTA_RFCAL_GET_CAPABILITY:
      call.Append(TdaTwoWords{kCapability, 1});
      break;
    case FTA_RFCAL_GET_CAPABILITY_EX:
      call.Append(T_AST_RF_CAPABILITY{offsetof(T_AST_RF_CAPABILITY, capability_item),
                                      offsetof(T_AST_RF_CAPABILITY, calibration_items),
                                      kCapability,
                                      {.temperature_info = 1, .Nvram_ver_Access_Con = 1}});
      break;
    case FTA_RFCAL_WRITE_ABBREG:
      call.Keep("register", Param<TdaRegister>(call).addr, Param<TdaRegister>(call).val);
      break;
    case FTA_RFCAL_READ_ABBREG:
      call.Append(
          TdaTwoWords{call.Stored<std::uint16_t>("register", Param<TdaRegister>(call).addr)});
      break;
    case FTA_RFCAL_GET_PASTAGE:
      call.Append(TdaTwoWords{1});
      break;
    case FTA_RFCAL_AGC_START:
      call.Append(TdaAgcResult{0, kReceivedLevel / 8, Param<TdaAgcStart>(call).rf_gain});
      break;
    case FTA_RFCAL_AGC_START_EX:
      call.Append(TdaAgcResultEx{0, kReceivedLevel, Param<TdaAgcStart>(call).rf_gain});
      break;
    case FTA_NSFT_GETRSCP:
    case FTA_RFCAL_GET_PDINFO:
      call.Append(kReceivedLevel);
      break;
    case FTA_NSFT_GETBER:
      call.Append(TdaBitCount{kBits, 0});
      break;
    case FTA_LIST_MODE_START:
      call.Append(T_AST_LIST_MODE_GETBER_RES{{kBits, kBits},
                                             {},
                                             {{kReceivedLevel, kReceivedLevel, kReceivedLevel},
                                              {kReceivedLevel, kReceivedLevel, kReceivedLevel}}});
      break;
    case FTA_RFCAL_GET_TEMP:
      call.Append(T_AST_RF_TEMPERATURE{.ok = 1, .sum = 25 * Param<std::uint16_t>(call)});
      break;
    case FTA_RFCAL_TEMP_INFO:
      call.Append(T_AST_TEMPERATURE_INFO{.temperature = 25});
      break;
    case FTA_RFCAL_GET_CAL_INFO:
      call.Append(T_FTA_RFCAL_GET_INF_RSSI{.rssi_cal_mode_num_nromal = 1,
                                           .rssi_p_dl_normal = {kReceivedLevel}});
      break;
    case FTA_FHC_START:
      StartFhc<TdaFhcStart>(call);
      break;
    case FTA_FHC_START_EX:
    case FTA_FHC_START_EX2:
      (header.length == sizeof(TdaFhcStartEx3) ? StartFhc<TdaFhcStartEx3>
                                               : StartFhc<TdaFhcStartEx>)(call);
      break;
    case FTA_FHC_CHECK:
      return call.ListResult().has_value();
    case FTA_FHC_GET_RESULT:
      return TellLevels<TdaFhcResult>(call);
    case FTA_FHC_GET_RESULT_EX:
      return TellLevels<TdaFhcResultEx>(call);
    case FTA_FHC_GET_RESULT_EX2:
      call.told = call.ListResult().value_or("");
      return !call.told.empty();
    case FTA_NVRAM_READ:
    case FTA_NVRAM_WRITE:
      return AccessNvram(call, header.code == FTA_NVRAM_WRITE);
  }
  return header.code >= FTA_RFCAL_QUERY_API;
}

void TestTdscdma(Phone& phone, const Message& request, Message* answer) {
  Call call("TD-SCDMA", {phone, request, answer});
  const bool has_failed = !Answer(call);
  call.told.insert(
      0, RadioCall::Bytes(TdaHeader{static_cast<std::uint16_t>(call.told.size()), has_failed, 0}));
  call.Answer();
}

constexpr Behaviour kBehaviours[] = {{modem_id::FT_AUX_REQ, TestTdscdma}};

}  // namespace

std::span<const Behaviour> TdscdmaBehaviours() { return kBehaviours; }

}  // namespace simulator
