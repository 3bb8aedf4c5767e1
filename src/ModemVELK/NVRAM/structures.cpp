// How records are laid out: the structs of a database and their members.
#include "ModemVELK/NVRAM/queries.h"

namespace nvram {
namespace {

bool HasStruct(const NvramDatabase& database, const NVram_ID& lid) {
  if (!lid.is_struct) {
    database.trace().Warning().Print("%s(): LID=\"%s\" is not a structure type!",
                                     database.function(), lid.name.c_str());
  }
  return lid.is_struct;
}

// Null when the database lacks the LID, or that has no struct.
const char* StructNameOf(const NvramDatabase& database, const char* name) {
  const NVram_ID* const lid = database.GetNVram_ID(name);
  return lid != nullptr && HasStruct(database, *lid) ? lid->struct_name.c_str() : nullptr;
}

const DlMember* FindField(const NvramDatabase& database, const char* struct_name,
                          const char* field) {
  int offset;
  const DlMember* const member = database.parser().GetMemberDefByPath(struct_name, field, &offset);
  if (member == nullptr) {
    database.trace().Error().Print("%s(): failed to get type.", database.function());
  }
  return member;
}

}  // namespace

VELK_RESULT GetRecStructNameLength(const NvramDatabase& database, const char* name, int* len,
                                   VELK_RESULT without_struct) {
  if (len == nullptr) return RefuseArguments(database, "len is NULL!");
  const NVram_ID* const lid = database.GetNVram_ID(name);
  if (lid == nullptr) return VELK_INVALID_LID;
  if (!HasStruct(database, *lid)) {
    if (without_struct == VELK_SUCCESS) *len = 0;
    return without_struct;
  }
  *len = static_cast<int>(lid->struct_name.size()) + 1;
  database.trace().Info().Print("%s(): OK. *len(%d)", database.function(), *len);
  return VELK_SUCCESS;
}

VELK_RESULT GetRecStructName(const NvramDatabase& database, const char* name, char* buf,
                             int buf_len) {
  if (buf == nullptr || buf_len < 1) return RefuseArguments(database, "buf is empty!");
  const char* const struct_name = StructNameOf(database, name);
  if (struct_name == nullptr) return VELK_INVALID_LID;
  if (!NameList(buf, buf_len, NameList::Overflow::kCut).Add(struct_name)) {
    database.trace().Error().Print(
        "%s(): exceed buffer length, truncate it!, buf(%p)=\"%s\", buf_len(%d).",
        database.function(), buf, buf, buf_len);
    return VELK_BUFFER_SIZE_MISMATCH;
  }
  database.trace().Info().Print("%s(): OK. buf(%p)=\"%s\"", database.function(), buf, buf);
  return VELK_SUCCESS;
}

VELK_RESULT GetAllRecFieldNameLength(const NvramDatabase& database, const char* name, int* len) {
  if (len == nullptr) return RefuseArguments(database, "len is NULL!");
  const char* const struct_name = StructNameOf(database, name);
  if (struct_name == nullptr) return VELK_INVALID_LID;
  return GetAllFieldNameLength(database, struct_name, len);
}

VELK_RESULT GetAllRecFieldName(const NvramDatabase& database, const char* name, char* buf,
                               int buf_len, int* count, NameList::Overflow overflow) {
  if (buf == nullptr || buf_len < 1 || count == nullptr) {
    return RefuseArguments(database, "buf is empty or NofField is NULL!");
  }
  const char* const struct_name = StructNameOf(database, name);
  if (struct_name == nullptr) return VELK_INVALID_LID;
  return GetAllFieldNameName(database, struct_name, buf, buf_len, count, overflow);
}

VELK_RESULT CheckFieldNameExist(const NvramDatabase& database, const char* name, const char* field,
                                bool* exist) {
  if (field == nullptr || exist == nullptr) {
    return RefuseArguments(database, "Field or its result is NULL!");
  }
  const char* const struct_name = StructNameOf(database, name);
  if (struct_name == nullptr) return VELK_INVALID_LID;
  *exist = database.members().CheckIfStructMemberExist(field, struct_name, &database.parser()) == 0;
  database.trace().Info().Print("%s(): %s is %smember of %s", database.function(), field,
                                *exist ? "" : "Not ", struct_name);
  return VELK_SUCCESS;
}

VELK_RESULT QueryRecField(const NvramDatabase& database, const char* name, const char* field,
                          unsigned* size, unsigned* offset) {
  if (name == nullptr) return RefuseArguments(database, "LID is NULL!");
  if (IsEmpty(field)) return RefuseArguments(database, "field is NULL or empty string!");
  const NVram_ID* const lid = database.GetNVram_ID(name);
  if (lid == nullptr) return VELK_INVALID_LID;
  return QueryNvramMemberField(database, lid->struct_name.c_str(), field, size, offset);
}

VELK_RESULT GetStructSize(const NvramDatabase& database, const char* struct_name, int* size) {
  if (size == nullptr) return RefuseArguments(database, "size is NULL!");
  const edb::StructDef* const definition = database.FindStruct(struct_name);
  if (definition == nullptr) {
    database.trace().Error().Print("%s(): fail to get size of struct!", database.function());
    return VELK_MISC_FIELD_SIZE_FAILED;
  }
  *size = definition->size;
  database.trace().Info().Print("%s(): %s's size is %d.", database.function(), struct_name, *size);
  return VELK_SUCCESS;
}

VELK_RESULT GetAllFieldNameLength(const NvramDatabase& database, const char* struct_name,
                                  int* len) {
  if (struct_name == nullptr || len == nullptr) {
    return RefuseArguments(database, "struct name or len is NULL!");
  }
  const edb::StructDef* const definition = database.FindStruct(struct_name);
  if (definition == nullptr) return VELK_INTERNAL_DB_ERROR;
  *len = 0;
  for (const edb::Declaration& member : definition->members) {
    if (!member.name.empty()) *len += static_cast<int>(member.name.size()) + 1;
  }
  database.trace().Info().Print("%s(): OK. *len(%d)", database.function(), *len);
  return VELK_SUCCESS;
}

VELK_RESULT GetAllFieldNameName(const NvramDatabase& database, const char* struct_name, char* buf,
                                int buf_len, int* count, NameList::Overflow overflow) {
  if (struct_name == nullptr || buf == nullptr || buf_len < 1 || count == nullptr) {
    return RefuseArguments(database, "buf is empty, or struct name or NofField is NULL!");
  }
  const edb::StructDef* const definition = database.FindStruct(struct_name);
  if (definition == nullptr) return VELK_INTERNAL_DB_ERROR;
  NameList list(buf, buf_len, overflow);
  *count = 0;
  for (const edb::Declaration& member : definition->members) {
    if (member.name.empty()) continue;  // no path leads to it
    if (!list.Add(member.name)) {
      database.trace().Error().Print(
          "%s(): exceed buffer length, concatenate %dth field \"%s\" fail, tmpbuf_len=%zu.",
          database.function(), *count + 1, member.name.c_str(), list.room());
      return VELK_BUFFER_SIZE_MISMATCH;
    }
    ++*count;
  }
  database.trace().Info().Print("%s(): OK. *NofField(%d)", database.function(), *count);
  return VELK_SUCCESS;
}

VELK_RESULT QueryNvramMemberField(const NvramDatabase& database, const char* struct_name,
                                  const char* field, unsigned* size, unsigned* offset) {
  switch (
      database.members().QueryMemberField(field, struct_name, size, offset, &database.parser())) {
    case 0:
      database.trace().Info().Print("%s(): %s's size is %u and offset is %u.", database.function(),
                                    field, *size, *offset);
      return VELK_SUCCESS;
    case CVelkDlWrapper::kBadArguments:
      return VELK_INVALID_ARGUMENTS;
    default:
      return VELK_NVRAM_FIELD_OFFSET_NOT_FOUND;
  }
}

VELK_RESULT QueryIsFieldStruct(const NvramDatabase& database, const char* struct_name,
                               const char* field) {
  if (struct_name == nullptr || field == nullptr) {
    return RefuseArguments(database, "struct name or field is NULL!");
  }
  const DlMember* const member = FindField(database, struct_name, field);
  if (member == nullptr) return VELK_INTERNAL_DB_ERROR;
  const bool is_struct = (member->type & type_word::kStruct) != 0;
  database.trace().Info().Print("%s(): %s is %sstructure.", database.function(), field,
                                is_struct ? "" : "not ");
  return is_struct ? VELK_SUCCESS : VELK_FAILED;
}

VELK_RESULT GetFieldTypeNameLength(const NvramDatabase& database, const char* struct_name,
                                   const char* field, int* len) {
  if (struct_name == nullptr || field == nullptr || len == nullptr) {
    return RefuseArguments(database, "struct name, field or len is NULL!");
  }
  const DlMember* const member = FindField(database, struct_name, field);
  if (member == nullptr) return VELK_INTERNAL_DB_ERROR;
  *len = static_cast<int>(member->type_name.size()) + 1;
  database.trace().Info().Print("%s(): len is %d.", database.function(), *len);
  return VELK_SUCCESS;
}

VELK_RESULT GetFieldTypeName(const NvramDatabase& database, const char* struct_name,
                             const char* field, int buf_len, char* buf) {
  if (buf == nullptr) return RefuseArguments(database, "buf is NULL!");
  int length;
  if (GetFieldTypeNameLength(database, struct_name, field, &length)) return VELK_INTERNAL_DB_ERROR;
  if (length > buf_len) return VELK_BUFFER_SIZE_MISMATCH;
  buf[FindField(database, struct_name, field)->type_name.copy(buf, length)] = '\0';
  database.trace().Info().Print("%s(): %s's typename is %s.", database.function(), field, buf);
  return VELK_SUCCESS;
}

VELK_RESULT GetFieldDimension(const NvramDatabase& database, const char* struct_name,
                              const char* field, int* dim) {
  if (struct_name == nullptr || field == nullptr || dim == nullptr) {
    return RefuseArguments(database, "struct name, field or dim is NULL!");
  }
  const DlMember* const member = FindField(database, struct_name, field);
  if (member == nullptr) return VELK_FAILED;
  *dim = member->declaration.DimensionCount();
  database.trace().Info().Print("%s(): %s's dim size is %d", database.function(), field, *dim);
  return VELK_SUCCESS;
}

}  // namespace nvram
