// The further couplers of a transmit path.
#include <algorithm>
#include <numeric>
#include <span>

#include "CommonUtility/bounded.h"
#include "ModemVELK/RF/MMRF/trace_list.h"
#include "ModemVELK/RF/MMRF/transaction.h"
#include "messages/modem/rf_mmrf_lists.h"

namespace {

std::size_t Sum(std::span<const std::uint8_t> counts) {
  return std::accumulate(counts.begin(), counts.end(), std::size_t{0});
}

void ReadCouplers(Exchange& exchange, MMRfTestResult_MultiCPL* cnf) {
  modem::MMRfTestCmd_EnMulticplQuery_CnfParam told;
  if (exchange.GetParam(&told)) return;
  const auto banner = exchange.trace().Info();
  banner.Print(
      "------------------------------Report Start, total route count = %d "
      "------------------------------",
      told.extra_cpl_num);
  if (GetCounted(exchange, cnf->cpl_info, told.extra_cpl_num)) return;
  banner.Print("------------------------------Report End-------------------------------");
  cnf->extra_cpl_num = told.extra_cpl_num;
  TraceList(exchange.trace(),
            "--------------------------------TX Multi Coupler Route "
            "Information------------------------------",
            "Index, Band, Cal Idx, Carkit Idx, State Idx, Mrx Idx",
            UpTo(cnf->cpl_info, cnf->extra_cpl_num),
            [](TraceLine line, const auto& row, int index) {
              line.Print("%5d,%5d,%8d,%11d,%10d,%8d", index, row.band, row.cal_idx, row.carkit_idx,
                         row.state, row.mrx_idx);
            });
}

void PutBlocks(Exchange& exchange, const MMRfTestCmd_EnSetMultiCPL* req) {
  modem::MMRfTestCmd_EnMulticplSet_ReqParam param;
  Clear(&param);
  param.rat = req->rat;
  param.last_cal_data = req->last_cal_data;
  param.extra_cpl_num = req->extra_cpl_num;
  param.raw_data_offset = offsetof(MMRfTestCmd_EnMultiCPLSet_ReqPdu, cpl_info);
  exchange.Require(req->extra_cpl_num <= std::size(req->data.data_info))
      .PutParam(&param)
      .PutPeerBytes(&req->data);
}

VELK_RESULT GetBlocks(Exchange& exchange, std::uint32_t ms_timeout,
                      const MMRfTestCmd_EnGetMultiCPL* req, MMRfTestResult_EnGetMultiCPL* cnf) {
  using Entry = MMTST_MULTI_CPL_GET_DATA_INFO_BY_CID_T;
  modem::MMRfTestCmd_EnMulticplGet_ReqParam param;
  Clear(&param);
  param.rat = req->rat;
  param.access_extra_cpl_num = req->access_extra_cpl_num;
  modem::MMRfTestCmd_EnMulticplGet_CnfParam told;
  std::size_t entries = 0, blocks = 0;
  exchange.Require(req->access_extra_cpl_num <= std::size(req->data_info))
      .PutParam(&param)
      .PutPeerBytes(std::span(req->data_info))
      .Wait(Effective(ms_timeout))
      .GetParam(&told)
      .GetData([&](AnswerData& data) {
        const std::size_t arrived =
            std::min(data.size() / sizeof(Entry), std::size(cnf->data_info));
        for (const Entry& entry : ListAt<Entry>(data, 0, arrived)) {
          if (entry.used_blk_this_round == 0) break;
          ++entries;
          blocks += entry.used_blk_this_round;
        }
        if (blocks > std::size(cnf->cpl_info)) data.Fail(VELK_FAILED);
        // Both tables may end behind what is in use.
        data.Slice(0, Padded(&cnf->data_info,
                             UpTo(req->data_info, req->access_extra_cpl_num).size_bytes()));
        data.Slice(told.raw_data_offset, Padded(&cnf->cpl_info, blocks * sizeof cnf->cpl_info[0]));
      });
  return exchange.TraceStructure(UpTo(cnf->data_info, entries))
      .TraceStructure(UpTo(cnf->cpl_info, blocks));
}

VELK_RESULT PutPlan(Exchange& exchange, const MMRfTestCmd_EnCalMultiCPL* req) {
  if (exchange.Require(req->extra_cpl_num <= std::size(req->blk_num))) return exchange;
  const std::size_t blocks = Sum(UpTo(req->blk_num, req->extra_cpl_num));
  if (ExceedsPeerBuffer(exchange, blocks * sizeof req->tx_blk[0])) return VELK_INTERNAL_DB_ERROR;
  modem::MMRfTestCmd_EnMulticplCal_ReqParam param;
  Clear(&param);
  param.rat = req->rat;
  param.switch_time = req->switch_time;
  param.extra_cpl_num = req->extra_cpl_num;
  std::ranges::copy(req->blk_num, param.blk_num);
  return PutCounted(exchange.PutParam(&param), req->tx_blk, blocks);
}

VELK_RESULT ReadReport(Exchange& exchange, MMRfTestResult_EnCalMultiCPL* cnf) {
  using Told = modem::MMRfTestCmd_EnMulticplCal_CnfParam;
  Told told;
  if (exchange.GetParam(Padded(&told))) return exchange;
  const auto line = exchange.trace().Info();
  line.Print("Multi Cpl Cal status: %d, %s", told.status,
             told.status == 1 ? "Successful" : "Failed");
  if (told.status != 1) {
    line.Print("set ini status code: %.128s", told.set_ini_status_code);
    return VELK_FAILED;
  }
  const std::size_t couplers = told.extra_cpl_num;
  const std::size_t needed = offsetof(Told, freq_num) + couplers;
  if (needed > std::min(sizeof told, exchange.answer().param().size()))
    return RefuseParam(exchange, needed);
  const std::size_t frequencies = Sum(UpTo(told.freq_num, couplers));
  line.Print(
      "------------------------------Report Start, total freq count = %zu "
      "------------------------------",
      frequencies);
  if (GetCounted(exchange, cnf->report, frequencies)) return exchange;
  line.Print("------------------------------Report End--------------------------------");
  cnf->extra_cpl_num = couplers;
  std::copy_n(told.blk_num, couplers, cnf->blk_num);
  std::copy_n(told.freq_num, couplers, cnf->freq_num);
  return VELK_SUCCESS;
}

}  // namespace

