// The lists of the LTE radio's final test without signalling. All of them travel as they lie in
// memory: targets give the union of a frequency's powers no name by which it could be found.
#include <algorithm>
#include <cstring>
#include <memory>

#include "CommonUtility/bounded.h"
#include "ModemVELK/RF/LTE/erf.h"
#include "ModemVELK/RF/LTE/nsft_trace.h"
#include "messages/modem/rf_lte.h"

namespace {

using VELK_ERFCMD_CNF::ReturnCodeConfirmMessageHandler;

// --- The requests

// Answers the entries that count.
template <class Entry, std::size_t kRoom>
std::span<Entry> ClearBehind(Entry (&entries)[kRoom], std::size_t count) {
  count = std::min(count, kRoom);
  std::memset(entries + count, 0, (kRoom - count) * sizeof(Entry));
  return {entries, count};
}

template <class Signal>
void ClearUnusedPowers(Signal& signal) {
  ERfNsftPowerCommand used;
  std::memset(&used, 0, sizeof used);
  if (signal.cmd_type != 0) {
    used.specify_pwr_step_cmd = signal.pwr_cmd.specify_pwr_step_cmd;
  } else {
    auto& list = used.specify_tx_pwr_cmd = signal.pwr_cmd.specify_tx_pwr_cmd;
    ClearBehind(list.pwr_step_tx_power, list.pwr_step_num);
    ClearBehind(list.pwr_step_VRB_strt, list.pwr_step_num);
    ClearBehind(list.pwr_step_VRB_len, list.pwr_step_num);
  }
  std::memcpy(&signal.pwr_cmd, &used, sizeof used);
}
void ClearUnusedPowers(ERfNsftRxTxFrequency& frequency) {
  ClearUnusedPowers(frequency.rxtx_freq_param);
}

// What a list doesn't count travels as zeros.
template <class Bands>
void ClearUnused(Bands& bands) {
  for (auto& band : ClearBehind(bands.band_param, bands.band_num)) {
    for (auto& frequency : ClearBehind(band.freq_param, band.freq_num))
      ClearUnusedPowers(frequency);
  }
}

// That of a list which ends behind the bands that it counts.
template <class Command>
std::size_t ERF_GetNsftRxTxCmdLength(const Command& cmd) {
  const auto& bands = cmd.rxtxCmd.band_param;
  return sizeof cmd - sizeof bands + cmd.rxtxCmd.band_num * sizeof bands[0];
}

void ERF_FillNsftRxTxCmd(RequestData& data, ERf_NSFT_List_RxTx_Cmd cmd) {
  ClearUnused(cmd.rxtxCmd);
  data.AppendBytes(&cmd);
  data.Resize(ERF_GetNsftRxTxCmdLength(cmd));
}

void FillNsftV3(RequestData& data, const ERf_NSFT_List_RxTx_V3_Cmd& cmd, bool is_cut) {
  for (const auto& band : data.Counted(cmd.rxtxCmd.band_param, cmd.rxtxCmd.band_num)) {
    for (const auto& frequency : data.Counted(band.freq_param, band.freq_num)) {
      data.Counted(frequency.tx_route_path_info, frequency.tx_route_num);
      data.Counted(frequency.rx_route_id, frequency.rx_route_num);
      data.Counted(frequency.rx_step_width, frequency.rx_step_num);
      const auto& list = frequency.rxtx_freq_param.pwr_cmd.specify_tx_pwr_cmd;
      if (frequency.rxtx_freq_param.cmd_type == 0)
        data.Counted(list.pwr_step_tx_power, list.pwr_step_num);
    }
  }
  data.AppendBytes(&cmd);
  if (is_cut) data.Resize(ERF_GetNsftRxTxCmdLength(cmd));
}

// --- The answers

VELK_RESULT GetNsftConfirmMessageHandler(const Exchange& exchange, std::uint32_t* l1_status) {
  const VELK_RESULT result = ReturnCodeConfirmMessageHandler(exchange);
  std::uint8_t status;
  exchange.answer().Get("param.nsftResult.l1cStatus", &status);
  *l1_status = status;
  TraceNsftStatus(exchange, status);
  return status == 0 ? result : VELK_FAILED;
}

VELK_RESULT GetNsftTxRxListConfirmMessageHandler(Exchange& exchange,
                                                 const ERf_NSFT_List_RxTx_Cmd* cmd,
                                                 ERf_NSFT_List_RxTx_Rpt* report) {
  const auto told = std::make_unique<ERf_NSFT_List_RxTx_Rpt>();
  return exchange.Then(ReturnCodeConfirmMessageHandler)
      .Get("param.generalResult.l1cStatus", &told->l1cStatus)
      .GetData([&](AnswerData& data) {
        if (told->l1cStatus != 0) {
          data.Get("ERfNsftV2ResultErrParam", &told->err_param);
        } else if (cmd->op_mode == 1) {
          data.Get("ERf_NSFT_List_RxTx_Rpt", told.get());
        }
      })
      .Then([&] { *report = *told; });
}

// Only what counts is copied, and only that need be there. No data are a report of no bands.
void TakeReportV3(AnswerData& data, ERf_NSFT_List_RxTx_Rpt* report) {
  const auto told = std::make_unique<modem::DB_ERf_NSFT_List_RxTx_Rpt>();
  const auto merged = std::make_unique<ERf_NSFT_List_RxTx_Rpt>(*report);
  char* const begin = reinterpret_cast<char*>(told.get());
  data.bytes().copy(begin, sizeof *told);
  const auto take = [&](const auto& member) {
    data.Holds(reinterpret_cast<const char*>(&member) - begin, 1, sizeof member);
    return member;
  };
  const auto each = [](const auto& from, auto& to, int count, auto copy) {
    for (std::size_t i = 0; i < UpTo(from, count).size(); ++i) copy(from[i], to[i]);
  };

  merged->band_num = told->band_num;
  each(told->band, merged->band, told->band_num, [&](const auto& band, auto& to) {
    to.band_idx = band.band_idx;
    to.freq_num = take(band.freq_num);
    each(band.freq, to.freq, band.freq_num, [&](const auto& frequency, auto& to) {
      to.freq_idx = frequency.freq_idx;
      to.rx_route_num = take(frequency.rx_route_num);
      each(frequency.rx_route, to.rx_route, frequency.rx_route_num,
           [&](const auto& route, auto& to) {
             to.route_idx = route.route_idx;
             to.rx_step_num = take(route.rx_step_num);
             each(route.rx_step, to.rx_step, route.rx_step_num,
                  [&](const auto& step, auto& to) { to = take(step); });
           });
    });
  });
  if (data.ok()) *report = *merged;
}

VELK_RESULT ReadReportV3(Exchange& exchange, ERf_NSFT_List_RxTx_Rpt* report) {
  modem::ERfTestCmdGeneralResult told;
  if (exchange.GetParam(&told) != VELK_SUCCESS) return exchange;
  report->l1cStatus = told.l1cStatus;
  if (told.result != 1) {
    exchange.trace().Error().Print("%s() ERF command response retcode is not OK. (%d)",
                                   exchange.handler(), static_cast<int>(told.result));
    return VELK_FAILED;
  }
  return exchange.GetData([=](AnswerData& data) { TakeReportV3(data, report); }).Then([&] {
    TraceNsftReport(exchange.trace(), *report);
  });
}

// --- The exchanges

template <class Command>
VELK_RESULT StartTxNsft(const CVELKFunLogSentry& call, ErfOperation code, const Command* cmd,
                        std::uint32_t ms_timeout, std::uint32_t* l1_status) {
  return Exchange(call, ErfCommand(code))
      .Need(cmd, l1_status)
      .PutData([=](RequestData& data) {
        Command sent = *cmd;
        ClearUnused(sent.txCmd);
        data.AppendBytes(&sent);
      })
      .Wait(Effective(ms_timeout))
      .Then(GetNsftConfirmMessageHandler, l1_status);
}

VELK_RESULT VELK_ERf_DoStart_TrxNsftV3_r(const CVELKFunLogSentry& call, ErfOperation code,
                                         const ERf_NSFT_List_RxTx_V3_Cmd* cmd,
                                         std::uint32_t ms_timeout, ERf_NSFT_List_RxTx_Rpt* report) {
  Message message = VELK_ERF_TRANSACTION(code);
  message.handler = __func__;
  return Exchange(call, message)
      .Need(cmd, report)
      .PutParam()
      .PutData([=](RequestData& data) {
        FillNsftV3(data, *cmd, code == ERF_TEST_CMD_START_NSFT_TX_RX_LIST_V3_EX);
      })
      .Then([=](const Exchange& exchange) { TraceNsftCommand(exchange.trace(), *cmd); })
      .Then(WaitOrCommunicationError, ms_timeout)
      .Then(ReadReportV3, report);
}

}  // namespace

