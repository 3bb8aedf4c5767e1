#include "Utilities/DataLibraryWrapper/DbTextInflate.h"

#include <zlib.h>

#include <algorithm>
#include <cstddef>
#include <exception>
#include <utility>

namespace {

constexpr int kGzipOnly = 16 + MAX_WBITS;
constexpr std::size_t kMostText = std::size_t{256} << 20;

// A stream that is closed on every way out.
struct Inflater {
  Inflater() { ready = inflateInit2(&stream, kGzipOnly) == Z_OK; }
  ~Inflater() {
    if (ready) inflateEnd(&stream);
  }
  z_stream stream{};
  bool ready;
};

int Inflate(std::string_view compressed, std::string* text) {
  Inflater inflater;
  if (!inflater.ready) return -1;
  z_stream& stream = inflater.stream;
  stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(compressed.data()));
  stream.avail_in = static_cast<uInt>(compressed.size());
  std::string inflated;
  for (int status = Z_OK; status != Z_STREAM_END;) {
    const std::size_t done = inflated.size();
    if (status != Z_OK || done == kMostText) return -2;
    inflated.resize(std::min(kMostText, 2 * done + compressed.size() + 64));
    stream.next_out = reinterpret_cast<Bytef*>(inflated.data() + done);
    stream.avail_out = static_cast<uInt>(inflated.size() - done);
    status = inflate(&stream, Z_NO_FLUSH);
    inflated.resize(inflated.size() - stream.avail_out);
  }
  *text = std::move(inflated);
  return 0;
}

}  // namespace

int DbTextInflate(std::string_view compressed, std::string* text) {
  if (compressed.size() > kMostText) return -2;
  try {
    if (compressed.empty()) {
      text->clear();
      return 0;
    }
    return Inflate(compressed, text);
  } catch (const std::exception&) {
    return -3;
  }
}
