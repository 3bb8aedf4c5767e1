// The bytes of a line as packets, and back: frames, flow control and tunnels are undone.
#pragma once

#include <atomic>
#include <cstddef>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "simulator/frames/framing.h"

namespace simulator {

class Stream {
 public:
  // With `protocol`, messages in another one are rubbish. The tunnel of `raw_modem` carries no
  // messages: its bytes come and go as they are, in packets of the kind kTunnel.
  Stream(FlowControl flow_control, std::optional<Protocol> protocol, unsigned raw_modem)
      : flow_control_(flow_control), protocol_(protocol), raw_modem_(raw_modem) {}

  // One thread reads. Packets that have come whole are handed on at once.
  using Handler = std::function<void(const Packet& packet)>;
  void Read(std::string_view bytes, const Handler& handler);
  void ForgetRest();  // of a packet that will never be whole

  std::string Write(const Packet& packet) const;

  // How many bytes of the host belonged to no frame, or to a damaged one.
  std::size_t Rubbish() const { return rubbish_; }

 private:
  void CutFrames(std::string* received, const std::optional<Tunnel>& tunnel,
                 const Handler& handler);
  bool Take(Packet* packet, const std::optional<Tunnel>& tunnel, const Handler& handler);

  const FlowControl flow_control_;
  const std::optional<Protocol> protocol_;
  const unsigned raw_modem_;
  std::string received_;
  std::map<unsigned, std::string> tunnels_;  // what came through each
  std::atomic<std::size_t> rubbish_ = 0;
};

}  // namespace simulator
