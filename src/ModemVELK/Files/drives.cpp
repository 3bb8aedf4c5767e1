// What a drive is, and whether it has room.
#include <algorithm>
#include <cinttypes>
#include <set>

#include "ModemVELK/Files/fat_request.h"
#include "ModemVELK/Files/target_fat.h"
#include "System/file.h"
#include "System/text.h"
#include "velk/log.h"

namespace {

bool IsDriveLetter(wchar_t letter) {
  return (letter >= 'A' && letter <= 'Z') || (letter >= 'a' && letter <= 'z');
}

std::string RootOf(wchar_t drive) { return {static_cast<char>(drive), ':', '\\'}; }

VELK_RESULT TakeDiskInfo(const Exchange& exchange, DiskInfo* info) {
  const auto get = [&](const char* member, std::uint32_t* value) {
    return exchange.answer().GetPeer("FT_FAT_DiskInfo_T", member, value);
  };
  std::uint32_t bits;
  if (get("Type", &bits) && bits != 12 && bits != 16 && bits != 32) {
    exchange.trace().Error().Print("%s(): Unknown FAT_TYPE(%u)!", exchange.function(), bits);
    return VELK_FAT_ERROR;
  }
  if (bits == 0 || !get("SectorsPerCluster", &info->sectors_per_cluster) ||
      !get("TotalClusters", &info->total_clusters) || !get("FreeClusters", &info->free_clusters)) {
    exchange.trace().Error().Print("%s(): GetMemberValue() fail!", exchange.function());
    return VELK_INTERNAL_DB_ERROR;
  }
  info->type = bits == 12 ? FAT12 : bits == 16 ? FAT16 : FAT32;
  exchange.trace().Info().Print(
      "%s(): Type(FAT%u), SectorsPerCluster(%u), TotalSize(%" PRIu64 "), FreeSpace(%" PRIu64 ").",
      exchange.function(), bits, info->sectors_per_cluster,
      info->total_clusters * info->cluster_size(), info->free_clusters * info->cluster_size());
  return VELK_SUCCESS;
}

}  // namespace

VELK_RESULT TargetFat::GetDiskInfo(wchar_t drive, DiskInfo* info) {
  return Request(FT_FAT_OP_GET_DISK_INFO, IsDriveLetter(drive) && info != nullptr,
                 [&](Exchange& exchange) -> VELK_RESULT {
                   return PutPaths(exchange, {RootOf(drive)})
                       .Wait(Exactly(kFatTimeoutMs))
                       .Then(JudgeFatStatus)
                       .Then(TakeDiskInfo, info);
                 });
}

VELK_RESULT TargetFat::GetDriveType(std::uint32_t ms_timeout, wchar_t drive, int* type) {
  const auto take_type = [&](const Exchange& exchange) {
    std::int32_t told = 0;
    RawDestination(&told).Take(exchange.answer().payload());
    if (told > 0) {
      *type = told;
    } else {
      exchange.trace().Error().Print("%s(token=%d): weird, Drive %c type(%d) is invalid.",
                                     exchange.function(), exchange.answer().confirm().token,
                                     static_cast<char>(drive), told);
    }
  };
  return Request(FT_FAT_OP_GET_DRIVE_TYPE, IsDriveLetter(drive) && type != nullptr,
                 [&](Exchange& exchange) -> VELK_RESULT {
                   *type = FAT_DRIVE_UNKNOWN;
                   return PutPaths(exchange, {RootOf(drive)})
                       .Wait(Exactly(ms_timeout))
                       .Then(JudgeFatStatus)
                       .Then(take_type);
                 });
}

VELK_RESULT TargetFat::AddSizeOfReplacedFile(std::string_view path, std::uint64_t* bytes) {
  const HandleTrace trace = call_.trace();
  const FatFileSentry file(*this, path, FAT_OPEN_READ);
  if (file.result() == VELK_CANCELED) return VELK_CANCELED;
  if (file.result() != VELK_SUCCESS) {
    trace.Warning().Print("%s(): OpenFile(%s) failed (%s)", call_.function(),
                          std::string(path).c_str(), VELK_GetErrorString(file.result()));
    return VELK_SUCCESS;
  }
  int size;
  const VELK_RESULT result = GetFileSize(file.fs_handle(), &size);
  if (result == VELK_SUCCESS) {
    *bytes += static_cast<std::uint64_t>(std::max(size, 0));
  } else {
    trace.Error().Print("%s(): GetFileSize failed (%s)", call_.function(),
                        VELK_GetErrorString(result));
  }
  return result;
}

VELK_RESULT TargetFat::AddSizeOfReplacedFiles(const std::string& pc_folder,
                                              const std::vector<CopiedFile>& files,
                                              const std::string& folder, std::uint64_t* bytes) {
  const FolderCopy copy(call_.trace(), this, COPY_SRC::kPc, nullptr, nullptr, nullptr);
  std::set<std::string> destinations;
  for (const CopiedFile& file : files)
    destinations.insert(
        sys::FoldCase(copy.FillInDestinationFilePath(file.path, pc_folder, folder)));
  std::vector<FoundFile> found;
  const VELK_RESULT result = Find(folder, "*", FAT_FIND_FILE_RECURSIVE, &found);
  for (const FoundFile& file : found) {
    if (destinations.contains(sys::FoldCase(file.name)))
      *bytes += static_cast<std::uint64_t>(std::max(file.size, 0));
  }
  return result;
}

VELK_RESULT TargetFat::CheckEnoughSpace(wchar_t drive, const std::string& pc_path,
                                        std::string_view replaced) {
  const FatApiLock lock(call_);
  if (lock.result() != VELK_SUCCESS) return lock.result();
  const HandleTrace trace = call_.trace();
  DiskInfo disk;
  if (const VELK_RESULT result = GetDiskInfo(drive, &disk)) {
    return result == VELK_CANCELED ? result : VELK_FAILED;
  }
  if (disk.cluster_size() == 0) {
    trace.Error().Print("%s(): the drive's clusters have no size", call_.function());
    return VELK_FAT_ERROR;
  }
  const auto clusters = [&](std::uint64_t bytes) {
    return (bytes + disk.cluster_size() - 1) / disk.cluster_size();
  };

  std::uint64_t bytes = sys::FileSize(pc_path).value_or(0);
  std::vector<CopiedFile> files;
  if (sys::FolderExists(pc_path)) {
    FolderCopy(trace, this, COPY_SRC::kPc, nullptr, nullptr, nullptr)
        .TraverseFolder(pc_path, &files);
    for (const CopiedFile& file : files) bytes += file.size;
  }

  const std::uint64_t consumed = clusters(bytes);
  std::uint64_t existing = 0;
  if (!replaced.empty()) {
    if (const VELK_RESULT result = AddSizeOfReplacedFile(replaced, &existing)) return result;
    // It lists the whole folder, so only where that may decide.
    if (!files.empty() && consumed > disk.free_clusters &&
        AddSizeOfReplacedFiles(pc_path, files, std::string(replaced), &existing) == VELK_CANCELED)
      return VELK_CANCELED;
  }

  const std::uint64_t regained = clusters(existing);
  const bool is_too_large = consumed > disk.free_clusters + regained;
  trace.Info().Print(
      "%s(): Evaluation result ConsumedSectors > RemainingSectors + ExistingSectors "
      "(%" PRIu64 " > %u + %" PRIu64 ") == (%d)",
      call_.function(), consumed, disk.free_clusters, regained, is_too_large);
  return is_too_large ? VELK_FAT_NOT_ENOUGH_SPACE : VELK_SUCCESS;
}
