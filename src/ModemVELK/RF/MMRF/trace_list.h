// Tables in the trace of which all rows are in use, and which end with their title.
#pragma once

#include <iterator>

#include "VelkHandle/trace_table.h"

using TraceLine = const HandleTrace::Line&;

template <class Rows, class Print>
void TraceList(const HandleTrace& trace, const char* title, const char* header, const Rows& rows,
               Print print, const HandleTrace::Here& here = HandleTrace::Here::current()) {
  TraceTable(trace, {title, header, title}, rows, std::size(rows), print, here);
}

inline const char* Flag(int flag) { return flag != 0 ? "True" : "False"; }
