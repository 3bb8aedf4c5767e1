// The files by which host and modem tell each other about a change of software: the list of the
// LIDs whose records were replaced, and the marker that forces an upgrade. Both are little-endian
// words of 32 bits.
#include <span>
#include <utility>
#include <vector>

#include "ModemVELK/Files/target_fat.h"
#include "ModemVELK/NVRAM/software_change.h"
#include "velk/nvram_change.h"

namespace {

constexpr char kListPath[] = "Z:\\@USER\\SWCHANGE";  // the count, then the LIDs' numbers
constexpr char kMarkerPath[] = "Z:\\@USER\\SWFORCEUPGRADE";
constexpr int kLongestList = 1 << 20;  // in bytes; no target has as many LIDs

using Words = std::vector<std::uint32_t>;

void TraceLid(const CVELKFunLogSentry& call, const SWC_ChangedLID& lid) {
  call.trace().Info().Print("%s(): %s: \"%s\"(%u).", call.function(), ChangeText(lid).c_str(),
                            lid.lid_name.c_str(), lid.lid_enum);
}

// The target says so. One that has too many files open, for instance, says nothing of this one.
bool IsMissing(VELK_RESULT result) {
  return result == VELK_FAT_FILE_NOT_FOUND || result == VELK_FAT_PATH_NOT_FOUND ||
         result == VELK_FAT_DRIVE_NOT_FOUND || result == VELK_FAT_NOT_A_DIRECTORY;
}

VELK_RESULT ReadNumbers(TargetFat& fat, int fs_handle, Words* numbers) {
  const HandleTrace::Line error = fat.call().trace().Error();
  const char* const function = fat.call().function();
  int size;
  if (fat.GetFileSize(fs_handle, &size) != VELK_SUCCESS) {
    error.Print("%s(): VELK_FAT_GetFileSize(): fail to get filesize of \"%s\"!", function,
                kListPath);
    return VELK_FILE_ERROR;
  }
  if (size < 1 || size > kLongestList) {
    error.Print("%s(): \"%s\" is invalid! filesize(%d)", function, kListPath, size);
    return VELK_FAILED;
  }
  const std::size_t whole_words = size / sizeof(std::uint32_t);
  Words words(whole_words + 1);  // with room for a part of one
  if (fat.ReadToBuffer(fs_handle, reinterpret_cast<char*>(words.data()), size) != VELK_SUCCESS) {
    error.Print("%s(): VELK_FAT_Read(): fail to read %d bytes from \"%s\"!", function, size,
                kListPath);
    return VELK_FILE_ERROR;
  }
  if (whole_words == 0) {
    error.Print("%s(): GetMemberValue(): fail to get total_count!", function);
    return VELK_INTERNAL_DB_ERROR;
  }
  if (words.front() != whole_words - 1) {
    error.Print("%s(): The count of S/W Change list mismatch! count(%u) != total_element(%zu).",
                function, words.front(), whole_words - 1);
    return VELK_FAILED;
  }
  numbers->assign(words.begin() + 1, words.end() - 1);
  return VELK_SUCCESS;
}

// None when the target has no list. Any other failure says nothing: an empty list that is written
// back would erase the real one.
VELK_RESULT FetchNumbers(const CVELKFunLogSentry& call, Words* numbers) {
  TargetFat fat(call);
  const FatFileSentry file(fat, kListPath, FAT_OPEN_READ);
  if (file.result() == VELK_SUCCESS) return ReadNumbers(fat, file.fs_handle(), numbers);
  const bool is_missing = IsMissing(file.result());
  const HandleTrace::Line line = is_missing ? call.trace().Warning() : call.trace().Error();
  line.Print("%s(): fail to open \"%s\"!", call.function(), kListPath);
  if (!is_missing) return VELK_FILE_ERROR;
  line.Print("%s(): assume there is no LID had been changed", call.function());
  return VELK_SUCCESS;
}

SW_ChangeList NameLids(const CVELKFunLogSentry& call, const Words& numbers) {
  const NvramDatabase database(*call.handle(), call.function());
  call.trace().Info().Print("%s(): [S/W CHANGE]: total_count(%zu).", call.function(),
                            numbers.size());
  SW_ChangeList list;
  for (const std::uint32_t number : numbers) {
    SWC_ChangedLID& changed = list[number];
    changed.lid_enum = number;
    if (const NVram_ID* const lid = database.GetNVram_IDByEnum(number)) {
      changed.lid_name = lid->name;
      changed.new_ver = lid->lid_ver;
    } else {
      call.trace().Warning().Print(
          "%s(): GetNVram_ID_r(velk_handle, ): fail to get changed LID(%u) name from NVRAM "
          "database!",
          call.function(), number);
    }
    TraceLid(call, changed);
  }
  return list;
}

// `was_opened`, if given, learns whether the file may have been: that empties it.
VELK_RESULT WriteFile(const CVELKFunLogSentry& call, const char* path, const Words& words,
                      bool* was_opened = nullptr) {
  TargetFat fat(call);
  FatFileSentry file(fat, path, FAT_OPEN_WRITE);
  if (was_opened != nullptr) {
    *was_opened = file.result() == VELK_SUCCESS || file.result() == VELK_TIMEOUT;
  }
  if (file.result() != VELK_SUCCESS) {
    call.trace().Error().Print("%s(): fail to open \"%s\"!", call.function(), path);
    return VELK_FILE_ERROR;
  }
  const auto size = static_cast<int>(std::span(words).size_bytes());
  if (fat.WriteBuffer(file.fs_handle(), reinterpret_cast<const char*>(words.data()), size) !=
          VELK_SUCCESS ||
      file.Close() != VELK_SUCCESS) {
    call.trace().Error().Print("%s(): VELK_FAT_Write(): fail to write %d bytes to \"%s\"!",
                               call.function(), size, path);
    return VELK_FILE_ERROR;
  }
  return VELK_SUCCESS;
}

VELK_RESULT RetrieveChangeList(const CVELKFunLogSentry& call) {
  if (!call.handle()->link().IsMdFrameCommConnected()) {
    call.trace().Warning().Print("%s(): Communication is not started", call.function());
    call.trace().Warning().Print("%s(): assume there is no LID had been changed", call.function());
    return VELK_SUCCESS;
  }
  const std::size_t modem = ModemSlot(call.handle()->link().databases());
  SoftwareChange& change = call.handle()->Get<SoftwareChange>();
  const std::uint64_t writes_before = change.With(
      NvramSide::kModem, [](const SoftwareChange::Side& state) { return state.writes; });
  Words numbers;
  if (const VELK_RESULT result = FetchNumbers(call, &numbers)) return result;
  SW_ChangeList list = NameLids(call, numbers);
  return change.With(NvramSide::kModem, [&](SoftwareChange::Side& state) {
    if (call.WasDisconnected()) return VELK_FILE_ERROR;  // it isn't the next target's list
    std::erase_if(list, [&](const auto& entry) {
      const auto write = state.written.find({modem, entry.first});
      return write != state.written.end() && write->second > writes_before;
    });
    state.m_SW_ChangeList[modem] = std::move(list);
    return VELK_SUCCESS;
  });
}

VELK_RESULT UpdateChangeList(const CVELKFunLogSentry& call) {
  const std::optional<SW_ChangeList> list = GetChangeList(call, NvramSide::kModem);
  if (!list) return VELK_FAILED;
  call.trace().Info().Print("%s(): [S/W CHANGE]: total_count(%zu).", call.function(), list->size());
  Words words = {static_cast<std::uint32_t>(list->size())};
  for (const auto& [number, lid] : *list) {
    TraceLid(call, lid);
    words.push_back(number);
  }
  return WriteFile(call, kListPath, words);
}

VELK_RESULT DeleteMarker(const CVELKFunLogSentry& call) {
  TargetFat fat(call);
  const VELK_RESULT result = fat.Delete(kMarkerPath);
  if (result == VELK_SUCCESS) return result;
  call.trace().Warning().Print("%s(): VELK_FAT_Delete(): fail to delete \"%s\"!", call.function(),
                               kMarkerPath);
  return IsMissing(result) ? VELK_SUCCESS : VELK_FILE_ERROR;
}

VELK_RESULT WriteMarker(const CVELKFunLogSentry& call) {
  bool was_opened;
  const VELK_RESULT result = WriteFile(call, kMarkerPath, {1}, &was_opened);
  if (result != VELK_SUCCESS && was_opened) DeleteMarker(call);  // else an empty one stays
  return result;
}

VELK_RESULT Run(const CVELKFunLogSentry& call, VELK_RESULT (*body)(const CVELKFunLogSentry&)) {
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  const VELK_RESULT result = call.Run([&] { return body(call); });
  if (result == VELK_SUCCESS) call.trace().Info().Print("%s(): OK.", call.function());
  return result != VELK_SUCCESS && call.WasCanceled() ? VELK_CANCELED : result;
}

}  // namespace

