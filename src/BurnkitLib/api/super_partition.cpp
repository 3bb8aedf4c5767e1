#include "BurnkitLib/api/super_partition.h"

#include "BurnkitLib/storage/image_download.h"

namespace burnkit {
namespace {

// An agent without DRAM has little room.
uint32_t PacketLength(const DA_REPORT& report) {
  constexpr uint32_t kLarge = 0x100000;
  return report.m_ext_ram_ret == S_DONE && report.m_ext_ram_size >= kLarge ? kLarge : 8192;
}

}  // namespace

STATUS_E Burnkit_FormatOneSuperPartition(BURNKIT_API_HANDLE& ft, const SuperPartition& partition) {
  const mutex_sentry lock(ft.m_mutex);
  FuncTrace().Print("format super partition :rom name(%s),begin addr(0x%016lX),len(0x%016lX).",
                    partition.name.c_str(), partition.begin_addr, partition.length);
  Burnkit_Format_Arg arg{};
  arg.m_storage_type = ft.m_local_storage_type;
  arg.m_format_addr = partition.begin_addr;
  arg.m_format_length = partition.length;
  arg.m_part_id = partition.part_id;
  FormatStatisticsReport_T statistics{};
  return Burnkit_Format(&ft, &arg, &statistics);
}

STATUS_E Burnkit_DownloadOneSCISuperBlock(BURNKIT_API_HANDLE& ft, const RomFile& block,
                                          const TransferProgress& progress) {
  const mutex_sentry lock(ft.m_mutex);
  const uint32_t storage = ft.m_target_storage_type;
  if (storage != HW_STORAGE_EMMC && storage != HW_STORAGE_SDMMC) {
    FuncTrace(TraceKind::kError)
        .Print("storage type %s(%u) invalidate,just support EMMC orSDMMC.",
               HWStorageTypeToString(storage), storage);
    return S_INVALID_ARGUMENTS;
  }
  FuncTrace().Print(
      "write memory download super partition :rom name(%s),begin addr(0x%016lX),len(0x%016lX).",
      block.m_name.c_str(), block.m_begin_addr, block.m_flu.length());
  return CMD_SDMMC_WriteData(ft.m_da_cmd, EMMC_PART_USER, block, PacketLength(ft.m_da_report),
                             progress);
}

}  // namespace burnkit
