// Targets with several modems, and what the tool says of them.
#include <gtest/gtest.h>

#include "ModemVELK/Platform/Connection/control_buffer.h"
#include "VelkHandle/handle_table.h"
#include "messages/modem/codes/utility.h"
#include "simulator/phone/nvram.h"
#include "support/connected_phone.h"
#include "support/nvram_database.h"
#include "velk/modem_link.h"
#include "velk/nvram.h"
#include "velk/nvram_change.h"

namespace {

constexpr std::uint16_t kIsAlive = 8, kUtility = 14;

class ModemChoiceTest : public ConnectedPhone {
 protected:
  void SetUp() override {
    ASSERT_EQ(VELK_Init(nullptr), VELK_SUCCESS);
    capability_.number_of_md = 2;
    capability_.number_of_mdSwImg = 3;
    capability_.multi_talk = 1;
    capability_.multi_mdtype = 1;
    ASSERT_EQ(
        VELK_Init_Ex_2(
            nullptr, [](void* self) { return static_cast<ModemChoiceTest*>(self)->capability_; },
            this, [](void* self) { return static_cast<ModemChoiceTest*>(self)->switch_status_; },
            this, [](VELK_MDTYPE_Switch_Param_T, void*) { return 0; }, this),
        VELK_SUCCESS);
  }
  void TearDown() override {
    for (const unsigned modem : {0, 1}) VELK_NVRAM_Init_Ex_Mdtype(modem, 0, "", nullptr);
    ConnectedPhone::TearDown();
  }

