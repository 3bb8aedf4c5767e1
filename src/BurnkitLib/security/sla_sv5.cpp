#include "BurnkitLib/security/sla_sv5.h"

#include <algorithm>
#include <vector>

#include "BurnkitLib/host/big_endian.h"
#include "BurnkitLib/host/pause.h"
#include "BurnkitLib/host/steps.h"
#include "BurnkitLib/host/trace.h"
#include "System/system.h"

namespace burnkit {
namespace {

constexpr uint32_t kAnswerTime = 30000;
constexpr uint32_t kLongestChallenge = 2048;
constexpr size_t kHRIDLength = 16;
constexpr size_t kChallengePart = 16;  // what of a challenge is signed

// Whether the signature must cover the chip's hardware random id, too. A library of the chips'
// maker tells; without it, it needn't.
bool IsHRIDRequired() {
  void* const library = sys::LoadLibrary("SLA_Challenge.dll");
  void* const symbol = library ? sys::FindSymbol(library, "SLA_Feature_Config") : nullptr;
  return symbol && reinterpret_cast<int (*)()>(symbol)() == 1;
}

// The boot ROM takes the bytes of each pair the other way round.
void SwapPairs(std::span<uint8_t> bytes) {
  for (size_t i = 0; i + 1 < bytes.size(); i += 2) std::swap(bytes[i], bytes[i + 1]);
}

bool IsGoodLength(uint32_t length) {
  return length != 0 && length % 2 == 0 && length <= kLongestChallenge;
}

}  // namespace

STATUS_E CSLA_SV5_EX::Send(uint8_t command, std::span<const uint8_t> data) {
  Steps steps;
  steps.Do(1, [&] { return m_brom.Write8DataWithEcho(command); });
  Pause(200);
  steps.Do(2, [&] { return m_brom.Write32DataWithEcho(static_cast<uint32_t>(data.size())); });
  steps.Do(3, [&] { return m_brom.ReadStatus(); });
  steps.Do(5, [&] { return m_brom.WriteDataWithCheckSum(data); });
  FuncTrace().Print("(0x%02X): %zu bytes, ret(%d)", command, data.size(), steps.result());
  return steps.result();
}

STATUS_E CSLA_SV5_EX::BromCmd_GetME(std::span<uint8_t> me) {
  uint32_t length = 0;
  Steps steps;
  steps.Do(1, [&] { return m_brom.Write8DataWithEcho(0xE1); });
  steps.Do(2, [&] { return m_brom.Read32Data(&length); });
  if (!steps.ok() || length == 0) return steps.result();
  if (length > me.size()) return 3;
  steps.Do(5, [&] { return m_brom.ReadData(me.data(), length, kAnswerTime); });
  steps.Do(6, [&] { return m_brom.ReadStatus(); });
  return steps.result();
}

STATUS_E CSLA_SV5_EX::BromCmd_GetSecConf(uint32_t* sec_config) {
  Steps steps;
  steps.Do(1, [&] { return m_brom.Write8DataWithEcho(0xD8); });
  steps.Do(2, [&] { return m_brom.Read32Data(sec_config); });
  steps.Do(3, [&] { return m_brom.ReadStatus(); });
  return steps.result();
}

STATUS_E CSLA_SV5_EX::ReadHRID(std::span<uint8_t> hrid) {
  std::array<uint32_t, kHRIDLength / 4> words;
  for (size_t i = 0; i < words.size(); ++i) {
    const uint32_t address = static_cast<uint32_t>(0x11C10140 + 4 * i);
    const STATUS_E result = m_brom.BRom_ReadCmd32(address, {&words[i], 1});
    if (result != S_DONE) return result;
    std::ranges::copy(ToBigEndian(words[i]), hrid.begin() + 4 * i);
  }
  return S_DONE;
}

STATUS_E CSLA_SV5_EX::ReadChallenge(std::span<uint8_t> message) {
  uint32_t length = 0;
  Steps steps;
  steps.Do(1, [&] { return m_brom.Write8DataWithEcho(0xE3); });
  steps.Do(2, [&] { return m_brom.ReadStatus(); });
  steps.Do(3, [&] { return m_brom.Read32Data(&length); });
  if (steps.ok() && !IsGoodLength(length)) steps.Fail(4);
  if (!steps.ok()) return steps.result();
  std::vector<uint8_t> challenge(length);
  steps.Do(7, [&] { return m_brom.ReadData(challenge.data(), length, kAnswerTime); });
  SwapPairs(challenge);
  std::copy_n(challenge.begin(), std::min(challenge.size(), message.size()), message.begin());
  return steps.result();
}

STATUS_E CSLA_SV5_EX::SendResponse(std::span<const uint8_t> response) {
  const uint32_t length = static_cast<uint32_t>(response.size());
  if (!response.data() || !IsGoodLength(length)) return 10;
  std::vector<uint8_t> swapped(response.begin(), response.end());
  SwapPairs(swapped);
  Steps steps;
  steps.Do(15, [&] { return m_brom.Write32DataWithEcho(length); });
  steps.Do(16, [&] { return m_brom.ReadStatus(); });
  steps.Do(17, [&] { return m_brom.WriteData(swapped.data(), length); });
  steps.Do(18, [&] { return m_brom.ReadStatus(); });
  return steps.result();
}

STATUS_E CSLA_SV5_EX::SerialLinkAuthentication(const SLAChallenge& challenge) {
  std::array<uint8_t, kHRIDLength + kChallengePart> message{};
  const bool with_hrid = IsHRIDRequired();
  const std::span<uint8_t> hrid(message.data(), with_hrid ? kHRIDLength : 0);
  const std::span<uint8_t> part(hrid.end(), kChallengePart);
  Steps steps;
  if (with_hrid) steps.Do(1, [&] { return ReadHRID(hrid); });
  steps.Do(2, [&] { return ReadChallenge(part); });
  if (!challenge.sign || !challenge.end) steps.Fail(8);
  if (!steps.ok()) return steps.result();

  uint8_t* response = nullptr;
  uint32_t response_length = 0;
  if (challenge.sign(challenge.sign_arg, message.data(),
                     static_cast<uint32_t>(hrid.size() + part.size()), &response,
                     &response_length) != 0) {
    return S_SECURITY_CALLBACK_SLA_CHALLENGE_FAIL;
  }
  const STATUS_E result = SendResponse({response, response_length});
  challenge.end(challenge.end_arg, response);
  FuncTrace().Print("ret(%d)", result);
  return result;
}

}  // namespace burnkit
