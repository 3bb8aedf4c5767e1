// Queues received bytes and hands them to a parser on a thread of its own, so that a slow frame
// callback doesn't hold up the link before the queue is full.
//
// Start and Stop belong to one thread, never the receiver's own; the others may come from any.
#pragma once

#include <atomic>
#include <condition_variable>
#include <cstddef>
#include <mutex>

#include "ComEngine/Receiver.h"
#include "ComEngine/RingBuffer.h"
#include "ComEngine/StreamParser.h"
#include "System/wait.h"

class QueuedReceiver final : public DataReceiver {
 public:
  // The parser must outlive the receiver. It is used by no other thread between Start and Stop.
  QueuedReceiver(StreamParser* parser, std::size_t queue_size);
  ~QueuedReceiver() override { Stop(); }

  bool Start() override;
  void Stop() override;
  bool Feed(const std::uint8_t* data, std::size_t length) override;
  bool IsFull() const override { return queue_.IsFull(); }
  bool IsEmpty() const override { return queue_.IsEmpty(); }
  // Only asks for it: the caller may be the thread that feeds.
  void Reset(std::int32_t argument) override;
  // Returns once all resets asked for are done, at once when the receiver has stopped.
  void WaitForReset();

 private:
  void Run();

  StreamParser* const parser_;
  const std::size_t queue_size_;
  RingBuffer queue_;
  sys::Handle thread_ = sys::kNoHandle;
};
