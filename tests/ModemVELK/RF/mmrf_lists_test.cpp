// The multi-mode commands from V7 on whose data are lists that either side counts.
#include <functional>

#include "mmrf_phone.h"

namespace {

class MultiModeListsTest : public MmrfPhone {
 protected:
  // The answer's parameter for a count.
  using Param = std::function<std::string(std::uint16_t)>;
  static std::string Count(std::uint16_t count) { return U16({count, 0}); }

  // Two entries arrive, and no more. It refuses them without their last byte, and a list that is
  // longer than its array.
  template <class Entry, std::size_t kRoom>
  void ExpectList(std::uint32_t code, const Param& param, Entry (&entries)[kRoom], std::size_t size,
                  const std::function<VELK_RESULT()>& call) {
    ExpectEntries(code, param, Raw(entries).size() / size, size, reinterpret_cast<char*>(entries),
                  call);
  }
  void ExpectEntries(std::uint32_t code, const Param& param, std::size_t room, std::size_t size,
                     const char* entries, const std::function<VELK_RESULT()>& call) {
    SCOPED_TRACE(code);
    Answers(code, param(2), Pattern(2 * size - 1));
    EXPECT_EQ(call(), VELK_FAILED);
    Answers(code, param(2), Pattern(2 * size));
    EXPECT_EQ(call(), VELK_SUCCESS);
    EXPECT_EQ(std::string(entries, 3 * size), Pattern(2 * size) + Zeros(size));
    if ((room + 1) * size > 65000) return;
    Answers(code, param(room + 1), Pattern((room + 1) * size));
    EXPECT_EQ(call(), VELK_FAILED);
  }

