// How the front end realises routes.
#include <algorithm>
#include <span>
#include <string>

#include "CommonUtility/bounded.h"
#include "ModemVELK/RF/MMRF/trace_list.h"
#include "ModemVELK/RF/MMRF/transaction.h"
#include "messages/modem/rf_mmrf_blocks.h"

namespace {

constexpr char kClosingLine[] =
    "----------------------------------------------------"
    "---------------------------------------------------";

VELK_RESULT GetEN_TRxRouteCalculatorV7MessageHandle(Exchange& exchange,
                                                    MMRfTestResult_En_TrxRouteCalculatorV7* cnf) {
  constexpr char kRoutes[] = "MMRfTestCmd_En_TrxRouteCalculatorCnfPeerBuf";
  if (const std::size_t size = exchange.answer().payload().size(); size > sizeof *cnf) {
    exchange.trace().Error().Print(
        "GetEN_TRxRouteCalculatorV7MessageHandle: peer buffer size from L1(%zu) > VELK current "
        "buffer sizeof(MMRfTestResult_En_TrxRouteCalculatorV7)(%zu)",
        size, sizeof *cnf);
    return VELK_FAILED;
  }
  return exchange.Get("param.en_trxRouteCalculatorV7.status", &cnf->status)
      .Get("param.en_trxRouteCalculatorV7.status_msg", &cnf->status_msg)
      .GetData([&](AnswerData& data) {
        data.Get({kRoutes, "tx_route_info"}, &cnf->tx_route_info);
        data.Get({kRoutes, "rx_route_info"}, &cnf->rx_route_info);
      });
}

// --- V7

template <class Setting>
std::string MimoText(const Setting& setting, const char* separator) {
  std::string text;
  for (const int route : UpTo(setting.mimo_comp_route_pair, setting.mimo_pair_route_num)) {
    text += (text.empty() ? "(" : separator) + std::to_string(route);
  }
  return text.empty() ? text : text + ")";
}

// Tables without rows are left out.
template <class Rows, class Print>
void TraceSettings(const HandleTrace& trace, const TableText& text, const Rows& rows, int count,
                   Print print) {
  if (count != 0) TraceTable(trace, text, rows, count, print);
}

void TraceRoutes(const HandleTrace& trace, const MMRfTestResult_EnQueryTrxRouteHwSettingV7& got) {
  TraceSettings(
      trace,
      {"------------------------------RX Type1 Route HW Setting ------------------------------",
       "Route,  antMask,  fe_route_Idx, srx,  RXM port,       RXD port,    mimo_comp_route_pair",
       kClosingLine},
      got.rx_t1_route_info, got.rx_t1_access_route_num,
      [&](TraceLine line, const auto& row, int i) {
        line.Print("%5d,%5d, %10d, %10d, %6s, %6s, %11s", got.rx_t1_route_idx[i], row.ant_mask,
                   row.fe_route_idx, row.srx, FieldText(row.port[0]).c_str(),
                   FieldText(row.port[1]).c_str(), MimoText(row, "  ").c_str());
      });
  TraceSettings(
      trace,
      {"------------------------------RX Type2 Route HW Setting ------------------------------",
       "Route,  antMask,  fe_route_Idx, srx path0, srx path1, RXM port,       RXD port,     "
       "mimo_comp_route_pair",
       kClosingLine},
      got.rx_t2_route_info, got.rx_t2_access_route_num,
      [&](TraceLine line, const auto& row, int i) {
        line.Print("%5d,%5d, %10d, %10d, %10d,      %8s,  %8s,    %11s", got.rx_t2_route_idx[i],
                   row.ant_mask, row.fe_route_idx, row.srx[0], row.srx[1],
                   FieldText(row.port[0]).c_str(), FieldText(row.port[1]).c_str(),
                   MimoText(row, "  ").c_str());
      });
  TraceSettings(
      trace,
      {"-----------------------------TX Route HW Setting ------------------------------",
       "Route, BW(khz),   antMask,  fe_route_Idx, stx,  port,       mimo_comp_route_pair"},
      got.tx_route_info, got.tx_access_route_num, [&](TraceLine line, const auto& row, int i) {
        line.Print("%5d, %8d, %5d, %10d, %10d, %6s, %11s", got.tx_route_idx[i].route_idx,
                   got.tx_route_idx[i].agg_bw_khz, row.ant_mask, row.fe_route_idx, row.stx,
                   FieldText(row.port).c_str(), MimoText(row, " ").c_str());
      });
}

VELK_RESULT PutRoutes(Exchange& exchange, const MMRfTestCmd_EnQueryTrxRouteHwSettingV7* req) {
  return exchange.PutPeer("MMRfTestCmd_EnQueryTrxRouteHwSettingV7", {}, req,
                          {First("rx_t1_route_idx", req->rx_t1_access_route_num),
                           First("rx_t2_route_idx", req->rx_t2_access_route_num),
                           First("tx_route_idx", req->tx_access_route_num)});
}

// Copies by names, for a target may lay its settings out in another way.
VELK_RESULT GetEN_QueryTRXHwSettingV7ConfirmMessageHandler(
    Exchange& exchange, const MMRfTestCmd_EnQueryTrxRouteHwSettingV7* req,
    MMRfTestResult_EnQueryTrxRouteHwSettingV7* cnf) {
  if (!HasData(exchange)) return VELK_FAILED;
  cnf->rx_t1_access_route_num = req->rx_t1_access_route_num;
  cnf->rx_t2_access_route_num = req->rx_t2_access_route_num;
  cnf->tx_access_route_num = req->tx_access_route_num;
  std::ranges::copy(req->rx_t1_route_idx, cnf->rx_t1_route_idx);
  std::ranges::copy(req->rx_t2_route_idx, cnf->rx_t2_route_idx);
  std::ranges::copy(req->tx_route_idx, cnf->tx_route_idx);

  exchange.GetData([&](AnswerData& data) {
    const auto take = [&]<class Setting, std::size_t kRoom>(
                          const std::string& group, const char* name, int asked,
                          const char* struct_name, Setting(&settings)[kRoom]) {
      const std::string path = "param.en_queryTRxHwSettingV7." + group;
      std::uint16_t count, offset;
      if (!data.ok() || !exchange.answer().Get(path + ".route_count", &count) ||
          !exchange.answer().Get(path + ".raw_data_offset", &offset)) {
        return data.Fail(VELK_FAILED);
      }
      if (count != asked) {
        exchange.trace().Error().Print(
            "%s(): %s data count from L1 (%d) != from tool request count(%d)", exchange.handler(),
            name, count, asked);
        return data.Fail(VELK_FAILED);
      }
      data.Rows(struct_name, offset, count, settings);
    };
    take("rx_t1_entry", "RX type1", req->rx_t1_access_route_num, "MMTST_QUERY_RX_T1_ROUTE_INFO_T",
         cnf->rx_t1_route_info);
    take("rx_t2_entry", "RX type2", req->rx_t2_access_route_num, "MMTST_QUERY_RX_T2_ROUTE_INFO_T",
         cnf->rx_t2_route_info);
    take("tx_entry", "TX", req->tx_access_route_num, "MMTST_QUERY_TX_ROUTE_INFO_T",
         cnf->tx_route_info);
  });
  return exchange.Then([&] { TraceRoutes(exchange.trace(), *cnf); });
}

// --- V8

void TraceVerifyIndices(const HandleTrace& trace,
                        const MMRfTestResult_EnQueryTrxVerifyIdxHwSettingV8& got) {
  constexpr char kRxHeader[] = "VerifyIdx,  antMask,  fe_route_Idx, srx,  RXM port,       RXD port";
  TraceSettings(
      trace,
      {"------------------------------RX Type1 VerifyIdx HW Setting ------------------------------",
       kRxHeader, kClosingLine},
      got.rx_t1_verify_info, got.rx_t1_access_verify_num,
      [&](TraceLine line, const auto& row, int i) {
        line.Print("%5d, %5d, %10d, %10d, %8s, %8s", got.rx_t1_verify_idx[i], row.ant_mask,
                   row.fe_route_idx, row.srx, FieldText(row.port[0]).c_str(),
                   FieldText(row.port[1]).c_str());
      });
  TraceSettings(
      trace,
      {"------------------------------RX Type2 VerifyIdx HW Setting ------------------------------",
       kRxHeader, kClosingLine},
      got.rx_t2_verify_info, got.rx_t2_access_verify_num,
      [&](TraceLine line, const auto& row, int i) {
        line.Print("%5d, %5d, %10d, %10d %3d, %8s, %8s", got.rx_t2_verify_idx[i], row.ant_mask,
                   row.fe_route_idx, row.srx[0], row.srx[1], FieldText(row.port[0]).c_str(),
                   FieldText(row.port[1]).c_str());
      });
  TraceSettings(
      trace,
      {"------------------------------TX VerifyIdx HW Setting ------------------------------",
       "VerifyIdx,  antMask,  fe_route_Idx, srx,  RXM port", kClosingLine},
      got.tx_verify_info, got.tx_access_verify_num, [&](TraceLine line, const auto& row, int i) {
        line.Print("%5d,%5d, %10d, %10d, %8s", got.tx_verify_idx[i], row.ant_mask, row.fe_route_idx,
                   row.stx, FieldText(row.port).c_str());
      });
}

VELK_RESULT QueryVerifyIndices(Exchange& exchange, std::uint32_t ms_timeout,
                               const MMRfTestCmd_EnQueryTrxVerifyIdxHwSettingV8* req,
                               MMRfTestResult_EnQueryTrxVerifyIdxHwSettingV8* cnf) {
  constexpr std::uint32_t kUnusedParam = 0;
  std::span<const std::uint16_t> rx_t1, rx_t2, tx;
  modem::MMRfTestCmd_EnQueryTrxHwSetting_CnfParam told;
  exchange.PutParam(&kUnusedParam)
      .PutData([&](RequestData& data) {
        rx_t1 = data.Counted(req->rx_t1_verify_idx, req->rx_t1_access_verify_num);
        rx_t2 = data.Counted(req->rx_t2_verify_idx, req->rx_t2_access_verify_num);
        tx = data.Counted(req->tx_verify_idx, req->tx_access_verify_num);
        data.AppendBytes(req);
      })
      .Wait(Effective(ms_timeout))
      .GetParam(&told)
      .GetData([&](AnswerData& data) {
        const auto take = [&](const char* name, modem::MMTST_TRX_SETIING_ENTRY_T entry,
                              std::size_t asked, auto& settings) {
          if (data.ok() && entry.route_count != asked) {
            exchange.trace().Info().Print(
                "Conform %s verify number:(%d) is not equal to request number:(%zu)", name,
                entry.route_count, asked);
            data.Fail(VELK_FAILED);
          }
          data.Slice(entry.raw_data_offset, entry.route_count, settings);
        };
        take("tx", told.tx_entry, tx.size(), cnf->tx_verify_info);
        take("rx type1", told.rx_t1_entry, rx_t1.size(), cnf->rx_t1_verify_info);
        take("rx type2", told.rx_t2_entry, rx_t2.size(), cnf->rx_t2_verify_info);
      });
  if (exchange != VELK_SUCCESS) return exchange;
  cnf->rx_t1_access_verify_num = rx_t1.size();
  cnf->rx_t2_access_verify_num = rx_t2.size();
  cnf->tx_access_verify_num = tx.size();
  std::ranges::copy(rx_t1, cnf->rx_t1_verify_idx);
  std::ranges::copy(rx_t2, cnf->rx_t2_verify_idx);
  std::ranges::copy(tx, cnf->tx_verify_idx);
  exchange.TraceStructure(UpTo(cnf->tx_verify_info, tx.size()))
      .TraceStructure(UpTo(cnf->rx_t1_verify_info, rx_t1.size()))
      .TraceStructure(UpTo(cnf->rx_t2_verify_info, rx_t2.size()));
  TraceVerifyIndices(exchange.trace(), *cnf);
  return exchange;
}

}  // namespace

