#include "BurnkitLib/bootrom/rtc.h"

#include "BurnkitLib/bootrom/chip_reg_map.h"
#include "BurnkitLib/host/deadline.h"
#include "BurnkitLib/host/steps.h"
#include "BurnkitLib/host/target_settings.h"
#include "BurnkitLib/host/trace.h"

namespace burnkit {
namespace {

constexpr uint16_t kReloading = 0x40;  // in RTC_BBPU

// Each operation fails under the step that it is given.
class RTC : public Steps {
 public:
  explicit RTC(BRom_Base& brom) : m_brom(brom), m_map(brom.GetBBChipType()) {
    const auto settings = TargetSettings::Current();
    const auto need = [&](const Setting<uint16_t>& setting) {
      if (!setting.Need()) Fail(S_UNSUPPORTED_OPERATION);
      return setting.value.value_or(0);
    };
    m_keys = {need(settings->rtc_power_key1), need(settings->rtc_power_key2)};
    m_unlock = {need(settings->rtc_unlock1), need(settings->rtc_unlock2)};
    m_latch = need(settings->rtc_latch);
    m_release = need(settings->rtc_release);
    if (!m_map.Has(RTC_BBPU)) Fail(S_UNSUPPORTED_OPERATION);
  }

  void LatchPower() {
    WaitReload(1);
    if (!PowerKeysMatched(1)) {
      Write(2, RTC_CLR1, 0);
      Write(3, RTC_CLR2, 0);
      Write(4, RTC_CLR3, 0);
      Commit(5);
      WaitReload(6);
      Write(7, RTC_POWERKEY1, m_keys[0]);
      Write(8, RTC_POWERKEY2, m_keys[1]);
      Commit(9);
      WaitReload(10);
    }
    Unlock(11);
    // Nobody would release a latch that was stopped halfway.
    const BRom_Base::IgnoreStop to_the_end(m_brom);
    Write(12, RTC_BBPU, m_latch);
    Commit(13);
    WaitReload(14);
  }

  void ReleasePower() {
    Unlock(1);
    Write(2, RTC_BBPU, m_release);
    Commit(3);
  }

 private:
  // The words of these registers are the maker's secrets.
  uint16_t Read(STATUS_E step, ChipRegId id) {
    const SecretScope secret;
    uint16_t value = 0;
    if (ok()) Fail(MapFailure(m_brom.BRom_ReadCmd16(*m_map[id], {&value, 1}), step));
    return ok() ? value : 0;
  }
  void Write(STATUS_E step, ChipRegId id, uint16_t value) {
    if (!ok()) return;
    {
      const SecretScope secret;
      Fail(MapFailure(m_brom.BRom_WriteCmd16(*m_map[id], {&value, 1}), step));
    }
    if (!ok()) FuncTrace(TraceKind::kError).Print("Cannot write [%08x]", *m_map[id]);
  }
  void Commit(STATUS_E step) { Write(step, RTC_WRITE_TRIG, 1); }

  void WaitReload(STATUS_E step) {
    if (!ok()) return;
    const Deadline deadline(100);
    // The read that counts begins after the time is over, however slow line and host are.
    for (bool is_last = false; Read(step, RTC_BBPU) & kReloading; is_last = deadline.IsOver()) {
      if (!is_last) continue;
      FuncTrace(TraceKind::kError).Print("Timeout");
      return Fail(step);
    }
    if (!ok()) FuncTrace(TraceKind::kError).Print("Cannot read RTC_BBPU");
  }

  // Keys that can't be read may well match, and rewriting them clears the clock.
  bool PowerKeysMatched(STATUS_E step) {
    if (!ok()) return false;
    const std::array keys{Read(step, RTC_POWERKEY1), Read(step, RTC_POWERKEY2)};
    if (!ok()) {
      FuncTrace(TraceKind::kError).Print("Cannot read RTC_POWERKEY1 and RTC_POWERKEY2");
      return false;
    }
    FuncTrace().Print(keys == m_keys ? "Matched" : "Not matched");
    return keys == m_keys;
  }

  void Unlock(STATUS_E step) {
    for (const uint16_t word : m_unlock) {
      Write(step, RTC_UNLOCK, word);
      Commit(step);
      for (int reads = 1; Read(step, RTC_BBPU) & kReloading; ++reads) {
        if (reads == 256) Fail(step);
      }
    }
  }

  BRom_Base& m_brom;
  const ChipRegMap m_map;
  std::array<uint16_t, 2> m_keys, m_unlock;
  uint16_t m_latch, m_release;
};

}  // namespace

STATUS_E RTC_V4_LatchPower(BRom_Base& brom) {
  VelkTrace(TraceKind::kDebug).Print("RTC_V4_LatchPower()");
  RTC rtc(brom);
  rtc.LatchPower();
  return rtc.result();
}

STATUS_E RTC_V4_ReleasePower(BRom_Base& brom) {
  VelkTrace(TraceKind::kDebug).Print("RTC_V4_ReleasePower()");
  RTC rtc(brom);
  rtc.ReleasePower();
  return rtc.result();
}

}  // namespace burnkit
