// A handle's connections to the modem and to the application processor: opening one, opening it
// again for a request when it was lost, closing both.
//
// Any thread may call, a callback too.
#pragma once

#include <atomic>
#include <cstdint>
#include <mutex>
#include <optional>
#include <string>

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
  // The right of a call to change the connection. A connect takes long; meanwhile its handle may be
  // released and taken by somebody else, whose connection it must leave alone.
  class Claim {
   public:
    explicit Claim(HandleSession& session) : session_(session), owner_(session.owner_) {}

    // Whether the handle still has the owner that it had when the claim was made.
    bool holds() const;
    // VELK_INVALID_HANDLE when it hasn't. The handle can't change hands during the step, which
    // therefore waits for no target and calls no callback.
    template <class Step>
    VELK_RESULT Run(Step step) const {
      const std::lock_guard guard(session_.lock_);
      return holds() ? step() : VELK_INVALID_HANDLE;
    }

   private:
    HandleSession& session_;
    const std::uint32_t owner_;
  };

  explicit HandleSession(VELK_HANDLE* handle) : handle_(*handle) {}

  // False also when the cable was pulled.
  bool IsOpen();
  bool HasModemOn(const CVelkAdaptationConnectParam& port);
  // Whether a start would be refused: VELK_INVALID_ARGUMENTS without a port, VELK_ALREADY_STARTED
  // when an open connection leads to another target. After the first, requests don't reach the
  // phone before, unless the modem is connected.
  VELK_RESULT CheckStart(const CVelkAdaptationConnectParam& link);
  // On an open connection to the modem in operation only the flow control is set. VELK_FAILED when
  // the link can't connect, VELK_COMMUNICATION_ERROR when the port can't be set; it is closed then.
  VELK_RESULT VELK_COMM_Start(const VELK_COMM_START_PARAM& parameters);
  // Starts as the last time when there is no such connection. VELK_COMMUNICATION_ERROR on failure
  // and when it was closed since cb_map had this `connection` mark: a request that was already on
  // its way would leave the port open that its caller has just closed, or go to the next phone.
  VELK_RESULT ResumeModemConnect(std::uint32_t connection);
  bool WasClosedSince(std::uint32_t connection) const;

  // The same for the application processor, whose link is a tunnel without a protocol. It is also
  // open while the modem is reached through it.
  bool IsApOpen();
  // Opens a link to that port unless there is one. One that leads elsewhere or has lost its cable
  // is closed first, and the modem's with it. VELK_FAILED when the link can't connect.
  VELK_RESULT StartAp(const CVelkAdaptationConnectParam& link);
  // What ResumeApConnect opens: the port of the last try, which StartAp and the modem's tunnel keep
  // by themselves. If that failed, the requests that follow fail too, and none of them is carried
  // out by the phone before.
  void KeepApPort(const CVelkAdaptationConnectParam& link);
  std::optional<CVelkAdaptationConnectParam> ap_port();
  VELK_RESULT ResumeApConnect(std::uint32_t connection);
  // Where a copy of all bytes goes from the next StartAp on; empty for none.
  void SetApPortMonitor(std::string folder);

  // Closes both. VELK_FAILED when that can't be done. Each opens again with its next request.
  VELK_RESULT DisconnectVelkComm();
  void Reset();  // forgets how the last owner connected, and ends his claims

  // While the process forks nobody opens or closes the connection. Holds nothing when somebody does
  // so already, which may take long.
  std::unique_lock<std::recursive_mutex> TryHold() { return {lock_, std::try_to_lock}; }

  // Of the open port, in bits a second. VELK_FAILED when there is none, or when it refuses.
  VELK_RESULT VELK_COMM_Change_Baudrate(std::uint32_t rate);
  // Others who use the port may have changed it.
  int ApplyFlowCtrlSetting();
  // `before` learns the open port's settings, if it is given.
  bool TurnOffHostFlowControl(sys::SerialState* before = nullptr, LinkSide side = LinkSide::kModem);

 private:
  VELK_RESULT CommEngineConnection(const VELK_COMM_START_PARAM& parameters);
  VELK_RESULT CloseForNextTarget();

  VELK_HANDLE& handle_;
  std::atomic<VELK_FLOWCTRL> flow_control_{VELK_NO_FLOWCTRL};
  std::atomic<std::uint32_t> owner_{0};  // counts them
  std::recursive_mutex lock_;            // held while the connection opens and closes
  std::optional<VELK_COMM_START_PARAM> kept_;
  std::optional<CVelkAdaptationConnectParam> ap_port_;
  std::string ap_monitor_folder_;
};
