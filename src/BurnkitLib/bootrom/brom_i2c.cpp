#include "BurnkitLib/bootrom/brom_i2c.h"

#include <optional>

#include "BurnkitLib/bootrom/brom_exchange.h"
#include "BurnkitLib/bootrom/brom_registers.h"
#include "BurnkitLib/host/deadline.h"

namespace burnkit {
namespace {

class BRom_I2C_CMD : public BRom_I2C {
 public:
  BRom_I2C_CMD(BRom_Base& brom, uint8_t first_command, std::optional<uint32_t> channel)
      : m_brom(brom), m_first_command(first_command), m_channel(channel) {}

  STATUS_E init(uint32_t param) override {
    BRomExchange x(m_brom);
    STATUS_E step = Begin(x, kInit);
    if (m_channel) x.Echo32(step++, param, "send param");
    x.ZeroStatus(step);
    return x.result();
  }

  STATUS_E deinit() override {
    BRomExchange x(m_brom);
    x.ZeroStatus(Begin(x, kDeinit));
    return x.result();
  }

  STATUS_E write8(uint8_t slave, std::span<const uint8_t> data) override {
    BRomExchange x(m_brom);
    const STATUS_E step = BeginTransfer(x, kWrite, slave, data.size());
    x.Write(step, data, "write data");
    x.ZeroStatus(step + 1);
    return x.result();
  }

  STATUS_E read8(uint8_t slave, std::span<uint8_t> data) override {
    BRomExchange x(m_brom);
    const STATUS_E step = BeginTransfer(x, kRead, slave, data.size());
    x.ZeroStatus(step);
    x.Read(step + 2, data, "read data", BRomExchange::kBusTime);
    return x.result();
  }

  STATUS_E set_speed(uint32_t mode, uint32_t khz) override {
    BRomExchange x(m_brom);
    const STATUS_E step = Begin(x, kSetSpeed);
    x.Echo32(step, mode, "send mode");
    x.Echo32(step + 1, khz, "send khz");
    x.ZeroStatus(step + 2);
    x.ZeroStatus(step + 4);
    return x.result();
  }

 private:
  enum Operation : uint8_t { kInit, kDeinit, kWrite, kRead, kSetSpeed };

  // Both give the number of the next step.
  STATUS_E Begin(BRomExchange& x, Operation operation) const {
    x.Command(1, m_first_command + operation);
    if (!m_channel) return 2;
    x.Echo32(2, *m_channel, "send channel");
    return 3;
  }
  STATUS_E BeginTransfer(BRomExchange& x, Operation operation, uint8_t slave, size_t length) const {
    const STATUS_E step = Begin(x, operation);
    x.Echo32(step, slave, "send slave addr");
    x.Echo32(step + 1, static_cast<uint32_t>(length), "send read length");
    x.ZeroStatus(step + 2);
    return step + 4;
  }

  BRom_Base& m_brom;
  const uint8_t m_first_command;
  const std::optional<uint32_t> m_channel;
};

class BRom_I2C_Registers : public BRom_I2C {
 public:
  BRom_I2C_Registers(BRom_Base& brom, uint32_t base) : m_brom(brom), m_base(base) {}

  STATUS_E init(uint32_t) override {
    BRomRegisters r(m_brom, m_base);
    r.Write32(kSoftReset, 1);
    r.Update32(I2C_SET_TRANS_CTRL, kControlBits, kControl);
    if (r.ok()) r.Fail(set_speed(kStandardMode, 100));
    r.Write16(I2C_CLR_INTR_STATUS, kAllInterrupts);
    r.Write32(I2C_START_TRANSAC, 0);
    return r.result();
  }

  STATUS_E deinit() override {
    BRomRegisters r(m_brom, m_base);
    r.Write32(kSoftReset, 1);
    return r.result();
  }

  STATUS_E write8(uint8_t slave, std::span<const uint8_t> data) override {
    if (data.empty()) return kFirstWriteError;
    BRomRegisters r(m_brom, m_base);
    SetUp(r, slave & ~1u, data.size());
    for (const uint8_t byte : data) r.Write16(I2C_WRITE_BYTE, byte);
    return Finish(r, Transfer(r, /*reads=*/false));
  }

  STATUS_E read8(uint8_t slave, std::span<uint8_t> data) override {
    if (data.empty()) return kFirstReadError;
    BRomRegisters r(m_brom, m_base);
    SetUp(r, slave | 1u, data.size());
    const STATUS_E outcome = Transfer(r, /*reads=*/true);
    if (outcome == S_DONE) {
      for (uint8_t& byte : data) byte = static_cast<uint8_t>(r.Read16(I2C_READ_BYTE));
    }
    return Finish(r, outcome);
  }

