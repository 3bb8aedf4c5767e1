// What the Bluetooth commands have in common.
#pragma once

#include <array>

#include "ApVELK/reports.h"
#include "ApVELK/workflow.h"
#include "messages/ap/codes/wireless.h"
#include "sp_velk/bluetooth.h"

constexpr Message BtCommand(ap::ApBluetoothOperation operation, const char* leaf = nullptr) {
  return ApCommand(ap_id::AP_FT_BT_REQ, ap_id::AP_FT_BT_CNF, operation, leaf);
}

struct BtCallbacks {
  BT_HciEventCallback event = nullptr;      // while a command waits
  BT_HciEventCallback automatic = nullptr;  // at other times
  BT_HciDataCallback data = nullptr;
  BT_HciPacketCallback packet = nullptr;
  BT_TxStatCallback tx_stat = nullptr;
  BT_TxStatV2Callback tx_stat_v2 = nullptr;
  BT_RxStatCallback rx_stat = nullptr;
  void* user = nullptr;
  std::uint8_t awaited_event = 0;
};

// A handle's HCI channel.
struct AP_VELK_BT_CNF final : IHandleState {
  void Reset() override {
    callbacks.Clear();
    brought.Clear();
  }

  Registered<BtCallbacks> callbacks;  // for the reports that come after a call
  // By the calls so far, for later ones that bring none. Those of a call that ends without an
  // answer stay here: reports to an earlier request mustn't reach them.
  Registered<BtCallbacks> brought;
  std::array<Reports, ap::AP_FT_BT_OP_GET_CHIP_ID> reports;  // the channel's codes lie below
};

// What an answer means to the call that waits, if one does.
enum class BtOutcome {
  kGoesOn,
  kEnds,
  kCommonEnd,  // ends it too, unless its command is one that no event ends
  kUnreadable,
};
// Reads an answer whose status is 0, and gives it to its callback.
BtOutcome g_cb_callback_velk_BT_general(const HandleTrace& trace, const Answer& answer,
                                        const BtCallbacks& callbacks, bool is_call_waiting);
