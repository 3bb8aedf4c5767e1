#include "ModemVELK/RF/MMRF/list_delivery.h"

#include <algorithm>
#include <string>

VELK_RESULT CompareCounts(const HandleTrace& trace, std::span<const Delivery> lists) {
  const auto differs = [](const Delivery& list) {
    return list.name && list.declared != list.count;
  };
  if (std::ranges::none_of(lists, differs)) return VELK_SUCCESS;
  if (const auto line = trace.Info()) {
    std::string pairs;
    for (const Delivery& list : lists) {
      if (list.name == nullptr) continue;
      pairs += std::string(pairs.empty() ? "" : ", ") + list.name + " " +
               std::to_string(list.declared) + "/" + std::to_string(list.count);
    }
    line.Print(" [req/resp] %s", pairs.c_str());
  }
  return VELK_FAILED;
}

VELK_RESULT DeliverAll(std::span<const Delivery> lists) {
  const auto is_homeless = [](const Delivery& list) { return list.count != 0 && !list.array; };
  if (std::ranges::any_of(lists, is_homeless)) return VELK_INVALID_ARGUMENTS;
  DeliverWanted(lists);
  return VELK_SUCCESS;
}

void DeliverWanted(std::span<const Delivery> lists) {
  for (const Delivery& list : lists) {
    if (list.array != nullptr) list.bytes.copy(static_cast<char*>(list.array), list.bytes.size());
  }
}
