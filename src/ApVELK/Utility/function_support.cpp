#include "ApVELK/Utility/function_support.h"

#include <algorithm>
#include <optional>
#include <string_view>

#include "ApVELK/Platform/ap_versions.h"
#include "ApVELK/workflow.h"
#include "VelkHandle/velk_handle.h"
#include "messages/modem/codes/utility.h"
#include "sp_velk/version.h"

namespace {

constexpr std::string_view kExports[] = {
#include "ap_exports.inc"
};

// Chips that don't know the question. They support no other functions than these.
enum class Support { kNo, kYes, kAsk };
struct OlderChip {
  std::string_view name;
  Support encryption;
  Support modem_info;
};
constexpr OlderChip kOlderChips[] = {
    {"QX2570", Support::kNo, Support::kNo},   {"QX2610", Support::kNo, Support::kNo},
    {"QX2630", Support::kYes, Support::kNo},  {"QX2640", Support::kYes, Support::kNo},
    {"QX2670", Support::kYes, Support::kYes}, {"QX2600", Support::kAsk, Support::kYes},
};

// Both forms of a function go by the plain one's name.
std::string_view PlainName(std::string_view function) {
  if (function == "SP_VELK_Mdlogger_Query_Status_r") return "SP_VELK_Mdlogger_Query_status";
  if (function.ends_with("_r")) function.remove_suffix(2);
  return function;
}

Support SupportByChip(std::string_view chip, std::string_view plain_name) {
  const auto older = std::ranges::find(kOlderChips, chip, &OlderChip::name);
  if (older == std::end(kOlderChips)) return Support::kAsk;
  if (plain_name == "SP_VELK_ENCRYPTED_Support" || plain_name == "SP_VELK_ENCRYPTED_VertifyPwd") {
    return older->encryption;
  }
  return plain_name == "SP_VELK_MODEM_Query_Info" ? older->modem_info : Support::kNo;
}

const SupportRow* FindRow(std::string_view plain_name) {
  for (const Family* family : Families()) {
    const auto row = std::ranges::find(family->support, plain_name, &SupportRow::function);
    if (row != family->support.end()) return &*row;
  }
  return nullptr;
}

}  // namespace

VELK_RESULT SP_VELK_QueryIfFunctionSupportedByTargetInternal_r(const CVELKFunLogSentry& call,
                                                               unsigned ms_timeout,
                                                               const char* function) {
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  if (function == nullptr) function = "";
  const HandleTrace& trace = call.handle()->trace();
  const std::string chip = call.handle()->Get<ApVersions>().Get().m_Chip;
  trace.Info().Print("chip_version = %s ", chip.c_str());
  trace.Info().Print("query_func_name = %s ", function);
  if (const Support known = SupportByChip(chip, PlainName(function)); known != Support::kAsk) {
    return known == Support::kYes ? VELK_SUCCESS : VELK_NOT_IMPLEMENTED;
  }
  if (std::ranges::find(kExports, function) == std::end(kExports)) {
    trace.Error().Print("%s(): invalid argument! query_func_name=\"%s\" is not found in VELK_DLL!",
                        __func__, function);
    return VELK_INVALID_ARGUMENTS;
  }
  const SupportRow* const row = FindRow(PlainName(function));
  if (row == nullptr) {
    trace.Error().Print("%s(): invalid argument! query_func_ptr(%s) is not found in func_ptr map!",
                        __func__, function);
    return VELK_INVALID_ARGUMENTS;
  }

  std::uint32_t status;
  Exchange exchange(call, ApMessage(ap_id::FT_UTILITY_COMMAND_REQ, ap_id::FT_UTILITY_COMMAND_CNF,
                                    FT_UTILCMD_CHECK_IF_FUNC_EXIST));
  exchange.Put("cmd.CheckIfFuncExist.query_ft_msg_id", std::uint32_t{row->message_id})
      .Put("cmd.CheckIfFuncExist.query_op_code", row->operation)
      .Wait(AtLeastMinimum(ms_timeout))
      .Get("status", &status);
  if (exchange != VELK_SUCCESS || status == 0) return exchange;
  trace.Warning().Print(
      "%s(token=%d): SP_VELK_UTILCMD_CNF.m_status(0x%08X), query function is not implement yet!",
      __func__, exchange.answer().confirm().token, status);
  return VELK_NOT_IMPLEMENTED;
}

VELK_RESULT SP_VELK_QueryIfFunctionSupportedByTarget_r(int handle, unsigned ms_timeout,
                                                       const char* function) {
  const CVELKFunLogSentry call(handle, __func__);
  return call.Run([&] {
    return SP_VELK_QueryIfFunctionSupportedByTargetInternal_r(call, ms_timeout, function);
  });
}
