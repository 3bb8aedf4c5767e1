#include "BurnkitLib/bootrom/legacy_chips.h"

#include <algorithm>
#include <bit>

#include "BurnkitLib/bootrom/brom_exchange.h"
#include "BurnkitLib/bootrom/brom_pwr.h"
#include "BurnkitLib/bootrom/brom_qx2550.h"
#include "BurnkitLib/bootrom/brom_registers.h"
#include "BurnkitLib/bootrom/pmic.h"
#include "BurnkitLib/host/chip_types.h"
#include "BurnkitLib/host/debugconf.h"
#include "BurnkitLib/host/pause.h"
#include "BurnkitLib/host/target_settings.h"
#include "BurnkitLib/host/trace.h"

namespace burnkit {
namespace {

// An address of 0 stands for something that the chip hasn't.
struct LegacyRow {
  uint32_t bbchip_type;
  const char* class_name;  // in the log
  std::unique_ptr<BRom_Base> (*make)(const BRomSettings&, const BBChipID&, const LegacyRow&);

  bool is_narrow;  // watchdog and boot mode have 16 bits, and the real-time clock holds the power
  struct {
    uint32_t mode;             // its length and restart registers follow
    uint32_t second_mode = 0;  // of another one that must be disarmed
    uint16_t disarmed = 0;     // the mode below the write key
    uint16_t kept = 0;         // bits of the mode that stay as they are
    uint16_t timed = 0;        // the mode with a time-out; 0 when it can't be given one
    double tick_ms = 0;
    bool tells_reset = false;
  } watchdog;
  uint32_t remap = 0;
  uint32_t boot_mode;
  uint32_t usb = 0;
  struct {
    uint32_t selector = 0;
    uint32_t pll = 0;  // without one the selector alone tells the frequency
  } bus_clock = {};
  struct {
    uint32_t first = 0, count = 0;
    std::optional<uint32_t> version1_channel = {};
  } i2c = {};
  STATUS_E (*charge)(BRom_Base&, uint32_t mode) = nullptr;
};

// 1, 2 or 4, by two bits of a PLL's word.
uint32_t Factor(uint32_t word, int shift) { return 1u << std::min(word >> shift & 3, 2u); }

uint32_t PllBusFreq(BRomRegisters& r, uint32_t selector, uint32_t pll) {
  constexpr uint32_t kCrystal = 26000, kDividers[] = {1, 4, 5, 6};
  const uint32_t source = r.Read32(selector) & 3;
  uint32_t khz = source == 2 ? 197000 : kCrystal;
  if (source % 2 != 0) {
    const uint16_t control = r.Read16(pll);
    khz = ((control >> 8 & 0x7F) + 1) * Factor(control, 4) * kCrystal / Factor(control, 6);
    khz /= Factor(r.Read16(pll + 4), 4);
  }
  return khz / kDividers[r.Read32(selector + 4) >> 3 & 3];
}

uint32_t SelectedBusFreq(BRomRegisters& r, uint32_t selector) {
  const uint32_t value = r.Read16(selector);
  if (value <= 15 && std::has_single_bit(value + 1)) return 7680 * (value + 1);
  VelkTrace().Print("Brom_QX2610::GetBusFreq: invalid freq value!");
  return 0;
}

class BRom_Legacy : public BRom_QX2550 {
 public:
  BRom_Legacy(const BRomSettings& settings, const BBChipID& chip, const LegacyRow& row)
      : BRom_QX2550(settings, chip), m_row(row) {
    m_finishes_commands = row.is_narrow;
  }

  STATUS_E SetReg_LockPowerKey() override {
    return m_row.is_narrow ? BRom_QX2550::SetReg_LockPowerKey() : S_DONE;
  }
  STATUS_E SetReg_ReleasePowerKey() override {
    return m_row.is_narrow ? BRom_QX2550::SetReg_ReleasePowerKey() : S_DONE;
  }

  STATUS_E ForceCharge(uint32_t mode) override {
    if (mode == kChargeOff) return S_DONE;
    const auto& die = m_bbchip_id.DigitalDie;
    if (die.hw_code == 0x2630 && die.sw_ver == 0xE100) {
      FuncTrace(TraceKind::kWarn).Print("E1 chip not support, SKIPPED!!");
      return S_DONE;
    }
    return m_row.charge ? m_row.charge(*this, mode) : BRom_Base::ForceCharge(mode);
  }

  STATUS_E GetBusFreq(uint32_t* khz) override {
    const auto [selector, pll] = m_row.bus_clock;
    if (selector == 0) return BRom_Base::GetBusFreq(khz);
    BRomRegisters r(*this);
    const uint32_t found = pll != 0 ? PllBusFreq(r, selector, pll) : SelectedBusFreq(r, selector);
    *khz = r.ok() ? found : 0;
    if (r.ok()) VelkTrace().Print("%s::GetBusFreq: end (%u)", m_row.class_name, found);
    return r.result();
  }

