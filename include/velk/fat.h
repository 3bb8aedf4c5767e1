// The modem's file system. Its paths have a drive and backslashes: "Z:\NVRAM\NVD_DATA".
//
// One thread at a time uses a handle's files; another one gets VELK_BUSY at once. Only what goes
// through many files, as a copied folder or a backup does, waits up to ten seconds for its turn,
// and then keeps all others out until it ends. Each request waits ten seconds for its answer, and
// what the target refuses gives one of the VELK_FAT_ results. `token`, which may be null, learns
// that of the request; callbacks and stop words may be null too. A path that is null or empty gives
// VELK_FAILED, as does one that isn't UTF-8 where a file is to get it. velk/fat_wide.h has the same
// for wide texts.
#ifndef VELK_FAT_H
#define VELK_FAT_H

#include "velk/fat_types.h"

// --- One file

VELK_API VELK_RESULT VELK_FAT_Open(const char* path, FAT_OPEN_MODE mode, int* fs_handle,
                                   int16_t* token);
VELK_API VELK_RESULT VELK_FAT_Open_r(int handle, const char* path, FAT_OPEN_MODE mode,
                                     int* fs_handle, int16_t* token);
// The file's handle becomes -1. After VELK_BUSY the file is still open: close it again.
VELK_API VELK_RESULT VELK_FAT_Close(int* fs_handle, int16_t* token);
VELK_API VELK_RESULT VELK_FAT_Close_r(int handle, int* fs_handle, int16_t* token);
VELK_API VELK_RESULT VELK_FAT_GetFileSize(int fs_handle, int* size, int16_t* token);
VELK_API VELK_RESULT VELK_FAT_GetFileSize_r(int handle, int fs_handle, int* size, int16_t* token);

// Transfers move a whole file, from its beginning, and leave it open. Those that end in _Ex first
// set `stop` to 0, and give VELK_STOPPED_BY_USER once it holds BOOT_STOP.

// VELK_BUFFER_SIZE_MISMATCH when the file is longer than the buffer.
VELK_API VELK_RESULT VELK_FAT_Read(int fs_handle, char* buffer, int length,
                                   FatProgressCallback progress, void* user, int16_t* token);
VELK_API VELK_RESULT VELK_FAT_Read_r(int handle, int fs_handle, char* buffer, int length,
                                     FatProgressCallback progress, void* user, int16_t* token);
// The file on this machine is replaced when all has come, and stays as it was otherwise.
VELK_API VELK_RESULT VELK_FAT_Read_To_File(int fs_handle, const char* pc_path,
                                           FatProgressCallback progress, void* user,
                                           int16_t* token);
VELK_API VELK_RESULT VELK_FAT_Read_To_File_r(int handle, int fs_handle, const char* pc_path,
                                             FatProgressCallback progress, void* user,
                                             int16_t* token);
VELK_API VELK_RESULT VELK_FAT_Read_To_File_Ex(int fs_handle, const char* pc_path,
                                              FatProgressCallback progress, void* user,
                                              int16_t* token, int* stop);
VELK_API VELK_RESULT VELK_FAT_Read_To_File_Ex_r(int handle, int fs_handle, const char* pc_path,
                                                FatProgressCallback progress, void* user,
                                                int16_t* token, int* stop);

// After a failure the target's file holds what was written until then.
VELK_API VELK_RESULT VELK_FAT_Write(int fs_handle, const char* buffer, int length,
                                    FatProgressCallback progress, void* user, int16_t* token);
VELK_API VELK_RESULT VELK_FAT_Write_r(int handle, int fs_handle, const char* buffer, int length,
                                      FatProgressCallback progress, void* user, int16_t* token);
VELK_API VELK_RESULT VELK_FAT_Write_By_File(int fs_handle, const char* pc_path,
                                            FatProgressCallback progress, void* user,
                                            int16_t* token);
VELK_API VELK_RESULT VELK_FAT_Write_By_File_r(int handle, int fs_handle, const char* pc_path,
                                              FatProgressCallback progress, void* user,
                                              int16_t* token);
// This one alone refuses an empty file: VELK_FAT_FILE_EMPTY.
VELK_API VELK_RESULT VELK_FAT_Write_By_File_Ex(int fs_handle, const char* pc_path,
                                               FatProgressCallback progress, void* user,
                                               int16_t* token, int* stop);
VELK_API VELK_RESULT VELK_FAT_Write_By_File_Ex_r(int handle, int fs_handle, const char* pc_path,
                                                 FatProgressCallback progress, void* user,
                                                 int16_t* token, int* stop);

// --- Paths. `status` is never written.

VELK_API VELK_RESULT VELK_FAT_Delete(const char* path, int16_t* token);
VELK_API VELK_RESULT VELK_FAT_Delete_r(int handle, const char* path, int16_t* token);
VELK_API VELK_RESULT VELK_FAT_DeleteEx(const char* path, int16_t* token, int* status);
VELK_API VELK_RESULT VELK_FAT_DeleteEx_r(int handle, const char* path, int16_t* token, int* status);
VELK_API VELK_RESULT VELK_FAT_RemoveDir(const char* path);
VELK_API VELK_RESULT VELK_FAT_RemoveDir_r(int handle, const char* path);
VELK_API VELK_RESULT VELK_FAT_RemoveDirEx(const char* path, int* status);
VELK_API VELK_RESULT VELK_FAT_RemoveDirEx_r(int handle, const char* path, int* status);
VELK_API VELK_RESULT VELK_FAT_Move(const char* path, const char* new_path, int16_t* token);
VELK_API VELK_RESULT VELK_FAT_Move_r(int handle, const char* path, const char* new_path,
                                     int16_t* token);

