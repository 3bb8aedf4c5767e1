#include "Utilities/DataLibraryWrapper/datalibrary_base.h"

#include <algorithm>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "MessageDatabase/plain_container.h"
#include "System/file.h"
#include "System/system.h"
#include "System/text.h"
#include "Utilities/DataLibraryWrapper/data_folder.h"
#include "Utilities/DataLibraryWrapper/data_library_open_db.h"
#include "Utilities/DataLibraryWrapper/db_text_inflate.h"
#include "Utilities/DataLibraryWrapper/odb/open_db_path.h"

namespace {

std::unique_ptr<edb::DatabaseHandle> LoadContainer(std::string_view data) {
  const std::string key_file = DataFolder() + "database.key";
  const auto key = sys::ReadWholeFile(key_file);
  if (key && !edb::SetPayloadKey(*key)) {
    sys::DebugOutput("Error: no database key in \"" + key_file + "\"\n");
  }
  return edb::LDDBImp().ReadDatabase(data);
}

const std::string* FindPlatformInformation(const edb::TypeEnvironment& types,
                                           std::string_view name) {
  if (const edb::Declaration* entry = types.FindTypedef(name)) return &entry->name;
  const edb::EnumDef* entry = types.FindEnum(name);
  const edb::EnumItem* text = entry == nullptr ? nullptr : entry->NameOf(0);
  return text == nullptr ? nullptr : &text->name;
}

}  // namespace

edb::DatabaseHandle* DLOpenDBFromBuffer(const void* buffer, std::size_t size) {
  if (buffer == nullptr) return nullptr;
  std::string_view data(static_cast<const char*>(buffer), size);
  std::string unpacked;
  if (data.starts_with("\x1F\x8B")) {
    if (DbTextInflate(data, &unpacked) != 0) return nullptr;
    data = unpacked;
  }
  return (data.starts_with("CATD") ? LoadContainer(data) : DataLibraryOpenDB::Load(data)).release();
}

edb::DatabaseHandle* DLOpenDBFromFile(const char* path) {
  const std::optional<std::string> file = path == nullptr ? std::nullopt : sys::ReadWholeFile(path);
  edb::DatabaseHandle* const database =
      file ? DLOpenDBFromBuffer(file->data(), file->size()) : nullptr;
  if (database == nullptr) {
    sys::DebugOutput(sys::Format("Error: unable to parse file \"%s\"\n", path ? path : ""));
  }
  return database;
}

int DLCheckDBFile(const char* path) {
  std::uint32_t version = 0;
  const int result = edb::EdbCheckDatabaseFile(edb::kEdbFile, path, 0, &version);
  if (result == -4) return DataLibraryOpenDB::CheckFile(path);
  // The engine may be set to know less than DLOpenDBFromFile does.
  const bool is_known = static_cast<int>(version) <= edb::LDDBImp().GetMaxDatabaseVersion();
  return result == -3 && is_known ? 0 : result;
}

int DLGetPlatformInformation(const edb::DatabaseHandle* database, const char* name, char* buffer,
                             std::size_t size) {
  if (database == nullptr || name == nullptr || buffer == nullptr || size == 0) return -1;
  const std::string* text = FindPlatformInformation(database->image.Environment(0), name);
  if (text != nullptr) buffer[text->copy(buffer, size - 1)] = '\0';
  return 0;
}

edb::Definition* DLNewDef(int kind) {
  if (kind != edb::kStructKind && kind != edb::kUnionKind) return edb::EdbCreateDeclaration();
  edb::StructDef* const definition = edb::EdbCreateStructDef();
  edb::EdbSetStructDefKind(definition, kind);
  return definition;
}

std::int32_t DLGetMemberOffsetByPath(const edb::DatabaseHandle* database, const char* struct_name,
                                     const char* path, int environment, int kind) {
  if (database == nullptr || struct_name == nullptr || path == nullptr) return -1;
  return database->is_xml ? odb::FollowPath(database->image.Environment(0), struct_name, path)
                          : edb::EdbGetMemberOffset(database, struct_name, path, environment, kind);
}

edb::Declaration* DLGetMemberDefByPath(const edb::DatabaseHandle* database, const char* struct_name,
                                       const char* path) {
  if (database == nullptr || struct_name == nullptr || path == nullptr) return nullptr;
  edb::Declaration* const member = edb::EdbCreateDeclaration();
  const int result =
      database->is_xml
          ? odb::FollowPath(database->image.Environment(0), struct_name, path, member)
          : DLFillMemberDefByPath(database, struct_name, path, 0, edb::kStructKind, member);
  if (result >= 0) return member;
  DLReleaseDef(member);
  return nullptr;
}

int DLGetEnumName(const edb::EnumDef* definition, char* buffer, std::size_t size,
                  std::int32_t value) {
  return edb::EdbGetEnumItemName(definition, buffer, size, nullptr, value);
}
