// RDS as it is received: events and statistics.
#include <bit>

#include "ApVELK/FM/fm.h"
#include "ApVELK/callback_exports.h"

namespace {

constexpr char kEvent[] = "FM_RDS_CNF_T";
constexpr std::uint32_t kStatusEvent = 1, kLastInfoEvent = 2048;

template <class Record>
bool Tell(const Answer& answer, const char* path, std::uint32_t type,
          void (*callback)(const Record*, std::int16_t, void*)) {
  Record record;
  if (!answer.GetPeer(kEvent, path, &record)) return false;
  if (callback != nullptr) callback(&record, answer.confirm().token, &type);
  return true;
}

// False when the answer has an event that can't be read.
bool g_cb_callback_velk_FM_general(const Answer& answer, const RdsCallbacks& to) {
  if (answer.payload().empty()) return true;
  std::uint32_t type;
  if (!answer.GetPeer(kEvent, "eventtype", &type)) return false;
  if (type == kStatusEvent) {
    return Tell(answer, "m_rRDS.m_rRDSStatus", type, to.m_RDSStatusUpdateCallback);
  }
  if (!std::has_single_bit(type) || type > kLastInfoEvent) return true;
  return Tell(answer, "m_rRDS.m_rRDSInfo", type, to.m_RDSInfoUpdateCallback);
}

VELK_RESULT ListenToEvents(Exchange& exchange, unsigned ms_timeout) {
  auto& state = exchange.call().handle()->Get<AP_FM_ConfirmHolder>();
  const auto deliver = [&state, trace = exchange.trace()](const Answer& answer) {
    if (g_cb_callback_velk_FM_general(answer, state.callbacks.Get())) return VELK_SUCCESS;
    TraceUnreadableReport(trace, answer);
    return VELK_FAILED;
  };
  const auto during_call = [&](const Answer& answer) {
    return CheckFmStatus(exchange) == VELK_SUCCESS ? deliver(answer) : VELK_FAILED;
  };
  const auto after_call = [deliver, trace = exchange.trace()](const Answer& answer) {
    if (IsGoodReport(trace, answer)) deliver(answer);
  };
  return state.reports.Ask(exchange, Exactly(ms_timeout),
                           {during_call, after_call, /*outlasts_timeout=*/true});
}

// The answer tells nothing: what was asked for comes as an event.
VELK_RESULT AskFor(int handle, const char* function, ap::ApFmRadioOperation operation,
                   unsigned ms_timeout, const void* cnf) {
  return Exchange(handle, function, FmCommand(operation))
      .Need(cnf)
      .Wait(Exactly(ms_timeout))
      .Then([] { return VELK_NOT_IMPLEMENTED; });
}

VELK_RESULT AskFor(int handle, const char* function, ap::ApFmRadioOperation operation,
                   unsigned ms_timeout, const void* cnf, std::uint32_t* item,
                   std::uint32_t number) {
  if (item != nullptr) *item = number;
  return AskFor(handle, function, operation, ms_timeout, item != nullptr ? cnf : nullptr);
}

VELK_RESULT CheckLength(Exchange& exchange, std::size_t shortest, std::size_t longest) {
  const std::size_t length = exchange.answer().payload().size();
  if (length >= shortest && length <= longest) return VELK_SUCCESS;
  exchange.trace().Error().Print("The length of data received error: 0x%zx(exp: 0x%zx)", length,
                                 longest);
  return VELK_FAILED;
}

}  // namespace

VELK_RESULT SP_VELK_FM_SetRDS_r(int handle, unsigned ms_timeout, const FM_SetRDS* req) {
  return Exchange(handle, __func__,
                  ApMessage(ap_id::AP_FT_FM_REQ, ap_id::AP_FT_FM_CNF, ap::AP_FT_FM_OP_SET_RDS))
      .Put("cmd.m_rSetRDS", req)
      .Then(ListenToEvents, ms_timeout);
}

VELK_RESULT SP_VELK_FM_RegisterRDSInfoUpdateCallback_r(int handle, FM_RDSInfoCallback callback) {
  return RegisterCallback<AP_FM_ConfirmHolder>(handle, __func__,
                                               &RdsCallbacks::m_RDSInfoUpdateCallback, callback);
}

VELK_RESULT SP_VELK_FM_RegisterRDSStatusUpdateCallback_r(int handle,
                                                         FM_RDSStatusCallback callback) {
  return RegisterCallback<AP_FM_ConfirmHolder>(handle, __func__,
                                               &RdsCallbacks::m_RDSStatusUpdateCallback, callback);
}

VELK_RESULT SP_VELK_FM_RemoveRDSInfoUpdateCallback_r(int handle) {
  return RemoveCallback<AP_FM_ConfirmHolder>(
      handle, __func__, &RdsCallbacks::m_RDSInfoUpdateCallback, "m_RDSInfoUpdateCallback");
}

VELK_RESULT SP_VELK_FM_RemoveRDSStatusUpdateCallback_r(int handle) {
  return RemoveCallback<AP_FM_ConfirmHolder>(
      handle, __func__, &RdsCallbacks::m_RDSStatusUpdateCallback, "m_RDSStatusUpdateCallback");
}

VELK_RESULT SP_VELK_FM_GetPI_r(int handle, unsigned ms_timeout, uint32_t* item, void* cnf) {
  return AskFor(handle, __func__, ap::AP_FT_FM_OP_GET_PI, ms_timeout, cnf, item, 1);
}

