#include "ModemVELK/NVRAM/software_change.h"

#include <utility>

#include "System/text.h"

extern const Family kSoftwareChange{
    .name = "software change", .make_state = [](VELK_HANDLE&) -> std::unique_ptr<IHandleState> {
      return std::make_unique<SoftwareChange>();
    }};

namespace {

// Gives body(list), for a handle that is occupied and has one.
template <class Body>
VELK_RESULT WithChangeList(const CVELKFunLogSentry& call, NvramSide side, Body body) {
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  return call.Run([&] {
    const std::optional<SW_ChangeList> list = GetChangeList(call, side);
    return list ? body(*list) : VELK_FAILED;
  });
}

VELK_RESULT RefuseArguments(const CVELKFunLogSentry& call, const std::string& which) {
  call.handle()->trace().Error().Print("%s(): invalid arguments! %s", call.function(),
                                       which.c_str());
  return VELK_INVALID_ARGUMENTS;
}

}  // namespace

SoftwareChange::Import SoftwareChange::import() {
  const std::lock_guard guard(lock_);
  return import_;
}

void SoftwareChange::SetImport(const Import& import) {
  const std::lock_guard guard(lock_);
  import_ = import;
}

// The modem's list must never be written to the next target.
void SoftwareChange::ForgetTarget() {
  const std::lock_guard guard(lock_);
  modem_.m_SW_ChangeList.clear();
}

void SoftwareChange::Reset() {
  const std::lock_guard guard(lock_);
  ap_ = {};
}

// The next target has a list of its own: an empty one that is written back would erase it.
void SoftwareChange::ResetState() {
  const std::lock_guard guard(lock_);
  modem_ = {};
  import_ = {};
}

void VELK_NVRAM_SWC_RemoveFromChangedList_r(VELK_HANDLE& handle, NvramSide side,
                                            std::uint32_t lid) {
  const std::size_t modem = ModemSlot(handle.link().databases());
  const auto removed = handle.Get<SoftwareChange>().With(side, [=](SoftwareChange::Side& state) {
    state.written[{modem, lid}] = ++state.writes;
    const auto list = state.m_SW_ChangeList.find(modem);
    return list != state.m_SW_ChangeList.end() ? list->second.extract(lid)
                                               : SW_ChangeList::node_type();
  });
  if (removed.empty()) return;
  handle.trace().Warning().Print("%s(): delete \"%s\"(%u) from S/W Change List.", __func__,
                                 removed.mapped().lid_name.c_str(), lid);
}

void FillLidInfo(const CVELKFunLogSentry& call, const SWC_ChangedLID& lid,
                 const std::string& change, LID_Info* info) {
  *info = {lid.old_ver, lid.new_ver, {}};
  const HandleTrace& trace = call.handle()->trace();
  if (lid.lid_name.copy(info->lid_name, sizeof info->lid_name - 1) == lid.lid_name.size()) {
    trace.Info().Print("%s(): %s: \"%s\"(%u). ", call.function(), change.c_str(), info->lid_name,
                       lid.lid_enum);
  } else {
    trace.Warning().Print("%s(): %s: \"%s\"(%u), truncated from \"%s\". ", call.function(),
                          change.c_str(), info->lid_name, lid.lid_enum, lid.lid_name.c_str());
  }
}

std::string ChangeText(const SWC_ChangedLID& lid) {
  return sys::Format("[S/W CHANGE]: [  ? ->v%03d]", lid.new_ver);
}

std::optional<SW_ChangeList> GetChangeList(const CVELKFunLogSentry& call, NvramSide side) {
  VELK_HANDLE& handle = *call.handle();
  const std::size_t modem = ModemSlot(handle.link().databases());
  auto list = handle.Get<SoftwareChange>().With(side, [=](const SoftwareChange::Side& state) {
    const auto found = state.m_SW_ChangeList.find(modem);
    return found != state.m_SW_ChangeList.end() ? std::optional(found->second) : std::nullopt;
  });
  if (!list) {
    handle.trace().Error().Print("%s(): g_MHA[%d].m_%sSW_ChangeList is not constructed yet!",
                                 call.function(), handle.index(),
                                 side == NvramSide::kAp ? "AP_" : "");
  }
  return list;
}

VELK_RESULT GetAllChangedLIDCount(const CVELKFunLogSentry& call, NvramSide side, int* count) {
  return WithChangeList(call, side, [&](const SW_ChangeList& list) {
    if (count == nullptr) return RefuseArguments(call, "NofLID(0x00000000)");
    *count = static_cast<int>(list.size());
    call.handle()->trace().Info().Print("%s(): OK. NofLID(%p)=%d. ", call.function(), count,
                                        *count);
    return VELK_SUCCESS;
  });
}

VELK_RESULT GetAllChangedLIDName(const CVELKFunLogSentry& call, NvramSide side, LID_Info* array,
                                 int capacity) {
  return WithChangeList(call, side, [&](const SW_ChangeList& list) {
    if (array == nullptr) return RefuseArguments(call, "p_ArrayOfLID(0x00000000).");
    if (std::cmp_less(capacity, list.size())) {
      return RefuseArguments(call,
                             sys::Format("NofLID(%d) is less then %zu.", capacity, list.size()));
    }
    for (const auto& [number, lid] : list) FillLidInfo(call, lid, ChangeText(lid), array++);
    return VELK_SUCCESS;
  });
}

VELK_RESULT QueryIfLIDChanged(const CVELKFunLogSentry& call, const NvramSource& source,
                              const char* name, LID_STATUS* result) {
  return WithChangeList(call, source.side, [&](const SW_ChangeList& list) {
    if (name == nullptr || *name == '\0' || result == nullptr) {
      return RefuseArguments(call, sys::Format("LID(%p), result(%p).", name, result));
    }
    const NvramDatabase database(*call.handle(), call.function(), source);
    const NVram_ID* const lid = database.GetNVram_ID(name);
    if (lid == nullptr) return VELK_INVALID_LID;
    *result = list.contains(lid->lid_enum) ? LID_REPLACED_WITH_DEFAULT : LID_SAME;
    if (*result == LID_SAME) {
      database.trace().Info().Print("%s(): LID=\"%s\" is the same", call.function(), name);
    } else {
      database.trace().Warning().Print(
          "%s(): LID=\"%s\"(%u) data had been replaced with default data due to S/W change "
          "process!",
          call.function(), name, lid->lid_enum);
    }
    return VELK_SUCCESS;
  });
}
