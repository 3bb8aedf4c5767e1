#include "ComEngine/ipc_channel.h"

#include <vector>

#include "ComEngine/com_engine.h"
#include "ComEngine/engine_log.h"
#include "System/system.h"

namespace {

constexpr std::uint32_t kSlotSize = 65'536;
constexpr std::uint32_t kLargestMessage = kSlotSize - 4;

}  // namespace

bool IpcChannel::Start() {
  if (receiver_ != nullptr && OpenSlots() && StartReceiveThread([this] { RxThreadProc(); })) {
    return true;
  }
  Close();
  return false;
}

bool IpcChannel::OpenSlots() {
  const std::lock_guard names(names_lock_);
  if (!receive_.Open(receive_name_, kSlotSize, true)) {
    const std::uint32_t error = sys::LastError();
    if (error == sys::kErrorBusy) {
      EngineLogStream("ERROR")
          << "[CShare] Connect Event Already Exist, connect to the same instance now!";
    } else {
      EngineLogStream("ERROR") << "[CShare] Create Connect Event fail! GetLastError : " << error;
    }
    return false;
  }
  const std::lock_guard guard(write_lock_);
  return send_.Open(send_name_, kSlotSize);
}

void IpcChannel::RequestStop() {
  CommChannel::RequestStop();
  receive_.Cancel();
  send_.Cancel();
}

void IpcChannel::Close() {
  if (StopReceiveThread()) EngineLogPrintf(1, "[IPC] Stop RXThread");
  receive_.Close();
  const std::lock_guard guard(write_lock_);
  send_.Close();
}

bool IpcChannel::Write(const std::uint8_t* data, std::uint32_t length) {
  if (IsStopped() || length == 0 || length > kLargestMessage) return false;
  const std::lock_guard guard(write_lock_);
  const std::uint32_t timeout_ms = write_timeout_ms_;
  if (send_.Write(data, length, timeout_ms) > 0) return true;
  EngineLogStream("ERROR") << "[CShare] Wait Vodrin read event failed. timeout: " << timeout_ms;
  return false;
}

std::string IpcChannel::GetDescription() const {
  const std::lock_guard guard(names_lock_);
  return receive_name_;
}

int IpcChannel::Ioctl(std::uint32_t code, void* first, void* /*second*/) {
  if (first == nullptr) return -1;
  if (code == kSetIpcWait) {
    write_timeout_ms_ = *static_cast<const std::uint32_t*>(first);
    return 0;
  }
  if (code != kSetIpcNames) return -1;
  const auto& names = *static_cast<const IpcNames*>(first);
  const std::lock_guard guard(names_lock_);
  if (names.send != nullptr) send_name_ = names.send;
  if (names.receive != nullptr) receive_name_ = names.receive;
  return 0;
}

void IpcChannel::RxThreadProc() {
  std::vector<std::uint8_t> buffer;
  if (add_mux_header_) buffer = {0xAC, 0xCA, 0x00, 0xFF, 0, 0};  // source 0, then the length
  const std::size_t header = buffer.size();
  buffer.resize(header + kLargestMessage);
  while (!StopRequested(0)) {
    const std::uint32_t size = receive_.Read(buffer.data() + header, kLargestMessage);
    if (size == 0) continue;
    if (header != 0) {
      buffer[4] = size & 0xFF;
      buffer[5] = size >> 8;
    }
    receiver_->Feed(buffer.data(), header + size);
    CountReceived(size);
  }
}
