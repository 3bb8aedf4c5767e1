#include "ModemVELK/Files/fat_request.h"

#include <utility>

#include "VelkHandle/processor.h"
#include "VelkHandle/velk_handle.h"

namespace {

constexpr std::pair<std::int32_t, VELK_RESULT> kResults[] = {
    {-3, VELK_FAT_INVALID_FILE_NAME},    {-4, VELK_FAT_DRIVE_NOT_FOUND},
    {-5, VELK_FAT_TOO_MANY_FILES},       {-9, VELK_FAT_FILE_NOT_FOUND},
    {-10, VELK_FAT_INVALID_FILE_HANDLE}, {-16, VELK_FAT_ACCESS_DENIED},
    {-19, VELK_FAT_PATH_NOT_FOUND},      {-21, VELK_FAT_ROOT_DIRECTORY_FULL},
    {-22, VELK_FAT_DISK_FULL},           {-50, VELK_FAT_QUOTA_FULL},
    {-500, VELK_FAT_PATH_TOO_LONG},      {-501, VELK_FAT_PATH_RESTRICTED},
    {-502, VELK_FAT_NOT_A_DIRECTORY},    {-503, VELK_FAT_ACTION_UNSUPPORTED},
};

std::uint32_t NumberOf(const VELK_HANDLE& handle, FT_FAT_OP operation) {
  switch (operation) {
    case FT_FAT_OP_OPEN_AND_READ:
      return NumberOf(handle, FT_FAT_OP_OPEN) | NumberOf(handle, FT_FAT_OP_READ);
    case FT_FAT_OP_OPEN_AND_WRITE:
      return NumberOf(handle, FT_FAT_OP_OPEN) | NumberOf(handle, FT_FAT_OP_WRITE);
    case FT_FAT_OP_RMDIR:  // the same on all targets
      return operation;
    default:
      int number = operation;
      const char* const name = kModem.operation_name(modem_id::FT_FAT_OPERATION, operation);
      handle.members().GetEnumValue("FT_FAT_OP", name, &number);
      return static_cast<std::uint32_t>(number);
  }
}

}  // namespace

Message FatCommand(const CVELKFunLogSentry& call, FT_FAT_OP operation) {
  return {.request = modem_id::FT_FAT_OPERATION,
          .confirm = modem_id::FT_FAT_OPERATION,
          .operation = NumberOf(*call.handle(), operation),
          .is_cleanup = operation == FT_FAT_OP_CLOSE};
}

std::int32_t FatStatus(const Exchange& exchange) {
  std::int32_t status;
  return exchange.answer().Get("status", &status) ? status : 1;
}

VELK_RESULT JudgeFatStatus(const Exchange& exchange) {
  const std::int32_t status = FatStatus(exchange);
  if (status == 0) return VELK_SUCCESS;
  exchange.trace().Error().Print("%s(token=%d): g_MHA[%d].m_VELK_FAT_CNF_DATA.m_status(%d).",
                                 exchange.function(), exchange.answer().confirm().token,
                                 exchange.trace().handle(), status);
  return MapFatStatusToResult(status);
}

VELK_RESULT MapFatStatusToResult(std::int32_t status) {
  for (const auto& [known, result] : kResults) {
    if (known == status) return result;
  }
  return VELK_FAT_ERROR;
}
