#include "MessageDatabase/sample_image.h"

#include <utility>

using edb::Declaration;
using edb::StructDef;

namespace {

// Gives each field that it passes another value.
class Filler {
 public:
  template <class... T>
  void operator()(T&... fields) {
    (Fill(fields), ...);
  }

  std::string Text() { return "text " + std::to_string(++last_); }

 private:
  template <class T>
  void Fill(T& field) {
    if constexpr (std::is_same_v<T, bool>) {
      field = true;
    } else if constexpr (std::is_integral_v<T>) {
      field = static_cast<T>(++last_);
    } else if constexpr (std::is_same_v<T, std::string>) {
      field = Text();
    } else if constexpr (requires { field.emplace_back(); }) {
      field.resize(2);
      for (auto& element : field) Fill(element);
    } else {
      for (auto& element : field) Fill(element);
    }
  }

  int last_ = 0;
};

Declaration FilledDeclaration(Filler& fill) {
  Declaration declaration;
  fill(declaration.word, declaration.size, declaration.offset, declaration.alignment,
       declaration.type_name, declaration.name, declaration.description, declaration.dimensions);
  return declaration;
}

edb::EnumDef FilledEnum(Filler& fill) {
  edb::EnumDef definition;
  fill(definition.size, definition.flag);
  definition.declaration = FilledDeclaration(fill);
  for (int i = 0; i < 3; ++i) {
    edb::EnumItem& item = definition.items.emplace_back();
    fill(item.name, item.value);
  }
  return definition;
}

StructDef FilledStruct(Filler& fill) {
  StructDef definition;
  fill(definition.name, definition.kind, definition.pointer_count, definition.alignment,
       definition.dimensions);
  for (int i = 0; i < 8; ++i) definition.members.push_back(FilledDeclaration(fill));
  fill(definition.size);
  definition.size += 10000;  // has room for all members
  return definition;
}

void FillTypes(Filler& fill, edb::TypeEnvironment& types) {
  fill(types.settings.sizes, types.settings.alignments, types.settings.option, types.settings.value,
       types.settings.big_endian, types.module_type_name, types.sap_type_name, types.msg_type_name);
  for (int i = 0; i < 2; ++i) {
    types.structs[fill.Text()] = FilledStruct(fill);
    types.unions[fill.Text()] = FilledStruct(fill);
    types.enums.definitions[fill.Text()] = FilledEnum(fill);
    fill(types.enums.enumerators[fill.Text()]);
    types.typedefs[fill.Text()] = FilledDeclaration(fill);
    types.messages[7 * i + 3] = FilledDeclaration(fill);
  }
}

void FillTraces(Filler& fill, edb::DatabaseImage& image) {
  for (std::uint32_t g = 0; g < 2; ++g) {
    edb::CatalogGroup& group = image.catalog.groups.emplace_back();
    group.index = g;
    fill(group.name, group.second_text, group.kind, group.range, group.list_a, group.list_b);
    edb::NamedValue& value = group.values.emplace_back();
    fill(value.name, value.value);
    for (std::uint32_t e = 0; e < 2; ++e) {
      edb::CatalogEntry& entry = group.entries.emplace_back();
      entry.group_index = g;
      entry.entry_index = e;
      fill(entry.name, entry.number, entry.format.text, entry.kind, entry.word1, entry.comment,
           entry.word2);
      for (const std::uint32_t kind : {5, 7}) {
        edb::EntryField& field = entry.fields.emplace_back();
        fill(field.flag, field.byte, field.code_a, field.number, field.start_bit, field.end_bit,
             field.param_bit);
        field.code_b = kind;
        if (kind == 7) fill(field.name);  // only fields of this kind keep one
      }
      image.catalog.compact_ids.Add({static_cast<std::uint16_t>(g), static_cast<std::uint16_t>(e)});
    }
  }
  for (const std::uint32_t id : {5u, 0xFFFFFFFFu}) {
    edb::TraceDef& trace = image.traces[id];
    fill(trace.id, trace.attribute, trace.name, trace.format.text, trace.value);
    edb::TraceField& field = trace.fields.emplace_back();
    fill(field.flags, field.code, field.number, field.name);
  }
}

void FillEntries(Filler& fill, edb::DatabaseImage& image) {
  fill(image.flag_names);
  for (const std::uint32_t key : {1, 9}) {
    edb::FlagEntry& flags = image.flag_entries[key];
    fill(flags.name, flags.number, flags.byte, flags.is_on, flags.flags);
    edb::CodeEntry& code = image.code_entries[key];
    fill(code.name, code.number, code.byte);

    edb::ItemGroup& items = image.item_groups.emplace_back();
    fill(items.name, items.number, items.is_on);
    edb::ItemEntry& item = items.items.emplace_back();
    fill(item.name, item.number, item.is_on);

    edb::FieldSet& set = image.field_sets.emplace_back();
    fill(set.text_a, set.text_b, set.text_c, set.number1, set.number2);
    edb::FieldGroup& group = set.groups.emplace_back();
    fill(group.text_a, group.text_b, group.kind, group.number);
    edb::FieldEntry& field = group.entries.emplace_back();
    fill(field.text, field.number, field.value_a, field.value_b);

    edb::DeclEntry entry;
    fill(entry.name, entry.value1, entry.flag, entry.value2, entry.value3, entry.index,
         entry.values);
    entry.declaration = FilledDeclaration(fill);
    image.decl_entries[entry.name] = entry;
    fill(image.pair_texts[{fill.Text(), fill.Text()}]);
    fill(image.triple_texts[{fill.Text(), fill.Text(), key}]);
  }

  NVram_ID lid;
  fill(lid.name, lid.lid_enum, lid.total, lid.lid_ver, lid.flag_m, lid.flag_b, lid.is_struct,
       lid.struct_name);
  NVram_bitdata field;
  fill(field.name, field.description);
  field.bit_count = 3;
  field.bit_offset = 2;
  field.Bit_value_description_list = {{1, fill.Text()}, {-2, fill.Text()}};
  lid.Offset_Bit_Map[12] = {field};
  image.lids[lid.name] = lid;
}

}  // namespace

