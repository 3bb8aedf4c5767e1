#include "BurnkitLib/bootrom/pmic.h"

#include <functional>
#include <vector>

#include "BurnkitLib/bootrom/brom_pwr.h"
#include "BurnkitLib/bootrom/unexported.h"
#include "BurnkitLib/host/debugconf.h"
#include "BurnkitLib/host/steps.h"
#include "BurnkitLib/host/trace.h"

namespace burnkit {
namespace {

using Where = std::source_location;

constexpr size_t kLongestTransfer = 8;
constexpr uint32_t kPmicChannel = 2;

// The bits of `mask` are cleared, those of `value` set.
struct Update {
  uint32_t address;
  uint16_t mask, value;
};
struct Plain {
  uint8_t address, value;
};

constexpr Update kI2CCharger[] = {
    {0x38, 0x20, 0x20}, {0x28, 0x02, 0x02}, {0x27, 0x07, 0x07}, {0x25, 0x0F, 0x0C},
    {0x2E, 0x10, 0x00}, {0x23, 0x08, 0x08}, {0x38, 0x04, 0x04}, {0x21, 0x18, 0x18},
    {0x31, 0x08, 0x08}, {0x33, 0x03, 0x03},
};
constexpr Plain kPlainI2CCharger[] = {
    {0x38, 0x30}, {0x28, 0x82}, {0x27, 0x47}, {0x25, 0x0C}, {0x2E, 0x00},
    {0x23, 0x8C}, {0x38, 0x34}, {0x21, 0x7B}, {0x31, 0x08}, {0x33, 0x03},
};
constexpr Update kWrappedCharger[] = {
    {0x000E, 0x0001, 0x0001}, {0x000C, 0x000F, 0x0009}, {0x0008, 0x000F, 0x000C},
    {0x001A, 0x0010, 0x0000}, {0x0000, 0x0018, 0x0018}, {0x0020, 0x0008, 0x0008},
};
constexpr Update kBuiltinCharger[] = {
    {0x7002FE84, 0, 0x0004},      {0x7002FA0C, 0x1000, 0}, {0x7002FA0C, 0, 0x00C0},
    {0x7002FA08, 0x0500, 0x1200}, {0x7002FA18, 0x0010, 0}, {0x7002FA00, 0, 0x1800},
    {0x7002FA20, 0, 0x0800},      {0x7002FA28, 0, 0x0100}, {0x7002FA24, 0, 0x0100},
};

// CHR_CON7, and its bit that is set without a battery.
struct BatteryBit {
  uint32_t address;
  uint16_t missing;
};
constexpr BatteryBit kI2CBattery{0x28, 0x80}, kWrappedBattery{0x000E, 0x1000};

constexpr Plain kFpgaPatterns[] = {{0xFF, 0x00}, {0x61, 0x04}, {0x68, 0x00},
                                   {0x6A, 0x00}, {0x00, 0x6E}, {0x1B, 0x0C},
                                   {0x08, 0x44}, {0x11, 0x55}, {0x1A, 0x68}};

// Work on a power-management chip, however it is reached. The first failure is the result, and the
// log has it; after it nothing is sent and registers read as 0.
class Pmic : public Steps {
 public:
  explicit Pmic(BRom_I2C& i2c)
      : m_name("i2c"),
        m_read([&i2c](uint32_t address, uint16_t* value) {
          uint8_t bytes[] = {static_cast<uint8_t>(address), 0};
          const STATUS_E result = i2c_read(i2c, kPmicSlave, {bytes, 1}, {bytes + 1, 1});
          *value = bytes[1];
          return result;
        }),
        m_write([&i2c](uint32_t address, uint16_t value) {
          const uint8_t bytes[] = {static_cast<uint8_t>(address), static_cast<uint8_t>(value)};
          return i2c_write(i2c, kPmicSlave, bytes, {});
        }) {}
  explicit Pmic(BRom_PWR& pwr)
      : m_name("pwr"),
        m_read(std::bind_front(&BRom_PWR::read16, &pwr)),
        m_write(std::bind_front(&BRom_PWR::write16, &pwr)) {}
  explicit Pmic(BRom_Base& brom)
      : m_name("reg"),
        m_read([&brom](uint32_t address, uint16_t* value) {
          return brom.BRom_ReadCmd16(address, {value, 1});
        }),
        m_write([&brom](uint32_t address, uint16_t value) {
          return brom.BRom_WriteCmd16(address, {&value, 1});
        }) {}

  void Call(const char* name, const std::function<STATUS_E()>& call,
            Where where = Where::current()) {
    if (!ok()) return;
    Fail(call());
    if (!ok()) FuncTrace(TraceKind::kError, where).Print("%s_%s()=%d", m_name, name, result());
  }

