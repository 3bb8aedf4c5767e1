// The calibration of each car kit, V9. Both tables of indicators travel whole, the items as
// counted.
#include <algorithm>

#include "CommonUtility/bounded.h"
#include "ModemVELK/RF/MMRF/transaction.h"
#include "messages/modem/rf_mmrf_blocks.h"

namespace {

using Told = modem::MMRfTestCmd_En_Set_Get_Tas_CalData_V9_CnfParam;

// What the trace calls the records of a form.
struct Names {
  const char *param, *told, *nr_item;
};
constexpr Names kPlain{"MMRfTestCmd_En_Set_Get_Tas_CalData_V9_ReqParam",
                       "MMRfTestCmd_En_Set_Get_Tas_CalData_V9_CnfParam",
                       "MMTST_NR_TX_SRS_LOSS_COMPENSATION_CARKIT_PARAM_T"};
constexpr Names kMRx10{"MMRfTestCmd_En_Set_Get_Tas_CalData_V9r_ReqParam",
                       "MMRfTestCmd_En_Set_Get_Tas_CalData_V9r_CnfParam",
                       "MMTST_NR_TX_SRS_LOSS_COMPENSATION_CARKIT_PARAM_PD_EXT1_T"};

bool IsWithin(const Exchange& exchange, const char* side, int count, int limit) {
  if (count <= limit) return true;
  exchange.trace().Error().Print("Request %s raw data number(%d) is larger than the limit%d", side,
                                 count, limit);
  return false;
}

template <class Request>
VELK_RESULT PutCounts(Exchange& exchange, const Names& names, const Request& req) {
  if (!IsWithin(exchange, "tx", req.tx_tas_raw_data_num, std::size(req.tx_ind)) ||
      !IsWithin(exchange, "rx", req.rx_tas_raw_data_num, std::size(req.rx_ind))) {
    return VELK_INVALID_ARGUMENTS;
  }
  const modem::MMRfTestCmd_En_Set_Get_Tas_CalData_V9_ReqParam param{
      req.rat, req.tx_tas_raw_data_num, req.rx_tas_raw_data_num};
  return exchange.PutParam(&param, {names.param});
}

template <class Request>
VELK_RESULT Ask(Exchange& exchange, std::uint32_t ms_timeout, const Names& names,
                const Request& req, Told* told) {
  if (exchange.Wait(Effective(ms_timeout)).GetParam(told, {names.told})) return exchange;
  exchange.trace().Info().Print("status_code: %.128s", told->status_code);
  const bool repeats =
      Repeats(exchange, "rat", req.rat, told->rat) &&
      Repeats(exchange, "tx amount", req.tx_tas_raw_data_num, told->tx_tas_raw_data_num) &&
      Repeats(exchange, "rx amount", req.rx_tas_raw_data_num, told->rx_tas_raw_data_num);
  return repeats ? VELK_SUCCESS : VELK_FAILED;
}

template <class Request, class Items>
void TraceItems(Exchange& exchange, const char* direction, const Names& names, const Request& req,
                const Items& items) {
  const auto line = exchange.trace().Info();
  line.Print("[%s] TAS TX total num: %d", direction, req.tx_tas_raw_data_num);
  for (int i = 0; i < req.tx_tas_raw_data_num; ++i) {
    exchange.TraceStructure(&req.tx_ind[i]);
    if (req.rat == MMTST_RAT_LTE) exchange.TraceStructure(&items.tx_data[i]);
    if (req.rat == MMTST_RAT_NR) exchange.TraceStructure(&items.tx_data[i], {names.nr_item});
  }
  line.Print("[%s] TAS RX total num: %d", direction, req.rx_tas_raw_data_num);
  for (int i = 0; i < req.rx_tas_raw_data_num; ++i) {
    exchange.TraceStructure(&req.rx_ind[i]).TraceStructure(&items.rx_data[i]);
  }
}

template <class Request, class Result>
VELK_RESULT SetTasSetting(const CVELKFunLogSentry& call, std::uint32_t ms_timeout,
                          std::uint32_t code, const Names& names, const Request* req, Result* cnf) {
  Told told;
  Exchange exchange(call, VELK_MMRF_TRANSACTION(code));
  return exchange.Require(req && cnf, "req or cnf is null")
      .Then([&] { return PutCounts(exchange, names, *req); })
      .PutData([&](RequestData& data) {
        const auto tx = UpTo(req->tx_data, req->tx_tas_raw_data_num);
        const auto rx = UpTo(req->rx_data, req->rx_tas_raw_data_num);
        data.AppendBytes(&req->tx_ind);
        data.AppendBytes(&req->rx_ind);
        if (ExceedsPeerBuffer(exchange, data.size() + tx.size_bytes() + rx.size_bytes())) {
          return data.Fail(VELK_INTERNAL_DB_ERROR);
        }
        data.AppendBytes(tx);
        data.AppendBytes(rx);
        TraceItems(exchange, "Set", names, *req, *req);
      })
      .Then([&] { return Ask(exchange, ms_timeout, names, *req, &told); })
      .Then([&] { std::ranges::copy(told.status_code, cnf->status_code); });
}

template <class Request, class Result>
VELK_RESULT GetTasSetting(const CVELKFunLogSentry& call, std::uint32_t ms_timeout,
                          std::uint32_t code, const Names& names, const Request* req, Result* cnf) {
  Told told;
  Exchange exchange(call, VELK_MMRF_TRANSACTION(code));
  return exchange.Require(req && cnf, "req or cnf is null")
      .Then([&] { return PutCounts(exchange, names, *req); })
      .PutData([&](RequestData& data) {
        data.AppendBytes(&req->tx_ind);
        data.AppendBytes(&req->rx_ind);
      })
      .Then([&] { return Ask(exchange, ms_timeout, names, *req, &told); })
      .GetData([&](AnswerData& data) {
        const std::size_t rx_offset = data.Slice(0, told.tx_tas_raw_data_num, cnf->tx_data);
        data.Slice(rx_offset, told.rx_tas_raw_data_num, cnf->rx_data);
      })
      .Then([&] {
        std::ranges::copy(told.status_code, cnf->status_code);
        TraceItems(exchange, "Get", names, *req, *cnf);
      });
}

}  // namespace

