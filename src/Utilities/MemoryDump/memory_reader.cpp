#include "Utilities/MemoryDump/memory_reader.h"

#include "System/text.h"

bool MemoryReader::ReadSwlaHeader(const MemoryType& memory) {
  const DumpLog& log = share_.log();
  const auto command = share_.swla().GetQuerySwlaHeaderCommand(share_.commands(), memory.id);
  if (!log.Check(command && share_.SendCommand(*command),
                 "Failed to send query_swla_header_command")) {
    return false;
  }
  log.Info().Print("Send query_swla_header_command type = %u success", memory.id);
  const auto report = share_.NextReport(kSwlaHeaderReport);
  if (!log.Check(report.has_value(), "Read swla header error, time out")) return false;
  const auto header = share_.swla().HandleSwlaHeaderReport(report->local, report->peer);
  if (!log.Check(header.has_value(), "Read swla header error")) return false;

  const std::uint64_t size = header->size() + memory.Size();
  return log.Check(size <= UINT32_MAX, "Failed to write file size") &&
         log.Check(share_.file().BeginEntry(share_.swla().GetFileName(memory.name),
                                            static_cast<std::uint32_t>(size)),
                   "Failed to write file name") &&
         log.Check(share_.file().WriteContent(*header), "Failed to write file content");
}

bool MemoryReader::ReadMemory(const MemoryType& memory, std::size_t index, bool own_entry) {
  const DumpLog& log = share_.log();
  const MemoryRange& range = memory.ranges[index];
  if (range.size == 0) return !own_entry || WriteFileHeader(memory, range);

  auto token = static_cast<std::uint8_t>(index);
  const auto command = share_.commands().GetReadMemoryAddressCommand(memory.id, range, token);
  if (!log.Check(command.has_value(), "Failed to get read memory address command") ||
      !log.Check(share_.SendCommand(*command), "Failed to send read address command")) {
    return false;
  }
  log.Info().Print("Send read address command address = 0x%08X, size = %u success", range.address,
                   range.size);
  std::uint32_t left = range.size;
  bool good = true;
  // Also what went wrong is taken to its end: its reports must not answer the next command.
  while (const auto report = share_.NextReport(kMemoryReport)) {
    const std::uint32_t length = share_.GetMember(*report, kMemoryReport, "length").value_or(0);
    const bool begins_entry = own_entry && left == range.size;
    good = good && Follows(*report, token, length, left) &&
           (!begins_entry || WriteFileHeader(memory, range)) &&
           log.Check(share_.file().WriteContent(std::string_view(report->peer).substr(0, length)),
                     "Read memory error, failed to write content");
    if (length == 0 || length >= left || !share_.file().ok()) return good;
    left -= length;
    ++token;
  }
  log.Error().Print("Read memory error, time out");
  return false;
}

bool MemoryReader::WriteFileHeader(const MemoryType& memory, const MemoryRange& range) {
  const std::string name = sys::Format("%s_0x%08X.bin", memory.name.c_str(), range.address);
  return share_.log().Check(share_.file().BeginEntry(name, range.size),
                            "Failed to write file header");
}

bool MemoryReader::Follows(const IlmStruct& report, std::uint8_t token, std::uint32_t length,
                           std::uint32_t left) const {
  const auto got = share_.GetMember(report, kMemoryReport, "token");
  if (got != token) {
    share_.log().Info().Print("Read memory error, unexpected token = %d, got token = %d", token,
                              static_cast<int>(got.value_or(-1)));
    return false;
  }
  if (length != 0 && length <= left && length <= report.peer.size()) return true;
  share_.log().Error().Print("Read memory error, length = %u, peer_len = %zu, remaining = %u",
                             length, report.peer.size(), left);
  return false;
}
