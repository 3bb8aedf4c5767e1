// Commands against a smartphone that brings its own database.
#include "Utilities/DataLibraryWrapper/data_folder.h"
#include "other_layout/ap_messages.h"
#include "sp_velk/modem.h"
#include "sp_velk/version.h"
#include "support/connected_smartphone.h"
#include "support/record_values.h"

namespace {

constexpr std::uint16_t kVersion = 133, kModem = 147;

class OtherApLayoutTest : public ConnectedSmartphone {
 protected:
  OtherApLayoutTest() { DataFolder() = DATA_FOLDER; }

  template <class Confirm>
  void AnswerWith(std::uint16_t id, const Confirm& confirm) {
    On(id).Local(sizeof confirm.header, BytesOf(confirm).substr(sizeof confirm.header));
  }
};

TEST_F(OtherApLayoutTest, FindsCodeStatusAndValuesByTheirNames) {
  const MODEM_GET_MODEMSTATE_REQ req{5};
  MODEM_GET_MODEMSTATE_CNF cnf{};
  AnswerWith(kModem, smartphone::FT_MODEM_CNF{{}, 0, 11, {{3}}});
  ASSERT_EQ(SP_VELK_MODEM_Get_ModemState(kLong, &req, &cnf), VELK_SUCCESS);
  EXPECT_EQ(cnf.state, MODEM_STATE_EXCEPTION);
  const auto sent = Sent(kModem).As<smartphone::FT_MODEM_REQ>();
  EXPECT_EQ(std::tuple(sent.session, sent.type, sent.cmd.get_modem_state_req.modem_index),
            std::tuple(0u, 11, 5));

  AnswerWith(kModem, smartphone::FT_MODEM_CNF{{}, 0x100, 11, {}});
  EXPECT_EQ(SP_VELK_MODEM_Get_ModemState(kLong, &req, &cnf), VELK_FAILED);
  const MODEM_GET_EEINFO_REQ unknown{};
  MODEM_GET_EEINFO_CNF report;
  EXPECT_EQ(SP_VELK_MODEM_Get_EEInfo(kLong, &unknown, &report), VELK_INTERNAL_DB_ERROR);
}

TEST_F(OtherApLayoutTest, TakesTheTextsThatThereAre) {
  AnswerWith(kVersion, smartphone::FT_VER_INFO_V2_CNF{{}, 0, "W1", "ab12"});
  VerInfo_V2_Cnf cnf;
  ASSERT_EQ(SP_VELK_GetTargetVerInfoV2(&cnf, nullptr, nullptr), VELK_SUCCESS);
  EXPECT_STREQ(cnf.BB_CHIP, "AB12");
  EXPECT_STREQ(cnf.SW_VER, "W1");
  EXPECT_STREQ(cnf.HW_VER, "");
}

}  // namespace
