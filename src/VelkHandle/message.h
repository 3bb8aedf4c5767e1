// What a command sends and waits for. A family has a function that makes it for a code.
#pragma once

#include <cstdint>

#include "velk/types.h"

class Exchange;
struct Processor;
extern const Processor kModem, kAp;  // processor.h

struct Message {
  std::uint16_t request;
  std::uint16_t confirm = 0;  // 0 when there is no answer
  std::uint32_t operation = 0;
  const Processor* processor = &kModem;

  // Members that a struct of the target's database lacks are no failure: they are left out of the
  // request, and are 0 in the caller's record. But a value that is read by its path must be there.
  bool skip_unknown = false;
  // PutParam leaves the message its whole length, unless data follow it.
  bool pads_param = false;
  // Trace and message log show neither the request nor its answers, only their lengths. For what is
  // secret only sometimes: the processor knows the ids of all other secrets.
  bool is_secret = false;
  // It undoes what the call has done, so it is sent after a cancel too, without waiting then. Never
  // after a disconnect.
  bool is_cleanup = false;
  VELK_RESULT peer_too_long = VELK_FAILED;  // when no frame holds the request and its data
  // Says what became of the request, where every answer tells that in the same way.
  VELK_RESULT (*verdict)(const Exchange& exchange) = nullptr;

  // For the trace. In place of the function's name: who waits, and who reads the answer.
  const char* waiter = nullptr;
  const char* handler = nullptr;
  // One more line when Wait fails, whatever the reason.
  const char* failure = nullptr;
};
