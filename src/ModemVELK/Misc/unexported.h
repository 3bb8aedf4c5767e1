// What the library knows and doesn't export.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "CommonUtility/io_streams.h"
#include "ModemVELK/Files/transfer.h"
#include "VelkHandle/fun_log_sentry.h"

VELK_RESULT VELK_MISC_EX_GetErsSize_r(const CVELKFunLogSentry& call, unsigned ms_timeout,
                                      std::uint32_t* size);
// VELK_BUFFER_SIZE_MISMATCH at the first piece that doesn't fit; those before it are in the buffer.
VELK_RESULT VELK_MISC_EX_GetErsData_r(const CVELKFunLogSentry& call, unsigned ms_timeout,
                                      std::string_view file_name, std::span<char> buffer);

VELK_RESULT VELK_MISC_CheckRamDiskExist_r(const CVELKFunLogSentry& call, unsigned ms_timeout,
                                          std::int8_t* exists);
VELK_RESULT VELK_MISC_RamDisk_GetSize_r(const CVELKFunLogSentry& call, unsigned ms_timeout,
                                        std::uint32_t* size);
// The whole RAM disk, as in transfer.h. `token` and `stop` may be null.
VELK_RESULT VELK_MISC_EX_RamDisk_Read_Ex(const CVELKFunLogSentry& call, VELK_IO_BASE::IO_Base& io,
                                         const TransferWatch& watch, std::int16_t* token);
// Sets the stop word to 0 first. The file is replaced when all has come.
VELK_RESULT VELK_MISC_EX_RamDisk_Backup_To_File_r(const CVELKFunLogSentry& call,
                                                  const std::string& path,
                                                  FatProgressCallback progress, void* user,
                                                  std::int16_t* token, int* stop);
