// How the lists of a query get into the arrays that a caller has allocated.
#pragma once

#include <cstdint>
#include <map>
#include <mutex>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "CommonUtility/handle_trace.h"
#include "VelkHandle/family.h"
#include "VelkHandle/fun_log_sentry.h"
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
  // One that is copied in another way, or only counted.
  Delivery(std::size_t count, void* array) : array(array), count(count) {}

  std::string_view bytes = {};
  void* array;
  std::size_t count = 1;
  const char* name = nullptr;
  std::uint32_t declared = 0;
  bool is_lost = false;  // the target hasn't told it
};

// VELK_FAILED, with all pairs in the trace, when a count that was declared isn't that of its list.
VELK_RESULT CompareCounts(const HandleTrace& trace, std::span<const Delivery> lists);

// What the first functions of pairs have told, ..._DQ_cnt_r, where the second ones aren't told for
// how many entries the caller has allocated. That may also be what one told that failed. A
// disconnect frees no caller's array, so it stays.
struct ToldCounts final : IHandleState {
  void Reset() override;

  std::mutex lock;
  std::map<std::string, std::vector<std::size_t>> by_question;
};

// The question is the pair, and the bytes of what both ask for.
void RememberCounts(const CVELKFunLogSentry& call, std::string_view asked,
                    std::span<const Delivery> lists);
// VELK_FAILED, with a line in the trace, when a list has grown beyond the array that it goes to, or
// when one that had entries is lost.
VELK_RESULT CompareWithTold(const CVELKFunLogSentry& call, std::string_view asked,
                            std::span<const Delivery> lists);

// All or nothing: VELK_INVALID_ARGUMENTS when a list that isn't empty has no array.
VELK_RESULT DeliverAll(std::span<const Delivery> lists);
// Those that have an array.
void DeliverWanted(std::span<const Delivery> lists);
