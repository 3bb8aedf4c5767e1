#include "VelkHandle/handle_table.h"

#include <pthread.h>

#include <algorithm>
#include <chrono>
#include <exception>
#include <string>

#include "CommonUtility/Portable/system.h"
#include "System/callback.h"
#include "System/system.h"
#include "VelkHandle/processor.h"

std::atomic<int> g_DefaultHandle{0};

namespace {

// The first handle's is that of the library, which may have written already; the others are
// numbered in the order of their making.
TLogger::ILogger* MakeLogger(int index) {
  std::string name = kLibraryLogger;
  for (int number = 1; index != 0 && TLogger::GetLogger(name.c_str(), false, false) != nullptr;
       ++number) {
    name = kLibraryLogger + ("_" + std::to_string(number));
  }
  TLogger::ILogger* const logger = TLogger::GetLogger(name.c_str(), true, true);
  const auto configuration = logger->GetConfiguration();
  configuration->SetPattern("%datetime [%process][%thread]: %msg (%file:%line)");
  configuration->SetDateTimeFormat("%m/%d/%y %H:%M:%S.%f");
  configuration->SetLevel(TLogger::kInfo);
  logger->ApplyConfiguration(*configuration);
  return logger;
}

std::atomic<MHA*> g_made_table{nullptr};

// Made when the library is loaded, so it goes after the host program's static objects and exit
// handlers, which may still take leave of their targets.
const struct AtUnload {
  ~AtUnload() {
    if (MHA* const table = g_made_table) table->ReleaseAllHandles();
  }
} at_unload;

}  // namespace

MHA& MHA::Instance() {
  static MHA& g_MHA = *new MHA;
  return g_MHA;
}

// The first handle's logger is also the library's, so it is made at once.
MHA::MHA() {
  GetHandle(0);
  sys::SetDebugSink([](std::string_view text) {
    const std::string line(text.substr(0, text.find_last_not_of('\n') + 1));
    LibraryTrace().Info().Print("%s", line.c_str());
  });
  g_made_table = this;
  pthread_atfork([] { g_made_table.load()->BeforeFork(); },
                 [] { g_made_table.load()->AfterForkInParent(); },
                 [] { g_made_table.load()->AfterForkInChild(); });
}

// A handle that is in use stays with its process: a child has none of the threads that serve it,
// nor the one that is just opening or closing it.
void MHA::BeforeFork() {
  lock_.lock();
  for (Slot& slot : slots_) {
    slot.stays_with_parent = slot.use == Use::kChanging;
    if (slot.stays_with_parent || slot.owned == nullptr) continue;
    slot.session = slot.owned->session().TryHold();
    slot.stays_with_parent = !slot.session || slot.owned->link().HasThreads();
  }
}

void MHA::AfterForkInParent() {
  for (Slot& slot : slots_) slot.session = {};
  lock_.unlock();
}

// Those handles are free here. Nothing is told to their targets, and their objects are left alone:
// they can't be destroyed without waiting for threads.
void MHA::AfterForkInChild() {
  for (Slot& slot : slots_) {
    // Made anew, since it knows its holder by a number that this thread no longer has.
    if (std::recursive_mutex* const lock = slot.session.release()) std::construct_at(lock);
    if (!slot.stays_with_parent) {
      if (slot.owned != nullptr) slot.owned->confirms().BeginAnew();
      continue;
    }
    slot.handle = nullptr;
    static_cast<void>(slot.owned.release());
    slot.use = Use::kFree;
  }
  lock_.unlock();
}

VELK_HANDLE& MHA::GetHandle(int index) {
  Slot& slot = slots_[index];
  if (VELK_HANDLE* const handle = slot.handle) return *handle;
  const std::lock_guard guard(lock_);
  if (slot.owned == nullptr) {
    slot.owned = std::make_unique<VELK_HANDLE>(index, MakeLogger(index));
    slot.handle = slot.owned.get();
  }
  return *slot.owned;
}

