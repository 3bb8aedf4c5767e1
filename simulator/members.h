// The members of all messages, as the headers in messages/ lay them out.
#pragma once

#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>
#include <variant>

#include "Utilities/Records/record_table.h"

namespace simulator {

enum class Processor { kModem, kAp };

// Null when no header describes it; the other then throws std::invalid_argument.
const records::Record* FindLayout(Processor processor, std::string_view name);
const records::Record& GetLayout(Processor processor, std::string_view name);

// What a path such as "param.rssi[3].power" leads to.
struct Place {
  std::size_t offset = 0;
  std::size_t size = 0;   // of one element
  std::size_t count = 1;  // more when the path ends at an array
  bool is_signed = false;
};
// Throws std::invalid_argument, which says what is wrong with the path.
Place FindPlace(const records::Record& record, std::string_view path);

// A number, or a text for an array of characters.
using Value = std::variant<std::int64_t, std::string>;

// Missing bytes read as 0; `bytes` grow for what is written.
std::int64_t ReadNumber(std::string_view bytes, const Place& place);
void WriteValue(std::string* bytes, const Place& place, const Value& value);

}  // namespace simulator
