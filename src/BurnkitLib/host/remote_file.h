// Files that the caller serves through its callbacks.
#pragma once

#include <string_view>

#include "burnkit/files.h"

namespace burnkit {

// What the SetCallback functions take, in their order.
struct FileCallbacks {
  CALLBACK_REMOTE_GET_FILE_LEN get_file_len = nullptr;
  void* get_file_len_arg = nullptr;
  CALLBACK_REMOTE_READ_FILE read_file = nullptr;
  void* read_file_arg = nullptr;
  CALLBACK_REMOTE_READ_FILE_BY_PACKAGE read_file_by_package = nullptr;
  void* read_file_by_package_arg = nullptr;
  CALLBACK_REMOTE_GET_SIG_LEN get_sig_len = nullptr;
  void* get_sig_len_arg = nullptr;
  CALLBACK_REMOTE_READ_SIG read_sig = nullptr;
  void* read_sig_arg = nullptr;
  CALLBACK_FILE_INTEGRITY_CHECK integrity_check = nullptr;
  void* integrity_check_arg = nullptr;
  CALLBACK_CHECKSUM_PROGRESS checksum_progress = nullptr;
};

// Such names begin with "http://", "https://" or "ftp://".
bool IsRemoteFile(std::string_view path);

}  // namespace burnkit