VELK_RESULT SP_VELK_FM_GetPTY_r(int handle, unsigned ms_timeout, uint32_t* item, void* cnf) {
  return AskFor(handle, __func__, ap::AP_FT_FM_OP_GET_PTY, ms_timeout, cnf, item, 2);
}

VELK_RESULT SP_VELK_FM_GetPS_r(int handle, unsigned ms_timeout, uint32_t* item, void* cnf) {
  return AskFor(handle, __func__, ap::AP_FT_FM_OP_GET_PS, ms_timeout, cnf, item, 3);
}

VELK_RESULT SP_VELK_FM_GetAF_r(int handle, unsigned ms_timeout, uint32_t* item, void* cnf) {
  return AskFor(handle, __func__, ap::AP_FT_FM_OP_GET_AF, ms_timeout, cnf, item, 8);
}

VELK_RESULT SP_VELK_FM_GetRT_r(int handle, unsigned ms_timeout, uint32_t* item, void* cnf) {
  return AskFor(handle, __func__, ap::AP_FT_FM_OP_GET_RT, ms_timeout, cnf, item, 6);
}

VELK_RESULT SP_VELK_FM_GetTP_r(int handle, unsigned ms_timeout, void* cnf) {
  return AskFor(handle, __func__, ap::AP_FT_FM_OP_GET_TP, ms_timeout, cnf);
}

VELK_RESULT SP_VELK_FM_GetTA_r(int handle, unsigned ms_timeout, void* cnf) {
  return AskFor(handle, __func__, ap::AP_FT_FM_OP_GET_TA, ms_timeout, cnf);
}

VELK_RESULT SP_VELK_FM_GetMS_r(int handle, unsigned ms_timeout, void* cnf) {
  return AskFor(handle, __func__, ap::AP_FT_FM_OP_GET_MS, ms_timeout, cnf);
}

VELK_RESULT SP_VELK_FM_GetGoodBlockCounter_r(int handle, unsigned ms_timeout,
                                             FM_RDSGoodBlockCounter* cnf) {
  return FmQuery(handle, __func__, ap::AP_FT_FM_OP_GET_GOOD_BLOCK_COUNTER, ms_timeout,
                 "result.m_rRDSGoodBlockCounter", cnf);
}

VELK_RESULT SP_VELK_FM_GetBadBlockCounter_r(int handle, unsigned ms_timeout,
                                            FM_RDSBadBlockCounter* cnf) {
  return FmQuery(handle, __func__, ap::AP_FT_FM_OP_GET_BAD_BLOCK_COUNTER, ms_timeout,
                 "result.m_rRDSBadBlockCounter", cnf);
}

VELK_RESULT SP_VELK_FM_ResetBlockCounter_r(int handle, unsigned ms_timeout) {
  return FmOrder(handle, __func__, ap::AP_FT_FM_OP_RESET_BLOCK_COUNTER, ms_timeout);
}

VELK_RESULT SP_VELK_FM_ResetGroupCounter_r(int handle, unsigned ms_timeout) {
  return FmOrder(handle, __func__, ap::AP_FT_FM_OP_RESET_GROUP_COUNTER, ms_timeout);
}

VELK_RESULT SP_VELK_FM_GetRDSGroupCounter_r(int handle, unsigned ms_timeout,
                                            FM_RDSGroupCounter* cnf) {
  return Exchange(handle, __func__,
                  FmCommand(ap::AP_FT_FM_OP_GET_GROUP_COUNTER, "CWFFMGetRDSGroupCounter"))
      .Need(cnf)
      .Wait(AtLeastMinimum(ms_timeout))
      .Then(CheckLength, sizeof *cnf, sizeof *cnf)
      .GetPeerBytes(cnf)
      .Then([&](Exchange& exchange) {
        exchange.trace().Info().Print("RDS group counter total: %u", cnf->total);
      });
}

VELK_RESULT SP_VELK_FM_GetRDSBlerRatio_r(int handle, unsigned ms_timeout, uint16_t* ratio) {
  return Exchange(handle, __func__, FmCommand(ap::AP_FT_FM_OP_GET_RDS_BLER, "CWFFMGetRDSBlerRatio"))
      .Need(ratio)
      .Wait(AtLeastMinimum(ms_timeout))
      .Then(CheckLength, sizeof *ratio, sizeof *ratio)
      .GetPeerBytes(ratio)
      .Then(
          [&](Exchange& exchange) { exchange.trace().Info().Print("RDS bler ratio: %u", *ratio); });
}

VELK_RESULT SP_VELK_FM_GetRDSLogData_r(int handle, unsigned ms_timeout, FM_RDSLogData* cnf) {
  Exchange exchange(handle, __func__, FmCommand(ap::AP_FT_FM_OP_GET_RDS_LOG, "CWFFMGetRDSLogData"));
  exchange.Need(cnf).Wait(AtLeastMinimum(ms_timeout)).Then(CheckLength, 0, sizeof cnf->data);
  if (exchange == VELK_FAILED) cnf->length = 0;
  return exchange.Then([&] {
    const std::string_view log = exchange.answer().payload();
    cnf->length =
        static_cast<std::uint32_t>(log.copy(reinterpret_cast<char*>(cnf->data), log.size()));
    exchange.trace().Info().Print("The length of RDS log data: 0x%x", cnf->length);
  });
}
