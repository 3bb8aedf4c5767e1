// Lists, sends and receives the phone's files.
#include <chrono>
#include <cstring>
#include <cwchar>

#include "ApVELK/Files/transfer.h"
#include "System/text.h"
#include "messages/ap/codes/storage.h"

namespace {

using ap_id::FT_FILE_OPERATION_REQ;

constexpr std::size_t kLongestPath = 256;
constexpr char kPathTooLong[] = "File Name size should not longer than 256!";

constexpr Message FileCommand(ap::ApFileOperationOperation operation, const char* leaf = nullptr) {
  return ApCommand(FT_FILE_OPERATION_REQ, ap_id::FT_FILE_OPERATION_CNF, operation, leaf);
}
constexpr Message kSend = FileCommand(ap::FT_FILE_OP_SENDFILE, "CWFCWFFILEOPERATIONSendFile");
constexpr Message kReceive =
    FileCommand(ap::FT_FILE_OP_RECEIVEFILE, "CWFCWFFILEOPERATIONReceiveFile");

constexpr ConfirmRoute kRoutes[] = {{ap_id::FT_FILE_OPERATION_CNF, "FILEOPERATION_Cnf", "type"}};

constexpr SupportRow kSupport[] = {
    {"SP_VELK_File_Operation_Parse", FT_FILE_OPERATION_REQ, ap::FT_FILE_OP_PARSE},
    {"SP_VELK_File_Operation_GetFileInfo", FT_FILE_OPERATION_REQ, ap::FT_FILE_OP_GETFILEINFO},
    {"SP_VELK_File_Operation_SendFile", FT_FILE_OPERATION_REQ, ap::FT_FILE_OP_SENDFILE},
    {"SP_VELK_File_Operation_ReceiveFile", FT_FILE_OPERATION_REQ, ap::FT_FILE_OP_RECEIVEFILE},
};

bool Fits(const char* path) { return path == nullptr || std::strlen(path) <= kLongestPath; }
bool Fits(const wchar_t* path) { return path == nullptr || std::wcslen(path) <= kLongestPath; }

VELK_RESULT Conclude(const CVELKFunLogSentry& call, VELK_RESULT result) {
  if (result == VELK_SUCCESS) {
    call.trace().Info().Print("[AP_VELK] %s: OK.", call.function());
  } else {
    call.trace().Error().Print("[AP_VELK] %s: FAIL.", call.function());
  }
  return result;
}

// The phone answers the one request with all blocks.
VELK_RESULT Receive(Exchange& exchange, unsigned ms_timeout, const std::string& host_path) {
  using Clock = std::chrono::steady_clock;
  sys::FileReplacement file(host_path);
  if (!file.IsOpen()) return FailOnFile(exchange.call(), "open file", host_path);
  if (const VELK_RESULT result = exchange.Send()) return result;

  const Timeout whole = AtLeastMinimum(ms_timeout);
  const auto end =
      Clock::now() + std::chrono::milliseconds(whole.rule(*exchange.call().handle(), whole.ms));
  const VELK_RESULT result =
      ReceiveBlocks(exchange, file, [&](ap::FILE_STREAM_BLOCK* block) -> VELK_RESULT {
        const auto left = std::chrono::ceil<std::chrono::milliseconds>(end - Clock::now()).count();
        return exchange.WaitForNext(Exactly(left > 0 ? static_cast<std::uint32_t>(left) : 0))
            .Expect("result.receivefile_cnf.receive_result", 0)
            .Get("result.receivefile_cnf.stream_block.stage", &block->stage)
            .Get("result.receivefile_cnf.stream_block.file_size", &block->file_size)
            .Then([&] {
              const bool fits = exchange.answer().payload().size() <= kFileBlocks.block_size;
              return fits ? VELK_SUCCESS : exchange.RefusePeer(kFileBlocks.block_size);
            });
      });
  if (result != VELK_SUCCESS || file.Commit()) return result;
  return FailOnFile(exchange.call(), "write file", host_path);
}

VELK_RESULT VELK_File_Operation_ReceiveFile_r(const CVELKFunLogSentry& call, unsigned ms_timeout,
                                              const char* target_path, const wchar_t* host_path) {
  Exchange exchange(call, kReceive);
  exchange.Need(target_path, host_path).Require(Fits(target_path) && Fits(host_path), kPathTooLong);
  if (exchange != VELK_SUCCESS) return exchange;
  exchange.Put("cmd.receivefile_req.source_file_name", std::string_view(target_path)).Then([&] {
    return Receive(exchange, ms_timeout, sys::Narrow(host_path));
  });
  return Conclude(call, exchange);
}

}  // namespace

