// The calibration blocks of routes, V7 and V8.
#include <algorithm>
#include <string>

#include "CommonUtility/bounded.h"
#include "ModemVELK/RF/MMRF/block_groups.h"
#include "messages/modem/rf_mmrf_blocks.h"

namespace {

constexpr GroupText kRxType1{
    "----------------------------- RX Type1 info ------------------------------", "Route,   Blknum",
    "RX Type-1"};
constexpr GroupText kRxType2{
    "----------------------------- RX Type2 info ------------------------------",
    "Route,   Blknum,  UsedThisRound,  BlkIdx", "RX Type-2"};
constexpr GroupText kTx{"----------------------------- TX info ------------------------------",
                        "Route,      BWKhz,   Blknum", "TX"};

// The same in both generations.
using SetParam = modem::MMRfTestCmd_EN_SetTRxSettingV7;
using GetParam = modem::MMRfTestCmd_EnGetTrxSetting_V8_ReqParam;

template <class Request>
Exchange& PutBlocks(Exchange& exchange, const WriteRules& rules, const Request& req,
                    SetParam* param) {
  Clear(param);
  param->rat = req.rat;
  param->last_cal_data = req.last_cal_data;
  param->rx_t1_entry.route_count = req.rx_t1_route_count;
  param->rx_t2_entry.route_count = req.rx_t2_route_count;
  param->tx_entry.route_count = req.tx_route_count;
  const auto& table = req.data_info;
  return PutGroups(exchange, rules, table,
                   BlockGroup(kRxType1, param->rx_t1_entry, table.rx_t1, req.rx_t1_blk_data),
                   BlockGroup(kRxType2, param->rx_t2_entry, table.rx_t2, req.rx_t2_blk_data),
                   BlockGroup(kTx, param->tx_entry, table.tx, req.tx_blk_data));
}

template <class Statuses>
void TraceStatuses(const Exchange& exchange, const Statuses& told) {
  const auto line = exchange.trace().Info();
  if (!line) return;
  line.Print("RX Type-1 status: %s", FieldText(told.rx_t1_status_code).c_str());
  line.Print("RX Type-2 status: %s", FieldText(told.rx_t2_status_code).c_str());
  line.Print("TX        status: %s", FieldText(told.tx_status_code).c_str());
}

template <class Told, class Result>
VELK_RESULT ReadBlocks(Exchange& exchange, Result* cnf) {
  Told told;
  if (exchange.GetParam(&told)) return exchange;
  cnf->status = told.status;
  std::ranges::copy(told.rx_t1_status_code, cnf->rx_t1_status_code);
  std::ranges::copy(told.rx_t2_status_code, cnf->rx_t2_status_code);
  std::ranges::copy(told.tx_status_code, cnf->tx_status_code);
  TraceStatuses(exchange, told);
  if (!WasServed(exchange, told.status)) return VELK_FAILED;
  return GetGroups(exchange,
                   BlockGroup(kRxType1, told.rx_t1_entry, cnf->rx_t1_blk_info, cnf->rx_t1_blk_data),
                   BlockGroup(kRxType2, told.rx_t2_entry, cnf->rx_t2_blk_info, cnf->rx_t2_blk_data),
                   BlockGroup(kTx, told.tx_entry, cnf->tx_blk_info, cnf->tx_blk_data))
      .Then([&] {
        cnf->rx_t1_access_route_num = told.rx_t1_entry.route_count;
        cnf->rx_t2_access_route_num = told.rx_t2_entry.route_count;
        cnf->tx_access_route_num = told.tx_entry.route_count;
      });
}

// --- V7, whose requests go by names

void PutWriteV7(Exchange& exchange, const MMRfTestCmd_EN_SetTRxSettingV7* req) {
  const std::string path = "param.en_setTRxSettingV7.";
  const auto put = [&](const char* name, const modem::MMTST_TRX_SETIING_ENTRY_T& entry) {
    exchange.Put(path + name + ".route_count", entry.route_count)
        .Put(path + name + ".raw_data_offset", entry.raw_data_offset);
  };
  SetParam param;
  PutBlocks(exchange, {kLongestData, VELK_FAILED, /*shows_members=*/false}, *req, &param)
      .Put(path + "rat", param.rat)
      .Put(path + "last_cal_data", param.last_cal_data);
  put("rx_t1_entry", param.rx_t1_entry);
  put("rx_t2_entry", param.rx_t2_entry);
  put("tx_entry", param.tx_entry);
}

VELK_RESULT GetEN_GetSetTRxSettingV7ConfirmMessageHandler(Exchange& exchange,
                                                          MMRfTestResult_EN_SetTRxSettingV7* cnf) {
  if (exchange.GetParam(cnf, NotShown())) return exchange;
  if (cnf->status != 1) {
    exchange.trace().Error().Print("Set TRX data status(%d) != SUCCESS(1) ", cnf->status);
    TraceStatuses(exchange, *cnf);
    return VELK_FAILED;
  }
  for (const char* group : {"RX Type-1", "RX Type-2", "TX       "}) {
    exchange.trace().Info().Print("%s: successs.", group);
  }
  return VELK_SUCCESS;
}

VELK_RESULT CheckAnswerFits(const Exchange& exchange, const MMRfTestCmd_EN_GetTRxSettingV7& req) {
  const struct {
    const char* name;
    std::size_t blocks, block_size;
  } groups[] = {
      {"tx", TotalBlocks(req.tx, req.tx_access_route_num), sizeof(MMTST_TX_TPC_V7_FOR_BLK_T)},
      {"rx t1", TotalBlocks(req.rx_t1, req.rx_t1_access_route_num),
       sizeof(MMTST_RX_PL_T1_V7_FOR_BLK_T)},
      {"rx t2", TotalBlocks(req.rx_t2, req.rx_t2_access_route_num),
       sizeof(MMTST_RX_PL_T2_V7_FOR_BLK_T)},
  };
  std::size_t size = 0;
  for (const auto& group : groups) size += group.blocks * group.block_size;
  if (size <= MMTST_MAX_PEER_BUF_SIZE) return VELK_SUCCESS;
  for (const auto& group : groups) {
    exchange.trace().Info().Print("%s(): %s total blk = %zu, data size = %zu", exchange.function(),
                                  group.name, group.blocks, group.blocks * group.block_size);
  }
  exchange.trace().Error().Print(
      "%s(): cnf message len(len =%zu) for this request will exceed the channel limit ( len = %d "
      ") ",
      exchange.function(), size, MMTST_MAX_PEER_BUF_SIZE);
  return VELK_INVALID_ARGUMENTS;
}

VELK_RESULT PutReadV7(Exchange& exchange, const MMRfTestCmd_EN_GetTRxSettingV7* req) {
  constexpr char kTable[] = "MMRfTestCmd_EnGetTrxSetting_ReqPdu";
  return exchange
      .Put("param.en_getTrxSettingV7", req, {LeftOut("rx_t1"), LeftOut("rx_t2"), LeftOut("tx")})
      .PutData([&](RequestData& data) {
        const auto append = [&](const GroupText& text, const char* header, const auto& routes,
                                std::size_t count) {
          if (!data.Counted(routes, count).empty())
            TraceRoutes(exchange.trace(), text.title, header, routes, count);
          data.AppendBytes(&routes);
        };
        append(kRxType1, "Route,  Blknum", req->rx_t1, req->rx_t1_access_route_num);
        append(kRxType2, "Route,  Blknum,  BlkIdx", req->rx_t2, req->rx_t2_access_route_num);
        append(kTx, "Route,   BWKhz,  Blknum", req->tx, req->tx_access_route_num);
        data.Resize(data.SizeOf(kTable));
        // This changes no byte, but shows the first routes in the message log.
        data.Put({kTable, "rx_t1[0]"}, req->rx_t1[0]);
        data.Put({kTable, "rx_t2[0]"}, req->rx_t2[0], {LeftOut("blk_idx")});
        data.Put({kTable, "tx[0]"}, req->tx[0], {LeftOut("agg_bw_khz")});
      })
      .Then([&] { return CheckAnswerFits(exchange, *req); });
}

VELK_RESULT GetEN_GetTRxSettingV7ConfirmMessageHandler(Exchange& exchange,
                                                       MMRfTestResult_EN_GetTrxSettingV7* cnf) {
  if (!HasData(exchange)) return VELK_FAILED;
  return ReadBlocks<modem::MMRfTestCmd_EnGetTrxSetting_CnfParam>(exchange, cnf);
}

// --- V8

void PutWriteV8(Exchange& exchange, const MMRfTestCmd_EnSetTrxSetting_V8* req) {
  SetParam param;
  PutBlocks(exchange, {sizeof req->data_info + MMTST_MAX_PEER_BUF_SIZE}, *req, &param)
      .PutParam(&param, {"MMRfTestCmd_EnSetTrxSetting_V8_ReqParam"});
}

void PutReadV8(Exchange& exchange, const MMRfTestCmd_EnGetTrxSetting_V8* req) {
  GetParam param;
  Clear(&param);
  param.rat = req->rat;
  param.rx_t1_access_route_num = req->rx_t1_access_route_num;
  param.rx_t2_access_route_num = req->rx_t2_access_route_num;
  param.tx_access_route_num = req->tx_access_route_num;
  modem::MMRfTestCmd_EnGetTrxSetting_V8_ReqPdu table;
  std::ranges::copy(req->rx_t1, table.rx_t1);
  std::ranges::copy(req->rx_t2, table.rx_t2);
  std::ranges::copy(req->tx, table.tx);
  exchange
      .Require(req->rx_t1_access_route_num <= std::size(req->rx_t1) &&
               req->rx_t2_access_route_num <= std::size(req->rx_t2) &&
               req->tx_access_route_num <= std::size(req->tx))
      .PutParam(&param)
      .PutPeerBytes(&table);
}

}  // namespace

