// Tables in the trace. What is printed came from a target or a caller: a count may exceed its
// array, and a text may fill its field without a terminator.
#pragma once

#include <algorithm>
#include <concepts>
#include <cstddef>
#include <cstring>
#include <ranges>
#include <span>
#include <string>
#include <string_view>
#include <utility>

#include "CommonUtility/handle_trace.h"

// The first entries of an array or span: so many, or all that it has. None for a negative count.
template <class Entries, std::integral Count>
auto UpTo(Entries&& entries, Count count) {
  const std::span all(entries);
  return all.first(count > 0 ? std::min<std::size_t>(count, all.size()) : 0);
}

template <class Character, std::size_t kSize>
requires(sizeof(Character) == 1) std::string FieldText(const Character (&field)[kSize]) {
  const char* const text = reinterpret_cast<const char*>(field);
  return {text, strnlen(text, kSize)};
}

// The lines around the rows; a null one isn't printed. A "%d" in the title is the table's count.
struct TableText {
  const char* title;
  const char* header = nullptr;
  const char* end = nullptr;
};

void TraceTableHead(const HandleTrace::Line& line, const TableText& text, long long count);

// Calls print(line, row), or print(line, row, index), for the counted rows. While the trace is off
// it does nothing at all.
template <class Rows, std::integral Count, class Print>
void TraceTable(const HandleTrace& trace, const TableText& text, const Rows& rows, Count count,
                Print print, const HandleTrace::Here& here = HandleTrace::Here::current()) {
  const HandleTrace::Line line = trace.Info(here);
  if (!line) return;
  TraceTableHead(line, text, count);
  int index = 0;
  for (const auto& row : UpTo(rows, count)) {
    if constexpr (requires { print(line, row, index); }) {
      print(line, row, index++);
    } else {
      print(line, row);
    }
  }
  if (text.end != nullptr) line.Print("%s", text.end);
}
