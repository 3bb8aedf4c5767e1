// The host's end of the line, as a test types it.
#pragma once

#include <fcntl.h>
#include <poll.h>
#include <unistd.h>

#include <string>

#include "support/hex.h"

class Host {
 public:
  explicit Host(const std::string& device) : port_(open(device.c_str(), O_RDWR | O_NOCTTY)) {}
  ~Host() { close(port_); }
  Host(const Host&) = delete;
  Host& operator=(const Host&) = delete;

  bool IsOpen() const { return port_ >= 0; }

  void Send(const std::string& hex) {
    const std::string bytes = FromHex(hex);
    [[maybe_unused]] const ssize_t written = write(port_, bytes.data(), bytes.size());
  }

  // Less than asked for when no more comes within the time.
  std::string Receive(std::size_t count, int timeout_ms = 5000) {
    std::string bytes;
    pollfd wait{port_, POLLIN, 0};
    while (bytes.size() < count && poll(&wait, 1, timeout_ms) > 0) {
      char block[4096];
      const ssize_t got = read(port_, block, std::min(sizeof block, count - bytes.size()));
      if (got <= 0) break;
      bytes.append(block, static_cast<std::size_t>(got));
    }
    return ToHex(bytes);
  }

 private:
  int port_;
};
