#include "Utilities/MemoryDump/memory_dumper.h"

#include <algorithm>
#include <utility>

#include "MessageDatabase/ByteStream.h"
#include "System/text.h"
#include "Utilities/DataLibraryWrapper/NumberField.h"

namespace {

constexpr char kRangeReport[] = "MSG_ID_DHL_IND_QUERY_MEMORY_RANGE";
constexpr char kMemoryReport[] = "MSG_ID_DHL_IND_READ_MEMORY_REPORT";
constexpr char kSwlaHeaderReport[] = "MSG_ID_DHL_IND_SWLA_QUERY_HEADER_REPORT";

}  // namespace

MemoryDumper::MemoryDumper(const HandleTrace& trace, CVelkDbParser::Pointer database,
                           CommandSender sender, std::uint32_t timeout_ms)
    : trace_(trace),
      database_(std::move(database)),
      sender_(std::move(sender)),
      timeout_ms_(timeout_ms),
      commands_(*database_),
      swla_(*database_),
      reports_(trace, *database_) {}

bool MemoryDumper::DumpMemory(const std::string& path) {
  trace_.Info().Print("[MEMORY DUMP LOG]: Begin memory dump");
  const bool read = file_.Open(path) && IsBound() && GetMemoryRange() && ReadMemoryTypes();
  reports_.Close();
  if (!file_.Close()) {
    trace_.Error().Print("[MEMORY DUMP LOG]: fwrite fail");
    return false;
  }
  if (read) trace_.Info().Print("[MEMORY DUMP LOG]: End memory dump, Success!");
  return read;
}

bool MemoryDumper::IsBound() const {
  const edb::EnumDef* const messages = database_->types().MsgTypeEnum();
  const auto is_known = [messages](const char* name) {
    return messages != nullptr && messages->ValueOf(name) != nullptr;
  };
  if (commands_.IsBound() && reports_.IsBound() && is_known(kRangeReport) &&
      is_known(kMemoryReport) && is_known(kSwlaHeaderReport)) {
    return true;
  }
  trace_.Error().Print("[MEMORY DUMP LOG]: the database doesn't know the dump's messages");
  return false;
}

// --- What there is

bool MemoryDumper::GetMemoryRange() {
  constexpr char kLayout[] = "dhl_ind_query_memory_range_struct";
  std::optional<IlmStruct> report = Ask(commands_.GetQueryMemoryRangeCommand(), kRangeReport);
  while (report) {
    const auto types = GetMember(*report, kLayout, "mem_type_num");
    if (!types || !AddRanges(report->peer, static_cast<std::int32_t>(*types))) break;
    // Older targets have all in one report.
    if (GetMember(*report, kLayout, "last").value_or(1) != 0) return true;
    report = NextReport(kRangeReport);
  }
  trace_.Error().Print("[MEMORY DUMP LOG]: Failed to get memory range");
  return false;
}

bool MemoryDumper::AddRanges(std::string_view blocks, std::int32_t types) {
  edb::ByteReader reader(blocks);
  for (; types > 0 && reader.ok(); --types) {
    MemoryType& memory = TypeOf(reader.Number<std::uint32_t>());
    for (auto count = reader.Number<std::int32_t>(); count > 0 && reader.ok(); --count) {
      MemoryRange range;
      reader(range.address, range.size);
      memory.Add(range);
    }
  }
  return reader.ok();
}

MemoryDumper::MemoryType& MemoryDumper::TypeOf(std::uint32_t id) {
  const auto known = std::ranges::find(memory_, id, &MemoryType::id);
  if (known != memory_.end()) return *known;
  return memory_.emplace_back(MemoryType{id, swla_.GetMemTypeString(id), {}});
}

void MemoryDumper::MemoryType::Add(const MemoryRange& range) {
  // Of this type, a target may first report a range and later its size.
  const auto known = name == "sys_mem"
                         ? std::ranges::find(ranges, range.address, &MemoryRange::address)
                         : ranges.end();
  if (known == ranges.end()) {
    ranges.push_back(range);
  } else if (range.size != 0) {
    known->size = range.size;
  }
}

std::uint64_t MemoryDumper::MemoryType::Size() const {
  std::uint64_t size = 0;
  for (const MemoryRange& range : ranges) size += range.size;
  return size;
}

// --- What it holds

