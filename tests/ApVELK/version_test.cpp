// Who the phone is, and what it can do.
#include "sp_velk/version.h"

#include <functional>

#include "ApVELK/Platform/ap_versions.h"
#include "VelkHandle/handle_table.h"
#include "messages/ap/codes/message_ids.h"
#include "messages/modem/codes/message_ids.h"
#include "messages/modem/codes/utility.h"
#include "sp_velk/files.h"
#include "sp_velk/keys.h"
#include "sp_velk/storage.h"
#include "support/connected_smartphone.h"
#include "support/scratch_folder.h"
#include "support/sweep.h"

namespace {

using enum ap_id::ApMessage;

using ApVersionTest = ConnectedSmartphone;

template <class Record>
void Keep(const Record* cnf, std::int16_t /*token*/, void* kept) {
  *static_cast<Record*>(kept) = *cnf;
}

template <class Record>
void GoodWithoutLowerCase(Record& record) {
  record.status = 0;
  for (char& letter : record.BB_CHIP) letter &= ~0x20;
}

VELK_RESULT IsSupported(const char* function) {
  return SP_VELK_QueryIfFunctionSupportedByTarget(10000, function);
}

TEST_F(ApVersionTest, CarriesEveryText) {
  Sweep(phone_, 51, kToAp)(
      {"SP_VELK_GetTargetVerInfo"},
      [](auto cnf) { return SP_VELK_GetTargetVerInfo(Keep, nullptr, cnf); },
      Get<VerInfo_Cnf>().With(GoodWithoutLowerCase).Without("SW_FLAVOR"));
  Sweep(phone_, 133, kToAp)(
      {"SP_VELK_GetTargetVerInfoV2"},
      [](auto cnf) { return SP_VELK_GetTargetVerInfoV2(cnf, nullptr, nullptr); },
      Get<VerInfo_V2_Cnf>().With(GoodWithoutLowerCase));
  Sweep(phone_, 185, kToAp)(
      {"SP_VELK_GetTargetVerInfoV2_Ex"},
      [](auto cnf) { return SP_VELK_GetTargetVerInfoV2_Ex(cnf, nullptr, nullptr); },
      Get<VerInfo_V2_Ex_Cnf>().With(GoodWithoutLowerCase));
  std::int16_t token;
  const simulator::Message sent = Sweep(phone_, 159, kToAp)(
      {"SP_VELK_GetTargetChipInfo"},
      [&](auto cnf) { return SP_VELK_GetTargetChipInfo(Keep, &token, cnf); },
      Get<ChipInfo_Cnf>().With([](ChipInfo_Cnf& cnf) { cnf.status = 0; }));
  EXPECT_EQ(sent.Token(), token);
}

TEST_F(ApVersionTest, RemembersTheVersionsUntilThePhoneGoes) {
  VELK_HANDLE& handle = MHA::Instance().GetHandle(0);
  ASSERT_EQ(SP_VELK_GetTargetVerInfo(cb_target_ver_to_handle, nullptr, &handle), VELK_SUCCESS);
  const ApVersions::Texts texts = handle.Get<ApVersions>().Get();
  EXPECT_EQ(texts.m_Chip + ' ' + texts.m_Chip_Ver + ' ' + texts.m_AP_SW_Ver + ' ' + texts.hardware,
            "SIM800 SIM800AP SIMULATED.AP.W25.08 SIMULATED_HW_1");
  SP_VELK_DisconnectInVelkMode();
  EXPECT_EQ(handle.Get<ApVersions>().Get().m_Chip, "");
}

TEST_F(ApVersionTest, FailsWithoutAGoodAnswer) {
  VerInfo_V2_Cnf cnf{};
  On(FT_VER_INFO_V2_CNF).Set("status", 1);
  EXPECT_EQ(SP_VELK_GetTargetVerInfoV2(&cnf, nullptr, nullptr), VELK_FAILED);
  EXPECT_STREQ(cnf.SW_VER, "");
  EXPECT_EQ(SP_VELK_GetTargetVerInfoV2(nullptr, nullptr, nullptr), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(SP_VELK_GetTargetVerInfo(nullptr, nullptr, nullptr), VELK_FAILED);
  ChipInfo_Cnf chip;
  On(FT_CHIP_INFO_CNF).Silent();
  EXPECT_EQ(SP_VELK_GetTargetChipInfo(Keep, nullptr, &chip), VELK_FAILED);
  VerInfo_V2_Ex_Cnf longer;
  phone_.With([](simulator::Phone& phone) { phone.ap.unknown_requests = {FT_VER_INFO_V2_Ex_REQ}; });
  EXPECT_EQ(SP_VELK_GetTargetVerInfoV2_Ex(&longer, nullptr, nullptr), VELK_NOT_IMPLEMENTED);
}

TEST_F(ApVersionTest, ComparesTheRequiredVersionWithItsOwn) {
  std::uint32_t version;
  ASSERT_EQ(SP_VELK_GetTargetRequiredVelkVer(&version), VELK_SUCCESS);
  const std::uint32_t later_build = version + 1;
  On(FT_CHECK_VELK_VER_CNF).Set("velk_ver_required_by_target", later_build);
  EXPECT_EQ(SP_VELK_GetTargetRequiredVelkVer(&version), VELK_REQUIRED_VERSION_MISMATCH);
  EXPECT_EQ(version, later_build);
}

TEST_F(ApVersionTest, AsksThePhoneWhatItSupports) {
  const struct {
    const char* function;
    int request, code;
  } kCases[] = {{"SP_VELK_Unmount_Data", 143, 3},
                {"SP_VELK_Unmount_Data_r", 143, 3},
                {"SP_VELK_Mdlogger_Query_Status_r", 171, 1},  // spelled otherwise without a handle
                {"SP_VELK_DisconnectWithTarget_Ex_r", 10, 3},
                {"SP_VELK_Disconnection_r", 181, 0}};
  for (const auto& c : kCases) {
    phone_.ForgetRequests();
    EXPECT_EQ(IsSupported(c.function), VELK_SUCCESS) << c.function;
    const auto question = Sent(FT_UTILITY_COMMAND_REQ, FT_UTILCMD_CHECK_IF_FUNC_EXIST);
    EXPECT_EQ(question.Get("cmd.CheckIfFuncExist.query_ft_msg_id"), c.request);
    EXPECT_EQ(question.Get("cmd.CheckIfFuncExist.query_op_code"), c.code);
  }
  for (const char* name : {"SP_VELK_Disconnection", "SP_VELK_Init", "VELK_ERf_Rssi", ""}) {
    EXPECT_EQ(IsSupported(name), VELK_INVALID_ARGUMENTS) << name;
  }
  EXPECT_EQ(IsSupported(nullptr), VELK_INVALID_ARGUMENTS);
}

TEST_F(ApVersionTest, KnowsTheRequestsOfTransfers) {
  const ScratchFolder folder;
  const std::string file = folder.Write("file", "abc");
  std::uint8_t status;
  Sweep(phone_, 143, kToAp)({"SP_VELK_Unmount_Data", 3},
                            [&] { return SP_VELK_Unmount_Data(kLong, &status); });
  const Sweep files(phone_, 163, kToAp);
  files({"SP_VELK_File_Operation_SendFile", 2},
        [&] { return SP_VELK_File_Operation_SendFile(kLong, file.c_str(), "/data/f"); });
  files({"SP_VELK_File_Operation_ReceiveFile", 3},
        [&] { return SP_VELK_File_Operation_ReceiveFile(kLong, "/data/f", file.c_str()); });
  Sweep(phone_, 175, kToAp)({"SP_VELK_AttestationKey_Install_Set"}, [&] {
    return SP_VELK_AttestationKey_Install_Set(kLong, file.c_str(), nullptr);
  });
}

TEST_F(ApVersionTest, AnswersForOlderChipsItself) {
  const struct {
    const char* chip;
    int encryption, modem_info;
  } kCases[] = {{"QX2570", 31, 31},
                {"QX2610", 31, 31},
                {"qx2630", 0, 31},
                {"QX2640B", 0, 31},
                {"QX2670", 0, 0}};
  for (const auto& c : kCases) {
    SCOPED_TRACE(c.chip);
    phone_.With([&](simulator::Phone& phone) { phone.ap.chip = c.chip; });
    VerInfo_V2_Cnf cnf;
    ASSERT_EQ(SP_VELK_GetTargetVerInfoV2(&cnf, nullptr, nullptr), VELK_SUCCESS);
    phone_.ForgetRequests();
    EXPECT_EQ(IsSupported("SP_VELK_ENCRYPTED_VertifyPwd_r"), c.encryption);
    EXPECT_EQ(IsSupported("SP_VELK_MODEM_Query_Info"), c.modem_info);
    EXPECT_EQ(IsSupported("SP_VELK_Unmount_Data"), VELK_NOT_IMPLEMENTED);
    EXPECT_TRUE(phone_.Requests().empty());
  }
}

TEST_F(ApVersionTest, AsksTheNextPhoneAnew) {
  const VELK_COMPORT_INFO port{0, phone_.Device().c_str(), {}};
  const std::function<void()> changes[] = {
      [&] {
        SP_VELK_DisconnectInVelkMode();
        EXPECT_EQ(Connect(phone_), VELK_SUCCESS);
      },
      [&] {  // nobody said goodbye
        phone_.HangUp();
        phone_.ComeBack();
        EXPECT_EQ(SP_VELK_COMM_Start_Ex_r(0, &port, VELK_NO_FLOWCTRL), VELK_SUCCESS);
      },
      [&] {  // and only the next one's modem is connected
        phone_.HangUp();
        phone_.ComeBack();
        EXPECT_EQ(ConnectModem(port), VELK_SUCCESS);
      },
      [&] {  // its modem never answered
        phone_.On(modem_id::FT_IS_ALIVE_CNF).Silent();
        EXPECT_EQ(ConnectModem(port, VELK_MODEM_CH_TUNNEL, nullptr, 0), VELK_BOOT_TIMEOUT);
      },
  };
  for (const auto& change : changes) {
    VerInfo_V2_Cnf cnf;
    phone_.With([](simulator::Phone& phone) { phone.ap.chip = "QX2570"; });
    ASSERT_EQ(SP_VELK_GetTargetVerInfoV2(&cnf, nullptr, nullptr), VELK_SUCCESS);
    change();
    phone_.With([](simulator::Phone& phone) { phone.ap.chip = "SIM800AP"; });
    VerInfo_V2_Ex_Cnf longer;
    EXPECT_EQ(SP_VELK_GetTargetVerInfoV2_Ex(&longer, nullptr, nullptr), VELK_SUCCESS)
        << &change - changes;
  }
}

}  // namespace
