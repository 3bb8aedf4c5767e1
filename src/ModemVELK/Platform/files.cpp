// Files of modems that are connected over MIPC.
#include "velk/files.h"

#include <algorithm>
#include <cstring>
#include <string>
#include <string_view>

#include "MessageDatabase/byte_stream.h"
#include "System/file.h"
#include "System/file_replacement.h"
#include "System/text.h"
#include "VelkHandle/fun_log_sentry.h"
#include "VelkHandle/mipc_service.h"
#include "VelkHandle/velk_handle.h"
#include "messages/modem/codes/mipc_files.h"

namespace {

struct Operation {
  std::uint32_t code;
  const char* name;  // this and the next are for the trace
  const char* failure;
};
constexpr Operation kGetFileName{kMipcFileName, "GetFileName", "Get filename from target failed"};
constexpr Operation kGetFileSize{kMipcFileSize, "GetFileSize", "Get file size from target failed"};
constexpr Operation kGetFileContent{kMipcFileContent, "GetFileContent",
                                    "Get file content from target failed"};

// A field's text, which needn't have an end mark.
template <class Char, std::size_t size>
std::basic_string_view<Char> Text(const Char (&field)[size]) {
  return {field, std::find(field, field + size, Char{})};
}

// What the three exports have in common.
template <class Body>
VELK_RESULT RunOverMipc(int handle, const char* function, bool has_arguments, Body body) {
  const CVELKFunLogSentry call(handle, function);
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  const HandleTrace& trace = call.handle()->trace();
  if (call.handle()->link().GetProtocolType() != VELK_MODEM_SRV_MIPC) {
    trace.Error().Print("%s is unsupported.", function);
    return VELK_NOT_IMPLEMENTED;
  }
  if (!has_arguments) {
    trace.Error().Print("%s(): invalid arguments!", function);
    return VELK_INVALID_ARGUMENTS;
  }
  return call.Run([&] { return body(call); });
}

// `parameters` stand behind the operation's code. `data` becomes what was asked for, of which there
// must be from `least` to `most` bytes.
VELK_RESULT UseFile(const CVELKFunLogSentry& call, std::uint32_t timeout_ms,
                    const Operation& operation, const edb::ByteWriter& parameters,
                    std::string* data, std::size_t least = 0, std::size_t most = SIZE_MAX) {
  edb::ByteWriter request;
  request(operation.code);
  request.Append(parameters.bytes());
  MipcAnswer answer;
  VELK_RESULT result =
      SendMipcCommand(*call.handle(), call.cancel_mark(), operation.name, timeout_ms,
                      kMipcFileService, {{MipcTlvItem::kLocal, request.bytes()}}, &answer);
  if (result == VELK_SUCCESS && answer.result != 0) result = VELK_NOT_IMPLEMENTED;
  if (result == VELK_SUCCESS) {
    edb::ByteReader reader(answer.data);
    const bool is_meant = reader.Number<std::uint32_t>() == operation.code;
    const bool is_good = reader.Number<std::uint32_t>() == 0;
    *data = reader.Take(reader.remaining());
    const bool is_whole = reader.ok() && data->size() >= least && data->size() <= most;
    if (!is_meant || !is_good || !is_whole) result = VELK_FAILED;
  }
  if (result != VELK_SUCCESS) {
    call.handle()->trace().Error().Print("%s(): %s, ret=%d", call.function(), operation.failure,
                                         result);
  }
  return result;
}

VELK_RESULT GetFileName(const CVELKFunLogSentry& call, std::uint32_t timeout_ms,
                        VELK_FILE_OPERATION_GET_MDDBNAME_CNF* cnf) {
  constexpr std::uint32_t kMessageDatabase = 0;
  edb::ByteWriter parameters;
  parameters(kMessageDatabase, std::uint32_t{0});
  std::string name;
  const VELK_RESULT result = UseFile(call, timeout_ms, kGetFileName, parameters, &name);
  if (result != VELK_SUCCESS) return result;
  *cnf = {};
  name.copy(cnf->file_name, sizeof cnf->file_name);
  return VELK_SUCCESS;
}

VELK_RESULT GetFileSize(const CVELKFunLogSentry& call, std::uint32_t timeout_ms,
                        const VELK_FILE_OPERATION_GET_SIZE_REQ& req, std::uint32_t* size) {
  edb::ByteWriter parameters;
  parameters.Append({req.file_name, sizeof req.file_name});
  std::string answer;
  const VELK_RESULT result =
      UseFile(call, timeout_ms, kGetFileSize, parameters, &answer, sizeof *size);
  if (result == VELK_SUCCESS) std::memcpy(size, answer.data(), sizeof *size);
  return result;
}

VELK_RESULT GetFileContent(const CVELKFunLogSentry& call, std::uint32_t timeout_ms,
                           const VELK_FILE_OPERATION_GET_CONTENT_REQ& req,
                           sys::FileReplacement* file) {
  constexpr std::uint64_t kLongestPiece = 64512;
  while (file->size() < req.file_size) {
    const std::size_t length = std::min(req.file_size - file->size(), kLongestPiece);
    edb::ByteWriter parameters;
    parameters(static_cast<std::uint32_t>(file->size()), static_cast<std::uint16_t>(length));
    parameters.Append({req.file_name, sizeof req.file_name});
    parameters(std::uint16_t{0});
    std::string piece;
    const VELK_RESULT result =
        UseFile(call, timeout_ms, kGetFileContent, parameters, &piece, length, length);
    if (result != VELK_SUCCESS) return result;
    if (!file->Write(piece)) return VELK_FILE_ERROR;
  }
  return file->Commit() ? VELK_SUCCESS : VELK_FILE_ERROR;
}

VELK_RESULT CopyFile(const CVELKFunLogSentry& call, std::uint32_t timeout_ms,
                     const VELK_FILE_OPERATION_GET_CONTENT_REQ& req) {
  const HandleTrace& trace = call.handle()->trace();
  const std::string folder = sys::Narrow(Text(req.local_folder));
  std::string name(Text(req.file_name));
  name.erase(0, name.find_first_not_of("/\\"));  // the target's root
  const auto path = sys::JoinInside(folder, name);
  if (!path) {
    trace.Error().Print("%s(): \"%s\" names no file in the folder", call.function(), name.c_str());
    return VELK_INVALID_ARGUMENTS;
  }
  sys::FileReplacement file(*path);
  const VELK_RESULT result =
      file.IsOpen() ? GetFileContent(call, timeout_ms, req, &file) : VELK_FILE_ERROR;
  if (result == VELK_FILE_ERROR) {
    trace.Error().Print("%s(): failed to open file(%s)", call.function(), path->c_str());
  }
  return result;
}

}  // namespace

VELK_RESULT VELK_File_Operation_GetMDDBFileName_r(int handle, unsigned ms_timeout,
                                                  VELK_FILE_OPERATION_GET_MDDBNAME_CNF* cnf) {
  return RunOverMipc(handle, __func__, cnf != nullptr,
                     [&](const auto& call) { return GetFileName(call, ms_timeout, cnf); });
}

VELK_RESULT VELK_File_Operation_GetFileSize_r(int handle, unsigned ms_timeout,
                                              const VELK_FILE_OPERATION_GET_SIZE_REQ* req,
                                              uint32_t* size) {
  return RunOverMipc(handle, __func__, req != nullptr && size != nullptr,
                     [&](const auto& call) { return GetFileSize(call, ms_timeout, *req, size); });
}

VELK_RESULT VELK_File_Operation_GetFileContent_r(int handle, unsigned ms_timeout,
                                                 const VELK_FILE_OPERATION_GET_CONTENT_REQ* req) {
  return RunOverMipc(handle, __func__, req != nullptr,
                     [&](const auto& call) { return CopyFile(call, ms_timeout, *req); });
}
