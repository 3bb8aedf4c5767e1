// What takes received bytes: a channel's receive thread hands each block to one DataReceiver.
#pragma once

#include <cstddef>
#include <cstdint>

class DataReceiver {
 public:
  virtual ~DataReceiver() = default;
  virtual bool Start() = 0;
  virtual void Stop() = 0;
  // Takes the whole block or nothing; may wait while the receiver's queue is full.
  virtual bool Feed(const std::uint8_t* data, std::size_t length) = 0;
  virtual bool IsFull() const = 0;
  virtual bool IsEmpty() const = 0;
  // 0 abandons the frame in progress once the input is drained.
  virtual void Reset(std::int32_t argument) = 0;
};
