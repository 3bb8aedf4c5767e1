// What the library knows and doesn't export. A two-way channel of messages between two processes of
// one user. The server makes it, the client finds it by its name. One thread uses an end.
#pragma once

#include <atomic>
#include <optional>
#include <string>
#include <string_view>

namespace sys {

class NamedPipeEndpoint {
 public:
  explicit NamedPipeEndpoint(bool is_server) : is_server_(is_server) {}
  ~NamedPipeEndpoint() { Close(); }
  NamedPipeEndpoint(const NamedPipeEndpoint&) = delete;
  NamedPipeEndpoint& operator=(const NamedPipeEndpoint&) = delete;

  // False when another server has the name, or when a client finds none.
  bool Open(std::string_view name);
  void Close();
  // The server waits for its client, until another thread sets `stop`.
  bool Connect(const std::atomic<bool>& stop);

  bool Write(std::string_view message);
  // Never waits: empty when there is no message, nothing when the other end is gone.
  std::optional<std::string> Read();

 private:
  const bool is_server_;
  int listener_ = -1;
  int connection_ = -1;
};

}  // namespace sys
