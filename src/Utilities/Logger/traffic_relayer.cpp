#include "Utilities/Logger/traffic_relayer.h"

#include <utility>

#include "System/system.h"

namespace {

constexpr std::size_t kMostQueued = 4 << 20;
constexpr std::uint32_t kPatienceMs = 6000;  // with a tool that was ready

}  // namespace

CTrafficRelayer::CTrafficRelayer(const HandleTrace& trace, Sender send_to_target,
                                 std::uint32_t slot_size)
    : trace_(trace),
      send_to_target_(std::move(send_to_target)),
      longest_block_(slot_size - sizeof(std::uint32_t)) {}

std::unique_ptr<CTrafficRelayer> CTrafficRelayer::StartEx(const HandleTrace& trace,
                                                          const std::string& to_tool,
                                                          const std::string& from_tool,
                                                          Sender send_to_target,
                                                          std::uint32_t slot_size) {
  std::unique_ptr<CTrafficRelayer> relayer(
      new CTrafficRelayer(trace, std::move(send_to_target), slot_size));
  CTrafficRelayer* const self = relayer.get();
  if (!self->from_tool_.Open(from_tool, slot_size, true) ||
      !self->to_tool_.Open(to_tool, slot_size)) {
    trace.Error().Print("%s, %s: %s", to_tool.c_str(), from_tool.c_str(),
                        sys::ErrorText(sys::LastError()).c_str());
    return nullptr;
  }
  self->from_tool_.SetReady(true);
  self->writer_ = sys::StartThread([self] { self->RelayToTool(); }, sys::kPriorityInherited);
  self->reader_ = sys::StartThread([self] { self->RelayFromShareChannelToIoChannel(); },
                                   sys::kPriorityInherited);
  if (self->writer_ != sys::kNoHandle && self->reader_ != sys::kNoHandle) return relayer;
  trace.Error().Print("Failed in creating RelayRXFromLoggingTool thread!");
  return nullptr;
}

CTrafficRelayer::~CTrafficRelayer() {
  {
    const std::lock_guard guard(lock_);
    stopped_ = true;
  }
  changed_.notify_all();
  from_tool_.SetReady(false);
  from_tool_.Cancel();
  to_tool_.Cancel();
  for (const sys::Handle thread : {writer_, reader_}) {
    if (thread == sys::kNoHandle) continue;
    sys::Wait(thread, sys::kForever);
    sys::CloseHandle(thread);
  }
}

bool CTrafficRelayer::Write(std::string_view bytes) {
  {
    const std::lock_guard guard(lock_);
    if (bytes.size() > kMostQueued - queued_) return false;
    queued_ += bytes.size();
    blocks_.emplace_back(bytes);
  }
  changed_.notify_all();
  return true;
}

void CTrafficRelayer::RelayToTool() {
  std::unique_lock lock(lock_);
  for (;;) {
    changed_.wait(lock, [this] { return stopped_ || !blocks_.empty(); });
    if (stopped_) return;
    const std::string block = std::move(blocks_.front());
    blocks_.pop_front();
    queued_ -= block.size();
    lock.unlock();
    std::string_view rest = block;
    while (!rest.empty()) {
      const std::string_view piece = rest.substr(0, longest_block_);
      const auto length = static_cast<std::uint32_t>(piece.size());
      if (to_tool_.Write(piece.data(), length, kPatienceMs, true) < 1) break;
      rest.remove_prefix(piece.size());
    }
    lock.lock();
  }
}

void CTrafficRelayer::RelayFromShareChannelToIoChannel() {
  std::string block(longest_block_, '\0');
  while (!stopped_) {
    const std::uint32_t length = from_tool_.Read(block.data(), longest_block_);
    if (length == 0) continue;
    if (send_to_target_({block.data(), length})) {
      trace_.Info().Print("Relayed traffic to the VELK tool target(size:%u).", length);
    } else {
      trace_.Error().Print("Failed in relaying traffic to the VELK tool target(size:%u)!", length);
    }
  }
}
