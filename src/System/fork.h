// What a forked child may need.
#pragma once

#include <pthread.h>

#include <ctime>
#include <mutex>

namespace sys {

// A child has none of its parent's other threads, so it would wait for ever for a lock that one of
// them held. With this the process only forks while nobody has it. `the_lock` is a lambda without
// captures that gives a std::mutex&. A lock under which others are taken is registered after them.
template <class TheLock>
int HoldWhileForking(TheLock /*the_lock*/) {
  return pthread_atfork([] { TheLock()().lock(); }, [] { TheLock()().unlock(); },
                        [] { TheLock()().unlock(); });
}

// localtime_r has a lock of its own, which isn't free in each child: call it here alone.
std::tm LocalCalendar(std::time_t time);

}  // namespace sys
