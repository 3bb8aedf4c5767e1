// The lists, calibration data and final tests of the WCDMA radio.
#include <gtest/gtest.h>

#include <cstring>
#include <memory>

#include "messages/modem/codes/rf_wcdma.h"
#include "support/radio_test.h"
#include "velk/rf_3g.h"

namespace {

// Ties the calls for the WCDMA radio to their commands. Its helpers cover the patterns that return
// in each generation: write and read back, ask for band information, start a run and fetch its
// result.
class WcdmaCalibrationTest : public RadioTest {
 protected:
  WcdmaCalibrationTest() : RadioTest(kWcdma) {}

  // All that the records hold, there and back.
  template <class Write, class Read, class Result>
  void ReadsBack(const Command& write, VELK_RESULT (*set)(int, unsigned, const Write*),
                 const Command& read, VELK_RESULT (*get)(int, unsigned, const Read*, Result*)) {
    // Names the failing generation, since the checks below are shared by all.
    SCOPED_TRACE(write.function);
    Write req;
    // Fills the counts as well, and they drive the loop below. The code as seed gives each
    // generation other data.
    FillDistinct(&req, write.code);
    Read which{req.rxm_count, req.rxd_count, req.tx_count, {}, {}, {}};
    // Band numbers are the keys of the later read, so they have to be the same in both records.
    // Starting at 1, 11 and 21, they stay distinct between the three kinds for up to ten bands.
    // The transmit count serves all three arrays.
    for (int i = 0; i < req.tx_count; ++i) {
      which.rxm_cal_band[i] = req.rxm_cal_data[i].band = 1 + i;
      which.rxd_cal_band[i] = req.rxd_cal_data[i].band = 11 + i;
      which.tx_cal_band[i] = req.tx_cal_data[i].band = 21 + i;
    }
    Result told;
    // Comes first because the read below is answered from what the phone has kept from this write.
    ASSERT_EQ(set(0, kLong, &req), VELK_SUCCESS);
    ASSERT_EQ(get(0, kLong, &which, &told), VELK_SUCCESS);
    // FillDistinct started from the code, so the flag has that value, and it must arrive as it is
    // and not as 1.
    EXPECT_EQ(WaitForRequest(write.code).Get(write.sent + ".is_uplate_to_NVRAM"), write.code);
    NumbersByPath wanted = Numbers(req);
    // The flag is part of the request only; the result has no such member, and the comparison
    // would fail on it.
    wanted.erase("is_uplate_to_NVRAM");
    // The maps of paths and numbers are large, so a failure only says that they differ.
    EXPECT_TRUE(Numbers(told) == wanted);
    sweep_.ExpectSupportRow(write);
    sweep_.ExpectSupportRow(read);
  }

  // A record whose head stands in the message, and whose array after it.
  template <class Record>
  static Swept<Record> Bands(bool is_sent, const char* struct_name,
                             std::initializer_list<const char*> head) {
    Swept<Record> swept = SweptByNames<Record>(is_sent, struct_name, "");
    // The names in head are exempt from the search in struct_name, which describes nothing but the
    // array.
    swept.ignored.assign(head.begin(), head.end());
    return swept;
  }

  template <class Request, class Result>
  void Informs(const Command& command, VELK_RESULT (*get)(int, unsigned, const Request*, Result*)) {
    // Asks for as many bands as the array holds, the largest valid request.
    const auto all = [](Request& req) { req.cal_band_number = std::size(req.cal_band); };
    sweep_(
        command, [=](auto req, auto cnf) { return get(0, kLong, req, cnf); },
        Put<Request>(command.sent).With(all),
        Bands<Result>(false, command.answered.c_str(), {"support_band_number"}));
    Request req{};
    all(req);
    // One band more than the array has room for must be refused, so that the call does not read
    // past its end.
    ++req.cal_band_number;
    Result cnf;
    EXPECT_EQ(get(0, kLong, &req, &cnf), VELK_INVALID_ARGUMENTS);
  }

