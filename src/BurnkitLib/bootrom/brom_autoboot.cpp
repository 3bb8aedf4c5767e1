#include "BurnkitLib/bootrom/brom_autoboot.h"

#include <algorithm>
#include <atomic>
#include <string>

#include "BurnkitLib/bootrom/chip_remap.h"
#include "BurnkitLib/host/chip_types.h"
#include "BurnkitLib/host/copy_text.h"
#include "BurnkitLib/host/deadline.h"
#include "BurnkitLib/host/pause.h"
#include "BurnkitLib/host/steps.h"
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

BRomSettings WithKnownClock(BRomSettings settings) {
  if (settings.ext_clock == AUTO_DETECT_EXT_CLOCK) settings.ext_clock = EXT_26M;
  return settings;
}

STATUS_E CheckBootArguments(const char* caller, uint32_t bbchip_type, uint32_t ext_clock) {
  if (bbchip_type == UNKNOWN_BBCHIP_TYPE) {
    VelkTrace(TraceKind::kError)
        .Print("%s(): invalid bbchip type! m_bbchip_type(%u). ", caller, bbchip_type);
    return S_INVALID_BBCHIP_TYPE;
  }
  if (ext_clock != AUTO_DETECT_EXT_CLOCK && (ext_clock < EXT_13M || ext_clock > EXT_52M)) {
    VelkTrace(TraceKind::kError)
        .Print("%s(): invalid external clock rate! m_ext_clock(%u). ", caller, ext_clock);
    return S_INVALID_EXT_CLOCK;
  }
  VelkTrace().Print("%s(): %s(%u), %s(%u). ", caller, BBChipTypeToName(bbchip_type), bbchip_type,
                    ExtClockToName(ext_clock), ext_clock);
  return S_DONE;
}

}  // namespace

void ResetBootResult(BOOT_RESULT* result) {
  *result = {};
  result->m_bbchip_type = UNKNOWN_BBCHIP_TYPE;
  result->m_ext_clock = UNKNOWN_EXT_CLOCK;
}

STATUS_E CreateBromObject_Internal(const char* caller, uint32_t bbchip_type, BRomSettings settings,
                                   BOOT_RESULT* result, std::unique_ptr<BRom_Base>* out) {
  out->reset();
  STATUS_E status = CheckBootArguments(caller, bbchip_type, settings.ext_clock);
  if (status != S_DONE) return status;
  if (result) ResetBootResult(result);
  if (bbchip_type != AUTO_DETECT_BBCHIP) {
    VelkTrace(TraceKind::kError)
        .Print("%s(): manual boot is not supported in (%s) ", caller,
               BBChipTypeToName(bbchip_type));
    return S_UNSUPPORTED_OPERATION;
  }
  BRom_AutoBoot detection(settings, result);
  status = MapStepResult(detection.BRom_StartCmd(), S_BROM_CMD_STARTCMD_FAIL);
  if (status != S_DONE) return status;

  const BBChipID& chip = detection.bbchip_id();
  settings.ext_clock = detection.ext_clock();
  *out = BRom_Base::CreateObject(chip, std::move(settings));
  if (!*out) return S_NOT_ENOUGH_MEMORY;
  // The chip may boot all the same.
  if ((*out)->Init() != S_DONE) {
    FuncTrace(TraceKind::kError)
        .Print("(%s) Init() failed.", ExtClockToName(detection.ext_clock()));
  }
  return S_DONE;
}

BRom_AutoBoot::BRom_AutoBoot(BRomSettings settings, BOOT_RESULT* result)
    : BRom_Base(WithKnownClock(settings)),
      m_p_boot_result(result),
      m_auto_ext_clock(settings.ext_clock == AUTO_DETECT_EXT_CLOCK) {
  m_baud_rate = settings.baud_rate / ext_clock();
}

// --- The start handshake

