// Text conversions. Narrow text is UTF-8, wide text the platform's wchar_t; UTF-16 exists only on
// the wire and in stored files.
//
// No conversion fails: bytes that are not UTF-8 travel through wide text in a private range
// (U+DC80 to U+DCFF) and come back unchanged. Wide text that stands for no character becomes
// U+FFFD.
#pragma once

#include <cstdarg>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace sys {

std::wstring Widen(std::string_view narrow);
std::string Narrow(std::wstring_view wide);
std::u16string ToUtf16(std::string_view narrow);
std::string FromUtf16(std::u16string_view utf16);

// Makes capitals small, whatever locale the host program has chosen.
std::string FoldCase(std::string_view narrow);
bool EqualsIgnoringCase(std::string_view a, std::string_view b);
// Whether a text has the letters and digits of a name, in any case, but other marks or capitals.
// One that holds the name itself, as "_IMEI", has been taken out on purpose.
bool IsMisspelling(std::string_view written, std::string_view name);

// Numbers always have a decimal point, whatever locale the host program has chosen.
std::optional<double> ParseDouble(std::string_view text);  // the whole text must be the number
double ParseDouble(const char* text, char** end);          // strtod, with its errno
std::string FormatDouble(double value);                    // the shortest text that reads back
std::optional<std::uint32_t> ParseDigits(std::string_view text);  // of nothing but digits

// printf into a string. Wide arguments (%ls) work for ASCII alone: convert them first.
[[gnu::format(printf, 1, 2)]] std::string Format(const char* format, ...);
[[gnu::format(printf, 1, 0)]] std::string FormatV(const char* format, va_list arguments);

}  // namespace sys
