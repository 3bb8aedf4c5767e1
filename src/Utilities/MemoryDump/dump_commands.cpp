#include "Utilities/MemoryDump/dump_commands.h"

#include "System/text.h"
#include "Utilities/DataLibraryWrapper/number_field.h"
#include "Utilities/FrameCodec/dhl_codec.h"

namespace {

constexpr char kQueryMemoryRange[] = "DHL_CMD_QUERY_MEMORY_RANGE";
constexpr char kQuerySwlaHeader[] = "DHL_CMD_SWLA_QUERY_HEADER";
constexpr char kReadMemoryAddress[] = "DHL_CMD_READ_MEMORY_ADDR";

constexpr std::uint32_t kChunkSize = 16384;  // of the memory in each report

bool IsDhlEnabledChecksum(const edb::TypeEnvironment& types) {
  const edb::EnumDef* const protocol = types.FindEnum("dhl_protocol_info");
  return protocol != nullptr && protocol->ValueOf("DHL_HEADER_CHECKSUM") != nullptr;
}

}  // namespace

CommandConstructor::CommandConstructor(const DumpLog& log, const CVelkDbParser& database)
    : log_(log),
      database_(database),
      numbers_(database.types().FindEnum("dhl_command_type")),
      with_checksum_(IsDhlEnabledChecksum(database.types())) {}

bool CommandConstructor::IsBound() const {
  if (!log_.Found(numbers_ != nullptr, "dhl_command_type")) return false;
  for (const char* const name : {kQueryMemoryRange, kReadMemoryAddress, kQuerySwlaHeader}) {
    if (!log_.Found(numbers_->ValueOf(name) != nullptr, name)) return false;
  }
  return true;
}

std::string CommandConstructor::GetQueryMemoryRangeCommand() const {
  return GetCommand(kQueryMemoryRange, {});
}

std::string CommandConstructor::Get90QuerySwlaHeaderCommand() const {
  return GetCommand(kQuerySwlaHeader, {});
}

std::optional<std::string> CommandConstructor::Get91QuerySwlaHeaderCommand(
    std::uint32_t memory_type) const {
  constexpr char kLayout[] = "dhl_cmd_swla_query_header_struct";
  constexpr char kType[] = "dhl_memory_type";
  if (!log_.Found(database_.types().FindStruct(kLayout) != nullptr, kLayout) ||
      !log_.Found(NumberField(database_, kLayout, kType).known(), kType)) {
    return std::nullopt;
  }
  return GetCommand(kQuerySwlaHeader, {{kType, memory_type}});
}

std::optional<std::string> CommandConstructor::GetReadMemoryAddressCommand(
    std::uint32_t memory_type, const MemoryRange& range, std::uint8_t token) const {
  constexpr char kLayout[] = "dhl_cmd_read_memory_addr_struct";
  if (!log_.Found(database_.types().FindStruct(kLayout) != nullptr, kLayout)) return std::nullopt;
  return GetCommand(kReadMemoryAddress, {{"address", range.address},
                                         {"length", range.size},
                                         {"chunk_size", kChunkSize},
                                         {"mem_type", memory_type},
                                         {"token", token}});
}

std::string CommandConstructor::GetCommand(const char* name,
                                           std::initializer_list<Value> values) const {
  const std::string struct_name = sys::FoldCase(name) + "_struct";
  const edb::StructDef* const layout = database_.types().FindStruct(struct_name);
  std::string content(layout != nullptr ? layout->size : 1, '\0');
  for (const auto& [member, value] : values) {
    const NumberField field(database_, struct_name.c_str(), member);
    if (field.end() <= content.size()) field.Write(content.data(), value);
  }
  return MakeDhlCommand(static_cast<std::uint8_t>(numbers_->ValueOf(name)->value), content,
                        with_checksum_);
}
