#include "VelkHandle/confirm_dispatcher.h"

#include <utility>

#include "CommonUtility/Portable/text.h"
#include "System/text.h"
#include "Utilities/Records/member_copy.h"
#include "VelkHandle/message_dump.h"
#include "VelkHandle/mipc_service.h"
#include "VelkHandle/velk_handle.h"

void ConfirmDispatcher::Internal_psCB(const PrimitiveMessage& message) {
  const HandleTrace& trace = handle_.trace();
  const auto line = trace.Info();
  line.Print("%s(): <<<---- Confirm ------- ", __func__);

  const CVelkPrimitive* const layout = processor_.layout(handle_);
  std::uint16_t id;
  std::int16_t token;
  if (layout == nullptr || !layout->ReadFtHeader(message.local, &id, &token)) {
    trace.Error().Print("%s(): primitive error!, local_param(%p), local_len(%zu).", __func__,
                        static_cast<const void*>(message.local.data()), message.local.size());
    ReportError(VELK_CNF_UNKNOWN_PRIMITIVE);
    return;
  }
  if (line) TraceBytes(message, id, token);
  if (token < 0 &&
      processor_.side == LinkSide::kModem) {  // for a logging tool that works on the same link
    line.Print("<<< Confirm End::PASTA relay message (token=%d, id=%u) ", token, id);
    return;
  }
  if (handle_.timer().running() && !handle_.timer().Received(token)) {
    trace.Warning().Print(
        "Confirm(token=%d): %s(%u): timer: receive weird confirm, token(%u) can not be find in "
        "time_map(size:%zu)",
        token, processor_.message_name(id), id, token, handle_.timer().GetTimes().size());
  }
  Confirm confirm{{id, ConfirmKey::kAnyOperation},
                  token,
                  std::string(message.local),
                  std::string(message.peer)};
  if (const auto pending = handle_.confirms().Get_cb(confirm.key, token)) {
    line.Print("Engineering_Cnf(token=%d): %s(%u): callback OK.", token,
               processor_.message_name(id), id);
    pending->Complete(std::move(confirm));
    line.Print("<<< Confirm End::Got engineering confirm ");
    return;
  }
  CheckCallBackError(Deliver(std::move(confirm)), token, id);
  line.Print("<<< Confirm End. ");
}

void ConfirmDispatcher::TraceBytes(const PrimitiveMessage& message, std::uint16_t id,
                                   std::int16_t token) const {
  const bool is_file = id != 0 && id == processor_.file_confirm;
  const auto line = is_file ? handle_.trace().Verbose() : handle_.trace().Info();
  if (!line) return;
  const bool is_secret = handle_.confirms().IsSecret(token);
  const auto print = [&](const char* part, std::string_view bytes, bool is_hidden) {
    line.Print("Internal_psCB(): pMsg->%s[%zu]:\n%s", part, bytes.size(),
               MessageDump(processor_, id, bytes, is_hidden).c_str());
  };
  print("local_param", message.local, is_secret);
  if (processor_.traces_data && !message.peer.empty()) {
    print("peer_msg", message.peer, is_secret || is_file);
  }
}

VELK_CNF_ERR_CODE ConfirmDispatcher::Deliver(Confirm confirm) {
  const std::uint16_t id = confirm.key.id;
  const ConfirmRoute* const route = processor_.routes().Find(id);
  if (route == nullptr) return processor_.without_route;
  const CVelkPrimitive& layout = *processor_.layout(handle_);
  if (confirm.local.size() < route->shortest) {
    // The target's own database may know a shorter message.
    const int size = SizeOfStruct(layout.database(), processor_.message_name(id));
    if (size < 0 || std::cmp_less(confirm.local.size(), size)) return VELK_CNF_CB_PARAM_INVALID;
  }
  if (route->whole_peer && !confirm.peer.empty() &&
      confirm.peer.size() < layout.peer_header_length()) {
    return VELK_CNF_DECODE_PEER_FAIL;
  }
  if (route->receive != nullptr) return route->receive(handle_, confirm);
  confirm.key.operation = 0;
  if (route->operation != nullptr) {
    const NumberField operation(layout.database(), processor_.message_name(id), route->operation);
    if (!operation.known() || operation.end() > confirm.local.size()) {
      return VELK_CNF_CB_PARAM_INVALID;
    }
    confirm.key.operation = static_cast<std::uint32_t>(operation.Read(confirm.local.data()));
  }
  const auto pending = handle_.confirms().Get_cb(confirm.key, confirm.token);
  TraceSearch(*route, confirm, pending.get());
  if (pending == nullptr) return VELK_CNF_CB_NOT_FOUND;
  pending->Complete(std::move(confirm));
  return VELK_CNF_OK;
}

