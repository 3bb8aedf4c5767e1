// A channel without a fixed port: a thread looks for the target's USB port, connects to it once it
// is there to stay, and looks again when it has gone. No connection of the library uses it.
#pragma once

#include <cstdint>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <vector>

#include "ComEngine/channel.h"
#include "ComEngine/config.h"
#include "ComEngine/rs232_channel.h"
#include "System/serial.h"

// Its own control codes.
enum AutoConnectionControl : std::uint32_t {
  kAddHardwareIdFilter = 0x5001,  // const char*, a part of the port's hardware ids
  kForgetLastPort = 0x5002,
  kReuseLastPort = 0x5003,         // one byte
  kSetInterfaceOrder = 0x5004,     // one byte: which of the matching USB interfaces
  kSetStabilityInterval = 0x5005,  // std::uint32_t* ms
  kSetMultiHardwareId = 0x5006,    // one byte
  kSetLocationFilter = 0x5007,     // const char*
};

class AutoConnectionChannel : public CommChannel {
 public:
  AutoConnectionChannel(std::atomic<std::uint64_t>* received_bytes, std::uint32_t read_timeout_ms);
  ~AutoConnectionChannel() override;

  bool Start() override;
  void Close() override;
  bool Write(const std::uint8_t* data, std::uint32_t length) override;
  bool IsDown() const override;
  std::string GetDescription() const override;

 protected:
  int Ioctl(std::uint32_t code, void* first, void* second) override;

 private:
  struct Settings {
    std::vector<std::string> hardware_ids;
    std::string location;
    std::uint32_t interface_order = 0;
    std::uint32_t stability_interval_ms = 100;
    bool reuse_last_port = false;
    std::optional<sys::SerialTimeouts> timeouts;  // also for ports to be found
  };

  std::shared_ptr<Rs232Channel> Inner() const;
  void RxThreadProc();
  bool TryOpenPort();
  std::optional<ComConnectionConfig> ChoosePort(const std::vector<ComConnectionConfig>& ports,
                                                const Settings& settings);
  bool IsPortLost(const Rs232Channel& inner);
  void CloseInner();

  const std::uint32_t read_timeout_ms_;

  mutable std::mutex lock_;  // guards what follows, for a moment only
  std::shared_ptr<Rs232Channel> inner_;
  Settings settings_;

  // Used by the monitor thread alone.
  ComConnectionConfig port_;
  int failed_checks_ = 0;
  bool log_missing_last_port_ = true;
};
