#include "BurnkitLib/agent/registers.h"

#include <type_traits>

#include "BurnkitLib/agent/agent_exchange.h"
#include "BurnkitLib/agent/command_codes.h"
#include "BurnkitLib/agent/unexported.h"
#include "System/text.h"

namespace burnkit {
namespace {

// A constant value is written. Any other is read, as an `OnWire`.
template <class OnWire, class Address, class Value>
STATUS_E Access(DA_cmd& da, DACommand code, const char* name, Address address, Value& value,
                std::source_location where = std::source_location::current()) {
  constexpr bool kWrites = std::is_const_v<Value>;
  AgentExchange x(da, /*check_stop=*/true, where);
  x.Write8(1, code);
  x.Do(2, [&] { return da.WriteNumber(address); });
  if constexpr (kWrites) {
    x.Do(3, [&] { return da.WriteNumber<OnWire>(value); });
  } else {
    const OnWire read = x.ReadNumber<OnWire>(3);
    if (x.ok()) value = static_cast<Value>(read);
  }
  x.Ack(4, 5);

  if (x.result() == S_STOP) FuncTrace(TraceKind::kDebug, where).Print("operation canceled");
  if (!Steps::IsStepNumber(x.result())) return x.result();
  constexpr int kDigits = 2 * sizeof(Address);
  const std::string steps[] = {sys::Format("send %s", name), "send REG_ADDR",
                               kWrites ? "send REG_VALUE" : "read REG_VALUE", "wait for ACK",
                               "wait for ACK"};
  std::string written;
  if constexpr (kWrites) written = sys::Format("<--0x%0*x", kDigits, unsigned{value});
  FuncTrace(TraceKind::kError, where)
      .Print("{Reg[%0*x]%s}: %s fail.", kDigits, unsigned{address}, written.c_str(),
             steps[x.result() - 1].c_str());
  return x.result();
}

}  // namespace

STATUS_E CMD_WriteReg16(DA_cmd& da, uint32_t address, const uint16_t value) {
  return Access<uint16_t>(da, DA_WRITE_REG16_CMD, "DA_WRITE_REG16_CMD", address, value);
}

STATUS_E CMD_ReadReg16(DA_cmd& da, uint32_t address, uint16_t* value) {
  return Access<uint16_t>(da, DA_READ_REG16_CMD, "DA_READ_REG16_CMD", address, *value);
}

STATUS_E CMD_WriteReg32(DA_cmd& da, uint32_t address, const uint32_t value) {
  return Access<uint32_t>(da, DA_WRITE_REG32_CMD, "DA_WRITE_REG32_CMD", address, value);
}

STATUS_E CMD_ReadReg32(DA_cmd& da, uint32_t address, uint32_t* value) {
  return Access<uint32_t>(da, DA_READ_REG32_CMD, "DA_READ_REG32_CMD", address, *value);
}

STATUS_E CMD_WritePwr16(DA_cmd& da, uint16_t address, const uint16_t value) {
  return Access<uint16_t>(da, DA_PWR_WRITE16_CMD, "DA_PWR_WRITE16_CMD", address, value);
}

STATUS_E CMD_ReadPwr16(DA_cmd& da, uint16_t address, uint16_t* value) {
  return Access<uint16_t>(da, DA_PWR_READ16_CMD, "DA_PWR_READ16_CMD", address, *value);
}

STATUS_E CMD_WritePwr8(DA_cmd& da, uint8_t address, const uint8_t value) {
  return Access<uint8_t>(da, DA_PWR_WRITE8_CMD, "DA_PWR_WRITE8_CMD", address, value);
}

STATUS_E CMD_ReadPwr8(DA_cmd& da, uint8_t address, uint8_t* value) {
  return Access<uint16_t>(da, DA_PWR_READ8_CMD, "DA_PWR_READ8_CMD", address, *value);
}

}  // namespace burnkit
