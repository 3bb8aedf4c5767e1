// What the LTE radio tells of its front end, in the tables of each generation.
#include "messages/modem/codes/rf_lte.h"
#include "messages/modem/rf_lte.h"
#include "simulator/phone/radio_call.h"

namespace simulator {
namespace {

constexpr std::size_t kBands = std::size(kLteFrontEnd);
constexpr std::uint32_t kChip = 15;

void SendCapability(const RadioCall& call) {
  const ERfTestCmdRfCapabilityCnf tables{};
  constexpr std::uint32_t kHead = sizeof(modem::ERfTestResultRfCapability);
  call.Send(modem::ERfTestResultRfCapability{kChip, kHead, kHead + sizeof tables.capabilityItems});
  call.Send(tables.capabilityItems);
  call.Send(tables.calibrationItems);
}

// Every band aggregates with the first.
void SendCaConfig(const RadioCall& call) {
  ERfCaCombination combinations[kBands - 1]{};
  ERfCaUsage usages[kBands]{};
  for (std::size_t i = 0; i < kBands; ++i) {
    const auto band = static_cast<std::uint8_t>(kLteFrontEnd[i].band);
    usages[i] = {1, band, {{band, 0}}};
    if (i == 0) continue;
    combinations[i - 1].cfg[0].band = usages[0].usg_band;
    combinations[i - 1].cfg[1].band = band;
  }
  modem::ERfCaConfigHead head{};
  head.ca_comb_tbl = {sizeof head, sizeof combinations};
  head.rx_usg_tbl = {sizeof head + sizeof combinations, sizeof usages};
  call.Send(head);
  call.Send(combinations);
  call.Send(usages);
}

template <class Entry>
void FillBand(Entry& entry, const FrontEndBand& band, std::uint16_t first_route,
              std::uint8_t routes) {
  entry.band = band.band;
  entry.total_route_num = routes;
  for (int k = 0; k < routes; ++k) {
    entry.total_route_idx[k] = entry.comp_route_idx[k] = entry.FE_route_idx[k] = first_route + k;
  }
}

// `tx_names` and `rx_names` have the ports.
void FillBands(auto& tx, auto& rx, auto& tx_names, auto& rx_names) {
  for (std::size_t i = 0; i < kBands; ++i) {
    const FrontEndBand& band = kLteFrontEnd[i];
    FillBand(tx[i], band, band.first_tx_route, band.tx_routes);
    FillBand(rx[i], band, band.rx_route, 1);
    for (int k = 0; k < band.tx_routes; ++k) std::ranges::copy(band.port, tx_names[i].port[k]);
    for (auto& port : rx_names[i].port[0]) std::ranges::copy(band.port, port);
  }
}

void SendCaConfigV2(const RadioCall& call) {
  ERfTestCmdCaConfig_V2 table{};
  FillBands(table.trx_ca_info.tx_type1_ca_info, table.trx_ca_info.rx_type1_ca_info,
            table.tx_type1_ascii_port, table.rx_type1_ascii_port);
  call.Send(table);
}

template <class Table>
void SendCaConfigV3(const RadioCall& call) {
  Table table{};
  FillBands(table.tx_ca_info, table.rx_type1_ca_info, table.tx_ca_info, table.rx_type1_ca_info);
  call.Send(table);
}

void SendCaConfigV5(const RadioCall& call) {
  ERfTestCmdCaConfig_V5 table{};
  ERfTxCaInfoV5* tx = table.tx_ca_info;
  for (std::size_t i = 0; i < kBands; ++i) {
    const FrontEndBand& band = kLteFrontEnd[i];
    ERfRxType1CaInfoV5& rx = table.rx_type1_ca_info[i];
    table.support_band_info[i].band = rx.band = band.band;
    rx.comp_route_idx = rx.FE_route_idx = band.rx_route;
    rx.mimo_type = band.has_4x4;
    for (auto& port : rx.port) std::ranges::copy(band.port, port);
    for (int k = 0; k < band.tx_routes; ++k, ++tx) {
      tx->band = band.band;
      tx->comp_route_idx = tx->FE_route_idx = band.first_tx_route + k;
      std::ranges::copy(band.port, tx->port);
    }
  }
  call.SendBytes(call.Bytes(table).substr(0, offsetof(ERfTestCmdCaConfig_V5, elna_cal_info)));
}

// The status is 0 unless it has all the bands.
template <class Result, class Carriers, class RxRoute>
void SendRoutesOf(const RadioCall& call, const Carriers& asked, RxRoute rx_route) {
  Result result{};
  bool has_all = true;
  const auto find = [&](std::uint16_t number, auto& route, std::uint16_t FrontEndBand::*index) {
    const auto band = std::ranges::find(kLteFrontEnd, number, &FrontEndBand::band);
    if (band != std::end(kLteFrontEnd)) route.comp_route_idx = route.FE_route_idx = band->*index;
    has_all &= band != std::end(kLteFrontEnd);
  };
  for (std::size_t i = 0; i < Within(asked.tx_band, asked.tx_cc_num); ++i) {
    find(asked.tx_band[i], result.tx_route_info[i], &FrontEndBand::first_tx_route);
  }
  for (std::size_t i = 0; i < Within(asked.rx_band, asked.rx_cc_num); ++i) {
    find(asked.rx_band[i], rx_route(result.rx_route_info[i]), &FrontEndBand::rx_route);
  }
  call.answer->Set("param.getTxRxRouteInfoParam.get_status", has_all);
  call.Send(result);
}

void TellMimoBands(const RadioCall& call) {
  ERfTestCmd_GetMimoBandInfo_CnfParam bands{};
  for (const FrontEndBand& band : kLteFrontEnd) {
    bands.band[bands.band_num] = band.band;
    bands.rx_type[bands.band_num++] = band.has_4x4;
  }
  call.Tell(bands);
}

void SendPartialBands(const RadioCall& call) {
  std::string rx, tx;
  std::uint16_t count = 0;
  for (const FrontEndBand& band : kLteFrontEnd) {
    if (band.end_freq == 0) continue;
    rx += call.Bytes(ERfPartialRouteInfo{band.band, band.rx_route, band.start_freq, band.end_freq});
    tx += call.Bytes(
        ERfPartialRouteInfo{band.band, band.first_tx_route, band.start_freq, band.end_freq});
    ++count;
  }
  call.Tell(modem::ERfPartialBandPlaces{1, count, call.SendBytes(rx), count, call.SendBytes(tx)});
}

}  // namespace

void AnswerLteTables(const RadioCall& call) {
  const auto [header, code, param] = call.request.As<modem::FT_ERF_TEST_REQ>();
  switch (code) {
    case ERF_TEST_CMD_GET_RF_CAPABILITY:
      return SendCapability(call);
    case ERF_TEST_CMD_QUERY_CA_CONFIG_TABLE:
      return SendCaConfig(call);
    case ERF_TEST_CMD_QUERY_CA_CONFIG_TABLE_V2:
      return SendCaConfigV2(call);
    case ERF_TEST_CMD_QUERY_CA_CONFIG_TABLE_V3:
      return SendCaConfigV3<ERfTestCmdCaConfig_V3>(call);
    case ERF_TEST_CMD_QUERY_CA_CONFIG_TABLE_V3_EX:
      return SendCaConfigV3<ERfTestCmdCaConfig_V3_EX>(call);
    case ERF_TEST_CMD_QUERY_CA_CONFIG_TABLE_V5:
      return SendCaConfigV5(call);
    case ERF_TEST_CMD_GET_TXRX_ROUTE_INFO:
      return SendRoutesOf<ERfTestResultGetTxRxRouteInfoCnfPdu>(call, param.getTxRxRouteInfo,
                                                               std::identity());
    case ERF_TEST_CMD_GET_TXRX_ROUTE_INFO_V5:
      return SendRoutesOf<ERfTestCmd_GetTxRxRouteInfoV5_CnfPdu>(
          call, param.getTxRxRouteInfoV5, [](auto& routes) -> auto& { return routes[0]; });
    case ERF_TEST_CMD_GET_MIMO_BAND_INFO:
      return TellMimoBands(call);
    case ERF_TEST_CMD_NSFT_PARTIAL_BAND_INFO:
      return SendPartialBands(call);
    case ERF_TEST_CMD_GET_TX_ROUTE_INFO:
    case ERF_TEST_CMD_GET_TX_ROUTE_INFO_EX: {
      std::string pairs;
      call.Tell(AddLteTxRoutes(&pairs));
      call.answer->local += pairs;
    }
  }
}

}  // namespace simulator
