// What the LTE radio is told to keep, and tells again.
#include "messages/modem/codes/rf_lte.h"
#include "messages/modem/rf_lte.h"
#include "simulator/phone/radio_call.h"

namespace simulator {
namespace {

using Block = modem::ERfTestParamDynamicEntryElm;

// In the form in which it came, the full one before that.
void SendTpc(const RadioCall& call, const char* name, std::uint8_t band) {
  const std::string& kept = call.Setting(name, band);
  kept.empty() ? call.Send(ERfTestCmdGetSetTpcSetting{}) : call.SendBytes(kept);
}

// --- Routes, of which each generation keeps its own three kinds

template <class Entry>
std::string KindOf() {
  return "LTE route of " + std::to_string(sizeof(Entry)) + " bytes";
}

template <class Entry>
void KeepRoutes(const RadioCall& call, const Block& block, const std::string& result) {
  for (int i = 0; i < block.count; ++i) {
    const auto entry = call.Data<Entry>(block.offset + i * sizeof(Entry));
    call.Setting(KindOf<Entry>(), entry.route_index) = call.Bytes(entry);
  }
  call.answer->Set(result + "_count", block.count);
  const Place results = FindPlace(*call.answer->Layout(), result);
  call.answer->local.replace(results.offset, results.count, results.count, '\1');
}

template <class RxType1, class RxType2, class TxType1>
void KeepRouteSettings(const RadioCall& call,
                       const modem::ERfTestCmdSetRxTxSettingReqParam_T& blocks,
                       const std::string& result) {
  call.answer->Set(result + ".set_status", 1);
  KeepRoutes<RxType1>(call, blocks.rx_type1_data, result + ".rx_type1_result");
  KeepRoutes<RxType2>(call, blocks.rx_type2_data, result + ".rx_type2_result");
  KeepRoutes<TxType1>(call, blocks.tx_type1_data, result + ".tx_type1_result");
}

// The wanted ones of those that it has, as far as a frame holds them.
template <class Entry, class Wanted>
Block SendRoutes(const RadioCall& call, Wanted is_wanted) {
  Block block{0, static_cast<std::uint16_t>(call.answer->Payload().size())};
  for (const auto& [route, entry] : call.phone.radio_settings[KindOf<Entry>()]) {
    if (!is_wanted(route) || call.answer->Payload().size() + entry.size() > 65000) continue;
    call.SendBytes(entry);
    ++block.count;
  }
  return block;
}

void SendRouteSettings(const RadioCall& call, const ERfTestCmdGetRxTxSettingReqParam_T& asked) {
  const auto among = [](const auto& routes, int count, auto index) {
    return [=, list = std::span(routes, Within(routes, count))](std::uint32_t route) {
      return std::ranges::count(list, route, index) != 0;
    };
  };
  call.Tell(modem::ERfTestResultGetRxTxSettingCnfParam_T{
      1, 1,
      SendRoutes<ERfRxType1Setting>(
          call, among(asked.rx_type1_route_index, asked.rx_type1_route_num, std::identity())),
      SendRoutes<ERfRxType2Setting>(
          call, among(asked.rx_type2_route_index, asked.rx_type2_route_num, std::identity())),
      SendRoutes<ERfTxType1Setting>(call,
                                    among(asked.tx_type1_route_index, asked.tx_type1_route_num,
                                          &ERfTxRoutePath::route_index))});
}

// It can't read the selection of this generation.
void SendAllRouteSettingsV3(const RadioCall& call) {
  const auto all = [](std::uint32_t) { return true; };
  call.Tell(modem::ERfTestResultGetRxTxSettingCnfParam_T{
      1, 1, SendRoutes<ERfRxType1SettingV3>(call, all), SendRoutes<ERfRxType2SettingV3>(call, all),
      SendRoutes<ERfTxType1SettingV3>(call, all)});
}

// --- Amplifiers

void CarryPaMipi(const RadioCall& call, const ERfTestCmdGetPaMipiDataReq& asked, bool keeps) {
  const bool is_et = asked.mipi_config == ERF_MIPI_CONFIG_ET;
  const std::size_t size = is_et ? sizeof(ERfEtPaMipiRoute) : sizeof(ERfPaMipiRoute);
  std::string data(call.request.Payload());
  data.resize(std::size(asked.mipi_fe_route_idx) * size);
  for (std::size_t i = 0; i < Within(asked.mipi_fe_route_idx, asked.feRouteCount); ++i) {
    std::string& kept =
        call.Setting(is_et ? "LTE ET PA MIPI" : "LTE PA MIPI", asked.mipi_fe_route_idx[i]);
    if (keeps) kept = data.substr(i * size, size);
    data.replace(i * size, kept.size(), kept);
  }
  if (keeps) return;
  call.answer->Set("param.getPaBiasDataResult.mipi_config", asked.mipi_config);
  call.answer->Set("param.getPaBiasDataResult.feRouteCount", asked.feRouteCount);
  call.SendBytes(data);
}

void KeepDc2dc(const RadioCall& call, std::uint32_t count) {
  const auto table = call.Data<ERFTestCmd_SetHLTempDc2dc_ReqPdu>();
  ERFTestCmd_SetHLTempDc2dc_CnfParam told{};
  for (std::size_t i = 0; i < Within(table.widetemp_dc2dc_info, count); ++i) {
    const auto& entry = table.widetemp_dc2dc_info[i];
    call.Setting("LTE DC2DC", entry.route_idx) = call.Bytes(entry.dc2dc_info);
    auto& done = told.set_widetemp_dc2dc_confirm[i] = {
        1, static_cast<std::uint8_t>(entry.band), {}, entry.route_idx};
    std::memcpy(done.path_select, &entry.path_select, sizeof done.path_select);
  }
  call.Tell(told);
}

void SendDc2dc(const RadioCall& call, std::uint32_t count) {
  const auto table = call.Data<ERFTestCmd_GetHLTempDc2dc_ReqPdu>();
  count = Within(table.get_widetemp_dc2dc_request, count);
  for (const auto& route : std::span(table.get_widetemp_dc2dc_request, count)) {
    MMTST_CAL_GET_H_L_TEMP_DC2DC_CPB entry{
        static_cast<std::uint8_t>(route.band), {}, {}, route.route_idx};
    call.Setting("LTE DC2DC", route.route_idx)
        .copy(reinterpret_cast<char*>(entry.dc2dc_info), sizeof entry.dc2dc_info);
    std::memcpy(entry.path_select, &route.path_select, sizeof entry.path_select);
    call.Send(entry);
  }
  call.Tell(count);
}

}  // namespace

void AnswerLteSettings(const RadioCall& call) {
  const auto [header, code, param] = call.request.As<modem::FT_ERF_TEST_REQ>();
  switch (code) {
    case ERF_TEST_CMD_SET_TX_TPC_SETTING:
      return call.KeepData("LTE TPC", param.tpcSettingBandIndex);
    case ERF_TEST_CMD_GET_TX_TPC_SETTING:
      return SendTpc(call, "LTE TPC", param.tpcSettingBandIndex);
    case ERF_TEST_CMD_SET_FILTER_TX_TPC_SET:
      return call.KeepData("LTE filter TPC", param.tpcSettingBandIndex);
    case ERF_TEST_CMD_GET_FILTER_TX_TPC_SET:
      return SendTpc(call, "LTE filter TPC", param.tpcSettingBandIndex);
    case ERF_TEST_CMD_SET_HRM_TX_TPC_SET:
      return call.KeepData("LTE HRM TPC", param.tpcSettingBandIndex);
    case ERF_TEST_CMD_GET_HRM_TX_TPC_SET:
      return SendTpc(call, "LTE HRM TPC", param.tpcSettingBandIndex);

    case ERF_TEST_CMD_SET_RSSI_SETTING:
      return call.KeepData("LTE path loss", param.rxRSSITableBandIndex);
    case ERF_TEST_CMD_GET_RSSI_SETTING:
      call.Send(call.Kept<ERfRSSIBandGainTable>("LTE path loss", param.rxRSSITableBandIndex));
      break;
    case ERF_TEST_CMD_SET_RSSI_SETTING_EX: {
      const std::uint8_t route = call.Data<ERfCaGainTableType1>().routeIndex;  // as in type 2
      call.Setting("LTE CA table type", route) = call.Bytes(param.rssiTableType);
      return call.KeepData("LTE CA path loss", route);
    }
    case ERF_TEST_CMD_GET_RSSI_SETTING_EX:
      call.Send(call.Kept<ERfRSSIBandGainTable_Ex>("LTE CA path loss", param.routeIndex));
      return call.answer->Set(
          "param.caPathlossResult.rssiTableType",
          std::max<int>(1, call.Kept<std::uint8_t>("LTE CA table type", param.routeIndex)));

    case ERF_TEST_CMD_SET_AFC_SETTING:
      return call.KeepData("LTE AFC");
    case ERF_TEST_CMD_GET_AFC_SETTING:
      call.Send(call.Kept<ERfFreqAdjustTable>("LTE AFC"));
      break;
    case ERF_TEST_CMD_SET_TADC_SETTING:
      return call.KeepData("LTE TADC");
    case ERF_TEST_CMD_GET_TADC_SETTING:
      call.Send(call.Kept<ERfTadcSetting>("LTE TADC"));
      break;
    case ERF_TEST_CMD_SET_GPS_CO_CLOCK_DATA:
      call.Setting("LTE CoTMS") = call.Bytes(param.coTmsData);
      break;
    case ERF_TEST_CMD_GET_GPS_CO_CLOCK_DATA:
      return call.Tell(call.Kept<ERfCoTmsData>("LTE CoTMS"));
    case ERF_TEST_CMD_SET_ETCAL_SETTING:
      return call.KeepData("LTE ET", param.rf_band_idx);
    case ERF_TEST_CMD_GET_ETCAL_SETTING:
      call.Send(call.Kept<ERfEtCalSetting>("LTE ET", param.rf_band_idx));
      break;
    case ERF_TEST_CMD_SET_TX_POWER_OFFSET:
      call.Setting("LTE power offset", param.setTxPowerOffset.band) =
          call.Bytes(param.setTxPowerOffset.powerOffset);
      break;
    case ERF_TEST_CMD_GET_TX_POWER_OFFSET: {
      const std::uint16_t band = param.getTxPowerOffset.band;
      return call.Tell(ERfTestCmdGetTxPowerOffsetAdjustmentCnf{
          band, call.Kept<std::int16_t>("LTE power offset", band)});
    }

    case ERF_TEST_CMD_SET_RX_TX_SETTING_V2:
      return KeepRouteSettings<ERfRxType1Setting, ERfRxType2Setting, ERfTxType1Setting>(
          call, param.setRxTxSettingParam, "param.setTxRxSettingResult");
    case ERF_TEST_CMD_GET_RX_TX_SETTING_V2:
      return SendRouteSettings(call, param.getRxTxSettingParam);
    case ERF_TEST_CMD_SET_RX_TX_SETTING_V3:
      return KeepRouteSettings<ERfRxType1SettingV3, ERfRxType2SettingV3, ERfTxType1SettingV3>(
          call, param.setRxTxSettingParam, "param.setTxRxSettingV3Result");
    case ERF_TEST_CMD_GET_RX_TX_SETTING_V3:
      return SendAllRouteSettingsV3(call);

    case ERF_TEST_CMD_SET_RF_MIPI_CODEWORD:
      call.Setting("LTE MIPI counts", param.setMipiCwParam.rf_band_idx) =
          call.Bytes(param.setMipiCwParam);
      return call.KeepData("LTE MIPI words", param.setMipiCwParam.rf_band_idx);
    case ERF_TEST_CMD_GET_RF_MIPI_CODEWORD: {
      const auto counts =
          call.Kept<decltype(param.setMipiCwParam)>("LTE MIPI counts", param.rf_band_idx);
      call.answer->Set("param.getMipiCwParam.power_level_num", counts.power_level_num);
      call.answer->Set("param.getMipiCwParam.code_word_num", counts.code_word_num);
      call.SendBytes(call.Setting("LTE MIPI words", param.rf_band_idx));
      break;
    }
    case ERF_TEST_CMD_SET_PA_MIPI_DATA:
      return CarryPaMipi(call, param.setPaMipiDataReq, true);
    case ERF_TEST_CMD_GET_PA_MIPI_DATA:
      return CarryPaMipi(call, param.getPaMipiDataReq, false);
    case ERF_TEST_CMD_SET_HIGH_LOW_DC2DC:
      return KeepDc2dc(call, param.setDc2dc.tx_section_nums);
    case ERF_TEST_CMD_GET_HIGH_LOW_DC2DC:
      return SendDc2dc(call, param.getDc2dc.tx_section_nums);
  }
}

}  // namespace simulator
