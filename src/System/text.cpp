#include "System/text.h"

#include <locale.h>
#include <wctype.h>

#include <array>
#include <charconv>
#include <cstdio>
#include <cstdlib>

namespace sys {
namespace {

// Bytes 0x80 to 0xFF that belong to no character are kept at 0xDC80 to 0xDCFF, where no valid text
// has anything.
constexpr char32_t kStrayByte = 0xDC00;
constexpr char32_t kReplacement = 0xFFFD;

constexpr bool IsStrayByte(char32_t code) { return code >= 0xDC80 && code <= 0xDCFF; }
constexpr bool IsSurrogate(char32_t code) { return code >= 0xD800 && code <= 0xDFFF; }

// Takes the next character from the front of a text that isn't empty.
char32_t TakeCharacter(std::string_view* text) {
  const auto byte = [text](std::size_t i) { return static_cast<unsigned char>((*text)[i]); };
  const char32_t lead = byte(0);
  const std::size_t length = lead < 0x80           ? 1
                             : (lead >> 5) == 0x06 ? 2
                             : (lead >> 4) == 0x0E ? 3
                             : (lead >> 3) == 0x1E ? 4
                                                   : 0;
  constexpr char32_t kSmallest[] = {0, 0, 0x80, 0x800, 0x10000};
  char32_t code = length == 1 ? lead : lead & (0x7F >> length);
  bool valid = length != 0 && length <= text->size();
  for (std::size_t i = 1; valid && i < length; ++i) {
    valid = (byte(i) & 0xC0) == 0x80;
    code = code << 6 | (byte(i) & 0x3F);
  }
  if (!valid || code < kSmallest[length] || code > 0x10FFFF || IsSurrogate(code)) {
    text->remove_prefix(1);
    return kStrayByte | lead;
  }
  text->remove_prefix(length);
  return code;
}

void Append(char32_t code, std::string* text) {
  if (IsStrayByte(code)) {
    *text += static_cast<char>(code & 0xFF);
    return;
  }
  if (IsSurrogate(code) || code > 0x10FFFF) code = kReplacement;
  if (code < 0x80) {
    *text += static_cast<char>(code);
    return;
  }
  const int following = code < 0x800 ? 1 : code < 0x10000 ? 2 : 3;
  *text += static_cast<char>(0xFF00 >> (following + 1) | code >> 6 * following);
  for (int i = following - 1; i >= 0; --i) {
    *text += static_cast<char>(0x80 | (code >> 6 * i & 0x3F));
  }
}

// Both are made once and never freed.
locale_t PlainRules() {
  static const locale_t rules = newlocale(LC_ALL_MASK, "C", nullptr);
  return rules;
}

locale_t UnicodeRules() {
  static const locale_t rules = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
  return rules ? rules : PlainRules();  // which know ASCII alone
}

char32_t Fold(char32_t code) {
  if (code < 0x80) return code >= 'A' && code <= 'Z' ? code + 32 : code;
  return towlower_l(static_cast<wint_t>(code), UnicodeRules());
}

// The calling thread formats in the "C" locale while this lives.
class PlainLocale {
 public:
  PlainLocale() : previous_(uselocale(PlainRules())) {}
  ~PlainLocale() { uselocale(previous_); }
  PlainLocale(const PlainLocale&) = delete;
  PlainLocale& operator=(const PlainLocale&) = delete;

 private:
  locale_t previous_;
};

}  // namespace

std::wstring Widen(std::string_view narrow) {
  std::wstring wide;
  wide.reserve(narrow.size());
  while (!narrow.empty()) wide += static_cast<wchar_t>(TakeCharacter(&narrow));
  return wide;
}

std::string Narrow(std::wstring_view wide) {
  std::string narrow;
  narrow.reserve(wide.size());
  for (const wchar_t c : wide) Append(static_cast<char32_t>(c), &narrow);
  return narrow;
}

std::u16string ToUtf16(std::string_view narrow) {
  std::u16string utf16;
  utf16.reserve(narrow.size());
  while (!narrow.empty()) {
    const char32_t code = TakeCharacter(&narrow);
    if (code > 0xFFFF) {
      utf16 += static_cast<char16_t>(0xD7C0 + (code >> 10));
      utf16 += static_cast<char16_t>(0xDC00 | (code & 0x3FF));
    } else {
      utf16 += static_cast<char16_t>(code);
    }
  }
  return utf16;
}

std::string FromUtf16(std::u16string_view utf16) {
  std::string narrow;
  narrow.reserve(utf16.size());
  for (std::size_t i = 0; i < utf16.size(); ++i) {
    char32_t code = utf16[i];
    const char32_t next = i + 1 < utf16.size() ? utf16[i + 1] : 0;
    if (code >> 10 == 0x36 && next >> 10 == 0x37) {
      code = 0x10000 + ((code & 0x3FF) << 10 | (next & 0x3FF));
      ++i;
    }
    Append(code, &narrow);
  }
  return narrow;
}

std::string FoldCase(std::string_view narrow) {
  std::string folded;
  folded.reserve(narrow.size());
  while (!narrow.empty()) Append(Fold(TakeCharacter(&narrow)), &folded);
  return folded;
}

bool EqualsIgnoringCase(std::string_view a, std::string_view b) {
  while (!a.empty() && !b.empty()) {
    if (Fold(TakeCharacter(&a)) != Fold(TakeCharacter(&b))) return false;
  }
  return a.empty() && b.empty();
}

bool IsMisspelling(std::string_view written, std::string_view name) {
  const auto letters_of = [](std::string_view text) {
    std::string letters = FoldCase(text);
    std::erase_if(letters,
                  [](char c) { return !(c >= 'a' && c <= 'z') && !(c >= '0' && c <= '9'); });
    return letters;
  };
  return written.find(name) == written.npos && letters_of(written) == letters_of(name);
}

std::optional<double> ParseDouble(std::string_view text) {
  if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
  double value = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
  return value;
}

double ParseDouble(const char* text, char** end) {
  const PlainLocale plain;
  return std::strtod(text, end);
}

std::string FormatDouble(double value) {
  std::array<char, 32> buffer;
  const auto [end, error] = std::to_chars(buffer.data(), buffer.data() + buffer.size(), value);
  return {buffer.data(), end};
}

std::optional<std::uint32_t> ParseDigits(std::string_view text) {
  std::uint32_t value = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
  return value;
}

std::string Format(const char* format, ...) {
  va_list arguments;
  va_start(arguments, format);
  std::string text = FormatV(format, arguments);
  va_end(arguments);
  return text;
}

std::string FormatV(const char* format, va_list arguments) {
  const PlainLocale plain;
  std::array<char, 512> buffer;
  va_list again;
  va_copy(again, arguments);
  const int length = std::vsnprintf(buffer.data(), buffer.size(), format, arguments);
  std::string text;
  if (length < 0) {
    text = format;  // a wide argument that can't be converted: keep what there is
  } else if (static_cast<std::size_t>(length) < buffer.size()) {
    text.assign(buffer.data(), static_cast<std::size_t>(length));
  } else {
    text.resize(static_cast<std::size_t>(length));
    std::vsnprintf(text.data(), text.size() + 1, format, again);
  }
  va_end(again);
  return text;
}

}  // namespace sys
