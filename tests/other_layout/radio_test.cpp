// Commands by path against a target that brings its own database. It is a program of its own, since
// a process reads the data folder once.
#include <gtest/gtest.h>

#include "Utilities/DataLibraryWrapper/data_folder.h"
#include "other_layout/messages.h"
#include "support/connected_phone.h"
#include "support/record_values.h"
#include "velk/rf_lte.h"
#include "velk/rf_mmrf.h"

namespace {

constexpr std::uint32_t kLong = 10000;  // ms

class OtherLayoutTest : public ConnectedPhone {
 protected:
  OtherLayoutTest() { DataFolder() = DATA_FOLDER; }

  template <class Confirm>
  void AnswerWith(std::uint16_t id, Confirm confirm, const std::string& payload = "") {
    phone_.On(id, confirm.type).Do([=](auto&, simulator::Answer& answer) {
      answer.message.local.resize(sizeof confirm.header);
      answer.message.local += BytesOf(confirm).substr(sizeof confirm.header);
      answer.message.SetPayload(payload);
    });
  }
};

TEST_F(OtherLayoutTest, LteLeavesOutWhatTheTargetLacks) {
  const target::FT_ERF_TEST_CNF done{{}, 17, 0, {1}};
  target::ERfTestResultRSSI told{{-480, -500, 7}, {3, 4}, {300, 40000}, 2};
  AnswerWith(92, done, BytesOf(told));
  ERfTestCmdRSSI cmd{200, 7, 2, {300, 40000}, 5, -100, -3000};
  ERfTestResultRSSI result;
  ASSERT_EQ(VELK_ERf_Rssi(&cmd, kLong, &result), VELK_SUCCESS);
  const auto sent = phone_.WaitForRequest(91, 17).As<target::FT_ERF_TEST_REQ>().param.rssiRxParam;
  EXPECT_EQ(std::tuple(std::uint8_t(sent.duplexMode), sent.band, sent.num_freq, sent.dl_freq[1],
                       sent.gain1, sent.gain2),
            std::tuple(200, 7, 2, 40000u, -100, -3000));
  const ERfTestResultRSSI wanted{2, {300, std::int16_t(40000)}, {-480, -500}, {3, 4}, {}, {}};
  EXPECT_EQ(Numbers(result), Numbers(wanted));

  told.rssi[1] = -40000;
  AnswerWith(92, done, BytesOf(told));
  EXPECT_EQ(VELK_ERf_Rssi(&cmd, kLong, &result), VELK_FAILED) << "not a level of 0";
  cmd.gain1 = -200;
  EXPECT_EQ(VELK_ERf_Rssi(&cmd, kLong, &result), VELK_INTERNAL_DB_ERROR);
}

TEST_F(OtherLayoutTest, MultiModeWantsEveryMember) {
  const MMRfTestResultGetAfcSettingV2 setting{4000, -5, 200, -9};
  ASSERT_EQ(VELK_MMRf_SetAfcSettingV2(kLong, &setting), VELK_SUCCESS);
  const auto sent =
      phone_.WaitForRequest(95, 76).As<target::FT_MMRF_TEST_REQ>().param.setAfcSettingV2;
  EXPECT_EQ(std::tuple(sent.AfcDac, sent.SlopeInv, sent.CapId, sent.cload_freq_offset),
            std::tuple(4000u, -5u, 200, -9));
  MMRfTestResultGetAfcSettingV2 told{};
  AnswerWith(96, target::FT_MMRF_TEST_CNF{{}, 75, 1, {{200, -9, -5, 4000}}});
  EXPECT_EQ(VELK_MMRf_GetAfcSettingV2(kLong, &told), VELK_SUCCESS);
  EXPECT_EQ(Numbers(told), Numbers(setting));

  MMRfTestResultGetAfcSettingV3 newer{};
  EXPECT_EQ(VELK_MMRf_SetAfcSettingV3(kLong, &newer), VELK_INTERNAL_DB_ERROR);
  AnswerWith(96, target::FT_MMRF_TEST_CNF{{}, 89, 1, {}});
  EXPECT_EQ(VELK_MMRf_GetAfcSettingV3(kLong, &newer), VELK_FAILED);
}

}  // namespace
