// A list of the target's files comes in answers that have no numbers, so one that gets lost only
// makes it shorter, and its files would be left out unnoticed. Of two lists the longer one counts.
#pragma once

#include <utility>
#include <vector>

#include "velk/types.h"

template <class Item, class Ask>
VELK_RESULT AskTwice(std::vector<Item>* list, Ask ask) {
  std::vector<Item> again;
  if (const VELK_RESULT result = ask(list)) return result;
  if (const VELK_RESULT result = ask(&again)) return result;
  if (again.size() > list->size()) *list = std::move(again);
  return VELK_SUCCESS;
}
