// Direct use of the link to the modem: virtual channels of a tunnel, and relays to other tools.
#include "velk/modem_link.h"

#include "VelkHandle/fun_log_sentry.h"
#include "VelkHandle/velk_handle.h"

namespace {

bool IsVirtualChannel(int channel) {
  return channel >= 0 && static_cast<unsigned>(channel) < LinkDatabases::kModems;
}

}  // namespace

VELK_RESULT VELK_VC_SendData_r(int handle, int channel, const char* buffer, unsigned length) {
  const CVELKFunLogSentry call(handle, __func__);
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  const HandleTrace& trace = call.handle()->trace();
  trace.Info().Print("%s() Ch idx:%d, buf:%p, len:%u =====>", __func__, channel, buffer, length);
  if (!IsVirtualChannel(channel) || (buffer == nullptr && length != 0)) {
    trace.Error().Print("%s(): invalid data (buffer or len) !", __func__);
    return VELK_INVALID_ARGUMENTS;
  }
  return call.Run([&] {
    if (call.handle()->link().TxViaVirtualChannel(channel, {buffer, length}) == 0) {
      return VELK_SUCCESS;
    }
    trace.Error().Print("%s(): send data FAIL! ", call.function());
    return VELK_FAILED;
  });
}

VELK_RESULT VELK_VC_RegisterReceiveHandler_r(int handle, int channel, VELK_VCReceiveHandler handler,
                                             void* argument) {
  const CVELKFunLogSentry call(handle, __func__);
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  const HandleTrace& trace = call.handle()->trace();
  trace.Info().Print("%s() Ch idx:%d, cb: %p, para: %p =====>", __func__, channel,
                     reinterpret_cast<void*>(handler), argument);
  if (handler == nullptr) {
    trace.Error().Print("%s(): invalid NULL cb !", __func__);
    return VELK_INVALID_ARGUMENTS;
  }
  if (IsVirtualChannel(channel) &&
      call.handle()->link().virtual_channels().SetVCRxCb(channel, handler, argument)) {
    return VELK_SUCCESS;
  }
  trace.Error().Print("%s(): Set cb FAIL ! channel index [%d] is invalid !", __func__, channel);
  return VELK_INVALID_ARGUMENTS;
}

VELK_RESULT VELK_COMM_CreateRelayChannel_r(int handle, const char* name) {
  const CVELKFunLogSentry call(handle, __func__);
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  if (name == nullptr) return VELK_INVALID_ARGUMENTS;
  return call.Run(
      [&] { return call.handle()->link().CreateRelayChannel(name) ? VELK_SUCCESS : VELK_FAILED; });
}

VELK_RESULT VELK_COMM_CloseRelayChannel_r(int handle, const char* name) {
  const CVELKFunLogSentry call(handle, __func__);
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  if (name == nullptr) return VELK_INVALID_ARGUMENTS;
  return call.Run(
      [&] { return call.handle()->link().CloseRelayChannel(name) ? VELK_SUCCESS : VELK_FAILED; });
}
