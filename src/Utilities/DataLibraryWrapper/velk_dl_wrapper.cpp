#include "Utilities/DataLibraryWrapper/velk_dl_wrapper.h"

#include <algorithm>
#include <cstring>

#include "CommonUtility/hex_dump.h"
#include "CommonUtility/library_settings.h"
#include "MessageDatabase/type_word.h"
#include "System/file.h"
#include "System/text.h"

namespace {

constexpr int kMostBytes = 8;  // of a value

bool Fits(std::uint64_t offset, std::uint64_t size, std::uint64_t length) {
  return offset + size <= length;
}

unsigned long Address(const void* pointer) { return reinterpret_cast<unsigned long>(pointer); }

bool IsUnsigned(const DlMember& member) {
  return (member.type & (type_word::kUnsigned | type_word::kEnum)) != 0;
}

// Replaces the output by the bytes, extended by their sign or cut to the width that it asks for.
void ReadValue(const char* bytes, int size, bool is_unsigned, QBTtype* output) {
  QBTtype value(0, QBTtype::TagOfSize(size, is_unsigned));
  std::memcpy(&value.value, bytes, std::min(size, kMostBytes));
  output->tag = QBTtype::TagOfSize(DlMemberTypeSize(output->tag), is_unsigned);
  *output = value;
}

// "-1(0xFFFF)"
std::string ValueText(const QBTtype& value) {
  std::string digits = PaddedDigits(value.value, 4, 2 * DlMemberTypeSize(value.tag));
  std::transform(digits.begin(), digits.end(), digits.begin(), ::toupper);
  return value.ToString() + "(0x" + digits + ")";
}

// A setting that is looked for in a missing file reads like a failure in the log, and this file
// needn't exist.
bool IsAskedToTraceValues(std::string_view file_name, const std::string& program_folder) {
  return sys::FileExists(ResolveSettingsPath(file_name, program_folder)) &&
         IniGetTurnOnDebugLog(file_name, program_folder);
}

}  // namespace

CVelkDlWrapper::CVelkDlWrapper(const CVelkDlHandle* link, const std::string& program_folder)
    : link_(link),
      trace_values_(IsAskedToTraceValues("../configs/MF_Setup.txt", program_folder) ||
                    IsAskedToTraceValues("MF_Setup.txt", program_folder)) {}

int CVelkDlWrapper::FindMember(const Operation& operation, const void* buffer, unsigned length,
                               const char* path, const char* struct_name,
                               const CVelkDbParser* database, const DlMember** member,
                               int* offset) const {
  if (database == nullptr) {
    trace_.Error().Print("CVelkDlWrapper::%sInternal(): dbParser(0x0)", operation.name);
    return kNoDatabase;
  }
  if (buffer == nullptr || length == 0 || path == nullptr || struct_name == nullptr) {
    trace_.Error().Print("%s(): %s->%s: arguments are invalid!, %s(0x%08lX)[%u].", operation.name,
                         struct_name, path, operation.buffer, Address(buffer), length);
    return kBadArguments;
  }
  *member = database->GetMemberDefByPath(struct_name, path, offset);
  const int size = *member == nullptr ? -1 : (*member)->element_size;
  if (size > 0) return 0;
  trace_.Error().Print("%s(): GetStructMemberElementSizeInternal(\"%s\", \"%s\") fail!, size(%d)",
                       operation.name, path, struct_name, size);
  return kNoMember;
}

int CVelkDlWrapper::FillMemberFieldInternal(char* buffer, unsigned length, const char* path,
                                            const char* struct_name, const QBTtype& input,
                                            const CVelkDbParser* database, bool force) const {
  const DlMember* member;
  int offset;
  if (const int result =
          FindMember(kFill, buffer, length, path, struct_name, database, &member, &offset)) {
    return result;
  }
  const int size = member->element_size;
  const int width = DlMemberTypeSize(input.tag);
  const bool any_type = force || (member->type & type_word::kEnum) != 0;
  if (!any_type && input.tag == QBTtype::kNone) {
    trace_.Error().Print("FillMemberField(): unknown type!, %s->%s", struct_name, path);
    return kWrongType;
  }
  if (!any_type && input.tag != member->tag && width > size) {
    const std::string& type = member->type_name;
    trace_.Error().Print(
        "FillMemberField(): type inconsistent!, %s->(%-6s)%s, sizeof(%s)=%d, (%s)input=0x%08X, "
        "sizeof(input)=%d.",
        struct_name, type.c_str(), path, type.c_str(), size, DlMemberTypeName(input.tag),
        input.AsUInt32(), width);
    return kWrongType;
  }
  if (!Fits(offset, size, length)) {
    trace_.Error().Print(
        "FillMemberField(): exceed output buffer!, %s->(%-6s)%s, (%s)input, "
        "(offset(%d)+size_out(%d)) > buf_out_len(%u).",
        struct_name, member->type_name.c_str(), path, DlMemberTypeName(input.tag), offset, size,
        length);
    return kBeyondBuffer;
  }
  const std::uint64_t bits = input.AsUInt64();
  const int count = force && size <= kMostBytes ? size : std::min(width, size);
  std::memcpy(buffer + offset, &bits, count);
  if (trace_values_) {
    QBTtype written(0, member->tag);
    ReadValue(buffer + offset, size, IsUnsigned(*member), &written);
    trace_.Info().Print(
        "FillMemberField(): %s->(%-6s)%s=%s <-- (%s)input=%s, offset(%d), align(%d), size(%d).",
        struct_name, member->type_name.c_str(), path, ValueText(written).c_str(),
        DlMemberTypeName(input.tag), ValueText(input).c_str(), offset,
        member->declaration.alignment, size);
  }
  return 0;
}

