// What the databases of a connection say of their definitions.
#include <cstring>

#include "System/file.h"
#include "Utilities/DataLibraryWrapper/velk_dl_wrapper.h"

namespace {

// Callers hand on what they were given.
std::string_view Name(const char* name) { return name == nullptr ? "" : name; }

}  // namespace

std::optional<CVelkDlWrapper::StructMember> CVelkDlWrapper::GetStructMemberInternal(
    const char* struct_name, const char* path, const CVelkDbParser* database) const {
  if (database == nullptr) {
    trace_.Error().Print("CVelkDlWrapper::GetStructMember(): dbParser(0x0)");
    return std::nullopt;
  }
  int offset;
  const DlMember* member = database->GetMemberDefByPath(Name(struct_name), Name(path), &offset);
  if (member == nullptr) return std::nullopt;
  return StructMember{*member, offset};
}

std::optional<CVelkDlWrapper::StructMember> CVelkDlWrapper::GetStructMember(
    const char* struct_name, const char* path) const {
  return GetStructMemberInternal(struct_name, path, link_->GetPrimitiveDbParser());
}

int CVelkDlWrapper::CheckIfStructMemberExist(const char* path, const char* struct_name,
                                             const CVelkDbParser* database) const {
  if (GetStructMemberInternal(struct_name, path, database)) return 0;
  trace_.Info().Print(
      "CVelkDlWrapper::CheckIfStructMemberExist: GetMemberType(\"%s\", \"%s\", dt) does not exist",
      path, struct_name);
  return 1;
}

int CVelkDlWrapper::QueryMemberField(const char* path, const char* struct_name, unsigned* size,
                                     unsigned* offset, const CVelkDbParser* database) const {
  if (size == nullptr || offset == nullptr) {
    trace_.Error().Print("QueryMember(): fieldSize(0x%08lX) or fieldOffset(0x%08lX) is NULL",
                         reinterpret_cast<unsigned long>(size),
                         reinterpret_cast<unsigned long>(offset));
    return 1;
  }
  const std::optional<StructMember> member = GetStructMemberInternal(struct_name, path, database);
  if (!member) {
    trace_.Error().Print("QueryMember(): GetStructMemberOffsetByNvramDb(\"%s\", \"%s\", dt) fail!",
                         struct_name, path);
    return 2;
  }
  *size = member->declaration.size;
  *offset = member->offset;
  trace_.Info().Print("QueryMember(): %s.%s->fieldSize(%u), %s.%s->fieldOffset(%u)", struct_name,
                      path, *size, struct_name, path, *offset);
  return 0;
}

int CVelkDlWrapper::GetSize(const CVelkDbParser* database, edb::AggregateKind kind,
                            const char* name, int* size, const char* caller) const {
  if (database == nullptr) {
    trace_.Error().Print("CVelkDlWrapper::GetStructSizeInternal(): dbParser(0x0)");
    return kNoDatabase;
  }
  const edb::StructDef* def = database->types().FindAggregate(Name(name), kind);
  if (def == nullptr) {
    trace_.Error().Print("%s(): GetStruct(\"%s\") fail!",
                         caller == nullptr ? "FillMemberField" : caller, name);
    return 1;
  }
  *size = def->size;
  return 0;
}

int CVelkDlWrapper::GetStructSize(const char* name, int* size, const char* caller) const {
  return GetSize(link_->GetPrimitiveDbParser(), edb::kStructKind, name, size, caller);
}

int CVelkDlWrapper::GetUnionSize(const char* name, int* size, const char* caller) const {
  return GetSize(link_->GetPrimitiveDbParser(), edb::kUnionKind, name, size, caller);
}

int CVelkDlWrapper::GetPeerHeaderLen() const {
  int size = -1;
  GetStructSize("peer_buff_struct", &size, "CVelkDlWrapper::GetPeerHeaderLen");
  return size;
}

int CVelkDlWrapper::GetEnumValueInternal(const char* name, const char* enumerator, int* value,
                                         const CVelkDbParser* database) const {
  if (database == nullptr) {
    trace_.Error().Print("CVelkDlWrapper::GetEnumValueInternal(): dbParser(0x0)");
    return kNoDatabase;
  }
  const edb::EnumDef* def = database->types().FindEnum(Name(name));
  if (def == nullptr) return -1;
  const edb::EnumItem* found = def->ValueOf(Name(enumerator));
  if (found == nullptr) return -2;
  *value = found->value;
  return 0;
}

int CVelkDlWrapper::GetEnumValue(const char* name, const char* enumerator, int* value) const {
  return GetEnumValueInternal(name, enumerator, value, link_->GetPrimitiveDbParser());
}

int CVelkDlWrapper::GetEnumNameInternal(const char* name, int value, char* buffer, unsigned size,
                                        const CVelkDbParser* database) const {
  if (database == nullptr) {
    trace_.Error().Print("CVelkDlWrapper::GetEnumNameInternal(): dbParser(0x0)");
    return kNoDatabase;
  }
  const edb::EnumDef* def = database->types().FindEnum(Name(name));
  if (def == nullptr) return -1;
  const edb::EnumItem* enumerator = def->NameOf(value);
  if (enumerator == nullptr || enumerator->name.size() >= size) return -2;
  std::memcpy(buffer, enumerator->name.c_str(), enumerator->name.size() + 1);
  return 0;
}

int CVelkDlWrapper::GetEnumFileValue(const char* name, const std::string& path,
                                     const CVelkDbParser* database) const {
  if (database == nullptr) {
    trace_.Error().Print("CVelkDlWrapper::GetEnumValueInternal(): dbParser(0x0)");
    return kNoDatabase;
  }
  const edb::EnumDef* def = database->database().image.extra_enums.Find(Name(name));
  if (def == nullptr) def = database->types().FindEnum(Name(name));
  if (def == nullptr || def->items.empty()) {
    trace_.Error().Print("GetEnumFileValue %d", def == nullptr ? -1 : -2);
    return def == nullptr ? -1 : -2;
  }
  if (sys::ReplaceFile(path, def->items.front().name)) return 0;
  trace_.Error().Print("creat file failed = !! ");
  return 1;
}

int CVelkDlWrapper::ReplaceStructDef(const CVelkDbParser* target_database, const char* source,
                                     const CVelkDbParser* source_database) const {
  if (target_database == nullptr || source_database == nullptr) return kNoDatabase;
  if (source_database->types().FindStruct(Name(source)) == nullptr) {
    trace_.Warning().Print("source struct def does not exist.");
  }
  return 0;
}
