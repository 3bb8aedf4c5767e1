// Reads or blows the fuses of one chip.
#pragma once

#include <memory>
#include <vector>

#include "BurnkitLib/efuse/efuse_comm.h"
#include "BurnkitLib/efuse/efuse_records.h"

namespace burnkit {

// An object serves one call, on one thread.
class EfuseBase {
 public:
  // Null when the chip's fuses aren't known, or can't be reached on this link. Sends nothing.
  static std::unique_ptr<EfuseBase> Create(EfuseLink link, bool for_writing);
  virtual ~EfuseBase() = default;

  STATUS_E WriteAll(const EfuseRecords& records);
  STATUS_E ReadAll(const EfuseRecords& records);

 protected:
  // Runs `close` when the scope is left, however that is.
  class Guard {
   public:
    Guard(EfuseComm& comm, std::function<void()> close) : m_comm(comm), m_close(std::move(close)) {}
    ~Guard();
    Guard(const Guard&) = delete;

   private:
    EfuseComm& m_comm;
    const std::function<void()> m_close;
  };

  explicit EfuseBase(const EfuseLink& link) : m_comm(link) {}

  // Their result is that of m_comm.
  virtual void Write(const EfuseRecords& records) = 0;
  virtual void Read(const EfuseRecords& records) = 0;

  // Comes before the first byte of a blow, and fails without one.
  void NeedUnlockWord();
  // For the words there that lack a 1. Behind a lock they would stay so, and trying would blow the
  // copies that protect them, and mark the chip.
  void RefuseLocked(const std::vector<uint32_t>& addresses);

  EfuseComm m_comm;
  uint32_t m_unlock_word = 0;
};

}  // namespace burnkit
