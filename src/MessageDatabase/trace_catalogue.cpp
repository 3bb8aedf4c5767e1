#include "MessageDatabase/trace_catalogue.h"

namespace edb {

std::optional<std::uint16_t> CompactIds::Find(Pair pair) const {
  const auto entry = ids_.find(pair);
  if (entry == ids_.end()) return std::nullopt;
  return entry->second;
}

std::optional<CompactIds::Pair> CompactIds::Split(std::uint16_t id) const {
  const auto entry = pairs_.find(id);
  if (entry == pairs_.end()) return std::nullopt;
  return entry->second;
}

std::size_t CompactIds::room() const { return 65536 - next(); }

void CompactIds::Add(Pair pair) {
  if (ids_.count(pair) == 0) Set(pair, static_cast<std::uint16_t>(next()));
}

void CompactIds::Set(Pair pair, std::uint16_t id) {
  const auto [entry, added] = ids_.try_emplace(pair, id);
  if (!added) {
    pairs_.erase(entry->second);
    entry->second = id;
  }
  pairs_[id] = pair;
}

std::size_t CompactIds::next() const { return pairs_.empty() ? 0 : pairs_.rbegin()->first + 1; }

}  // namespace edb
