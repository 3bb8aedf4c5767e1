// The scope of one exported call: writes its Start and End lines, and knows what the call must
// remember from its beginning.
#pragma once

#include <cstdint>
#include <memory>
#include <type_traits>

#include "VelkHandle/velk_handle.h"

class CVELKFunLogSentry {
 public:
  // `function` is the name of the exported function and outlives the scope.
  CVELKFunLogSentry(int handle, const char* function);
  ~CVELKFunLogSentry();
  CVELKFunLogSentry(const CVELKFunLogSentry&) = delete;
  CVELKFunLogSentry& operator=(const CVELKFunLogSentry&) = delete;

  // Null when nobody occupies the handle. The trace has a line about it, and the call's result is
  // VELK_INVALID_HANDLE.
  VELK_HANDLE* handle() const { return handle_; }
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

 private:
  VELK_HANDLE* const handle_;
  const char* const function_;
  const std::uint32_t cancel_mark_;
};
