// The multi-mode radio keeps the calibration data that it is sent, and reads them back. What was
// never written is zeros.
#include <string>
#include <utility>

#include "simulator/phone/mmrf.h"

namespace simulator::mmrf {
namespace {

// --- Blocks of routes. They are kept by generation, radio, group, route and bandwidth.

template <class Route>
std::string KeyOf(const Route& route) {
  std::string key;
  if constexpr (requires { route.cid_idx; }) key += Raw(route.cid_idx);
  if constexpr (requires { route.route_idx; }) key += Raw(route.route_idx);
  if constexpr (requires { route.agg_bw_khz; }) key += Raw(route.agg_bw_khz);
  return key;
}

template <class Route>
std::size_t BlocksOf(const Route& route) {
  if constexpr (requires { route.used_blk_this_round; }) {
    return route.used_blk_this_round;
  } else {
    return route.total_blk_num;
  }
}

// The groups of a request, one after the other.
class Groups {
 public:
  Groups(Phone& phone, const Message& request, const char* generation)
      : phone_(phone),
        data_(request.Payload()),
        key_(generation + Raw(ParamOf<MMTST_RAT_E>(request))) {}

  template <class Block, class Entry, class Routes>
  void Keep(const Entry& entry, const Routes& routes) {
    key_ += '/';
    auto [count, offset] = entry;
    for (const auto& route : First(routes, count)) {
      const std::string blocks = Part(data_, offset, BlocksOf(route) * sizeof(Block));
      phone_.mmrf_data[key_ + KeyOf(route)] = blocks;
      offset += blocks.size();
    }
  }

  template <class Block, class Entry, class Routes>
  void Serve(std::uint16_t count, const Routes& routes, Entry* entry) {
    key_ += '/';
    *entry = {count, static_cast<std::uint16_t>(data_.size())};
    for (const auto& route : First(routes, count)) {
      const std::size_t size =
          std::min<std::size_t>(BlocksOf(route) * sizeof(Block), MMTST_MAX_PEER_BUF_SIZE);
      data_ += Part(phone_.mmrf_data[key_ + KeyOf(route)], 0, size);
    }
  }

  // The table that was asked for, and the blocks behind it.
  const std::string& served() const { return data_; }

