#include "ComEngine/com_engine.h"

#include <algorithm>
#include <atomic>
#include <initializer_list>
#include <memory>
#include <mutex>
#include <utility>
#include <vector>

#include "ComEngine/auto_connection_channel.h"
#include "ComEngine/comm_io_rs232_channel.h"
#include "ComEngine/demux.h"
#include "ComEngine/engine_log.h"
#include "ComEngine/ipc_channel.h"
#include "ComEngine/mipc_frame_parser.h"
#include "ComEngine/queued_receiver.h"
#include "ComEngine/replay_channel.h"
#include "ComEngine/rs232_channel.h"
#include "ComEngine/stall_guard.h"
#include "ComEngine/tst_frame_parser.h"
#include "System/wait.h"

namespace {

constexpr std::size_t kDhlQueueSize = 5 << 20;
constexpr std::size_t kQueueSize = 2 << 20;

using ByteCounter = std::atomic<std::uint64_t>;

// Null for a type that there isn't.
std::shared_ptr<CommChannel> CreateChannel(const FrameCommConfig& config, ByteCounter* received) {
  switch (config.channel_type) {
    case ChannelType::kSerial:
      EngineLogPrintf(1, "[RS232 Channel] Open Port COM%d\r\n", config.port.port_number);
      return std::make_shared<Rs232Channel>(received, config.port, config.baud_rate,
                                            config.flow_control, config.read_timeout_ms);
    case ChannelType::kSerialLibrary:
      EngineLogPrintf(1, "[COMM IO RS232 Channel] Open Port COM%d\r\n", config.port.port_number);
      return std::make_shared<CommIoRs232Channel>(received, config.port, config.baud_rate,
                                                  config.flow_control, config.read_timeout_ms);
    case ChannelType::kSharedMemory:
      return std::make_shared<IpcChannel>(received, !config.shared_memory);
    case ChannelType::kAutoConnection:
      return std::make_shared<AutoConnectionChannel>(received, config.read_timeout_ms);
    case ChannelType::kReplay:
      return std::make_shared<ReplayChannel>(received);
    default:
      return nullptr;
  }
}

// Gives the receive thread ten seconds to end and tells who waits for it.
void AwaitEnd(CommChannel* channel) {
  constexpr int kStepMs = 100;
  for (int left = 9'900; left >= 0; left -= kStepMs) {
    channel->RequestStop();
    for (int ms = 0; ms < kStepMs; ++ms) {
      if (channel->IsStopped()) return;
      sys::Sleep(1);
    }
    EngineLogPrintf(1, "Channel busy and wait to close connection(wait time:%d)\r\n", left);
  }
  EngineLogPrintf(
      1, "Channel thread is locked. Force close and likely to have the deadlock issue.\r\n");
}

// Parses on the thread that receives.
class DirectReceiver final : public DataReceiver {
 public:
  explicit DirectReceiver(StreamParser* parser) : parser_(parser) {}

  bool Start() override { return SetOpen(true); }
  void Stop() override { SetOpen(false); }
  bool Feed(const std::uint8_t* data, std::size_t length) override {
    const std::lock_guard guard(lock_);
    if (open_) parser_->Consume({data, length});
    return open_;
  }
  bool IsFull() const override { return false; }
  bool IsEmpty() const override { return true; }
  void Reset(std::int32_t argument) override {
    const std::lock_guard guard(lock_);
    if (argument == 0) parser_->Abandon();
  }

 private:
  bool SetOpen(bool open) {
    const std::lock_guard guard(lock_);
    open_ = open;
    return true;
  }

  StreamParser* const parser_;
  std::mutex lock_;  // data may also be injected
  bool open_ = false;
};

// An engine is a channel, a queue and the parser of a protocol.
template <class Parser>
class ParserEngine : public ComEngine {
 public:
  // On the `silent` types of channel the target isn't woken with DHL's synchronisation marker.
  ParserEngine(std::size_t queue_size, std::initializer_list<ChannelType> silent,
               const char* thread_name = nullptr)
      : silent_(silent), queue_(&guard_, queue_size, thread_name), direct_(&guard_) {}
  ~ParserEngine() override { ParserEngine::Disconnect(); }

  int Configure(const FrameCommConfig& config) override {
    Disconnect();
    if (config.mode > 2 || !guard_.Configure(config)) return -1;
    used_ = config.queued ? static_cast<DataReceiver*>(&queue_) : &direct_;
    std::shared_ptr<CommChannel> channel;
    if (config.channel_type != ChannelType::kNone) {
      channel = CreateChannel(config, &received_bytes_);
      if (!channel) return -1;
      channel->SetReceiver(used_);
      if (std::count(silent_.begin(), silent_.end(), config.channel_type) != 0) {
        channel->DispatchIoctl(kDisableConnectPattern, nullptr, nullptr);
      }
    }
    ExchangeChannel(std::move(channel));
    mode_ = static_cast<int>(config.mode);
    return 0;
  }

