// The words that Burnkit_GetLastErrorMessage gives to the caller. One text for the process, since
// layouts fail without a connection, too; any thread may use it.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace burnkit {

void SetLastErrorMessage(std::string_view text);  // at most 511 characters are kept
std::string GetLastErrorMessage();

// A failure without words mustn't get those of an earlier one: when a call fails, its thread no
// longer sees the messages that had been counted when the call began. Other threads still do.
uint64_t CountErrorMessages();
void HideErrorMessages(uint64_t earlier);

}  // namespace burnkit
