// The HCI channel: requests whose answers go to callbacks, also after the call.
#include "ApVELK/Bluetooth/bluetooth.h"
#include "ApVELK/Bluetooth/unexported.h"
#include "ApVELK/callback_exports.h"

namespace {

// Without a verdict: a refused request is listened to as well. Commands, and the events that answer
// them and data, carry link keys and PINs.
constexpr Message HciMessage(ap::ApBluetoothOperation operation) {
  Message message = ApMessage(ap_id::AP_FT_BT_REQ, ap_id::AP_FT_BT_CNF, operation);
  message.is_secret =
      operation == ap::AP_FT_BT_OP_HCI_SEND_COMMAND || operation == ap::AP_FT_BT_OP_HCI_SEND_DATA;
  return message;
}

// All that the trace may show of one.
void TraceCommand(const Exchange& exchange, const BT_HCI_COMMAND* command) {
  exchange.trace().Info().Print("[AP_VELK] HCI command 0x%04X, %u bytes", command->opcode,
                                command->len);
}

// The host's replies to the controller's requests for a link key or a PIN.
bool IsEndedByNoEvent(std::uint16_t opcode) { return opcode >= 0x040B && opcode <= 0x040E; }

BtCallbacks Merge(const BtCallbacks& given, BtCallbacks kept) {
  const auto take = [&](auto... member) {
    ((kept.*member = given.*member ? given.*member : kept.*member), ...);
  };
  take(&BtCallbacks::event, &BtCallbacks::packet, &BtCallbacks::tx_stat, &BtCallbacks::tx_stat_v2,
       &BtCallbacks::rx_stat, &BtCallbacks::user, &BtCallbacks::awaited_event);
  return kept;
}

Exchange::Callback Later(const HandleTrace& trace, AP_VELK_BT_CNF& state) {
  return [trace, &state](const Answer& report) {
    if (IsGoodReport(trace, report) &&
        g_cb_callback_velk_BT_general(trace, report, state.callbacks.Get(), false) ==
            BtOutcome::kUnreadable) {
      TraceUnreadableReport(trace, report);
    }
  };
}

// Without `given`, the callbacks for later reports stay as they are.
VELK_RESULT VELK_BT_Internal_r(Exchange& exchange, unsigned ms_timeout,
                               const std::optional<BtCallbacks>& given, bool has_common_end) {
  auto& state = exchange.call().handle()->Get<AP_VELK_BT_CNF>();
  // What the call has brought stays its own, whatever other calls bring meanwhile.
  BtCallbacks own = state.brought.Change(
      [&](BtCallbacks& kept) { return kept = Merge(given.value_or(BtCallbacks()), kept); });
  // The phone reports what it receives to an earlier command, perhaps before this call goes on.
  if (own.rx_stat != nullptr) state.callbacks.Set(&BtCallbacks::rx_stat, own.rx_stat);
  const auto during_call = [&](const Answer& answer) -> std::optional<VELK_RESULT> {
    if (const VELK_RESULT result = CheckOkStatus(exchange)) return result;
    const BtCallbacks now = state.callbacks.Get();
    own.automatic = now.automatic;
    own.data = now.data;
    const BtOutcome outcome = g_cb_callback_velk_BT_general(exchange.trace(), answer, own, true);
    if (outcome == BtOutcome::kUnreadable) {
      TraceUnreadableReport(exchange.trace(), answer);
      return VELK_FAILED;
    }
    if (outcome == BtOutcome::kEnds || (outcome == BtOutcome::kCommonEnd && has_common_end)) {
      return VELK_SUCCESS;
    }
    return std::nullopt;
  };
  const auto take_over = [&] {
    if (!given) return;
    state.callbacks.Change([&](BtCallbacks& kept) { kept = Merge(state.brought.Get(), kept); });
  };
  const Reports::Listener listener{during_call, Later(exchange.trace(), state),
                                   /*outlasts_timeout=*/false, take_over};
  const VELK_RESULT result = state.reports.at(exchange.message().operation)
                                 .Ask(exchange, AtLeastMinimum(ms_timeout), listener);
  if (result == VELK_TIMEOUT && !has_common_end) take_over();  // that is how it ends
  return result;
}

VELK_RESULT Order(int handle, const char* function, ap::ApBluetoothOperation operation,
                  unsigned ms_timeout, const std::optional<BtCallbacks>& given = {}) {
  return Exchange(handle, function, HciMessage(operation))
      .Then(VELK_BT_Internal_r, ms_timeout, given, true);
}

template <class Record>
VELK_RESULT Send(int handle, const char* function, ap::ApBluetoothOperation operation,
                 unsigned ms_timeout, const char* path, const Record* req,
                 const BtCallbacks& given) {
  return Exchange(handle, function, HciMessage(operation))
      .NeedFirst(req)
      .Put(path, req)
      .Then(VELK_BT_Internal_r, ms_timeout, given, true);
}

}  // namespace

