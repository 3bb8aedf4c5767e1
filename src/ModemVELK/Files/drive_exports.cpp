// The exported functions for drives and whole folders, each narrow and wide.
#include "ModemVELK/Files/fat_front.h"
#include "velk/fat.h"
#include "velk/fat_wide.h"
#include "velk/log.h"

namespace {

template <class Char>
VELK_RESULT VELK_FAT_UTF_InternalCopy_r(int handle, const char* function, COPY_SRC source,
                                        const Char* dst_dir, unsigned dst_dir_len,
                                        const Char* src_dir, unsigned src_dir_len,
                                        FatProgressCallback progress, void* user, const int* stop) {
  return WithFat(handle, function, nullptr, {dst_dir, src_dir}, [&](TargetFat& fat) {
    return fat.CopyFolder(source, src_dir_len != 0 ? PathOf(src_dir) : "",
                          dst_dir_len != 0 ? PathOf(dst_dir) : "", progress, user, stop);
  });
}

VELK_RESULT Tell(const DiskInfo& disk, FAT_DiskInfo_T* info) {
  const auto tell = [&](std::uint32_t clusters, std::uint32_t* bytes) {
    if (clusters != 0 && disk.cluster_size() > UINT32_MAX / clusters) return false;
    *bytes = static_cast<std::uint32_t>(clusters * disk.cluster_size());
    return true;
  };
  const bool fits =
      tell(disk.total_clusters, &info->TotalSize) && tell(disk.free_clusters, &info->FreeSpace);
  return fits ? VELK_SUCCESS : VELK_FAT_SPACE_OVERFLOW;
}

VELK_RESULT Tell(const DiskInfo& disk, FAT_DiskInfo_EX_T* info) {
  const std::uint64_t total = disk.total_clusters * disk.cluster_size();
  const std::uint64_t free = disk.free_clusters * disk.cluster_size();
  info->TotalSize_high = static_cast<std::uint32_t>(total >> 32);
  info->TotalSize_low = static_cast<std::uint32_t>(total);
  info->FreeSpace_high = static_cast<std::uint32_t>(free >> 32);
  info->FreeSpace_low = static_cast<std::uint32_t>(free);
  return VELK_SUCCESS;
}

template <class Char, class Info>
VELK_RESULT VELK_FAT_UTF_InternalGetDiskInfo_r(int handle, const char* function, Char drive,
                                               Info* info, int16_t* token) {
  return WithFat<Char>(handle, function, token, {&drive}, [&](TargetFat& fat) {
    DiskInfo disk;
    if (const VELK_RESULT result = fat.GetDiskInfo(drive, info != nullptr ? &disk : nullptr))
      return result;
    info->Type = disk.type;
    info->SectorsPerCluster = disk.sectors_per_cluster;
    const VELK_RESULT result = Tell(disk, info);
    if (result != VELK_SUCCESS)
      fat.call().trace().Error().Print("%s(): %s.", function, VELK_GetErrorString(result));
    return result;
  });
}

template <class Char>
VELK_RESULT GetDriveType(int handle, const char* function, unsigned ms_timeout, Char drive,
                         int* type) {
  return WithFat<Char>(handle, function, nullptr, {&drive},
                       [&](TargetFat& fat) { return fat.GetDriveType(ms_timeout, drive, type); });
}

template <class Request>
VELK_RESULT VELK_FAT_UTF_InternalCheckEnoughSpace_r(int handle, const char* function,
                                                    const Request* req) {
  return WithFat(handle, function, nullptr, [&](TargetFat& fat) {
    const auto refuse = [&](const char* reason) {
      fat.call().trace().Error().Print("%s(): invalid arguments (request %s)", function, reason);
      return VELK_INVALID_ARGUMENTS;
    };
    if (req == nullptr) return refuse("is NULL");
    const std::string pc_path = PathOf(req->PcFilePath);
    if (pc_path.empty()) return refuse("PC file path is NULL or empty C-string");
    std::string replaced;
    if constexpr (requires { req->TargetFilePath; }) {
      replaced = PathOf(req->TargetFilePath);
      if (replaced.empty()) return refuse("target file path is NULL or empty C-string");
    }
    return fat.CheckEnoughSpace(req->DriveLetter, pc_path, replaced);
  });
}

}  // namespace

