#include "sp_velk/modem.h"

#include "support/connected_smartphone.h"
#include "support/sweep.h"

namespace {

using ApModemTest = ConnectedSmartphone;

TEST_F(ApModemTest, CarriesEveryMember) {
  const Sweep sweep(phone_, 147, kToAp);
  sweep(
      {"SP_VELK_MODEM_Get_EEInfo", 12},
      [](auto req, auto cnf) { return SP_VELK_MODEM_Get_EEInfo(kLong, req, cnf); },
      Put<MODEM_GET_EEINFO_REQ>("cmd.get_eeinfo_req"),
      Get<MODEM_GET_EEINFO_CNF>("result.get_eeinfo_cnf"));

  // Its answer is the byte of another command's.
  MODEM_GET_MODEMSTATE_CNF cnf{static_cast<MODEM_STATE>(-1)};
  phone_.With([](simulator::Phone& phone) { phone.ap.modem_state = MODEM_STATE{0xF3}; });
  sweep(
      {"SP_VELK_MODEM_Get_ModemState", 11},
      [&](auto req) { return SP_VELK_MODEM_Get_ModemState(kLong, req, &cnf); },
      Put<MODEM_GET_MODEMSTATE_REQ>("cmd.get_modem_state_req"));
  EXPECT_EQ(cnf.state, 0xF3);
}

}  // namespace