STATUS_E BRom_AutoBoot::BRom_StartCmd() {
  for (;; ++m_start_cmd_retry) {
    VelkTrace().Print("BRom_AutoBoot::BRom_StartCmd(%u): ...", m_start_cmd_retry);
    if (SetBRomCommState() != S_DONE) return 1;
    if (SetBRomCommTimeouts(20, 300) != S_DONE) return 2;
    // Only now, since setting the port up empties it.
    if (m_start_cmd_retry == 0) TellReadyToPowerOn();
    STATUS_E result = Handshake();
    if (SetBRomCommTimeouts(50, 700) != S_DONE && result == S_DONE) return 5;
    if (result != S_DONE) return result;

    result = IdentifyChip();
    const auto trace = [&](TraceKind kind, const char* text) {
      VelkTrace(kind).Print("BRom_AutoBoot::BRom_StartCmd(%u): %s", m_start_cmd_retry, text);
    };
    if (result == S_DONE) trace(TraceKind::kPlain, "Pass!");
    if (result == S_DONE || result == S_STOP) return result;
    if (result != S_BROM_FAIL_TO_GET_BBCHIP_HW_VER) {
      trace(TraceKind::kError, "unknown error!");
      return S_UNDEFINED_ERROR;
    }
    if (m_start_cmd_retry >= m_settings.max_start_cmd_retry_count) {
      VelkTrace(TraceKind::kError)
          .Print("BRom_AutoBoot::BRom_StartCmd(%u): retry %u times fail!", m_start_cmd_retry,
                 m_start_cmd_retry);
      return result;
    }
    trace(TraceKind::kError, "GetBBChipIDFromTarget(): fail, go to retry ...");
  }
}

void BRom_AutoBoot::TellReadyToPowerOn() {
  if (!m_settings.ready_power_on) return;
  const uint32_t message = ready_to_power_on_message;
  FuncTrace().Print(
      "send WM_BROM_READY_TO_POWER_ON_TGT(0x%04X) notification message to application. "
      "wParam(0x%08zX), lParam(0x%08zX). ",
      message, m_settings.ready_power_on_wparam, m_settings.ready_power_on_lparam);
  m_settings.ready_power_on(message, m_settings.ready_power_on_wparam,
                            m_settings.ready_power_on_lparam);
}

STATUS_E BRom_AutoBoot::Handshake() {
  constexpr uint8_t kStartBytes[] = {0xA0, 0x0A, 0x50, 0x05};
  const uint32_t timeout = m_settings.ms_boot_timeout;
  const Deadline deadline(timeout == 0 ? Deadline::kNever : timeout);
  size_t answered = 0;
  uint32_t failures = 0;
  while (answered < std::size(kStartBytes)) {
    if (IsToStop()) return S_STOP;
    if (deadline.IsOver()) {
      VelkTrace(TraceKind::kError)
          .Print(
              "BRom_AutoBoot::BRom_StartCmd(%u): polling 0x%02X for %u times and no correct "
              "response!",
              m_start_cmd_retry, kStartBytes[answered], failures);
      return S_BROM_CMD_STARTCMD_TIMEOUT;
    }
    if (SendStartByte(kStartBytes[answered], failures)) {
      ++answered;
      continue;
    }
    answered = 0;
    ++failures;
    // A port that can't even be emptied has gone, and won't answer however long the host waits.
    if (!com().PurgeComm()) return 3;
    if (m_auto_ext_clock && SwitchBaudrate() != S_DONE) return 4;
  }
  return S_DONE;
}

