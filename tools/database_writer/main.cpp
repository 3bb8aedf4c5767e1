// Writes a message database in XML as a container, which opens without any parsing of text.
//
//   database_writer MESSAGES.xml MESSAGES.db
#include <cstdio>
#include <memory>
#include <optional>
#include <string>

#include "MessageDatabase/database.h"
#include "MessageDatabase/struct_layout.h"
#include "System/file.h"
#include "Utilities/DataLibraryWrapper/data_library_open_db.h"

namespace {

// XML tells sizes and offsets but no alignments. They are those of the compiler that laid the
// messages out: the natural ones.
void AddAlignments(edb::TypeEnvironment& types) {
  types.settings.sizes = {1, 2, 4, 4, 8, 4, 8, 16, 8};
  types.settings.alignments = {1, 2, 4, 4, 8, 4, 8, 16, 8, 16};
  edb::TypeEnvironment natural = types;
  LayOutTypes(natural, edb::DeclaredEnumSize);
  for (auto table : {&edb::TypeEnvironment::structs, &edb::TypeEnvironment::unions}) {
    for (auto& [name, definition] : types.*table) {
      const edb::StructDef& other = (natural.*table)[name];
      definition.alignment = other.alignment;
      for (std::size_t i = 0; i < definition.members.size(); ++i) {
        definition.members[i].alignment = other.members[i].alignment;
      }
    }
  }
}

}  // namespace

int main(int argument_count, char** arguments) {
  if (argument_count != 3) {
    std::fprintf(stderr, "usage: %s MESSAGES.xml MESSAGES.db\n", arguments[0]);
    return 2;
  }
  const auto xml = sys::ReadWholeFile(arguments[1]);
  const auto database = xml ? DataLibraryOpenDB::Load(*xml) : nullptr;
  if (database == nullptr) {
    std::fprintf(stderr, "%s: no message database in XML\n", arguments[1]);
    return 1;
  }
  AddAlignments(database->image.Environment(0));
  const std::optional<std::string> container = WriteDatabase(*database);
  if (!container || !sys::ReplaceFile(arguments[2], *container)) {
    std::fprintf(stderr, "%s: can't be written\n", arguments[2]);
    return 1;
  }
}