// --- Finding

// Makes a list of whole paths, sorted, which stands on its first entry and must be closed.
// VELK_FAT_FILE_NOT_FOUND in place of an empty one.
VELK_API VELK_RESULT VELK_FAT_Find_Start(const char* folder, const char* pattern,
                                         FAT_FIND_MODE mode, int* find_handle, int16_t* token);
VELK_API VELK_RESULT VELK_FAT_Find_Start_r(int handle, const char* folder, const char* pattern,
                                           FAT_FIND_MODE mode, int* find_handle, int16_t* token);
VELK_API VELK_RESULT VELK_FAT_Find_Head(int find_handle);
// VELK_FAILED at the list's end, where they stay.
VELK_API VELK_RESULT VELK_FAT_Find_Next(int find_handle);
VELK_API VELK_RESULT VELK_FAT_Find_Prev(int find_handle);
// The path is cut to `name_len` bytes, with its terminator. `file_size` may be null.
VELK_API VELK_RESULT VELK_FAT_Find_GetFileInfo(int find_handle, char* name, int name_len,
                                               int* file_size);
// The list's handle becomes 0.
VELK_API VELK_RESULT VELK_FAT_Find_Close(int* find_handle);

// --- Folders, with all that is below them
//
// VELK_FAT_EMPTY_SOURCE when there is no file. What was copied before a failure stays. The paths
// end at their terminators; their lengths only must not be 0. Progress is that of the whole copy.
// `stop` isn't set to 0 first. On this machine links are left out, with all that they lead to; the
// log names each.

VELK_API VELK_RESULT VELK_FAT_CopyDirFromTarget(const char* dst_dir, unsigned dst_dir_len,
                                                const char* src_dir, unsigned src_dir_len,
                                                FatProgressCallback progress, void* user,
                                                int* stop);
VELK_API VELK_RESULT VELK_FAT_CopyDirFromTarget_r(int handle, const char* dst_dir,
                                                  unsigned dst_dir_len, const char* src_dir,
                                                  unsigned src_dir_len,
                                                  FatProgressCallback progress, void* user,
                                                  int* stop);
// Makes no folder on the target, and ends at an empty file with VELK_FAT_FILE_EMPTY.
VELK_API VELK_RESULT VELK_FAT_CopyDirFromPc(const char* dst_dir, unsigned dst_dir_len,
                                            const char* src_dir, unsigned src_dir_len,
                                            FatProgressCallback progress, void* user, int* stop);
VELK_API VELK_RESULT VELK_FAT_CopyDirFromPc_r(int handle, const char* dst_dir, unsigned dst_dir_len,
                                              const char* src_dir, unsigned src_dir_len,
                                              FatProgressCallback progress, void* user, int* stop);

// --- Drives

// VELK_FAT_SPACE_OVERFLOW for a drive of 4 GiB or more.
VELK_API VELK_RESULT VELK_FAT_GetDiskInfo(char drive_letter, FAT_DiskInfo_T* info, int16_t* token);
VELK_API VELK_RESULT VELK_FAT_GetDiskInfo_r(int handle, char drive_letter, FAT_DiskInfo_T* info,
                                            int16_t* token);
VELK_API VELK_RESULT VELK_FAT_GetDiskInfo_Ex(char drive_letter, FAT_DiskInfo_EX_T* info,
                                             int16_t* token);
VELK_API VELK_RESULT VELK_FAT_GetDiskInfo_Ex_r(int handle, char drive_letter,
                                               FAT_DiskInfo_EX_T* info, int16_t* token);
// One of the FAT_DRIVE_ values.
VELK_API VELK_RESULT VELK_FAT_GetDriveType(unsigned ms_timeout, char drive_letter, int* drive_type);
VELK_API VELK_RESULT VELK_FAT_GetDriveType_r(int handle, unsigned ms_timeout, char drive_letter,
                                             int* drive_type);

typedef struct FAT_FILE_INFO_REQ_T {
  char DriveLetter;
  const char* PcFilePath;  // a file or a folder; one that isn't there needs no room
} FAT_FILE_INFO_REQ_T;

typedef struct FAT_FILE_INFO_REQ_EX_T {
  char DriveLetter;
  const char* PcFilePath;
  const char* TargetFilePath;  // what the copy replaces: its room counts as free
} FAT_FILE_INFO_REQ_EX_T;

// VELK_FAT_NOT_ENOUGH_SPACE when a copy wouldn't fit.
VELK_API VELK_RESULT VELK_FAT_CheckEnoughSpace(FAT_FILE_INFO_REQ_T* req);
VELK_API VELK_RESULT VELK_FAT_CheckEnoughSpace_r(int handle, FAT_FILE_INFO_REQ_T* req);
VELK_API VELK_RESULT VELK_FAT_CheckEnoughSpaceEx(FAT_FILE_INFO_REQ_EX_T* req);
VELK_API VELK_RESULT VELK_FAT_CheckEnoughSpaceEx_r(int handle, FAT_FILE_INFO_REQ_EX_T* req);

#endif
