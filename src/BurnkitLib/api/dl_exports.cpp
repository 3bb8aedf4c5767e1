// Layouts and their images.
#include "BurnkitLib/api/handle_export.h"
#include "BurnkitLib/host/copy_text.h"
#include "BurnkitLib/images/dl_handle.h"

using namespace burnkit;

namespace {

constexpr size_t kTextSize = 512;  // of buffers whose size callers don't give

STATUS_E GiveText(const std::string& text, char* buffer, size_t size = kTextSize) {
  if (!buffer) return S_INVALID_ARGUMENTS;
  CopyText(text, buffer, size);
  return S_DONE;
}

// What only the main code image tells.
STATUS_E GetRomText(const DL_HANDLE& dl, std::string ROM_ID_Class::*member, char* buffer,
                    uint32_t size) {
  if (!buffer || size == 0) return S_INVALID_ARGUMENTS;
  if (!dl.m_rom_id.m_bbchip_id.IsKnown()) return S_ROM_INFO_NOT_FOUND;
  const std::string& text = dl.m_rom_id.*member;
  if (text.size() >= size) return S_BUF_SIZE_TOO_SMALL;
  CopyText(text, buffer, size);
  return S_DONE;
}

// What a list says of a layout is an answer and no failure, so the log doesn't mark it.
template <class Lock, class Operation>
STATUS_E AskList(const Checkpoint& checkpoint, DL_HANDLE_LIST* list, Operation operation,
                 DL_HANDLE* handle) {
  if (!list || !handle) return Export(checkpoint, [] { return S_INVALID_ARGUMENTS; });
  return Perform<Lock>({0, checkpoint.where}, list, operation, handle);
}

}  // namespace

STATUS_E DL_Create(DL_HANDLE** handle) { return Create(200, handle); }
STATUS_E DL_Destroy(DL_HANDLE** handle) { return Destroy(201, handle); }

// --- The layout

STATUS_E DL_LoadScatter(DL_HANDLE* handle, const char* filepath, const char* bbchip_name) {
  return Change(208, handle, &DL_HANDLE::LoadScatter, filepath, bbchip_name);
}

STATUS_E DL_LoadSCIScatter(DL_HANDLE* handle, const char* filepath) {
  return Change(206, handle, &DL_HANDLE::LoadSCIScatter, filepath);
}

int DL_IsHaveLoadScatter(DL_HANDLE* handle) {
  if (!handle) return 0;
  const rwlock_read_sentry lock(handle->m_rwlock);
  return !handle->m_scatter_filepath.empty();
}

STATUS_E DL_IsComboSCI(DL_HANDLE* handle, uint8_t* is_combo) {
  return Get(207, handle, &DL_HANDLE::m_is_combo_sci, is_combo);
}

STATUS_E DL_IsReady(DL_HANDLE* handle, ROM_INFO* rom_info, BL_INFO*, uint32_t check_if_updated) {
  return Query(217, handle, &DL_HANDLE::IsReady, rom_info, check_if_updated == 1);
}

STATUS_E DL_SetStopLoadFlag(DL_HANDLE* handle, int* stop) {
  return Set(237, handle, &DL_HANDLE::m_p_stop_flag, stop);
}

STATUS_E DL_GetCount(DL_HANDLE* handle, uint16_t* count) {
  return Get(215, handle, &DL_HANDLE::GetAllRomPartCount, count);
}

STATUS_E DL_GetPlatformInfo(DL_HANDLE* handle, PlatformInfo* info) {
  return Query(205, handle, &DL_HANDLE::GetPlatformInfo, info);
}

STATUS_E DL_GetScatterInfo(DL_HANDLE* handle, ScatterInfo* info) {
  return Query(224, handle, &DL_HANDLE::GetScatterInfo, info);
}

STATUS_E DL_GetScatterVersion(DL_HANDLE* handle, char* version) {
  return Query(223, handle, [&](const DL_HANDLE& dl) {
    return GiveText(dl.m_general_setting.config_version, version);
  });
}

