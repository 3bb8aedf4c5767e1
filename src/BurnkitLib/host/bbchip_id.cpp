#include "BurnkitLib/host/bbchip_id.h"

#include <algorithm>
#include <iterator>
#include <tuple>

#include "BurnkitLib/host/chip_types.h"
#include "BurnkitLib/host/trace.h"
#include "System/text.h"

namespace burnkit {
namespace {

// Where a chip shows its versions and its code.
struct IdentityRegisters {
  uint32_t hw_ver, sw_ver, hw_code;
};
constexpr IdentityRegisters kA{0x70026000, 0x70026004, 0x70026008};
constexpr IdentityRegisters kB{0xF8000004, 0xF8000008, 0xF8000000};
constexpr IdentityRegisters kC{0x08000008, 0x0800000C, 0x08000000};

struct ChipRow {
  uint8_t type;
  const char* name;
  uint16_t hw_code, hw_ver, sw_ver, hw_subcode;
  const IdentityRegisters& registers;
};

// A hardware code alone finds its first row; the later ones are other revisions and names of the
// chip.
constexpr ChipRow kChips[] = {
    {QX2610, "QX2610", 0x2610, 0xCA10, 0xCA01, 0x0000, kA},
    {QX2610, "QX2610", 0x2610, 0x8A00, 0x8A00, 0x0000, kA},
    {QX2630, "QX2630", 0x2630, 0xCA00, 0xE100, 0x8A00, kB},
    {QX2630, "QX2630", 0x2630, 0xCB00, 0xE201, 0x8A00, kB},
    {QX2640, "QX2640", 0x2630, 0xCB00, 0xE100, 0x8B00, kB},
    {QX2640, "QX2640", 0x2640, 0xCA00, 0xE100, 0x8B00, kB},
    {QX2660, "QX2660", 0x2660, 0xCA00, 0x0000, 0x8A00, kB},
    {QX2660, "QX2660", 0x2660, 0xCA01, 0x0001, 0x8A00, kB},
    {QX2660, "QX2660", 0x2660, 0xCB00, 0x0001, 0x8A00, kB},
    {QX2600, "QX2600", 0x2600, 0xCA00, 0x0000, 0x8A00, kB},
    {QX2600, "QX2600", 0x2600, 0xCA00, 0x0000, 0x8B00, kB},
    {QX2600, "QX2600", 0x2600, 0xCA00, 0x0000, 0x8C00, kB},
    {QX2600, "QX2600", 0x2600, 0xCA01, 0x0000, 0x8A00, kB},
    {QX2670, "QX2670", 0x2670, 0xCA00, 0x0000, 0x8A00, kC},
    {QX2670, "QX2670", 0x2670, 0xCA01, 0x0001, 0x8A00, kC},
    {QX3240, "QX3240", 0x3240, 0xCA00, 0x0000, 0x8A00, kC},
    {QX3240, "QX3240", 0x3240, 0xCB00, 0x0101, 0x8A00, kC},
    {QX3240, "QX3240", 0x3240, 0xCB01, 0x0202, 0x8A00, kC},
    {QX2680, "QX2680", 0x2680, 0xCA00, 0x0000, 0x8A00, kB},
    {QX2590, "QX2590", 0x2590, 0xCA00, 0x0000, 0x8A00, kB},
    {QX2590, "QX2590", 0x2590, 0xCA00, 0x0000, 0x8A00, kB},
    {QX2590, "QX2590", 0x2590, 0xCA01, 0x0000, 0x8D00, kB},
    {QX2690, "QX2690", 0x2690, 0xCA00, 0x0000, 0x8A00, kB},
    {QX2690, "QX2690", 0x2690, 0xCB00, 0x0001, 0x8A00, kB},
    {QX2990, "QX2990", 0x2990, 0xCA00, 0x0000, 0x8A00, kB},
    {QX3230, "QX3230", 0x3230, 0xCA00, 0x0000, 0x8A00, kB},
    {QX3230, "QX3230", 0x3230, 0xCA03, 0x0000, 0x8A00, kB},
    {QX3230, "QX3230", 0x3230, 0xCA04, 0x0000, 0x8A00, kB},
    {QX3230, "QX2050", 0x3230, 0xCA00, 0x0000, 0x8A00, kB},
    {QX2820, "QX2820", 0x2820, 0xCA00, 0x0000, 0x8A00, kB},
    {QX2030, "QX2030", 0x2030, 0xCA00, 0x0000, 0x8A00, kB},
    {QX2650, "QX2650", 0x2650, 0xCA00, 0x0000, 0x8A00, kB},
    {QX3000, "QX3000", 0x3000, 0x8A00, 0xCA00, 0x8A00, kB},
    {QX3390, "QX3390", 0x3390, 0xCA04, 0x0000, 0x8A00, kB},
    {QX3370, "QX3370", 0x3390, 0xCA04, 0x0000, 0x8A00, kB},
    {QX3190, "QX3190", 0x3190, 0xCA04, 0x0000, 0x8A00, kB},
    {QX3200, "QX3200", 0x3200, 0xCA04, 0x0000, 0x8A00, kB},
    {QX2660, "QX2620", 0x2660, 0xCA00, 0x0000, 0x8A00, kB},
    {QX2660, "QX2620", 0x2660, 0xCA01, 0x0001, 0x8A00, kB},
    {QX2660, "QX2620", 0x2660, 0xCB00, 0x0001, 0x8A00, kB},
    {QX3280, "QX3280", 0x3280, 0xCA00, 0x0000, 0x8A00, kB},
    {QX3280, "QX3280", 0x9300, 0xCB00, 0x0101, 0x8A00, kB},
    {QX2770, "QX2770", 0x2770, 0xCA00, 0x0000, 0x8A00, kB},
    {QX2780T, "QX2780T", 0x2770, 0xCA00, 0x0000, 0x8A00, kB},
    {QX2770M, "QX2770M", 0x9310, 0xCA00, 0x0000, 0x8A00, kB},
    {QX2780M, "QX2780M", 0x9310, 0xCA00, 0x0000, 0x8A00, kB},
    {QX2830, "QX2830", 0x2830, 0xCA00, 0x0000, 0x8A00, kB},
    {QX2840, "QX2840", 0x2840, 0xCA00, 0x0000, 0x8A00, kB},
    {QX2810, "QX2810", 0x2840, 0xCA00, 0x0000, 0x8A00, kB},
    {QX2810, "QX2790", 0x2840, 0xCA00, 0x0000, 0x8A00, kB},
    {QX3250, "QX3250", 0x3250, 0xCA00, 0x0000, 0x8A00, kB},
    {QX3250, "QX3250", 0x3250, 0xCB00, 0x0001, 0x8A00, kB},
    {QX2000, "QX2000", 0x2000, 0xCA00, 0x0000, 0x8A00, kB},
    {TORVAN, "TORVAN", 0x2010, 0xCA00, 0x0000, 0x8A00, kB},
    {QX2850, "QX2850", 0x2850, 0xCA00, 0x0000, 0x8A00, kB},
    {QX2850D, "QX2850D", 0x2850, 0xCA00, 0x0000, 0x8A00, kB},
    {QX3010, "QX3010", 0x3010, 0xCA00, 0x0000, 0x8A00, kB},
    {QX3010, "QX3010", 0x3010, 0xCB00, 0x0001, 0x8A00, kB},
    {QX2870, "QX2870", 0x2870, 0xCA00, 0x0000, 0x8A00, kB},
    {QX3260, "QX3260", 0x3260, 0xCA00, 0x0000, 0x8A00, kB},
    {QX3260, "QX3350", 0x3260, 0xCA00, 0x0000, 0x8A00, kB},
    {QX3260, "QX3320", 0x3260, 0xCA00, 0x0000, 0x8A00, kB},
    {QX2580, "QX2580", 0x2580, 0xCA00, 0x0000, 0x8A00, kB},
    {QX2890, "QX2890", 0x2890, 0xCA00, 0x0000, 0x8A00, kB},
    {QX2860, "QX2860", 0x2860, 0xCA00, 0x0000, 0x8A00, kB},
    {QX2800, "QX2800", 0x2800, 0xCA00, 0x0000, 0x8A00, kB},
    {QX2760, "QX2760", 0x2800, 0xCA00, 0x0000, 0x8A00, kB},
    {QX3430, "QX3430", 0x3430, 0xCA00, 0x0000, 0x8A00, kB},
    {QX2900, "QX2900", 0x2900, 0xCA00, 0x0000, 0x8A00, kB},
    {QX2930, "QX2930", 0x2930, 0xCA00, 0x0000, 0x8A00, kB},
    {QX2930, "QX3290", 0x2930, 0xCA00, 0x0000, 0x8A00, kB},
    {QX2930, "QX3420", 0x2930, 0xCA00, 0x0000, 0x8A00, kB},
    {QX2930, "QX3330", 0x2930, 0xCA00, 0x0000, 0x8A00, kB},
    {QX3360, "QX3360", 0x3360, 0xCA00, 0x0000, 0x8A00, kB},
    {QX2880, "QX2880", 0x2880, 0xCA00, 0x0000, 0x8A00, kB},
    {QX2880, "QX2060", 0x2880, 0xCA00, 0x0000, 0x8A00, kB},
    {QX2880, "QX2750", 0x2750, 0xCA00, 0x0000, 0x8A00, kB},
    {QX2950, "QX2950", 0x2950, 0xCA00, 0x0000, 0x8A00, kB},
    {QX3270, "QX3270", 0x3270, 0xCA00, 0x0000, 0x8A00, kB},
    {QX2920, "QX2920", 0x2920, 0xCA00, 0x0000, 0x8A00, kB},
    {QX2970, "QX2970", 0x2970, 0xCA00, 0x0000, 0x8A00, kB},
    {QX3110, "QX3110", 0x3110, 0xCA00, 0x0000, 0x8A00, kB},
    {QX3340, "QX3340", 0x3340, 0xCA00, 0x0000, 0x8A00, kB},
    {QX3340, "QX3220", 0x3340, 0xCA00, 0x0000, 0x8A00, kB},
    {QX3070, "QX3070", 0x3070, 0xCA00, 0x0000, 0x8A00, kB},
    {QX2020, "QX2020", 0x2020, 0xCA00, 0x0000, 0x8A00, kB},
    {QX3050, "QX3050", 0x3050, 0xCA00, 0x0000, 0x8A00, kB},
    {QX3130, "QX3130", 0x3130, 0xCA00, 0x0000, 0x8A00, kB},
    {QX3030, "QX3030", 0x3030, 0xCA00, 0x0000, 0x8A00, kB},
    {QX3160, "QX3160", 0x3160, 0xCA00, 0x0000, 0x8A00, kB},
    {QX3100, "QX3100", 0x3100, 0xCA00, 0x0000, 0x8A00, kB},
    {QX3140, "QX3140", 0x3140, 0xCA00, 0x0000, 0x8A00, kB},
    {QX3060, "QX3060", 0x3060, 0xCA00, 0x0000, 0x8A00, kB},
    {QX2980, "QX2980", 0x2980, 0xCA00, 0x0000, 0x8A00, kB},
    {QX3170, "QX3170", 0x3170, 0xCA00, 0x0000, 0x8A00, kB},
    {QX3150, "QX3150", 0x3150, 0xCA00, 0x0000, 0x8A00, kB},
    {QX3120, "QX3120", 0x3120, 0xCA00, 0x0000, 0x8A00, kB},
    {QX3040, "QX3040", 0x3040, 0xCA00, 0x0000, 0x8A00, kB},
    {QX3090, "QX3090", 0x3090, 0xCA00, 0x0000, 0x8A00, kB},
    {QX3180, "QX3180", 0x3180, 0xCA00, 0x0000, 0x8A00, kB},
    {QX3440, "QX3440", 0x3440, 0xCA00, 0x0000, 0x8A00, kB},
    {QX3310, "QX3310", 0x3310, 0xCA00, 0x0000, 0x8A00, kB},
    {QX3300, "QX3300", 0x3300, 0xCA00, 0x0000, 0x8A00, kB},
    {QX3080, "QX3080", 0x3080, 0xCA00, 0x0000, 0x8A00, kB},
    {QX2960, "QX2960", 0x2960, 0xCA00, 0x0000, 0x8A00, kB},
};

// Chips that can only be named, and one that ChipTypeToString spells in its own way.
constexpr struct {
  uint8_t type;
  const char* name;
} kOtherNames[] = {
    {QX2300, "QX2300"},       {QX2300B, "QX2300B"},     {QX2320, "QX2320"},
    {QX2320B, "QX2320B"},     {QX2330, "QX2330"},       {QX2310, "QX2310"},
    {QX2380, "QX2380"},       {QX2370, "QX2370"},       {QX2390, "QX2390"},
    {QX2360, "QX2360"},       {QX2360M, "QX2360M"},     {QX2400, "QX2400"},
    {QX2350, "QX2350"},       {QX2530T, "QX2530T"},     {QX2340, "QX2340"},
    {QX2370D, "QX2370D"},     {QX2360D, "QX2360D"},     {QX2340P, "QX2340P"},
    {QX2430, "QX2430"},       {QX2410, "QX2410"},       {QX2410B, "QX2410B"},
    {QY2570_MD, "QY2570_MD"}, {QY2570_AP, "QY2570_AP"}, {QX2530A, "QX2530A"},
    {QX2570_MD, "QX2570_MD"}, {QX2570_AP, "QX2570_AP"}, {QX2440, "QX2440"},
    {QX2460T, "QX2460T"},     {QX2480T, "QX2480T"},     {QX2530B, "QX2530B"},
    {QX2480, "QX2480"},       {QX2480D, "QX2480D"},     {QX2420, "QX2420"},
    {QX2540A, "QX2540A"},     {QX2550, "QX2550"},       {QX2460, "QX2460"},
    {QX2490, "QX2490"},       {QX3400, "QX3400"},       {QX3410, "QX3410"},
    {QX3380, "QX3380"},       {QX3210, "QX3210"},       {QX2040, "QX2040"},
    {TORVAN, "TORVEN"},       {QX2940, "QX2940"},       {QX2070, "QX2070"},
};

BBChipID ToRecord(const ChipRow& row) {
  BBChipID chip;
  chip.m_bbchip_type = row.type;
  chip.m_bbchip_name = row.name;
  chip.DigitalDie = {row.hw_ver, row.sw_ver,           row.hw_code,          row.hw_subcode,
                     0,          row.registers.hw_ver, row.registers.sw_ver, row.registers.hw_code};
  return chip;
}

template <class Fits>
const ChipRow* FindRow(Fits fits) {
  const ChipRow* const row = std::find_if(std::begin(kChips), std::end(kChips), fits);
  return row == std::end(kChips) ? nullptr : row;
}

template <class Fits>
BBChipID FindChip(Fits fits) {
  const ChipRow* const row = FindRow(fits);
  return row ? ToRecord(*row) : BBChipID{};
}

template <class Value, class Column>
std::vector<Value> ListRuns(Column ChipRow::*column) {
  std::vector<Value> list;
  for (size_t i = 0; i < std::size(kChips); ++i) {
    if (i == 0 || kChips[i].type != kChips[i - 1].type) list.push_back(kChips[i].*column);
  }
  return list;
}

}  // namespace

namespace BBChipIDMap {

bool GetRow(size_t index, BBChipID* chip) {
  if (index >= std::size(kChips)) return false;
  *chip = ToRecord(kChips[index]);
  return true;
}

BBChipID Find(uint16_t hw_code) {
  const BBChipID chip = FindChip([&](const ChipRow& row) { return row.hw_code == hw_code; });
  VelkTrace(TraceKind::kDebug)
      .Print(chip.IsKnown() ? "Find bbchip (0x%x)" : "bbchip not found (0x%x)", hw_code);
  return chip;
}

BBChipID Find(uint16_t hw_code, uint16_t hw_subcode) {
  return FindChip(
      [&](const ChipRow& row) { return row.hw_code == hw_code && row.hw_subcode == hw_subcode; });
}

BBChipID Find(uint16_t hw_code, uint16_t hw_subcode, uint16_t sw_ver) {
  return FindChip([&](const ChipRow& row) {
    return row.hw_code == hw_code && row.hw_subcode == hw_subcode && row.sw_ver == sw_ver;
  });
}

BBChipID FindByName(std::string_view name) {
  return FindChip([&](const ChipRow& row) { return sys::EqualsIgnoringCase(row.name, name); });
}

BBChipID FindByType(uint32_t bbchip_type) {
  return FindChip([&](const ChipRow& row) { return row.type == bbchip_type; });
}

// The rows have no DSP versions. An agent gives 0, or the hardware sub-code in place of one.
BBChipID FindByDSPVersion(const BBChipID& chip) {
  const auto& die = chip.DigitalDie;
  return FindChip([&](const ChipRow& row) {
    return row.type == chip.m_bbchip_type && row.hw_code == die.hw_code &&
           row.hw_ver == die.hw_ver && (die.dsp_ver == 0 || die.dsp_ver == row.hw_subcode);
  });
}

}  // namespace BBChipIDMap

bool BBChipID::operator==(const BBChipID& other) const {
  const auto numbers = [](const BBChipID& chip) {
    const auto& digital = chip.DigitalDie;
    const auto& analog = chip.AnalogDie;
    return std::tie(chip.m_bbchip_type, digital.hw_ver, digital.sw_ver, digital.hw_code,
                    digital.dsp_ver, digital.reg_hw_ver, digital.reg_sw_ver, digital.reg_hw_code,
                    analog.hw_ver, analog.hw_code, analog.reg_hw_ver, analog.reg_hw_code);
  };
  return numbers(*this) == numbers(other) &&
         sys::EqualsIgnoringCase(m_bbchip_name, other.m_bbchip_name);
}

STATUS_E BBChipID::CompareHWVersion(const BBChipID& other) const {
  const auto& own = DigitalDie;
  const auto& its = other.DigitalDie;
  const bool same_revision = own.hw_ver >> 8 == its.hw_ver >> 8 && own.sw_ver != 0 &&
                             its.sw_ver != 0 && own.sw_ver == its.sw_ver;
  const bool same_dies =
      own.hw_ver == its.hw_ver && own.dsp_ver == its.dsp_ver &&
      (AnalogDie.reg_hw_ver == 0 || AnalogDie.hw_ver == other.AnalogDie.hw_ver) &&
      (AnalogDie.reg_hw_code == 0 || AnalogDie.hw_code == other.AnalogDie.hw_code);
  // Without a software version to read, equal dies are enough.
  const bool fits =
      own.hw_code == its.hw_code && (same_revision || (own.reg_sw_ver == 0 && same_dies));
  return fits ? S_DONE : S_BROM_BBCHIP_HW_VER_INCORRECT;
}

STATUS_E BBChipID::CompareBBChipHWID(const char* bbchip_name) const {
  if (!bbchip_name) {
    FuncTrace(TraceKind::kWarning).Print("bbchip_name is NULL, skip H/W version check.");
    return S_SKIP_BBCHIP_HW_VER_CHECK;
  }
  const BBChipID named = BBChipIDMap::FindByName(bbchip_name);
  if (named.IsKnown()) return CompareHWVersion(named);
  FuncTrace(TraceKind::kError).Print("unknown bbchip_name(\"%s\")!", bbchip_name);
  return S_UNKNOWN_TARGET_BBCHIP;
}

std::vector<uint32_t> ListBBChipTypes() { return ListRuns<uint32_t>(&ChipRow::type); }

std::vector<std::string_view> ListBBChipNames() {
  return ListRuns<std::string_view>(&ChipRow::name);
}

uint32_t GetBaseBBChipType(uint32_t bbchip_type) {
  return bbchip_type >= QX3190 && bbchip_type <= QX3370 ? uint32_t{QX3390} : bbchip_type;
}

bool IsTakenForSameChip(uint32_t layout_type, uint32_t found_type) {
  // Found as the second.
  constexpr uint32_t kAlike[][2] = {{QX2810, QX2840}, {QX2850D, QX2850}, {QX2760, QX2800}};
  const auto found_as = [&](uint32_t type) {
    for (const auto& [own, other] : kAlike) {
      if (type == own) return other;
    }
    return GetBaseBBChipType(type);
  };
  return found_as(layout_type) == found_as(found_type);
}

}  // namespace burnkit

const char* BBChipTypeToName(uint32_t bbchip_type) {
  if (bbchip_type == AUTO_DETECT_BBCHIP) return "AUTO_DETECT_BBCHIP";
  return burnkit::BBChipIDMap::FindByType(bbchip_type).m_bbchip_name;
}

uint32_t BBChipTypeFromBBChipName(const char* name) {
  return burnkit::BBChipIDMap::FindByName(name ? name : "").m_bbchip_type;
}

const char* ChipTypeToString(uint32_t bbchip_type) {
  for (const auto& [type, name] : burnkit::kOtherNames) {
    if (type == bbchip_type) return name;
  }
  const burnkit::BBChipID chip = burnkit::BBChipIDMap::FindByType(bbchip_type);
  return chip.IsKnown() ? chip.m_bbchip_name : "unknown chip type";
}
