// What the records of raw tables hold, in both layouts: the one of version 1 and the one since
// version 2. Each RecordFields function lists a record once, for RecordReader and RecordWriter.
#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <utility>

#include "MessageDatabase/database_image.h"
#include "MessageDatabase/raw_record.h"

namespace edb {

// `other` is the same declaration in environment 1, of which a writer stores the extents.
template <class Record>
void TypeFields(Record& record, RecordOf<Record, Declaration>& type, const Declaration& other) {
  std::uint8_t has_protected_texts = 0, unused = 0;
  if (!record.Since(2)) {
    auto count = static_cast<std::uint32_t>(type.dimensions.size());
    std::array<std::uint8_t, 6> padding{};
    record(type.word, type.type_name, type.name);
    record.OptionalText(type.description);
    record(count);
    record.Numbers(count, type.dimensions);
    record(type.size, type.offset, type.alignment, has_protected_texts, padding);
    return;
  }
  auto dimensions = other.dimensions;
  auto count = static_cast<std::uint8_t>(type.dimensions.size());
  auto other_count = static_cast<std::uint8_t>(dimensions.size());
  std::uint32_t attached = 0;
  record(has_protected_texts, count, other_count, unused, type.word, type.type_name, type.name);
  record.OptionalText(type.description);
  record.Numbers(count, type.dimensions);
  record.Numbers(other_count, dimensions);
  record(attached);
  if constexpr (Record::kReading) {
    if (record.environment() == 1 && other_count > 0) type.dimensions = std::move(dimensions);
  }
}

template <class Record>
void RecordFields(Record& record, auto& name, RecordOf<Record, StructDef>& definition,
                  const StructDef& other) {
  auto kind = static_cast<std::uint8_t>(definition.kind);
  auto member_count = static_cast<std::uint32_t>(definition.members.size());
  auto dimension_count = static_cast<std::uint32_t>(definition.dimensions.size());
  std::uint8_t unused = 0;
  std::uint32_t attached = 0;
  const auto members = [&] {
    const Declaration none;
    auto twin = other.members.begin();
    record.List(member_count, record.roles().types, definition.members,
                [&](auto& part, auto& member) {
                  TypeFields(part, member, twin == other.members.end() ? none : *twin++);
                });
  };
  if (record.Since(2)) {
    record(kind, definition.pointer_count, unused, unused, member_count, dimension_count);
    members();
    record(name);
  } else {
    record(member_count);
    members();
    record(name, definition.size, definition.pointer_count, kind, definition.alignment, unused,
           dimension_count);
  }
  record.Numbers(dimension_count, definition.dimensions);
  record(attached);
  if constexpr (Record::kReading) {
    definition.name = name;
    definition.kind = kind;
  }
}

template <class Record>
void RecordFields(Record& record, auto& name, RecordOf<Record, EnumDef>& definition,
                  const EnumDef& other) {
  auto count = static_cast<std::uint32_t>(definition.items.size());
  std::uint16_t unused = 0;
  std::uint32_t attached = 0;
  const auto items = [&] {
    record.List(count, record.roles().items, definition.items,
                [](auto& part, auto& item) { part(item.name, item.value); });
  };
  if (record.Since(2)) {
    record(count, name);
    items();
  } else {
    record(name, count);
    items();
    record(definition.size, definition.flag, unused);
  }
  record.Part(record.roles().types,
              [&](auto& part) { TypeFields(part, definition.declaration, other.declaration); });
  record(attached);
}

// Typedefs by name, messages by number.
template <class Record>
void RecordFields(Record& record, auto& key, RecordOf<Record, Declaration>& type,
                  const Declaration& other) {
  record(key);
  record.Part(record.roles().types, [&](auto& part) { TypeFields(part, type, other); });
}

template <class Record>
void RecordFields(Record& record, auto& name, RecordOf<Record, std::int32_t>& enumerator,
                  std::int32_t) {
  record(name, enumerator);
}

template <class Record>
void RecordFields(Record& record, auto& id, RecordOf<Record, TraceDef>& trace, const TraceDef&) {
  auto count = static_cast<std::uint32_t>(trace.fields.size());
  std::uint8_t is_protected = trace.format.protected_bytes.has_value();
  std::array<std::uint8_t, 3> unused{};
  std::string protected_bytes = trace.format.protected_bytes.value_or("");
  std::string layout = is_protected ? trace.format.text : "";
  std::uint32_t attached = 0;
  record(id, trace.attribute, trace.name, trace.format.text, trace.value, count);
  record.List(count, record.roles().items, trace.fields, [&](auto& part, auto& field) {
    auto number = static_cast<std::uint8_t>(field.number);
    part(field.flags, number, unused, field.code, field.name);
    if constexpr (Record::kReading) field.number = number;
  });
  record(is_protected, unused, protected_bytes, layout, attached);
  if constexpr (Record::kReading) {
    trace.id = id;
    if (is_protected) trace.format.protected_bytes = std::move(protected_bytes);
  }
}

}  // namespace edb
