// Calibration data that are written to the phone and read back.
#include <span>

#include "mmrf_phone.h"

namespace {

// A test here writes a scrambled record, compares the request that reached the phone byte by byte,
// and mostly reads the blocks back through the matching get function. Forged answers and oversized
// counts come after that, since they vary a round trip that has worked. The Expect templates take
// the library functions as pointers, so the compiler deduces the record types, and versions of the
// same shape share one check.
class MultiModeBlocksTest : public MmrfPhone {
 protected:
  template <class Record>
  static std::unique_ptr<Record> Scrambled() {
    // With a pattern instead of zeros, a block taken from a wrong offset shows in the comparison.
    // Callers must set counts and indexes afterwards, since scrambling fills these too.
    auto record = New<Record>();
    Scramble(record.get());
    return record;
  }
  template <class Entry>
  static std::string First(const Entry* entries, std::size_t count) {
    // Also used on neighbouring members: from the address of the first of three 16-bit counts it
    // yields all three as six bytes, which needs them to lie next to each other.
    return {reinterpret_cast<const char*>(entries), count * sizeof(Entry)};
  }

  // Two routes of type 1 with three blocks, one of type 2 with one, and one TX route with two.
  template <class Write>
  static std::unique_ptr<Write> RoutesToWrite() {
    auto write = Scrambled<Write>();
    write->rat = MMTST_RAT_NR;
    write->last_cal_data = 1;
    write->rx_t1_route_count = 2;
    write->rx_t2_route_count = write->tx_route_count = 1;
    // The first number is the count of blocks, the second the route. The blocks of all routes lie
    // in one array one after another, so route 7 owns block 0 and route 8 blocks 1 and 2.
    write->data_info.rx_t1[0] = {1, 7};
    write->data_info.rx_t1[1] = {2, 8};
    write->data_info.rx_t2[0] = {3, 1, {2}, 9};
    write->data_info.tx[0] = {20000, 2, 7};
    return write;
  }

  // Reads the second route of type 1, and the others.
  template <class Write, class Read, class Result>
  void ExpectReadBack(const Write& write,
                      VELK_RESULT (*read)(int, std::uint32_t, const Read*, Result*),
                      std::uint32_t code, std::size_t entries_at) {
    const auto req = New<Read>();
    req->rat = MMTST_RAT_NR;
    req->rx_t1_access_route_num = req->rx_t2_access_route_num = req->tx_access_route_num = 1;
    req->rx_t1[0].used_blk_this_round = req->tx[0].used_blk_this_round = 2;
    req->rx_t2[0].used_blk_this_round = 1;
    req->rx_t1[0].route_idx = 8;
    req->rx_t2[0].route_idx = 9;
    req->tx[0].route_idx = 7;
    req->tx[0].agg_bw_khz = 20000;
    const auto cnf = New<Result>();
    ASSERT_EQ(read(0, kLong, req.get(), cnf.get()), VELK_SUCCESS);
    // In memory 0x010101 is 01 01 01 00, so the three route counts go out as single bytes,
    // although the result tells them in 16 bits each.
    EXPECT_EQ(LastParam(code).substr(4, 4), U32({0x010101}));
    EXPECT_EQ(LastData(code), Raw(*req).substr(8));
    EXPECT_EQ(First(&cnf->rx_t1_access_route_num, 3), U16({1, 1, 1}));
    EXPECT_EQ(Raw(cnf->tx_blk_info), Raw(req->tx));
    // Route 8 follows the single block of route 7, hence the + 1.
    EXPECT_EQ(First(cnf->rx_t1_blk_data, 2), First(write.rx_t1_blk_data + 1, 2));
    EXPECT_EQ(First(cnf->rx_t2_blk_data, 1), First(write.rx_t2_blk_data, 1));
    // Only two blocks were asked for, so the third, of 452 bytes, must stay zero.
    EXPECT_EQ(First(cnf->tx_blk_data, 3), First(write.tx_blk_data, 2) + Zeros(452));

    // One TX route with two blocks, unless the answer says otherwise.
    const std::string table = Raw(*req).substr(8);
    // Forges an answer to the same request. The status is byte 0, and entries_at is where three
    // pairs of count and offset begin. The two RX pairs stay zero, so the TX pair follows 8 bytes
    // later, for V7 at 202. Its offset is the size of the table, behind which the blocks lie.
    const auto answer = [&](char status, std::uint16_t routes, std::size_t size) {
      Answers(code, status + Zeros(entries_at + 7) + U16({routes, std::uint16_t(table.size())}),
              table + Zeros(size));
      return read(0, kLong, req.get(), cnf.get());
    };
    // Each refusal changes one thing in the answer that succeeds at the end: the status, one byte
    // of the two blocks, or a route count one above the table. The good answer must come last,
    // because its zeros would replace the blocks compared just before it.
    EXPECT_EQ(answer(0, 1, 904), VELK_FAILED);
    EXPECT_EQ(answer(1, 1, 903), VELK_FAILED);
    EXPECT_EQ(answer(1, std::size(req->tx) + 1, 904), VELK_FAILED);
    EXPECT_EQ(First(cnf->tx_blk_data, 2), First(write.tx_blk_data, 2));
    EXPECT_EQ(answer(1, 1, 904), VELK_SUCCESS);
  }