// The boot ROM answers with the complement.
bool BRom_AutoBoot::SendStartByte(uint8_t byte, uint32_t failures) {
  uint8_t answer = 0;
  WriteData(&byte, 1);
  if (ReadData(&answer, 1, 0) != S_DONE) {
    Pause(2);
    return false;
  }
  const bool is_right = answer == static_cast<uint8_t>(~byte);
  VelkTrace().Print(
      "BRom_AutoBoot::BRom_StartCmd(%u): m_ext_clock(%s), m_baud_rate(%u), "
      "SEND(0x%02X)->RECV(0x%02X), %s",
      m_start_cmd_retry, ExtClockToName(ext_clock()), m_baud_rate, byte, answer,
      is_right ? "OK." : sys::Format("fail_retry(%u).", failures + 1).c_str());
  if (is_right) return true;
  // It answers an earlier byte, and more such answers may be on their way. Taken for answers to
  // later bytes they would keep host and target out of step for ever.
  for (int i = 0; i < 16 && ReadData(&answer, 1, 0) == S_DONE; ++i) {
  }
  return false;
}

// --- Who the chip is

STATUS_E BRom_AutoBoot::IdentifyChip() {
  const STATUS_E result = GetBBChipIDFromTarget();
  if (m_bbchip_id.m_bbchip_type == QX2610) return QX2610GetBBChipIDFromTarget();
  if (m_bbchip_id.m_bbchip_type == QX2640) return QX2640GetBBChipIDFromTarget();
  return result;
}

STATUS_E BRom_AutoBoot::GetBBChipIDFromTarget() {
  STATUS_E result = ReadHWCode();
  if (result != S_DONE) return result;
  if (m_bbchip_id.DigitalDie.hw_code != kCodeWithoutVersionCommand) result = ReadVersions();
  ChipRemap::Instance().lookup(&m_bbchip_id);
  FindRevision(/*takes_sw_ver=*/false);
  return result;
}

// It shows its versions in registers.
STATUS_E BRom_AutoBoot::QX2610GetBBChipIDFromTarget() {
  FuncTrace().Print("Try to detect QX2610 E2 chip.");
  STATUS_E result = ReadHWCode();
  if (result != S_DONE) return result;
  auto& digital = m_bbchip_id.DigitalDie;
  auto& analog = m_bbchip_id.AnalogDie;
  const struct {
    const char* name;
    uint32_t address;
    uint16_t* value;
  } registers[] = {
      {"DigitalDie H/W Version", digital.reg_hw_ver, &digital.hw_ver},
      {"DigitalDie S/W Version", digital.reg_sw_ver, &digital.sw_ver},
      {"AnalogDie H/W Version", analog.reg_hw_ver, &analog.hw_ver},
      {"AnalogDie H/W Code", analog.reg_hw_code, &analog.hw_code},
  };
  for (const auto& [name, address, value] : registers) {
    if (address == 0) continue;
    FuncTrace().Print("Read target %s register (0x%08X). ", name, address);
    result = BRom_ReadCmd16Old(address, {value, 1});
    if (result != S_DONE) return MapFailure(result, S_BROM_FAIL_TO_GET_BBCHIP_HW_VER);
  }
  FindRevision(/*takes_sw_ver=*/false);
  return S_DONE;
}

// Its code and sub-code are enough.
STATUS_E BRom_AutoBoot::QX2640GetBBChipIDFromTarget() {
  STATUS_E result = ReadHWCode();
  if (result != S_DONE) return result;
  result = ReadVersions();
  FindRevision(/*takes_sw_ver=*/true);
  return m_bbchip_id.IsKnown() && result != S_STOP ? S_DONE : result;
}

