// A sweep over the codecs of NVRAM records, against the databases of calibration_structs.h. Each
// member gets another number, is looked for at its path in the raw record, and comes back.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "support/record_values.h"
#include "velk/types.h"

enum class Layout { kLate = 1, kEarly, kQx2740, kQx2720 };
std::string CalibrationDatabase(Layout layout);

// What a codec does beside moving the members.
enum CodecTraits {
  kRefusesShortCompose = 1,
  kRefusesLongDecompose = 2,
  kRefusesShortDecompose = 4,
  kKeepsBuffer = 8,
  kKeepsRecord = 16,
  kKeepsRefusedRecord = 32,
  kChecksLength = kRefusesShortCompose | kRefusesLongDecompose,
};

struct CodecRow {
  std::string struct_name;
  int traits = 0;
  // Regular expressions and their replacements, which turn the path of a caller's member into that
  // in the struct, one after the other. An empty path stands for a member that isn't stored.
  std::vector<std::pair<std::string, std::string>> paths = {};
};

struct SweptCodec {
  const records::Record& record;
  std::function<VELK_RESULT(const char* record, char* buf, int len)> compose;
  std::function<VELK_RESULT(char* record, const char* buf, int len)> decompose;
  std::function<void(char* record)> adjust;
};
void SweepCodec(const std::string& database, const CodecRow& row, const SweptCodec& codec);

// `adjust` mends what can't be any number. The database must be loaded for handle 0.
template <class Record>
void SweepCodec(Layout layout, const CodecRow& row,
                VELK_RESULT (*compose)(int, const Record*, char*, int),
                VELK_RESULT (*decompose)(int, Record*, const char*, int),
                std::type_identity_t<void (*)(Record&)> adjust = nullptr) {
  SweepCodec(CalibrationDatabase(layout), row,
             {records::RecordOf(static_cast<const Record*>(nullptr)),
              [=](const char* record, char* buf, int len) {
                return compose(0, reinterpret_cast<const Record*>(record), buf, len);
              },
              [=](char* record, const char* buf, int len) {
                return decompose(0, reinterpret_cast<Record*>(record), buf, len);
              },
              [=](char* record) {
                if (adjust != nullptr) adjust(*reinterpret_cast<Record*>(record));
              }});
}

#define BOTH_WAYS(prefix, name) prefix##Compose_##name##_r, prefix##Decompose_##name##_r

// The ramp tables keep their AFC offset in the last middle level, whose own number is lost.
template <class Table>
void WithSharedLevel(Table& table) {
  std::end(table.arfcn_weight)[-1].mid_level = table.tx_afc_offset;
}
inline CodecRow RampRow(int last_weight) {
  return {"l1cal_rampTable_T",
          kChecksLength,
          {{"tx_afc_offset", "arfcn_weight[" + std::to_string(last_weight) + "].mid_level"},
           {"^", "rampData."}}};
}

inline CodecRow CoefficientRow(const std::string& root, int traits = 0) {
  return {"l1cal_rfspecialcoef_T", traits, {{"^", "RFSpecialCoef." + root + "."}}};
}