STATUS_E DL_Get_PlatformName(DL_HANDLE* handle, char* name) {
  return Query(244, handle,
               [&](const DL_HANDLE& dl) { return GiveText(dl.m_general_setting.platform, name); });
}

// No form of layout file has a key for it.
STATUS_E DL_Get_ChipVersion(DL_HANDLE* handle, char* version) {
  return Query(0, handle, [&](const DL_HANDLE&) { return GiveText("", version); });
}

STATUS_E DL_Get_ScatterFilePath(DL_HANDLE* handle, char* path) {
  return Query(243, handle, [&](const DL_HANDLE& dl) {
    // The caller has given the path, so it knows how long that is.
    return GiveText(dl.m_scatter_filepath, path, dl.m_scatter_filepath.size() + 1);
  });
}

STATUS_E DL_Get_PreloaderFilePath(DL_HANDLE* handle, char* path) {
  return Query(245, handle, [&](const DL_HANDLE& dl) -> STATUS_E {
    const RomFile* const preloader = dl.Preloader();
    return preloader ? GiveText(preloader->m_flu.filepath(), path) : S_INVALID_ARGUMENTS;
  });
}

STATUS_E DL_GetBMTBlockCount(DL_HANDLE* handle, uint32_t* count) {
  return Query(211, handle, [&](const DL_HANDLE& dl) -> STATUS_E {
    if (!count) return S_INVALID_ARGUMENTS;
    *count = dl.m_connected_bmt.value_or(dl.m_bmt_size_info).block_count;
    if (*count != 0) return S_DONE;
    VelkTrace(TraceKind::kError)
        .Print("DL_HANDLE(%p)::GetBMTBlockNum(): m_bmt_size_info = 0 is invalid.", &dl);
    return S_INVALID_BMTSIZE;
  });
}

// --- What the main code image says of itself

STATUS_E DL_GetInfo(DL_HANDLE* handle, uint32_t* flags) {
  return Query(216, handle, [&](const DL_HANDLE& dl) -> STATUS_E {
    if (!flags) return S_INVALID_ARGUMENTS;
    *flags = 0;
    const ROM_ID_Class& id = dl.m_rom_id;
    if (!id.m_bbchip_id.IsKnown()) return S_BKHND_FILE_IS_NOT_LOADED_YET;
    *flags = (id.m_sec_info ? 2 : 0) | (id.m_rom_flags & 3) << 2;
    return S_DONE;
  });
}

STATUS_E DL_GetBBChipType(DL_HANDLE* handle, uint32_t* bbchip_type) {
  return Query(226, handle, [&](const DL_HANDLE& dl) -> STATUS_E {
    if (!bbchip_type) return S_INVALID_ARGUMENTS;
    *bbchip_type = dl.m_rom_id.m_bbchip_id.m_bbchip_type;
    return dl.m_rom_id.m_bbchip_id.IsKnown() ? S_DONE : S_ROM_INFO_NOT_FOUND;
  });
}

STATUS_E DL_GetBBChipName(DL_HANDLE* handle, char* name, uint32_t size) {
  return Query(227, handle, GetRomText, &ROM_ID_Class::m_rom_bbchip_name, name, size);
}

STATUS_E DL_GetCustomName(DL_HANDLE* handle, char* name, uint32_t size) {
  return Query(228, handle, GetRomText, &ROM_ID_Class::m_rom_custom_name, name, size);
}

STATUS_E DL_GetProjectId(DL_HANDLE* handle, char* id, uint32_t size) {
  return Query(218, handle, GetRomText, &ROM_ID_Class::m_rom_project_id, id, size);
}

// --- How images are sent

STATUS_E DL_SetPacketLength(DL_HANDLE* handle, uint16_t length) {
  return Change(214, handle, &DL_HANDLE::SetPacketLength, length);
}

STATUS_E DL_SetChecksumEnable(DL_HANDLE* handle, uint8_t enable) {
  return Set(209, handle, &DL_HANDLE::m_checksum_level, enable ? 3 : 0);
}

