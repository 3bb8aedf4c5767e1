#include "ModemVELK/C2kAgent/c2k_trace.h"

#include <cstring>
#include <string_view>

#include "System/text.h"

namespace {

constexpr std::uint32_t kLongestArray = 16;

template <class Number>
Number Load(const char* bytes) {
  Number number;
  std::memcpy(&number, bytes, sizeof number);
  return number;
}

bool HoldsBits(std::string_view name) {
  return name.ends_with("Addr") || name.ends_with("Data") || name.ends_with("Support") ||
         name == "ucPaMode";
}

std::string TextOfNumber(const records::Member& member, const char* bytes) {
  if (member.kind == records::Kind::kFloat) {
    return sys::Format("%f",
                       member.size == sizeof(float) ? Load<float>(bytes) : Load<double>(bytes));
  }
  const bool is_signed = member.kind == records::Kind::kSigned;
  int value;
  switch (member.size) {
    case 1:
      value = is_signed ? Load<std::int8_t>(bytes) : Load<std::uint8_t>(bytes);
      break;
    case 2:
      value = is_signed ? Load<std::int16_t>(bytes) : Load<std::uint16_t>(bytes);
      break;
    default:
      value = Load<std::int32_t>(bytes);
  }
  return HoldsBits(member.name) ? sys::Format("%d(0x%X)", value, value) : std::to_string(value);
}

}  // namespace

void C2kTrace::Print(const char* format, ...) const {
  if (!line_) return;
  va_list arguments;
  va_start(arguments, format);
  const std::string text = sys::FormatV(format, arguments);
  va_end(arguments);
  const char* const slash = std::strrchr(here_.file_name(), '/');
  const char* const file = slash != nullptr ? slash + 1 : here_.file_name();
  line_.Print("[%s] %.1023s", tag_,
              sys::Format("%s (%s:%u)", text.c_str(), file, here_.line()).c_str());
}

void C2kTrace::PrintMembers(const std::string& prefix, const records::Record& record,
                            const void* values) const {
  for (const records::Member& member : record.members) {
    const std::uint32_t count = member.dimensions == 0 ? 1 : member.extents[0];
    if (member.dimensions > 1 || count > kLongestArray) continue;
    for (std::uint32_t i = 0; i < count; ++i) {
      std::string name = prefix + std::string(member.name);
      if (member.dimensions != 0) name += sys::Format("[%u]", i);
      const char* const bytes = static_cast<const char*>(values) + member.offset + i * member.size;
      if (member.record != nullptr) {
        PrintMembers(name + '.', *member.record, bytes);
      } else {
        Print("%s=%s", name.c_str(), TextOfNumber(member, bytes).c_str());
      }
    }
  }
}
