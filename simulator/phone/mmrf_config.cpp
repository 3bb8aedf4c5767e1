// How the multi-mode radio says it is configured: three bands with one route each, in every
// generation. It serves a query in several rounds.
#include <iterator>
#include <type_traits>

#include "simulator/phone/front_end.h"
#include "simulator/phone/mmrf.h"

namespace simulator::mmrf {
namespace {

constexpr std::uint16_t kBands[] = {1, 3, 41};

template <class Member>
void SetFirst(Member& member, std::uint32_t value) {
  if constexpr (std::is_array_v<Member>) {
    member[0] = value;
  } else {
    member = value;
  }
}

// Of whatever type, as far as it has these members.
template <class Entry>
Entry EntryFor(std::uint16_t route) {
  Entry entry{};
  if constexpr (requires { entry.band; }) entry.band = kBands[route];
  if constexpr (requires { entry.comp_route; }) SetFirst(entry.comp_route, route);
  if constexpr (requires { entry.rx_route; }) entry.rx_route = entry.tx_route = route;
  if constexpr (requires { entry.verify_idx; }) entry.verify_idx = route;
  if constexpr (requires { entry.cal_idx; }) entry.cal_idx = route;
  if constexpr (requires { entry.cid; }) SetFirst(entry.cid, route);
  if constexpr (requires { entry.total_blk_num; }) SetFirst(entry.total_blk_num, 1);
  if constexpr (requires { entry.bw_segment; }) entry.bw_segment = 1;
  if constexpr (requires { entry.bw_boundary_khz; }) entry.bw_boundary_khz[0] = 20000;
  if constexpr (requires { entry.max_prf; }) entry.max_prf[0] = 23 * 32;
  return entry;
}

template <class Entry, std::size_t kRoom>
std::uint16_t Fill(Entry (&entries)[kRoom]) {
  for (std::uint16_t i = 0; i < std::size(kBands); ++i) entries[i] = EntryFor<Entry>(i);
  return std::size(kBands);
}

// Adds an item to the data, and answers how many entries it has.
using Item = std::uint16_t (*)(std::string* data);

template <class Entry>
std::uint16_t List(std::string* data) {
  Entry entries[std::size(kBands)];
  const std::uint16_t count = Fill(entries);
  *data += Raw(entries);
  return count;
}

template <class GainMode>
std::uint16_t Block(std::string* data) {
  GainMode mode{};
  mode.rx_cal_info.seq_t1_num = 1;
  mode.rx_cal_info.t1_dlpow_default[0] = -60 * 32;
  *data += Raw(mode);
  return 1;
}

constexpr Item kV7[] = {
    List<MMTST_TRX_BAND_INFO_T>,
    List<MMTST_PARTIAL_FREQ_INFO_T>,
    List<MMTST_PARTIAL_FREQ_INFO_T>,
    List<MMTST_TX_INFO_T>,
    List<MMTST_RX_T1_INFO_T>,
    List<MMTST_RX_T2_INFO_T>,
    Block<MMTST_RX_GM_INFO_T>,
    Block<MMTST_RX_GM_INFO_T>,
    List<MMTST_TRX_ROUTE_PAIRING_INFO_T>,
    List<MMTST_ROUTE_BLK_INFO_T>,
    List<MMTST_ROUTE_BLK_INFO_T>,
    List<MMTST_TX_ROUTE_BLK_INFO_T>,
    List<MMTST_TX_INFO_EXT_T>,
    AddLteTxRoutes,
    AddLteHpueRoutes,
    AddLteMimoBands,
    AddNrTxRoutes,
    AddNrMimoBands,
    List<MMTST_TX_INFO_V2_T>,
    Block<MMTST_RX_GM_INFO_V2_T>,
    Block<MMTST_RX_GM_INFO_V2_T>,
    List<MMTST_TX_ROUTE_BLK_INFO_V2_T>,
    List<MMTST_TX_INFO_EXT_V2_T>,
};
constexpr Item kV8[] = {
    List<MMTST_TRX_BAND_INFO_T>,         List<MMTST_VERIFY_IDX_INFO_V8_T>,
    List<MMTST_VERIFY_IDX_INFO_V8_T>,    List<MMTST_RX_T2_VERIFY_IDX_INFO_V8_T>,
    List<MMTST_TX_CAL_IDX_INFO_V8_T>,    List<MMTST_RX_T1_CAL_IDX_INFO_V8_T>,
    List<MMTST_RX_T2_CAL_IDX_INFO_V8_T>, Block<MMTST_RX_GM_INFO_V8_T>,
    Block<MMTST_RX_GM_INFO_V8_T>,        List<MMTST_TX_RX_VERIFY_INFO_V8_T>,
    List<MMTST_ROUTE_BLK_INFO_T>,        List<MMTST_ROUTE_BLK_INFO_T>,
    List<MMTST_TX_ROUTE_BLK_INFO_V2_T>,  List<MMTST_TX_INFO_EXT_V2_T>,
    List<MMTST_RX_TO_TX_ROUTE_T>,        List<MMTST_HPUE_ROUTE_INFO_T>,
    List<MMTST_LTE_MIMO_BAND_INFO_T>,    List<MMTST_RX_TO_TX_ROUTE_T>,
    List<MMTST_NR_MIMO_BAND_INFO_T>,     List<MMTST_DPD_ROUTE_INFO_V8_T>,
    List<MMTST_DPD_CAL_DATA_INFO_V8_T>,  List<MMTST_ET_ROUTE_INFO_V8_T>,
    List<MMTST_ET_CAL_DATA_INFO_V8_T>,   List<MMTST_MRX_CAL_PRF_USED_BOUNDARY_INFO_V8_T>,
    List<MMTST_SPLIT_BAND_INFO_V8_T>,    List<MMTST_SPLIT_BAND_INFO_V8_T>,
    List<MMTST_SPLIT_BAND_INFO_V8_T>,
};
constexpr Item kGolden[] = {List<MMTST_ROUTE_BLK_INFO_T>, List<MMTST_ROUTE_BLK_INFO_T>,
                            List<MMTST_TX_ROUTE_BLK_INFO_V2_T>};
constexpr Item kV9[] = {
    List<MMTST_TRX_BAND_INFO_T>,
    List<MMTST_VERIFY_IDX_INFO_V9_T>,
    List<MMTST_VERIFY_IDX_INFO_V9_T>,
    List<MMRfTestResult_QUERY_RX_HW_INFO_V9_T>,
    List<MMRfTestResult_QUERY_TX_HW_INFO_V9_T>,
    List<MMTST_TX_RX_VERIFY_INFO_V9_T>,
    List<MMTST_RX_TX_VERIFY_INFO_V9_T>,
    List<MMTST_CID_BLK_INFO_RX_V9_T>,
    List<MMTST_CID_BLK_INFO_TX_BW_V9_T>,
    List<MMTST_TX_INFO_V9_T>,
    List<MMTST_GET_MIMO_BAND_INFO_V9_T>,
    List<MMTST_DPD_ROUTE_INFO_V8_T>,
    List<MMTST_ET_ROUTE_INFO_V8_T>,
    List<MMTST_DPD_CAL_DATA_INFO_V8_T>,
    List<MMTST_ET_CAL_DATA_INFO_V8_T>,
    List<MMTST_MRX_CAL_PRF_USED_BOUNDARY_INFO_V8_T>,
    List<MMTST_RX_ELNA_INFO_V9_T>,
    List<MMTST_RX_GM_INFO_V9_T>,
    List<MMTST_RX_GM_INFO_V9_T>,
    List<MMTST_SPLIT_BAND_INFO_V9_T>,
    List<MMTST_SPLIT_BAND_INFO_V9_T>,
    List<MMTST_GDN_BLK_INFO_RX_V9_T>,
    List<MMTST_GDN_BLK_INFO_TX_BW_V9_T>,
    List<MMTST_MRX_CAL_INFO_T>,
    List<MMTST_RX_TAS_CAL_GAIN_INFO_V9_T>,
    List<MMTST_TRX_CALDATA_VERSION_INFO_T>,
    List<MMTST_FHC_TRX_TYPE_VERSION_INFO_T>,
};
constexpr Item kBandItems[] = {List<MMTST_DUPLEX_MODE_INFO_T>, List<MMTST_SCS_CBW_INFO_T>,
                               List<MMTST_SCS_CBW_INFO_T>};

constexpr std::uint32_t AllOf(std::span<const Item> items) { return (1u << items.size()) - 1; }

// Serves the first few of the wanted items, and answers which.
std::uint32_t Serve(std::span<const Item> items, std::uint32_t wanted, std::size_t mask_size,
                    Message* answer) {
  std::size_t room = items.size() / 4 + 2;
  std::uint32_t served = 0;
  std::string slots, data;
  for (std::size_t n = 0; n < items.size(); ++n) {
    modem::MMTST_Dynamic_Size_Elm_T slot{};
    if (wanted >> n & 1 && room != 0) {
      --room;
      served |= 1u << n;
      slot.mem_offset = data.size();
      slot.entry_cnt = items[n](&data);
    }
    slots += Raw(slot);
  }
  std::string mask = Raw(served);
  mask.resize(mask_size);
  Tell(answer, mask + slots, data);
  return served;
}

// These requests don't say what has come already.
template <const auto& items, std::size_t kMaskSize>
void ServeRepeated(Phone& phone, const Message& request, Message* answer) {
  const std::uint32_t wanted = ParamOf<MMRfTestCmd_EN_QueryConfigV9>(request).req_bit[0];
  if (phone.mmrf_outstanding == 0 || phone.mmrf_query != wanted) {
    phone.mmrf_query = wanted;
    phone.mmrf_outstanding = wanted & AllOf(items);
  }
  phone.mmrf_outstanding &= ~Serve(items, phone.mmrf_outstanding, kMaskSize, answer);
}

template <const auto& items>
void ServeNarrowed(Phone&, const Message& request, Message* answer) {
  Serve(items, ParamOf<MMRfTestCmd_EN_QueryConfigV9>(request).req_bit[0], 16, answer);
}

template <const auto& items>
void TellItems(Phone&, const Message&, Message* answer) {
  Tell(answer, Raw(MMRfTestCmd_EN_GetSupportedDQConfig_CnfParam{{AllOf(items)}}));
}

void TellCapability(Phone&, const Message&, Message* answer) {
  constexpr std::uint32_t kHead = sizeof(modem::MMRfTestResultRfCapability);
  constexpr std::uint32_t kCapabilityWord = 0;
  MMRfCalibrationItems items{};
  constexpr std::uint32_t kRadios = MMRF_RAT_WCDMA | MMRF_RAT_LTE | MMRF_RAT_LTE_2;
  items.ratmap_support_RfSelf_cal = items.ratmap_support_RfSelf_cal_v2 = kRadios;
  items.ratmap_support_dpd_cal = kRadios | MMRF_RAT_C2K;
  items.ratmap_support_et_cal = MMRF_RAT_LTE | MMRF_RAT_LTE_2;
  items.support_en_dynamic_query_cfg = 1;
  items.support_en_dynamic_query_cfg_v8 = AllOf(kV8) << 2 | 0x3;
  items.support_en_dynamic_query_cfg_v9 = 1;
  items.support_dynamic_query_bimap = 0x3;
  items.support_split_band_info = 4;
  answer->SetPayload(
      Raw(modem::MMRfTestResultRfCapability{1, kHead, kHead + sizeof kCapabilityWord}) +
      Raw(kCapabilityWord) + Raw(items));
}

template <class Config>
void TellConfig(Phone&, const Message&, Message* answer) {
  Config config{};
  config.band_num = Fill(config.band_info);
  config.tx_ca_num = Fill(config.tx_ca_info);
  config.rx_t1_ca_num = Fill(config.rx_t1_ca_info);
  config.tx_rx_route_pair_num = Fill(config.tx_rx_route_pair);
  answer->SetPayload(Raw(config));
}

template <class Table>
void TellBlockCounts(Phone&, const Message&, Message* answer) {
  Table table{};
  table.rx_t1_comp_route_used = table.tx_comp_route_used = Fill(table.rx_t1_blk_num_by_route);
  for (std::size_t i = 0; i < table.tx_comp_route_used; ++i) {
    table.tx_blk_num_by_route[i][0] = table.rx_t1_blk_num_by_route[i];
  }
  answer->SetPayload(Raw(table));
}

template <class Table>
void TellMaxPrf(Phone&, const Message&, Message* answer) {
  Table table{};
  table.tx_comp_route_used = Fill(table.tx_info);
  answer->SetPayload(Raw(table));
}

void TellCarKits(Phone&, const Message&, Message* answer) {
  modem::MMRfTestCmdQueryCarKitMappingInfoV7Cnf param{};
  param.status = 1;
  param.common_info = {1, {{0, "MAIN"}}};
  std::string data;
  param.el1d_tx_cmr_indicator.count = List<MMRfCarKitOfTxRoute>(&data);
  param.el1d_rx_cmr_indicator.offset = data.size();
  param.el1d_rx_cmr_indicator.count = List<MMRfCarKitOfRxRoute>(&data);
  Tell(answer, Raw(param), data);
}

constexpr Command kCommands[] = {
    {MMRF_TEST_CMD_GET_RF_CAPABILITY, TellCapability},
    {MMRF_TEST_CMD_EN_QUERY_CONFIG, TellConfig<MMRfTestResult_EN_QueryConfigV7>},
    {MMRF_TEST_CMD_EN_QUERY_CONFIG_V7_2, TellConfig<MMRfTestResult_EN_QueryConfigV7_2>},
    {MMRF_TEST_CMD_EN_QUERY_BLK_NUM_BY_ROUTE,
     TellBlockCounts<MMRfTestResult_EN_TrxBlkInfoByRouteV7>},
    {MMRF_TEST_CMD_EN_QUERY_BLK_NUM_BY_ROUTE_V7_2,
     TellBlockCounts<MMRfTestResult_ENTrxBlkInfoByRouteV7_2>},
    {MMRF_TEST_CMD_QUERY_PER_ROUTE_MAX_PRF, TellMaxPrf<MMTST_TX_ROUTE_INFO_EXT_T>},
    {MMRF_TEST_CMD_QUERY_PER_ROUTE_MAX_PRF_V7_2, TellMaxPrf<MMTST_TX_ROUTE_INFO_EXT_2_T>},
    {MMRF_TEST_CMD_QUERY_CMR_INFO_V7, TellCarKits},
    {MMRF_TEST_CMD_EN_DYNAMIC_QUERY_CONFIG, ServeRepeated<kV7, 4>},
    {MMRF_TEST_CMD_EN_DYNAMIC_QUERY_CONFIG_V8, ServeNarrowed<kV8>},
    {MMRF_TEST_CMD_EN_GOLDEN_DQ_CONFIG_V8, ServeRepeated<kGolden, 16>},
    {MMRF_TEST_CMD_EN_DYNAMIC_QUERY_CONFIG_V9, ServeNarrowed<kV9>},
    {MMRF_TEST_CMD_EN_GET_SUPPORTED_DQ_CONFIG, TellItems<kV9>},
    {MMRF_TEST_CMD_EN_EXTRA_BAND_INFO_DQ_CONFIG, ServeNarrowed<kBandItems>},
    {MMRF_TEST_CMD_EN_GET_EXTRA_BAND_INFO_BITMAP, TellItems<kBandItems>},
};

}  // namespace

std::span<const Command> ConfigCommands() { return kCommands; }

}  // namespace simulator::mmrf
