#include "ModemVELK/Files/target_fat.h"

#include <algorithm>

#include "ModemVELK/Files/fat_request.h"
#include "ModemVELK/Platform/Connection/control_buffer.h"
#include "System/file.h"
#include "System/text.h"
#include "Utilities/Primitive/uint16_array.h"

namespace {

constexpr PieceMembers kPiece{"offset", "offset", "last_frame",
                              [](Exchange& exchange) { return JudgeFatStatus(exchange); }};

// Of a file that was opened for a call that has gone. One that stays open can't be written again.
void CloseLate(int handle, const Answer& open) {
  const CVELKFunLogSentry call(handle, "VELK_FAT_UTF_Close_r");
  std::int32_t status, fs_handle;
  if (call.handle() == nullptr || !open.Get("status", &status) || status != 0 ||
      !open.Get("fs_handle", &fs_handle))
    return;
  Exchange(call, FatCommand(call, FT_FAT_OP_CLOSE))
      .Put("fs_handle", fs_handle)
      .Post([](const Answer&) {}, nullptr);
}

}  // namespace

VELK_RESULT TargetFat::Request(FT_FAT_OP operation, bool has_arguments,
                               const std::function<VELK_RESULT(Exchange&)>& steps) {
  const FatApiLock lock(call_);
  if (lock.result() != VELK_SUCCESS) return lock.result();
  return call_.Run([&]() -> VELK_RESULT {
    Exchange exchange(call_, FatCommand(call_, operation));
    if (exchange.Require(has_arguments).TellToken(token_) != VELK_SUCCESS) return exchange;
    return steps(exchange);
  });
}

Exchange& TargetFat::PutPaths(Exchange& exchange,
                              std::initializer_list<std::string_view> paths) const {
  constexpr std::size_t kHeader = 8;
  std::string texts;
  for (const std::string_view path : paths) {
    exchange.trace().Info().Print("%s(\"%.*s\")", call_.function(), static_cast<int>(path.size()),
                                  path.data());
    exchange.Require(FillWideStringToUInt16Array(path, &texts), "invalid arguments, empty path.");
  }
  return exchange.PutPeerBytes(texts).Then([&] {
    if (texts.size() + kHeader <= call_.handle()->Get<ControlBuffer>().size()) return VELK_SUCCESS;
    exchange.trace().Error().Print("%s(): %zu bytes exceed the target's control buffer",
                                   call_.function(), texts.size());
    return VELK_FAILED;
  });
}

VELK_RESULT TargetFat::AskAbout(FT_FAT_OP operation, std::initializer_list<std::string_view> paths,
                                bool is_new_name, int* fs_handle) {
  const auto check_name = [&] {
    const std::string path(*(paths.end() - 1));
    if (!is_new_name || IsUtf8Name(path)) return VELK_SUCCESS;
    call_.trace().Error().Print("%s(): ConvertMultiByteStrToWideCharStr(%s): failed!",
                                call_.function(), path.c_str());
    return VELK_FAILED;
  };
  return Request(operation, true, [&](Exchange& exchange) -> VELK_RESULT {
    if (fs_handle != nullptr) {
      exchange.IfLate([handle = exchange.trace().handle()](const Answer& answer) {
        CloseLate(handle, answer);
      });
    }
    PutPaths(exchange, paths).Then(check_name).Wait(Exactly(kFatTimeoutMs)).Then(JudgeFatStatus);
    return fs_handle != nullptr ? exchange.Get("fs_handle", fs_handle) : exchange;
  });
}

VELK_RESULT TargetFat::Open(std::string_view path, FAT_OPEN_MODE mode, int* fs_handle) {
  return AskAbout(mode == FAT_OPEN_WRITE ? FT_FAT_OP_OPEN_AND_WRITE : FT_FAT_OP_OPEN_AND_READ,
                  {fs_handle != nullptr ? path : ""}, mode == FAT_OPEN_WRITE, fs_handle);
}

VELK_RESULT TargetFat::Close(int* fs_handle) {
  return Request(FT_FAT_OP_CLOSE, fs_handle != nullptr, [&](Exchange& exchange) -> VELK_RESULT {
    return exchange.Put("fs_handle", *fs_handle)
        .Wait(Exactly(kFatTimeoutMs))
        .Then(JudgeFatStatus)
        .Then([&] { *fs_handle = -1; });
  });
}

VELK_RESULT TargetFat::GetFileSize(int fs_handle, int* size) {
  return Request(FT_FAT_OP_FILESIZE, size != nullptr, [&](Exchange& exchange) -> VELK_RESULT {
    return exchange.Put("fs_handle", fs_handle)
        .Wait(Exactly(kFatTimeoutMs))
        .Then(JudgeFatStatus)
        .Get("offset", size);
  });
}

