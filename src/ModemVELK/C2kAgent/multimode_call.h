// A multi-mode CDMA2000 command. Each Ask is an exchange of FT_CRF_TEST_REQ, so calls of one handle
// run side by side. An answer that is too short is copied as far as it goes.
#pragma once

#include "ModemVELK/C2kAgent/c2k_call.h"
#include "messages/c2k/multimode.h"
#include "velk/c2k_multimode.h"

namespace c2k::multimode {

class MultiModeCall final : public C2kCall {
 public:
  MultiModeCall(int handle, const char* function, std::uint32_t ms_timeout,
                const Here& here = Here::current())
      : C2kCall(handle, function, ms_timeout, here) {}

  // Tells the caller's pointers and needs them, and shows the request.
  template <class Request>
  C2kCall& From(const Request* req) {
    return Tell("req(0x%08lX)", AddressOf(req)).Need(req != nullptr).Show("req->", req);
  }
  template <class Request>
  C2kCall& From(const Request* req, const void* cnf) {
    return Tell("req(0x%08lX), cnf(0x%08lX)", AddressOf(req), AddressOf(cnf))
        .Need(req != nullptr && cnf != nullptr)
        .Show("req->", req);
  }
  C2kCall& Into(const void* cnf) {
    return Tell("cnf(0x%08lX)", AddressOf(cnf)).Need(cnf != nullptr);
  }

  // All of a command whose records travel as the caller lays them out.
  template <class Request>
  C2kCall& Pass(CommandId id, const Request* req) {
    return From(req).Ask(id, {req, sizeof *req});
  }
  template <class Request, class Confirm>
  C2kCall& Pass(CommandId id, const Request* req, Confirm* cnf) {
    From(req, cnf).Ask(id, {req, sizeof *req}, cnf);
    if constexpr (std::is_class_v<Confirm>) Show("cnf->", cnf);
    return *this;
  }

 private:
  VELK_RESULT Transact(std::uint16_t id, Bytes request, Room answer) override;
};

}  // namespace c2k::multimode
