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

// For the destructors of this library: whether they run because it is unloaded, when nobody else
// can be in its code, and not because the process exits. A dlclose in an exit handler counts as
// unloading only when that handler was registered after the library was loaded.
bool IsUnloading();

// How long those destructors wait for a callback, in milliseconds. When the library is unloaded
// there is no limit, since the callback returns into its code. A process that exits gives it a
// while: it may want a lock that the exiting thread holds, or an interpreter that has shut down.
std::uint32_t PatienceAtEnd();

}  // namespace sys
