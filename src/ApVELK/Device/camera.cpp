#include "ApVELK/Device/unexported.h"

#include <atomic>

#include "ApVELK/workflow.h"
#include "VelkHandle/velk_handle.h"
#include "messages/ap/codes/camera.h"

namespace {

constexpr std::uint32_t kFlashTimeoutMs = 16000;
constexpr std::uint32_t kPreviewTimeoutMs = 8000;

constexpr ConfirmRoute kRoutes[] = {{ap_id::FT_CCT_CNF, "CCT_Cnf", "op"}};

struct CameraLock : IHandleState {
  std::atomic<bool> is_taken{false};
};

VELK_RESULT SendCameraCommand(const CVELKFunLogSentry& call, ap::ApCameraOperation operation,
                              const char* action, const FT_CCT_SENSOR* sensor,
                              std::uint32_t timeout_ms) {
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  std::atomic<bool>& is_taken = call.handle()->Get<CameraLock>().is_taken;
  if (is_taken.exchange(true)) {
    call.trace().Error().Print("[AP_VELK] %s: CCT API is occupired by another thread now.",
                               call.function());
    return VELK_BUSY;
  }
  call.trace().Info().Print("[AP_VELK] %s(\"%s\")...", call.function(), action);
  const VELK_RESULT result = Exchange(call, ApCommand(ap_id::FT_CCT_REQ, ap_id::FT_CCT_CNF,
                                                      operation, "CCT_ConfirmCallback"))
                                 .Put(sensor != nullptr ? *sensor : FT_CCT_SENSOR{})
                                 .Wait(Exactly(timeout_ms));
  is_taken = false;
  return result;
}

std::unique_ptr<IHandleState> MakeLock(VELK_HANDLE& /*handle*/) {
  return std::make_unique<CameraLock>();
}

}  // namespace

extern const Family kApCamera{.name = "the phone's camera", .ap = kRoutes, .make_state = MakeLock};

VELK_RESULT VELK_CCT_PreviewOnLCD_Internal(int handle, bool start, const FT_CCT_SENSOR* sensor) {
  return SendCameraCommand({handle, __func__},
                           start ? ap::FT_CCT_OP_PREVIEW_LCD_START : ap::FT_CCT_OP_PREVIEW_LCD_STOP,
                           start ? "START" : "STOP", sensor, kPreviewTimeoutMs);
}

VELK_RESULT VELK_CCT_SubPreviewOnLCD_Internal(int handle, bool start, const FT_CCT_SENSOR* sensor) {
  return SendCameraCommand(
      {handle, __func__},
      start ? ap::FT_CCT_OP_SUBPREVIEW_LCD_START : ap::FT_CCT_OP_SUBPREVIEW_LCD_STOP,
      start ? "START" : "STOP", sensor, kPreviewTimeoutMs);
}

VELK_RESULT SP_VELK_CCT_PhotoFlashControl_r(int handle) {
  return SendCameraCommand({handle, "SP_VELK_PhotoFlashControl"}, ap::FT_CCT_OP_PHOTOFLASH_CONTROL,
                           "CONTROL", nullptr, kFlashTimeoutMs);
}

VELK_RESULT SP_VELK_CCT_PreviewOnLCD_Ex_r(int handle, bool start) {
  return VELK_CCT_PreviewOnLCD_Internal(handle, start, nullptr);
}

VELK_RESULT SP_VELK_CCT_SubPreviewOnLCD_r(int handle, bool start) {
  return VELK_CCT_SubPreviewOnLCD_Internal(handle, start, nullptr);
}
