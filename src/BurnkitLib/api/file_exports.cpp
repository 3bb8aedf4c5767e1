// Agent files and security files, and the callbacks through which callers serve files of their own.
#include "BurnkitLib/api/handle_export.h"
#include "BurnkitLib/images/da_handle.h"
#include "BurnkitLib/images/dl_handle.h"
#include "BurnkitLib/images/security_files.h"

using namespace burnkit;

namespace {

constexpr auto kUnload = [](auto& file) { file.Unload(); };

// The callbacks of a handle that has a file of its own.
template <class Handle>
STATUS_E SetFileCallbacks(const Checkpoint& checkpoint, Handle* handle,
                          const FileCallbacks& callbacks) {
  return Change(checkpoint, handle, [&](Handle& file) { file.m_flu.SetCallback(callbacks); });
}

const FileCallbacks& CallbacksOf(const DL_HANDLE& dl) { return dl.m_callbacks; }
template <class Handle>
const FileCallbacks& CallbacksOf(const Handle& file) {
  return file.m_flu.callbacks();
}

// Gives one of a handle's callbacks back, when both the handle and a place for it are given.
template <class Handle, class Callback>
void GetCallback(const Handle* handle, Callback FileCallbacks::*member, Callback* callback) {
  if (!callback) return;
  Query(0, handle, [&](const Handle& object) { *callback = CallbacksOf(object).*member; });
}

}  // namespace

// --- Agent files

STATUS_E DA_Create(DA_HANDLE** handle) { return Create(255, handle); }
STATUS_E DA_Destroy(DA_HANDLE** handle) { return Destroy(256, handle); }

STATUS_E DA_Load(DA_HANDLE* handle, const char* filepath, int validation, int skip_header) {
  return Change(260, handle, &DA_HANDLE::Load, filepath, validation != 0, skip_header != 0);
}

STATUS_E DA_LoadBuf(DA_HANDLE* handle, const uint8_t* buffer, uint32_t length, int validation,
                    int skip_header) {
  return Change(261, handle, &DA_HANDLE::LoadBuf, std::span(buffer, length), validation != 0,
                skip_header != 0);
}

STATUS_E DA_Unload(DA_HANDLE* handle) { return Change(262, handle, &DA_HANDLE::Unload); }

STATUS_E DA_IsReady(DA_HANDLE* handle, DA_INFO* info, uint32_t check_if_updated) {
  return Query(257, handle, &DA_HANDLE::IsReady, info, check_if_updated == 1);
}

STATUS_E DA_GetInfo(DA_HANDLE* handle, DA_INFO* info) {
  return Query(258, handle, &DA_HANDLE::GetInfo, info);
}

STATUS_E DA_SetDefaultStartAddr(DA_HANDLE* handle, uint32_t address) {
  return Change(259, handle, &DA_HANDLE::SetDefaultStartAddr, address);
}

STATUS_E DA_Parsing(DA_HANDLE* handle, DA_LOAD_REGIONS* regions, const DA_CHIP_ID* chip) {
  if (!chip) return Export(264, [] { return S_UNKNOWN_TARGET_BBCHIP; });
  return Query(264, handle, [&](const DA_HANDLE& da) { return da.ParseDA(regions, *chip); });
}

// --- The key of encrypted images

STATUS_E IMGDEC_Create(IMGDEC_HANDLE** handle) { return Create(284, handle); }
STATUS_E IMGDEC_Destroy(IMGDEC_HANDLE** handle) { return Destroy(285, handle); }

STATUS_E IMGDEC_IsReady(IMGDEC_HANDLE* handle, IMGDEC_INFO* info, uint32_t check_if_updated) {
  return Query(286, handle, &IMGDEC_HANDLE::IsReady, info, check_if_updated == 1);
}

STATUS_E IMGDEC_GetInfo(IMGDEC_HANDLE* handle, IMGDEC_INFO* info) {
  return Query(287, handle, &IMGDEC_HANDLE::GetInfo, info);
}

STATUS_E IMGDEC_Load(IMGDEC_HANDLE* handle, const char* filepath) {
  return Change(288, handle, &IMGDEC_HANDLE::Load, filepath);
}

STATUS_E IMGDEC_Unload(IMGDEC_HANDLE* handle) { return Change(289, handle, kUnload); }

// --- Authentication files

STATUS_E AUTH_Create(AUTH_HANDLE** handle) { return Create(290, handle); }
STATUS_E AUTH_Destroy(AUTH_HANDLE** handle) { return Destroy(291, handle); }

