// The calibration tables of a CDMA2000 modem: where each is kept, and how it is laid out there.
#include "ModemVELK/C2kAgent/storage.h"
#include "messages/c2k/nvram.h"

using namespace c2k;

namespace {

// --- Conversions, each for both directions

constexpr auto kWords = [](auto carry, auto& wire, auto& table) {
  carry(wire.first, table.first);
  carry(wire.second, table.second);
  carry(wire.third, table.third);
};

constexpr auto kKeyedWords = [](auto carry, auto& wire, auto& table) {
  for (std::size_t i = 0; i < std::size(table.entries); ++i) {
    carry(wire.entries[i].key, table.entries[i].key);
    carry(wire.entries[i].value, table.entries[i].value);
  }
};

constexpr auto kKeyedValues = [](auto carry, auto& wire, auto& table) {
  for (std::size_t i = 0; i < std::size(table.entries); ++i) {
    carry(wire.entries[i].key, table.entries[i].key);
    carry(wire.entries[i].v, table.entries[i].v);
  }
};

constexpr auto kValues = [](auto carry, auto& wire, auto& table) { carry(wire.entries, table.v); };
constexpr auto kBytes = [](auto carry, auto& wire, auto& table) {
  carry(wire.entries, table.data);
};
constexpr auto kWord = [](auto carry, auto& wire, auto& table) { carry(wire, table.value); };

constexpr auto kStages = [](auto carry, auto& wire, auto& table) {
  carry(wire.head, table.head);
  auto stage = std::rbegin(wire.body.reversed);
  for (auto& entry : table.entries) {
    carry(stage->a, entry.a);
    carry(stage->b, entry.b);
    carry(stage->c, entry.c);
    carry(stage->d, entry.d);
    carry(stage->e, entry.e);
    carry(stage->f, entry.f);
    ++stage;
  }
  carry(wire.body.x, table.x);
  carry(wire.body.y, table.y);
};

constexpr auto kBlock = [](auto carry, auto& wire, auto& table) {
  carry(wire.pair1, table.pair1);
  carry(wire.pair2, table.pair2);
  carry(wire.word1, table.word1);
  carry(wire.pair3, table.pair3);
  carry(wire.word2, table.word2);
  carry(wire.pair4, table.pair4);
  carry(wire.data, table.data);
};

constexpr auto kGroups = [](auto carry, auto& wire, auto& table) {
  constexpr bool kGroupComesSecond =
      std::is_same_v<std::remove_cvref_t<decltype(table)>, C2K_DB_GROUPS_A>;
  for (std::size_t g = 0; g < std::size(wire.entries); ++g) {
    auto& group = wire.entries[g];
    carry(group.header, table.header);
    carry(group.keys, table.keys);
    for (std::size_t j = 0; j < std::size(group.values); ++j) {
      carry(group.values[j], kGroupComesSecond ? table.values[j][g] : table.values[g][j]);
    }
  }
};

// --- Layouts

struct Layout {
  std::size_t size;  // in the modem
  std::string (*pack)(const void* table);
  void (*unpack)(Bytes bytes, void* table);
};

template <class Table, class Wire, const auto& convert>
constexpr Layout kLayout{sizeof(Wire),
                         [](const void* table) {
                           Wire wire{};
                           convert(kToWire, wire, *static_cast<const Table*>(table));
                           return std::string(Bytes(wire));
                         },
                         [](Bytes bytes, void* table) {
                           Wire wire;
                           bytes.copy(Room(&wire).data(), sizeof wire);
                           convert(kFromWire, wire, *static_cast<Table*>(table));
                         }};

template <class Table, class Key, class Values>
constexpr const Layout& kKeyed =
    kLayout<Table, Entries<Keyed<Key, Values>, std::extent_v<decltype(Table::entries)>>,
            kKeyedValues>;

constexpr const Layout& kThreeWords = kLayout<C2K_DB_WORDS, Words, kWords>;
constexpr const Layout& kPaddedWords =
    kLayout<C2K_DB_KEYED_WORDS, Entries<PaddedKeyedWord, 8>, kKeyedWords>;
constexpr const Layout& kTriple = kLayout<C2K_DB_TRIPLE, Entries<Q5, 3>, kValues>;
constexpr const Layout& kWordRows = kKeyed<C2K_DB_WORD_ROWS, U16, Q5[8]>;
constexpr const Layout& kByteValues = kKeyed<C2K_DB_BYTE_VALUES, U8, Q5>;
constexpr const Layout& kGroupsA = kLayout<C2K_DB_GROUPS_A, Entries<Group, 8>, kGroups>;
constexpr const Layout& kGroupsB = kLayout<C2K_DB_GROUPS_B, Entries<Group, 3>, kGroups>;

// --- Places

enum Store { kNowhere, kIdentity, kSegment, kRecord };

// How a table's number goes up with the type of a band. Later types would reach other tables.
struct Spread {
  unsigned step, types;
};
constexpr Spread kOnce{0, 0}, kSegmentOfBand{10, 3}, kRecordOfBand{1, 5};

struct Table {
  Store store;
  unsigned number = 0;  // of its segment, or its logical id
  Spread spread = kOnce;
  const Layout* layout = nullptr;  // null for the caller's bytes as they are
};

constexpr Table kTables[] = {
    /* 0 */ {kSegment, 0, kOnce, &kThreeWords},
    /* 1 */ {kSegment, 1, kOnce, &kLayout<C2K_DB_KEYED_WORDS, Entries<KeyedWord, 8>, kKeyedWords>},
    /* 2 */ {kSegment, 2, kSegmentOfBand, &kLayout<C2K_DB_STAGES, Stages, kStages>},
    /* 3 */ {kSegment, 3, kSegmentOfBand, &kKeyed<C2K_DB_WORD_TRIPLES, U16, Q5[3]>},
    /* 4 */ {kSegment, 4, kSegmentOfBand, &kKeyed<C2K_DB_BYTE_TRIPLES, U8, Q5[3]>},
    /* 5 */ {kSegment, 5, kSegmentOfBand, &kTriple},
    /* 6 */ {kSegment, 6, kSegmentOfBand, &kKeyed<C2K_DB_WORD_VALUES, U16, Q5>},
    /* 7 */ {kSegment, 7, kSegmentOfBand, &kWordRows},
    /* 8 */ {kSegment, 8, kSegmentOfBand, &kByteValues},
    /* 9 */ {kSegment, 9, kSegmentOfBand, &kWordRows},
    /* 10 */ {kSegment, 10, kSegmentOfBand, &kByteValues},
    /* 11 */ {kNowhere},
    /* 12 */ {kIdentity},
    /* 13 */ {kSegment, 37, kOnce, &kLayout<C2K_DB_BLOCK, Block, kBlock>},
    /* 14 */ {kSegment, 38, kOnce, &kLayout<C2K_DB_BYTES, Entries<U8, 92>, kBytes>},
    /* 15 */ {kRecord, 667, kRecordOfBand},
    /* 16 */ {kRecord, 550, kOnce, &kThreeWords},
    /* 17 */ {kRecord, 551, kOnce, &kPaddedWords},
    /* 18 */ {kRecord, 582, kRecordOfBand, &kGroupsA},
    /* 19 */ {kRecord, 587, kRecordOfBand, &kGroupsA},
    /* 20 */ {kRecord, 592, kRecordOfBand, &kGroupsA},
    /* 21 */ {kRecord, 597, kRecordOfBand, &kGroupsA},
    /* 22 */ {kRecord, 602, kRecordOfBand, &kGroupsA},
    /* 23 */ {kRecord, 607, kRecordOfBand, &kGroupsA},
    /* 24 */ {kRecord, 552, kRecordOfBand, &kLayout<C2K_DB_STAGES, PaddedStages, kStages>},
    /* 25 */ {kRecord, 567, kRecordOfBand, &kTriple},
    /* 26 */ {kRecord, 562, kRecordOfBand, &kGroupsB},
    /* 27 */ {kRecord, 577, kRecordOfBand, &kGroupsB},
    /* 28 */ {kRecord, 557, kRecordOfBand, &kGroupsB},
    /* 29 */ {kRecord, 572, kRecordOfBand, &kGroupsB},
    /* 30 */ {kRecord, 614, kOnce, &kLayout<C2K_DB_FLOATS, Entries<F32, 4>, kValues>},
    /* 31 */ {kRecord, 778, kRecordOfBand, &kKeyed<C2K_DB_WORD_PAIR, U16, Q5>},
    /* 32 */ {kRecord, 773, kRecordOfBand, &kLayout<C2K_DB_WORD, U16, kWord>},
    /* 33 */ {kRecord, 615, kOnce, &kPaddedWords},
};

// The table with the number that it has for that band. Nothing when the call fails.
std::optional<Table> Locate(AgentCall& call, int band, unsigned dbSeg, const void* buf, int len) {
  call.Need(buf != nullptr, "buf==NULL")
      .Tell("band=%d, dbSeg=%d, buf(0x%08lX), len=%d", band, dbSeg, AddressOf(buf), len);
  if (call.Check(dbSeg < std::size(kTables), VELK_INVALID_LID).failed()) return std::nullopt;
  Table table = kTables[dbSeg];
  if (table.spread.types == 0) return table;

  call.Check(band >= 0 && band < std::ssize(BandTypes()), VELK_INVALID_ARGUMENTS).Then([&] {
    C2K_MS_CAPABILITY capability;
    if (call.bands() == nullptr && QueryCapability(call, &capability).failed()) return;
    const std::optional<std::uint8_t> type = (*call.bands())[band];
    call.Need(type && *type < table.spread.types, "the target has no such table for the band");
    table.number += type.value_or(0) * table.spread.step;
  });
  return call.failed() ? std::nullopt : std::optional(table);
}

void Read(AgentCall& call, const Table& table, Room bytes) {
  if (table.store == kSegment) {
    ReadSegment(call, table.number, bytes);
  } else {
    ReadRecord(call, {table.number, 1}, bytes);
  }
}

void Write(AgentCall& call, const Table& table, Bytes bytes) {
  if (table.store == kSegment) {
    WriteSegment(call, table.number, bytes);
  } else {
    WriteRecord(call, {table.number, 1}, bytes);
  }
}

}  // namespace

