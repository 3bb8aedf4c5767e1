// Whether the modem is there.
#include "VelkHandle/exchange.h"
#include "velk/connect.h"

namespace {

constexpr Message kIsAlive{8, 9};
constexpr Message kPowerOff{10};

constexpr ConfirmRoute kRoutes[] = {{9, "FtTaskTestAlive_Cnf"}};
constexpr SupportRow kSupport[] = {{"VELK_WaitForTargetReady", 8}, {"VELK_ShutDownTarget", 10}};

}  // namespace

extern const Family kVersion{.name = "version", .modem = kRoutes, .support = kSupport};

VELK_RESULT VELK_WaitForTargetReady_r(int handle, unsigned ms_timeout, unsigned retry_count) {
  const CVELKFunLogSentry call(handle, __func__);
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  VELK_RESULT result = VELK_TIMEOUT;
  for (unsigned attempt = 0; attempt < retry_count && result == VELK_TIMEOUT; ++attempt) {
    result = Exchange(call, kIsAlive).Wait(Effective(ms_timeout));
  }
  return result;
}

VELK_RESULT VELK_ShutDownTarget_r(int handle) {
  return Exchange(handle, __func__, kPowerOff).Send();
}
