// What a modem says of itself, and what becomes of answers that are late or wrong.
#include <gtest/gtest.h>

#include <fstream>
#include <future>
#include <iterator>
#include <string>

#include "messages/modem/codes/message_ids.h"
#include "support/connected_phone.h"
#include "support/scratch_folder.h"
#include "velk/log.h"

namespace {

using enum modem_id::ModemMessage;

constexpr int kLong = 10000;

using VersionTest = ConnectedPhone;

TEST_F(VersionTest, TellsAFlavorOnlyWhenItIsWhole) {
  for (const auto& [length, flavor] : {std::pair(460, "DEFAULT"), {459, ""}, {396, ""}}) {
    phone_.On(FT_VER_INFO_CNF).CutMessage(length);
    VerInfo_Cnf version;
    ASSERT_EQ(VELK_GetTargetVerInfoEx2(kLong, &version), VELK_SUCCESS);
    EXPECT_STREQ(version.MELODY_VER, "MELODY_1");
    EXPECT_STREQ(version.SW_FLAVOR, flavor) << length;
  }
}

TEST_F(VersionTest, CallsBackBeforeItReturns) {
  std::string told;
  const auto callback = [](const VerInfo_Cnf* cnf, std::int16_t token, void* kept) {
    *static_cast<std::string*>(kept) = cnf->BB_CHIP + std::to_string(token);
  };
  std::int16_t token = -1;
  ASSERT_EQ(VELK_GetTargetVerInfo(callback, &token, &told), VELK_SUCCESS);
  EXPECT_EQ(told, "SIMULATED" + std::to_string(token));
  EXPECT_EQ(VELK_GetTargetVerInfo(nullptr, &token, nullptr), VELK_INVALID_ARGUMENTS);
}

TEST_F(VersionTest, KeepsEachTextInItsPlace) {
  phone_.With([](simulator::Phone& phone) {
    phone.software_version = std::string(300, 's');
    phone.hardware_version = "hardware";
  });
  ModemVerInfo_cnf texts;
  ASSERT_EQ(VELK_GetModemVersionInfo_r(0, kLong, &texts), VELK_SUCCESS);
  EXPECT_EQ(texts.text[3], std::string(255, 's'));
  EXPECT_STREQ(texts.text[4], "hardware");
  EXPECT_EQ(VELK_GetModemVersionInfo_r(0, kLong, nullptr), VELK_SUCCESS);
  phone_.On(FT_VER_INFO_V2_CNF).CutPeer(100).Then().CutPeer(0);
  for (const char* damage : {"cut", "missing"}) {
    EXPECT_EQ(VELK_GetModemVersionInfo_r(0, kLong, &texts), VELK_FAILED) << damage;
    EXPECT_STREQ(texts.text[3], "");
  }
}

TEST_F(VersionTest, WarnsOfAnOldRelease) {
  const std::pair<std::string, bool> kReleases[] = {
      {"X.WR8.1", true},  {"X.WR9.1", false},   {"X.LR9.1", true}, {"X.LR11.1", true},
      {"X.LR12.1", true}, {"X.LR12A.1", false}, {"X.LR12A", true}, {"NR15.LR9.1", false},
  };
  const ScratchFolder folder;
  const std::string path = folder / "trace.log";
  ASSERT_EQ(VELK_DebugOn_With_FilePath(path.c_str()), VELK_SUCCESS);
  for (const auto& release : kReleases) {
    phone_.With([&](simulator::Phone& phone) { phone.software_version = release.first; });
    EXPECT_EQ(VELK_GetTargetVerInfoEx(nullptr), VELK_SUCCESS);
  }
  VELK_DebugOff();
  std::ifstream file(path);
  const std::string trace(std::istreambuf_iterator<char>(file), {});
  for (const auto& [release, is_old] : kReleases) {
    EXPECT_EQ(trace.find("modem connected: " + release + " ") != trace.npos, is_old) << release;
  }
}

TEST_F(VersionTest, ComplainsOfABadSignatureButNotOfALateSignOfLife) {
  static std::promise<VELK_CNF_ERR_CODE> complaint;
  complaint = {};
  ASSERT_EQ(VELK_Init_r(0, [](VELK_CNF_ERR_CODE code) { complaint.set_value(code); }),
            VELK_SUCCESS);
  phone_.On(FT_IS_ALIVE_CNF).WithToken(30000).Also();
  EXPECT_EQ(VELK_WaitForTargetReady(kLong, 1), VELK_SUCCESS);
  EXPECT_EQ(VELK_WaitForTargetReady(kLong, 0), VELK_TIMEOUT);

  phone_.On(FT_DB_SIG_CNF).Set("m_db_signature_len", 64).Also().Set("m_db_signature_len", 2);
  DBSignatureInfo_cnf signature;
  ASSERT_EQ(VELK_GetDBSignatureInfo_r(0, kLong, &signature), VELK_SUCCESS);
  EXPECT_EQ(signature.m_db_signature_len, 2u);
  EXPECT_EQ(complaint.get_future().get(), VELK_CNF_CB_PARAM_INVALID);
}

}  // namespace
