#include "BurnkitLib/security/sla_sv5.h"

#include <algorithm>
#include <array>
#include <vector>

#include "BurnkitLib/bootrom/brom_exchange.h"
#include "BurnkitLib/host/big_endian.h"
#include "BurnkitLib/host/pause.h"
#include "BurnkitLib/host/trace.h"
#include "System/system.h"

namespace burnkit {
namespace {

constexpr size_t kHRIDLength = 16;
constexpr size_t kChallengePart = 16;  // what of a challenge is signed

// Whether the signature must cover the chip's hardware random id, too. A library of the chips'
// maker tells; without it, it needn't.
bool IsHRIDRequired() {
  void* const library = sys::LoadLibrary("SLA_Challenge.dll");
  void* const symbol = library ? sys::FindSymbol(library, "SLA_Feature_Config") : nullptr;
  return symbol && reinterpret_cast<int (*)()>(symbol)() == 1;
}

}  // namespace

STATUS_E CSLA_SV5_EX::Send(uint8_t command, std::span<const uint8_t> data) {
  BRomExchange x(m_brom);
  x.Command(1, command);
  if (x.ok()) Pause(200);
  x.Echo32(2, static_cast<uint32_t>(data.size()), "send number of dword");
  x.Status(3);
  x.ExpectCheckSum(data, x.Upload(5, data));
  return x.result();
}

STATUS_E CSLA_SV5_EX::BromCmd_GetME(std::span<uint8_t> me) {
  BRomExchange x(m_brom);
  x.Command(1, 0xE1);
  const uint32_t length = x.Read32(2, "get me_len");
  if (!x.ok()) return x.result();
  if (length == 0) {
    FuncTrace(TraceKind::kWarning).Print("bypass RN! ");
    return S_DONE;
  }
  if (!IsGoodLength("me_len", length, me.size())) return 3;
  x.Read(5, me.first(length), "get ME");
  x.Status(6);
  return x.result();
}

STATUS_E CSLA_SV5_EX::BromCmd_GetSecConf(uint32_t* sec_config) {
  BRomExchange x(m_brom);
  x.Command(1, 0xD8);
  *sec_config = x.Read32(2, "get sec_config");
  x.Status(3);
  return x.result();
}

STATUS_E CSLA_SV5_EX::ReadHRID(std::span<uint8_t> hrid) {
  FuncTrace().Print("HRID is required for SLA.");
  for (uint32_t offset = 0; offset < hrid.size(); offset += 4) {
    uint32_t word = 0;
    const STATUS_E result = m_brom.BRom_ReadCmd32(0x11C10140 + offset, {&word, 1});
    if (result != S_DONE) return result;
    std::ranges::copy(ToBigEndian(word), hrid.begin() + offset);
  }
  return S_DONE;
}

STATUS_E CSLA_SV5_EX::ReadChallenge(std::span<uint8_t> message) {
  BRomExchange x(m_brom);
  x.Command(1, 0xE3);
  x.Status(2);
  const uint32_t length = x.Read32(3, "get RN_LEN");
  if (!x.ok()) return x.result();
  if (!IsGoodLength("challenge_in_len", length, kLongestChallenge)) return 4;
  std::vector<uint8_t> challenge(length);
  x.Read(7, challenge, "get RN_DATA");
  SwapPairs(challenge);
  std::copy_n(challenge.begin(), std::min(challenge.size(), message.size()), message.begin());
  return x.result();
}

STATUS_E CSLA_SV5_EX::SendResponse(std::span<const uint8_t> response) {
  BRomExchange x(m_brom);
  x.Echo32(15, static_cast<uint32_t>(response.size()), "send RN'_LEN");
  x.Status(16);
  x.Write(17, response, "send RN'_DATA");
  x.Status(18);
  return x.result();
}

STATUS_E CSLA_SV5_EX::SerialLinkAuthentication(const SLAChallenge& challenge) {
  FuncTrace().Print("SV5 flow  enter...");
  std::array<uint8_t, kHRIDLength + kChallengePart> message{};
  const std::span<uint8_t> hrid(message.data(), IsHRIDRequired() ? kHRIDLength : 0);
  const std::span<uint8_t> part(hrid.end(), kChallengePart);
  STATUS_E result = hrid.empty() ? S_DONE : ReadHRID(hrid);
  if (result == S_DONE) result = ReadChallenge(part);
  if (result != S_DONE) return result;
  return challenge.Answer(
      {message.data(), hrid.size() + part.size()}, 8, 10,
      [&](std::span<const uint8_t> response) { return SendResponse(response); });
}

}  // namespace burnkit
