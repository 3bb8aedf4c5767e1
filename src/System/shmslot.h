// A one-way message slot in named shared memory, one message at a time: the writer waits until the
// reader has taken it. They may be two processes, and either may die at any moment.
//
// The memory of slot N is named N_Map. It begins with the payload's length, 32 bits, and the
// payload, and goes with its last user. Every function may be called from any thread, but Open and
// Close only while no other call is under way; Cancel ends those.
#pragma once

#include <atomic>
#include <cstdint>
#include <mutex>
#include <string>
#include <string_view>

namespace sys {

struct SlotControl;  // what both sides agree by, behind the message

class SharedSlot {
 public:
  SharedSlot() = default;
  ~SharedSlot() { Close(); }
  SharedSlot(const SharedSlot&) = delete;
  SharedSlot& operator=(const SharedSlot&) = delete;

  // `size` counts the length too and must be the same on both sides. A reader that asks to be the
  // only one fails with kErrorBusy while there is another such reader.
  bool Open(std::string_view name, std::uint32_t size, bool only_reader = false);
  void Close();

  // Gives the length when the message has been taken. Otherwise it is withdrawn: 0 when the time is
  // up or the length is none from 1 to size - 4; -1 when cancelled, or at once when the reader
  // isn't ready and that was asked for.
  std::int32_t Write(const void* data, std::uint32_t length, std::uint32_t timeout_ms,
                     bool only_if_ready = false);

  // Waits for a message and gives its length; what is longer than `size` is cut. 0 when cancelled.
  std::uint32_t Read(void* buffer, std::uint32_t size);
  void SetReady(bool ready);  // the reader's word

  // Ends the calls on this object, also later ones until it is opened again.
  void Cancel();

 private:
  using Lock = std::unique_lock<SlotControl>;

  template <class Condition>
  bool WaitUntil(Condition condition, Lock* lock, std::uint32_t timeout_ms);

  std::string name_;
  int file_ = -1;
  std::uint32_t size_ = 0;
  std::uint8_t* memory_ = nullptr;
  SlotControl* control_ = nullptr;
  std::atomic<bool> cancelled_{false};
};

}  // namespace sys