  // The fastest timing that isn't above `khz`.
  STATUS_E set_speed(uint32_t mode, uint32_t khz) override {
    uint32_t bus_khz = 0;
    if (const STATUS_E result = m_brom.GetBusFreq(&bus_khz)) return result;
    const uint32_t source = bus_khz / 4, most_steps = mode == kHighSpeedMode ? 8 : 64;
    uint32_t samples = 8, steps = most_steps, least_loss = source;
    for (uint32_t sample = 1; sample <= 8; ++sample) {
      for (uint32_t step = 1; step <= most_steps; ++step) {
        const uint32_t frequency = source / 2 / (sample * step);
        if (frequency > khz || khz - frequency >= least_loss) continue;
        least_loss = khz - frequency;
        samples = sample;
        steps = step;
      }
    }
    if (source / (2 * samples * steps) > khz) return kTooSlow;

    BRomRegisters r(m_brom, m_base);
    if (mode == kHighSpeedMode) {
      r.Update32(I2C_SET_HS_MODE, ~0x7700u, (samples - 1) << 12 | (steps - 1) << 8);
    } else {
      r.Update32(kTiming, 0x73F, (samples - 1) << 8 | (steps - 1));
    }
    r.Update32(I2C_SET_HS_MODE, 1, mode == kHighSpeedMode);
    return r.result();
  }

 private:
  enum Offset : uint32_t {
    I2C_READ_BYTE = 0,
    I2C_WRITE_BYTE = 0,
    I2C_SET_SLAVE_ADDR = 4,
    I2C_SET_INTR_MASK = 8,
    I2C_CLR_INTR_MASK = 8,
    I2C_CLR_INTR_STATUS = 12,
    kInterruptStatus = 12,
    I2C_SET_TRANS_CTRL = 16,
    I2C_SET_TRANS_LEN = 20,
    I2C_SET_TRANSAC_LEN = 24,
    kTiming = 32,
    I2C_START_TRANSAC = 36,
    kFifoState = 48,
    I2C_FIFO_CLR_ADDR = 56,
    I2C_SET_HS_MODE = 72,
    kSoftReset = 80,
  };
  static constexpr uint32_t kControlBits = 0x7E, kControl = 40;
  static constexpr uint16_t kAllInterrupts = 7;

  static void SetUp(BRomRegisters& r, uint32_t address, size_t length) {
    r.Write32(I2C_SET_SLAVE_ADDR, address);
    r.Update32(I2C_SET_TRANS_LEN, 0xFF, length & 0xFF);
    r.Write32(I2C_SET_TRANSAC_LEN, 1);
    r.Write32(I2C_SET_INTR_MASK, kAllInterrupts);
    r.Write32(I2C_FIFO_CLR_ADDR, 1);
    r.Update32(I2C_SET_TRANS_CTRL, kControlBits, kControl);
  }

  // What the bus makes of it. A failure of the line is in `r`.
  static STATUS_E Transfer(BRomRegisters& r, bool reads) {
    const STATUS_E first_error = reads ? kFirstReadError : kFirstWriteError;
    r.Write32(I2C_START_TRANSAC, 1);
    STATUS_E outcome = first_error + 3;
    for (const Deadline deadline(200); r.ok();) {
      const bool is_last = deadline.IsOver();
      const bool lacks_data = reads && (r.Read16(kFifoState) & 1);
      const uint16_t interrupts = r.Read16(kInterruptStatus);
      if ((interrupts & 1) && !lacks_data) {
        outcome = S_DONE;
      } else if (interrupts & 6) {
        outcome = first_error + (interrupts & 4 ? 1 : 2);
      } else if (!is_last) {
        continue;
      }
      break;
    }
    r.Write16(I2C_CLR_INTR_STATUS, kAllInterrupts);
    return outcome;
  }

  static STATUS_E Finish(BRomRegisters& r, STATUS_E outcome) {
    r.Update32(I2C_CLR_INTR_MASK, kAllInterrupts, 0);
    return r.ok() ? outcome : r.result();
  }

  BRom_Base& m_brom;
  const uint32_t m_base;
};

}  // namespace

std::unique_ptr<BRom_I2C> CreateBRomI2C(BRom_Base& brom, uint32_t version, uint32_t channel) {
  const uint32_t base = brom.GetI2CBaseAddr(version, channel);
  if (base == 0) return nullptr;
  switch (version) {
    case BRom_I2C::BRom_I2C_CMDV1:
      return std::make_unique<BRom_I2C_CMD>(brom, 0xB0, std::nullopt);
    case BRom_I2C::BRom_I2C_CMDV2:
      return std::make_unique<BRom_I2C_CMD>(brom, 0xB6, channel);
    case BRom_I2C::BRom_I2C_RW:
      return std::make_unique<BRom_I2C_Registers>(brom, base);
  }
  return nullptr;
}

}  // namespace burnkit
