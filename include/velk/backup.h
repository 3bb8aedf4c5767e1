// Backs a phone's calibration data up into a folder, and restores them.
//
// Each is one long call. It sets `stop` to 0 when it begins, and ends once that holds BOOT_STOP:
// with VELK_STOPPED_BY_USER, or within a file with VELK_BACKUP_FILE_FAILED or
// VELK_RESTORE_FILE_FAILED. Whoever stops it for a pulled cable gets VELK_COMMUNICATION_ERROR.
// Callbacks run on its thread and may be null. Functions that end in _rW take wide paths. Without
// its settings file each gives VELK_INVALID_ARGUMENTS; without its folder a backup gives
// VELK_FOLDER_EMPTY_CHECK_FAILED, and a restore VELK_BACKUP_RESULT_NOT_FOUND.
//
// The target tells which of its NVRAM files are calibration data. The basic forms are for older
// ones, which don't: there the library knows the GSM files by their names. A settings file, which
// may be empty, adds to that:
//
//   [Target Backup and Restore List]        further files: from where = to where they are restored
//   Z:\@USER\A.BIN = Z:\@USER\A.BIN
//   [Backup/Restore File Prefix-MORE]       further NVRAM files, by four characters of their paths
//   any text = MP27
//   [Backup/Restore File Prefix-DELETE]     NVRAM files to leave out
//   any text = MP09
//   [Upload PC files to Target List]        what a restore writes besides; see velk/upload.h
//   [Upload PC folder to Target List]
//   [Target NVRAM Backup and Restore List]  basic forms: the prefix of a record's files
//   NVRAM_EF_ADC_LID = MP00
//   [Backup and Restore Calibration Data Basic Settings]    basic forms; these are the defaults
//   Backup NVRAM folder path = Z:\NVRAM\NVD_DATA
//   Restore NVRAM folder path = Z:\NVRAM\NVD_DATA
//
// Remarks begin with ';', on lines of their own also with '#'.
#ifndef VELK_BACKUP_H
#define VELK_BACKUP_H

#include "velk/fat_types.h"

// After each file or folder. What it returns has no effect.
typedef int (*VELK_ItemProgressCallback)(int goal, int done, void* user);

// --- Backup

typedef struct MISC_BACKUP_REQ_T {
  const char* m_pIniFilePath;
  // It must be there, and empty. It may be moved afterwards, but not renamed.
  const char* m_pBackupFolderPath;
  VELK_ItemProgressCallback progress;
  void* progress_user;
} MISC_BACKUP_REQ_T;

typedef struct MISC_BACKUP_REQ_TW {
  const wchar_t* m_pIniFilePath;
  const wchar_t* m_pBackupFolderPath;
  VELK_ItemProgressCallback progress;
  void* progress_user;
} MISC_BACKUP_REQ_TW;

// Succeeds only when every copy is whole and on the disk; no restore takes what a failure leaves.
// VELK_LOAD_NEEDS_PATCH for a target that needs the basic form.
VELK_API VELK_RESULT VELK_BackupCalibrationData(const MISC_BACKUP_REQ_T* req, int* stop);
VELK_API VELK_RESULT VELK_BackupCalibrationData_r(int handle, const MISC_BACKUP_REQ_T* req,
                                                  int* stop);
VELK_API VELK_RESULT VELK_BackupCalibrationData_rW(int handle, const MISC_BACKUP_REQ_TW* req,
                                                   int* stop);
// VELK_LOAD_NEEDS_NEW_API for a target that doesn't. It takes five seconds to learn that one does.
VELK_API VELK_RESULT VELK_BasicBackupCalibrationData(const MISC_BACKUP_REQ_T* req, int* stop);
VELK_API VELK_RESULT VELK_BasicBackupCalibrationData_r(int handle, const MISC_BACKUP_REQ_T* req,
                                                       int* stop);
VELK_API VELK_RESULT VELK_BasicBackupCalibrationData_rW(int handle, const MISC_BACKUP_REQ_TW* req,
                                                        int* stop);