VELK_RESULT VELK_C2K_ReadNvram_r(int handle, unsigned ms_timeout, int band, unsigned dbSeg,
                                 void* buf, int len) {
  AgentCall call(handle, __func__, ms_timeout);
  const std::optional<Table> table = Locate(call, band, dbSeg, buf, len);
  if (!table || table->store == kNowhere) return call;
  return call.Then([&] {
    if (table->store == kIdentity) {
      ReadIdentity(call, static_cast<C2K_DB_IDENTITY*>(buf));
    } else if (table->layout == nullptr) {
      Read(call, *table, {buf, static_cast<unsigned>(len)});
    } else {
      std::string bytes(table->layout->size, '\0');
      Read(call, *table, {bytes.data(), bytes.size()});
      if (!call.failed()) table->layout->unpack(bytes, buf);
    }
  });
}

VELK_RESULT VELK_C2K_WriteNvram_r(int handle, unsigned ms_timeout, int band, unsigned dbSeg,
                                  const void* buf, int len) {
  AgentCall call(handle, __func__, ms_timeout);
  const std::optional<Table> table = Locate(call, band, dbSeg, buf, len);
  if (!table || table->store == kNowhere) return call;
  return call.Then([&] {
    if (table->store == kIdentity) {
      WriteIdentity(call, *static_cast<const C2K_DB_IDENTITY*>(buf));
    } else if (table->layout == nullptr) {
      Write(call, *table, {buf, static_cast<unsigned>(len)});
    } else {
      Write(call, *table, table->layout->pack(buf));
    }
  });
}