VELK_RESULT VELK_MMRf_EN_SetTasSetting_V9_r(int handle, uint32_t ms_timeout,
                                            const MMRfTestCmd_En_Set_Tas_CalData_V9* req,
                                            MMRfTestCmd_En_Set_Tas_CalData_V9_Confirm* cnf) {
  return SetTasSetting({handle, __func__}, ms_timeout, MMRF_TEST_CMD_EN_SET_TAS_CALDATA_V9, kPlain,
                       req, cnf);
}

VELK_RESULT VELK_MMRf_EN_GetTasSetting_V9_r(int handle, uint32_t ms_timeout,
                                            const MMRfTestCmd_En_Get_Tas_CalData_V9* req,
                                            MMRfTestCmd_En_Get_Tas_CalData_V9_Confirm* cnf) {
  return GetTasSetting({handle, __func__}, ms_timeout, MMRF_TEST_CMD_EN_GET_TAS_CALDATA_V9, kPlain,
                       req, cnf);
}

VELK_RESULT VELK_MMRf_EN_SetTasSetting_MRx10_V9_r(int handle, uint32_t ms_timeout,
                                                  const MMRfTestCmd_En_Set_Tas_CalData_V9r* req,
                                                  MMRfTestCmd_En_Set_Tas_CalData_V9r_Confirm* cnf) {
  return SetTasSetting({handle, __func__}, ms_timeout, MMRF_TEST_CMD_EN_SET_TRX_SETTING_TAS_10_2,
                       kMRx10, req, cnf);
}

VELK_RESULT VELK_MMRf_EN_GetTasSetting_MRx10_V9_r(int handle, uint32_t ms_timeout,
                                                  const MMRfTestCmd_En_Get_Tas_CalData_V9r* req,
                                                  MMRfTestCmd_En_Get_Tas_CalData_V9r_Confirm* cnf) {
  return GetTasSetting({handle, __func__}, ms_timeout, MMRF_TEST_CMD_EN_GET_TRX_SETTING_TAS_10_2,
                       kMRx10, req, cnf);
}