// All that is in any folder, but not what its links lead to.
VELK_API VELK_RESULT VELK_DeleteAllFilesInBackupFolder(const char* folder);
VELK_API VELK_RESULT VELK_DeleteAllFilesInBackupFolder_r(int handle, const char* folder);
VELK_API VELK_RESULT VELK_DeleteAllFilesInBackupFolder_rW(int handle, const wchar_t* folder);

// --- Restore

typedef struct MISC_RESTORE_REQ_T {
  const char* m_pIniFilePath;
  // Gets a result file, so VELK_FAILED when it can't be written to. It stays as it is otherwise.
  const char* m_pBackupFolderPath;
  VELK_ItemProgressCallback progress;
  void* progress_user;
} MISC_RESTORE_REQ_T;

typedef struct MISC_RESTORE_REQ_TW {
  const wchar_t* m_pIniFilePath;
  const wchar_t* m_pBackupFolderPath;
  VELK_ItemProgressCallback progress;
  void* progress_user;
} MISC_RESTORE_REQ_TW;

typedef struct MISC_RESTORE_REQ_EX_T {
  MISC_RESTORE_REQ_T restoreRequest;
  // Told while a folder is copied, in bytes of all that the settings name.
  FatProgressCallback copy_progress;
  void* copy_progress_user;
} MISC_RESTORE_REQ_EX_T;

typedef struct MISC_RESTORE_REQ_EX_TW {
  MISC_RESTORE_REQ_TW restoreRequest;
  FatProgressCallback copy_progress;
  void* copy_progress_user;
} MISC_RESTORE_REQ_EX_TW;

// Writes nothing unless the backup is whole and has each file that the phone needs, with its size.
// VELK_IMEI_DIFFERENT for another phone, where the IMEI can tell. Files are written in place, so a
// restore that fails may leave one cut: running it again from the same folder completes it. If the
// cable was pulled or the program killed, restart the phone first, since it may have kept a file
// open.
//
// "CrossBranch.cfg" in the folder names files that have moved in the phone's software since, a line
// for each: old path:new path?size?size?kind?
VELK_API VELK_RESULT VELK_RestoreCalibrationData(const MISC_RESTORE_REQ_T* req, int* stop);
VELK_API VELK_RESULT VELK_RestoreCalibrationData_r(int handle, const MISC_RESTORE_REQ_T* req,
                                                   int* stop);
VELK_API VELK_RESULT VELK_RestoreCalibrationData_rW(int handle, const MISC_RESTORE_REQ_TW* req,
                                                    int* stop);
VELK_API VELK_RESULT VELK_RestoreCalibrationDataEx(const MISC_RESTORE_REQ_EX_T* req, int* stop);
VELK_API VELK_RESULT VELK_RestoreCalibrationDataEx_r(int handle, const MISC_RESTORE_REQ_EX_T* req,
                                                     int* stop);
VELK_API VELK_RESULT VELK_RestoreCalibrationDataEx_rW(int handle, const MISC_RESTORE_REQ_EX_TW* req,
                                                      int* stop);
VELK_API VELK_RESULT VELK_BasicRestoreCalibrationData(const MISC_RESTORE_REQ_T* req, int* stop);
VELK_API VELK_RESULT VELK_BasicRestoreCalibrationData_r(int handle, const MISC_RESTORE_REQ_T* req,
                                                        int* stop);
VELK_API VELK_RESULT VELK_BasicRestoreCalibrationData_rW(int handle, const MISC_RESTORE_REQ_TW* req,
                                                         int* stop);

// --- What a folder's result files say

typedef struct BACKUP_RESULT_T {
  // Of a backup the folder's name in capitals, of a restore its path; each with its last slash.
  // Empty when it doesn't fit.
  char folder[260];
  uint8_t is_full;         // 0 after a basic form, which knows no IMEI
  uint32_t imei_location;  // 0 to 2, as in velk/misc.h
  uint8_t imei[10];        // the first record: digits, the first in a low half; in [8] the SVN
  uint32_t com_port;
  uint32_t item_count;
} BACKUP_RESULT_T;
typedef BACKUP_RESULT_T RESTORE_RESULT_T;

