// The host's end of the line, with just enough TST to ask a target.
#pragma once

#include <fcntl.h>
#include <poll.h>
#include <unistd.h>

#include <algorithm>
#include <cstdint>
#include <cstring>
#include <string>
#include <string_view>

#include "messages/modem/link.h"
#include "support/bytes.h"

class Host {
 public:
  explicit Host(const std::string& device) : port_(open(device.c_str(), O_RDWR | O_NOCTTY)) {}
  ~Host() { close(port_); }
  Host(const Host&) = delete;
  Host& operator=(const Host&) = delete;

  void Write(std::string_view bytes) {
    [[maybe_unused]] const ssize_t written = write(port_, bytes.data(), bytes.size());
  }
  // Less than asked for when no more comes in time, or ever.
  std::string Read(std::size_t count, int timeout_ms = 5000) {
    std::string bytes(count, '\0');
    std::size_t size = 0;
    pollfd wait{port_, POLLIN, 0};
    while (size < count && poll(&wait, 1, timeout_ms) > 0) {
      const ssize_t got = read(port_, bytes.data() + size, count - size);
      if (got <= 0) break;
      size += static_cast<std::size_t>(got);
    }
    bytes.resize(size);
    return bytes;
  }

  template <class Message>
  void Ask(std::uint16_t id, Message message, std::uint16_t token = 1, std::string payload = {}) {
    message.header.id = id;
    message.header.token = token;
    modem::tst_inject_primitive_header_struct header{};
    header.local_len = sizeof message;
    if (!payload.empty()) payload.insert(0, 8, '\0');
    header.peer_len = static_cast<std::uint16_t>(payload.size());
    std::string frame(reinterpret_cast<const char*>(&header), sizeof header);
    frame.append(reinterpret_cast<const char*>(&message), sizeof message);
    frame += payload;
    frame.insert(0, {static_cast<char>(frame.size() >> 8), static_cast<char>(frame.size()), 0x64});
    char checksum = 0x55;
    for (const char byte : frame) checksum ^= byte;
    frame += checksum;
    std::string escaped = "\x55";
    for (const char byte : frame) {
      if (byte == 0x55 || byte == 0x5A) escaped += '\x5A';
      escaped += byte == 0x55 ? '\1' : byte;
    }
    Write(escaped);
  }

  // The message of the next good frame; empty when none comes in time.
  std::string Answer(int timeout_ms = 5000) {
    const std::string head = Escaped(4, timeout_ms);
    if (head.size() < 4) return {};
    const auto byte = [&](int i) { return static_cast<std::uint8_t>(head[i]); };
    const std::string rest = Escaped((byte(1) << 8 | byte(2)), timeout_ms);
    char checksum = 0;
    for (const char value : head + rest) checksum ^= value;
    const std::size_t begin = sizeof(modem::tst_log_prim_header_struct);
    return checksum == 0 && rest.size() > begin ? rest.substr(begin, rest.size() - begin - 1) : "";
  }
  template <class Message>
  Message Answer(int timeout_ms = 5000) {
    const std::string bytes = Answer(timeout_ms);
    Message message{};
    std::memcpy(&message, bytes.data(), std::min(bytes.size(), sizeof message));
    return message;
  }

 private:
  std::string Escaped(std::size_t count, int timeout_ms) {
    std::string bytes;
    while (bytes.size() < count) {
      std::string byte = Read(1, timeout_ms);
      if (byte == "\x5A" && (byte = Read(1, timeout_ms)) == "\1") byte = "\xA5";
      if (byte.empty()) break;
      bytes += byte;
    }
    return bytes;
  }

  int port_;
};
