#include "ModemVELK/Platform/function_support.h"

#include <algorithm>
#include <cstddef>
#include <span>
#include <string_view>

#include "VelkHandle/exchange.h"
#include "VelkHandle/mipc_service.h"
#include "VelkHandle/velk_handle.h"
#include "messages/modem/codes/message_ids.h"
#include "messages/modem/codes/mipc_files.h"
#include "messages/modem/codes/utility.h"
#include "messages/modem/utility.h"
#include "velk/utility.h"

namespace {

constexpr Message kCheckIfFuncExist{modem_id::FT_UTILITY_COMMAND_REQ,
                                    modem_id::FT_UTILITY_COMMAND_CNF,
                                    FT_UTILCMD_CHECK_IF_FUNC_EXIST};

constexpr std::string_view kExports[] = {
#include "modem_exports.inc"
};

// These alone don't share the row of their form with a handle.
constexpr std::string_view kWithoutRow[] = {
    "VELK_ERf_GetHrmTpcSetting", "VELK_ERf_SetHrmTpcSetting", "VELK_MMRf_QueryCarKitMappingInfo"};

// These are commands of the MIPC service.
constexpr SupportRow kMipcSupport[] = {
    {"VELK_File_Operation_GetMDDBFileName", kMipcFileService, kMipcFileName},
    {"VELK_File_Operation_GetFileSize", kMipcFileService, kMipcFileSize},
    {"VELK_File_Operation_GetFileContent", kMipcFileService, kMipcFileContent},
};

bool IsAmong(std::span<const std::string_view> names, std::string_view name) {
  return std::ranges::find(names, name) != names.end();
}

const SupportRow* Find(std::span<const SupportRow> rows, std::string_view function) {
  if (function.ends_with("_r")) function.remove_suffix(2);
  const auto row = std::ranges::find(rows, function, &SupportRow::function);
  return row != rows.end() ? &*row : nullptr;
}

const SupportRow* Find(std::string_view function) {
  if (IsAmong(kWithoutRow, function)) return nullptr;
  for (const Family* family : Families()) {
    if (const SupportRow* const row = Find(family->support, function)) return row;
  }
  return nullptr;
}

VELK_RESULT VELK_QueryIfFunctionSupportedByMIPC_r(const CVELKFunLogSentry& call,
                                                  unsigned ms_timeout, const char* function) {
  const HandleTrace& trace = call.handle()->trace();
  const SupportRow* const row = Find(kMipcSupport, function);
  if (row == nullptr) {
    trace.Error().Print(
        "%s(): invalid argument! query_func_ptr(%s) is not found in MIPC func_ptr map!", __func__,
        function);
    return VELK_INVALID_ARGUMENTS;
  }
  const VELK_RESULT result = QueryMipcFunctionSupport(*call.handle(), call.cancel_mark(),
                                                      ms_timeout, row->message_id, row->operation);
  if (result == VELK_SUCCESS) {
    trace.Info().Print("%s: %s(0x%X) is supported", __func__, function, row->operation);
  } else if (result == VELK_NOT_IMPLEMENTED) {
    trace.Warning().Print("%s: (%s : 0x%X) is not implemented yet!", __func__, function,
                          row->operation);
  }
  return result;
}

}  // namespace

VELK_RESULT VELK_QueryIfFunctionSupportedByFtTask_r(const CVELKFunLogSentry& call,
                                                    unsigned ms_timeout, const char* function) {
  constexpr unsigned kShortest = 1500, kInstead = 3000;
  const HandleTrace& trace = call.handle()->trace();
  const SupportRow* const row = Find(function);
  if (row == nullptr) {
    trace.Error().Print("%s(): invalid argument! query_func_ptr(%s) is not found in func_ptr map!",
                        __func__, function);
    return VELK_INVALID_ARGUMENTS;
  }
  if (ms_timeout < kShortest) {
    trace.Warning().Print("%s(): ms_timeout(%u) is too short change to (%u)", __func__, ms_timeout,
                          kInstead);
    ms_timeout = kInstead;
  }
  trace.Info().Print("%s(): \"%s\"", __func__, function);
  std::uint32_t status;
  Exchange exchange(call, kCheckIfFuncExist);
  exchange.Put("cmd.CheckIfFuncExist.query_ft_msg_id", std::uint32_t{row->message_id})
      .Put("cmd.CheckIfFuncExist.query_op_code", row->operation)
      .Wait(AtMostDebug(ms_timeout))
      .GetAt(offsetof(modem::FT_UTILITY_COMMAND_CNF, status), &status);
  if (exchange != VELK_SUCCESS || status == 0) return exchange;
  trace.Warning().Print("%s(token=%d): VELK_UTILCMD_CNF.m_status(0x%08X)", __func__,
                        exchange.answer().confirm().token, status);
  trace.Warning().Print("%s: (%s :: 0x%X) is not implemented yet!", __func__, function,
                        row->operation);
  return VELK_NOT_IMPLEMENTED;
}

VELK_RESULT QueryIfFunctionSupported(const CVELKFunLogSentry& call, unsigned ms_timeout,
                                     const char* function) {
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  if (function == nullptr || !IsAmong(kExports, function)) {
    call.handle()->trace().Error().Print(
        "%s(): invalid argument! query_func_name=\"%s\" is not found in VELK_DLL!", call.function(),
        function != nullptr ? function : "");
    return VELK_INVALID_ARGUMENTS;
  }
  return call.Run([&] {
    const VELK_RESULT result = VELK_QueryIfFunctionSupportedByFtTask_r(call, ms_timeout, function);
    const bool is_final = result == VELK_SUCCESS || result == VELK_NOT_IMPLEMENTED ||
                          result == VELK_CANCELED ||
                          call.handle()->link().GetProtocolType() != VELK_MODEM_SRV_MIPC;
    return is_final ? result : VELK_QueryIfFunctionSupportedByMIPC_r(call, ms_timeout, function);
  });
}

VELK_RESULT VELK_QueryIfFunctionSupportedByTarget_r(int handle, unsigned ms_timeout,
                                                    const char* function) {
  return QueryIfFunctionSupported({handle, __func__}, ms_timeout, function);
}
