// Which of a target's modems, and which software of it, a handle works with.
#include "ModemVELK/Platform/alive_loop.h"
#include "ModemVELK/Platform/platform_capability.h"
#include "VelkHandle/fun_log_sentry.h"
#include "velk/modem_link.h"

VELK_RESULT VELK_SwitchCurrentModem_r(int handle, unsigned ms_timeout, unsigned md_index) {
  return VELK_SwitchCurrentModemEx_r(handle, ms_timeout, md_index, VELK_MODEM_SRV_TST,
                                     VELK_MODEM_CH_NATIVE, nullptr, nullptr);
}

VELK_RESULT VELK_SwitchCurrentModemEx_r(int handle, unsigned ms_timeout, unsigned md_index,
                                        VELK_MODEM_SRV protocol, VELK_MODEM_CH channel_type,
                                        const VELK_MODE_TRACE_PARA_T* mode_trace,
                                        const VELK_COMM_TRACE_PARA_T* port_trace) {
  const CVELKFunLogSentry call(handle, __func__);
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  const HandleTrace& trace = call.handle()->trace();
  trace.Info().Print("%s(): timeout(%u), md_index(%u)", __func__, ms_timeout, md_index);
  const VELK_MD_Query_Result_T capability = call.handle()->Get<PlatformCapability>().Get();
  if (!capability.multi_talk) {
    trace.Error().Print("%s(): multi_talk(0)", __func__);
    return VELK_NOT_IMPLEMENTED;
  }
  if (md_index >= LinkDatabases::kModems) {
    trace.Error().Print("%s(): md_index(%u) > %u", __func__, md_index, capability.number_of_md);
    return VELK_INVALID_ARGUMENTS;
  }
  const ToolCallbacks callbacks = call.handle()->callbacks();
  if (callbacks.m_MdSwitch_CB != nullptr) {
    const int status = callbacks.m_MdSwitch_CB(callbacks.m_MdSwitch_CB_ARg);
    trace.Info().Print("%s(): [Custom] Switch to MD index(%u): status(%d)", __func__, md_index,
                       status);
    if (status != 0) return VELK_FAILED;
  }
  const ModemHandover handover{ms_timeout,   md_index,   protocol,
                               channel_type, mode_trace, port_trace};
  const VELK_RESULT result = call.Run([&] { return ModemConnectionHandover(call, handover); });
  if (result != VELK_SUCCESS) {
    trace.Error().Print("%s: ModemConnectionHandover failed %d", __func__, result);
  }
  return result;
}

VELK_RESULT VELK_QueryCurrentModem_r(int handle, unsigned* md_index) {
  return VELK_QueryCurrentModemEx_r(handle, md_index, nullptr, nullptr);
}

VELK_RESULT VELK_QueryCurrentModemEx_r(int handle, unsigned* md_index, unsigned* /*unused1*/,
                                       unsigned* /*unused2*/) {
  const CVELKFunLogSentry call(handle, __func__);
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  if (md_index == nullptr) return VELK_INVALID_ARGUMENTS;
  *md_index = call.handle()->link().databases().GetActiveMdIndex();
  return VELK_SUCCESS;
}

VELK_RESULT VELK_SetInfo4SwitchModemType_r(int handle, unsigned md_index, unsigned mdtype_index,
                                           unsigned /*unused*/) {
  const CVELKFunLogSentry call(handle, __func__);
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  const VELK_MD_Query_Result_T capability = call.handle()->Get<PlatformCapability>().Get();
  const bool has_types = capability.multi_mdtype || capability.multi_md_capability_support;
  if (!has_types || md_index >= LinkDatabases::kModems ||
      mdtype_index >= LinkDatabases::kModemTypes || mdtype_index > capability.number_of_mdSwImg) {
    call.handle()->trace().Error().Print(
        "%s(): md_index(%u), mdtype_index(%u), number_of_mdSwImg(%u), multi_mdtype(%u), "
        "multi_md_capability_support(%u)",
        __func__, md_index, mdtype_index, capability.number_of_mdSwImg, capability.multi_mdtype,
        capability.multi_md_capability_support);
    return VELK_INVALID_ARGUMENTS;
  }
  LinkDatabases& databases = call.handle()->link().databases();
  databases.SetActiveMdIndex(md_index);
  databases.SetActiveMdTypeIndex(mdtype_index);
  return VELK_SUCCESS;
}

VELK_RESULT VELK_GetInfo4SwitchModemType_r(int handle, unsigned /*unused*/, unsigned* md_index,
                                           unsigned* mdtype_index) {
  const CVELKFunLogSentry call(handle, __func__);
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  if (md_index == nullptr || mdtype_index == nullptr) return VELK_INVALID_ARGUMENTS;
  const LinkDatabases& databases = call.handle()->link().databases();
  *md_index = databases.GetActiveMdIndex();
  *mdtype_index = databases.GetMdTypeIndex(*md_index);
  return VELK_SUCCESS;
}
