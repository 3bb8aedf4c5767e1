#include "ModemVELK/Backup/upload_file.h"

#include <algorithm>
#include <functional>
#include <utility>

#include "ModemVELK/Backup/file_checks.h"
#include "ModemVELK/Backup/names.h"
#include "ModemVELK/Backup/unexported.h"

namespace {

// `sent` is of the file or folder under way; the caller learns of the whole procedure.
void CopyProgressCallbackImp(const Procedure& procedure, std::uint64_t sent, std::int16_t token) {
  if (procedure.copy_progress == nullptr) return;
  const std::uint64_t done = procedure.bytes_done + sent, total = procedure.total_bytes;
  procedure.copy_progress(static_cast<unsigned char>(done < total ? done * 100 / total : 100),
                          static_cast<int>(done), static_cast<int>(total), token,
                          procedure.copy_progress_user);
}

VELK_RESULT Fail(const Procedure& procedure, const char* what, const std::string& path,
                 VELK_RESULT cause) {
  return procedure.Fail(VELK_RESTORE_FILE_FAILED, "%s %s fail, ret_code(%d)", what, path.c_str(),
                        cause);
}

// A file that an interrupted restore has left open is refused as a read-only one is, but it is
// shorter than what it should hold. Read-only ones may have grown.
VELK_RESULT PassOverIfReadOnly(Procedure& procedure, const std::string& path, std::uint64_t size,
                               VELK_RESULT refusal) {
  FatFileSentry file(procedure.fat, path, FAT_OPEN_READ);
  if (file.result() != VELK_SUCCESS)
    return Fail(procedure, "after we try to write it, open file to read", path, file.result());
  int found = 0;
  if (const VELK_RESULT result = procedure.fat.GetFileSize(file.fs_handle(), &found))
    return Fail(procedure, "after we try to write it, get size of", path, result);
  if (std::cmp_less(found, size)) return Fail(procedure, "open file to write", path, refusal);
  procedure.Warn("File(%s) can be read only, so by passing the writing!", path.c_str());
  const VELK_RESULT result = file.Close();
  return result == VELK_SUCCESS ? result : Fail(procedure, "close file", path, result);
}

VELK_RESULT WriteInPlace(Procedure& procedure, const std::string& path, std::uint64_t size,
                         bool must_write, const std::function<VELK_RESULT(int fs_handle)>& write) {
  FatFileSentry file(procedure.fat, path, FAT_OPEN_WRITE);
  if (const VELK_RESULT result = file.result()) {
    const bool may_be_read_only =
        result == VELK_FAT_ACCESS_DENIED || result == VELK_FAT_PATH_RESTRICTED;
    if (!must_write && may_be_read_only) return PassOverIfReadOnly(procedure, path, size, result);
    return Fail(procedure, "open file to write", path, result);
  }
  if (const VELK_RESULT result = write(file.fs_handle()))
    return Fail(procedure, "write file", path, result);
  const VELK_RESULT result = file.Close();
  return result == VELK_SUCCESS ? result : Fail(procedure, "close file", path, result);
}

// The last one serves when none is free.
std::string TemporarySmlName(const Procedure& procedure) {
  std::string name = "msml_0";
  const auto has_name = [&](const NvramFolderFile& file) { return Contains(file.name, name); };
  while (name.back() < '9' && std::ranges::any_of(procedure.NvramFolderFileList, has_name))
    ++name.back();
  procedure.Note("Use %s to store temp SML file for NVRAM verification", name.c_str());
  return name;
}

}  // namespace