int CVelkDlWrapper::GetMemberFieldInternal(const char* buffer, unsigned length, const char* path,
                                           const char* struct_name, QBTtype* output,
                                           const CVelkDbParser* database, bool force) const {
  const DlMember* member;
  int offset;
  if (const int result =
          FindMember(kGet, buffer, length, path, struct_name, database, &member, &offset)) {
    return result;
  }
  const int size = member->element_size;
  const int width = DlMemberTypeSize(output->tag);
  if (member->tag == QBTtype::kNone || (output->tag == QBTtype::kNone && !force)) {
    trace_.Error().Print("GetMemberField(): unknown type!, %s->(%-6s)%s, (%s)output.", struct_name,
                         DlMemberTypeName(member->tag), path, DlMemberTypeName(output->tag));
    return kNoValueToRead;
  }
  if (!force && member->tag != output->tag && size > width) {
    trace_.Error().Print(
        "GetMemberField(): type inconsistent!, %s->(%-6s)%s, sizeof(%s)=%d, (%s)output=0x%08X, "
        "sizeof(output)=%d.",
        struct_name, DlMemberTypeName(member->tag), path, DlMemberTypeName(member->tag), size,
        DlMemberTypeName(output->tag), output->AsUInt32(), width);
    return kWrongType;
  }
  if (!Fits(offset, size, length)) {
    trace_.Error().Print(
        "GetMemberField(): %s->(%-6s)%s: offset(%d)+copy_len(%d) exceeds buf_in[%u] boundary!",
        struct_name, DlMemberTypeName(member->tag), path, offset, size, length);
    return kBeyondBuffer;
  }
  ReadValue(buffer + offset, size, IsUnsigned(*member), output);
  if (trace_values_) {
    trace_.Info().Print("GetMemberField(): %s->(%-6s)%s=%s, offset(%d), align(%d), size(%d).",
                        struct_name, DlMemberTypeName(member->tag), path,
                        ValueText(*output).c_str(), offset, member->declaration.alignment, size);
  }
  return 0;
}

int CVelkDlWrapper::FillMemberFieldByOffsetInternal(char* buffer, unsigned length, unsigned offset,
                                                    const char* path, const char* struct_name,
                                                    const QBTtype& input) const {
  const int width = DlMemberTypeSize(input.tag);
  if (buffer == nullptr || length == 0) {
    trace_.Error().Print("FillMemberField(): %s->%s: arguments are invalid!, buf_out(0x%08lX)[%u].",
                         struct_name, path, Address(buffer), length);
    return kBadArguments;
  }
  if (!Fits(offset, width, length)) {
    trace_.Error().Print(
        "FillMemberField(): exceed output buffer!, %s->(%-6s)%s, (%s)input, "
        "(offset(%u)+size_in(%d)) > buf_out_len(%u).",
        struct_name, DlMemberTypeName(input.tag), path, DlMemberTypeName(input.tag), offset, width,
        length);
    return kBeyondBuffer;
  }
  input.WriteBytes(buffer + offset, width);
  if (trace_values_) {
    const char* type = DlMemberTypeName(input.tag);
    const std::string text = ValueText(input);
    trace_.Info().Print(
        "FillMemberField(): %s->(%-6s)%s=%s <-- (%s)input=%s, offset(%u), align(0), size(%d).",
        struct_name, type, path, text.c_str(), type, text.c_str(), offset, width);
  }
  return 0;
}

int CVelkDlWrapper::GetMemberFieldByOffsetInternal(const char* buffer, unsigned length,
                                                   unsigned offset, const char* path,
                                                   const char* struct_name, QBTtype* output) const {
  const int width = DlMemberTypeSize(output->tag);
  if (buffer == nullptr || length == 0) {
    trace_.Error().Print("GetMemberField(): %s->%s: arguments are invalid!, buf_in(0x%08lX)[%u].",
                         struct_name, path, Address(buffer), length);
    return kBadArguments;
  }
  if (output->tag == QBTtype::kNone) {
    trace_.Error().Print("GetMemberField(): unknown type!, %s->%s, (%s)output.", struct_name, path,
                         DlMemberTypeName(output->tag));
    return kNoValueToRead;
  }
  if (!Fits(offset, width, length)) {
    trace_.Error().Print(
        "GetMemberField(): %s->(%-6s)%s: offset(%u)+copy_len(%d) exceeds buf_in[%u] boundary!",
        struct_name, DlMemberTypeName(output->tag), path, offset, width, length);
    return kBeyondBuffer;
  }
  ReadValue(buffer + offset, width, DlMemberTypeIsUnsigned(output->tag), output);
  if (trace_values_) {
    trace_.Info().Print("GetMemberField(): %s->(%-6s)%s=%s, offset(%u), align(0), size(%d).",
                        struct_name, DlMemberTypeName(output->tag), path,
                        ValueText(*output).c_str(), offset, width);
  }
  return 0;
}

