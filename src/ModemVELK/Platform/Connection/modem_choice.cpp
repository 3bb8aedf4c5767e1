// Which of a target's modems, and which software of it, a handle works with.
#include "ModemVELK/Platform/Connection/modem_choice.h"

#include "ModemVELK/Platform/Connection/alive_loop.h"
#include "ModemVELK/Platform/Connection/database_key.h"
#include "ModemVELK/Platform/Connection/modem_databases.h"
#include "ModemVELK/Platform/Connection/platform_capability.h"
#include "ModemVELK/Platform/Connection/target_versions.h"
#include "ModemVELK/Platform/Connection/version.h"
#include "VelkHandle/fun_log_sentry.h"
#include "VelkHandle/handle_table.h"
#include "velk/log.h"
#include "velk/modem_link.h"

namespace {

// These functions also serve a handle that nobody occupies: it has one modem with one software.
template <class Body>
VELK_RESULT WithSlot(int index, const char* function, Body body) {
  const CVELKFunLogSentry call(index, function, CVELKFunLogSentry::kAnySlot);
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  return call.Run([&] { return body(call, *call.handle()); });
}

struct ModemHandover {
  std::uint32_t timeout_ms;
  unsigned modem;
  VELK_MODEM_SRV protocol;
  VELK_MODEM_CH channel_type;
  const VELK_MODE_TRACE_PARA_T* mode_trace;
  const VELK_COMM_TRACE_PARA_T* port_trace;
};

// Connects the handle to another of its target's modems, or over another protocol, by the port that
// it has and at its present baud rate.
VELK_RESULT ModemConnectionHandover(const CVELKFunLogSentry& call,
                                    const HandleSession::Claim& claim,
                                    const ModemHandover& handover) {
  VELK_HANDLE& handle = *call.handle();
  HandleSession& session = handle.session();
  ModemConnection& connection = handle.Get<ModemConnection>();
  PlatformCapability& capability = handle.Get<PlatformCapability>();
  VELK_RESULT result = claim.Run([&] {
    return session.DisconnectVelkComm() == VELK_SUCCESS ? VELK_SUCCESS : VELK_COMMUNICATION_ERROR;
  });
  if (result == VELK_SUCCESS) result = capability.QueryPlatformMdCapability();
  if (result != VELK_SUCCESS) return result;

  ModemConnectRequest request = connection.request();
  request.timeout_ms = handover.timeout_ms;
  request.start.escape = false;
  SetProtocol(handle.trace(), handover.protocol, handover.channel_type, &request.start.link);
  SetTraces(handover.mode_trace, handover.port_trace, &request.start.link);
  const LinkDatabases& databases = handle.link().databases();
  result = claim.Run([&] {
    const bool is_other = handover.modem != databases.GetActiveMdIndex();
    if (const VELK_RESULT refusal = capability.SetPlatformInfoByIndex(
            handover.modem, databases.GetMdTypeIndex(handover.modem), handover.protocol,
            handover.channel_type)) {
      return refusal;
    }
    // It may want a key when the one before didn't, and has its own.
    if (is_other) handle.Get<DatabaseKey>().InternalClearVelkAuthenticationContext();
    // A request of another thread may have opened the old connection again.
    if (handle.link().IsMdFrameCommConnected()) session.DisconnectVelkComm();
    connection.SetRequest(request);
    return session.VELK_COMM_Start(request.start);
  });
  if (result != VELK_SUCCESS) {
    handle.trace().Error().Print("%s: VELK_COMM_StartEx_r (%s)", __func__,
                                 VELK_GetErrorString(result));
    return result;
  }
  if (handover.protocol == VELK_MODEM_SRV_ETS) return VELK_SUCCESS;  // it has no sign of life
  BootWait wait(call, claim, request, nullptr);
  result = VELK_InternalInitCOMPort_r(&wait);
  return result == VELK_SUCCESS ? CheckAlive(&wait, nullptr) : result;
}

// `has_begun` learns whether the tool, if it has a part in this, has let the target switch.
VELK_RESULT SwitchModem(const CVELKFunLogSentry& call, VELK_HANDLE& handle,
                        const ModemHandover& handover, bool* has_begun) {
  const HandleSession::Claim claim(handle.session());
  const HandleTrace& trace = handle.trace();
  const char* const function = call.function();
  const unsigned modem = handover.modem;
  trace.Info().Print("%s(): timeout(%u), md_index(%u)", function, handover.timeout_ms, modem);
  const VELK_MD_Query_Result_T capability = handle.Get<PlatformCapability>().Get();
  if (!capability.multi_talk) {
    trace.Error().Print("%s(): multi_talk(0)", function);
    return VELK_NOT_IMPLEMENTED;
  }
  if (modem >= LinkDatabases::kModems) {
    trace.Error().Print("%s(): md_index(%u) > %u", function, modem, capability.number_of_md);
    return VELK_INVALID_ARGUMENTS;
  }
  const ToolCallbacks callbacks = handle.callbacks();
  if (callbacks.m_MdSwitch_CB != nullptr) {
    trace.Info().Print("%s(): [Custom] Switching to MD index(%u)", function, modem);
    const int status = callbacks.m_MdSwitch_CB(callbacks.m_MdSwitch_CB_ARg);
    trace.Info().Print("%s(): [Custom] Switch to MD index(%u) %s: status(%d)", function, modem,
                       status == 0 ? "OK" : "failed", status);
    if (status != 0) return VELK_FAILED;
  }
  *has_begun = true;
  const VELK_RESULT result = ModemConnectionHandover(call, claim, handover);
  if (result != VELK_SUCCESS) {
    trace.Error().Print("%s: ModemConnectionHandover failed %d", function, result);
  }
  return result;
}

VELK_RESULT CheckModemChoice(VELK_HANDLE& handle, const char* function, unsigned modem,
                             unsigned modem_type) {
  const HandleTrace& trace = handle.trace();
  const VELK_MD_Query_Result_T capability = handle.Get<PlatformCapability>().Get();
  if (!capability.multi_mdtype && !capability.multi_md_capability_support) {
    trace.Error().Print("%s(): multi_mdtype(0) multi_md_capability_support(0)", function);
  } else if (modem >= LinkDatabases::kModems) {
    trace.Error().Print("%s(): md_index(%u) > number_of_md(%u) || md_index(%u) > %u", function,
                        modem, capability.number_of_md, modem, LinkDatabases::kModems - 1);
  } else if (modem_type > capability.number_of_mdSwImg ||
             modem_type >= LinkDatabases::kModemTypes) {
    trace.Error().Print("%s(): mdtype_index(%u) > number_of_mdSwImg(%u) || mdtype_index(%u) > %u",
                        function, modem_type, capability.number_of_mdSwImg, modem_type,
                        LinkDatabases::kModemTypes - 1);
  } else {
    trace.Info().Print("%s(): md_index(%u), mdtype_index(%u)", function, modem, modem_type);
    return VELK_SUCCESS;
  }
  return VELK_INVALID_ARGUMENTS;
}

// Has the tool start that software on the modem in operation, for the time of the question.
VELK_RESULT GetVersionsOfType(VELK_HANDLE& handle, unsigned modem_type, bool with_flavor) {
  LinkDatabases& databases = handle.link().databases();
  const auto switch_type = [&](unsigned other) {
    handle.Get<PlatformCapability>().SwitchModemType(databases.GetActiveMdIndex(), other);
    databases.SetActiveMdTypeIndex(other);  // where the answer is kept
  };
  const unsigned entry_type = databases.GetActiveMdTypeIndex();
  if (entry_type != modem_type) switch_type(modem_type);
  const VELK_RESULT result = GetActiveTargetVersionInfo(handle, with_flavor);
  if (entry_type != modem_type) switch_type(entry_type);
  return result;
}

}  // namespace

