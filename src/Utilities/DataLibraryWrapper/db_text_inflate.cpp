#include "Utilities/DataLibraryWrapper/db_text_inflate.h"

#include <zlib.h>

#include <algorithm>
#include <cstddef>
#include <exception>
#include <utility>

namespace {

constexpr int kGzipOnly = 16 + MAX_WBITS;

// A stream that is closed on every way out.
struct Inflater {
  Inflater() { ready = inflateInit2(&stream, kGzipOnly) == Z_OK; }
  ~Inflater() {
    if (ready) inflateEnd(&stream);
  }
  z_stream stream{};
  bool ready;
};

int Inflate(std::string_view compressed, std::string* text, std::size_t most) {
  Inflater inflater;
  if (!inflater.ready) return -1;
  z_stream& stream = inflater.stream;
  stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(compressed.data()));
  stream.avail_in = static_cast<uInt>(compressed.size());
  std::string inflated;
  for (int status = Z_OK; status != Z_STREAM_END;) {
    const std::size_t done = inflated.size();
    inflated.resize(std::min(most + 1, 2 * done + compressed.size() + 64));
    stream.next_out = reinterpret_cast<Bytef*>(inflated.data() + done);
    stream.avail_out = static_cast<uInt>(inflated.size() - done);
    status = inflate(&stream, Z_NO_FLUSH);
    inflated.resize(stream.total_out);
    if ((status != Z_OK && status != Z_STREAM_END) || inflated.size() > most) return -2;
  }
  *text = std::move(inflated);
  return 0;
}

}  // namespace

int DbTextInflate(std::string_view compressed, std::string* text, std::size_t most) {
  if (compressed.size() > most) return -2;
  try {
    if (compressed.empty()) {
      text->clear();
      return 0;
    }
    return Inflate(compressed, text, most);
  } catch (const std::exception&) {
    return -3;
  }
}