  // Item n has n % 2 + 1 entries. They lie in the area in the opposite order.
  template <class Write, class Data, class Written, class Read, class Blocks, class Result>
  void ExpectItemsBack(VELK_RESULT (*set)(int, std::uint32_t, const Write*, const Data*, Written*),
                       VELK_RESULT (*get)(int, std::uint32_t, const Read*, const Blocks*, Result*,
                                          Data*),
                       std::uint32_t code, std::uint32_t bitmap,
                       const std::vector<std::size_t>& sizes) {
    SCOPED_TRACE(code);
    const auto data = Scrambled<Data>();
    // The loops below index items by the position in sizes, so the two must be equally long.
    ASSERT_EQ(std::size(data->items), sizes.size());
    std::uint16_t end = 0;
    std::string slots;
    // Runs from the last item to the first, so item 0 ends the area, while slots are inserted in
    // front and keep the order of the items. For code 211 with bitmap 0x1B, item 4 lies at 0, item
    // 3 with two entries at 1540, item 1 at 7924 and item 0 at 8172, which makes 8184 bytes. Item
    // 2 isn't in the bitmap and gets a slot of four zero bytes.
    for (std::size_t n = sizes.size(); n-- > 0;) {
      const std::uint16_t count = (bitmap >> n & 1) * (n % 2 + 1);
      slots.insert(0, count == 0 ? Zeros(4) : U16({count, end}));
      if (count != 0) data->items[n] = {data->data + end, count};
      end += count * sizes[n];
    }
    const Write write{1, 0, 32, bitmap};
    Written written;
    ASSERT_EQ(set(0, kLong, &write, data.get(), &written), VELK_SUCCESS);
    EXPECT_EQ(LastParam(code), Raw(write) + slots);
    EXPECT_EQ(LastData(code), First(data->data, end));

    const Read read{1, 0, 32, bitmap, 1};
    // The one entry of item 0 doubles as the bandwidth block of the read request. The pointer is
    // copied, so moving items[0].entries later on doesn't change what is asked.
    const Blocks blocks{static_cast<decltype(Blocks::bw_info)>(data->items[0].entries), 1};
    Result cnf;
    const auto back = New<Data>();
    ASSERT_EQ(get(0, kLong, &read, &blocks, &cnf, back.get()), VELK_SUCCESS);
    EXPECT_EQ(LastData(code + 1), First(blocks.bw_info, 1));
    for (std::size_t n = 0; n < sizes.size(); ++n) {
      const auto bytes = [&](const Data& of) {
        return First(static_cast<char*>(of.items[n].entries), of.items[n].count * sizes[n]);
      };
      EXPECT_EQ(bytes(*back), bitmap >> n & 1 ? bytes(*data) : "") << n;
    }

    // The first item ends a byte behind what is sent, and then behind what has arrived.
    data->items[0].entries = data->data + end - sizes[0] + 1;
    EXPECT_EQ(set(0, kLong, &write, data.get(), &written), VELK_INVALID_ARGUMENTS);
    // Only item 0 is told, with one entry at offset 4, so it needs sizes[0] + 4 bytes. One byte
    // less, another number of blocks than was asked for, or a bitmap that differs from the request
    // makes the read fail.
    const auto answer = [&](std::uint32_t told_bitmap, std::uint16_t blocks_told,
                            std::size_t size) {
      Answers(code + 1, U32({32, told_bitmap}) + Zeros(32) + U16({blocks_told, 1, 4}) + Zeros(58),
              Zeros(size));
      return get(0, kLong, &read, &blocks, &cnf, back.get());
    };
    EXPECT_EQ(answer(bitmap, 1, sizes[0] + 4), VELK_SUCCESS);
    EXPECT_EQ(answer(bitmap, 1, sizes[0] + 3), VELK_FAILED);
    EXPECT_EQ(answer(bitmap, 2, sizes[0] + 4), VELK_FAILED);
    EXPECT_EQ(answer(1, 1, sizes[0] + 4), VELK_FAILED);
  }

