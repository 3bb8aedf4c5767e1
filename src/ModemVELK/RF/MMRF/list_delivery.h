// How the lists of a query get into the arrays that a caller has allocated.
#pragma once

#include <cstdint>
#include <span>
#include <string_view>
#include <vector>

#include "CommonUtility/handle_trace.h"
#include "velk/types.h"

struct Delivery {
  // `declared` is the count for which the caller has allocated, `name` its name in the trace.
  template <class Entry>
  Delivery(const std::vector<Entry>& list, Entry* array, const char* name = nullptr,
           std::uint32_t declared = 0)
      : bytes(reinterpret_cast<const char*>(list.data()), list.size() * sizeof(Entry)),
        array(array),
        count(list.size()),
        name(name),
        declared(declared) {}
  template <class Block>
  Delivery(const Block& block, Block* destination)
      : bytes(reinterpret_cast<const char*>(&block), sizeof block), array(destination) {}

  std::string_view bytes;
  void* array;
  std::size_t count = 1;
  const char* name = nullptr;
  std::uint32_t declared = 0;
};

// VELK_FAILED, with all pairs in the trace, when a count that was declared isn't that of its list.
VELK_RESULT CompareCounts(const HandleTrace& trace, std::span<const Delivery> lists);
// All or nothing: VELK_INVALID_ARGUMENTS when a list that isn't empty has no array.
VELK_RESULT DeliverAll(std::span<const Delivery> lists);
// Those that have an array.
void DeliverWanted(std::span<const Delivery> lists);
