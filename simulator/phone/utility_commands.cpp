// The small questions and settings that share one message.
#include <algorithm>
#include <ctime>
#include <iterator>

#include "messages/modem/codes/message_ids.h"
#include "messages/modem/codes/utility.h"
#include "messages/modem/utility.h"
#include "simulator/phone/behaviour.h"

namespace simulator {
namespace {

// What the phone tells of itself. The other commands are settings or questions for the status
// alone.
struct Row {
  std::uint32_t command;
  std::uint32_t result;
};
constexpr Row kResults[] = {
    {FT_UTILCMD_QUERY_PMIC_ID, 0x58},
    {FT_UTILCMD_RF_ITC_PCL, 5},
    {FT_UTILCMD_QUERY_TARGET_OPTION_INFO, 0x11},
    {FT_UTILCMD_QUERY_DRIVE_AVAILABLE_FOR_FILE_SIZE, 'C'},
    {FT_UTILCMD_QUERY_ADC_MODULE_SUPPORT, 1},
    {FT_UTILCMD_QUERY_RTC_MODULE_SUPPORT, 1},
};
constexpr std::uint32_t kUnknown[] = {FT_UTILCMD_CHECK_IF_ISP_SUPPORT,
                                      FT_UTILCMD_QUERY_BT_MODULE_ID, FT_UTILCMD_BT_POWER_ON,
                                      FT_UTILCMD_QUERY_VPA_VOLTAGE_LIST};
constexpr std::uint32_t kLast = FT_UTILCMD_QUERY_MODEM_MODE;

VelkLocalTime LocalTime() {
  const std::time_t now = std::time(nullptr);
  std::tm time{};
  localtime_r(&now, &time);
  const auto byte = [](int value) { return static_cast<std::uint8_t>(value); };
  return {byte(time.tm_sec),     byte(time.tm_min),  byte(time.tm_hour),      byte(time.tm_mday),
          byte(time.tm_mon + 1), byte(time.tm_wday), byte(time.tm_year - 100)};
}

void Answer(Phone& phone, const Message& message, Message* answer) {
  const auto request = message.As<modem::FT_UTILITY_COMMAND_REQ>();
  auto values = answer->As<modem::FT_UTILITY_COMMAND_CNF>();
  values.type = static_cast<std::uint8_t>(request.type);
  values.status = !KnowsUtilityCommand(request.type);
  switch (request.type) {
    case FT_UTILCMD_CHECK_IF_FUNC_EXIST: {
      const auto& asked = request.cmd.CheckIfFuncExist;
      values.result.CheckIfFuncExist = {asked.query_ft_msg_id, asked.query_op_code};
      const auto request_id = static_cast<std::uint16_t>(asked.query_ft_msg_id);
      values.status = !phone.Knows(request_id, asked.query_op_code);
      break;
    }
    case FT_UTILCMD_QUERY_LOCAL_TIME:
      values.result.local_time = LocalTime();
      break;
    case FT_UTILCMD_CHECK_TARGET_VELK_REQUIRED_VERS: {
      const auto& version = request.cmd.required_version;
      const VelkRequiredVersion_Cnf same{1, version.major_version, version.minor_version,
                                         version.build};
      answer->SetPayload({reinterpret_cast<const char*>(&same), sizeof same});
      break;
    }
    case FT_UTILCMD_QUERY_MAX_CTRL_BUFFER_SIZE:
      values.result.value32 = phone.max_control_buffer;
      break;
    case FT_UTILCMD_QUERY_VELK_MODE_TRACE:
      values.result.value8 = phone.trace_mode;
      break;
    case FT_UTILCMD_ENABLE_VELK_MODE_TRACE:
      phone.trace_mode = request.cmd.value8;
      break;
    case FT_UTILCMD_CHECK_IF_TARGET_NV_SEC_ON:
      values.result.value8 = !phone.nvram_key.empty();
      break;
    default: {
      const auto row = std::ranges::find(kResults, request.type, &Row::command);
      if (row != std::end(kResults)) values.result.value32 = row->result;
    }
  }
  answer->Assign(values);
}

constexpr Behaviour kBehaviours[] = {{modem_id::FT_UTILITY_COMMAND_REQ, Answer}};

}  // namespace

bool KnowsUtilityCommand(std::uint32_t code) {
  return code <= kLast && std::ranges::find(kUnknown, code) == std::end(kUnknown);
}

std::span<const Behaviour> UtilityBehaviours() { return kBehaviours; }

}  // namespace simulator
