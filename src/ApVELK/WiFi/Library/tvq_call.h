// The frame of the exports that go through the Wi-Fi test library. The library turns a function
// into commands, and calls back with each; this carries them to the phone of the export's handle.
#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>
#include <type_traits>

#include "ApVELK/WiFi/Library/tvq_library.h"
#include "VelkHandle/fun_log_sentry.h"
#include "sp_velk/wifi_library.h"

// What the library hands back to VELK_TVQ_CallBack. It lasts as long as the export.
struct TVQ_CALLBACK_CTX_T {
  CVELKFunLogSentry call;
  unsigned timeout;
};

std::uint32_t VELK_TVQ_CallBack(std::uint32_t dataCmd, std::uint8_t* pData, std::uint32_t dataLen,
                                std::uint8_t* output, void* reserveDate);

class TvqCall {
 public:
  TvqCall(int handle, const char* function, unsigned ms_timeout)
      : context_{{handle, function, CVELKFunLogSentry::kAnySlot}, ms_timeout} {}
  ~TvqCall();  // the result is the call's last line

  // Calls the operation of the handle's instance, or else the library's function of that name.
  template <class... Parameters>
  VELK_RESULT Run(const char* name, std::int32_t (*WFMSTRoot::*operation)(void*, Parameters...),
                  std::type_identity_t<Parameters>... arguments) {
    return Run(name, [&](const WFMSTRoot* instance, void* function) {
      if (instance == nullptr) {
        return reinterpret_cast<std::int32_t (*)(Parameters...)>(function)(arguments...);
      }
      const auto member = instance->*operation;
      return member != nullptr ? member(instance->context, arguments...) : 0;
    });
  }
  // Whether the library was called, and may have written its outputs.
  bool has_run() const { return has_run_; }

  bool is_traced() const { return static_cast<bool>(context_.call.trace().Info()); }
  [[gnu::format(printf, 2, 3)]] void Note(const char* format, ...) const;
  // Shows a buffer up to its first zero byte.
  void REDEDE_ComposeDumpBuf_TVQ(const std::uint8_t* buffer, std::size_t size,
                                 const char* name) const;

 private:
  using Invoke = std::function<std::int32_t(const WFMSTRoot* instance, void* function)>;
  VELK_RESULT Run(const char* name, const Invoke& invoke);

  TVQ_CALLBACK_CTX_T context_;
  bool has_run_ = false;
  VELK_RESULT result_ = VELK_FAILED;
};
