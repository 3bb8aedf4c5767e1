// Settings of the LTE radio, written and read back.
#include <gtest/gtest.h>

#include <memory>

#include "messages/modem/codes/rf_lte.h"
#include "support/bytes.h"
#include "support/radio_test.h"
#include "velk/rf_lte.h"

namespace {

template <class Record>
std::unique_ptr<Record> Distinct(const UnionArms& arms = {}) {
  auto record = std::make_unique<Record>();
  FillDistinct(record.get(), 0x21, arms);
  return record;
}

class LteSettingsTest : public RadioTest {
 protected:
  LteSettingsTest() : RadioTest(kLte) {}
};

TEST_F(LteSettingsTest, KeepsEachKindOfPowerControl) {
  const struct {
    std::string name;
    std::uint32_t code;
    decltype(&VELK_ERf_SetHrmTpcSetting) set;
    decltype(&VELK_ERf_GetHrmTpcSetting) get;
  } kKinds[] = {
      {"FilterMode", 51, VELK_ERf_SetFilterModeTpcSetting, VELK_ERf_GetFilterModeTpcSetting},
      {"Hrm", 53, VELK_ERf_SetHrmTpcSetting, VELK_ERf_GetHrmTpcSetting}};
  const auto setting = Distinct<ERfTestCmdGetSetTpcSetting>();
  ERfTestCmdGetSetTpcSetting back;
  for (const auto& kind : kKinds) {
    ++setting->paControlLevel;
    auto sent = sweep_({"VELK_ERf_Set" + kind.name + "TpcSetting", kind.code},
                       [&] { return kind.set(44, setting.get(), kLong); });
    EXPECT_EQ(sent.Payload(), BytesOf(*setting));
    sent = sweep_({"VELK_ERf_Get" + kind.name + "TpcSetting", kind.code + 1},
                  [&] { return kind.get(44, kLong, &back); });
    EXPECT_EQ(sent.Get("param.tpcSettingBandIndex"), 44);
    EXPECT_EQ(BytesOf(back), BytesOf(*setting));
    for (const std::uint8_t band : {0, 45}) {
      EXPECT_EQ(kind.set(band, setting.get(), kLong), VELK_INVALID_ARGUMENTS);
      EXPECT_EQ(kind.get(band, kLong, &back), VELK_INVALID_ARGUMENTS);
    }
  }
}

TEST_F(LteSettingsTest, GivesOlderTargetsTheCompactPowerControl) {
  const auto setting = Distinct<ERfTestCmdGetSetTpcSetting>();
  setting->calRoomTempIdx = 5;
  setting->hysteresisStart0 = -33;
  setting->hysteresisEnd1 = 1000;
  ASSERT_EQ(VELK_ERf_SetTpcSetting_Bc(2, setting.get(), kLong), VELK_SUCCESS);
  const std::string sent(WaitForRequest(ERF_TEST_CMD_SET_TX_TPC_SETTING).Payload());
  EXPECT_EQ(sent.substr(10, 1136), BytesOf(*setting).substr(10, 1136));
  EXPECT_EQ(sent.substr(1230), BytesOf(setting->powerDetectorLow[5]));

  ERfTestCmdGetSetTpcSetting back{};
  ASSERT_EQ(VELK_ERf_GetTpcSetting_Bc(2, kLong, &back), VELK_SUCCESS);
  EXPECT_EQ(back.hysteresisStart0, -32);
  EXPECT_EQ(back.hysteresisEnd1, 992);
  EXPECT_EQ(BytesOf(back.powerDetectorHigh[3]), BytesOf(setting->powerDetectorHigh[5]));
  setting->calRoomTempIdx = 8;
  EXPECT_EQ(VELK_ERf_SetTpcSetting_Bc(2, setting.get(), kLong), VELK_INVALID_ARGUMENTS);
}

TEST_F(LteSettingsTest, CarriesOnlyThePathLossTableOfTheRoutesType) {
  const auto table = Distinct<ERfRSSIBandGainTable_Ex>({{"ca_gain_tbl", "t2_tbl"}});
  const std::uint8_t route = table->ca_gain_tbl.t2_tbl.routeIndex;
  for (const auto& [type, size] : {std::pair{1, 468}, {2, 4368}}) {
    ERfTestRSSISetStatus status = ERF_RSSI_SET_OK;
    const auto sent = sweep_({"VELK_ERf_SetPathLossSettingEx", 45}, [&] {
      return VELK_ERf_SetPathLossSettingEx(type, table.get(), kLong, &status);
    });
    EXPECT_EQ(sent.Payload(), BytesOf(*table).substr(0, size) + std::string(4368 - size, '\0'));
    EXPECT_EQ(status, ERF_RSSI_SET_INVALID);
    ERfRSSIBandGainTable_Ex back;
    std::memset(&back, 'x', sizeof back);
    sweep_({"VELK_ERf_GetPathLossSettingEx", 44},
           [&] { return VELK_ERf_GetPathLossSettingEx(route, kLong, &back); });
    EXPECT_EQ(BytesOf(back), BytesOf(*table).substr(0, size) + std::string(4368 - size, 'x'));
  }
  EXPECT_EQ(VELK_ERf_SetPathLossSettingEx(1, table.get(), kLong, nullptr), VELK_INVALID_ARGUMENTS);
}

TEST_F(LteSettingsTest, TakesAnEtCalibrationThatEndsEarly) {
  const auto setting = Distinct<ERfEtCalSetting>();
  ERfEtCalSetting back{};
  ASSERT_EQ(VELK_ERf_SetEtCalSetting(3, setting.get(), kLong), VELK_SUCCESS);
  ASSERT_EQ(VELK_ERf_GetEtCalSetting(3, kLong, &back), VELK_SUCCESS);
  EXPECT_EQ(BytesOf(back), BytesOf(*setting));
  On(ERF_TEST_CMD_GET_ETCAL_SETTING).Peer("abcd");
  EXPECT_EQ(VELK_ERf_GetEtCalSetting(3, kLong, &back), VELK_SUCCESS);
  EXPECT_EQ(BytesOf(back), "abcd" + std::string(1916, '\0'));
}

TEST_F(LteSettingsTest, SendsTheEtRoutesThatAreCounted) {
  const auto req = Distinct<ERfTestCmd_SetEtPAParameterV5>();
  req->route_num = 2;
  const auto set = [&] { return VELK_ERf_SetEtPaParameterV5(req.get(), kLong); };
  const auto sent = sweep_({"VELK_ERf_SetEtPaParameterV5", 129, kNoSupportRow}, set);
  EXPECT_EQ(sent.Get("param.setEtPaParamReqV5.route_num"), 2);
  EXPECT_EQ(sent.Payload(), BytesOf(*req).substr(2, 212));
  On(ERF_TEST_CMD_SET_ET_PA_PARAMETER).Result(0);
  EXPECT_EQ(set(), VELK_FAILED);
}

TEST_F(LteSettingsTest, PacksMipiWords) {
  ERfSetMIPICodeWord words{7, 3, 2, {{1, 2, 99}, {3, 4}, {5, 6}, {99}}};
  const auto sent = sweep_({"VELK_ERf_SetMIPICodeWord", 27},
                           [&] { return VELK_ERf_SetMIPICodeWord(&words, kLong); });
  EXPECT_EQ(sent.Payload(), BytesOf(std::array{1, 2, 3, 4, 5, 6}));
  ERfGetMIPICodeWord back;
  sweep_({"VELK_ERf_GetMIPICodeWord", 28},
         [&] { return VELK_ERf_GetMIPICodeWord(kLong, 7, &back); });
  EXPECT_EQ(BytesOf(back), BytesOf(ERfGetMIPICodeWord{3, 2, {{1, 2}, {3, 4}, {5, 6}}}));
  words.code_word_num = 17;
  EXPECT_EQ(VELK_ERf_SetMIPICodeWord(&words, kLong), VELK_INVALID_ARGUMENTS);
}

TEST_F(LteSettingsTest, KeepsBothFormsOfAnAmplifiersTables) {
  const auto req = Distinct<ERfTestCmdSetPaMipiDataReq>();
  req->feRouteCount = 2;
  for (const auto& [config, size] : {std::pair{0, 1840}, {1, 704}}) {
    req->mipi_config = config;
    const std::string tables = BytesOf(req->tables);
    const auto sent = sweep_({"VELK_ERf_SetPaMipiData", 114, kNoSupportRow},
                             [&] { return VELK_ERf_SetPaMipiData(kLong, req.get()); });
    EXPECT_EQ(sent.Payload(), tables.substr(0, 2 * size) + std::string(25 * size, '\0'));
    const ERfTestCmdGetPaMipiDataReq second{req->mipi_config, 1, {req->mipi_fe_route_idx[1]}};
    const auto back = Distinct<ERfTestCmdGetPaMipiDataCnf>();
    const std::string before = BytesOf(*back);
    sweep_({"VELK_ERf_GetPaMipiData", 113, kNoSupportRow},
           [&] { return VELK_ERf_GetPaMipiData(kLong, &second, back.get()); });
    EXPECT_EQ(BytesOf(*back), tables.substr(size, size) + before.substr(size));
  }
  req->feRouteCount = 28;
  EXPECT_EQ(VELK_ERf_SetPaMipiData(kLong, req.get()), VELK_INVALID_ARGUMENTS);

  const ERfTestCmdGetPaMipiDataReq two{0, 2, {1, 2}};
  ERfTestCmdGetPaMipiDataCnf back;
  for (const auto& [told, result] :
       {std::pair{3, VELK_SUCCESS}, {1, VELK_FAILED}, {0, VELK_SUCCESS}}) {
    On(ERF_TEST_CMD_GET_PA_MIPI_DATA).Set("param.getPaBiasDataResult.feRouteCount", told);
    EXPECT_EQ(VELK_ERf_GetPaMipiData(kLong, &two, &back), result) << told;
  }
}

TEST_F(LteSettingsTest, ListsTheRecordsThatAreTold) {
  const ERfNVRAMInfoReq req{};
  ERfNVRAMInfoCnf cnf;
  On(ERF_TEST_CMD_QUERY_NVRAM_LID)
      .Set("param.nvramInfo.lid_count", 2)
      .Peer(Bytes("01 00 02 00 03 00 04 00"));
  ASSERT_EQ(VELK_ERf_QueryNVRAMInfo(&req, kLong, &cnf), VELK_SUCCESS);
  EXPECT_EQ(std::tuple(cnf.lid_count, cnf.nvramInfo[1].LID, cnf.nvramInfo[1].RID),
            std::tuple(2, 3, 4));
  EXPECT_EQ(VELK_ERf_QueryNVRAMInfo(&req, kLong, nullptr), VELK_FAILED);
}

// Count and offset of the three blocks.
std::vector<std::int64_t> BlocksOf(const simulator::Message& request) {
  std::vector<std::int64_t> numbers;
  for (const std::string block : {"rx_type1_data", "rx_type2_data", "tx_type1_data"}) {
    for (const char* member : {".count", ".offset"})
      numbers.push_back(request.Get("param.setRxTxSettingParam." + block + member));
  }
  return numbers;
}

TEST_F(LteSettingsTest, KeepsRoutesOfTheSecondGeneration) {
  const auto setting = Distinct<ERfTestCmdRxTxSetting>();
  ERfTestResultSetRxTxSettingCnfParam_T result{};
  const auto set = [&] { return VELK_ERf_SetRxTxSetting(true, setting.get(), kLong, &result); };
  const auto count = [&](int rx1, int rx2, int tx) {
    setting->rx_type1_route_num = rx1;
    setting->rx_type2_route_num = rx2;
    setting->tx_type1_route_num = tx;
  };
  count(0, 1, 0);
  EXPECT_EQ(BlocksOf(sweep_({"VELK_ERf_SetRxTxSetting", 61}, set)),
            (std::vector<std::int64_t>{0, 0, 1, 0, 0, 10130}));
  count(2, 0, 1);
  const auto sent = sweep_({"VELK_ERf_SetRxTxSetting", 61}, set);
  EXPECT_EQ(BlocksOf(sent), (std::vector<std::int64_t>{2, 0, 0, 0, 1, 1540}));
  EXPECT_EQ(sent.Get("param.setRxTxSettingParam.update_to_nvram"), 1);
  EXPECT_EQ(sent.Payload(),
            BytesOf(setting->rx_type1).substr(0, 1540) + BytesOf(setting->tx_type1[0]));
  EXPECT_EQ(std::tuple(result.accepted, result.set_status, result.rx_type1_result_count,
                       result.rx_type1_result[1]),
            std::tuple(1, 1, 2, 1));

  ERfTestCmdGetRxTxSettingReqParam_T req{1,
                                         1,
                                         1,
                                         {setting->rx_type1[1].route_index},
                                         {setting->rx_type2[0].route_index},
                                         {{setting->tx_type1[0].route_index, 0}}};
  const auto back = std::make_unique<ERfTestCmdRxTxSetting>();
  const auto get = [&] { return VELK_ERf_GetRxTxSetting(&req, kLong, back.get()); };
  sweep_({"VELK_ERf_GetRxTxSetting", 60}, get);
  EXPECT_EQ(std::tuple(back->rx_type1_route_num, back->rx_type1_route_index[0]),
            std::tuple(1, req.rx_type1_route_index[0]));
  EXPECT_EQ(BytesOf(back->rx_type1[0]), BytesOf(setting->rx_type1[1]));
  EXPECT_EQ(BytesOf(back->rx_type2[0]), BytesOf(setting->rx_type2[0]));
  EXPECT_EQ(BytesOf(back->tx_type1[0]), BytesOf(setting->tx_type1[0]));

  On(ERF_TEST_CMD_SET_RX_TX_SETTING_V2).Set("param.setTxRxSettingResult.set_status", 0);
  EXPECT_EQ(set(), VELK_FAILED);
  EXPECT_EQ(std::tuple(result.accepted, result.set_status), std::tuple(1, 0));
  phone_.ForgetRequests();
  count(0, 6, 0);
  EXPECT_EQ(set(), VELK_INVALID_ARGUMENTS);
  req.rx_type2_route_num = 6;
  EXPECT_EQ(get(), VELK_COMMUNICATION_ERROR);
  EXPECT_TRUE(phone_.Requests().empty());
}

TEST_F(LteSettingsTest, KeepsRoutesOfTheThirdGeneration) {
  const auto setting = Distinct<ERfTestCmdRxTxSettingV3>();
  ERfTestResultSetRxTxSettingV3CnfParam_T result{};
  const auto set = [&] { return VELK_ERf_SetRxTxSettingV3(false, setting.get(), kLong, &result); };
  EXPECT_EQ(set(), VELK_INVALID_ARGUMENTS) << "no frame holds all";
  setting->rx_type1_num = 2;
  setting->rx_type2_num = setting->tx_type1_num = 1;
  setting->rx_type1_data[1].route_index = setting->rx_type1_data[0].route_index + 1;
  const auto sent = sweep_({"VELK_ERf_SetRxTxSettingV3", 77, kNoSupportRow}, set);
  EXPECT_EQ(BlocksOf(sent), (std::vector<std::int64_t>{2, 0, 1, 1780, 1, 15270}));
  EXPECT_EQ(sent.Payload().size(), 16830u);
  EXPECT_EQ(result.tx_type1_result_count, 1);

  const auto back = std::make_unique<ERfTestCmdRxTxSettingV3>();
  sweep_(
      {"VELK_ERf_GetRxTxSettingV3", 76, kNoSupportRow},
      [&](auto req) { return VELK_ERf_GetRxTxSettingV3(req, kLong, back.get()); },
      PutParam<ERfTestCmdGetRxTxSettingV3ReqParam_T>());
  EXPECT_EQ(BytesOf(*back).substr(0, 6), Bytes("02 00 01 00 01 00"));
  EXPECT_EQ(back->rx_type1_key[1], setting->rx_type1_data[1].route_index);
  EXPECT_EQ(BytesOf(back->rx_type1_data[1]) + BytesOf(back->rx_type2_data[0]) +
                BytesOf(back->tx_type1_data[0]),
            sent.Payload().substr(890));
}

}  // namespace