bool MemoryDumper::ReadMemoryTypes() {
  std::uint64_t total = 0;
  for (const MemoryType& memory : memory_) total += memory.Size();
  std::uint64_t done = 0;
  bool complete = true;
  for (const MemoryType& memory : memory_) {
    const bool is_swla = swla_.IsSwla(memory.name);
    if (is_swla && !ReadSwlaHeader(memory)) return false;
    for (std::size_t index = 0; index < memory.ranges.size(); ++index) {
      const MemoryRange& range = memory.ranges[index];
      if (!ReadMemory(memory, index, !is_swla)) {
        trace_.Error().Print(
            "[MEMORY DUMP LOG]: Failed to read memory, type = %u, address = 0x%08X, size = %u",
            memory.id, range.address, range.size);
        complete = false;
        break;  // the other types may still be readable
      }
      done += range.size;
      const std::uint64_t percent = done * 100 / std::max<std::uint64_t>(total, 1);
      trace_.Info().Print("[MEMORY DUMP LOG]: UpdateProgress : %d", static_cast<int>(percent));
    }
    if (!file_.ok()) return false;
  }
  return complete;
}

bool MemoryDumper::ReadSwlaHeader(const MemoryType& memory) {
  const auto report = Ask(commands_.GetQuerySwlaHeaderCommand(memory.id), kSwlaHeaderReport);
  const auto header = report ? swla_.GetHeader(report->local, report->peer) : std::nullopt;
  const std::uint64_t size = memory.Size() + (header ? header->size() : 0);
  if (header && size <= UINT32_MAX &&
      file_.BeginEntry(swla_.GetFileName(memory.name), static_cast<std::uint32_t>(size)) &&
      file_.WriteContent(*header)) {
    return true;
  }
  trace_.Error().Print("[MEMORY DUMP LOG]: Failed to read swla header, type = %u, size = %llu",
                       memory.id, static_cast<unsigned long long>(size));
  return false;
}

bool MemoryDumper::ReadMemory(const MemoryType& memory, std::size_t index, bool own_entry) {
  constexpr char kLayout[] = "dhl_ind_read_memory_report_struct";
  const MemoryRange& range = memory.ranges[index];
  const auto begin_entry = [&] {
    const std::string name = sys::Format("%s_0x%08X.bin", memory.name.c_str(), range.address);
    return !own_entry || file_.BeginEntry(name, range.size);
  };
  if (range.size == 0) return begin_entry();

  auto token = static_cast<std::uint8_t>(index);
  std::uint32_t left = range.size;
  auto report = Ask(commands_.GetReadMemoryAddressCommand(memory.id, range, token), kMemoryReport);
  bool good = true;
  // Also what went wrong is taken to its end: its reports must not answer the next command.
  while (report) {
    const std::uint32_t length = GetMember(*report, kLayout, "length").value_or(0);
    const bool follows = GetMember(*report, kLayout, "token") == token && length != 0 &&
                         length <= left && length <= report->peer.size();
    const std::string_view bytes = std::string_view(report->peer).substr(0, length);
    good = good && follows && (left != range.size || begin_entry()) && file_.WriteContent(bytes);
    if (length == 0 || length >= left || !file_.ok()) return good;
    left -= length;
    ++token;
    report = NextReport(kMemoryReport);
  }
  return false;
}

std::optional<IlmStruct> MemoryDumper::Ask(const std::string& command, const char* report_name) {
  if (sender_(command)) return NextReport(report_name);
  trace_.Error().Print("[MEMORY DUMP LOG]: Failed to send a command for %s", report_name);
  return std::nullopt;
}

std::optional<IlmStruct> MemoryDumper::NextReport(const char* name) {
  const edb::EnumItem* const id = database_->types().MsgTypeEnum()->ValueOf(name);
  auto report = reports_.Next(static_cast<std::uint32_t>(id->value), timeout_ms_);
  if (!report) trace_.Error().Print("[MEMORY DUMP LOG]: time out, %s", name);
  return report;
}

std::optional<std::uint32_t> MemoryDumper::GetMember(const IlmStruct& report,
                                                     const char* struct_name,
                                                     const char* member) const {
  const NumberField field(*database_, struct_name, member);
  if (!field.known() || field.end() > report.local.size()) return std::nullopt;
  return static_cast<std::uint32_t>(field.Read(report.local.data()));
}