STATUS_E DL_SetChecksumLevel(DL_HANDLE* handle, uint8_t level) {
  return Set(210, handle, &DL_HANDLE::m_checksum_level, level);
}

STATUS_E DL_GetChecksumLevel(DL_HANDLE* handle, uint8_t* level) {
  return Get(246, handle, &DL_HANDLE::m_checksum_level, level);
}

STATUS_E DL_ResourceProjectIdComparisonSetting(DL_HANDLE* handle, int compare) {
  return Set(220, handle, &DL_HANDLE::m_bCompareProjectId, compare == 1);
}

// --- The images

STATUS_E DL_Rom_GetInfo(DL_HANDLE* handle, uint16_t index, ROM_INFO* info) {
  return Query(229, handle, &DL_HANDLE::Rom_GetInfo, index, info);
}

STATUS_E DL_Rom_GetInfoAll(DL_HANDLE* handle, ROM_INFO* infos, uint16_t capacity) {
  return Query(230, handle, &DL_HANDLE::Rom_GetInfoAll, infos, capacity);
}

STATUS_E DL_Rom_Load(DL_HANDLE* handle, uint16_t index, const char* filepath) {
  return Change(232, handle, &DL_HANDLE::Rom_Load, index, filepath);
}

STATUS_E DL_Rom_Unload(DL_HANDLE* handle, uint16_t index) {
  return Change(233, handle, &DL_HANDLE::Rom_Unload, index);
}

STATUS_E DL_Rom_UnloadAll(DL_HANDLE* handle) {
  return Change(234, handle, &DL_HANDLE::Rom_UnloadAll);
}

STATUS_E DL_Rom_SetEnableAttr(DL_HANDLE* handle, uint16_t index, uint32_t enable) {
  return Change(235, handle, &DL_HANDLE::Rom_SetEnableAttr, index, enable);
}

STATUS_E DL_Rom_SetEnableAttrByRomName(DL_HANDLE* handle, const char* name, uint32_t enable) {
  return Change(236, handle, &DL_HANDLE::Rom_SetEnableAttrByRomName, name, enable);
}

STATUS_E DL_AutoLoadRomImages(DL_HANDLE* handle, const char* scatter_filepath) {
  return Change(222, handle, &DL_HANDLE::AutoLoadRomImages, scatter_filepath);
}

STATUS_E DL_AutoLoadByScatRegionName(DL_HANDLE* handle, const char* folder, uint8_t rom_type_mask,
                                     int reset) {
  return Change(221, handle, [&](DL_HANDLE& dl) {
    if (reset == 1) dl.m_rom_id = {};
    return dl.AutoLoadByScatRegionName(folder, rom_type_mask);
  });
}

STATUS_E DL_ImgTypeTblEntryAdd(DL_HANDLE* handle, const char* name, int rom_type) {
  return Change(202, handle, &DL_HANDLE::ImgTypeTblEntryAdd, name, rom_type);
}

STATUS_E DL_ImgTypeTblEntryList(DL_HANDLE* handle) {
  return Query(203, handle, &DL_HANDLE::ImgTypeTblEntryList);
}

STATUS_E DL_ImgTypeTblEntryReset(DL_HANDLE* handle) {
  return Change(204, handle, [](DL_HANDLE& dl) { dl.m_img_type_tbl.clear(); });
}

STATUS_E DL_VerifyROMMemBuf(DL_HANDLE* handle, const RomChecksumArg* arg, uint32_t) {
  return Change(212, handle, &DL_HANDLE::VerifyROMMemBuf, arg);
}

STATUS_E DL_CalculateROMsMemBuf(DL_HANDLE* handle, const ROMS_MEM_BUF_ARG* arg,
                                ROMS_MEM_BUF_RESULT* result) {
  return Change(213, handle, &DL_HANDLE::CalculateROMsMemBuf, arg, result);
}

