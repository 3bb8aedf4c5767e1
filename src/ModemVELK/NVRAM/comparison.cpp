// What a new software does to the NVRAM of a target, and whether there is room for that.
#include <algorithm>
#include <cstring>
#include <limits>
#include <utility>

#include "CommonUtility/Portable/text.h"
#include "ModemVELK/NVRAM/record_transfer.h"
#include "ModemVELK/NVRAM/software_change.h"
#include "ModemVELK/Platform/Connection/modem_databases.h"
#include "VelkHandle/exchange.h"
#include "messages/modem/codes/message_ids.h"
#include "velk/nvram_change.h"

namespace {

constexpr std::int64_t kSector = 512;
constexpr std::uint16_t kNoVersion = SWC_ChangedLID::kNoVersion;

// Whether the target keeps its file in two copies.
bool IsMultiple(const NVram_ID& lid, std::span<const LID_Info> imported) {
  if (imported.empty()) return lid.flag_m != 0;
  return std::ranges::any_of(imported, [&](const LID_Info& info) {
    return lid.name ==
           std::string_view(info.lid_name, strnlen(info.lid_name, sizeof info.lid_name));
  });
}

// False when the database lacks a struct.
bool AddSizeOfFiles(const NvramDatabase& database, const std::string& path, std::int64_t* size) {
  constexpr std::int64_t kPerRecord = 2;
  constexpr std::int64_t kHuge = std::int64_t{1} << 36;  // fits no target, and lets no sum wrap
  const HandleTrace::Line line = database.trace().Info();
  const char* const function = database.function();
  const SoftwareChange::Import import = database.handle().Get<SoftwareChange>().import();
  for (const auto& [name, lid] : database.lids()) {
    const std::optional<int> length = database.RecordLength(lid);
    if (!length) return false;
    const std::int64_t filesize = std::clamp<std::int64_t>(
        (*length + kPerRecord) * NvramDatabase::RecordCount(lid), 0, kHuge);
    const std::int64_t realsize = (filesize + kSector - 1) / kSector * kSector;
    const bool is_multiple = IsMultiple(lid, import.multiple_lids);
    *size += is_multiple ? 2 * realsize : realsize;
    line.Print("%s(): [v%03d]%s (%03d) %-50s filesize=%-6ld --> realsize=%ld %s ", function,
               lid.lid_ver, is_multiple ? "[M]" : "   ", lid.lid_enum, name.c_str(), filesize,
               realsize, is_multiple ? "x2" : "  ");
  }
  if (import.first_system_record_size > 0) {
    *size += 2 * std::int64_t{import.first_system_record_size};
    line.Print("%s(): NVRAM 1st system record size is g_ImportNVRAM1stSystemRecordSize(%d) x 2  ",
               function, import.first_system_record_size);
  } else {
    *size += 2 * kSector;
    line.Print("%s(): NVRAM 1st system record size is default 512 x 2  ", function);
  }
  line.Print("%s(): The total size of NVRAM \"%s\" on FAT is %ld bytes.", function, path.c_str(),
             *size);
  return true;
}

void ListDifferences(const NvramRecordTypeMap& old_lids, const NvramRecordTypeMap& new_lids,
                     SWC_CompareResult* result) {
  for (const auto& [name, lid] : new_lids) {
    const auto number = static_cast<std::uint32_t>(lid.lid_enum);
    const auto before = old_lids.find(name);
    if (before == old_lids.end()) {
      result->m_NewAddLIDList.push_back({number, name, kNoVersion, lid.lid_ver});
    } else if (before->second.lid_ver != lid.lid_ver) {
      result->m_ModifiedLIDList.push_back({number, name, before->second.lid_ver, lid.lid_ver});
    }
  }
  for (const auto& [name, lid] : old_lids) {
    if (new_lids.contains(name)) continue;
    result->m_DeletedLIDList.push_back(
        {static_cast<std::uint32_t>(lid.lid_enum), name, lid.lid_ver, kNoVersion});
  }
}

// `change` makes the beginning of a LID's line in the trace.
bool CopyList(const CVELKFunLogSentry& call, const char* title,
              const std::vector<SWC_ChangedLID>& list, LidArray array,
              std::string (*change)(const SWC_ChangedLID&)) {
  if (array.elements == nullptr) return true;
  if (std::cmp_less(array.capacity, list.size())) {
    call.handle()->trace().Error().Print("%s(): NumOf%sLID(%d) is less than %zu!", call.function(),
                                         title, array.capacity, list.size());
    return false;
  }
  for (const SWC_ChangedLID& lid : list) FillLidInfo(call, lid, change(lid), array.elements++);
  return true;
}

NVRAM_GetDiskInfo_Cnf Process_NVRAM_GetDiskInfo_Cnf(VELK_HANDLE& handle, NvramSide side,
                                                    const Answer& answer) {
  constexpr std::uint8_t kNotEnoughRoom = 2;
  NVRAM_GetDiskInfo_Cnf cnf;
  if (!answer.Get({}, &cnf) && cnf.status == 0) cnf.status = kUntoldStatus;
  if (cnf.status != 0) return cnf;
  const std::int64_t size = handle.Get<SoftwareChange>().With(
      side, [](const SoftwareChange::Side& state) { return state.comparison.m_NewNvramSize; });
  cnf.new_nvram_size = static_cast<std::int32_t>(
      std::min<std::int64_t>(size, std::numeric_limits<std::int32_t>::max()));
  const std::int64_t delta = size - cnf.diskfilesize + cnf.overhead;
  const bool fits = delta <= cnf.freespace;
  if (!fits) cnf.status = kNotEnoughRoom;
  (fits ? handle.trace().Info() : handle.trace().Warning())
      .Print("%s(token=%d): target FAT freespace is %s delta(%ld)=(%ld-%u+%u) %c freespace(%u)  ",
             __func__, answer.confirm().token,
             fits ? "enough to upgrade." : "not enough to upgrade to new NVRAM!", delta, size,
             cnf.diskfilesize, cnf.overhead, fits ? '<' : '>', cnf.freespace);
  return cnf;
}

VELK_RESULT CompareWithModem(const CVELKFunLogSentry& call, const std::string& path,
                             const ComparedCounts& counts) {
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  return call.Run([&] {
    VELK_HANDLE& handle = *call.handle();
    const auto database_of = [&](unsigned modem, const char* name) {
      return NvramDatabase(handle, call.function(), name,
                           handle.link().databases().GetNvramDbParserByModem(modem, 0));
    };
    const NvramDatabase old_one = database_of(0, kModemNvram.name);
    if (const VELK_RESULT result = old_one.CheckLoaded()) return result;
    if (const VELK_RESULT result = Load_NVRAM_Database(handle, path, kComparedModem)) return result;
    const NvramDatabase new_one = database_of(kComparedModem, "g_idb_nvram2");
    if (const VELK_RESULT result = new_one.CheckLoaded()) return result;  // another load has failed
    return CompareDatabases(NvramSide::kModem, old_one, new_one, path, counts);
  });
}

}  // namespace

