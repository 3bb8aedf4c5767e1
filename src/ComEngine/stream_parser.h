// What cuts frames out of received bytes. The bytes come in blocks of any size, and whether a
// stream comes whole or byte by byte makes no difference to the frames.
#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <cstring>
#include <span>
#include <vector>

#include "ComEngine/config.h"

using ByteSpan = std::span<const std::uint8_t>;

class StreamParser {
 public:
  virtual ~StreamParser() = default;
  // Makes it ready for a new connection. False when a callback is missing.
  virtual bool Configure(const FrameCommConfig& config) = 0;
  virtual void Consume(ByteSpan data) = 0;
  virtual void Abandon() = 0;  // forgets the frame in progress and looks for the start of another
  // Forgets it too, where what comes next is known to begin a frame.
  virtual void BeginAnew() { Abandon(); }

  // Where whole frames may come within another one: how much there is of the outer frame, and the
  // way to forget it alone.
  virtual std::size_t outer_size() const { return 0; }
  virtual void AbandonOuter() {}
};

inline void Emit(const FrameCallback& callback, std::uint16_t type, ByteSpan frame,
                 const FCRxExtraParam_s& extra = {}) {
  if (callback.function == nullptr) return;
  callback.function(type, frame.data(), frame.size(), &extra, callback.context);
}

// Moves bytes from the front of `data` to the end of `buffer` until that holds `size`. False when
// there weren't enough.
inline bool FillUp(std::vector<std::uint8_t>* buffer, std::size_t size, ByteSpan* data) {
  if (buffer->size() < size) {
    const std::size_t count = std::min(size - buffer->size(), data->size());
    buffer->insert(buffer->end(), data->begin(), data->begin() + count);
    *data = data->subspan(count);
  }
  return buffer->size() >= size;
}

// Looks for a header of `size` bytes that begins with `first` and satisfies `is_header`, and leaves
// it in `buffer`, which holds what an earlier call left there. `skip` gets what can't begin one.
template <class IsHeader, class Skip>
bool FindHeader(std::vector<std::uint8_t>* buffer, std::size_t size, std::uint8_t first,
                ByteSpan* data, IsHeader is_header, Skip skip) {
  for (;;) {
    if (buffer->empty() && !data->empty()) {
      const void* start = std::memchr(data->data(), first, data->size());
      const std::size_t count =
          start == nullptr ? data->size() : static_cast<const std::uint8_t*>(start) - data->data();
      if (count != 0) skip(data->first(count));
      *data = data->subspan(count);
    }
    if (!FillUp(buffer, size, data)) return false;
    if (is_header(buffer->data())) return true;
    const auto next = std::find(buffer->begin() + 1, buffer->end(), first);
    skip(ByteSpan(buffer->begin(), next));
    buffer->erase(buffer->begin(), next);
  }
}
