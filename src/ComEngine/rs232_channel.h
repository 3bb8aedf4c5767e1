// The channel on a serial port, also on the virtual one of a USB device.
//
// A target may be asleep when its port is opened: the channel wakes it with a byte pattern until it
// answers. With unplug detection on, the receive thread closes a port that has disappeared and
// opens it again when it is back.
#pragma once

#include <atomic>
#include <chrono>
#include <cstdint>
#include <mutex>
#include <span>
#include <string>
#include <vector>

#include "ComEngine/channel.h"
#include "ComEngine/config.h"
#include "ComEngine/flow_control.h"
#include "System/serial.h"
#include "System/wait.h"

enum class Rs232ChannelState : int { kHealthy = 0, kIdle = 1, kReadFailed = 2, kStartFailed = 4 };

class Rs232Channel : public CommChannel {
 public:
  // `flow_control` as flow_control.h has the modes; any other number means none.
  Rs232Channel(std::atomic<std::uint64_t>* received_bytes, const ComConnectionConfig& config,
               std::uint32_t baud_rate, std::uint32_t flow_control, std::uint32_t read_timeout_ms);
  ~Rs232Channel() override;

  bool Start() override;
  void RequestStop() override;
  void Close() override;
  bool Write(const std::uint8_t* data, std::uint32_t length) override;
  int GetState() const override { return static_cast<int>(state_.load()); }
  bool IsDown() const override;
  std::string GetDescription() const override;

 protected:
  int Ioctl(std::uint32_t code, void* first, void* second) override;

  // What a customised I/O library may do in the system's place. Any thread may call, and closing
  // ends the calls under way.
  virtual sys::Handle OpenPort(const ComConnectionConfig& config);
  virtual void ClosePort(sys::Handle port) { sys::CloseHandle(port); }
  virtual bool WriteFile(const void* data, std::uint32_t size, std::uint32_t* count) {
    return sys::WriteSerial(port_, data, size, count);
  }
  virtual bool AwaitRoom(std::uint32_t ms) { return sys::AwaitSerialRoom(port_, ms); }
  virtual bool ReadFile(void* buffer, std::uint32_t size, std::uint32_t* count) {
    return sys::ReadSerial(port_, buffer, size, count);
  }
  virtual bool SetCommState(const sys::SerialState& state) {
    return sys::SetSerialState(port_, state);
  }
  virtual bool GetCommState(sys::SerialState* state) { return sys::GetSerialState(port_, state); }
  virtual bool SetCommTimeouts(const sys::SerialTimeouts& timeouts) {
    return sys::SetSerialTimeouts(port_, timeouts);
  }
  virtual bool GetCommTimeouts(sys::SerialTimeouts* timeouts) {
    return sys::GetSerialTimeouts(port_, timeouts);
  }
  virtual bool PurgeComm(std::uint32_t flags) { return sys::PurgeSerial(port_, flags); }
  virtual bool ClearCommError(std::uint32_t* errors, sys::SerialStatus* status) {
    return sys::ClearSerialError(port_, errors, status);
  }
  virtual bool SetupComm(std::uint32_t in_queue, std::uint32_t out_queue) {
    return sys::SetSerialQueues(port_, in_queue, out_queue);
  }
  virtual bool GetCommModemStatus(std::uint32_t* status) {
    return sys::GetSerialModemStatus(port_, status);
  }

  sys::Handle port() const { return port_; }
  bool debug() const { return debug_; }

 private:
  // The bytes that wake a target, repeated until it sends something.
  struct ConnectionPattern {
    bool stopped = false;
    int tries = 0;
    std::chrono::steady_clock::time_point sent;
  };

  ComConnectionConfig Config() const;
  bool OpenAndConfigure();
  bool SetBaudRate(std::uint32_t baud_rate);
  bool ConfigurePort();
  bool TakesItsSettings();
  void DumpComError(const char* prefix = nullptr);
  void CloseOpenPort();
  int SetTimeouts(const sys::SerialTimeouts& timeouts);
  bool WriteRaw(std::span<const std::uint8_t> block);
  bool WriteRawLocked(std::span<const std::uint8_t> block);
  void LogWriteTimeout();

  void RxThreadProc();
  void HandleReceived(std::span<std::uint8_t> block);
  void HandleEmptyRead();
  void HandleFailedRead();
  bool CheckPortDisappeared();
  void ReopenPort();
  void Handshake(bool force);
  void WriteIfPossible(std::span<const std::uint8_t> block);

  void StartFlowControlTimer();
  void FlowControlTimerProc();
  void SendXon();

  std::atomic<std::uint32_t> flow_control_;
  std::atomic<std::uint32_t> baud_rate_;
  std::atomic<Rs232ChannelState> state_{Rs232ChannelState::kHealthy};
  std::atomic<sys::Handle> port_{sys::kNoHandle};
  std::atomic<bool> pattern_disabled_{false};
  std::atomic<bool> xon_timer_enabled_{true};
  std::atomic<bool> transmit_muted_{false};
  std::atomic<bool> debug_{false};
  std::atomic<bool> unplug_detection_{false};
  std::atomic<bool> has_settings_{false};  // a user's I/O library may have none for its port

  // See the bytes on their way, for a log of the port's traffic. They must not write themselves.
  HookSlot<ChannelTransmitHook> transmit_monitor_;
  HookSlot<ChannelReceiveHook> receive_monitor_;

  std::mutex write_lock_;  // held for a whole block, and while the port is opened
  std::vector<std::uint8_t> escaped_;
  int write_timeouts_ = 0;

  mutable std::mutex settings_lock_;  // guards what follows
  ComConnectionConfig config_;
  sys::SerialTimeouts timeouts_;

  // Used by the receive thread alone.
  ConnectionPattern pattern_;
  FlowControlUnescaper unescaper_;
  sys::Handle flow_control_timer_ = sys::kNoHandle;
  int failed_reads_ = 0;  // in a row
  bool port_lost_ = false;
  bool log_reopen_failure_ = true;
};
