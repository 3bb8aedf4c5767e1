// What the databases of a connection say of their definitions.
#include <algorithm>
#include <cstring>

#include "System/file.h"
#include "Utilities/DataLibraryWrapper/VelkDlWrapper.h"

std::optional<CVelkDlWrapper::StructMember> CVelkDlWrapper::Describe(const Database& database,
                                                                     const char* struct_name,
                                                                     const char* path) const {
  if (database == nullptr) {
    Log(TLogger::kError, Here::current(), "CVelkDlWrapper::GetStructMember(): dbParser(0x0)");
    return std::nullopt;
  }
  int offset;
  const DlMember* member = database->GetMemberDefByPath(struct_name, path, &offset);
  if (member == nullptr) return std::nullopt;
  return StructMember{offset,
                      member->size,
                      {member->dimensions.begin(), member->dimensions.end()},
                      member->def->alignment,
                      member->type,
                      member->tag,
                      TypeNameForTraces(*member->def)};
}

std::optional<CVelkDlWrapper::StructMember> CVelkDlWrapper::GetStructMember(
    const char* struct_name, const char* path) const {
  return Describe(link_->GetPrimitiveDbParser(), struct_name, path);
}

std::optional<CVelkDlWrapper::StructMember> CVelkDlWrapper::GetStructMemberByNvramDb(
    const char* struct_name, const char* path) const {
  return Describe(link_->GetNvramDbParser(), struct_name, path);
}

int CVelkDlWrapper::CheckIfStructMemberExist(const char* path, const char* struct_name) const {
  if (GetStructMemberByNvramDb(struct_name, path)) return 0;
  Log(TLogger::kInfo, Here::current(),
      "CVelkDlWrapper::CheckIfStructMemberExist: GetMemberType(\"%s\", \"%s\", dt) does not exist",
      path, struct_name);
  return 1;
}

int CVelkDlWrapper::QueryMemberField(const char* path, const char* struct_name, unsigned* size,
                                     unsigned* offset) const {
  if (size == nullptr || offset == nullptr) {
    Log(TLogger::kError, Here::current(),
        "QueryMember(): fieldSize(0x%08lX) or fieldOffset(0x%08lX) is NULL",
        reinterpret_cast<unsigned long>(size), reinterpret_cast<unsigned long>(offset));
    return 1;
  }
  const std::optional<StructMember> member = GetStructMemberByNvramDb(struct_name, path);
  if (!member) {
    Log(TLogger::kError, Here::current(),
        "QueryMember(): GetStructMemberOffsetByNvramDb(\"%s\", \"%s\", dt) fail!", struct_name,
        path);
    return 2;
  }
  *size = member->size;
  *offset = member->offset;
  Log(TLogger::kInfo, Here::current(),
      "QueryMember(): %s.%s->fieldSize(%u), %s.%s->fieldOffset(%u)", struct_name, path, *size,
      struct_name, path, *offset);
  return 0;
}

int CVelkDlWrapper::GetSize(const Database& database, DlKind kind, const char* name, int* size,
                            const char* caller) const {
  if (database == nullptr) {
    Log(TLogger::kError, Here::current(), "CVelkDlWrapper::GetStructSizeInternal(): dbParser(0x0)");
    return kNoDatabase;
  }
  const DlDef* def = database->GetResolvedDef(name, kind);
  if (def == nullptr) {
    Log(TLogger::kError, Here::current(), "%s(): GetStruct(\"%s\") fail!",
        caller == nullptr ? "FillMemberField" : caller, name);
    return 1;
  }
  *size = def->size;
  return 0;
}

int CVelkDlWrapper::GetStructSize(const char* name, int* size, const char* caller) const {
  return GetSize(link_->GetPrimitiveDbParser(), DlKind::kStruct, name, size, caller);
}

int CVelkDlWrapper::GetStructSizeByNvramDb(const char* name, int* size, const char* caller) const {
  return GetSize(link_->GetNvramDbParser(), DlKind::kStruct, name, size, caller);
}

int CVelkDlWrapper::GetUnionSize(const char* name, int* size, const char* caller) const {
  return GetSize(link_->GetPrimitiveDbParser(), DlKind::kUnion, name, size, caller);
}

int CVelkDlWrapper::GetPeerHeaderLen() const {
  int size = -1;
  GetStructSize("peer_buff_struct", &size, "CVelkDlWrapper::GetPeerHeaderLen");
  return size;
}

std::shared_ptr<const DlDef> CVelkDlWrapper::GetStructDefByNvramDb(const char* name) const {
  const Database database = link_->GetNvramDbParser();
  const DlDef* def =
      database == nullptr ? nullptr : database->GetResolvedDef(name, DlKind::kStruct);
  if (def == nullptr) {
    Log(TLogger::kError, Here::current(), "Get struct def failed");
    return nullptr;
  }
  return {database, def};
}