edb::DatabaseImage MakeSampleImage(edb::FormatVersion version) {
  Filler fill;
  edb::DatabaseImage image;
  image.version = version;
  FillTypes(fill, image.Environment(0));
  FillTypes(fill, image.Environment(1));
  FillTraces(fill, image);
  FillEntries(fill, image);

  edb::TypeEnvironment& types = image.Environment(0);
  types.structs["empty"].name = "";
  types.typedefs["a text of 2000 bytes"].description = std::string(2000, 'x');
  if (version.major >= 6) {
    image.extra_enums.definitions[fill.Text()] = FilledEnum(fill);
    fill(image.extra_enums.enumerators[fill.Text()]);
    image.traces[5].format = {"  %  ", std::string("\0\1enciphered", 12)};
    image.catalog.groups[0].entries[0].format = {"%", "enciphered"};
    Declaration& hidden = types.typedefs["hidden"];
    hidden.protected_texts = {"type", std::string("na\0me", 5), ""};
  }
  return image;
}

Declaration MakeMember(std::uint32_t kind, const std::string& name, std::int32_t offset,
                       std::int32_t size, std::vector<std::int32_t> dimensions,
                       const std::string& type_name) {
  Declaration member;
  member.word = kind | static_cast<std::uint32_t>(dimensions.size()) << type_word::kDimensionShift;
  member.name = name;
  member.offset = offset;
  member.size = size;
  member.dimensions = std::move(dimensions);
  member.type_name = type_name;
  return member;
}

StructDef MakeStruct(const std::string& name, std::int32_t size, std::vector<Declaration> members) {
  StructDef definition;
  definition.name = name;
  definition.size = size;
  definition.members = std::move(members);
  return definition;
}
