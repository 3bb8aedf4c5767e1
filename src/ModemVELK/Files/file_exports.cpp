// The exported functions for one file or path, each narrow and wide.
#include "ModemVELK/Files/fat_front.h"
#include "velk/fat.h"
#include "velk/fat_wide.h"

namespace {

template <class Char>
VELK_RESULT Open(int handle, const char* function, const Char* path, FAT_OPEN_MODE mode,
                 int* fs_handle, int16_t* token) {
  return WithFat(handle, function, token, {path},
                 [&](TargetFat& fat) { return fat.Open(PathOf(path), mode, fs_handle); });
}

VELK_RESULT Close(int handle, const char* function, int* fs_handle, int16_t* token) {
  return WithFat(handle, function, token, [&](TargetFat& fat) { return fat.Close(fs_handle); });
}

VELK_RESULT GetFileSize(int handle, const char* function, int fs_handle, int* size,
                        int16_t* token) {
  return WithFat(handle, function, token,
                 [&](TargetFat& fat) { return fat.GetFileSize(fs_handle, size); });
}

VELK_RESULT Read(int handle, const char* function, int fs_handle, char* buffer, int length,
                 FatProgressCallback progress, void* user, int16_t* token) {
  return WithFat(handle, function, token, [&](TargetFat& fat) {
    return fat.ReadToBuffer(fs_handle, buffer, length, WatchFor(progress, user));
  });
}

VELK_RESULT Write(int handle, const char* function, int fs_handle, const char* buffer, int length,
                  FatProgressCallback progress, void* user, int16_t* token) {
  return WithFat(handle, function, token, [&](TargetFat& fat) {
    return fat.WriteBuffer(fs_handle, buffer, length, WatchFor(progress, user));
  });
}

// A call that doesn't get its turn leaves the stop word alone: it may be that of the one that runs.
template <class Char>
VELK_RESULT ReadToFile(int handle, const char* function, int fs_handle, const Char* pc_path,
                       FatProgressCallback progress, void* user, int16_t* token,
                       int* stop = nullptr) {
  return WithFat(handle, function, token, {pc_path}, [&](TargetFat& fat) {
    const FatApiLock lock(fat.call());
    if (lock.result() != VELK_SUCCESS) return lock.result();
    ClearStopWord(stop);
    fat.call().HeedStop(stop);
    return fat.ReadToFile(fs_handle, PathOf(pc_path), WatchFor(progress, user, stop));
  });
}

template <class Char>
VELK_RESULT WriteByFile(int handle, const char* function, int fs_handle, const Char* pc_path,
                        FatProgressCallback progress, void* user, int16_t* token) {
  return WithFat(handle, function, token, {pc_path}, [&](TargetFat& fat) {
    return fat.WriteByFile(fs_handle, PathOf(pc_path), WatchFor(progress, user));
  });
}

template <class Char>
VELK_RESULT WriteByFileEx(int handle, const char* function, int fs_handle, const Char* pc_path,
                          FatProgressCallback progress, void* user, int16_t* token, int* stop) {
  return WithFat(handle, function, token, {pc_path}, [&](TargetFat& fat) {
    const FatApiLock lock(fat.call());
    if (lock.result() != VELK_SUCCESS) return lock.result();
    ClearStopWord(stop);
    fat.call().HeedStop(stop);
    if (const VELK_RESULT result = CheckSourceFile(fat.call(), PathOf(pc_path))) return result;
    return fat.WriteByFile(fs_handle, PathOf(pc_path), WatchFor(progress, user, stop));
  });
}

template <class Char>
VELK_RESULT VELK_FAT_UTF_InternalDelete_r(int handle, const char* function, const Char* path,
                                          int16_t* token) {
  return WithFat(handle, function, token, {path},
                 [&](TargetFat& fat) { return fat.Delete(PathOf(path)); });
}

template <class Char>
VELK_RESULT VELK_FAT_UTF_InternalRemoveDir_r(int handle, const char* function, const Char* path) {
  return WithFat(handle, function, nullptr, {path},
                 [&](TargetFat& fat) { return fat.RemoveDir(PathOf(path)); });
}

template <class Char>
VELK_RESULT Move(int handle, const char* function, const Char* path, const Char* new_path,
                 int16_t* token) {
  return WithFat(handle, function, token, {path, new_path},
                 [&](TargetFat& fat) { return fat.Move(PathOf(path), PathOf(new_path)); });
}

}  // namespace

VELK_RESULT VELK_FAT_Open_r(int handle, const char* path, FAT_OPEN_MODE mode, int* fs_handle,
                            int16_t* token) {
  return Open(handle, __func__, path, mode, fs_handle, token);
}
VELK_RESULT VELK_FAT_UTF_Open_r(int handle, const wchar_t* path, FAT_OPEN_MODE mode, int* fs_handle,
                                int16_t* token) {
  return Open(handle, __func__, path, mode, fs_handle, token);
}

VELK_RESULT VELK_FAT_Close_r(int handle, int* fs_handle, int16_t* token) {
  return Close(handle, __func__, fs_handle, token);
}
VELK_RESULT VELK_FAT_UTF_Close_r(int handle, int* fs_handle, int16_t* token) {
  return Close(handle, __func__, fs_handle, token);
}

VELK_RESULT VELK_FAT_GetFileSize_r(int handle, int fs_handle, int* size, int16_t* token) {
  return GetFileSize(handle, __func__, fs_handle, size, token);
}
VELK_RESULT VELK_FAT_UTF_GetFileSize_r(int handle, int fs_handle, int* size, int16_t* token) {
  return GetFileSize(handle, __func__, fs_handle, size, token);
}

