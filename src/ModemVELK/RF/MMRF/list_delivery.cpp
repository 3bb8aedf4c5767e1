#include "ModemVELK/RF/MMRF/list_delivery.h"

#include <algorithm>
#include <string>

#include "VelkHandle/velk_handle.h"

namespace {

// The functions of a pair share their name up to "_DQ_".
std::string QuestionOf(const CVELKFunLogSentry& call, std::string_view asked) {
  const std::string_view function = call.function();
  return std::string(function.substr(0, function.find("_DQ_"))).append(asked);
}

}  // namespace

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

void ToldCounts::Reset() {
  const std::lock_guard guard(lock);
  by_question.clear();
}

void RememberCounts(const CVELKFunLogSentry& call, std::string_view asked,
                    std::span<const Delivery> lists) {
  if (call.handle() == nullptr) return;
  call.Run([&] {
    std::vector<std::size_t> counts;
    for (const Delivery& list : lists) counts.push_back(list.count);
    auto& told = call.handle()->Get<ToldCounts>();
    const std::lock_guard guard(told.lock);
    told.by_question[QuestionOf(call, asked)] = std::move(counts);
    return VELK_SUCCESS;
  });
}

VELK_RESULT CompareWithTold(const CVELKFunLogSentry& call, std::string_view asked,
                            std::span<const Delivery> lists) {
  return call.Run([&] {
    auto& told = call.handle()->Get<ToldCounts>();
    const std::lock_guard guard(told.lock);
    const auto known = told.by_question.find(QuestionOf(call, asked));
    if (known == told.by_question.end()) return VELK_SUCCESS;
    for (std::size_t i = 0; i < lists.size(); ++i) {
      const std::size_t counted = known->second[i];
      if (lists[i].array == nullptr) continue;
      if (lists[i].is_lost && counted != 0) {
        call.trace().Error().Print("%s(): list %zu hasn't come, of which %zu entries were counted",
                                   call.function(), i, counted);
        return VELK_FAILED;
      }
      if (lists[i].count <= counted) continue;
      call.trace().Error().Print("%s(): list %zu has grown to %zu entries since %zu were counted",
                                 call.function(), i, lists[i].count, counted);
      return VELK_FAILED;
    }
    return VELK_SUCCESS;
  });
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
