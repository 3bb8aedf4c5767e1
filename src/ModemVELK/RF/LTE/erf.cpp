#include "ModemVELK/RF/LTE/erf.h"

namespace {

// Sends the bare code, and lets `read` take the answer. It doesn't tell failures apart.
template <class Read>
VELK_RESULT VELK_ERf_SendCommandInternal(const CVELKFunLogSentry& call, std::uint32_t ms_timeout,
                                         std::uint32_t code, Read read) {
  return Exchange(call, VELK_ERF_TRANSACTION(code))
      .Wait(Effective(ms_timeout))
      .Then(read)
      .FailAs(VELK_FAILED);
}

// For a target that lays the result out in its own way.
VELK_RESULT GetByNames(Exchange& exchange, ErfResult place, const RawDestination& result) {
  const std::string name(result.name);
  const records::Record* const members = records::FindRecord(name);
  const auto read = [&](AnswerData& data) {
    data.Holds(0, 1, 1);
    data.PadTo(data.SizeOf(name.c_str()));
    data.Get(name.c_str(), Destination(*members, result.room.data()));
  };
  if (members == nullptr) return VELK_FAILED;
  place == ErfResult::kInMessage ? exchange.GetParamData(read) : exchange.GetData(read);
  return exchange.TraceStructure(std::string_view(result.room.data(), result.room.size()), {name});
}

}  // namespace

namespace VELK_ERFCMD_CNF {

VELK_RESULT ReturnCodeConfirmMessageHandler(const Exchange& exchange) {
  std::uint32_t result = UINT32_MAX;
  exchange.answer().Update("param.result", &result);
  if (result == 1) return VELK_SUCCESS;
  exchange.trace().Error().Print(
      "VELK_ERFCMD_CNF::%s() ERF command response retcode is not OK. (%d)", __func__,
      static_cast<int>(result));
  return VELK_FAILED;
}

VELK_RESULT GeneralResultConfirmMessageHandler(const Exchange& exchange, std::uint32_t* l1_status) {
  const VELK_RESULT result = ReturnCodeConfirmMessageHandler(exchange);
  std::uint8_t status;  // older targets tell none
  exchange.answer().Get("param.generalResult.l1cStatus", &status);
  if (l1_status != nullptr) *l1_status = status;
  return status == 0 ? result : VELK_FAILED;
}

VELK_RESULT GetPuschTxMessageHandler(const Exchange& exchange, std::uint32_t* l1_status) {
  std::uint32_t status;
  const VELK_RESULT result = GeneralResultConfirmMessageHandler(exchange, &status);
  if (result != VELK_SUCCESS && status == 0) {
    exchange.trace().Warning().Print(
        "VELK_ERFCMD_CNF::%s() PUSCH TX result = 0, L1cStatus = 0, please upgrade sw version!",
        __func__);
  }
  if (l1_status != nullptr) *l1_status = status;
  return result;
}

}  // namespace VELK_ERFCMD_CNF

VELK_RESULT WaitOrCommunicationError(Exchange& exchange, std::uint32_t ms_timeout) {
  return exchange.Wait(Effective(ms_timeout)).FailAs(VELK_COMMUNICATION_ERROR);
}

VELK_RESULT ReadRouteStatus(const Exchange& exchange, std::uint8_t* get_status) {
  std::int32_t result;
  exchange.answer().Get("param.getTxRxRouteInfoParam.result", &result);
  const bool is_good =
      result != 0 && exchange.answer().Update("param.getTxRxRouteInfoParam.get_status", get_status);
  return is_good ? VELK_SUCCESS : VELK_FAILED;
}

VELK_RESULT VELK_ERf_SendGenericCommand(const CVELKFunLogSentry& call, std::uint32_t ms_timeout,
                                        std::uint32_t code) {
  return VELK_ERf_SendCommandInternal(call, ms_timeout, code,
                                      VELK_ERFCMD_CNF::ReturnCodeConfirmMessageHandler);
}

VELK_RESULT VELK_ERf_SendGenericCommand(const CVELKFunLogSentry& call, std::uint32_t ms_timeout,
                                        std::uint32_t code, ErfResult place,
                                        const RawDestination& result, std::string_view type_name) {
  const auto read = [&](Exchange& exchange) -> VELK_RESULT {
    if (result.is_null) return VELK_SUCCESS;
    if (!exchange.KeepsOurLayout(result)) return GetByNames(exchange, place, result);
    return place == ErfResult::kInMessage ? exchange.GetParam(Padded(result), {type_name})
                                          : exchange.GetPeerBytes(Padded(result), {type_name});
  };
  return VELK_ERf_SendCommandInternal(call, ms_timeout, code, read);
}
