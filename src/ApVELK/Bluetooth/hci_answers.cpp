// What each answer of the HCI channel brings, who gets it, and whether it ends the call.
#include "ApVELK/Bluetooth/bluetooth.h"
#include "messages/ap/bluetooth.h"

namespace {

using enum BtOutcome;

struct Parser {
  // `if_heard` and `if_not` tell apart whether there is a callback.
  template <class Record>
  BtOutcome Tell(const char* path, void (*callback)(const Record*, std::int16_t, void*),
                 BtOutcome if_heard = kEnds, BtOutcome if_not = kGoesOn) const {
    Record record;
    if (!answer.Get(path, &record)) return kUnreadable;
    if (callback == nullptr) return if_not;
    callback(&record, answer.confirm().token, to.user);
    return if_heard;
  }

  BtOutcome Event(BT_HciEventCallback callback) const {
    BT_HCI_EVENT event;
    if (!answer.Get("result.hcievent", &event, false, {LeftOut("status"), LeftOut("handle")})) {
      return kUnreadable;
    }
    trace.Info().Print("[AP_VELK] HCI event 0x%02X, %u bytes", event.event, event.len);
    if (callback != nullptr) callback(&event, answer.confirm().token, to.user);
    return event.event == to.awaited_event ? kCommonEnd : kGoesOn;
  }

  BtOutcome OfCommand(std::uint32_t type, bool is_call_waiting) const {
    switch (type) {
      case ap::kBtHciEvent:
        return Event(is_call_waiting ? to.event : to.automatic);
      case ap::kBtAclData:
        return Tell("result.hcibuffer", to.data);
      case ap::kBtRxStatistics:
        return Tell("result.rxstat", to.rx_stat);
      default:
        return kEnds;
    }
  }

  BtOutcome OfData(std::uint32_t type) const {
    switch (type) {
      case ap::kBtHciEvent:
        return Event(to.automatic);
      case ap::kBtAclData:
        return Tell("result.hcibuffer", to.data);
      case ap::kBtHciPacket:
        return Tell("result.hcipacket", to.packet);
      case ap::kBtRxStatistics:
        return Tell("result.rxstat", to.rx_stat);
      default:
        trace.Warning().Print("[AP_VELK]  Unknown CNF received ");
        return kCommonEnd;
    }
  }

  BtOutcome OfRxTestV2() const {
    bool has_stopped;
    if (!answer.Get("result.rxstat_v2.stop_flag", &has_stopped)) return kUnreadable;
    const BtOutcome outcome = has_stopped ? kEnds : kGoesOn;
    return Tell("result.rxstat_v2", to.rx_stat, outcome, outcome);
  }

  const HandleTrace& trace;
  const Answer& answer;
  const BtCallbacks& to;
};

}  // namespace

BtOutcome g_cb_callback_velk_BT_general(const HandleTrace& trace, const Answer& answer,
                                        const BtCallbacks& callbacks, bool is_call_waiting) {
  std::uint32_t type;
  if (!answer.Get("eventtype", &type)) return kUnreadable;
  const Parser parser{trace, answer, callbacks};
  switch (answer.confirm().key.operation) {
    case ap::AP_FT_BT_OP_HCI_SEND_COMMAND:
      return parser.OfCommand(type, is_call_waiting);
    case ap::AP_FT_BT_OP_HCI_SEND_DATA:
      return parser.OfData(type);
    case ap::AP_FT_BT_OP_HCI_TX_PURE_TEST:
      return type == ap::kBtTxStatistics ? parser.Tell("result.txstat", callbacks.tx_stat)
                                         : kCommonEnd;
    case ap::AP_FT_BT_OP_HCI_TX_PURE_TEST_V2:
      return parser.Tell("result.txstat_v2", callbacks.tx_stat_v2, kEnds, kCommonEnd);
    case ap::AP_FT_BT_OP_HCI_RX_TEST_START_V2:
      return parser.OfRxTestV2();
    default:
      return kEnds;
  }
}