VELK_RESULT UploadFileToTargetProgress(Procedure& procedure, const std::string& pc_path,
                                       const std::string& target_path, const UploadRules& rules) {
  TransferWatch watch{.stop = rules.heeds_stop ? procedure.stop : nullptr};
  if (rules.reports_bytes) {
    watch.progress = [&](int, std::int64_t sent, std::int64_t, std::int16_t token) {
      CopyProgressCallbackImp(procedure, static_cast<std::uint64_t>(sent), token);
    };
  }
  if (HoldsStop(watch.stop))
    return Fail(procedure, "write file", target_path, VELK_STOPPED_BY_USER);
  if (!rules.may_be_empty || CheckIfPCFileExistOnlyOne(pc_path) != 0u) {
    if (const VELK_RESULT result = CheckSourceFile(procedure.call, pc_path))
      return Fail(procedure, "read file", pc_path, result);
  }
  const std::uint64_t size = sys::FileSize(pc_path).value_or(0);
  return WriteInPlace(procedure, target_path, size, rules.must_write, [&](int fs_handle) {
    return procedure.fat.WriteByFile(fs_handle, pc_path, watch);
  });
}

VELK_RESULT CheckRoomFor(Procedure& procedure, const IniSettingEntry& entry) {
  if (procedure.fat.CheckEnoughSpace(entry.value[0], entry.pc_path, entry.value) == VELK_SUCCESS)
    return VELK_SUCCESS;
  return procedure.Fail(VELK_FAT_NOT_ENOUGH_SPACE, "Target Disk may not be enough! ");
}

VELK_RESULT UploadFolder(Procedure& procedure, const IniSettingEntry& entry) {
  if (const VELK_RESULT result = CheckRoomFor(procedure, entry)) return result;
  const auto report = [](unsigned char, int sent, int, short token, void* procedure) {
    CopyProgressCallbackImp(*static_cast<Procedure*>(procedure), static_cast<std::uint32_t>(sent),
                            token);
    return 0;
  };
  const FolderCopy copy(procedure.trace, &procedure.fat, COPY_SRC::kPc, report, &procedure,
                        procedure.stop);
  const VELK_RESULT result = copy.FillInDestFilePathAndCopy(entry.key, entry.files, entry.value);
  procedure.bytes_done += entry.size;
  return result;
}

VELK_RESULT VerifyTempSMLFile(Procedure& procedure, const std::string& pc_path,
                              const std::string& target_path) {
  const std::string path =
      target_path.substr(0, target_path.rfind('\\') + 1) + TemporarySmlName(procedure);
  if (procedure.fat.CheckEnoughSpace(path[0], pc_path, target_path) != VELK_SUCCESS) {
    return procedure.Fail(VELK_SML_FILE_WRONG,
                          "Target Disk may not be enough for store a temp SML file! ");
  }
  bool is_ok = false;
  VELK_RESULT result = UploadFileToTargetProgress(procedure, pc_path, path,
                                                  {.may_be_empty = true, .heeds_stop = false});
  if (result == VELK_SUCCESS) result = VELK_VerifyTempSMLFile_r(procedure.call, 2000, path, &is_ok);
  if (procedure.fat.Delete(path) != VELK_SUCCESS)
    return procedure.Fail(VELK_SML_FILE_WRONG, "VELK_FAT_Delete_r(%s) fail!", path.c_str());
  if (result == VELK_SUCCESS && is_ok) return result;
  return procedure.Fail(VELK_SML_FILE_WRONG, "VerifyTempSMLFile(%s) fail, ret_code(%d) ",
                        pc_path.c_str(), result);
}

VELK_RESULT InternalBtConvert_r(Procedure& procedure, const std::string& pc_path,
                                const std::string& target_path) {
  constexpr std::size_t kSettings = 46, kSum = 2;
  std::string bytes = sys::ReadWholeFile(pc_path).value_or("");
  if (bytes.size() < kSettings + kSum)
    return Fail(procedure, "convert nvram file", pc_path, VELK_FILE_ERROR);
  const bool is_upgrade = Contains(target_path, "QX2P");
  procedure.Note("[DEBUG] convert nvram file (%s)", is_upgrade ? "Upgrade" : "Downgrade");
  bytes.replace(kSettings, bytes.size() - kSettings - kSum, is_upgrade ? 1 : 0, '\0');
  return WriteInPlace(procedure, target_path, bytes.size(), false, [&](int fs_handle) {
    return procedure.fat.WriteBuffer(fs_handle, bytes.data(), static_cast<int>(bytes.size()),
                                     {.stop = procedure.stop});
  });
}
