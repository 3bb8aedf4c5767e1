// The port to the application processor, for the calls that connect and disconnect.
#pragma once

#include <atomic>

#include "VelkHandle/fun_log_sentry.h"
#include "VelkHandle/velk_handle.h"

// Any thread may use it.
struct ApConnection final : IHandleState {
  // While one is under way, the format of messages may still be chosen.
  std::atomic<int> rate_scans{0};
};

// This processor knows one rate less than modems do.
constexpr bool IsApBaudRate(VELK_COMM_BAUDRATE rate) {
  return rate >= VELK_BAUD2400 && rate <= VELK_BAUD921600;
}

// What a start needs of a caller's port.
CVelkAdaptationConnectParam ApLinkTo(const VELK_COMPORT_INFO& port);
// Whether a start takes them; else the trace says so.
bool CheckStartArguments(const CVELKFunLogSentry& call, const CVelkAdaptationConnectParam& link,
                         VELK_FLOWCTRL flow_control);

// Of the open port. VELK_FAILED when there is none, or when it refuses.
VELK_RESULT SP_VELK_COMM_Change_Baudrate_r(VELK_HANDLE& handle, VELK_COMM_BAUDRATE rate);
// The liveness test, as a part of another call. Only cancels from now on end it.
VELK_RESULT AskIfAlive(VELK_HANDLE& handle, unsigned ms_timeout);
// Closes the port if it is open, and ends the requests that wait. VELK_COMMUNICATION_ERROR when it
// stays open, VELK_INVALID_HANDLE when the handle has changed hands. Whoever wants to open a port
// `next` gets it from the modem, too.
VELK_RESULT StopAp(VELK_HANDLE& handle, const HandleSession::Claim& claim,
                   const CVelkAdaptationConnectParam* next = nullptr);
