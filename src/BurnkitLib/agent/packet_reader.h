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

inline std::span<uint8_t> DataOf(std::span<uint8_t> packet) {
  return packet.first(packet.size() - 2);
}

}  // namespace burnkit
