// What the commands from V7 on share, whose records travel as they are.
#pragma once

#include <cstddef>
#include <cstdint>
#include <cstring>
#include <optional>
#include <span>
#include <string_view>
#include <vector>

#include "CommonUtility/bounded.h"
#include "ModemVELK/RF/MMRF/mmrf.h"

template <class Record>
std::string_view BytesOf(const Record& record) {
  return {reinterpret_cast<const char*>(&record), sizeof record};
}

// The padding too, which would carry what is on our stack to the target.
template <class Record>
void Clear(Record* record) {
  std::memset(record, 0, sizeof *record);
}

// A caller's buffer. Empty when it is null, or its size negative.
inline std::span<char> Room(void* data, std::int64_t size) {
  return {static_cast<char*>(data),
          data != nullptr && size > 0 ? static_cast<std::size_t>(size) : 0};
}
inline std::string_view Buffer(const void* data, std::int64_t size) {
  const std::span<char> room = Room(const_cast<void*>(data), size);
  return {room.data(), room.size()};
}

// One of the records in a row, which needn't be aligned. It must be there.
template <class Record>
Record RecordIn(std::string_view bytes, std::size_t index = 0) {
  Record record;
  std::memcpy(&record, bytes.data() + index * sizeof record, sizeof record);
  return record;
}

template <class Entry>
std::vector<Entry> EntriesOf(std::string_view bytes) {
  std::vector<Entry> entries(bytes.size() / sizeof(Entry));
  bytes.copy(reinterpret_cast<char*>(entries.data()), entries.size() * sizeof(Entry));
  return entries;
}

// --- Entries whose type is chosen at run time

struct EntryKind {
  std::string_view name;
  std::size_t size;
};
template <class Entry>
constexpr EntryKind KindOf() {
  return {StructNameOf<Entry>(), sizeof(Entry)};
}
// Fails the exchange when the target lays them out otherwise, and shows them. What it may have told
// itself, and gets back, needs only TraceStructure.
inline void CheckEntries(Exchange& exchange, const EntryKind& kind, std::string_view entries) {
  exchange.NeedOurLayout({.name = kind.name, .count = entries.size() / kind.size})
      .TraceStructure(std::span(entries), {kind.name});
}

// --- The trace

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

// The same for a list that the caller points to.
template <class Entry>
VELK_RESULT PutList(Exchange& exchange, const Entry* entries, std::size_t count) {
  const std::span list(entries, entries != nullptr ? count : 0);
  return exchange.Require(list.size() == count).PutPeerBytes(list, NotShown()).TraceStructure(list);
}

// True, with a line in the trace, when the size is above MMTST_MAX_PEER_BUF_SIZE.
bool ExceedsPeerBuffer(const Exchange& exchange, std::size_t size, const char* what = "");
// VELK_INVALID_ARGUMENTS then.
inline VELK_RESULT RefuseAbovePeerBuffer(const Exchange& exchange, std::size_t size,
                                         const char* what) {
  return ExceedsPeerBuffer(exchange, size, what) ? VELK_INVALID_ARGUMENTS : VELK_SUCCESS;
}

// --- The answer

// False, with a line in the trace, when it has no data.
bool HasData(const Exchange& exchange);

// The bytes of so many entries. None, and a failure, when they don't lie inside the data.
std::string_view EntriesAt(AnswerData& data, std::size_t offset, std::size_t count,
                           std::size_t size);

template <class Entry>
std::vector<Entry> ListAt(AnswerData& data, std::size_t offset, std::size_t count) {
  if (!data.KeepsOurLayout(StructNameOf<Entry>(), count)) data.Fail(VELK_INTERNAL_DB_ERROR);
  return EntriesOf<Entry>(EntriesAt(data, offset, count, sizeof(Entry)));
}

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
      .GetPeerBytes(Padded(table, count * sizeof(Entry)), NotShown());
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

// --- Whole commands of up to four records. A null one gives VELK_INVALID_ARGUMENTS.

struct RawRequest {
  RawSource param = {}, data = {};
};

struct RawCommand {
  RawCommand(std::uint32_t code, bool is_shown = true) : code(code), is_shown(is_shown) {}

  std::uint32_t code;
  bool is_shown;
};
// For records that would only flood the trace.
inline RawCommand Unshown(std::uint32_t code) { return {code, false}; }

VELK_RESULT AskRaw(const CVELKFunLogSentry& call, std::uint32_t ms_timeout, RawCommand command,
                   const RawRequest& request, const RawDestination& param,
                   const std::optional<RawDestination>& data = {});

// Both tables travel whole, but the trace shows only so many of their inputs and outputs.
template <class Inputs, class Outputs>
void AskWithTables(Exchange& exchange, std::uint32_t ms_timeout, const RawRequest& request,
                   const RawDestination& param, const RawDestination& data, std::size_t count,
                   const Inputs& inputs, const Outputs& outputs) {
  exchange.PutParam(request.param)
      .PutPeerBytes(request.data, NotShown())
      .TraceStructure(UpTo(inputs, count))
      .Wait(Effective(ms_timeout))
      .GetParam(param)
      .GetPeerBytes(data, NotShown())
      .TraceStructure(UpTo(outputs, count));
}

// Asks the database of the smart characterisation for the entries that a request names.
VELK_RESULT QueryBlanks(const CVELKFunLogSentry& call, std::uint32_t ms_timeout,
                        const Message& message, const auto* req, const auto* req_pdu, auto* cnf,
                        auto* cnf_pdu) {
  return Exchange(call, message).Need(req, req_pdu, cnf, cnf_pdu).Then([&](Exchange& exchange) {
    AskWithTables(exchange, ms_timeout, {req, req_pdu}, cnf, cnf_pdu, req->blank_query_num,
                  req_pdu->blank_input, cnf_pdu->blank_output);
  });
}
