// Reading and writing any stretch of the storage, and the choice of a configuration that is
// written that way.
#include <algorithm>

#include "BurnkitLib/api/burnkit_api_handle.h"
#include "BurnkitLib/host/steps.h"
#include "BurnkitLib/images/rsc_file.h"
#include "BurnkitLib/storage/flash_access.h"
#include "System/text.h"

using namespace burnkit;

namespace {

// Tells the log what is asked for.
template <class Arg>
bool IsValid(const Arg& arg, uint32_t data_type, const void* data,
             std::source_location where = std::source_location::current()) {
  if (arg.m_storage_type > HW_STORAGE_SDMMC || arg.m_addr_mode > ADDRESSING_MODE_LOGICAL ||
      data_type > FLASH_DATA_FILE || !data) {
    FuncTrace(TraceKind::kError, where).Print("invalid arguments");
    return false;
  }
  FuncTrace(TraceKind::kDebug, where)
      .Print("%s (%s, addr=0x%016lX, len=0x%016lX, %s)", HWStorageTypeToString(arg.m_storage_type),
             arg.m_addr_mode == ADDRESSING_MODE_BLOCK ? "block" : "address", arg.m_address,
             arg.m_length, data_type == FLASH_DATA_FILE ? "file" : "buf");
  return true;
}

STATUS_E Parse(const char* path, RSCParser* file,
               std::source_location where = std::source_location::current()) {
  const STATUS_E result = path ? file->parse(path) : S_INVALID_ARGUMENTS;
  if (result != S_DONE) {
    FuncTrace(TraceKind::kError, where)
        .Print("parse RSC file failed: %s(%d)", StatusToString(result), result);
  }
  return result;
}

STATUS_E WriteItem(BURNKIT_API_HANDLE& ft, const std::vector<PART_INFO>& table,
                   const RSCParser& file, const RSC_ITEM& item) {
  const RSCParser::Record record = file.MakeRecord(item);
  const char* const name = file.m_part_name.c_str();
  const auto part = std::ranges::find(table, file.m_part_name, &PART_INFO::name);
  if (part == table.end()) {
    return RefuseLayout(S_ROM_INFO_NOT_FOUND, sys::Format("The target has no partition %s.", name));
  }
  if (part->length < record.size() || file.m_part_offset > part->length - record.size()) {
    return RefuseLayout(S_DL_RSC_FILE_INVALID,
                        sys::Format("rsc.xml: 0x%lx is outside of %s.", file.m_part_offset, name));
  }
  Burnkit_WriteFlashMemory_Arg arg{};
  arg.m_storage_type = ft.TableStorageType();
  if (arg.m_storage_type == HW_STORAGE_NONE) {
    return RefuseLayout(S_DA_DEVICE_NOT_FOUND, "The target has no storage.");
  }
  arg.m_addr_mode = ADDRESSING_MODE_LOGICAL;
  arg.m_address = part->begin_addr + file.m_part_offset;
  arg.m_input = record.data();
  arg.m_length = record.size();
  arg.m_region = part->part_id;
  const STATUS_E result = WriteFlash(ft.m_da_cmd, ft.m_da_report, arg);
  if (result != S_DONE) {
    FuncTrace(TraceKind::kError).Print("flashWriter->Write:%s(%d)", StatusToString(result), result);
  }
  return result;
}

}  // namespace

STATUS_E Burnkit_ReadFlashMemory(BURNKIT_API_HANDLE* ft_handle,
                                 const Burnkit_ReadFlashMemory_Arg* p_arg,
                                 Burnkit_ReadFlashMemory_Result* p_result) {
  return ExportOn(124, ft_handle, [&](BURNKIT_API_HANDLE& ft) -> STATUS_E {
    if (!p_arg || !IsValid(*p_arg, p_arg->m_output_type, p_arg->m_output)) {
      return S_INVALID_ARGUMENTS;
    }
    uint64_t unwanted = 0;
    return ReadFlash(ft.m_da_cmd, ft.m_da_report, *p_arg,
                     p_result ? &p_result->m_length : &unwanted);
  });
}

STATUS_E Burnkit_WriteFlashMemory(BURNKIT_API_HANDLE* ft_handle,
                                  const Burnkit_WriteFlashMemory_Arg* p_arg, void*) {
  return ExportOn(125, ft_handle, [&](BURNKIT_API_HANDLE& ft) -> STATUS_E {
    if (!p_arg || !IsValid(*p_arg, p_arg->m_input_type, p_arg->m_input)) return S_INVALID_ARGUMENTS;
    return WriteFlash(ft.m_da_cmd, ft.m_da_report, *p_arg);
  });
}

STATUS_E Burnkit_GetRSCCnt(const char* rsc_file_path, uint32_t* p_count) {
  return WithoutExceptions([&]() -> STATUS_E {
    if (!p_count) return S_INVALID_ARGUMENTS;
    RSCParser file;
    const STATUS_E result = Parse(rsc_file_path, &file);
    if (result == S_DONE) *p_count = static_cast<uint32_t>(file.m_items.size());
    return result;
  });
}

STATUS_E Burnkit_GetRSCInfo(const char* rsc_file_path, RSC_ITEM* p_items, uint32_t count) {
  return WithoutExceptions([&] {
    RSCParser file;
    const STATUS_E result = Parse(rsc_file_path, &file);
    return result != S_DONE ? result : file.GetRSCItems(p_items, count);
  });
}

STATUS_E Burnkit_SetRSCInfo(BURNKIT_API_HANDLE* ft_handle, const char* rsc_file_path,
                            const RSC_ITEM* p_item) {
  return ExportOn(0, ft_handle, [&](BURNKIT_API_HANDLE& ft) -> STATUS_E {
    if (!p_item) return S_INVALID_ARGUMENTS;
    std::vector<PART_INFO> table;
    RSCParser file;
    // Read anew: a write or a format may have changed the one that the connection remembers.
    STATUS_E result =
        MapFailure(PTCmd(ft.m_da_cmd).ReadPT(ft.TableStorageType(), &table), S_DL_READ_PT_FAIL);
    if (result == S_DONE) result = Parse(rsc_file_path, &file);
    return result != S_DONE ? result : WriteItem(ft, table, file, *p_item);
  });
}