int CVelkDlWrapper::FindByteArray(const char* operation, const char* path, const char* struct_name,
                                  const CVelkDbParser* database, const DlMember** member,
                                  int* offset) const {
  *offset = -1;
  *member = database == nullptr || path == nullptr || struct_name == nullptr
                ? nullptr
                : database->GetMemberDefByPath(struct_name, path, offset);
  if (*member == nullptr) {
    trace_.Error().Print("%s(): GetStructMemberOffset(\"%s\", \"%s\") fail!, offset(%d)", operation,
                         path, struct_name, *offset);
    return kNoMember;
  }
  if ((*member)->declaration.dimensions.size() != 1) {
    trace_.Error().Print("%s(): %s->%s is not a one dimesion char array!", operation, struct_name,
                         path);
    return kNotByteArray;
  }
  return 0;
}

int CVelkDlWrapper::FillMemberBuf(char* buffer, unsigned length, const char* path,
                                  const char* struct_name, const char* source,
                                  unsigned source_length) const {
  if (buffer == nullptr || length == 0 || source == nullptr || source_length == 0) {
    trace_.Error().Print(
        "FillMemberBuf(): %s->%s: arguments are invalid!, write_buffer(0x%08lX)[%u], "
        "buf_in(0x%08lX)[%u].",
        struct_name, path, Address(buffer), length, Address(source), source_length);
    return kBadArguments;
  }
  const DlMember* member;
  int offset;
  if (const int result = FindByteArray("FillMemberBuf", path, struct_name,
                                       link_->GetPrimitiveDbParser(), &member, &offset)) {
    return result;
  }
  const unsigned size = member->declaration.size;
  if (!Fits(offset, size, length)) {
    trace_.Error().Print(
        "FillMemberBuf(): %s->%s[%u]: offset(%d)+copy_len(%u) exceeds write_buffer_len[%u] "
        "boundary!",
        struct_name, path, size, offset, size, length);
    return kBeyondArrayBuffer;
  }
  if (source_length < size) {
    trace_.Warning().Print("FillMemberBuf(): buf_in(0x%08lX)[%u] is smaller than the copy length",
                           Address(source), source_length);
  }
  const unsigned count = std::min(source_length, size);
  std::memcpy(buffer + offset, source, count);
  trace_.Info().Print(
      "FillMemberBuf(): copy %s->%s[%u] --> write_buffer(0x%08lX)[%u], %u bytes copied.",
      struct_name, path, size, Address(buffer), length, count);
  DumpBuffer("FillMemberBuf", buffer, length);
  return 0;
}

int CVelkDlWrapper::GetMemberBuf(const char* buffer, unsigned length, const char* path,
                                 const char* struct_name, char* destination,
                                 unsigned destination_length, const CVelkDbParser* database) const {
  if (buffer == nullptr || length == 0 || destination == nullptr || destination_length == 0) {
    trace_.Error().Print(
        "GetMemberBuf(): %s->%s: arguments are invalid!, buf_in(0x%08lX)[%u], "
        "buf_out(0x%08lX)[%u].",
        struct_name, path, Address(buffer), length, Address(destination), destination_length);
    return kBadArguments;
  }
  if (database == nullptr) database = link_->GetPrimitiveDbParser();
  const DlMember* member;
  int offset;
  if (const int result =
          FindByteArray("GetMemberBuf", path, struct_name, database, &member, &offset)) {
    return result;
  }
  const unsigned size = member->declaration.size;
  if (destination_length < size) {
    trace_.Warning().Print(
        "GetMemberBuf(): buf_out(0x%08lX)[%u] is too small, data will be truncated!",
        Address(destination), destination_length);
  }
  const unsigned count = std::min(destination_length, size);
  if (!Fits(offset, count, length)) {
    trace_.Error().Print(
        "GetMemberBuf(): %s->%s[%u]: offset(%d)+copy_len(%u) exceeds buf_in[%u] boundary!",
        struct_name, path, size, offset, count, length);
    return kBeyondArrayBuffer;
  }
  std::memcpy(destination, buffer + offset, count);
  trace_.Info().Print("GetMemberBuf(): copy %s->%s[%u] --> buf_out(0x%08lX)[%u], %u bytes copied.",
                      struct_name, path, size, Address(destination), destination_length, count);
  DumpBuffer("GetMemberBuf", destination, destination_length);
  return 0;
}

void CVelkDlWrapper::DumpBuffer(const char* operation, const char* buffer, unsigned length) const {
  const HandleTrace::Line line = trace_.Info();
  if (!line) return;
  line.Print("%s(): dump buf_out(0x%08lX)[%u]:\n%s", operation, Address(buffer), length,
             PortableHexDumpToString(buffer, length).c_str());
}
