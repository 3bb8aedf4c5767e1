// VELK_UnitTest.
#include <algorithm>
#include <filesystem>

#include "System/file.h"
#include "sp_velk/nvram_database.h"
#include "support/connected_phone.h"
#include "support/connected_smartphone.h"
#include "support/scratch_folder.h"
#include "velk/self_test.h"

namespace {

using Lines = std::vector<std::string>;

// Runs tests in a current folder of its own.
class Tool {
 public:
  Tool() { std::filesystem::current_path(folder.path()); }
  ~Tool() { std::filesystem::current_path(before_); }

  bool Run(const std::vector<uint32_t>& ids) {
    printed.clear();
    const auto keep = [](const char* text, void* lines) {
      static_cast<Lines*>(lines)->push_back(text);
    };
    return VELK_UnitTest(ids.data(), static_cast<int>(ids.size()), keep, &printed);
  }

  const ScratchFolder folder;
  Lines printed;

 private:
  const std::filesystem::path before_ = std::filesystem::current_path();
};

TEST(ModemSelfTests, AreListedAndNeedATarget) {
  const VELK_TestCase* table;
  int count;
  ASSERT_EQ(VELK_QueryTestCase(&table, &count), &count);
  ASSERT_EQ(count, 14);
  EXPECT_STREQ(table[0].description, "sim_hw_test");
  EXPECT_STREQ(table[13].description, "[Gen98] Verify Index Query");
  EXPECT_TRUE(std::ranges::is_sorted(table, table + count, {}, &VELK_TestCase::id));
  EXPECT_EQ(VELK_QueryTestCase(nullptr, nullptr), nullptr);

  const Tool tool;
  for (int i = 0; i < count; ++i) EXPECT_FALSE(VELK_UnitTest(&table[i].id, 1, nullptr, nullptr));
  EXPECT_TRUE(VELK_UnitTest(nullptr, 0, nullptr, nullptr));
  EXPECT_FALSE(VELK_UnitTest(nullptr, 1, nullptr, nullptr));
}

using ModemSelfTest = ConnectedPhone;

TEST_F(ModemSelfTest, PassesWithItsSettings) {
  Tool tool;
  tool.folder.Write("VELK_UnitTest.ini",
                    "[URF TEST]\nset_nvram=256\nset_band=8\nset_uarfcn=2712\nset_offset=-3\n");
  EXPECT_TRUE(tool.Run({1324, 1325, 1326, 1327, 1328, 10006})) << tool.printed.back();
  const simulator::Message set = phone_.WaitForRequest(modem_id::FT_URF_TEST_REQ);
  EXPECT_EQ(set.Get("param.setTxPowerOffsetv5.updatenvram"), 1);
  EXPECT_EQ(set.Get("param.setTxPowerOffsetv5.ul_uarfcn"), 2712);
  EXPECT_EQ(set.Get("param.setTxPowerOffsetv5.offset"), -3);

  EXPECT_TRUE(tool.Run({23218}));
  EXPECT_EQ(tool.printed,
            (Lines{"Test ID 23218: Start", "Init Done", "0", "5 Done", "10 Done", "13 Done",
                   "17 Done", "Count Done", "Return to UT", "0", "Pass", "Test ID 23218: success"}));
}

TEST_F(ModemSelfTest, SkipsUnknownIdsAndStopsAtAFailure) {
  Tool tool;
  phone_.With([](simulator::Phone& phone) {
    phone.unknown_requests.insert(modem_id::FT_MISC_REQ);
  });
  EXPECT_FALSE(tool.Run({99, 1324, 1326}));
  EXPECT_EQ(tool.printed,
            (Lines{"Test ID 99: not found, Skip this.", "Test ID 1324: Start",
                   "sim_hw_test: Target not Support this Function", "Test ID 1324: failed"}));
}

class ChannelSelfTest : public ConnectedPhone, public testing::WithParamInterface<VELK_MODEM_SRV> {
  void SetUp() override { ASSERT_EQ(VELK_Init(nullptr), VELK_SUCCESS); }
};
INSTANTIATE_TEST_SUITE_P(, ChannelSelfTest,
                         testing::Values(VELK_MODEM_SRV_TST, VELK_MODEM_SRV_DHL,
                                         VELK_MODEM_SRV_MIPC));

TEST_P(ChannelSelfTest, PassesUnlessAByteChanges) {
  ASSERT_EQ(Connect(0, GetParam()), VELK_SUCCESS);
  Tool tool;
  phone_.ForgetRequests();
  EXPECT_TRUE(tool.Run({3000, 3001})) << tool.printed[1];
  EXPECT_EQ(phone_.Requests().size(), 635 + 500);

  phone_.On(modem_id::FT_CUSTOMER_REQ).Do([](const auto& request, auto& answer) {
    std::string data(request.Payload());
    if (data.size() > 100) data.back() ^= 1;
    answer.message.SetPayload(data);
  });
  EXPECT_FALSE(tool.Run({3000}));
  EXPECT_EQ(tool.printed[1], "velk_connection_channel_stress_test failed in data_len_in 101!");
  EXPECT_FALSE(tool.Run({3001}));
}

class NvramSelfTestThreads : public ConnectedSmartphone {
 protected:
  void SetUp() override {
    phone_.With([](simulator::Phone& phone) {
      phone.ap.files["/vendor/etc/apdb/APDB_A.check"] = "no database";
      phone.ap.files["/vendor/etc/apdb/APDB_B_ENUM"] = "no database";
      phone.ap.files["/vendor/etc/apdb/APDB_C"] = R"(<?xml version="1.0"?><DB version="1.0">
          <NVRAM_LIDs><NVRAM_LID name="AP_CFG_RDEB_FILE_BT_ADDR_LID" id="9" version="1"
              record_count="1" type_name="address" is_struct="true"/></NVRAM_LIDs>
          <Structs><Struct name="address" size="110">
              <Field name="first" offset="0" size="1" type="unsigned char"/></Struct></Structs></DB>)";
    });
    ConnectedSmartphone::SetUp();
  }
  void TearDown() override {
    SP_VELK_NVRAM_Init("", nullptr);
    ConnectedSmartphone::TearDown();
  }