VELK_RESULT SP_VELK_BT_SendHCICommand_r(int handle, unsigned ms_timeout, const BT_HCI_COMMAND* req,
                                        BT_HciEventCallback callback, void* user,
                                        uint8_t awaited_event) {
  return Exchange(handle, __func__, HciMessage(ap::AP_FT_BT_OP_HCI_SEND_COMMAND))
      .NeedFirst(req)
      .Put("cmd.hci", req)
      .Then(TraceCommand, req)
      .Then([&](Exchange& exchange) {
        return VELK_BT_Internal_r(
            exchange, ms_timeout,
            BtCallbacks{.event = callback, .user = user, .awaited_event = awaited_event},
            !IsEndedByNoEvent(req->opcode));
      });
}

VELK_RESULT SP_VELK_BT_SendHCICommand_Modify_r(int handle, unsigned ms_timeout,
                                               const BT_HCI_COMMAND* req,
                                               BT_HciEventCallback callback, void* /*user*/,
                                               std::uint8_t /*awaited_event*/) {
  return Exchange(handle, __func__,
                  Secret(BtCommand(ap::AP_FT_BT_OP_HCI_SEND_COMMAND, "CWFBTHCICommand")))
      .Require(req != nullptr && callback != nullptr)
      .Put("cmd.hci", req, {LeftOut("opcode")})
      .Then([&](Exchange& exchange) {
        auto& state = exchange.call().handle()->Get<AP_VELK_BT_CNF>();
        return state.reports[ap::AP_FT_BT_OP_HCI_SEND_COMMAND].Ask(
            exchange, AtLeastMinimum(ms_timeout),
            {[](const Answer&) { return VELK_SUCCESS; }, [](const Answer&) {}});
      });
}

VELK_RESULT SP_VELK_BT_CancelHCICommand_r(int handle, unsigned ms_timeout) {
  return Order(handle, __func__, ap::AP_FT_BT_OP_HCI_CLEAN_COMMAND, ms_timeout);
}

VELK_RESULT SP_VELK_BT_SendHCIData_r(int handle, unsigned ms_timeout, const BT_HCI_BUFFER* req,
                                     BT_HciPacketCallback callback, void* user) {
  return Send(handle, __func__, ap::AP_FT_BT_OP_HCI_SEND_DATA, ms_timeout, "cmd.hcibuffer", req,
              {.packet = callback, .user = user});
}

VELK_RESULT SP_VELK_BT_TxPureTest_r(int handle, unsigned ms_timeout,
                                    const BT_HCI_TX_PURE_TEST_CMD* req, BT_TxStatCallback callback,
                                    void* user) {
  return Send(handle, __func__, ap::AP_FT_BT_OP_HCI_TX_PURE_TEST, ms_timeout, "cmd.txpuretest", req,
              {.tx_stat = callback, .user = user});
}

