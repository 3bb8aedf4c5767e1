// The same conversation over every protocol, on a port of its own and in a tunnel.
#include <gtest/gtest.h>

#include "support/connected_phone.h"

namespace {

struct Way {
  const char* name;
  VELK_MODEM_SRV protocol;
  VELK_MODEM_CH channel;
};

class ProtocolsTest : public ConnectedPhone, public testing::WithParamInterface<Way> {};

TEST_P(ProtocolsTest, ConnectsAsksAndDisconnects) {
  const auto& [name, protocol, channel] = GetParam();
  phone_.On(3).Set("value", 0x5A55);
  for (int time = 0; time < 2; ++time) {
    ASSERT_EQ(VELK_DisconnectInVelkMode(), VELK_SUCCESS);
    ASSERT_EQ(Connect(0, protocol, channel), VELK_SUCCESS);
    phone_.ForgetRequests();
    const RegRead_Req req{0xA5AC84DB};
    RegRead_Cnf cnf{};
    EXPECT_EQ(VELK_BB_RegRead_Ex(10000, &req, &cnf), VELK_SUCCESS);
    EXPECT_EQ(cnf.value, 0x5A55);
    EXPECT_EQ(phone_.WaitForRequest(2).Get("addr"), 0xA5AC84DB);
    EXPECT_EQ(VELK_DisconnectWithTarget(), VELK_SUCCESS);
    phone_.WaitForRequest(10);
    EXPECT_EQ(phone_.Requests().size(), 2u);
  }
  EXPECT_EQ(phone_.Rubbish(), 0u);
}

INSTANTIATE_TEST_SUITE_P(
    All, ProtocolsTest,
    testing::Values(Way{"Tst", VELK_MODEM_SRV_TST, VELK_MODEM_CH_NATIVE},
                    Way{"Dhl", VELK_MODEM_SRV_DHL, VELK_MODEM_CH_NATIVE},
                    Way{"Mipc", VELK_MODEM_SRV_MIPC, VELK_MODEM_CH_NATIVE},
                    Way{"TstInTunnel", VELK_MODEM_SRV_TST, VELK_MODEM_CH_TUNNEL},
                    Way{"DhlInTunnel", VELK_MODEM_SRV_DHL, VELK_MODEM_CH_TUNNEL},
                    Way{"MipcInTunnel", VELK_MODEM_SRV_MIPC, VELK_MODEM_CH_TUNNEL}),
    [](const auto& test) { return test.param.name; });

}  // namespace
