// An agent command, written down as its bytes.
#pragma once

#include "BurnkitLib/agent/command_codes.h"
#include "BurnkitLib/agent/da_cmd.h"
#include "BurnkitLib/host/steps.h"
#include "BurnkitLib/host/trace.h"

namespace burnkit {

// Each line sends or reads one field, under the number that the command reports when this line
// fails (Steps). A refusal is traced in the name of the function that made the object.
//
//   AgentExchange x(da);
//   x.Write8(2, DA_READ_CMD);
//   x.Write64(3, address);
//   x.Permission(4, 5);
//   const uint32_t packet_length = x.Read32(7);
//   if (!x.ok()) return x.result();
class AgentExchange : public Steps {
 public:
  // Without `check_stop` a stop request doesn't cut it short.
  explicit AgentExchange(DA_cmd& da, bool check_stop = true,
                         std::source_location where = std::source_location::current())
      : m_da(da), m_check_stop(check_stop), m_where(where) {}

  void Write(STATUS_E step, const void* data, uint32_t length) {
    Do(step, [&] { return m_da.WriteData(data, length, DA_cmd::kTimeout, m_check_stop); });
  }
  void Write8(STATUS_E step, uint8_t value) { WriteNumber(step, value); }
  // A command begins.
  void Write8(STATUS_E step, DACommand code) {
    if (ok()) m_da.DropLateAnswers();
    WriteNumber(step, static_cast<uint8_t>(code));
  }
  void Write16(STATUS_E step, uint16_t value) { WriteNumber(step, value); }
  void Write32(STATUS_E step, uint32_t value) { WriteNumber(step, value); }
  void Write64(STATUS_E step, uint64_t value) { WriteNumber(step, value); }

  void Read(STATUS_E step, void* buffer, uint32_t length, uint32_t timeout_ms = DA_cmd::kTimeout) {
    Do(step, [&] { return m_da.ReadData(buffer, length, timeout_ms, m_check_stop); });
  }
  // They give 0 when this step or one before it fails.
  template <class Number>
  Number ReadNumber(STATUS_E step, uint32_t timeout_ms = DA_cmd::kTimeout) {
    Number value = 0;
    Do(step, [&] { return m_da.ReadNumber(&value, timeout_ms, m_check_stop); });
    return value;
  }
  uint8_t Read8(STATUS_E step, uint32_t timeout_ms = DA_cmd::kTimeout) {
    return ReadNumber<uint8_t>(step, timeout_ms);
  }
  uint16_t Read16(STATUS_E step) { return ReadNumber<uint16_t>(step); }
  uint32_t Read32(STATUS_E step, uint32_t timeout_ms = DA_cmd::kTimeout) {
    return ReadNumber<uint32_t>(step, timeout_ms);
  }
  uint64_t Read64(STATUS_E step) { return ReadNumber<uint64_t>(step); }

  // The agent says ACK. Anything else fails as `other`.
  void Ack(STATUS_E no_answer, STATUS_E other, uint32_t timeout_ms = DA_cmd::kTimeout) {
    const uint8_t answer = Read8(no_answer, timeout_ms);
    if (!ok() || answer == ACK) return;
    FuncTrace(TraceKind::kError, m_where).Print("non-ACK(0x%02X) return.", answer);
    Fail(other);
  }
  // The agent says ACK, or says no and why. Its status becomes the result; `no_status` when there
  // is none.
  void Permission(STATUS_E no_answer, STATUS_E no_status, uint32_t timeout_ms = DA_cmd::kTimeout) {
    if (Read8(no_answer, timeout_ms) != ACK) Refusal(no_status);
  }
  // The agent has said no, and now says why.
  void Refusal(STATUS_E no_status) { Refused(static_cast<STATUS_E>(Read32(no_status)), no_status); }
  // It has said why. A reason that would pass for success becomes `step`.
  void Refused(STATUS_E status, STATUS_E step) {
    if (!ok()) return;
    FuncTrace(TraceKind::kError, m_where).Print("\"%s\"(%d).", StatusToString(status), status);
    Fail(status);
    Fail(step);
  }
  // The agent tells a status, which becomes the result.
  void Status(STATUS_E no_status) {
    if (const uint32_t status = Read32(no_status))
      Refused(static_cast<STATUS_E>(status), no_status);
  }

  struct ConsentSteps {
    STATUS_E no_answer, no_status, refused, other;
  };
  // The agent says ACK, or NACK with a reason that only the log learns.
  void Consent(const ConsentSteps& steps, uint32_t timeout_ms = DA_cmd::kTimeout) {
    const uint8_t answer = Read8(steps.no_answer, timeout_ms);
    if (!ok() || answer == ACK) return;
    const FuncTrace error(TraceKind::kError, m_where);
    if (answer != NACK) {
      error.Print("invalid response (0x%02X) ", answer);
      return Fail(steps.other);
    }
    const STATUS_E reason = static_cast<STATUS_E>(Read32(steps.no_status));
    if (ok()) error.Print("%s(%d)", StatusToString(reason), reason);
    Fail(steps.refused);
  }

 private:
  template <class Number>
  void WriteNumber(STATUS_E step, Number value) {
    Do(step, [&] { return m_da.WriteNumber(value, DA_cmd::kTimeout, m_check_stop); });
  }

  DA_cmd& m_da;
  const bool m_check_stop;
  const std::source_location m_where;
};

// An exchange whose steps share their results, so that only the log can tell which has failed.
class NamedSteps : public AgentExchange {
 public:
  using AgentExchange::AgentExchange;

  AgentExchange& Next(const char* failure) {
    if (ok()) m_failure = failure;
    return *this;
  }
  // The agent says ACK to a command that it knows.
  void Supports(STATUS_E otherwise) {
    if (Next("Read CMD failed!").Read8(S_DA_TIMEOUT) != ACK) {
      Next("Function is not supported!").Fail(otherwise);
    }
  }
  STATUS_E Finish(std::source_location where = std::source_location::current()) const {
    if (!ok()) FuncTrace(TraceKind::kError, where).Print("%s", m_failure);
    return result();
  }

 private:
  const char* m_failure = "";
};

}  // namespace burnkit