VELK_HANDLE* MHA::FindHandle(int index) {
  const bool occupied = index >= 0 && index < kHandles && slots_[index].use == Use::kOccupied;
  return occupied ? slots_[index].handle.load() : nullptr;
}

int MHA::GetAvailableHandle(int* index, DATA_LIBRARY_MODE mode) {
  int free = 0;
  {
    const std::lock_guard guard(lock_);
    while (free < kHandles && slots_[free].use != Use::kFree) ++free;
    if (free == kHandles) return kNoHandle;
    slots_[free].use = Use::kChanging;
  }
  const int result = Initial(free, mode);
  if (result == kDone) *index = free;
  return result;
}

int MHA::OccupyHandleByIndex(int index, bool force) {
  if (index < 0 || index >= kHandles) return kNoHandle;
  {
    std::unique_lock lock(lock_);
    if (!AwaitChange(index, &lock)) return kOccupied;
    if (slots_[index].use == Use::kOccupied) {
      if (!force) return kOccupied;
      slots_[index].owned->link().mode_trace().ForgetPlace();
    }
    slots_[index].use = Use::kChanging;
  }
  return Initial(index, DATA_LIBRARY_MODE_CONTAINER);
}

// Nothing of the last owner is left but the loaded databases.
int MHA::Initial(int index, DATA_LIBRARY_MODE mode) {
  bool usable = false;
  try {
    VELK_HANDLE& handle = GetHandle(index);
    const auto line = handle.trace().Info();
    line.Print("MHA::Initial(): m_VelkHandleArray[%d] initialization starts ... ", index);
    handle.Reset();
    const int double_id = std::max(kModem.routes().double_id(), kAp.routes().double_id());
    if (double_id != -1) handle.trace().Error().Print("Two families claim confirm %d", double_id);
    usable = double_id == -1 && handle.link().databases().Initialize(mode) == 0;
    if (usable) line.Print("MHA::Initial(): m_VelkHandleArray[%d] initialization is done. ", index);
  } catch (const std::exception&) {  // the slot must not stay in change: others wait for it
    PortableDebugPrint("VELK Handle intialization exception\n");
  }
  SetUse(index, usable ? Use::kOccupied : Use::kFree);
  return usable ? kDone : kNotInitialized;
}

int MHA::ReleaseHandle(int* index) {
  const int released = *index;
  if (released < 0 || released >= kHandles) return kNoHandle;
  {
    std::unique_lock lock(lock_);
    if (!AwaitChange(released, &lock) || slots_[released].use == Use::kFree) return kNoHandle;
    slots_[released].use = Use::kChanging;
  }
  VELK_HANDLE& handle = GetHandle(released);
  handle.Reset();
  handle.link().mode_trace().ForgetPlace();
  SetUse(released, Use::kFree);
  *index = -1;
  return kDone;
}

void MHA::ReleaseAllHandles() {
  const auto deadline =
      CallbackThread::Clock::now() + std::chrono::milliseconds(sys::PatienceAtEnd());
  for (const Slot& slot : slots_) {
    if (VELK_HANDLE* const handle = slot.handle) handle->link().callbacks().EndBy(deadline);
  }
  for (int index = 0; index < kHandles; ++index) {
    VELK_HANDLE* const handle = slots_[index].handle;
    if (handle == nullptr) continue;
    handle->confirms().CancelAll();
    int released = index;
    ReleaseHandle(&released);
    handle->link().callbacks().Join();
    handle->ForgetDatabases();
  }
}

// False when a callback of the handle asks: the change under way waits for that callback.
bool MHA::AwaitChange(int index, std::unique_lock<std::mutex>* lock) {
  const Slot& slot = slots_[index];
  if (slot.use == Use::kChanging && slot.owned != nullptr &&
      slot.owned->link().callbacks().IsCurrent()) {
    return false;
  }
  changed_.wait(*lock, [&slot] { return slot.use != Use::kChanging; });
  return true;
}

void MHA::SetUse(int index, Use use) {
  {
    const std::lock_guard guard(lock_);
    slots_[index].use = use;
  }
  changed_.notify_all();
}
