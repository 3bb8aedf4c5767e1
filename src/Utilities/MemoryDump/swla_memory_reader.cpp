#include "Utilities/MemoryDump/swla_memory_reader.h"

#include <utility>

#include "MessageDatabase/byte_stream.h"
#include "System/text.h"
#include "Utilities/DataLibraryWrapper/number_field.h"

SwlaMemoryReader::SwlaMemoryReader(const DumpLog& log, const CVelkDbParser& database)
    : log_(log), database_(database), generation_(GetTargetGeneration(database.types())) {
  log_.Info().Print("Use %d Swla memory reader", generation_);
}

SwlaMemoryReader::Generation SwlaMemoryReader::GetTargetGeneration(
    const edb::TypeEnvironment& types) {
  const edb::EnumDef* const protocol = types.FindEnum("dhl_protocol_info");
  if (protocol == nullptr) return k90;
  for (const edb::EnumItem& item : protocol->items) {
    if (item.name == "SYSTEM_MONITOR_V2") return k91;
    if (item.name == "SYSTEM_MONITOR_V3") return k92;
  }
  return k90;
}

std::string SwlaMemoryReader::GetMemTypeString(std::uint32_t memory_type) const {
  const edb::EnumDef* const names = database_.types().FindEnum("tst_mem_type_string_enum");
  const edb::EnumItem* const item =
      names != nullptr ? names->NameOf(static_cast<std::int32_t>(memory_type)) : nullptr;
  if (!log_.Found(names != nullptr, "tst_mem_type_string_enum") ||
      !log_.Check(item != nullptr, "failed to get mem_type_string")) {
    return {};
  }
  return item->name.substr(0, item->name.find("__size__"));
}

bool SwlaMemoryReader::IsSwla(const std::string& type_name) const {
  if (generation_ == k90) return sys::EqualsIgnoringCase(type_name, "swla");
  const edb::EnumDef* const swla_types = database_.types().FindEnum("E_DHL_SWLA_DUMP_FOR_KLV");
  if (swla_types != nullptr) return swla_types->ValueOf(type_name) != nullptr;
  log_.Info().Print(
      "Warning! 91 SWLA query header protocol but cannot find E_DHL_SWLA_DUMP_FOR_KLV enum in "
      "database");
  return false;
}

std::string SwlaMemoryReader::GetFileName(const std::string& type_name) const {
  constexpr std::string_view kEnding = "_swla";
  if (generation_ != k92) {
    if (sys::EqualsIgnoringCase(type_name, "swla")) return "sla_mem.bin";
    const bool is_slave = generation_ == k91 && sys::EqualsIgnoringCase(type_name, "slave_swla");
    return is_slave ? "slave_sla_mem.bin" : "";
  }
  if (type_name.size() <= kEnding.size()) return type_name;
  const bool is_core = type_name.starts_with("core") && type_name.ends_with(kEnding);
  return type_name.substr(0, type_name.size() - (is_core ? 0 : kEnding.size())) + "_sla_mem.bin";
}

std::optional<std::string> SwlaMemoryReader::GetQuerySwlaHeaderCommand(
    const CommandConstructor& commands, std::uint32_t memory_type) const {
  if (generation_ == k90) return commands.Get90QuerySwlaHeaderCommand();
  return commands.Get91QuerySwlaHeaderCommand(memory_type);
}

std::optional<std::string> SwlaMemoryReader::HandleSwlaHeaderReport(std::string_view local,
                                                                    std::string_view peer) const {
  if (!log_.Found(database_.types().FindStruct(kReport) != nullptr, kReport)) return std::nullopt;
  if (generation_ != k92) return GetDescriptors(local);
  const NumberField length(database_, kReport, "swla_header_len");
  if (!log_.Found(length.known(), "swla_header_len") ||
      !log_.Check(length.end() <= local.size() && length.Read(local.data()) <= peer.size(),
                  "ilm_struct->peer_len < swla_header_len")) {
    return std::nullopt;
  }
  return std::string(peer.substr(0, length.Read(local.data())));
}

// Three lengths stand at the end of the report's struct, and so many bytes behind them.
std::optional<std::string> SwlaMemoryReader::GetDescriptors(std::string_view local) const {
  constexpr char kTooShort[] = "ilm_struct->local_len < copy_from_ilm_len";
  std::uint64_t start = database_.types().FindStruct(kReport)->size;
  std::uint64_t end = start;
  for (const char* member : {"main_desc_len", "addon_desc_len", "init_blk_len"}) {
    const NumberField length(database_, kReport, member);
    if (!log_.Found(length.known(), member) ||
        !log_.Check(length.end() <= local.size(), kTooShort)) {
      return std::nullopt;
    }
    start -= length.end() - database_.GetMemberOffsetByPath(kReport, member);
    end += static_cast<std::uint32_t>(length.Read(local.data()));
  }
  if (!log_.Check(start <= end && end <= local.size(), kTooShort)) return std::nullopt;
  local = local.substr(start, end - start);
  edb::ByteWriter header;
  header.Append("SWLA_BIN");
  header(static_cast<std::uint32_t>(local.size() + sizeof(std::uint32_t)));
  header.Append(local);
  return std::move(header).bytes();
}
