/*
 * Writes a database image as a plain sequence of bytes and reads it back. ImageFields walks the
 * image in stored order and calls a Fields function for each type; the same templates serve both
 * directions, and the stream's version decides which fields take part. Errors gather in the stream
 * and are looked at once the walk is over. The enums of environment 0 travel apart from the image,
 * because trace properties are packed into them before writing and must be taken out again after
 * reading.
 */
#include "MessageDatabase/image_codec.h"

#include <utility>

#include "MessageDatabase/l1_trace_properties.h"

namespace edb {

// The streams find Fields functions in this namespace, not in an unnamed one inside it.

// --- Types ---

template <class Stream>
void Fields(Stream& stream, RecordOf<Stream, TypeEnvironmentSettings>& settings) {
  stream(settings.sizes, settings.alignments, settings.option, settings.value, settings.big_endian);
}

template <class Stream>
void Fields(Stream& stream, RecordOf<Stream, Declaration>& declaration) {
  stream(declaration.size, declaration.alignment, declaration.offset, declaration.word);
  // The writer derives the mark from the content. A reader starts with an empty declaration, so
  // the mark is 0 until the stream supplies one. Without a place for the mark, a protected
  // declaration makes the writer fail instead of being stored as a plain one.
  std::uint32_t is_protected = !declaration.protected_texts.empty();
  if (stream.Since(6)) {
    stream(is_protected);
  } else if (is_protected) {
    stream.Fail();
  }
  if (is_protected) {
    // The number of blocks isn't stored but follows from the version, so the reader must make room
    // for them before the loop.
    if constexpr (Stream::kReading) declaration.protected_texts.resize(stream.Since(3, 1) ? 3 : 2);
    for (auto& text : declaration.protected_texts) stream.Block(text);
  } else {
    stream(declaration.type_name, declaration.name);
    if (stream.Since(3, 1)) stream(declaration.description);
  }
  stream(declaration.dimensions);
}

template <class Stream>
void Fields(Stream& stream, RecordOf<Stream, StructDef>& definition) {
  stream(definition.size, definition.alignment, definition.kind, definition.pointer_count,
         definition.name, definition.dimensions);
  // What is written comes from StoredMembers(), what is read goes straight into the member list.
  // The choice is made at compile time, as each call suits one direction.
  if constexpr (Stream::kReading) {
    stream(definition.members);
  } else {
    stream(definition.StoredMembers());
  }
}

template <class Stream>
void Fields(Stream& stream, RecordOf<Stream, EnumItem>& item) {
  stream(item.name, item.value);
}

template <class Stream>
void Fields(Stream& stream, RecordOf<Stream, EnumDef>& definition) {
  stream(definition.size, definition.flag, definition.declaration, definition.items);
}

template <class Stream>
void Fields(Stream& stream, RecordOf<Stream, EnumTable>& enums) {
  stream(enums.enumerators, enums.definitions);
}

// The enums stand apart because those of environment 0 carry notes.
template <class Stream>
void EnvironmentFields(Stream& stream, RecordOf<Stream, TypeEnvironment>& environment,
                       RecordOf<Stream, EnumTable>& enums, std::int32_t index) {
  // The index is a copy: the writer stores 0 or 1 from it, and what a reader finds there ends in
  // the parameter without reaching the environment.
  stream(environment.settings, environment.module_type_name, environment.sap_type_name,
         environment.msg_type_name, index, environment.structs, environment.unions, enums,
         environment.typedefs, environment.messages);
}

// --- Traces ---

template <class Stream>
void Fields(Stream& stream, RecordOf<Stream, FormatText>& format) {
  std::uint32_t is_protected = format.protected_bytes.has_value();
  if (stream.Since(6)) {
    stream(is_protected);
  } else if (is_protected) {
    stream.Fail();
  }
  if (is_protected) {
    // A block can only be read into a value that exists, so an empty one is made first. Unlike the
    // names of a declaration, the text follows whether or not there are protected bytes.
    if constexpr (Stream::kReading) format.protected_bytes.emplace();
    stream.Block(*format.protected_bytes);
  }
  stream(format.text);
}

template <class Stream>
void Fields(Stream& stream, RecordOf<Stream, TraceField>& field) {
  stream(field.flags, field.code, field.number);
  if (stream.Since(3, 1)) stream(field.name);
}

template <class Stream>
void Fields(Stream& stream, RecordOf<Stream, TraceDef>& trace) {
  stream(trace.id, trace.attribute, trace.name, trace.format, trace.value, trace.fields);
}

template <class Stream>
void Fields(Stream& stream, RecordOf<Stream, EntryField>& field) {
  stream(field.flag, field.byte, field.code_a, field.code_b);
}

template <class Stream>
void Fields(Stream& stream, RecordOf<Stream, CatalogEntry>& entry) {
  stream(entry.name, entry.number, entry.format, entry.kind, entry.word1, entry.fields);
}

template <class Stream>
void Fields(Stream& stream, RecordOf<Stream, NamedValue>& value) {
  stream(value.name, value.value);
}

template <class Stream>
void Fields(Stream& stream, RecordOf<Stream, CatalogGroup>& group) {
  stream(group.name, group.kind, group.range, group.entries, group.list_a, group.list_b,
         group.values);
}

static void Fields(ByteWriter& stream, const CompactIds& compact_ids) {
  stream(static_cast<std::uint64_t>(compact_ids.ids().size()));
  for (const auto& entry : compact_ids.ids()) stream(entry);
}

static void Fields(ByteReader& stream, CompactIds& compact_ids) {
  for (auto count = stream.Number<std::uint64_t>(); count > 0 && stream.ok(); --count) {
    CompactIds::Pair pair;
    std::uint16_t id = 0;
    stream(pair, id);
    // An entry that is cut off halfway would leave a partly filled pair or an id of 0, so it is
    // dropped.
    if (stream.ok()) compact_ids.Set(pair, id);
  }
}

// None, or one for each group.
template <class Stream>
void SecondTextFields(Stream& stream, RecordOf<Stream, Catalog>& catalog) {
  // With three groups of which only the second has a text, the count is 3 and two empty texts are
  // written; with no text at all it is 0 and nothing follows. When reading, the groups have no
  // second texts yet, so the count is 0 until the stream fills it in.
  std::uint64_t count = 0;
  for (const CatalogGroup& group : catalog.groups) {
    if (!group.second_text.empty()) count = catalog.groups.size();
  }
  stream(count);
  // The texts are assigned by position, so a count above the number of groups would lead past the
  // last one. Failing here also keeps the loop from starting.
  if (count > catalog.groups.size()) stream.Fail();
  for (std::size_t i = 0; i < count && stream.ok(); ++i) stream(catalog.groups[i].second_text);
}

template <class Stream>
void Fields(Stream& stream, RecordOf<Stream, Catalog>& catalog) {
  stream.Section(SectionTag::kSince4, [&] {
    // The groups must come first, since the second texts are put into groups that already exist.
    stream(catalog.groups);
    if (stream.More()) stream(catalog.compact_ids);
    if (stream.More()) SecondTextFields(stream, catalog);
  });
}

// --- Tables of named entries ---

template <class Stream>
void Fields(Stream& stream, RecordOf<Stream, FlagEntry>& entry) {
  stream(entry.number);
  if (stream.Since(3)) stream(entry.byte);
  stream(entry.name, entry.is_on, entry.flags);
}

template <class Stream>
void Fields(Stream& stream, RecordOf<Stream, CodeEntry>& entry) {
  stream(entry.number, entry.byte, entry.name);
}

template <class Stream>
void Fields(Stream& stream, RecordOf<Stream, ItemEntry>& item) {
  stream(item.number, item.name, item.is_on);
}

template <class Stream>
void Fields(Stream& stream, RecordOf<Stream, ItemGroup>& group) {
  stream(group.number, group.name, group.is_on, group.items);
}

template <class Stream>
void Fields(Stream& stream, RecordOf<Stream, FieldEntry>& entry) {
  stream(entry.text, entry.number, entry.value_a, entry.value_b);
}

template <class Stream>
void Fields(Stream& stream, RecordOf<Stream, FieldGroup>& group) {
  // The tag stands in front of the group, but the number whose presence it tells comes only after
  // the kind. The answer is therefore kept until then.
  const bool has_number = stream.Tag("L1P1");
  stream(group.text_a, group.text_b, group.kind);
  if (has_number) stream(group.number);
  stream(group.entries);
}

template <class Stream>
void Fields(Stream& stream, RecordOf<Stream, FieldSet>& set) {
  stream(set.text_a, set.text_b, set.number1, set.text_c, set.number2, set.groups);
}

template <class Stream>
void Fields(Stream& stream, RecordOf<Stream, Bit_value_description>& entry) {
  stream(entry.value, entry.description);
}

template <class Stream>
void Fields(Stream& stream, RecordOf<Stream, NVram_bitdata>& field) {
  stream(field.bit_count, field.bit_offset, field.name, field.description,
         field.Bit_value_description_list);
}

template <class Stream>
void Fields(Stream& stream, RecordOf<Stream, NVram_ID>& lid) {
  stream(lid.lid_enum, lid.total, lid.lid_ver, lid.flag_m, lid.flag_b, lid.is_struct, lid.name,
         lid.struct_name);
  if (!stream.Since(3, 1)) return;
  stream(lid.Offset_Bit_Map);
  if constexpr (Stream::kReading) {
    // The lists are stored as they are and go through PlaceBitFields only on reading. Each is
    // moved out and replaced by the result under the same offset.
    for (auto& [offset, fields] : lid.Offset_Bit_Map) fields = PlaceBitFields(std::move(fields));
  }
}

template <class Stream>
void Fields(Stream& stream, RecordOf<Stream, DeclEntry>& entry) {
  // value3 is stored before value2. Putting the arguments in the order of their names would change
  // the stored form for both directions.
  stream(entry.value1, entry.flag, entry.value3, entry.value2);
  if (stream.Since(3)) stream(entry.index);
  stream(entry.values, entry.declaration);
}

// --- The whole ---

template <class Stream>
void ImageFields(Stream& stream, RecordOf<Stream, DatabaseImage>& image,
                 RecordOf<Stream, EnumTable>& enums0) {
  if (stream.Since(6)) {
    // Where other writers keep a list of their keys, whose layout isn't known.
    std::uint32_t keys = 0;
    stream(keys);
    // The writer stores 0. After any other number a reader couldn't tell where the environments
    // begin, so it gives up before reading them.
    if (keys != 0) return stream.Fail();
  }
  // The enums of environment 0 pass through enums0, and those within the image are left alone.
  // Environment 1 has no packed properties and passes its own.
  EnvironmentFields(stream, image.Environment(0), enums0, 0);
  EnvironmentFields(stream, image.Environment(1), image.Environment(1).enums, 1);
  stream(image.flag_names, image.flag_entries, image.code_entries);
  stream.Section(SectionTag::kOptional, [&] { stream(image.item_groups); });
  stream.Section(SectionTag::kOptionalSince4, [&] { stream(image.field_sets); });
  if (stream.Since(3)) stream(image.lids);
  stream(image.catalog, image.traces, image.decl_entries);
  if (stream.Since(3)) stream(image.pair_texts, image.triple_texts);
  if (stream.Since(6)) {
    // Without this place the writer fails on extra definitions, so that they aren't lost
    // unnoticed. A reader starts with an empty table and gets past the check below.
    stream(image.extra_enums);
  } else if (!image.extra_enums.definitions.empty()) {
    stream.Fail();
  }
}

// What the stored form says by place or key.
static void NameEntries(DatabaseImage& image) {
  // These indices aren't stored. Entries count from 0 again in each group, so the second entry of
  // the third group gets group index 2 and entry index 1.
  std::uint32_t group_index = 0;
  for (CatalogGroup& group : image.catalog.groups) {
    group.index = group_index;
    std::uint32_t entry_index = 0;
    for (CatalogEntry& entry : group.entries) {
      entry.group_index = group_index;
      entry.entry_index = entry_index++;
    }
    ++group_index;
  }
  for (auto& [name, entry] : image.decl_entries) entry.name = name;
}

std::optional<std::string> EncodeImage(const DatabaseImage& image, FormatVersion version) {
  // The image is constant and packing adds pseudo-enums, so they go into a copy. It must be packed
  // before the walk, because the enums are written ahead of the catalog they describe.
  EnumTable enums = image.Environment(0).enums;
  ByteWriter stream(version);
  if (!image.catalog.groups.empty() && !PackL1TraceProperties(image.catalog, &enums.definitions)) {
    return std::nullopt;
  }
  ImageFields(stream, image, enums);
  if (!stream.ok()) return std::nullopt;
  return std::move(stream).bytes();
}

std::optional<DatabaseImage> DecodeImage(std::string_view body, FormatVersion version) {
  DatabaseImage image;
  image.version = version;
  EnumTable enums;
  ByteReader stream(body, version);
  ImageFields(stream, image, enums);
  // Unpacking needs the groups, which stand behind the enums in the body, and so has to wait until
  // everything is read. It is skipped after a failed read, when the groups may be incomplete.
  if (!stream.ok() || !UnpackL1TraceProperties(&image.catalog, &enums.definitions)) {
    return std::nullopt;
  }
  // Moved only now, so that the environment doesn't show the pseudo-enums which unpacking took
  // out.
  image.Environment(0).enums = std::move(enums);
  NameEntries(image);
  return image;
}

}  // namespace edb
