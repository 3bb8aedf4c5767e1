#include "Utilities/DataLibraryWrapper/velk_db_parser.h"

#include <map>
#include <mutex>
#include <utility>

#include "Utilities/DataLibraryWrapper/datalibrary_base.h"

namespace {

CVelkDbParser::Pointer Share(edb::DatabaseHandle* opened) {
  std::unique_ptr<const edb::DatabaseHandle> database(opened);
  return database ? std::make_shared<const CVelkDbParser>(std::move(database)) : nullptr;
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
