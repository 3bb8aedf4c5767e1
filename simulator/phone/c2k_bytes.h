// The messages of the CDMA2000 modem and radio, from bytes and back.
#pragma once

#include <string>
#include <string_view>

namespace simulator {

// What the bytes lack is as in a new one.
template <class Struct>
Struct StructOf(std::string_view bytes) {
  Struct result{};
  bytes.copy(reinterpret_cast<char*>(&result), sizeof result);
  return result;
}

template <class Struct>
std::string BytesOf(const Struct& values) {
  return {reinterpret_cast<const char*>(&values), sizeof values};
}

}  // namespace simulator
