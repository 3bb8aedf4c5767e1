// What a thread of this layer needs that calls the host program back.
#pragma once

#include <csignal>
#include <cstdint>
#include <optional>

namespace sys {

// While one lives, its thread has the signal mask of the host's thread from which it descends, and
// so have the programs and threads that the callback starts. Does nothing on a thread of the host.
// Not for observers of a log: they run all the time, and the host may have blocked a signal after
// their thread was started, to wait for it.
class HostSignals {
 public:
  HostSignals();
  ~HostSignals();
  HostSignals(const HostSignals&) = delete;
  HostSignals& operator=(const HostSignals&) = delete;

 private:
  const std::optional<sigset_t> host_;
  sigset_t own_;
};

// How long the destructors of this library wait for a callback, in milliseconds. When the library
// is unloaded there is no limit, since the callback returns into its code. A process that exits
// gives it a while: it may want a lock that the exiting thread holds, or an interpreter that has
// shut down. A dlclose in an exit handler counts as unloading only when that handler was registered
// after the library's first thread had started.
std::uint32_t PatienceAtEnd();

}  // namespace sys
