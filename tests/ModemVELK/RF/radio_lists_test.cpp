// Lists that the LTE and the NR radio run on their own, and their reports.
#include <gtest/gtest.h>

#include <memory>

#include "messages/modem/codes/rf_lte.h"
#include "messages/modem/codes/rf_nr.h"
#include "support/bytes.h"
#include "support/radio_test.h"
#include "support/recorded_trace.h"
#include "velk/rf_lte.h"
#include "velk/rf_nr.h"

namespace {

// The phone is scripted with these codes, while the sweeps below give 25, 73 and 81 as bare
// numbers for the same commands, so both places have to change together. kFr2List goes with kNr,
// the other three with kLte.
constexpr std::uint32_t kNsftList = 25, kFr2List = 62, kNsftListV2 = 73, kHoppingV3 = 81;

// Makes a record on the heap in which each byte, padding included, has the given value. A 16-bit
// member of Filled(1) thus reads 0x0101, or 257, and one of Filled(7) reads 0x0707; the tests rely
// on such numbers to tell written members from untouched ones. Setting raw memory suits only
// trivially copyable records.
template <class Record>
std::unique_ptr<Record> Filled(int byte) {
  auto record = std::make_unique<Record>();
  std::memset(record.get(), byte, sizeof(Record));
  return record;
}

// The base is set up for kLte, so tests of the NR radio name kNr themselves or build their own
// Sweep.
class RadioListsTest : public RadioTest {
 protected:
  RadioListsTest() : RadioTest(kLte) {}
};

TEST_F(RadioListsTest, CarriesTheLargestRecordsOverEachProtocol) {
  const auto cmd = Filled<ERf_FHC_Cmd>(0x55);  // all counts are above their arrays
  const auto ca_cmd = Filled<ERf_FHC_Cmd_CaMode>(0x55);
  std::string profile(64000, '\x55');
  for (const auto protocol : {VELK_MODEM_SRV_TST, VELK_MODEM_SRV_DHL, VELK_MODEM_SRV_MIPC}) {
    SCOPED_TRACE(protocol);
    // Closes whatever session is open, because each pass has to connect again with its own
    // protocol.
    VELK_Deinit();
    ASSERT_EQ(VELK_Init(nullptr), VELK_SUCCESS);
    ASSERT_EQ(Connect(0, protocol), VELK_SUCCESS);
    // Drops the requests recorded so far, so that the payload compared below belongs to this
    // protocol and not to an earlier pass.
    phone_.ForgetRequests();
    // Starts from zeros, so the 0x5555 expected below can only have come with the answer.
    const auto report = Filled<ERf_FHC_TRx_Rpt>(0);
    ASSERT_EQ(VELK_ERf_FHC(cmd.get(), kLong, report.get()), VELK_SUCCESS);
    // Comparing inside EXPECT_TRUE keeps a failure from printing two whole records.
    EXPECT_TRUE(phone_.WaitForRequest(kLte, ERF_TEST_CMD_START_FHC).Payload() == BytesOf(*cmd));
    EXPECT_EQ(report->band_rpt[9].tx_freq_rpt[21].txPowerDetectorValue[26], 0x5555);
    const auto ca_report = Filled<ERf_FHC_CaMode_Rpt>(0);
    ASSERT_EQ(VELK_ERf_FHC_CaMode(ca_cmd.get(), kLong, ca_report.get()), VELK_SUCCESS);
    EXPECT_EQ(ca_report->tx_type1_rpt[9].tx_freq_rpt[14].txPowerDetectorValue[10], 0x5555);

    // The last byte grows from 0x55 to 0x56, 0x57 and 0x58 over the three passes, so a profile
    // left from the previous pass would not match when read back.
    ++profile.back();
    // Holds a plain pointer into profile, which must keep its buffer until the write has returned.
    FR2SelfCalDataResult data{64000, profile.data()};
    NL1TST_FR2_WriteProfile_ReqParam req{};
    NL1TST_FR2_WriteProfile_CnfParam written;
    NL1TST_FR2_GetProfileInfo_CnfParam cnf;
    const auto back = Filled<NL1TST_FR2_GetProfileInfo_CnfPdu>(0);
    ASSERT_EQ(VELK_NRf_WriteFR2ProfileInfo(0, kLong, &req, &data, &written), VELK_SUCCESS);
    ASSERT_EQ(VELK_NRf_GetFR2ProfileInfo(0, kLong, &cnf, back.get()), VELK_SUCCESS);
    // Strings of different lengths are unequal, so this also requires the record read back to be
    // exactly 64000 bytes long.
    EXPECT_TRUE(BytesOf(*back) == profile);
  }
}

// A route whose band is 0 ends its list. The first list stops at index 2 and counts 2, the second
// stops at index 0 and counts 0, and the transmit list, where each band is nonzero from the fill,
// runs to all 16.
TEST_F(RadioListsTest, HopsUpToTheFirstRouteOfBand0) {
  const auto cmd = Filled<ERf_FHC_V2_CaMode_Cmd>(1);
  cmd->rx_type1_route[2].band = cmd->rx_type2_route[0].band = 0;
  const auto report = Filled<ERf_FHC_V2_CaMode_Rpt>(7);
  ASSERT_EQ(VELK_ERf_FHC_CaModeV2(cmd.get(), kLong, report.get()), VELK_SUCCESS);
  // The command was filled with ones, yet these 700 bytes are zero: what stands behind the end of
  // a list is not sent along.
  EXPECT_EQ(
      phone_.WaitForRequest(kLte, ERF_TEST_CMD_START_FHC_CA_MODE_V2).Payload().substr(304, 700),
      std::string(700, '\0'));
  EXPECT_EQ(std::tuple(report->rx_type1_route_num, report->rx_type2_route_num,
                       report->tx_type1_route_num),
            std::tuple(2, 0, 16));
  // Route 1 is the last one before the route of band 0, so its report has to be filled.
  EXPECT_EQ(report->rx_type1_rpt[1].rx_freq_rpt[14].rssi_d[8], -480);
  // The 7s from Filled are still there, which shows that a list of no routes leaves its reports
  // alone.
  EXPECT_EQ(report->rx_type2_rpt[0].band, 0x0707) << "not read";
  EXPECT_EQ(report->tx_type1_rpt[15].tx_freq_rpt[0].txPowerDetectorValue[12], 0x0101);
}

// Three numbers in each band tell how many routes of each kind it uses, and the routes of all
// bands lie one after another in three arrays. With band_num 2 the sums are 3 + 4 = 7, 1 + 0 = 1
// and 0 + 2 = 2; the third band with its 9s does not count.
TEST_F(RadioListsTest, HopsOverTheRoutesThatTheBandsUse) {
  RecordedTrace trace;
  const auto req = Filled<ERfTestCmd_StartFhcV3_Req_T>(0);
  FillDistinct(req.get(), 3);
  // Has to follow FillDistinct, which would overwrite these counts.
  req->band_info = {2, 0, {{1, 3, 1, 0, 0, 0, 0}, {3, 4, 0, 2, 0, 0, 0}, {5, 9, 9, 9, 0, 0, 0}}};
  const auto result = Filled<ERfTestCmd_StartFhcV3_Cnf_T>(0);
  const auto hop = [&] { return VELK_ERf_FHC_CaModeV3(req.get(), kLong, result.get()); };
  const auto sent = sweep_({"VELK_ERf_FHC_CaModeV3", 81, kNoSupportRow}, hop);
  const std::string bytes = BytesOf(*req);
  // Behind the 12 bytes of the head come three pairs of count and offset, low byte first: 7 at 0,
  // 1 at 0x023E = 574, and 2 at 0x02DA = 730, which is 574 + 156. The two bytes at offset 2 of the
  // record move to the end of the message.
  EXPECT_EQ(sent.local.substr(12), bytes.substr(0, 2) + bytes.substr(4, 98) +
                                       Bytes("0700 0000 0100 3E02 0200 DA02") + bytes.substr(2, 2));
  // Only the used routes travel, packed without gaps: 7 of 82 bytes, 1 of 156 and 2 of 1646. In
  // the record their arrays begin at 102, 1086 and 2022.
  EXPECT_EQ(sent.Payload(),
            bytes.substr(102, 574) + bytes.substr(1086, 156) + bytes.substr(2022, 3292));
  EXPECT_EQ(BytesOf(*result).substr(0, 6), Bytes("0700 0100 0200"));
  EXPECT_EQ(BytesOf(result->tx_type1_rpt[1]), BytesOf(req->tx_type1_cfg[1]).substr(0, 398));
  trace.Expect({"ERfTestCmdStartFhcCaV3:{", "--RX Type2 report--", "FHC_V3_Tx_Type1_Rpt_T"});

  phone_.On(kLte, kHoppingV3).Result(0);
  EXPECT_EQ(hop(), VELK_FAILED);
  // Counting the third band asks for 3 + 4 + 9 = 16 routes of the first kind, but the 984 bytes
  // between offsets 102 and 1086 hold only 12.
  req->band_info.band_num = 3;
  EXPECT_EQ(hop(), VELK_INVALID_ARGUMENTS);
}

TEST_F(RadioListsTest, SendsWhatAListOfPowersCounts) {
  RecordedTrace trace;
  const auto cmd = Filled<ERf_NSFT_List_Cmd>(2);  // two bands, two frequencies, ramps
  // Turns the last counted frequency from a ramp into a list of powers, so that both layouts occur
  // in one command.
  cmd->txCmd.band_param[1].freq_param[1].cmd_type = 0;
  // A value that success does not give, so the 0 expected later must have been written by the
  // call.
  std::uint32_t status = 9;
  const auto start = [&] { return VELK_ERf_Start_TxNsft(cmd.get(), kLong, &status); };
  const auto run = [](int size, char byte) { return std::string(size, byte); };
  // One frequency takes 40 bytes. A ramp fills the first 16, and the room for the list stays zero.
  const std::string ramp = run(16, 2) + run(24, 0);
  // The zero at byte 4 is the type. After it come 7 filled bytes and 12 zeros where the ramp would
  // go on, then two arrays of 8 bytes in which only the two counted entries are set.
  const std::string list = run(4, 2) + run(1, 0) + run(7, 2) + run(12, 0) + run(2, 2) + run(6, 0) +
                           run(2, 2) + run(6, 0);
  // A band takes 4 + 13 * 40 = 524 bytes. After two frequencies, 11 * 40 = 440 bytes remain empty,
  // and after two bands 8 * 524 more, so the whole payload is 5264 bytes long whatever the counts
  // are.
  EXPECT_EQ(Hex(sweep_({"VELK_ERf_Start_TxNsft", 25}, start).Payload()),
            Hex(run(22, 2) + ramp + ramp + run(440, 0) + run(4, 2) + ramp + list +
                run(440 + 8 * 524, 0) + run(6, 2)));
  EXPECT_EQ(status, 0u);

  // Each count is now 20 or more, above the 10 bands and 13 frequencies that there is room for.
  const auto with_path = Filled<ERf_NSFT_List_Ex_Cmd>(20);
  const auto sent = sweep_({"VELK_ERf_Start_TxNsftWithSignalPath", 56}, [&] {
    return VELK_ERf_Start_TxNsftWithSignalPath(with_path.get(), kLong, &status);
  });
  // That is 260 bytes more than without paths, two for each of the 10 * 13 frequencies.
  EXPECT_EQ(sent.Payload().size(), 5524u);
  EXPECT_EQ(sent.Payload()[16], 20) << "the count as it is";
  EXPECT_EQ(sent.Payload()[5516], 20) << "the last path";

  // The reason for the failure comes in two parts: the status in the message, and the details in a
  // record of their own after it.
  phone_.On(kLte, kNsftList)
      .Set("param.nsftResult.l1cStatus", 3)
      .Set("param.nsftResult.withParam", 1)
      .Peer("ERfNsftResultErrParam", {{"PCI", 77}});
  EXPECT_EQ(start(), VELK_FAILED);
  EXPECT_EQ(status, 3u);
  trace.Expect({"L1cStatus = 3, MB MIB decode error .", "PCI:77"});
}

// This generation reports failures differently from the list of powers above: when layer 1 gives
// up, the call still succeeds, and the caller has to look at l1cStatus in the report.
TEST_F(RadioListsTest, ReportsReceptionsOrWhereLayer1GaveUp) {
  const auto cmd = Filled<ERf_NSFT_List_RxTx_Cmd>(0);
  cmd->rxtxCmd.band_num = 3;
  // Only the last of the three bands has a frequency, so a walk through the list has to pass two
  // empty bands first.
  auto& band = cmd->rxtxCmd.band_param[2] = {41, 0, 1, {}};
  band.freq_param[0].rx_route_num = band.freq_param[0].rx_step_num = 2;
  const auto report = Filled<ERf_NSFT_List_RxTx_Rpt>(7);
  const auto start = [&] { return VELK_ERf_Start_TrxNsft(cmd.get(), kLong, report.get()); };
  EXPECT_EQ(sweep_({"VELK_ERf_Start_TrxNsft", 73, kNoSupportRow}, start).Payload(),
            BytesOf(*cmd).substr(0, 2588));
  // The report was full of 7s, so the call must have cleared all of it even though the phone had
  // nothing to tell.
  EXPECT_TRUE(BytesOf(*report) == std::string(sizeof *report, '\0')) << "no report in this mode";
  cmd->op_mode = 1;
  EXPECT_EQ(start(), VELK_SUCCESS);
  // Looks at the last counted step of the last route, where a wrong stride would show.
  EXPECT_EQ(report->band[2].freq[0].rx_route[1].rx_step[1].crcOK_cnt, 10);

  phone_.On(kLte, kNsftListV2)
      .Set("param.generalResult.l1cStatus", 4)
      .Peer("ERfNsftV2ResultErrParam", {{"pci", 77}});
  // The report carries status 4 and no bands, and the pci of 77 is taken from the error record.
  EXPECT_EQ(start(), VELK_SUCCESS);
  EXPECT_EQ(std::tuple(report->l1cStatus, report->band_num, report->err_param.pci),
            std::tuple(4, 0, 77));
}

TEST_F(RadioListsTest, TakesWhatAReportOfTheThirdGenerationCounts) {
  RecordedTrace trace;
  const auto cmd = Filled<ERf_NSFT_List_RxTx_V3_Cmd>(1);
  auto& frequency = cmd->rxtxCmd.band_param[0].freq_param[0];
  // Counts wider than one byte would read 257 from the fill, so they are set as numbers.
  frequency.tx_route_num = frequency.rx_route_num = frequency.rx_step_num = 1;
  const auto report = Filled<ERf_NSFT_List_RxTx_Rpt>(7);
  const auto start = [&] { return VELK_ERf_Start_TrxNsftV3(cmd.get(), kLong, report.get()); };
  const auto sent = sweep_({"VELK_ERf_Start_TrxNsftV3", 88}, start);
  EXPECT_EQ(std::tuple(sent.local.size(), sent.Payload()), std::tuple(12, BytesOf(*cmd)));
  // 257 is 0x0101, a 16-bit member of the command filled with ones.
  trace.Expect({"schdlSetting -> tdd_dl_sync_time:  257", "specify_pwr_step_cmd->start_power: 257",
                "rx_step[0] - rssiPath1: -480"});
  // The same command takes only 876 bytes here, while the call above sends the whole record.
  const auto cut = sweep_({"VELK_ERf_Start_TrxNsftV3_Ex", 141, kNoSupportRow}, [&] {
    return VELK_ERf_Start_TrxNsftV3_Ex(cmd.get(), kLong, report.get());
  });
  EXPECT_EQ(cut.Payload().size(), 876u);

  // A hand-made answer whose head ends in a step count of 7, more than the command may ask for.
  // The count is passed on as it came, step 4 is filled from the 2s, and route 1 keeps the 7s of
  // the fill.
  phone_.On(kLte, ERF_TEST_CMD_START_NSFT_TX_RX_LIST_V3)
      .Peer(Bytes("01 00  03 01  00 01  09 07") + std::string(80, '\2'));
  EXPECT_EQ(start(), VELK_SUCCESS);
  const auto& routes = report->band[0].freq[0].rx_route;
  EXPECT_EQ(std::tuple(routes[0].rx_step_num, routes[0].rx_step[4].crcNG_cnt, routes[1].route_idx),
            std::tuple(7, 0x0202, 7));
  // An answer without any data is no failure; it reads as a report of no bands.
  phone_.On(kLte, ERF_TEST_CMD_START_NSFT_TX_RX_LIST_V3).Peer("");
  EXPECT_EQ(start(), VELK_SUCCESS);
  EXPECT_EQ(report->band_num, 0);
  // Even when the call fails, the status that explains it is still handed over.
  phone_.On(kLte, ERF_TEST_CMD_START_NSFT_TX_RX_LIST_V3)
      .Result(0)
      .Set("param.generalResult.l1cStatus", 5);
  EXPECT_EQ(start(), VELK_FAILED);
  EXPECT_EQ(report->l1cStatus, 5u);
  // Six steps are one too many, and the call is refused because of its arguments.
  frequency.rx_step_num = 6;
  EXPECT_EQ(start(), VELK_INVALID_ARGUMENTS);
}

TEST_F(RadioListsTest, SendsTheNrBandsInUse) {
  RecordedTrace trace;
  const auto list = Filled<NRfTestCmd_Nsft_StartNsftTxRxList_ReqPdu>(3);
  const auto report = Filled<NRfTestCmd_Nsft_StartNsftTxRxList_CnfPdu>(7);
  const auto start = [&] { return VELK_NRf_Start_TrxNsftV7_r(0, list.get(), kLong, report.get()); };
  // The sweep_ of the fixture belongs to LTE, so the NR calls need their own.
  const Sweep nr(phone_, 101);
  const auto sent = nr({"VELK_NRf_Start_TrxNsftV7", 13, kNoSupportRow}, start);
  // Three bands are sent as 16 + 3 * 1188 = 3580 bytes.
  EXPECT_EQ(std::tuple(sent.local.size(), sent.Payload().size()), std::tuple(12, 3580));
  // Band 3 still has the 7 of the fill, since only three bands were reported.
  EXPECT_EQ(
      std::tuple(report->bandNum, report->bandReport[2].freqNum, report->bandReport[3].freqNum),
      std::tuple(3, 3, 7));
  trace.Expect({"bandParam[2].freqParam[2]:", "NRfTestCmd_Nsft_List_RxTx_Freq:{",
                "NRfTestCmd_NSFT_List_Rx_Freq_Rpt:{"});
  // Counts far above the arrays are cut when the payload is built: it ends after eight bands, at
  // 16 + 8 * 1188 = 9520 bytes.
  list->bandNum = list->bandParam[7].freqNum = 255;
  phone_.On(kNr, NL1TST_VELK_CMD_LIST_NSFT).Peer("");
  EXPECT_EQ(nr({"VELK_NRf_Start_TrxNsftV7", 13, kNoSupportRow}, start).Payload().size(), 9520u);
  EXPECT_EQ(report->bandNum, 0);
}

// Steps of these types, all with the same parameters.
std::string ListOf(const std::vector<std::uint16_t>& types, const std::string& parameters) {
  std::string list;
  // Each unit takes 8 bytes, so 8 times the number of units is the place right after the last one,
  // where the shared parameters start. For 13 types that is 104, the ParamMemOffset that the trace
  // is expected to show.
  for (const std::uint16_t type : types)
    list += BytesOf(RfSequencerRequestUnit{type, 5, std::uint16_t(8 * types.size()), 0});
  return list + parameters;
}

// Runs the same list twice on each radio: once at once, with the reports in the answer, and once
// armed by a trigger and fetched later by a query. Both ways must give the same report.
TEST_F(RadioListsTest, RunsSequencesAtOnceOrOnASignal) {
  struct Radio {
    std::uint16_t request;
    std::uint32_t start_code, trigger_code, query_code;
    // The types come from the LTE calls, but the NR calls are stored in them too, so the
    // signatures of both families have to stay alike.
    decltype(&VELK_ERf_SfftListModeStart_V8_r) start;
    decltype(&VELK_ERf_RxTriggerSfftListModeStart_r) trigger;
    decltype(&VELK_ERf_SfftListModeReportQuery_V9_r) query;
    std::vector<std::uint16_t> types;
    std::vector<std::string_view> at_once, triggered;
  } radios[] = {
      {91,
       148,
       157,
       151,
       VELK_ERf_SfftListModeStart_V8_r,
       VELK_ERf_RxTriggerSfftListModeStart_r,
       VELK_ERf_SfftListModeReportQuery_V9_r,
       {145, 101, 126, 155, 99, 100, 136, 146, 150, 149, 270, 33038, 32898},
       {"EL1TST_SEQUENCER_CMD_LINE_REQ_PDU_UNIT_T:{ Index: 1, Type: 101, Time: 5, ParamMemOffset: "
        "104,",
        "ERfTestCmdSetTxCfg:{", "mix_rx_tx_force_mode:{", "Change Freq Bitmap:{ Bitmap: 16843009 }",
        "PUSCH TX status:{ L1Status: 0 }", "ERfTestCmd_FetchTxIndicator_CnfParam:{",
        "Force Tas status:{ rat_idx: 0 }"},
       {"ERfTestCmd_RxtriggerListMode_V9_ReqParam:{", "ERfTestCmd_SensitivityQueryV4_CnfParam:{",
        "Dummy step", "Unknown step"}},
      {101,
       74,
       100,
       94,
       VELK_NRf_Sfft_List_Mode_Start_V8_r,
       VELK_NRf_Rx_Trigger_Sfft_List_Mode_Start_r,
       VELK_NRf_Sfft_List_Mode_Report_Query_V9_r,
       {3, 98, 92, 89, 43, 95, 87, 270, 33038},
       {"NL1TST_SEQUENCER_CMD_LINE_REQ_PARAM_T:{", "forcePuschTxReq:{",
        "{ OpMode: 1, RxRoute: 257 }", "NL1TSTCmd_Sfft_List_CnfParam:{ CnfPduUnitCount: 9 }",
        "NL1TST_CMD_GENERAL_RESULT:{", "NRfTestResult_GetMixRxReportV7:{"},
       {"NL1TSTCmd_SensitivityQuery_V9_CnfParam:{", "MMRfTestCmd_EnRxTrigger_CnfParam:{",
        "Dummy step"}},
  };
  RecordedTrace trace;
  for (Radio& radio : radios) {
    const std::string list = ListOf(radio.types, std::string(96, '\1'));
    // The number of steps has to agree with the list, because the units carry no end mark.
    RfTriggeredList req{{}, {0, std::uint16_t(radio.types.size())}, {}};
    RfSequencerReport cnf{};
    // The 'x' marks bytes that were not written, which is how the length of the report is found
    // below.
    std::string report(2000, 'x');
    const auto start = [&](int length, int room) {
      return radio.start(0, kLong, &req.cmdline_list_mode_cmd, list.data(), length, &cnf,
                         report.data(), room);
    };
    ASSERT_EQ(start(list.size(), 2000), VELK_SUCCESS);
    const auto sent = phone_.WaitForRequest(radio.request, radio.start_code);
    EXPECT_EQ(std::tuple(sent.local.substr(12), sent.Payload()),
              std::tuple(BytesOf(req.cmdline_list_mode_cmd), list));
    trace.Expect(radio.at_once);
    const std::string whole = report.substr(0, report.find_last_not_of('x') + 1);
    // One byte less than the report needs is a failure, not a shortened report.
    EXPECT_EQ(start(list.size(), whole.size() - 1), VELK_FAILED);
    EXPECT_EQ(start(list.size() - 95, whole.size()), VELK_SUCCESS)
        << "parameters outside of the list";
    // 16 bytes hold two units, while the command counts 13 or 9.
    EXPECT_EQ(start(16, 2000), VELK_FAILED) << "fewer steps than are counted";
    EXPECT_EQ(cnf.cmdline_rpt_cnt, 2);
    EXPECT_EQ(start(-1, 2000), VELK_INVALID_ARGUMENTS);
    EXPECT_EQ(start(list.size(), -1), VELK_INVALID_ARGUMENTS);

    MMRfTestCmd_EnRxTrigger_CnfParam window;
    const auto trigger = [&] {
      return radio.trigger(0, kLong, &req, list.data(), list.size(), &window);
    };
    const auto query = [&](std::size_t steps) {
      return radio.query(0, kLong, radio.types.data(), steps, &cnf, report.data(), 2000);
    };
    report.assign(2000, 'x');
    ASSERT_EQ(trigger(), VELK_SUCCESS);
    // The triggered form sends a larger record, 44 bytes after the head, since it carries the
    // trigger settings as well.
    EXPECT_EQ(phone_.WaitForRequest(radio.request, radio.trigger_code).local.size(), 12u + 44);
    ASSERT_EQ(query(radio.types.size()), VELK_SUCCESS);
    EXPECT_TRUE(report.starts_with(whole));
    trace.Expect(radio.triggered);
    // Replaces the reports by 20 bytes of 0xFF while the count in the message stays, so the
    // results point outside of what has come.
    phone_.On(radio.request, radio.query_code).Do([](auto&, auto& answer) {
      answer.message.SetPayload(std::string(20, '\xFF'));
    });
    EXPECT_EQ(query(radio.types.size()), VELK_SUCCESS) << "results outside of the report";
    EXPECT_EQ(query(1), VELK_SUCCESS);
    trace.Expect({"Req and cnf count mismatch:{ Req: 1, Cnf: "});
    // Writes the words 0, 2 and 0 into the answer, four bytes further on for the second radio. The
    // trigger then fails, yet window still tells why.
    phone_.On(radio.request, radio.trigger_code)
        .Local(radio.request == 91 ? 12 : 16, Bytes("00000000 02000000 00000000"));
    EXPECT_EQ(trigger(), VELK_FAILED);
    EXPECT_EQ(window.rx_trigger_result, MMTST_RX_TRIGGER_CNF_WIN_ON_FAIL);
  }
}

// The transmit update gives no report, so four steps lead to three reports, and these are stored
// without a gap.
TEST_F(RadioListsTest, ReportsOnTheFr2StepsThatMeasure) {
  RecordedTrace trace;
  NL1TST_FR2_SFFT_ReqPdu steps[] = {{NRF_FR2_STEP_PUSCH_TX, {}},
                                    {NRF_FR2_STEP_TX_CFG_UPDATE, {}},
                                    {NRF_FR2_STEP_MIX_RX, {}},
                                    {NRF_FR2_STEP_MIX_RX, {}}};
  steps[3].param.fr2MixRxReq.startMixRxOpMode = 7;
  NL1TST_FR2_SFFT_CnfPdu reports[4]{};
  const auto run = [&](std::int32_t count, std::uint32_t expected) {
    const NL1TST_FR2_SFFT_ReqParam req{count};
    return VELK_NRf_FR2_SFFT_List_mode_r(0, kLong, &req, steps, expected, reports);
  };
  // Expecting one report per step is wrong here. The list is sent all the same, as its payload
  // below shows, but the call fails.
  EXPECT_EQ(run(4, 4), VELK_FAILED);
  EXPECT_EQ(reports[0].test_result, 0u);
  EXPECT_EQ(phone_.WaitForRequest(kNr, kFr2List).Payload(), BytesOf(steps));
  ASSERT_EQ(run(4, 3), VELK_SUCCESS);
  // Report 1 belongs to step 2, because step 1 has none.
  EXPECT_EQ(reports[1].param.Fr2MixRxRptCnf.rssi[3][9], -480);
  trace.Expect({"fr2TXcfgupdateReq:{", "Fr2PuschTxCnf:{", "Fr2MixRxRptCnf:{", "Fr2SensQCnf:{",
                "print buffer[600]"});
  EXPECT_EQ(run(0, 0), VELK_SUCCESS);
  EXPECT_EQ(run(-1, 0), VELK_INVALID_ARGUMENTS);
  // The count of 2 is in the message and its data follows. The reports are taken by that count and
  // not by the steps sent, which are none.
  phone_.On(kNr, kFr2List).Local(16, Bytes("02 00 00 00")).Peer(std::string(400, '\1'));
  EXPECT_EQ(run(0, 2), VELK_SUCCESS) << "more reports than steps";
}

}  // namespace
