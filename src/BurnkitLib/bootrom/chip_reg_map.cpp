#include "BurnkitLib/bootrom/chip_reg_map.h"

#include <algorithm>
#include <span>

#include "BurnkitLib/host/chip_types.h"

namespace burnkit {
namespace {

constexpr uint32_t kRtcOffsets[] = {0x00, 0x50, 0x54, 0x10, 0x08, 0x0C, 0x68, 0x74};
constexpr uint32_t kNoRtc = 0x1000D000;  // of chips whose clock is reached in another way

constexpr struct UsualOffset {
  int32_t id;
  uint32_t offset;
} kUsualOffsets[] = {
    {8, 0x000},  {9, 0x004},  {10, 0x008}, {11, 0x020}, {12, 0x028}, {13, 0x030},
    {14, 0x038}, {15, 0x040}, {16, 0x044}, {17, 0x048}, {18, 0x060}, {19, 0x068},
    {20, 0x070}, {21, 0x090}, {22, 0x140}, {23, 0x120}, {24, 0x100}, {25, 0x104},
    {49, 0x4A0}, {50, 0x4A8}, {51, 0x4C8}, {52, 0x4C4}, {53, 0x4CC}, {54, 0x518},
    {56, 0x520}, {72, 0x380}, {73, 0x384}, {82, 0x400}, {84, 0x404}, {85, 0x230},
};

// Fuse registers that a chip has: at their usual offsets, or from one of their own on.
struct Ids {
  int32_t first, last;
  uint32_t offset = 0;
  uint32_t step = 4;
};

constexpr Ids kQX2610[] = {{8, 23}};
constexpr Ids kQX2630[] = {{8, 22}, {24, 25}, {26, 26, 0x108}};
constexpr Ids kQX2670[] = {{8, 22}};
constexpr Ids kQX3240[] = {{8, 14}, {16, 16}, {18, 22}};
constexpr Ids kQX2600[] = {{8, 14}, {18, 19}, {21, 21}, {72, 73}, {82, 82}, {84, 84}};
constexpr Ids kQX2660[] = {{8, 14}, {18, 21}, {72, 73}, {82, 82}, {84, 84}};
constexpr Ids kQX2680[] = {{8, 8}, {10, 14}, {18, 21}, {72, 73}, {82, 82}, {84, 85}};
constexpr Ids kQX2770[] = {{8, 8}, {10, 14}, {18, 21}, {72, 73, 0x6A4}, {82, 82}, {84, 84}};
constexpr Ids kQX2650[] = {{8, 8}, {10, 14}, {18, 21}, {71, 73, 0x6A0}, {82, 82}, {84, 84}};
// QX3390 has all of these but the first.
constexpr Ids kQX3230[] = {{22, 22},        {8, 14},         {16, 16},        {18, 21},
                           {26, 26, 0x1C0}, {29, 29, 0x1D0}, {30, 34, 0x210}, {35, 41, 0x240, 0x20},
                           {42, 42, 0x530}, {43, 43, 0x1E0}, {44, 44, 0x1F8}, {45, 45, 0x500},
                           {46, 46, 0x518}, {72, 73},        {82, 82},        {84, 84}};
constexpr Ids kQX3280[] = {{8, 14},         {16, 16},        {18, 22},        {49, 53},
                           {58, 58, 0x160}, {59, 61, 0x200}, {62, 65, 0x220}, {67, 67, 0x4A4},
                           {68, 68, 0x4AC}, {70, 70, 0x4B0}, {72, 73},        {74, 74, 0x504},
                           {80, 80, 0x514}, {81, 81, 0x538}, {82, 82},        {84, 85}};
constexpr Ids kQX2820[] = {{8, 8},   {10, 14},        {18, 21}, {47, 48, 0x388}, {49, 54},
                           {56, 56}, {71, 78, 0x6A0}, {82, 82}, {84, 85}};
constexpr Ids kQX2840[] = {{8, 8},          {10, 14},        {18, 21}, {51, 54}, {56, 56},
                           {71, 73, 0x6A0}, {75, 76, 0x6B0}, {82, 82}, {84, 85}};
constexpr Ids kQX3000[] = {{8, 8},   {10, 14},        {18, 21},       {49, 54},
                           {56, 56}, {71, 79, 0x6A0}, {82, 82},       {83, 83, 0x4C0},
                           {84, 85}, {86, 87, 0x7A0}, {88, 88, 0x7BC}};

}  // namespace

struct ChipRegMap::Row {
  uint32_t bbchip_type;
  uint32_t rtc_base, efuse_base;
  std::span<const Ids> efuse_ids;
};

constexpr ChipRegMap::Row ChipRegTable[] = {
    {QX2610, 0x70014000, 0x70024000, kQX2610},
    {QX2630, 0xC1003000, 0xC1019000, kQX2630},
    {QX2640, 0xC1003000, 0xC1019000, kQX2630},
    {QX2670, 0xC1003000, 0x10009000, kQX2670},
    {QX2660, kNoRtc, 0x10206000, kQX2660},
    {QX2600, 0xC1003000, 0x10009000, kQX2600},
    {QX3240, 0xC1003000, 0x10009000, kQX3240},
    {QX2680, kNoRtc, 0x10206000, kQX2680},
    {QX2590, 0xC1003000, 0x10009000, kQX2600},
    {QX2690, kNoRtc, 0x10206000, kQX2680},
    {QX3230, kNoRtc, 0x10206000, kQX3230},
    {QX3280, kNoRtc, 0x10206000, kQX3280},
    {QX2820, kNoRtc, 0x10206000, kQX2820},
    {QX2030, 0xC1003000, 0x10009000, kQX2600},
    {QX3390, kNoRtc, 0x10206000, std::span(kQX3230).subspan(1)},
    {QX2990, kNoRtc, 0x10206000, kQX2680},
    {QX2770, kNoRtc, 0x10206000, kQX2770},
    {QX2650, kNoRtc, 0x10009000, kQX2650},
    {QX3250, kNoRtc, 0x10206000, std::span(kQX3230).subspan(1)},
    {QX2840, kNoRtc, 0x10206000, kQX2840},
    {QX3000, kNoRtc, 0x10206000, kQX3000},
    {QX2000, kNoRtc, 0x10206000, kQX2840},
};

ChipRegMap::ChipRegMap(uint32_t bbchip_type) {
  const Row* const row = std::ranges::find(ChipRegTable, bbchip_type, &Row::bbchip_type);
  if (row != std::end(ChipRegTable)) m_row = row;
}

std::optional<uint32_t> ChipRegMap::operator[](int32_t reg_id) const {
  if (!m_row || reg_id < 0) return std::nullopt;
  if (reg_id <= RTC_WRITE_TRIG) {
    return m_row->rtc_base == kNoRtc ? kNoRtc : m_row->rtc_base + kRtcOffsets[reg_id];
  }
  for (const Ids& ids : m_row->efuse_ids) {
    if (reg_id < ids.first || reg_id > ids.last) continue;
    if (ids.offset != 0) return m_row->efuse_base + ids.offset + (reg_id - ids.first) * ids.step;
    return m_row->efuse_base + std::ranges::find(kUsualOffsets, reg_id, &UsualOffset::id)->offset;
  }
  return std::nullopt;
}

}  // namespace burnkit
