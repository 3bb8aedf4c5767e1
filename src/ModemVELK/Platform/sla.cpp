// Authentication of the host: a modem may test nobody who can't answer its challenge. The answer
// comes from a library that the user installs, "SLA_Challenge".
#include <cstring>

#include "System/system.h"
#include "VelkHandle/exchange.h"
#include "VelkHandle/velk_handle.h"
#include "messages/modem/access.h"
#include "messages/modem/codes/message_ids.h"
#include "velk/baseband.h"
#include "velk/log.h"

namespace {

constexpr Message kGetStatus{modem_id::FT_GET_SLA_STATUS_REQ, modem_id::FT_GET_SLA_STATUS_CNF};
constexpr Message kGetChallenge{modem_id::FT_GET_SLA_PARA_REQ, modem_id::FT_GET_SLA_PARA_CNF};
constexpr Message kCheckVersion{modem_id::FT_CHECK_SLA_VER_REQ, modem_id::FT_CHECK_SLA_VER_CNF};

constexpr ConfirmRoute kRoutes[] = {
    {modem_id::FT_GET_SLA_STATUS_CNF, "FtTaskGetSlaStatus_Cnf", nullptr,
     sizeof(modem::FT_GET_SLA_STATUS_CNF)},
    {modem_id::FT_GET_SLA_PARA_CNF, "FtTaskGetSlaPara_Cnf", nullptr,
     sizeof(modem::FT_GET_SLA_PARA_CNF)},
    {modem_id::FT_VERIFY_SLA_RND_CNF, "FtTaskVerifySlaRnd_Cnf", nullptr,
     sizeof(modem::FT_VERIFY_SLA_RND_CNF)},
    {modem_id::FT_CHECK_SLA_VER_CNF, "FtTaskCheckSlaVer_Cnf", nullptr,
     sizeof(modem::FT_CHECK_SLA_VER_CNF)},
    {modem_id::FT_VERIFY_SLA_CUSTOM_CNF, "FtTaskVerifySlaRnd_Cnf", nullptr,
     sizeof(modem::FT_VERIFY_SLA_CUSTOM_CNF)},
};

constexpr SupportRow kSupport[] = {{"VELK_GetSlaStatus", modem_id::FT_GET_SLA_STATUS_REQ},
                                   {"VELK_VerifySla", modem_id::FT_GET_SLA_PARA_REQ}};

// The modem's challenge.
struct SlaPara_Cnf {
  std::uint8_t rand_num[16];
  std::uint32_t rand_num_len;
  std::uint8_t cust_para[256];
};

// The host's answer.
struct Response {
  std::uint8_t encrypted[3072];
  std::uint32_t length;
};

// What the library may be asked for. All its functions return 0 for success. The first one makes
// the response in memory of its own, which the second one takes back.
struct Method {
  const char* challenge;
  const char* end;
  std::uint32_t longest;
  Message verify;
};
constexpr Method kMethods[] = {
    {"MD_SLA_Challenge",
     "MD_SLA_Challenge_END",
     256,
     {modem_id::FT_VERIFY_SLA_RND_REQ, modem_id::FT_VERIFY_SLA_RND_CNF}},
    {"MD_SLA_Challenge_Custom",
     "MD_SLA_Challenge_Custom_END",
     sizeof Response::encrypted,
     {modem_id::FT_VERIFY_SLA_CUSTOM_REQ, modem_id::FT_VERIFY_SLA_CUSTOM_CNF}},
};

using GetVersionFunction = int(std::uint32_t*, std::uint32_t*, std::uint32_t*, std::uint32_t*);
using GetMethodFunction = int();
using ChallengeFunction = int(std::uint8_t* cust_para, std::uint8_t* rand_num,
                              std::uint32_t rand_num_len, std::uint8_t** response,
                              std::uint32_t* length);
using EndFunction = int(std::uint8_t* cust_para, std::uint8_t* response);

// The result of a step, ours or the library's; the trace tells when it failed.
template <class Result>
Result Traced(const CVELKFunLogSentry& call, const char* step, Result result) {
  if (result != 0) {
    call.handle()->trace().Error().Print("%s: %s() failed!, Err(%d).", call.function(), step,
                                         result);
  }
  return result;
}

class ChallengeLibrary {
 public:
  explicit ChallengeLibrary(const CVELKFunLogSentry& call)
      : call_(call),
        trace_(call.handle()->trace()),
        library_(sys::LoadLibrary("SLA_Challenge.dll")) {
    if (library_ == nullptr) {
      trace_.Error().Print("%s(): load sla_challenge dll failed!", call_.function());
    }
  }

  // Most significant part first.
  VELK_RESULT GetVersion(std::uint32_t* version) const {
    std::uint32_t parts[4] = {};
    const auto function = Find<GetVersionFunction>("SLA_Challenge_Get_Version");
    if (function == nullptr) return VELK_FAILED;
    if (const int error = function(&parts[0], &parts[1], &parts[2], &parts[3])) {
      trace_.Error().Print("%s(): Get SLA_Challenge version failed!, Err(%d).", call_.function(),
                           error);
      return VELK_FAILED;
    }
    *version = 0;
    for (const std::uint32_t part : parts) *version = *version * 256 + part;
    return VELK_SUCCESS;
  }

  // Null when the library wants a method that nobody knows.
  const Method* GetMethod() const {
    const auto function = Symbol<GetMethodFunction>("MD_SLA_Challenge_Get_Method");
    const int method = function != nullptr ? function() : 0;
    if (method != 0 && method != 1) {
      trace_.Error().Print("%s(): Unknown SLA method(%d)", call_.function(), method);
      return nullptr;
    }
    trace_.Info().Print("%s(): Using SLA method(%d)", call_.function(), method);
    return &kMethods[method];
  }