VELK_RESULT GetTargetVersionInfo_Ex(VELK_HANDLE& handle, unsigned modem, unsigned modem_type,
                                    bool with_flavor) {
  const HandleTrace& trace = handle.trace();
  trace.Info().Print("%s(): md_index(%u), mdtype_index(%u)", __func__, modem, modem_type);
  if (modem >= LinkDatabases::kModems) {
    trace.Error().Print("%s(): md_index(%u) >= VELK_MAX_MULTI_TALK_MD_NUM", __func__, modem);
    return VELK_INVALID_ARGUMENTS;
  }
  if (modem_type >= LinkDatabases::kModemTypes) {
    trace.Error().Print("%s(): mdtype_index(%u) >= VELK_MAX_MULTI_MD_TYPE_NUM", __func__,
                        modem_type);
    return VELK_INVALID_ARGUMENTS;
  }
  if (handle.Get<TargetVersions>().Get(modem, modem_type).IsKnown(with_flavor)) {
    trace.Info().Print("%s() use cached result", __func__);
    return VELK_SUCCESS;
  }
  const VELK_MD_Query_Result_T capability = handle.Get<PlatformCapability>().Get();
  const unsigned entry_modem = handle.link().databases().GetActiveMdIndex();
  const bool switches_modem = capability.md_switch_required && entry_modem != modem;
  const bool switches_type =
      capability.multi_mdtype && (switches_modem || !capability.md_switch_required);
  // Over the protocol that the connection has.
  const CVelkAdaptationConnectParam link = handle.Get<ModemConnection>().request().start.link;
  bool has_switched = false;
  const auto switch_to = [&](unsigned other, std::uint32_t timeout_ms) {
    return WithSlot(handle.index(), "VELK_SwitchCurrentModem_r",
                    [&](const CVELKFunLogSentry& call, VELK_HANDLE& slot) {
                      return SwitchModem(
                          call, slot,
                          {timeout_ms, other, link.protocol, link.channel_type, nullptr, nullptr},
                          &has_switched);
                    });
  };
  VELK_RESULT result = switches_modem ? switch_to(modem, 5000) : VELK_SUCCESS;
  if (result == VELK_SUCCESS) {
    result = switches_type ? GetVersionsOfType(handle, modem_type, with_flavor)
                           : GetActiveTargetVersionInfo(handle, with_flavor);
  }
  if (!has_switched) return result;
  const VELK_RESULT back = switch_to(entry_modem, 1000);
  return result != VELK_SUCCESS ? result : back;
}