  template <class Write, class Written, class Read, class Result>
  void ExpectCarKitsBack(VELK_RESULT (*set)(int, std::uint32_t, const Write*, Written*),
                         VELK_RESULT (*get)(int, std::uint32_t, const Read*, Result*),
                         std::uint32_t code) {
    const auto write = Scrambled<Write>();
    write->rat = MMTST_RAT_NR;
    write->tx_tas_raw_data_num = 3;
    write->rx_tas_raw_data_num = 2;
    Written written;
    ASSERT_EQ(set(0, kLong, write.get(), &written), VELK_SUCCESS);
    // The read record is cut from the leading bytes of the write record, so its members have the
    // values just written.
    const auto read = simulator::mmrf::RecordAt<Read>(Raw(*write));
    // Parameter and data are joined, so the check holds wherever the request is split between
    // them. Of both arrays only the counted entries are sent.
    EXPECT_EQ(LastParam(code) + LastData(code),
              Raw(read) + First(write->tx_data, 3) + First(write->rx_data, 2));
    const auto cnf = New<Result>();
    ASSERT_EQ(get(0, kLong, &read, cnf.get()), VELK_SUCCESS);
    EXPECT_STREQ(cnf->status_code, "OK");
    EXPECT_EQ(First(cnf->tx_data, 3), First(write->tx_data, 3));
    EXPECT_EQ(First(cnf->rx_data, 2), First(write->rx_data, 2));

    const std::size_t size = 3 * sizeof cnf->tx_data[0] + 2 * sizeof cnf->rx_data[0];
    // First the data is one byte short of 3 and 2 entries; then it is complete, but the answer
    // counts only one RX entry.
    Answers(code + 1, Raw(read.rat) + Zeros(128) + U16({3, 2}), Zeros(size - 1));
    EXPECT_EQ(get(0, kLong, &read, cnf.get()), VELK_FAILED);
    Answers(code + 1, Raw(read.rat) + Zeros(128) + U16({3, 1}), Zeros(size));
    EXPECT_EQ(get(0, kLong, &read, cnf.get()), VELK_FAILED);
    // A full RX array together with 100 TX entries gives VELK_INTERNAL_DB_ERROR, and one entry
    // more than the array holds is refused as an argument. Neither is sent, so the first write
    // remains the only request.
    write->rx_tas_raw_data_num = std::size(write->rx_data);
    write->tx_tas_raw_data_num = 100;
    EXPECT_EQ(set(0, kLong, write.get(), &written), VELK_INTERNAL_DB_ERROR);
    ++write->rx_tas_raw_data_num;
    EXPECT_EQ(set(0, kLong, write.get(), &written), VELK_INVALID_ARGUMENTS);
    EXPECT_EQ(Sent(code).size(), 1u);
  }
};

TEST_F(MultiModeBlocksTest, RoutesOfV7) {
  const auto write = RoutesToWrite<MMRfTestCmd_EN_SetTRxSettingV7>();
  MMRfTestResult_EN_SetTRxSettingV7 written;
  const auto set = [&] { return VELK_MMRf_EN_SetTRxSetting_V7_r(0, kLong, write.get(), &written); };
  ASSERT_EQ(set(), VELK_SUCCESS);
  // The offsets follow from the block sizes: a table of 1344 bytes, three type 1 blocks of 1108 up
  // to 4668, one type 2 block of 18260 up to 22928, and two TX blocks of 452 up to 23832, the size
  // of the data.
  EXPECT_EQ(LastParam(106).substr(4, 14), U16({1, 2, 1344, 1, 4668, 1, 22928}));
  EXPECT_EQ(LastData(106).size(), 23832u);
  ExpectTraced({"    7,      20000,        2", "[Set]RX Type-1 total blk num for all route: 3"});
  ExpectReadBack(*write, VELK_MMRf_EN_GetTRxSetting_V7_r, 107, 194);

  Answers(106, Zeros(193));
  EXPECT_EQ(set(), VELK_FAILED);
  // 53 and 2 make 55 blocks of type 1, and the request would have 1344 + 55 * 1108 + 18260 + 904 =
  // 81448 bytes.
  write->data_info.rx_t1[0].total_blk_num = 53;
  EXPECT_EQ(set(), VELK_FAILED) << "more than a message holds";
  write->data_info.rx_t1[0].total_blk_num = 54;
  write->rx_t2_route_count = 0;
  EXPECT_EQ(set(), VELK_INVALID_ARGUMENTS) << "more than the array holds";
  // These are the write that worked and the one with the short answer; the two oversized ones were
  // never sent.
  EXPECT_EQ(Sent(106).size(), 2u);

  MMRfTestCmd_EN_GetTRxSettingV7 read{};
  read.rx_t2_access_route_num = 1;
  read.rx_t2[0].used_blk_this_round = 4;
  EXPECT_EQ(VELK_MMRf_EN_GetTRxSetting_V7_r(0, kLong, &read,
                                            New<MMRfTestResult_EN_GetTrxSettingV7>().get()),
            VELK_INVALID_ARGUMENTS);
}

TEST_F(MultiModeBlocksTest, RoutesOfV8) {
  const auto write = RoutesToWrite<MMRfTestCmd_EnSetTrxSetting_V8>();
  MMRfTestResult_EnSetTrxSetting_V8_CnfParam written;
  ASSERT_EQ(VELK_MMRf_EN_SetTRxSetting_V8_r(0, kLong, write.get(), &written), VELK_SUCCESS);
  EXPECT_EQ(LastParam(217).substr(4), U16({1, 2, 1248, 1, 5340, 1, 26420, 0}));
  ExpectReadBack(*write, VELK_MMRf_EN_GetTRxSetting_V8_r, 218, 386);

  // The TX blocks begin at 26420, and 81 of 452 bytes would end at 63032, which puts the limit at
  // 62688. V8 reports the excess as VELK_INVALID_ARGUMENTS where V7 gives VELK_FAILED.
  write->data_info.tx[0].total_blk_num = 81;  // 344 bytes too many
  EXPECT_EQ(VELK_MMRf_EN_SetTRxSetting_V8_r(0, kLong, write.get(), &written),
            VELK_INVALID_ARGUMENTS);
}

TEST_F(MultiModeBlocksTest, ALargeRequestPassesUnderEachProtocol) {
  const auto write = RoutesToWrite<MMRfTestCmd_EN_SetTRxSettingV7>();
  // 14 blocks of type 1, one of type 2 and 61 TX blocks give 1344 + 15512 + 18260 + 27572 = 62688
  // bytes, the very size at which V8 draws its line.
  write->data_info.rx_t1[0].total_blk_num = 12;
  write->data_info.tx[0].total_blk_num = 61;
  MMRfTestResult_EN_SetTRxSettingV7 written;
  for (const auto protocol : {VELK_MODEM_SRV_TST, VELK_MODEM_SRV_DHL, VELK_MODEM_SRV_MIPC}) {
    VELK_DisconnectCOMChannelWithMultiTarget_r(0);
    ASSERT_EQ(Connect(0, protocol), VELK_SUCCESS);
    // Without this, LastData could return the equal request of the protocol before.
    phone_.ForgetRequests();
    ASSERT_EQ(VELK_MMRf_EN_SetTRxSetting_V7_r(0, kLong, write.get(), &written), VELK_SUCCESS);
    EXPECT_EQ(LastData(106).size(), 62688u);
    EXPECT_TRUE(LastData(106).ends_with(First(write->tx_blk_data, 61))) << protocol;
  }
}

TEST_F(MultiModeBlocksTest, CidsOfV9) {
  const auto write = Scrambled<MMRfTestCmd_EnSetTrxSetting_V9>();
  // The 9s stand where the offsets go, and the library replaces them: the request carries 3584 for
  // the base block, 4696 after its 1112 bytes, 4896 after two blocks of 100, and 5412 after three
  // of 172.
  write->reqLocal = {MMTST_RAT_NR, 1, {1, 9}, {1, 9}, {1, 9}, {1, 9}};
  auto& table = write->data_info;
  table.rx_base[0] = {1, 5};
  table.rx_offset_lmhb[0] = {2, 5};
  table.rx_offset_cblaa[0] = {3, 5};
  table.tx[0] = {20000, 4, 5};
  MMRfTestResult_EnSetTrxSetting_V9_CnfParam written;
  ASSERT_EQ(VELK_MMRf_EN_SetTRxSetting_V9_r(0, kLong, write.get(), &written), VELK_SUCCESS);
  EXPECT_EQ(LastParam(268).substr(4), U16({1, 1, 3584, 1, 4696, 1, 4896, 1, 5412, 0}));

  // The TX row of the read has the bandwidth last, while that of the write record begins with it.
  const MMRfTestCmd_EnGetTrxSetting_V9 read{{MMTST_RAT_NR, 1, 1, 1, 1},
                                            {{{1, 5}}, {{2, 5}}, {{3, 5}}, {{4, 5, 20000}}}};
  const auto cnf = New<MMRfTestResult_EnGetTrxSetting_V9>();
  ASSERT_EQ(VELK_MMRf_EN_GetTRxSetting_V9_r(0, kLong, &read, cnf.get()), VELK_SUCCESS);
  EXPECT_EQ(First(&cnf->rx_base_access_cid_num, 4), U16({1, 1, 1, 1}));
  EXPECT_EQ(Raw(cnf->tx_blk_info), Raw(read.data_info.tx));
  EXPECT_EQ(First(cnf->rx_base_blk_data, 1) + First(cnf->rx_offset_lmhb_blk_data, 2) +
                First(cnf->rx_offset_cblaa_blk_data, 3) + First(cnf->tx_blk_data, 4),
            LastData(268).substr(3584));
  EXPECT_EQ(First(cnf->tx_blk_data, 4), First(write->tx_blk_data, 4));

  table.tx[0].total_blk_num = 123;  // 80 bytes too many
  EXPECT_EQ(VELK_MMRf_EN_SetTRxSetting_V9_r(0, kLong, write.get(), &written),
            VELK_INVALID_ARGUMENTS);
}

TEST_F(MultiModeBlocksTest, CidsOfMRx10) {
  const auto write = Scrambled<MMRfTestCmd_EnSetTrxSetting_MRx10_V9>();
  write->reqLocal = {MMTST_RAT_LTE, 0, {1, 9}, {1, 9}};
  write->data_info.rx_base[0] = {2, 5};
  write->data_info.tx[0] = {3, 6, 20000};
  MMRfTestResult_EnSetTrxSetting_MRx10_V9_CnfParam written;
  ASSERT_EQ(VELK_MMRf_EN_SetTRxSetting_MRx10_V9_r(0, kLong, write.get(), &written), VELK_SUCCESS);
  // Two base blocks of 1112 bytes follow the table of 1140, so the TX blocks begin at 3364.
  EXPECT_EQ(LastParam(300).substr(4), U16({0, 1, 1140, 1, 3364, 0}));

  MMRfTestCmd_EnGetTrxSetting_MRx10_V9 read{MMTST_RAT_LTE, 1, 1, {{2, 5}}, {{3, 6, 20000}}};
  const auto cnf = New<MMRfTestResult_EnGetTrxSetting_MRx10_V9>();
  ASSERT_EQ(VELK_MMRf_EN_GetTRxSetting_MRx10_V9_r(0, kLong, &read, cnf.get()), VELK_SUCCESS);
  EXPECT_EQ(First(cnf->rx_base_blk_data, 2), First(write->rx_base_blk_data, 2));
  EXPECT_EQ(First(cnf->tx_blk_data, 3), First(write->tx_blk_data, 3));

  read.rx_base[0].used_blk_this_round = 52;  // the result has room for 51
  EXPECT_EQ(VELK_MMRf_EN_GetTRxSetting_MRx10_V9_r(0, kLong, &read, cnf.get()), VELK_FAILED);
}

TEST_F(MultiModeBlocksTest, CarKitsOfV9) {
  ExpectCarKitsBack(VELK_MMRf_EN_SetTasSetting_V9_r, VELK_MMRf_EN_GetTasSetting_V9_r, 294);
  ExpectCarKitsBack(VELK_MMRf_EN_SetTasSetting_MRx10_V9_r, VELK_MMRf_EN_GetTasSetting_MRx10_V9_r,
                    313);
}

TEST_F(MultiModeBlocksTest, ItemsOfDpdAndEt) {
  // 0x1B leaves item 2 out, so this call covers the empty slot; the other bitmaps have a bit for
  // each item of their list.
  ExpectItemsBack(VELK_MMRf_SetDpd_V8_r, VELK_MMRf_GetDpd_V8_r, 211, 0x1B,
                  {12, 124, 204, 3192, 1540});
  ExpectItemsBack(VELK_MMRf_SetEt_V8_r, VELK_MMRf_GetEt_V8_r, 225, 0x3F,
                  {12, 80, 1280, 11, 128, 2088});
  ExpectItemsBack(VELK_MMRf_SetDpd_V9_r, VELK_MMRf_GetDpd_V9_r, 277, 0x1FF,
                  {12, 116, 126, 1904, 1540, 200, 110, 4, 3844});
  ExpectItemsBack(VELK_MMRf_SetEt_V9_r, VELK_MMRf_GetEt_V9_r, 281, 0x7FFF,
                  {12, 44, 1316, 11, 78, 1344, 44, 616, 6, 94, 640, 1884, 1086, 580, 1276});
}

TEST_F(MultiModeBlocksTest, CandidatesFollowEachOtherInTheOrderOfTheirBits) {
  const auto data = Scrambled<MMRfTestCmd_SetDpdCandidateV8_DynSize_T>();
  // Bits 0 and 2 of the bitmap 5 select the items with 2 and 3 entries. Item 1 keeps its scrambled
  // count, which must not be added. The five entries make up the 168 bytes sent from the start of
  // the area.
  data->items[0].count = 2;
  data->items[2].count = 3;
  const MMRfTestCmd_SetDpdCandidateV8_ReqParam req{32, 5, 2};
  MMRfTestCmd_SetDpdV8_CnfParam cnf;
  ASSERT_EQ(VELK_MMRf_SetDpdCandidate_V8_r(0, kLong, &req, data.get(), &cnf), VELK_SUCCESS);
  EXPECT_EQ(LastData(223), First(data->data, 168));
  data->items[2].count = 1280;
  EXPECT_EQ(VELK_MMRf_SetDpdCandidate_V8_r(0, kLong, &req, data.get(), &cnf),
            VELK_INVALID_ARGUMENTS);
}

TEST_F(MultiModeBlocksTest, AnchorsTravelAsCounted) {
  const auto req = Scrambled<MMRfTestCmd_EnSetAnchorRxSetting_V8>();
  // Sets nine 16-bit members in one go, from is_update_nvram on. The request then shows an offset
  // added behind the counts of each type: 0 for type 1 and 48 for type 2.
  std::memcpy(&req->is_update_nvram, U16({1, 1, 2, 0, 1, 1, 0, 0, 1}).data(), 18);
  auto& [t1_info, t1] = req->anchor_rx_t1_by_route[0];
  auto& [t2_info, t2] = req->anchor_rx_t2_by_route[0];
  t1_info.freq_num = 2;
  t2_info.freq_num = 1;
  MMRfTestCmd_EnSetAnchorRxSetting_CnfParam cnf;
  ASSERT_EQ(VELK_MMRf_EN_SetAnchorRxSetting_V8_r(0, kLong, req.get(), &cnf), VELK_SUCCESS);
  EXPECT_EQ(LastParam(216).substr(4), U16({1, 1, 2, 0, 0, 1, 1, 0, 0, 1, 48, 0}));
  EXPECT_EQ(LastData(216), Raw(t1_info) + Raw(t1[0]).substr(0, 20) + Raw(t1[1]).substr(0, 20) +
                               Raw(t2_info) + Raw(t2[0]).substr(0, 20) +
                               Raw(t2[0].anchor_rx_gbg_t2_lpm_result[0]));
  ExpectTraced({"T2_main_info[0].T2_freq_info[0].T2_GBG_LPM_result[0] (offset=80)"});
  t2_info.freq_num = 7;
  EXPECT_EQ(VELK_MMRf_EN_SetAnchorRxSetting_V8_r(0, kLong, req.get(), &cnf),
            VELK_INVALID_ARGUMENTS);
}

TEST_F(MultiModeBlocksTest, ItemsOfSeveralKindsAreCheckedWithAndWithoutTheTrace) {
  const std::string tx = U32({101, 2, 0}), rx = U32({101, 1, 0});
  // Each item lies behind a header of three 32-bit numbers, so there are 12 + 1032 + 12 + 100 =
  // 1156 bytes. The read sends only the two headers, 24 bytes.
  const std::string items = tx + Pattern(1032) + rx + Pattern(100), headers = tx + rx;
  const MMRfTestCmd_En_Set_Get_Multi_CalData_ReqParam req{MMTST_RAT_NR, 1, 1, 1};
  MMRfTestCmd_En_Set_Get_Multi_CalData_CnfParam cnf;
  const auto set = [&](const std::string& bytes) {
    return VELK_MMRf_EN_SetMultiTRxCalData_r(0, kLong, &req, bytes.data(), bytes.size(), &cnf);
  };
  std::string back;
  const auto get = [&](std::size_t room) {
    back = Zeros(room);
    return VELK_MMRf_EN_GetMultiTRxCalData_r(0, kLong, &req, headers.data(), 24, &cnf, back.data(),
                                             room);
  };
  WithAndWithoutTheTrace([&] {
    // The size must fit the items exactly: a byte less or more fails, for the write as for the
    // room of the read.
    EXPECT_EQ(set(items.substr(0, 1155)), VELK_FAILED);
    EXPECT_EQ(set(items + '\0'), VELK_FAILED);
    EXPECT_EQ(set(U32({2, 0, 0}) + rx + Pattern(100)), VELK_FAILED);
    EXPECT_EQ(set(Zeros(61441)), VELK_INVALID_ARGUMENTS);
    EXPECT_EQ(set(items), VELK_SUCCESS);
    EXPECT_EQ(get(1155), VELK_FAILED);
    EXPECT_EQ(get(1157), VELK_FAILED);
    EXPECT_EQ(get(1156), VELK_SUCCESS);
    EXPECT_EQ(back, items);
  });
  // One accepted write in each of the two passes; the refused ones weren't sent.
  EXPECT_EQ(Sent(315).size(), 2u);
}

TEST_F(MultiModeBlocksTest, PowerOffsetsAreCheckedWithAndWithoutTheTrace) {
  // Two sets of 6 bytes each, to match the 2 in both requests.
  const std::string entries = Pattern(12);
  MMRfTestCmd_EnSetPcmaxCustomSetting_ReqParam write{MMTST_RAT_NR, 0, 2, {}, {}};
  MMRfTestCmd_EnSetPcmaxCustomSetting_CnfParam written;
  const MMRfTestCmd_EnGetPcmaxCustomSetting_ReqParam read{MMTST_RAT_NR, 0, 2, {}, {}};
  MMRfTestCmd_EnGetPcmaxCustomSetting_CnfParam cnf;
  const auto set = [&](int size) {
    return VELK_MMRf_EN_SetPCMaxCustomSetting_r(0, kLong, &write, entries.data(), size, &written);
  };
  WithAndWithoutTheTrace([&] {
    std::string back = Zeros(12);
    EXPECT_EQ(set(11), VELK_FAILED);
    EXPECT_EQ(set(12), VELK_SUCCESS);
    EXPECT_EQ(VELK_MMRf_EN_GetPCMaxCustomSetting_r(0, kLong, &read, &cnf, back.data(), 11),
              VELK_FAILED);
    EXPECT_EQ(VELK_MMRf_EN_GetPCMaxCustomSetting_r(0, kLong, &read, &cnf, back.data(), 12),
              VELK_SUCCESS);
    EXPECT_EQ(back, entries);
  });
  write.set_num = 201;
  EXPECT_EQ(set(12), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(Sent(328).size(), 2u);
}

}  // namespace
