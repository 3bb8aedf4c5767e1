// A test of one of a smartphone's radios, whose requests have that id.
#pragma once

#include <string>
#include <vector>

#include "support/connected_smartphone.h"
#include "support/heard.h"
#include "support/sweep.h"

using Texts = std::vector<std::string>;
// Callbacks of C have no other place.
inline Heard<std::string> g_heard;

template <std::uint16_t kRequest>
class RadioFixture : public ConnectedSmartphone {
 protected:
  void SetUp() override {
    g_heard.Await(0);
    ConnectedSmartphone::SetUp();
    phone_.ForgetRequests();
  }

  // Sweeps a function that takes a time-out and records.
  template <class Function, class... Record>
  simulator::Message Row(const Sweep::Command& command, Function function, Swept<Record>... swept) {
    return sweep_(
        command, [&](auto... records) { return function(kLong, records...); }, swept...);
  }

  // One more answer to a request, which `fill` completes.
  template <class Fill>
  void Report(const simulator::Message& request, Fill fill) {
    simulator::Message report = simulator::EmptyAnswer(request);
    fill(report);
    phone_.Send(report);
  }

  const Sweep sweep_{phone_, kRequest, kToAp};
};
