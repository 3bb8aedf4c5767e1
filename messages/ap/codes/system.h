// The operation codes of the application processor's logs, clock, environment and power.
#pragma once

#include <cstdint>

namespace ap {

// In FT_SPECIALTEST_REQ.
enum ApSpecialTestOperation : std::uint32_t {
  FT_SPECIALTEST_OP_HUGEDATA = 0,
  FT_SPECIALTEST_END = 1,
};

// In FT_TARGETLOG_CTRL_REQ.
enum ApTargetLogOperation : std::uint32_t {
  FT_MDLOGGER_OP_SWITCH_TYPE = 0,
  FT_MDLOGGER_OP_QUERY_STATUS = 1,
  FT_MDLOGGER_OP_QUERY_NORMALLOG_PATH = 2,
  FT_MDLOGGER_OP_QUERY_EELOG_PATH = 3,
  FT_MOBILELOG_OP_SWITCH_TYPE = 4,
  FT_MOBILELOG_OP_QUERY_LOG_PATH = 5,
  FT_TARGETLOG_OP_PULL = 6,
  FT_TARGETLOG_OP_PULLING_STATUS = 7,
  FT_MDLOGGER_OP_SET_FILTER = 8,
  FT_CONNSYSLOG_OP_SWITCH_TYPE = 9,
  FT_TARGET_OP_CONNSYSLOG_LEVEL = 10,
  FT_GPSLOGGER_OP_SWITCH_TYPE = 11,
  FT_TARGETLOG_CTRL_OP_END = 12,
};

// In FT_SYSENV_REQ.
enum ApSystemEnvironmentOperation : std::uint32_t {
  FT_SYSENV_SET = 0,
  FT_SYSENV_GET = 1,
  FT_SYSENV_END = 2,
};

// In FT_TARGETCLOCK_REQ.
enum ApClockOperation : std::uint32_t {
  FT_CLOCK_SET = 0,
  FT_CLOCK_GET = 1,
  FT_CLOCK_END = 2,
};

// In FT_DISCONNECT_REQ.
enum ApTargetControlOperation : std::uint32_t {
  FT_CTRL_POWEROFF = 0,
  FT_CTRL_REBOOT = 1,
  FT_CTRL_REBOOT_RECOVERY = 2,
  FT_CTRL_REBOOT_BYDELAY = 3,
  FT_CTRL_DISCONN_ATM = 4,
  FT_CTRL_CHECKUSB_POWEROFF = 5,
  FT_CTRL_DONOTHING = 6,
  FT_CTRL_TARGET_OP_END = 7,
};

// In FT_UTILITY_COMMAND_REQ. Up to 16 the codes are the modem's; the trace gives these its names
// too.
inline constexpr std::uint32_t kSignalIndicator = 17;
inline constexpr std::uint32_t kSetCleanBootFlag = 18;
inline constexpr std::uint32_t kLcdColorTest = 19;
inline constexpr std::uint32_t kSaveMobileLog = 20;
inline constexpr std::uint32_t kExternalSdCardPath = 21;
inline constexpr std::uint32_t kSetLogLevel = 22;
inline constexpr std::uint32_t kSdioAutoCalibration = 23;
inline constexpr std::uint32_t kQueryWcnDriverReady = 24;
inline constexpr std::uint32_t kSdioCheckCalibration = 25;
inline constexpr std::uint32_t kSwitchWifiUsb = 26;
inline constexpr std::uint32_t kSetAtmFlag = 27;
inline constexpr std::uint32_t kSetProductInfo = 28;
inline constexpr std::uint32_t kPrintCustomLog = 29;

}  // namespace ap
