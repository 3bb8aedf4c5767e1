// Callers' records for the messages of rf_messages.h. Some widths and extents differ, as they may
// between a record and the database of a target.
#pragma once

#include <cstddef>
#include <cstdint>

#include "Utilities/DataLibraryWrapper/velk_db_parser.h"
#include "Utilities/Records/record_table.h"
#include "support/target_database.h"

struct RssiPath {
  bool on;
  std::uint8_t key[4];
};

struct RssiCmd {
  std::uint16_t band;
  std::uint32_t num_freq;
  std::uint16_t dl_freq[4];  // as many as num_freq says
  std::int16_t gain[2][2];
  RssiPath path[2];
  std::uint32_t reserved;
  void* user;
};

struct RssiResult {
  std::uint8_t num_freq;
  std::int16_t rssi[3];
};

struct RssiStep {
  union {
    std::uint32_t power;
    std::int16_t gain[2];
  } value;
  std::uint32_t mode;
};

namespace records {

inline constexpr Member kRssiPath[] = {
    {"on", offsetof(RssiPath, on), 1, Kind::kFlag, 0, {}, nullptr, nullptr},
    {"key", offsetof(RssiPath, key), 1, Kind::kUnsigned, 1, {4}, nullptr, nullptr},
};
inline constexpr Record kPath{"RssiPath", sizeof(RssiPath), false, kRssiPath};

inline constexpr Member kRssiCmd[7] = {
    {"band", offsetof(RssiCmd, band), 2, Kind::kUnsigned, 0, {}, nullptr, nullptr},
    {"num_freq", offsetof(RssiCmd, num_freq), 4, Kind::kUnsigned, 0, {}, nullptr, nullptr},
    {"dl_freq", offsetof(RssiCmd, dl_freq), 2, Kind::kUnsigned, 1, {4}, nullptr, &kRssiCmd[1]},
    {"gain", offsetof(RssiCmd, gain), 2, Kind::kSigned, 2, {2, 2}, nullptr, nullptr},
    {"path", offsetof(RssiCmd, path), sizeof(RssiPath), Kind::kRecord, 1, {2}, &kPath, nullptr},
    {"reserved", offsetof(RssiCmd, reserved), 4, Kind::kUnsigned, 0, {}, nullptr, nullptr, kUnused},
    {"user", offsetof(RssiCmd, user), 8, Kind::kPointer, 0, {}, nullptr, nullptr},
};
inline constexpr Record kCmd{"RssiCmd", sizeof(RssiCmd), false, kRssiCmd};

inline constexpr Member kRssiResult[2] = {
    {"num_freq", offsetof(RssiResult, num_freq), 1, Kind::kUnsigned, 0, {}, nullptr, nullptr},
    {"rssi", offsetof(RssiResult, rssi), 2, Kind::kSigned, 1, {3}, nullptr, &kRssiResult[0]},
};
inline constexpr Record kResult{"RssiResult", sizeof(RssiResult), false, kRssiResult};

inline constexpr Member kStepValue[] = {{"power", 0, 4, Kind::kUnsigned},
                                        {"gain", 0, 2, Kind::kSigned, 1, {2}}};
inline constexpr Record kValue{"RssiStep_value", 4, true, kStepValue};
inline constexpr Member kRssiStep[] = {
    {"value", 0, 4, Kind::kRecord, 0, {}, &kValue},
    {.name = "mode", .offset = 4, .size = 4, .marks = kLowBytes},
};
inline constexpr Record kStep{"RssiStep", sizeof(RssiStep), false, kRssiStep};

template <>
inline const Record& RecordOf(const RssiStep*) {
  return kStep;
}
template <>
inline const Record& RecordOf(const RssiCmd*) {
  return kCmd;
}
template <>
inline const Record& RecordOf(const RssiResult*) {
  return kResult;
}

}  // namespace records

inline CVelkDbParser::Pointer LoadRfMessages() { return CVelkDbParser::LoadFromFile(kRfDatabase); }
