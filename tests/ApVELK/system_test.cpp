// A phone's environment, storage and loggers, and the tests of its link.
#include "sp_velk/system.h"

#include <cstring>

#include "messages/ap/codes/storage.h"
#include "messages/ap/codes/system.h"
#include "sp_velk/storage.h"
#include "sp_velk/target_log.h"
#include "support/connected_smartphone.h"
#include "support/scratch_folder.h"
#include "support/sweep.h"

namespace {

constexpr std::uint16_t kPowerOff = 10, kCustomer = 121, kEmmc = 143, kEncryption = 145,
                        kSpecialTest = 157, kLogs = 171, kVariables = 177;

using ApSystemTest = ConnectedSmartphone;

TEST_F(ApSystemTest, KeepsVariables) {
  const Sweep sweep(phone_, 177, kToAp);
  SYSENV_GET_CNF value{"mine"};
  const SYSENV_GET_REQ name{"md1_ccb_cap_gear"};
  EXPECT_EQ(SP_VELK_Sysenv_Get(kLong, &name, &value), VELK_FAILED);
  EXPECT_STREQ(value.value, "mine");
  sweep({"SP_VELK_Disable_CCB_Buffer", 0}, []() { return SP_VELK_Disable_CCB_Buffer(kLong); });
  sweep({"SP_VELK_Sysenv_Get", 1}, [&]() { return SP_VELK_Sysenv_Get(kLong, &name, &value); });
  EXPECT_STREQ(value.value, "2");
  EXPECT_EQ(SP_VELK_Sysenv_Get(kLong, &name, nullptr), VELK_INVALID_ARGUMENTS);

  SYSENV_SET_REQ variable{"a\0left over", ""};
  std::memset(variable.value, 'v', 255);
  sweep({"SP_VELK_Sysenv_Set", 0}, [&]() { return SP_VELK_Sysenv_Set(kLong, &variable, nullptr); });
  EXPECT_EQ(Sent(kVariables, ap::FT_SYSENV_SET).local.substr(8),
            'a' + std::string(255, '\0') + variable.value + '\0');
  variable.value[255] = 'v';
  EXPECT_EQ(SP_VELK_Sysenv_Set(kLong, &variable, nullptr), VELK_INVALID_ARGUMENTS);
}

TEST_F(ApSystemTest, TellsOfItsBuild) {
  const Sweep sweep(phone_, 173, kToAp);
  sweep(
      {"SP_VELK_Query_APDBPath", 0},
      [](auto req, auto cnf) { return SP_VELK_Query_APDBPath(kLong, req, cnf); },
      Put<QUERY_APDBPATH_REQ>("cmd.query_apdbpath_req"),
      Get<QUERY_APDBPATH_CNF>("result.query_apdbpath_cnf"));
  BUILD_PROP_REQ_S req{"ro.build.display.id"};
  BUILD_PROP_CNF_S cnf;
  ASSERT_EQ(SP_VELK_GetTargetBuildProp(&req, &cnf), VELK_SUCCESS);
  EXPECT_STREQ(cnf.content, "SIMULATED.AP.W25.08");
  req.tag[0] = 'x';
  EXPECT_EQ(SP_VELK_GetTargetBuildProp(&req, &cnf), VELK_FAILED);
  EXPECT_STREQ(cnf.content, "");
  std::memset(req.tag, 'x', sizeof req.tag);
  EXPECT_EQ(SP_VELK_GetTargetBuildProp(&req, &cnf), VELK_INVALID_ARGUMENTS);
}

TEST_F(ApSystemTest, WantsJustItsBytesEchoed) {
  for (const unsigned size : {0, 1, 57344})
    EXPECT_EQ(SP_VELK_SpecialTest_HugeData(kLong, size), VELK_SUCCESS) << size;
  EXPECT_EQ(SP_VELK_SpecialTest_HugeData(kLong, 57345), VELK_FAILED);
  On(kSpecialTest).CutPeer(8 + 99).Then().Do([](auto&, auto& answer) {
    answer.message.peer.back() ^= 1;
  });
  EXPECT_EQ(SP_VELK_SpecialTest_HugeData(kLong, 100), VELK_FAILED) << "shorter";
  EXPECT_EQ(SP_VELK_SpecialTest_HugeData(kLong, 100), VELK_FAILED) << "changed";

  EXPECT_EQ(SP_VELK_SpecialTest_RawData_r(99, 0, 0, "abc", 3), VELK_FAILED);
  EXPECT_EQ(SP_VELK_SpecialTest_RawData(0, 0, nullptr, 3), VELK_FAILED);
  EXPECT_EQ(SP_VELK_SpecialTest_RawData(0, 0, "abc", 3), VELK_SUCCESS);
  EXPECT_EQ(SP_VELK_WaitForTargetReady(kLong, 1), VELK_SUCCESS);
  EXPECT_EQ(phone_.Rubbish(), 3);
}

TEST_F(ApSystemTest, HandsDataToTheMakersHandler) {
  const std::vector<uint8_t> in(60001, 'i');
  std::vector<uint8_t> out(60001);
  uint8_t byte = 9;
  int32_t length = 9;
  const auto call = [&](int size) {
    return SP_VELK_Customer_Func(kLong, in.data(), size, -7, 'b', &byte, out.data(), &length);
  };
  On(kCustomer).Peer(std::string(60010, 'o')).Set("result.m_u1Dummy", 'c').Then().Set("status", 1);
  for (const int size : {0, -1, 60001}) EXPECT_EQ(call(size), VELK_INVALID_ARGUMENTS);
  ASSERT_EQ(call(60000), VELK_SUCCESS);
  EXPECT_EQ(Sent(kCustomer, -7).Get("cmd.m_u1Dummy"), 'b');
  EXPECT_TRUE(Sent(kCustomer).Payload() == std::string(60000, 'i'));
  EXPECT_EQ(std::tuple(byte, length, out[59999], out[60000]), std::tuple('c', 60000, 'o', 0));
  EXPECT_EQ(call(1), VELK_FAILED);
  EXPECT_EQ(std::tuple(byte, length), std::tuple(0, 0));

  EXPECT_EQ(SP_VELK_CTI_SetPacketCallback(nullptr, nullptr), VELK_SUCCESS);
  EXPECT_EQ(SP_VELK_CTI_SetPacketCallback_r(99, nullptr, nullptr), VELK_INVALID_HANDLE);
  EXPECT_EQ(SP_VELK_CTI_SendPacketCmd(in.data(), 1500), VELK_SUCCESS);
  SP_VELK_DisconnectInVelkMode();
  EXPECT_EQ(SP_VELK_CTI_SendPacketCmd(in.data(), 1500), VELK_COMMUNICATION_ERROR);
}

TEST_F(ApSystemTest, RebootsOnlyAfterAWipeThatWorked) {
  struct Case {
    VELK_RESULT (*order)(unsigned, uint8_t*);
    std::uint32_t code;
    int status;
    bool reboots;
  };
  for (const Case& test : {Case{SP_VELK_ClearValueEx, 0, 1, false},
                           {SP_VELK_ClearValue_WithoutTCardEx, 2, 1, false},
                           {SP_VELK_EMMC_FormatTCard, 1, 1, false},
                           {SP_VELK_ClearValue, 0, 0, false},
                           {SP_VELK_ClearValue, 0, 1, true},
                           {SP_VELK_ClearValue_WithoutTCard, 2, 1, true}}) {
    phone_.ForgetRequests();
    On(kEmmc).Set("result.clear_cnf.status", test.status);
    uint8_t status = 9;
    EXPECT_EQ(test.order(kLong, &status), VELK_SUCCESS);
    EXPECT_EQ(status, test.status);
    EXPECT_EQ(Sent(kEmmc, test.code).local[8], '0');
    if (test.reboots) {
      EXPECT_EQ(Sent(kPowerOff).Get("dummy"), 2);
      ASSERT_EQ(Connect(phone_), VELK_SUCCESS);
    } else {
      EXPECT_EQ(phone_.Requests().size(), 1);
    }
  }
}

TEST_F(ApSystemTest, AsksAboutTheEncryption) {
  const Sweep sweep(phone_, 145, kToAp);
  uint8_t byte = 0;
  sweep({"SP_VELK_ENCRYPTED_Support", 0},
        [&]() { return SP_VELK_ENCRYPTED_Support(kLong, &byte); });
  EXPECT_EQ(std::tuple(byte, Sent(kEncryption, ap::FT_CRYPTFS_OP_QUERYSUPPORT).local[8]),
            std::tuple(1, '0'));
  const uint8_t config = 42;
  sweep({"SP_VELK_ENCRYPTED_SetConfig", 2, kNoSupportRow},
        [&]() { return SP_VELK_ENCRYPTED_SetConfig(kLong, &config, &byte); });
  sweep({"SP_VELK_ENCRYPTED_GetConfig", 3, kNoSupportRow},
        [&]() { return SP_VELK_ENCRYPTED_GetConfig(kLong, &byte); });
  EXPECT_EQ(std::tuple(byte, Sent(kEncryption, ap::FT_CRYPTFS_OP_GET_CFG).local[8]),
            std::tuple(42, '0'));

  for (const auto& [length, matches] : {std::pair{16, 1}, {15, 0}, {-1, 0}, {32, 0}}) {
    const ENCRYPTED_PASSWORD password{"default_password", length};
    sweep({"SP_VELK_ENCRYPTED_VertifyPwd", 1, kNoSupportRow},
          [&]() { return SP_VELK_ENCRYPTED_VertifyPwd(kLong, &password, &byte); });
    EXPECT_EQ(byte, matches) << length;
    EXPECT_EQ(Sent(kEncryption, ap::FT_CRYPTFS_OP_VERITIFY).Get("cmd.vertifyt_req.pwd[15]"),
              length > 15 ? 'd' : 0);
  }
  const ENCRYPTED_PASSWORD too_long{{}, 33};
  EXPECT_EQ(SP_VELK_ENCRYPTED_VertifyPwd(kLong, &too_long, &byte), VELK_INVALID_ARGUMENTS);
}

TEST_F(ApSystemTest, SteersTheLoggers) {
  const Sweep sweep(phone_, 171, kToAp);
  sweep(
      {"SP_VELK_Mdlogger_Switch_Mode", 0},
      [](auto req) { return SP_VELK_Mdlogger_Switch_Mode(kLong, req, nullptr); },
      Put<TARGETLOG_SWITCH_REQ>("cmd.mdlogger_ctrl_req"));
  sweep(
      {"SP_VELK_Mdlogger_Query_status", 1},
      [](auto cnf) { return SP_VELK_Mdlogger_Query_status(kLong, cnf); },
      Get<TARGETLOG_STATUS_CNF>("result.mdlogger_status_cnf"));
  sweep(
      {"SP_VELK_Mdlogger_Query_NormalLog_Path", 2},
      [](auto cnf) { return SP_VELK_Mdlogger_Query_NormalLog_Path(kLong, cnf); },
      Get<TARGETLOG_PATH_CNF>("result.mdlogger_logpath_cnf"));
  sweep(
      {"SP_VELK_Mdlogger_Query_EELog_Path", 3},
      [](auto cnf) { return SP_VELK_Mdlogger_Query_EELog_Path(kLong, cnf); },
      Get<TARGETLOG_PATH_CNF>("result.mdlogger_logpath_cnf"));
  sweep(
      {"SP_VELK_Mobilelog_Switch_Mode", 4},
      [](auto req) { return SP_VELK_Mobilelog_Switch_Mode(kLong, req, nullptr); },
      Put<TARGETLOG_SWITCH_REQ>("cmd.mobilelog_ctrl_req"));
  sweep(
      {"SP_VELK_Mobilelog_Query_Log_Path", 5},
      [](auto cnf) { return SP_VELK_Mobilelog_Query_Log_Path(kLong, cnf); },
      Get<TARGETLOG_PATH_CNF>("result.mobilelog_logpath_cnf"));
  EXPECT_EQ(
      Sent(kLogs, ap::FT_MOBILELOG_OP_QUERY_LOG_PATH).Get("cmd.mobilelog_logpath_req.reserved"),
      48);
  sweep(
      {"SP_VELK_Pull_Log", 6}, [](auto req) { return SP_VELK_Pull_Log(kLong, req, nullptr); },
      Put<TARGETLOG_PULL_REQ>("cmd.targetlog_pull_req"));
  sweep(
      {"SP_VELK_Query_Log_Pulling_Status", 7},
      [](auto req, auto cnf) { return SP_VELK_Query_Log_Pulling_Status(kLong, req, cnf); },
      Put<TARGETLOG_TYPE_REQ>("cmd.targetlog_pulling_status_req"),
      Get<TARGETLOG_STATUS_CNF>("result.targetlog_pulling_status_cnf"));
  sweep(
      {"SP_VELK_Set_Mdlogger_Filter", 8},
      [](auto req) { return SP_VELK_Set_Mdlogger_Filter(kLong, req, nullptr); },
      Put<TARGETLOG_TYPE_REQ>("cmd.mdlogger_setfilter_req"));
  sweep(
      {"SP_VELK_Connsyslog_Switch_Mode", 9},
      [](auto req) { return SP_VELK_Connsyslog_Switch_Mode(kLong, req, nullptr); },
      Put<TARGETLOG_SWITCH_REQ>("cmd.connsyslog_ctrl_req"));
  sweep(
      {"SP_VELK_SET_CONNSYSLog_Level", 10},
      [](auto req) { return SP_VELK_SET_CONNSYSLog_Level(kLong, req, nullptr); },
      Put<CONNSYSLOG_LEVEL_REQ>("cmd.connsyslog_set_level_req"));
  sweep(
      {"SP_VELK_GPSlog_Switch_Mode", 11},
      [](auto req) { return SP_VELK_GPSlog_Switch_Mode(kLong, req, nullptr); },
      Put<TARGETLOG_SWITCH_REQ>("cmd.gpslog_ctrl_req"));
}

TEST_F(ApSystemTest, SetsTheClock) {
  const Sweep sweep(phone_, 179, kToAp);
  int unused;
  sweep(
      {"SP_VELK_Set_TargetClock", 0},
      [&](auto req) { return SP_VELK_Set_TargetClock(kLong, req, &unused); },
      Put<SET_TARGET_CLOCK_REQ>("cmd.set_clock_req"));
}

TEST_F(ApSystemTest, SendsAFilterFileBeforeTheOrderToUseIt) {
  const ScratchFolder folder;
  const std::string file = folder.Write("filter", "rules");
  const TARGETLOG_TYPE_REQ built_in{0}, from_file{1};
  phone_.ForgetRequests();
  EXPECT_EQ(SP_VELK_Set_Mdlogger_Filter(kLong, &from_file, (folder / "none").c_str()), 141);
  EXPECT_EQ(SP_VELK_Set_Mdlogger_Filter(kLong, &built_in, file.c_str()), VELK_SUCCESS);
  EXPECT_EQ(phone_.Requests().size(), 1);
  EXPECT_EQ(SP_VELK_Set_Mdlogger_Filter(kLong, &from_file, file.c_str()), VELK_SUCCESS);
  EXPECT_EQ(phone_.Requests().back().Id(), kLogs);
  EXPECT_EQ(phone_.With([](auto& phone) { return phone.ap.files["/data/mdlog/mdfilter.bin"]; }),
            "rules");
}

}  // namespace
