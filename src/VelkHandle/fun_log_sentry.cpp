#include "VelkHandle/fun_log_sentry.h"

#include <exception>
#include <new>

#include "VelkHandle/handle_table.h"

namespace {

VELK_HANDLE* Find(int index, CVELKFunLogSentry::Handles served) {
  if (served == CVELKFunLogSentry::kOccupied) return MHA::Instance().FindHandle(index);
  return index >= 0 && index < MHA::kHandles ? &MHA::Instance().GetHandle(index) : nullptr;
}

}  // namespace

CVELKFunLogSentry::CVELKFunLogSentry(int handle, const char* function, Handles served)
    : handle_(Find(handle, served)),
      function_(function),
      cancel_mark_(handle_ == nullptr ? 0 : handle_->confirms().cancel_mark()),
      connection_mark_(handle_ == nullptr ? 0 : handle_->confirms().connection_mark()) {
  if (handle_ == nullptr) {
    LibraryTrace(handle).Error().Print("%s(): invalid handle!", function_);
  } else {
    ++handle_->calls();
    handle_->trace().Info().Print("-------->>> Start: %s", function_);
  }
}

CVELKFunLogSentry::~CVELKFunLogSentry() {
  if (handle_ == nullptr) return;
  handle_->trace().Info().Print("<<<-------- End:   %s", function_);
  --handle_->calls();
}

HandleTrace CVELKFunLogSentry::trace() const {
  return handle_ != nullptr ? handle_->trace() : LibraryTrace();
}

bool CVELKFunLogSentry::WasCanceled() const {
  return handle_->confirms().cancel_mark() != cancel_mark_ || WasDisconnected();
}

bool CVELKFunLogSentry::WasDisconnected() const {
  return handle_->confirms().connection_mark() != connection_mark_;
}

VELK_RESULT CVELKFunLogSentry::Run(VELK_RESULT (*body)(void*), void* context) const {
  try {
    return body(context);
  } catch (const std::bad_alloc&) {
    return VELK_NOT_ENOUGH_MEMORY;
  } catch (const std::exception& error) {
    trace().Error().Print("%s(): %s", function_, error.what());
    return VELK_FAILED;
  }
}
