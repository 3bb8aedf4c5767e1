// How much the target takes at once: the length of a message, and of a piece of a file.
#pragma once

#include <atomic>
#include <cstdint>

#include "VelkHandle/velk_handle.h"

class ControlBuffer final : public IHandleState {
 public:
  explicit ControlBuffer(const HandleTrace& trace) : trace_(trace) {}

  std::uint32_t size() const;
  // How many bytes of a file fit into one message.
  std::uint32_t fat_frame_size() const;

  // What the target said of itself; nonsense is ignored.
  void SetMaxControlBuffer(std::uint32_t size);
  void ForgetTarget() override { told_ = 0; }

 private:
  const HandleTrace trace_;
  std::atomic<std::uint32_t> told_{0};
};
