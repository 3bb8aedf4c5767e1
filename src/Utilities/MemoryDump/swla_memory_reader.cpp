#include "Utilities/MemoryDump/swla_memory_reader.h"

#include <utility>

#include "MessageDatabase/ByteStream.h"
#include "System/text.h"
#include "Utilities/DataLibraryWrapper/NumberField.h"

namespace {

constexpr char kReport[] = "dhl_ind_swla_query_header_report_struct";

}  // namespace

SwlaMemoryReader::SwlaMemoryReader(const CVelkDbParser& database)
    : database_(database), generation_(GetTargetGeneration(database.types())) {}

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
  return item != nullptr ? item->name.substr(0, item->name.find("__size__")) : "";
}

bool SwlaMemoryReader::IsSwla(const std::string& type_name) const {
  if (generation_ == k90) return sys::EqualsIgnoringCase(type_name, "swla");
  const edb::EnumDef* const swla_types = database_.types().FindEnum("E_DHL_SWLA_DUMP_FOR_KLV");
  return swla_types != nullptr && swla_types->ValueOf(type_name) != nullptr;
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

std::optional<std::string> SwlaMemoryReader::GetHeader(std::string_view local,
                                                       std::string_view peer) const {
  if (generation_ != k92) return GetDescriptors(local);
  const NumberField length(database_, kReport, "swla_header_len");
  if (!length.known() || length.end() > local.size()) return std::nullopt;
  const std::uint64_t header_length = length.Read(local.data());
  if (header_length > peer.size()) return std::nullopt;
  return std::string(peer.substr(0, header_length));
}

// Three lengths stand at the end of the report's struct, and so many bytes behind them.
std::optional<std::string> SwlaMemoryReader::GetDescriptors(std::string_view local) const {
  std::uint64_t end = 0;
  std::uint64_t described = 0;
  for (const char* member : {"main_desc_len", "addon_desc_len", "init_blk_len"}) {
    const NumberField length(database_, kReport, member);
    if (!length.known() || length.end() > local.size()) return std::nullopt;
    end = length.end();
    described += length.Read(local.data());
  }
  if (described > local.size() - end) return std::nullopt;
  local = local.substr(0, end + described);
  local.remove_prefix(database_.GetMemberOffsetByPath(kReport, "main_desc_len"));
  edb::ByteWriter header;
  header.Append("SWLA_BIN");
  header(static_cast<std::uint32_t>(local.size() + sizeof(std::uint32_t)));
  header.Append(local);
  return std::move(header).bytes();
}