VELK_RESULT TargetFat::Delete(std::string_view path) { return AskAbout(FT_FAT_OP_DELETE, {path}); }

VELK_RESULT TargetFat::RemoveDir(std::string_view path) {
  return AskAbout(FT_FAT_OP_RMDIR, {path});
}

VELK_RESULT TargetFat::Move(std::string_view path, std::string_view new_path) {
  return AskAbout(FT_FAT_OP_MOVE, {path, new_path}, true);
}

VELK_RESULT TargetFat::VELK_FAT_UTF_Read_Ex(int fs_handle, VELK_IO_BASE::IO_Base& io,
                                            const TransferWatch& watch) {
  return Request(FT_FAT_OP_READ, io.IsOK(), [&](Exchange& exchange) {
    int size;
    if (const VELK_RESULT result = GetFileSize(fs_handle, &size))
      return HoldsStop(watch.stop) ? VELK_STOPPED_BY_USER : result;
    return ReadPieces(exchange.TellToken(token_).Put("fs_handle", fs_handle), kPiece, size, io,
                      watch);
  });
}

VELK_RESULT TargetFat::VELK_FAT_UTF_Write_Ex(int fs_handle, VELK_IO_BASE::IO_Base& io,
                                             const TransferWatch& watch) {
  return Request(FT_FAT_OP_WRITE, io.IsOK(), [&](Exchange& exchange) {
    return WritePieces(exchange.Put("fs_handle", fs_handle), kPiece,
                       call_.handle()->Get<ControlBuffer>().fat_frame_size(), io, watch);
  });
}

// No stream is empty, so the next functions serve that case themselves.

VELK_RESULT TargetFat::ReadToBuffer(int fs_handle, char* buffer, int length,
                                    const TransferWatch& watch) {
  if (buffer != nullptr && length == 0) {
    int size;
    if (const VELK_RESULT result = GetFileSize(fs_handle, &size)) return result;
    return size == 0 ? VELK_SUCCESS : VELK_BUFFER_SIZE_MISMATCH;
  }
  VELK_IO_BASE::IO_BUFFER io(buffer, std::max(length, 0));
  return VELK_FAT_UTF_Read_Ex(fs_handle, io, watch);
}

VELK_RESULT TargetFat::WriteBuffer(int fs_handle, const char* buffer, int length,
                                   const TransferWatch& watch) {
  if (buffer != nullptr && length == 0) return FatApiLock(call_).result();
  VELK_IO_BASE::IO_BUFFER io(buffer, std::max(length, 0));
  return VELK_FAT_UTF_Write_Ex(fs_handle, io, watch);
}

VELK_RESULT TargetFat::ReadToFile(int fs_handle, const std::string& pc_path,
                                  const TransferWatch& watch, sys::NewFiles* new_files) {
  const FatApiLock lock(call_);
  if (lock.result() != VELK_SUCCESS) return lock.result();
  if (pc_path.empty()) return VELK_INVALID_ARGUMENTS;
  ReplacingFile io(pc_path, new_files);
  return VELK_FAT_UTF_Read_Ex(fs_handle, io, watch);
}

VELK_RESULT TargetFat::WriteByFile(int fs_handle, const std::string& pc_path,
                                   const TransferWatch& watch) {
  const FatApiLock lock(call_);
  if (lock.result() != VELK_SUCCESS || sys::FileSize(pc_path) == 0u) return lock.result();
  VELK_IO_BASE::IO_FILE io(pc_path, "rb", call_.trace());
  return VELK_FAT_UTF_Write_Ex(fs_handle, io, watch);
}

bool IsUtf8Name(std::string_view path) {
  // Where sys::Widen keeps the bytes of other texts.
  return std::ranges::none_of(sys::Widen(path),
                              [](wchar_t c) { return c >= 0xDC80 && c <= 0xDCFF; });
}

VELK_RESULT CheckSourceFile(const CVELKFunLogSentry& call, const std::string& pc_path) {
  const auto size = sys::FileSize(pc_path);
  if (!size || !sys::CanAccess(pc_path, true, false)) {
    call.trace().Error().Print("%s(): can not read \"%s\"", call.function(), pc_path.c_str());
    return VELK_INVALID_ARGUMENTS;
  }
  if (*size != 0) return VELK_SUCCESS;
  call.trace().Error().Print("%s(): \"%s\" length is zero!", call.function(), pc_path.c_str());
  return VELK_FAT_FILE_EMPTY;
}
