#include "simulator/Phone.h"

#include <algorithm>

#include "simulator/Behaviour.h"

namespace simulator {
namespace {

const Behaviour* FindBehaviour(const Phone& phone, std::uint16_t request) {
  if (phone.unknown_requests.contains(request)) return nullptr;
  for (const auto& behaviours : {BasebandBehaviours(), CustomerBehaviours(), NvramBehaviours(),
                                 UtilityBehaviours(), VersionBehaviours()}) {
    const auto found = std::ranges::find(behaviours, request, &Behaviour::request);
    if (found != behaviours.end()) return &*found;
  }
  return nullptr;
}

}  // namespace

bool Phone::Knows(std::uint16_t request, std::uint32_t code) const {
  if (more_commands.contains({request, code})) return true;
  return FindBehaviour(*this, request) != nullptr && (request != 14 || KnowsUtilityCommand(code));
}

std::vector<Message> Phone::Answer(const Message& request) {
  Message answer = EmptyAnswer(request);
  if (request.processor == Processor::kAp) {
    return request.Id() == 8 ? std::vector{answer} : std::vector<Message>{};
  }
  const Behaviour* const behaviour = FindBehaviour(*this, request.Id());
  if (behaviour == nullptr) return {};
  behaviour->fill(*this, request, &answer);
  return answer.local.empty() ? std::vector<Message>{} : std::vector{answer};
}

}  // namespace simulator
