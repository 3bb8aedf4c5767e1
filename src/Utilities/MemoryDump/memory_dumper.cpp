#include "Utilities/MemoryDump/memory_dumper.h"

#include "Utilities/MemoryDump/memory_reader.h"

VELK_RESULT MemoryDumper::DumpMemory(const std::string& path) {
  const DumpLog& log = share_.log();
  log.Info().Print("Begin memory dump");
  const bool is_read =
      log.Check(share_.OnDumpBegin(path), "OnDumpBegin() return false") && ReadAll();
  if (is_read) share_.file().WriteHead();  // there may be no memory
  const VELK_RESULT failure = share_.IsCanceled() ? VELK_CANCELED : VELK_FAILED;
  share_.reports().Close();
  const bool is_written = share_.file().Close();
  if (!is_read || !log.Check(is_written, "fwrite fail")) return failure;
  log.UpdateProgress(100);
  log.Info().Print("End memory dump, Success!");
  return VELK_SUCCESS;
}

bool MemoryDumper::ReadAll() {
  const auto types = MemoryRangeReader(&share_).GetMemoryRange();
  if (!share_.log().Check(types.has_value(), "Failed to get memory range")) return false;
  for (const MemoryType& memory : *types) total_ += memory.Size();
  bool is_whole = true;
  for (const MemoryType& memory : *types) {
    const bool is_swla = share_.swla().IsSwla(memory.name);
    if (is_swla && !MemoryReader(&share_).ReadSwlaHeader(memory)) {
      share_.log().Error().Print("Failed to read swla header, type = %u, size = %llu", memory.id,
                                 static_cast<unsigned long long>(memory.Size()));
      return false;
    }
    is_whole &= ReadRanges(memory, !is_swla);  // the other types may still be readable
    if (!share_.file().ok() || share_.IsCanceled()) return false;
  }
  return is_whole;
}

bool MemoryDumper::ReadRanges(const MemoryType& memory, bool own_entries) {
  const DumpLog& log = share_.log();
  for (std::size_t index = 0; index < memory.ranges.size(); ++index) {
    const auto [address, size] = memory.ranges[index];
    log.Info().Print("Begin to read memory, type = %u, address = 0x%08X, size = %u", memory.id,
                     address, size);
    if (!MemoryReader(&share_).ReadMemory(memory, index, own_entries)) {
      log.Error().Print("Failed to read memory, type = %u, address = 0x%08X, size = %u", memory.id,
                        address, size);
      return false;
    }
    done_ += size;
    // The last per cent is for a file that is whole and closed.
    log.UpdateProgress(done_ < total_ ? static_cast<int>(done_ * 100 / total_) : 99);
  }
  return true;
}
