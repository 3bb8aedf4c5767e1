// One number of a record that the caller holds: a member, or some named bits of one.
#include <cstring>
#include <string>

#include "CommonUtility/bit_picture.h"
#include "CommonUtility/msg_log.h"
#include "MessageDatabase/type_word.h"
#include "ModemVELK/NVRAM/queries.h"
#include "System/text.h"

namespace nvram {
namespace {

bool IsWordSize(int size) { return size == 1 || size == 2 || size == 4; }
QBTtype WordOfSize(int size) { return {0, QBTtype::TagOfSize(size, /*is_unsigned=*/true)}; }

void LogMember(const NvramDatabase& database, MsgLogKind kind, const NVram_ID& lid,
               const char* field, const QBTtype& value) {
  if (HoldsKeys(lid.struct_name)) return;
  MsgLogEntry* const log = MsgLogFindOrAddEntry(kind, database.trace().handle(), lid.struct_name);
  if (log != nullptr) log->AddMember(field, value.AsUInt32());
}

// The user's settings may have it trace each value. Keys go through one that has no trace.
const CVelkDlWrapper& MembersOf(const NvramDatabase& database, const NVram_ID& lid) {
  static const CVelkDlWrapper& untraced = *new CVelkDlWrapper(nullptr);
  return HoldsKeys(lid.struct_name) ? untraced : database.members();
}

// Both give 0, or what the data library says. With `lenient` a value is cut to the narrower side.
int FillMemberValueByNvramDb_r(const NvramDatabase& database, const NVram_ID& lid,
                               const char* field, char* buf, int buf_len, const QBTtype& value,
                               bool lenient) {
  LogMember(database, kMsgLogRequest, lid, field, value);
  return MembersOf(database, lid)
      .FillMemberFieldInternal(buf, buf_len, field, lid.struct_name.c_str(), value,
                               &database.parser(), lenient);
}

int GetMemberValueByNvramDb_r(const NvramDatabase& database, const NVram_ID& lid, const char* field,
                              const char* buf, int buf_len, QBTtype* value, bool lenient) {
  const int result = MembersOf(database, lid)
                         .GetMemberFieldInternal(buf, buf_len, field, lid.struct_name.c_str(),
                                                 value, &database.parser(), lenient);
  LogMember(database, kMsgLogConfirm, lid, field, *value);
  if (result != 0) {
    database.trace().Error().Print("%s(): GetMemberValueByNvramDb_r() fail!, ret(%d).",
                                   database.function(), result);
  }
  return result;
}

VELK_RESULT FindRecordWithFields(const NvramDatabase& database, const char* name, const char* field,
                                 const NVram_ID** found) {
  const NVram_ID* const lid = *found = database.GetNVram_ID(name);
  if (lid == nullptr) return VELK_INVALID_LID;
  database.trace().Info().Print("%s(): LID(%p)=\"%s\"(%d)->(%s)\"%s\", field(%p)=\"%s\"",
                                database.function(), name, name, lid->lid_enum,
                                lid->is_struct ? "STRUCT" : "kal_uint8", lid->struct_name.c_str(),
                                field, field);
  if (lid->is_struct) return VELK_SUCCESS;
  database.trace().Error().Print("%s(): this api only supports to fetch structure type record!",
                                 database.function());
  return VELK_FAILED;
}

VELK_RESULT CheckValueArguments(const NvramDatabase& database, const char* name, const char* field,
                                const char* buf, int buf_len, const void* value, int value_len,
                                const NVram_ID** lid) {
  const HandleTrace::Line error = database.trace().Error();
  if (IsEmpty(field)) return RefuseArguments(database, "field is NULL or empty string!");
  if (buf == nullptr || value == nullptr || value_len < 1 || value_len > buf_len) {
    error.Print(
        "%s(): buf or value is not prepared!, buf(%p), buf_len(%d), value(%p), value_len(%d)",
        database.function(), buf, buf_len, value, value_len);
    return VELK_INVALID_ARGUMENTS;
  }
  if (const VELK_RESULT result = FindRecordWithFields(database, name, field, lid)) return result;
  if (IsWordSize(value_len)) return VELK_SUCCESS;
  error.Print("%s(): unsupported type for value!, value_len=%d", database.function(), value_len);
  return VELK_INVALID_ARGUMENTS;
}

// Named bits, and the member that holds them.
struct BitField {
  const NVram_ID* lid;
  const char* field;
  const DlMember* member;
  int offset;
  const NVram_bitdata* bits;

