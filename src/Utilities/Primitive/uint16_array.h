// Text as messages carry it: UTF-16 in an array of "uint16", ended by a 0.
#pragma once

#include <string>
#include <string_view>

#include "CommonUtility/msg_log_entry.h"

// Appends the text. False, with nothing appended, when it is empty.
bool FillWideStringToUInt16Array(std::string_view text, std::string* array);
// What stands before the first 0, or all. The message log's entry, if there is one, gets each
// value.
std::string GetWideStringFromUInt16Array(std::string_view array, MsgLogEntry* log = nullptr);
