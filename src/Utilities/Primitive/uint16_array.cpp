#include "Utilities/Primitive/uint16_array.h"

#include <cstdint>
#include <cstring>

#include "System/text.h"

bool FillWideStringToUInt16Array(std::string_view text, std::string* array) {
  if (text.empty()) return false;
  const std::u16string units = sys::ToUtf16(text);
  array->append(reinterpret_cast<const char*>(units.c_str()), 2 * (units.size() + 1));
  return true;
}

std::string GetWideStringFromUInt16Array(std::string_view array, MsgLogEntry* log) {
  std::u16string units(array.size() / 2, u'\0');
  std::memcpy(units.data(), array.data(), 2 * units.size());
  units = units.substr(0, units.find(u'\0'));
  if (log != nullptr) {
    for (const std::uint16_t unit : units) log->AddField("KAL_UINT16", unit);
  }
  return sys::FromUtf16(units);
}
