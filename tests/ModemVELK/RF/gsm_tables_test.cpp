// The calibration tables of the GSM radio, and the lists that it runs.
#include <gtest/gtest.h>

#include <memory>

#include "ModemVELK/Platform/Connection/control_buffer.h"
#include "ModemVELK/RF/GSM/unexported.h"
#include "VelkHandle/handle_table.h"
#include "messages/modem/codes/rf_gsm.h"
#include "support/radio_test.h"
#include "support/recorded_trace.h"
#include "velk/rf_gsm.h"

namespace {

// Writes calibration tables to a simulated phone and reads them back, and runs measurement lists
// whose steps and results travel as peer data. The simulator keeps what a set call wrote, so a get
// can be compared with the original record. For tables sent by choice, the tests also check the
// headers of count, offset and bitmap that describe the packed data. For lists they check the
// start, the fetch before and after the result is there, and the limits on length. Answers that
// contradict themselves or are cut short are prepared with On.
class GsmTablesTest : public RadioTest {
 protected:
  GsmTablesTest() : RadioTest(kGsm) {}

  template <class Request, class Table>
  void ReadsBack(const Command& write, VELK_RESULT (*set)(unsigned, const Request*),
                 const Command& read, VELK_RESULT (*get)(unsigned, Table*)) {
    // Request and Table are deduced from the two function pointers, so a set and a get whose
    // tables do not match fail to compare or to compile.
    Request req;
    Table told;
    // The numbering starts at the code of the command, so the first field, is_uplate_to_NVRAM,
    // gets that code and can be recognised in the request: 99 for VELK_Rf_SetRxPathLoss.
    FillDistinct(&req, write.code);
    ASSERT_EQ(set(kLong, &req), VELK_SUCCESS);
    EXPECT_EQ(WaitForRequest(write.code).Get("param.is_uplate_to_NVRAM"), write.code);
    ASSERT_EQ(get(kLong, &told), VELK_SUCCESS);
    EXPECT_EQ(Numbers(told), Numbers(req.table));
    sweep_.ExpectSupportRow(write);
    sweep_.ExpectSupportRow(read);
    // told still holds the table just read. That is what gives the last comparison its force: a
    // failed read has to clear it, not leave the old numbers.
    On(read.code).Set("param.nvramAccessResult", 1);
    EXPECT_EQ(get(kLong, &told), VELK_FAILED);
    EXPECT_EQ(Numbers(told), Numbers(Table{}));
  }

  // Sweeps over the start of a downlink list, and over its result once that is there.
  template <class Request, class Result>
  void Polls(const Command& start, VELK_RESULT (*begin)(unsigned, const Request*),
             const Command& fetch, VELK_RESULT (*get)(unsigned, Result*),
             VELK_RESULT unfinished = VELK_RF_NOT_FINISHED) {
    Sends<Request>(start, [=](auto req) { return begin(kLong, req); });
    // The list is started, but no result has been prepared, so the first fetch reports status 1
    // together with the code for an unfinished list. The sweep in Gets then supplies results of
    // its own.
    Result cnf;
    EXPECT_EQ(get(kLong, &cnf), unfinished) << fetch.function;
    EXPECT_EQ(cnf.status, 1u);
    Gets<Result>(fetch, [=](auto told) { return get(kLong, told); });
  }

