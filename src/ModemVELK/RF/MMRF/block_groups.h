// The data of a TRX setting, in every generation: a table of routes, and behind it the blocks of
// each group of routes. For each group the message has an entry, with the number of its routes and
// the offset of its blocks.
#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <utility>

#include "CommonUtility/bounded.h"
#include "ModemVELK/RF/MMRF/trace_list.h"
#include "ModemVELK/RF/MMRF/transaction.h"

// What the trace calls a group.
struct GroupText {
  const char* title;   // of its routes
  const char* header;  // in a write
  const char* name;
  const char* routes = "route";
};

// The arrays are the caller's. An entry has two members, by whatever names.
template <class Entry, class Routes, class Blocks>
struct BlockGroup {
  BlockGroup(const GroupText& text, Entry& entry, Routes& routes, Blocks& blocks)
      : text(text), entry(entry), routes(routes), blocks(blocks) {}

  std::uint16_t route_count() const {
    const auto& [count, offset] = entry;
    return count;
  }

  const GroupText& text;
  Entry& entry;
  Routes& routes;
  Blocks& blocks;
};

// Those that this call carries.
template <class Route>
int BlocksOf(const Route& route) {
  if constexpr (requires { route.used_blk_this_round; }) {
    return route.used_blk_this_round;
  } else {
    return route.total_blk_num;
  }
}

template <class Routes>
std::size_t TotalBlocks(const Routes& routes, std::size_t count) {
  std::size_t total = 0;
  for (const auto& route : UpTo(routes, count)) total += BlocksOf(route);
  return total;
}

// --- The trace

template <class Route>
void PrintRoute(TraceLine line, const Route& route) {
  int index;
  if constexpr (requires { route.cid_idx; }) {
    index = route.cid_idx;
  } else {
    index = route.route_idx;
  }
  if constexpr (requires { route.agg_bw_khz; }) {
    line.Print("%5d, %10d, %8d", index, route.agg_bw_khz, BlocksOf(route));
  } else if constexpr (requires { route.total_blk_num + route.blk_idx[0]; }) {
    const auto& blocks = route.blk_idx;
    line.Print("%5d, %8d, %5d, %15d %d %d %d", index, route.total_blk_num, BlocksOf(route),
               blocks[0], blocks[1], blocks[2], blocks[3]);
  } else if constexpr (requires { route.blk_idx; }) {
    const auto& blocks = route.blk_idx;
    line.Print("%5d, %8d, %5d %d %d %d", index, BlocksOf(route), blocks[0], blocks[1], blocks[2],
               blocks[3]);
  } else {
    line.Print("%5d, %8d", index, BlocksOf(route));
  }
}

template <class Routes>
void TraceRoutes(const HandleTrace& trace, const char* title, const char* header,
                 const Routes& routes, std::size_t count) {
  TraceTable(trace, {title, header}, routes, count,
             [](TraceLine line, const auto& route) { PrintRoute(line, route); });
}

template <class Block>
void PrintBlock(TraceLine line, int index, const Block& block) {
  if constexpr (requires { block.calRoomTempIdx; }) {
    line.Print(
        "    blk[%d] band: %d, 1st freq: %d, calRoomTempIdx: %d, pa_section_used: %d, "
        "pa_mode_used: %d",
        index, block.bandIndex, block.subband_freq_khz[0], block.calRoomTempIdx,
        block.pa_section_used, block.pa_mode_used);
  } else if constexpr (requires { block.subband_freq_khz; }) {
    line.Print("    blk[%d] band: %d, 1st freq: %d", index, block.bandIndex,
               block.subband_freq_khz[0]);
  } else if constexpr (requires { block.subbandFrequency; }) {
    line.Print("    blk[%d] band: %d, 1st freq: %d", index, block.bandIndex,
               block.subbandFrequency[0]);
  } else if constexpr (requires { block.cid; }) {
    line.Print("    blk[%d] CID: %d, 1st freq idx: %d", index, block.cid,
               block.sx_offset_path[0].sub_freq_idx[0]);
  } else {
    line.Print("    blk[%d] 1st freq idx: %d", index, block.sx_offset_path[0].sub_freq_idx[0]);
  }
}

template <class Group>
void TraceBlocks(Exchange& exchange, const char* direction, const Group& group,
                 bool shows_members) {
  const auto line = exchange.trace().Info();
  const auto blocks = UpTo(group.blocks, TotalBlocks(group.routes, group.route_count()));
  if (!line || blocks.empty()) return;
  line.Print("[%s]%s total blk num for all %s: %zu", direction, group.text.name, group.text.routes,
             blocks.size());
  int index = 0;
  for (const auto& block : blocks) {
    PrintBlock(line, index++, block);
    if (shows_members) exchange.TraceStructure(&block);
  }
}

// --- Writing

struct WriteRules {
  std::size_t longest;  // of table and blocks together
  VELK_RESULT too_long = VELK_INVALID_ARGUMENTS;
  bool shows_members = true;
};

// The table, and the blocks that it counts, are the data. Puts their offsets into the entries.
template <class Table, class... Group>
Exchange& PutGroups(Exchange& exchange, const WriteRules& rules, const Table& table,
                    const Group&... groups) {
  exchange.PutData([&](RequestData& data) {
    (data.Counted(groups.routes, groups.route_count()), ...);
    const std::size_t size =
        sizeof table +
        (... + (TotalBlocks(groups.routes, groups.route_count()) * sizeof groups.blocks[0]));
    if (size > rules.longest) {
      exchange.trace().Error().Print("%s(): %zu bytes don't fit into a request",
                                     exchange.function(), size);
      data.Fail(rules.too_long);
    }
    const auto append = [&](const auto& group) {
      auto& [count, offset] = group.entry;
      offset = data.AppendBytes(group.blocks, TotalBlocks(group.routes, count));
    };
    data.AppendBytes(&table);
    (append(groups), ...);
  });
  return exchange.Then([&] {
    (TraceRoutes(exchange.trace(), groups.text.title, groups.text.header, groups.routes,
                 groups.route_count()),
     ...);
    if (rules.shows_members) exchange.TraceStructure(&table);
    (TraceBlocks(exchange, "Set", groups, rules.shows_members), ...);
  });
}

// --- Reading

// False, with a line in the trace, unless the status of a read is good.
inline bool WasServed(const Exchange& exchange, int status) {
  if (status != 1) exchange.trace().Error().Print("Get TRX data status(%d) != SUCCESS(1) ", status);
  return status == 1;
}

// Fills the routes and blocks of all groups, or of none. On the wire the arrays of routes follow
// each other without the gaps that a caller's record has between them.
template <class... Group>
Exchange& GetGroups(Exchange& exchange, const Group&... groups) {
  exchange.GetData([&](AnswerData& data) {
    std::size_t routes_at = 0;
    const auto take = [&](const auto& group) {
      using Route = std::remove_reference_t<decltype(group.routes[0])>;
      const auto& [count, offset] = group.entry;
      const std::size_t room = std::size(group.routes);
      const auto line = exchange.trace().Info();
      line.Print("%s num: %d, RAW data offset: %d", group.text.name, count, offset);
      if (count > room) {
        line.Print("%s route number(%d) is larger than max number(%zu)", group.text.name, count,
                   room);
        return data.Fail(VELK_FAILED);
      }
      data.Slice(offset, TotalBlocks(ListAt<Route>(data, routes_at, count), count), group.blocks);
      routes_at = data.Slice(routes_at, room, group.routes);
    };
    (take(groups), ...);
  });
  return exchange.Then([&] { (TraceBlocks(exchange, "Get", groups, false), ...); });
}
