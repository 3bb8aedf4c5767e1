// Test transmissions of the GSM radio.
#include <algorithm>
#include <span>

#include "ModemVELK/RF/GSM/enumerators.h"
#include "ModemVELK/RF/GSM/gsm.h"
#include "velk/gsm/transmission.h"

namespace {

VELK_RESULT PutBurst(Exchange& exchange, const RfNbtx_Req* req) {
  RfNbtx_Req sent = *req;
  return exchange.Then(TranslateBurstPattern, &sent.burstTypeNB, NB_TX_RANDOM_WITH_TSC)
      .Put("param.nbTx", sent)
      .Put("param.nbTx.bitmask", std::int8_t{1});
}

VELK_RESULT PutSlots(Exchange& exchange, const RfMultiSlotTX_Req* req) {
  RfMultiSlotTX_Req sent = *req;
  for (CodingScheme& scheme : sent.cs) {
    if (scheme < CodingSchemeCS1 || scheme > CodingSchemePRACh11) {
      exchange.trace().Error().Print(
          "VELK_Rf_MultiSlot_TX_r(): CodingScheme req->cs[%td]=%d doesn't support by this "
          "function!",
          &scheme - sent.cs, scheme);
      return VELK_INVALID_ARGUMENTS;
    }
    exchange.Then(TranslateCodingScheme, &scheme);
  }
  return exchange.Put("param.msTx", sent);
}

VELK_RESULT PutSlotsEx(Exchange& exchange, const Rf_MultiSlotTXEx_Req* req) {
  Rf_MultiSlotTXEx_Req sent = *req;
  for (CodingScheme& scheme : sent.cs) exchange.Then(TranslateCodingScheme, &scheme);
  return exchange.Then(TranslateBurstPattern, &sent.pattern, NB_TX_FIXED_OE_PATTERN_WITH_TSC)
      .Put("param.msTxEx", sent);
}

VELK_RESULT PutGainBurst(Exchange& exchange, const RfGainRfTx_Req* req) {
  RfGainRfTx_Req sent = *req;
  sent.cs = GetCodingSchemeEnumValue(exchange, req->cs);
  sent.pattern = GetApcTxPatternEnumValue(exchange, req->pattern);
  return exchange.Put("param.gainRfTx", sent);
}

VELK_RESULT PutContinuous(Exchange& exchange, const RfCnTx_Req* req) {
  RfCnTx_Req sent = *req;
  return exchange.Then(TranslateContinuousPattern, &sent.pattern, CONT_TX_PSEUDO_RANDOM)
      .Put("param.contTx", sent);
}

template <class Request>
VELK_RESULT PutContinuousEx(Exchange& exchange, std::string_view path, const Request* req) {
  Request sent = *req;
  return exchange.Then(TranslateContinuousPattern, &sent.pattern, CONT_TX_PATTERN_WITHOUT_TSC)
      .Put(path, sent);
}

// The byte only fills the request: a target without it shall stop all the same.
VELK_RESULT PutStop(Exchange& exchange) {
  return exchange.Put("param.dummy", std::int8_t{1}, {MayBeMissing()});
}

// Newer targets have more powers than fit into the message, and tell them after it.
VELK_RESULT GetPowerList(const Exchange& exchange, std::span<std::int16_t> powers) {
  constexpr std::size_t kInMessage = 20, kAfterMessage = 64;
  std::int16_t told[kAfterMessage] = {};
  const Answer& answer = exchange.answer();
  const std::size_t count = std::min(answer.payload().size() / sizeof told[0], kAfterMessage);
  answer.payload().copy(reinterpret_cast<char*>(told), count * sizeof told[0]);
  const bool is_told =
      count != 0 || answer.Get("param.m_sBBPowerArrary", std::span(told, kInMessage));
  std::ranges::fill(powers, 0);
  std::copy_n(told, std::min(powers.size(), kAfterMessage), powers.begin());
  return GsmVerdict(exchange, is_told);
}

}  // namespace

// --- Bursts

VELK_RESULT VELK_Rf_NB_TX_r(int handle, const RfNbtx_Req* req, VELK_RfOkCallback callback,
                            int16_t* token, void* user) {
  return Exchange(handle, __func__, GsmCommand(RF_TEST_CMD_NB_TX))
      .NeedFirst(req)
      .Then(PutBurst, req)
      .Post(CallBack(callback, user), token);
}

VELK_RESULT VELK_Rf_NB_TX_Ex_r(int handle, unsigned ms_timeout, const RfNbtx_Req* req) {
  return Exchange(handle, __func__, GsmCommand(RF_TEST_CMD_NB_TX))
      .Need(req)
      .Then(PutBurst, req)
      .Wait(Effective(ms_timeout))
      .Then(ExpectGsmOk);
}

VELK_RESULT VELK_Rf_MultiSlot_TX_r(int handle, const RfMultiSlotTX_Req* req,
                                   VELK_RfOkCallback callback, int16_t* token, void* user) {
  return Exchange(handle, __func__, GsmCommand(RF_TEST_CMD_MULTISLOT_TX))
      .NeedFirst(req)
      .Then(PutSlots, req)
      .Post(CallBack(callback, user), token);
}

VELK_RESULT VELK_Rf_MultiSlot_TX_Ex1_r(int handle, unsigned ms_timeout,
                                       const RfMultiSlotTX_Req* req) {
  return Exchange(handle, __func__, GsmCommand(RF_TEST_CMD_MULTISLOT_TX))
      .Need(req)
      .Then(PutSlots, req)
      .Wait(Effective(ms_timeout))
      .Then(ExpectGsmOk);
}

