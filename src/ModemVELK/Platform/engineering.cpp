// Requests that the caller builds itself, for commands that this library doesn't know.
#include <string_view>

#include "VelkHandle/exchange.h"
#include "VelkHandle/message_dump.h"
#include "velk/baseband.h"

namespace {

// Every confirm that repeats the token is the caller's, whatever its operation code.
Message MessageOf(const VELK_Engineering_Request_Struct_t* req) {
  if (req == nullptr) return {};
  return {.request = static_cast<std::uint16_t>(req->req_id),
          .confirm = static_cast<std::uint16_t>(req->cnf_id),
          .operation = ConfirmKey::kAnyOperation,
          .peer_too_long = VELK_PEER_BUFFER_EXCEEDED};
}

std::string_view Bytes(const char* data, std::int32_t length) {
  return data != nullptr && length > 0 ? std::string_view(data, length) : std::string_view();
}

Exchange& PutRequest(Exchange& exchange, const VELK_Engineering_Request_Struct_t* req) {
  if (req == nullptr) return exchange.Require(false, "invalid argument: req(0x0)");
  exchange.trace().Info().Print(
      "%s: Req ID(%d), Cnf ID(%d), CmdType(%d), Local(%p), Local Length(%d), Peer(%p), "
      "Peer Length(%d)",
      exchange.function(), req->req_id, req->cnf_id, req->cmd_type, req->local, req->local_length,
      req->peer, req->peer_length);
  return exchange.PutMessage(Bytes(req->local, req->local_length),
                             Bytes(req->peer, req->peer_length));
}

// The dispatcher has shown the message itself in the trace, but not the data after it.
void EngineeringCallbackFunction(const HandleTrace& trace, const Confirm& confirm,
                                 const VELK_Engineering_Confirm_Struct_t& cnf) {
  if (const auto line = trace.Info(); line && !confirm.peer.empty()) {
    line.Print("%s: pdu[%zu]:\n%s", __func__, confirm.peer.size(),
               MessageDump(kModem, confirm.key.id, confirm.peer).c_str());
  }
  if (cnf.local != nullptr && cnf.local_size > 0) confirm.local.copy(cnf.local, cnf.local_size);
  if (cnf.peer != nullptr && cnf.peer_size > 0) confirm.peer.copy(cnf.peer, cnf.peer_size);
}

}  // namespace

VELK_RESULT VELK_EngineeringFunctionNonBlocking_r(int handle,
                                                  const VELK_Engineering_Request_Struct_t* req,
                                                  VELK_EngineeringCallback callback, void* user,
                                                  int16_t* token) {
  Exchange exchange(handle, __func__, MessageOf(req));
  if (PutRequest(exchange, req) != VELK_SUCCESS || callback == nullptr) {
    return exchange.Post(nullptr, token);
  }
  const auto deliver = [=, type = static_cast<std::uint32_t>(req->cmd_type)](const Answer& answer) {
    const auto& [key, answered, local, peer] = answer.confirm();
    callback(handle, key.id, type, answered, local.data(), static_cast<int>(local.size()),
             peer.empty() ? nullptr : peer.data(), static_cast<int>(peer.size()), user);
  };
  return exchange.Post(deliver, token, cb_map::kUnlimited);
}

VELK_RESULT VELK_EngineeringFunction_r(int handle, unsigned ms_timeout,
                                       const VELK_Engineering_Request_Struct_t* req,
                                       VELK_Engineering_Confirm_Struct_t* cnf) {
  Exchange exchange(handle, __func__, MessageOf(req));
  return PutRequest(exchange, req)
      .Require(cnf != nullptr, "invalid argument: cnf(0x0)")
      .Wait(Effective(ms_timeout))
      .Then([&] {
        EngineeringCallbackFunction(exchange.trace(), exchange.answer().confirm(), *cnf);
        return VELK_SUCCESS;
      });
}