void ConfirmDispatcher::TraceSearch(const ConfirmRoute& route, const Confirm& confirm,
                                    const void* found) const {
  const auto [id, operation] = confirm.key;
  const auto line = found != nullptr ? handle_.trace().Info() : handle_.trace().Error();
  const char* const operation_name = line ? processor_.operation_name(id, operation) : nullptr;
  if (operation_name == nullptr) return;
  const char* const name = processor_.message_name(id);
  if (found != nullptr) {
    line.Print("token(%d): cb_map::Get_cb(): %s(%u)->%s(%u), cb(%p)", confirm.token, name, id,
               operation_name, operation, found);
    line.Print("%s(token=%d): callback OK.", route.handler, confirm.token);
  } else {
    line.Print("token(%d): cb_map::Get_cb(): %s(%u)->%s(%u): callback not found!", confirm.token,
               name, id, operation_name, operation);
  }
}

void ConfirmDispatcher::CheckCallBackError(VELK_CNF_ERR_CODE code, std::int16_t token,
                                           std::uint16_t id) {
  const HandleTrace& trace = handle_.trace();
  const char* const name = processor_.message_name(id);
  switch (code) {
    case VELK_CNF_OK:
      trace.Info().Print("Confirm: psCB(token=%d): %s(%u): OK.", token, name, id);
      return;
    case VELK_CNF_CB_NOT_FOUND:
      trace.Error().Print("Confirm: psCB(token=%d): %s(%u): callback not found!", token, name, id);
      break;
    case VELK_CNF_CB_PARAM_INVALID:
      trace.Error().Print(
          "Confirm: psCB(token=%d): %s(%u): parameter of callback function is invalid!", token,
          name, id);
      break;
    case VELK_CNF_DECODE_PEER_FAIL:
      trace.Error().Print("Confirm: psCB(token=%d): %s(%u): decode peer msg fail!", token, name,
                          id);
      break;
    default:
      trace.Error().Print("Confirm: psCB(token=%d): UNKNOWN_PRIMITIVE(%u): not such primitive id!",
                          token, id);
      code = VELK_CNF_UNKNOWN_PRIMITIVE;
  }
  ReportError(code);
}

// The tool's callbacks are looked up when their turn comes: it may have replaced them by then, and
// freed what the earlier ones work with.
void ConfirmDispatcher::ReportError(VELK_CNF_ERR_CODE code) {
  if (handle_.callbacks().confirm_error == nullptr) return;
  handle_.link().callbacks().PostUnlessBehind(0, [this, code] {
    const VELK_ConfirmErrorCallback callback = handle_.callbacks().confirm_error;
    if (callback != nullptr) callback(code);
  });
}

void ConfirmDispatcher::Internal_sysCB(const std::string& text) {
  std::string stripped = text;
  PortableTrimLeadingControl(PortableTrimTrailingControl(stripped));
  handle_.trace().System().Print("Confirm: sysCB(): \"%s\".", stripped.c_str());
  if (handle_.sys_trace_callback().function == nullptr) return;
  const auto tell = [this](const std::string& line) {
    const SysTraceCallback callback = handle_.sys_trace_callback();
    if (callback.function != nullptr) callback.function(line.c_str(), callback.argument);
  };
  handle_.link().callbacks().PostUnlessBehind(
      text.size(), [=] { tell(text); },
      [=](std::size_t lost) {
        tell(sys::Format("%zu lines lost: the callback is too slow\n", lost));
      });
}

void ConfirmDispatcher::OnMipcMessage(std::string_view frame) {
  InternalMipcCommandCallBack(handle_, frame);
}
