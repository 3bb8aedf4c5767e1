// Lists of names, one for the operation codes of each sub-protocol.
#pragma once

#include <algorithm>
#include <cstdint>
#include <span>

#include "Utilities/Primitive/ft_names.h"

struct OperationName {
  std::uint32_t code;
  const char* name;
};
using NameList = std::span<const OperationName>;  // sorted by code

struct OperationNames {
  std::uint16_t request;
  std::uint16_t confirm;
  NameList names;
  const char* unnamed = "";  // for codes without a name, up to the last that has one
};

inline const char* FindName(NameList names, std::uint32_t code) {
  const auto row = std::ranges::lower_bound(names, code, {}, &OperationName::code);
  return row != names.end() && row->code == code ? row->name : nullptr;
}

inline const char* FindOperationName(std::span<const OperationNames> lists, unsigned message_id,
                                     unsigned operation) {
  const auto list = std::ranges::find_if(lists, [message_id](const OperationNames& names) {
    return names.request == message_id || names.confirm == message_id;
  });
  if (list == lists.end() || operation > list->names.back().code) return "NO_TYPE";
  const char* const name = FindName(list->names, operation);
  return name != nullptr ? name : list->unnamed;
}