int DL_CheckSecUnlockSecro(DL_HANDLE* handle, int index) {
  int verdict = 0;  // only one below 0 is a failure for the log
  const STATUS_E result = Query(225, handle, [&](const DL_HANDLE& dl) -> STATUS_E {
    if (index < 0 || static_cast<size_t>(index) >= dl.m_rom_list.size()) return S_INVALID_ARGUMENTS;
    verdict = lib_sec_unlock_secro_check(dl.m_rom_list[index].m_flu);
    return std::min(verdict, 0);
  });
  return result == S_DONE ? verdict : result;
}

// --- The boot loader

STATUS_E DL_BL_IsReady(DL_HANDLE* handle, BL_INFO* info, uint32_t check_if_updated) {
  return Query(238, handle, [&](const DL_HANDLE& dl) {
    return dl.m_bl_handle.IsReady(info, check_if_updated == 1);
  });
}

STATUS_E DL_BL_Load(DL_HANDLE* handle, const char* filepath) {
  return Change(239, handle, [&](DL_HANDLE& dl) { return dl.m_bl_handle.Load(filepath); });
}

STATUS_E DL_BL_EXT_Load(DL_HANDLE* handle, const char* filepath) {
  return Change(240, handle, [&](DL_HANDLE& dl) { return dl.m_bl_handle.LoadExt(filepath); });
}

STATUS_E DL_BL_GetInfo(DL_HANDLE* handle, BL_INFO* info) {
  return Query(241, handle, [&](const DL_HANDLE& dl) { return dl.m_bl_handle.GetInfo(info); });
}

STATUS_E DL_BL_SetEnableAttr(DL_HANDLE* handle, uint32_t enable) {
  return Change(242, handle, [&](DL_HANDLE& dl) { dl.m_bl_handle.SetEnableAttr(enable); });
}

// --- The connection that uses the layout

STATUS_E DL_GetFTHandle(DL_HANDLE* handle, BURNKIT_API_HANDLE** ft_handle) {
  return Get(
      129, handle, [](const DL_HANDLE& dl) { return dl.GetConnection().get(); }, ft_handle);
}

STATUS_E DL_ClearFTHandle(DL_HANDLE* handle) {
  return Query(129, handle, [&](const DL_HANDLE&) { handle->SetConnection({}); });
}

// --- Several layouts for one download

STATUS_E DL_CreateList(DL_HANDLE_LIST** list) { return Create(247, list); }
STATUS_E DL_DestroyList(DL_HANDLE_LIST** list) { return Destroy(248, list); }

STATUS_E DL_AddHandleToList(DL_HANDLE_LIST* list, DL_HANDLE* handle) {
  return AskList<rwlock_write_sentry>(249, list, &DL_HANDLE_LIST::Add, handle);
}

STATUS_E DL_DeleteHandleFromList(DL_HANDLE_LIST* list, DL_HANDLE* handle) {
  return AskList<rwlock_write_sentry>(250, list, &DL_HANDLE_LIST::Delete, handle);
}

STATUS_E DL_CheckHandleInList(DL_HANDLE_LIST* list, DL_HANDLE* handle) {
  return AskList<rwlock_read_sentry>(252, list, &DL_HANDLE_LIST::CheckHandle, handle);
}

STATUS_E DL_CheckHandleSameSWVersionInList(DL_HANDLE_LIST* list, DL_HANDLE* handle) {
  return AskList<rwlock_read_sentry>(253, list, &DL_HANDLE_LIST::CheckChip, handle);
}

STATUS_E DL_GetHandleNumber(DL_HANDLE_LIST* list, uint32_t* count) {
  return Get(
      251, list, [](const DL_HANDLE_LIST& layouts) { return layouts.m_handles.size(); }, count);
}

STATUS_E DL_GetHandleFromList(DL_HANDLE_LIST* list, DL_HANDLE** handle) {
  const auto first = [](const DL_HANDLE_LIST& layouts) {
    return layouts.m_handles.empty() ? nullptr : layouts.m_handles.front();
  };
  return Get(254, list, first, handle);
}
