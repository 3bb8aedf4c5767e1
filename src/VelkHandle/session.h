// A handle's connection: opening it, opening it again before a request when it was lost, closing
// it.
//
// Any thread may call; connecting and disconnecting on a receive thread of the handle gives
// VELK_BUSY.
#pragma once

#include <atomic>
#include <cstdint>
#include <optional>
#include <string>

#include "Utilities/DutCommunication/velk_adaptation.h"
#include "velk/types.h"

class VELK_HANDLE;

// What a connect asks for.
struct VELK_COMM_START_PARAM {
  CVelkAdaptationConnectParam link;
  VELK_FLOWCTRL flow_control = VELK_NO_FLOWCTRL;
  // The target's bytes for flow control are escaped: the host's own flow control goes off, and the
  // channel gets `flow_control`, which it doesn't otherwise.
  bool escape = false;
};

class HandleSession {
 public:
  explicit HandleSession(VELK_HANDLE* handle) : handle_(*handle) {}

  // Does nothing but set the flow control when the connection is open already.
  VELK_RESULT VELK_COMM_Start(const VELK_COMM_START_PARAM& parameters);
  // Starts again as before when the connection is down.
  VELK_RESULT ResumeModemConnect();
  VELK_RESULT DisconnectVelkComm();
  void Reset();  // forgets how the last owner connected

  // The mode that the connection asked for; targets may change it on their own.
  int ApplyFlowCtrlSetting();
  // The last connect, for those who ask; kept after a disconnect.
  VELK_COMM_START_PARAM parameters() const;

 private:
  VELK_HANDLE& handle_;
  mutable std::mutex lock_;
  std::optional<VELK_COMM_START_PARAM> kept_;
};
