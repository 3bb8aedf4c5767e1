// What the commands of the application processor share. Each is an Exchange with a message of
// ApCommand, whose verdict comes before the values: a refused call leaves the caller's record
// untouched.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "VelkHandle/exchange.h"
#include "VelkHandle/family.h"
#include "messages/ap/codes/message_ids.h"

// The verdict of nearly all answers: their "status" is 0. Else VELK_FAILED.
VELK_RESULT CheckOkStatus(const Exchange& exchange);

// For a request that gets no answer, or one whose command judges the answer itself.
constexpr Message ApMessage(std::uint16_t request, std::uint16_t confirm = 0,
                            std::uint32_t operation = 0) {
  return {.request = request,
          .confirm = confirm,
          .operation = operation,
          .processor = &kAp,
          .peer_too_long = VELK_PEER_BUFFER_EXCEEDED};
}

// `leaf` is the name under which the trace reports an answer that can't be read. Without one it has
// the name of the exported function.
constexpr Message ApCommand(std::uint16_t request, std::uint16_t confirm, std::uint32_t operation,
                            const char* leaf = nullptr) {
  Message message = ApMessage(request, confirm, operation);
  message.verdict = CheckOkStatus;
  message.handler = leaf;
  return message;
}

// For a command that writes something also after a refusal, and calls the verdict itself then.
constexpr Message Unjudged(Message message) {
  message.verdict = nullptr;
  return message;
}

// For an operation that carries keys under an id that harmless ones share (NFC, Bluetooth).
constexpr Message Secret(Message message) {
  message.is_secret = true;
  return message;
}

// The older commands have no code, and their confirm has the next id. They wait just as long as
// they are told.
VELK_RESULT CheckSimpleStatus(const Exchange& exchange);
constexpr Message SimpleCommand(std::uint16_t request) {
  Message message = ApMessage(request, request + 1);
  message.verdict = CheckSimpleStatus;
  return message;
}

class VELK_HANDLE;

// Writes the caller's bytes to the port as they are, without a frame.
bool AP_SendPrimitive_SpecialTest(VELK_HANDLE& handle, std::string_view bytes);

// Of a text that may fill its array.
std::string TextOf(std::span<const char> array);
// Only "a" to "z" change.
std::string AP_StringToUpper(std::string text);