VELK_RESULT ImportData(const CVELKFunLogSentry& call, const LID_Info* array, int count,
                       int first_system_record_size) {
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  call.handle()->Get<SoftwareChange>().SetImport(
      {std::span(array, array != nullptr ? std::max(count, 0) : 0), first_system_record_size});
  call.handle()->trace().Info().Print(
      "%s(): m_pArrayOfImportMultipleLID(%p), m_NumOfImportMultipleLID(%d), "
      "m_ImportNVRAM1stSystemRecordSize(%d).",
      call.function(), array, count, first_system_record_size);
  return VELK_SUCCESS;
}

VELK_RESULT CompareDatabases(NvramSide side, const NvramDatabase& old_one,
                             const NvramDatabase& new_one, const std::string& path,
                             const ComparedCounts& counts) {
  SWC_CompareResult result;
  const bool is_complete = AddSizeOfFiles(new_one, path, &result.m_NewNvramSize);
  if (is_complete) ListDifferences(old_one.lids(), new_one.lids(), &result);
  new_one.handle().Get<SoftwareChange>().With(
      side, [&](SoftwareChange::Side& state) { state.comparison = result; });
  if (!is_complete) return VELK_INTERNAL_DB_ERROR;

  const auto tell = [](const std::vector<SWC_ChangedLID>& list, int* count) {
    if (count != nullptr) *count = static_cast<int>(list.size());
    return list.size();
  };
  new_one.trace().Info().Print("%s(): NewAddLID=%zu, ModifiedLID=%zu, DeletedLID=%zu. ",
                               new_one.function(), tell(result.m_NewAddLIDList, counts.added),
                               tell(result.m_ModifiedLIDList, counts.modified),
                               tell(result.m_DeletedLIDList, counts.deleted));
  return VELK_SUCCESS;
}