extern const Family kApFiles{.name = "the phone's files", .ap = kRoutes, .support = kSupport};

VELK_RESULT SP_VELK_File_Operation_Parse_r(int handle, unsigned ms_timeout,
                                           const FILE_OPERATION_PARSE_REQ* req,
                                           FILE_OPERATION_PARSE_CNF* cnf) {
  return Exchange(handle, __func__, FileCommand(ap::FT_FILE_OP_PARSE, "CWFCWFFILEOPERATIONParse"))
      .Need(cnf)
      .Put("cmd.parse_req", req)
      .Wait(AtLeastMinimum(ms_timeout))
      .Get("result.parse_cnf", cnf);
}

VELK_RESULT SP_VELK_File_Operation_GetFileInfo_r(int handle, unsigned ms_timeout,
                                                 const FILE_OPERATION_GETFILEINFO_REQ* req,
                                                 FILE_OPERATION_GETFILEINFO_CNF* cnf) {
  return Exchange(handle, __func__,
                  FileCommand(ap::FT_FILE_OP_GETFILEINFO, "CWFCWFFILEOPERATIONGetFileInfo"))
      .Need(cnf)
      .Put("cmd.getfileinfo_req", req)
      .Wait(AtLeastMinimum(ms_timeout))
      .Get("result.getfileinfo_cnf", cnf);
}

VELK_RESULT AP_VELK_File_Operation_SendFile_r(const CVELKFunLogSentry& call, unsigned ms_timeout,
                                              const char* host_path, const char* target_path) {
  const auto send = [&](const ap::FILE_STREAM_BLOCK& block, std::string_view bytes) -> VELK_RESULT {
    return Exchange(call, kSend)
        .Put("cmd.sendfile_req.dest_file_name", std::string_view(target_path))
        .Put("cmd.sendfile_req.stream_block.file_size", block.file_size)
        .Put("cmd.sendfile_req.stream_block.stage", block.stage)
        .PutPeerBytes(bytes)
        .Wait(AtLeastMinimum(ms_timeout))
        .Expect("result.sendfile_cnf.send_result", 0);
  };
  HostFile file(call);
  return Exchange(call, kSend)
      .Need(host_path, target_path)
      .Require(Fits(host_path) && Fits(target_path), kPathTooLong)
      .Then([&] { return file.Open(host_path); })
      .Then([&] { return Conclude(call, SendBlocks(file, kFileBlocks, send)); });
}

VELK_RESULT SP_VELK_File_Operation_SendFile_r(int handle, unsigned ms_timeout,
                                              const char* host_path, const char* target_path) {
  return AP_VELK_File_Operation_SendFile_r({handle, __func__}, ms_timeout, host_path, target_path);
}

VELK_RESULT SP_VELK_File_Operation_ReceiveFile_r(int handle, unsigned ms_timeout,
                                                 const char* target_path, const char* host_path) {
  const CVELKFunLogSentry call(handle, __func__);
  return call.Run([&] {
    const std::wstring wide = sys::Widen(host_path != nullptr ? host_path : "");
    return VELK_File_Operation_ReceiveFile_r(call, ms_timeout, target_path, wide.c_str());
  });
}

VELK_RESULT SP_VELK_File_Operation_ReceiveFile_rW(int handle, unsigned ms_timeout,
                                                  const char* target_path,
                                                  const wchar_t* host_path) {
  return VELK_File_Operation_ReceiveFile_r({handle, __func__}, ms_timeout, target_path, host_path);
}
