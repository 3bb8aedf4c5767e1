// The caller's five records: which fuse each flag stands for, and what their texts say.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "burnkit/efuse.h"

namespace burnkit {

// Any may be null. A blow changes none.
struct EfuseRecords {
  EfuseCommonArg* common = nullptr;
  EfuseSecureArg* secure = nullptr;
  EfuseLockArg* lock = nullptr;
  EfuseStbKeyArg* stb = nullptr;
  EfuseExtraArg* extra = nullptr;
};

// Register ids of the later chips.
inline constexpr int32_t kStbCtrl = 29, kStbIds[] = {30, 32};  // each id's copy is the next
inline constexpr int32_t kExtraCtrl = 53, kExtraCtrl2 = 70;
inline constexpr int32_t kEfuseDebugMode = 84, kEfuseMacro = 85;

inline EfuseFlag ToFlag(bool is_set) { return is_set ? EFUSE_FLAG_SET : EFUSE_FLAG_CLEAR; }

// A flag that is one fuse.
struct EfuseBit {
  std::string name;
  int32_t reg_id;
  uint32_t mask;
  const EfuseFlag* blow;
  EfuseFlag* read;    // null when a read doesn't tell it
  uint32_t item = 0;  // its number among the extra items
};

// Those of the records that are there, in the order in which the older chips blow them.
std::vector<EfuseBit> BitsOf(const EfuseRecords& records);

// An extra item that isn't a flag.
struct EfuseItem {
  uint32_t item;
  EfuseItemKind kind;
  int32_t reg_id;
};
inline constexpr EfuseItem kEfuseItems[] = {
    {34, EFUSE_ITEM_NUMBER, 49}, {35, EFUSE_ITEM_NUMBER, 50}, {36, EFUSE_ITEM_NUMBER, 51},
    {37, EFUSE_ITEM_NUMBER, 52}, {40, EFUSE_ITEM_BYTES, 54},  {41, EFUSE_ITEM_BYTES, 56},
};
inline constexpr uint32_t kItemSize = 8;

// In the order in which a read lists them.
struct StbKey {
  const char* name;  // null for the copy of the key before it
  int32_t reg_id;
  uint32_t size;
  uint32_t trigger = 0;  // for its ECC; none where it has a copy
};
inline constexpr StbKey kStbKeys[] = {
    {"stb-key-g0", 34, 32, 1 << 4},
    {"stb-key-g1", 35, 32, 1 << 5},
    {"stb-key-g2", 36, 32, 1 << 6},
    {"stb-key-g3", 37, 32, 1 << 8},
    {"stb-key-g4", 38, 32, 1 << 9},
    {"stb-key-g5", 39, 32, 1 << 10},
    {"stb-key-g6", 40, 32, 1 << 12},
    {"stb-key-g7", 41, 32, 1 << 13},
    {"stb-key-in1", 42, 32, 1 << 14},
    {"stb-key-sn", 43, 24},
    {nullptr, 44, 24},
    {"stb-key-in0", 45, 24},
    {nullptr, 46, 24},
};

// Keeps account of what the records ask for, so that nothing is left out in silence.
class EfuseRequest {
 public:
  explicit EfuseRequest(const EfuseRecords& records);

  // Whether this flag of the records is set. It then counts as served.
  bool Take(const EfuseFlag& flag) { return m_open.erase(&flag), flag == EFUSE_FLAG_SET; }
  void WarnOfTheRest() const;

 private:
  std::map<const EfuseFlag*, std::string> m_open;
};

// The fuse words for a text of `size` bytes, whose first byte is the lowest of the first word.
// S_INVALID_ARGUMENTS without a text, S_BROM_EFUSE_DATA_PROCESS_ERROR for a malformed one,
// S_BROM_EFUSE_REG_NO_MATCH_WITH_TARGET for another length.
STATUS_E ConvertKeyText(const char* text, size_t size, std::vector<uint32_t>* words);
// The same for six bytes: the last two have a word each.
STATUS_E ConvertSpareText(const char* text, std::vector<uint32_t>* words);
// The same for the hash of the record's public key.
STATUS_E HashPublicKey(const EfuseSecureArg& secure, std::vector<uint32_t>* words);

}  // namespace burnkit
