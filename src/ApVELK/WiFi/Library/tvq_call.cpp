#include "ApVELK/WiFi/Library/tvq_call.h"

#include <array>
#include <atomic>
#include <cstdarg>
#include <cstring>
#include <mutex>

#include "ApVELK/WiFi/wifi.h"
#include "CommonUtility/hex_dump.h"
#include "System/text.h"
#include "VelkHandle/handle_table.h"

namespace {

constexpr std::int32_t kLibrarySuccess = 1;

// The library keeps one registration for each instance, and one for its plain functions. So a call
// holds the lock of its own from the registration to its end.
struct TvqInstance {
  std::atomic<WFMSTRoot*> root{nullptr};  // never deleted
  std::mutex turn;
};
constinit std::array<TvqInstance, MHA::kHandles> TvqInstanceMap;
constinit std::mutex g_plain_turn;

WFMSTRoot* VelkGetInstance(const HandleTrace& trace) {
  WFMSTRoot* const root = TvqInstanceMap[trace.handle()].root;
  if (root != nullptr) {
    trace.Info().Print("[AP_VELK] VelkGetInstance(): Success");
  } else {
    trace.Error().Print("[AP_VELK] VelkGetInstance(): Can not find instance!");
  }
  return root;
}

std::string CommandPacket(std::uint32_t command, const std::uint8_t* data, std::uint32_t length) {
  std::string packet("\x18\x14\x28\x80", 4);
  for (const std::uint32_t field : {5u, command, length, 0xFFFFu}) {
    packet += {static_cast<char>(field >> 8), static_cast<char>(field)};
  }
  return data != nullptr ? packet.append(data, data + length) : packet.append(length, '\0');
}

void TraceBytes(const HandleTrace& trace, const char* title, std::string_view bytes) {
  if (const auto line = trace.Info(); line && !bytes.empty()) {
    line.Print("[AP_VELK] %s: \n%s", title,
               PortableHexDumpToString(bytes.data(), bytes.size()).c_str());
  }
}

}  // namespace

std::uint32_t VELK_TVQ_CallBack(std::uint32_t dataCmd, std::uint8_t* pData, std::uint32_t dataLen,
                                std::uint8_t* output, void* reserveDate) {
  constexpr WifiOperation kCommand{ap::AP_FT_WIFI_OP_TVQ, "CWFWIFITVQFunction", UINT16_MAX};
  constexpr std::size_t kSkipped = 4;
  if (reserveDate == nullptr) {
    LibraryTrace().Error().Print("[AP_VELK] VELK_TVQ_CallBack reserveDate is NULL!");
    return 0;
  }
  const auto& context = *static_cast<const TVQ_CALLBACK_CTX_T*>(reserveDate);
  const HandleTrace trace = context.call.trace();
  std::string answer;
  const VELK_RESULT result = context.call.Run([&] {
    if (!MHA::Instance().IsValidHandle(trace.handle())) return VELK_INVALID_HANDLE;
    if (const VELK_RESULT fit = CheckWifiRecordLength(context.call, kCommand, dataLen)) return fit;
    if (pData == nullptr)
      trace.Error().Print("[AP_VELK] VELK_TVQ_CallBack invalid parameter pData!");
    const std::string packet = CommandPacket(dataCmd, pData, dataLen);
    trace.Info().Print("[AP_VELK] VELK_TVQ_CallBack(): dataCmd(%d), dataLen(0x%zx)", dataCmd,
                       packet.size());
    TraceBytes(trace, "TVQ DLL RETURN", packet);
    if (const VELK_RESULT sent =
            SendWifiRecord(context.call, kCommand, context.timeout, packet, &answer)) {
      return sent;
    }
    const std::size_t length = answer.size();
    answer.erase(0, kSkipped).resize(length);
    trace.Info().Print("[AP_VELK] lOutLen = %zu", length);
    TraceBytes(trace, "Return to TVQ DLL", answer);
    return VELK_SUCCESS;
  });
  if (result != VELK_SUCCESS || output == nullptr) return 0;
  return static_cast<std::uint32_t>(answer.copy(reinterpret_cast<char*>(output), answer.size()));
}