STATUS_E AUTH_IsReady(AUTH_HANDLE* handle, AUTH_INFO* info, uint32_t check_if_updated) {
  return Query(292, handle, &AUTH_HANDLE::IsReady, info, check_if_updated == 1);
}

STATUS_E AUTH_GetInfo(AUTH_HANDLE* handle, AUTH_INFO* info) {
  return Query(293, handle, &AUTH_HANDLE::GetInfo, info);
}

STATUS_E AUTH_Load(AUTH_HANDLE* handle, const char* filepath) {
  return Change(294, handle, &AUTH_HANDLE::Load, filepath);
}

STATUS_E AUTH_LoadBuf(AUTH_HANDLE* handle, const uint8_t* buffer, uint32_t length) {
  return Change(304, handle, &AUTH_HANDLE::LoadBuf, std::span(buffer, length));
}

STATUS_E AUTH_Unload(AUTH_HANDLE* handle) { return Change(295, handle, kUnload); }

// --- Certificates

STATUS_E SCERT_Create(SCERT_HANDLE** handle) { return Create(297, handle); }
STATUS_E SCERT_Destroy(SCERT_HANDLE** handle) { return Destroy(298, handle); }

STATUS_E SCERT_IsReady(SCERT_HANDLE* handle, SCERT_INFO* info, uint32_t check_if_updated) {
  return Query(299, handle, &SCERT_HANDLE::IsReady, info, check_if_updated == 1);
}

STATUS_E SCERT_GetInfo(SCERT_HANDLE* handle, SCERT_INFO* info) {
  return Query(300, handle, &SCERT_HANDLE::GetInfo, info);
}

STATUS_E SCERT_Load(SCERT_HANDLE* handle, const char* filepath) {
  return Change(301, handle, &SCERT_HANDLE::Load, filepath);
}

STATUS_E SCERT_LoadBuf(SCERT_HANDLE* handle, const uint8_t* buffer, uint32_t length) {
  return Change(305, handle, &SCERT_HANDLE::LoadBuf, std::span(buffer, length));
}

STATUS_E SCERT_Unload(SCERT_HANDLE* handle) { return Change(302, handle, kUnload); }

// --- Callbacks

STATUS_E DL_SetCallback(DL_HANDLE* handle, CALLBACK_REMOTE_GET_FILE_LEN get_file_len,
                        void* get_file_len_arg, CALLBACK_REMOTE_READ_FILE read_file,
                        void* read_file_arg,
                        CALLBACK_REMOTE_READ_FILE_BY_PACKAGE read_file_by_package,
                        void* read_file_by_package_arg, CALLBACK_REMOTE_GET_SIG_LEN get_sig_len,
                        void* get_sig_len_arg, CALLBACK_REMOTE_READ_SIG read_sig,
                        void* read_sig_arg, CALLBACK_FILE_INTEGRITY_CHECK integrity_check,
                        void* integrity_check_arg, CALLBACK_CHECKSUM_PROGRESS checksum_progress) {
  return Change(
      0, handle, &DL_HANDLE::SetCallback,
      FileCallbacks{get_file_len, get_file_len_arg, read_file, read_file_arg, read_file_by_package,
                    read_file_by_package_arg, get_sig_len, get_sig_len_arg, read_sig, read_sig_arg,
                    integrity_check, integrity_check_arg, checksum_progress});
}

STATUS_E DA_SetCallback(DA_HANDLE* handle, CALLBACK_REMOTE_GET_FILE_LEN get_file_len,
                        void* get_file_len_arg, CALLBACK_REMOTE_READ_FILE read_file,
                        void* read_file_arg,
                        CALLBACK_REMOTE_READ_FILE_BY_PACKAGE read_file_by_package,
                        void* read_file_by_package_arg, CALLBACK_REMOTE_GET_SIG_LEN get_sig_len,
                        void* get_sig_len_arg, CALLBACK_REMOTE_READ_SIG read_sig,
                        void* read_sig_arg, CALLBACK_FILE_INTEGRITY_CHECK integrity_check,
                        void* integrity_check_arg) {
  return SetFileCallbacks(
      263, handle,
      {get_file_len, get_file_len_arg, read_file, read_file_arg, read_file_by_package,
       read_file_by_package_arg, get_sig_len, get_sig_len_arg, read_sig, read_sig_arg,
       integrity_check, integrity_check_arg});
}

