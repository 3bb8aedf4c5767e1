#include "BurnkitLib/security/sla_challenge.h"

#include <vector>

#include "BurnkitLib/host/big_endian.h"
#include "BurnkitLib/host/trace.h"

namespace burnkit {

bool IsGoodLength(const char* name, size_t length, size_t longest, std::source_location where) {
  const FuncTrace error(TraceKind::kError, where);
  if (length == 0) {
    error.Print("%s(%zu) is 0! ", name, length);
  } else if (length > longest) {
    error.Print("%s(%zu) exceeds %zu bytes!", name, length, longest);
  } else if (length % 2 != 0) {
    error.Print("%s(%zu) is not WORD alignment! ", name, length);
  } else {
    return true;
  }
  return false;
}

STATUS_E SLAChallenge::Answer(std::span<const uint8_t> message, STATUS_E callback_step,
                              STATUS_E response_step,
                              const std::function<STATUS_E(std::span<const uint8_t>)>& send) const {
  const FuncTrace error(TraceKind::kError);
  if (!sign || !end) {
    error.Print(sign ? "CALLBACK_SLA_CHALLENGE_END is NULL!" : "CALLBACK_SLA_CHALLENGE is NULL!");
    return sign ? callback_step + 1 : callback_step;
  }
  uint8_t* response = nullptr;
  uint32_t length = 0;
  FuncTrace().Print("CALLBACK_SLA_CHALLENGE(%p): enter ... ", reinterpret_cast<const void*>(sign));
  if (const int refusal = sign(sign_arg, message.data(), static_cast<uint32_t>(message.size()),
                               &response, &length)) {
    error.Print("CALLBACK_SLA_CHALLENGE return non-zero value!, Err(%d).", refusal);
    return S_SECURITY_CALLBACK_SLA_CHALLENGE_FAIL;
  }

  STATUS_E result = response_step;
  if (!response) {
    error.Print("p_osp_challenge_out is NULL! ");
  } else if (!IsGoodLength("osp_challenge_out_len", length, kLongestChallenge)) {
    result += length == 0 ? 1 : length % 2 != 0 ? 2 : 3;
  } else {
    std::vector<uint8_t> swapped(response, response + length);
    SwapPairs(swapped);
    result = send(swapped);
  }
  end(end_arg, response);
  return result;
}

}  // namespace burnkit