  uint16_t Read(uint32_t address) {
    uint16_t value = 0;
    Call("read", [&] { return m_read(address, &value); });
    return ok() ? value : 0;
  }
  void Write(uint32_t address, uint16_t value) {
    Call("write", [&] { return m_write(address, value); });
  }
  void Expect(const char* test, uint32_t address, uint16_t expected) {
    const uint16_t value = Read(address);
    if (!ok() || value == expected) return;
    FuncTrace(TraceKind::kError)
        .Print("%s mismatch(%02X: %02X<->%02X)", test, address, value, expected);
    Fail(1);
  }

  void Apply(std::span<const Update> updates) {
    for (const auto& [address, mask, value] : updates) {
      const uint16_t before = Read(address), wanted = (before & ~mask) | value;
      Write(address, wanted);
      const uint16_t after = Read(address);
      if (!ok()) return;
      FuncTrace().Print("[%04X] %08X -> %08X|%08X = %08X (%08X)", address, before, before, value,
                        wanted, after);
    }
  }

  bool IsToCharge(uint32_t mode, BatteryBit battery) {
    if (mode == kChargeOn && ok()) FuncTrace().Print("forcely on.");
    if (mode != kChargeWithoutBattery) return true;
    const uint16_t value = Read(battery.address);
    if (!ok()) return false;
    const bool is_present = !(value & battery.missing);
    FuncTrace().Print("CHR_CON7(%02X)=%02X, BatteryExist(%d)", battery.address, value, is_present);
    return !is_present;
  }

  void Show(uint32_t address) {
    const uint16_t value = Read(address);
    if (ok()) VelkTrace().Print("pmic[%02X, %02X]=%02X", kPmicSlave, address, value);
  }