VELK_RESULT CheckDbVersion(VELK_HANDLE& handle, unsigned modem, unsigned modem_type) {
  return InternalCheckDbVersion_Ex(handle, modem, modem_type, [&] {
    return GetTargetVersionInfo_Ex(handle, modem, modem_type, /*with_flavor=*/true);
  });
}

VELK_RESULT VELK_SwitchCurrentModem_r(int handle, unsigned ms_timeout, unsigned md_index) {
  return VELK_SwitchCurrentModemEx_r(handle, ms_timeout, md_index, VELK_MODEM_SRV_TST,
                                     VELK_MODEM_CH_NATIVE, nullptr, nullptr);
}

VELK_RESULT VELK_SwitchCurrentModemEx_r(int handle, unsigned ms_timeout, unsigned md_index,
                                        VELK_MODEM_SRV protocol, VELK_MODEM_CH channel_type,
                                        const VELK_MODE_TRACE_PARA_T* mode_trace,
                                        const VELK_COMM_TRACE_PARA_T* port_trace) {
  return WithSlot(handle, __func__, [&](const CVELKFunLogSentry& call, VELK_HANDLE& slot) {
    bool has_begun = false;
    return SwitchModem(call, slot,
                       {ms_timeout, md_index, protocol, channel_type, mode_trace, port_trace},
                       &has_begun);
  });
}

VELK_RESULT VELK_QueryCurrentModem_r(int handle, unsigned* md_index) {
  return VELK_QueryCurrentModemEx_r(handle, md_index, nullptr, nullptr);
}

VELK_RESULT VELK_QueryCurrentModemEx_r(int handle, unsigned* md_index, unsigned* /*unused1*/,
                                       unsigned* /*unused2*/) {
  return WithSlot(handle, __func__, [&](const CVELKFunLogSentry& call, VELK_HANDLE& slot) {
    if (md_index == nullptr) {
      slot.trace().Error().Print("%s(): md_index(0x0) == NULL", call.function());
      return VELK_INVALID_ARGUMENTS;
    }
    *md_index = slot.link().databases().GetActiveMdIndex();
    slot.trace().Info().Print("%s(): md_index(%p)->(%u)", call.function(), md_index, *md_index);
    return VELK_SUCCESS;
  });
}

VELK_RESULT VELK_SetInfo4SwitchModemType_r(int handle, unsigned md_index, unsigned mdtype_index,
                                           unsigned /*unused*/) {
  return WithSlot(handle, __func__, [&](const CVELKFunLogSentry& call, VELK_HANDLE& slot) {
    const VELK_RESULT result = CheckModemChoice(slot, call.function(), md_index, mdtype_index);
    if (result != VELK_SUCCESS) return result;
    slot.link().databases().SetActiveMdIndex(md_index);
    slot.link().databases().SetActiveMdTypeIndex(mdtype_index);
    return VELK_SUCCESS;
  });
}

VELK_RESULT VELK_GetInfo4SwitchModemType_r(int handle, unsigned /*unused*/, unsigned* md_index,
                                           unsigned* mdtype_index) {
  return WithSlot(handle, __func__, [&](const CVELKFunLogSentry& /*call*/, VELK_HANDLE& slot) {
    if (md_index == nullptr || mdtype_index == nullptr) return VELK_INVALID_ARGUMENTS;
    const LinkDatabases& databases = slot.link().databases();
    *md_index = databases.GetActiveMdIndex();
    *mdtype_index = databases.GetMdTypeIndex(*md_index);
    return VELK_SUCCESS;
  });
}
