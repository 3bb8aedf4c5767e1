#include "simulator/exchanges.h"

#include <algorithm>
#include <span>
#include <vector>

#include "messages/modem/codes/message_ids.h"

namespace simulator {
namespace {

struct CodeName {
  std::uint16_t code;
  std::string_view name;
};
#include "message_names.inc"

bool IsAnswer(const CodeName& message) {
  return message.name.find("_CNF") != std::string_view::npos || message.name.ends_with("_cnf");
}

// Null for a request that has no answer.
const CodeName* FindAnswer(std::span<const CodeName> messages, const CodeName& request) {
  if (request.name == "FT_FAT_OPERATION") return &request;
  const bool stands_below = request.code == modem_id::FT_NVRAM_LOCK_REQ;  // on both processors
  const auto found =
      std::ranges::find(messages, request.code + (stands_below ? -1 : 1), &CodeName::code);
  return found != messages.end() && IsAnswer(*found) ? &*found : nullptr;
}

std::vector<Exchange> Pairs(std::span<const CodeName> messages) {
  std::vector<Exchange> pairs;
  for (const CodeName& request : messages) {
    if (IsAnswer(request)) continue;
    const CodeName* const found = FindAnswer(messages, request);
    const CodeName answer = found != nullptr ? *found : CodeName{};
    pairs.push_back({request.code, answer.code, request.name, answer.name});
  }
  return pairs;
}

}  // namespace

const Exchange* FindExchange(Processor processor, std::uint16_t id) {
  // Targets answer on their threads while a program exits.
  static const auto& modem = *new std::vector(Pairs(kModemMessageNames));
  static const auto& ap = *new std::vector(Pairs(kApMessageNames));
  const std::vector<Exchange>& all = processor == Processor::kModem ? modem : ap;
  const auto found = std::ranges::find_if(all, [id](const Exchange& exchange) {
    return exchange.request == id || (exchange.answer != 0 && exchange.answer == id);
  });
  return found == all.end() ? nullptr : &*found;
}

}  // namespace simulator
