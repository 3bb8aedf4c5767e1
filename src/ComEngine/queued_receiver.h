// Queues received bytes and hands them to a parser on a thread of its own, so that the link is read
// while a frame callback is at work. No connection of the library runs it.
//
// Start and Stop belong to one thread, and never to the receiver's own; the other functions may be
// called from any.
#pragma once

#include <condition_variable>
#include <cstddef>
#include <cstdint>
#include <mutex>

#include "ComEngine/receiver.h"
#include "ComEngine/ring_buffer.h"
#include "ComEngine/stream_parser.h"
#include "System/wait.h"

class QueuedReceiver final : public DataReceiver {
 public:
  // The parser, which must outlive the receiver, belongs to its thread between Start and Stop.
  // The log tells when a thread with a name has ended.
  QueuedReceiver(StreamParser* parser, std::size_t queue_size, const char* thread_name)
      : parser_(parser), queue_size_(queue_size), thread_name_(thread_name) {}
  ~QueuedReceiver() override { Stop(); }

  bool Start() override;
  void Stop() override;
  bool Feed(const std::uint8_t* data, std::size_t length) override;
  bool IsFull() const override { return queue_.IsFull(); }
  bool IsEmpty() const override { return queue_.IsEmpty(); }
  // Only asks for it: the caller may be the thread that feeds.
  void Reset(std::int32_t argument) override;
  // Returns once the reset is done, or at once when there is none to wait for: the receiver has
  // stopped, or a frame callback asks.
  void WaitForReset();

 private:
  void Run();
  void ResetIfWanted();

  StreamParser* const parser_;
  const std::size_t queue_size_;
  const char* const thread_name_;
  RingBuffer queue_;  // open while the thread is to run
  sys::Handle thread_ = sys::kNoHandle;

  std::mutex reset_lock_;
  std::condition_variable reset_done_;
  std::uint64_t resets_wanted_ = 0;
  std::uint64_t resets_done_ = 0;
};