  int size() const { return member->declaration.size; }
  // "LID->(UCHAR)struct.field:3{name}"
  std::string Title() const {
    return sys::Format("%s->(%s)%s.%s:%u{%s}", lid->name.c_str(), DlMemberTypeName(member->tag),
                       lid->struct_name.c_str(), field, bits->bit_count, bits->name.c_str());
  }
  std::string Place() const {
    return sys::Format("acc_bit_num(%u), offset(%d), align(%d), size(%d).", bits->bit_offset,
                       offset, member->declaration.alignment, size());
  }
  std::string PictureOfMember(const QBTtype& value) const {
    return BitPicture(value.AsUInt32(), 8 * size(), 0, 31);
  }
  std::string PictureOfBits(std::uint32_t value) const {
    return BitPicture(value << bits->bit_offset, 8 * size(), bits->bit_offset,
                      bits->bit_offset + bits->bit_count - 1);
  }
};

// Sets the pictures of a member below each other.
constexpr char kPictureLine[] = "\n\t\t\t\t\t\t\t\t\t\t\t";

// What it finds lies within its member, and that within the buffer.
VELK_RESULT TraverseBitMap_r(const NvramDatabase& database, const char* name, const char* field,
                             const char* bitname, int buf_len, BitField* found) {
  const HandleTrace::Line error = database.trace().Error();
  if (IsEmpty(field) || IsEmpty(bitname)) {
    error.Print("TraverseBitMap(): field or bitname is empty string!");
    return VELK_INVALID_ARGUMENTS;
  }
  const NVram_ID* lid;
  if (const VELK_RESULT result = FindRecordWithFields(database, name, field, &lid)) return result;
  int offset;
  const DlMember* const member =
      database.parser().GetMemberDefByPath(lid->struct_name, field, &offset);
  if (member == nullptr) {
    error.Print("TraverseBitMap(): GetOffset(\"%s\", \"%s\") fail!, offset(%d)", field,
                lid->struct_name.c_str(), offset);
    return VELK_INTERNAL_DB_ERROR;
  }
  const auto unit = lid->Offset_Bit_Map.find(offset);
  if (unit == lid->Offset_Bit_Map.end()) {
    error.Print("TraverseBitMap(): offset(%d) is not found in Offset_Bit_Map!", offset);
    return VELK_INTERNAL_DB_ERROR;
  }
  const auto bits =
      std::ranges::find(unit->second, std::string_view(bitname), &NVram_bitdata::name);
  if (bits == unit->second.end()) {
    error.Print("TraverseBitMap(): bitname=\"%s\" is not found in NVram_bitdata_list!", bitname);
    return VELK_INTERNAL_DB_ERROR;
  }
  *found = {lid, field, member, offset, &*bits};
  if (bits->StorageBytes() > found->size() || found->size() > buf_len - offset) {
    error.Print("TraverseBitMap(): %s reaches beyond its member or buf_len(%d), %s",
                found->Title().c_str(), buf_len, found->Place().c_str());
    return VELK_INTERNAL_DB_ERROR;
  }
  return VELK_SUCCESS;
}

// The whole member, if it is a number that can hold bit fields.
bool ReadMember(const NvramDatabase& database, const BitField& at, const char* buf, int buf_len,
                QBTtype* value) {
  if (!IsWordSize(at.size())) {
    database.trace().Error().Print("%s(): unsupported type!, field_size=%d", database.function(),
                                   at.size());
    return false;
  }
  value->tag = WordOfSize(at.size()).tag;
  return GetMemberValueByNvramDb_r(database, *at.lid, at.field, buf, buf_len, value, false) == 0;
}

// False when the database lists values for the bits, but not this one.
bool DescribeValue(const NVram_bitdata& bits, int value, std::string* description) {
  return bits.Bit_value_description_list.empty() || bits.FindDescription(value, description);
}

}  // namespace

VELK_RESULT SetRecFieldValue(const NvramDatabase& database, const char* name, const char* field,
                             char* buf, int buf_len, const void* value, int value_len) {
  const NVram_ID* lid;
  if (const VELK_RESULT result =
          CheckValueArguments(database, name, field, buf, buf_len, value, value_len, &lid)) {
    return result;
  }
  // Of a longer struct or union it would overwrite whatever members are there.
  int offset;
  const DlMember* const member =
      database.parser().GetMemberDefByPath(lid->struct_name, field, &offset);
  if (member != nullptr && (member->type & (type_word::kStruct | type_word::kUnion)) != 0 &&
      member->element_size > value_len) {
    database.trace().Error().Print("%s(): \"%s\" has members of its own!", database.function(),
                                   field);
    return VELK_INTERNAL_DB_ERROR;
  }
  QBTtype number = WordOfSize(value_len);
  std::memcpy(&number.value, value, value_len);
  if (FillMemberValueByNvramDb_r(database, *lid, field, buf, buf_len, number, true) != 0) {
    database.trace().Error().Print("%s(): FillMemberValueByNvramDb_r(velk_handle, ) fail!",
                                   database.function());
    return VELK_INTERNAL_DB_ERROR;
  }
  database.trace().Info().Print("%s(): OK.", database.function());
  return VELK_SUCCESS;
}

VELK_RESULT GetRecFieldValue(const NvramDatabase& database, const char* name, const char* field,
                             const char* buf, int buf_len, void* value, int value_len) {
  const NVram_ID* lid;
  if (const VELK_RESULT result =
          CheckValueArguments(database, name, field, buf, buf_len, value, value_len, &lid)) {
    return result;
  }
  QBTtype number = WordOfSize(value_len);
  if (GetMemberValueByNvramDb_r(database, *lid, field, buf, buf_len, &number, true) != 0) {
    return VELK_INTERNAL_DB_ERROR;
  }
  number.WriteBytes(value, value_len);
  database.trace().Info().Print("%s(): OK.", database.function());
  return VELK_SUCCESS;
}

VELK_RESULT SetRecFieldBitValue(const NvramDatabase& database, const char* name, const char* field,
                                const char* bitname, char* buf, int buf_len, int bitvalue) {
  const HandleTrace& trace = database.trace();
  if (buf == nullptr || buf_len < 1) return RefuseArguments(database, "buf is empty!");
  BitField at;
  if (const VELK_RESULT result = TraverseBitMap_r(database, name, field, bitname, buf_len, &at)) {
    return result;
  }
  std::string description;
  if (!DescribeValue(*at.bits, bitvalue, &description)) {
    trace.Error().Print("%s(): bitvalue(%d) is not found in Bit_value_description_list!",
                        database.function(), bitvalue);
    return VELK_INTERNAL_DB_ERROR;
  }
  QBTtype before, after;
  if (!ReadMember(database, at, buf, buf_len, &before)) return VELK_INTERNAL_DB_ERROR;
  if (!at.bits->SetValue(buf + at.offset, bitvalue)) {
    trace.Error().Print("%s(): SetValue() failed!, %s <-- bitvalue(%d){%s}, %s",
                        database.function(), at.Title().c_str(), bitvalue, description.c_str(),
                        at.Place().c_str());
    return VELK_FAILED;
  }
  if (const auto line = trace.Info(); line && ReadMember(database, at, buf, buf_len, &after)) {
    line.Print(
        "%s(): %s <-- bitvalue(%d){%s}, %s%s    original: %s%s <- bitvalue: %s%s"
        " =  modified: %s  ",
        database.function(), at.Title().c_str(), bitvalue, description.c_str(), at.Place().c_str(),
        kPictureLine, at.PictureOfMember(before).c_str(), kPictureLine,
        at.PictureOfBits(bitvalue).c_str(), kPictureLine, at.PictureOfMember(after).c_str());
    line.Print("%s(): OK.", database.function());
  }
  return VELK_SUCCESS;
}

VELK_RESULT GetRecFieldBitValue(const NvramDatabase& database, const char* name, const char* field,
                                const char* bitname, const char* buf, int buf_len, int* bitvalue) {
  const HandleTrace& trace = database.trace();
  if (buf == nullptr || buf_len < 1 || bitvalue == nullptr) {
    return RefuseArguments(database, "buf is empty or bitvalue is NULL!");
  }
  BitField at;
  if (const VELK_RESULT result = TraverseBitMap_r(database, name, field, bitname, buf_len, &at)) {
    return result;
  }
  *bitvalue = static_cast<int>(at.bits->GetBitFieldValue(buf + at.offset));
  std::string description;
  if (!DescribeValue(*at.bits, *bitvalue, &description)) {
    description = "INVALID_BIT_VALUE";
    trace.Warning().Print(
        "%s(): bitvalue(%p)=%d is invalid, not match any value of Bit_value_description_list!",
        database.function(), bitvalue, *bitvalue);
  }
  QBTtype whole;
  if (!ReadMember(database, at, buf, buf_len, &whole)) return VELK_INTERNAL_DB_ERROR;
  if (const auto line = trace.Info()) {
    line.Print("%s(): %s --> bitvalue(0x%08X)=%d{%s}, %s%s    original: %s%s -> bitvalue: %s  ",
               database.function(), at.Title().c_str(), *bitvalue, *bitvalue, description.c_str(),
               at.Place().c_str(), kPictureLine, at.PictureOfMember(whole).c_str(), kPictureLine,
               at.PictureOfBits(*bitvalue).c_str());
    line.Print("%s(): OK.", database.function());
  }
  return VELK_SUCCESS;
}

}  // namespace nvram
