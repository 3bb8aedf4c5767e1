// Shares a connection with a logging tool in another process: the tool gets all that the target
// sends, and what it writes goes to the target.
//
// Each direction is a slot of shared memory with the relay's name: "_PORT0" leads to the tool,
// "_PORT1" comes from it. A tool that stalls holds nobody back; it loses what it doesn't take.
#pragma once

#include <condition_variable>
#include <cstddef>
#include <deque>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>

#include "CommonUtility/HandleTrace.h"
#include "System/shmslot.h"
#include "System/wait.h"
#include "Utilities/DutCommunication/traffic_logs.h"

using ShareMemoryRelayChannel = sys::SharedSlot;

class CTrafficRelayer : public TrafficTap {
 public:
  using Sender = std::function<bool(std::string_view bytes)>;

  // Null when there is no memory or thread for it, or when another relay has the name.
  static std::shared_ptr<CTrafficRelayer> Start(const HandleTrace& trace, const std::string& name,
                                                Sender send_to_target);
  ~CTrafficRelayer() override;  // waits for what the sender is doing

  void OnReceived(std::string_view bytes) override;

 private:
  CTrafficRelayer(const HandleTrace& trace, Sender send_to_target);
  void RelayToTool();
  void RelayFromShareChannelToIoChannel();

  const HandleTrace trace_;
  const Sender send_to_target_;
  ShareMemoryRelayChannel to_tool_;
  ShareMemoryRelayChannel from_tool_;

  std::mutex lock_;
  std::condition_variable changed_;
  std::deque<std::string> blocks_;  // for the tool
  std::size_t queued_ = 0;          // the bytes in them
  bool stopped_ = false;

  sys::Handle writer_ = sys::kNoHandle;
  sys::Handle reader_ = sys::kNoHandle;
};
