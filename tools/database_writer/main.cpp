// Writes a message database in XML as a container, which opens without any parsing of text.
//
//   database_writer MESSAGES.xml MESSAGES.db
#include <cstdio>
#include <optional>
#include <string>

#include "MessageDatabase/Database.h"
#include "MessageDatabase/StructLayout.h"
#include "System/file.h"
#include "Utilities/DataLibraryWrapper/DataLibraryOpenDB.h"
#include "Utilities/DataLibraryWrapper/VelkDbParser.h"

namespace {

using edb::DatabaseImage;
using edb::Declaration;
using edb::EnumDef;
using edb::StructDef;

Declaration MakeDeclaration(const DlDef& def, const CVelkDbParser& database) {
  Declaration declaration;
  declaration.word = def.type;
  // A member may name a typedef beside its base type. The container has room for one of them.
  if ((def.type & type_word::kTypedef) != 0) {
    const DlDef* type = database.GetDefByName(def.type_name);
    const bool is_there = type != nullptr && type->kind == DlKind::kTypedef;
    declaration.word &= is_there ? ~(type_word::kKinds | type_word::kUnsigned) | type_word::kTypedef
                                 : ~type_word::kTypedef;
  }
  declaration.type_name = def.type_name;
  declaration.name = def.name;
  declaration.description = def.description;
  declaration.dimensions = def.dimensions;
  declaration.size = def.size;
  declaration.offset = def.offset;
  return declaration;
}

StructDef MakeStruct(const DlDef& def, const CVelkDbParser& database) {
  StructDef definition;
  definition.name = def.name;
  definition.kind = def.kind == DlKind::kUnion;
  definition.size = def.size;
  for (const DlDef& member : def.members) {
    definition.members.push_back(MakeDeclaration(member, database));
  }
  return definition;
}

EnumDef MakeEnum(const DlDef& def) {
  EnumDef definition;
  definition.size = static_cast<std::uint8_t>(def.size);
  definition.declaration.word = def.size == 1   ? type_word::kChar
                                : def.size == 2 ? type_word::kShort
                                                : type_word::kInt;
  definition.declaration.size = def.size;
  for (const DlDef& item : def.members) definition.items.push_back({item.name, item.value});
  return definition;
}

// Containers keep what they know of their platform as names in definitions.
void AddPlatform(const CVelkDbParser& database, edb::TypeEnvironment& types) {
  for (const char* name : {"TARGET_HW_VERSION_FOR_TRAWLIX", "TARGET_SW_VERSION_FOR_TRAWLIX"}) {
    if (const std::string* value = database.GetPlatformInformation(name)) {
      types.typedefs[name].name = *value;
    }
  }
  constexpr const char* kProject = "@PROJECT_NAME@QBT";
  if (const std::string* value = database.GetPlatformInformation(kProject)) {
    types.enums.definitions[kProject].items = {{*value, 0}};
  }
}

// XML tells sizes and offsets but no alignments. They are those of the compiler that laid the
// messages out: the natural ones.
void AddAlignments(edb::TypeEnvironment& types) {
  types.settings.sizes = {1, 2, 4, 4, 8, 4, 8, 16, 8};
  types.settings.alignments = {1, 2, 4, 4, 8, 4, 8, 16, 8, 16};
  edb::TypeEnvironment natural = types;
  LayOutTypes(natural, edb::DeclaredEnumSize);
  for (auto table : {&edb::TypeEnvironment::structs, &edb::TypeEnvironment::unions}) {
    for (auto& [name, definition] : types.*table) {
      const StructDef& other = (natural.*table)[name];
      definition.alignment = other.alignment;
      for (std::size_t i = 0; i < definition.members.size(); ++i) {
        definition.members[i].alignment = other.members[i].alignment;
      }
    }
  }
}

DatabaseImage MakeImage(const CVelkDbParser& database) {
  DatabaseImage image;
  edb::TypeEnvironment& types = image.Environment(0);
  for (const DlDef& def : database.GetAllDefs()) {
    switch (def.kind) {
      case DlKind::kStruct:
        types.structs.try_emplace(def.name, MakeStruct(def, database));
        break;
      case DlKind::kUnion:
        types.unions.try_emplace(def.name, MakeStruct(def, database));
        break;
      case DlKind::kEnum:
        types.enums.definitions.try_emplace(def.name, MakeEnum(def));
        break;
      default:
        types.typedefs.try_emplace(def.name, MakeDeclaration(def, database));
    }
  }
  AddPlatform(database, types);
  AddAlignments(types);
  types.enums.RebuildEnumerators();
  image.lids = database.GetNvramLidTable();
  return image;
}

}  // namespace

int main(int argument_count, char** arguments) {
  if (argument_count != 3) {
    std::fprintf(stderr, "usage: %s MESSAGES.xml MESSAGES.db\n", arguments[0]);
    return 2;
  }
  const auto database = CVelkDbParser::LoadFromFile(DlBackend::kOpenDB, arguments[1]);
  if (database == nullptr) {
    std::fprintf(stderr, "%s: no message database in XML\n", arguments[1]);
    return 1;
  }
  edb::DatabaseHandle container;
  container.image = MakeImage(*database);
  const std::optional<std::string> bytes = WriteDatabase(container);
  if (!bytes || !sys::ReplaceFile(arguments[2], *bytes)) {
    std::fprintf(stderr, "%s: can't be written\n", arguments[2]);
    return 1;
  }
}
