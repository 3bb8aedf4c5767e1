#include "BurnkitLib/agent/packet_reader.h"

#include "BurnkitLib/host/deadline.h"
#include "BurnkitLib/host/pause.h"
#include "BurnkitLib/host/steps.h"
#include "BurnkitLib/host/trace.h"
#include "BurnkitLib/images/rom_checksum.h"

namespace burnkit {
namespace {

constexpr STATUS_E kTimeIsUp = 99;  // of a transfer
constexpr uint32_t kMostRetries = 3;
constexpr uint32_t kSilence = 500;  // ms

bool IsSumRight(std::span<uint8_t> packet) {
  const uint16_t own = CalcCheckSum16(DataOf(packet));
  const uint16_t told = static_cast<uint16_t>(packet[packet.size() - 2] << 8 | packet.back());
  if (own == told) return true;
  FuncTrace(TraceKind::kWarn)
      .Print("checksum fail: buf_checksum(0x%04X) != packet_checksum(0x%04X).", own, told);
  return false;
}

}  // namespace

PacketReader::Outcome PacketReader::Read(std::span<uint8_t> packet, uint32_t timeout_ms) {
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
  if (!IsSumRight(packet)) return kWrongSum;
  // The late rest of a packet and the head of its copy may have the right sum together.
  if (!m_broke_off || IsLineSilent()) return kGood;
  FuncTrace(TraceKind::kError).Print("more has come than the repeated packet!");
  return kOutOfStep;
}

bool PacketReader::IsLineSilent() const {
  const Deadline end(AnswerTime(kSilence));
  do {
    uint8_t byte;
    uint32_t count = 0, error = 0;
    if (!m_da.com().ReadComm(&byte, 1, &count, &error) || count != 0) return false;
  } while (!end.IsOver());
  return true;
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

STATUS_E ReceivePacket(DA_cmd& da, std::span<uint8_t> packet, uint64_t offset) {
  PacketReader reader(da, /*check_stop=*/true);
  for (uint32_t retries = 0;; ++retries) {
    const PacketReader::Outcome outcome = reader.Read(packet);
    if (outcome == PacketReader::kGood) return S_DONE;
    if (outcome == PacketReader::kStopped) return S_STOP;
    // The rest of a packet that broke off must not pass for the next one.
    if (outcome == PacketReader::kBrokenOff && da.com().Reopen() != 0) return 13;
    if (outcome == PacketReader::kOutOfStep || !MayRetry(retries, offset)) return 15;
    const STATUS_E asked = da.WriteNumber<uint8_t>(NACK);
    if (asked != S_DONE) return MapFailure(asked, 16);
  }
}

}  // namespace burnkit