 private:
  Phone& phone_;
  std::string data_;
  std::string key_;
};

struct V7 {
  static constexpr char kName[] = "V7";
  using RxType1 = MMTST_RX_PL_T1_V7_FOR_BLK_T;
  using RxType2 = MMTST_RX_PL_T2_V7_FOR_BLK_T;
  using Tx = MMTST_TX_TPC_V7_FOR_BLK_T;
  using WriteTable = MMTST_TRX_SET_DATA_INFO_BY_ROUTE_T;
  using ReadTable = modem::MMRfTestCmd_EnGetTrxSetting_ReqPdu;
  using Told = modem::MMRfTestCmd_EnGetTrxSetting_CnfParam;
};

struct V8 {
  static constexpr char kName[] = "V8";
  using RxType1 = MMTST_RX_PL_T1_V8_FOR_BLK_T;
  using RxType2 = MMTST_RX_PL_T2_V8_FOR_BLK_T;
  using Tx = MMTST_TX_TPC_V8_FOR_BLK_T;
  using WriteTable = MMTST_TRX_SET_DATA_INFO_BY_ROUTE_V8_T;
  using ReadTable = modem::MMRfTestCmd_EnGetTrxSetting_V8_ReqPdu;
  using Told = modem::MMRfTestCmd_EnGetTrxSetting_V8_CnfParam;
};

template <class Generation>
void KeepRoutes(Phone& phone, const Message& request, Message* answer) {
  const auto param = ParamOf<modem::MMRfTestCmd_EN_SetTRxSettingV7>(request);
  const auto table = RecordAt<typename Generation::WriteTable>(request.Payload());
  Groups groups(phone, request, Generation::kName);
  groups.Keep<typename Generation::RxType1>(param.rx_t1_entry, table.rx_t1);
  groups.Keep<typename Generation::RxType2>(param.rx_t2_entry, table.rx_t2);
  groups.Keep<typename Generation::Tx>(param.tx_entry, table.tx);
  GoodStatus(phone, request, answer);
}

template <class Generation>
void ServeRoutes(Phone& phone, const Message& request, Message* answer) {
  const auto param = ParamOf<modem::MMRfTestCmd_EnGetTrxSetting_V8_ReqParam>(request);
  const auto table = RecordAt<typename Generation::ReadTable>(request.Payload());
  typename Generation::Told told{};
  told.status = 1;
  Groups groups(phone, request, Generation::kName);
  groups.Serve<typename Generation::RxType1>(param.rx_t1_access_route_num, table.rx_t1,
                                             &told.rx_t1_entry);
  groups.Serve<typename Generation::RxType2>(param.rx_t2_access_route_num, table.rx_t2,
                                             &told.rx_t2_entry);
  groups.Serve<typename Generation::Tx>(param.tx_access_route_num, table.tx, &told.tx_entry);
  Tell(answer, Raw(told), groups.served());
}

void KeepCids(Phone& phone, const Message& request, Message* answer) {
  const auto param = ParamOf<MMRfTestCmd_EnSetTrxSetting_V9_ReqParam>(request);
  const auto table = RecordAt<MMTST_TRX_SET_DATA_INFO_BY_CID_V9_T>(request.Payload());
  Groups groups(phone, request, "V9");
  groups.Keep<MMTST_RX_PL_BS_V9_FOR_BLK_T>(param.rx_base_entry, table.rx_base);
  groups.Keep<MMTST_RX_PL_SX_OFFSET_LMHB_GROUP_V9_T>(param.rx_offset_lmhb_entry,
                                                     table.rx_offset_lmhb);
  groups.Keep<MMTST_RX_PL_SX_OFFSET_CB_LAA_GROUP_V9_T>(param.rx_offset_cblaa_entry,
                                                       table.rx_offset_cblaa);
  groups.Keep<MMTST_TX_TPC_V9_FOR_BLK_T>(param.tx_entry, table.tx);
  GoodStatus(phone, request, answer);
}

void ServeCids(Phone& phone, const Message& request, Message* answer) {
  const auto param = ParamOf<MMRfTestCmd_EnGetTrxSetting_V9_ReqParam>(request);
  const auto table = RecordAt<MMTST_TRX_GET_DATA_INFO_BY_CID_V9_T>(request.Payload());
  modem::MMRfTestCmd_EnGetTrxSetting_V9_CnfParam told{};
  told.verdict.status = 1;
  Groups groups(phone, request, "V9");
  groups.Serve<MMTST_RX_PL_BS_V9_FOR_BLK_T>(param.rx_base_access_cid_num, table.rx_base,
                                            &told.rx_base_entry);
  groups.Serve<MMTST_RX_PL_SX_OFFSET_LMHB_GROUP_V9_T>(
      param.rx_offset_lmhb_access_cid_num, table.rx_offset_lmhb, &told.rx_offset_lmhb_entry);
  groups.Serve<MMTST_RX_PL_SX_OFFSET_CB_LAA_GROUP_V9_T>(
      param.rx_offset_cblaa_access_cid_num, table.rx_offset_cblaa, &told.rx_offset_cblaa_entry);
  groups.Serve<MMTST_TX_TPC_V9_FOR_BLK_T>(param.tx_access_cid_num, table.tx, &told.tx_entry);
  Tell(answer, Raw(told), groups.served());
}

void KeepMRx10(Phone& phone, const Message& request, Message* answer) {
  const auto param = ParamOf<MMRfTestCmd_EnSetTrxSetting_MRx10_V9_ReqParam>(request);
  const auto table = RecordAt<MMTST_CAL_DATA_INFO_MRX10_T>(request.Payload());
  Groups groups(phone, request, "MRx10");
  groups.Keep<MMTST_RX_PL_BS_V9_FOR_BLK_T>(param.rx_base_entry, table.rx_base);
  groups.Keep<MMTST_TX_TPC_V9R_FOR_BLK_T>(param.tx_entry, table.tx);
  GoodStatus(phone, request, answer);
}

void ServeMRx10(Phone& phone, const Message& request, Message* answer) {
  const auto param = ParamOf<modem::MMRfTestCmd_EnGetTrxSetting_MRx10_V9_ReqParam>(request);
  const auto table = RecordAt<MMTST_CAL_DATA_INFO_MRX10_T>(request.Payload());
  modem::MMRfTestCmd_EnGetTrxSetting_MRx10_V9_CnfParam told{};
  told.verdict.status = 1;
  Groups groups(phone, request, "MRx10");
  groups.Serve<MMTST_RX_PL_BS_V9_FOR_BLK_T>(param.rx_base_access_cid_num, table.rx_base,
                                            &told.rx_base_entry);
  groups.Serve<MMTST_TX_TPC_V9R_FOR_BLK_T>(param.tx_access_cid_num, table.tx, &told.tx_entry);
  Tell(answer, Raw(told), groups.served());
}

// --- The items of car kits, by their indicators. `Write` is the caller's record for a write.

template <class Write, bool kIsWrite>
void MoveTasItems(Phone& phone, const Message& request, Message* answer) {
  const auto [rat, tx, rx] =
      ParamOf<modem::MMRfTestCmd_En_Set_Get_Tas_CalData_V9_ReqParam>(request);
  const std::string_view data = request.Payload();
  std::size_t offset = sizeof Write::tx_ind + sizeof Write::rx_ind;
  std::string served;
  const auto move = [&, rat = rat](std::size_t table, std::size_t count, std::size_t size) {
    for (std::size_t i = 0; i < count; ++i, offset += size) {
      const std::string indicator =
          Part(data, table + i * sizeof Write::tx_ind[0], sizeof Write::tx_ind[0]);
      std::string& item = phone.mmrf_data["TAS" + Raw(rat) + Raw(size) + indicator];
      if (kIsWrite) {
        item = Part(data, offset, size);
      } else {
        served += Part(item, 0, size);
      }
    }
  };
  move(0, tx, sizeof Write::tx_data[0]);
  move(sizeof Write::tx_ind, rx, sizeof Write::rx_data[0]);
  Tell(answer, Raw(modem::MMRfTestCmd_En_Set_Get_Tas_CalData_V9_CnfParam{rat, "OK", tx, rx}),
       served);
}

// --- The items of DPD and ET: the last of each kind. An item reaches to the next one.

template <class Param>
std::string ItemKey(std::uint16_t rat_idx, std::size_t item) {
  return "item" + Raw(sizeof(Param)) + Raw(rat_idx) + Raw(item);
}

template <class Param>
void KeepItems(Phone& phone, const Message& request, Message*) {
  const auto param = ParamOf<Param>(request);
  const auto& [is_last_cmd, is_write_to_nvram, rat_idx, bitmap] = param.head;
  for (std::size_t n = 0; n < std::size(param.items); ++n) {
    if ((bitmap >> n & 1) == 0) continue;
    const auto [count, offset] = param.items[n];
    std::size_t end = count == 0 ? offset : std::max<std::size_t>(request.Payload().size(), offset);
    for (const auto& other : param.items) {
      if (other.mem_offset > offset) end = std::min<std::size_t>(end, other.mem_offset);
    }
    phone.mmrf_data[ItemKey<Param>(rat_idx, n)] =
        Raw(count) + Part(request.Payload(), offset, end - offset);
  }
}

template <class Param, class Told>
void ServeItems(Phone& phone, const Message& request, Message* answer) {
  const auto asked = ParamOf<MMRfTestCmd_GetDpdV8_ReqParam>(request);
  modem::DB_MMRfTestCmd_GetEtV9_CnfParam told{};  // the others are its beginning
  told.rat_idx = asked.rat_idx;
  told.et_cal_data_bitmap = asked.dpd_cal_data_bitmap;
  told.get_et_cnf.num_of_bw = asked.num_of_bw;
  std::string data;
  for (std::size_t n = 0; n < std::size(Param().items); ++n) {
    const std::string& item = phone.mmrf_data[ItemKey<Param>(asked.rat_idx, n)];
    if ((asked.dpd_cal_data_bitmap >> n & 1) == 0 || item.empty()) continue;
    told.items[n] = {RecordAt<std::uint16_t>(item), static_cast<std::uint16_t>(data.size())};
    data += item.substr(sizeof(std::uint16_t));
  }
  Tell(answer, Raw(told).substr(0, sizeof(Told)), data);
}

// --- Tables that travel whole: the last that was written with that code.

void KeepTable(Phone& phone, const Message& request, Message*) {
  phone.mmrf_data["table" + Raw(request.Code())] = request.Payload();
}

template <std::uint32_t kWrittenBy, class Table>
void ServeTable(Phone& phone, const Message&, Message* answer) {
  answer->SetPayload(Part(phone.mmrf_data["table" + Raw(kWrittenBy)], 0, sizeof(Table)));
}

using TasItems = MMRfTestCmd_En_Set_Tas_CalData_V9;
using TasItemsMRx10 = MMRfTestCmd_En_Set_Tas_CalData_V9r;

constexpr Command kCommands[] = {
    {MMRF_TEST_CMD_EN_SET_TRX_SETTING, KeepRoutes<V7>},
    {MMRF_TEST_CMD_EN_GET_TRX_SETTING, ServeRoutes<V7>},
    {MMRF_TEST_CMD_EN_SET_TRX_SETTING_V8, KeepRoutes<V8>},
    {MMRF_TEST_CMD_EN_GET_TRX_SETTING_V8, ServeRoutes<V8>},
    {MMRF_TEST_CMD_EN_SET_TRX_SETTING_V9, KeepCids},
    {MMRF_TEST_CMD_EN_GET_TRX_SETTING_V9, ServeCids},
    {MMRF_TEST_CMD_EN_SET_TRX_SETTING_MRX10, KeepMRx10},
    {MMRF_TEST_CMD_EN_GET_TRX_SETTING_MRX10, ServeMRx10},
    {MMRF_TEST_CMD_EN_SET_TAS_CALDATA_V9, MoveTasItems<TasItems, true>},
    {MMRF_TEST_CMD_EN_GET_TAS_CALDATA_V9, MoveTasItems<TasItems, false>},
    {MMRF_TEST_CMD_EN_SET_TRX_SETTING_TAS_10_2, MoveTasItems<TasItemsMRx10, true>},
    {MMRF_TEST_CMD_EN_GET_TRX_SETTING_TAS_10_2, MoveTasItems<TasItemsMRx10, false>},
    {MMRF_TEST_CMD_SET_DPD_V8, KeepItems<modem::DB_MMRfTestCmd_SetDpdV8_ReqParam>},
    {MMRF_TEST_CMD_GET_DPD_V8,
     ServeItems<modem::DB_MMRfTestCmd_SetDpdV8_ReqParam, modem::DB_MMRfTestCmd_GetDpdV8_CnfParam>},
    {MMRF_TEST_CMD_SET_ET_V8, KeepItems<modem::DB_MMRfTestCmd_SetEtV8_ReqParam>},
    {MMRF_TEST_CMD_GET_ET_V8,
     ServeItems<modem::DB_MMRfTestCmd_SetEtV8_ReqParam, modem::DB_MMRfTestCmd_GetEtV8_CnfParam>},
    {MMRF_TEST_CMD_SET_DPD_V9, KeepItems<modem::DB_MMRfTestCmd_SetDpdV9_ReqParam>},
    {MMRF_TEST_CMD_GET_DPD_V9,
     ServeItems<modem::DB_MMRfTestCmd_SetDpdV9_ReqParam, modem::DB_MMRfTestCmd_GetDpdV9_CnfParam>},
    {MMRF_TEST_CMD_SET_ET_V9, KeepItems<modem::DB_MMRfTestCmd_SetEtV9_ReqParam>},
    {MMRF_TEST_CMD_GET_ET_V9,
     ServeItems<modem::DB_MMRfTestCmd_SetEtV9_ReqParam, modem::DB_MMRfTestCmd_GetEtV9_CnfParam>},
    {MMRF_TEST_CMD_SET_DPD_FAC_CAL_ALL_V7, KeepTable},
    {MMRF_TEST_CMD_GET_DPD_FAC_CAL_ALL_V7,
     ServeTable<MMRF_TEST_CMD_SET_DPD_FAC_CAL_ALL_V7, MMRfTestCmd_GetDpdFacCalAll_OneRoute_V7>},
    {MMRF_TEST_CMD_SET_ET_CAL_RESULT_V7, KeepTable},
    {MMRF_TEST_CMD_GET_ET_CAL_RESULT_V7,
     ServeTable<MMRF_TEST_CMD_SET_ET_CAL_RESULT_V7, MMRfTestCmdEtCalResult_V7_peer>},
    {MMRF_TEST_CMD_SET_ET_FACTORY_V7_2, KeepTable},
    {MMRF_TEST_CMD_GET_ET_FACTORY_V7_2,
     ServeTable<MMRF_TEST_CMD_SET_ET_FACTORY_V7_2, MMRfTestCmdEtCalResult_V7_2_peer>},
    {MMRF_TEST_CMD_SET_ET_FACTORY_V7_3, KeepTable},
    {MMRF_TEST_CMD_GET_ET_FACTORY_V7_3,
     ServeTable<MMRF_TEST_CMD_SET_ET_FACTORY_V7_3, MMRfTestCmdEtCalResult_V7_3_peer>},
};

}  // namespace

std::span<const Command> BlockCommands() { return kCommands; }

}  // namespace simulator::mmrf
