#include "Utilities/DataLibraryWrapper/velk_db_parser.h"

#include <map>
#include <mutex>
#include <utility>

#include "Utilities/DataLibraryWrapper/datalibrary_base.h"

namespace {

struct LiveDatabases {
  std::mutex lock;
  std::map<std::uintptr_t, std::weak_ptr<const CVelkDbParser>> by_number;
};

// Never destroyed: a thread may still load one while the program exits.
LiveDatabases& Live() {
  static auto& live = *new LiveDatabases;
  return live;
}

CVelkDbParser::Pointer Share(edb::DatabaseHandle* opened) {
  std::unique_ptr<const edb::DatabaseHandle> database(opened);
  if (database == nullptr) return nullptr;
  auto parser = std::make_shared<const CVelkDbParser>(std::move(database));
  const std::lock_guard guard(Live().lock);
  std::erase_if(Live().by_number, [](const auto& entry) { return entry.second.expired(); });
  Live().by_number[reinterpret_cast<std::uintptr_t>(parser.get())] = parser;
  return parser;
}

}  // namespace

CVelkDbParser::Pointer CVelkDbParser::LoadFromFile(const std::string& path) {
  return Share(DLOpenDBFromFile(path.c_str()));
}

CVelkDbParser::Pointer CVelkDbParser::LoadFromBuffer(std::string_view data) {
  return Share(DLOpenDBFromBuffer(data.data(), data.size()));
}

CVelkDbParser::Pointer CVelkDbParser::LoadEmbedded(std::string_view data) {
  static std::mutex lock;
  // Never destroyed: a thread may still take a handle while the program exits.
  static auto& embedded = *new std::map<const void*, std::weak_ptr<const CVelkDbParser>>;
  const std::lock_guard guard(lock);
  std::weak_ptr<const CVelkDbParser>& shared = embedded[data.data()];
  Pointer parser = shared.lock();
  if (parser == nullptr) shared = parser = LoadFromBuffer(data);
  return parser;
}

CVelkDbParser::Pointer CVelkDbParser::FindByNumber(std::uintptr_t number) {
  const std::lock_guard guard(Live().lock);
  const auto entry = Live().by_number.find(number);
  return entry != Live().by_number.end() ? entry->second.lock() : nullptr;
}

const DlMember* CVelkDbParser::GetMemberDefByPath(std::string_view struct_name,
                                                  std::string_view path, int* offset) const {
  *offset = -1;
  MemberPath parsed;
  if (!parsed.Parse(struct_name, path, database_->is_xml)) return nullptr;
  const ResolvedMember* known = members_.Find(parsed.key());
  if (known == nullptr) {
    ResolvedMember resolved;
    if (!ResolveMember(types(), parsed.key(), &resolved)) return nullptr;
    known = members_.Add(std::move(resolved));
  }
  *offset = known->OffsetOf(parsed.indices());
  return *offset < 0 ? nullptr : &known->member;
}

int CVelkDbParser::GetMemberOffsetByPath(std::string_view struct_name,
                                         std::string_view path) const {
  int offset;
  GetMemberDefByPath(struct_name, path, &offset);
  return offset;
}
