// The engineering modes, three of which go on after the call.
#include <string>

#include "ApVELK/NFC/nfc.h"
#include "ApVELK/reports.h"
#include "VelkHandle/velk_handle.h"

namespace {

struct AP_NFC_ConfirmHolder final : IHandleState {
  Reports reader, p2p, polling;
};

struct Mode {
  Message message;
  const char *request, *notification;  // paths
  Reports AP_NFC_ConfirmHolder::*reports;
};

constexpr Mode kReader{NfcCommand(ap::NFC_OP_ALS_READER_MODE, "CWFNFCEMALSREADERM"),
                       "cmd.m_Nfc_als_readerm_req", "result.m_Nfc_als_readerm_ntf",
                       &AP_NFC_ConfirmHolder::reader};
constexpr Mode kP2p{NfcCommand(ap::NFC_OP_ALS_P2P_MODE, "CWFNFCEMALSP2PM"), "cmd.m_Nfc_als_p2p_req",
                    "result.m_nNfc_als_p2p_ntf", &AP_NFC_ConfirmHolder::p2p};
constexpr Mode kPolling{NfcCommand(ap::NFC_OP_POLLING_MODE, "CWFNFCPOLLINGLOOPM"),
                        "cmd.m_Nfc_polling_req", "result.m_Nfc_polling_func_ntf",
                        &AP_NFC_ConfirmHolder::polling};

const char* DetectedArm(const NFC_PollingNtf& detection) {
  switch (detection.detecttype) {
    case NFC_DETECT_READER:
      return "reader";
    case NFC_DETECT_P2P:
      return "p2p";
    case NFC_DETECT_CARD:
      return "card";
  }
  return "";
}

template <class Notification>
Exchange::Callback Notify(const HandleTrace& trace, const char* path,
                          void (*callback)(const Notification*)) {
  return [=](const Answer& report) {
    if (!IsGoodReport(trace, report) || callback == nullptr) return;
    Notification notification;
    if (!report.Get(path, &notification, false, {ArmBy("ntf", DetectedArm)})) {
      return TraceUnreadableReport(trace, report);
    }
    callback(&notification);
  };
}

// The first answer is the confirm. A stop is a request to which nobody listens. A refusal, or
// another action, leaves the mode as it was.
template <class Notification, class Request>
VELK_RESULT SwitchMode(int handle, const char* function, const Mode& mode, unsigned ms_timeout,
                       const Request* req, const NFC_ResultCnf* cnf,
                       void (*callback)(const Notification*),
                       std::optional<NFC_MODE_ACTION> told_action = {}) {
  Exchange exchange(handle, function, mode.message);
  return exchange.Need(req, cnf).Put(mode.request, req).Then([&]() -> VELK_RESULT {
    const Timeout timeout = AtLeastMinimum(ms_timeout);
    const NFC_MODE_ACTION action = told_action.value_or(req->action);
    if (action != NFC_MODE_START && action != NFC_MODE_STOP) return exchange.Wait(timeout);
    if (action == NFC_MODE_STOP) callback = nullptr;
    Reports& reports = exchange.call().handle()->Get<AP_NFC_ConfirmHolder>().*mode.reports;
    return reports.Ask(exchange, timeout,
                       {[](const Answer&) { return VELK_SUCCESS; },
                        Notify(exchange.trace(), mode.notification, callback)});
  });
}

void PutNdef(Exchange& exchange, const NFC_ReaderOptReq* req) {
  const std::string request = "cmd.m_Nfc_als_readerm_opt_req.";
  exchange.Put(request + "action", req->action)
      .Put(request + "ndef_write.ndef_type", req->ndef_type);
  const bool is_url = req->ndef_type == NFC_NDEF_URL;
  if (req->action == 0 || (!is_url && req->ndef_type != NFC_NDEF_PAYLOAD)) return;
  if (exchange.Require(req->length <= sizeof req->data, "the NDEF message is too long")) return;
  const std::string data = request + "ndef_write.ndef_data.";
  exchange.Put(data + (is_url ? "URL_Data.URLLength" : "TX_Data.DataLength"), req->length)
      .Put(data + (is_url ? "URL_Data.URLData" : "TX_Data.data"),
           std::span(req->data, req->length));
}

constexpr ConfirmRoute kRoutes[] = {{ap_id::FT_NFC_CNF, "NFC_Cnf", "type"}};

}  // namespace

extern const Family kApNfc{
    .name = "NFC", .ap = kRoutes, .make_state = [](VELK_HANDLE&) -> std::unique_ptr<IHandleState> {
      return std::make_unique<AP_NFC_ConfirmHolder>();
    }};

VELK_RESULT SP_VELK_NFC_Em_Als_Reader_Mode_r(int handle, unsigned ms_timeout,
                                             const NFC_ReaderModeReq* req, NFC_ResultCnf* cnf,
                                             NFC_ReaderCallback callback, NFC_MODE_ACTION action) {
  return SwitchMode(handle, __func__, kReader, ms_timeout, req, cnf, callback, action);
}

VELK_RESULT SP_VELK_NFC_Em_Als_P2P_Mode_r(int handle, unsigned ms_timeout,
                                          const NFC_P2pModeReq* req, NFC_ResultCnf* cnf,
                                          NFC_P2pCallback callback) {
  return SwitchMode(handle, __func__, kP2p, ms_timeout, req, cnf, callback);
}

VELK_RESULT SP_VELK_NFC_PollingLoopMode_r(int handle, unsigned ms_timeout,
                                          const NFC_PollingReq* req, NFC_ResultCnf* cnf,
                                          NFC_PollingCallback callback) {
  return SwitchMode(handle, __func__, kPolling, ms_timeout, req, cnf, callback);
}

VELK_RESULT SP_VELK_NFC_Em_Als_Reader_Mode_OPT_r(int handle, unsigned ms_timeout,
                                                 const NFC_ReaderOptReq* req,
                                                 NFC_ReaderOptCnf* cnf) {
  constexpr const char* kResult = "result.m_Nfc_als_readerm_opt_cnf";
  return Exchange(handle, __func__,
                  NfcCommand(ap::NFC_OP_ALS_READER_MODE_OPT, "CWFNFCEMALSREADERMOPT"))
      .Need(req, cnf)
      .Then(PutNdef, req)
      .Wait(AtLeastMinimum(ms_timeout))
      .Then([&](Exchange& exchange) {
        if (req->action == 0) {
          exchange.Then(GetResult(kResult, cnf));
        } else {
          exchange.Then(GetResult(kResult, cnf, {LeftOut("ndef_read")}));
        }
      });
}

VELK_RESULT SP_VELK_NFC_CardMode_r(int handle, unsigned ms_timeout, const NFC_CardModeReq* req,
                                   NFC_ResultCnf* cnf) {
  return Exchange(handle, __func__, NfcCommand(ap::NFC_OP_ALS_CARD_MODE, "CWFNFCEMALSCARDM"))
      .Need(req, cnf)
      .Put("cmd.m_Nfc_als_cardm_req", req)
      .Wait(AtLeastMinimum(ms_timeout))
      .Then(GetResult("result.m_Nfc_als_cardm_cnf", cnf));
}

VELK_RESULT SP_VELK_NFC_CardMode_SetSE_r(int handle, unsigned ms_timeout, NFC_SeListCnf* cnf) {
  return Exchange(handle, __func__, NfcCommand(ap::NFC_OP_GET_SELIST, "CWFNFCEMALSCARDMSETSE"))
      .Need(cnf)
      .Wait(AtLeastMinimum(ms_timeout))
      .Then(GetResult("result.m_Nfc_als_se_get_list", cnf));
}
