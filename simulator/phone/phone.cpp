#include "simulator/phone/phone.h"

#include <algorithm>

#include "messages/modem/codes/message_ids.h"
#include "simulator/phone/behaviour.h"
#include "simulator/smartphone/behaviour.h"

namespace simulator {
namespace {

const Behaviour* FindBehaviour(const Phone& phone, std::uint16_t request) {
  if (phone.unknown_requests.contains(request)) return nullptr;
  for (const auto& behaviours :
       {BasebandBehaviours(), C2kBehaviours(), CustomerBehaviours(), DriveBehaviours(),
        GsmBehaviours(), LteBehaviours(), MiscBehaviours(), NrBehaviours(), NvramBehaviours(),
        RadioBehaviours(), TdscdmaBehaviours(), UtilityBehaviours(), VersionBehaviours(),
        WcdmaBehaviours()}) {
    const auto found = std::ranges::find(behaviours, request, &Behaviour::request);
    if (found != behaviours.end()) return &*found;
  }
  return nullptr;
}

}  // namespace

bool Phone::Knows(std::uint16_t request, std::uint32_t code, Processor processor) const {
  const auto& more = processor == Processor::kAp ? ap.more_commands : more_commands;
  if (more.contains({request, code}) || more.contains({request, {}})) return true;
  if (processor == Processor::kAp) return FindApBehaviour(ap, request, code) != nullptr;
  return FindBehaviour(*this, request) != nullptr && !unknown_commands.contains({request, code}) &&
         (request != modem_id::FT_UTILITY_COMMAND_REQ || KnowsUtilityCommand(code));
}

std::optional<Message> Phone::Answer(const Message& request) {
  const auto by = [&](const auto* behaviour) -> std::optional<Message> {
    if (behaviour == nullptr) return std::nullopt;
    Message answer = EmptyAnswer(request);
    behaviour->fill(*this, request, &answer);
    return answer.local.empty() ? std::nullopt : std::optional(answer);
  };
  if (request.processor == Processor::kAp) {
    return by(FindApBehaviour(ap, request.Id(), request.Code()));
  }
  return ap.modem_state == MODEM_STATE_READY ? by(FindBehaviour(*this, request.Id()))
                                             : std::nullopt;
}

}  // namespace simulator
