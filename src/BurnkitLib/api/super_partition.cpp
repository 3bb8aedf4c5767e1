#include "BurnkitLib/api/super_partition.h"

#include "BurnkitLib/storage/flash_access.h"
#include "BurnkitLib/storage/image_download.h"

namespace burnkit {
namespace {

// Tells the log what is about to be written, or why it can't be.
bool MayWrite(const BURNKIT_API_HANDLE& ft, const RomFile& rom,
              std::source_location where = std::source_location::current()) {
  const uint32_t storage = ft.TableStorageType();
  if (storage != HW_STORAGE_EMMC && storage != HW_STORAGE_SDMMC) {
    FuncTrace(TraceKind::kError, where)
        .Print("storage type %s(%u) invalidate,just support EMMC orSDMMC.",
               HWStorageTypeToString(storage), storage);
    return false;
  }
  FuncTrace(TraceKind::kDebug, where)
      .Print(
          "write memory download super partition :rom name(%s),begin addr(0x%016lX),len(0x%016lX).",
          rom.m_name.c_str(), rom.m_begin_addr, rom.m_flu.length());
  return true;
}

}  // namespace

STATUS_E WriteSuperPartitions(BURNKIT_API_HANDLE& ft, const Layout& layout,
                              const DownloadProgress& whom) {
  const mutex_sentry lock(ft.m_mutex);
  TransferProgress progress{whom.progress, whom.progress_arg, layout.OrdinaryLength()};
  progress.total = progress.sent_base + layout.SuperLength();
  FuncTrace().Print("totalLength is 0x%lX,accumulated length is 0x%lX", progress.total,
                    progress.sent_base);
  if (progress.total != 0 && progress.sent_base == 0 && whom.init)
    whom.init(whom.init_arg, nullptr);
  for (const std::span<const RomFile> blocks : layout.EnabledSuperPartitions()) {
    const RomFile& first = blocks.front();
    STATUS_E result = Burnkit_FormatOneSuperPartition(
        ft, {first.m_name, first.m_begin_addr, first.m_partition_size,
             static_cast<uint16_t>(first.m_part_id)});
    if (result != S_DONE) {
      FuncTrace(TraceKind::kError)
          .Print("formate one super partition(%s) fail,error:%s(%d)", first.m_name.c_str(),
                 StatusToString(result), result);
      return result;
    }
    for (const RomFile& block : blocks) {
      result = Burnkit_DownloadOneSCISuperBlock(ft, block, progress);
      if (result != S_DONE) return result;
      progress.sent_base += block.m_flu.length();
    }
    result = AwaitLastAnswer(ft.m_da_cmd);
    if (result != S_DONE) return result;
    FuncTrace().Print("super partition(%s),super block num(%zu) download done.",
                      first.m_name.c_str(), blocks.size());
  }
  return S_DONE;
}

STATUS_E Burnkit_FormatOneSuperPartition(BURNKIT_API_HANDLE& ft, const SuperPartition& partition) {
  const mutex_sentry lock(ft.m_mutex);
  FuncTrace().Print("format super partition :rom name(%s),begin addr(0x%016lX),len(0x%016lX).",
                    partition.name.c_str(), partition.begin_addr, partition.length);
  Burnkit_Format_Arg arg{};
  arg.m_storage_type = ft.TableStorageType();
  arg.m_format_addr = partition.begin_addr;
  arg.m_format_length = partition.length;
  arg.m_part_id = partition.part_id;
  FormatStatisticsReport_T statistics{};
  return Burnkit_Format(&ft, &arg, &statistics);
}

STATUS_E Burnkit_DownloadOneSCISuperBlock(BURNKIT_API_HANDLE& ft, const RomFile& block,
                                          const TransferProgress& progress) {
  const mutex_sentry lock(ft.m_mutex);
  if (!MayWrite(ft, block)) return S_INVALID_ARGUMENTS;
  return CMD_SDMMC_WriteData(ft.m_da_cmd, EMMC_PART_USER, block, SdmmcPacketLength(ft.m_da_report),
                             progress);
}

STATUS_E Burnkit_WriteMemoryFromRomFile(BURNKIT_API_HANDLE& ft, const RomFile& rom, uint32_t part,
                                        const TransferProgress& progress) {
  const mutex_sentry lock(ft.m_mutex);
  if (!MayWrite(ft, rom)) return S_INVALID_ARGUMENTS;
  return WriteSdmmc(ft.m_da_cmd, ft.m_da_report, part, rom, progress);
}

}  // namespace burnkit
