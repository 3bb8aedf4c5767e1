// How the application processor answers one command. Each family has a file with a table of them,
// and the support query knows what stands in these tables.
#pragma once

#include <cstdint>
#include <cstring>
#include <optional>
#include <span>

#include "messages/ap/codes/message_ids.h"
#include "simulator/phone/behaviour.h"

namespace simulator {

struct ApBehaviour {
  std::uint16_t request;
  std::optional<std::uint32_t> code;  // none for all
  // Its state is phone.ap. An answer that is left without bytes isn't sent.
  void (*fill)(Phone& phone, const Message& request, Message* answer);
};

// For a command that it just confirms.
inline void Confirm(Phone&, const Message&, Message*) {}

// Of a text that may fill its array.
template <std::size_t size>
std::string TextIn(const char (&array)[size]) {
  return {array, strnlen(array, size)};
}

// Sends such a struct behind the answer, as a report.
template <class Struct>
void AnswerAlso(Phone& phone, const Struct& report) {
  phone.further_answers.emplace_back(Processor::kAp).Assign(report);
}

// Null when the processor doesn't know the command.
const ApBehaviour* FindApBehaviour(const Smartphone& ap, std::uint16_t request, std::uint32_t code);

std::span<const ApBehaviour> ApBluetoothBehaviours();
std::span<const ApBehaviour> ApConnectionBehaviours();
std::span<const ApBehaviour> ApDeviceBehaviours();
std::span<const ApBehaviour> ApFileBehaviours();
std::span<const ApBehaviour> ApFmBehaviours();
std::span<const ApBehaviour> ApGpsBehaviours();
std::span<const ApBehaviour> ApKeyBehaviours();
std::span<const ApBehaviour> ApModemBehaviours();
std::span<const ApBehaviour> ApNfcBehaviours();
std::span<const ApBehaviour> ApNvramBehaviours();
std::span<const ApBehaviour> ApSimBehaviours();
std::span<const ApBehaviour> ApStorageBehaviours();
std::span<const ApBehaviour> ApSystemBehaviours();
std::span<const ApBehaviour> ApUtilityBehaviours();
std::span<const ApBehaviour> ApVersionBehaviours();
std::span<const ApBehaviour> ApWifiBehaviours();

}  // namespace simulator
