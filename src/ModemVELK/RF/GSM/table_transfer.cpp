#include "ModemVELK/RF/GSM/table_transfer.h"

#include <algorithm>

#include "ModemVELK/RF/GSM/gsm.h"
#include "System/text.h"

namespace {

// By their numbers, and without what their names begin with.
struct Status {
  const char* name;
  bool is_good = false;
};
constexpr Status kWriteStatuses[] = {
    {"CNF_STATUS_INVALID"},
    {"CNF_STATUS_OK", true},
    {"TYPE2_OFFSET_ERROR"},
    {"TYPE3_OFFSET_ERROR"},
    {"TYPE4_OFFSET_ERROR"},
    {"EXCESS_REQ_PDU_LENGTH"},
    {"CNF_CHECK_OFFSET_PASS", true},
    {"BITMAP_COUNT_MISMATCH"},
    {"NULL_PEER_BUF"},
    {"RECORD_SET_FAIL"},
};
constexpr Status kReadStatuses[] = {
    {"CNF_STATUS_INVALID"}, {"CNF_STATUS_OK", true}, {"BITMAP_COUNT_MISMATCH"},
    {"OFFSET_MISMATCH"},    {"NULL_PEER_BUF"},       {"PEER_BUF_SIZE_OVERFLOW"},
};
// Of a single table. The others are no errors.
constexpr const char* kTableErrors[] = {"INVALID", nullptr, "BAND_NOT_SUPPORT"};

// What the answer to a write, or to a read, says of the tables.
struct Report {
  const Exchange& exchange;
  const TableSet& set;
  bool is_write;

  std::string Path(const char* name, const char* suffix) const {
    return sys::Format("param.%s.%s%s", is_write ? set.write : set.read, name, suffix);
  }

  bool HasGoodStatus() const {
    const std::span<const Status> statuses =
        is_write ? std::span<const Status>(kWriteStatuses) : kReadStatuses;
    const std::string member =
        sys::Format("%s_%sdata_cnf_status", is_write ? "set" : "get", set.lower);
    std::uint32_t status;
    if (!exchange.answer().Get(Path(member.c_str(), ""), &status)) return false;
    if (status >= statuses.size()) {
      const std::size_t least =
          status >= std::size(kWriteStatuses) ? std::size(kWriteStatuses) : statuses.size();
      exchange.trace().Error().Print("%s: >= %zu", member.c_str(), least);
      return false;
    }
    exchange.trace().Info().Print("%s: \"RF_TEST_%s_%s_DATA_%s\"", member.c_str(),
                                  is_write ? "SET" : "GET", set.upper, statuses[status].name);
    return statuses[status].is_good;
  }

  // False when the answer lacks one.
  bool TraceResults(const TableType& type, const TablesHeader& header) const {
    const std::size_t room = type.Count(UINT16_MAX);
    const bool by_bitmap = room == 1 || (type.has_results_by_bitmap && !is_write);
    for (std::size_t i = 0; i < room; ++i) {
      if (by_bitmap ? !type.Has(header.bitmap, i) : i >= header.count) continue;
      const std::string suffix = room == 1 ? "_result" : sys::Format("_result[%zu]", i);
      std::uint32_t result;
      if (!exchange.answer().Get(Path(type.name, suffix.c_str()), &result)) return false;
      if (result >= std::size(kTableErrors) || kTableErrors[result] == nullptr) continue;
      exchange.trace().Error().Print("result: \"RF_TEST_%s_%s_RUNTIME_DATA_STATUS_%s\"",
                                     is_write ? "SET" : "GET", set.upper, kTableErrors[result]);
    }
    return true;
  }
};

}  // namespace

bool TableType::Has(std::uint16_t bitmap, std::size_t table) const {
  return (bits.size() == 1 ? bitmap : bitmap & bits[table]) != 0;
}

std::uint16_t TableType::Count(std::uint16_t bitmap) const {
  std::uint16_t count = 0;
  for (std::size_t i = 0; i < bits.size(); ++i) count += Has(bitmap, i);
  return count;
}

std::uint16_t TableType::BitmapOf(std::span<const std::uint8_t> flags) const {
  std::uint16_t bitmap = 0;
  for (std::size_t i = 0; i < bits.size(); ++i) bitmap |= flags[i] != 0 ? bits[i] : 0;
  return bitmap;
}

void TableType::SetFlags(std::uint16_t bitmap, std::span<std::uint8_t> flags) const {
  for (std::size_t i = 0; i < bits.size(); ++i) flags[i] = Has(bitmap, i);
}

void PutTablesHeader(Exchange& exchange, RequestData& data, const TableSet& set,
                     const TableType& type, std::uint16_t bitmap) {
  const std::string path = sys::Format("param.%s.%s.", set.write, type.name_in_write);
  data.Fail(exchange.Put(path + "count", type.Count(bitmap))
                .Put(path + "offset", data.size())
                .Put(path + "bitmap", bitmap));
}

VELK_RESULT ExpectTablesWritten(const Exchange& exchange, const TableSet& set) {
  const Report report{exchange, set, true};
  bool ok = report.HasGoodStatus();
  int number = 0;
  for (const TableType& type : set.types) {
    const std::string name = sys::Format("type%d_result", ++number);
    TablesHeader header;
    ok &= exchange.answer().Get(report.Path(name.c_str(), ".count"), &header.count) &&
          exchange.answer().Get(report.Path(name.c_str(), ".bitmap"), &header.bitmap) &&
          report.TraceResults(type, header);
  }
  return GsmVerdict(exchange, ok);
}

VELK_RESULT AskForTables(Exchange& exchange, const TableSet& set,
                         std::span<const std::uint16_t> bitmaps) {
  for (std::size_t i = 0; i < set.types.size(); ++i) {
    const std::string path = sys::Format("param.%s.%s_", set.read, set.types[i].name);
    exchange.Put(path + "count", set.types[i].Count(bitmaps[i])).Put(path + "bitmap", bitmaps[i]);
  }
  return exchange;
}

VELK_RESULT ExpectTablesRead(const Exchange& exchange, const TableSet& set) {
  return GsmVerdict(exchange, Report{exchange, set, false}.HasGoodStatus());
}

TablesHeader GetTablesHeader(const Exchange& exchange, AnswerData& data, const TableSet& set,
                             const TableType& type) {
  const Report report{exchange, set, false};
  const Answer& answer = exchange.answer();
  TablesHeader header;
  if (answer.Get(report.Path(type.name, "_data.count"), &header.count) &&
      answer.Get(report.Path(type.name, "_data.offset"), &header.offset) &&
      answer.Get(report.Path(type.name, "_data.bitmap"), &header.bitmap) &&
      report.TraceResults(type, header)) {
    return header;
  }
  data.Fail(GsmVerdict(exchange, false));
  return {};
}
