// Shares a connection with a logging tool in another process: the tool gets all that the target
// sends, and what it writes goes to the target.
//
// Each direction is a named slot of shared memory. A tool that stalls holds nobody back; it loses
// what it doesn't take.
#pragma once

#include <atomic>
#include <condition_variable>
#include <cstddef>
#include <cstdint>
#include <deque>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>

#include "CommonUtility/handle_trace.h"
#include "System/shmslot.h"
#include "System/wait.h"

using ShareMemoryRelayChannel = sys::SharedSlot;

class CTrafficRelayer {
 public:
  using Sender = std::function<bool(std::string_view bytes)>;

  // Null when there is no memory or thread for it, or when another relay has the name.
  static std::unique_ptr<CTrafficRelayer> StartEx(const HandleTrace& trace,
                                                  const std::string& to_tool,
                                                  const std::string& from_tool,
                                                  Sender send_to_target,
                                                  std::uint32_t slot_size = 0x10000);
  ~CTrafficRelayer();  // waits for what the sender is doing

  // For the tool. Never waits; any thread may call. False when too much waits for it already.
  bool Write(std::string_view bytes);

 private:
  CTrafficRelayer(const HandleTrace& trace, Sender send_to_target, std::uint32_t slot_size);
  void RelayToTool();
  void RelayFromShareChannelToIoChannel();

  const HandleTrace trace_;
  const Sender send_to_target_;
  const std::uint32_t longest_block_;
  ShareMemoryRelayChannel to_tool_;
  ShareMemoryRelayChannel from_tool_;

  std::mutex lock_;
  std::condition_variable changed_;
  std::deque<std::string> blocks_;  // for the tool
  std::size_t queued_ = 0;          // the bytes in them
  std::atomic<bool> stopped_{false};

  sys::Handle writer_ = sys::kNoHandle;
  sys::Handle reader_ = sys::kNoHandle;
};
