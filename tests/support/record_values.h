// Callers' records, number by number.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <string>

#include "Utilities/Records/record_table.h"

// For the name of a union the arm that counts, where it isn't the first.
using UnionArms = std::map<std::string, std::string, std::less<>>;

struct RecordNumber {
  std::string path;  // "rx[2].level"
  const records::Member& member;
  char* data;
};
void ForEachNumber(const records::Record& record, char* data, const UnionArms& arms,
                   const std::function<void(const RecordNumber&)>& visit);

// Another number in each member. Counts are as large as their arrays allow.
void FillDistinct(const records::Record& record, char* data, std::uint32_t first,
                  const UnionArms& arms = {});
template <class Record>
void FillDistinct(Record* record, std::uint32_t first, const UnionArms& arms = {}) {
  FillDistinct(records::RecordOf(record), reinterpret_cast<char*>(record), first, arms);
}

// All numbers of a record by their paths, to compare records whatever lies between their members.
using NumbersByPath = std::map<std::string, std::int64_t>;
NumbersByPath Numbers(const records::Record& record, const char* data, const UnionArms& arms = {});
template <class Record>
NumbersByPath Numbers(const Record& record, const UnionArms& arms = {}) {
  return Numbers(records::RecordOf(&record), reinterpret_cast<const char*>(&record), arms);
}

template <class Record>
std::string BytesOf(const Record& record) {
  return {reinterpret_cast<const char*>(&record), sizeof record};
}