// They need a handle, but no connection. VELK_BACKUP_RESULT_INVALID unless the backup has come to
// its end, and each copy is there with its size.
VELK_API VELK_RESULT VELK_GetBackupResultInfo(const char* folder, BACKUP_RESULT_T* cnf);
VELK_API VELK_RESULT VELK_GetBackupResultInfo_r(int handle, const char* folder,
                                                BACKUP_RESULT_T* cnf);
VELK_API VELK_RESULT VELK_GetBackupResultInfo_rW(int handle, const wchar_t* folder,
                                                 BACKUP_RESULT_T* cnf);
// VELK_RESTORE_RESULT_INVALID unless the restore has come to its end, from a folder of this path.
VELK_API VELK_RESULT VELK_GetRestoreResultInfo(const char* folder, RESTORE_RESULT_T* cnf);
VELK_API VELK_RESULT VELK_GetRestoreResultInfo_r(int handle, const char* folder,
                                                 RESTORE_RESULT_T* cnf);
VELK_API VELK_RESULT VELK_GetRestoreResultInfo_rW(int handle, const wchar_t* folder,
                                                  RESTORE_RESULT_T* cnf);

// --- Failures that a tool may overlook
//
// A kind of file is 1 for the IMEI file, 2 for the SML file, and else an ordinary one.

typedef struct BackupRestoreCalibrationFile {
  const char* prefix;
  const char* version;
  uint16_t lid_number;
  uint8_t kind;
  uint32_t size;  // 0, since there is no file
} BackupRestoreCalibrationFile;

typedef struct BackupRestoreSetting {
  const char* key;
  const char* value;
} BackupRestoreSetting;

typedef struct BackupRestoreTargetFile {
  const char* name;  // the whole path
  int32_t size;
  const char* lidName;  // its record's name or number, or the key that has added it
  uint8_t fileKind;
} BackupRestoreTargetFile;

typedef struct BackupRestoreCopy {
  const char* target_path;  // from where it was taken
  uint32_t size;
  uint8_t line_type;  // 1, as the next: it is an NVRAM file
  const wchar_t* pc_path;
  uint8_t is_nvram;
  const char* lid_name;
  uint8_t kind;
  const char* restore_target_path;  // empty, since it has none
} BackupRestoreCopy;

typedef struct BackupRestoreMismatch {
  BackupRestoreCopy copy;
  BackupRestoreTargetFile file;
} BackupRestoreMismatch;

// It lasts as long as the callback runs.
typedef struct BackupRestoreErrorRecord {
  VELK_RESULT code;
  const char* text;  // that of VELK_GetErrorString
  uint32_t text_length;
  // VELK_FAT_NOT_ENOUGH_SPACE, VELK_MISC_ADC_FILE_NOT_IN_BACKUP and
  // VELK_MISC_BARCODE_FILE_NOT_IN_BACKUP have none.
  union {
    // VELK_MISC_BACKUP_ITEM_NOT_FOUND, VELK_MISC_RESTORE_ITEM_NOT_FOUND: the target lacks it.
    BackupRestoreCalibrationFile calibration_file;
    BackupRestoreSetting setting;         // VELK_MISC_PREFIX_MORE_NOT_FOUND
    BackupRestoreTargetFile target_file;  // VELK_MISC_RESTORE_FILE_NOT_IN_BACKUP
    BackupRestoreMismatch mismatch;       // VELK_MISC_FILE_SIZE_MISMATCH
  } detail;
} BackupRestoreErrorRecord;

// With 0 the procedure goes on. Any other value ends it, as does the lack of a callback: with
// VELK_NVRAM_FILES_CHECK_ERROR for what the target lacks, VELK_BACKUP_FILES_MISSING for what the
// backup lacks, or VELK_FAT_NOT_ENOUGH_SPACE.
typedef int (*VELK_BackupRestoreErrorCallback)(const BackupRestoreErrorRecord* error, void* user);
VELK_API VELK_RESULT
VELK_MISC_SetBackupRestoreErrorCallback(VELK_BackupRestoreErrorCallback callback, void* user);
VELK_API VELK_RESULT VELK_MISC_SetBackupRestoreErrorCallback_r(
    int handle, VELK_BackupRestoreErrorCallback callback, void* user);

#endif
