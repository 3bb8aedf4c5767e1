// One request, and a series of answers with records of a size and a name.
#include <algorithm>
#include <set>
#include <string>
#include <utility>

#include "MessageDatabase/byte_stream.h"
#include "ModemVELK/Files/fat_request.h"
#include "ModemVELK/Files/target_fat.h"
#include "System/text.h"

namespace {

constexpr std::int32_t kNoMatch = 255;
constexpr std::size_t kLongestList = 64 << 20;  // in bytes. A target may go on without an end

// Names are sorted as the target spells them.
using Record = std::pair<std::u16string, std::int32_t>;

// False for a record that is cut or has no name. Zeros behind the last one are padding.
bool extract_and_append(std::string_view data, std::vector<Record>* records) {
  edb::ByteReader reader(data);
  while (data.find_first_not_of('\0', reader.position()) != std::string_view::npos) {
    const auto size = reader.Number<std::int32_t>();
    std::u16string name;
    while (const char16_t unit = reader.Number<std::uint16_t>()) name += unit;
    if (!reader.ok() || name.empty()) return false;
    records->emplace_back(std::move(name), size);
  }
  return true;
}

// Leaves no records when nothing matches.
VELK_RESULT Collect(Exchange& exchange, std::vector<Record>* records) {
  std::set<std::string> known;  // an answer may come twice
  std::size_t size = 0;
  for (exchange.Wait(Exactly(kFatTimeoutMs)); exchange == VELK_SUCCESS;
       exchange.WaitForNext(Exactly(kFatTimeoutMs))) {
    const Answer& answer = exchange.answer();
    const std::int32_t status = FatStatus(exchange);
    if (status == kNoMatch || (status == 0 && answer.payload().empty())) {
      records->clear();
      break;
    }
    if (status != 0) return JudgeFatStatus(exchange);
    size += answer.payload().size();
    if (size > kLongestList || (known.emplace(answer.payload()).second &&
                                !extract_and_append(answer.payload(), records))) {
      exchange.trace().Error().Print("%s(token=%d): find_result.get()->extract_and_append() fail!",
                                     exchange.function(), answer.confirm().token);
      return VELK_FAILED;
    }
    std::uint8_t is_last;
    answer.Get("last_frame", &is_last);
    if (is_last != 0) break;
  }
  return exchange;
}

}  // namespace

VELK_RESULT TargetFat::Find(std::string_view folder, std::string_view pattern, FAT_FIND_MODE mode,
                            std::vector<FoundFile>* found) {
  const FT_FAT_OP operation = mode == FAT_FIND_FILE             ? FT_FAT_OP_FIND_FILE
                              : mode == FAT_FIND_FILE_RECURSIVE ? FT_FAT_OP_FIND_FILE_RECURSIVE
                                                                : FT_FAT_OP_FIND_DIR_RECURSIVE;
  return Request(operation, found != nullptr, [&](Exchange& exchange) {
    std::vector<Record> records;
    if (const VELK_RESULT result = Collect(PutPaths(exchange, {folder, pattern}), &records)) {
      return result;
    }
    if (records.empty()) {
      const bool is_recursive = mode != FAT_FIND_FILE;
      exchange.trace().Warning().Print(
          "%s(token=%d): %ssearch \"%s\" %s \"%s\" directory, but no match item was found!",
          exchange.function(), exchange.answer().confirm().token,
          is_recursive ? "recursively " : "", std::string(pattern).c_str(),
          is_recursive ? "from" : "in", std::string(folder).c_str());
      return VELK_FAT_FILE_NOT_FOUND;
    }
    std::ranges::stable_sort(records, {}, &Record::first);
    found->clear();
    for (const auto& [name, size] : records) {
      found->push_back({sys::FromUtf16(name), size});
      exchange.trace().Info().Print(" extract_and_append(%s,%d)", found->back().name.c_str(), size);
    }
    return VELK_SUCCESS;
  });
}
