#include <sstream>

#include "headers.h"

namespace record_reader {
namespace {

std::string TypeText(const Type& type) {
  const auto integer = [&]() -> std::string {
    switch (type.base_size) {
      case 1:
        return "char";
      case 2:
        return "short";
      case 4:
        return "int";
      default:
        return "long long";
    }
  };
  switch (type.kind) {
    case Kind::kInteger:
      return (type.is_signed ? "" : "unsigned ") + integer();
    case Kind::kFlag:
      return "unsigned char";
    case Kind::kFloat:
      return type.base_size == 4 ? "float" : type.base_size == 8 ? "double" : "long double";
    case Kind::kEnum:
      return "enum";
    case Kind::kStruct:
      return "struct";
    case Kind::kUnion:
      return "union";
    case Kind::kFunction:
      return "function pointer";
    case Kind::kVoid:
      return "void";
  }
  return "";
}

// The attributes that tell a type; a typedef has them with "defined_" before their names.
std::string TypeAttributes(const Type& type, const std::string& prefix) {
  std::ostringstream out;
  out << ' ' << prefix << "type=\"" << TypeText(type) << '"';
  if (!type.name.empty()) out << ' ' << prefix << "type_name=\"" << type.name << '"';
  if (!type.extents.empty()) {
    out << ' ' << prefix << "array_sizes=\"";
    for (std::size_t i = 0; i < type.extents.size(); ++i) {
      out << (i ? "," : "") << type.extents[i];
    }
    out << '"';
  }
  if (type.pointers) out << ' ' << prefix << "pointer_count=\"" << type.pointers << '"';
  return out.str();
}

void WriteRecord(std::ostream& out, const Record& record) {
  const char* const element = record.is_union ? "Union" : "Struct";
  out << "\t\t<" << element << " name=\"" << record.name << "\" size=\"" << record.size << "\">\n";
  for (const Member& member : record.members) {
    out << "\t\t\t<Field name=\"" << member.name << '"' << TypeAttributes(member.type, "");
    if (!record.is_union) out << " offset=\"" << member.offset << '"';
    out << " size=\"" << member.type.size << '"';
    if (member.secret) out << " description=\"secret\"";
    out << "/>\n";
  }
  out << "\t\t</" << element << ">\n";
}

void WriteEnum(std::ostream& out, const Enum& value) {
  out << "\t\t<Enum name=\"" << value.name << "\" size=\"" << value.size << "\">\n";
  for (const Enumerator& one : value.values) {
    out << "\t\t\t<Enumerator key=\"" << one.name << "\" value=\"" << one.value << "\"/>\n";
  }
  out << "\t\t</Enum>\n";
}

}  // namespace

std::string MessageDatabase(const Headers& headers, const std::string& appended) {
  std::ostringstream out;
  out << "<?xml version=\"1.0\"?>\n<DB version=\"1.0\">\n";
  for (const bool unions : {false, true}) {
    out << (unions ? "\t<Unions>\n" : "\t<Structs>\n");
    for (const Record& record : headers.records) {
      if (record.is_union == unions) WriteRecord(out, record);
    }
    out << (unions ? "\t</Unions>\n" : "\t</Structs>\n");
  }
  out << "\t<Enums>\n";
  for (const Enum& value : headers.enums) WriteEnum(out, value);
  out << "\t</Enums>\n\t<Typedefs>\n";
  for (const Typedef& type : headers.typedefs) {
    out << "\t\t<Typedef name=\"" << type.name << "\" size=\"" << type.type.size << '"'
        << TypeAttributes(type.type, "defined_") << "/>\n";
  }
  out << "\t</Typedefs>\n\t<Union_Tags/>\n" << appended << "</DB>\n";
  return out.str();
}

}  // namespace record_reader
