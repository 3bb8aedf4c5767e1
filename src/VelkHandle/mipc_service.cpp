#include "VelkHandle/mipc_service.h"

#include <memory>
#include <utility>

#include "CommonUtility/hex_dump.h"
#include "VelkHandle/confirm_wait.h"
#include "VelkHandle/timeout.h"
#include "VelkHandle/velk_handle.h"
#include "messages/modem/codes/message_ids.h"

namespace {

constexpr ConfirmKey kCommandConfirm{
    modem_id::FT_PROTOCOL_SETTING_CNF};  // of all commands: the tokens tell them apart
constexpr std::string_view kSysTraceIndication = "\x19\x40";

enum MIPC_RESULT_CODE { kDone, kNoCallback, kUnknownId, kUnknownSelector, kDamaged };

std::uint32_t ReadWord(std::string_view bytes) {
  std::uint32_t word = 0;
  bytes.copy(reinterpret_cast<char*>(&word), sizeof word);
  return word;
}

MIPC_RESULT_CODE Deliver(VELK_HANDLE& handle, MipcTlvReader message) {
  const std::uint16_t id = message.id();
  const bool is_data = id == 0x0073 || id == 0x0074;
  const bool is_of_port = id == 0x0302 || id == 0x0304 || id == 0x0308 || id == 0x030A;
  if (!is_data && !is_of_port) return kUnknownId;
  const auto token = static_cast<std::int16_t>(message.token());
  const auto pending = handle.confirms().Get_cb(kCommandConfirm, token);
  if (pending == nullptr) return kNoCallback;
  const std::string result(message.Next().value_or(MipcTlvItem{}).value);
  const MipcTlvItem second = message.Next().value_or(MipcTlvItem{});
  const std::string data(second.type == MipcTlvItem::kLocal ? second.value : "");
  // Of an answer about the port it only counts that it came.
  if (is_data) {
    while (message.Next()) {
    }
    if (!message.IsIntact() || result.size() < sizeof(std::uint32_t)) return kDamaged;
    constexpr std::uint32_t kLastSelector = 2;
    if (ReadWord(result) == 0 && ReadWord(second.value) > kLastSelector) return kUnknownSelector;
  }
  pending->Complete({kCommandConfirm, token, result, data});
  return kDone;
}

void CheckCallBackError(const HandleTrace& trace, const MipcTlvReader& message,
                        MIPC_RESULT_CODE code) {
  static constexpr const char* kTexts[] = {"OK.", "Callback not found!", "Unknown MIPC message ID!",
                                           "Unknown selector in MIPC message ID!", "Data Broken"};
  const HandleTrace::Line line = code == kDone ? trace.Info() : trace.Error();
  line.Print("MIPC Confirm(token=%d, id=%d): %s", static_cast<std::int16_t>(message.token()),
             message.id(), kTexts[code]);
}

// A refusal counts as an answer: a port that doesn't work shows in the requests that follow.
VELK_RESULT SendPortCommand(VELK_HANDLE& handle, std::uint32_t cancel_mark, const char* name,
                            std::uint16_t id, MipcTlvList items) {
  MipcAnswer answer;
  const VELK_RESULT result =
      SendMipcCommand(handle, cancel_mark, name, kMipcTimeout, id, items, &answer);
  if (result != VELK_SUCCESS) {
    handle.trace().Error().Print("%s(): %s failed(%d)!", __func__, name, result);
  } else if (answer.result != 0) {
    handle.trace().Warning().Print("%s(): the target refuses %s (%u)", __func__, name,
                                   answer.result);
  }
  return result;
}

}  // namespace

void InternalMipcCommandCallBack(VELK_HANDLE& handle, std::string_view message) {
  const HandleTrace& trace = handle.trace();
  trace.Info().Print("%s(): <<<---- MIPC Confirm ------- ", __func__);
  const MipcTlvReader reader(message);
  CheckCallBackError(trace, reader, Deliver(handle, reader));
  trace.Info().Print("<<< MIPC Confirm End. ");
}

VELK_RESULT SendMipcCommand(VELK_HANDLE& handle, std::uint32_t cancel_mark, const char* name,
                            std::uint32_t timeout_ms, std::uint16_t id, MipcTlvList items,
                            MipcAnswer* answer) {
  const HandleTrace& trace = handle.trace();
  const CCallbackTokenSentry token(&handle.confirms());
  std::string message;
  if (!BuildMipcCommandMessage(id, token.token(), items, &message)) return VELK_FAILED;
  const auto pending = std::make_shared<PendingConfirm>();
  handle.confirms().InstallCb(token.token(), kCommandConfirm, pending, cancel_mark);
  if (!pending->IsCanceled()) {
    if (const auto line = trace.Info()) {
      line.Print("%s(): data[%zu]:\n%s", __func__, message.size(),
                 PortableHexDumpToString(message.data(), message.size()).c_str());
    }
    if (!handle.link().SendRawData(message)) return VELK_FAILED;
  }
  Confirm confirm;
  if (const VELK_RESULT result = WaitConfirmMessage(trace, GetEffectiveTimeout(handle, timeout_ms),
                                                    token.token(), name, *pending, &confirm)) {
    handle.link().NoteMissedAnswer();
    return result;
  }
  if (answer != nullptr) *answer = {ReadWord(confirm.local), std::move(confirm.peer)};
  return VELK_SUCCESS;
}

VELK_RESULT OpenMipcPort(VELK_HANDLE& handle) {
  const std::uint32_t mark = handle.confirms().cancel_mark();
  const VELK_RESULT result = SendPortCommand(
      handle, mark, "InitMipcPort", 0x0301,
      {{0x0100, {"\2\0\0\0", 4}}, {0x0101, {"VELK", 5}}, {0x0102, "\1"}, {0x0103, "\1"}});
  if (result != VELK_SUCCESS) return result;
  return SendPortCommand(handle, mark, "RegisterMipcIndication", 0x0307,
                         {{0x0100, kSysTraceIndication}});
}

VELK_RESULT CloseMipcPort(VELK_HANDLE& handle) {
  const std::uint32_t mark = handle.confirms().cancel_mark();
  const VELK_RESULT result = SendPortCommand(handle, mark, "UnregisterMipcIndication", 0x0309,
                                             {{0x0100, kSysTraceIndication}});
  if (result != VELK_SUCCESS) return result;
  return SendPortCommand(handle, mark, "DeinitMipcPort", 0x0303, {});
}

VELK_RESULT QueryMipcFunctionSupport(VELK_HANDLE& handle, std::uint32_t cancel_mark,
                                     std::uint32_t timeout_ms, std::uint16_t id,
                                     std::uint32_t operation) {
  MipcAnswer answer;
  const std::string_view question(reinterpret_cast<const char*>(&operation), sizeof operation);
  const VELK_RESULT result = SendMipcCommand(handle, cancel_mark, __func__, timeout_ms, id,
                                             {{MipcTlvItem::kLocal, question}}, &answer);
  if (result != VELK_SUCCESS) return result;
  return answer.result == 0 ? VELK_SUCCESS : VELK_NOT_IMPLEMENTED;
}