VELK_RESULT VELK_FAT_Read_r(int handle, int fs_handle, char* buffer, int length,
                            FatProgressCallback progress, void* user, int16_t* token) {
  return Read(handle, __func__, fs_handle, buffer, length, progress, user, token);
}
VELK_RESULT VELK_FAT_UTF_Read_r(int handle, int fs_handle, char* buffer, int length,
                                FatProgressCallback progress, void* user, int16_t* token) {
  return Read(handle, __func__, fs_handle, buffer, length, progress, user, token);
}

VELK_RESULT VELK_FAT_Read_To_File_r(int handle, int fs_handle, const char* pc_path,
                                    FatProgressCallback progress, void* user, int16_t* token) {
  return ReadToFile(handle, __func__, fs_handle, pc_path, progress, user, token);
}
VELK_RESULT VELK_FAT_UTF_Read_To_File_r(int handle, int fs_handle, const wchar_t* pc_path,
                                        FatProgressCallback progress, void* user, int16_t* token) {
  return ReadToFile(handle, __func__, fs_handle, pc_path, progress, user, token);
}

VELK_RESULT VELK_FAT_Read_To_File_Ex_r(int handle, int fs_handle, const char* pc_path,
                                       FatProgressCallback progress, void* user, int16_t* token,
                                       int* stop) {
  return ReadToFile(handle, __func__, fs_handle, pc_path, progress, user, token, stop);
}
VELK_RESULT VELK_FAT_UTF_Read_To_File_Ex_r(int handle, int fs_handle, const wchar_t* pc_path,
                                           FatProgressCallback progress, void* user, int16_t* token,
                                           int* stop) {
  return ReadToFile(handle, __func__, fs_handle, pc_path, progress, user, token, stop);
}

VELK_RESULT VELK_FAT_Write_r(int handle, int fs_handle, const char* buffer, int length,
                             FatProgressCallback progress, void* user, int16_t* token) {
  return Write(handle, __func__, fs_handle, buffer, length, progress, user, token);
}
VELK_RESULT VELK_FAT_UTF_Write_r(int handle, int fs_handle, const char* buffer, int length,
                                 FatProgressCallback progress, void* user, int16_t* token) {
  return Write(handle, __func__, fs_handle, buffer, length, progress, user, token);
}

VELK_RESULT VELK_FAT_Write_By_File_r(int handle, int fs_handle, const char* pc_path,
                                     FatProgressCallback progress, void* user, int16_t* token) {
  return WriteByFile(handle, __func__, fs_handle, pc_path, progress, user, token);
}
VELK_RESULT VELK_FAT_UTF_Write_By_File_r(int handle, int fs_handle, const wchar_t* pc_path,
                                         FatProgressCallback progress, void* user, int16_t* token) {
  return WriteByFile(handle, __func__, fs_handle, pc_path, progress, user, token);
}

VELK_RESULT VELK_FAT_Write_By_File_Ex_r(int handle, int fs_handle, const char* pc_path,
                                        FatProgressCallback progress, void* user, int16_t* token,
                                        int* stop) {
  return WriteByFileEx(handle, __func__, fs_handle, pc_path, progress, user, token, stop);
}
VELK_RESULT VELK_FAT_UTF_Write_By_File_Ex_r(int handle, int fs_handle, const wchar_t* pc_path,
                                            FatProgressCallback progress, void* user,
                                            int16_t* token, int* stop) {
  return WriteByFileEx(handle, __func__, fs_handle, pc_path, progress, user, token, stop);
}

VELK_RESULT VELK_FAT_Delete_r(int handle, const char* path, int16_t* token) {
  return VELK_FAT_UTF_InternalDelete_r(handle, __func__, path, token);
}
VELK_RESULT VELK_FAT_UTF_Delete_r(int handle, const wchar_t* path, int16_t* token) {
  return VELK_FAT_UTF_InternalDelete_r(handle, __func__, path, token);
}

VELK_RESULT VELK_FAT_DeleteEx_r(int handle, const char* path, int16_t* token, int* /*status*/) {
  return VELK_FAT_UTF_InternalDelete_r(handle, __func__, path, token);
}
VELK_RESULT VELK_FAT_UTF_DeleteEx_r(int handle, const wchar_t* path, int16_t* token,
                                    int* /*status*/) {
  return VELK_FAT_UTF_InternalDelete_r(handle, __func__, path, token);
}

VELK_RESULT VELK_FAT_RemoveDir_r(int handle, const char* path) {
  return VELK_FAT_UTF_InternalRemoveDir_r(handle, __func__, path);
}
VELK_RESULT VELK_FAT_UTF_RemoveDir_r(int handle, const wchar_t* path) {
  return VELK_FAT_UTF_InternalRemoveDir_r(handle, __func__, path);
}

VELK_RESULT VELK_FAT_RemoveDirEx_r(int handle, const char* path, int* /*status*/) {
  return VELK_FAT_UTF_InternalRemoveDir_r(handle, __func__, path);
}
VELK_RESULT VELK_FAT_UTF_RemoveDirEx_r(int handle, const wchar_t* path, int* /*status*/) {
  return VELK_FAT_UTF_InternalRemoveDir_r(handle, __func__, path);
}

VELK_RESULT VELK_FAT_Move_r(int handle, const char* path, const char* new_path, int16_t* token) {
  return Move(handle, __func__, path, new_path, token);
}
VELK_RESULT VELK_FAT_UTF_Move_r(int handle, const wchar_t* path, const wchar_t* new_path,
                                int16_t* token) {
  return Move(handle, __func__, path, new_path, token);
}
