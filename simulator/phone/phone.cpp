#include "simulator/phone/phone.h"

#include <algorithm>

#include "messages/modem/codes/message_ids.h"
#include "simulator/phone/behaviour.h"

namespace simulator {
namespace {

const Behaviour* FindBehaviour(const Phone& phone, std::uint16_t request) {
  if (phone.unknown_requests.contains(request)) return nullptr;
  for (const auto& behaviours : {BasebandBehaviours(), CustomerBehaviours(), NvramBehaviours(),
                                 RadioBehaviours(), UtilityBehaviours(), VersionBehaviours()}) {
    const auto found = std::ranges::find(behaviours, request, &Behaviour::request);
    if (found != behaviours.end()) return &*found;
  }
  return nullptr;
}

}  // namespace

bool Phone::Knows(std::uint16_t request, std::uint32_t code) const {
  if (more_commands.contains({request, code}) || more_commands.contains({request, {}})) return true;
  return FindBehaviour(*this, request) != nullptr &&
         (request != modem_id::FT_UTILITY_COMMAND_REQ || KnowsUtilityCommand(code));
}

std::optional<Message> Phone::Answer(const Message& request) {
  Message answer = EmptyAnswer(request);
  if (request.processor == Processor::kAp) {
    return request.Id() == 8 ? std::optional(answer) : std::nullopt;
  }
  const Behaviour* const behaviour = FindBehaviour(*this, request.Id());
  if (behaviour == nullptr) return std::nullopt;
  behaviour->fill(*this, request, &answer);
  return answer.local.empty() ? std::nullopt : std::optional(answer);
}

}  // namespace simulator