  static std::vector<std::int64_t> Header(const simulator::Message& message,
                                          const std::string& path) {
    // Gathering the three numbers lets one comparison cover a whole header, in the order count,
    // offset, bitmap.
    return {message.Get(path + ".count"), message.Get(path + ".offset"),
            message.Get(path + ".bitmap")};
  }
};

TEST_F(GsmTablesTest, ReadsSingleTablesBack) {
  ReadsBack({"VELK_Rf_SetRxPathLoss", 99}, VELK_Rf_SetRxPathLoss, {"VELK_Rf_GetRxPathLoss", 100},
            VELK_Rf_GetRxPathLoss);
  ReadsBack({"VELK_Rf_SetRxPathLossV3", 101}, VELK_Rf_SetRxPathLossV3,
            {"VELK_Rf_GetRxPathLossV3", 102}, VELK_Rf_GetRxPathLossV3);
  ReadsBack({"VELK_Rf_SetWCoef", 107}, VELK_Rf_SetWCoef, {"VELK_Rf_GetWCoef", 108},
            VELK_Rf_GetWCoef);
}

TEST_F(GsmTablesTest, SendsOnlyTheChosenTxTablesAndReadsThemBack) {
  // This record has two uses: it supplies the contents of the tables, and later it receives the
  // answer. By then it is full of other numbers, so whatever the get fails to clear shows up.
  RfTestResultGetTxData all;
  FillDistinct(&all, 1);
  RfTestCmdSetTxData req{};
  req.is_uplate_to_NVRAM = 1;
  RfTestResultGetTxData& tx = req.data;
  // First and last of the eight tables are chosen, which lie in different halves of the bitmap.
  for (const int i : {0, 7}) tx.has_ramp_table[i] = 1, tx.ramp_table[i] = all.ramp_table[i];
  tx.has_txpc[1] = 1;
  tx.txpc[1] = {1, 0x1234};
  ASSERT_EQ(VELK_Rf_SetTxData(kLong, &req), VELK_SUCCESS);
  const simulator::Message sent = WaitForRequest(RF_TEST_CMD_SET_TXDATA);
  using Words = std::vector<std::int64_t>;
  EXPECT_EQ(sent.Get("param.setTxData.is_uplate_to_NVRAM"), 1);
  // The tables 0 to 3 have the bits 0 to 3, and the tables 4 to 7 the bits 8 to 11. Tables 0 and 7
  // thus give 0x0001 + 0x0800 = 0x0801.
  EXPECT_EQ(Header(sent, "param.setTxData.type1_ramptable"), (Words{2, 0, 0x0801}));
  // Offsets run on through the payload, and a kind without tables still gets the current one. Two
  // ramp tables take 1328 bytes, so the two next kinds both start there; the four bytes of the one
  // txpc table then lead to 1332.
  EXPECT_EQ(Header(sent, "param.setTxData.type2_epskinterramp_table"), (Words{0, 1328, 0}));
  EXPECT_EQ(Header(sent, "param.setTxData.type3_txpc"), (Words{1, 1328, 0x0100}));
  EXPECT_EQ(Header(sent, "param.setTxData.type4_epskpa"), (Words{0, 1332, 0}));
  // The payload has only the chosen tables, without gaps for the others. The last four bytes are
  // the txpc pair 1 and 0x1234, low byte first.
  EXPECT_EQ(sent.Payload(),
            BytesOf(tx.ramp_table[0]) + BytesOf(tx.ramp_table[7]) + std::string("\1\0\x34\x12", 4));

  // Any number but 0 chooses a table. The 5 counts like a 1, so the request names two ramp tables,
  // and the flag comes back as 1.
  const RfTestCmdGetTxData which{{1, 0, 0, 0, 0, 0, 0, 5}, {}, {0, 1}, 0};
  ASSERT_EQ(VELK_Rf_GetTxData(kLong, &which, &all), VELK_SUCCESS);
  EXPECT_EQ(Numbers(all), Numbers(tx));
  EXPECT_EQ(WaitForRequest(RF_TEST_CMD_GET_TXDATA).Get("param.getTxData.type1_ramptable_count"), 2);
  ExpectSupportRow("VELK_Rf_SetTxData", 109);
  ExpectSupportRow("VELK_Rf_GetTxData", 110);
}

TEST_F(GsmTablesTest, ReadsAllWideTablesBack) {
  RfTestCmdSetTxDataWideTemp req;
  FillDistinct(&req, 1);
  // FillDistinct gave the flags arbitrary numbers as well. They are set to 1 because the answer
  // reports each table it has with 1.
  std::ranges::fill(req.data.has_ramp_table, 1);
  std::ranges::fill(req.data.has_epsk_inter_ramp, 1);
  std::ranges::fill(req.data.has_txpc, 1);
  // 5 is kept here to show that the flag is reduced to a single bit in the request. Before the
  // final comparison it is set to 1, the value that comes back.
  req.data.has_epsk_pa = 5;
  ASSERT_EQ(VELK_Rf_SetTxDataWideTemp(kLong, &req), VELK_SUCCESS);
  const simulator::Message sent = WaitForRequest(RF_TEST_CMD_SET_TXDATA_WIDE_TEMP);
  // The four tables of this kind use the upper byte of the bitmap, bits 8 to 11.
  EXPECT_EQ(sent.Get("param.setTxData.type2_epskinterramp_table.bitmap"), 0x0F00);
  EXPECT_EQ(sent.Get("param.setTxData.type4_epskpa.bitmap"), 1);
  const RfTestCmdGetTxData all{{1, 1, 1, 1, 1, 1, 1, 1}, {1, 1, 1, 1}, {1, 1}, 1};
  RfTestResultGetTxDataWideTemp told;
  ASSERT_EQ(VELK_Rf_GetTxDataWideTemp(kLong, &all, &told), VELK_SUCCESS);
  req.data.has_epsk_pa = 1;
  EXPECT_EQ(Numbers(told), Numbers(req.data));
  ExpectSupportRow("VELK_Rf_SetTxDataWideTemp", 130);
  ExpectSupportRow("VELK_Rf_GetTxDataWideTemp", 131);
}

TEST_F(GsmTablesTest, ReadsTheChosenRxTablesBack) {
  RfTestCmdSetRxDataV5 req;
  FillDistinct(&req, 1);
  // 0x0811 has the bits 0, 4 and 11. The byte gives the first index and the bit within it, plus
  // one, the second: bit 0 is rx_pathloss[0][1], and bit 11 is rx_pathloss[1][4].
  req.type1_bitmap = 0x0811;  // bit 4 stands for no table
  req.type2_bitmap = 0x0100;
  ASSERT_EQ(VELK_Rf_SetRxDataV5(kLong, &req), VELK_SUCCESS);
  const simulator::Message sent = WaitForRequest(RF_TEST_CMD_SET_RX_DATA_V5);
  // The bitmap is sent as the caller gave it, but the count is 2, since bit 4 brings no data.
  EXPECT_EQ(Header(sent, "param.setRxDataV5.type1_rxpathloss"),
            (std::vector<std::int64_t>{2, 0, 0x0811}));
  EXPECT_EQ(sent.Payload(), BytesOf(req.rx_pathloss[0][1]) + BytesOf(req.rx_pathloss[1][4]) +
                                BytesOf(req.wcoef[1]));

  const RfTestCmdGetRxDataV5 which{{}, 0x0801, 0x0100};
  RfTestResultGetRxDataCnfV5 told, wanted{};
  // told starts with numbers while wanted starts empty, so the comparison also proves that the
  // tables not asked for are cleared.
  FillDistinct(&told, 2);
  ASSERT_EQ(VELK_Rf_GetRxDataV5(kLong, &which, &told), VELK_SUCCESS);
  wanted.type1_bitmap = which.type1_bitmap;
  wanted.type2_bitmap = which.type2_bitmap;
  wanted.rx_pathloss[0][1] = req.rx_pathloss[0][1];
  wanted.rx_pathloss[1][4] = req.rx_pathloss[1][4];
  wanted.wcoef[1] = req.wcoef[1];
  EXPECT_EQ(Numbers(told), Numbers(wanted));
  ExpectSupportRow("VELK_Rf_SetRxDataV5", 114);
  ExpectSupportRow("VELK_Rf_GetRxDataV5", 115);
}

TEST_F(GsmTablesTest, FailsAWriteByItsStatusAndOnlyTracesSingleTables) {
  RfTestCmdSetTxData req{};
  req.data.has_ramp_table[2] = 1;
  // Of the eleven statuses only 1 and 6 count as success.
  for (int status = 0; status <= 10; ++status) {
    On(RF_TEST_CMD_SET_TXDATA).Set("param.setTxData.set_txdata_cnf_status", status);
    EXPECT_EQ(VELK_Rf_SetTxData(kLong, &req),
              status == 1 || status == 6 ? VELK_SUCCESS : VELK_FAILED)
        << status;
  }
  RecordedTrace trace;
  // The status 10 from the last turn of the loop no longer applies here. The result of a single
  // table is 2, which does not fail the call; its name appears in the trace and nowhere else.
  On(RF_TEST_CMD_SET_TXDATA).Set("param.setTxData.type1_ramptable_result[0]", 2);
  EXPECT_EQ(VELK_Rf_SetTxData(kLong, &req), VELK_SUCCESS);
  const std::string lines = trace.Take();
  EXPECT_NE(lines.find("set_txdata_cnf_status: \"RF_TEST_SET_TX_DATA_CNF_STATUS_OK\""), lines.npos);
  EXPECT_NE(lines.find("\"RF_TEST_SET_TX_RUNTIME_DATA_STATUS_BAND_NOT_SUPPORT\""), lines.npos);
}

TEST_F(GsmTablesTest, BelievesNoHeaderBeyondTheData) {
  const struct {
    const char* member;
    int value;
  } kLies[] = {{"get_txdata_cnf_status", 3},       {"get_txdata_cnf_status", 200},
               {"type1_ramptable_data.offset", 9}, {"type1_ramptable_data.bitmap", 0x0F0F},
               {"type3_txpc_data.offset", 0xFFFF}, {"type3_txpc_data.bitmap", 0x0101}};
  const RfTestCmdGetTxData which{{1}, {}, {1}, 0};
  for (const auto& lie : kLies) {
    On(RF_TEST_CMD_GET_TXDATA).Set(std::string("param.getTxData.") + lie.member, lie.value);
    RfTestResultGetTxData told;
    FillDistinct(&told, 1);
    EXPECT_EQ(VELK_Rf_GetTxData(kLong, &which, &told), VELK_FAILED) << lie.member;
    // The bytes are compared, not the numbers, so the whole record has to be zero, including
    // anything copied before the lie was noticed.
    EXPECT_EQ(BytesOf(told), std::string(sizeof told, '\0')) << lie.member;
  }
}

TEST_F(GsmTablesTest, FlagsNoTableThatTheAnswerDoesNotCount) {
  // The three kinds that are asked for below all get a count of 0. The flags must follow that
  // count and not the request; the call itself still succeeds, with an empty record.
  On(RF_TEST_CMD_GET_TXDATA)
      .Set("param.getTxData.type1_ramptable_data.count", 0)
      .Set("param.getTxData.type3_txpc_data.count", 0)
      .Set("param.getTxData.type4_epskpa_data.count", 0);
  const RfTestCmdGetTxData which{{1}, {}, {1, 1}, 1};
  RfTestResultGetTxData told;
  EXPECT_EQ(VELK_Rf_GetTxData(kLong, &which, &told), VELK_SUCCESS);
  EXPECT_EQ(Numbers(told), Numbers(RfTestResultGetTxData{}));
}

TEST_F(GsmTablesTest, CarriesEachListAndItsResult) {
  Exchanges<Rf_DTS_REQ_T, Rf_DTS_CNF_T>(
      {"VELK_Rf_StartFdtDL", 37, "RFTestCmdDTS_50P", "RfTestResultDTS_50P"},
      [](auto req, auto cnf) { return VELK_Rf_StartFdtDL(kLong, req, cnf); });
  Exchanges<Rf_DTS_REQ_BIG_T, Rf_DTS_CNF_BIG_T>(
      {"VELK_Rf_StartFdtDL_Big", 80, "RFTestCmdDTS_100P", "RfTestResultDTS_100P"},
      [](auto req, auto cnf) { return VELK_Rf_StartFdtDL_Big(kLong, req, cnf); });
  Exchanges<Rf_DTS_REQ_512P_T, Rf_DTS_CNF_512P_T>(
      {"VELK_Rf_StartFdtDL_Lpm_512p", 95, "RFTestCmdDTS_Lpm_512P", "RfTestResultDTS_Lpm_512P",
       kNoSupportRow},
      [](auto req, auto cnf) { return VELK_Rf_StartFdtDL_Lpm_512p(kLong, req, cnf); });
  // Antenna is left out of the sweep and checked on its own: this call sends 0 there.
  EXPECT_EQ(sweep_(
                {"VELK_Rf_StartFdtDLWaitResult_Lpm_512p_V5", 117},
                [](auto req, auto cnf) {
                  return VELK_Rf_StartFdtDLWaitResult_Lpm_512p_V5(kLong, req, cnf);
                },
                PutPeer<Rf_DTS_REQ_512P_V5_T>("RFTestCmdDTS_Lpm_512P_V5").Without("Antenna"),
                GetPeer<Rf_DTS_CNF_512P_V5_T>("RFTestResultDTS_Lpm_512P_V5"))
                .GetPayload("RFTestCmdDTS_Lpm_512P_V5", "Antenna"),
            0);
  // The fetch has no request record, so the pairing of start and fetch rests on the two codes and
  // on the type of the result.
  Polls({"VELK_Rf_StartFdtDLNotWaitResult", 45, "RFTestCmdDTS_50P"},
        VELK_Rf_StartFdtDLNotWaitResult, {"VELK_Rf_GetFdtDL", 44, "", "RfTestResultDTS_50P"},
        VELK_Rf_GetFdtDL);
  Polls({"VELK_Rf_StartFdtDLNotWaitResult_Ex", 76, "RFTestCmdDTS_Lpm_50P"},
        VELK_Rf_StartFdtDLNotWaitResult_Ex,
        {"VELK_Rf_GetFdtDL_Ex", 77, "", "RfTestResultDTS_Lpm_50P"}, VELK_Rf_GetFdtDL_Ex);
  Polls({"VELK_Rf_StartFdtDLNotWaitResult_Big", 83, "RFTestCmdDTS_100P"},
        VELK_Rf_StartFdtDLNotWaitResult_Big,
        {"VELK_Rf_GetFdtDL_Big", 82, "", "RfTestResultDTS_100P"}, VELK_Rf_GetFdtDL_Big);
  Polls({"VELK_Rf_StartFdtDLNotWaitResult_Big_Ex", 84, "RFTestCmdDTS_Lpm_100P"},
        VELK_Rf_StartFdtDLNotWaitResult_Big_Ex,
        {"VELK_Rf_GetFdtDL_Big_Ex", 85, "", "RfTestResultDTS_Lpm_100P"}, VELK_Rf_GetFdtDL_Big_Ex);
  Polls(
      {"VELK_Rf_StartFdtDLNotWaitResult_Lpm_512p", 96, "RFTestCmdDTS_Lpm_512P", "", kNoSupportRow},
      VELK_Rf_StartFdtDLNotWaitResult_Lpm_512p,
      {"VELK_Rf_GetFdtDL_Lpm_512p", 97, "", "RfTestResultDTS_Lpm_512P", kNoSupportRow},
      VELK_Rf_GetFdtDL_Lpm_512p);
  // The V3 pair uses the same peer structures as the pair before it, under the codes 103 and 105
  // instead of 96 and 97.
  Polls({"VELK_Rf_StartFdtDLNotWaitResult_Lpm_512p_V3", 103, "RFTestCmdDTS_Lpm_512P", "",
         kNoSupportRow},
        VELK_Rf_StartFdtDLNotWaitResult_Lpm_512p_V3,
        {"VELK_Rf_GetFdtDL_Lpm_512p_V3", 105, "", "RfTestResultDTS_Lpm_512P", kNoSupportRow},
        VELK_Rf_GetFdtDL_Lpm_512p_V3);
  // Unlike the pairs above, this one answers an unfinished list with VELK_FAILED, so a caller has
  // to look at status to tell waiting from failure.
  Polls({"VELK_Rf_StartFdtDLNotWaitResult_Lpm_512p_V5", 116, "RFTestCmdDTS_Lpm_512P_V5"},
        VELK_Rf_StartFdtDLNotWaitResult_Lpm_512p_V5,
        {"VELK_Rf_GetFdtDL_Lpm_512p_V5", 118, "", "RFTestResultDTS_Lpm_512P_V5"},
        VELK_Rf_GetFdtDL_Lpm_512p_V5, VELK_FAILED);
  Sends<Rf_UTS_REQ_T>({"VELK_Rf_StartFdtUL", 38, "RfTestCmdUTS_50P"},
                      [](auto req) { return VELK_Rf_StartFdtUL(kLong, req); });
  Sends<Rf_UTS_REQ_BIG_T>({"VELK_Rf_StartFdtUL_Big", 81, "RfTestCmdUTS_100P"},
                          [](auto req) { return VELK_Rf_StartFdtUL_Big(kLong, req); });
  Sends<Rf_UTS_REQ_512P_T>({"VELK_Rf_StartFdtUL_512p", 94, "RfTestCmdUTS_512P", "", kNoSupportRow},
                           [](auto req) { return VELK_Rf_StartFdtUL_512p(kLong, req); });
}

TEST_F(GsmTablesTest, MeasuresTheCountedStepsOfALongList) {
  Rf_DTS_REQ_512P_T req{};
  req.pl_cal = 1;
  // Two steps are counted, those with index 0 and 1. The band is set in steps 1 and 2, one on each
  // side of that limit.
  req.step_cnt = 2;
  req.PathLossDSS[1].band = req.PathLossDSS[2].band = FrequencyBand{0x105};
  Rf_DTS_CNF_512P_T cnf;
  RecordedTrace trace;
  ASSERT_EQ(VELK_Rf_StartFdtDL_Lpm_512p(kLong, &req, &cnf), VELK_SUCCESS);
  const simulator::Message sent = WaitForRequest(RF_TEST_CMD_START_FDT_DL_WAIT_RESULT_LPM_512P);
  // The band is cut to its low byte, so 0x105 arrives as 5. Step 2 is past the count and arrives
  // as 0, although the caller filled it in.
  EXPECT_EQ(sent.GetPayload("RFTestCmdDTS_Lpm_512P", "PathLossDSS[1].band"), 5);
  EXPECT_EQ(sent.GetPayload("RFTestCmdDTS_Lpm_512P", "PathLossDSS[2].band"), 0);
  const std::string lines = trace.Take();
  // The trace does not stop at the step count: it lists the results on to index 509, with zeros
  // for those not measured.
  for (const char* line : {"Index, Power, Valid_sample", " 1, -480, 1", " 2, 0, 0", " 509, 0, 0"}) {
    EXPECT_NE(lines.find(line), lines.npos) << line;
  }

  // Two answers in a row: the first has a bad status, the second has its peer data cut to 1000
  // bytes. The loop below makes one call for each.
  On(RF_TEST_CMD_START_FDT_DL_WAIT_RESULT_LPM_512P)
      .Set("param.dts_get_result_status", 3)
      .Then()
      .CutPeer(1000);
  for (int i = 0; i < 2; ++i)
    EXPECT_EQ(VELK_Rf_StartFdtDL_Lpm_512p(kLong, &req, &cnf), VELK_FAILED);
  EXPECT_EQ(cnf.PLResult.power[1], -480) << "it stays as it was";
  // The status says finished, but nothing was measured. This fetch clears the record, whereas the
  // two failed starts above left the old -480 in place.
  On(RF_TEST_CMD_GET_FDT_RESULT_EX_BIG_V2).Set("param.dts_get_result_status", 0);
  EXPECT_EQ(VELK_Rf_GetFdtDL_Lpm_512p(kLong, &cnf), VELK_FAILED) << "finished, but no data";
  EXPECT_EQ(cnf.PLResult.power[1], 0);
}

TEST_F(GsmTablesTest, SendsNoListThatHasNoRoom) {
  phone_.ForgetRequests();
  Rf_DTS_REQ_512P_T down{};
  // The limits differ by direction: 511 steps are too many for a downlink list, and 513 for an
  // uplink list.
  down.step_cnt = 511;
  EXPECT_EQ(VELK_Rf_StartFdtDLNotWaitResult_Lpm_512p(kLong, &down), VELK_INVALID_ARGUMENTS);
  Rf_UTS_REQ_512P_T up{};
  up.step_cnt = 513;
  EXPECT_EQ(VELK_Rf_StartFdtUL_512p(kLong, &up), VELK_INVALID_ARGUMENTS);
  RfNsftList_Req list{};
  // A list of the final test has room for 60 commands.
  list.cmd_count = 61;
  RfNsftList_Cnf reports;
  EXPECT_EQ(VELK_Rf_List_Mode_NSFT_Start(kLong, &list, &reports), VELK_INVALID_ARGUMENTS);
  // This step fails differently: the arguments are good, but the size of the target's buffer is no
  // longer known, so the call gives VELK_FAILED instead of VELK_INVALID_ARGUMENTS. It stays last
  // because it changes the state of the handle.
  MHA::Instance().FindHandle(0)->Get<ControlBuffer>().ForgetTarget();
  const Rf_UTS_REQ_BIG_T big{};
  EXPECT_EQ(VELK_Rf_StartFdtUL_Big(kLong, &big), VELK_FAILED) << "longer than the target's buffer";
  EXPECT_TRUE(phone_.Requests().empty());
}

TEST_F(GsmTablesTest, RunsTheFinalTestAsAList) {
  constexpr char kList[] = "RfTestCmdListModeNSFTV5";
  RfNsftList_V5_Req req{};
  req.cmd_count = 4;
  req.Antenna = 2;
  // Sync and receive powers are multiplied by 8 for the wire: -60 becomes -480, and the -102 of
  // the measurement becomes -816. The -7 of the trigger is a transmit power and goes out as it is.
  req.command[0].sync = {{RF_NSFT_SYNC}, 2, 62, -60, 3, 4};
  req.command[1].trigger = {{RF_NSFT_TRIGGER}, 2, 62, 5, 6, -7};
  req.command[2].measure = {{RF_NSFT_MEASURE}, 2, 62, 5, 6, {1, 2}, -102, {0, 0, 0, 0, 0, 0, 0, 9}};
  // 7 is no known type of command. Its parameters are not copied, so arfcn arrives as 0 although
  // every number given here is non-zero, but the step still counts among the four.
  req.command[3].trigger = {{7}, 2, 62, 5, 6, -7};
  RfNsftList_V5_Cnf cnf;
  ASSERT_EQ(VELK_Rf_List_Mode_NSFT_Start_V5(kLong, &req, &cnf), VELK_SUCCESS);
  const simulator::Message sent = WaitForRequest(RF_TEST_CMD_LIST_MODE_NSFT_START_V5);
  EXPECT_EQ(sent.Get("param.List_Mode_NSFT_startV5.Antenna"), 2);
  for (const auto& [path, number] : NumbersByPath{{"param[0].sync.sync_power", -480},
                                                  {"param[0].sync.trx_type", 4},
                                                  {"param[1].trigger.tx_power", -7},
                                                  {"param[2].measure.rx_power", -816},
                                                  {"param[2].measure.repeat_count[7]", 9},
                                                  {"param[3].trigger.arfcn", 0}}) {
    EXPECT_EQ(sent.GetPayload(kList, path), number) << path;
  }
  EXPECT_EQ(std::tuple(cnf.report_count, cnf.report[1].cmd_type, cnf.report[1].status,
                       cnf.report[2].result.test.RX_level[1], cnf.report[3].status),
            std::tuple(4, 2, 3, 50, 0));
  ExpectSupportRow("VELK_Rf_List_Mode_NSFT_Start_V5", 125);
  ExpectSupportRow("VELK_Rf_List_Mode_NSFT_Start", 93);
}

TEST_F(GsmTablesTest, JudgesAListByItsLastSync) {
  constexpr char kReports[] = "RfTestResultListModeNSFTParam";
  constexpr char kCount[] = "param.result_List_Mode_NSFT_start.report_count";
  // The request stays empty throughout; the verdict depends on the prepared reports alone.
  const RfNsftList_Req req{};
  RfNsftList_Cnf cnf;
  const auto run = [&] { return VELK_Rf_List_Mode_NSFT_Start(kLong, &req, &cnf); };
  EXPECT_EQ(run(), VELK_FAILED) << "no report";
  On(RF_TEST_CMD_LIST_MODE_NSFT_START)
      .Set(kCount, 200)
      .Peer(kReports, {{"cmd_type[59]", 3}, {"report[59].test.BER_sum", 8}});
  EXPECT_EQ(run(), VELK_SUCCESS) << "no sync";
  EXPECT_EQ(std::tuple(cnf.report_count, cnf.report[59].result.test.BER_sum), std::tuple(60, 8u));
  // Both reports are syncs, and only the first has status 3. The call fails, so an earlier sync
  // does not make up for the last one. The reports are still handed over, as the -9 shows.
  On(RF_TEST_CMD_LIST_MODE_NSFT_START)
      .Set(kCount, 2)
      .Peer(kReports, {{"cmd_type[0]", 1},
                       {"report[0].sync.common.status", 3},
                       {"cmd_type[1]", 1},
                       {"report[1].sync.detected_foe", -9}});
  EXPECT_EQ(run(), VELK_FAILED);
  EXPECT_EQ(cnf.report[1].result.sync.detected_foe, -9);
  // One report is announced, but the peer data is a single byte, too short to hold it.
  On(RF_TEST_CMD_LIST_MODE_NSFT_START).Set(kCount, 1).Peer("\3");
  EXPECT_EQ(run(), VELK_FAILED) << "the report is missing";
}

}  // namespace
