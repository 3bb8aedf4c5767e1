// The channel to the test task of the CDMA2000 radio.
#include <mutex>

#include "VelkHandle/exchange.h"
#include "VelkHandle/velk_handle.h"
#include "velk/rf_c2k.h"

namespace {

struct Receiver {
  VELK_CrfReceiveHandler handler = nullptr;
  void* parameter = nullptr;
};

class C2kChannel final : public IHandleState {
 public:
  Receiver receiver() const {
    const std::lock_guard guard(lock_);
    return receiver_;
  }
  void SetReceiver(const Receiver& receiver) {
    const std::lock_guard guard(lock_);
    receiver_ = receiver;
  }

 private:
  void Reset() override { SetReceiver({}); }

  mutable std::mutex lock_;
  Receiver receiver_;
};

constexpr char kConfirmHandler[] = "_CRF_Cnf";
constexpr ConfirmRoute kRoutes[] = {
    {.id = modem_id::FT_CRF_TEST_CNF, .handler = kConfirmHandler, .whole_peer = true}};

// An answer goes to the receiver that there is when its turn comes: what an earlier one worked with
// may be freed.
std::function<void(const Answer&)> Deliverer(const VELK_HANDLE& handle) {
  const C2kChannel& channel = handle.Get<C2kChannel>();
  if (channel.receiver().handler == nullptr) return nullptr;
  return [&channel, &trace = handle.trace()](const Answer& answer) {
    const Confirm& confirm = answer.confirm();
    if (confirm.peer.empty()) {
      trace.Error().Print("%s(token=%d): FT_CRF_TEST_CNF(%u): no find c2k dara.", kConfirmHandler,
                          confirm.token, confirm.key.id);
      return;
    }
    const Receiver receiver = channel.receiver();
    if (receiver.handler == nullptr) return;
    const std::string_view block = answer.payload();
    receiver.handler(reinterpret_cast<const unsigned char*>(block.data()), block.size(),
                     receiver.parameter);
  };
}

VELK_RESULT Send(Exchange& exchange, const VELK_HANDLE* handle, std::string_view block) {
  if (block.empty()) {
    exchange.trace().Error().Print("%s(): SendPrimitive(peer_len=0) fail!", exchange.function());
    return VELK_COMMUNICATION_ERROR;
  }
  return exchange.PutPeerBytes(block).Post(Deliverer(*handle), nullptr);
}

}  // namespace

extern const Family kC2kRf{.name = "CDMA2000 channel",
                           .modem = kRoutes,
                           .make_state = [](VELK_HANDLE&) -> std::unique_ptr<IHandleState> {
                             return std::make_unique<C2kChannel>();
                           }};

VELK_RESULT VELK_Crf_RegisterReceiveHandler_r(int handle, VELK_CrfReceiveHandler handler,
                                              void* parameter) {
  const CVELKFunLogSentry call(handle, __func__);
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  const HandleTrace& trace = call.handle()->trace();
  if (handler == nullptr) {
    trace.Error().Print("%s(): invalid NULL cb !", __func__);
    return VELK_INVALID_ARGUMENTS;
  }
  call.handle()->Get<C2kChannel>().SetReceiver({handler, parameter});
  trace.Info().Print("%s(): Set c2k cb Done !", __func__);
  return VELK_SUCCESS;
}

VELK_RESULT VELK_Crf_SendData_r(int handle, const char* data, unsigned length) {
  const CVELKFunLogSentry call(handle, __func__);
  Exchange exchange(call, {modem_id::FT_CRF_TEST_REQ, modem_id::FT_CRF_TEST_CNF});
  return exchange.Need(data).Then([&] { return Send(exchange, call.handle(), {data, length}); });
}
