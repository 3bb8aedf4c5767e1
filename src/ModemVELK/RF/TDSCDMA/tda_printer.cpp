#include "ModemVELK/RF/TDSCDMA/tda_printer.h"

#include <algorithm>
#include <cstdarg>
#include <cstdio>
#include <cstring>
#include <string>

#include "System/text.h"

std::optional<std::int64_t> TdaPrinter::Read(TdaNumber type, std::size_t at) const {
  if (at + type.size > block_.size()) return {};
  std::int64_t value = 0;
  std::memcpy(&value, block_.data() + at, type.size);
  const int unused_bits = 64 - 8 * type.size;
  return type.is_signed ? value << unused_bits >> unused_bits : value;
}

void TdaPrinter::Line(const char* format, ...) const {
  char text[160];
  va_list arguments;
  va_start(arguments, format);
  std::vsnprintf(text, sizeof text, format, arguments);
  va_end(arguments);
  trace_.Info().Print("%s(): %d(0x%x) -->%s", function_, code_, code_, text);
}

bool TdaPrinter::Number(const char* label, TdaNumber type, std::size_t at,
                        const char* remark) const {
  const auto value = Read(type, at);
  if (!value) return false;
  Line("%s: %s(%lld)(0x%X)%s", kind_, label, static_cast<long long>(*value),
       static_cast<unsigned>(*value), remark);
  return true;
}

void TdaPrinter::Fields(std::span<const TdaField> fields) const {
  std::size_t end = 0;
  for (const TdaField& field : fields) {
    const std::size_t size = field.type.size;
    const std::size_t at = field.at != TdaField::kNone ? field.at : (end + size - 1) / size * size;
    const auto [rows, columns] = field.extents;
    int count = std::max<int>(rows, 1) * std::max<int>(columns, 1);
    end = at + count * size;
    if (field.only_if != TdaField::kNone && Read(kU8, field.only_if) == 0) continue;
    if (field.counted_at != TdaField::kNone) {
      count = std::min<int>(count, Read(kU8, field.counted_at).value_or(0));
    }
    for (int i = 0; i < count; ++i) {
      const std::string label =
          columns != 0 ? sys::Format("%s[%d][%d]", field.label, i / columns, i % columns)
          : rows != 0  ? sys::Format("%s[%d]", field.label, i)
                       : field.label;
      if (!Number(label.c_str(), field.type, at + i * size)) return;
    }
  }
}
