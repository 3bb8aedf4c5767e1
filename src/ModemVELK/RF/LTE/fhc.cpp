// Fast hopping calibration of the LTE radio.
#include <algorithm>

#include "CommonUtility/bounded.h"
#include "ModemVELK/RF/LTE/erf.h"
#include "messages/modem/rf_lte.h"

namespace {

using VELK_ERFCMD_CNF::ReturnCodeConfirmMessageHandler;

constexpr std::size_t kCaModeBands = 10;  // that are sent, though there is room for more

VELK_RESULT ERF_FillFhcCaModeCmd(Exchange& exchange, const ERf_FHC_Cmd_CaMode* cmd) {
  const std::size_t steps =
      UpTo(cmd->txCmd.band_param[0].pwr_step_value, cmd->txCmd.pwr_step_num).size();
  return exchange.PutPeer("ERf_FHC_Cmd_CaMode", {}, cmd,
                          {First("band_param", kCaModeBands), First("pwr_step_pa_mode", steps),
                           First("pwr_step_value", steps), First("pwr_step_pa_gain", steps)});
}

template <class Route, std::size_t kRoom>
MemberRule UpToBand0(std::string_view member, const Route (&routes)[kRoom]) {
  return First(member, std::ranges::find(routes, 0, &Route::band) - routes);
}

VELK_RESULT ERF_FillFhcCaModeV2Cmd(Exchange& exchange, const ERf_FHC_V2_CaMode_Cmd* cmd) {
  return exchange.PutPeer("ERf_FHC_V2_CaMode_Cmd", {}, cmd,
                          {UpToBand0("rx_type1_route", cmd->rx_type1_route),
                           UpToBand0("rx_type2_route", cmd->rx_type2_route),
                           UpToBand0("tx_type1_route", cmd->tx_type1_route)});
}

void ERF_GetFhcCaModeV2Report(AnswerData& data, ERf_FHC_V2_CaMode_Rpt* report) {
  constexpr char kStruct[] = "ERf_FHC_V2_CaMode_Rpt";
  if (!data.Holds(0, 1, data.SizeOf(kStruct))) return;
  data.Update(kStruct, report, {LeftOut("rx_type2_rpt"), LeftOut("tx_type1_rpt")});
  if (report->rx_type2_route_num != 0)
    data.Update({kStruct, "rx_type2_rpt"}, &report->rx_type2_rpt);
  if (report->tx_type1_route_num != 0)
    data.Update({kStruct, "tx_type1_rpt"}, &report->tx_type1_rpt);
}

VELK_RESULT PutFhcV3(Exchange& exchange, const ERfTestCmd_StartFhcV3_Req_T* req) {
  modem::ERfTestCmdStartFhcCaV3 param{
      {req->control[0], req->control[1]}, req->band_info, {}, {}, {}, req->tail_word};
  return exchange
      .PutData([&](RequestData& data) {
        for (const ERfFhcBandUsage& band :
             data.Counted(req->band_info.band_usage, req->band_info.band_num)) {
          param.rx_type1.count += band.rx_type1_num;
          param.rx_type2.count += band.rx_type2_num;
          param.tx_type1.count += band.tx_type1_num;
        }
        param.rx_type1.offset = data.AppendBytes(req->rx_type1_cfg, param.rx_type1.count);
        param.rx_type2.offset = data.AppendBytes(req->rx_type2_cfg, param.rx_type2.count);
        param.tx_type1.offset = data.AppendBytes(req->tx_type1_cfg, param.tx_type1.count);
      })
      .PutParam(&param)
      .TraceStructure(UpTo(req->rx_type1_cfg, param.rx_type1.count))
      .TraceStructure(UpTo(req->rx_type2_cfg, param.rx_type2.count))
      .TraceStructure(UpTo(req->tx_type1_cfg, param.tx_type1.count));
}

VELK_RESULT ReadFhcV3(Exchange& exchange, ERfTestCmd_StartFhcV3_Cnf_T* result) {
  modem::ERfTestCmd_StartFhcV3_CnfParam told;
  if (exchange.GetParam(&told) != VELK_SUCCESS || told.status != 1) return VELK_FAILED;
  exchange.GetData([&](AnswerData& data) {
    data.Slice(told.rx_type1.offset, told.rx_type1.count, result->rx_type1_rpt);
    data.Slice(told.rx_type2.offset, told.rx_type2.count, result->rx_type2_rpt);
    data.Slice(told.tx_type1.offset, told.tx_type1.count, result->tx_type1_rpt);
  });
  if (exchange != VELK_SUCCESS) return exchange;
  result->rx_type1_route_num = told.rx_type1.count;
  result->rx_type2_route_num = told.rx_type2.count;
  result->tx_type1_route_num = told.tx_type1.count;

  const auto show = [&](const char* kind, const RawSource& reports) {
    constexpr char kBanner[] =
        "------------------------------%s report------------------------------";
    exchange.trace().Info().Print(kBanner, kind);
    exchange.TraceStructure(reports);
    exchange.trace().Info().Print(kBanner, kind);
  };
  show("RX Type1", UpTo(result->rx_type1_rpt, told.rx_type1.count));
  show("RX Type2", UpTo(result->rx_type2_rpt, told.rx_type2.count));
  show("TX Type1", UpTo(result->tx_type1_rpt, told.tx_type1.count));
  return VELK_SUCCESS;
}

}  // namespace

