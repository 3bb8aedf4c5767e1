// Tables in the trace.
#pragma once

#include <concepts>

#include "CommonUtility/bounded.h"
#include "CommonUtility/handle_trace.h"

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
