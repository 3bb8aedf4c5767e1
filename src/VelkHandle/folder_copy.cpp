#include "VelkHandle/folder_copy.h"

#include <algorithm>

#include "System/file.h"

namespace {

std::string WithSeparator(std::string_view path, char separator) {
  std::string text(path);
  std::ranges::replace(text, separator == '/' ? '\\' : '/', separator);
  return text;
}

}  // namespace

VELK_RESULT FolderCopy::TraverseFolder(const std::string& folder,
                                       std::vector<CopiedFile>* files) const {
  files->clear();
  trace_.Info().Print("===>>> Find Recursion Start (%s)", folder.c_str());
  const VELK_RESULT result = source_ == COPY_SRC::kTarget ? target_.List(folder, stop_, files)
                                                          : TraverseLocalFolder(folder, files);
  trace_.Info().Print("<<<=== Find Recursion End (%s)", folder.c_str());
  return result;
}

VELK_RESULT FolderCopy::TraverseLocalFolder(const std::string& folder,
                                            std::vector<CopiedFile>* files) const {
  if (!sys::FolderExists(folder)) return VELK_FAILED;
  for (const sys::FolderEntry& entry : sys::ListFolder(folder, false)) {
    if (IsStopped()) return VELK_STOPPED_BY_USER;
    const std::string path = folder + '/' + entry.name;
    if (!entry.is_folder) {
      files->push_back({path, entry.size});
    } else if (const VELK_RESULT result = TraverseLocalFolder(path, files)) {
      return result;
    }
  }
  return VELK_SUCCESS;
}

VELK_RESULT FolderCopy::FillInDestFilePathAndCopy(const std::string& folder,
                                                  const std::vector<CopiedFile>& files,
                                                  const std::string& destination) const {
  if (folder.empty() || destination.empty()) return VELK_INVALID_ARGUMENTS;
  std::vector<std::string> destinations;
  std::uint64_t total = 0;
  for (const CopiedFile& file : files) {
    destinations.push_back(DestinationOf(file.path, folder, destination));
    trace_.Info().Print("Replace %s -> %s", file.path.c_str(), destinations.back().c_str());
    if (destinations.back().empty()) return VELK_FAT_INVALID_SOURCE_FOLDER;
    total += file.size;
  }
  std::uint64_t completed = 0;
  for (std::size_t i = 0; i < files.size(); ++i) {
    const auto progress = [&](std::uint64_t sent, std::int16_t token) {
      Report(completed + sent, total, token);
    };
    if (IsStopped()) return VELK_STOPPED_BY_USER;
    const VELK_RESULT result = CopyFileImp(files[i].path, destinations[i], progress);
    if (IsStopped()) return VELK_STOPPED_BY_USER;
    if (result != VELK_SUCCESS) return result;
    completed += files[i].size;
  }
  return VELK_SUCCESS;
}

std::string FolderCopy::DestinationOf(std::string_view path, std::string_view folder,
                                      const std::string& destination) const {
  const std::string file = WithSeparator(path, '/');
  std::string start = WithSeparator(folder, '/');
  if (!start.ends_with('/')) start += '/';
  if (!file.starts_with(start)) return {};
  const std::string name = file.substr(start.size());
  if (source_ == COPY_SRC::kTarget) return sys::JoinInside(destination, name).value_or("");
  return WithSeparator(destination + '/' + name, '\\');
}

VELK_RESULT FolderCopy::CopyFileImp(const std::string& from, const std::string& to,
                                    const TargetFiles::Progress& progress) const {
  if (source_ == COPY_SRC::kPc) return target_.Write(to, from, progress, stop_);
  if (!sys::MakeFolders(to.substr(0, to.rfind('/')))) return VELK_FAT_CREATE_FOLDER_FAILED;
  return target_.Read(from, to, progress, stop_);
}

void FolderCopy::Report(std::uint64_t sent, std::uint64_t total, std::int16_t token) const {
  if (callback_ == nullptr) return;
  const auto percent = static_cast<unsigned char>(total > sent ? sent * 100 / total : 100);
  trace_.Info().Print("[Progress] token %d, percent %d, Sent: %llu, Total: %llu", token, percent,
                      static_cast<unsigned long long>(sent),
                      static_cast<unsigned long long>(total));
  callback_(percent, static_cast<int>(sent), static_cast<int>(total), token, argument_);
}

bool FolderCopy::IsStopped() const {
  if (stop_ == nullptr || *stop_ != BOOT_STOP) return false;
  trace_.Warning().Print("User stop copy folder procedure");
  return true;
}