std::shared_ptr<const DlDef> CVelkDlWrapper::GetTypeDefByNvramDb(const char* name) const {
  const Database database = link_->GetNvramDbParser();
  const DlDef* def = database == nullptr ? nullptr : database->GetDefByName(name);
  return def == nullptr ? nullptr : std::shared_ptr<const DlDef>(database, def);
}

int CVelkDlWrapper::GetEnumValueInternal(const char* name, const char* enumerator, int* value,
                                         const CVelkDbParser* database) const {
  if (database == nullptr) {
    Log(TLogger::kError, Here::current(), "CVelkDlWrapper::GetEnumValueInternal(): dbParser(0x0)");
    return kNoDatabase;
  }
  const DlDef* def = database->GetEnumDef(name);
  if (def == nullptr) return -1;
  const DlDef* found = def->GetMemberDef(enumerator);
  if (found == nullptr) return -2;
  *value = found->value;
  return 0;
}

int CVelkDlWrapper::GetEnumValue(const char* name, const char* enumerator, int* value) const {
  return GetEnumValueInternal(name, enumerator, value, link_->GetPrimitiveDbParser().get());
}

int CVelkDlWrapper::GetEnumValueByNvramDb(const char* name, const char* enumerator,
                                          int* value) const {
  return GetEnumValueInternal(name, enumerator, value, link_->GetNvramDbParser().get());
}

int CVelkDlWrapper::GetEnumNameByNvramDb(const char* name, int value, char* buffer,
                                         unsigned size) const {
  const Database database = link_->GetNvramDbParser();
  if (database == nullptr) {
    Log(TLogger::kError, Here::current(), "CVelkDlWrapper::GetEnumNameInternal(): dbParser(0x0)");
    return kNoDatabase;
  }
  const DlDef* def = database->GetEnumDef(name);
  if (def == nullptr) return -1;
  const std::string* enumerator = def->GetEnumName(value);
  if (enumerator == nullptr || enumerator->size() >= size) return -2;
  std::memcpy(buffer, enumerator->c_str(), enumerator->size() + 1);
  return 0;
}

int CVelkDlWrapper::GetEnumFileValue(const char* name, const std::string& path,
                                     const CVelkDbParser* database) const {
  if (database == nullptr) {
    Log(TLogger::kError, Here::current(), "CVelkDlWrapper::GetEnumValueInternal(): dbParser(0x0)");
    return kNoDatabase;
  }
  const DlDef* def = database->GetEnumDef(name);
  if (def == nullptr || def->members.empty()) {
    Log(TLogger::kError, Here::current(), "GetEnumFileValue %d", def == nullptr ? -1 : -2);
    return def == nullptr ? -1 : -2;
  }
  if (sys::ReplaceFile(path, def->members.front().name)) return 0;
  Log(TLogger::kError, Here::current(), "creat file failed = !! ");
  return 1;
}

int CVelkDlWrapper::ReplaceStructDef(const CVelkDbParser* target_database, const char* source,
                                     const CVelkDbParser* source_database) const {
  if (target_database == nullptr || source_database == nullptr) return kNoDatabase;
  if (source_database->GetResolvedDef(source, DlKind::kStruct) == nullptr) {
    Log(TLogger::kWarning, Here::current(), "source struct def does not exist.");
  }
  return 0;
}

int CVelkDlWrapper::GetPlatformInformation(const Database& database, const char* name, char* buffer,
                                           unsigned size) const {
  if (buffer == nullptr || size == 0) return -1;
  if (const std::string* text = database->GetPlatformInformation(name)) {
    const std::size_t length = std::min<std::size_t>(text->size(), size - 1);
    std::memcpy(buffer, text->data(), length);
    buffer[length] = '\0';
  }
  return 0;
}

int CVelkDlWrapper::GetTargetInfoByNvramDb(const char* name, char* buffer, unsigned size) const {
  const Database database = link_->GetNvramDbParser();
  if (database != nullptr) return GetPlatformInformation(database, name, buffer, size);
  Log(TLogger::kError, Here::current(),
      "CVelkDlWrapper::GetTargetInfoByNvramDb(): velkDbParser(0x0)");
  return 1;
}

int CVelkDlWrapper::GetTargetInfoByNvramDbByModemHandle(const char* name, unsigned modem,
                                                        unsigned modem_type, char* buffer,
                                                        unsigned size) const {
  const Database database = link_->GetNvramDbParserByModem(modem, modem_type);
  if (database != nullptr) return GetPlatformInformation(database, name, buffer, size);
  Log(TLogger::kError, Here::current(),
      "CVelkDlWrapper::GetTargetInfoByNvramDbByModemHandle(): velkDbParser(0x0)");
  return 1;
}

int CVelkDlWrapper::GetFlavorVersionByNvramDb(char* buffer, unsigned size) const {
  const Database database = link_->GetNvramDbParser();
  if (database != nullptr) {
    return GetPlatformInformation(database, "@PROJECT_NAME@QBT", buffer, size);
  }
  Log(TLogger::kError, Here::current(),
      "CVelkDlWrapper::GetFlavorVersionByNvramDb(): velkDbParser(0x0)");
  return kNoDatabase;
}