  VELK_MD_Query_Result_T capability_{};
  int switch_status_ = 0;
};

TEST_F(ModemChoiceTest, SwitchesBetweenModems) {
  ASSERT_EQ(Connect(), VELK_SUCCESS);
  unsigned modem = 9;
  switch_status_ = 5;
  EXPECT_EQ(VELK_SwitchCurrentModem(5000, 1), VELK_FAILED) << "the tool couldn't";
  switch_status_ = 0;
  EXPECT_EQ(VELK_SwitchCurrentModem(5000, 9), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(VELK_QueryCurrentModem(&modem), VELK_SUCCESS);
  EXPECT_EQ(modem, 0u);
  for (const VELK_MODEM_SRV protocol : {VELK_MODEM_SRV_TST, VELK_MODEM_SRV_DHL}) {
    phone_.ForgetRequests();
    EXPECT_EQ(VELK_SwitchCurrentModemEx(5000, 1, protocol, VELK_MODEM_CH_NATIVE, nullptr, nullptr),
              VELK_SUCCESS);
    const unsigned told = protocol == VELK_MODEM_SRV_TST ? 1 : 0;  // only TST tells
    EXPECT_EQ(phone_.WaitForRequest(kIsAlive).modem, told);
    EXPECT_EQ(VELK_QueryCurrentModem(&modem), VELK_SUCCESS);
    EXPECT_EQ(modem, 1u);
  }
  unsigned protocol, channel;
  EXPECT_EQ(VELK_QueryConnectionInfo(&protocol, &channel), VELK_SUCCESS);
  EXPECT_EQ(protocol, unsigned{VELK_MODEM_SRV_DHL});
}

// Each has its own files, its own largest message, and its own way to give out its records.
TEST_F(ModemChoiceTest, TakesNoModemForAnother) {
  constexpr char kList[] = "Z:\\@USER\\SWCHANGE";
  const std::string lists[] = {{"\1\0\0\0\5\0\0\0", 8}, {"\1\0\0\0\x9\0\0\0", 8}};
  const auto set_list = [&](const std::string& list) {
    phone_.With([&](simulator::Phone& phone) { phone.files[kList] = list; });
  };
  const auto list = [&] {
    return phone_.With([&](simulator::Phone& phone) { return phone.files[kList]; });
  };
  const auto read = [](const char* lid) {
    const FT_NVRAM_READ_REQ req{lid, 1};
    char buffer[32];
    FT_NVRAM_4BYTES_LID_READ_CNF cnf{0, 0, 0, sizeof buffer, buffer};
    return VELK_NVRAM_4Bytes_LID_Read_Ex_r(0, 5000, &req, &cnf);
  };
  phone_.With(simulator::FillNvram);
  ASSERT_EQ(VELK_NVRAM_Init(kNvramDatabase, nullptr), VELK_SUCCESS);
  ASSERT_EQ(VELK_NVRAM_Init_Ex(1, kNvramDatabase, nullptr), VELK_SUCCESS);

  const std::pair<void (*)(simulator::Phone&), const char*> kSeconds[] = {
      {simulator::UseNvramSecurity, kAudioLid}, {simulator::UseLongNvramIds, kWideLid}};
  for (const auto& [feature, lid] : kSeconds) {
    phone_.With([](simulator::Phone& phone) { phone.nvram_key.clear(); });
    set_list(lists[0]);
    ASSERT_EQ(Connect(), VELK_SUCCESS);
    ASSERT_EQ(read(kAudioLid), VELK_SUCCESS);
    ASSERT_EQ(VELK_NVRAM_SWC_RetrieveChangeList(), VELK_SUCCESS);

    phone_.With(feature);
    // This one doesn't tell its largest message.
    phone_.On(kUtility, FT_UTILCMD_QUERY_MAX_CTRL_BUFFER_SIZE).Set("status", 1);
    set_list(lists[1]);
    ASSERT_EQ(VELK_SwitchCurrentModem(5000, 1), VELK_SUCCESS);
    EXPECT_EQ(MHA::Instance().GetHandle(0).Get<ControlBuffer>().size(), 2048u);
    EXPECT_EQ(read(lid), VELK_SUCCESS) << lid;
    EXPECT_EQ(VELK_NVRAM_SWC_UpdateChangeList(), VELK_FAILED);
    EXPECT_EQ(list(), lists[1]);
    phone_.On(kUtility, FT_UTILCMD_QUERY_MAX_CTRL_BUFFER_SIZE);

    ASSERT_EQ(VELK_SwitchCurrentModem(5000, 0), VELK_SUCCESS);
    EXPECT_EQ(VELK_NVRAM_SWC_UpdateChangeList(), VELK_SUCCESS);
    EXPECT_EQ(list(), lists[0]);
    ASSERT_EQ(VELK_DisconnectInVelkMode(), VELK_SUCCESS);
  }
}

TEST_F(ModemChoiceTest, HandsATunnelOverToEts) {
  ASSERT_EQ(Connect(0, VELK_MODEM_SRV_TST, VELK_MODEM_CH_TUNNEL), VELK_SUCCESS);
  phone_.ForgetRequests();
  VELK_ConnectModemRequest request = RequestFor(phone_);
  request.connection_kind = VELK_IO_CHANNEL_SWITCH_PROTOCOL;
  request.md_ch_type = VELK_MODEM_CH_TUNNEL;
  ASSERT_EQ(VELK_ConnectModem_r(0, &request, nullptr), VELK_SUCCESS);
  unsigned protocol, channel;
  EXPECT_EQ(VELK_QueryConnectionInfo(&protocol, &channel), VELK_SUCCESS);
  EXPECT_EQ(protocol, unsigned{VELK_MODEM_SRV_ETS});
  EXPECT_TRUE(phone_.Requests().empty());
}

TEST_F(ModemChoiceTest, RecordsWhatIsToBeUsed) {
  ASSERT_EQ(Connect(), VELK_SUCCESS);
  unsigned modem, type;
  EXPECT_EQ(VELK_SetInfo4SwitchModemType(1, 3, 0), VELK_SUCCESS);
  EXPECT_EQ(VELK_SetInfo4SwitchModemType(1, 4, 0), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(VELK_SetInfo4SwitchModemType(9, 0, 0), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(VELK_GetInfo4SwitchModemType_r(0, 0, &modem, &type), VELK_SUCCESS);
  EXPECT_EQ(modem, 1u);
  EXPECT_EQ(type, 3u);
}

TEST_F(ModemChoiceTest, ChoosesBetweenTwoConnections) {
  capability_.multi_md_capability_support = 1;
  ASSERT_EQ(Connect(), VELK_SUCCESS);
  ASSERT_EQ(VELK_DisconnectInVelkMode(), VELK_SUCCESS);
  EXPECT_EQ(VELK_SetInfo4SwitchModemType(0, 1, 0), VELK_SUCCESS);
  EXPECT_EQ(VELK_SetInfo4SwitchModemType(0, 0, 0), VELK_SUCCESS);
  ASSERT_EQ(VELK_Init(nullptr), VELK_SUCCESS);
  EXPECT_EQ(VELK_SetInfo4SwitchModemType(0, 1, 0), VELK_INVALID_ARGUMENTS) << "a new owner";
}

TEST_F(ModemChoiceTest, FindsOneModemAtAHandleThatNobodyHas) {
  unsigned modem = 9;
  EXPECT_EQ(VELK_QueryCurrentModem_r(31, &modem), VELK_SUCCESS);
  EXPECT_EQ(modem, 0u);
  EXPECT_EQ(VELK_SwitchCurrentModem_r(31, 0, 0), VELK_NOT_IMPLEMENTED);
  EXPECT_EQ(VELK_QueryCurrentModem_r(32, &modem), VELK_INVALID_HANDLE);
  EXPECT_EQ(VELK_SwitchCurrentModem_r(-1, 0, 0), VELK_INVALID_HANDLE);
}

TEST_F(ModemChoiceTest, BelievesWhatTheToolSays) {
  capability_.number_of_md = 0;
  EXPECT_EQ(Connect(), VELK_NO_MODEM);
  capability_.number_of_md = 1;
  capability_.multi_talk = 0;
  ASSERT_EQ(Connect(), VELK_SUCCESS);
  EXPECT_EQ(VELK_SwitchCurrentModem(5000, 1), VELK_NOT_IMPLEMENTED);
  // Without a callback there is one modem with one software.
  ASSERT_EQ(VELK_Init_r(0, nullptr), VELK_SUCCESS);
  ASSERT_EQ(VELK_DisconnectInVelkMode(), VELK_SUCCESS);
  ASSERT_EQ(Connect(), VELK_SUCCESS);
  EXPECT_EQ(VELK_SetInfo4SwitchModemType(0, 0, 0), VELK_INVALID_ARGUMENTS);
}

TEST_F(ModemChoiceTest, ChoosesTheTraceFormatBeforeAConnect) {
  EXPECT_EQ(VELK_SetTstMsgFormat(VELK_TST_MSG_FORMAT_3G), VELK_SUCCESS);
  ASSERT_EQ(Connect(), VELK_SUCCESS);
  EXPECT_EQ(VELK_SetTstMsgFormat(VELK_TST_MSG_FORMAT_2G), VELK_COMMUNICATION_ERROR);
  EXPECT_EQ(VELK_SetTstMsgFormat_r(40, VELK_TST_MSG_FORMAT_2G), VELK_INVALID_HANDLE);
}

}  // namespace
