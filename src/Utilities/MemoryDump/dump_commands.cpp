#include "Utilities/MemoryDump/dump_commands.h"

#include <algorithm>

#include "System/text.h"
#include "Utilities/DataLibraryWrapper/NumberField.h"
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

CommandConstructor::CommandConstructor(const CVelkDbParser& database)
    : database_(database),
      numbers_(database.types().FindEnum("dhl_command_type")),
      with_checksum_(IsDhlEnabledChecksum(database.types())) {}

bool CommandConstructor::IsBound() const {
  const auto is_known = [this](const char* name) { return numbers_->ValueOf(name) != nullptr; };
  return numbers_ != nullptr && is_known(kQueryMemoryRange) && is_known(kQuerySwlaHeader) &&
         is_known(kReadMemoryAddress);
}

std::string CommandConstructor::GetQueryMemoryRangeCommand() const {
  return GetCommand(kQueryMemoryRange, {});
}

std::string CommandConstructor::GetQuerySwlaHeaderCommand(std::uint32_t memory_type) const {
  return GetCommand(kQuerySwlaHeader, {{"dhl_memory_type", memory_type}});
}

std::string CommandConstructor::GetReadMemoryAddressCommand(std::uint32_t memory_type,
                                                            const MemoryRange& range,
                                                            std::uint8_t token) const {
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
