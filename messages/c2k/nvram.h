// How the agent reads and writes what a CDMA2000 modem keeps, and how the modem lays its tables
// out.
#pragma once

#include "messages/c2k/numbers.h"

namespace c2k {

// Begins a read's request and its response, which has the data behind it.
struct SegmentPlace {
  U8 one = 1;
  U16 segment = 0, offset = 0, length = 0;
};
// The data follow.
struct SegmentWrite {
  SegmentPlace place;
  U8 one = 1;
};

inline constexpr std::size_t kLongestChunk = 980;
// Asks for a chunk of a record, or has it behind itself.
struct RecordPlace {
  U16 lid, rid, offset, length;
};
struct RecordChunk {
  U16 lid, rid, length;
  char data[kLongestChunk];  // `length` of them
};
struct RecordWritten {
  U8 unused[4], status;
};

enum FlushReason : U8 { kAfterIdentity = 0, kFlushAll = 0x63 };

struct Identity {
  U8 unused1, status, unused2[4];
  U64 meid;
  U32 esn;
  U8 selector;
};
enum IdentityType : U8 { kEsn = 1, kMeid = 2 };
struct NewIdentity {
  U32 zero, makers_words[2];
  U8 type;
  U64 value;
};
struct IdentityWritten {
  U8 done, unused;
};
static_assert(sizeof(Identity) == 19 && sizeof(NewIdentity) == 21);

// --- The tables. Members have the names of those in velk/c2k_nvram.h.

struct Words {
  U16 first, second;
  U32 third;
};

template <class Key, class Values>
struct Keyed {
  Key key;
  Values v;
};
template <class Entry, int kCount>
struct Entries {
  Entry entries[kCount];
};

struct KeyedWord {
  U8 key;
  U16 value;
};
struct PaddedKeyedWord {
  U8 key, zero;
  U16 value;
};

struct Stage {
  Q5 b, a;
  U16 c, d, e, f;
};
struct StagesBody {
  Stage reversed[8];  // the last one first
  Q5 x[4];
  U16 y[3];
};
struct Stages {
  U8 head;
  StagesBody body;
};
struct PaddedStages {
  U8 head, zero;
  StagesBody body;
};

// Each repeats header and keys.
struct Group {
  U8 header[8];
  U16 keys[16];
  Q5 values[8][16];
};

struct Block {
  U8 pair1[2], pair2[2];
  U32 word1;
  U8 pair3[2];
  U32 word2;
  U8 pair4[2], data[951];
};

static_assert(sizeof(Stages) == 111 && sizeof(Group) == 296 && sizeof(Block) == 967);

}  // namespace c2k
