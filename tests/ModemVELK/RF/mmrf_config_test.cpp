// How the multi-mode radio tells its capability and its configuration.
#include "ModemVELK/RF/MMRF/dynamic_query.h"
#include "ModemVELK/RF/MMRF/unexported.h"
#include "messages/modem/codes/rf_mmrf.h"
#include "mmrf_phone.h"
#include "velk/session.h"

namespace {

// Some tests write these codes as bare numbers: 303, 345 and 213 in the cancel test, 213 and 302
// in the table of count and fetch pairs. A changed constant has to be followed there too.
constexpr std::uint32_t kQuery = 182, kQueryV8 = 213, kQueryV9 = 264, kGoldenQuery = 302,
                        kSupportedItems = 303, kExtraBandItems = 345, kExtraBands = 346;

// Adds two kinds of scripted answers to the phone fixture: a sequence of rounds for one command,
// and a capability answer with one chosen word. Both replace what the phone would otherwise say
// for that command.
class MultiModeConfigTest : public MmrfPhone {
 protected:
  // Each round is a parameter and its data; the last one stays.
  using Rounds = std::vector<std::pair<std::string, std::string>>;
  // Chains the rounds into one script, so that the first request gets the first round, the next
  // one the second, and so on. Past requests are forgotten first, since the callers count how many
  // the query needs. Each round's parameter goes in at offset 16 of the local part.
  void AnswersInRounds(std::uint32_t code, const Rounds& rounds) {
    phone_.ForgetRequests();
    simulator::Script script = On(code);
    for (const auto& round : rounds) {
      // Compares addresses and not contents, because a round may equal the first one, as in the
      // case "a list twice", and still needs its own step.
      if (&round != &rounds.front()) script.Then();
      script.Local(16, round.first).Peer(round.second);
    }
  }
  // Builds 110 words of items, all zero but word 72, which holds split_bands, and the word at
  // index. The item is written last, so an index of 72 would overwrite split_bands. Each call
  // replaces the whole answer, so an item set by an earlier call is zero again.
  void HasCalibrationItem(std::size_t index, std::uint32_t word, std::uint32_t split_bands = 4) {
    std::string items = Zeros(440).replace(72 * 4, 4, Raw(split_bands));
    On(MMRF_TEST_CMD_GET_RF_CAPABILITY)
        .Peer(U32({1, 12, 16, 0}) + items.replace(index * 4, 4, Raw(word)));
  }
};

TEST_F(MultiModeConfigTest, TellsItsCapability) {
  // Four words precede the items, so 0x81 is item 1 and is traced there as the bits 10000001. The
  // result has just three words before them, which is why its 452 bytes are 12 + 440.
  On(MMRF_TEST_CMD_GET_RF_CAPABILITY).Peer(U32({1, 12, 16, 0xC, 0, 0x81}));
  const MMRfTestCmdRfCapabilityReq req{4, 400};
  MMRfTestCmdRfCapabilityCnf cnf;
  // Fills the result with a known pattern first, so that the zeros expected in the rest of it must
  // have been written by the call.
  Scramble(&cnf);
  ASSERT_EQ(VELK_MMRf_GetRfCapability(kLong, &req, 8, &cnf, 452), VELK_SUCCESS);
  EXPECT_EQ(Raw(cnf), U32({1, 2, 0xC, 0, 0x81}) + Zeros(432));
  ExpectSupportRow("VELK_MMRf_GetRfCapability", 1);
  ExpectTraced({"[  1] ratmap_cal_result_share_afc ", "00000000|10000001 ", "[ 82] reserved_1 ",
                "[109] support_extra_band_info "});

  Scramble(&cnf);
  // A result size of 16 is accepted, and the call then writes no further than that: the pattern
  // from byte 16 on must still be there.
  EXPECT_EQ(VELK_MMRf_GetRfCapability(kLong, &req, 8, &cnf, 16), VELK_SUCCESS);
  EXPECT_EQ(Raw(cnf).substr(16), Pattern(452).substr(16));
  // A request size one byte below the struct's 8 is refused as an argument error, while an answer
  // whose third word is 17 instead of 16 counts as a failure of the query.
  EXPECT_EQ(VELK_MMRf_GetRfCapability(kLong, &req, 7, &cnf, 452), VELK_INVALID_ARGUMENTS);
  On(MMRF_TEST_CMD_GET_RF_CAPABILITY).Peer(U32({1, 12, 17, 0}));
  EXPECT_EQ(VELK_MMRf_GetRfCapability(kLong, &req, 8, &cnf, 452), VELK_FAILED);
}

TEST_F(MultiModeConfigTest, TellsItsCarKits) {
  // Builds a parameter of 584 bytes, with kits at offset 4, the gsm count at 552 and the nr_rx
  // count at 580.
  const auto param = [](std::uint32_t kits, std::uint16_t gsm, std::uint16_t nr_rx) {
    // The "\5" needs a literal of its own: written together with the digits, the escape would take
    // in the next two and read as octal 501.
    return U32({7, kits}) + (std::string("\5") + "0123456789abcdef" + Zeros(527)) + U16({gsm, 6}) +
           Zeros(24) + U16({nr_rx, 0});
  };
  const MMRfTestCmdQueryCarKitMappingInfoReq req{1, 0x81, 3};
  const auto cnf = New<MMRfTestCmdQueryCarKitMappingInfoCnfV7>();
  // The first three cases raise one number each of the accepted param(1, 1, 1): the kits to 33, or
  // a list's count to 6. The last drops the final byte, leaving 583. The result must hold nothing
  // but zeros after each of them.
  for (const auto& bad :
       {param(33, 1, 1), param(1, 6, 1), param(1, 1, 6), param(1, 1, 1).erase(583)}) {
    Answers(MMRF_TEST_CMD_QUERY_CMR_INFO_V7, bad, Pattern(35));
    EXPECT_EQ(VELK_MMRf_QueryCarKitMappingInfoV7_r(0, kLong, &req, cnf.get()), VELK_FAILED);
    EXPECT_EQ(Raw(*cnf), Zeros(7980));
  }
  // The ten data bytes carry the NR receive entry first, in six bytes, and the GSM entry after it,
  // in four. In the result their order is the other way round: the GSM list starts at offset 556
  // and the NR one at 6178, each behind its own count.
  Answers(MMRF_TEST_CMD_QUERY_CMR_INFO_V7, param(1, 1, 1), U16({300, 78, 0x0201, 0x0908, 0x0B0A}));
  ASSERT_EQ(VELK_MMRf_QueryCarKitMappingInfoV7_r(0, kLong, &req, cnf.get()), VELK_SUCCESS);
  EXPECT_EQ(LastParam(MMRF_TEST_CMD_QUERY_CMR_INFO_V7), U16({1, 0x81, 3}));
  EXPECT_EQ(Raw(*cnf).substr(556, 6), U16({1, 0x0908, 0x0B0A}));
  EXPECT_EQ(Raw(*cnf).substr(6178, 8), U16({1, 300, 78, 0x0201}));
  ExpectTraced({" 5,                 0123456789abcdef", "    8,               9,              10,",
                "-NR RX Mapping Table-", "  300,   78,               1,               2"});

  // The sized form takes two calls. The first fills sized.cnt, here with 1 in the first and last
  // of eight counts, and the second sends these counts back in with one pointer per list.
  MMRfTestCmdQueryCarKitMappingInfoReq_DS_T sized{req, {}};
  ASSERT_EQ(VELK_MMRf_QueryCarKitMappingInfoV7_DS_cnt_r(0, kLong, &req, &sized.cnt), VELK_SUCCESS);
  EXPECT_EQ(Raw(sized.cnt), U32({1, 0, 0, 0, 0, 0, 0, 1}));
  std::uint8_t status = 0;
  MMRfCarKitOfBand gsm{};
  MMRfCarKitOfRxRoute nr_rx{};
  MMRfTestCmdQueryCarKitMappingInfoCnfV7_DS_DataPtr_T data{};
  data.status = &status, data.common_info = &cnf->common_info, data.gsm = &gsm;
  const auto fetch = [&] {
    return VELK_MMRf_QueryCarKitMappingInfoV7_DS_DataPtr_r(0, kLong, &sized, &data);
  };
  // The NR list was counted as 1 but its pointer is still null, which is an argument error. Lists
  // counted as 0 may keep null pointers, as the success after the next line shows.
  EXPECT_EQ(fetch(), VELK_INVALID_ARGUMENTS);
  data.nr_rx = &nr_rx;
  EXPECT_EQ(fetch(), VELK_SUCCESS);
  EXPECT_EQ(Raw(status) + Raw(nr_rx) + Raw(gsm), "\7" + U16({300, 78, 0x0201, 0x0908, 0x0B0A}));
  // With the count lowered to 0 the answer's one GSM entry has no room, so the fetch fails though
  // the pointer is set.
  sized.cnt.gsm = 0;
  EXPECT_EQ(fetch(), VELK_FAILED);
  for (const char* form : {"", "_DS_cnt", "_DS_DataPtr"}) {
    ExpectSupportRow(std::string("VELK_MMRf_QueryCarKitMappingInfoV7") + form, 120);
  }
}

// Covers the V7 results whose tables have a fixed size. The block numbers by route must come
// complete and within their table; otherwise the query fails.
TEST_F(MultiModeConfigTest, V7FillsRecordsOfFixedSize) {
  using Req = MMRfTestCmd_EN_QueryConfigV7;
  // Their counts are any numbers, which the printers mustn't follow.
  sweep_(
      {"VELK_MMRf_EN_QueryConfig_V7", 104, kNoSupportRow},
      [](auto... p) { return VELK_MMRf_EN_QueryConfig_V7_r(0, kLong, p...); }, PutParam<Req>(),
      GetPeerBytes<MMRfTestResult_EN_QueryConfigV7>());
  sweep_(
      {"VELK_MMRf_EN_QueryConfig_V7_2", 156},
      [](auto... p) { return VELK_MMRf_EN_QueryConfig_V7_2_r(0, kLong, p...); }, PutParam<Req>(),
      GetPeerBytes<MMRfTestResult_EN_QueryConfigV7_2>());

  const auto blocks = New<MMRfTestResult_EN_TrxBlkInfoByRouteV7>();
  ASSERT_EQ(VELK_MMRf_EN_QueryRunTimeBlkNumByRoute_V7_r(0, kLong, MMTST_RAT_NR, blocks.get()),
            VELK_SUCCESS);
  EXPECT_EQ(Sent(MMRF_TEST_CMD_EN_QUERY_BLK_NUM_BY_ROUTE).back().Get("param.rat"), 1);
  EXPECT_EQ(blocks->tx_blk_num_by_route[2][0].comp_route, 2);
  ExpectTraced({"  2,       bw0 (1)  bw1 (0)  bw2(0)  bw3 (0)", "RX Type1 runtime blk info done"});
  EXPECT_EQ(Traced().find("RX Type2 runtime"), std::string::npos);
  ExpectSupportRow("VELK_MMRf_EN_QueryRunTimeBlkNumByRoute_V7", 118);
  ExpectSupportRow("VELK_MMRf_EN_QueryRunTimeBlkNumByRoute_V7_2", 158);

  const auto more = New<MMRfTestResult_ENTrxBlkInfoByRouteV7_2>();
  const auto query = [&] {
    return VELK_MMRf_EN_QueryRunTimeBlkNumByRoute_V7_2_r(0, kLong, MMTST_RAT_LTE, more.get());
  };
  // One byte less than the 7206 of the result is enough to fail, and no part of the short answer
  // may show in the result.
  Answers(MMRF_TEST_CMD_EN_QUERY_BLK_NUM_BY_ROUTE_V7_2, "", Pattern(7205));
  EXPECT_EQ(query(), VELK_FAILED);
  EXPECT_EQ(Raw(*more), Zeros(7206));
  // Both answers have the full length of 6 + 7200 bytes, so the number of routes alone decides:
  // 300 fit the table and 301 don't.
  for (const std::uint16_t routes : {300, 301}) {
    Answers(MMRF_TEST_CMD_EN_QUERY_BLK_NUM_BY_ROUTE_V7_2, "", U16({0, routes, 0}) + Zeros(7200));
    EXPECT_EQ(query(), routes == 300 ? VELK_SUCCESS : VELK_FAILED);
  }
}

// Runs the same answer through both layouts, command 150 for the small table and 159 for the large
// one. The small one takes 100 routes and refuses 101, which the large one still takes; 301 are
// too many for both.
TEST_F(MultiModeConfigTest, V7RefusesPowersThatExceedTheirTable) {
  const auto small = New<MMTST_TX_ROUTE_INFO_EXT_T>();
  const auto large = New<MMTST_TX_ROUTE_INFO_EXT_2_T>();
  const struct {
    std::uint16_t routes, segments;
    VELK_RESULT small, large;
  } kCases[] = {{100, 4, VELK_SUCCESS, VELK_SUCCESS},
                {101, 4, VELK_FAILED, VELK_SUCCESS},
                {301, 4, VELK_FAILED, VELK_FAILED},
                {1, 5, VELK_FAILED, VELK_FAILED},
                {0, 5, VELK_SUCCESS, VELK_SUCCESS}};
  // The segment count stands in the first route, so a 5 there is refused with one route but passes
  // with none, when no route is looked at.
  for (const auto& told : kCases) {
    for (const int code : {150, 159}) {
      Answers(code, "", U16({told.routes, 0, 1, 2, told.segments}) + Zeros(9594));
    }
    EXPECT_EQ(VELK_MMRf_GetMaxPrfPerRoute_V7_r(0, kLong, 1, small.get()), told.small);
    EXPECT_EQ(VELK_MMRf_GetMaxPrfPerRoute_V7_2_r(0, kLong, 1, large.get()), told.large);
    // The number of routes is stored as told even when it was refused, so a caller can't take it
    // as an index limit without looking at the result first.
    EXPECT_EQ(small->tx_comp_route_used, told.routes);
  }
  ExpectSupportRow("VELK_MMRf_GetMaxPrfPerRoute_V7", 150);
  ExpectSupportRow("VELK_MMRf_GetMaxPrfPerRoute_V7_2", 159);
}

// Counts the V7 lists, then fetches them with those counts, first with the extended lists and then
// without. Each count has to equal or exceed what the answer brings, or nothing is copied.
TEST_F(MultiModeConfigTest, V7IsCountedAndFetchedInRounds) {
  const MMRfTestCmd_EN_QueryConfigV7 req{MMTST_RAT_NR};
  MMRfTestCmd_EN_QueryV7_DynSize_V2_T sized{req.rat, {}};
  ASSERT_EQ(VELK_MMRf_EN_QueryConfig_V7_DQ_cnt_EXT_r(0, kLong, &req, &sized.cnt, true, true),
            VELK_SUCCESS);
  // The two flags swap lists: 0x1C0137 has bits 18 to 20 in place of bits 3, 6 and 7. The counts
  // follow that, with zeros in places 3, 6 and 7 and the three extended ones at the end. The plain
  // query further down asks for 0x1FF, the bits 0 to 8.
  EXPECT_EQ(Raw(sized.cnt), U32({3, 3, 3, 0, 3, 3, 0, 0, 3, 3, 1, 1}));
  EXPECT_EQ(Sent(kQuery).size(), 2u);
  // The second round still asks for the full mask. V7 repeats its whole request, while V8 asks
  // just for what is left.
  EXPECT_EQ(LastParam(kQuery), U32({1, 0x1C0137}));

  MMTST_TRX_BAND_INFO_T bands[3]{};
  MMTST_PARTIAL_FREQ_INFO_T partial[3];
  MMTST_TX_INFO_T tx[3];
  MMTST_TX_INFO_V2_T tx_v2[3];
  MMTST_RX_T1_INFO_T type1[3];
  MMTST_RX_T2_INFO_T type2[3];
  MMTST_TRX_ROUTE_PAIRING_INFO_T pairs[3];
  MMTST_RX_GM_INFO_T gains;
  MMTST_RX_GM_INFO_V2_T gains_v2;
  // The base part also points to the plain tx and gain lists, which the extended query doesn't ask
  // for, because the plain query later fetches into the same base.
  MMRfTestResult_EN_QueryConfigV7_DynSize_DataPtr_V2_T data{
      {bands, partial, partial, tx, type1, type2, &gains, &gains, pairs},
      tx_v2,
      &gains_v2,
      &gains_v2};
  const auto fetch = [&] {
    return VELK_MMRf_EN_QueryConfig_V7_DQ_data_EXT_r(0, kLong, &sized, &data, true, true);
  };
  // One list with too little room stops the whole fetch: the bands had room enough, yet their
  // zeroed array must stay as it was.
  sized.cnt.tx_info_ext = 2;
  EXPECT_EQ(fetch(), VELK_FAILED);
  EXPECT_EQ(bands[0].band, 0);
  sized.cnt.tx_info_ext = 3;
  ASSERT_EQ(fetch(), VELK_SUCCESS);
  EXPECT_EQ(tx_v2[2].band, 41);
  EXPECT_EQ(gains_v2.rx_cal_info.t1_dlpow_default[0], -1920);
  // The traced pair shows the scale of the gain values: -1920 / 32 = -60.
  ExpectTraced({"tx_info_ext 2/3", "    2,   41,   False,False",
                "    2,   41,          2,        0,        0,  20000",
                "Cal Info [LPM] t1_dlpow_default[0] = -1920 (After scale: -60)"});

  MMRfTestCmd_EN_QueryV7_DynSize_T plain{req.rat, {}};
  ASSERT_EQ(VELK_MMRf_EN_QueryConfig_V7_DQ_cnt_r(0, kLong, &req, &plain.cnt), VELK_SUCCESS);
  ASSERT_EQ(VELK_MMRf_EN_QueryConfig_V7_DQ_data_r(0, kLong, &plain, &data.base), VELK_SUCCESS);
  EXPECT_EQ(LastParam(kQuery), U32({1, 0x1FF}));
  EXPECT_EQ(tx[1].band, 3);
  EXPECT_EQ(gains.rx_cal_info.seq_t1_num, 1);

  // Eleven steps of type 1, and no lists.
  Answers(kQuery, U32({0x1C0137}) + Zeros(92), Zeros(370) + U16({11}) + Zeros(736));
  // Zero counts match an answer without list entries, so room isn't the issue here. What is
  // refused is the step total, traced as 11 against a limit of 10.
  sized.cnt = {};
  EXPECT_EQ(fetch(), VELK_FAILED);
  ExpectTraced({"totalHpmRxT1Step 11/10"});
}

// Fetches block counts and powers in the old and the new layout from one count each. The layouts
// differ in the bit that is asked for: 0xE00 has bit 11 for the transmit blocks where 0x200600 has
// bit 21, and the powers move from bit 12 to bit 22.
TEST_F(MultiModeConfigTest, V7HasBlockCountsAndPowersInBothLayouts) {
  MMRfTestCmd_EN_TrxBlkInfoByRouteV7_DynSize_T blocks{};
  MMTST_ROUTE_BLK_INFO_T rx[3];
  MMTST_TX_ROUTE_BLK_INFO_T tx[3];
  MMTST_TX_ROUTE_BLK_INFO_V2_T tx_v2[3];
  MMRfTestResult_EN_TrxBlkInfoByRouteV7_DynSize_DataPtr_T first{rx, rx, tx};
  MMRfTestResult_EN_TrxBlkInfoByRouteV7_DynSize_DataPtr_V2_T second{rx, rx, tx_v2};
  ASSERT_EQ(
      VELK_MMRf_EN_QueryRunTimeBlkNumByRoute_V7_DQ_cnt_r(0, kLong, blocks.rat, &blocks.cnt, true),
      VELK_SUCCESS);
  EXPECT_EQ(LastParam(kQuery), U32({0, 0x200600}));
  ASSERT_EQ(VELK_MMRf_EN_QueryRunTimeBlkNumByRoute_V7_DQ_data_V2_r(0, kLong, &blocks, &second),
            VELK_SUCCESS);
  ASSERT_EQ(VELK_MMRf_EN_QueryRunTimeBlkNumByRoute_V7_DQ_data_r(0, kLong, &blocks, &first),
            VELK_SUCCESS);
  EXPECT_EQ(LastParam(kQuery), U32({0, 0xE00}));
  // The third entry has route 2 in both layouts, so the sum is 4. The 82 below is built the same
  // way, from band 41 twice.
  EXPECT_EQ(tx[2].comp_route[0] + tx_v2[2].comp_route[0], 4);

  const MMRfTestCmd_EN_QueryConfigV7 req{};
  MMRfTestResult_MaxPrf_DynSize_Cnt_T cnt;
  ASSERT_EQ(VELK_MMRf_GetMaxPrfPerRoute_V7_DQ_cnt_r(0, kLong, &req, &cnt, false), VELK_SUCCESS);
  EXPECT_EQ(LastParam(kQuery), U32({0, 0x1000}));
  const MMRfTestCmd_MaxPrf_DynSize_T sized{req.rat, cnt.tx_maxprf_size};
  MMTST_TX_INFO_EXT_T powers[3];
  MMTST_TX_INFO_EXT_V2_T powers_v2[3];
  MMRfTestResult_MaxPrf_DynSize_DataPtr_T to{powers};
  MMRfTestResult_MaxPrf_DynSize_DataPtr_V2_T to_v2{powers_v2};
  ASSERT_EQ(VELK_MMRf_GetMaxPrfPerRoute_V7_DQ_data_r(0, kLong, &sized, &to), VELK_SUCCESS);
  ASSERT_EQ(VELK_MMRf_GetMaxPrfPerRoute_V7_DQ_data_V2_r(0, kLong, &sized, &to_v2), VELK_SUCCESS);
  EXPECT_EQ(LastParam(kQuery), U32({0, 0x400000}));
  EXPECT_EQ(powers[2].band + powers_v2[2].band, 82);
  // Starts with seven entries to show that the query sets the list's size to the three it got and
  // doesn't append to it.
  MMTST_TX_ROUTE_INFO_EXT_DQ_T list(7);
  EXPECT_EQ(VELK_MMRf_GetMaxPrfPerRoute_V7_DQ_r({0, "Test"}, kLong, req.rat, &list), VELK_SUCCESS);
  EXPECT_EQ(list.size(), 3u);

  // A result of 2 is told apart from other refusals: it becomes VELK_NOT_IMPLEMENTED for counting
  // as well as for fetching.
  On(kQuery).Result(2);
  EXPECT_EQ(VELK_MMRf_GetMaxPrfPerRoute_V7_DQ_cnt_r(0, kLong, &req, &cnt, false),
            VELK_NOT_IMPLEMENTED);
  EXPECT_EQ(VELK_MMRf_GetMaxPrfPerRoute_V7_DQ_data_r(0, kLong, &sized, &to), VELK_NOT_IMPLEMENTED);
  EXPECT_EQ(
      VELK_MMRf_EN_QueryRunTimeBlkNumByRoute_V7_DQ_cnt_r(0, kLong, req.rat, &blocks.cnt, false),
      VELK_NOT_IMPLEMENTED);
}

// A round starts with a mask of the lists it brings, followed by a slot of two 16-bit numbers per
// list, the first being the entries. The query goes on until the masks together cover the 3 it
// asked for. Malformed rounds fail at once, while well-formed ones that don't help are retried up
// to 8 requests.
TEST_F(MultiModeConfigTest, RoundsEndAsTheirAnswersSay) {
  const std::string bands = U32({1}) + U16({2, 4}), partial = U32({2}) + U16({0, 0, 1, 0});
  const struct {
    const char* what;
    Rounds rounds;
    VELK_RESULT result;
    std::size_t requests, bands;
  } kCases[] = {
      {"a list twice",
       {{bands, Zeros(12)}, {bands, Zeros(12)}, {partial, Zeros(12)}},
       VELK_SUCCESS,
       3,
       4},
      {"nothing", {{U32({0}), ""}}, VELK_INVALID_ARGUMENTS, 8, 0},
      {"more than was asked", {{U32({7}) + Zeros(12), ""}}, VELK_INVALID_ARGUMENTS, 8, 0},
      {"no mask", {{"", ""}}, VELK_FAILED, 1, 0},
      {"half a slot", {{bands.substr(0, 7), Zeros(12)}}, VELK_FAILED, 1, 0},
      {"a byte short", {{bands, Zeros(11)}}, VELK_FAILED, 1, 0},
      {"the second list short", {{U32({3}) + U16({1, 0, 1, 1}), Zeros(12)}}, VELK_FAILED, 1, 0},
  };
  for (const auto& test : kCases) {
    SCOPED_TRACE(test.what);
    AnswersInRounds(kQuery, test.rounds);
    MMRfTestResult_EN_QueryConfigV7_DYN lists;
    // The lists are grown by the query itself, so this form needs no counting call. The mask 3
    // asks for the lists of bits 0 and 1, and the last request must still carry both.
    EXPECT_EQ(VELK_MMRf_EN_Dynamic_Query_r({0, "Test"}, kLong, {MMTST_RAT_LTE, 3}, &lists),
              test.result);
    EXPECT_EQ(Sent(kQuery).size(), test.requests);
    EXPECT_EQ(LastParam(kQuery), U32({0, 3}));
    EXPECT_EQ(lists.band_info.size(), test.bands);
  }
}

TEST_F(MultiModeConfigTest, ACancelEndsAQueryWhereverItIs) {
  // Cancels from within the phone's handling of the request and then stays silent, so the query is
  // caught while it waits for this very command.
  const auto cancels = [&](std::uint32_t code) {
    phone_.ForgetRequests();
    On(code).Result(0).Do([](auto&, auto&) { VELK_CancelAllBlockingCall(); }).Silent();
  };
  {
    // A cancel sticks to the call object it hits. The second query under the same object ends
    // before it sends anything, so the request count stays at 1.
    const CVELKFunLogSentry call(0, "Test");
    MMRfTestResult_EN_QueryConfigV7_DYN lists;
    ASSERT_EQ(VELK_MMRf_EN_Dynamic_Query_r(call, kLong, {MMTST_RAT_LTE, 1}, &lists), VELK_SUCCESS);
    VELK_CancelAllBlockingCall();
    EXPECT_EQ(VELK_MMRf_EN_Dynamic_Query_r(call, kLong, {MMTST_RAT_LTE, 1}, &lists), VELK_CANCELED);
    EXPECT_EQ(Sent(kQuery).size(), 1u);
  }
  const MMRfTestCmd_EN_QueryConfigV9 req{MMTST_RAT_LTE, {1}};
  MMRfTestResult_EN_QueryConfigV9 lists{};
  cancels(303);
  EXPECT_EQ(VELK_MMRf_EN_Dynamic_Query_V9_DQ_cnt_r(0, kLong, &req, &lists), VELK_CANCELED);
  cancels(345);
  EXPECT_EQ(VELK_MMRf_EN_Band_Info_Dynamic_Query_cnt_r(0, kLong, &req, &lists), VELK_CANCELED);
  // Cancelled while it asks which band items there are, the query must not go on to ask for the
  // bands themselves.
  EXPECT_TRUE(Sent(kExtraBands).empty());

  const MMRfTestCmd_EN_QueryConfigV8 req_v8{};
  MMRfTestResult_EN_QueryConfigV8_DynSize_Cnt_T cnt;
  HasCalibrationItem(65, 0x7000000 << 2, 3);
  cancels(213);
  EXPECT_EQ(VELK_MMRf_EN_Dynamic_Query_V8_DQ_cnt_r(0, kLong, &req_v8, &cnt), VELK_CANCELED);
}

// Follows V8 from counting to fetching, then to what happens when the target leaves out entries,
// refuses the query or sends empty lists.
TEST_F(MultiModeConfigTest, V8IsCountedAndFetchedInRounds) {
  MMRfTestCmd_EN_QueryConfigV8 req{};
  req.rat = MMTST_RAT_NR;
  MMRfTestResult_EN_QueryConfigV8_DynSize_Cnt_T cnt{};
  // Items 19 to 22 aren't part of this query's mask 0x7863FFF, so their counts are left alone, and
  // the 9 must survive in place 21.
  cnt.et_route_info = 9;
  ASSERT_EQ(VELK_MMRf_EN_Dynamic_Query_V8_DQ_cnt_r(0, kLong, &req, &cnt), VELK_SUCCESS);
  EXPECT_EQ(Raw(cnt),
            U32({3, 3, 3, 3, 3, 3, 3, 1, 1, 3, 3, 3, 3, 3, 0, 0, 0, 3, 3, 0, 0, 9, 0, 3, 3, 3, 3}));
  // Each round asks just for the bits still missing. After two rounds those are 0x7800000, the
  // bits 23 to 26.
  ASSERT_EQ(Sent(kQueryV8).size(), 3u);
  EXPECT_EQ(Sent(kQueryV8)[0].local.substr(12), U32({1, 0x7863FFF, 0, 0, 0}));
  EXPECT_EQ(LastParam(kQueryV8), U32({1, 0x7800000, 0, 0, 0}));

  MMTST_TX_CAL_IDX_INFO_V8_T tx[3];
  MMTST_ET_ROUTE_INFO_V8_T et[3]{};
  MMRfTestResult_EN_QueryConfigV8_DynSize_DataPtr_T data{};
  data.tx_cal_idx_info = tx, data.et_route_info = et;
  ASSERT_EQ(VELK_MMRf_EN_Dynamic_Query_V8_DQ_data_r(0, kLong, &req, &data), VELK_SUCCESS);
  EXPECT_EQ(tx[2].band, 41);
  ExpectTraced(
      {"    2,   41,          2,      1,   20000,       0,       0,       0,       0, 23.00,  0.00",
       "Cal [LPM] [T1]  Seq T1 Num = 1", "-RX Type2 Split Band Information-"});
  ASSERT_EQ(VELK_MMRf_EN_QueryEtDpd_V8_DQ_cnt_r(0, kLong, &req, &cnt), VELK_SUCCESS);
  // Unlike the count above, this one clears the counts it doesn't ask for: the 3s from before are
  // gone and just the places 19 to 22 are filled. Counts of the other lists have to be used before
  // this call.
  EXPECT_EQ(Raw(cnt), Zeros(76) + U32({3, 3, 3, 3}) + Zeros(16));
  ASSERT_EQ(VELK_MMRf_EN_QueryEtDpd_V8_DQ_data_r(0, kLong, &req, &data), VELK_SUCCESS);
  EXPECT_EQ(et[2].band, 41);

  // A calibration index without a band is a gap.
  HasCalibrationItem(65, 0x10 << 2);
  // Slot 4 tells two entries of 60 bytes, the first with band 0. That one is skipped and the
  // second moves up, so the pattern lands in tx[0].
  Answers(kQueryV8, U32({0x10, 0, 0, 0}) + Zeros(16) + U16({2, 0}), Zeros(60) + Pattern(60));
  ASSERT_EQ(VELK_MMRf_EN_Dynamic_Query_V8_DQ_data_r(0, kLong, &req, &data), VELK_SUCCESS);
  EXPECT_EQ(Raw(tx[0]), Pattern(60));
  ExpectTraced({"skip index[0] for invalid band"});

  On(kQueryV8).Result(0);
  // The items sit two bits up in word 65. With the query refused, success needs both conditions:
  // the items are just bits 24 to 26, and the split_bands word is 3 and not 4. One more item, bit
  // 0, or no items at all makes the refusal count.
  for (const auto& [items, version, result] : {std::tuple(0x7000000, 3, VELK_SUCCESS),
                                               {0x7000000, 4, VELK_FAILED},
                                               {0x7000001, 3, VELK_FAILED},
                                               {0, 4, VELK_FAILED}}) {
    HasCalibrationItem(65, items << 2, version);
    EXPECT_EQ(VELK_MMRf_EN_Dynamic_Query_V8_DQ_data_r(0, kLong, &req, &data), result) << items;
  }

  // A list that was counted may be empty by now, but not lost.
  MMTST_SPLIT_BAND_INFO_V8_T splits[3];
  data.tx_split_band_info = splits;
  // The query is still refused, and the same items passed above. Now a pointer for one of their
  // lists is set, and that turns the refusal into a failure.
  HasCalibrationItem(65, 0x7000000 << 2, 3);
  EXPECT_EQ(VELK_MMRf_EN_Dynamic_Query_V8_DQ_data_r(0, kLong, &req, &data), VELK_FAILED);
  // The 108 zero bytes are the 27 slots of four bytes, each with no entries.
  Answers(kQueryV8, U32({0x7000000, 0, 0, 0}) + Zeros(108), "");
  EXPECT_EQ(VELK_MMRf_EN_Dynamic_Query_V8_DQ_data_r(0, kLong, &req, &data), VELK_SUCCESS);
}

// The golden lists may legitimately be missing, so a round that adds nothing ends the query with
// success, where V7 would retry and then give an error. Null pointers for lists that aren't wanted
// are accepted.
TEST_F(MultiModeConfigTest, TheGoldenQueryEndsWhenNothingNewComes) {
  const MMRfTestCmd_EN_QueryConfigV8 req{};
  MMRfTestResult_EN_Golden_QueryConfigV8_DynSize_Cnt_T cnt;
  MMTST_TX_ROUTE_BLK_INFO_V2_T tx[3];
  MMRfTestResult_EN_Golden_QueryConfigV8_DynSize_DataPtr_T data{nullptr, nullptr, tx};
  ASSERT_EQ(VELK_MMRf_EN_Golden_Dynamic_Query_V8_DQ_data_r(0, kLong, &req, &data), VELK_SUCCESS);
  EXPECT_EQ(tx[2].comp_route[0], 2);
  EXPECT_EQ(Sent(kGoldenQuery).size(), 2u);
  EXPECT_EQ(LastParam(kGoldenQuery), U32({0, 7, 0, 0, 0}));
  ExpectTraced({"-Golden TX BLK Information-", "    2,(    2 +        1),(    0 +        0)"});

  // The one round stays, so the second request gets the same list again and the query stops there.
  // The slot says 2 entries, but the count told is 1: the slot's number isn't passed on unchanged.
  AnswersInRounds(kGoldenQuery, {{U32({2, 0, 0, 0}) + U16({0, 0, 2, 0}), U16({5, 0, 6, 1})}});
  ASSERT_EQ(VELK_MMRf_EN_Golden_Dynamic_Query_V8_DQ_cnt_r(0, kLong, &req, &cnt), VELK_SUCCESS);
  EXPECT_EQ(Raw(cnt), U32({0, 1, 0}));
  EXPECT_EQ(Sent(kGoldenQuery).size(), 2u);
  On(kGoldenQuery).Result(0);
  EXPECT_EQ(VELK_MMRf_EN_Golden_Dynamic_Query_V8_DQ_data_r(0, kLong, &req, &data), VELK_FAILED);
}

// None of these fetch calls is given a count. Each relies on what the matching count call found
// last, and must refuse a longer list, since the caller's array was sized for the old number. The
// table runs the same steps over six pairs of calls.
TEST_F(MultiModeConfigTest, CopiesNoListThatHasGrownSinceItWasCounted) {
  alignas(std::uint64_t) char array[200];
  const auto to_array = [&](auto** list) {
    *list = reinterpret_cast<std::remove_reference_t<decltype(*list)>>(array);
  };
  // Slots are placed by item number, so an item needs zero slots for all items before it: item 19
  // stands behind 76 zero bytes.
  const auto masked = [](int item, std::uint16_t entries) {
    return U32({1u << item, 0, 0, 0}) + Zeros(4 * item) + U16({entries, 0});
  };
  const MMRfTestCmd_EN_QueryConfigV8 config{MMTST_RAT_LTE, 0, 0, 0, 0};
  MMRfTestResult_EN_QueryConfigV8_DynSize_Cnt_T counts;
  MMRfTestResult_EN_QueryConfigV8_DynSize_DataPtr_T lists{};
  to_array(&lists.band_info);
  to_array(&lists.dpd_route_info);
  MMRfTestResult_EN_Golden_QueryConfigV8_DynSize_Cnt_T golden_counts;
  MMRfTestResult_EN_Golden_QueryConfigV8_DynSize_DataPtr_T golden{};
  to_array(&golden.golden_rx_t1_blk_info);
  MMRfTestResult_EN_QueryTasVerifyListV7_DynSize_Cnt_T states_counts;
  MMRfTestResult_EN_QueryTasVerifyListV7_DynSize_DataPtr_T states{};
  to_array(&states.list[0]);
  const MMRfTestCmd_En_Query_ATC_ReqParam receivers{{}, 1};
  MMRfTestCmd_En_Query_ATC_CnfParam antennas_count;
  MMRfTestCmd_QueryAtcInfo_DataPtr_T antennas;
  to_array(&antennas.entries);
  const MMRfTestCmd_EN_QueryNsftRouteRelation_Req kind{};
  std::uint16_t relations_count;
  MMRfTestCmd_EN_QueryNsftRouteRelation_DynSize_DataPtr_T relations{};
  to_array(&relations.entries);
  const struct {
    std::uint32_t code;
    std::function<std::string(std::uint16_t)> param;
    std::size_t size;  // of an entry
    std::function<VELK_RESULT()> count, fetch;
  } kPairs[] = {
      {213, [=](auto n) { return masked(0, n); }, sizeof *lists.band_info,
       [&] { return VELK_MMRf_EN_Dynamic_Query_V8_DQ_cnt_r(0, kLong, &config, &counts); },
       [&] { return VELK_MMRf_EN_Dynamic_Query_V8_DQ_data_r(0, kLong, &config, &lists); }},
      {213, [=](auto n) { return masked(19, n); }, sizeof *lists.dpd_route_info,
       [&] { return VELK_MMRf_EN_QueryEtDpd_V8_DQ_cnt_r(0, kLong, &config, &counts); },
       [&] { return VELK_MMRf_EN_QueryEtDpd_V8_DQ_data_r(0, kLong, &config, &lists); }},
      {302, [=](auto n) { return masked(0, n); }, sizeof *golden.golden_rx_t1_blk_info,
       [&] {
         return VELK_MMRf_EN_Golden_Dynamic_Query_V8_DQ_cnt_r(0, kLong, &config, &golden_counts);
       },
       [&] { return VELK_MMRf_EN_Golden_Dynamic_Query_V8_DQ_data_r(0, kLong, &config, &golden); }},
      {146,
       [](auto n) {
         return U16({1, n}) + Zeros(22);
       },
       sizeof *states.list[0],
       [&] {
         return VELK_MMRf_EN_QueryTasVerifyListV7_DQ_cnt_r(0, kLong, MMTST_RAT_NR, &states_counts);
       },
       [&] {
         return VELK_MMRf_EN_QueryTasVerifyListV7_DQ_data_r(0, kLong, MMTST_RAT_NR, &states);
       }},
      {306,
       [](auto n) {
         return U16({1, n});
       },
       sizeof *antennas.entries,
       [&] { return VELK_MMRf_QueryAtcInfo_DQ_cnt_r(0, kLong, &receivers, &antennas_count); },
       [&] { return VELK_MMRf_QueryAtcInfo_DQ_data_r(0, kLong, &receivers, &antennas); }},
      {195, [](auto n) { return U16({n}); }, sizeof *relations.entries,
       [&] {
         return VELK_MMRf_EN_QueryNsftRouteRelation_DQ_cnt_r(0, kLong, &kind, &relations_count);
       },
       [&] { return VELK_MMRf_EN_QueryNsftRouteRelation_DQ_data_r(0, kLong, &kind, &relations); }},
  };
  for (const auto& pair : kPairs) {
    SCOPED_TRACE(pair.code);
    const auto now_has = [&](std::uint16_t entries) {
      Answers(pair.code, pair.param(entries), Pattern(entries * pair.size));
    };
    // The V8 queries ask just for items that word 65 has, shifted by two: item 19 is bit 21 and
    // item 0 is bit 2.
    HasCalibrationItem(65, &pair == &kPairs[1] ? 1 << 21 : 1 << 2);
    now_has(1);
    ASSERT_EQ(pair.count(), VELK_SUCCESS);
    std::ranges::fill(array, '\0');
    now_has(2);
    EXPECT_EQ(pair.fetch(), VELK_FAILED);
    // The whole buffer must still be zero, so not even the first entry, for which there was room,
    // may be copied.
    EXPECT_EQ(Raw(array), Zeros(200));
    // Counting again takes in the grown list, after which the unchanged answer can be fetched. A
    // caller recovers from the failure in the same way.
    ASSERT_EQ(pair.count(), VELK_SUCCESS);
    EXPECT_EQ(pair.fetch(), VELK_SUCCESS);
    EXPECT_EQ(Raw(array).substr(0, 2 * pair.size), Pattern(2 * pair.size));
  }
}

TEST_F(MultiModeConfigTest, V9AndBandsAreCountedAndFetchedInRounds) {
  // Takes the count and fetch calls as arguments, because V9 and the band query share their
  // request and result types. Bits 0 to items - 1 are asked for, so 3 items make the mask 7.
  const auto count_and_fetch = [&](auto count, auto fetch, std::size_t items) {
    const MMRfTestCmd_EN_QueryConfigV9 req{MMTST_RAT_NR, {(1u << items) - 1}};
    MMRfTestResult_EN_QueryConfigV9 lists{};
    ASSERT_EQ(count(0, kLong, &req, &lists), VELK_SUCCESS);
    std::vector<std::vector<std::uint32_t>> arrays(items, std::vector<std::uint32_t>(3 * 69));
    for (std::size_t n = 0; n < items; ++n) {
      EXPECT_EQ(lists.item_num[n], 3u);
      lists.item_data[n] = arrays[n].data();
    }
    ASSERT_EQ(fetch(0, kLong, &req, &lists), VELK_SUCCESS);
    EXPECT_EQ(arrays[0][2] & 0xFFFF, 41u);  // the band of the third entry

    // The counts tell the room, until what was asked for has come.
    arrays[0] = {0, 0, 0};
    // Room for two of three entries fails, and neither the count nor the array changes: 2 + 0 is
    // still 2.
    lists.item_num[0] = 2;
    EXPECT_EQ(fetch(0, kLong, &req, &lists), VELK_FAILED);
    EXPECT_EQ(lists.item_num[0] + arrays[0][0], 2u);
    const MMRfTestCmd_EN_QueryConfigV9 first{MMTST_RAT_NR, {1}};
    // Too much room is fine, and the count is then corrected from 4 to the 3 that came. Item 2
    // wasn't asked for, so its 5 must stay.
    lists.item_num[0] = 4;
    lists.item_num[2] = 5;
    EXPECT_EQ(fetch(0, kLong, &first, &lists), VELK_SUCCESS);
    EXPECT_EQ(lists.item_num[0], 3u);
    EXPECT_EQ(lists.item_num[2], 5u);
    // A count of 0 with a null pointer doesn't stop the fetch. Nothing can be copied for that
    // item, but its count is still told as 3, so the caller can see what to allocate.
    lists.item_num[1] = 0;
    lists.item_data[1] = nullptr;
    EXPECT_EQ(fetch(0, kLong, &req, &lists), VELK_SUCCESS);
    EXPECT_EQ(lists.item_num[1], 3u);

    // This is the first bit beyond the known items, bit 27 for V9 and bit 3 for the bands. It is
    // refused before any request goes out.
    const MMRfTestCmd_EN_QueryConfigV9 unknown{MMTST_RAT_NR, {1u << items}};
    phone_.ForgetRequests();
    EXPECT_EQ(count(0, kLong, &unknown, &lists), VELK_INVALID_ARGUMENTS);
    EXPECT_TRUE(phone_.Requests().empty());
  };
  count_and_fetch(VELK_MMRf_EN_Dynamic_Query_V9_DQ_cnt_r, VELK_MMRf_EN_Dynamic_Query_V9_DQ_data_r,
                  27);
  count_and_fetch(VELK_MMRf_EN_Band_Info_Dynamic_Query_cnt_r,
                  VELK_MMRf_EN_Band_Info_Dynamic_Query_data_r, 3);
  ExpectTraced({"Round(3)          confirm bit [ 7000000,",
                "--27--------------------NR FHC TRx Type", "  [Base] Seq Num=0",
                "-NR Rx SCS and CBW Information-",
                "VELK_MMRf_EN_Band_Dynamic_Query_set_data(): Should allocate memory first for "
                "dynamic query item: 1"});
}

TEST_F(MultiModeConfigTest, V9FindsTheSlotOfAnItem) {
  const MMRfTestCmd_EN_QueryConfigV9 req{MMTST_RAT_LTE, {1 << 3 | 1 << 21}};
  MMRfTestResult_EN_QueryConfigV9 lists{};
  // Slot n counts n + 1 entries. The target has the items 1 and 3.
  const std::string round = U32({1 << 3, 0, 0, 0}) + U16({1, 0, 2, 0, 3, 0, 4, 0});
  Answers(kQueryV9, round, Zeros(4 * 34));
  Answers(kSupportedItems, U16({0xA}));
  // Word 86 decides how slots are numbered. With 0x3 they are packed: item 3 is the second of the
  // supported items 1 and 3, so it has slot 1 and 2 entries. With 0x7 or 0x1 it has slot 3 and 4
  // entries. Item 21, which 0xA lacks, isn't asked for.
  for (const auto& [word, count] : {std::pair(0x3, 2u), {0x7, 4u}, {0x1, 4u}}) {
    HasCalibrationItem(86, word);
    EXPECT_EQ(VELK_MMRf_EN_Dynamic_Query_V9_DQ_cnt_r(0, kLong, &req, &lists), VELK_SUCCESS);
    EXPECT_EQ(lists.item_num[3], count) << word;
    EXPECT_EQ(LastParam(kQueryV9), U32({0, 1 << 3, 0, 0, 0}));
  }
  MMRfTestCmd_EN_GetSupportedDQConfig_CnfParam told{{9, 9, 9, 9}};
  EXPECT_EQ(VELK_MMRf_EN_Get_SupportedDQBitmap_r(0, kLong, &told), VELK_SUCCESS);
  EXPECT_EQ(Raw(told), U32({0xA, 0, 0, 0}));

  HasCalibrationItem(86, 0x3);
  On(kSupportedItems).Result(0);
  EXPECT_EQ(VELK_MMRf_EN_Dynamic_Query_V9_DQ_cnt_r(0, kLong, &req, &lists), VELK_SUCCESS);
  // With the list of supported items refused, the packing can't be worked out, so the query falls
  // back to the item's own number: slot 3 with 4 entries.
  EXPECT_EQ(lists.item_num[3], 4u);
  // Only that is a reason to guess, and no cut or lost answer.
  On(kSupportedItems).CutMessage(15);
  EXPECT_EQ(VELK_MMRf_EN_Dynamic_Query_V9_DQ_cnt_r(0, kLong, &req, &lists), VELK_FAILED);
  VELK_SetAPITimoutValue(500, 500);
  // One lost answer is made up for by asking again, and the packed slot 1 is found as before. If
  // no answer comes at all, the query ends with a timeout and doesn't guess.
  On(kSupportedItems).Silent().Then().Local(16, U16({0xA}));
  EXPECT_EQ(VELK_MMRf_EN_Dynamic_Query_V9_DQ_cnt_r(0, 1, &req, &lists), VELK_SUCCESS);
  EXPECT_EQ(lists.item_num[3], 2u);
  On(kSupportedItems).Silent();
  EXPECT_EQ(VELK_MMRf_EN_Dynamic_Query_V9_DQ_cnt_r(0, 1, &req, &lists), VELK_TIMEOUT);

  // The slots of the bands have no gaps taken out.
  const MMRfTestCmd_EN_Band_QueryConfig rx{MMTST_RAT_LTE, {4}};
  Answers(kExtraBandItems, U32({4}));
  // The round tells one slot for item 2. Packed numbering would find it at slot 0, but bands use
  // slot 2, which this round doesn't have, so it fails.
  Answers(kExtraBands, U32({4, 0, 0, 0}) + U16({1, 0}), Zeros(84));
  EXPECT_EQ(VELK_MMRf_EN_Band_Info_Dynamic_Query_cnt_r(0, kLong, &rx, &lists), VELK_FAILED);
}

}  // namespace
