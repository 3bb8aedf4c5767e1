// Calibrations up to V5 as a tool does them: start, write, and read back.
#include "ModemVELK/RF/mmrf_phone.h"

namespace {

class MmrfCalibrationTest : public MmrfPhone {
 protected:
  MmrfCalibrationTest() { VELK_DebugOff(); }

  template <class Request, class Confirm>
  using Function = VELK_RESULT (*)(std::uint32_t, const Request*, Confirm*);

  // Calls with a request that is given as bytes, and answers those of the result.
  template <class Request, class Confirm>
  static std::string Call(Function<Request, Confirm> function, const std::string& request) {
    const auto req = New<Request>();
    const auto cnf = New<Confirm>();
    request.copy(reinterpret_cast<char*>(req.get()), sizeof *req);
    EXPECT_EQ(function(kLong, req.get(), cnf.get()), VELK_SUCCESS);
    return Raw(*cnf);
  }
  template <class Request>
  static void Call(VELK_RESULT (*function)(std::uint32_t, const Request*),
                   const std::string& request) {
    const auto req = New<Request>();
    request.copy(reinterpret_cast<char*>(req.get()), sizeof *req);
    EXPECT_EQ(function(kLong, req.get()), VELK_SUCCESS);
  }

  // Another number in each member, and zeros between them, behind what names the route or band.
  template <class Record>
  static std::string Filled(std::uint32_t first, const std::string& key = "") {
    const auto record = New<Record>();
    FillDistinct(record.get(), first);
    return Raw(*record).replace(0, key.size(), key);
  }
  static std::string Padded(std::string head, std::size_t size) {
    head.resize(size);
    return head;
  }
  static void ExpectBytes(const std::string& got, const std::string& beginning) {
    EXPECT_TRUE(got == Padded(beginning, got.size()) && got.size() >= beginning.size());
  }

