#include "BurnkitLib/bootrom/brom_pwr.h"

#include "BurnkitLib/bootrom/brom_exchange.h"

namespace burnkit {

STATUS_E BRom_PWR::init(uint32_t config, uint32_t timeout) {
  BRomExchange x(m_brom);
  x.Command(1, 0xC4);
  x.Echo32(1, config, "send config");
  x.Echo32(1, timeout, "send timeout");
  x.ZeroStatus(2);
  return x.result();
}

STATUS_E BRom_PWR::deinit() {
  BRomExchange x(m_brom);
  x.Command(1, 0xC5);
  x.ZeroStatus(2);
  return x.result();
}

STATUS_E BRom_PWR::write16(uint16_t address, uint16_t data) {
  BRomExchange x(m_brom);
  x.Command(1, 0xC7);
  x.Echo16(2, address, "send addr");
  x.Echo16(3, data, "send data");
  // Both come, also after a refusal.
  const uint16_t first = x.Read16(4, "get status", BRomExchange::kBusTime);
  const uint16_t second = x.Read16(4, "get status", BRomExchange::kBusTime);
  x.Accept(first);
  x.Accept(second);
  return x.result();
}

STATUS_E BRom_PWR::read16(uint16_t address, uint16_t* data) {
  BRomExchange x(m_brom);
  x.Command(1, 0xC6);
  x.Echo16(2, address, "send addr");
  x.ZeroStatus(4);
  x.ZeroStatus(6);
  const uint16_t value = x.Read16(8, "read data", BRomExchange::kBusTime);
  if (x.ok()) *data = value;
  return x.result();
}

std::optional<BRom_PWR> CreateBRomPWR(BRom_Base& brom, uint32_t version) {
  if (version != 1 || !brom.IsPWRCmdSupported(version)) return std::nullopt;
  return BRom_PWR(brom);
}

}  // namespace burnkit
