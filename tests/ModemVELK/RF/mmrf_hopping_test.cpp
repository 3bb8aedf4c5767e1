// Fast hopping calibration, from V7 to V9.
#include "mmrf_phone.h"

namespace {

class MultiModeHoppingTest : public MmrfPhone {
 protected:
  // Three TX blocks on two routes, and one block of the third group.
  template <class Plan, class Report>
  void ExpectRoutesRun(VELK_RESULT (*hop)(int, std::uint32_t, const Plan*, Report*),
                       std::uint32_t code, VELK_RESULT too_long) {
    const auto plan = New<Plan>();
    Scramble(plan.get());
    plan->tx_data = {2, {1, 2, 77}, 9};
    plan->rx_sc_2x_data = {};
    plan->rx_gbg_2x_data = {1, {1}, 9};
    const auto report = New<Report>();
    const auto run = [&] { return hop(0, kLong, plan.get(), report.get()); };
    ASSERT_EQ(run(), VELK_SUCCESS);
    using Entry = decltype(plan->tx_data);
    const auto entries = [](Entry tx, Entry sc, Entry gbg) {
      const auto raw = [](const Entry& entry) {
        return char(entry.route_cnt) + Raw(entry.blk_cnt_by_route) + '\0' +
               Raw(entry.raw_data_offset);
      };
      return raw(tx) + raw(sc) + raw(gbg) + Zeros(2 * sizeof(Entry));
    };
    EXPECT_EQ(LastParam(code).substr(0, 8 + 5 * sizeof(Entry)),
              Raw(*plan).substr(0, 8) + entries({2, {1, 2}, 0}, {0, {}, 2592}, {1, {1}, 2592}));
    EXPECT_EQ(LastData(code), Raw(plan->tx_blk).substr(0, 2592) + Raw(plan->rx_gbg_2x_blk[0]));
    EXPECT_EQ(report->tx_data.blk_cnt_by_route[1], 2);
    EXPECT_EQ(report->tx_blk[2].freq[15].tx_pd_value[9], -480);
    EXPECT_EQ(report->tx_blk[3].freq[0].tx_pd_value[0], 0);
    EXPECT_EQ(report->rx_gbg_2x_blk[0].freq[15].rssi[1][1][1][47], -480);

    const auto answer = [&](char status, Entry sc, std::size_t size) {
      Answers(code, status + Zeros(65) + entries({}, sc, {}), Pattern(size));
      return run();
    };
    EXPECT_EQ(answer(0, {1, {2}, 4}, 2564), VELK_FAILED);
    EXPECT_EQ(answer(1, {1, {2}, 4}, 2563), VELK_FAILED);
    EXPECT_EQ(answer(1, {1, {2}, 4}, 2564), VELK_SUCCESS);
    EXPECT_EQ(Raw(report->rx_sc_2x_blk[1]), Pattern(2564).substr(1284));

    plan->tx_data = {1, {72}, 0};
    plan->rx_gbg_2x_data = {1, {12}, 0};
    EXPECT_EQ(run(), too_long);
    plan->tx_data = {};
    plan->rx_gbg_2x_data = {1, {217}, 0};
    EXPECT_NE(run(), VELK_SUCCESS);
    EXPECT_EQ(Sent(code).size(), 4u);
  }
};

TEST_F(MultiModeHoppingTest, Routes) {
  ExpectRoutesRun(VELK_MMRf_EN_FHC_V7_r, 114, VELK_INTERNAL_DB_ERROR);
  ExpectRoutesRun(VELK_MMRf_EN_FHC_V7_2_r, 157, VELK_COMMUNICATION_ERROR);
}

TEST_F(MultiModeHoppingTest, AnchorsAreReportedForEachFrequency) {
  const auto plan = New<MMRfTestCmd_EN_StartFHCV8>();
  plan->tx_sc_1x_data = {1, {1}, 0};
  plan->rx_sc_2x_data = {2, {1, 2}, 0};
  const auto report = New<MMRfTestResult_EN_StartFHCV8>();
  const auto run = [&] {
    return VELK_MMRf_EN_FHC_ANCHOR_CAL_V8_r(0, kLong, plan.get(), report.get());
  };
  ASSERT_EQ(run(), VELK_SUCCESS);
  EXPECT_EQ(LastParam(215).substr(914, 2), U16({1024}));
  EXPECT_EQ(LastData(215).size(), 1564u);

  const auto answer = [&](char status, std::uint8_t blocks, std::size_t size) {
    Answers(
        215,
        status + Zeros(129) + Raw(MMTST_FHC_ANCHOR_CNF_ENTRY_T{1, {blocks}, {3}, 2}) + Zeros(1808),
        Pattern(size));
    return run();
  };
  EXPECT_EQ(answer(2, 2, 518), VELK_FAILED);
  EXPECT_EQ(answer(1, 2, 517), VELK_FAILED);
  EXPECT_EQ(answer(1, 239, 62000), VELK_FAILED) << "717 records";
  EXPECT_EQ(answer(1, 2, 518), VELK_SUCCESS);
  EXPECT_EQ(Raw(report->tx_blk[5]), Pattern(518).substr(432));
  EXPECT_EQ(report->tx_sc_1x_data.freq_num[0], 3);
  plan->rx_sc_2x_data.cal_cnt = 451;
  EXPECT_EQ(run(), VELK_INVALID_ARGUMENTS);
}

TEST_F(MultiModeHoppingTest, Couplers) {
  const auto plan = New<MMRfTestCmd_EnCalMultiCPL>();
  plan->extra_cpl_num = plan->blk_num[1] = 2;
  plan->blk_num[0] = plan->blk_num[2] = 1;
  const auto report = New<MMRfTestResult_EnCalMultiCPL>();
  const auto run = [&] { return VELK_MMRf_EnMultiCPLCal_r(0, kLong, plan.get(), report.get()); };
  ASSERT_EQ(run(), VELK_SUCCESS);
  EXPECT_EQ(LastData(260).size(), 2412u);
  EXPECT_EQ(report->freq_num[1], 2);
  EXPECT_EQ(report->report[2].pd_temp_comp[9], -480);
  Answers(260, "\1" + Zeros(129) + U16({1}) + Zeros(450) + "\2", Zeros(171));
  EXPECT_EQ(run(), VELK_FAILED);
  plan->blk_num[0] = 75;
  EXPECT_EQ(run(), VELK_INTERNAL_DB_ERROR);
}

// A step of that type with a block of so many bytes, and an element.
std::string PlanOfV9(std::uint32_t type, std::size_t block, std::size_t element) {
  using simulator::mmrf::Raw;
  return Raw(type) + Raw(0x100) + std::string(8 + block, '\0') + Raw(type) +
         std::string(element - 4, '\0');
}

TEST_F(MultiModeHoppingTest, ThePlanOfV9TravelsAsItIs) {
  const std::string plan = PlanOfV9(6, 516, 80);
  const MMRfTestCmd_EnFhcSxOffsetCal_ReqParam req{MMTST_RAT_NR, 1, 2, 3, 16, 532, 1, 1};
  MMRfTestCmd_EnFhcSxOffsetCal_CnfParam cnf;
  std::string report = Zeros(176);
  const auto run = [&](int length, int room) {
    return VELK_MMRf_EN_FHC_TAS_SX_OFFSET_CAL_V9_r(0, kLong, &req, plan.data(), length, &cnf,
                                                   report.data(), room);
  };
  WithAndWithoutTheTrace([&] {
    EXPECT_EQ(run(612, 175), VELK_FAILED);
    EXPECT_EQ(run(100, 176), VELK_SUCCESS) << "a plan that ends early is the target's affair";
    EXPECT_EQ(run(612, 176), VELK_SUCCESS);
    EXPECT_EQ(LastData(284), plan);
    EXPECT_EQ(report.substr(0, 6), U16({6, 0, 0xFE20}));
  });
  ExpectTraced({"txPdExt1BaseElmCount:1,", "tx_pd_ext1_base_elm_raw_cnt:1,"});

  Answers(284, "\1" + Zeros(131) + U32({1}), U32({5}) + Zeros(15));
  EXPECT_EQ(run(612, 176), VELK_FAILED);
  Answers(284, Zeros(132) + U32({1}), U32({5}) + Pattern(16));
  EXPECT_EQ(run(612, 176), VELK_FAILED);
  EXPECT_EQ(report.substr(4, 16), Pattern(16));
}

TEST_F(MultiModeHoppingTest, ATriggeredPlanHasOnlyBaseReceivers) {
  const MMRfTestCmd_RXTriggerFhc_Reqparam req{MMTST_RAT_NR, 0, 0, 0, 16, 88, 1, 1, 0, {}};
  const auto run = [&](const std::string& plan) {
    MMRfTestCmd_RXTriggerFhc_CnfParam cnf;
    return VELK_MMRf_EN_RX_TRIGGER_FHC_r(0, kLong, &req, plan.data(), plan.size(), &cnf);
  };
  WithAndWithoutTheTrace([&] {
    EXPECT_EQ(run(PlanOfV9(3, 48, 12)), VELK_FAILED);
    EXPECT_EQ(run(PlanOfV9(2, 72, 12).replace(88, 1, "\3")), VELK_FAILED);
    EXPECT_EQ(run(PlanOfV9(2, 72, 12)), VELK_SUCCESS);
  });
  EXPECT_EQ(Sent(331).size(), 2u);
  Answers(331, "");
  EXPECT_EQ(run(PlanOfV9(2, 72, 12)), VELK_SUCCESS);

  const MMRfTestCmd_RXTriggerFhc_GetReport_ReqParam ask{};
  MMRfTestCmd_EnFhcSxOffsetCal_CnfParam cnf;
  std::uint32_t report[21];
  ASSERT_EQ(VELK_MMRf_EN_RX_TRIGGER_FHC_GET_REPORT_r(0, kLong, &ask, &cnf, report, 84),
            VELK_SUCCESS);
  EXPECT_EQ(cnf.elm_raw_cnt, 1);
  EXPECT_EQ(report[0], 2u);
}

}  // namespace
