// The multi-mode commands up to V5, member by member.
#include "ModemVELK/RF/MMRF/unexported.h"
#include "ModemVELK/RF/mmrf_phone.h"

namespace {

// Most commands are rows for the sweeps of the base class: name, code, the member that is sent and
// the one that is told. Orders, Reads and Asks stand for a request alone, an answer alone, and
// both; each wraps a library function and supplies the wait, so the sweep deals with records only.
// Other functions are called directly and their messages compared number by number.
class MmrfByPathTest : public MmrfPhone {
 protected:
  MmrfByPathTest() { VELK_DebugOff(); }

  // The record type is deduced from the function pointer, so a row below names none and can't pair
  // a function with the wrong record.
  template <class Request>
  void Orders(const Command& command, VELK_RESULT (*function)(std::uint32_t, const Request*)) {
    Sends<Request>(command, [=](auto req) { return function(kLong, req); });
  }
  template <class Confirm>
  void Reads(const Command& command, VELK_RESULT (*function)(std::uint32_t, Confirm*)) {
    Gets<Confirm>(command, [=](auto cnf) { return function(kLong, cnf); });
  }
  template <class Request, class Confirm>
  void Asks(const Command& command,
            VELK_RESULT (*function)(std::uint32_t, const Request*, Confirm*)) {
    Exchanges<Request, Confirm>(command,
                                [=](auto req, auto cnf) { return function(kLong, req, cnf); });
  }