VELK_RESULT GetCompareResult(const CVELKFunLogSentry& call, NvramSide side, LidArray added,
                             LidArray modified, LidArray deleted) {
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  return call.Run([&] {
    const SWC_CompareResult result = call.handle()->Get<SoftwareChange>().With(
        side, [](const SoftwareChange::Side& state) { return state.comparison; });
    const auto added_text = [](const SWC_ChangedLID& lid) {
      return sys::Format("[NEWADD]: [N/A ->v%03d]", lid.new_ver);
    };
    const auto modified_text = [](const SWC_ChangedLID& lid) {
      return sys::Format("[MODIFY]: [v%03d->v%03d]", lid.old_ver, lid.new_ver);
    };
    const auto deleted_text = [](const SWC_ChangedLID& lid) {
      return sys::Format("[FT_FAT_OP_DELETE]: [v%03d->DEL ]", lid.old_ver);
    };
    const bool fits =
        CopyList(call, "NewAdd", result.m_NewAddLIDList, added, added_text) &&
        CopyList(call, "Modified", result.m_ModifiedLIDList, modified, modified_text) &&
        CopyList(call, "Deleted", result.m_DeletedLIDList, deleted, deleted_text);
    return fits ? VELK_SUCCESS : VELK_BUFFER_SIZE_MISMATCH;
  });
}

VELK_RESULT CheckFreeSpace(const CVELKFunLogSentry& call, NvramSide side, const Message& message,
                           VELK_NVRAM_DiskInfoCallback callback, std::int16_t* token, void* user) {
  if (callback == nullptr) return Exchange(call, message).Post(nullptr, token);
  return Exchange(call, message)
      .Post(
          [=, handle = call.handle()](const Answer& answer) {
            const NVRAM_GetDiskInfo_Cnf cnf = Process_NVRAM_GetDiskInfo_Cnf(*handle, side, answer);
            callback(&cnf, answer.confirm().token, user);
          },
          token);
}

VELK_RESULT VELK_NVRAM_SWC_ImportData_r(int handle, const LID_Info* p_ArrayOfLID, int NumOfLID,
                                        int FirstSystemRecordSize) {
  return ImportData({handle, __func__}, p_ArrayOfLID, NumOfLID, FirstSystemRecordSize);
}

VELK_RESULT VELK_NVRAM_SWC_Database_Compare_r(int handle, const char* db_path,
                                              int* p_NumOfNewAddLID, int* p_NumOfModifiedLID,
                                              int* p_NumOfDeletedLID) {
  return CompareWithModem({handle, __func__}, db_path != nullptr ? db_path : "",
                          {p_NumOfNewAddLID, p_NumOfModifiedLID, p_NumOfDeletedLID});
}

VELK_RESULT VELK_NVRAM_SWC_Database_Compare_rW(int handle, const wchar_t* db_path,
                                               int* p_NumOfNewAddLID, int* p_NumOfModifiedLID,
                                               int* p_NumOfDeletedLID) {
  return CompareWithModem({handle, __func__}, PortableWideToAnsi(db_path),
                          {p_NumOfNewAddLID, p_NumOfModifiedLID, p_NumOfDeletedLID});
}

VELK_RESULT VELK_NVRAM_SWC_Get_Database_Compare_Result_r(
    int handle, LID_Info* p_NewAddLID, int NumOfNewAddLID, LID_Info* p_ModifiedLID,
    int NumOfModifiedLID, LID_Info* p_DeletedLID, int NumOfDeletedLID) {
  return GetCompareResult({handle, __func__}, NvramSide::kModem, {p_NewAddLID, NumOfNewAddLID},
                          {p_ModifiedLID, NumOfModifiedLID}, {p_DeletedLID, NumOfDeletedLID});
}

VELK_RESULT VELK_NVRAM_SWC_Check_FAT_FreeSpace_r(int handle, VELK_NVRAM_DiskInfoCallback callback,
                                                 int16_t* token, void* usrData) {
  constexpr Message kDiskInfo{modem_id::FT_NVRAM_GET_DISK_INFO_REQ,
                              modem_id::FT_NVRAM_GET_DISK_INFO_CNF};
  return CheckFreeSpace({handle, __func__}, NvramSide::kModem, kDiskInfo, callback, token, usrData);
}
