#include "System/named_pipe.h"

#include <poll.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>

#include <cerrno>
#include <cstddef>
#include <utility>

#include "System/descriptor.h"

namespace sys {
namespace {

bool BelongsToThisUser(int socket) {
  ucred peer{};
  socklen_t size = sizeof peer;
  return getsockopt(socket, SOL_SOCKET, SO_PEERCRED, &peer, &size) == 0 && peer.uid == geteuid();
}

}  // namespace

bool NamedPipeEndpoint::Open(std::string_view name) {
  Close();
  // A zero before the name: it is no file, and goes with the server.
  sockaddr_un address{AF_UNIX, {}};
  if (name.size() >= sizeof address.sun_path) return false;
  name.copy(address.sun_path + 1, name.size());
  const auto* const target = reinterpret_cast<const sockaddr*>(&address);
  const auto length = static_cast<socklen_t>(offsetof(sockaddr_un, sun_path) + 1 + name.size());
  int& end = is_server_ ? listener_ : connection_;
  FillStandardStreams();
  end = socket(AF_UNIX, SOCK_SEQPACKET | SOCK_CLOEXEC, 0);
  const bool is_open = is_server_ ? bind(end, target, length) == 0 && listen(end, 1) == 0
                                  : connect(end, target, length) == 0 && BelongsToThisUser(end);
  if (!is_open) Close();
  return is_open;
}

void NamedPipeEndpoint::Close() {
  for (int* const socket : {&listener_, &connection_}) {
    if (*socket >= 0) close(std::exchange(*socket, -1));
  }
}

bool NamedPipeEndpoint::Connect(const std::atomic<bool>& stop) {
  constexpr int kStepMs = 50;
  pollfd client{listener_, POLLIN, 0};
  while (connection_ < 0 && listener_ >= 0 && !stop) {
    if (poll(&client, 1, kStepMs) <= 0) continue;
    connection_ = accept4(listener_, nullptr, nullptr, SOCK_CLOEXEC);
    if (connection_ < 0) return false;
    if (!BelongsToThisUser(connection_)) close(std::exchange(connection_, -1));
  }
  return connection_ >= 0;
}

bool NamedPipeEndpoint::Write(std::string_view message) {
  if (message.empty()) return connection_ >= 0;  // the reader would take it for the end
  return send(connection_, message.data(), message.size(), MSG_NOSIGNAL) ==
         static_cast<ssize_t>(message.size());
}

std::optional<std::string> NamedPipeEndpoint::Read() {
  const ssize_t length = recv(connection_, nullptr, 0, MSG_DONTWAIT | MSG_PEEK | MSG_TRUNC);
  if (length < 0 && (errno == EAGAIN || errno == EINTR)) return "";
  if (length <= 0) return std::nullopt;
  std::string message(length, '\0');
  if (recv(connection_, message.data(), message.size(), MSG_DONTWAIT) != length)
    return std::nullopt;
  return message;
}

}  // namespace sys
