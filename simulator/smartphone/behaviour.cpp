/*
 * Finds the behaviour for a request and its code by going through the families' tables in order.
 * The first match wins, so within a table the order of the entries counts.
 */
#include "simulator/smartphone/behaviour.h"

namespace simulator {
namespace {

// clang-format off
constexpr std::span<const ApBehaviour> (*kFamilies[])() = {
    ApBluetoothBehaviours,
    ApConnectionBehaviours,
    ApDeviceBehaviours,
    ApFileBehaviours,
    ApFmBehaviours,
    ApGpsBehaviours,
    ApKeyBehaviours,
    ApModemBehaviours,
    ApNfcBehaviours,
    ApNvramBehaviours,
    ApSimBehaviours,
    ApStorageBehaviours,
    ApSystemBehaviours,
    ApUtilityBehaviours,
    ApVersionBehaviours,
    ApWifiBehaviours,
};
// clang-format on

}  // namespace

const ApBehaviour* FindApBehaviour(const Smartphone& ap, std::uint16_t request,
                                   std::uint32_t code) {
  if (ap.unknown_requests.contains(request)) return nullptr;
  for (const auto family : kFamilies) {
    for (const ApBehaviour& behaviour : family()) {
      // An entry without a code takes the one that is asked for, and so matches each.
      if (behaviour.request == request && behaviour.code.value_or(code) == code) return &behaviour;
    }
  }
  return nullptr;
}

}  // namespace simulator
