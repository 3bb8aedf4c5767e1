// Puts files, IMEIs and a Wi-Fi address into a phone, as a settings file lists them:
//
//   [Upload PC files to Target List]
//   /srv/line/logo.bin = Z:\@USER\LOGO.BIN
//   [Upload PC folder to Target List]
//   /srv/line/tones = C:\Audio
//   [IMEI]                                  IMEI1 to IMEI10, with 14 or 15 digits
//   IMEI1 = 49015420323751
//   [WIFI MAC ADDR]                         with all leading zeros of its bytes, or with none
//   MAC ADDR = 00-11-22-AA-BB-CC
//
// A file or folder without one of its paths is refused before anything is written. An IMEI behind a
// key like "IMEI" or "IMEI_SIM2" keeps all IMEIs from being written. The call then does the rest,
// and gives VELK_INI_SETTINGS_ERROR, as it does for an address where none has the right key.
//
// Each function is one long call, which ends when `stop` holds BOOT_STOP, also if it did so before.
// What was written until a failure stays. An empty file can't be uploaded. An empty folder is no
// failure, also where a drive should be mounted. Of a folder links are left out, with all that they
// lead to; the log names each. Callbacks run on the caller's thread and may be null. Functions that
// end in _rW take a wide path.
#ifndef VELK_UPLOAD_H
#define VELK_UPLOAD_H

#include "velk/backup.h"

// Once, after all IMEIs. Each array has `count` texts, by record: the file's digits, and "Set IMEI
// OK" or why not. Both are null for a record that the file doesn't name.
typedef void (*VELK_ImeiResultCallback)(unsigned count, const char* values[], const char* states[],
                                        void* user);
// The message says in words whether the address was written.
typedef void (*VELK_WifiMacResultCallback)(const char* message, const char* mac, void* user);

typedef struct MISC_UPLOAD_REQ_T {
  const char* m_pIniFilePath;
  VELK_ItemProgressCallback progress;
  void* progress_user;
} MISC_UPLOAD_REQ_T;

typedef struct MISC_UPLOAD_REQ_TW {
  const wchar_t* m_pIniFilePath;
  VELK_ItemProgressCallback progress;
  void* progress_user;
} MISC_UPLOAD_REQ_TW;

// Files and folders alone. VELK_INI_NO_UPLOAD_FILE when there are none.
VELK_API VELK_RESULT VELK_UploadFilesToTarget(MISC_UPLOAD_REQ_T* req, int* stop);
VELK_API VELK_RESULT VELK_UploadFilesToTarget_r(int handle, MISC_UPLOAD_REQ_T* req, int* stop);
VELK_API VELK_RESULT VELK_UploadFilesToTarget_rW(int handle, MISC_UPLOAD_REQ_TW* req, int* stop);

typedef struct MISC_UPLOAD_REQ_EX_T {
  const char* m_pIniFilePath;
  VELK_ItemProgressCallback progress;
  void* progress_user;
  VELK_ImeiResultCallback imei_result;
  void* imei_result_user;
} MISC_UPLOAD_REQ_EX_T;

typedef struct MISC_UPLOAD_REQ_EX_TW {
  const wchar_t* m_pIniFilePath;
  VELK_ItemProgressCallback progress;
  void* progress_user;
  VELK_ImeiResultCallback imei_result;
  void* imei_result_user;
} MISC_UPLOAD_REQ_EX_TW;

// The same, then the IMEIs. A write that fails is told to the callback, and the call succeeds;
// without a callback it is the call's result. VELK_NOT_IMPLEMENTED, after the files, for IMEIs that
// the target has no command for; VELK_INI_UPLOAD_AND_IMEI_EMPTY when nothing was done.
VELK_API VELK_RESULT VELK_UploadFilesToTarget_Ex(MISC_UPLOAD_REQ_EX_T* req, int* stop);
VELK_API VELK_RESULT VELK_UploadFilesToTarget_Ex_r(int handle, MISC_UPLOAD_REQ_EX_T* req,
                                                   int* stop);
VELK_API VELK_RESULT VELK_UploadFilesToTarget_Ex_rW(int handle, MISC_UPLOAD_REQ_EX_TW* req,
                                                    int* stop);

typedef struct MISC_UPLOAD_REQ_EX2_T {
  const char* m_pIniFilePath;
  VELK_ItemProgressCallback progress;
  void* progress_user;
  VELK_ImeiResultCallback imei_result;
  void* imei_result_user;
  FatProgressCallback copy_progress;  // in bytes, of the whole upload
  void* copy_progress_user;
  VELK_WifiMacResultCallback mac_result;
  void* mac_result_user;
} MISC_UPLOAD_REQ_EX2_T;

typedef struct MISC_UPLOAD_REQ_EX2_TW {
  const wchar_t* m_pIniFilePath;
  VELK_ItemProgressCallback progress;
  void* progress_user;
  VELK_ImeiResultCallback imei_result;
  void* imei_result_user;
  FatProgressCallback copy_progress;
  void* copy_progress_user;
  VELK_WifiMacResultCallback mac_result;
  void* mac_result_user;
} MISC_UPLOAD_REQ_EX2_TW;

// The IMEIs first, then the address if the target has the command, then the files. An address that
// can't be read gives VELK_MISC_INVALID_STRING_FORMAT, after the rest is done.
VELK_API VELK_RESULT VELK_UploadFilesToTarget_Ex2(MISC_UPLOAD_REQ_EX2_T* req, int* stop);
VELK_API VELK_RESULT VELK_UploadFilesToTarget_Ex2_r(int handle, MISC_UPLOAD_REQ_EX2_T* req,
                                                    int* stop);
VELK_API VELK_RESULT VELK_UploadFilesToTarget_Ex2_rW(int handle, MISC_UPLOAD_REQ_EX2_TW* req,
                                                     int* stop);

#endif