VELK_RESULT VELK_FAT_CopyDirFromTarget_r(int handle, const char* dst_dir, unsigned dst_dir_len,
                                         const char* src_dir, unsigned src_dir_len,
                                         FatProgressCallback progress, void* user, int* stop) {
  return VELK_FAT_UTF_InternalCopy_r(handle, __func__, COPY_SRC::kTarget, dst_dir, dst_dir_len,
                                     src_dir, src_dir_len, progress, user, stop);
}
VELK_RESULT VELK_FAT_UTF_CopyDirFromTarget_r(int handle, const wchar_t* dst_dir,
                                             unsigned dst_dir_len, const wchar_t* src_dir,
                                             unsigned src_dir_len, FatProgressCallback progress,
                                             void* user, int* stop) {
  return VELK_FAT_UTF_InternalCopy_r(handle, __func__, COPY_SRC::kTarget, dst_dir, dst_dir_len,
                                     src_dir, src_dir_len, progress, user, stop);
}

VELK_RESULT VELK_FAT_CopyDirFromPc_r(int handle, const char* dst_dir, unsigned dst_dir_len,
                                     const char* src_dir, unsigned src_dir_len,
                                     FatProgressCallback progress, void* user, int* stop) {
  return VELK_FAT_UTF_InternalCopy_r(handle, __func__, COPY_SRC::kPc, dst_dir, dst_dir_len, src_dir,
                                     src_dir_len, progress, user, stop);
}
VELK_RESULT VELK_FAT_UTF_CopyDirFromPc_r(int handle, const wchar_t* dst_dir, unsigned dst_dir_len,
                                         const wchar_t* src_dir, unsigned src_dir_len,
                                         FatProgressCallback progress, void* user, int* stop) {
  return VELK_FAT_UTF_InternalCopy_r(handle, __func__, COPY_SRC::kPc, dst_dir, dst_dir_len, src_dir,
                                     src_dir_len, progress, user, stop);
}

VELK_RESULT VELK_FAT_GetDiskInfo_r(int handle, char drive_letter, FAT_DiskInfo_T* info,
                                   int16_t* token) {
  return VELK_FAT_UTF_InternalGetDiskInfo_r(handle, __func__, drive_letter, info, token);
}
VELK_RESULT VELK_FAT_UTF_GetDiskInfo_r(int handle, wchar_t drive_letter, FAT_DiskInfo_T* info,
                                       int16_t* token) {
  return VELK_FAT_UTF_InternalGetDiskInfo_r(handle, __func__, drive_letter, info, token);
}

VELK_RESULT VELK_FAT_GetDiskInfo_Ex_r(int handle, char drive_letter, FAT_DiskInfo_EX_T* info,
                                      int16_t* token) {
  return VELK_FAT_UTF_InternalGetDiskInfo_r(handle, __func__, drive_letter, info, token);
}
VELK_RESULT VELK_FAT_UTF_GetDiskInfo_Ex_r(int handle, wchar_t drive_letter, FAT_DiskInfo_EX_T* info,
                                          int16_t* token) {
  return VELK_FAT_UTF_InternalGetDiskInfo_r(handle, __func__, drive_letter, info, token);
}

VELK_RESULT VELK_FAT_GetDriveType_r(int handle, unsigned ms_timeout, char drive_letter,
                                    int* drive_type) {
  return GetDriveType(handle, __func__, ms_timeout, drive_letter, drive_type);
}
VELK_RESULT VELK_FAT_UTF_GetDriveType_r(int handle, unsigned ms_timeout, wchar_t drive_letter,
                                        int* drive_type) {
  return GetDriveType(handle, __func__, ms_timeout, drive_letter, drive_type);
}

VELK_RESULT VELK_FAT_CheckEnoughSpace_r(int handle, FAT_FILE_INFO_REQ_T* req) {
  return VELK_FAT_UTF_InternalCheckEnoughSpace_r(handle, __func__, req);
}
VELK_RESULT VELK_FAT_UTF_CheckEnoughSpace_r(int handle, FAT_UTF_FILE_INFO_REQ_T* req) {
  return VELK_FAT_UTF_InternalCheckEnoughSpace_r(handle, __func__, req);
}

VELK_RESULT VELK_FAT_CheckEnoughSpaceEx_r(int handle, FAT_FILE_INFO_REQ_EX_T* req) {
  return VELK_FAT_UTF_InternalCheckEnoughSpace_r(handle, __func__, req);
}
VELK_RESULT VELK_FAT_UTF_CheckEnoughSpaceEx_r(int handle, FAT_UTF_FILE_INFO_REQ_EX_T* req) {
  return VELK_FAT_UTF_InternalCheckEnoughSpace_r(handle, __func__, req);
}
