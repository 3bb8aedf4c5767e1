// The link to the modem simulator on the same computer: a message slot in shared memory for each
// direction. The simulator opens the same two names and plays the opposite part.
#pragma once

#include <mutex>

#include "ComEngine/channel.h"
#include "System/shmslot.h"

using CShare = sys::SharedSlot;

struct IpcNames {
  const char* send = nullptr;  // null keeps the name
  const char* receive = nullptr;
};

class IpcChannel final : public CommChannel {
 public:
  // With `add_mux_header` each received message gets the header that the demultiplexer looks for.
  IpcChannel(std::atomic<std::uint64_t>* received_bytes, bool add_mux_header)
      : CommChannel(received_bytes), add_mux_header_(add_mux_header) {}
  ~IpcChannel() override { Close(); }

  bool Start() override;
  void RequestStop() override;
  void Close() override;
  bool Write(const std::uint8_t* data, std::uint32_t length) override;
  std::string GetDescription() const override;

 protected:
  int Ioctl(std::uint32_t code, void* first, void* second) override;

 private:
  bool OpenSlots();
  void RxThreadProc();

  const bool add_mux_header_;
  std::atomic<std::uint32_t> write_timeout_ms_{6000};

  mutable std::mutex names_lock_;
  std::string send_name_ = "TRAWLIX_UT";
  std::string receive_name_ = "UT_TRAWLIX";

  CShare receive_;
  std::mutex write_lock_;  // guards the other slot
  CShare send_;
};
