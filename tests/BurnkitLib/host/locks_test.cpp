#include "BurnkitLib/host/locks.h"

#include <gtest/gtest.h>

#include <atomic>
#include <thread>

#include "System/wait.h"
#include "support/asleep.h"

namespace burnkit {
namespace {

// A thread that takes the lock, says so, and keeps it until it is told.
template <class Sentry>
class Holder {
 public:
  explicit Holder(rwlock_class& lock)
      : m_thread([this, &lock] {
          m_id = sys::CurrentThreadId();
          m_id.notify_one();
          const Sentry sentry(lock);
          m_holds = true;
          m_holds.notify_one();
          m_leave.wait(false);
        }) {
    m_id.wait(0);
  }
  ~Holder() { Leave(); }

  void AwaitBlocked() const { AwaitSleep(m_id); }
  void AwaitHeld() const { m_holds.wait(false); }
  bool holds() const { return m_holds; }
  void Leave() {
    if (!m_thread.joinable()) return;
    m_leave = true;
    m_leave.notify_one();
    m_thread.join();
  }

 private:
  std::atomic<uint32_t> m_id = 0;
  std::atomic<bool> m_holds = false;
  std::atomic<bool> m_leave = false;
  std::thread m_thread;
};
using Reader = Holder<rwlock_read_sentry>;
using Writer = Holder<rwlock_write_sentry>;

TEST(RwLockThreads, AWriterLetsAllReadersInBeforeTheNextWriter) {
  rwlock_class lock("TEST->");
  Writer first(lock);
  first.AwaitHeld();
  Writer second(lock);
  second.AwaitBlocked();
  Reader reader(lock), other_reader(lock);
  reader.AwaitBlocked();
  other_reader.AwaitBlocked();
  EXPECT_FALSE(rwlock_read_sentry(lock, std::try_to_lock).locked());

  first.Leave();
  reader.AwaitHeld();
  other_reader.AwaitHeld();
  EXPECT_FALSE(second.holds());
  other_reader.Leave();
  EXPECT_FALSE(second.holds());
  reader.Leave();
  second.AwaitHeld();
}

TEST(RwLockThreads, AWaitingWriterDoesNotStopAThreadThatReadsAgain) {
  rwlock_class lock("TEST->");
  lock.read_lock();
  Writer writer(lock);
  writer.AwaitBlocked();
  EXPECT_TRUE(rwlock_read_sentry(lock).locked());
  EXPECT_FALSE(writer.holds());
  lock.read_unlock();
  writer.AwaitHeld();
}

TEST(RwLockTest, RefusesToReleaseWhatIsNotHeld) {
  rwlock_class lock("TEST->");
  EXPECT_FALSE(lock.read_unlock());
  EXPECT_FALSE(lock.write_unlock());
  lock.read_lock();
  EXPECT_FALSE(lock.write_unlock());
  EXPECT_FALSE(lock.write_trylock());
  EXPECT_TRUE(lock.read_unlock());
  EXPECT_TRUE(lock.write_trylock());
}

}  // namespace
}  // namespace burnkit
