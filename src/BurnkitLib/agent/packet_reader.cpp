#include "BurnkitLib/agent/packet_reader.h"

#include <utility>

#include "BurnkitLib/host/steps.h"
#include "BurnkitLib/host/trace.h"
#include "BurnkitLib/images/rom_checksum.h"

namespace burnkit {
namespace {

constexpr STATUS_E kTimeIsUp = 99;  // of a transfer
constexpr uint32_t kMostRetries = 3;

// Milliseconds without a byte, after which nothing more is on its way.
constexpr uint32_t kSilence = 100;
constexpr uint32_t kSilenceAfterBreak = 500;  // the agent was late already
constexpr size_t kShortestPacket = 3;

uint16_t ToldSum(std::span<const uint8_t> packet) {
  return static_cast<uint16_t>(packet[packet.size() - 2] << 8 | packet.back());
}

bool IsSumRight(std::span<uint8_t> packet) {
  const uint16_t own = CalcCheckSum16(DataOf(packet)), told = ToldSum(packet);
  if (own == told) return true;
  FuncTrace(TraceKind::kWarn)
      .Print("checksum fail: buf_checksum(0x%04X) != packet_checksum(0x%04X).", own, told);
  return false;
}

}  // namespace

PacketReader::Outcome PacketReader::Read(std::span<uint8_t> packet, bool is_last,
                                         uint32_t timeout_ms) {
  const STATUS_E result =
      m_da.ReadData(packet.data(), static_cast<uint32_t>(packet.size()), timeout_ms, m_check_stop);
  if (result == S_STOP) return kStopped;
  if (result == kTimeIsUp && m_da.last_moved() == 0) {
    FuncTrace(TraceKind::kError).Print("no byte of the packet has come!");
    return kOutOfStep;
  }
  if (result != S_DONE) {
    FuncTrace(TraceKind::kWarn).Print("ReadData() incomplete!");
    m_broke_off = true;
    return kBrokenOff;
  }
  Outcome outcome = kGood;
  uint32_t silence = 0;
  size_t most = 0;  // that may stand behind the packet
  if (!IsSumRight(packet)) {
    // A stray byte before it would leave its end in the line, to spoil the repeated one, too. But
    // once a copy may have passed for a packet, the next one may stand there, and won't be
    // repeated.
    outcome = kWrongSum;
    silence = kSilence;
    most = m_may_have_copy ? kShortestPacket - 1 : packet.size();
  } else {
    m_may_have_copy |= m_last_sum == ToldSum(packet);
    m_last_sum = ToldSum(packet);
    // The late rest of a packet and the head of its copy may have the right sum together.
    if (std::exchange(m_broke_off, false)) {
      silence = kSilenceAfterBreak;
    } else if (is_last && m_may_have_copy) {
      silence = kSilence;  // erased flash looks the same, so this waits for the end
    }
  }
  if (m_da.AwaitSilence(silence, most)) return outcome;
  FuncTrace(TraceKind::kError).Print("more has come than this packet!");
  return kOutOfStep;
}

bool MayRetry(uint32_t retries, uint64_t offset) {
  if (retries == kMostRetries) {
    FuncTrace(TraceKind::kError)
        .Print("Retry(%u): stop to re-transmit! retry %u times fail!", retries, retries);
    return false;
  }
  FuncTrace(TraceKind::kWarn)
      .Print("Retry(%u): re-transmission this frame, offset(%lu).", retries + 1, offset);
  return true;
}

STATUS_E PacketReader::Receive(std::span<uint8_t> packet, bool is_last, uint64_t offset) {
  for (uint32_t retries = 0;; ++retries) {
    const Outcome outcome = Read(packet, is_last);
    if (outcome == kGood) return S_DONE;
    if (outcome == kStopped) return S_STOP;
    // The rest of a packet that broke off must not pass for the next one.
    if (outcome == kBrokenOff && m_da.com().Reopen() != 0) return 13;
    if (outcome == kOutOfStep || !MayRetry(retries, offset)) return 15;
    const STATUS_E asked = m_da.WriteNumber<uint8_t>(NACK);
    if (asked != S_DONE) return MapFailure(asked, 16);
  }
}

}  // namespace burnkit
