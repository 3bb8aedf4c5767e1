// The loop behind every dynamic query. A request has a mask of the items that are wanted. An answer
// has a mask of those that it carries, as many as the target pleases, and for each a slot that says
// where its entries stand in the data. The request is repeated until all have come.
#pragma once

#include <array>
#include <bitset>
#include <cstdint>
#include <cstring>
#include <functional>
#include <span>
#include <string_view>
#include <vector>

#include "ModemVELK/RF/MMRF/transaction.h"

using ItemMask = std::bitset<128>;
using MaskWords = std::array<std::uint32_t, 4>;

ItemMask MaskOf(std::span<const std::uint32_t, 4> words);
MaskWords WordsOf(const ItemMask& mask);

inline const char* RatName(MMTST_RAT_E rat) { return rat == MMTST_RAT_LTE ? "LTE" : "NR"; }

// What becomes of an item. `store` gets whole entries.
struct QueryItem {
  EntryKind entry;
  std::function<void(Exchange& exchange, std::string_view entries)> store;
  bool is_block = false;  // it has one entry, whatever its slot counts
};

// `keeps(trace, entry, index)` may show an entry, or drop it.
template <class Entry, class Keeps>
QueryItem Appended(std::vector<Entry>* list, Keeps keeps) {
  return {KindOf<Entry>(), [=](Exchange& exchange, std::string_view bytes) {
            int index = 0;
            for (const Entry& entry : EntriesOf<Entry>(bytes)) {
              if (keeps(exchange.trace(), entry, index++)) list->push_back(entry);
            }
          }};
}
template <class Entry>
QueryItem Appended(std::vector<Entry>* list) {
  return Appended(list, [](auto&&...) { return true; });
}
template <class Entry>
QueryItem Replaced(std::vector<Entry>* list) {
  return {KindOf<Entry>(), [=](Exchange& exchange, std::string_view bytes) {
            *list = EntriesOf<Entry>(bytes);
            exchange.TraceStructure(std::span(*list));
          }};
}
template <class Block>
QueryItem Overwritten(Block* block) {
  return {
      KindOf<Block>(),
      [=](Exchange&, std::string_view bytes) { std::memcpy(block, bytes.data(), sizeof *block); },
      true};
}

struct QueryRound {
  int number;
  ItemMask asked, told, assembled;
};

// Of a query that repeats its request as it is.
void TraceWholeMaskRound(const HandleTrace::Line& line, const QueryRound& round);

// In which the generations differ.
struct QueryRules {
  std::uint32_t code;
  std::size_t mask_words = 4;  // that travel
  std::size_t read_words = 1;  // of those in an answer
  bool narrows = false;        // a request leaves out what has come
  bool ends_without_news = false;
  // Items that have no slot unless they are in the answer. The others have one each, in order.
  ItemMask without_slot = {};
  // When exactly these are outstanding, a failed exchange ends the query well, and sets `lost`.
  ItemMask may_be_lost = {};
  bool* lost = nullptr;
  void (*trace_round)(const HandleTrace::Line& line, const QueryRound& round) = TraceWholeMaskRound;
};

// Item n is bit n. VELK_INVALID_ARGUMENTS when the answers of eight rounds don't add up to exactly
// what is wanted; VELK_FAILED for an answer whose items aren't all there, of which none is stored.
// What earlier rounds have stored stays.
VELK_RESULT QueryInRounds(const CVELKFunLogSentry& call, std::uint32_t ms_timeout, MMTST_RAT_E rat,
                          const ItemMask& wanted, const QueryRules& rules,
                          std::span<const QueryItem> items);

// The heading of a query from V8 on.
void TraceQueryRequest(const HandleTrace& trace, MMTST_RAT_E rat, const ItemMask& wanted);
