#include "BurnkitLib/bootrom/preloader.h"

#include <algorithm>
#include <array>

#include "BurnkitLib/host/pause.h"
#include "BurnkitLib/host/trace.h"
#include "CommonUtility/bounded.h"
#include "CommonUtility/stop_word.h"
#include "System/text.h"

namespace burnkit {
namespace {

using namespace std::string_view_literals;

constexpr size_t kLongestPattern = 16;
constexpr std::string_view kForbidden = "VELKFORB";

// The parameter records are little-endian: a count of bytes, the number 1, and those bytes.
std::string Parameters(uint8_t count, uint8_t usb_type, uint16_t md_mode) {
  const uint8_t bytes[] = {count,
                           0,
                           0,
                           0,
                           1,
                           0,
                           0,
                           0,
                           usb_type,
                           0,
                           static_cast<uint8_t>(md_mode),
                           static_cast<uint8_t>(md_mode >> 8)};
  return {std::begin(bytes), std::end(bytes)};
}

uint8_t KernelUSBType(const BOOT_ARG& arg) {
  return static_cast<uint8_t>(arg.m_modem_log_enable * 4 + (arg.m_mobile_log_disable ? 2 : 0) +
                              !arg.m_composite_device_enable);
}

}  // namespace

std::string PortName(const BOOT_ARG& arg) {
  if (!arg.m_symbolic_name_enable) return sys::Format("\\\\.\\COM%u", arg.m_port_number);
  return FieldText(arg.m_symbolic_name);
}

struct PreloaderCmd::Mode {
  uint32_t boot_mode;
  const char* command;  // these two are for the log
  const char* name;
  std::string_view request, answer;
  STATUS_E (PreloaderCmd::*confirm)(const Mode&) = &PreloaderCmd::Confirm;
};

const PreloaderCmd::Mode PreloaderCmd::kModes[] = {
    {BOOT_AS_VELK, "CMD_BootAsVELK", "VELK", "VELKVELK", "KLEVKLEV", &PreloaderCmd::ConfirmVELK},
    {BOOT_AS_FACTORY, "CMD_BootAsFactory", "factory", "FACTFACT", "TCAFTCAF",
     &PreloaderCmd::ConfirmFactory},
    {BOOT_AS_ADVANCED_VELK, "CMD_BootAsADVVELK", "ADV VELK", "ADVEVELK", "KLEVEVDA",
     &PreloaderCmd::ConfirmADVVELK},
    {BOOT_AS_ATE_FACTORY, "CMD_BootAsATEFactory", "ATEFactory", "FACTORYM", "MYROTCAF",
     &PreloaderCmd::ConfirmFactory},
    {BOOT_AS_DUAL_TALK_SWITCH, "CMD_DualTalkSwitch", "dual talk", "SWITCHMD", "DMHCTIWS"},
    {BOOT_AS_FASTBOOT, "CMD_BootAsFastboot", "Fastboot", "FASTBOOT", "TOOBTSAF"},
};

PreloaderCmd::~PreloaderCmd() {
  if (m_com.IsOpen()) m_com.Close();
}

STATUS_E PreloaderCmd::BootMode() {
  const Mode* const mode = std::ranges::find(kModes, m_arg.m_boot_mode, &Mode::boot_mode);
  if (mode == std::end(kModes)) return S_PL_MODE_UNSUPPORTED;
  const auto trace = [&](TraceKind kind, const std::string& text) {
    VelkTrace(kind).Print("PreloaderCmd::%s(): %s", mode->command, text.c_str());
  };

  STATUS_E result = SetPort();
  if (result != S_DONE) {
    trace(TraceKind::kError, "Set port fail!");
    return result;
  }
  trace(TraceKind::kPlain, "Start handshake with Preloader...");
  std::string_view ready;
  result = ReadPattern({"READY"}, &ready);
  if (result == S_DONE) {
    trace(TraceKind::kPlain, "Receive READY succeed!");
    result = WritePattern(mode->request, sys::Format("%s request", mode->name));
  }
  if (result == S_DONE) result = (this->*mode->confirm)(*mode);

  if (result == S_DONE) {
    trace(TraceKind::kPlain, sys::Format("Receive %s confirm succeed!", mode->name));
  } else if (result == S_PL_MODE_FORBIDDEN) {
    trace(TraceKind::kPlain, sys::Format("%s mode entry is refused by Preloader!", mode->name));
  } else {
    trace(TraceKind::kError, sys::Format("Cannot receive pattern wanted!Err(%u).", result));
  }
  return result;
}

STATUS_E PreloaderCmd::SetPort() {
  const std::string name = PortName(m_arg);
  const int opened = m_com.Open(name, m_arg.m_p_bootstop);
  if (opened == S_STOP) return S_STOP;
  if (opened != 0) {
    FuncTrace(TraceKind::kError)
        .Print("Open COM port fail!, Str(%s), Err(%u).", name.c_str(), m_com.last_error());
    return S_COM_PORT_OPEN_FAIL;
  }
  // A port on USB may refuse both, and works all the same.
  m_com.SetupCommBuffer(65536, 8192);
  m_com.ChangeCommState(m_arg.m_baud_rate);
  return m_com.SetCommTimeout(0, 1000);
}

template <class IsDone>
STATUS_E PreloaderCmd::ReadUntil(const IsDone& is_done) {
  for (uint32_t attempt = 0; attempt < m_arg.m_pl_retry_time; ++attempt) {
    if (HoldsStop(m_arg.m_p_bootstop)) {
      VelkTrace(TraceKind::kWarning).Print("PreloaderCmd::ReadPattern(): STOP!");
      return S_STOP;
    }
    // A target that has said its last word may have left the port.
    if (is_done(m_unused)) return S_DONE;
    char chunk[256];
    uint32_t count = 0;
    if (!m_com.ReadComm(chunk, sizeof(chunk), &count)) {
      VelkTrace(TraceKind::kError).Print("PreloaderCmd::ReadPattern(): Read fail!");
      return S_PL_READ_FAIL;
    }
    m_unused.append(chunk, count);
    if (is_done(m_unused)) return S_DONE;
    Pause(m_arg.m_ms_pl_retry_interval);
  }
  VelkTrace(TraceKind::kError)
      .Print("PreloaderCmd::ReadPattern(): Read timeout! Retry time(%u)", m_arg.m_pl_retry_time);
  return S_PL_READ_TIMEOUT;
}

STATUS_E PreloaderCmd::ReadPattern(std::initializer_list<std::string_view> patterns,
                                   std::string_view* found) {
  const FuncTrace trace(TraceKind::kPlain);
  std::string window;
  return ReadUntil([&](std::string& unused) {
    *found = {};
    size_t count = 0;
    while (count < unused.size() && found->empty()) {
      if (window.size() == kLongestPattern) window.erase(0, 1);
      window += unused[count++];
      for (const std::string_view pattern : patterns) {
        if (window.ends_with(pattern)) *found = pattern;
      }
    }
    // Only up to the pattern: a challenge may follow it.
    if (count != 0) trace.Print("Dump data: ===%.*s===", static_cast<int>(count), unused.data());
    unused.erase(0, count);
    if (!found->empty()) trace.Print("Pattern matched: %s", std::string(*found).c_str());
    return !found->empty();
  });
}

STATUS_E PreloaderCmd::ReadChallenge(std::span<uint8_t> challenge) {
  return ReadUntil([&](std::string& unused) {
    if (unused.size() < challenge.size()) return false;
    std::copy_n(unused.begin(), challenge.size(), challenge.begin());
    unused.erase(0, challenge.size());
    return true;
  });
}

STATUS_E PreloaderCmd::WritePattern(std::string_view bytes, const std::string& what) {
  const FuncTrace error(TraceKind::kError);
  const uint32_t length = static_cast<uint32_t>(bytes.size());
  uint32_t count = 0;
  STATUS_E result = S_DONE;
  if (length == 0) {
    error.Print("Incorrect parameters!(NULL pointer or wrong pattern length kPatternLen =0)");
    result = S_INVALID_ARGUMENTS;
  } else if (!m_com.WriteComm(bytes.data(), length, &count)) {
    error.Print("Write fail!");
    result = S_PL_WRITE_FAIL;
  } else if (count != length) {
    error.Print("Write incomplete!May be timeout...");
    result = S_PL_WRITE_TIMEOUT;
  }
  if (result == S_DONE) {
    FuncTrace(TraceKind::kPlain).Print("Send %s OK!", what.c_str());
  } else {
    error.Print("Send %s fail!Ret(%u).", what.c_str(), result);
  }
  return result;
}

STATUS_E PreloaderCmd::Disconnect() { return WritePattern("DISCONNECT\0"sv, "disconnect CMD"); }

STATUS_E PreloaderCmd::Confirm(const Mode& mode) {
  std::string_view answer;
  return ReadPattern({mode.answer}, &answer);
}

STATUS_E PreloaderCmd::ConfirmFactory(const Mode& mode) {
  const STATUS_E result =
      WritePattern(Parameters(4, !m_arg.m_composite_device_enable, m_arg.m_md_mode),
                   sys::Format("%s parameters", mode.name));
  return result == S_DONE ? Confirm(mode) : result;
}

STATUS_E PreloaderCmd::ConfirmADVVELK(const Mode& mode) {
  std::string_view answer;
  const STATUS_E result = ReadPattern({mode.answer, kForbidden, "KLEVEVDX"}, &answer);
  if (result != S_DONE || answer == mode.answer) return result;
  if (answer == kForbidden) return S_PL_MODE_FORBIDDEN;
  FuncTrace(TraceKind::kPlain).Print("Simplified USB serial, need disconnect cmd!");
  return Disconnect();
}

STATUS_E PreloaderCmd::ConfirmVELK(const Mode& mode) {
  const uint8_t usb_type = KernelUSBType(m_arg);
  FuncTrace(TraceKind::kPlain).Print("tValue.m_cKernelUSBType:%u", usb_type);
  const std::string first = Parameters(4, usb_type, m_arg.m_md_mode);
  std::string second = Parameters(6, usb_type, m_arg.m_md_mode);
  second += static_cast<char>(m_arg.m_parameter_extension);
  second.resize(16);

  STATUS_E result = WritePattern(first, "VELK parameters");
  while (result == S_DONE) {
    std::string_view answer;
    result = ReadPattern(
        {mode.answer, kForbidden, "KLEVKLEX", "KLEV0001", "KLEV0002", "VELKSLA", "RANDOM"},
        &answer);
    if (result != S_DONE || answer == mode.answer) break;
    if (answer == kForbidden) return S_PL_MODE_FORBIDDEN;
    if (answer == "KLEVKLEX") return Disconnect();
    if (answer == "KLEV0001") result = WritePattern(first, "para V1");
    if (answer == "KLEV0002") result = WritePattern(second, "para V2");
    if (answer == "VELKSLA") result = WritePattern("SLASTART\0"sv, "SLA START CMD");
    if (answer == "RANDOM") result = AnswerChallenge();
  }
  return result;
}

// Without a response the preloader has the last word.
STATUS_E PreloaderCmd::AnswerChallenge() {
  FuncTrace(TraceKind::kPlain).Print("Need Chanllenge Out!");
  std::array<uint8_t, 16> challenge;
  const STATUS_E result = ReadChallenge(challenge);
  if (result != S_DONE) return result;
  uint8_t* response = nullptr;
  uint32_t length = 0;
  if (!m_arg.m_cb_sla_challenge ||
      m_arg.m_cb_sla_challenge(m_arg.m_cb_sla_challenge_arg, challenge.data(), challenge.size(),
                               &response, &length) == 0) {
    FuncTrace(TraceKind::kPlain).Print("Get Chanllenge Out error ret = 0");
    return S_DONE;
  }
  return WritePattern({reinterpret_cast<const char*>(response), response ? length : 0},
                      "Chanllenge Out");
}

}  // namespace burnkit
