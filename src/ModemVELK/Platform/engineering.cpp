// Requests that the caller builds itself, for commands that this library doesn't know.
#include <algorithm>
#include <string>
#include <string_view>

#include "VelkHandle/exchange.h"
#include "velk/baseband.h"

namespace {

// Every confirm that repeats the token is the caller's, whatever its operation code.
Message MessageOf(const VELK_Engineering_Request_Struct_t& request) {
  return {static_cast<std::uint16_t>(request.req_id), static_cast<std::uint16_t>(request.cnf_id),
          ConfirmKey::kAnyOperation};
}

std::string_view Bytes(const char* data, std::int32_t length) {
  return data != nullptr && length > 0 ? std::string_view(data, length) : std::string_view();
}

Exchange& PutRequest(Exchange& exchange, const VELK_Engineering_Request_Struct_t& request) {
  return exchange.PutMessage(Bytes(request.local, request.local_length),
                             Bytes(request.peer, request.peer_length));
}

void Copy(const std::string& bytes, char* buffer, std::int32_t size) {
  if (buffer != nullptr && size > 0) bytes.copy(buffer, size);
}

}  // namespace

VELK_RESULT VELK_EngineeringFunctionNonBlocking_r(int handle,
                                                  const VELK_Engineering_Request_Struct_t* req,
                                                  VELK_EngineeringCallback callback, void* user,
                                                  int16_t* token) {
  const VELK_Engineering_Request_Struct_t request =
      req != nullptr ? *req : VELK_Engineering_Request_Struct_t{};
  Exchange exchange(handle, __func__, MessageOf(request));
  const auto deliver = [=,
                        type = static_cast<std::uint32_t>(request.cmd_type)](const Answer& answer) {
    const auto& [key, answered, local, peer] = answer.confirm();
    callback(handle, key.id, type, answered, local.data(), static_cast<int>(local.size()),
             peer.data(), static_cast<int>(peer.size()), user);
  };
  PutRequest(exchange, request);
  return callback != nullptr ? exchange.Post(deliver, token, cb_map::kUnlimited)
                             : exchange.Post(nullptr, token);
}

VELK_RESULT VELK_EngineeringFunction_r(int handle, unsigned ms_timeout,
                                       const VELK_Engineering_Request_Struct_t* req,
                                       VELK_Engineering_Confirm_Struct_t* cnf) {
  const VELK_Engineering_Request_Struct_t request =
      req != nullptr ? *req : VELK_Engineering_Request_Struct_t{};
  Exchange exchange(handle, __func__, MessageOf(request));
  return PutRequest(exchange.Need(cnf), request).Wait(Effective(ms_timeout)).Step([&] {
    Copy(exchange.answer().confirm().local, cnf->local, cnf->local_size);
    Copy(exchange.answer().confirm().peer, cnf->peer, cnf->peer_size);
    return VELK_SUCCESS;
  });
}