// Leaves a chip of which only the code is known, and where its other registers are.
STATUS_E BRom_AutoBoot::ReadHWCode() {
  m_bbchip_id = {};
  auto& die = m_bbchip_id.DigitalDie;
  const STATUS_E result = BRom_GetHWCode(&die.hw_code);
  if (result != S_DONE) {
    FuncTrace().Print("Cannot get target's hw code.");
    return result;
  }
  FuncTrace().Print("BRom_GetHWCode() Pass! Get HW code(0x%x)", die.hw_code);
  die.hw_code = ReplaceHWCode(die.hw_code);
  const BBChipID row = BBChipIDMap::Find(die.hw_code);
  if (!row.IsKnown()) {
    FuncTrace().Print("GetBBChipIDFromTarget() Cannot find the bbchip (0x%x)", die.hw_code);
    return S_BROM_FAIL_TO_GET_BBCHIP_HW_VER;
  }
  die.reg_hw_ver = row.DigitalDie.reg_hw_ver;
  die.reg_sw_ver = row.DigitalDie.reg_sw_ver;
  m_bbchip_id.AnalogDie.reg_hw_ver = row.AnalogDie.reg_hw_ver;
  m_bbchip_id.AnalogDie.reg_hw_code = row.AnalogDie.reg_hw_code;
  return S_DONE;
}

uint16_t BRom_AutoBoot::ReplaceHWCode(uint16_t reported) {
  const auto* const row = std::ranges::find_if(
      kReportedCodes, [&](const auto& candidate) { return candidate.reported == reported; });
  if (row == std::end(kReportedCodes)) return reported;
  uint16_t hw_code = row->hw_code;
  if (reported == kSharedCode) {
    uint16_t segment = 0;
    BRom_ReadCmd16(kSegmentRegister, {&segment, 1});
    FuncTrace().Print("segment value: 0x%08X", segment);
    if ((segment & 0xFE) == 0xC0) hw_code = kOtherSegment;
  }
  FuncTrace().Print("Dup HW code(%04X) to HW code(0x%x)", reported, hw_code);
  return hw_code;
}

STATUS_E BRom_AutoBoot::ReadVersions() {
  auto& die = m_bbchip_id.DigitalDie;
  return MapFailure(BRom_GetHWSWVer(&die.hw_ver, &die.sw_ver, &die.hw_subcode),
                    S_BROM_GET_HW_SW_VER_FAIL);
}

// Finds the chip by what it has said, if need be without its software version, and tells the
// caller's record.
void BRom_AutoBoot::FindRevision(bool takes_sw_ver) {
  BBChipID& chip = m_bbchip_id;
  auto& die = chip.DigitalDie;
  const BBChipID revision = BBChipIDMap::Find(die.hw_code, die.hw_subcode, die.sw_ver);
  FuncTrace().Print("Find the BBChip ID as (%u)", revision.m_bbchip_type);
  if (revision.IsKnown()) {
    chip = revision;
  } else {
    FuncTrace().Print("Skip SW version check and try again.");
    const BBChipID family = BBChipIDMap::Find(die.hw_code, die.hw_subcode);
    chip.m_bbchip_type = family.m_bbchip_type;
    chip.m_bbchip_name = family.m_bbchip_name;
    if (takes_sw_ver && family.IsKnown()) die.sw_ver = family.DigitalDie.sw_ver;
  }
  const std::string name =
      chip.IsKnown() ? sys::Format("%s_S%02X", chip.m_bbchip_name, die.sw_ver & 0xFF) : "";
  FuncTrace().Print(
      "BB chip name(%s): DigitalDie={ hw_ver(0x%04X), sw_ver(0x%04X), hw_code(0x%04X), "
      "hw_subcode(0x%04X) }, AnalogDie={ hw_ver(0x%04X), hw_code(0x%04X) }",
      name.c_str(), die.hw_ver, die.sw_ver, die.hw_code, die.hw_subcode, chip.AnalogDie.hw_ver,
      chip.AnalogDie.hw_code);
  if (!m_p_boot_result) return;
  m_p_boot_result->m_bbchip_type = chip.m_bbchip_type;
  CopyText(name, m_p_boot_result->m_bbchip_name);
  m_p_boot_result->m_bbchip_hw_ver = die.hw_ver;
  m_p_boot_result->m_bbchip_sw_ver = die.sw_ver;
  m_p_boot_result->m_bbchip_hw_code = die.hw_code;
  m_p_boot_result->m_ext_clock = ext_clock();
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
