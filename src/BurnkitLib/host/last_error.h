// The words that Burnkit_GetLastErrorMessage gives to the caller. One text for the process, since
// layouts fail without a connection, too; any thread may use it.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace burnkit {

void SetLastErrorMessage(std::string_view text);  // at most 511 characters are kept
std::string GetLastErrorMessage();

// A failure without words mustn't get those of an earlier one, nor of another device. When a call
// fails, its thread only sees messages that are newer than `earlier`, the count when it began, and
// if none of those is its own, only later ones. Other threads see what they saw.
uint64_t CountErrorMessages();
void HideErrorMessages(uint64_t earlier);

}  // namespace burnkit