VELK_RESULT SP_VELK_BT_TxPureTest_V2_r(int handle, unsigned ms_timeout,
                                       const BT_HCI_TX_PURE_TEST_CMD* req,
                                       BT_TxStatV2Callback callback, void* user) {
  return Send(handle, __func__, ap::AP_FT_BT_OP_HCI_TX_PURE_TEST_V2, ms_timeout, "cmd.txpuretest",
              req, {.tx_stat_v2 = callback, .user = user});
}

VELK_RESULT SP_VELK_BT_RxTestStart_r(int handle, unsigned ms_timeout, BT_RxStatCallback callback) {
  return Order(handle, __func__, ap::AP_FT_BT_OP_HCI_RX_TEST_START, ms_timeout,
               BtCallbacks{.rx_stat = callback});
}

VELK_RESULT SP_VELK_BT_RxTestStart_V2_r(int handle, unsigned ms_timeout,
                                        BT_RxStatCallback callback) {
  return Exchange(handle, __func__, HciMessage(ap::AP_FT_BT_OP_HCI_RX_TEST_START_V2))
      .Then([&](Exchange& exchange) {
        exchange.trace().Info().Print("[AP_VELK] %s() install callback: %s.", exchange.function(),
                                      callback != nullptr ? "OK" : "ERROR");
        return callback != nullptr ? VELK_SUCCESS : VELK_FAILED;
      })
      .Then(VELK_BT_Internal_r, ms_timeout, BtCallbacks{.rx_stat = callback}, true);
}

VELK_RESULT SP_VELK_BT_RxTestEnd_r(int handle, unsigned ms_timeout) {
  return Order(handle, __func__, ap::AP_FT_BT_OP_HCI_RX_TEST_END, ms_timeout);
}

VELK_RESULT SP_VELK_BT_EnableNvramOnlineUpdate_r(int handle, unsigned ms_timeout) {
  return Order(handle, __func__, ap::AP_FT_BT_OP_ENABLE_NVRAM_ONLINE_UPDATE, ms_timeout);
}

VELK_RESULT SP_VELK_BT_DisableNvramOnlineUpdate_r(int handle, unsigned ms_timeout) {
  return Order(handle, __func__, ap::AP_FT_BT_OP_DISABLE_NVRAM_ONLINE_UPDATE, ms_timeout);
}

VELK_RESULT SP_VELK_BT_EnablePcmClockSyncSignal_r(int handle, unsigned ms_timeout) {
  return Order(handle, __func__, ap::AP_FT_BT_OP_ENABLE_PCM_CLK_SYNC_SIGNAL, ms_timeout);
}

VELK_RESULT SP_VELK_BT_DisablePcmClockSyncSignal_r(int handle, unsigned ms_timeout) {
  return Order(handle, __func__, ap::AP_FT_BT_OP_DISABLE_PCM_CLK_SYNC_SIGNAL, ms_timeout);
}

VELK_RESULT SP_VELK_BT_RegisterAutoCallback_r(int handle, BT_HciEventCallback callback) {
  return RegisterCallback<AP_VELK_BT_CNF>(handle, __func__, &BtCallbacks::automatic, callback);
}

VELK_RESULT SP_VELK_BT_RemoveAutoCallback_r(int handle) {
  return RemoveCallback<AP_VELK_BT_CNF>(handle, __func__, &BtCallbacks::automatic, "AutoCallback");
}

VELK_RESULT SP_VELK_BT_ReceiveHCIData_r(int handle, BT_HciDataCallback callback) {
  return RegisterCallback<AP_VELK_BT_CNF>(handle, __func__, &BtCallbacks::data, callback);
}

VELK_RESULT SP_VELK_BT_RemoveReceiveHCIDataCallback_r(int handle) {
  return RemoveCallback<AP_VELK_BT_CNF>(handle, __func__, &BtCallbacks::data, "AutoCallback");
}