VELK_RESULT VELK_MMRf_EN_SetTRxSetting_V7_r(int handle, uint32_t ms_timeout,
                                            const MMRfTestCmd_EN_SetTRxSettingV7* req,
                                            MMRfTestResult_EN_SetTRxSettingV7* cnf) {
  return Exchange(handle, __func__,
                  MmrfCommand(MMRF_TEST_CMD_EN_SET_TRX_SETTING,
                              "VELK_MMRFCMD_CNF::GetEN_GetSetTRxSettingV7ConfirmMessageHandler"))
      .Need(req, cnf)
      .Then(PutWriteV7, req)
      .Wait(Effective(ms_timeout))
      .Then(GetEN_GetSetTRxSettingV7ConfirmMessageHandler, cnf);
}

VELK_RESULT VELK_MMRf_EN_GetTRxSetting_V7_r(int handle, uint32_t ms_timeout,
                                            const MMRfTestCmd_EN_GetTRxSettingV7* req,
                                            MMRfTestResult_EN_GetTrxSettingV7* cnf) {
  return Exchange(handle, __func__,
                  MmrfCommand(MMRF_TEST_CMD_EN_GET_TRX_SETTING,
                              "VELK_MMRFCMD_CNF::GetEN_GetTRxSettingV7ConfirmMessageHandler"))
      .Need(req, cnf)
      .Then(PutReadV7, req)
      .Wait(Effective(ms_timeout))
      .Then(GetEN_GetTRxSettingV7ConfirmMessageHandler, cnf);
}

VELK_RESULT VELK_MMRf_EN_SetTRxSetting_V8_r(int handle, uint32_t ms_timeout,
                                            const MMRfTestCmd_EnSetTrxSetting_V8* req,
                                            MMRfTestResult_EnSetTrxSetting_V8_CnfParam* cnf) {
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_EN_SET_TRX_SETTING_V8))
      .Need(req, cnf)
      .Then(PutWriteV8, req)
      .Wait(Effective(ms_timeout))
      .GetParam(cnf);
}

VELK_RESULT VELK_MMRf_EN_GetTRxSetting_V8_r(int handle, uint32_t ms_timeout,
                                            const MMRfTestCmd_EnGetTrxSetting_V8* req,
                                            MMRfTestResult_EnGetTrxSetting_V8* cnf) {
  using Told = modem::MMRfTestCmd_EnGetTrxSetting_V8_CnfParam;
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_EN_GET_TRX_SETTING_V8))
      .Need(req, cnf)
      .Then(PutReadV8, req)
      .Wait(Effective(ms_timeout))
      .Then(ReadBlocks<Told, MMRfTestResult_EnGetTrxSetting_V8>, cnf);
}
