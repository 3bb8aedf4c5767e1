// A handle's connection to the modem: opening it, opening it again for a request when it was lost,
// closing it.
//
// Any thread may call, a callback too.
#pragma once

#include <atomic>
#include <mutex>
#include <optional>

#include "Utilities/DutCommunication/velk_adaptation.h"
#include "velk/types.h"

class VELK_HANDLE;

struct VELK_COMM_START_PARAM {
  CVelkAdaptationConnectParam link;
  VELK_FLOWCTRL flow_control = VELK_NO_FLOWCTRL;  // how the channel escapes characters
  // The two ends steer each other by escaped characters: the host's own flow control goes off.
  bool escape = false;
};

class HandleSession {
 public:
  explicit HandleSession(VELK_HANDLE* handle) : handle_(*handle) {}

  // On an open connection only the flow control is set; VELK_ALREADY_STARTED when it leads to
  // another target. One whose cable was pulled is opened again. VELK_INVALID_ARGUMENTS without a
  // port, VELK_FAILED when the link can't connect, VELK_COMMUNICATION_ERROR when the port can't be
  // set.
  VELK_RESULT VELK_COMM_Start(const VELK_COMM_START_PARAM& parameters);
  // Starts as the last time when the connection is down. VELK_COMMUNICATION_ERROR on failure.
  VELK_RESULT ResumeModemConnect();
  // VELK_FAILED when the channel can't be closed. The next request opens the connection again.
  VELK_RESULT DisconnectVelkComm();
  void Reset();  // forgets how the last owner connected

  // Others who use the port may have changed it.
  int ApplyFlowCtrlSetting();
  // `before` learns the open port's settings, if it is given.
  bool TurnOffHostFlowControl(sys::SerialState* before = nullptr);

 private:
  VELK_RESULT Open(const VELK_COMM_START_PARAM& parameters);

  VELK_HANDLE& handle_;
  std::atomic<VELK_FLOWCTRL> flow_control_{VELK_NO_FLOWCTRL};
  std::mutex lock_;  // held while the connection opens and closes
  std::optional<VELK_COMM_START_PARAM> kept_;
};
