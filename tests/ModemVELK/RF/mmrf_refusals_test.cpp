// The multi-mode commands up to V5 with requests and answers that won't do, and what they trace.
#include <functional>

#include "ModemVELK/RF/mmrf_phone.h"

namespace {

class MmrfRefusalsTest : public MmrfPhone {
 protected:
  using Call = std::function<VELK_RESULT()>;

  // A call with a request that begins with these bytes.
  template <class Request, class... Confirm>
  static Call With(VELK_RESULT (*function)(std::uint32_t, const Request*, Confirm*...),
                   const std::string& head = U16({16})) {
    return [=] {
      const auto req = New<Request>();
      head.copy(reinterpret_cast<char*>(req.get()), sizeof *req);
      return function(kLong, req.get(), New<Confirm>().get()...);
    };
  }
  template <class Request, class... Confirm>
  static Call With(VELK_RESULT (*function)(int, std::uint32_t, const Request*, Confirm*...),
                   const std::string& head) {
    return [=] {
      const auto req = New<Request>();
      head.copy(reinterpret_cast<char*>(req.get()), sizeof *req);
      return function(0, kLong, req.get(), New<Confirm>().get()...);
    };
  }
};

TEST_F(MmrfRefusalsTest, SendsNothingForABadRequest) {
  VELK_DebugOff();
  const std::pair<VELK_RESULT, Call> cases[] = {
      // A radio that isn't served.
      {VELK_FAILED, With(VELK_MMRf_SetDpdPaAndDpdFacCalAll_V2, U16({4}))},
      {VELK_FAILED, With(VELK_MMRf_GetDpdPaAndDpdFacCalAll_V3, U16({48}))},
      {VELK_FAILED, With(VELK_MMRf_StartDpdPaAndDpdFacCal_V5)},
      {VELK_FAILED, With(VELK_MMRf_StartEtCal_V3, U16({8}))},
      {VELK_FAILED, With(VELK_MMRf_GetEtCalResult_V5, U16({0, 8}))},
      {VELK_INVALID_ARGUMENTS, With(VELK_MMRf_StartDpdPathDelaySearchV2, U16({4}))},
      {VELK_INVALID_ARGUMENTS, With(VELK_MMRf_SetDpdPathDelaySearchSettingV2, U16({4, 1}))},
      {VELK_INVALID_ARGUMENTS, With(VELK_MMRf_SetDpdPathDelaySearchSettingV3, U16({16, 0}))},
      // More than an array holds.
      {VELK_INTERNAL_DB_ERROR, With(VELK_MMRf_StartDpdPaAndDpdFacCal_V2, U16({8, 6}))},
      {VELK_INTERNAL_DB_ERROR, With(VELK_MMRf_GetDpdPaAndDpdFacCalAll_V2, U16({8, 6}))},
      {VELK_INTERNAL_DB_ERROR, With(VELK_MMRf_StartDpdPaAndDpdFacCal_V3, U16({4, 0, 23}))},
      {VELK_INTERNAL_DB_ERROR, With(VELK_MMRf_GetDpdPaAndDpdFacCalAll_V5, U16({16, 12}))},
      {VELK_INTERNAL_DB_ERROR, With(VELK_MMRf_GetEtCalResult_V5, U16({0, 16, 44}))},
      {VELK_INTERNAL_DB_ERROR, With(VELK_MMRf_GetEtCalResult_V5, U16({1, 16, 28}))},
      {VELK_INTERNAL_DB_ERROR, With(VELK_MMRf_GetEtCalResult_V5, U16({2, 16, 1}))},
      {VELK_INVALID_ARGUMENTS, With(VELK_MMRf_EN_GetTRxSetting_V8_r, U16({1, 0, 0x0300}))},
      {VELK_INVALID_ARGUMENTS, With(VELK_MMRf_EN_GetTRxSetting_V9_r, U16({1, 0, 52}))},
      {VELK_INVALID_ARGUMENTS, With(VELK_MMRf_EN_GetTRxSetting_MRx10_V9_r, U16({1, 0, 54}))},
      {VELK_INVALID_ARGUMENTS, With(VELK_MMRf_EnSetMultiCPL_r, U16({1, 0, 0, 261}))},
      {VELK_INVALID_ARGUMENTS, With(VELK_MMRf_EnGetMultiCPL_r, U16({1, 0, 261}))},
      {VELK_INVALID_ARGUMENTS, With(VELK_MMRf_EnMultiCPLCal_r, U16({1, 0, 0, 451}))},
      {VELK_INVALID_ARGUMENTS, With(VELK_MMRf_GetEtCalibrationResult_V7_r, U16({0, 16, 41}))},
      {VELK_INVALID_ARGUMENTS, With(VELK_MMRf_GetEtCalibrationResult_V7_3_r, U16({1, 16, 23}))},
      {VELK_INVALID_ARGUMENTS, With(VELK_NRf_GetFr2DpdFacCalAll_V8_r, U16({78}))},
      // More than a frame holds.
      {VELK_FAILED, With(VELK_MMRf_SetDpdPaAndDpdFacCalAll_V2, U16({16, 7}))},
      {VELK_FAILED, With(VELK_MMRf_SetDpdPaAndDpdFacCalAll_V3, U16({16, 13}))},
      {VELK_FAILED, With(VELK_MMRf_SetEtCalSetting_V2, U16({16, 14}))},
      {VELK_FAILED, With(VELK_MMRf_SetDpdPathDelaySearchSettingV3, U16({16, 304}))},
      {VELK_FAILED, With(VELK_MMRf_SetSelfCalData, U16({16, 0, 65535}))},
      {VELK_INVALID_ARGUMENTS, [] { return VELK_MMRf_SetEtCalResult_V5(kLong, nullptr, nullptr); }},
      {VELK_INVALID_ARGUMENTS, [] { return VELK_MMRf_SetDpdFacCalParam(kLong, nullptr); }},
      {VELK_INVALID_ARGUMENTS,
       [] { return VELK_MMRf_GetDpdPaAndDpdFacCalAll_V5(kLong, nullptr, nullptr); }},
  };
  phone_.ForgetRequests();
  for (const auto& row : cases) EXPECT_EQ(row.second(), row.first) << &row - cases;
  EXPECT_TRUE(phone_.Requests().empty());
}

TEST_F(MmrfRefusalsTest, WantsAllThatAnAnswerCounts) {
  VELK_DebugOff();
  struct Case {
    std::uint32_t code;
    Call call;
    std::string param;
    std::size_t size;  // of the data that just suffice
    std::string one_too_many = "";
  };
  const Case cases[] = {
      {3, With(VELK_MMRf_GetDpdFacCalParam), U16({1, 0, 16, 0, 2, 0}), 7680},
      {41, With(VELK_MMRf_GetDpdPaAndDpdFacCalAll_V2), U16({8, 6, 1}), 6 * 8468, U16({8, 7, 1})},
      {60, With(VELK_MMRf_GetDpdPaAndDpdFacCalAll_V3), U16({16, 2, 1}), 2 * 5318},
      {82, With(VELK_MMRf_GetDpdPaAndDpdFacCalAll_V5), U16({16, 1, 11}), 11 * 5060,
       U16({16, 1, 12})},
      {46, With(VELK_MMRf_GetEtCalSetting_V2, U16({2})), U16({1, 2}), 2 * 4716},
      {69, With(VELK_MMRf_GetEtFacCalResult_V3), U16({16, 40, 1}), 40 * 1540, U16({16, 41, 1})},
      {79, With(VELK_MMRf_GetEtCalResult_V5, U16({1, 16})), U16({1, 16, 27, 1}), 27 * 2172,
       U16({1, 16, 28, 1})},
      {53, With(VELK_MMRf_GetDpdPathDelaySearchResultV2), U16({8, 9, 1}), 5 * 32},
      {11, With(VELK_MMRf_GetSelfCalData), U16({16, 0, 16384}), 16384},
      {15, With(VELK_MMRf_GetSelfCalData_V2),
       U16({16, 2, 1, 17}) + Zeros(32) + U16({100, 200}) + Zeros(28) + U16({200, 0, 999}) +
           Zeros(26),
       300},
      {20, With(VELK_MMRf_GetSelfCalDataString_V2), U16({16, 0, 1, 256}), 256 * 64,
       U16({16, 0, 1, 257})},
      {58, With(VELK_MMRf_GetTasStateCfg), U16({16, 1, 40}), 32 * 6},
      {115, With(VELK_MMRf_GetUtasStateCfg), U16({1}), 6},
      {87, With(VELK_MMRf_GetMipiData), "", 24},
      {91, With(VELK_MMRf_QueryCarKitMappingInfo), Zeros(556) + U16({5, 8}) + Zeros(20), 28,
       Zeros(556) + U16({6, 0}) + Zeros(20)},
  };
  for (const Case& row : cases) {
    SCOPED_TRACE(row.code);
    Answers(row.code, row.param, Zeros(row.size));
    EXPECT_EQ(row.call(), VELK_SUCCESS);
    Answers(row.code, row.param, Zeros(row.size - 1));
    EXPECT_EQ(row.call(), VELK_FAILED);
    if (row.one_too_many.empty()) continue;
    Answers(row.code, row.one_too_many, Zeros(64000));
    EXPECT_EQ(row.call(), VELK_FAILED);
  }
}

TEST_F(MmrfRefusalsTest, OnlySomeStatusesDecide) {
  VELK_DebugOff();
  const std::tuple<std::uint32_t, Call, std::string, VELK_RESULT> cases[] = {
      {2, With(VELK_MMRf_StartDpdFacCal), U16({2}), VELK_FAILED},
      {24, With(VELK_MMRf_GetDpdCim3LUTConfig), U32({1, 0}) + U16({16, 2}), VELK_FAILED},
      {46, With(VELK_MMRf_GetEtCalSetting_V2, U16({0})), U16({0, 0}), VELK_FAILED},
      {47, With(VELK_MMRf_SetEtCalSetting_V2), U16({1, 0x0201}), VELK_SUCCESS},
      {47, With(VELK_MMRf_SetEtCalSetting_V2), U16({1, 0x0100}), VELK_FAILED},
      {51, With(VELK_MMRf_SetDpdPathDelaySearchSettingV2, U16({8, 1})), U16({8, 2, 1, 1, 2}),
       VELK_FAILED},
      {64, With(VELK_MMRf_SetDpdPathDelaySearchSettingV3, U16({8, 1})), U16({8, 2, 1, 1, 2}),
       VELK_SUCCESS},
      {64, With(VELK_MMRf_SetDpdPathDelaySearchSettingV3, U16({16, 1})), U16({16, 2, 1, 1, 2}),
       VELK_FAILED},
      {66, With(VELK_MMRf_GetDpdPathDelaySearchResultV3), U16({16, 0, 0}), VELK_FAILED},
      {61, With(VELK_MMRf_SetDpdPaAndDpdFacCalAll_V3), U16({16, 1, 0}), VELK_SUCCESS},
      {61, With(VELK_MMRf_SetDpdPaAndDpdFacCalAll_V3), U16({16, 12, 1}), VELK_FAILED},
      {83, With(VELK_MMRf_SetDpdPaAndDpdFacCalAll_V5), U16({16, 1, 0x0001}), VELK_FAILED},
      {84, With(VELK_MMRf_SetDpdPaAndDpdFacCalPartial_V5), U16({16, 0, 0}), VELK_FAILED},
      {84, With(VELK_MMRf_SetDpdPaAndDpdFacCalPartial_V5), U16({8, 1, 0}), VELK_SUCCESS},
      {82, With(VELK_MMRf_GetDpdPaAndDpdFacCalAll_V5), U16({16, 0, 0}), VELK_FAILED},
      {82, With(VELK_MMRf_GetDpdPaAndDpdFacCalAll_V5), U16({4, 1, 0}), VELK_FAILED},
      {68, With(VELK_MMRf_StartEtCal_V3), U16({16, 0}), VELK_SUCCESS},
      {70, With(VELK_MMRf_SetEtFacCalResult_V3), U16({16, 41}), VELK_FAILED},
      {79, With(VELK_MMRf_GetEtCalResult_V5, U16({0, 16})), U16({2, 16, 0, 1}), VELK_FAILED},
  };
  for (const auto& [code, call, param, result] : cases) {
    Answers(code, param + Zeros(500));
    EXPECT_EQ(call(), result) << code;
  }
}

TEST_F(MmrfRefusalsTest, KeepsWhatCallersRelyOn) {
  const MMRfTestCmdGetRfSelfKReq which{16, 0};
  const auto record = New<MMRfTestCmdGetRfSelfKCnf>();
  Answers(11, U16({16, 0, 100}), Pattern(101));
  EXPECT_EQ(VELK_MMRf_GetSelfCalData(kLong, &which, record.get()), VELK_FAILED);
  EXPECT_EQ(record->lid_size, 0);
  EXPECT_EQ(VELK_MMRf_GetSelfCalData(kLong, &which, nullptr), VELK_FAILED);
  EXPECT_EQ(Sent(11).size(), 2u);

  MMRfTestResultCheckMipiComponent components;
  Answers(116, U32({12, 1}), Pattern(240));
  ASSERT_EQ(VELK_MMRf_CheckMipiComponent(kLong, &components), VELK_SUCCESS);
  EXPECT_EQ(Raw(components), U32({12, 1}) + Pattern(240));

  // Messages that end behind their verdict.
  Answers(323, "");
  EXPECT_EQ(With(VELK_MMRf_EN_SET_TRX_RF_TUNNING_DATA_r, "")(), VELK_SUCCESS);
  Answers(265, "", Zeros(10));
  EXPECT_EQ(With(VELK_MMRf_EN_GetRxGainInfo_V9_r, "")(), VELK_SUCCESS);

  Answers(52, U16({8, 2}));
  EXPECT_EQ(With(VELK_MMRf_StartDpdPathDelaySearchV2)(), VELK_FAILED);
  Answers(52, U16({4, 1}));
  EXPECT_EQ(With(VELK_MMRf_StartDpdPathDelaySearchV2)(), VELK_FAILED);
  ExpectTraced({"Start WCDMA DPD delay search timout !", "rat_idx(04) is not supported !"});
}

TEST_F(MmrfRefusalsTest, CountsLteCarKitsBeyondAByte) {
  const MMRfTestCmdQueryCarKitMappingInfoReq req{1, 2, 3};
  MMRfTestCmdQueryCarKitMappingInfoCnf cnf;
  Answers(91,
          U32({1, 1, 1}) + "\7sixteen letters!" + Zeros(31 * 17) + Zeros(16) + U16({260, 0, 0, 0}),
          Zeros(259 * 6) + U16({259, 41, 7}));
  ASSERT_EQ(VELK_MMRf_QueryCarKitMappingInfo(kLong, &req, &cnf), VELK_SUCCESS);
  EXPECT_EQ(LastParam(91).substr(0, 3), "\1\2\3");
  EXPECT_EQ(cnf.lte_tx_count, 260);
  ExpectTraced({"7,                 sixteen letters!", "  259,   41,               7"});
}

TEST_F(MmrfRefusalsTest, AnalyzerGoesByItsReport) {
  const MMRfTestCmdStartRFSelfTestAnalyzer req{-5, 0, 16, {}, 0, 0, 0, 0, 0, {}, {}};
  const auto report = New<MMRfTestResultStartRFSelfTestAnalyzerRpt>();
  On(54).Set("result", 2);
  ASSERT_EQ(VELK_MMRf_StartSelfTestAnalyzer(kLong, &req, report.get()), VELK_SUCCESS);
  EXPECT_EQ(report->post_result.opt_code, -5);

  Answers(54, Zeros(88), Pattern(60067));
  EXPECT_EQ(VELK_MMRf_StartSelfTestAnalyzer(kLong, &req, report.get()), VELK_FAILED);
  EXPECT_EQ(report->post_result.opt_code, -5);

  const std::string bad = Zeros(7296) + U16({0xFFFF}) + Zeros(52762) + U32({77, 0});
  Answers(54, Zeros(88), bad);
  EXPECT_EQ(VELK_MMRf_StartSelfTestAnalyzer(kLong, &req, report.get()), VELK_FAILED);
  EXPECT_TRUE(Raw(*report) == bad);
  ExpectTraced({"from L1(60067)", " Post result table (8 X 28) ---", "[7][27],",
                "[   0],         -1,         0", "[4998],         77", "status code = 0"});
}

}  // namespace