  int Connect() override {
    EngineLogPrintf(1, "ComEngine is connecting...\r\n");
    const std::shared_ptr<CommChannel> channel = Channel();
    if (mode_ == kNotConfigured) {
      EngineLogPrintf(1, "Cannot connect to channel before the configration is set.\r\n");
    } else if (!used_->Start()) {
      EngineLogPrintf(1, "Cannot connect to channel since receivers' error.\r\n");
    } else if (channel && !channel->Start()) {
      EngineLogPrintf(1, "Fail to start channel RX thread.\r\n");
    } else {
      return 0;
    }
    Disconnect();
    return -1;
  }

  // Ends the receiver first: the channel's thread may be waiting for room in its queue.
  int Disconnect() override {
    mode_ = kNotConfigured;
    const std::shared_ptr<CommChannel> channel = ExchangeChannel(nullptr);
    if (channel) channel->RequestStop();
    used_->Stop();
    if (channel) {
      AwaitEnd(channel.get());
      channel->Close();
      channel->ReportStatus(kPortClosing);
    }
    return 0;
  }

  int Ioctl(std::uint32_t code, void* first, void* second) override {
    if (code == kSetTransmitHook) return transmit_hook_.Set(first);
    if (code == kSetSpareCallback) return first == nullptr ? -1 : 0;
    if (code == kNoteMissedAnswer) {
      guard_.NoteMissedAnswer();
      return 0;
    }
    if (code == kResetReceivers) {
      used_->Reset(0);
      queue_.WaitForReset();
      return 0;
    }
    const std::shared_ptr<CommChannel> channel = Channel();
    return channel ? channel->DispatchIoctl(code, first, second) : -2;
  }

  int Write(const std::uint8_t* data, std::uint32_t length) override {
    const EngineTxHook hook = transmit_hook_.Get();
    if (hook.function != nullptr && hook.function(data, length, hook.context) != 1) return 0;
    const std::shared_ptr<CommChannel> channel = Channel();
    return channel && channel->Write(data, length) ? 0 : -1;
  }

  std::uint64_t GetRxByteCount() override { return Channel() ? received_bytes_.load() : 0; }

 protected:
  static constexpr int kNotConfigured = -1;

  std::shared_ptr<CommChannel> Channel() {
    const std::lock_guard guard(lock_);
    return channel_;
  }

  std::shared_ptr<CommChannel> ExchangeChannel(std::shared_ptr<CommChannel> channel) {
    const std::lock_guard guard(lock_);
    return std::exchange(channel_, std::move(channel));
  }

  const std::vector<ChannelType> silent_;
  std::atomic<int> mode_{kNotConfigured};
  ByteCounter received_bytes_{0};
  HookSlot<EngineTxHook> transmit_hook_;
  Parser parser_;
  StallGuard guard_{&parser_};
  QueuedReceiver queue_;
  DirectReceiver direct_;
  DataReceiver* used_ = &queue_;  // one of them

 private:
  std::mutex lock_;  // held for copying the pointer alone
  std::shared_ptr<CommChannel> channel_;
};

class TstComEngine final : public ParserEngine<TstFrameParser> {
 public:
  TstComEngine() : ParserEngine(kQueueSize, {ChannelType::kSerial}) {}
};

class MipcComEngine final : public ParserEngine<MipcFrameParser> {
 public:
  MipcComEngine() : ParserEngine(kQueueSize, {ChannelType::kSerial, ChannelType::kSerialLibrary}) {}
};

class DhlComEngine final : public ParserEngine<Demux> {
 public:
  DhlComEngine() : ParserEngine(kDhlQueueSize, {}, "Demux") {}

  int Ioctl(std::uint32_t code, void* first, void* second) override {
    switch (code) {
      case kGetQueueStatus:
        return GetQueueStatus(static_cast<std::uint8_t*>(first));
      case kSetDownloadFilter:
        if (first == nullptr) return -1;
        parser_.SetDownloadFilter(*static_cast<const std::uint8_t*>(first) == 1);
        return 0;
      default:
        return ParserEngine::Ioctl(code, first, second);
    }
  }

 private:
  int GetQueueStatus(std::uint8_t* status) {
    if (status == nullptr || mode_ == kNotConfigured || mode_ > 1) return -1;
    status[0] = used_->IsEmpty();
    status[1] = used_->IsFull();
    return 0;
  }
};

}  // namespace

ComEngine* CreateComEngine(int frame_type) {
  switch (frame_type) {
    case kDhlEngine:
      return new DhlComEngine;
    case kTstEngine:
      return new TstComEngine;
    case kMipcEngine:
      return new MipcComEngine;
    default:
      return nullptr;
  }
}

void DeleteComEngine(ComEngine* engine) { delete engine; }