TvqCall::~TvqCall() {
  Note("%s(): %s", context_.call.function(),
       result_ == VELK_SUCCESS ? "VELK_SUCCESS" : "VELK_FAILED");
}

VELK_RESULT TvqCall::Run(const char* name, const Invoke& invoke) {
  if (context_.call.handle() == nullptr) return VELK_FAILED;
  const HandleTrace trace = context_.call.trace();
  const VELK_RESULT result = context_.call.Run([&] {
    const WFMSTRoot* const instance = VelkGetInstance(trace);
    void* const function = instance == nullptr ? FindTvqFunction(trace, name) : nullptr;
    if (instance == nullptr && function == nullptr) return VELK_FAILED;

    const std::lock_guard guard(instance != nullptr ? TvqInstanceMap[trace.handle()].turn
                                                    : g_plain_turn);
    Note("%s(): TVQ_RegisterCallBack", context_.call.function());
    if (instance != nullptr) {
      instance->RegisterCallBack(instance->context, VELK_TVQ_CallBack, &context_);
    } else if (void* const plain = FindTvqFunction(trace, "TVQ_RegisterCallBack")) {
      reinterpret_cast<std::int32_t (*)(TVQ_Callback, void*)>(plain)(VELK_TVQ_CallBack, &context_);
    } else {
      return VELK_FAILED;
    }
    const std::int32_t told = invoke(instance, function);
    has_run_ = true;
    Note("%s() return ret = %d", name, told);
    return told == kLibrarySuccess ? VELK_SUCCESS : VELK_FAILED;
  });
  return result_ = result == VELK_SUCCESS ? VELK_SUCCESS : VELK_FAILED;
}

void TvqCall::Note(const char* format, ...) const {
  if (!is_traced()) return;
  va_list arguments;
  va_start(arguments, format);
  context_.call.trace().Info().Print("[AP_VELK] %s", sys::FormatV(format, arguments).c_str());
  va_end(arguments);
}

void TvqCall::REDEDE_ComposeDumpBuf_TVQ(const std::uint8_t* buffer, std::size_t size,
                                        const char* name) const {
  if (!is_traced()) return;
  const std::size_t length =
      buffer != nullptr ? strnlen(reinterpret_cast<const char*>(buffer), size) : 0;
  Note("%s=%s", name, length != 0 ? PortableHexDumpToString(buffer, length).c_str() : "NULL");
}

VELK_RESULT SP_VELK_WiFi_TVQ_CreatInstance_r(int handle) {
  const CVELKFunLogSentry call(handle, __func__, CVELKFunLogSentry::kAnySlot);
  if (call.handle() == nullptr) return VELK_FAILED;
  const HandleTrace trace = call.trace();
  const VELK_RESULT result = call.Run([&] {
    // Two instances aren't made at once: the library may not expect that.
    const std::lock_guard guard(g_plain_turn);
    if (VelkGetInstance(trace) != nullptr) {
      trace.Info().Print(
          "[AP_VELK] SP_VELK_WiFi_TVQ_CreatInstance(): The instance already exist, velk_handle:%d ",
          handle);
      return VELK_SUCCESS;
    }
    const auto create = reinterpret_cast<WFMSTRoot* (*)()>(FindTvqFunction(trace, "createWFMST"));
    WFMSTRoot* const root = create != nullptr ? create() : nullptr;
    if (root == nullptr || root->RegisterCallBack == nullptr) {
      trace.Info().Print("[AP_VELK] createWFMST(): fail");
      return VELK_FAILED;
    }
    TvqInstanceMap[handle].root = root;
    trace.Info().Print("[AP_VELK] SP_VELK_WiFi_TVQ_CreatInstance(): VELK_SUCCESS");
    return VELK_SUCCESS;
  });
  return result == VELK_SUCCESS ? VELK_SUCCESS : VELK_FAILED;
}
