// A test that works with the application processor of a simulated phone.
#pragma once

#include <gtest/gtest.h>

#include "simulator/target.h"
#include "sp_velk/connect.h"
#include "sp_velk/session.h"
#include "velk/connect.h"

class ConnectedSmartphone : public testing::Test {
 protected:
  static constexpr simulator::Processor kToAp = simulator::Processor::kAp;
  static constexpr unsigned kLong = 10000;  // ms, for what must not end by the time-out

  void SetUp() override {
    ASSERT_EQ(SP_VELK_Init(nullptr), VELK_SUCCESS);
    ASSERT_EQ(Connect(phone_), VELK_SUCCESS);
  }
  void TearDown() override {
    SP_VELK_Deinit();
    VELK_SetAPITimoutValue(0, 0);
  }

  static VELK_RESULT Connect(const simulator::Target& target, int handle = 0,
                             unsigned ms_timeout = kLong, int* bootstop = nullptr) {
    VELK_ConnectByUSB_Req request{};
    request.ms_connect_timeout = ms_timeout;
    VELK_ConnectByUSB_Report report;
    const VELK_COMPORT_INFO port{0, target.Device().c_str(), {}};
    return SP_VELK_ConnectInVelkModeByUSB_Ex_r(handle, &request, bootstop, &report, &port);
  }

  static VELK_RESULT ConnectModem(const VELK_COMPORT_INFO& port,
                                  VELK_MODEM_CH channel = VELK_MODEM_CH_TUNNEL,
                                  const int* bootstop = nullptr, unsigned ms_timeout = 100000) {
    VELK_ConnectModemRequest request{};
    request.port = port;
    request.md_srv = VELK_MODEM_SRV_DHL;
    request.md_ch_type = channel;
    request.connection_kind = VELK_IO_CHANNEL_USB;
    request.connectTimoutInMs = ms_timeout;
    return VELK_ConnectModem_r(0, &request, bootstop);
  }

  // The target's On and WaitForRequest, for this processor.
  simulator::Script On(std::uint16_t message, simulator::Target::Code code = {}) {
    return phone_.On(message, code, kToAp);
  }
  simulator::Message Sent(std::uint16_t message, simulator::Target::Code code = {},
                          std::size_t count = 1) {
    return phone_.WaitForRequest(message, code, count, kToAp);
  }

  simulator::Target phone_;
};