  uint32_t GetI2CBaseAddr(uint32_t version, uint32_t channel) const override {
    const auto& i2c = m_row.i2c;
    if (channel >= i2c.count || (version == 1 && channel != i2c.version1_channel)) return 0;
    return i2c.first + channel * 0x1000;
  }

  STATUS_E BRom_SetWatchDogTimeout(uint32_t timeout_ms) override {
    constexpr uint16_t kRestartKey = 0x1971;
    const auto& watchdog = m_row.watchdog;
    if (watchdog.timed == 0) return S_DONE;
    BRomRegisters r(*this, watchdog.mode);
    const auto set = [&](const char* what, uint32_t offset, uint16_t value) {
      const uint16_t before = r.Read16(offset);
      r.Write16(offset, value);
      const uint16_t after = r.Read16(offset);
      if (r.ok()) FuncTrace().Print("%s Orig:0x%x, New Setting:0x%x...", what, before, after);
    };
    const uint32_t ticks = static_cast<uint32_t>((timeout_ms & 0xFFFF) / watchdog.tick_ms);
    set("SetTimeout Value", 4, static_cast<uint16_t>(ticks * 32 + 8));
    set("Restart Timer", 8, kRestartKey);
    set("Enable WatchDog", 0, watchdog.timed);
    return r.result();
  }

  STATUS_E SetReg_DisableWatchDogTimer() override {
    const auto& watchdog = m_row.watchdog;
    FuncTrace().Print("Start to disable WDT");
    BRomRegisters r(*this);
    if (m_row.is_narrow) {
      const uint16_t kept = watchdog.kept != 0 ? r.Read16(watchdog.mode) & watchdog.kept : 0;
      r.Write16(watchdog.mode, TargetSettings::Current()->watchdog_write_key << 8 | kept);
    } else {
      for (const uint32_t mode : {watchdog.mode, watchdog.second_mode}) {
        if (mode != 0) r.Write32(mode, WatchdogMode(watchdog.disarmed));
      }
    }
    if (!r.ok()) FuncTrace(TraceKind::kError).Print("Disable WDT failed, ret(%d)!", r.result());
    return MapFailure(r.result(), 1);
  }

  // Each read shows in the log.
  void Brom_RGUDump() override {
    if (!m_row.watchdog.tells_reset) return;
    VelkTrace().Print("%s::Brom_RGUDump: start", m_row.class_name);
    BRomRegisters r(*this, m_row.watchdog.mode);
    for (uint32_t offset = 0; offset <= 0x18; offset += 4) {
      m_row.is_narrow ? r.Read16(offset) : r.Read32(offset);
    }
    if (r.ok()) VelkTrace().Print("%s::Brom_RGUDump: end", m_row.class_name);
  }

  STATUS_E SetReg_Remap() override {
    if (m_row.remap == 0) return S_DONE;
    BRomRegisters r(*this);
    r.Update32(m_row.remap, ~0xFFFCu, 2);
    return MapFailure(r.result(), 1);
  }

  STATUS_E SetReg_BootMode(uint32_t mode) override {
    BRomRegisters r(*this, m_row.boot_mode);
    if (m_row.is_narrow) mode &= 0xFFFF;
    m_row.is_narrow ? r.Write16(0, mode) : r.Write32(0, mode);
    const uint32_t stored = m_row.is_narrow ? r.Read16(0) : r.Read32(0);
    return CheckBootMode(m_row.class_name, r.result(), mode, stored);
  }

  STATUS_E Brom_SetupUSB(uint32_t action) override {
    constexpr uint32_t kSoftConnect = 0x4000;
    if (m_row.usb == 0) return BRom_Base::Brom_SetupUSB(action);
    FuncTrace().Print("usb_base_addr(0x%x), usb_soft_conn(0x%x).", m_row.usb, kSoftConnect);
    return Brom_SetupUSBInternal(m_row.usb, kSoftConnect);
  }

 private:
  const LegacyRow& m_row;
};

// Its second processor is reset, in case that runs.
class BRom_QX2640 : public BRom_Legacy {
 public:
  using BRom_Legacy::BRom_Legacy;

  STATUS_E Init() override {
    constexpr uint32_t PWR_CTR1_REGISTER_ADDR = 0xC0009024, CPU1_RESET_REGISTER_ADDR = 0xC0009010;
    FuncTrace().Print("Enter QX2640 CPU1 init flow...");
    BRomRegisters r(*this);
    if (r.Read32(PWR_CTR1_REGISTER_ADDR) & 0x8000) {
      VelkTrace().Print("CPU1 is power on");
      const uint32_t reset = r.Read32(CPU1_RESET_REGISTER_ADDR);
      for (const uint32_t value : {reset | 2, reset & ~2u}) {
        Pause(1);
        r.Write32(CPU1_RESET_REGISTER_ADDR, value);
      }
      Pause(1);
      if (r.ok()) BRomRegisters(*this).Read32(CPU1_RESET_REGISTER_ADDR);  // for the log
    }
    return MapFailure(r.result(), S_BK_DA_INIT_SYNC_ERROR);
  }
};

// Its boot ROM has a wrapper for the power-management chip, and a command that it wants to see
// after the handshake and before a jump.
class BRom_QX2670 : public BRom_Legacy {
 public:
  using BRom_Legacy::BRom_Legacy;

