#include "VelkHandle/fun_log_sentry.h"

#include <exception>
#include <new>

#include "VelkHandle/handle_table.h"

CVELKFunLogSentry::CVELKFunLogSentry(int handle, const char* function)
    : handle_(MHA::Instance().FindHandle(handle)),
      function_(function),
      cancel_mark_(handle_ == nullptr ? 0 : handle_->confirms().cancel_mark()) {
  if (handle_ == nullptr) {
    LibraryTrace(handle).Error().Print("%s(): invalid handle!", function_);
  } else {
    handle_->trace().Info().Print("-------->>> Start: %s", function_);
  }
}

CVELKFunLogSentry::~CVELKFunLogSentry() {
  if (handle_ != nullptr) handle_->trace().Info().Print("<<<-------- End:   %s", function_);
}

VELK_RESULT CVELKFunLogSentry::Run(VELK_RESULT (*body)(void*), void* context) const {
  try {
    return body(context);
  } catch (const std::bad_alloc&) {
    return VELK_NOT_ENOUGH_MEMORY;
  } catch (const std::exception& error) {
    const HandleTrace trace = handle_ != nullptr ? handle_->trace() : LibraryTrace();
    trace.Error().Print("%s(): %s", function_, error.what());
    return VELK_FAILED;
  }
}
