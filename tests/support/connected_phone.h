// A test that works with a simulated phone over the library's own functions.
#pragma once

#include <gtest/gtest.h>

#include <chrono>
#include <thread>

#include "simulator/target.h"
#include "velk/connect.h"
#include "velk/session.h"

class ConnectedPhone : public testing::Test {
 protected:
  void SetUp() override {
    ASSERT_EQ(VELK_Init(nullptr), VELK_SUCCESS);
    ASSERT_EQ(Connect(), VELK_SUCCESS);
  }
  void TearDown() override {
    VELK_Deinit();
    VELK_SetAPITimoutValue(0, 0);
  }

  static VELK_ConnectModemRequest RequestFor(const simulator::Target& target) {
    VELK_ConnectModemRequest request{};
    request.port.port_name = target.Device().c_str();
    request.connection_kind = VELK_IO_CHANNEL_USB;
    request.connectTimoutInMs = 5000;
    return request;
  }
  VELK_RESULT Connect(int handle = 0, VELK_MODEM_SRV protocol = VELK_MODEM_SRV_TST,
                      VELK_MODEM_CH channel = VELK_MODEM_CH_NATIVE) {
    VELK_ConnectModemRequest request = RequestFor(phone_);
    request.md_srv = protocol;
    request.md_ch_type = channel;
    return VELK_ConnectModem_r(handle, &request, nullptr);
  }

  // Gives it ten seconds.
  static bool Eventually(auto condition) {
    for (int ms = 0; ms < 10'000 && !condition(); ++ms) {
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return condition();
  }

  simulator::Target phone_;
};
