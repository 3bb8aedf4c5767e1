// What a tool does with a backup folder, without a target.
#include <algorithm>

#include "ModemVELK/Backup/result_file.h"
#include "ModemVELK/Files/fat_front.h"
#include "System/folder_tree.h"
#include "velk/backup.h"

namespace {

// Gives body(folder), with that by its name.
template <class Char, class Body>
VELK_RESULT WithFolder(const CVELKFunLogSentry& call, const Char* folder, bool has_arguments,
                       Body body) {
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  if (has_arguments && folder != nullptr && *folder != 0) {
    return call.Run([&] { return body(sys::FolderByName(PathOf(folder))); });
  }
  call.trace().Error().Print("%s(): invalid arguments!", call.function());
  return VELK_INVALID_ARGUMENTS;
}

template <class Char, class Entry>
VELK_RESULT GetResultInfo(const CVELKFunLogSentry& call, const Char* path, BACKUP_RESULT_T* cnf,
                          VELK_RESULT (*parse)(const HandleTrace&, const std::string&, ResultHead*,
                                               std::vector<Entry>*)) {
  return WithFolder(call, path, cnf != nullptr, [&](const std::string& folder) {
    ResultHead head;
    std::vector<Entry> entries;
    if (const VELK_RESULT result = parse(call.trace(), folder, &head, &entries)) return result;
    *cnf = {};
    if (head.folder.size() < sizeof cnf->folder) head.folder.copy(cnf->folder, head.folder.size());
    cnf->is_full = head.is_full;
    cnf->imei_location = head.imei_location;
    std::ranges::copy(head.imei, cnf->imei);
    cnf->com_port = static_cast<std::uint32_t>(head.com_port);
    cnf->item_count = static_cast<std::uint32_t>(entries.size());
    for (std::size_t i = 0; i < entries.size(); ++i) {
      const char* from = entries[i].target_path.c_str();
      const char* to = entries[i].pc_path.c_str();
      if (std::is_same_v<Entry, VELK_RESTORE_RESULT_ENTRY_T>) std::swap(from, to);
      call.trace().Info().Print("%s(): File(%zu): %s to %s", call.function(), i, from, to);
    }
    return VELK_SUCCESS;
  });
}

template <class Char>
VELK_RESULT DeleteAll(const CVELKFunLogSentry& call, const Char* path) {
  return WithFolder(call, path, true, [&](const std::string& folder) {
    // What a tool makes of an empty text and a slash.
    if (folder == "/") return VELK_INVALID_ARGUMENTS;
    call.trace().Info().Print("%s: Start to delete all in %s", call.function(), folder.c_str());
    if (sys::EmptyFolder(folder)) return VELK_SUCCESS;
    call.trace().Error().Print("%s: can not delete all in %s", call.function(), folder.c_str());
    return VELK_FOLDER_REMOVE_FAILED;
  });
}

}  // namespace

VELK_RESULT VELK_GetBackupResultInfo_r(int handle, const char* folder, BACKUP_RESULT_T* cnf) {
  return GetResultInfo({handle, __func__}, folder, cnf, ParseBackupResultFile);
}
VELK_RESULT VELK_GetBackupResultInfo_rW(int handle, const wchar_t* folder, BACKUP_RESULT_T* cnf) {
  return GetResultInfo({handle, __func__}, folder, cnf, ParseBackupResultFile);
}

VELK_RESULT VELK_GetRestoreResultInfo_r(int handle, const char* folder, RESTORE_RESULT_T* cnf) {
  return GetResultInfo({handle, __func__}, folder, cnf, ParseRestoreResultFile);
}
VELK_RESULT VELK_GetRestoreResultInfo_rW(int handle, const wchar_t* folder, RESTORE_RESULT_T* cnf) {
  return GetResultInfo({handle, __func__}, folder, cnf, ParseRestoreResultFile);
}

VELK_RESULT VELK_DeleteAllFilesInBackupFolder_r(int handle, const char* folder) {
  return DeleteAll({handle, __func__}, folder);
}
VELK_RESULT VELK_DeleteAllFilesInBackupFolder_rW(int handle, const wchar_t* folder) {
  return DeleteAll({handle, __func__}, folder);
}