VELK_RESULT VELK_MMRf_EnQueryMultiCPL_r(int handle, uint32_t ms_timeout, MMTST_RAT_E rat,
                                        MMRfTestResult_MultiCPL* cnf) {
  const modem::MMRfTestCmd_EnMulticplQuery_ReqParam param{rat};
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_EN_MULTI_CPL_QUERY))
      .Need(cnf)
      .PutParam(&param)
      .Wait(Effective(ms_timeout))
      .Then(ReadCouplers, cnf);
}

VELK_RESULT VELK_MMRf_EnSetMultiCPL_r(int handle, uint32_t ms_timeout,
                                      const MMRfTestCmd_EnSetMultiCPL* req) {
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_EN_MULTI_CPL_SET))
      .Need(req)
      .Then(PutBlocks, req)
      .Wait(Effective(ms_timeout));
}

VELK_RESULT VELK_MMRf_EnGetMultiCPL_r(int handle, uint32_t ms_timeout,
                                      const MMRfTestCmd_EnGetMultiCPL* req,
                                      MMRfTestResult_EnGetMultiCPL* cnf) {
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_EN_MULTI_CPL_GET))
      .Need(req, cnf)
      .Then(GetBlocks, ms_timeout, req, cnf);
}

VELK_RESULT VELK_MMRf_EnMultiCPLCal_r(int handle, uint32_t ms_timeout,
                                      const MMRfTestCmd_EnCalMultiCPL* req,
                                      MMRfTestResult_EnCalMultiCPL* cnf) {
  return Exchange(handle, __func__, VELK_MMRF_TRANSACTION(MMRF_TEST_CMD_EN_MULTI_CPL_CAL))
      .Need(req, cnf)
      .Then(PutPlan, req)
      .Wait(Effective(ms_timeout))
      .Then(ReadReport, cnf);
}