  // Two entries are the data. Nothing is sent for a list that is longer than its array.
  template <class Number, class Entry, std::size_t kRoom>
  void ExpectCounted(std::uint32_t code, Number& count, Entry (&entries)[kRoom], std::size_t size,
                     const std::function<VELK_RESULT()>& call) {
    SCOPED_TRACE(code);
    Scramble(&entries);
    count = kRoom + 1;
    EXPECT_EQ(call(), VELK_INVALID_ARGUMENTS);
    count = 2;
    EXPECT_EQ(call(), VELK_SUCCESS);
    ASSERT_EQ(Sent(code).size(), 1u);
    EXPECT_EQ(LastData(code), Pattern(2 * size));
  }
};

TEST_F(MultiModeListsTest, ThatTheTargetCounts) {
  const auto srs = New<MMRfTestResultEnQuerySrsCalInfo>();
  ExpectList(132, Count, srs->route_info, 32,
             [&] { return VELK_MMRf_EnQuerySrsTxCalInfo_V7_r(0, kLong, MMTST_RAT_NR, srs.get()); });
  const auto couplers = New<MMRfTestResult_MultiCPL>();
  ExpectList(257, Count, couplers->cpl_info, 8,
             [&] { return VELK_MMRf_EnQueryMultiCPL_r(0, kLong, MMTST_RAT_NR, couplers.get()); });
  const auto names = New<MMRfTestCmdGetRfSelfKStrCnfV7>();
  ExpectList(99, Count, names->items, 68,
             [&] { return VELK_MMRf_GetSelfCalDataString_V7_r(0, kLong, names.get()); });
  const auto shared = New<MMRfTestResult_EnShareRouteTableV7>();
  ExpectList(139, Count, shared->routes, 8,
             [&] { return VELK_MMRf_GetShareRouteInfo_V7_r(0, kLong, shared.get()); });

  const MMRfTestCmd_EnGetSWIDHWID_V9_ReqParam which{};
  MMTST_RF_HWID_SWID_V9_Cnf ids{};
  ExpectList(272, Count, ids.hwid_data, 12,
             [&] { return VELK_GetTargetHwidSwid_r(0, kLong, &which, &ids); });

  const MMRfTestCmd_QueryCompRouteCAUsage_ReqParam route{};
  MMRfTestCmd_QueryCompRouteCAUsage_CnfParam usages;
  const auto usage = New<MMRfTestCmd_QueryCompRouteCAUsage_CnfPdu>();
  ExpectList(184, Count, usage->ca_usage, 48, [&] {
    return VELK_MMRf_EnQueryCaUsageByRoute_r(0, kLong, &route, &usages, usage.get());
  });

  const std::uint32_t bands[] = {3, 78};
  MMRfTestCmd_EnQuerySfftSyncDlfreqCnfParam sync{};
  ExpectEntries(153, Count, 254, 8, reinterpret_cast<char*>(sync.freq_info), [&] {
    return VELK_MMRf_GetSfftSyncDlFreq_r(0, kLong, MMTST_RAT_NR, 2, bands, &sync);
  });
  EXPECT_EQ(LastParam(153).substr(4) + LastData(153), U32({2, 3, 78}));

  const MMRfTestCmd_GetEtCalLog_ReqParam older_req{};
  MMRfTestCmd_GetEtCalLog_CnfParam older_cnf;
  const auto older_log = New<ERfTestCmd_GetEtCalLog_peer>();
  ExpectList(
      143,
      [](std::uint16_t count) {
        return U16({0, count, 0});
      },
      older_log->route_info, sizeof older_log->route_info[0],
      [&] {
        return VELK_MMRf_GetEtCalibrationLog_V5_r(0, kLong, &older_req, &older_cnf,
                                                  older_log.get());
      });
  const MMRfTestCmd_GetEtCalLogV7_ReqParam log_req{};
  MMRfTestCmd_GetEtCalLogV7_CnfParam log_cnf{};
  const auto log = New<MMRfTestCmd_GetEtCalLogV7_CnfPdu>();
  const auto logged = [](std::uint16_t count) {
    MMRfTestCmd_GetEtCalLogV7_CnfParam told{};
    told.cnf_info.total_blk_num = count;
    return Raw(told);
  };
  ExpectList(144, logged, log->blk_result, sizeof log->blk_result[0], [&] {
    return VELK_MMRf_GetEtCalibrationLog_V7_r(0, kLong, &log_req, &log_cnf, log.get());
  });
}

TEST_F(MultiModeListsTest, ThatAnswerTheCallersEntryForEntry) {
  const auto queries = New<MMRfTestCmd_EnGetTPWO>();
  const auto offsets = New<MMRfTestResult_EnGetTPWO>();
  const auto get_offsets = [&] {
    return VELK_MMRf_EN_GetTPWO_r(0, kLong, queries.get(), offsets.get());
  };
  ExpectCounted(242, queries->tx_info_cnt, queries->query_info, 8, get_offsets);
  ExpectEntries(242, Count, 2, 2, reinterpret_cast<char*>(offsets->wanted_offset_value),
                get_offsets);

  const auto cids = New<MMRfTestCmd_EnGetTrxRfTunningData>();
  const auto tuning = New<MMRfTestResult_EnGetTrxRfTunningData>();
  const auto get_tuning = [&] {
    return VELK_MMRf_EN_GET_TRX_RF_TUNNING_DATA_r(0, kLong, cids.get(), tuning.get());
  };
  const auto cids_told = [](std::uint16_t count) { return Zeros(10) + U16({count}); };
  ExpectCounted(324, cids->reqLocal.cid_num, cids->cids, 2, get_tuning);
  ExpectList(324, cids_told, tuning->trxTuningData, 128, get_tuning);

  const auto units = New<MMRfTestCmd_En_Query_Ant_Info_Request>();
  const auto antennas = New<MMRfTestCmd_En_Query_Ant_Info_Cnfirm>();
  const auto get_antennas = [&] {
    return VELK_MMRf_QueryAntInfo_r(0, kLong, units.get(), antennas.get());
  };
  units->unit_cnt = 513;
  EXPECT_EQ(get_antennas(), VELK_INTERNAL_DB_ERROR);
  units->unit_cnt = 2;
  ExpectList(
      292, [](std::uint16_t count) { return Zeros(128) + U16({count}); }, antennas->units, 120,
      get_antennas);

  const MMRfTestCmd_EnQueryTxPowerOffsetInfo_ReqParam two{2};
  const std::string cases = Pattern(72);
  MMRfTestCmd_EnQueryTxPowerOffsetInfo_CnfParam told;
  char powers[36] = {};
  ExpectEntries(304, Count, 2, 12, powers, [&] {
    return VELK_MMRf_QueryAdjustedTxPowerInfo_r(0, kLong, &two, cases.data(), 72, &told, powers,
                                                24);
  });
  EXPECT_EQ(
      VELK_MMRf_QueryAdjustedTxPowerInfo_r(0, kLong, &two, cases.data(), 71, &told, powers, 24),
      VELK_INVALID_ARGUMENTS);

  // Of each entry either the head or the data are filled.
  MMRfTestCmd_EnGetTrxTempComp_V9 compensated{{{}, 0, 2}, {}};
  const auto compensation = New<MMRfTestResult_EnGetTrxTempComp_V9>();
  const auto get_compensation = [&] {
    return VELK_MMRf_EN_GetTRxTempCompensation_V9_r(0, kLong, &compensated, compensation.get());
  };
  Answers(320, cids_told(2), Pattern(2304));
  ASSERT_EQ(get_compensation(), VELK_SUCCESS);
  EXPECT_EQ(Raw(compensation->entries[1]), Zeros(32) + Pattern(2304).substr(1152));
  compensated.reqLocal.is_head_only = 1;
  ASSERT_EQ(get_compensation(), VELK_SUCCESS);
  EXPECT_EQ(Raw(compensation->entries[1].head), Pattern(2304).substr(1152, 32));
  compensated.reqLocal.cid_num = 54;
  EXPECT_EQ(get_compensation(), VELK_INVALID_ARGUMENTS);

  const auto routes = New<MMRfTestCmdGetSrsCalReq>();
  const auto tpc = New<MMRfTestCmdSetGetSrsCalTpc>();
  const auto get_tpc = [&] {
    return VELK_MMRf_EnGetSrsTxCal_V7_r(0, kLong, routes.get(), tpc.get());
  };
  Answers(134, "", Pattern(224));
  ExpectCounted(134, routes->access_route_num, routes->routes, 4, get_tpc);
  EXPECT_EQ(Raw(tpc->routes[1]), U16({routes->routes[1].route_idx, 0}) + Pattern(224).substr(112));
  Answers(134, "", Pattern(223));
  EXPECT_EQ(get_tpc(), VELK_FAILED);
}

TEST_F(MultiModeListsTest, ThatTheCallerCounts) {
  const auto offsets = New<MMRfTestCmd_EnSetTPWO>();
  ExpectCounted(241, offsets->tx_info_cnt, offsets->tpwo, 8,
                [&] { return VELK_MMRf_EN_SetTPWO_r(0, kLong, offsets.get()); });
  const auto srs = New<MMRfTestCmdEnSrsTxCal>();
  ExpectCounted(135, srs->common.access_route_num, srs->routes, 48,
                [&] { return VELK_MMRf_EnSrsTxCal_V7_r(0, kLong, srs.get()); });
  MMRfTestCmdSetSrsCalReq routes{};
  const auto tpc = New<MMRfTestCmdSetGetSrsCalTpc>();
  ExpectCounted(133, routes.access_route_num, tpc->routes, 116,
                [&] { return VELK_MMRf_EnSetSrsTxCal_V7_r(0, kLong, &routes, tpc.get()); });
  MMTST_RF_HWID_SWID_V9_Cnf ids{};
  ExpectCounted(273, ids.HWID_cnt, ids.hwid_data, 12,
                [&] { return VELK_SetNvramHwidSwid_r(0, kLong, &ids); });
  const auto item = New<MMRfTestCmdSetRfSelfKReqV7>();
  ExpectCounted(97, item->item_size, item->data, 1,
                [&] { return VELK_MMRf_SetSelfCalData_V7_r(0, kLong, item.get()); });
  const auto tuning = New<MMRfTestCmd_EnSetTrxRfTunningData>();
  MMRfTestCmd_En_Set_Trx_Rf_Tuning_Data_CnfParam tuned;
  ExpectCounted(323, tuning->reqLocal.cid_num, tuning->trxTuningData, 132, [&] {
    return VELK_MMRf_EN_SET_TRX_RF_TUNNING_DATA_r(0, kLong, tuning.get(), &tuned);
  });
  MMRfTestCmd_SetDpdPatternV8_ReqParam pattern{};
  const auto pack = New<MMRfTestCmd_SetDpdPatternV8_ReqPdu>();
  MMRfTestCmd_SetDpdPatternV8_CnfParam taken;
  ExpectCounted(214, pattern.current_pack_size, pack->raw_data, 1, [&] {
    return VELK_MMRf_SetDpdPattern_V8_r(0, kLong, &pattern, pack.get(), &taken);
  });
}

TEST_F(MultiModeListsTest, ThatAreCountedAndThenFetched) {
  const MMRfTestCmd_ReadPowerLimit_DynSize_T room{{}, 2};
  MMTST_PowerLimit_Data_Unit limits[3] = {};
  MMRfTestCmd_ReadPowerLimit_DataPtr_T to_limits{limits};
  ExpectEntries(
      248,
      [](std::uint16_t count) {
        return U32({0, count});
      },
      2, 12, reinterpret_cast<char*>(limits),
      [&] { return VELK_MMRf_ReadPowerLimitInfo_DQ_data_r(0, kLong, &room, &to_limits); });

  const MMRfTestCmd_En_Query_ATC_ReqParam receivers{{}, 1};
  MMTST_VELK_QUERY_ATC_DATA_CNF_T antennas[3] = {};
  MMRfTestCmd_QueryAtcInfo_DataPtr_T to_antennas{antennas};
  const auto get_antennas = [&] {
    return VELK_MMRf_QueryAtcInfo_DQ_data_r(0, kLong, &receivers, &to_antennas);
  };
  Answers(306, U16({1, 2}), Pattern(40));
  EXPECT_EQ(get_antennas(), VELK_SUCCESS);
  EXPECT_EQ(Raw(antennas), Pattern(40) + Zeros(20));
  Answers(306, U16({0, 2}), Pattern(40));
  EXPECT_EQ(get_antennas(), VELK_FAILED);

  // Lists by offsets: two entries for WCDMA, and one before them for NR.
  Answers(146, U16({1, 0, 0, 0, 0, 0, 0, 2, 18, 0, 0, 1, 0}), Pattern(54));
  MMRfTestResult_EN_QueryTasVerifyListV7_DynSize_Cnt_T counts;
  ASSERT_EQ(VELK_MMRf_EN_QueryTasVerifyListV7_DQ_cnt_r(0, kLong, MMTST_RAT_NR, &counts),
            VELK_SUCCESS);
  EXPECT_EQ(Raw(counts), U32({0, 0, 0, 2, 0, 1}));
  MMRfTasVerifyListV7Element elements[3];
  MMRfTestResult_EN_QueryTasVerifyListV7_DynSize_DataPtr_T lists{
      0, {nullptr, nullptr, nullptr, elements + 1, nullptr, elements}};
  ASSERT_EQ(VELK_MMRf_EN_QueryTasVerifyListV7_DQ_data_r(0, kLong, MMTST_RAT_NR, &lists),
            VELK_SUCCESS);
  EXPECT_EQ(Raw(elements), Pattern(54));
  // The older form takes them as packed.
  const auto packed = New<MMRfTestResultQueryTasVerifyListV7>();
  ASSERT_EQ(VELK_MMRf_QueryTasVerifyList_V7_r(0, kLong, packed.get()), VELK_SUCCESS);
  EXPECT_EQ(Raw(packed->list[5][0]), Pattern(54).substr(36));

  Answers(229, Zeros(8) + U16({1, 2}) + Zeros(16), U16({0, 6, 77, 3, 0}));
  MMRfTestCmd_QueryCddcInfo_DynSize_T cddc{};
  ASSERT_EQ(VELK_MMRf_QueryCddcInfo_DQ_cnt_r(0, kLong, &cddc.req, &cddc.cnt), VELK_SUCCESS);
  MMTST_CddcEntry_T missing{};
  MMRfTestCmd_QueryCddcInfo_DataPtr_T to_missing{};
  to_missing.lte = &missing;
  ASSERT_EQ(VELK_MMRf_QueryCddcInfo_DQ_data_r(0, kLong, &cddc, &to_missing), VELK_SUCCESS);
  EXPECT_EQ(missing.lid, 77);
  ExpectTraced({"[Missing cal data] Rat: LTE, Module: DPD, Lid: 77, Rid: 3"});
  cddc.cnt.lte_entry_cnt = 0;
  EXPECT_EQ(VELK_MMRf_QueryCddcInfo_DQ_data_r(0, kLong, &cddc, &to_missing), VELK_FAILED);

  // The target counts more than it sends.
  Answers(195, U16({5}), Pattern(30));
  const MMRfTestCmd_EN_QueryNsftRouteRelation_Req kind{};
  const auto relations = New<MMRfTestCmd_EN_QueryNsftRouteRelation_Cnf>();
  ASSERT_EQ(VELK_MMRf_EN_QueryNsftRouteRelation_r(0, kLong, &kind, relations.get()), VELK_SUCCESS);
  EXPECT_EQ(Raw(*relations).substr(0, 30), U16({5, 2}) + Pattern(24) + Zeros(2));
}

TEST_F(MultiModeListsTest, AnItemOfTheSelfCalibrationLiesInsideTheData) {
  const MMRfTestCmdGetRfSelfKReqV7 req{9};
  const auto item = New<MMRfTestCmdSetRfSelfKReqV7>();
  Answers(96, U16({1, 9, 3, 2}), "..abc");
  ASSERT_EQ(VELK_MMRf_GetSelfCalData_V7_r(0, kLong, &req, item.get()), VELK_SUCCESS);
  EXPECT_EQ(LastParam(96), U16({1, 9}) + Zeros(126));
  EXPECT_EQ(Raw(*item).substr(0, 7), U16({9, 3}) + "abc");
  Answers(96, U16({1, 9, 3, 2}), "..ab");
  EXPECT_EQ(VELK_MMRf_GetSelfCalData_V7_r(0, kLong, &req, item.get()), VELK_FAILED);
}

TEST_F(MultiModeListsTest, TablesMayEndBehindWhatIsInUse) {
  const auto req = New<MMRfTestCmd_EnGetMultiCPL>();
  req->access_extra_cpl_num = 1;
  const auto couplers = New<MMRfTestResult_EnGetMultiCPL>();
  const auto get_couplers = [&](std::size_t size) {
    Answers(259, U16({0, 24}), U32({2}) + Zeros(20) + Pattern(size));
    return VELK_MMRf_EnGetMultiCPL_r(0, kLong, req.get(), couplers.get());
  };
  EXPECT_EQ(get_couplers(455), VELK_FAILED);
  Scramble(couplers.get());
  EXPECT_EQ(get_couplers(456), VELK_SUCCESS);
  EXPECT_EQ(Raw(couplers->cpl_info), Pattern(456) + Zeros(258 * 228));

  MMRfTestCmd_GetEtCalResultV7_ReqParam all{};
  all.is_get_all = 1;
  all.get_req_info.get_all_req_info.num_of_bw = 2;
  MMRfTestCmd_GetEtCalResultV7_CnfParam cnf;
  const auto results = New<MMRfTestCmdEtCalResult_V7_peer>();
  const auto& blocks = results->get_peer_info.get_all_peer_info.all_cal_result;
  const auto get_results = [&](std::size_t size) {
    Answers(122, Zeros(sizeof cnf), Pattern(size));
    return VELK_MMRf_GetEtCalibrationResult_V7_r(0, kLong, &all, &cnf, results.get());
  };
  EXPECT_EQ(get_results(2 * sizeof blocks[0] - 1), VELK_FAILED);
  EXPECT_EQ(get_results(2 * sizeof blocks[0]), VELK_SUCCESS);
  EXPECT_EQ(Raw(blocks[0]), Pattern(sizeof blocks[0]));
}

TEST_F(MultiModeListsTest, TheCountOfAntennaStatesIsCapped) {
  const MMRfTestCmdGetTasStateCfgV7 req{32};
  MMRfTestResultGetTasStateCfgV7 cnf{};
  Answers(131, U16({32, 33, 0x0201, 3}), Pattern(4288));
  ASSERT_EQ(VELK_MMRf_GetTasStateCfg_V7_r(0, kLong, &req, &cnf), VELK_SUCCESS);
  EXPECT_EQ(Raw(cnf), U16({32, 33, 0x0201, 3}) + Pattern(4288));
  Answers(131, U16({32, 1, 0, 0}), Pattern(4287));
  EXPECT_EQ(VELK_MMRf_GetTasStateCfg_V7_r(0, kLong, &req, &cnf), VELK_FAILED);
}

TEST_F(MultiModeListsTest, TheHardwareOfRoutes) {
  const auto req = New<MMRfTestCmd_EnQueryTrxRouteHwSettingV7>();
  req->rx_t2_access_route_num = 1;
  req->rx_t2_route_idx[0] = 42;
  const auto cnf = New<MMRfTestResult_EnQueryTrxRouteHwSettingV7>();
  static const MMTST_QUERY_RX_T2_ROUTE_INFO_T setting{3, 4, {"main", "div"}, {5, 6}, 2, {7, 8}};
  const auto answer = [&](std::uint16_t count, std::size_t size) {
    Answers(113, U16({0, 0, count, 4, 0, 0}),
            (Zeros(4) + Raw(setting) + Raw(setting)).substr(0, size));
    return VELK_MMRf_EN_QueryTxRxRouteHwSetting_V7_r(0, kLong, req.get(), cnf.get());
  };
  EXPECT_EQ(answer(1, 55), VELK_FAILED);
  EXPECT_EQ(answer(2, 108), VELK_FAILED);
  ASSERT_EQ(answer(1, 56), VELK_SUCCESS);
  EXPECT_EQ(LastData(113), Raw(*req));
  EXPECT_EQ(Raw(cnf->rx_t2_route_info[0]), Raw(setting));
  ExpectTraced(
      {"   42,    3,          4,          5,          6,          main,       div,         (7  "
       "8)"});

  const auto verify = New<MMRfTestCmd_EnQueryTrxVerifyIdxHwSettingV8>();
  verify->tx_access_verify_num = 2;
  const auto verified = New<MMRfTestResult_EnQueryTrxVerifyIdxHwSettingV8>();
  const auto query = [&] {
    return VELK_MMRf_EN_QueryTxRxRouteHwSetting_V8(0, kLong, verify.get(), verified.get());
  };
  ExpectList(
      243, [](std::uint16_t count) { return Zeros(8) + Count(count); }, verified->tx_verify_info,
      44, query);
  verify->tx_access_verify_num = 1398;
  EXPECT_EQ(query(), VELK_INVALID_ARGUMENTS);
}

TEST_F(MultiModeListsTest, ACapabilityCountsNoMoreThanItHolds) {
  const auto told = New<MMET_EtCapability_V7_PeerInfo>(),
             cnf = New<MMET_EtCapability_V7_PeerInfo>();
  const auto answer = [&](int routes, int segments) {
    told->mm_peer_info.total_route_num = routes;
    told->mm_peer_info.et_info[0].bw_segment = segments;
    Answers(124, "", Raw(*told));
    return VELK_MMRf_GetEtRfCapability_V7_r(0, kLong, 32, cnf.get());
  };
  constexpr int kRoutes = std::extent_v<decltype(told->mm_peer_info.et_info)>;
  EXPECT_EQ(answer(kRoutes, MMTST_MAX_TX_BW_SEGMENT_V7), VELK_SUCCESS);
  EXPECT_EQ(Raw(*cnf), Raw(*told));
  EXPECT_EQ(answer(kRoutes + 1, 1), VELK_FAILED);
  EXPECT_EQ(answer(1, MMTST_MAX_TX_BW_SEGMENT_V7 + 1), VELK_FAILED);
}

}  // namespace
