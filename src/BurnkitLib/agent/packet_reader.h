// Receives the packets of an agent's stream.
//
// Packets have no numbers, so one that comes twice passes for the next. But the agent waits for an
// answer to each: whatever else stands in the line shows that the two may be out of step.
#pragma once

#include <cstdint>
#include <optional>
#include <span>

#include "BurnkitLib/agent/da_cmd.h"

namespace burnkit {

// One for each stream.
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
  Outcome Read(std::span<uint8_t> packet, bool is_last, uint32_t timeout_ms = DA_cmd::kTimeout);
  // All attempts, for the streams in which NACK asks again. The packet is still to be acknowledged.
  // `offset` is its place in the stream, for the log. S_DONE, S_STOP or the number of a step: 13,
  // 15 when it is given up, or 16.
  STATUS_E Receive(std::span<uint8_t> packet, bool is_last, uint64_t offset);

 private:
  DA_cmd& m_da;
  const bool m_check_stop;
  bool m_broke_off = false;  // the packet that is being read
  std::optional<uint16_t> m_last_sum;
  bool m_may_have_copy = false;  // two packets in a row were the same
};

// Whether a packet may be asked for once more. `offset` is its place in the stream, for the log.
bool MayRetry(uint32_t retries, uint64_t offset);

inline std::span<uint8_t> DataOf(std::span<uint8_t> packet) {
  return packet.first(packet.size() - 2);
}

}  // namespace burnkit
