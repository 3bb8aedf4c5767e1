// How the phone answers one kind of request. Each file of behaviours has a table of them.
#pragma once

#include <cstdint>
#include <span>

#include "simulator/phone/phone.h"

namespace simulator {

struct Behaviour {
  std::uint16_t request;
  void (*fill)(Phone& phone, const Message& request, Message* answer);
};

// Makes one of a function over the structs of both messages.
template <class Request, class Answer>
void FillStructs(void (*function)(Phone&, const Request&, Answer&), Phone& phone,
                 const Message& request, Message* answer) {
  Answer values = answer->As<Answer>();
  function(phone, request.As<Request>(), values);
  answer->Assign(values);
}
template <auto function>
void Structs(Phone& phone, const Message& request, Message* answer) {
  FillStructs(function, phone, request, answer);
}

// Into an array of zeros, of which one stays.
template <std::size_t size>
void CopyText(std::string_view text, char (&destination)[size]) {
  text.copy(destination, size - 1);
}

std::span<const Behaviour> BasebandBehaviours();
std::span<const Behaviour> C2kBehaviours();
std::span<const Behaviour> CustomerBehaviours();
std::span<const Behaviour> GsmBehaviours();
std::span<const Behaviour> LteBehaviours();
std::span<const Behaviour> NrBehaviours();
std::span<const Behaviour> DriveBehaviours();
std::span<const Behaviour> MiscBehaviours();
std::span<const Behaviour> NvramBehaviours();
std::span<const Behaviour> RadioBehaviours();
std::span<const Behaviour> TdscdmaBehaviours();
std::span<const Behaviour> UtilityBehaviours();
std::span<const Behaviour> VersionBehaviours();
std::span<const Behaviour> WcdmaBehaviours();

bool KnowsUtilityCommand(std::uint32_t code);

}  // namespace simulator