  // A row for each radio, of which the first is LTE. Only the request is compared.
  template <class Request, class Confirm>
  void AsksEachRadio(const Command& command,
                     VELK_RESULT (*function)(std::uint32_t, const Request*, Confirm*),
                     const char* union_name, std::initializer_list<const char*> arms) {
    // The value for the radio is halved after each arm: the second arm gets half of the LTE value
    // and the third a quarter. The names must be listed in that order.
    std::uint16_t rat_idx = MMRF_RAT_LTE;
    for (const char* arm : arms) {
      auto row = Put<Request>(command.sent).Arm(union_name, arm);
      // The lambda copies rat_idx at this moment, so the halving below doesn't touch the row. It
      // writes the first two bytes of the request, which makes the radio agree with the arm of the
      // union chosen above.
      row.adjust = [=](char* data) { std::memcpy(data, &rat_idx, sizeof rat_idx); };
      // The answer record is a throwaway that lives until the call returns; nobody looks at it.
      sweep_(
          command, [=](auto req) { return function(kLong, req, New<Confirm>().get()); }, row);
      rat_idx /= 2;
    }
  }
};

// The start, set and enable commands send a request and give no record back. The get commands for
// the calibration parameters send the same member as their set partners, under a code of their
// own, and find its like one level deeper, in the report.
TEST_F(MmrfByPathTest, FirstGenerationOfPreDistortion) {
  Orders({"VELK_MMRf_StartDpdFacCal", 2, "param.dpd_fac_start_dim"}, VELK_MMRf_StartDpdFacCal);
  Orders({"VELK_MMRf_SetDpdFacCalParam", 4, "param.dpd_fac_set_get_dim"},
         VELK_MMRf_SetDpdFacCalParam);
  Orders({"VELK_MMRf_DpdEnable", 5, "param.dpd_fac_en_dis"}, VELK_MMRf_DpdEnable);
  Orders({"VELK_MMRf_StartCim3FacCal", 6, "param.cim3_fac_start_dim"}, VELK_MMRf_StartCim3FacCal);
  Orders({"VELK_MMRf_SetCim3FacCalParam", 8, "param.cim3_fac_set_get_dim"},
         VELK_MMRf_SetCim3FacCalParam);
  Orders({"VELK_MMRf_Cim3Enable", 9, "param.cim3_fac_en_dis"}, VELK_MMRf_Cim3Enable);
  Orders({"VELK_MMRf_StartDpdPaProfileFacCal", 21, "param.dpd_pa_profile_fac_start_dim"},
         VELK_MMRf_StartDpdPaProfileFacCal);
  Orders({"VELK_MMRf_SetDpdPaProfileFacCalParam", 23, "param.dpd_pa_profile_fac_set_get_dim"},
         VELK_MMRf_SetDpdPaProfileFacCalParam);
  Asks({"VELK_MMRf_GetDpdFacCalParam", 3, "param.dpd_fac_set_get_dim",
        "param.dpd_get_fac_rpt.dpd_set_get_dim"},
       VELK_MMRf_GetDpdFacCalParam);
  Asks({"VELK_MMRf_GetCim3FacCalParam", 7, "param.cim3_fac_set_get_dim",
        "param.cim3_get_fac_rpt.cim3_set_get_dim"},
       VELK_MMRf_GetCim3FacCalParam);
  Asks({"VELK_MMRf_GetDpdPaProfileFacCalParam", 22, "param.dpd_pa_profile_fac_set_get_dim",
        "param.dpd_pa_profile_get_fac_rpt.dpd_pa_set_get_dim"},
       VELK_MMRf_GetDpdPaProfileFacCalParam);
  Orders({"VELK_MMRf_StartDpdPathDelaySearch", 34, "param.dpd_path_delay_start_dim"},
         VELK_MMRf_StartDpdPathDelaySearch);
  Asks({"VELK_MMRf_GetDpdPathDelayCheckResult", 33, "param.dpd_path_delay_check_dim",
        "MMRfTestResultDpdPathDelayCheckResult"},
       VELK_MMRf_GetDpdPathDelayCheckResult);
}

TEST_F(MmrfByPathTest, EachRadioHasItsArm) {
  // The lists have names because each serves two commands. V2 has arms for two radios, V3 for
  // three.
  const auto delay_v2 = {"lte_info", "wcdma_info"};
  const auto delay_v3 = {"lte_dpd_delay_req", "wcdma_dpd_delay_req", "c2k_dpd_delay_req"};
  AsksEachRadio({"VELK_MMRf_StartDpdPathDelaySearchV2", 52, "param.dpd_start_path_delay_dim_v2"},
                VELK_MMRf_StartDpdPathDelaySearchV2, "mm_req", delay_v2);
  AsksEachRadio(
      {"VELK_MMRf_GetDpdPathDelaySearchResultV2", 53, "param.dpd_get_path_delay_start_dim_v2"},
      VELK_MMRf_GetDpdPathDelaySearchResultV2, "mm_req", delay_v2);
  AsksEachRadio({"VELK_MMRf_StartDpdPathDelaySearchV3", 65, "param.start_dpd_delay_req"},
                VELK_MMRf_StartDpdPathDelaySearchV3, "mm_dpd_delay_req", delay_v3);
  AsksEachRadio({"VELK_MMRf_GetDpdPathDelaySearchResultV3", 66, "param.get_dpd_delay_req"},
                VELK_MMRf_GetDpdPathDelaySearchResultV3, "mm_dpd_delay_req", delay_v3);
  AsksEachRadio({"VELK_MMRf_GetDpdPaAndDpdFacCalAll_V2", 41, "param.getDpdPaAndDpdFacCalAll"},
                VELK_MMRf_GetDpdPaAndDpdFacCalAll_V2, "mm_dpd_req",
                {"lte_dpd_req", "wcdma_dpd_req"});
  // The empty fourth member is there only to reach the fifth; no answer is compared in these rows.
  AsksEachRadio({"VELK_MMRf_GetDpdPaAndDpdFacCalAll_V3", 60, "param.getDpdPaAndDpdFacCalAllV3", "",
                 kNoSupportRow},
                VELK_MMRf_GetDpdPaAndDpdFacCalAll_V3, "mm_dpd_req",
                {"lte_dpd_req", "wcdma_dpd_req"});
}

TEST_F(MmrfByPathTest, EnvelopeTracking) {
  Orders({"VELK_MMRf_StartEtCal", 26, "param.et_cal_start_dim"}, VELK_MMRf_StartEtCal);
  Asks({"VELK_MMRf_GetEtCalSetting", 27, "param.et_cal_set_get_dim", "MMRfTestCmdEtCalResult"},
       VELK_MMRf_GetEtCalSetting);
  Orders({"VELK_MMRf_SetEtCalSetting", 28, "param.et_cal_set_get_dim"}, VELK_MMRf_SetEtCalSetting);
  Asks({"VELK_MMRf_GetEtPathDelayCheckResult", 29, "param.et_path_delay_check_dim",
        "MMRfTestResultEtPathDelayCheckResult"},
       VELK_MMRf_GetEtPathDelayCheckResult);
  Orders({"VELK_MMRf_StartEtPathDelaySearch", 30, "param.et_path_delay_start_dim"},
         VELK_MMRf_StartEtPathDelaySearch);
  Orders({"VELK_MMRf_SetToolUsage", 32, "param.set_tool_usage_to_l1_dim"}, VELK_MMRf_SetToolUsage);
  Asks({"VELK_MMRf_GetEtPathDelayCheckResult_V2", 48, "param.et_path_delay_check_dim_v2",
        "MMRfTestResultEtPathDelayCheckResultV2"},
       VELK_MMRf_GetEtPathDelayCheckResult_V2);
  // Sends the same request member as code 48 and differs in the answer record.
  Asks({"VELK_MMRf_GetEtPathDelayCheckResultEx_V2", 55, "param.et_path_delay_check_dim_v2",
        "MMRfTestResultEtPathDelayCheckResultExV2"},
       VELK_MMRf_GetEtPathDelayCheckResultEx_V2);
  Orders({"VELK_MMRf_StartEtPathDelaySearch_V2", 49, "param.et_path_delay_start_dim_v2"},
         VELK_MMRf_StartEtPathDelaySearch_V2);
  Orders({"VELK_MMRf_StartEtPaGainAdjust", 50, "param.et_pa_gain_adjuest"},
         VELK_MMRf_StartEtPaGainAdjust);
  Orders({"VELK_MMRf_StartEtPaParameterSearch", 67, "param.startPaParameterSearch"},
         VELK_MMRf_StartEtPaParameterSearch);

  // The four values go out as 16-bit numbers, -1 as 0xFFFF, in mode 2. After the switch to mode 1
  // the same record sends four zeros.
  MMRfTestCmdEtModeSetting mode{16, 2, {-1, 2, 3, 4}};
  ASSERT_EQ(VELK_MMRf_EtModeSetting(kLong, &mode), VELK_SUCCESS);
  EXPECT_EQ(LastParam(31).substr(0, 12), U16({16, 2, 0xFFFF, 2, 3, 4}));
  mode.et_mode = 1;
  ASSERT_EQ(VELK_MMRf_EtModeSetting(kLong, &mode), VELK_SUCCESS);
  EXPECT_EQ(LastParam(31).substr(0, 12), U16({16, 1, 0, 0, 0, 0}));

  // These two take a handle, and ignore it.
  const MMRfTestCmdEtPathDelayStartSettingV3 search{48, 99, 1, 2, 3, 4, 5, -6};
  ASSERT_EQ(VELK_MMRf_StartEtPathDelaySearch_V3(7, kLong, &search), VELK_SUCCESS);
  // The second member, 99, isn't sent, and the last, -6, arrives as 0xFFFA.
  EXPECT_EQ(LastParam(74).substr(0, 14), U16({48, 1, 2, 3, 4, 5, 0xFFFA}));
  const MMRfTestCmdGetEtPathDelayCheckResultReqV3 check{32};
  MMRfTestResultGetEtPathDelayCheckResultCnfV3 checked;
  // The two 16-bit numbers of the answer widen to 32 bits in the record. The 2210 bytes behind
  // them are copied as they are, and the two bytes left at the end must be zero.
  Answers(71, U16({32, 3}), Pattern(2210));
  ASSERT_EQ(VELK_MMRf_GetEtPathDelayCheckResult_V3(7, kLong, &check, &checked), VELK_SUCCESS);
  EXPECT_EQ(Raw(checked), U32({32, 3}) + Pattern(2210) + Zeros(2));

  const MMRfTestCmdGetEtLabTuningRouteTestInfoReqV5 lab{16};
  MMRfTestResultGetEtLabTuningRouteTestInfoCnfV5 info;
  // This version keeps both numbers in 16 bits. The 48 differs from the 16 that was asked for,
  // which shows that the record takes it from the answer.
  Answers(81, U16({48, 2}), Pattern(4500));
  ASSERT_EQ(VELK_MMRf_GetEtLabTuningRouteTestInfo_V5(kLong, &lab, &info), VELK_SUCCESS);
  EXPECT_EQ(Raw(info), U16({48, 2}) + Pattern(4500));
}

TEST_F(MmrfByPathTest, SelfCalibrationAndSelfTest) {
  Asks({"VELK_MMRf_StartSelfCal", 10, "param.startRfSelfKparam", "param.rfSelfKStatus",
        kNoSupportRow},
       VELK_MMRf_StartSelfCal);
  Asks({"VELK_MMRf_GetSelfCalDataLen", 13, "param.getRfSelfKparam", "param.getRfSelfKResultLen",
        kNoSupportRow},
       VELK_MMRf_GetSelfCalDataLen);
  // Request and answer lie in the same member, so its path is given twice.
  Asks({"VELK_MMRf_GetSelfCalDataString", 19, "param.getRfSelfKStr", "param.getRfSelfKStr",
        kNoSupportRow},
       VELK_MMRf_GetSelfCalDataString);
  Asks({"VELK_MMRf_GetSelfCalDebugInfo", 18, "param.getRfSelfKDbgInfo", "param.getRfSelfKDbgInfo",
        kNoSupportRow},
       VELK_MMRf_GetSelfCalDebugInfo);
  Asks({"VELK_MMRf_StartSelfCal_V2", 14, "param.startRfSelfKparamV2", "param.rfSelfKStatusV2"},
       VELK_MMRf_StartSelfCal_V2);
  // Asks has no way to adjust the answer, so this row goes to sweep_ directly and sets
  // total_item_cnt to 0.
  sweep_(
      {"VELK_MMRf_GetSelfCalData_V2", 15},
      [](auto req, auto cnf) { return VELK_MMRf_GetSelfCalData_V2(kLong, req, cnf); },
      Put<MMRfTestCmdGetRfSelfKReqV2>("param.getRfSelfKparamV2"),
      Get<MMRfTestCmdGetRfSelfKCnfV2>("param.getRfSelfKResultV2").With([](auto& told) {
        told.total_item_cnt = 0;
      }));
  Asks({"VELK_MMRf_SetSelfCalData_V2", 16, "param.setRfSelfKparamV2", "param.setRfSelfKResultV2"},
       VELK_MMRf_SetSelfCalData_V2);
  Asks({"VELK_MMRf_GetSelfCalDebugInfo_V2", 17, "param.getRfSelfKDbgInfoV2",
        "param.getRfSelfKDbgInfoV2"},
       VELK_MMRf_GetSelfCalDebugInfo_V2);
  // Without a request the third member stays empty. The answer is named by its type here, not by a
  // path within param.
  Reads({"VELK_MMRf_GetTadcSetting", 35, "", "MMRfTestResultGetTadcSetting"},
        VELK_MMRf_GetTadcSetting);
  Orders({"VELK_MMRf_SetTadcSetting", 36, "MMRfTestCmdSetTadcSetting"}, VELK_MMRf_SetTadcSetting);
  Asks({"VELK_MMRf_GetRfTemp", 37, "param.getRfTempParam", "param.getRfTemp"}, VELK_MMRf_GetRfTemp);
  Reads({"VELK_MMRf_GetTemperatureInfo", 38, "", "param.getTemperatureInfo"},
        VELK_MMRf_GetTemperatureInfo);
  Reads({"VELK_MMRf_CalcCalItemsCheckSum", 100, "", "param.calc_check_sum"},
        VELK_MMRf_CalcCalItemsCheckSum);
  Reads({"VELK_MMRf_VerifyCheckSum", 101, "", "param.verify_check_sum"}, VELK_MMRf_VerifyCheckSum);

  modem::MMRfTestCmd_SerdesTest_Cnf serdes;
  Answers(145, U16({7}));
  ASSERT_EQ(VELK_MMRf_Start_serdes_test(kLong, &serdes), VELK_SUCCESS);
  EXPECT_EQ(serdes.test_result, 7);
}

TEST_F(MmrfByPathTest, FrontEnd) {
  Asks({"VELK_MMRf_ForceTasSwitch", 25, "param.cfg_tas", "param.cfg_tas"},
       VELK_MMRf_ForceTasSwitch);

  // 70000 doesn't fit 16 bits and would arrive as 4464 if it were cut, so the value shows that the
  // number travels whole.
  const MMRfTestCmdForceTradCalIntoAptModeReq force{16, 70000};
  MMRfTestResultForceTradCalIntoAptModeCnf forced;
  ASSERT_EQ(VELK_MMRf_ForceTradCalIntoAptMode(kLong, &force, &forced), VELK_SUCCESS);
  EXPECT_EQ(LastParam(63).substr(0, 8), U32({16, 70000}));
  EXPECT_EQ(Raw(forced), U32({16, 1}));

  // The 7 and the 8 are single bytes and share one 16-bit place as 0x807. Of the three pairs only
  // the second numbers, 11, 12 and 13, go out; the first ones leave zeros.
  MMRfTestCmdSetAptPaSettingV2 apt{
      32, 0, 5, 6, 7, 8, MMRF_PA_OCT_MODE_3, {{1, 11}, {2, 12}, {3, 13}}};
  MMRfTestResultSetAptPaSettingV2 set;
  ASSERT_EQ(VELK_MMRf_SetAptPaSettingV2(kLong, &apt, &set), VELK_SUCCESS);
  EXPECT_EQ(LastParam(73).substr(0, 28), U16({32, 0, 5, 6, 0x807, 0, 3, 0, 0, 11, 0, 12, 0, 13}));
  EXPECT_EQ(Raw(set), U16({32, 0, 5, 0, 1, 0}));
  // Of this refused answer only the first number, 8, reaches the record. The values from the call
  // before are cleared and not left standing.
  Answers(73, U16({8, 5, 5, 1}));
  EXPECT_EQ(VELK_MMRf_SetAptPaSettingV2(kLong, &apt, &set), VELK_FAILED);
  EXPECT_EQ(Raw(set), U16({8, 0, 0, 0, 0, 0}));

  // read starts as a copy of write, so a row that the later read failed to overwrite would show
  // its old values.
  MMRfTestCmdSetMipiDataReq write{{{1, 2, 3, 4, 5, 6, 7}, {9, 9, 9, 9, 9, 9, 9}}}, read = write;
  ASSERT_EQ(VELK_MMRf_SetMipiData(kLong, &write), VELK_SUCCESS);
  // A row takes 24 bytes in the message: a leading number, three single bytes in one 32-bit word,
  // and four more words. The second row, whose members are all 9, goes out as zeros like those
  // behind it.
  EXPECT_EQ(LastData(87), U32({1, 0x030201, 4, 5, 6, 7}) + Zeros(63 * 24));
  const MMRfTestCmdGetMipiDataReq which{1, 2, 3, 4};
  ASSERT_EQ(VELK_MMRf_GetMipiData(kLong, &which, &read), VELK_SUCCESS);
  // Reading uses the same code as writing, 87; the second byte of the first word, 0x101 instead of
  // 1, sets it apart.
  EXPECT_EQ(LastData(87), U32({0x101, 0x030201, 4}) + Zeros(12 + 63 * 24));
  // The 5 and 6 come from the write above, so the order of the two calls matters. The 7 that was
  // written isn't told, and its place is zero. A row of the record has 20 bytes, so 16 + 1264
  // bytes make 64 rows.
  EXPECT_EQ(Raw(read), U32({0x030201, 4, 5, 6}) + Zeros(1264));

  // Scramble leaves the same bytes as Pattern, so the expected data can be given by length alone:
  // four zero bytes lead the request, and the 1536 of the record follow.
  MMRfTestCmd_GetSetMIPICW_V7_ReqPdu words, told;
  Scramble(&words);
  ASSERT_EQ(VELK_MMRf_SetMipiData_V7_r(0, kLong, &words), VELK_SUCCESS);
  EXPECT_EQ(LastParam(165) + LastData(165), Zeros(4) + Pattern(1536));
  ASSERT_EQ(VELK_MMRf_GetMipiData_V7_r(0, kLong, &words, &told), VELK_SUCCESS);
  EXPECT_EQ(Raw(told), Pattern(1536));
  // One byte less than the record needs. The refused answer must leave told with the data of the
  // read before.
  Answers(165, "", Zeros(1535));
  EXPECT_EQ(VELK_MMRf_GetMipiData_V7_r(0, kLong, &words, &told), VELK_FAILED);
  EXPECT_EQ(Raw(told), Pattern(1536));

  // The second entry has w_r 1, so it reads, and the set function refuses the list before anything
  // is sent. The get function takes both kinds in one list, and the phone carries them out in
  // order: the first writes 5, the second reads that back in place of its own 6. With w_r 0 in
  // both entries the set function accepts the list too.
  modem::MMRfTestCmd_GetSetBPIDATA_V7_ReqPdu bpi{{{1, 0, 0, 5}, {1, 1, 0, 6}}}, bpi_told;
  EXPECT_EQ(VELK_MMRf_SetBpiData_v7_r(0, kLong, &bpi), VELK_INVALID_ARGUMENTS);
  EXPECT_TRUE(Sent(205).empty());
  ASSERT_EQ(VELK_MMRf_GetBpiData_v7_r(0, kLong, &bpi, &bpi_told), VELK_SUCCESS);
  EXPECT_EQ(bpi_told.bpi[1].data, 5u);  // what the first entry has written
  bpi.bpi[1].w_r = 0;
  EXPECT_EQ(VELK_MMRf_SetBpiData_v7_r(0, kLong, &bpi), VELK_SUCCESS);
}

// Compares only names and codes with the support query; the functions themselves aren't called
// here. Some of them, such as EtModeSetting, are called directly in the tests above. SetMipiData
// and GetMipiData share 87, so a code alone doesn't identify a function.
TEST_F(MmrfByPathTest, SupportQueryKnowsTheOthersToo) {
  const std::pair<const char*, std::uint32_t> rows[] = {{"GetDpdCim3LUTConfig", 24},
                                                        {"EtModeSetting", 31},
                                                        {"GetSelfCalDataString_V2", 20},
                                                        {"StartDpdPaAndDpdFacCal_V2", 40},
                                                        {"SetDpdPaAndDpdFacCalAll_V2", 42},
                                                        {"SetDpdPaAndDpdFacCalPartial_V2", 43},
                                                        {"StartEtCal_V2", 45},
                                                        {"GetEtCalSetting_V2", 46},
                                                        {"SetEtCalSetting_V2", 47},
                                                        {"SetDpdPathDelaySearchSettingV2", 51},
                                                        {"StartSelfTestAnalyzer", 54},
                                                        {"GetTasStateCfg", 58},
                                                        {"ForceTradCalIntoAptMode", 63},
                                                        {"SetDpdPathDelaySearchSettingV3", 64},
                                                        {"StartEtCal_V3", 68},
                                                        {"GetEtFacCalResult_V3", 69},
                                                        {"SetEtFacCalResult_V3", 70},
                                                        {"GetEtPathDelayCheckResult_V3", 71},
                                                        {"SetAptPaSettingV2", 73},
                                                        {"StartEtPathDelaySearch_V3", 74},
                                                        {"StartEtCal_V5", 78},
                                                        {"GetEtCalResult_V5", 79},
                                                        {"SetEtCalResult_V5", 80},
                                                        {"GetEtLabTuningRouteTestInfo_V5", 81},
                                                        {"GetDpdPaAndDpdFacCalAll_V5", 82},
                                                        {"SetDpdPaAndDpdFacCalAll_V5", 83},
                                                        {"SetDpdPaAndDpdFacCalPartial_V5", 84},
                                                        {"SetMipiData", 87},
                                                        {"GetMipiData", 87},
                                                        {"QueryCarKitMappingInfo", 91},
                                                        {"CheckMipiComponent", 116}};
  // The table leaves out the common prefix. It is put back as a std::string, because two plain
  // char pointers can't be added.
  for (const auto& [name, code] : rows) ExpectSupportRow(std::string("VELK_MMRf_") + name, code);
}

}  // namespace
