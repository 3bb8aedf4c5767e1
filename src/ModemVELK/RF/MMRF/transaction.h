// What the commands from V7 on share, whose records travel as they are.
#pragma once

#include <cstddef>
#include <cstdint>
#include <cstring>
#include <span>
#include <string_view>

#include "ModemVELK/RF/MMRF/mmrf.h"
#include "VelkHandle/trace_table.h"

template <class Record>
std::string_view BytesOf(const Record& record) {
  return {reinterpret_cast<const char*>(&record), sizeof record};
}

// The padding too, which would carry what is on our stack to the target.
template <class Record>
void Clear(Record* record) {
  std::memset(record, 0, sizeof *record);
}

// A caller's buffer. A step refuses it when it is null but not empty.
inline std::span<const char> Buffer(const void* data, std::size_t size) {
  return {static_cast<const char*>(data), size};
}

inline ShownAs ShownByArm(std::string_view arm) {
  return {.members = [arm] { return UnionMembers{arm}; }};
}
inline ShownAs NotShown() {
  return {.members = [] { return UnionMembers(); }};
}

// --- The request

// The most data that a message's header can announce.
inline constexpr std::size_t kLongestData = 65528;

// The entries that a caller counts are the data. More than any message carries give VELK_FAILED,
// fewer that are still beyond the array VELK_INVALID_ARGUMENTS.
template <class Entry, std::size_t kRoom>
Exchange& PutCounted(Exchange& exchange, const Entry (&entries)[kRoom], std::size_t count) {
  return exchange
      .PutData([&](RequestData& data) {
        if (count > kLongestData / sizeof(Entry)) data.Fail(VELK_FAILED);
        data.AppendBytes(entries, count);
      })
      .TraceStructure(UpTo(entries, count));
}

// True, with a line in the trace, when the size is above MMTST_MAX_PEER_BUF_SIZE.
bool ExceedsPeerBuffer(const Exchange& exchange, std::size_t size, const char* what = "");

// --- The answer

// The bytes of so many entries. None, and a failure, when they don't lie inside the data.
std::string_view EntriesAt(AnswerData& data, std::size_t offset, std::size_t count,
                           std::size_t size);

// The data are so many entries from their start, which the trace shows.
template <class Entry, std::size_t kRoom>
Exchange& GetCounted(Exchange& exchange, Entry (&entries)[kRoom], std::size_t count) {
  return exchange.GetData([&](AnswerData& data) { data.Slice(0, count, entries); })
      .TraceStructure(UpTo(entries, count));
}

// The data are a table that may end early, behind the entries that are counted. The rest of it
// becomes zeros. `entries` is the array at its start.
template <class Table, class Entry, std::size_t kRoom>
Exchange& GetTable(Exchange& exchange, Table* table, const Entry (&)[kRoom], std::size_t count) {
  return exchange
      .Then(
          [&] { return count > kRoom ? exchange.RefusePeer(count * sizeof(Entry)) : VELK_SUCCESS; })
      .GetPeerBytes(Padded(table, count * sizeof(Entry)));
}

// VELK_FAILED, with a line that the answer's parameter is shorter than that.
VELK_RESULT RefuseParam(const Exchange& exchange, std::size_t struct_size);

// False, with a line in the trace, when the answer doesn't repeat what the request has said.
bool Repeats(const Exchange& exchange, const char* what, std::uint32_t asked, std::uint32_t told);

// A capability counts no more routes than it holds, nor a route more bandwidth segments. The names
// are those of the count and of the two limits.
struct LimitNames {
  const char *count, *routes, *segments;
};
template <class Route, std::size_t kRoom>
VELK_RESULT CheckLimits(const Exchange& exchange, const Route (&routes)[kRoom], std::size_t count,
                        const LimitNames& names = {"total_route_num", "MMET_MAX_TX_NUM_V7",
                                                   "MMET_MAX_BW_NUM_V7"}) {
  if (count > kRoom) {
    exchange.trace().Error().Print("%s(): %s > %s(total_route_num=%zu) fail!", exchange.function(),
                                   names.count, names.routes, count);
    return VELK_FAILED;
  }
  for (const Route& route : UpTo(routes, count)) {
    if (route.bw_segment <= MMTST_MAX_TX_BW_SEGMENT_V7) continue;
    exchange.trace().Error().Print("%s(): bw_segment > %s(bw_segment=%d) fail!",
                                   exchange.function(), names.segments, route.bw_segment);
    return VELK_FAILED;
  }
  return VELK_SUCCESS;
}