  STATUS_E Init() override {
    return debugconf::instance().get_bool("brom.init", true) ? Synchronise() : S_DONE;
  }

  STATUS_E BRom_JumpDACmd(uint32_t jump_addr, bool waits_for_ack) override {
    const int method = debugconf::instance().get_int("jumpda.method", 1);
    if (method != 0 && method != 1) {
      FuncTrace(TraceKind::kError).Print("Untracked path!");
      return S_UNDEFINED_ERROR;
    }
    if (method == 1 && debugconf::instance().get_bool("jumpda.sync", true)) {
      if (const STATUS_E result = Synchronise()) return result;
    }
    return BRom_Legacy::BRom_JumpDACmd(jump_addr, waits_for_ack);
  }

  bool IsPWRCmdSupported(uint32_t version) const override { return version == 1; }
  STATUS_E Brom_WrapInitCmd() override { return Traced("Init", m_pwr.init()); }
  STATUS_E Brom_WrapDeInitCmd() override { return Traced("DeInit", m_pwr.deinit()); }
  STATUS_E Brom_WrapWrite16Cmd(uint16_t address, uint16_t value) override {
    return Traced("Write16", m_pwr.write16(address, value));
  }
  STATUS_E Brom_WrapRead16Cmd(uint16_t address, uint16_t* value) override {
    return Traced("Read16", m_pwr.read16(address, value));
  }

 private:
  STATUS_E Synchronise() {
    BRomExchange x(*this);
    x.Command(11, 0xDB);
    x.Read16(12, "get status");  // whatever it is
    return x.result();
  }

  static STATUS_E Traced(const char* what, STATUS_E result,
                         std::source_location where = std::source_location::current()) {
    if (result != S_DONE) FuncTrace(TraceKind::kError, where).Print("%s failed!", what);
    return result;
  }

  BRom_PWR m_pwr{*this};
};

template <class Chip>
std::unique_ptr<BRom_Base> Make(const BRomSettings& settings, const BBChipID& chip,
                                const LegacyRow& row) {
  return std::make_unique<Chip>(settings, chip, row);
}

constexpr LegacyRow LikeQX2630(uint32_t type, const char* name, decltype(LegacyRow::make) make) {
  return {.bbchip_type = type,
          .class_name = name,
          .make = make,
          .is_narrow = true,
          .watchdog = {.mode = 0xC0000000,
                       .kept = 0xFE,
                       .timed = 0x2215,
                       .tick_ms = 15.6,
                       .tells_reset = true},
          .remap = 0xC0003070,
          .boot_mode = 0xC1019008,
          .usb = 0xC1210000,
          .bus_clock = {0xC0001000, 0xC0007120},
          .i2c = {0xC1012000, 3, 2},
          .charge = pmic_fc_i2c};
}

constexpr LegacyRow kRows[] = {
    {.bbchip_type = QX2610,
     .class_name = "BRom_QX2610",
     .make = Make<BRom_Legacy>,
     .is_narrow = true,
     .watchdog = {.mode = 0x70025000, .timed = 0x2215, .tick_ms = 15.6},
     .remap = 0x70000070,
     .boot_mode = 0x70024008,
     .usb = 0x70050000,
     .bus_clock = {0x7002610C},
     .charge = pmic_fc_builtin},
    LikeQX2630(QX2630, "BRom_QX2630", Make<BRom_Legacy>),
    LikeQX2630(QX2640, "BRom_QX2640", Make<BRom_QX2640>),
    {.bbchip_type = QX2670,
     .class_name = "BRom_QX2670",
     .make = Make<BRom_QX2670>,
     .is_narrow = false,
     .watchdog = {.mode = 0x10000000,
                  .disarmed = 0x2224,
                  .timed = 0x0015,
                  .tick_ms = 1000 / 64.0,
                  .tells_reset = true},
     .remap = 0x10203070,
     .boot_mode = 0x10009008,
     .bus_clock = {0x10001000, 0x10007120},
     .i2c = {0x1100D000, 7},
     .charge = pmic_fc_wrap},
    {.bbchip_type = QX2680,
     .class_name = "BRom_QX2680",
     .make = Make<BRom_Legacy>,
     .is_narrow = false,
     .watchdog = {.mode = 0x10007000, .second_mode = 0x10000500},
     .boot_mode = 0x10206008},
};

}  // namespace

std::unique_ptr<BRom_Base> CreateLegacyChip(const BBChipID& chip, const BRomSettings& settings) {
  const auto* const row = std::ranges::find(kRows, chip.m_bbchip_type, &LegacyRow::bbchip_type);
  return row == std::end(kRows) ? nullptr : row->make(settings, chip, *row);
}

}  // namespace burnkit
