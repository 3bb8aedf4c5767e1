// Taking leave of the application processor: a last request, which nobody waits for, and the port.
#include <optional>

#include "ApVELK/Connection/ap_link.h"
#include "ApVELK/workflow.h"
#include "sp_velk/connect.h"
#include "sp_velk/storage.h"

namespace {

constexpr unsigned kUnmountTimeout = 50000;
constexpr std::uint16_t kNoToken = 0;

// What FT_POWER_OFF_REQ asks for.
enum PowerOffMode : std::uint32_t {
  kShutDown = 0,
  kClosePort = 1,
  kClosePortAndReboot = 2,
  kLeaveAtm = 3,
  kAfterUnmount = 4,
};

// The phone is asked about the first by a mode that the function doesn't send.
constexpr SupportRow kSupport[] = {
    {"SP_VELK_DisconnectWithTarget_Ex", ap_id::FT_POWER_OFF_REQ, 3},
    {"SP_VELK_Disconnection", ap_id::FT_DISCONNECT_REQ},
};

// One call's leave, of the connection that the handle had when the call began.
class Farewell {
 public:
  Farewell(int handle, const char* function) : call_(handle, function) {
    if (is_valid()) claim_.emplace(call_.handle()->session());
  }

  bool is_valid() const { return call_.handle() != nullptr; }

  VELK_RESULT PowerOff(std::uint32_t mode) const {
    return Send(ap_id::FT_POWER_OFF_REQ, [=](Exchange& request) { request.Put("dummy", mode); });
  }
  VELK_RESULT Reboot(std::uint32_t delay) const {
    return Send(ap_id::FT_VELK_REBOOT_REQ, [=](Exchange& request) { request.Put("delay", delay); });
  }
  VELK_RESULT Disconnect(const VELK_DISCONN_REQ& req) const {
    return Send(ap_id::FT_DISCONNECT_REQ, [&](Exchange& request) {
      request.Put("type", req.type);
      if (req.type == FT_CTRL_REBOOT_BYDELAY) request.Put("cmd.disconnect_req.delay", req.delay);
    });
  }

  // Only after a request that was sent.
  VELK_RESULT ThenClose(VELK_RESULT sent) const { return sent == VELK_SUCCESS ? Close() : sent; }
  VELK_RESULT Close() const {
    if (!is_valid()) return VELK_INVALID_HANDLE;
    const HandleTrace& trace = call_.handle()->trace();
    if (call_.Run([&] { return StopAp(*call_.handle(), *claim_); }) != VELK_SUCCESS) {
      trace.Error().Print("%s():Close Com port fail", call_.function());
      return VELK_FAILED;
    }
    trace.Info().Print("%s():Close Com port success", call_.function());
    return VELK_SUCCESS;
  }

 private:
  template <class Fill>
  VELK_RESULT Send(std::uint16_t id, Fill fill) const {
    // The handle may have been released during an unmount: then its phone is somebody else's.
    if (!is_valid() || !claim_->holds()) return VELK_INVALID_HANDLE;
    // A call of its own, which a cancel of that unmount doesn't concern.
    return Exchange(call_.handle()->index(), call_.function(), ApMessage(id))
        .Put("header.token", kNoToken)
        .Then(fill)
        .Send();
  }

  const CVELKFunLogSentry call_;
  std::optional<HandleSession::Claim> claim_;
};

// The port is closed whatever becomes of the request.
VELK_RESULT WM_VELK_InternalDisconnect_Ex_r(const Farewell& farewell, std::uint32_t mode) {
  farewell.PowerOff(mode);
  return farewell.Close();
}

}  // namespace

extern const Family kApDisconnect{.name = "the phone's power", .support = kSupport};

VELK_RESULT SP_VELK_ShutDownTarget_r(int handle) {
  return Farewell(handle, __func__).PowerOff(kShutDown);
}

VELK_RESULT SP_VELK_DisconnectATMVelk_r(int handle, unsigned /*unused*/) {
  return Farewell(handle, __func__).PowerOff(kLeaveAtm);
}

VELK_RESULT SP_VELK_CloseComPort_r(int handle) {
  const Farewell farewell(handle, __func__);
  return farewell.ThenClose(farewell.PowerOff(kClosePort));
}

VELK_RESULT SP_VELK_CloseComPortReboot_r(int handle) {
  const Farewell farewell(handle, __func__);
  return farewell.ThenClose(farewell.PowerOff(kClosePortAndReboot));
}

VELK_RESULT SP_VELK_RebootTarget_r(int handle, unsigned delay) {
  const Farewell farewell(handle, __func__);
  return farewell.ThenClose(farewell.Reboot(delay));
}

// Without a power-off request.
VELK_RESULT SP_VELK_DisconnectInVelkMode_r(int handle) {
  return Farewell(handle, __func__).Close();
}

VELK_RESULT SP_VELK_DisconnectWithTarget_r(int handle) {
  return WM_VELK_InternalDisconnect_Ex_r({handle, __func__}, kShutDown);
}

VELK_RESULT SP_VELK_Disconneted(int handle, int mode) {
  return WM_VELK_InternalDisconnect_Ex_r({handle, __func__}, mode);
}

VELK_RESULT SP_VELK_DisconnectWithTarget_Ex_r(int handle, uint8_t* unmount_status) {
  const Farewell farewell(handle, __func__);
  std::uint8_t status = 0;  // when that fails; the caller's may be that of the phone before
  SP_VELK_Unmount_Data_r(handle, kUnmountTimeout, &status);
  if (unmount_status != nullptr) *unmount_status = status;
  return WM_VELK_InternalDisconnect_Ex_r(farewell, kAfterUnmount);
}

VELK_RESULT SP_VELK_Disconnection_r(int handle, const VELK_DISCONN_REQ* req,
                                    VELK_DISCONN_CNF* cnf) {
  const Farewell farewell(handle, __func__);
  const bool unmounts = req != nullptr && req->close_mode == VELK_DISCONN_UNMOUNT_AND_CLOSE;
  if (req == nullptr || (unmounts && cnf == nullptr)) {
    LibraryTrace(handle).Error().Print("%s(): invalid arguments! req(%p), cnf(%p).", __func__, req,
                                       cnf);
    return VELK_INVALID_ARGUMENTS;
  }
  if (unmounts) {
    *cnf = {};
    SP_VELK_Unmount_Data_r(handle, kUnmountTimeout, &cnf->unmount_status);
  }
  if (req->type >= FT_CTRL_POWEROFF && req->type < FT_CTRL_DONOTHING) {
    if (const VELK_RESULT result = farewell.Disconnect(*req)) return result;
  }
  if (req->close_mode == VELK_DISCONN_KEEP_PORT) return VELK_SUCCESS;
  return farewell.Close() == VELK_SUCCESS ? VELK_SUCCESS : VELK_FAILED;
}
