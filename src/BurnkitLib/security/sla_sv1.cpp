#include "BurnkitLib/security/sla_sv1.h"

#include <algorithm>

#include "BurnkitLib/bootrom/brom_exchange.h"
#include "BurnkitLib/host/big_endian.h"
#include "BurnkitLib/host/pause.h"
#include "BurnkitLib/host/trace.h"

namespace burnkit {
namespace {

constexpr uint32_t kVerdictTime = 20000;
constexpr uint8_t kFileOfAnotherPhone = 0xAD;

// Three steps: the bytes, their echo, and the comparison. Neither goes into the log.
void WriteWithEcho(BRomExchange& x, STATUS_E step, std::span<const uint8_t> bytes) {
  std::vector<uint8_t> echo(bytes.size());
  x.Write(step, bytes, "send data");
  x.Read(step + 1, echo, "get echo", BRom_Base::kCommandTime);
  if (!std::ranges::equal(bytes, echo)) x.Fail(step + 2);
}

// A status byte; any but 0 is `refusal`, unless that is S_DONE.
void Verdict(BRomExchange& x, STATUS_E step, STATUS_E refusal, uint8_t* brom_err,
             uint32_t timeout_ms = kVerdictTime) {
  const uint8_t status = x.Read8(step, "get status", timeout_ms);
  if (x.ok()) *brom_err = status;
  if (status == 0) return;
  FuncTrace(TraceKind::kError).Print("err_code(0x%02X). ", status);
  x.Fail(refusal);
}

}  // namespace

STATUS_E CSLA_SV1::BromCmd_SendAUTH(std::span<const uint8_t> auth, uint8_t* brom_err) {
  constexpr size_t kPacket = BRomExchange::kPacketLength;
  BRomExchange x(m_brom);
  x.Command(1, 0xC1);
  if (x.ok()) Pause(200);
  x.Echo32(2, static_cast<uint32_t>(auth.size()), "send number of dword");
  for (size_t sent = 0; sent < auth.size() && x.ok(); sent += kPacket) {
    WriteWithEcho(x, 3, auth.subspan(sent, std::min(kPacket, auth.size() - sent)));
  }
  Verdict(x, 6, 7, brom_err, 1000);
  Verdict(x, 8, S_SECURITY_SLA_INVALID_AUTH_FILE, brom_err);
  Verdict(x, 10, S_SECURITY_SLA_INVALID_AUTH_FILE, brom_err);
  Verdict(x, 12, S_DONE, brom_err);
  if (x.ok() && *brom_err == kFileOfAnotherPhone) return S_SECURITY_SLA_WRONG_AUTH_FILE;
  if (x.ok() && *brom_err != 0) {
    FuncTrace(TraceKind::kWarning)
        .Print("bypass AUTH<->CELLPHONE matching, err_code(0x%02X). ", *brom_err);
  }
  Verdict(x, 14, S_SECURITY_SLA_INVALID_AUTH_FILE, brom_err);
  return x.result();
}

STATUS_E CSLA_SV1::BromCmd_GetRN(std::vector<uint8_t>* random_number) {
  BRomExchange x(m_brom);
  x.Command(1, 0xC2);
  const uint32_t length = x.Read32(2, "get rn_len");
  if (length == 0) return x.result();
  if (!IsGoodLength("rn_len", length, kLongestChallenge)) return 3;
  random_number->resize(length);
  x.Read(5, *random_number, "get RN", BRom_Base::kCommandTime);
  return x.result();
}

STATUS_E CSLA_SV1::BromCmd_VerifyRN(std::span<const uint8_t> answer, uint8_t* brom_err) {
  BRomExchange x(m_brom);
  x.Command(2, 0xC3);
  x.Echo32(3, static_cast<uint32_t>(answer.size()), "send RN'_len");
  if (!answer.empty()) WriteWithEcho(x, 4, answer);
  Verdict(x, 7, S_SECURITY_SLA_CHALLENGE_FAIL, brom_err);
  return x.result();
}

STATUS_E CSLA_SV1::SerialLinkAuthentication(std::span<const uint8_t> auth,
                                            const SLAChallenge& challenge, uint8_t* brom_err) {
  *brom_err = 0;
  if (auth.empty()) {
    FuncTrace(TraceKind::kError).Print("invalid arguments! AUTH_Len(0). ");
    return 1;
  }
  std::vector<uint8_t> random_number;
  Steps steps;
  steps.Do(2, [&] { return BromCmd_SendAUTH(auth, brom_err); });
  steps.Do(3, [&] { return BromCmd_GetRN(&random_number); });
  if (!steps.ok()) return steps.result();

  const auto verify = [&](std::span<const uint8_t> answer) {
    return MapStepResult(BromCmd_VerifyRN(answer, brom_err), 12);
  };
  if (random_number.empty()) {
    FuncTrace(TraceKind::kWarning).Print("challenge_in_len(0), bypass challenge! ");
    return verify({});
  }
  SwapPairs(random_number);
  return challenge.Answer(random_number, 4, 7, verify);
}

}  // namespace burnkit
