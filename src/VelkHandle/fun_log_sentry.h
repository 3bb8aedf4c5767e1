// The scope of one exported call: writes its Start and End lines, and knows what the call must
// remember from its beginning.
#pragma once

#include <cstdint>
#include <memory>
#include <type_traits>

#include "CommonUtility/handle_trace.h"
#include "velk/types.h"

class VELK_HANDLE;  // velk_handle.h brings the whole link with it, and most commands need none of
                    // that

class CVELKFunLogSentry {
 public:
  // `function` is the name of the exported function and outlives the scope.
  // With kAnySlot the call also serves a handle that nobody occupies.
  enum Handles { kOccupied, kAnySlot };
  CVELKFunLogSentry(int handle, const char* function, Handles served = kOccupied);
  ~CVELKFunLogSentry();
  CVELKFunLogSentry(const CVELKFunLogSentry&) = delete;
  CVELKFunLogSentry& operator=(const CVELKFunLogSentry&) = delete;

  // Null when the call doesn't serve the handle. The trace has a line about it, and the call's
  // result is VELK_INVALID_HANDLE.
  VELK_HANDLE* handle() const { return handle_; }
  // The handle's, or the library's when there is none.
  HandleTrace trace() const;
  // Runs the call, or a step of it. No exception leaves an exported function: one becomes
  // VELK_NOT_ENOUGH_MEMORY or VELK_FAILED.
  template <class Body>
  VELK_RESULT Run(Body&& body) const {
    return Run(
        [](void* context) { return (*static_cast<std::remove_reference_t<Body>*>(context))(); },
        std::addressof(body));
  }
  VELK_RESULT Run(VELK_RESULT (*body)(void*), void* context) const;
  const char* function() const { return function_; }
  std::uint32_t cancel_mark() const { return cancel_mark_; }
  // What has happened since the call began. Both need a handle.
  bool WasCanceled() const;  // also by a disconnect
  bool WasDisconnected() const;

  // The caller's stop word. Once it holds BOOT_STOP, the call waits a second at most for each
  // answer: a target that isn't silent has confirmed the clean-up when it ends. The calls that his
  // callbacks make have all their time.
  void HeedStop(const int* stop) const { stop_ = stop; }
  const int* stop() const { return stop_; }

 private:
  VELK_HANDLE* const handle_;
  const char* const function_;
  const std::uint32_t cancel_mark_;
  const std::uint32_t connection_mark_;
  mutable const int* stop_ = nullptr;
};
