// The routes through the front end of the LTE radio.
#include "ModemVELK/RF/LTE/erf.h"
#include "ModemVELK/RF/tx_routes.h"
#include "messages/modem/rf_lte.h"

namespace {

// Reads the status on its own, then the rest of the structure without get_status, and stores the
// status last. Leaving the member out of GetPeer is what makes the final step necessary: without
// it the caller would not get the status.
template <class Result>
VELK_RESULT ReadRouteInfo(Exchange& exchange, const char* struct_name, Result* result) {
  // Held locally until the structure has been read, so get_status is written only in the closing
  // step.
  std::uint8_t status;
  return exchange.Then(ReadRouteStatus, &status)
      .GetPeer(struct_name, result, {LeftOut("get_status")})
      .Then([&] { result->get_status = status; });
}

// The pairs stand in the message itself, behind their count.
template <class Result>
VELK_RESULT VELK_ERf_DoGetTxRouteByRx_V7(const CVELKFunLogSentry& call, ErfOperation code,
                                         std::uint32_t ms_timeout, Result* cnf) {
  // Must be read before the pairs, as it tells how many of them follow.
  std::uint16_t count;
  return Exchange(call, VELK_ERF_TRANSACTION(code))
      .Need(cnf)
      .Then(WaitOrCommunicationError, ms_timeout)
      .GetParam(&count)
      .Then([&](Exchange& exchange) {
        // The pairs begin right after the count, so its two bytes are cut off the front of the
        // parameter. For a count of 3, bytes 0 and 1 hold the 3 and the first pair starts at byte
        // 2. The cut is made inside the step because there is no answer to cut before the wait.
        return ComposeTxRouteByRx(exchange, "VELK_ERf_ComposeTxRouteByRx_V7",
                                  exchange.answer().param().substr(sizeof count), count,
                                  cnf->rx_routes, &cnf->rx_route_num);
      });
}

// The message tells the number and offset of two lists, which lie in the data after it. They are
// gathered in a local structure and copied to cnf at the end, so a caller never sees one list
// without the other. Entries beyond the counts are zero.
VELK_RESULT ReadPartialBands(Exchange& exchange, ERfTestResultPartialBandInfo* cnf) {
  modem::ERfPartialBandPlaces told;
  ERfTestResultPartialBandInfo bands{};
  return exchange.GetParam(&told)
      .GetData([&](AnswerData& data) {
        // The count is stored and used in one expression, so Slice gets the value as bands holds
        // it, the same one that later bounds the trace.
        data.Slice(told.rx_info_memory_offset, bands.rx_info_num = told.rx_info_num, bands.rx_info);
        data.Slice(told.tx_info_memory_offset, bands.tx_info_num = told.tx_info_num, bands.tx_info);
      })
      .Then([&] {
        *cnf = bands;
        // The spans cover just the entries that were told, not the full arrays.
        exchange.TraceStructure(std::span(bands.rx_info, bands.rx_info_num))
            .TraceStructure(std::span(bands.tx_info, bands.tx_info_num));
      });
}

}  // namespace

// The outcome comes from the status that ReadRouteInfo reads, so there is no separate return code
// step.
VELK_RESULT VELK_ERf_GetTxRxRouteInfo_r(int handle, uint32_t ms_timeout,
                                        const ERfTestCmdGetTxRxRouteInfo* cmd,
                                        ERfTestResultGetTxRxRouteInfoCnfPdu* result) {
  return Exchange(handle, __func__,
                  ErfCommand(ERF_TEST_CMD_GET_TXRX_ROUTE_INFO,
                             "VELK_ERFCMD_CNF::GetTxRxRouteInfoConfirmMessageHandler"))
      .Need(result)
      .Put("param.getTxRxRouteInfo", cmd)
      .Wait(Effective(ms_timeout))
      .Then(ReadRouteInfo<ERfTestResultGetTxRxRouteInfoCnfPdu>,
            "ERfTestResultGetTxRxRouteInfoCnfPdu", result);
}

// The structure's name is given as text beside its type, and both must be changed together, as in
// the older call above.
VELK_RESULT VELK_ERf_GetTxRxRouteInfoV5_r(int handle, uint32_t ms_timeout,
                                          const ERfTestCmd_GetTxRxRouteInfoV5_ReqParam* req,
                                          ERfTestCmd_GetTxRxRouteInfoV5_CnfPdu* cnf) {
  return Exchange(handle, __func__,
                  ErfCommand(ERF_TEST_CMD_GET_TXRX_ROUTE_INFO_V5,
                             "VELK_ERFCMD_CNF::GetTxRxRouteInfoV5ConfirmMessageHandler"))
      .Need(cnf)
      .Put("param.getTxRxRouteInfoV5", req)
      .Wait(Effective(ms_timeout))
      .Then(ReadRouteInfo<ERfTestCmd_GetTxRxRouteInfoV5_CnfPdu>,
            "ERfTestCmd_GetTxRxRouteInfoV5_CnfPdu", cnf);
}

// The result's type is deduced from cnf, so the operation is the only thing that must be matched
// to it by hand.
VELK_RESULT VELK_ERf_GetTxRouteByRx_V7_r(int handle, uint32_t ms_timeout,
                                         ERfTestCmd_GetTxRouteByRxCnfV7* cnf) {
  return VELK_ERf_DoGetTxRouteByRx_V7({handle, __func__}, ERF_TEST_CMD_GET_TX_ROUTE_INFO,
                                      ms_timeout, cnf);
}

// The extended form has its own operation and a result type of its own, but its answer is read in
// the same way, count first.
VELK_RESULT VELK_ERf_GetTxRouteByRxEx_V7_r(int handle, uint32_t ms_timeout,
                                           ERfTestCmd_GetTxRouteByRxCnfExV7* cnf) {
  return VELK_ERf_DoGetTxRouteByRx_V7({handle, __func__}, ERF_TEST_CMD_GET_TX_ROUTE_INFO_EX,
                                      ms_timeout, cnf);
}

// The test on cnf stands after Wait and not ahead of the request, so it guards the reading step,
// which writes through the pointer. It must stay in front of ReadPartialBands.
VELK_RESULT VELK_ERf_GetPartialBandInfo_r(int handle, uint32_t ms_timeout,
                                          ERfTestResultPartialBandInfo* cnf) {
  return Exchange(handle, __func__, VELK_ERF_TRANSACTION(ERF_TEST_CMD_NSFT_PARTIAL_BAND_INFO))
      .Wait(Effective(ms_timeout))
      .FailAs(VELK_FAILED)
      .Require(cnf != nullptr, "cnf is NULL")
      .Then(ReadPartialBands, cnf);
}

// kInMessage marks the result as part of the message, unlike the partial bands above, whose lists
// lie in the data after it.
VELK_RESULT VELK_ERf_GetHpueRouteInfo_r(int handle, uint32_t ms_timeout,
                                        ERfTestResultHpueRouteInfo* result) {
  return VELK_ERf_SendGenericCommand({handle, __func__}, ms_timeout,
                                     ERF_TEST_CMD_GET_HPUE_ROUTE_INFO, ErfResult::kInMessage,
                                     result);
}
