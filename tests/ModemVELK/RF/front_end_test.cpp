// What the LTE and the NR radio tell of their front ends, and how the trace shows it.
#include <gtest/gtest.h>

#include <bit>
#include <memory>

#include "messages/modem/codes/rf_lte.h"
#include "messages/modem/codes/rf_nr.h"
#include "support/bytes.h"
#include "support/radio_test.h"
#include "support/recorded_trace.h"
#include "velk/rf_lte.h"
#include "velk/rf_nr.h"

namespace {

constexpr std::uint32_t kCaTableV5 = 95, kQuery = 182;

class FrontEndTest : public RadioTest {
 protected:
  FrontEndTest() : RadioTest(kLte) {}

  template <class Table>
  std::unique_ptr<Table> Query(const Sweep::Command& command,
                               VELK_RESULT (*query)(std::uint32_t, Table*)) {
    auto table = std::make_unique<Table>();
    sweep_(command, [&] { return query(kLong, table.get()); });
    return table;
  }

  RecordedTrace trace_;
};

TEST_F(FrontEndTest, ShowsTheTablesOfEachGeneration) {
  const auto first = Query({"VELK_ERf_QueryCaConfigTable", 48}, VELK_ERf_QueryCaConfigTable);
  EXPECT_EQ(std::tuple(first->ca_comb_num, first->rx_usg_num, first->ca_comb[1].cfg[1].band),
            std::tuple(2, 3, 41));
  trace_.Expect({"--CA combination table--",
                 "      2,      1,       41,     41,        0,      0,        0",
                 "ERfTestCmdCaConfig:{"});

  Query({"VELK_ERf_QueryCaConfigTableV2", 58}, VELK_ERf_QueryCaConfigTableV2);
  trace_.Expect({"    2,    3,          22,         22,       22,    0,        MB2,   0",
                 "    2,   41,          12,         12,       12,     0,     0,         HB1,       "
                 "  HB1,   0",
                 "LPM 1, LPM 2, LPM 3, LPM 4, LPM 5, LPM 6",
                 "    0,     0,     0,     0,     0,     0",
                 "Path, Partial on LPM 1, Partial on LPM 2,",
                 "   1,                0,                0,", "Antenna, Normal 1, "});

  const std::vector<std::string_view> third = {
      "    3,   41,          23,         23,       23,        HB1,   0",
      "--TX Filter Route information table--", "ERfTestElnaInfoT2V3_T:{"};
  Query({"VELK_ERf_QueryCaConfigTableV3", 75, kNoSupportRow}, VELK_ERf_QueryCaConfigTableV3);
  trace_.Expect(third);
  Query({"VELK_ERf_QueryCaConfigTableV3_EX", 137, kNoSupportRow}, VELK_ERf_QueryCaConfigTableV3_EX);
  trace_.Expect(third);

  Query({"VELK_ERf_QueryCaConfigTableV5", 95, kNoSupportRow}, VELK_ERf_QueryCaConfigTableV5);
  trace_.Expect({"   24,    0", "    3,   41,         23,       23,        HB1,   0",
                 "           OFF,                0,         1,              []"});

  const auto partial = Query({"VELK_ERf_GetPartialBandInfo", 124}, VELK_ERf_GetPartialBandInfo);
  EXPECT_EQ(std::tuple(partial->tx_info_num, partial->rx_info[0].comp_route,
                       partial->tx_info[0].comp_route),
            std::tuple(1, 12, 23));

  NRfTestCmd_GetMimoBandCnfV7 bands;
  EXPECT_EQ(VELK_NRf_GetMIMOBandInfo_V7_r(0, kLong, &bands), VELK_SUCCESS);
  trace_.Expect({"--MIMO band info (2)--", "   78,                   1,                    1"});
}

TEST_F(FrontEndTest, CapsTheFirstGenerationsTables) {
  std::string payload(1224, '\1');
  payload.replace(356, 4, Bytes("00 00 00 10"));  // 256 combinations
  payload.replace(696, 4, Bytes("02 00 0B 00"));  // one usage and a rest
  phone_.On(kLte, ERF_TEST_CMD_QUERY_CA_CONFIG_TABLE)
      .Peer(payload + "\2" + std::string(1000, '\0'));
  const auto table = Query({"VELK_ERf_QueryCaConfigTable", 48}, VELK_ERf_QueryCaConfigTable);
  EXPECT_EQ(std::tuple(table->ca_comb_num, table->rx_usg_num, table->band_mapping_table[0]),
            std::tuple(128, 1, 2));
  EXPECT_EQ(BytesOf(table->ncca_gbg_bypass_check_setting), std::string(72, '\1'));
}

TEST_F(FrontEndTest, PutsElnaUnitsIntoTheirSlots) {
  std::string unit(200, '\0');  // larger than its slot
  unit.replace(0, 7, Bytes("01 41 05 00 00 09 00"));
  unit[175] = unit[176] = 7;
  phone_.On(kLte, kCaTableV5)
      .Local(12, Bytes("FF 00 C8 00 01 00 00 00  01 00 03 00 00 00 00 00"))
      .Peer("\1" + unit + std::string(35 * 200, '\0'));
  const auto table =
      Query({"VELK_ERf_QueryCaConfigTableV5", 95, kNoSupportRow}, VELK_ERf_QueryCaConfigTableV5);
  EXPECT_EQ(BytesOf(table->elna_cal_info.elna_info_t1),
            unit.substr(0, 176) + std::string(35 * 176, '\0'));
  EXPECT_EQ(BytesOf(table->elna_cal_info.elna_info_t2[0]),
            Bytes("01 01 41") + std::string(563, '\0'));
  const std::string text =
      trace_.Expect({"elna_info_t1[0].elna_gain[0] = 13_DB", "elna_info_t1[0].elna_gain[1] = A",
                     "elna_type[0] = BYPASS_LOW_R", "elna_info_t1[0].dlpow_lna_mode[1][0][6] = 0",
                     "elna_info_t1[35].seq_num[1] = 0", "elna_info_t2[0].gain_table_idx = 65"});
  EXPECT_EQ(text.find("dlpow_lna_mode[0][1][0]"), text.npos);
}

// Every count in them is far above its array, and no name ends.
TEST_F(FrontEndTest, ShowsNoMoreThanTheTablesHold) {
  phone_.On(kLte).Local(12, std::string(16, '\0')).Peer(std::string(61000, 'z'));
  Query({"VELK_ERf_QueryCaConfigTableV2", 58}, VELK_ERf_QueryCaConfigTableV2);
  Query({"VELK_ERf_QueryCaConfigTableV3", 75, kNoSupportRow}, VELK_ERf_QueryCaConfigTableV3);
  Query({"VELK_ERf_QueryCaConfigTableV5", 95, kNoSupportRow}, VELK_ERf_QueryCaConfigTableV5);
  const std::string text =
      trace_.Expect({"  559,31354,       31354,      31354,    31354,  122,   zzzzzzzz, 122",
                     ",[31354,31354,31354,31354,31354]"});
  EXPECT_EQ(text.find("  560,"), text.npos);
}

TEST_F(FrontEndTest, GathersTxRoutesByRxRoute) {
  const auto lte = std::make_unique<ERfTestCmd_GetTxRouteByRxCnfV7>();
  const auto nr = std::make_unique<NRfTestCmd_GetTxRouteByRxCnfV7>();
  const auto lte_ex = std::make_unique<ERfTestCmd_GetTxRouteByRxCnfExV7>();
  const auto nr_ex = std::make_unique<NRfTestCmd_GetTxRouteByRxCnfV7Ex>();
  ASSERT_EQ(VELK_ERf_GetTxRouteByRx_V7_r(0, kLong, lte.get()), VELK_SUCCESS);
  ASSERT_EQ(VELK_NRf_GetTxRouteByRx_V7_r(0, kLong, nr.get()), VELK_SUCCESS);
  trace_.Expect({"Rx Route, Tx Route", "   11,    [ 21  22  ]", "   31,    [ 41  42  ]"});

  // Both radios get the same pairs, and must agree.
  const auto compose = [&](const std::vector<NL1TSTCmd_GetTxRouteElement>& pairs,
                           VELK_RESULT wanted) {
    std::string bytes;
    for (const auto& pair : pairs) bytes += BytesOf(pair);
    for (const int code : {132, 135})
      phone_.On(kLte, code).Local(12, BytesOf(std::uint16_t(pairs.size())) + bytes);
    phone_.On(kNr, NL1TST_VELK_CMD_GET_TX_ROUTE)
        .Local(16, BytesOf(std::uint32_t(pairs.size())))
        .Peer(bytes);
    EXPECT_EQ(VELK_ERf_GetTxRouteByRx_V7_r(0, kLong, lte.get()), wanted);
    EXPECT_EQ(VELK_NRf_GetTxRouteByRx_V7_r(0, kLong, nr.get()), wanted);
    EXPECT_EQ(VELK_ERf_GetTxRouteByRxEx_V7_r(0, kLong, lte_ex.get()), wanted);
    EXPECT_EQ(VELK_NRf_GetTxRouteByRx_V7_Ex_r(0, kLong, nr_ex.get()), wanted);
    EXPECT_EQ(lte->rx_route_num, nr->rx_route_num);
    EXPECT_EQ(lte_ex->rx_route_num, nr_ex->rx_route_num);
  };
  compose({}, VELK_SUCCESS);
  EXPECT_EQ(lte->rx_route_num, 0);
  compose({{2, 7}, {1, 4}, {2, 9}, {2, 7}}, VELK_SUCCESS);
  EXPECT_EQ(BytesOf(lte->rx_routes[0]), BytesOf(RfTxRoutesOfRxRoute{2, 3, {7, 9, 7}}));
  EXPECT_EQ(BytesOf(nr->rx_routes[1]), BytesOf(RfTxRoutesOfRxRoute{1, 1, {4}}));
  compose(std::vector<NL1TSTCmd_GetTxRouteElement>(100), VELK_SUCCESS);
  compose(std::vector<NL1TSTCmd_GetTxRouteElement>(101), VELK_FAILED);

  std::vector<NL1TSTCmd_GetTxRouteElement> many;
  for (std::uint16_t rx = 0; rx < 120; ++rx) many.push_back({rx, 1});
  many.push_back({99, 2});
  compose(many, VELK_SUCCESS);
  EXPECT_EQ(std::tuple(nr->rx_route_num, nr_ex->rx_route_num), std::tuple(100, 120));
  EXPECT_EQ(nr->rx_routes[99].tx_route_num, 2) << "a route that is kept has all its own";
}

TEST_F(FrontEndTest, CountsAListAndThenFetchesIt) {
  std::uint32_t count;
  std::string room;
  bool grows = false;  // between the two
  const auto pair = [&]<class Count, class Data>(VELK_RESULT (*cnt)(int, std::uint32_t, Count*),
                                                 VELK_RESULT (*data)(int, std::uint32_t, Data*)) {
    return [&count, &room, &grows, cnt, data](int handle, std::uint32_t timeout) {
      Count told{77};
      const VELK_RESULT counted = cnt(handle, timeout, &told);
      count = told.count;
      room.assign(2000, '-');
      auto array = std::bit_cast<Data>(room.data());
      EXPECT_EQ(data(handle, timeout, &array), grows ? VELK_FAILED : counted);
      room.erase(room.find_last_not_of('-') + 1);
      return counted;
    };
  };
  const struct {
    std::function<VELK_RESULT(int, std::uint32_t)> get;
    std::uint32_t rat, bit;
    const char* entries;
    bool counts_in_a_byte;
  } kLists[] = {
      {pair(VELK_ERf_GetTxRouteList_V7_DQ_cnt_r, VELK_ERf_GetTxRouteList_V7_DQ_data_r), 0, 13,
       "0A001400 0B001500 0B001600 0C001700", false},
      {pair(VELK_ERf_GetHpueRouteInfo_DQ_cnt_r, VELK_ERf_GetHpueRouteInfo_DQ_data_r), 0, 14,
       "29001700", true},
      {pair(VELK_ERf_GetMIMOBandInfo_V7_DQ_cnt_r, VELK_ERf_GetMIMOBandInfo_V7_DQ_data_r), 0, 15,
       "01000000 03000100 29000100", true},
      {pair(VELK_NRf_GetTxRouteList_V7_DQ_cnt_r, VELK_NRf_GetTxRouteList_V7_DQ_data_r), 1, 16,
       "1E002800 1F002900 1F002A00", false},
      {pair(VELK_NRf_GetMIMOBandInfo_V7_DQ_cnt_r, VELK_NRf_GetMIMOBandInfo_V7_DQ_data_r), 1, 17,
       "29000000 4E000101", true},
  };
  for (const auto& list : kLists) {
    phone_.ForgetRequests();
    EXPECT_EQ(list.get(0, kLong), VELK_SUCCESS);
    EXPECT_EQ(std::tuple(count * 4, Hex(room)), std::tuple(room.size(), Hex(Bytes(list.entries))));
    EXPECT_EQ(phone_.WaitForRequest(kMmrf, kQuery).local.substr(12, 8),
              BytesOf(list.rat) + BytesOf(1u << list.bit));
  }
  trace_.Expect({"--TX route by rx route information table--", "      31,       42"});
  const auto param = [](std::uint32_t bit, std::uint16_t entries) {
    return (BytesOf(1u << bit) + std::string(92, '\0')).replace(4 + 4 * bit, 2, BytesOf(entries));
  };
  for (const auto& list : kLists) {
    phone_.On(kMmrf, kQuery).Local(16, param(list.bit, 300)).Peer(std::string(1200, '\1'));
    EXPECT_EQ(list.get(0, kLong), list.counts_in_a_byte ? VELK_FAILED : VELK_SUCCESS);
    EXPECT_EQ(std::tuple(count, room.size()),
              list.counts_in_a_byte ? std::tuple(0, 0) : std::tuple(300, 1200));
  }
  grows = true;
  for (const auto& list : kLists) {
    phone_.On(kMmrf, kQuery)
        .Local(16, param(list.bit, 1))
        .Peer("once")
        .Then()
        .Local(16, param(list.bit, 2))
        .Peer("and more");
    EXPECT_EQ(list.get(0, kLong), VELK_SUCCESS);
    EXPECT_EQ(std::tuple(count, room), std::tuple(1, "")) << "the array has room for one";
  }
  grows = false;
  VELK_SetAPITimoutValue(1, 1);
  phone_.On(kMmrf, kQuery).Silent();
  for (const auto& list : kLists) {
    EXPECT_EQ(list.get(0, 1), VELK_TIMEOUT);
    EXPECT_EQ(std::tuple(count, room), std::tuple(0, ""));
    EXPECT_EQ(list.get(5, 1), VELK_INVALID_HANDLE);
  }
  MMRfTestCmd_GetTxRouteListV7_DynSize_DataPtr_T list{};
  EXPECT_EQ(VELK_NRf_GetTxRouteList_V7_DQ_data_r(0, 1, &list), VELK_INVALID_ARGUMENTS);
  phone_.On(kMmrf, kQuery).Local(16, param(16, 1)).Peer("once");
  list.routes = std::bit_cast<decltype(list.routes)>(room.data());
  EXPECT_EQ(VELK_NRf_GetTxRouteList_V7_DQ_data_r(0, kLong, &list), VELK_FAILED)
      << "the count that failed told 0, and the array may have been made by it";
}

TEST_F(FrontEndTest, TellsWhatTheNrRadioCanDo) {
  Sweep(phone_, 101).ExpectSupportRow({"VELK_NRf_GetRfCapability", 2});
  NRfTestCmdRfCapabilityCnf cnf;
  const auto get = [&](std::uint32_t callers_size, std::uint32_t length = sizeof cnf) {
    const NRfTestCmdRfCapabilityReq req{0, callers_size};
    std::memset(&cnf, 0x77, sizeof cnf);
    return VELK_NRf_GetRfCapability_r(0, kLong, &req, sizeof req, &cnf, length);
  };
  ASSERT_EQ(get(124), VELK_SUCCESS);
  EXPECT_EQ(std::tuple(cnf.done, cnf.sizeFlags, cnf.calibrationItems[14]), std::tuple(1, 0, 1));
  EXPECT_STREQ(VELK_NRf_GetRfChipIdName_r(0, cnf.rfId), "NRF_RF_ID_QX2280");
  EXPECT_STREQ(VELK_NRf_GetRfChipIdName_r(99, 8), "Unknown ID");
  trace_.Expect({"calibrationItems[14] fr2_support                          = 00000000|"});

  phone_.On(kNr, NL1TST_VELK_CMD_GET_RF_CAPABILITY)
      .Peer(Bytes("01 00 00 00 08 00 00 00") + std::string(125, '\1'));
  ASSERT_EQ(get(200), VELK_SUCCESS);
  EXPECT_EQ(cnf.sizeFlags, 5u);
  ASSERT_EQ(get(100, 100), VELK_SUCCESS);
  EXPECT_EQ(std::tuple(cnf.sizeFlags, cnf.calibrationItems[21], cnf.calibrationItems[22]),
            std::tuple(3, 0x01010101, 0x77777777));
  phone_.On(kNr, NL1TST_VELK_CMD_GET_RF_CAPABILITY).Peer(Bytes("01 00 00 00 09 00 00 00"));
  EXPECT_EQ(get(124), VELK_FAILED);
  phone_.On(kNr, NL1TST_VELK_CMD_GET_RF_CAPABILITY).Result(2);
  EXPECT_EQ(get(124), VELK_NOT_IMPLEMENTED);
  EXPECT_EQ(cnf.done, 0u);
}

}  // namespace
