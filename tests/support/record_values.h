// Callers' records with another number in each member, and what a message makes of them.
#pragma once

#include <gtest/gtest.h>

#include <algorithm>
#include <cstring>
#include <functional>
#include <map>
#include <string>

#include "Utilities/Records/record_table.h"
#include "simulator/message.h"

// Calls the function with the path, the description and the place of each number. Of a union it
// sees the first member.
using NumberVisitor =
    std::function<void(const std::string& path, const records::Member& member, char* number)>;
inline void ForEachNumber(const records::Record& record, char* data, const std::string& path,
                          const NumberVisitor& visit) {
  for (const records::Member& member : record.members) {
    if (member.kind == records::Kind::kPointer || member.name.starts_with("reserved")) continue;
    std::size_t count = 1;
    for (const std::uint32_t extent : member.Extents()) count *= extent;
    for (std::size_t i = 0; i < count; ++i) {
      std::string indexes;
      std::size_t rest = i;
      for (int dimension = member.dimensions - 1; dimension >= 0; --dimension) {
        const std::size_t extent = member.extents[dimension];
        indexes = "[" + std::to_string(rest % extent) + "]" + indexes;
        rest /= extent;
      }
      const std::string name = path + std::string(member.name) + indexes;
      char* const place = data + member.offset + i * member.size;
      if (member.kind == records::Kind::kRecord) {
        ForEachNumber(*member.record, place, name + ".", visit);
      } else {
        visit(name, member, place);
      }
    }
    if (record.is_union) return;
  }
}

// Counts are as large as their arrays allow.
template <class Record>
void FillDistinct(Record* record, std::uint32_t first) {
  *record = {};
  std::uint32_t next = first;
  const auto fill = [&](const std::string&, const records::Member& member, char* number) {
    const std::uint32_t value = member.kind == records::Kind::kFlag ? next & 1 : next;
    next += 0x01010107;
    std::memcpy(number, &value, std::min<std::size_t>(member.size, sizeof value));
  };
  const records::Record& description = records::RecordOf(record);
  char* const data = reinterpret_cast<char*>(record);
  ForEachNumber(description, data, "", fill);
  for (const records::Member& member : description.members) {
    if (member.count == nullptr) continue;
    std::memcpy(data + member.count->offset, &member.extents[member.dimensions - 1],
                member.count->size);
  }
}

// The record's numbers in the members of the message's struct that have their names, from `path` on
// ("param.rx."). `bytes` grow for them.
template <class Record>
void WriteMembers(std::string* bytes, std::string_view struct_name, const std::string& path,
                  Record record) {
  const records::Record& layout = simulator::GetLayout(simulator::Processor::kModem, struct_name);
  bytes->resize(std::max<std::size_t>(bytes->size(), layout.size));
  ForEachNumber(records::RecordOf(&record), reinterpret_cast<char*>(&record), path,
                [&](const std::string& name, const records::Member& member, const char* number) {
                  const simulator::Place place = simulator::FindPlace(layout, name);
                  std::memcpy(bytes->data() + place.offset, number,
                              std::min<std::size_t>(place.size, member.size));
                });
}

template <class Record>
void ExpectMembers(std::string_view bytes, std::string_view struct_name, const std::string& path,
                   Record record) {
  const records::Record& layout = simulator::GetLayout(simulator::Processor::kModem, struct_name);
  ForEachNumber(records::RecordOf(&record), reinterpret_cast<char*>(&record), path,
                [&](const std::string& name, const records::Member& member, const char* number) {
                  const simulator::Place place = simulator::FindPlace(layout, name);
                  std::int64_t sent = simulator::ReadNumber(bytes, place);
                  std::int64_t wanted = 0;
                  std::memcpy(&wanted, number, member.size);
                  const std::size_t size = std::min<std::size_t>(place.size, member.size);
                  EXPECT_EQ(std::memcmp(&sent, &wanted, size), 0)
                      << struct_name << "." << name << ": " << sent << " for " << wanted;
                });
}

template <class Record>
std::string BytesOf(const Record& record) {
  return {reinterpret_cast<const char*>(&record), sizeof record};
}

// All numbers of a record by their paths, to compare records whatever lies between their members.
template <class Record>
std::map<std::string, std::int64_t> Numbers(Record record) {
  std::map<std::string, std::int64_t> numbers;
  ForEachNumber(records::RecordOf(&record), reinterpret_cast<char*>(&record), "",
                [&](const std::string& name, const records::Member& member, const char* number) {
                  std::memcpy(&numbers[name], number, member.size);
                });
  return numbers;
}