  // Covers a start and its fetch as one sequence: the start has to succeed first, the next fetch
  // finds the run unfinished, and the one after it brings the result.
  template <class Request, class Result>
  void Hops(const Command& start, VELK_RESULT (*begin)(unsigned, const Request*),
            const Command& fetch, VELK_RESULT (*get)(unsigned, Result*)) {
    sweep_(
        start, [=](auto req) { return begin(kLong, req); },
        Bands<Request>(true, start.sent.c_str(),
                       {"cal_band_number", "cal_band", "antenna_setting", "step_duration"}));
    Result cnf;
    // This failing fetch is a needed step: without it the sweep below would meet the unfinished
    // run itself.
    EXPECT_EQ(get(kLong, &cnf), VELK_FAILED) << "it still runs";
    sweep_(
        fetch, [=](auto told) { return get(kLong, told); },
        Bands<Result>(false, fetch.answered.c_str(), {"ok", "band_number"}));
  }
};

// Moves each record through its call and compares it member by member. Of the texts in a command,
// the third tells where the request travels and the fourth where the answer does: a path that
// starts with param. lies in the message, a struct name stands for the data behind it.
TEST_F(WcdmaCalibrationTest, CarriesEachMemberByPath) {
  // These answers carry their own ok, which has to be 1 for the call to count as successful.
  const auto ok = [](auto& cnf) { cnf.ok = 1; };
  // The three starts below get the same kind of answer, so they share its description. It is a
  // lambda because each sweep takes a fresh one.
  const auto link = [&] {
    return Get<URfNsftLinkStatusReport>("param.m_rNSFTLinkStatusReport").With(ok);
  };
  Sends<UL1D_RF_NSFT_REQ_T>({"VELK_3Grf_NSFT_Start", 24, "UL1D_RF_NSFT_REQ_T"},
                            [](auto req) { return VELK_3Grf_NSFT_Start(kLong, req); });
  sweep_(
      {"VELK_3Grf_NSFT_StartEx", 27},
      [](auto req, auto cnf) { return VELK_3Grf_NSFT_StartEx(kLong, req, cnf); },
      PutPeer<UL1D_RF_NSFT_REQ_T>("UL1D_RF_NSFT_REQ_T"), link());
  sweep_(
      {"VELK_3Grf_HsdpaNsftStart", 29},
      [](auto req, auto cnf) { return VELK_3Grf_HsdpaNsftStart(kLong, req, cnf); },
      PutPeer<URfTestCmdHspaNsft>("URfTestCmdHspaNsft"), link());
  sweep_(
      {"VELK_3Grf_HsupaNsftStart", 30},
      [](auto req, auto cnf) { return VELK_3Grf_HsupaNsftStart(kLong, req, cnf); },
      PutPeer<URfTestCmdHspaNsft>("URfTestCmdHspaNsft"), link());
  // The third text is empty because nothing is sent apart from the command itself.
  Gets<URfNsftBerResult>(
      {"VELK_3Grf_NSFT_GetBitCountForSingleEndedBER", 25, "", "param.m_rNSFTBERResult"},
      [](auto cnf) { return VELK_3Grf_NSFT_GetBitCountForSingleEndedBER(kLong, cnf); });
  sweep_(
      {"VELK_3Grf_QueryNsftRssi", 58}, [](auto cnf) { return VELK_3Grf_QueryNsftRssi(kLong, cnf); },
      Get<URfNsftRssiResult>("param.rssi_nsft").With(ok));
  sweep_(
      {"VELK_3Grf_NSFT_Reset_BER_Result", 66},
      [](auto cnf) { return VELK_3Grf_NSFT_Reset_BER_Result(kLong, cnf); },
      Get<URfNsftResetBerResult>("param.resetBERResult").With(ok));
  Exchanges<URfNsftListModeReq, URfNsftListModeCnf>(
      {"VELK_3Grf_NSFT_List_Mode_Start", 45, "URfNsftListModeReq", "URfNsftListModeCnf"},
      [](auto req, auto cnf) { return VELK_3Grf_NSFT_List_Mode_Start(kLong, req, cnf); });
  // The member takes a single byte, so of 0x102 only the low byte, 2, is sent.
  EXPECT_EQ(sweep_({"VELK_3Grf_NSFT_SetILPCStep", 26},
                   [] { return VELK_3Grf_NSFT_SetILPCStep(kLong, 0x102); })
                .Get("param.m_u1ILPCStep"),
            2);

  Sends<URfTestCmdSetRxPathLoss>({"VELK_3Grf_SetRxPathLoss", 53, "URfTestCmdSetRxPathLoss"},
                                 [](auto req) { return VELK_3Grf_SetRxPathLoss(kLong, req); });
  Exchanges<URfTestCmdGetRxPathLoss, URfTestResultGetRxPathLoss>(
      {"VELK_3Grf_GetRxPathLoss", 54, "param.getRxPathLossParam", "URfTestResultGetRxPathLoss"},
      [](auto req, auto cnf) { return VELK_3Grf_GetRxPathLoss(kLong, req, cnf); });
  Exchanges<URfTestCmdGetRssiV3, URfTestResultGetRssiV3>(
      {"VELK_3Grf_GetRssiV3", 74, "param.get_rssi_v3", "param.get_rssi_v3"},
      [](auto req, auto cnf) { return VELK_3Grf_GetRssiV3(kLong, req, cnf); });
  Exchanges<URfTestCmdGetRssiV5, URfTestResultGetRssiV5>(
      {"VELK_3Grf_GetRssiV5", 91, "param.get_rssi_v5", "param.get_rssi_v5"},
      [](auto req, auto cnf) { return VELK_3Grf_GetRssiV5(kLong, req, cnf); });
  Exchanges<URfTestCmdGetRssiV7, URfTestResultGetRssiV7>(
      {"VELK_3Grf_GetRssiV7", 98, "param.get_rssi_v7", "param.get_rssi_v7"},
      [](auto req, auto cnf) { return VELK_3Grf_GetRssiV7_r(0, kLong, req, cnf); });
  Exchanges<URfTestCmdPowerToGainV3, URfTestResultPowerToGain>(
      {"VELK_3Grf_GainSelectFromPowerV3", 75, "param.pwr_to_gain_v3", "param.pwr_to_gain_v3"},
      [](auto req, auto cnf) { return VELK_3Grf_GainSelectFromPowerV3(kLong, req, cnf); });
  Exchanges<URfTestCmdPowerToGainV5, URfTestResultPowerToGain>(
      {"VELK_3Grf_GainSelectFromPowerV5", 92, "param.pwr_to_gain_v5", "param.pwr_to_gain_v5"},
      [](auto req, auto cnf) { return VELK_3Grf_GainSelectFromPowerV5(kLong, req, cnf); });
  Exchanges<URfTestCmdPowerToGainV7, URfTestResultPowerToGain>(
      {"VELK_3Grf_GainSelectFromPowerV7", 99, "param.pwr_to_gain_v7", "param.pwr_to_gain_v7"},
      [](auto req, auto cnf) { return VELK_3Grf_GainSelectFromPowerV7_r(0, kLong, req, cnf); });
  Exchanges<URfTestCmdLnaToGainV3, URfTestResultLnaToGain>(
      {"VELK_3Grf_GainSelectFromLnaModeV3", 76, "param.lna_to_gain_v3", "param.lna_to_gain_v3"},
      [](auto req, auto cnf) { return VELK_3Grf_GainSelectFromLnaModeV3(kLong, req, cnf); });
  Exchanges<URfTestCmdLnaToGainV5, URfTestResultLnaToGain>(
      {"VELK_3Grf_GainSelectFromLnaModeV5", 93, "param.lna_to_gain_v5", "param.lna_to_gain_v5"},
      [](auto req, auto cnf) { return VELK_3Grf_GainSelectFromLnaModeV5(kLong, req, cnf); });
  Exchanges<URfTestCmdLnaToGainV7, URfTestResultLnaToGain>(
      {"VELK_3Grf_GainSelectFromLnaModeV7", 100, "param.lna_to_gain_v7", "param.lna_to_gain_v7"},
      [](auto req, auto cnf) { return VELK_3Grf_GainSelectFromLnaModeV7_r(0, kLong, req, cnf); });
  Sends<URfTestCmdLowPowerCalV3>({"VELK_3Grf_LowPowerCalV3", 82, "param.low_power_cal_v3"},
                                 [](auto req) { return VELK_3Grf_LowPowerCalV3(kLong, req); });
  Sends<URfTestCmdTriggerIqDumpV3>(
      {"VELK_3Grf_TriggerIqDumpModeV3", 88, "param.trigger_iq_dump_v3"},
      [](auto req) { return VELK_3Grf_TriggerIqDumpModeV3(kLong, req); });
  // The count of sets is in the message and the sets follow it, hence Bands and not Sends.
  sweep_(
      {"VELK_3Grf_SetRfEqSubbandResultV3", 90},
      [](auto req) { return VELK_3Grf_SetRfEqSubbandResultV3(kLong, req); },
      Bands<URfTestCmdSetRfEqV3>(true, "UTSTReqSetRfeqSubbandV3pb", {"rfeq_set_num"}));
  Sends<URfTestCmdSetTxPowerOffsetV5>(
      {"VELK_3Grf_SetTxPowerOffsetV5", 95, "param.setTxPowerOffsetv5"},
      [](auto req) { return VELK_3Grf_SetTxPowerOffsetV5(kLong, req); });
  // The band is passed by pointer, and the last line here checks that its value and not something
  // else has been sent.
  const std::uint8_t band = 8;
  EXPECT_EQ(sweep_(
                {"VELK_3Grf_GetTxPowerOffsetV5", 94},
                [&](auto cnf) { return VELK_3Grf_GetTxPowerOffsetV5(kLong, &band, cnf); },
                Get<URfTestResultGetTxPowerOffsetV5>("param.getTxPowerOffsetv5"))
                .Get("param.getTxPowerOffsetv5.band"),
            8);
  const std::int8_t step = -2;
  std::int16_t power = 0;
  // The answer is scripted with a negative number, which shows whether the sign of the 16-bit
  // result survives.
  On(URF_TEST_CMD_TX_POWER_ADJUST_V7).Set("param.txPowerAdjustv7.current_power", -300);
  EXPECT_EQ(sweep_({"VELK_3Grf_TxPowerAdjustmentV7", 103},
                   [&] { return VELK_3Grf_TxPowerAdjustmentV7_r(0, kLong, &step, &power); })
                .Get("param.adjustPower"),
            -2);
  EXPECT_EQ(power, -300);
}

// The caller describes power control frame by frame, while the message groups the same values by
// part. Each member has to turn up at its new place.
TEST_F(WcdmaCalibrationTest, SpreadsTheFramesOfPowerControl) {
  constexpr char kStruct[] = "UL1D_RF_HWTPC_CONFIG_REQ_T";
  UL1D_RF_HWTPC_CONFIG_REQ_T req;
  FillDistinct(&req, 1);
  const simulator::Message sent =
      sweep_({"VELK_3Grf_ConfigHWTPC", 9}, [&] { return VELK_3Grf_ConfigHWTPC(kLong, &req); });
  // Walks all members by path, so a member added to the record is checked without a change here.
  for (auto [path, number] : Numbers(req)) {
    std::string place = path;
    if (path.starts_with("frame[")) {  // frame[i].part.x is part[i].x
      // The text "frame[i]." is 9 characters long, so the name of the part starts at 9 and the
      // index in brackets at 5. frame[3].part.x becomes part[3].x. This holds only for indexes of
      // one digit.
      const std::size_t end = path.find('.', 9);
      place = path.substr(9, end - 9) + path.substr(5, 3) + path.substr(end);
    }
    // Members are compared by their low byte, because the buffer is read one byte at a time here.
    // The first mismatch ends the test, since a shifted layout would repeat it for each member.
    ASSERT_EQ(std::uint8_t(sent.GetPayload(kStruct, place)), std::uint8_t(number)) << path;
  }
}

// There are two ways to a result: VELK_3Grf_FHC_Start waits for it, while the calls that only
// start leave it to a query, which answers VELK_URF_NOT_FINISHED until the run is over.
TEST_F(WcdmaCalibrationTest, PollsForTheResultOfTheFirstGenerations) {
  Exchanges<UL1D_RF_FHC_REQ_T, UL1D_RF_FHC_CNF_T>(
      {"VELK_3Grf_FHC_Start", 16, "UL1D_RF_FHC_REQ_T", "UL1D_RF_FHC_CNF_T"},
      [](auto req, auto cnf) { return VELK_3Grf_FHC_Start(kLong, req, cnf); });
  Sends<UL1D_RF_FHC_REQ_T>({"VELK_3Grf_FHC_NoWaitResult", 21, "UL1D_RF_FHC_REQ_T"},
                           [](auto req) { return VELK_3Grf_FHC_NoWaitResult(kLong, req); });
  UL1D_RF_FHC_CNF_T first;
  // Depends on the start just above: the first query after it meets a run that has not ended, and
  // the next one, in Gets, brings the result.
  EXPECT_EQ(VELK_3Grf_QueryFHCResult(kLong, &first), VELK_URF_NOT_FINISHED);
  Gets<UL1D_RF_FHC_CNF_T>({"VELK_3Grf_QueryFHCResult", 22, "", "UL1D_RF_FHC_CNF_T"},
                          [](auto cnf) { return VELK_3Grf_QueryFHCResult(kLong, cnf); });
  Sends<UL1D_RF_FHC_ELNA_REQ_T>({"VELK_3Grf_FHC_ELNA", 67, "UL1D_RF_FHC_ELNA_REQ_T"},
                                [](auto req) { return VELK_3Grf_FHC_ELNA(kLong, req); });
  Sends<UL1D_RF_FHC_EX_REQ_T>({"VELK_3Grf_FHC_StartEx", 31, "UL1D_RF_FHC_EX_REQ_T"},
                              [](auto req) { return VELK_3Grf_FHC_StartEx(kLong, req); });
  UL1D_RF_FHC_EX2_CNF_T second;
  // The extended run behaves the same way, but it has its own query with a larger result.
  EXPECT_EQ(VELK_3Grf_QueryFHCExResult(kLong, &second), VELK_URF_NOT_FINISHED);
  Gets<UL1D_RF_FHC_EX2_CNF_T>({"VELK_3Grf_QueryFHCExResult", 32, "", "UL1D_RF_FHC_EX2_CNF_T"},
                              [](auto cnf) { return VELK_3Grf_QueryFHCExResult(kLong, cnf); });

  const UL1D_RF_FHC_REQ_T list{};
  // Scripts two answers in a row: one that reports ok as 0, and one that is good but has no data.
  On(URF_TEST_CMD_START_FHC).Set("param.ok", 0).Then().Peer("");
  // Set to true so that the false below must come from the answer.
  first.ok = true;
  // The call has done its work and returns success; that the run itself went wrong is told only by
  // ok.
  EXPECT_EQ(VELK_3Grf_FHC_Start(kLong, &list, &first), VELK_SUCCESS);
  EXPECT_FALSE(first.ok);
  EXPECT_EQ(VELK_3Grf_FHC_Start(kLong, &list, &first), VELK_FAILED) << "good, but empty";
}

// Older targets send a record without its newest members. Exactly that one shorter size is
// accepted besides the full one, and the missing members read as zero.
TEST_F(WcdmaCalibrationTest, TakesTheShortResultsOfOlderTargets) {
  UL1D_RF_FHC_EX2_CNF_T hops;
  On(URF_TEST_CMD_GET_FHC_EX_RESULT)
      .Set("param.ok", 1)
      .Peer(std::string(1446, '\1'))
      .Then()
      .Set("param.ok", 1)
      .Peer(std::string(1448, '\1'));
  ASSERT_EQ(VELK_3Grf_QueryFHCExResult(kLong, &hops), VELK_SUCCESS);
  // The last old value comes from the ones in the answer, 0x101, and the first new member is 0.
  EXPECT_EQ(std::tuple(hops.pwr_det_value[39][2], hops.Gbb_Offset[0]), std::tuple(0x101, 0));
  EXPECT_EQ(VELK_3Grf_QueryFHCExResult(kLong, &hops), VELK_FAILED) << "of neither size";

  const URfNsftListModeReq list{};
  URfNsftListModeCnf test;
  // The same rule for the list mode: 702 bytes are the old record, and 700 are too few even for
  // that.
  On(URF_TEST_CMD_START_NSFT_LIST_MODE)
      .Peer(std::string(702, '\1'))
      .Then()
      .Peer(std::string(700, '\1'));
  ASSERT_EQ(VELK_3Grf_NSFT_List_Mode_Start(kLong, &list, &test), VELK_SUCCESS);
  EXPECT_EQ(std::tuple(test.rssi[49][2], test.rssi_rxd[0][0]), std::tuple(0x101, 0));
  EXPECT_EQ(VELK_3Grf_NSFT_List_Mode_Start(kLong, &list, &test), VELK_FAILED);
}

// Goes through the generations in order. V3 and V5 start a run and fetch its result by a second
// command; V7 does both in one call, so it needs no Hops.
TEST_F(WcdmaCalibrationTest, CalibratesSeveralBandsInOneRun) {
  Informs({"VELK_3Grf_GetCalInfoV3", 71, "param.get_cal_info_v3", "URfCalBandInfoV3Pb"},
          VELK_3Grf_GetCalInfoV3_r);
  Informs({"VELK_3Grf_GetCalInfoV5", 83, "param.get_cal_info_v5", "URfCalBandInfoV5Pb"},
          VELK_3Grf_GetCalInfoV5_r);
  Informs({"VELK_3Grf_GetCalInfoV7", 96, "param.get_cal_info_v7", "URfCalBandInfoV7Pb"},
          VELK_3Grf_GetCalInfoV7_r);
  Hops({"VELK_3Grf_FhcV3", 72, "URfTestCmdFhcV3PeerBuffer"}, VELK_3Grf_FhcV3,
       {"VELK_3Grf_GetFhcResultV3", 73, "", "URfTestResultGetFhcResultV3Pb"},
       VELK_3Grf_GetFhcResultV3);
  Hops({"VELK_3Grf_FhcV5", 84, "URfTestCmdFhcV5PeerBuffer"}, VELK_3Grf_FhcV5,
       {"VELK_3Grf_GetFhcResultV5", 85, "", "URfTestResultGetFhcResultV5Pb"},
       VELK_3Grf_GetFhcResultV5);
  // The heads are the same as in Hops, but request and result are checked in a single exchange.
  sweep_(
      {"VELK_3Grf_FhcV7", 97},
      [](auto req, auto cnf) { return VELK_3Grf_FhcV7_r(0, kLong, req, cnf); },
      Bands<URfTestCmdFhcV7>(true, "URfTestCmdFhcV7PeerBuffer",
                             {"cal_band_number", "cal_band", "antenna_setting", "step_duration"}),
      Bands<URfTestResultFhcV7>(false, "URfTestResultGetFhcResultV7Pb", {"ok", "band_number"}));

  // Five band numbers, then 6 for the antenna and 7 for the step duration, all different so that a
  // mix-up shows.
  URfTestCmdFhcV3 req{2, {1, 2, 3, 4, 5}, 6, 7, {}};
  // The payload grows by 1956 bytes for each counted band: 3912 for two and 11736 for six. Forty
  // would need 78240 bytes, and the call refuses that with an error of its own.
  for (const int count : {2, 6, 40}) {
    req.cal_band_number = count;
    phone_.ForgetRequests();
    ASSERT_EQ(VELK_3Grf_FhcV3(kLong, &req), count < 40 ? VELK_SUCCESS : VELK_PEER_BUFFER_EXCEEDED);
    if (count == 40) break;
    const simulator::Message sent = WaitForRequest(URF_TEST_CMD_START_FHC_V3);
    // The fifth band number is sent even when only two are counted: the head always goes out
    // whole, and the count limits just the data behind it.
    EXPECT_EQ(
        std::tuple(sent.Get("param.fhc_v3.cal_band_number"), sent.Get("param.fhc_v3.cal_band[4]"),
                   sent.Get("param.fhc_v3.step_duration"), sent.Payload().size()),
        std::tuple(count, 5, 7, count * 1956u));
  }
}

// V3, V5 and V7 keep the data of many bands in one record and go through ReadsBack. The oldest
// calls handle one item at a time and are checked by hand below.
TEST_F(WcdmaCalibrationTest, ReadsTheDataOfAllGenerationsBack) {
  ReadsBack({"VELK_3Grf_SetRxTxCalibrationDataV3", 78, "param.set_cal_data_v3"},
            VELK_3Grf_SetRxTxCalibrationDataV3_r, {"VELK_3Grf_GetRxTxCalibrationDataV3", 77},
            VELK_3Grf_GetRxTxCalibrationDataV3_r);
  ReadsBack({"VELK_3Grf_SetRxTxCalibrationDataV5", 87, "param.set_cal_data_v5"},
            VELK_3Grf_SetRxTxCalibrationDataV5_r, {"VELK_3Grf_GetRxTxCalibrationDataV5", 86},
            VELK_3Grf_GetRxTxCalibrationDataV5_r);
  ReadsBack({"VELK_3Grf_SetRxTxCalibrationDataV7", 102, "param.set_cal_data_v7"},
            VELK_3Grf_SetRxTxCalibrationDataV7_r, {"VELK_3Grf_GetRxTxCalibrationDataV7", 101},
            VELK_3Grf_GetRxTxCalibrationDataV7_r);

  URfTestCmdSetRxCalData rx;
  FillDistinct(&rx, 1);
  // Takes band and antenna path from the record just filled, so the read asks for the very item
  // that was written.
  const URfTestCmdGetRxCalData which_rx{9, rx.item.band, rx.item.rxantpath};
  URfTestPathlossItem rx_told;
  // The write has to come before the read, which returns what the phone has stored.
  EXPECT_EQ(sweep_({"VELK_3Grf_Set_RX_CalibrationData", 59},
                   [&] { return VELK_3Grf_Set_RX_CalibrationData(kLong, &rx); })
                .Get("param.set_cal_data_command_lp.is_uplate_to_NVRAM"),
            rx.is_uplate_to_NVRAM);
  EXPECT_EQ(sweep_({"VELK_3Grf_Get_RX_CalibrationData", 60},
                   [&] { return VELK_3Grf_Get_RX_CalibrationData(kLong, &which_rx, &rx_told); })
                .Get("param.get_cal_data_command_lp.version_number"),
            9);
  EXPECT_EQ(Numbers(rx_told), Numbers(rx.item));

  URfTestCmdSetTxCalData tx;
  // Another seed than for reception, so that the two items cannot be taken for each other.
  FillDistinct(&tx, 2);
  const URfTestCmdGetTxCalData which_tx{9, tx.item.band};
  URfTestTXDataItem tx_told;
  sweep_({"VELK_3Grf_Set_TX_CalibrationData", 61},
         [&] { return VELK_3Grf_Set_TX_CalibrationData(kLong, &tx); });
  sweep_({"VELK_3Grf_Get_TX_CalibrationData", 62},
         [&] { return VELK_3Grf_Get_TX_CalibrationData(kLong, &which_tx, &tx_told); });
  EXPECT_EQ(Numbers(tx_told), Numbers(tx.item));
  // The fill gave the reserved byte a value too, and it must not be lost on the way through the
  // phone.
  EXPECT_NE(tx_told.txPAOCTLevelData.reserved_byte, 0);
}

// Counted bands are packed one kind after another, and the message says where each kind starts.
// Uncounted entries are neither sent nor returned.
TEST_F(WcdmaCalibrationTest, SendsOnlyTheCountedBands) {
  URfTestCmdSetCalDataV5 req;
  FillDistinct(&req, 1);
  req.rxm_count = 1;
  req.rxd_count = 0;
  req.tx_count = 2;
  ASSERT_EQ(VELK_3Grf_SetRxTxCalibrationDataV5(kLong, &req), VELK_SUCCESS);
  const simulator::Message sent = WaitForRequest(URF_TEST_CMD_SET_RXTX_CALIBRATION_DATA_V5);
  // One band of the first kind takes 460 bytes. The second kind is empty, so its offset and that
  // of the transmit bands are both 460, and the whole is 460 + 2 * 812 = 2084 bytes long.
  EXPECT_EQ(std::tuple(sent.Get("param.set_cal_data_v5.rxd_offset"),
                       sent.Get("param.set_cal_data_v5.tx_offset"), sent.Payload().size()),
            std::tuple(460, 460, 460u + 2 * 812));

  // The counts are 1, 0 and 2, followed by the three lists of bands. The 77 is beyond the count of
  // 1, and the phone must see a 0 in its place.
  const URfTestCmdGetCalDataV5 which{1,  0,
                                     2,  {req.rxm_cal_data[0].band, 77},
                                     {}, {req.tx_cal_data[0].band, req.tx_cal_data[1].band}};
  URfTestResultGetCalDataV5 told;
  // Fills the result beforehand, so that entries which the answer does not cover would show old
  // numbers unless the call clears them.
  FillDistinct(&told, 2);
  ASSERT_EQ(VELK_3Grf_GetRxTxCalibrationDataV5(kLong, &which, &told), VELK_SUCCESS);
  EXPECT_EQ(WaitForRequest(URF_TEST_CMD_GET_RXTX_CALIBRATION_DATA_V5)
                .Get("param.get_cal_data_v5.rxm_cal_band[1]"),
            0);
  EXPECT_EQ(Numbers(told.rxm_cal_data[0]), Numbers(req.rxm_cal_data[0]));
  EXPECT_EQ(Numbers(told.tx_cal_data[1]), Numbers(req.tx_cal_data[1]));
  // The third transmit entry was not asked for and has to equal an empty item.
  EXPECT_EQ(Numbers(told.tx_cal_data[2]), Numbers(URfTestTXDataItem{}));

  phone_.ForgetRequests();
  // A count above the array is refused, as is the 151 for the equaliser below, and the phone gets
  // neither request.
  req.rxd_count = 9;
  EXPECT_EQ(VELK_3Grf_SetRxTxCalibrationDataV5(kLong, &req), VELK_INVALID_ARGUMENTS);
  URfTestCmdSetRfEqV3 equaliser{};
  equaliser.rfeq_set_num = 151;
  EXPECT_EQ(VELK_3Grf_SetRfEqSubbandResultV3(kLong, &equaliser), VELK_INVALID_ARGUMENTS);
  EXPECT_TRUE(phone_.Requests().empty());
}

// Answers are changed so that they claim more than was asked for or than has come. Such an answer
// makes the call fail, except where the surplus can simply be left out.
TEST_F(WcdmaCalibrationTest, BelievesNoCountBeyondTheData) {
  const auto samples = std::make_unique<URfTestResultIqDumpV3>();
  URfTestResultGetCalDataV3 data;
  URfTestResultGetCalInfoV3 info;
  URfTestResultFhcV7 hops;
  URfTestResultGetMIPICodeWord words;
  // Asks for one band of each kind, so each count in the answer that differs from 1 is wrong.
  const URfTestCmdGetCalDataV3 one_of_each{1, 1, 1, {}, {}, {}};
  const URfTestCmdGetCalInfoV3 five_bands{5, {}};
  const URfTestCmdFhcV7 no_band{};
  // Keyed by the code of the command, so a case below needs only its code to find the right call.
  const std::map<int, std::function<VELK_RESULT()>> calls = {
      {47, [&] { return VELK_3Grf_GetMIPICodeWord(kLong, 0, &words); }},
      {71, [&] { return VELK_3Grf_GetCalInfoV3(kLong, &five_bands, &info); }},
      {77, [&] { return VELK_3Grf_GetRxTxCalibrationDataV3(kLong, &one_of_each, &data); }},
      {89, [&] { return VELK_3Grf_GetIqDumpResultV3(kLong, samples.get()); }},
      {97, [&] { return VELK_3Grf_FhcV7_r(0, kLong, &no_band, &hops); }},
  };
  const struct {
    int code;
    const char* path;
    int value;
    // Failure is the usual outcome, so only the cases that succeed name their result.
    VELK_RESULT result = VELK_FAILED;
  } kCases[] = {
      {47, "param.get_mipi_cw_param.status", 0},
      {47, "param.get_mipi_cw_param.power_level_num", 17},
      {71, "param.get_cal_info_v3.support_band_number", 9, VELK_SUCCESS},  // five are there
      {77, "param.get_cal_data_v3.ok", 0},
      {77, "param.get_cal_data_v3.tx_count", 2},
      {77, "param.get_cal_data_v3.rxm_count", 255},
      {77, "param.get_cal_data_v3.rxm_offset", 4},  // it moves the other blocks too
      {77, "param.get_cal_data_v3.tx_offset", 0xFFFF},
      {89, "param.get_iq_dump_v3.is_data_ready", 2},
      {89, "param.get_iq_dump_v3.data_section_length", 65},
      {89, "param.get_iq_dump_v3.data_section_length", 0xFFFF},
      {89, "param.get_iq_dump_v3.data_section_length", 64, VELK_SUCCESS},
      {97, "param.get_fhc_result_v7.band_number", 1},
  };
  for (const auto& c : kCases) {
    // Each case starts from an unchanged answer: the length of 64 succeeds although an earlier
    // case for the same command spoiled is_data_ready.
    On(c.code).Set(c.path, c.value);
    EXPECT_EQ(calls.at(c.code)(), c.result) << c.path << " " << c.value;
  }
  // The samples come from the last successful dump, so the case with 64 has to stay the last one
  // for code 89. Index 63 is the end of it.
  EXPECT_EQ(samples->iq_dump_result[63].q_data, -63);
  ExpectSupportRow("VELK_3Grf_GetIqDumpResultV3", 89);
}

TEST_F(WcdmaCalibrationTest, PacksMipiWords) {
  // Three rows of two words count. The 99s stand outside of them, one behind a row and one in a
  // fourth row, and must not be sent.
  URfTestCmdSetMIPICodeWord req{4, 3, 2, {{1, 2, 99}, {3, 4}, {5, 6}, {99}}};
  const std::uint32_t packed[] = {1, 2, 3, 4, 5, 6};
  // The words are sent row after row without the unused places, so 3 * 2 words make 24 bytes.
  EXPECT_EQ(sweep_({"VELK_3Grf_SetMIPICodeWord", 46},
                   [&] { return VELK_3Grf_SetMIPICodeWord(kLong, &req); })
                .Payload(),
            BytesOf(packed));
  URfTestResultGetMIPICodeWord told;
  // Old numbers in the result would show up in the comparison if the unpacking left the uncounted
  // places alone.
  FillDistinct(&told, 1);
  sweep_({"VELK_3Grf_GetMIPICodeWord", 47},
         [&] { return VELK_3Grf_GetMIPICodeWord(kLong, 0x10004, &told); });
  EXPECT_EQ(Numbers(told), Numbers(URfTestResultGetMIPICodeWord{3, 2, {{1, 2}, {3, 4}, {5, 6}}}));
  // Six words need 24 bytes. With 23 behind the first 8, the last word is incomplete, and the call
  // fails as a whole.
  On(URF_TEST_CMD_GET_RF_MIPI_CODEWORD).CutPeer(8 + 23);
  EXPECT_EQ(VELK_3Grf_GetMIPICodeWord(kLong, 4, &told), VELK_FAILED);
  // The wrong count decides the result here, even though the first argument is 7 and not the usual
  // 0.
  req.code_word_num = 17;
  EXPECT_EQ(VELK_3Grf_SetMIPICodeWord_r(7, kLong, &req), VELK_INVALID_ARGUMENTS);
}

// This result is copied from the message without looking at it, so the call succeeds even if ok is
// 0.
TEST_F(WcdmaCalibrationTest, HandsTheNewestTransmissionOverAsItIs) {
  URfTestResultParam told;
  std::memset(&told, 'x', sizeof told);
  // The length is given because the text starts with a zero byte and would otherwise end there.
  On(URF_TEST_CMD_TX_DPCH_V7).Local(12, std::string("\0bc", 3));
  const auto call = [&](auto req) { return VELK_3Grf_TxDpchV7_r(0, kLong, req, &told); };
  // The message keeps the length that it has for every command.
  URfTestResultOk stopped;
  const auto stop = [&] { return VELK_3Grf_TestStop(kLong, &stopped); };
  EXPECT_EQ(sweep_({"VELK_3Grf_TxDpchV7", 104}, call, PutParam<URfTestCmdTxDPChV7>()).local.size(),
            sweep_({"VELK_3Grf_TestStop", 1}, stop).local.size());
  // Three bytes come from the message, and the fourth still has the 'x' that told was filled with.
  EXPECT_EQ(BytesOf(told).substr(0, 4), std::string("\0bcx", 4));
  told.ok = 1;
  // Cuts the answer after its head, so there is no result to copy. The call still succeeds, but ok
  // must not keep the 1 set just before.
  On(URF_TEST_CMD_TX_DPCH_V7).CutMessage(12);
  const URfTestCmdTxDPChV7 req{};
  EXPECT_EQ(call(&req), VELK_SUCCESS);
  EXPECT_EQ(told.ok, 0);
}

}  // namespace
