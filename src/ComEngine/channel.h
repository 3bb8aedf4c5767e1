// A byte pipe to a target. Its receive thread hands every block to the receiver.
//
// The channel guards itself: Write, Ioctl and the state queries may come from any thread, also from
// a callback of the receive thread, and fail once it is closed. A callback may close the channel
// but not destroy it.
#pragma once

#include <atomic>
#include <cstdint>
#include <functional>
#include <mutex>
#include <string>

#include "ComEngine/receiver.h"
#include "System/wait.h"

// A {function, context} pair that one thread may replace while others call it.
template <class Hook>
class HookSlot {
 public:
  int Set(const void* hook) {  // -1 for null, else 0
    if (!hook) return -1;
    std::lock_guard guard(lock_);
    hook_ = *static_cast<const Hook*>(hook);
    return 0;
  }
  Hook Get() const {
    std::lock_guard guard(lock_);
    return hook_;
  }

 private:
  mutable std::mutex lock_;
  Hook hook_;
};

struct ChannelReceiveHook {
  int (*function)(const std::uint8_t* data, std::uint32_t length, void* context) = nullptr;
  void* context = nullptr;
};

struct ChannelTransmitHook {
  void (*function)(const std::uint8_t* data, std::uint32_t length, void* context) = nullptr;
  void* context = nullptr;
};

enum ChannelStatus : int { kPortOpen = 1, kPortClosing = 2, kReadFailed = 5 };

struct ChannelStatusCallback {
  void (*function)(int code, void* context) = nullptr;
  void* context = nullptr;
};

class CommChannel {
 public:
  // `received_bytes` is the engine's counter; the channel sets it to 0.
  explicit CommChannel(std::atomic<std::uint64_t>* received_bytes);
  virtual ~CommChannel();  // derived classes call Close in theirs
  CommChannel(const CommChannel&) = delete;
  CommChannel& operator=(const CommChannel&) = delete;

  // Set before Start; must outlive the channel's receive thread.
  void SetReceiver(DataReceiver* receiver) { receiver_ = receiver; }

  virtual bool Start() = 0;
  virtual void RequestStop();  // without waiting
  virtual void Close() = 0;    // stops the receive thread and closes the link
  virtual bool Write(const std::uint8_t* data, std::uint32_t length) = 0;
  virtual int GetState() const { return 0; }
  virtual bool IsDown() const { return true; }
  virtual std::string GetDescription() const = 0;

  // True from construction until the receive thread runs, and again once it has ended.
  bool IsStopped() const { return stopped_; }
  std::uint64_t GetRxByteCount() const { return *received_bytes_; }

  // Handles the codes that all channels share (0x500, 0x503, 0x504, 0x50F) and passes others to
  // the channel's Ioctl. 0 or -1.
  int DispatchIoctl(std::uint32_t code, void* first, void* second);

  // Calls the status callback.
  void ReportStatus(ChannelStatus status);

  // Copies the text with its terminator and stores the size in `size`, which holds the buffer's
  // size before. Without a buffer, or with one that is too small (-1), it stores the needed size.
  static int CopyDescription(const std::string& text, char* buffer, std::uint32_t* size);

 protected:
  virtual int Ioctl(std::uint32_t /*code*/, void* /*first*/, void* /*second*/) { return -1; }

  // The thread must end soon after StopRequested has answered true.
  bool StartReceiveThread(std::function<void()> body);
  // Does nothing on the receive thread itself. Answers whether the thread has been there.
  bool StopReceiveThread();
  // Waits for so long unless a stop is requested.
  bool StopRequested(std::uint32_t wait_ms) const;

  void CountReceived(std::uint32_t length) { *received_bytes_ += length; }
  // False when the hook wants the block dropped.
  bool PassReceiveHook(const std::uint8_t* data, std::uint32_t length);

  DataReceiver* receiver_ = nullptr;
  std::atomic<std::uint64_t>* const received_bytes_;

 private:
  int Inject(const std::uint8_t* data, const std::uint32_t* length);

  const sys::Handle stop_event_;
  sys::Handle thread_ = sys::kNoHandle;
  std::uint32_t thread_id_ = 0;
  std::atomic<bool> stopped_{true};
  HookSlot<ChannelReceiveHook> receive_hook_;
  HookSlot<ChannelStatusCallback> status_callback_;
};
