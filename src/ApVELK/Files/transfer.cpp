#include "ApVELK/Files/transfer.h"

#include <algorithm>

VELK_RESULT FailOnFile(const CVELKFunLogSentry& call, const char* what, std::string_view path) {
  call.trace().Error().Print("[AP_VELK] %s(): failed to %s: %.*s", call.function(), what,
                             static_cast<int>(path.size()), path.data());
  return VELK_FILE_ERROR;
}

VELK_RESULT HostFile::Open(const char* path, const char* kind) {
  const auto size = sys::FileExists(path) ? sys::FileSize(path) : std::nullopt;
  if (size) stream_.reset(sys::OpenFile(path, "rb"));
  if (!size || stream_ == nullptr)
    return FailOnFile(call_, (std::string("open ") + kind).c_str(), path);
  if (*size > UINT32_MAX) {
    call_.trace().Error().Print("[AP_VELK] %s(): %s is too large.", call_.function(), path);
    return VELK_INVALID_ARGUMENTS;
  }
  size_ = remaining_ = static_cast<std::uint32_t>(*size);
  call_.trace().Info().Print("[AP_VELK] file size  %u", size_);
  return VELK_SUCCESS;
}

VELK_RESULT HostFile::Read(std::size_t count, std::string* bytes) {
  bytes->resize(std::min<std::size_t>(count, remaining_));
  const std::size_t got = std::fread(bytes->data(), 1, bytes->size(), stream_.get());
  remaining_ -= static_cast<std::uint32_t>(got);
  const bool has_grown = remaining_ == 0 && std::fgetc(stream_.get()) != EOF;
  if (got == bytes->size() && !has_grown && !std::ferror(stream_.get())) return VELK_SUCCESS;
  call_.trace().Error().Print("[AP_VELK] %s(): failed to read file at %u of %u.", call_.function(),
                              size_ - remaining_, size_);
  return VELK_FILE_ERROR;
}

VELK_RESULT SendBlocks(HostFile& file, const BlockRules& rules, const BlockSender& send) {
  std::string bytes;
  for (std::uint8_t stage = ap::kFirstBlock;; stage = ap::kMoreBlocks) {
    if (const VELK_RESULT result = file.Read(rules.block_size, &bytes)) return result;
    const bool is_last =
        rules.last_block_is_short ? bytes.size() < rules.block_size : file.remaining() == 0;
    stage |= is_last ? ap::kLastBlock : ap::kMoreBlocks;
    const std::uint32_t size = is_last || rules.tells_size_in_each ? file.size() : 0;
    const VELK_RESULT result = send({size, stage}, bytes);
    if (result != VELK_SUCCESS || is_last) return result;
  }
}

VELK_RESULT ReceiveBlocks(const Exchange& exchange, sys::FileReplacement& file,
                          const BlockTaker& next) {
  ap::FILE_STREAM_BLOCK block{};
  // A phone may go on without an end, but it tells a size of 32 bits.
  do {
    if (const VELK_RESULT result = next(&block)) return result;
    if (!file.Write(exchange.answer().payload()))
      return FailOnFile(exchange.call(), "write file", file.path());
  } while ((block.stage & ap::kLastBlock) == 0 && file.size() <= UINT32_MAX);
  if (file.size() == block.file_size) return VELK_SUCCESS;
  exchange.trace().Error().Print("[AP_VELK] %s: file size not match (%zu/%u).", exchange.function(),
                                 file.size(), block.file_size);
  return VELK_FAILED;
}
