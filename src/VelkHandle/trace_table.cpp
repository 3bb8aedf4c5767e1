#include "VelkHandle/trace_table.h"

void TraceTableHead(const HandleTrace::Line& line, const TableText& text, long long count) {
  if (text.title != nullptr) {
    std::string title = text.title;
    const std::size_t place = title.find("%d");
    if (place != title.npos) title.replace(place, 2, std::to_string(count));
    line.Print("%s", title.c_str());
  }
  if (text.header != nullptr) line.Print("%s", text.header);
}
