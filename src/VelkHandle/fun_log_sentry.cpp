#include "VelkHandle/fun_log_sentry.h"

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
