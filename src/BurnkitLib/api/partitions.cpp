// The partitions that a target has, and those that a layout would give it.
#include "burnkit/partitions.h"

#include <algorithm>
#include <optional>

#include "BurnkitLib/api/burnkit_api_handle.h"
#include "BurnkitLib/storage/fit_layout.h"

using namespace burnkit;

namespace {

// `fit` works on a copy, whose sizes are noted in the layout unless that is in use: on a factory
// line somebody is always downloading, and a writer would wait for all of them.
template <class Fit>
STATUS_E FitToTarget(const BURNKIT_API_HANDLE& ft, DL_HANDLE& dl, const Fit& fit) {
  const rwlock_write_sentry writer(dl.m_rwlock, std::try_to_lock);
  std::optional<rwlock_read_sentry> reader;
  if (!writer.locked()) reader.emplace(dl.m_rwlock);
  Layout fitted = ft.CopyOf(dl);
  // NAND is also what a layout says that names no storage.
  if (fitted.m_storage_type == HW_STORAGE_NAND) fitted.m_storage_type = ft.m_target_storage_type;
  const STATUS_E result = fit(&fitted);
  if (result == S_DONE && writer.locked()) NoteFittedSizes(fitted, &dl);
  return result;
}

STATUS_E GetRomList(const BURNKIT_API_HANDLE& ft, DL_HANDLE& dl, std::vector<RomFile>* table) {
  return FitToTarget(ft, dl,
                     [&](Layout* layout) { return RegulatePTInfo(ft.m_da_report, layout, table); });
}

}  // namespace

STATUS_E Burnkit_ReadPartitionCount(BURNKIT_API_HANDLE* ft_handle, uint32_t* count) {
  return ExportOn(139, ft_handle, [&](BURNKIT_API_HANDLE& ft) -> STATUS_E {
    if (!count) return S_INVALID_ARGUMENTS;
    std::vector<PART_INFO> records;
    const STATUS_E result = ft.m_pt_cmd.ReadPT(ft.TableStorageType(), &records);
    *count = static_cast<uint32_t>(records.size());
    return result;
  });
}

STATUS_E Burnkit_ReadPartitionInfo(BURNKIT_API_HANDLE* ft_handle, PART_INFO* infos,
                                   uint32_t capacity) {
  return ExportOn(140, ft_handle, [&](BURNKIT_API_HANDLE& ft) {
    std::vector<PART_INFO> records;
    const STATUS_E result = ft.m_pt_cmd.ReadPT(ft.TableStorageType(), &records);
    if (infos) std::copy_n(records.begin(), std::min<size_t>(capacity, records.size()), infos);
    return result;
  });
}

STATUS_E Burnkit_RomGetCount(BURNKIT_API_HANDLE* ft_handle, DL_HANDLE* dl_handle, uint32_t* count,
                             uint32_t) {
  return ExportOn(142, ft_handle, [&](BURNKIT_API_HANDLE& ft) -> STATUS_E {
    if (!dl_handle || !count) return S_INVALID_ARGUMENTS;
    std::vector<RomFile> table;
    const STATUS_E result = GetRomList(ft, *dl_handle, &table);
    *count = result == S_DONE ? static_cast<uint32_t>(table.size()) : 0;
    FuncTrace().Print("Partitions count(%u).", *count);
    return result;
  });
}

STATUS_E Burnkit_RomGetInfoAll(BURNKIT_API_HANDLE* ft_handle, DL_HANDLE* dl_handle, ROM_INFO* infos,
                               uint32_t count, uint32_t) {
  return ExportOn(143, ft_handle, [&](BURNKIT_API_HANDLE& ft) -> STATUS_E {
    if (!dl_handle || !infos) return S_INVALID_ARGUMENTS;
    std::vector<RomFile> table;
    const STATUS_E result = GetRomList(ft, *dl_handle, &table);
    if (result != S_DONE) return result;
    if (count > table.size()) {
      FuncTrace(TraceKind::kError)
          .Print("To be gotten count(%u) exceeds valid max count(%zu)!", count, table.size());
      return S_DL_LOAD_REGION_NOT_FOUND;
    }
    for (uint32_t i = 0; i < count; ++i) UpdateRomInfoValueByRomFile(table[i], i, &infos[i]);
    return S_DONE;
  });
}

STATUS_E Burnkit_GetReservedRomSize(BURNKIT_API_HANDLE* ft_handle, DL_HANDLE* dl_handle,
                                    uint64_t* p_rsv_size) {
  if (p_rsv_size) *p_rsv_size = 0;
  return ExportOn(141, ft_handle, [&](BURNKIT_API_HANDLE& ft) -> STATUS_E {
    if (!dl_handle || !p_rsv_size) return S_INVALID_ARGUMENTS;
    uint64_t size = 0;
    const STATUS_E result = FitToTarget(ft, *dl_handle, [&](Layout* layout) {
      return CalcReservedRomSize(ft.m_da_report, layout, &size);
    });
    if (result != S_DONE) return result;
    FuncTrace().Print("Reserved Size(0x%016lX)", size);
    *p_rsv_size = size;
    return S_DONE;
  });
}