VELK_RESULT VELK_Rf_MultiSlot_TX_Ex_r(int handle, unsigned ms_timeout,
                                      const Rf_MultiSlotTXEx_Req* req) {
  return Exchange(handle, __func__, GsmCommand(RF_TEST_CMD_MULTISLOT_TX_EX))
      .NeedFirst(req)
      .Then(PutSlotsEx, req)
      .Wait(Effective(ms_timeout))
      .Then(ExpectGsmOk);
}

VELK_RESULT VELK_Rf_MultiSlot_TX_Ex_AuxADCRead_r(int handle, unsigned ms_timeout,
                                                 const RfMultiSlotTX_Req* req,
                                                 uint16_t* temperature) {
  return Exchange(handle, __func__, GsmCommand(RF_TEST_CMD_MULTISLOT_TX_WITH_AUXADC_READ))
      .Need(req, temperature)
      .Then(PutSlots, req)
      .Wait(Effective(ms_timeout))
      .Then(GetGsmValue, "param.temperature", temperature);
}

VELK_RESULT VELK_Rf_GainRf_TX_r(int handle, unsigned ms_timeout, const RfGainRfTx_Req* req) {
  return Exchange(handle, __func__, GsmCommand(RF_TEST_CMD_GAIN_RF_TX))
      .Need(req)
      .Then(PutGainBurst, req)
      .Wait(Effective(ms_timeout))
      .Then(ExpectGsmOk);
}

VELK_RESULT VELK_Rf_QueryNumOfGainRf_r(int handle, unsigned ms_timeout, uint8_t* count) {
  return Exchange(handle, __func__, GsmCommand(RF_TEST_CMD_QUERY_GAIN_RF_NUM))
      .Need(count)
      .Wait(Effective(ms_timeout))
      .Then(GetGsmValue, "param.m_ucNumOfGainRf", count);
}

VELK_RESULT VELK_Rf_QueryBBPowerList_r(int handle, unsigned ms_timeout, int16_t* powers,
                                       uint8_t count) {
  return Exchange(handle, __func__, GsmCommand(RF_TEST_CMD_GET_BB_POWER_LIST))
      .Need(powers)
      .Wait(Effective(ms_timeout))
      .Then([&](const Exchange& exchange) {
        return GetPowerList(exchange, {powers, count});
      });
}

// --- Continuous transmission

VELK_RESULT VELK_Rf_CONTINUE_TX_r(int handle, const RfCnTx_Req* req, VELK_RfOkCallback callback,
                                  int16_t* token, void* user) {
  return Exchange(handle, __func__, GsmCommand(RF_TEST_CMD_CONTINUOUS_TX))
      .NeedFirst(req)
      .Then(PutContinuous, req)
      .Post(CallBack(callback, user), token);
}

VELK_RESULT VELK_Rf_CONTINUE_TX_Ex1_r(int handle, unsigned ms_timeout, const RfCnTx_Req* req) {
  return Exchange(handle, __func__, GsmCommand(RF_TEST_CMD_CONTINUOUS_TX))
      .Need(req)
      .Then(PutContinuous, req)
      .Wait(Effective(ms_timeout))
      .Then(ExpectGsmOk);
}

VELK_RESULT VELK_Rf_CONTINUE_TX_Ex_r(int handle, unsigned ms_timeout, const RfCnTxEx_Req* req) {
  return Exchange(handle, __func__, GsmCommand(RF_TEST_CMD_CONTINUOUS_TX_EX))
      .NeedFirst(req)
      .Then(PutContinuousEx<RfCnTxEx_Req>, "param.contTxEx", req)
      .Wait(Effective(ms_timeout))
      .Then(ExpectGsmOk);
}

VELK_RESULT VELK_Rf_CONTINUE_TX_Ex2_r(int handle, unsigned ms_timeout, const RfCnTxEx2_Req* req) {
  return Exchange(handle, __func__, GsmCommand(RF_TEST_CMD_CONTINUOUS_TX_EX2))
      .NeedFirst(req)
      .Then(PutContinuousEx<RfCnTxEx2_Req>, "param.contTxEx2", req)
      .Wait(Effective(ms_timeout))
      .Then(ExpectGsmOk);
}

// --- For all tests

VELK_RESULT VELK_Rf_SelectFrequencyBand1900_r(int handle, uint8_t select,
                                              VELK_RfOkCallback callback, int16_t* token,
                                              void* user) {
  return Exchange(handle, __func__, GsmCommand(RF_TEST_CMD_BAND_SEL))
      .Put("param.selectPCS1900", select == 1)
      .Post(CallBack(callback, user), token);
}

VELK_RESULT VELK_Rf_SelectFrequencyBand1900_Ex_r(int handle, unsigned ms_timeout, uint32_t select) {
  return VELK_RF_InternalGeneralFunction_r({handle, __func__}, ms_timeout, RF_TEST_CMD_BAND_SEL,
                                           "param.selectPCS1900",
                                           static_cast<std::uint8_t>(select) == 1);
}

VELK_RESULT VELK_Rf_Stop_r(int handle, VELK_RfOkCallback callback, int16_t* token, void* user) {
  return Exchange(handle, __func__, GsmCommand(RF_TEST_CMD_STOP))
      .Then(PutStop)
      .Post(CallBack(callback, user), token);
}

VELK_RESULT VELK_Rf_Stop_Ex_r(int handle, unsigned ms_timeout) {
  return Exchange(handle, __func__, GsmCommand(RF_TEST_CMD_STOP))
      .Then(PutStop)
      .Wait(Effective(ms_timeout))
      .Then(ExpectGsmOk);
}
