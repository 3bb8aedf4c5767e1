// How the trace shows a record that travels as bytes: member by member, laid out by the struct that
// has its name in the message database.
#pragma once

#include <functional>
#include <string_view>
#include <type_traits>
#include <vector>

// A member for each union of a record, in their order. An empty name ends the list.
using UnionMembers = std::vector<std::string_view>;

struct ShownAs {
  // Where the database knows the bytes by another name than the record has.
  std::string_view name = {};
  // Asked only while the trace is on, and not before the record is there. When it names nothing,
  // the record is of no known form and isn't shown.
  std::function<UnionMembers()> members = nullptr;
};

// Of a struct or union, or an array of them, without its namespace. Empty for numbers.
template <class Record>
consteval std::string_view StructNameOf() {
  if (std::is_scalar_v<std::remove_all_extents_t<Record>>) return {};
  constexpr std::string_view kBefore = "Record = ";
  std::string_view name = __PRETTY_FUNCTION__;
  name.remove_prefix(name.find(kBefore) + kBefore.size());
  name = name.substr(0, name.find_first_of(" ;[]"));
  return name.substr(name.rfind(':') + 1);
}
