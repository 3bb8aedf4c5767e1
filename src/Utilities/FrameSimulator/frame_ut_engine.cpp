#include "Utilities/FrameSimulator/frame_ut_engine.h"

#include <exception>
#include <system_error>
#include <utility>

#include "Utilities/FrameCodec/dhl_codec.h"
#include "Utilities/FrameCodec/tst_codec.h"

namespace {

using namespace std::string_view_literals;

bool SerializeTstFrame(const HandleTrace& trace, const CVelkDbParser& database,
                       const PrimitiveMessage& confirm, std::string* bytes) {
  constexpr std::uint8_t kConfirmChannel = 0x60;
  return CVelkConfirmTstFrameEncoder(trace, database).Encode(kConfirmChannel, confirm, bytes);
}

std::string WithMuxHeader(std::string_view payload) {
  std::string bytes("\xAC\xCA\x00\xFF"sv);
  bytes += static_cast<char>(payload.size());
  bytes += static_cast<char>(payload.size() >> 8);
  return bytes.append(payload);
}

// A confirm is laid out as a request is, and only its type differs.
bool SerializeDhlFrame(const HandleTrace& trace, const CVelkDbParser& database,
                       const PrimitiveMessage& confirm, std::string* bytes) {
  constexpr std::size_t kTypeOffset = 5;  // behind the synchronisation word and the flags
  constexpr char kConfirmType = 9;
  constexpr auto kClosingFrames =
      "\xAC\xDB\xCF\xE5\x00\x05\x06\x00\x01\x01\xDE\x12\x00\x00\x00\x01"
      "\x0E\x00\x40\x00\x70\x00\x02\x00\x50\x00\x00\x00\x00\xCC\xF9\xFF"sv;
  std::string frame;
  if (!CVelkRequestDhlFrameEncoder(trace, database).Encode(0, confirm, &frame) ||
      frame.size() > UINT16_MAX) {
    return false;
  }
  frame[kTypeOffset] = kConfirmType;
  *bytes = WithMuxHeader(frame) + WithMuxHeader(kClosingFrames);
  return true;
}

}  // namespace

const FrameUtProtocol kTstFrameUtEngine{"CTstFrameVelkUtEngine", "Encode failed",
                                        SerializeTstFrame};
const FrameUtProtocol kDhlFrameUtEngine{"CDhlFrameVelkUtEngine", "Encode Failed",
                                        SerializeDhlFrame};

IVelkFrameUtEngine::IVelkFrameUtEngine(const HandleTrace& trace, const LinkDatabases& databases,
                                       const FrameUtProtocol& protocol, Receiver receiver)
    : trace_(trace),
      factory_(trace, databases),
      protocol_(protocol),
      receiver_(std::move(receiver)) {}

bool IVelkFrameUtEngine::StartWorker() {
  try {
    worker_ = std::thread(&IVelkFrameUtEngine::Run, this);
    return true;
  } catch (const std::system_error& error) {
    trace_.Error().Print("IVelkFrameUtEngine::%s: %s", __func__, error.what());
    return false;
  }
}

void IVelkFrameUtEngine::StopWorker() {
  {
    const std::lock_guard guard(lock_);
    stopped_ = true;
    requests_.clear();
  }
  changed_.notify_one();
  if (worker_.joinable()) worker_.join();
}

bool IVelkFrameUtEngine::TrapMessage(const PrimitiveMessage& request) {
  trace_.Verbose().Print("IVelkFrameUtEngine::%s", __func__);
  const std::lock_guard guard(lock_);
  if (stopped_) return false;
  requests_.push_back({std::string(request.local), std::string(request.peer)});
  changed_.notify_one();
  return true;
}

void IVelkFrameUtEngine::Run() {
  for (;;) {
    std::unique_lock lock(lock_);
    changed_.wait(lock, [this] { return stopped_ || !requests_.empty(); });
    if (stopped_) return;
    const FtTaskMessage request = std::move(requests_.front());
    requests_.pop_front();
    lock.unlock();
    try {
      if (const auto confirm = factory_.CreateConfirm(request)) {
        DispatchUtFrameToCommEngine(*confirm);
      }
    } catch (const std::exception& error) {
      trace_.Error().Print("IVelkFrameUtEngine::%s: %s", __func__, error.what());
    }
  }
}

void IVelkFrameUtEngine::DispatchUtFrameToCommEngine(const FtTaskMessage& confirm) const {
  trace_.Verbose().Print("%s::%s ", protocol_.engine, __func__);
  std::string bytes;
  if (!protocol_.SerializeUtFrame(trace_, factory_.primitive().database(),
                                  {confirm.local, confirm.peer}, &bytes)) {
    trace_.Error().Print("%s::SerializeUtFrame: %s", protocol_.engine, protocol_.encode_failed);
  } else if (!receiver_(bytes)) {
    trace_.Error().Print("%s::%s: IO Control failed", protocol_.engine, __func__);
  }
}