VELK_RESULT VELK_ERf_FHC_r(int handle, const ERf_FHC_Cmd* cmd, uint32_t ms_timeout,
                           ERf_FHC_TRx_Rpt* report) {
  return Exchange(
             handle, __func__,
             ErfCommand(ERF_TEST_CMD_START_FHC, "VELK_ERFCMD_CNF::GetFHCConfirmMessageHandler"))
      .Need(report)
      .PutPeer("ERf_FHC_Cmd", cmd)
      .Wait(Effective(ms_timeout))
      .Then(ReturnCodeConfirmMessageHandler)
      .GetPeer("ERf_FHC_TRx_Rpt", report);
}

VELK_RESULT VELK_ERf_FHC_CaMode_r(int handle, const ERf_FHC_Cmd_CaMode* cmd, uint32_t ms_timeout,
                                  ERf_FHC_CaMode_Rpt* report) {
  return Exchange(handle, __func__,
                  ErfCommand(ERF_TEST_CMD_START_FHC_CA_MODE,
                             "VELK_ERFCMD_CNF::GetFHCCaModeConfirmMessageHandler"))
      .Need(cmd, report)
      .Then(ERF_FillFhcCaModeCmd, cmd)
      .Wait(Effective(ms_timeout))
      .Then(ReturnCodeConfirmMessageHandler)
      .GetPeer("ERf_FHC_TRx_CaMode_Rpt", report);
}

VELK_RESULT VELK_ERf_FHC_CaModeV2_r(int handle, const ERf_FHC_V2_CaMode_Cmd* cmd,
                                    uint32_t ms_timeout, ERf_FHC_V2_CaMode_Rpt* report) {
  return Exchange(handle, __func__,
                  ErfStrictCommand(ERF_TEST_CMD_START_FHC_CA_MODE_V2,
                                   "VELK_ERFCMD_CNF::GetFHCCaModeV2ConfirmMessageHandler"))
      .Need(cmd, report)
      .Then(ERF_FillFhcCaModeV2Cmd, cmd)
      .Wait(Effective(ms_timeout))
      .Then(ReturnCodeConfirmMessageHandler)
      .GetData([=](AnswerData& data) { ERF_GetFhcCaModeV2Report(data, report); });
}

VELK_RESULT VELK_ERf_FHC_CaModeV3_r(int handle, const ERfTestCmd_StartFhcV3_Req_T* req,
                                    uint32_t ms_timeout, ERfTestCmd_StartFhcV3_Cnf_T* result) {
  return Exchange(handle, __func__, VELK_ERF_TRANSACTION(ERF_TEST_CMD_START_FHC_CA_MODE_V3))
      .Need(req, result)
      .Then(PutFhcV3, req)
      .Then(WaitOrCommunicationError, ms_timeout)
      .Then(ReadFhcV3, result);
}
