#include "BurnkitLib/bootrom/brom_autoboot.h"

#include <algorithm>
#include <atomic>
#include <cstdio>

#include "BurnkitLib/host/deadline.h"
#include "BurnkitLib/host/debugconf.h"
#include "BurnkitLib/host/pause.h"
#include "BurnkitLib/host/steps.h"
#include "BurnkitLib/host/stop.h"
#include "BurnkitLib/host/trace.h"
#include "System/text.h"

namespace burnkit {
namespace {

std::atomic<uint32_t> ready_to_power_on_message = 0x8888;

// Boot ROMs that report another code than their chip is known by.
constexpr struct {
  uint16_t reported, hw_code;
} kReportedCodes[] = {
    {0x9101, 0x2840}, {0x9102, 0x2810}, {0x9103, 0x3000}, {0x9104, 0x2850}, {0x9105, 0x3010},
    {0x9106, 0x2580}, {0x9107, 0x2870}, {0x9108, 0x2890}, {0x9109, 0x2800}, {0x9111, 0x2860},
    {0x9112, 0x2930}, {0x9113, 0x2900}, {0x9114, 0x2880}, {0x9115, 0x2950}, {0x9116, 0x2920},
    {0x9117, 0x2970}, {0x9118, 0x3110}, {0x9119, 0x3070}, {0x9121, 0x3050}, {0x9122, 0x3130},
    {0x9123, 0x3440}, {0x9124, 0x3310}, {0x9125, 0x3030}, {0x9126, 0x3080}, {0x9127, 0x3080},
    {0x9128, 0x3100}, {0x9129, 0x3160}, {0x9131, 0x3170}, {0x9132, 0x3150}, {0x9133, 0x3140},
    {0x9134, 0x3060}, {0x9135, 0x3040}, {0x9136, 0x3120}, {0x9137, 0x2980}, {0x9138, 0x3180},
};
// Two chips report this code. A register tells them apart.
constexpr uint16_t kSharedCode = 0x9114;
constexpr uint32_t kSegmentRegister = 0x11C507E0;
constexpr uint16_t kOtherSegment = 0x2750;

constexpr uint16_t kCodeWithoutVersionCommand = 0x2610;

// Engineers may let one chip pass for another:
//   ChipRemap.items_num = 1
//   ChipRemap.items[0] = 0x2690,0x8A00,0xCA00,0x0000,0x2690,0x8A00,0xCB00,0x0001,0
// gives hardware code, sub-code, hardware and software version before and after; 1 at the end
// takes any chip.
void ChipRemap(BBChipID* chip) {
  auto& die = chip->DigitalDie;
  const int count = debugconf::instance().get_int("ChipRemap.items_num", 0);
  for (int i = 0; i < count; ++i) {
    const std::string item =
        debugconf::instance().get_string("ChipRemap.items[" + std::to_string(i) + "]", "");
    uint16_t from[4], to[4];
    int match_any = 0;
    if (std::sscanf(item.c_str(), "0x%hx,0x%hx,0x%hx,0x%hx,0x%hx,0x%hx,0x%hx,0x%hx,%d", &from[0],
                    &from[1], &from[2], &from[3], &to[0], &to[1], &to[2], &to[3],
                    &match_any) != 9) {
      VelkTrace().Print("    ChipRemap.items[%d]: invalid (%s)", i, item.c_str());
      continue;
    }
    const uint16_t target[] = {die.hw_code, die.hw_subcode, die.hw_ver, die.sw_ver};
    if (match_any == 0 && !std::equal(std::begin(from), std::end(from), target)) continue;
    die.hw_code = to[0];
    die.hw_subcode = to[1];
    die.hw_ver = to[2];
    die.sw_ver = to[3];
    VelkTrace().Print("    ChipRemap.items[%d] matches", i);
    return;
  }
}

void FillBootResult(const BBChipID& chip, uint32_t ext_clock, BOOT_RESULT* result) {
  const auto& die = chip.DigitalDie;
  result->m_bbchip_type = chip.m_bbchip_type;
  if (chip.IsKnown()) {
    std::snprintf(result->m_bbchip_name, sizeof(result->m_bbchip_name), "%s_S%02X",
                  chip.m_bbchip_name, die.sw_ver & 0xFF);
  }
  result->m_bbchip_hw_ver = die.hw_ver;
  result->m_bbchip_sw_ver = die.sw_ver;
  result->m_bbchip_hw_code = die.hw_code;
  result->m_ext_clock = ext_clock;
}

BRomSettings WithKnownClock(BRomSettings settings) {
  if (settings.ext_clock == AUTO_DETECT_EXT_CLOCK) settings.ext_clock = EXT_26M;
  return settings;
}

}  // namespace

BRom_AutoBoot::BRom_AutoBoot(BRomSettings settings, BOOT_RESULT* result)
    : BRom_Base(WithKnownClock(settings)),
      m_p_boot_result(result),
      m_base_rate(settings.baud_rate / m_settings.ext_clock),
      m_auto_ext_clock(settings.ext_clock == AUTO_DETECT_EXT_CLOCK) {}

STATUS_E BRom_AutoBoot::BRom_StartCmd() {
  if (m_settings.ready_power_on) {
    m_settings.ready_power_on(ready_to_power_on_message, m_settings.ready_power_on_wparam,
                              m_settings.ready_power_on_lparam);
  }
  for (uint32_t retry = 0;; ++retry) {
    Steps steps;
    steps.Do(1, [&] { return SetBRomCommState() ? 0 : 1; });
    steps.Do(2, [&] { return com().SetCommTimeout(20, 300); });
    steps.Do(4, [&] { return Handshake(); });
    steps.Do(5, [&] { return com().SetCommTimeout(50, 700); });
    if (!steps.ok()) return steps.result();
    const STATUS_E result = GetBBChipIDFromTarget();
    FuncTrace().Print("(%u): \"%s\"(%d)", retry, StatusToString(result), result);
    if (result != S_BROM_FAIL_TO_GET_BBCHIP_HW_VER) {
      return MapStepResult(result, S_UNDEFINED_ERROR);
    }
    if (retry >= m_settings.max_start_cmd_retry_count) return result;
  }
}

bool BRom_AutoBoot::SetBRomCommState() {
  return com().ChangeCommState(m_settings.ext_clock * m_base_rate) == 0;
}

STATUS_E BRom_AutoBoot::Handshake() {
  constexpr uint8_t kStartBytes[] = {0xA0, 0x0A, 0x50, 0x05};
  const uint32_t timeout = m_settings.ms_boot_timeout;
  const Deadline deadline(timeout == 0 ? Deadline::kNever : timeout);
  size_t answered = 0;
  while (answered < std::size(kStartBytes)) {
    if (IsStopRequested(m_settings.p_bootstop)) return S_STOP;
    if (deadline.IsOver()) return S_BROM_CMD_STARTCMD_TIMEOUT;
    if (SendStartByte(kStartBytes[answered])) {
      ++answered;
      continue;
    }
    answered = 0;
    if (m_auto_ext_clock) {
      m_base_rate = m_base_rate == 9600 ? 57600 : 9600;
      if (!SetBRomCommState()) return 1;
    }
  }
  return S_DONE;
}

// The boot ROM answers with the complement.
bool BRom_AutoBoot::SendStartByte(uint8_t byte) {
  uint8_t answer = 0;
  WriteData(&byte, 1);
  if (ReadData(&answer, 1, 0) != S_DONE) {
    Pause(2);
  } else if (answer == static_cast<uint8_t>(~byte)) {
    return true;
  } else {
    // It answers an earlier byte, and more such answers may be on their way. Taken for answers to
    // later bytes they would keep host and target out of step for ever.
    for (int i = 0; i < 16 && ReadData(&answer, 1, 0) == S_DONE; ++i) {
    }
  }
  com().PurgeComm();
  return false;
}

STATUS_E BRom_AutoBoot::ReadHWCode(uint16_t* hw_code) {
  const STATUS_E result = BRom_GetHWCode(hw_code);
  const auto* const row =
      std::find_if(std::begin(kReportedCodes), std::end(kReportedCodes),
                   [&](const auto& candidate) { return candidate.reported == *hw_code; });
  if (result != S_DONE || row == std::end(kReportedCodes)) return result;
  VelkTrace().Print("Dup HW code(%04X) to HW code(0x%x)", row->reported, row->hw_code);
  *hw_code = row->hw_code;
  if (row->reported != kSharedCode) return S_DONE;
  uint16_t segment = 0;
  BRom_ReadCmd16(kSegmentRegister, {&segment, 1});
  if ((segment & 0xFE) == 0xC0) *hw_code = kOtherSegment;
  return S_DONE;
}

STATUS_E BRom_AutoBoot::ReadVersions(BBChipID* chip) {
  auto& die = chip->DigitalDie;
  if (die.hw_code != kCodeWithoutVersionCommand) {
    return BRom_GetHWSWVer(&die.hw_ver, &die.sw_ver, &die.hw_subcode);
  }
  Steps steps;
  steps.Do(1, [&] { return BRom_ReadCmd16(die.reg_hw_ver, {&die.hw_ver, 1}); });
  steps.Do(2, [&] { return BRom_ReadCmd16(die.reg_sw_ver, {&die.sw_ver, 1}); });
  return MapStepResult(steps.result(), S_BROM_FAIL_TO_GET_BBCHIP_HW_VER);
}

STATUS_E BRom_AutoBoot::GetBBChipIDFromTarget() {
  uint16_t hw_code = 0;
  STATUS_E result = ReadHWCode(&hw_code);
  if (result != S_DONE) return result;
  BBChipID chip = BBChipIDMap::Find(hw_code);
  if (!chip.IsKnown()) return S_BROM_FAIL_TO_GET_BBCHIP_HW_VER;
  result = ReadVersions(&chip);
  if (result != S_DONE) return result;
  ChipRemap(&chip);

  const auto& die = chip.DigitalDie;
  const BBChipID revision = BBChipIDMap::Find(die.hw_code, die.hw_subcode, die.sw_ver);
  if (revision.IsKnown()) {
    chip = revision;
  } else {
    const BBChipID family = BBChipIDMap::Find(die.hw_code, die.hw_subcode);
    chip.m_bbchip_type = family.m_bbchip_type;
    chip.m_bbchip_name = family.m_bbchip_name;
  }
  VelkTrace().Print(
      "BB chip name(%s): DigitalDie={ hw_ver(0x%04X), sw_ver(0x%04X), "
      "hw_code(0x%04X), hw_subcode(0x%04X) }",
      chip.m_bbchip_name, die.hw_ver, die.sw_ver, die.hw_code, die.hw_subcode);
  m_bbchip_id = chip;
  if (m_p_boot_result) FillBootResult(chip, m_settings.ext_clock, m_p_boot_result);
  return S_DONE;
}

}  // namespace burnkit

STATUS_E GetReadyToPowerOnWinAppMsgID(uint32_t* id) {
  if (!id) return S_INVALID_ARGUMENTS;
  *id = burnkit::ready_to_power_on_message;
  return S_DONE;
}

STATUS_E SetReadyToPowerOnWinAppMsgID(uint32_t id) {
  if (id < 0x8000 || id > 0xBFFF) return S_BROM_WM_APP_MSG_OUT_OF_RANGE;
  burnkit::ready_to_power_on_message = id;
  return S_DONE;
}
