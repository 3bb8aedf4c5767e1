#include "ModemVELK/Platform/mipc_service.h"

#include <memory>
#include <string>
#include <string_view>

#include "CommonUtility/HexDump.h"
#include "Utilities/FrameCodec/mipc_tlv.h"
#include "VelkHandle/fun_log_sentry.h"
#include "VelkHandle/timeout.h"

namespace {

enum Command : std::uint16_t {
  kOpenPort = 0x301,
  kClosePort = 0x303,
  kRegisterIndication = 0x307,
  kUnregisterIndication = 0x309,
};

std::string Little(std::uint32_t value, std::size_t width) {
  std::string bytes;
  for (std::size_t place = 0; place < width; ++place) {
    bytes.push_back(static_cast<char>(value >> 8 * place));
  }
  return bytes;
}

// `answer`, when given, gets the whole message.
VELK_RESULT Ask(const CVELKFunLogSentry& call, std::uint32_t timeout_ms, std::uint16_t command,
                MipcTlvList items, std::string* answer = nullptr) {
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  VELK_HANDLE& handle = *call.handle();
  const HandleTrace& trace = handle.trace();
  const CCallbackTokenSentry token(&handle.confirms());
  std::string message;
  if (!BuildMipcCommandMessage(command, token.token(), items, &message)) return VELK_FAILED;
  if (const auto line = trace.Info()) {
    line.Print("%s(): data[%zu]:\n%s", call.function(), message.size(),
               PortableHexDumpToString(message.data(), message.size()).c_str());
  }
  const auto pending = std::make_shared<PendingConfirm>();
  handle.confirms().InstallCb(token.token(), ConfirmDispatcher::kMipcConfirm, pending,
                              call.cancel_mark());
  if (!handle.link().SendRawData(message)) return VELK_FAILED;
  Confirm confirm;
  switch (pending->Wait(GetEffectiveTimeout(handle, timeout_ms), &confirm)) {
    case PendingConfirm::Result::kTimeout:
      trace.Error().Print("%s(token=%d): timeout!", call.function(), token.token());
      return VELK_TIMEOUT;
    case PendingConfirm::Result::kCanceled:
      trace.Warning().Print("%s(token=%d): Cancel!", call.function(), token.token());
      return VELK_CANCELED;
    case PendingConfirm::Result::kConfirmed:
      break;
  }
  if (answer != nullptr) *answer = std::move(confirm.local);
  return VELK_SUCCESS;
}

// The one thing that the modem tells unasked: its traces.
std::string TraceIndication() { return Little(0x4019, 2); }

VELK_RESULT InitMipcPort(int handle, std::uint32_t timeout_ms) {
  const std::string port = Little(2, 4);
  constexpr std::string_view kName("VELK", 5);  // with its terminator
  return Ask({handle, __func__}, timeout_ms, kOpenPort,
             {{0x100, port}, {0x101, kName}, {0x102, "\1"}, {0x103, "\1"}});
}

VELK_RESULT DeinitMipcPort(int handle, std::uint32_t timeout_ms) {
  return Ask({handle, __func__}, timeout_ms, kClosePort, {});
}

VELK_RESULT RegisterMipcIndication(int handle, std::uint32_t timeout_ms) {
  const std::string indication = TraceIndication();
  return Ask({handle, __func__}, timeout_ms, kRegisterIndication, {{0x100, indication}});
}

VELK_RESULT UnregisterMipcIndication(int handle, std::uint32_t timeout_ms) {
  const std::string indication = TraceIndication();
  return Ask({handle, __func__}, timeout_ms, kUnregisterIndication, {{0x100, indication}});
}

}  // namespace

VELK_RESULT OpenMipcPort(int handle, std::uint32_t timeout_ms) {
  const VELK_RESULT result = InitMipcPort(handle, timeout_ms);
  return result == VELK_SUCCESS ? RegisterMipcIndication(handle, timeout_ms) : result;
}

VELK_RESULT CloseMipcPort(int handle, std::uint32_t timeout_ms) {
  const VELK_RESULT result = UnregisterMipcIndication(handle, timeout_ms);
  return result == VELK_SUCCESS ? DeinitMipcPort(handle, timeout_ms) : result;
}

VELK_RESULT QueryMipcFunctionSupport(int handle, std::uint32_t timeout_ms, std::uint16_t command,
                                     std::uint32_t operation) {
  const std::string question = Little(operation, 4);
  const char checksum = MipcTlvChecksum({{0x100, question}});
  std::string answer;
  const VELK_RESULT result =
      Ask({handle, __func__}, timeout_ms, command,
          {{0x100, question}, {MipcTlvItem::kChecksum, {&checksum, 1}}}, &answer);
  if (result != VELK_SUCCESS) return result;
  const auto item = MipcTlvReader(answer).Next();
  const bool is_known = item && item->value.starts_with(std::string_view("\0\0\0\0", 4));
  return is_known ? VELK_SUCCESS : VELK_NOT_IMPLEMENTED;
}