VELK_RESULT VELK_ERf_Start_TxNsft_r(int handle, const ERf_NSFT_List_Cmd* cmd, uint32_t ms_timeout,
                                    uint32_t* l1_status) {
  return StartTxNsft({handle, __func__}, ERF_TEST_CMD_START_NSFT_LIST, cmd, ms_timeout, l1_status);
}

VELK_RESULT VELK_ERf_Start_TxNsftWithSignalPath_r(int handle, const ERf_NSFT_List_Ex_Cmd* cmd,
                                                  uint32_t ms_timeout, uint32_t* l1_status) {
  return StartTxNsft({handle, __func__}, ERF_TEST_CMD_START_NSFT_LIST_WITH_SIGNAL_PATH, cmd,
                     ms_timeout, l1_status);
}

VELK_RESULT VELK_ERf_Start_TrxNsft_r(int handle, const ERf_NSFT_List_RxTx_Cmd* cmd,
                                     uint32_t ms_timeout, ERf_NSFT_List_RxTx_Rpt* report) {
  return Exchange(handle, __func__, ErfStrictCommand(ERF_TEST_CMD_START_NSFT_TX_RX_LIST_V2))
      .Need(cmd, report)
      .PutData([=](RequestData& data) { ERF_FillNsftRxTxCmd(data, *cmd); })
      .Wait(Effective(ms_timeout))
      .Then(GetNsftTxRxListConfirmMessageHandler, cmd, report);
}

