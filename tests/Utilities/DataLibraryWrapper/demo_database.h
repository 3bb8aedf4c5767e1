// A small database with one of everything, opened from each form that a file can have.
#pragma once

#include <ostream>
#include <string>

#include "Utilities/DataLibraryWrapper/data_library_open_db.h"
#include "Utilities/DataLibraryWrapper/velk_db_parser.h"

struct DemoForm {
  const char* name;
  CVelkDbParser::Pointer (*open)();
};
inline std::ostream& operator<<(std::ostream& out, const DemoForm& form) {
  return out << form.name;
}

extern const std::string kDemoXml;

inline constexpr DemoForm kDemoForms[] = {
    {"OpenDB", [] { return CVelkDbParser::LoadFromBuffer(kDemoXml); }},
    {"EDB", [] {
       return CVelkDbParser::LoadFromBuffer(
           *edb::WriteDatabase(*DataLibraryOpenDB::Load(kDemoXml)));
     }}};