 private:
  const char* m_name;
  std::function<STATUS_E(uint32_t, uint16_t*)> m_read;
  std::function<STATUS_E(uint32_t, uint16_t)> m_write;
};

const debugconf& Switches() { return debugconf::instance(); }

STATUS_E NoDriver(const char* name, Where where = Where::current()) {
  FuncTrace(TraceKind::kError, where).Print("can't create %s driver()", name);
  return S_UNSUPPORTED_OPERATION;
}

bool FitsOneTransfer(const char* name, uint8_t slave, size_t first, size_t second) {
  if (first + second <= kLongestTransfer) return true;
  VelkTrace(TraceKind::kError)
      .Print("%s(%02X): invalid length (%zu+%zu > %zu)!!", name, slave, first, second,
             kLongestTransfer);
  return false;
}

void pmic_init(BRom_I2C& i2c, Pmic& pmic) {
  pmic.Call("init", [&] { return i2c.init(Switches().get_hex("pmic.ctrl", 0)); });
  pmic.Call("set_speed", [&] { return i2c.set_speed(BRom_I2C::kStandardMode, 100); });
  if (!Switches().get_bool("pmic.debug", false)) return;
  for (const Update& update : kI2CCharger) pmic.Show(update.address);
}

// For the log alone, so it can't fail the work.
void pmic_dump(BRom_I2C& i2c) {
  Pmic pmic(i2c);
  for (uint32_t address = 0x21; address <= 0x3D; ++address) pmic.Show(address);
}

STATUS_E TestI2C(BRom_Base& brom, uint32_t channel, uint32_t control, bool compares) {
  const auto i2c = CreateBRomI2C(brom, BRom_I2C::BRom_I2C_CMDV2, channel);
  if (!i2c) return NoDriver("i2c");
  Pmic pmic(*i2c);
  pmic.Call("init", [&] { return i2c->init(Switches().get_hex("i2c.ctrl", control)); });
  for (const auto& [address, value] : kFpgaPatterns) {
    pmic.Show(address);
    pmic.Write(address, value);
    compares ? pmic.Expect("RW", address, value) : pmic.Show(address);
  }
  pmic.Call("deinit", [&] { return i2c->deinit(); });
  return pmic.result();
}

STATUS_E TestWithWrapper(BRom_Base& brom, const std::function<void(Pmic&)>& test) {
  std::optional<BRom_PWR> pwr = CreateBRomPWR(brom);
  if (!pwr) return NoDriver("pwr");
  Pmic pmic(*pwr);
  pmic.Call("init", [&] {
    return pwr->init(Switches().get_hex("pwr.config", BRom_PWR::kUsualConfig),
                     Switches().get_hex("pwr.timeout", 0));
  });
  if (pmic.ok()) test(pmic);
  pmic.Call("deinit", [&] { return pwr->deinit(); });
  return pmic.result();
}

}  // namespace

STATUS_E i2c_read(BRom_I2C& i2c, uint8_t slave, std::span<const uint8_t> written,
                  std::span<uint8_t> read) {
  if (!FitsOneTransfer("i2c_read", slave, written.size(), read.size())) return kI2CTooLong;
  const STATUS_E result = i2c_write(i2c, slave, written, {});
  return result == S_DONE ? i2c.read8(slave, read) : result;
}

STATUS_E i2c_write(BRom_I2C& i2c, uint8_t slave, std::span<const uint8_t> first,
                   std::span<const uint8_t> second) {
  if (!FitsOneTransfer("i2c_write", slave, first.size(), second.size())) return kI2CTooLong;
  std::vector<uint8_t> bytes(first.begin(), first.end());
  bytes.insert(bytes.end(), second.begin(), second.end());
  const STATUS_E result = i2c.write8(slave, bytes);
  if (result != S_DONE) VelkTrace(TraceKind::kError).Print("i2c_write(%02X): %d", slave, result);
  return result;
}

STATUS_E InitPMIC(BRom_Base& brom) {
  const auto i2c = CreateBRomI2C(brom, BRom_I2C::BRom_I2C_CMDV1, kPmicChannel);
  if (!i2c) return NoDriver("i2c");
  Pmic pmic(*i2c);
  pmic_init(*i2c, pmic);
  return pmic.result();
}

STATUS_E DeInitPMIC(BRom_Base& brom) {
  const auto i2c = CreateBRomI2C(brom, BRom_I2C::BRom_I2C_CMDV1, kPmicChannel);
  return i2c ? i2c->deinit() : NoDriver("i2c");
}

STATUS_E pmic_fc_i2c(BRom_Base& brom, uint32_t mode) {
  const auto i2c = CreateBRomI2C(brom, Switches().get_int("pmic.drv", BRom_I2C::BRom_I2C_CMDV1),
                                 Switches().get_int("pmic.id", kPmicChannel));
  if (!i2c) return NoDriver("i2c");
  Pmic pmic(*i2c);
  pmic_init(*i2c, pmic);
  if (pmic.IsToCharge(mode, kI2CBattery)) pmic.Apply(kI2CCharger);
  if (pmic.ok() && Switches().get_bool("pmic.debug", false)) pmic_dump(*i2c);
  pmic.Call("deinit", [&] { return i2c->deinit(); });
  return pmic.result();
}

STATUS_E pmic_fc_rw(BRom_Base& brom, uint32_t mode) {
  const auto i2c = CreateBRomI2C(brom, BRom_I2C::BRom_I2C_RW, kPmicChannel);
  if (!i2c) return NoDriver("i2c");
  Pmic pmic(*i2c);
  pmic.Call("init", [&] { return i2c->init(Switches().get_hex("pmic.ctrl", 0)); });
  if (pmic.IsToCharge(mode, kI2CBattery)) {
    for (const auto& [address, value] : kPlainI2CCharger) pmic.Write(address, value);
  }
  pmic.Call("deinit", [&] { return i2c->deinit(); });
  return pmic.result();
}

STATUS_E pmic_fc_wrap(BRom_Base& brom, uint32_t mode) {
  std::optional<BRom_PWR> pwr = CreateBRomPWR(brom);
  if (!pwr) return NoDriver("pwr");
  Pmic pmic(*pwr);
  pmic.Call("init", [&] { return pwr->init(); });
  if (!pmic.ok() && pmic.result() != S_STOP) {
    // The download may well succeed without.
    FuncTrace(TraceKind::kError).Print("Hi boy, Target not support PMIC command!");
    return S_DONE;
  }
  if (pmic.IsToCharge(mode, kWrappedBattery)) pmic.Apply(kWrappedCharger);
  pmic.Call("deinit", [&] { return pwr->deinit(); });
  return pmic.result();
}

STATUS_E pmic_fc_builtin(BRom_Base& brom, uint32_t mode) {
  if (mode == kChargeWithoutBattery) return S_UNSUPPORTED_OPERATION;
  Pmic pmic(brom);
  pmic.Apply(kBuiltinCharger);
  return pmic.result();
}

STATUS_E fpga_i2c(BRom_Base& brom) { return TestI2C(brom, 2, 2, /*compares=*/false); }

STATUS_E fpga_pwr(BRom_Base& brom) {
  return TestWithWrapper(brom, [](Pmic& pmic) {
    constexpr uint16_t kAfterReset[] = {0x0001, 0x00F2, 0x0004, 0x0080, 0x000F, 0x0000, 0x0001};
    constexpr uint32_t kScratch = 0x184;
    for (uint32_t i = 0; i < std::size(kAfterReset); ++i)
      pmic.Expect("read", 2 * i, kAfterReset[i]);
    const uint16_t saved = pmic.Read(kScratch);
    for (const uint16_t pattern : {0x5A5A, 0xA5A5}) {
      pmic.Write(kScratch, pattern);
      pmic.Expect("RW", kScratch, pattern);
    }
    pmic.Write(kScratch, saved);
  });
}

STATUS_E fpga_pwr_i2c(BRom_Base& brom) {
  return TestWithWrapper(brom,
                         [&](Pmic& pmic) { pmic.Fail(TestI2C(brom, 4, 9, /*compares=*/true)); });
}

}  // namespace burnkit
