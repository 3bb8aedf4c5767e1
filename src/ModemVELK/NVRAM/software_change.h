// What a handle knows of a change of its target's software, and the exports' work with it that is
// the same for both processors (velk/nvram_change.h).
#pragma once

#include <cstdint>
#include <map>
#include <mutex>
#include <optional>
#include <span>
#include <string>
#include <utility>
#include <vector>

#include "ModemVELK/NVRAM/modem_slot.h"
#include "ModemVELK/NVRAM/nvram_database.h"
#include "VelkHandle/message.h"
#include "velk/nvram_types.h"

struct SWC_ChangedLID {
  static constexpr std::uint16_t kNoVersion = 0xFFFF;

  std::uint32_t lid_enum = 0;
  std::string lid_name = "UNKNOWN";
  std::uint16_t old_ver = kNoVersion;
  std::uint16_t new_ver = kNoVersion;
};

struct SWC_CompareResult {
  std::vector<SWC_ChangedLID> m_NewAddLIDList, m_ModifiedLIDList, m_DeletedLIDList;
  std::int64_t m_NewNvramSize = 0;  // in the target's file system
};

// By the LIDs' numbers.
using SW_ChangeList = std::map<std::uint32_t, SWC_ChangedLID>;

// Any thread may call. Its lock is never held while a database loads or a target is asked.
class SoftwareChange final : public IHandleState {
 public:
  struct Side {
    SWC_CompareResult comparison;
    // By ModemSlot. A modem has none until it is constructed.
    std::map<std::size_t, SW_ChangeList> m_SW_ChangeList;
    // Which write was a LID's last one: a list that was on its way meanwhile still names it.
    std::map<std::pair<std::size_t, std::uint32_t>, std::uint64_t> written;
    std::uint64_t writes = 0;
  };
  struct Import {
    std::span<const LID_Info> multiple_lids;  // the caller's
    int first_system_record_size = 0;
  };

  // Gives function(side), under the lock.
  template <class Function>
  auto With(NvramSide side, Function function) {
    const std::lock_guard guard(lock_);
    return function(side == NvramSide::kAp ? ap_ : modem_);
  }
  // It serves both processors.
  Import import();
  void SetImport(const Import& import);

 private:
  void Reset() override;
  void ResetState() override;
  void ForgetTarget() override;

  std::mutex lock_;
  Side modem_, ap_;
  Import import_;
};

// --- software_change.cpp

// For a record that the target has written.
void VELK_NVRAM_SWC_RemoveFromChangedList_r(VELK_HANDLE& handle, NvramSide side, std::uint32_t lid);

// Fills a caller's element, with a line in the trace that begins with `change`.
void FillLidInfo(const CVELKFunLogSentry& call, const SWC_ChangedLID& lid,
                 const std::string& change, LID_Info* info);
// "[S/W CHANGE]: [  ? ->v003]"
std::string ChangeText(const SWC_ChangedLID& lid);

// A copy of the handle's list. Nothing, with a line in the trace, when it isn't constructed.
std::optional<SW_ChangeList> GetChangeList(const CVELKFunLogSentry& call, NvramSide side);
VELK_RESULT GetAllChangedLIDCount(const CVELKFunLogSentry& call, NvramSide side, int* count);
VELK_RESULT GetAllChangedLIDName(const CVELKFunLogSentry& call, NvramSide side, LID_Info* array,
                                 int capacity);
VELK_RESULT QueryIfLIDChanged(const CVELKFunLogSentry& call, const NvramSource& source,
                              const char* name, LID_STATUS* result);

// --- comparison.cpp

VELK_RESULT ImportData(const CVELKFunLogSentry& call, const LID_Info* array, int count,
                       int first_system_record_size);

// Each may be null.
struct ComparedCounts {
  int *added, *modified, *deleted;
};
// Both databases are loaded. The path of the new one is for the trace.
VELK_RESULT CompareDatabases(NvramSide side, const NvramDatabase& old_one,
                             const NvramDatabase& new_one, const std::string& path,
                             const ComparedCounts& counts);

struct LidArray {
  LID_Info* elements;  // may be null
  int capacity;
};
VELK_RESULT GetCompareResult(const CVELKFunLogSentry& call, NvramSide side, LidArray added,
                             LidArray modified, LidArray deleted);

VELK_RESULT CheckFreeSpace(const CVELKFunLogSentry& call, NvramSide side, const Message& message,
                           VELK_NVRAM_DiskInfoCallback callback, std::int16_t* token, void* user);
