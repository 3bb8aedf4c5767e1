// How a handle is connected to its modem, as the last connect asked for it.
//
// Any thread may call.
#pragma once

#include <array>
#include <atomic>
#include <cstdint>
#include <mutex>
#include <set>
#include <string>

#include "VelkHandle/family.h"
#include "VelkHandle/session.h"
#include "velk/connect.h"

// A connect request with texts of its own.
struct ModemConnectRequest {
  VELK_COMM_START_PARAM start;
  VELK_COMM_BAUDRATE baud_rate = VELK_BAUD115200;  // once the modem answers
  std::uint32_t timeout_ms = 0;
  std::array<std::uint32_t, 4> port_words{};  // the caller's, kept for him
};

class ModemConnection final : public IHandleState {
 public:
  // Lives while a connect waits for the modem.
  class AliveLoop {
   public:
    explicit AliveLoop(ModemConnection* connection) : count_(connection->alive_loops_) { ++count_; }
    ~AliveLoop() { --count_; }

   private:
    std::atomic<int>& count_;
  };

  ModemConnection() { Reset(); }

  void SetRequest(const ModemConnectRequest& request);
  ModemConnectRequest request() const;
  // The port of the last connect. Its name lives as long as the library.
  VELK_COMPORT_INFO GetPort();
  bool waits_for_modem() const { return alive_loops_ > 0; }

  // Names the layout of the modem's traces; the layout itself comes from the database.
  std::atomic<VELK_TST_MSG_FORMAT> tst_format{VELK_TST_MSG_FORMAT_2G};

 private:
  void Reset() final;
  void ResetState() override;

  std::atomic<int> alive_loops_{0};
  mutable std::mutex lock_;  // for the next two
  ModemConnectRequest request_;
  std::set<std::string> port_names_;
};

// "COM3", "COM0-/dev/ttyACM0" or "CShare", for the trace.
std::string PortText(const CVelkAdaptationConnectParam& link);
// Callers may leave both 0, for TST on a native channel.
void SetProtocol(const HandleTrace& trace, VELK_MODEM_SRV protocol, VELK_MODEM_CH channel_type,
                 CVelkAdaptationConnectParam* link);
// Both traces may be null.
void SetTraces(const VELK_MODE_TRACE_PARA_T* mode_trace, const VELK_COMM_TRACE_PARA_T* port_trace,
               CVelkAdaptationConnectParam* link);
