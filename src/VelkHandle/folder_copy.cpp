#include "VelkHandle/folder_copy.h"

#include <algorithm>

#include "CommonUtility/stop_word.h"
#include "System/file.h"
#include "System/folder_tree.h"
#include "System/system.h"

namespace {

constexpr char kListing[] = "traverse folder";
constexpr char kCopying[] = "copy folder procedure";

std::string WithSeparator(std::string_view path, char separator) {
  std::string text(path);
  std::ranges::replace(text, separator == '/' ? '\\' : '/', separator);
  return text;
}

std::string WithSlashAtEnd(std::string_view folder) {
  const std::string path = WithSeparator(folder, '/');
  return path.ends_with('/') ? path : path + '/';
}

std::uint64_t TotalSize(const std::vector<CopiedFile>& files) {
  std::uint64_t total = 0;
  for (const CopiedFile& file : files) total += file.size;
  return total;
}

}  // namespace

VELK_RESULT FolderCopy::TraverseFolder(const std::string& folder,
                                       std::vector<CopiedFile>* files) const {
  files->clear();
  trace_.Info().Print("===>>> Find Recursion Start (%s)", folder.c_str());
  if (IsStopped(kListing)) return VELK_STOPPED_BY_USER;
  const VELK_RESULT result = source_ == COPY_SRC::kTarget ? target_.List(folder, stop_, files)
                                                          : TraverseLocalFolderImp(folder, files);
  if (result != VELK_SUCCESS) return IsStopped(kListing) ? VELK_STOPPED_BY_USER : result;
  trace_.Info().Print("[ACC_DIR] %llu", static_cast<unsigned long long>(TotalSize(*files)));
  trace_.Info().Print("<<<=== Find Recursion End (%s)", folder.c_str());
  return VELK_SUCCESS;
}

VELK_RESULT FolderCopy::TraverseLocalFolderImp(const std::string& folder,
                                               std::vector<CopiedFile>* files) const {
  bool is_whole;
  const std::vector<sys::FolderEntry> entries = sys::ListFolder(folder, false, &is_whole);
  if (!is_whole) {
    trace_.Error().Print("Invalid file handle. Error is %u (%s)", sys::LastError(), folder.c_str());
    return VELK_FAILED;
  }
  for (const sys::FolderEntry& entry : entries) {
    if (IsStopped(kListing)) return VELK_STOPPED_BY_USER;
    const std::string path = WithSlashAtEnd(folder) + entry.name;
    // To the target and to our own paths, a backslash in a name would lead to another folder.
    if (entry.name.find('\\') != std::string::npos) {
      trace_.Error().Print("%s: \"%s\" is invalid", __func__, path.c_str());
      return VELK_FAT_INVALID_SOURCE_FOLDER;
    }
    if (entry.is_file) {
      trace_.Info().Print("File: %s", path.c_str());
      files->push_back({path, entry.size});
    } else if (!entry.is_folder) {
      trace_.Warning().Print("%s is no file, and is left out", path.c_str());
    } else if (const VELK_RESULT result = TraverseLocalFolderImp(path, files)) {
      return result;
    }
  }
  return VELK_SUCCESS;
}

VELK_RESULT FolderCopy::FillInDestFilePathAndCopy(const std::string& folder,
                                                  const std::vector<CopiedFile>& files,
                                                  const std::string& destination) const {
  if (folder.empty() || destination.empty()) {
    trace_.Error().Print("%s: srcDirLength(%zu), dstDirLength(%zu)", __func__, folder.size(),
                         destination.size());
    return VELK_INVALID_ARGUMENTS;
  }
  std::vector<std::string> destinations;
  for (const CopiedFile& file : files) {
    destinations.push_back(FillInDestinationFilePath(file.path, folder, destination));
    trace_.Info().Print("Replace %s -> %s", file.path.c_str(), destinations.back().c_str());
    if (destinations.back().empty()) {
      trace_.Error().Print("%s: srcDir(%s) is invalid", __func__, folder.c_str());
      return VELK_FAT_INVALID_SOURCE_FOLDER;
    }
  }
  const bool is_local = source_ == COPY_SRC::kTarget;
  if (is_local) sys::MakeFolders(destination);  // the first copy tells when that fails
  const sys::HeldFolder held(is_local ? destination : "");
  const std::uint64_t total = TotalSize(files);
  std::uint64_t completed = 0;
  for (std::size_t i = 0; i < files.size(); ++i) {
    const auto progress = [&](std::uint64_t sent, std::int16_t token) {
      CopyProgressCallbackImp(completed + sent, total, token);
    };
    if (IsStopped(kCopying)) return VELK_STOPPED_BY_USER;
    const VELK_RESULT result = CopyFileImp(files[i].path, destinations[i], progress);
    if (IsStopped(kCopying)) return VELK_STOPPED_BY_USER;
    if (result != VELK_SUCCESS) return result;
    completed += files[i].size;
  }
  if (held.IsReplaced()) {
    trace_.Error().Print("%s isn't the folder with the first copies", destination.c_str());
    return VELK_FAILED;
  }
  return VELK_SUCCESS;
}

std::string FolderCopy::FillInDestinationFilePath(std::string_view path, std::string_view folder,
                                                  const std::string& destination) const {
  const std::string file = WithSeparator(path, '/');
  const std::string start = WithSlashAtEnd(folder);
  if (!file.starts_with(start)) return {};
  const std::string inside = sys::JoinInside(destination, file.substr(start.size())).value_or("");
  return source_ == COPY_SRC::kTarget ? inside : WithSeparator(inside, '\\');
}

VELK_RESULT FolderCopy::CopyFileImp(const std::string& from, const std::string& to,
                                    const TargetFiles::Progress& progress) const {
  if (source_ == COPY_SRC::kPc) return target_.Write(to, from, progress, stop_);
  trace_.Info().Print("FULL PATH %s", to.c_str());
  const std::string folder = to.substr(0, to.rfind('/') + 1);
  if (!sys::MakeFolders(folder)) {
    trace_.Error().Print("PATH does not exist, and can't be made: %s", folder.c_str());
    return VELK_FAT_CREATE_FOLDER_FAILED;
  }
  return target_.Read(from, to, progress, stop_);
}

void FolderCopy::CopyProgressCallbackImp(std::uint64_t sent, std::uint64_t total,
                                         std::int16_t token) const {
  if (callback_ == nullptr) return;
  const auto percent = static_cast<unsigned char>(total > sent ? sent * 100 / total : 100);
  trace_.Info().Print("[Progress] token %d, percent %d, Sent: %llu, Total: %llu", token, percent,
                      static_cast<unsigned long long>(sent),
                      static_cast<unsigned long long>(total));
  callback_(percent, static_cast<int>(sent), static_cast<int>(total), token, argument_);
}

bool FolderCopy::IsStopped(const char* activity) const {
  if (!HoldsStop(stop_)) return false;
  trace_.Warning().Print("User stop %s", activity);
  return true;
}