VELK_RESULT VELK_ERf_Start_TrxNsftV3_r(int handle, const ERf_NSFT_List_RxTx_V3_Cmd* cmd,
                                       uint32_t ms_timeout, ERf_NSFT_List_RxTx_Rpt* report) {
  return VELK_ERf_DoStart_TrxNsftV3_r({handle, __func__}, ERF_TEST_CMD_START_NSFT_TX_RX_LIST_V3,
                                      cmd, ms_timeout, report);
}

VELK_RESULT VELK_ERf_Start_TrxNsftV3_Ex_r(int handle, const ERf_NSFT_List_RxTx_V3_Cmd* cmd,
                                          uint32_t ms_timeout, ERf_NSFT_List_RxTx_Rpt* report) {
  return VELK_ERf_DoStart_TrxNsftV3_r({handle, __func__}, ERF_TEST_CMD_START_NSFT_TX_RX_LIST_V3_EX,
                                      cmd, ms_timeout, report);
}

VELK_RESULT VELK_ERf_SetNsftTxPowerOffset_r(int handle, uint32_t ms_timeout,
                                            const ERfTestCmdSetTxPowerOffsetAdjustmentReq* req) {
  return Exchange(handle, __func__, ErfStrictCommand(ERF_TEST_CMD_SET_TX_POWER_OFFSET))
      .Put("param.setTxPowerOffset", req)
      .Wait(Effective(ms_timeout))
      .Then(ReturnCodeConfirmMessageHandler);
}

VELK_RESULT VELK_ERf_GetNsftTxPowerOffset_r(int handle, uint32_t ms_timeout,
                                            const ERfTestCmdGetTxPowerOffsetAdjustmentReq* req,
                                            ERfTestCmdGetTxPowerOffsetAdjustmentCnf* cnf) {
  return Exchange(handle, __func__,
                  ErfStrictCommand(ERF_TEST_CMD_GET_TX_POWER_OFFSET,
                                   "VELK_ERFCMD_CNF::GetTxPowerOffsetConfirmMessageHandler"))
      .Need(cnf)
      .Put("param.getTxPowerOffset", req)
      .Wait(Effective(ms_timeout))
      .Update("param.txPowerOffsetResult", cnf);
}

VELK_RESULT VELK_ERf_SetListModeRouteSwitchTime_r(
    int handle, uint32_t ms_timeout, const ERfTestCmd_NsftRouteSwitchTime_ReqParam* req) {
  return Exchange(handle, __func__, VELK_ERF_TRANSACTION(ERF_TEST_CMD_NSFT_ROUTE_SWITCH_TIME))
      .PutParam(req)
      .Wait(Effective(ms_timeout));
}
