// What a handle's connection is, and how its traces and frames look.
#include <algorithm>

#include "ModemVELK/Platform/Connection/modem_connection.h"
#include "VelkHandle/fun_log_sentry.h"
#include "VelkHandle/velk_handle.h"
#include "velk/modem_link.h"

VELK_RESULT VELK_SetTstMsgFormat_r(int handle, VELK_TST_MSG_FORMAT format) {
  const CVELKFunLogSentry call(handle, __func__);
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  CVelkAdaptation& link = call.handle()->link();
  const HandleTrace& trace = call.handle()->trace();
  const VELK_MODEM_SRV protocol = link.GetProtocolType();
  if (protocol != VELK_MODEM_SRV{} && protocol != VELK_MODEM_SRV_TST) {
    trace.Warning().Print("%s(): bypass flow since the protocol type is not VELK_MODEM_SRV_TST",
                          __func__);
    return VELK_SUCCESS;
  }
  ModemConnection& connection = call.handle()->Get<ModemConnection>();
  if (link.IsMdFrameCommConnected() && !connection.waits_for_modem()) {
    trace.Error().Print("%s(): TST message format can only be set before connect!", __func__);
    return VELK_COMMUNICATION_ERROR;
  }
  const bool is_3g = format == VELK_TST_MSG_FORMAT_3G;
  const CVelkDbParser* const database = link.databases().GetPrimitiveDbParser();
  for (const char* const variant :
       {is_3g ? "tst_log_prim_header_struct_3g" : "tst_log_prim_header_struct_2g",
        is_3g ? "tst_sys_trace_header_struct_3g" : "tst_sys_trace_header_struct_2g"}) {
    if (call.handle()->members().ReplaceStructDef(database, variant, database) != 0) {
      trace.Error().Print("%s(): set TST message format failed", __func__);
      return VELK_FAILED;
    }
  }
  connection.tst_format = format;
  trace.Info().Print("%s(): set TST message format to %s mode!", __func__, is_3g ? "3G" : "2G");
  return VELK_SUCCESS;
}

VELK_RESULT VELK_QueryConnectionMedia_r(int handle, unsigned* is_usb, unsigned* com_port) {
  VELK_IO_CHANNEL_TYPE kind;
  VELK_COMPORT_INFO port;
  const VELK_RESULT result = VELK_QueryConnectionMedia_Ex_r(handle, &kind, &port);
  if (result != VELK_SUCCESS) return result;
  if (is_usb == nullptr || com_port == nullptr) return VELK_INVALID_ARGUMENTS;
  *is_usb = kind == VELK_IO_CHANNEL_USB;
  *com_port = static_cast<unsigned>(port.com_port);
  return VELK_SUCCESS;
}

VELK_RESULT VELK_QueryConnectionMedia_Ex_r(int handle, VELK_IO_CHANNEL_TYPE* kind,
                                           VELK_COMPORT_INFO* port) {
  const CVELKFunLogSentry call(handle, __func__);
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  const HandleTrace& trace = call.handle()->trace();
  if (kind == nullptr || port == nullptr) {
    trace.Error().Print("%s(): invalid arguments! , channelType(%p), port(%p)", __func__, kind,
                        port);
    return VELK_INVALID_ARGUMENTS;
  }
  return call.Run([&] {
    ModemConnection& connection = call.handle()->Get<ModemConnection>();
    *kind = connection.request().start.link.connection_kind;
    *port = connection.GetPort();
    trace.Info().Print("%s(): channelType: %d, port: %d", call.function(), *kind, port->com_port);
    return VELK_SUCCESS;
  });
}

VELK_RESULT VELK_QueryConnectionInfo_r(int handle, unsigned* protocol, unsigned* channel_type) {
  const CVELKFunLogSentry call(handle, __func__);
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  const HandleTrace& trace = call.handle()->trace();
  if (protocol == nullptr || channel_type == nullptr) {
    trace.Error().Print("%s(): invalid arguments! , protocol(%p), channel type(%p)", __func__,
                        protocol, channel_type);
    return VELK_INVALID_ARGUMENTS;
  }
  *protocol = call.handle()->link().GetProtocolType();
  *channel_type = call.handle()->link().GetChannelType();
  trace.Info().Print("%s(): protocol(0x%08X), channel type(0x%08X)", __func__, *protocol,
                     *channel_type);
  return VELK_SUCCESS;
}

VELK_RESULT VELK_GetReadBytes_r(int handle, uint32_t* bytes) {
  std::uint64_t all;
  const VELK_RESULT result = VELK_GetReadBytesEx_r(handle, bytes != nullptr ? &all : nullptr);
  if (result == VELK_SUCCESS) {
    *bytes = static_cast<std::uint32_t>(std::min<std::uint64_t>(all, UINT32_MAX));
  }
  return result;
}

VELK_RESULT VELK_GetReadBytesEx_r(int handle, uint64_t* bytes) {
  const CVELKFunLogSentry call(handle, __func__);
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  if (bytes == nullptr) {
    call.handle()->trace().Error().Print("%s(): invalid arguments! , read_bytes(0x0)", __func__);
    return VELK_INVALID_ARGUMENTS;
  }
  *bytes = call.handle()->link().GetReadBytes();
  return VELK_SUCCESS;
}

VELK_RESULT VELK_EnableLocalFrameCompression_r(int handle, bool enabled) {
  const CVELKFunLogSentry call(handle, __func__);
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  call.handle()->link().SetCompressionEnabled(enabled);
  return VELK_SUCCESS;
}
