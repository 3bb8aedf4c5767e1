// What the commands up to V5 share, whose records travel by the names of their members.
#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "ModemVELK/RF/MMRF/mmrf.h"

std::string Path(std::string_view parent, std::string_view member);

// A step for a result of which only parts are read: VELK_FAILED when it is null.
VELK_RESULT NeedResult(const Exchange& exchange, const void* result);

// A step like GetPeer, but what the data don't hold stays as it was, and they may lack the padding
// at the struct's end.
void UpdateFromData(Exchange& exchange, const DataPlace& place, const Destination& destination);

// --- The radio that `rat_idx` names

enum class Radio { kNone, kLte, kWcdma, kC2k };

// Some commands want one of the values, others look at the bits, in the order of the enumeration.
Radio RadioByValue(std::uint16_t rat_idx);
Radio RadioByBits(std::uint16_t rat_idx);

// Null for a radio that a command doesn't serve.
struct RadioNames {
  const char *lte = nullptr, *wcdma = nullptr, *c2k = nullptr;

  const char* Of(Radio radio) const;
};

// --- Reports

// A struct in the answer, and its members. Targets spell them in no regular way.
struct Report {
  const char* path;
  const char* status;
  const char* error_code;
  const char* echo = nullptr;  // of the request
};

// A step: the status must be 1. The error code only goes into the message log.
void ExpectGood(Exchange& exchange, const Report& report);

// The same, and the echo must be there, though only the message log gets it.
template <class Echo>
void ExpectReport(Exchange& exchange, const Report& report) {
  Echo echo;
  exchange.Then(ExpectGood, report).Get(Path(report.path, report.echo), &echo);
}

// --- Records in a row

struct RowLayout {
  const char* struct_name = nullptr;
  bool is_unchanged = false;  // they travel as they are, if the target lays them out as callers do
};
inline constexpr bool kUnchanged = true;

// The array has room for all that a message can announce, so a count above it is too long.
template <class Entry, std::size_t kRoom>
void AppendRows(RequestData& data, const RowLayout& layout, const Entry (&entries)[kRoom],
                std::size_t count) {
  if (count > kRoom) {
    data.Fail(VELK_FAILED);
  } else if (layout.is_unchanged && data.SizeOf(layout.struct_name) != sizeof(Entry)) {
    data.Fail(VELK_INTERNAL_DB_ERROR);
  } else if (layout.is_unchanged && data.KeepsOurLayout(layout.struct_name, count)) {
    data.AppendBytes(entries, count);
  } else {
    data.Append(layout.struct_name, std::span(entries, count));
  }
}

template <class Entry, std::size_t kRoom>
void TakeRows(AnswerData& data, const RowLayout& layout, Entry (&entries)[kRoom],
              std::size_t count) {
  if (layout.is_unchanged && data.KeepsOurLayout(layout.struct_name, count)) {
    data.Slice(0, count, entries);
  } else {
    data.Rows(layout.struct_name, 0, count, entries);
  }
}
