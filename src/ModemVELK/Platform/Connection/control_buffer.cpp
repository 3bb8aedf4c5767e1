#include "ModemVELK/Platform/Connection/control_buffer.h"
#include "VelkHandle/velk_handle.h"

#include <algorithm>

namespace {

constexpr std::uint32_t kDefaultSize = 2048;  // of a target that doesn't tell
constexpr std::uint32_t kDefaultFrame = 1800;
constexpr std::uint32_t kSector = 512;
constexpr std::uint32_t kHeader = 8;  // before the data of a file

// Whole sectors, where there is room for one.
std::uint32_t CalculateOptimizedFatFrameSize(std::uint32_t size) {
  const std::uint32_t room = size - kHeader;
  return room < kSector ? room : room / kSector * kSector;
}

}  // namespace

extern const Family kControlBuffer{
    .name = "control buffer",
    .make_state = [](VELK_HANDLE& handle) -> std::unique_ptr<IHandleState> {
      return std::make_unique<ControlBuffer>(handle.trace());
    }};

std::uint32_t ControlBuffer::size() const {
  const std::uint32_t told = told_;
  return told != 0 ? told : kDefaultSize;
}

std::uint32_t ControlBuffer::fat_frame_size() const {
  const std::uint32_t told = told_;
  return told != 0 ? CalculateOptimizedFatFrameSize(told) : kDefaultFrame;
}

void ControlBuffer::SetMaxControlBuffer(std::uint32_t size) {
  constexpr std::uint32_t kMost = CVelkPrimitive::kMaxControlBuffer;
  if (size > kHeader) told_ = std::min(size, kMost);
  trace_.Info().Print("Set max ctrl: %u", size);
  trace_.Info().Print("FS PEER: %u, FS FRAME: %u", this->size(), fat_frame_size());
}
