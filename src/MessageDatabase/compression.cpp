/*
 * Packs and unpacks whole byte strings with zlib and with raw LZMA1. The caller must know the
 * inflated size, and both decompressors check their output against it. Bad input yields nothing,
 * whereas a compressor that fails throws std::bad_alloc. No state is kept between calls.
 */
#include "MessageDatabase/compression.h"

#include <lzma.h>
#include <zlib.h>

#include <algorithm>
#include <cstdlib>

#include "System/system.h"

namespace edb {
namespace {

constexpr int kZlibLevel = 5;
constexpr std::uint32_t kLzmaPreset = 4;
constexpr std::size_t kLzmaPropertiesSize = 5;

const std::uint8_t* Bytes(std::string_view data) {
  return reinterpret_cast<const std::uint8_t*>(data.data());
}
std::uint8_t* Bytes(std::string& data) { return reinterpret_cast<std::uint8_t*>(data.data()); }

// Only writes a message; DecompressZlib judges the result itself.
void ReportZlib(int result) {
  switch (result) {
    case Z_OK:
      break;
    case Z_BUF_ERROR:
      sys::DebugOutput("Load Error: There was not enough room in the output buffer.\n");
      break;
    case Z_MEM_ERROR:
      sys::DebugOutput("Out of memory.\n");
      break;
    case Z_DATA_ERROR:
      sys::DebugOutput("Load Error: The input data was corrupted or incomplete.\n");
      break;
    default:
      sys::DebugOutput("Load Error: There might be some bugs.\n");
  }
}

}  // namespace

std::string CompressZlib(std::string_view data) {
  // `size` is the room before the call and the real length after it, so the string is cut
  // afterwards.
  uLongf size = compressBound(data.size());
  std::string compressed(size, '\0');
  // It can only fail for lack of memory or room, and the bound is the room it needs.
  if (compress2(Bytes(compressed), &size, Bytes(data), data.size(), kZlibLevel) != Z_OK) {
    throw std::bad_alloc();
  }
  compressed.resize(size);
  return compressed;
}

std::optional<std::string> DecompressZlib(std::string_view data, std::size_t size) {
  // Nothing shrinks to less than a thousandth.
  if (size > kMaxInflatedSize || size / 1100 > data.size()) return std::nullopt;
  std::string inflated(size, '\0');
  uLongf inflated_size = size;
  const int result = uncompress(Bytes(inflated), &inflated_size, Bytes(data), data.size());
  ReportZlib(result);
  // A stream that ends early still gives Z_OK, and only the size shows it.
  if (result != Z_OK || inflated_size != size) return std::nullopt;
  return inflated;
}

std::string CompressLzma(std::string_view data) {
  lzma_options_lzma options;
  lzma_lzma_preset(&options, kLzmaPreset);
  const lzma_filter filters[] = {{LZMA_FILTER_LZMA1, &options}, {LZMA_VLI_UNKNOWN, nullptr}};
  // Leaves room for data that grows when packed: 4000 bytes get 5 + 4000 + 100 + 4096 = 8201.
  std::string compressed(kLzmaPropertiesSize + data.size() + data.size() / 40 + 4096, '\0');
  // The encoder appends at this position and moves it on. Starting at 0 it would overwrite the
  // properties.
  std::size_t size = kLzmaPropertiesSize;
  if (lzma_properties_encode(filters, Bytes(compressed)) != LZMA_OK ||
      lzma_raw_buffer_encode(filters, nullptr, Bytes(data), data.size(), Bytes(compressed), &size,
                             compressed.size()) != LZMA_OK) {
    throw std::bad_alloc();
  }
  compressed.resize(size);
  return compressed;
}

std::optional<std::string> DecompressLzma(std::string_view data, std::size_t size) {
  // LZMA can shrink long runs far below a thousandth, so there is no test of the ratio as for
  // zlib, only the cap.
  if (size > kMaxInflatedSize || data.size() < kLzmaPropertiesSize) return std::nullopt;
  std::string inflated(size + 1, '\0');  // a byte more shows a stream that is too long
  lzma_filter filters[] = {{LZMA_FILTER_LZMA1, nullptr}, {LZMA_VLI_UNKNOWN, nullptr}};
  if (lzma_properties_decode(filters, nullptr, Bytes(data), kLzmaPropertiesSize) != LZMA_OK) {
    return std::nullopt;
  }
  auto* options = static_cast<lzma_options_lzma*>(filters[0].options);
  // A damaged file may ask for gigabytes; no more than the output is ever looked back at.
  options->dict_size = std::min<std::uint32_t>(options->dict_size, kMaxInflatedSize);

  lzma_stream stream = LZMA_STREAM_INIT;
  const lzma_ret ready = lzma_raw_decoder(&stream, filters);
  // Without an allocator liblzma takes the options from malloc, and they are ours to free. The
  // decoder needs them only while it is set up; freeing them before the check covers failure too.
  std::free(options);
  if (ready != LZMA_OK) return std::nullopt;
  stream.next_in = Bytes(data) + kLzmaPropertiesSize;
  stream.avail_in = data.size() - kLzmaPropertiesSize;
  stream.next_out = Bytes(inflated);
  stream.avail_out = inflated.size();
  // Without an end marker it ends in LZMA_BUF_ERROR; the size tells whether all is there.
  const lzma_ret result = lzma_code(&stream, LZMA_FINISH);
  const std::uint64_t inflated_size = stream.total_out;
  lzma_end(&stream);
  // LZMA_OK means progress without an end marker. For a size of 100 there is room for 101, so a
  // stream of 150 stops at 101 and fails the comparison.
  const bool ended = result == LZMA_STREAM_END || result == LZMA_OK || result == LZMA_BUF_ERROR;
  if (!ended || inflated_size != size) return std::nullopt;
  inflated.resize(size);
  return inflated;
}

std::optional<std::string> DecompressByMethod(CompressionMethod method, std::string_view data,
                                              std::size_t size) {
  switch (method) {
    case CompressionMethod::kLzma:
      return DecompressLzma(data, size);
    case CompressionMethod::kZlib:
      return DecompressZlib(data, size);
    default:
      // Stored data ends here as well: callers must copy it themselves, as ReadChunk does.
      return std::nullopt;
  }
}

}  // namespace edb
