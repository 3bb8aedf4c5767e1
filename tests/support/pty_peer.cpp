#include "support/pty_peer.h"

#include <poll.h>
#include <unistd.h>

#include <array>
#include <chrono>
#include <stdexcept>

namespace {

bool WaitFor(int file, short events, std::chrono::steady_clock::time_point end) {
  const auto left =
      std::chrono::ceil<std::chrono::milliseconds>(end - std::chrono::steady_clock::now());
  pollfd wait{file, events, 0};
  return left.count() > 0 && poll(&wait, 1, static_cast<int>(left.count())) > 0;
}

}  // namespace

void PtyPeer::Send(std::string_view bytes) {
  const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(5);
  while (!bytes.empty()) {
    const ssize_t sent = write(terminal_.Line(), bytes.data(), bytes.size());
    if (sent > 0) {
      bytes.remove_prefix(static_cast<std::size_t>(sent));
    } else if (!WaitFor(terminal_.Line(), POLLOUT, end)) {
      throw std::runtime_error("Nobody reads what the peer sends");
    }
  }
}

// `wanted` says how many more bytes may be taken; 0 ends it.
template <class Wanted>
std::string PtyPeer::ReceiveWhile(Wanted wanted, int timeout_ms) {
  const auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(timeout_ms);
  std::string received;
  std::array<char, 65536> block;
  while (const std::size_t most = wanted(received)) {
    if (!WaitFor(terminal_.Line(), POLLIN, end)) break;
    const ssize_t got = read(terminal_.Line(), block.data(), std::min(most, block.size()));
    if (got <= 0) break;
    received.append(block.data(), static_cast<std::size_t>(got));
  }
  return received;
}

std::string PtyPeer::Receive(std::size_t count, int timeout_ms) {
  return ReceiveWhile([=](const std::string& received) { return count - received.size(); },
                      timeout_ms);
}

std::string PtyPeer::ReceiveUntil(std::string_view pattern, int timeout_ms) {
  return ReceiveWhile(
      [=](const std::string& received) { return received.ends_with(pattern) ? 0u : 1u; },
      timeout_ms);
}
