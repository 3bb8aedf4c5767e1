#include "ModemVELK/RF/GSM/gsm.h"

std::function<void(const Answer&)> CallBack(VELK_RfOkCallback callback, void* user) {
  if (callback == nullptr) return nullptr;
  return [=](const Answer& answer) {
    std::uint8_t ok;
    answer.Get("param.ok", &ok);
    callback(ok, answer.confirm().token, user);
  };
}

VELK_RESULT GsmVerdict(const Exchange& exchange, bool ok, VELK_RESULT otherwise) {
  if (ok) return VELK_SUCCESS;
  const HandleTrace& trace = exchange.trace();
  (otherwise == VELK_RF_NOT_FINISHED ? trace.Warning() : trace.Error())
      .Print("%s(token=%d): %s", exchange.function(), exchange.answer().confirm().token,
             kGsmRefused);
  return otherwise;
}

VELK_RESULT ExpectGsmOk(Exchange& exchange) { return exchange.ExpectSet("param.ok", kGsmRefused); }

VELK_RESULT ExpectGsmZero(const Exchange& exchange, std::string_view path) {
  std::int64_t status;
  return GsmVerdict(exchange, exchange.answer().Get(path, &status) && status == 0);
}

VELK_RESULT ExpectNvramAccess(const Exchange& exchange) {
  return ExpectGsmZero(exchange, "param.nvramAccessResult");
}

VELK_RESULT GetGsmValue(const Exchange& exchange, std::string_view path, const Destination& value) {
  return GsmVerdict(exchange, exchange.answer().Get(path, value));
}

VELK_RESULT GetPeerAndVerdict(Exchange& exchange, const char* struct_name,
                              const Destination& record, std::string_view ok_path) {
  record.Clear();
  // A refusal without data is no damaged answer.
  if (exchange.answer().payload().empty()) exchange.ExpectSet(ok_path, kGsmRefused);
  return exchange.GetPeer(struct_name, record).ExpectSet(ok_path, kGsmRefused);
}

void ClearResult(const Exchange&, const Destination& record) { record.Clear(); }

VELK_RESULT VELK_RF_InternalGeneralFunction_r(const CVELKFunLogSentry& call, unsigned ms_timeout,
                                              std::uint32_t code, std::string_view path,
                                              const Source& source) {
  return Exchange(call, GsmCommand(code))
      .Put(path, source)
      .Wait(Effective(ms_timeout))
      .Then(ExpectGsmOk);
}

VELK_RESULT VELK_RF_InternalGeneralFunction_r(const CVELKFunLogSentry& call, unsigned ms_timeout,
                                              std::uint32_t code) {
  return Exchange(call, GsmCommand(code)).Wait(Effective(ms_timeout)).Then(ExpectGsmOk);
}
