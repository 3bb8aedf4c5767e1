// The agent keeps what is apart from the images: the one-time-programmable area, the secure
// read-only area, the configuration word, and authentication codes.
#include "simulator/chip/agent.h"

namespace simulator::chip {
namespace {

// The commands for an eMMC move bytes and have one more argument, the others move words.
enum Unit { kBytes = 1, kWords = 2 };

void CheckOtp(Agent& agent) { agent.host.Answer(S_DONE, 4); }

void GetOtpSize(Agent& agent) {
  if (agent.host.Answer(S_DONE, 4)) agent.host.Answer(agent.hardware.otp.Get().size(), 4);
}

template <Unit unit, bool programs>
void AccessOtp(Agent& agent) {
  Host& host = agent.host;
  const std::uint64_t offset = host.Take(4), size = host.Take(4);
  if (unit == kBytes) host.Take(8);
  std::string cells = agent.hardware.otp.Get();
  for (std::uint64_t at = offset; at < offset + size; at += unit) {
    const std::string data = programs ? host.TakeData(unit) : "";
    if (at + unit > cells.size() || (programs && agent.hardware.otp_is_locked)) {
      host.Answer(programs ? S_DA_OTP_PROGRAM_FAIL : S_DA_OTP_READ_FAIL, 4);
      return;
    }
    for (std::size_t i = 0; i < data.size(); ++i) cells[at + i] &= data[i];  // no bit comes back
    agent.hardware.otp.Set(cells);
    if (!host.Answer(S_DONE, 4)) return;
    if (!programs) host.Answer(cells.substr(at, unit));
  }
}

template <Unit unit>
void LockOtp(Agent& agent) {
  if (unit == kBytes) agent.host.Take(8);
  agent.hardware.otp_is_locked = true;
  agent.host.Answer(S_DONE, 4);
}

template <Unit unit>
void IsOtpLocked(Agent& agent) {
  if (unit == kBytes) agent.host.Take(8);
  const auto locked = unit == kBytes ? S_DA_EMMC_OTP_LOCKED : S_DA_NOR_OTP_LOCKED;
  const auto open = unit == kBytes ? S_DA_EMMC_OTP_UNLOCKED : S_DA_NOR_OTP_UNLOCKED;
  agent.host.Answer(agent.hardware.otp_is_locked ? locked : open, 4);
}

// So many pieces of work, one after the other.
bool Confirm(Agent& agent, int pieces) {
  while (pieces > 0 && agent.host.Acknowledge()) --pieces;
  return pieces == 0;
}

void GetSecureAreaInfo(Agent& agent) {
  if (!agent.host.Acknowledge()) return;
  agent.host.Answer(Join({{0x780000, 4}, {agent.hardware.secure_area.Get().size(), 4}}));
}

void ReadSecureArea(Agent& agent) {
  const std::string area = agent.hardware.secure_area.Get();
  if (!agent.host.Acknowledge() || !agent.host.Answer(area.size(), 4)) return;
  agent.host.Answer(area + Join({{Sum(area), 2}}));
}

void WriteSecureArea(Agent& agent) {
  const std::uint64_t size = agent.host.Take(4);
  if (!Confirm(agent, 3)) return;
  const std::string area = agent.host.TakeData(size);
  if (agent.host.Take(2) != Sum(area)) {
    agent.host.Answer(Refusal(S_UART_CHKSUM_ERROR));
  } else if (Confirm(agent, 2)) {
    agent.hardware.secure_area.Set(area);
    agent.host.Acknowledge();
  }
}

void UpdateConfig(Agent& agent) {
  if (!agent.host.Acknowledge()) return;
  const std::uint64_t word = agent.host.Take(4);
  if (word == agent.hardware.config) {
    agent.host.Answer(kNack, 1);
  } else if (Confirm(agent, 5)) {
    agent.hardware.config = word;
  }
}

// One round with two codes.
void PostProcess(Agent& agent) {
  Host& host = agent.host;
  if (host.Acknowledge() && host.Answer(1, 4) && Confirm(agent, 3) && host.Answer(2, 1) &&
      Confirm(agent, 2 + 4)) {
    host.Answer(S_DONE, 4);
  }
}

}  // namespace

AgentTopic SecureAreaCommands() {
  return {
      {Command::kCheckOtp, CheckOtp},
      {Command::kGetOtpSize, GetOtpSize},
      {Command::kReadOtp, AccessOtp<kBytes, false>},
      {Command::kProgramOtp, AccessOtp<kBytes, true>},
      {Command::kLockOtp, LockOtp<kBytes>},
      {Command::kIsOtpLocked, IsOtpLocked<kBytes>},
      {Command::kReadOtpWords, AccessOtp<kWords, false>},
      {Command::kProgramOtpWords, AccessOtp<kWords, true>},
      {Command::kLockOtpWords, LockOtp<kWords>},
      {Command::kAreOtpWordsLocked, IsOtpLocked<kWords>},
      {Command::kGetSecureAreaInfo, GetSecureAreaInfo},
      {Command::kReadSecureArea, ReadSecureArea},
      {Command::kWriteSecureArea, WriteSecureArea},
      {Command::kUpdateConfig, UpdateConfig},
      {Command::kPostProcess, PostProcess},
  };
}

}  // namespace simulator::chip
