// The tables that say how the LTE radio aggregates carriers.
#include <algorithm>

#include "ModemVELK/RF/LTE/ca_table_trace.h"
#include "ModemVELK/RF/LTE/erf.h"
#include "messages/modem/rf_lte.h"

namespace {

// The data are the table, of which the end may be missing.
template <class Table>
VELK_RESULT TakeTable(Exchange& exchange, Table* table) {
  return exchange.GetData([=](AnswerData& data) { data.Slice(0, Padded(table, 1)); });
}

// Callers of these generations learn of a missing record only after the exchange.
template <class Table>
VELK_RESULT QueryTable(const CVELKFunLogSentry& call, ErfOperation code, std::uint32_t ms_timeout,
                       Table* resp, VELK_RESULT (*read)(Exchange&, Table*)) {
  return Exchange(call, VELK_ERF_TRANSACTION(code))
      .Wait(Effective(ms_timeout))
      .FailAs(VELK_FAILED)
      .Require(resp != nullptr, "resp is NULL")
      .Then(read, resp);
}

template <class Table>
VELK_RESULT QueryTableV3(const CVELKFunLogSentry& call, ErfOperation code, std::uint32_t ms_timeout,
                         Table* table) {
  return Exchange(call, VELK_ERF_TRANSACTION(code))
      .Need(table)
      .Then(WaitOrCommunicationError, ms_timeout)
      .Then(TakeTable<Table>, table)
      .Then([=](Exchange& exchange) { PrintErfCaConfigV3(exchange, *table); });
}

// Answers how many entries it takes.
template <class Entry, std::size_t kRoom>
std::uint16_t SliceTable(AnswerData& data, const modem::ERfTestVarTblInfo& place,
                         Entry (&entries)[kRoom]) {
  const std::size_t count = std::min(place.tbl_size / sizeof(Entry), kRoom);
  data.Slice(place.tbl_offset, count, entries);
  return static_cast<std::uint16_t>(count);
}

VELK_RESULT ReadCaConfig(Exchange& exchange, ERfTestCmdCaConfig* resp) {
  modem::ERfCaConfigHead head;
  ERfTestCmdCaConfig table{};
  TakeTable(exchange, &head);
  exchange.GetData([&](AnswerData& data) {
    table.ca_comb_num = SliceTable(data, head.ca_comb_tbl, table.ca_comb);
    table.rx_usg_num = SliceTable(data, head.rx_usg_tbl, table.rx_usg);
  });
  if (exchange != VELK_SUCCESS) return exchange;
  std::ranges::copy(head.support_route_map, table.support_route_map);
  table.ltea_vco_srx_sel = head.ltea_vco_srx_sel;
  std::ranges::copy(head.support_vco_srx_lna_cfg, table.support_vco_srx_lna_cfg);
  std::ranges::copy(head.support_ca_cfg_tbl_idx, table.support_ca_cfg_tbl_idx);
  std::ranges::copy(head.support_rx_usage_by_band, table.support_rx_usage_by_band);
  std::ranges::copy(head.ca_cal_dim, table.ca_cal_dim);
  table.support_rx_gain_mode_mask = head.support_rx_gain_mode_mask;
  table.support_rx_gain_mode_setting = head.support_rx_gain_mode_setting;
  table.ncca_gbg_bypass_check_setting = head.ncca_gbg_bypass_check_setting;
  std::ranges::copy(head.band_mapping_table, table.band_mapping_table);
  *resp = table;
  TraceCaConfig(exchange.trace(), table);
  return exchange.TraceStructure(resp);
}

VELK_RESULT ReadCaConfigV2(Exchange& exchange, ERfTestCmdCaConfig_V2* resp) {
  if (TakeTable(exchange, resp) == VELK_SUCCESS) TraceCaConfigV2(exchange.trace(), *resp);
  return exchange;
}

// A unit that is larger than its slot is cut. Answers how many it takes.
template <class Slot, std::size_t kRoom>
std::size_t SliceUnits(AnswerData& data, const modem::ERfElnaUnits& units, Slot (&slots)[kRoom]) {
  const std::size_t count = std::min<std::size_t>(units.unit_num, kRoom);
  if (!data.Holds(units.memory_offset, count, units.unit_size)) return 0;
  for (std::size_t i = 0; i < count; ++i) {
    const std::span slot(reinterpret_cast<char*>(&slots[i]),
                         std::min<std::size_t>(units.unit_size, sizeof(Slot)));
    data.Slice(units.memory_offset + i * units.unit_size, slot);
  }
  return count;
}

VELK_RESULT ReadCaConfigV5(Exchange& exchange, ERfTestCmdCaConfig_V5* resp) {
  modem::ERfTestResultExtractElnaInfoV5 told;
  decltype(resp->elna_cal_info) elna{};
  std::size_t type1_count, type2_count;
  // Mere bytes: a target whose units are larger than ours lays out the whole record otherwise.
  const std::span routes(reinterpret_cast<char*>(resp),
                         offsetof(ERfTestCmdCaConfig_V5, elna_cal_info));
  return exchange.GetParam(Padded(&told))
      .GetData([&](AnswerData& data) {
        data.Slice(0, Padded(routes, 1));
        type1_count = SliceUnits(data, told.t1_elna, elna.elna_info_t1);
        type2_count = SliceUnits(data, told.t2_elna, elna.elna_info_t2);
      })
      .Then([&] {
        resp->elna_cal_info = elna;
        TraceCaConfigV5(exchange.trace(), *resp, type1_count, type2_count);
      });
}

}  // namespace

VELK_RESULT VELK_ERf_QueryCaConfigTable_r(int handle, uint32_t ms_timeout,
                                          ERfTestCmdCaConfig* resp) {
  return QueryTable({handle, __func__}, ERF_TEST_CMD_QUERY_CA_CONFIG_TABLE, ms_timeout, resp,
                    ReadCaConfig);
}

VELK_RESULT VELK_ERf_QueryCaConfigTableV2_r(int handle, uint32_t ms_timeout,
                                            ERfTestCmdCaConfig_V2* resp) {
  return QueryTable({handle, __func__}, ERF_TEST_CMD_QUERY_CA_CONFIG_TABLE_V2, ms_timeout, resp,
                    ReadCaConfigV2);
}

VELK_RESULT VELK_ERf_QueryCaConfigTableV3_r(int handle, uint32_t ms_timeout,
                                            ERfTestCmdCaConfig_V3* table) {
  return QueryTableV3({handle, __func__}, ERF_TEST_CMD_QUERY_CA_CONFIG_TABLE_V3, ms_timeout, table);
}

VELK_RESULT VELK_ERf_QueryCaConfigTableV3_EX_r(int handle, uint32_t ms_timeout,
                                               ERfTestCmdCaConfig_V3_EX* table) {
  return QueryTableV3({handle, __func__}, ERF_TEST_CMD_QUERY_CA_CONFIG_TABLE_V3_EX, ms_timeout,
                      table);
}

VELK_RESULT VELK_ERf_QueryCaConfigTableV5_r(int handle, uint32_t ms_timeout,
                                            ERfTestCmdCaConfig_V5* resp) {
  return QueryTable({handle, __func__}, ERF_TEST_CMD_QUERY_CA_CONFIG_TABLE_V5, ms_timeout, resp,
                    ReadCaConfigV5);
}
