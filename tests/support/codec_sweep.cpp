#include "support/codec_sweep.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstring>
#include <regex>

#include "Utilities/DataLibraryWrapper/velk_db_parser.h"
#include "Utilities/Records/member_copy.h"

namespace {

constexpr char kOld = '\xAA';  // what buffers and records hold before a call

void ExpectRefusals(const CodecRow& row, const SweptCodec& codec, const std::vector<char>& record,
                    std::vector<char> raw) {
  const int size = static_cast<int>(raw.size());
  const auto has = [&](int trait) { return (row.traits & trait) != 0; };
  std::vector<char> buf(size, kOld), read(record.size(), kOld);
  EXPECT_EQ(codec.compose(nullptr, buf.data(), size), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(codec.compose(record.data(), buf.data(), 0), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(codec.decompose(read.data(), nullptr, size), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(read[0], kOld);
  if (has(kRefusesShortCompose)) {
    EXPECT_EQ(codec.compose(record.data(), buf.data(), size - 1), VELK_BUFFER_SIZE_MISMATCH);
    EXPECT_EQ(std::ranges::count(buf, kOld), size);
  } else {
    std::vector<char> one_byte(1);
    EXPECT_EQ(codec.compose(record.data(), one_byte.data(), 1), VELK_INTERNAL_DB_ERROR);
  }

  const auto expect_record_after = [&](VELK_RESULT result) {
    const bool is_kept =
        has(kKeepsRecord) || (result == VELK_BUFFER_SIZE_MISMATCH && has(kKeepsRefusedRecord));
    EXPECT_GE(std::ranges::count(read, is_kept ? kOld : 0), std::ssize(read) - 1);
  };
  codec.adjust(read.data());
  const bool is_adjusted = std::ranges::count(read, kOld) != std::ssize(read);
  const std::vector<char> one_byte(1);
  const VELK_RESULT cut = codec.decompose(read.data(), one_byte.data(), 1);
  EXPECT_EQ(cut, has(kRefusesShortDecompose) ? VELK_BUFFER_SIZE_MISMATCH : VELK_INTERNAL_DB_ERROR);
  if (!is_adjusted) expect_record_after(cut);
  raw.push_back(0);
  EXPECT_EQ(codec.decompose(read.data(), raw.data(), size + 1),
            has(kRefusesLongDecompose) ? VELK_BUFFER_SIZE_MISMATCH : VELK_SUCCESS);
}

}  // namespace

std::string CalibrationDatabase(Layout layout) {
  return TARGET_DATABASE_FOLDER "/calibration_" + std::to_string(static_cast<int>(layout)) + ".xml";
}

void SweepCodec(const std::string& database_file, const CodecRow& row, const SweptCodec& codec) {
  SCOPED_TRACE(codec.record.name);
  const CVelkDbParser::Pointer database = CVelkDbParser::LoadFromFile(database_file);
  const int size = SizeOfStruct(*database, row.struct_name);
  ASSERT_GT(size, 0);
  std::vector<char> record(codec.record.size), read(codec.record.size), raw(size, kOld);
  FillDistinct(codec.record, record.data(), 0x81);
  codec.adjust(record.data());
  codec.adjust(read.data());
  ASSERT_EQ(codec.compose(record.data(), raw.data(), size), VELK_SUCCESS);
  ASSERT_EQ(codec.decompose(read.data(), raw.data(), size), VELK_SUCCESS);

  std::vector<std::pair<std::regex, std::string>> paths(row.paths.begin(), row.paths.end());
  std::vector<char> wanted(size, (row.traits & kKeepsBuffer) != 0 ? kOld : 0);
  ForEachNumber(codec.record, record.data(), {}, [&](const RecordNumber& number) {
    std::string path = number.path;
    for (const auto& [from, to] : paths) {
      if (!path.empty()) path = std::regex_replace(path, from, to);
    }
    std::int64_t value = 0, came_back = 0;
    if (!path.empty()) std::memcpy(&value, number.data, number.member.size);
    std::memcpy(&came_back, read.data() + (number.data - record.data()), number.member.size);
    EXPECT_EQ(came_back, value) << number.path;
    if (path.empty()) return;
    int offset;
    const DlMember* const member = database->GetMemberDefByPath(row.struct_name, path, &offset);
    ASSERT_NE(member, nullptr) << path;
    const int unused_bits = 64 - 8 * number.member.size;
    if (number.member.kind == records::Kind::kSigned) value = value << unused_bits >> unused_bits;
    std::memcpy(wanted.data() + offset, &value, member->element_size);
  });
  EXPECT_EQ(std::ranges::mismatch(raw, wanted).in1 - raw.begin(), size) << "the first wrong byte";
  ExpectRefusals(row, codec, record, raw);
}
