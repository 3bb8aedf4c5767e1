#include <algorithm>
#include <sstream>
#include <stdexcept>

#include "headers.h"

namespace record_reader {
namespace {

constexpr std::size_t kMaxDimensions = 4;  // of the table's member

const char* KindName(const Type& type) {
  if (type.pointers || type.kind == Kind::kFunction) return "kPointer";
  switch (type.kind) {
    case Kind::kStruct:
    case Kind::kUnion:
      return "kRecord";
    case Kind::kFlag:
      return "kFlag";
    case Kind::kFloat:
      return "kFloat";
    default:
      return type.is_signed ? "kSigned" : "kUnsigned";
  }
}

void WriteMembers(std::ostream& out, const Record& record) {
  // With its size, or a member could point to no count but the first member.
  out << "constexpr Member k" << record.name << "Members[" << record.members.size() << "] = {\n";
  for (const Member& member : record.members) {
    const Type& type = member.type;
    if (type.extents.size() > kMaxDimensions) {
      throw std::runtime_error("error: " + record.name + "." + member.name +
                               ": more dimensions than the table has room for");
    }
    std::int64_t element_size = type.size;
    for (const std::int64_t extent : type.extents) element_size /= extent;
    out << "    {\"" << member.name << "\", " << member.offset << ", " << element_size
        << ", Kind::" << KindName(type) << ", " << type.extents.size() << ", {";
    for (const std::int64_t extent : type.extents) out << extent << ", ";
    out << "}, ";
    const bool is_record =
        !type.pointers && (type.kind == Kind::kStruct || type.kind == Kind::kUnion);
    out << (is_record ? "&k" + type.name : "nullptr") << ", ";
    if (member.counted_by.empty()) {
      out << "nullptr";
    } else {
      const auto count = std::find_if(record.members.begin(), record.members.end(),
                                      [&](auto& other) { return other.name == member.counted_by; });
      out << "&k" << record.name << "Members[" << count - record.members.begin() << "]";
    }
    out << ", 0";
    for (const std::string& mark : member.marks) out << " | " << mark;
    out << "},\n";
  }
  out << "};\n";
}

// Ends behind the array of all records, inside an unnamed namespace of namespace records.
void WriteRecords(std::ostream& out, const Headers& headers,
                  const std::vector<std::string>& includes) {
  out << "// Written by record_reader from the headers of records.\n"
         "#include \"Utilities/Records/record_table.h\"\n\n"
         "#include <algorithm>\n\n";
  for (const std::string& include : includes) out << "#include \"" << include << "\"\n";
  out << "\nnamespace records {\nnamespace {\n\n";

  std::vector<std::string> names;
  const auto write = [&](const std::string& name, std::int64_t size, bool is_union,
                         const std::string& members) {
    out << "constexpr Record k" << name << "{\"" << name << "\", " << size << ", "
        << (is_union ? "true" : "false") << ", " << members << "};\n\n";
    names.push_back(name);
  };
  for (const Record& record : headers.records) {
    if (!record.members.empty()) WriteMembers(out, record);
    write(record.name, record.size, record.is_union,
          record.members.empty() ? "{}" : "k" + record.name + "Members");
  }
  for (const Typedef& other_name : headers.typedefs) {
    const Type& type = other_name.type;
    const bool is_record = type.kind == Kind::kStruct || type.kind == Kind::kUnion;
    if (!is_record || type.pointers || !type.extents.empty() || type.name == other_name.name) {
      continue;
    }
    write(other_name.name, type.size, type.kind == Kind::kUnion, "k" + type.name + ".members");
  }

  std::sort(names.begin(), names.end());
  out << "constexpr const Record* kAllRecords[] = {\n";
  for (const std::string& name : names) out << "    &k" << name << ",\n";
  out << "};\n\n";
}

}  // namespace

std::string MessageTable(const Headers& headers, const std::vector<std::string>& includes,
                         const std::string& function) {
  std::ostringstream out;
  WriteRecords(out, headers, includes);
  const std::size_t scope = function.rfind("::");
  out << "}  // namespace\n}  // namespace records\n\n"
      << "namespace " << function.substr(0, scope) << " {\n"
      << "std::span<const records::Record* const> " << function.substr(scope + 2)
      << "() { return records::kAllRecords; }\n}\n";
  return out.str();
}

std::string RecordTable(const Headers& headers, const std::vector<std::string>& includes) {
  std::ostringstream out;
  WriteRecords(out, headers, includes);
  out << "template <class T>\nconstexpr const Record* kRecordOf = nullptr;\n";
  for (const Record& record : headers.records) {
    out << "template <>\nconstexpr const Record* kRecordOf<" << record.spelling << "> = &k"
        << record.name << ";\n";
  }
  out << "\n}  // namespace\n\n"
         "template <class T>\nconst Record& RecordOf(const T*) {\n  return *kRecordOf<T>;\n}\n";
  for (const Record& record : headers.records) {
    out << "template const Record& RecordOf(const " << record.spelling << "*);\n";
  }
  out << R"(
const Record* FindRecord(std::string_view name) {
  const auto found = std::ranges::lower_bound(kAllRecords, name, {}, &Record::name);
  return found != std::end(kAllRecords) && (*found)->name == name ? *found : nullptr;
}

std::span<const Record* const> AllRecords() { return kAllRecords; }

}  // namespace records
)";
  return out.str();
}

}  // namespace record_reader
