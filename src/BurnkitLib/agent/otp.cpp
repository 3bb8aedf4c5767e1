#include "BurnkitLib/agent/unexported.h"

#include <cstring>

#include "BurnkitLib/agent/agent_exchange.h"

namespace burnkit {
namespace {

class OtpExchange : public AgentExchange {
 public:
  OtpExchange(DA_cmd& da, uint8_t code, DACommand emmc_code, const char* name,
              std::source_location where = std::source_location::current())
      : AgentExchange(da, /*check_stop=*/true, where),
        m_code(code),
        m_is_emmc(code == emmc_code),
        m_name(name),
        m_where(where) {}

  bool is_emmc() const { return m_is_emmc; }
  size_t unit() const { return m_is_emmc ? 1 : 2; }

  void Begin() {
    if (!ok()) return;
    FuncTrace(TraceKind::kDebug, m_where)
        .Print("send DA_%sOTP_%s_CMD(0x%02X).", m_is_emmc ? "EMMC_" : "", m_name, m_code);
    Write8(1, DACommand{m_code});
  }
  void Begin(uint64_t extra) {
    Begin();
    if (m_is_emmc) Write64(2, extra);
  }
  void Begin(uint32_t offset, size_t length, uint64_t extra) {
    if (length % unit() != 0 || length > UINT32_MAX) Fail(S_INVALID_ARGUMENTS);
    Begin();
    Write32(2, offset);
    Write32(3, static_cast<uint32_t>(length));
    if (m_is_emmc) Write64(4, extra);
  }

  // The agent's status is only for the log.
  void Check(STATUS_E no_status, STATUS_E refused) {
    const STATUS_E status = static_cast<STATUS_E>(Read32(no_status));
    if (status == S_DONE) return;
    FuncTrace(TraceKind::kError, m_where)
        .Print("fail,error code: \"%s\"(%d)!", StatusToString(status), status);
    Fail(refused);
  }

 private:
  const uint8_t m_code;
  const bool m_is_emmc;
  const char* const m_name;
  const std::source_location m_where;
};

}  // namespace

STATUS_E CMD_OTP_CheckDevice(DA_cmd& da, uint8_t code) {
  OtpExchange x(da, code, DA_EMMC_OTP_CHECKDEVICE_CMD, "CHECKDEVICE");
  x.Begin();
  x.Check(2, 3);
  return x.result();
}

STATUS_E CMD_OTP_GetSize(DA_cmd& da, uint32_t* size, uint8_t code) {
  OtpExchange x(da, code, DA_EMMC_OTP_GETSIZE_CMD, "GETSIZE");
  x.Begin();
  x.Check(2, 3);
  *size = x.Read32(4);
  if (x.ok()) FuncTrace().Print("OK.  OTP Size is 0x%08X. ", *size);
  return x.result();
}

STATUS_E CMD_OTP_Read(DA_cmd& da, uint32_t offset, std::span<uint8_t> data, uint8_t code,
                      uint64_t extra) {
  OtpExchange x(da, code, DA_EMMC_OTP_READ_CMD, "READ");
  x.Begin(offset, data.size(), extra);
  for (size_t at = 0; at < data.size() && x.ok(); at += x.unit()) {
    x.Check(5, 6);
    const uint16_t value = x.is_emmc() ? x.Read8(7) : x.Read16(8);
    if (!x.ok()) break;
    std::memcpy(&data[at], &value, x.unit());  // the low byte comes first
    FuncTrace().Print(" [0x%08zX]  Read Data is 0x%04X. ", offset + at, value);
  }
  return x.result();
}

STATUS_E CMD_OTP_Program(DA_cmd& da, uint32_t offset, std::span<const uint8_t> data, uint8_t code,
                         uint64_t extra) {
  OtpExchange x(da, code, DA_EMMC_OTP_PROGRAM_CMD, "PROGRAM");
  x.Begin(offset, data.size(), extra);
  for (size_t at = 0; at < data.size() && x.ok(); at += x.unit()) {
    uint16_t value = 0;
    std::memcpy(&value, &data[at], x.unit());
    x.is_emmc() ? x.Write8(5, data[at]) : x.Write16(6, value);
    x.Check(7, 8);
    if (x.ok()) FuncTrace().Print(" [0x%08zX]  Program Data is 0x%04X. ", offset + at, value);
  }
  return x.result();
}

STATUS_E CMD_OTP_Lock(DA_cmd& da, uint8_t code, uint64_t extra) {
  OtpExchange x(da, code, DA_EMMC_OTP_LOCK_CMD, "LOCK");
  x.Begin(extra);
  x.Status(3);
  return x.result();
}

STATUS_E CMD_OTP_Lock_CheckStatus(DA_cmd& da, uint8_t code, uint64_t extra) {
  OtpExchange x(da, code, DA_EMMC_OTP_LOCK_CHECK_DONE_CMD, "LOCK_CHECK_DONE");
  x.Begin(extra);
  const STATUS_E status = static_cast<STATUS_E>(x.Read32(3));
  if (!x.ok()) return x.result();
  switch (status) {
    case S_DA_NOR_OTP_LOCKED:
    case S_DA_NAND_OTP_LOCKED:
    case S_DA_EMMC_OTP_LOCKED:
      FuncTrace().Print("OTP is Locked !!");
      return S_DA_OTP_LOCKED;
    case S_DA_NOR_OTP_UNLOCKED:
    case S_DA_NAND_OTP_UNLOCKED:
    case S_DA_EMMC_OTP_UNLOCKED:
      FuncTrace().Print("OTP is UnLocked !!");
      return S_DA_OTP_UNLOCKED;
    default:
      FuncTrace(TraceKind::kError)
          .Print("fail,error code:\"%s\"(%d) !", StatusToString(status), status);
      return status;
  }
}

}  // namespace burnkit
