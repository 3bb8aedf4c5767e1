#include <sstream>

#include "headers.h"

namespace record_reader {

std::string LayoutRows(const Headers& headers, const std::vector<std::string>& includes) {
  std::ostringstream out;
  out << "// Written by record_reader: what the compiler says of each record and member.\n";
  for (const std::string& include : includes) out << "#include \"" << include << "\"\n";
  out << "\nconst LayoutRow LAYOUT_ROWS[] = {\n";
  for (const Record& record : headers.records) {
    out << "    {\"" << record.name << "\", \"\", 0, sizeof(" << record.spelling << ")},\n";
    for (const Member& member : record.members) {
      out << "    {\"" << record.name << "\", \"" << member.name << "\", offsetof("
          << record.spelling << ", " << member.name << "), sizeof(" << record.spelling
          << "::" << member.name << ")},\n";
    }
  }
  out << "};\n";
  return out.str();
}

}  // namespace record_reader
