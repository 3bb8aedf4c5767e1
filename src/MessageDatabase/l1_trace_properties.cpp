/*
 * Moves properties of trace entries and their fields between the catalog and strings held by enum
 * items. ForEachProperty pairs the name of each pseudo-enum with a function that passes one
 * group's values through a stream; packing runs it with a writer for each group, unpacking with a
 * reader over the matching item. The strings hold no keys, only values in the order of entries and
 * fields, so the groups must be complete before they are unpacked.
 */
#include "MessageDatabase/l1_trace_properties.h"

#include <algorithm>
#include <utility>

#include "MessageDatabase/byte_stream.h"

namespace edb {
namespace {

// A text with its length in front: 6 bits, with up to three further bytes counted by the upper two.
void PackText(ByteWriter& out, const std::string& text) {
  const std::size_t size = text.size();
  // 6 bits and three further bytes hold 30 bits of length.
  if (size >> 30 != 0) return out.Fail();
  // A length of 300 needs one further byte: the first is 64 | 1 = 65, the second 44. The reader
  // takes 1 from the lower six bits of 65 and gets 1 * 256 + 44 = 300.
  const int more = size >> 22 != 0 ? 3 : size >> 14 != 0 ? 2 : size >> 6 != 0 ? 1 : 0;
  for (int i = more; i >= 0; --i) {
    const std::size_t mark = i == more ? std::size_t(more) << 6 : 0;
    out(static_cast<std::uint8_t>(mark | size >> (8 * i)));
  }
  out.Append(text);
}

void PackText(ByteReader& in, std::string& text) {
  const auto first = in.Number<std::uint8_t>();
  std::size_t size = first & 0x3F;
  for (int more = first >> 6; more > 0; --more) size = size << 8 | in.Number<std::uint8_t>();
  // A length beyond that of the whole string is damage. One that only exceeds what is left is cut:
  // 8 with 5 bytes left gives a text of 5.
  if (size > in.position() + in.remaining()) in.Fail();
  // The last text may be cut short.
  text = in.Take(std::min(size, in.remaining()));
}

template <class Stream>
void Comments(Stream& stream, RecordOf<Stream, CatalogGroup>& group) {
  for (auto& entry : group.entries) {
    if constexpr (Stream::kReading) {
      // Entries for which the string has nothing left keep their comments as they are.
      if (stream.remaining() == 0) return;
    }
    PackText(stream, entry.comment);
  }
  if constexpr (Stream::kReading) {
    if (stream.remaining() > 0) stream.Fail();
  }
}

// A tool that doesn't know a property leaves its string as it was when it adds traces. What the
// string then lacks keeps its default.
template <class Stream>
void PassNumber(Stream& stream, auto& number) {
  if constexpr (Stream::kReading) {
    if (stream.remaining() < sizeof(number)) return;
  }
  stream(number);
}

void ForEachField(auto& group, auto function) {
  for (auto& entry : group.entries) {
    for (auto& field : entry.fields) function(field);
  }
}

// Decides which fields have a name in the string. Both directions ask it, and code_b is stored
// with the catalog, so a reader skips the same fields as the writer did.
bool NamesAnEnum(const EntryField& field) { return field.code_b >= 6 && field.code_b <= 8; }

// Calls `function` with the name of each pseudo-enum and what passes a group's string through a
// stream.
void ForEachProperty(auto function) {
  function("@L1TrcMsgComment", [](auto& stream, auto& group) { Comments(stream, group); });
  function("@L1TrcMsgArraySize", [](auto& stream, auto& group) {
    for (auto& entry : group.entries) PassNumber(stream, entry.word2);
  });
  function("@L1TrcEnumParam", [](auto& stream, auto& group) {
    ForEachField(group, [&](auto& field) {
      if (NamesAnEnum(field)) PackText(stream, field.name);
    });
  });
  function("@L1TrcParamOffset", [](auto& stream, auto& group) {
    ForEachField(group, [&](auto& field) { PassNumber(stream, field.number); });
  });
  function("@L1TrcParamStartBit", [](auto& stream, auto& group) {
    ForEachField(group, [&](auto& field) { PassNumber(stream, field.start_bit); });
  });
  function("@L1TrcParamEndBit", [](auto& stream, auto& group) {
    ForEachField(group, [&](auto& field) { PassNumber(stream, field.end_bit); });
  });
  function("@L1TrcParamParamBit", [](auto& stream, auto& group) {
    ForEachField(group, [&](auto& field) { PassNumber(stream, field.param_bit); });
  });
}

}  // namespace

bool PackL1TraceProperties(const Catalog& catalog, NameTable<EnumDef>* enums) {
  bool packed = true;
  ForEachProperty([&](const char* name, auto pass) {
    EnumDef& notes = (*enums)[name];
    // An older pseudo-enum of this name is emptied, so that the item values count from 0 and match
    // the group indices.
    notes = EnumDef();
    for (const CatalogGroup& group : catalog.groups) {
      ByteWriter out;
      pass(out, group);
      packed = packed && out.ok();
      notes.items.push_back(
          {std::move(out).bytes(), static_cast<std::int32_t>(notes.items.size())});
    }
  });
  return packed;
}

bool UnpackL1TraceProperties(Catalog* catalog, NameTable<EnumDef>* enums) {
  bool fits = true;
  ForEachProperty([&](const char* name, auto pass) {
    const auto notes = enums->extract(name);
    // An absent property is no error; its values keep their defaults.
    if (notes.empty()) return;
    const auto& items = notes.mapped().items;
    // Items beyond the last group are ignored, but too few would be indexed past their end.
    fits = fits && items.size() >= catalog->groups.size();
    for (std::size_t i = 0; i < catalog->groups.size() && fits; ++i) {
      ByteReader in(items[i].name);
      pass(in, catalog->groups[i]);
      fits = in.ok() && items[i].value == static_cast<std::int32_t>(i);
    }
  });
  return fits;
}

}  // namespace edb
