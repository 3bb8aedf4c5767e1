// A test whose CDMA2000 agent is connected to the simulated modem.
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "support/bytes.h"
#include "support/connected_phone.h"
#include "support/scratch_folder.h"
#include "velk/c2k.h"
#include "velk/c2k_multimode.h"

class C2kPhone : public ConnectedPhone {
 protected:
  using Modem = simulator::C2kModem;
  using Messages = std::vector<std::string>;
  static constexpr unsigned kLong = 10'000;

  void SetUp() override {
    const C2K_LIB_CONFIG config{1, log_.c_str(), {}};
    ASSERT_EQ(VELK_C2K_Init(0, &config, 0), VELK_SUCCESS);
    ASSERT_EQ(VELK_Init(nullptr), VELK_SUCCESS);
    ConnectBoth();
  }
  void TearDown() override {
    ConnectedPhone::TearDown();
    VELK_C2K_DeInit(0);
    VELK_C2K_SetLoggingRelay_r(0, false);
    VELK_MMC2K_SetTargetGenType_r(0, 0);
  }
  void ConnectBoth() {
    ASSERT_EQ(Connect(0, VELK_MODEM_SRV_DHL, VELK_MODEM_CH_TUNNEL), VELK_SUCCESS);
    ASSERT_EQ(ConnectAgent(), VELK_SUCCESS);
  }
  static VELK_RESULT ConnectAgent() {
    const C2K_CONNECT_REQ request{};
    return VELK_C2K_ConnectWithTarget(simulator::kC2kChannel, &request);
  }

  template <class Function>
  auto WithModem(Function function) {
    return phone_.With([&](simulator::Phone& phone) { return function(phone.c2k); });
  }
  // The next request with that id gets these bytes, or a response with these data.
  void Script(std::uint16_t id, std::string bytes) {
    WithModem([&](Modem& modem) { modem.scripted[id].push_back(bytes); });
  }
  void Answer(std::uint16_t id, std::string_view data) { Script(id, Modem::Frame(id, data)); }

  void AwaitRequests(std::size_t count) {
    EXPECT_TRUE(Eventually(
        [&] { return WithModem([&](Modem& modem) { return modem.requests.size() >= count; }); }));
  }
  // All since the last time, when at least so many have come.
  Messages TakeRequests(std::size_t count = 0) {
    AwaitRequests(count);
    return WithModem([](Modem& modem) { return std::exchange(modem.requests, {}); });
  }
  void QueryChip(std::uint8_t chip) {
    WithModem([&](Modem& modem) { modem.chip = chip; });
    C2K_MS_CAPABILITY capability;
    ASSERT_EQ(VELK_C2K_QueryTargetCapability(kLong, &capability), VELK_SUCCESS);
    TakeRequests();
  }

  const ScratchFolder folder_;
  const std::string log_ = folder_ / "c2k.log";
};
