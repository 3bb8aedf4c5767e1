// An agent command, written down as its bytes.
#pragma once

#include "BurnkitLib/agent/da_cmd.h"
#include "BurnkitLib/host/steps.h"

namespace burnkit {

// Each line sends or reads one field, under the number that the command reports when this line
// fails (Steps).
//
//   Exchange x(da);
//   x.Write8(2, kReadCommand);
//   x.Write64(3, address);
//   x.Answer(4, 5, 6);
//   const uint32_t packet_length = x.Read32(7);
//   if (!x.ok()) return x.result();
class Exchange : public Steps {
 public:
  explicit Exchange(DA_cmd& da, uint32_t timeout_ms = DA_cmd::kTimeout)
      : m_da(da), m_timeout(timeout_ms) {}

  void Write(STATUS_E step, const void* data, uint32_t length) {
    Do(step, [&] { return m_da.WriteData(data, length, m_timeout); });
  }
  void Write8(STATUS_E step, uint8_t value) {
    Do(step, [&] { return m_da.WriteData8(value, m_timeout); });
  }
  void Write16(STATUS_E step, uint16_t value) {
    Do(step, [&] { return m_da.WriteData16(value, m_timeout); });
  }
  void Write32(STATUS_E step, uint32_t value) {
    Do(step, [&] { return m_da.WriteData32(value, m_timeout); });
  }
  void Write64(STATUS_E step, uint64_t value) {
    Do(step, [&] { return m_da.WriteData64(value, m_timeout); });
  }

  // They give 0 when this step or one before it fails.
  uint8_t Read8(STATUS_E step, uint32_t timeout_ms = DA_cmd::kTimeout) {
    uint8_t value = 0;
    Do(step, [&] { return m_da.ReadData8(&value, timeout_ms); });
    return value;
  }
  uint16_t Read16(STATUS_E step, uint32_t timeout_ms = DA_cmd::kTimeout) {
    uint16_t value = 0;
    Do(step, [&] { return m_da.ReadData16(&value, timeout_ms); });
    return value;
  }
  uint32_t Read32(STATUS_E step, uint32_t timeout_ms = DA_cmd::kTimeout) {
    uint32_t value = 0;
    Do(step, [&] { return m_da.ReadData32(&value, timeout_ms); });
    return value;
  }
  uint64_t Read64(STATUS_E step, uint32_t timeout_ms = DA_cmd::kTimeout) {
    uint64_t value = 0;
    Do(step, [&] { return m_da.ReadData64(&value, timeout_ms); });
    return value;
  }

  // The agent accepts (ACK), or refuses with a status, which becomes the result. `no_answer`,
  // `no_status` and `other` are the steps for silence, for a refusal without status and for any
  // other byte.
  void Answer(STATUS_E no_answer, STATUS_E no_status, STATUS_E other,
              uint32_t timeout_ms = DA_cmd::kTimeout) {
    const uint8_t answer = Read8(no_answer, timeout_ms);
    if (!ok() || answer == ACK) return;
    if (answer != NACK) return Fail(other);
    const STATUS_E status = static_cast<STATUS_E>(Read32(no_status));
    Fail(status != S_DONE ? status : other);
  }

 private:
  DA_cmd& m_da;
  const uint32_t m_timeout;
};

}  // namespace burnkit
