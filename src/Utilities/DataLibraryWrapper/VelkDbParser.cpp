#include "Utilities/DataLibraryWrapper/VelkDbParser.h"

#include <map>
#include <mutex>
#include <optional>
#include <utility>

#include "CommonUtility/LibrarySettings.h"
#include "MessageDatabase/Edb.h"
#include "MessageDatabase/PlainContainer.h"
#include "System/file.h"
#include "System/system.h"
#include "System/text.h"
#include "Utilities/DataLibraryWrapper/DataLibraryOpenDB.h"
#include "Utilities/DataLibraryWrapper/DbTextInflate.h"

namespace {

std::unique_ptr<edb::DatabaseHandle> LoadContainer(std::string_view data) {
  const std::string key_file = IniGetDatabaseKeyFile();
  if (!key_file.empty()) {
    const auto key = sys::ReadWholeFile(ResolveSettingsPath(key_file, GetIniReferencePath()));
    if (!key || !edb::SetPayloadKey(*key)) {
      sys::DebugOutput(sys::Format("Error: no database key in \"%s\"\n", key_file.c_str()));
    }
  }
  return edb::LDDBImp().ReadDatabase(data);
}

}  // namespace

CVelkDbParser::Pointer CVelkDbParser::LoadFromFile(const std::string& path) {
  const std::optional<std::string> file = sys::ReadWholeFile(path);
  Pointer parser = file ? LoadFromBuffer(*file) : nullptr;
  if (parser == nullptr) {
    sys::DebugOutput(sys::Format("Error: unable to parse file \"%s\"\n", path.c_str()));
  }
  return parser;
}

CVelkDbParser::Pointer CVelkDbParser::LoadFromBuffer(std::string_view data) {
  std::string unpacked;
  if (data.starts_with("\x1F\x8B")) {
    if (DbTextInflate(data, &unpacked) != 0) return nullptr;
    data = unpacked;
  }
  std::unique_ptr<edb::DatabaseHandle> database =
      data.starts_with("CATD") ? LoadContainer(data) : DataLibraryOpenDB::Load(data);
  return database ? std::make_shared<const CVelkDbParser>(std::move(database)) : nullptr;
}

CVelkDbParser::Pointer CVelkDbParser::LoadEmbedded(std::string_view data) {
  static std::mutex lock;
  static std::map<const void*, std::weak_ptr<const CVelkDbParser>> embedded;
  const std::lock_guard guard(lock);
  std::weak_ptr<const CVelkDbParser>& shared = embedded[data.data()];
  Pointer parser = shared.lock();
  if (parser == nullptr) shared = parser = LoadFromBuffer(data);
  return parser;
}

int CVelkDbParser::CheckFile(const std::string& path) {
  std::uint32_t version = 0;
  const int result = edb::EdbCheckDatabaseFile(edb::kEdbFile, path.c_str(), 0, &version);
  if (result == -4) return DataLibraryOpenDB::CheckFile(path);
  // The engine may be set to know less than LoadFromFile does.
  const bool is_known = static_cast<int>(version) <= edb::LDDBImp().GetMaxDatabaseVersion();
  return result == -3 && is_known ? 0 : result;
}

const DlMember* CVelkDbParser::GetMemberDefByPath(std::string_view struct_name,
                                                  std::string_view path, int* offset) const {
  *offset = -1;
  MemberPath parsed;
  if (!parsed.Parse(struct_name, path)) return nullptr;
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

const std::string* CVelkDbParser::GetPlatformInformation(std::string_view name) const {
  if (const edb::Declaration* entry = types().FindTypedef(name)) return &entry->name;
  const edb::EnumDef* entry = types().FindEnum(name);
  const edb::EnumItem* text = entry == nullptr ? nullptr : entry->NameOf(0);
  return text == nullptr ? nullptr : &text->name;
}