STATUS_E AUTH_SetCallback(AUTH_HANDLE* handle, CALLBACK_REMOTE_GET_FILE_LEN get_file_len,
                          void* get_file_len_arg, CALLBACK_REMOTE_READ_FILE read_file,
                          void* read_file_arg,
                          CALLBACK_REMOTE_READ_FILE_BY_PACKAGE read_file_by_package,
                          void* read_file_by_package_arg, CALLBACK_REMOTE_GET_SIG_LEN get_sig_len,
                          void* get_sig_len_arg, CALLBACK_REMOTE_READ_SIG read_sig,
                          void* read_sig_arg, CALLBACK_FILE_INTEGRITY_CHECK integrity_check,
                          void* integrity_check_arg) {
  return SetFileCallbacks(
      296, handle,
      {get_file_len, get_file_len_arg, read_file, read_file_arg, read_file_by_package,
       read_file_by_package_arg, get_sig_len, get_sig_len_arg, read_sig, read_sig_arg,
       integrity_check, integrity_check_arg});
}

STATUS_E SCERT_SetCallback(SCERT_HANDLE* handle, CALLBACK_REMOTE_GET_FILE_LEN get_file_len,
                           void* get_file_len_arg, CALLBACK_REMOTE_READ_FILE read_file,
                           void* read_file_arg,
                           CALLBACK_REMOTE_READ_FILE_BY_PACKAGE read_file_by_package,
                           void* read_file_by_package_arg, CALLBACK_REMOTE_GET_SIG_LEN get_sig_len,
                           void* get_sig_len_arg, CALLBACK_REMOTE_READ_SIG read_sig,
                           void* read_sig_arg, CALLBACK_FILE_INTEGRITY_CHECK integrity_check,
                           void* integrity_check_arg) {
  return SetFileCallbacks(
      303, handle,
      {get_file_len, get_file_len_arg, read_file, read_file_arg, read_file_by_package,
       read_file_by_package_arg, get_sig_len, get_sig_len_arg, read_sig, read_sig_arg,
       integrity_check, integrity_check_arg});
}

STATUS_E DL_GetRemoteGetFileLen_Callback(DL_HANDLE* dl, CALLBACK_REMOTE_GET_FILE_LEN* dl_callback,
                                         DA_HANDLE* da, CALLBACK_REMOTE_GET_FILE_LEN* da_callback,
                                         AUTH_HANDLE* auth,
                                         CALLBACK_REMOTE_GET_FILE_LEN* auth_callback,
                                         SCERT_HANDLE* scert,
                                         CALLBACK_REMOTE_GET_FILE_LEN* scert_callback,
                                         IMGDEC_HANDLE* imgdec,
                                         CALLBACK_REMOTE_GET_FILE_LEN* imgdec_callback) {
  GetCallback(dl, &FileCallbacks::get_file_len, dl_callback);
  GetCallback(da, &FileCallbacks::get_file_len, da_callback);
  GetCallback(auth, &FileCallbacks::get_file_len, auth_callback);
  GetCallback(scert, &FileCallbacks::get_file_len, scert_callback);
  GetCallback(imgdec, &FileCallbacks::get_file_len, imgdec_callback);
  return S_DONE;
}

STATUS_E DL_GetRemoteReadFile_Callback(DL_HANDLE* dl, CALLBACK_REMOTE_READ_FILE* dl_callback,
                                       DA_HANDLE* da, CALLBACK_REMOTE_READ_FILE* da_callback,
                                       AUTH_HANDLE* auth, CALLBACK_REMOTE_READ_FILE* auth_callback,
                                       SCERT_HANDLE* scert,
                                       CALLBACK_REMOTE_READ_FILE* scert_callback,
                                       IMGDEC_HANDLE* imgdec,
                                       CALLBACK_REMOTE_READ_FILE* imgdec_callback) {
  GetCallback(dl, &FileCallbacks::read_file, dl_callback);
  GetCallback(da, &FileCallbacks::read_file, da_callback);
  GetCallback(auth, &FileCallbacks::read_file, auth_callback);
  GetCallback(scert, &FileCallbacks::read_file, scert_callback);
  GetCallback(imgdec, &FileCallbacks::read_file, imgdec_callback);
  return S_DONE;
}

STATUS_E DL_GetChecksumVerify_Callback(DL_HANDLE* handle, CALLBACK_CHECKSUM_PROGRESS* callback) {
  if (!handle || !callback) return S_INVALID_ARGUMENTS;
  GetCallback(handle, &FileCallbacks::checksum_progress, callback);
  return S_DONE;
}
