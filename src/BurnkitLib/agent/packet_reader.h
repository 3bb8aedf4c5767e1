// The attempts to receive one packet of an agent's stream.
//
// Packets have no numbers. An agent that was only late, and is asked for a packet again, sends it
// twice, and the second copy would pass for the next packet.
#pragma once

#include <cstdint>
#include <span>

#include "BurnkitLib/agent/da_cmd.h"

namespace burnkit {

class PacketReader {
 public:
  PacketReader(DA_cmd& da, bool check_stop) : m_da(da), m_check_stop(check_stop) {}

  enum Outcome {
    kGood,      // to be acknowledged
    kWrongSum,  // this and the next may be asked for again
    kBrokenOff,
    kOutOfStep,  // nobody can tell which packet comes next: the transfer has failed
    kStopped,
  };
  // A packet is its data, then their 16-bit sum.
  Outcome Read(std::span<uint8_t> packet, uint32_t timeout_ms = DA_cmd::kTimeout);

 private:
  bool IsLineSilent() const;

  DA_cmd& m_da;
  const bool m_check_stop;
  bool m_broke_off = false;
};

// Whether a packet may be asked for once more. `offset` is its place in the stream, for the log.
bool MayRetry(uint32_t retries, uint64_t offset);
// All attempts, for the streams in which NACK asks again. The packet is still to be acknowledged.
// S_DONE, S_STOP or the number of a step: 13, 15 when it is given up, or 16.
STATUS_E ReceivePacket(DA_cmd& da, std::span<uint8_t> packet, uint64_t offset);

inline std::span<uint8_t> DataOf(std::span<uint8_t> packet) {
  return packet.first(packet.size() - 2);
}

}  // namespace burnkit
