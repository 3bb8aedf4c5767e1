// The words that Burnkit_GetLastErrorMessage gives to the caller. One text for the process, since
// layouts fail without a connection, too; any thread may use it.
#pragma once

#include <string>
#include <string_view>

namespace burnkit {

void SetLastErrorMessage(std::string_view text);  // at most 511 characters are kept
std::string GetLastErrorMessage();

}  // namespace burnkit