VELK_RESULT VELK_NVRAM_SWC_RetrieveChangeList_r(int handle) {
  return Run({handle, __func__}, RetrieveChangeList);
}

VELK_RESULT VELK_NVRAM_SWC_UpdateChangeList_r(int handle) {
  return Run({handle, __func__}, UpdateChangeList);
}

VELK_RESULT VELK_NVRAM_SWC_Enable_ForceUpgrade_r(int handle) {
  return Run({handle, __func__}, WriteMarker);
}

VELK_RESULT VELK_NVRAM_SWC_Disable_ForceUpgrade_r(int handle) {
  return Run({handle, __func__}, DeleteMarker);
}

VELK_RESULT VELK_NVRAM_SWC_GetAllChangedLIDCount_r(int handle, int* NofLID) {
  return GetAllChangedLIDCount({handle, __func__}, NvramSide::kModem, NofLID);
}

VELK_RESULT VELK_NVRAM_SWC_GetAllChangedLIDName_r(int handle, LID_Info* p_ArrayOfLID, int NofLID) {
  return GetAllChangedLIDName({handle, __func__}, NvramSide::kModem, p_ArrayOfLID, NofLID);
}

VELK_RESULT VELK_NVRAM_SWC_QueryIfLIDChanged_r(int handle, const char* LID, LID_STATUS* result) {
  return QueryIfLIDChanged({handle, __func__}, kModemNvram, LID, result);
}