VELK_RESULT VELK_MMRf_EN_TRxRouteCalculator_V7_r(int handle, uint32_t ms_timeout,
                                                 const MMRfTestCmd_En_TrxRouteCalculatorV7* req,
                                                 MMRfTestResult_En_TrxRouteCalculatorV7* cnf) {
  return Exchange(handle, __func__,
                  MmrfCommand(MMRF_TEST_CMD_EN_TRX_ROUTE_CALCULATOR,
                              "VELK_MMRFCMD_CNF::GetEN_TRxRouteCalculatorV7MessageHandle"))
      .Need(cnf)
      .Put("param.en_trxRouteCalculatorV7", req)
      .PutData([](RequestData& data) {
        data.Resize(data.SizeOf("MMRfTestCmd_En_TrxRouteCalculatorCnf"));
      })
      .Wait(Effective(ms_timeout))
      .Then(GetEN_TRxRouteCalculatorV7MessageHandle, cnf);
}

VELK_RESULT VELK_MMRf_EN_QueryTxRxRouteHwSetting_V7_r(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EnQueryTrxRouteHwSettingV7* req,
    MMRfTestResult_EnQueryTrxRouteHwSettingV7* cnf) {
  return Exchange(handle, __func__,
                  MmrfCommand(MMRF_TEST_CMD_EN_QUERY_TRX_ROUTE_INFO,
                              "VELK_MMRFCMD_CNF::GetEN_QueryTRXHwSettingV7ConfirmMessageHandler"))
      .Need(req, cnf)
      .Then(PutRoutes, req)
      .Wait(Effective(ms_timeout))
      .Then(GetEN_QueryTRXHwSettingV7ConfirmMessageHandler, req, cnf);
}

VELK_RESULT VELK_MMRf_EN_QueryTxRxRouteHwSetting_V8(
    int handle, uint32_t ms_timeout, const MMRfTestCmd_EnQueryTrxVerifyIdxHwSettingV8* req,
    MMRfTestResult_EnQueryTrxVerifyIdxHwSettingV8* cnf) {
  return Exchange(handle, __func__,
                  VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_EN_QUERY_TRX_VERIFY_INFO_V8))
      .Need(req, cnf)
      .Then(QueryVerifyIndices, ms_timeout, req, cnf);
}
