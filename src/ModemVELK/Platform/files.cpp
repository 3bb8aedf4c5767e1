// Files of modems that are connected over MIPC.
#include "velk/files.h"

#include <algorithm>
#include <cstring>
#include <string>
#include <string_view>

#include "MessageDatabase/ByteStream.h"
#include "System/file.h"
#include "System/text.h"
#include "VelkHandle/fun_log_sentry.h"
#include "VelkHandle/mipc_service.h"

namespace {

enum Operation : std::uint32_t { kGetFileName = 0, kGetFileSize = 1, kGetFileContent = 2 };

// A field's text, which needn't have an end mark.
template <class Char, std::size_t size>
std::basic_string_view<Char> Text(const Char (&field)[size]) {
  return {field, std::find(field, field + size, Char{})};
}

VELK_RESULT Check(const CVELKFunLogSentry& call, bool has_arguments) {
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  if (!has_arguments) return VELK_INVALID_ARGUMENTS;
  if (call.handle()->link().GetProtocolType() == VELK_MODEM_SRV_MIPC) return VELK_SUCCESS;
  call.handle()->trace().Error().Print("%s is unsupported.", call.function());
  return VELK_NOT_IMPLEMENTED;
}

// `parameters` stand behind the operation. `data` becomes what was asked for.
VELK_RESULT UseFile(const CVELKFunLogSentry& call, std::uint32_t timeout_ms, Operation operation,
                    const edb::ByteWriter& parameters, std::string* data) {
  constexpr std::uint16_t kFileService = 115;
  edb::ByteWriter request;
  request(static_cast<std::uint32_t>(operation));
  request.Append(parameters.bytes());
  MipcAnswer answer;
  VELK_RESULT result =
      SendMipcCommand(*call.handle(), call.cancel_mark(), call.function(), timeout_ms, kFileService,
                      {{MipcTlvItem::kLocal, request.bytes()}}, &answer);
  if (result == VELK_SUCCESS && answer.result != 0) result = VELK_NOT_IMPLEMENTED;
  if (result == VELK_SUCCESS) {
    edb::ByteReader reader(answer.data);
    const bool is_meant = reader.Number<std::uint32_t>() == operation;
    const bool is_good = reader.Number<std::uint32_t>() == 0;
    *data = reader.Take(reader.remaining());
    if (!is_meant || !is_good || !reader.ok()) result = VELK_FAILED;
  }
  if (result != VELK_SUCCESS) {
    call.handle()->trace().Error().Print("%s(): failed, ret=%d", call.function(), result);
  }
  return result;
}

}  // namespace

VELK_RESULT VELK_File_Operation_GetMDDBFileName_r(int handle, unsigned ms_timeout,
                                                  VELK_FILE_OPERATION_GET_MDDBNAME_CNF* cnf) {
  const CVELKFunLogSentry call(handle, __func__);
  if (const VELK_RESULT result = Check(call, cnf != nullptr)) return result;
  edb::ByteWriter parameters;
  parameters(std::uint32_t{0}, std::uint32_t{0});
  std::string name;
  const VELK_RESULT result = UseFile(call, ms_timeout, kGetFileName, parameters, &name);
  if (result != VELK_SUCCESS) return result;
  *cnf = {};
  name.copy(cnf->file_name, sizeof cnf->file_name);
  return VELK_SUCCESS;
}

VELK_RESULT VELK_File_Operation_GetFileSize_r(int handle, unsigned ms_timeout,
                                              const VELK_FILE_OPERATION_GET_SIZE_REQ* req,
                                              uint32_t* size) {
  const CVELKFunLogSentry call(handle, __func__);
  if (const VELK_RESULT result = Check(call, req != nullptr && size != nullptr)) return result;
  edb::ByteWriter parameters;
  parameters.Append({req->file_name, sizeof req->file_name});
  std::string answer;
  const VELK_RESULT result = UseFile(call, ms_timeout, kGetFileSize, parameters, &answer);
  if (result != VELK_SUCCESS) return result;
  if (answer.size() < sizeof *size) return VELK_FAILED;
  std::memcpy(size, answer.data(), sizeof *size);
  return VELK_SUCCESS;
}

VELK_RESULT VELK_File_Operation_GetFileContent_r(int handle, unsigned ms_timeout,
                                                 const VELK_FILE_OPERATION_GET_CONTENT_REQ* req) {
  constexpr std::size_t kLongestPiece = 64512;
  const CVELKFunLogSentry call(handle, __func__);
  if (const VELK_RESULT result = Check(call, req != nullptr)) return result;
  const std::string folder = sys::Narrow(Text(req->local_folder));
  std::string_view name = Text(req->file_name);
  name.remove_prefix(std::min(name.find_first_not_of("/\\"), name.size()));  // the target's root
  const auto path = sys::JoinInside(folder, name);
  if (!path) return VELK_INVALID_ARGUMENTS;
  if (!folder.empty() && !sys::FolderExists(folder)) return VELK_FILE_ERROR;

  std::string content;
  while (content.size() < req->file_size) {
    const std::size_t length = std::min(req->file_size - content.size(), kLongestPiece);
    edb::ByteWriter parameters;
    parameters(static_cast<std::uint32_t>(content.size()), static_cast<std::uint16_t>(length));
    parameters.Append({req->file_name, sizeof req->file_name});
    parameters(std::uint16_t{0});
    std::string piece;
    const VELK_RESULT result = UseFile(call, ms_timeout, kGetFileContent, parameters, &piece);
    if (result != VELK_SUCCESS) return result;
    if (piece.size() != length) return VELK_FAILED;
    content += piece;
  }
  if (sys::ReplaceFile(*path, content)) return VELK_SUCCESS;
  call.handle()->trace().Error().Print("%s(): failed to write file(%s)", __func__, path->c_str());
  return VELK_FILE_ERROR;
}
