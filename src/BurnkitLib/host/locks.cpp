#include "BurnkitLib/host/locks.h"

namespace burnkit {

void rwlock_class::read_lock() {
  std::unique_lock guard(m_guard);
  ++m_waiting_readers;
  m_readers.wait(guard, [&] { return !m_writer_active; });
  --m_waiting_readers;
  ++m_active_readers;
}

bool rwlock_class::read_trylock() {
  std::lock_guard guard(m_guard);
  if (m_writer_active) return false;
  ++m_active_readers;
  return true;
}

bool rwlock_class::read_unlock() {
  std::lock_guard guard(m_guard);
  if (m_active_readers == 0) return false;
  if (--m_active_readers == 0) m_writers.notify_one();
  return true;
}

void rwlock_class::write_lock() {
  std::unique_lock guard(m_guard);
  m_writers.wait(guard, [&] { return MayWrite(); });
  m_writer_active = true;
}

bool rwlock_class::write_trylock() {
  std::lock_guard guard(m_guard);
  if (!MayWrite()) return false;
  m_writer_active = true;
  return true;
}

bool rwlock_class::write_unlock() {
  std::lock_guard guard(m_guard);
  if (!m_writer_active) return false;
  m_writer_active = false;
  if (m_waiting_readers) {
    m_readers.notify_all();
  } else {
    m_writers.notify_one();
  }
  return true;
}

}  // namespace burnkit
