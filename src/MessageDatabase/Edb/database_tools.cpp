#include "MessageDatabase/Edb/database_tools.h"

#include <algorithm>
#include <optional>
#include <ostream>

#include "MessageDatabase/chunk_container.h"
#include "System/text.h"

namespace edb {
namespace {

// The module whose messages an enum numbers; nothing for all other enums.
std::optional<std::string_view> ModuleOf(std::string_view enum_name) {
  for (const std::string_view start : {"__cgen_msg_type_id_MSG_ID_", "__cgen_msg_type_id_"}) {
    const std::size_t position = enum_name.find(start);
    if (position == std::string_view::npos) continue;
    const std::string_view module = enum_name.substr(position + start.size());
    const std::size_t end = module.find("_CODE_BEGIN");
    if (end == std::string_view::npos) return std::nullopt;
    return module.substr(0, end);
  }
  return std::nullopt;
}

}  // namespace

bool ConvertToChunkedContainer(const DatabaseHandle& source, std::ostream& stream) {
  const auto bytes = WriteChunkedDatabase(source);
  return bytes && stream.write(bytes->data(), static_cast<std::streamsize>(bytes->size())).flush();
}

std::string MessageStructName(std::string_view message) {
  constexpr std::size_t kPrefix = std::string_view("MSG_ID_").size();
  return sys::FoldCase(message.substr(std::min(kPrefix, message.size()))) + "_struct";
}

std::map<std::string, MessageStruct> BuildMessageStructTable(const DatabaseImage& image) {
  std::map<std::string, MessageStruct> table;
  for (const auto* entry : InKeyOrder(image.Environment(0).enums.definitions)) {
    const auto module = ModuleOf(entry->first);
    if (!module) continue;
    for (const EnumItem& item : entry->second.items) {
      table.try_emplace(item.name,
                        MessageStruct{std::string(*module), MessageStructName(item.name)});
    }
  }
  return table;
}

}  // namespace edb
