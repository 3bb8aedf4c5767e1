// A list of the target's files comes in answers that have no numbers, so one that gets lost only
// makes it shorter, and its files would be left out unnoticed. Two lists seldom lack the same ones.
#pragma once

#include <algorithm>
#include <iterator>
#include <set>
#include <string>
#include <vector>

#include "CommonUtility/stop_word.h"
#include "VelkHandle/confirm_wait.h"
#include "velk/types.h"

// Joins both lists. Items with the same `key` are one, so an answer that comes twice does no harm.
// The caller's stop word ends it like a cancel.
template <class Item, class Ask>
VELK_RESULT AskTwice(std::vector<Item>* list, std::string Item::*key, const int* stop, Ask ask) {
  const WaitsEndWhen stopped([&] { return HoldsStop(stop); });
  std::vector<Item> earlier;
  if (const VELK_RESULT result = ask(&earlier)) return result;
  if (const VELK_RESULT result = ask(list)) return result;
  std::ranges::move(earlier, std::back_inserter(*list));
  std::set<std::string> known;
  std::erase_if(*list, [&](const Item& item) { return !known.insert(item.*key).second; });
  return VELK_SUCCESS;
}