  VELK_RESULT Answer(const Method& method, SlaPara_Cnf* para, Response* response) const {
    const auto challenge = Find<ChallengeFunction>(method.challenge);
    const auto end = Find<EndFunction>(method.end);
    if (challenge == nullptr || end == nullptr) return VELK_FAILED;
    std::uint8_t* bytes = nullptr;
    std::uint32_t length = 0;
    const int error =
        challenge(para->cust_para, para->rand_num, para->rand_num_len, &bytes, &length);
    if (Traced(call_, method.challenge, error) != 0) return VELK_SLA_FAILED;
    const bool fits = length <= method.longest;
    if (fits && bytes != nullptr) std::memcpy(response->encrypted, bytes, length);
    response->length = length;
    if (Traced(call_, method.end, end(para->cust_para, bytes)) != 0) return VELK_SLA_FAILED;
    if (!fits) {
      trace_.Error().Print("%s: p_challenge_out buffer length is not enough", call_.function());
      return VELK_BUFFER_SIZE_MISMATCH;
    }
    if (bytes != nullptr) return VELK_SUCCESS;
    trace_.Error().Print("%s(): Encrypted buffer is NULL!", call_.function());
    return VELK_INVALID_ARGUMENTS;
  }

 private:
  template <class Function>
  Function* Symbol(const char* name) const {
    return reinterpret_cast<Function*>(sys::FindSymbol(library_, name));
  }
  template <class Function>
  Function* Find(const char* name) const {
    const auto function = Symbol<Function>(name);
    if (function == nullptr && library_ != nullptr) {
      trace_.Error().Print("%s(): %s is not exist", call_.function(), name);
    }
    return function;
  }

  const CVELKFunLogSentry& call_;
  const HandleTrace& trace_;
  void* const library_;  // never unloaded: it may keep something from one challenge to the next
};

// `label` is what the trace calls the status.
VELK_RESULT CheckStatus(const Exchange& exchange, const char* label, VELK_RESULT refusal) {
  std::uint32_t status;
  if (exchange.answer().Get("status", &status) && status == 0) return VELK_SUCCESS;
  exchange.trace().Error().Print("%s(token=%d): Result: %s, %s: %u", exchange.function(),
                                 exchange.answer().confirm().token, VELK_GetErrorString(refusal),
                                 label, status);
  return refusal;
}

VELK_RESULT VELK_InternalCheckSlaVersion_r(const CVELKFunLogSentry& call, unsigned ms_timeout,
                                           const ChallengeLibrary& library) {
  std::uint32_t version;
  if (const VELK_RESULT result = library.GetVersion(&version)) return result;
  return Exchange(call, kCheckVersion)
      .Put("sla_ver_from_pc", version)
      .Wait(Effective(ms_timeout))
      .Then(CheckStatus, "status", VELK_SLA_VERSION_MISMATCH);
}

VELK_RESULT VELK_InternalGetSlaPara_r(const CVELKFunLogSentry& call, unsigned ms_timeout,
                                      SlaPara_Cnf* para) {
  Exchange exchange(call, kGetChallenge);
  return exchange.Wait(Effective(ms_timeout))
      .Then(CheckStatus, "cnf.status", VELK_SLA_FAILED)
      .Get("rand_num_len", &para->rand_num_len)
      .Get("rand_num", &para->rand_num)
      .Get("cust_para", &para->cust_para)
      .Then([&] {
        if (para->rand_num_len <= sizeof para->rand_num) return VELK_SUCCESS;
        exchange.trace().Error().Print("%s(): rand_num_len(%u) is too long", call.function(),
                                       para->rand_num_len);
        return VELK_SLA_FAILED;
      });
}

VELK_RESULT VELK_InternalVerifySlaRnd_r(const CVELKFunLogSentry& call, unsigned ms_timeout,
                                        const Method& method, const Response& response) {
  return Exchange(call, method.verify)
      .Put("encrypted", response.encrypted)
      .Put("encrypted_len", response.length)
      .Wait(Effective(ms_timeout))
      .Then(CheckStatus, "status", VELK_SLA_FAILED);
}

VELK_RESULT VerifySla(const CVELKFunLogSentry& call, unsigned ms_timeout) {
  const ChallengeLibrary library(call);
  VELK_RESULT result = VELK_InternalCheckSlaVersion_r(call, ms_timeout, library);
  if (Traced(call, "VELK_InternalCheckSlaVersion_r", result) != VELK_SUCCESS) return result;
  SlaPara_Cnf para;
  result = VELK_InternalGetSlaPara_r(call, ms_timeout, &para);
  if (Traced(call, "VELK_InternalGetSlaPara_r", result) != VELK_SUCCESS) return result;
  const Method* const method = library.GetMethod();
  if (method == nullptr) return VELK_FAILED;
  Response response{};
  result = library.Answer(*method, &para, &response);
  if (result != VELK_SUCCESS) return result;
  return Traced(call, "VELK_InternalVerifySla_r",
                VELK_InternalVerifySlaRnd_r(call, ms_timeout, *method, response));
}

}  // namespace

extern const Family kSla{.name = "authentication", .modem = kRoutes, .support = kSupport};

VELK_RESULT VELK_GetSlaStatus_r(int handle, unsigned ms_timeout, SlaStatus_Cnf* cnf) {
  return Exchange(handle, __func__, kGetStatus)
      .Require(cnf != nullptr, "cnf is NULL!")
      .Wait(Effective(ms_timeout))
      .Get(cnf);
}

VELK_RESULT VELK_VerifySla_r(int handle, unsigned ms_timeout) {
  const CVELKFunLogSentry call(handle, __func__);
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  return call.Run([&] { return VerifySla(call, ms_timeout); });
}
