// The modem's file system for wide texts. Each function does what velk/fat.h says of its namesake
// without "UTF_", but a path that is null or empty gives VELK_INVALID_ARGUMENTS. Handles of files
// and lists serve both kinds.
#ifndef VELK_FAT_WIDE_H
#define VELK_FAT_WIDE_H

#include "velk/fat_types.h"

// --- One file

VELK_API VELK_RESULT VELK_FAT_UTF_Open(const wchar_t* path, FAT_OPEN_MODE mode, int* fs_handle,
                                       int16_t* token);
VELK_API VELK_RESULT VELK_FAT_UTF_Open_r(int handle, const wchar_t* path, FAT_OPEN_MODE mode,
                                         int* fs_handle, int16_t* token);
VELK_API VELK_RESULT VELK_FAT_UTF_Close(int* fs_handle, int16_t* token);
VELK_API VELK_RESULT VELK_FAT_UTF_Close_r(int handle, int* fs_handle, int16_t* token);
VELK_API VELK_RESULT VELK_FAT_UTF_GetFileSize(int fs_handle, int* size, int16_t* token);
VELK_API VELK_RESULT VELK_FAT_UTF_GetFileSize_r(int handle, int fs_handle, int* size,
                                                int16_t* token);

VELK_API VELK_RESULT VELK_FAT_UTF_Read(int fs_handle, char* buffer, int length,
                                       FatProgressCallback progress, void* user, int16_t* token);
VELK_API VELK_RESULT VELK_FAT_UTF_Read_r(int handle, int fs_handle, char* buffer, int length,
                                         FatProgressCallback progress, void* user, int16_t* token);
VELK_API VELK_RESULT VELK_FAT_UTF_Read_To_File(int fs_handle, const wchar_t* pc_path,
                                               FatProgressCallback progress, void* user,
                                               int16_t* token);
VELK_API VELK_RESULT VELK_FAT_UTF_Read_To_File_r(int handle, int fs_handle, const wchar_t* pc_path,
                                                 FatProgressCallback progress, void* user,
                                                 int16_t* token);
VELK_API VELK_RESULT VELK_FAT_UTF_Read_To_File_Ex(int fs_handle, const wchar_t* pc_path,
                                                  FatProgressCallback progress, void* user,
                                                  int16_t* token, int* stop);
VELK_API VELK_RESULT VELK_FAT_UTF_Read_To_File_Ex_r(int handle, int fs_handle,
                                                    const wchar_t* pc_path,
                                                    FatProgressCallback progress, void* user,
                                                    int16_t* token, int* stop);

VELK_API VELK_RESULT VELK_FAT_UTF_Write(int fs_handle, const char* buffer, int length,
                                        FatProgressCallback progress, void* user, int16_t* token);
VELK_API VELK_RESULT VELK_FAT_UTF_Write_r(int handle, int fs_handle, const char* buffer, int length,
                                          FatProgressCallback progress, void* user, int16_t* token);
VELK_API VELK_RESULT VELK_FAT_UTF_Write_By_File(int fs_handle, const wchar_t* pc_path,
                                                FatProgressCallback progress, void* user,
                                                int16_t* token);
VELK_API VELK_RESULT VELK_FAT_UTF_Write_By_File_r(int handle, int fs_handle, const wchar_t* pc_path,
                                                  FatProgressCallback progress, void* user,
                                                  int16_t* token);
VELK_API VELK_RESULT VELK_FAT_UTF_Write_By_File_Ex(int fs_handle, const wchar_t* pc_path,
                                                   FatProgressCallback progress, void* user,
                                                   int16_t* token, int* stop);
VELK_API VELK_RESULT VELK_FAT_UTF_Write_By_File_Ex_r(int handle, int fs_handle,
                                                     const wchar_t* pc_path,
                                                     FatProgressCallback progress, void* user,
                                                     int16_t* token, int* stop);

// --- Paths

VELK_API VELK_RESULT VELK_FAT_UTF_Delete(const wchar_t* path, int16_t* token);
VELK_API VELK_RESULT VELK_FAT_UTF_Delete_r(int handle, const wchar_t* path, int16_t* token);
VELK_API VELK_RESULT VELK_FAT_UTF_DeleteEx(const wchar_t* path, int16_t* token, int* status);
VELK_API VELK_RESULT VELK_FAT_UTF_DeleteEx_r(int handle, const wchar_t* path, int16_t* token,
                                             int* status);
VELK_API VELK_RESULT VELK_FAT_UTF_RemoveDir(const wchar_t* path);
VELK_API VELK_RESULT VELK_FAT_UTF_RemoveDir_r(int handle, const wchar_t* path);
VELK_API VELK_RESULT VELK_FAT_UTF_RemoveDirEx(const wchar_t* path, int* status);
VELK_API VELK_RESULT VELK_FAT_UTF_RemoveDirEx_r(int handle, const wchar_t* path, int* status);
VELK_API VELK_RESULT VELK_FAT_UTF_Move(const wchar_t* path, const wchar_t* new_path,
                                       int16_t* token);