  // Two records are written, and read in the other order; then the power control of one is changed.
  template <class All, class Partial>
  void KeepsRecords(std::uint16_t rat_idx, std::size_t head_size, auto set_all, auto set_partial,
                    auto get, bool status_first = false) {
    SCOPED_TRACE(sizeof(All));
    const bool is_lte = rat_idx != MMRF_RAT_WCDMA;
    const auto key = [&](std::uint16_t number) {
      return is_lte ? U16({3, number, 1}) : U16({number});
    };
    const std::string first = Filled<All>(1, key(5)), second = Filled<All>(77, key(6));
    const std::string read = U16({rat_idx, 2}) + (is_lte ? U16({6, 1, 5, 1}) : U16({6, 5}));
    const std::string head = status_first ? U16({rat_idx, 1, 2, 0}) : U16({rat_idx, 2, 1, 0});
    EXPECT_EQ(Call(set_all, Padded(U16({rat_idx, 2}), head_size) + first + second).substr(0, 5),
              U16({rat_idx, 2}) + '\1');
    ExpectBytes(Call(get, read), head + second + first);

    const std::string change = Filled<Partial>(200, key(5));
    Call(set_partial, Padded(U16({rat_idx, 1}), head_size) + change);
    ExpectBytes(Call(get, read), head + second + change + first.substr(change.size()));
  }
};

TEST_F(MmrfCalibrationTest, KeepsEachFormOfTheFirstTables) {
  const auto keeps = [&](auto set, auto get, std::uint32_t code, std::uint16_t type,
                         const std::string& table, std::size_t data_size) {
    const std::string head = U16({16, 3, type, 1});
    Call(set, head + table + Pattern(100));
    EXPECT_TRUE(LastData(code) == Padded(table, data_size)) << code << " " << type;
    ExpectBytes(Call(get, head), head + table);
  };
  for (const auto& [type, size] : {std::pair(1, 7680), {2, 7680}, {3, 1026}, {0, 30}, {4, 30}}) {
    keeps(VELK_MMRf_SetDpdFacCalParam, VELK_MMRf_GetDpdFacCalParam, 4, type, Pattern(size, type),
          7680);
  }
  keeps(VELK_MMRf_SetCim3FacCalParam, VELK_MMRf_GetCim3FacCalParam, 8, 0, Pattern(42), 7200);
  keeps(VELK_MMRf_SetCim3FacCalParam, VELK_MMRf_GetCim3FacCalParam, 8, 7, Pattern(7200), 7200);
  keeps(VELK_MMRf_SetDpdPaProfileFacCalParam, VELK_MMRf_GetDpdPaProfileFacCalParam, 23, 1,
        Pattern(1026), 1686);
  keeps(VELK_MMRf_SetDpdPaProfileFacCalParam, VELK_MMRf_GetDpdPaProfileFacCalParam, 23, 2,
        Pattern(1686), 1686);

  for (const auto& [type, size] : {std::pair<std::uint16_t, int>(0, 144), {1, 348}}) {
    Answers(24, U32({1, 0}) + U16({16, type}), Pattern(400));
    ExpectBytes(Call(VELK_MMRf_GetDpdCim3LUTConfig, U16({16, type})),
                U16({16, type}) + Pattern(size));
  }
}

TEST_F(MmrfCalibrationTest, StartsPreDistortionWithAChannelForEachRouteOrBand) {
  const auto starts = [&](auto function, std::uint32_t code, const std::string& head,
                          std::size_t head_size, std::size_t record_size,
                          std::size_t status_offset) {
    const std::string result = Call(function, Padded(head, head_size) + Pattern(100));
    EXPECT_EQ(LastParam(code), Padded(head, 2004));
    EXPECT_EQ(LastData(code), Pattern(2 * record_size));
    ExpectBytes(result, Padded(head.substr(0, 2), status_offset) + '\1');
  };
  starts(VELK_MMRf_StartDpdPaAndDpdFacCal_V2, 40, U16({32, 2}), 14, 6, 2);
  starts(VELK_MMRf_StartDpdPaAndDpdFacCal_V2, 40, U16({8, 2, 1, 5}), 14, 6, 2);
  starts(VELK_MMRf_StartDpdPaAndDpdFacCal_V3, 59, U16({16, 2, 1}) + Pattern(50), 56, 8, 4);
  starts(VELK_MMRf_StartDpdPaAndDpdFacCal_V3, 59, U16({8, 2, 1, 5}), 56, 6, 4);
  starts(VELK_MMRf_StartDpdPaAndDpdFacCal_V3, 59, U16({4}) + "\7\1\2\3\4", 56, 4, 27);
  starts(VELK_MMRf_StartDpdPaAndDpdFacCal_V5, 117, U16({8, 2, 1, 5}), 20, 6, 4);
}

TEST_F(MmrfCalibrationTest, KeepsThePreDistortionOfEachRadio) {
  KeepsRecords<MMRfTestCmdSetLteDpdPaAndDpdFacCalAllOneRoute, MMRfLteDpdTpcV2>(
      32, 4, VELK_MMRf_SetDpdPaAndDpdFacCalAll_V2, VELK_MMRf_SetDpdPaAndDpdFacCalPartial_V2,
      VELK_MMRf_GetDpdPaAndDpdFacCalAll_V2);
  KeepsRecords<MMRfTestCmdSetWcdmaDpdPaAndDpdFacCalAllOneBand, MMRfWcdmaDpdTpcV2>(
      8, 4, VELK_MMRf_SetDpdPaAndDpdFacCalAll_V2, VELK_MMRf_SetDpdPaAndDpdFacCalPartial_V2,
      VELK_MMRf_GetDpdPaAndDpdFacCalAll_V2);
  KeepsRecords<ERfTestCmdSetDpdPaAndDpdFacCalAllOneRouteV3, MMRfLteDpdTpcV3>(
      16, 28, VELK_MMRf_SetDpdPaAndDpdFacCalAll_V3, VELK_MMRf_SetDpdPaAndDpdFacCalPartial_V3,
      VELK_MMRf_GetDpdPaAndDpdFacCalAll_V3);
  KeepsRecords<URfTestCmdSetDpdPaAndDpdFacCalAllOneBandV3, MMRfWcdmaDpdTpcV3>(
      8, 28, VELK_MMRf_SetDpdPaAndDpdFacCalAll_V3, VELK_MMRf_SetDpdPaAndDpdFacCalPartial_V3,
      VELK_MMRf_GetDpdPaAndDpdFacCalAll_V3);
  KeepsRecords<ERfTestCmdSetDpdPaAndDpdFacCalAllOneRouteV5, MMRfLteDpdTpcV5>(
      16, 4, VELK_MMRf_SetDpdPaAndDpdFacCalAll_V5, VELK_MMRf_SetDpdPaAndDpdFacCalPartial_V5,
      VELK_MMRf_GetDpdPaAndDpdFacCalAll_V5, true);
  KeepsRecords<URfTestCmdSetDpdPaAndDpdFacCalAllOneBandV3, MMRfWcdmaDpdTpcV3>(
      8, 4, VELK_MMRf_SetDpdPaAndDpdFacCalAll_V5, VELK_MMRf_SetDpdPaAndDpdFacCalPartial_V5,
      VELK_MMRf_GetDpdPaAndDpdFacCalAll_V5, true);

  const std::string head = Padded(U16({4}) + "\1\2\1\x09", 28);  // one band, of the class 9
  const std::string all = Filled<C2kTestCmdSetDpdPaAndDpdFacCalAllOneBandV3>(1),
                    change = Filled<MMRfC2kDpdTpcV3>(50);
  ExpectBytes(Call(VELK_MMRf_SetDpdPaAndDpdFacCalAll_V3, head + all), U16({4, 0x101}));
  Call(VELK_MMRf_SetDpdPaAndDpdFacCalPartial_V3, head + change);
  ExpectBytes(Call(VELK_MMRf_GetDpdPaAndDpdFacCalAll_V3, U16({4}) + "\2\1\x09"),
              U16({4, 0x101, 0, 0}) + change + all.substr(change.size()));
}

TEST_F(MmrfCalibrationTest, KeepsThePathDelays) {
  const std::string route = Pattern(216), found = route.substr(0, 6) + route.substr(36);
  Call(VELK_MMRf_SetDpdPathDelaySearchSettingV2, U16({24, 1}) + route);  // LTE wins
  EXPECT_EQ(LastData(51), route);
  ExpectBytes(Call(VELK_MMRf_GetDpdPathDelaySearchResultV2, U16({24, 1})), found);
  ExpectBytes(Call(VELK_MMRf_SetDpdPathDelaySearchSettingV3, U16({16, 1}) + route), U16({16}));
  ExpectBytes(Call(VELK_MMRf_GetDpdPathDelaySearchResultV3, U16({16, 1})), Zeros(6) + found);

  Call(VELK_MMRf_SetDpdPathDelaySearchSettingV2, U16({12, 7}) + Pattern(7 * 62));
  EXPECT_EQ(LastParam(51).substr(0, 4) + LastData(51),
            U16({12, 7}) + Padded(Pattern(5 * 62), 7 * 62));
  ExpectBytes(Call(VELK_MMRf_GetDpdPathDelaySearchResultV3, U16({8, 1})),
              Zeros(6) + Pattern(2) + Pattern(62).substr(32));

  const std::string head = U16({4}) + "\2\1" + Pattern(22), band = Filled<MMRfC2kDpdDelayOfBand>(1);
  Call(VELK_MMRf_SetDpdPathDelaySearchSettingV3, head + band);
  EXPECT_EQ(LastParam(64).substr(0, 26), head);
  ExpectBytes(Call(VELK_MMRf_StartDpdPathDelaySearchV3, U16({4})), U16({4, 1}));
  ExpectBytes(Call(VELK_MMRf_GetDpdPathDelaySearchResultV3, head), Zeros(2) + band);
}

TEST_F(MmrfCalibrationTest, KeepsEnvelopeTrackingInEachGeneration) {
  Call(VELK_MMRf_StartEtCal, U16({16}) + Pattern(18416));
  EXPECT_TRUE(LastData(26) == Pattern(18416));
  const std::string v1 = Filled<MMRfTestCmdEtCalResult>(1);
  Call(VELK_MMRf_SetEtCalSetting, U16({16, 3, 1, 0}) + v1);
  ExpectBytes(Call(VELK_MMRf_GetEtCalSetting, U16({16, 3, 1})), v1);

  const std::string key = U16({3, 5, 1});
  Call(VELK_MMRf_StartEtCal_V2, U16({16, 2, 1}) + Pattern(3 * 1258));
  EXPECT_TRUE(LastData(45) == Pattern(2 * 1258));
  const std::string v2 = Filled<MMRfTestCmdEtCalResultV2>(1, key);
  Call(VELK_MMRf_SetEtCalSetting_V2, U16({16, 1}) + v2);
  ExpectBytes(Call(VELK_MMRf_GetEtCalSetting_V2, U16({1, 5, 1})), U32({1, 1}) + v2);

  const std::string head = U16({32, 2}) + Pattern(52);
  ExpectBytes(Call(VELK_MMRf_StartEtCal_V3, head + Pattern(2 * 666)), U32({32, 1}));
  EXPECT_TRUE(LastParam(68).substr(0, 56) + LastData(68) == head + Pattern(2 * 666));
  const std::string v3 = Filled<ERfTestSetGetEtFacCalResultOneRouteV3>(1, key);
  ExpectBytes(Call(VELK_MMRf_SetEtFacCalResult_V3, U16({16, 1}) + v3), U32({16, 1, 1}));
  ExpectBytes(Call(VELK_MMRf_GetEtFacCalResult_V3, U16({16, 1, 5, 1})), U32({16, 1, 1}) + v3);

  const std::string start = Filled<ERfTestStartEtCalOneRouteV5>(1), v5 = key + Pattern(2166);
  ExpectBytes(Call(VELK_MMRf_StartEtCal_V5, U16({16, 0, 1, 7, 3, 1}) + start), U16({16, 1}));
  EXPECT_TRUE(LastParam(78).substr(0, 10) + LastData(78) == U16({16, 1, 7, 3, 0}) + start);
  ExpectBytes(Call(VELK_MMRf_SetEtCalResult_V5, U16({16, 1}) + v5), U16({16, 1, 1}));
  ExpectBytes(Call(VELK_MMRf_GetEtCalResult_V5, U16({1, 16, 1, 5, 1})), U16({1, 16, 1, 1}) + v5);
  ExpectBytes(Call(VELK_MMRf_GetEtCalResult_V5, U16({0, 16, 1, 5, 1, 9, 9})),
              U16({0, 16, 1, 1}) + v5.substr(0, 1372));
  EXPECT_EQ(LastParam(79).substr(0, 14), U16({0, 16, 1, 5, 1, 0, 0}));
}

TEST_F(MmrfCalibrationTest, SavesAndRestoresASelfCalibration) {
  const std::string record = U16({16, 1, 100}) + Pattern(100);
  ExpectBytes(Call(VELK_MMRf_SetSelfCalData, record + Pattern(9)), U16({16, 1}));
  ExpectBytes(Call(VELK_MMRf_GetSelfCalData, U16({16, 1})), record);

  const std::string items =
      Padded(U16({1}), 32) + Padded(U16({300}), 32) + Zeros(32) + Pattern(300);
  Call(VELK_MMRf_SetSelfCalData_V2, U16({16, 2, 1}) + items);
  EXPECT_EQ(LastData(16).size(), 61440u);
  ExpectBytes(Call(VELK_MMRf_GetSelfCalData_V2, U16({16, 2, 1, 1})), U16({16, 2, 1, 1}) + items);
  EXPECT_EQ(Call(VELK_MMRf_StartSelfCal_V2, U16({16, 2, 1})).substr(522, 2), U16({300}));

  for (const std::string& head : {U16({16, 2, 0, 5}), U16({16, 2, 1, 0})}) {
    Answers(14, head, Pattern(1024));
    ExpectBytes(Call(VELK_MMRf_StartSelfCal_V2, ""), head);
  }
  // A stage that isn't set may name items that have no data.
  const std::string unset = U16({16, 2, 0, 1}) + items.substr(0, 96);
  Answers(15, unset);
  Answers(20, unset.substr(0, 8));
  ExpectBytes(Call(VELK_MMRf_GetSelfCalData_V2, ""), unset);
  ExpectBytes(Call(VELK_MMRf_GetSelfCalDataString_V2, ""), unset.substr(0, 8));
  Answers(19, U16({16, 1}), "short");
  ExpectBytes(Call(VELK_MMRf_GetSelfCalDataString, ""), U16({16, 1}) + "short");
  Answers(20, U16({16, 2, 1, 2}), Pattern(200));
  ExpectBytes(Call(VELK_MMRf_GetSelfCalDataString_V2, ""), U16({16, 2, 1, 2}) + Pattern(128));
}

}  // namespace
