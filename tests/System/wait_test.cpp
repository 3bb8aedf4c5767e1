#include "System/wait.h"

#include <gtest/gtest.h>
#include <pthread.h>
#include <sys/wait.h>
#include <unistd.h>

#include <atomic>
#include <csignal>
#include <functional>
#include <future>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

#include "System/callback.h"
#include "System/fork.h"
#include "System/system.h"
#include "support/asleep.h"
#include "support/signal_mask.h"

namespace sys {
namespace {

constexpr int kTimeout = -1;
constexpr int kFailure = -2;

int Code(const WaitResult& result) {
  return result.status == WaitStatus::kSignalled ? static_cast<int>(result.index)
         : result.status == WaitStatus::kTimeout ? kTimeout
                                                 : kFailure;
}

TEST(Wait, TakesTheLowestOrAllOrNone) {
  const struct {
    const char* before;
    bool all;
    int result;
    const char* after;
  } kCases[] = {
      {"000", false, kTimeout, "000"}, {"001", false, 2, "000"},
      {"011", false, 1, "001"},        {"111", false, 0, "011"},
      {"000", true, kTimeout, "000"},  {"110", true, kTimeout, "110"},
      {"111", true, 0, "000"},
  };
  for (const Reset reset : {Reset::kAutomatic, Reset::kManual}) {
    for (const auto& c : kCases) {
      std::vector<Handle> events;
      for (const char state : std::string(c.before)) {
        events.push_back(CreateEvent(reset, state == '1'));
      }
      EXPECT_EQ(Code(WaitForMany(events, c.all, 0)), c.result) << c.before;
      std::string after;
      for (const Handle event : events) {
        after += Wait(event, 0).status == WaitStatus::kSignalled ? '1' : '0';
        EXPECT_TRUE(CloseHandle(event));
      }
      EXPECT_EQ(after, reset == Reset::kManual ? c.before : c.after) << c.before;
    }
  }
}

TEST(Wait, RefusesWhatIsNotThere) {
  const Handle event = CreateEvent(Reset::kManual, true);
  const Handle closed = CreateEvent(Reset::kManual, true);
  EXPECT_TRUE(CloseHandle(closed));
  const Handle semaphore = CreateSemaphore(0, 1);
  for (const Handle handle : {closed, kNoHandle, Handle{3}, ~Handle{0}}) {
    SetLastError(kErrorNone);
    EXPECT_EQ(Code(Wait(handle, kForever)), kFailure);
    EXPECT_EQ(LastError(), kErrorInvalidHandle);
    EXPECT_EQ(Code(WaitForMany(std::vector{event, handle}, false, kForever)), kFailure);
    EXPECT_FALSE(SetEvent(handle));
    EXPECT_FALSE(CloseHandle(handle));
  }
  EXPECT_FALSE(SetEvent(semaphore));
  EXPECT_FALSE(ReleaseSemaphore(event));
  EXPECT_EQ(Code(WaitForMany({}, true, kForever)), kFailure);
  EXPECT_EQ(Code(WaitForMany(std::vector{event, event}, true, kForever)), kFailure);
  CloseHandle(event);
  CloseHandle(semaphore);
}

TEST(Wait, CountsASemaphoreUpToItsMaximum) {
  EXPECT_EQ(CreateSemaphore(2, 1), kNoHandle);
  EXPECT_EQ(CreateSemaphore(-1, 1), kNoHandle);
  const Handle semaphore = CreateSemaphore(1, 2);
  EXPECT_TRUE(ReleaseSemaphore(semaphore));
  EXPECT_FALSE(ReleaseSemaphore(semaphore));
  EXPECT_EQ(Code(Wait(semaphore, 0)), 0);
  EXPECT_EQ(Code(Wait(semaphore, 0)), 0);
  EXPECT_EQ(Code(Wait(semaphore, 1)), kTimeout);
  CloseHandle(semaphore);
}

TEST(Wait, SharesAnEventByItsName) {
  const Handle event = CreateEvent(Reset::kManual, false, "name");
  const Handle opened = OpenEvent("name");
  EXPECT_EQ(Code(Wait(opened, 0)), kTimeout);
  EXPECT_TRUE(SetEvent(event));
  EXPECT_TRUE(CloseHandle(event));
  EXPECT_EQ(Code(Wait(opened, 0)), 0);
  EXPECT_TRUE(CloseHandle(opened));
  EXPECT_EQ(OpenEvent("name"), kNoHandle);
}

// As an interpreter does that has shut down, when a callback calls it.
TEST(Wait, NoticesAThreadThatEndsItself) {
  const Handle thread = StartThread([] { pthread_exit(nullptr); }, kPriorityInherited);
  EXPECT_EQ(Code(Wait(thread, 10'000)), 0);
  CloseHandle(thread);
}

TEST(Wait, LeavesSignalsToTheThreadsOfTheHost) {
  sigset_t before, after, blocked;
  pthread_sigmask(SIG_BLOCK, nullptr, &before);
  const Handle thread =
      StartThread([&] { pthread_sigmask(SIG_BLOCK, nullptr, &blocked); }, kPriorityInherited);
  EXPECT_EQ(Code(Wait(thread, 10'000)), 0);
  CloseHandle(thread);
  for (const int signal : {SIGTERM, SIGINT, SIGCHLD, SIGALRM, SIGUSR1}) {
    EXPECT_EQ(sigismember(&blocked, signal), 1) << signal;
  }
  EXPECT_EQ(sigismember(&blocked, SIGSEGV), 0);
  pthread_sigmask(SIG_BLOCK, nullptr, &after);
  EXPECT_EQ(sigismember(&after, SIGTERM), sigismember(&before, SIGTERM));
}

// A thread may start further ones, also in a callback.
TEST(Wait, CallsTheHostBackWithItsSignals) {
  const auto expect_signals_of_host = [] {
    EXPECT_TRUE(IsBlocked(SIGTERM));
    {
      const HostSignals signals;
      const HostSignals again;
      EXPECT_FALSE(IsBlocked(SIGTERM));
    }
    EXPECT_TRUE(IsBlocked(SIGTERM));
  };
  const auto run = [](const std::function<void()>& body) {
    const Handle thread = StartThread(body, kPriorityInherited);
    EXPECT_EQ(Code(Wait(thread, 10'000)), 0);
    CloseHandle(thread);
  };
  run([&] {
    expect_signals_of_host();
    run(expect_signals_of_host);
    const HostSignals signals;
    run(expect_signals_of_host);
  });
}

TEST(Fork, WaitsForTheLocksThatAChildNeeds) {
  static std::mutex lock;
  ASSERT_EQ(HoldWhileForking([]() -> std::mutex& { return lock; }), 0);
  std::promise<void> locked;
  std::thread other([&] {
    const std::lock_guard guard(lock);
    locked.set_value();
    Sleep(50);
  });
  locked.get_future().wait();
  const pid_t child = fork();
  if (child == 0) _exit(lock.try_lock() ? 0 : 1);
  int status = -1;
  EXPECT_EQ(waitpid(child, &status, 0), child);
  EXPECT_EQ(status, 0);
  other.join();
}

// Threads that each wait once for the same handles; all sleep when the constructor returns.
class Waiters {
 public:
  Waiters(int count, const std::vector<Handle>& handles, bool all = false) {
    for (int i = 0; i < count; ++i) {
      std::uint32_t id = 0;
      const auto body = [this, handles, all] {
        last_ = Code(WaitForMany(handles, all, kForever));
        ReleaseSemaphore(ended_);
      };
      threads_.push_back(StartThread(body, kPriorityInherited, &id));
      AwaitSleep(id);
    }
  }
  ~Waiters() {
    WaitForMany(threads_, true, kForever);
    for (const Handle thread : threads_) CloseHandle(thread);
    CloseHandle(ended_);
  }

  // Whether exactly `count` of them end, the last with this result.
  bool End(int count, int result) {
    for (int i = 0; i < count; ++i) {
      if (Code(Wait(ended_, 10'000)) != 0) return false;
    }
    return last_ == result && Code(Wait(ended_, 0)) == kTimeout;
  }

 private:
  std::atomic<int> last_{kFailure};
  Handle ended_ = CreateSemaphore(0, 100);
  std::vector<Handle> threads_;
};

TEST(WaitThreads, PulseReleasesThoseThatWaitNow) {
  const Handle other = CreateEvent(Reset::kManual, false);
  const Handle manual = CreateEvent(Reset::kManual, false);
  {
    Waiters waiters(3, {other, manual});
    EXPECT_TRUE(PulseEvent(manual));
    EXPECT_TRUE(waiters.End(3, 1));
    EXPECT_EQ(Code(Wait(manual, 0)), kTimeout);
  }
  const Handle automatic = CreateEvent(Reset::kAutomatic, false);
  EXPECT_TRUE(PulseEvent(automatic));
  {
    Waiters waiters(3, {other, automatic});
    for (int i = 0; i < 3; ++i) {
      EXPECT_TRUE(PulseEvent(automatic));
      EXPECT_TRUE(waiters.End(1, 1));
    }
  }
  for (const Handle handle : {other, manual, automatic}) CloseHandle(handle);
}

TEST(WaitThreads, AShortSignalIsNeverLost) {
  const Handle event = CreateEvent(Reset::kManual, false);
  for (int i = 0; i < 50; ++i) {
    Waiters waiters(2, {event});
    SetEvent(event);
    ResetEvent(event);
    ASSERT_TRUE(waiters.End(2, 0));
  }
  CloseHandle(event);
}

TEST(WaitThreads, AWaitForAllLeavesWhatItCannotComplete) {
  const Handle first = CreateEvent(Reset::kAutomatic, false);
  const Handle second = CreateSemaphore(0, 1);
  Waiters both(1, {first, second}, true);
  SetEvent(first);
  EXPECT_EQ(Code(Wait(first, 0)), 0);
  ReleaseSemaphore(second);
  EXPECT_TRUE(both.End(0, kFailure));
  SetEvent(first);
  EXPECT_TRUE(both.End(1, 0));
  EXPECT_EQ(Code(Wait(second, 0)), kTimeout);
  CloseHandle(first);
  CloseHandle(second);
}

TEST(WaitThreads, ClosingAHandleEndsItsWaits) {
  const Handle event = CreateEvent(Reset::kManual, false);
  Waiters waiters(3, {event});
  CloseHandle(event);
  EXPECT_TRUE(waiters.End(3, kFailure));
}

TEST(WaitThreads, EachCountGoesToOneThread) {
  constexpr int kCount = 2000;
  const Handle stop = CreateEvent(Reset::kManual, false);
  const Handle work = CreateSemaphore(0, kCount);
  std::atomic<int> taken{0};
  std::vector<Handle> threads;
  for (int i = 0; i < 4; ++i) {
    threads.push_back(StartThread(
        [&] {
          while (Code(WaitForMany(std::vector{work, stop}, false, kForever)) == 0) ++taken;
        },
        kPriorityInherited));
  }
  for (int i = 0; i < kCount; ++i) EXPECT_TRUE(ReleaseSemaphore(work));
  SetEvent(stop);
  EXPECT_EQ(Code(WaitForMany(threads, true, 10'000)), 0);
  EXPECT_EQ(taken, kCount);
  for (const Handle thread : threads) CloseHandle(thread);
  CloseHandle(work);
  CloseHandle(stop);
}

TEST(WaitThreads, AThreadIsAnnouncedBeforeItRuns) {
  for (const std::uint32_t priority : {0u, 1u, 2u, 3u, 7u}) {
    std::uint32_t announced = 0;
    std::uint32_t seen = 0;
    std::uint32_t own = 0;
    std::uint32_t id = 0;
    const Handle thread = StartThread(
        [&] {
          seen = announced;
          own = CurrentThreadId();
        },
        priority, &id, [&](std::uint32_t new_id) { announced = new_id; });
    EXPECT_EQ(Code(Wait(thread, 10'000)), 0);
    EXPECT_EQ(Code(Wait(thread, 0)), 0);
    EXPECT_NE(id, CurrentThreadId());
    EXPECT_EQ(seen, id);
    EXPECT_EQ(own, id);
    CloseHandle(thread);
  }
}

}  // namespace
}  // namespace sys