VELK_API VELK_RESULT VELK_FAT_UTF_Move_r(int handle, const wchar_t* path, const wchar_t* new_path,
                                         int16_t* token);

// --- Finding

VELK_API VELK_RESULT VELK_FAT_UTF_Find_Start(const wchar_t* folder, const wchar_t* pattern,
                                             FAT_FIND_MODE mode, int* find_handle, int16_t* token);
VELK_API VELK_RESULT VELK_FAT_UTF_Find_Start_r(int handle, const wchar_t* folder,
                                               const wchar_t* pattern, FAT_FIND_MODE mode,
                                               int* find_handle, int16_t* token);
VELK_API VELK_RESULT VELK_FAT_UTF_Find_Head(int find_handle);
VELK_API VELK_RESULT VELK_FAT_UTF_Find_Next(int find_handle);
VELK_API VELK_RESULT VELK_FAT_UTF_Find_Prev(int find_handle);
// A path that doesn't fit is cut to `name_len` - 2 characters, or one fewer to make their number
// even.
VELK_API VELK_RESULT VELK_FAT_UTF_Find_GetFileInfo(int find_handle, wchar_t* name, int name_len,
                                                   int* file_size);
VELK_API VELK_RESULT VELK_FAT_UTF_Find_Close(int* find_handle);

// --- Folders

VELK_API VELK_RESULT VELK_FAT_UTF_CopyDirFromTarget(const wchar_t* dst_dir, unsigned dst_dir_len,
                                                    const wchar_t* src_dir, unsigned src_dir_len,
                                                    FatProgressCallback progress, void* user,
                                                    int* stop);
VELK_API VELK_RESULT VELK_FAT_UTF_CopyDirFromTarget_r(int handle, const wchar_t* dst_dir,
                                                      unsigned dst_dir_len, const wchar_t* src_dir,
                                                      unsigned src_dir_len,
                                                      FatProgressCallback progress, void* user,
                                                      int* stop);
VELK_API VELK_RESULT VELK_FAT_UTF_CopyDirFromPc(const wchar_t* dst_dir, unsigned dst_dir_len,
                                                const wchar_t* src_dir, unsigned src_dir_len,
                                                FatProgressCallback progress, void* user,
                                                int* stop);
VELK_API VELK_RESULT VELK_FAT_UTF_CopyDirFromPc_r(int handle, const wchar_t* dst_dir,
                                                  unsigned dst_dir_len, const wchar_t* src_dir,
                                                  unsigned src_dir_len,
                                                  FatProgressCallback progress, void* user,
                                                  int* stop);

// --- Drives

VELK_API VELK_RESULT VELK_FAT_UTF_GetDiskInfo(wchar_t drive_letter, FAT_DiskInfo_T* info,
                                              int16_t* token);
VELK_API VELK_RESULT VELK_FAT_UTF_GetDiskInfo_r(int handle, wchar_t drive_letter,
                                                FAT_DiskInfo_T* info, int16_t* token);
VELK_API VELK_RESULT VELK_FAT_UTF_GetDiskInfo_Ex(wchar_t drive_letter, FAT_DiskInfo_EX_T* info,
                                                 int16_t* token);
VELK_API VELK_RESULT VELK_FAT_UTF_GetDiskInfo_Ex_r(int handle, wchar_t drive_letter,
                                                   FAT_DiskInfo_EX_T* info, int16_t* token);
VELK_API VELK_RESULT VELK_FAT_UTF_GetDriveType(unsigned ms_timeout, wchar_t drive_letter,
                                               int* drive_type);
VELK_API VELK_RESULT VELK_FAT_UTF_GetDriveType_r(int handle, unsigned ms_timeout,
                                                 wchar_t drive_letter, int* drive_type);

typedef struct FAT_UTF_FILE_INFO_REQ_T {
  wchar_t DriveLetter;
  const wchar_t* PcFilePath;
} FAT_UTF_FILE_INFO_REQ_T;

typedef struct FAT_UTF_FILE_INFO_REQ_EX_T {
  wchar_t DriveLetter;
  const wchar_t* PcFilePath;
  const wchar_t* TargetFilePath;
} FAT_UTF_FILE_INFO_REQ_EX_T;

VELK_API VELK_RESULT VELK_FAT_UTF_CheckEnoughSpace(FAT_UTF_FILE_INFO_REQ_T* req);
VELK_API VELK_RESULT VELK_FAT_UTF_CheckEnoughSpace_r(int handle, FAT_UTF_FILE_INFO_REQ_T* req);
VELK_API VELK_RESULT VELK_FAT_UTF_CheckEnoughSpaceEx(FAT_UTF_FILE_INFO_REQ_EX_T* req);
VELK_API VELK_RESULT VELK_FAT_UTF_CheckEnoughSpaceEx_r(int handle, FAT_UTF_FILE_INFO_REQ_EX_T* req);

#endif