  Tool tool_;
};

TEST_F(NvramSelfTestThreads, PassesAndLeavesTheUsersFilesAlone) {
  tool_.folder.Write("APDB_C", "mine");
  ASSERT_TRUE(tool_.Run({10001}));
  EXPECT_FALSE(tool_.Run({10002}));  // the phone has no such record yet
  EXPECT_TRUE(tool_.Run({10003, 10002, 10004})) << tool_.printed.back();
  phone_.With([](simulator::Phone& phone) { phone.ap.nvram.clear(); });
  EXPECT_TRUE(tool_.Run({10005}));
  EXPECT_EQ(phone_.With([](simulator::Phone& phone) { return phone.ap.nvram[{9, 1}]; }),
            std::string(12, '2') + std::string(98, '\0'));
  EXPECT_EQ(sys::ListFolder(".").size(), 1);
  EXPECT_EQ(sys::ReadWholeFile("APDB_C"), "mine");

  ASSERT_TRUE(tool_.Run({10004}));
  phone_.With([](simulator::Phone& phone) { phone.ap.nvram_is_locked = true; });
  EXPECT_FALSE(tool_.Run({10003}));
  phone_.HangUp();
  EXPECT_FALSE(tool_.Run({10005}));
  EXPECT_TRUE(sys::FileExists("NVRAM.map") && sys::FileExists("NVRAM.bat"));
}

TEST_F(NvramSelfTestThreads, SurvivesALateAnswer) {
  ASSERT_TRUE(tool_.Run({10001, 10003}));
  phone_.Hold();
  EXPECT_FALSE(tool_.Run({10002}));
  phone_.Release();
  EXPECT_TRUE(tool_.Run({10002}));
}

}  // namespace
