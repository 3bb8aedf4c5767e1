// The queries that both processors answer from their NVRAM databases, tried in the same way.
#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdint>
#include <string>

#include "support/nvram_database.h"
#include "support/recorded_trace.h"

struct NvramQueries {
  VELK_RESULT (*Init)(int, const char*, uintptr_t*);
  VELK_RESULT (*QueryIsLIDExist)(int, const char*);
  VELK_RESULT (*GetRecNum)(int, const char*, int*);
  VELK_RESULT (*GetRecLen)(int, const char*, int*);
  VELK_RESULT (*GetLIDVersion)(int, const char*, uint16_t*);
  VELK_RESULT (*GetAllLIDNameLength)(int, int*);
  VELK_RESULT (*GetAllLIDName)(int, char*, int, int*);
  VELK_RESULT (*GetRecStructNameLength)(int, const char*, int*);
  VELK_RESULT (*GetRecStructName)(int, const char*, char*, int);
  VELK_RESULT (*GetAllRecFieldNameLength)(int, const char*, int*);
  VELK_RESULT (*CheckFieldNameExist)(int, const char*, const char*, bool*);
  VELK_RESULT (*SetRecFieldValue)(int, const char*, const char*, char*, int, const void*, int);
  VELK_RESULT (*GetRecFieldValue)(int, const char*, const char*, const char*, int, void*, int);
  VELK_RESULT (*SetRecFieldBitValue)(int, const char*, const char*, const char*, char*, int, int);
  VELK_RESULT(*GetRecFieldBitValue)
  (int, const char*, const char*, const char*, const char*, int, int*);

  // Where the processors differ.
  const char* last_name_in_short_list;
  VELK_RESULT struct_name_length_of_bytes;
  VELK_RESULT version_without_database;

  // Handle 0 is occupied.
  void TryAll() const {
    const ScratchFolder folder;
    EXPECT_EQ(Init(0, (folder / "none").c_str(), nullptr), VELK_FILE_ERROR);
    TryWithoutDatabase();
    const std::string path = ChangedNvramDatabase(
        folder, {{"<NVRAM_LIDs>", R"(<NVRAM_LIDs><NVRAM_LID name="BROKEN" id="9" version="4"
                                      record_count="1" type_name="none" is_struct="true"/>)"},
                 {R"(type="char"/>)", R"(type="char"><Bits name="long" byte_offset="5"
                                          bit_offset="6" bit_count="4"/></Field>)"}});
    ASSERT_EQ(Init(0, path.c_str(), nullptr), VELK_SUCCESS);
    TryDirectory();
    TryLists();
    TryFields();
    TryBits();
    EXPECT_EQ(Init(0, folder.Write("bad", "no database").c_str(), nullptr), VELK_FAILED);
    TryWithoutDatabase();
  }

 private:
  void TryWithoutDatabase() const {
    uint16_t version;
    EXPECT_EQ(GetRecLen(0, nullptr, nullptr), VELK_NVRAM_DB_NOT_LOADED);
    EXPECT_EQ(GetRecLen(31, nullptr, nullptr), VELK_NVRAM_DB_NOT_LOADED);
    EXPECT_EQ(GetRecLen(32, nullptr, nullptr), VELK_INVALID_HANDLE);
    EXPECT_EQ(GetLIDVersion(0, kAudioLid, &version), version_without_database);
  }

  void TryDirectory() const {
    constexpr int kNone = -1;
    const struct {
      const char* lid;
      VELK_RESULT exists;
      int count, length, version, name_length, fields_length;
    } kCases[] = {
        {kAudioLid, VELK_SUCCESS, 2, 32, 3, 13, 54},
        {kWideLid, VELK_SUCCESS, 1, 4, 7, 7, 9},
        {kBarcodeLid, VELK_SUCCESS, 1, 16, 1, struct_name_length_of_bytes ? kNone : 0, kNone},
        {"BROKEN", VELK_INVALID_LID, kNone, kNone, 4, kNone, kNone},
        {"nvram_ef_audio_lid", VELK_INVALID_LID, kNone, kNone, kNone, kNone, kNone},
    };
    for (const auto& row : kCases) {
      SCOPED_TRACE(row.lid);
      const auto ask = [&]<class Number>(VELK_RESULT (*query)(int, const char*, Number*)) {
        Number number = 99;
        const VELK_RESULT result = query(0, row.lid, &number);
        EXPECT_EQ(query(0, row.lid, nullptr), VELK_INVALID_ARGUMENTS);
        return result == VELK_SUCCESS ? number : result == VELK_INVALID_LID ? kNone : -result;
      };
      EXPECT_EQ(QueryIsLIDExist(0, row.lid), row.exists);
      EXPECT_EQ(ask(GetRecNum), row.count);
      EXPECT_EQ(ask(GetRecLen), row.length);
      EXPECT_EQ(ask(GetLIDVersion), row.version);
      EXPECT_EQ(ask(GetRecStructNameLength), row.name_length);
      EXPECT_EQ(ask(GetAllRecFieldNameLength), row.fields_length);
    }
    int number;
    EXPECT_EQ(QueryIsLIDExist(0, ""), VELK_INVALID_ARGUMENTS);
    EXPECT_EQ(GetRecNum(0, nullptr, &number), VELK_INVALID_LID);
    bool exists = false;
    EXPECT_EQ(CheckFieldNameExist(0, kAudioLid, "taps[1][1]", &exists), VELK_SUCCESS);
    EXPECT_TRUE(exists);
    EXPECT_EQ(CheckFieldNameExist(0, kAudioLid, "band.middle", &exists), VELK_SUCCESS);
    EXPECT_FALSE(exists);
    EXPECT_EQ(CheckFieldNameExist(0, kBarcodeLid, "x", &exists), VELK_INVALID_LID);
  }

  void TryLists() const {
    using namespace std::string_literals;
    const std::string first =
        "BROKEN\0NVRAM_EF_AUDIO_LID\0NVRAM_EF_BARCODE_LID\0NVRAM_EF_SYS_CACHE_OCTET_LID\0"s;
    int length = 0, count = 99;
    ASSERT_EQ(GetAllLIDNameLength(0, &length), VELK_SUCCESS);
    std::string list(length, '?');
    EXPECT_EQ(GetAllLIDName(0, list.data(), length, &count), VELK_SUCCESS);
    EXPECT_EQ(list, first + kWideLid + '\0');
    EXPECT_EQ(count, 5);

    list.assign(length, '?');
    EXPECT_EQ(GetAllLIDName(0, list.data(), length - 1, &count), VELK_BUFFER_SIZE_MISMATCH);
    EXPECT_EQ(count, 4);
    EXPECT_STREQ(&list[first.size()], last_name_in_short_list);
    EXPECT_TRUE(list.ends_with("\0?"s));
    list.assign(8, '?');
    EXPECT_EQ(GetAllLIDName(0, list.data(), 7, &count), VELK_BUFFER_SIZE_MISMATCH);
    EXPECT_EQ(list, "BROKEN\0?"s);

    char name[13];
    EXPECT_EQ(GetRecStructName(0, kAudioLid, name, 13), VELK_SUCCESS);
    EXPECT_STREQ(name, "audio_struct");
    EXPECT_EQ(GetRecStructName(0, kAudioLid, name, 12), VELK_BUFFER_SIZE_MISMATCH);
    EXPECT_STREQ(name, "audio_struc");
  }

  void TryFields() const {
    const uint32_t value = 0x11228344;
    const struct {
      const char* lid;
      const char* field;
      int buf_len, value_len;
      VELK_RESULT result;
      int offset = 0;
      std::string bytes = "";
      uint32_t read = 0xEEEEEEEE;
    } kCases[] = {
        {kAudioLid, "volume", 32, 4, VELK_SUCCESS, 0, "\x44\x83", 0x8344},
        {kAudioLid, "band.high", 32, 4, VELK_SUCCESS, 14, "\x44\x83", 0xFFFF8344},
        {kAudioLid, "taps[1][0]", 32, 2, VELK_SUCCESS, 8, "\x44", 0xEEEE0044},
        {kAudioLid, "route.pin", 32, 1, VELK_SUCCESS, 16, {"\x44\0\0\0", 4}, 0xEEEEEE44},
        {kAudioLid, "band.high", 15, 2, VELK_INTERNAL_DB_ERROR},
        {kAudioLid, "band", 32, 2, VELK_INTERNAL_DB_ERROR},
        {kAudioLid, "route", 32, 2, VELK_INTERNAL_DB_ERROR},
        {kAudioLid, "taps[2][0]", 32, 1, VELK_INTERNAL_DB_ERROR},
        {kAudioLid, "volume", 32, 3, VELK_INVALID_ARGUMENTS},
        {kBarcodeLid, "volume", 32, 3, VELK_FAILED},
        {"none", "volume", 32, 3, VELK_INVALID_LID},
        {"none", "volume", 1, 2, VELK_INVALID_ARGUMENTS},
    };
    for (const auto& row : kCases) {
      SCOPED_TRACE(row.field);
      std::string record(32, '.');
      uint32_t read = 0xEEEEEEEE;
      EXPECT_EQ(SetRecFieldValue(0, row.lid, row.field, record.data(), row.buf_len, &value,
                                 row.value_len),
                row.result);
      EXPECT_EQ(record, std::string(32, '.').replace(row.offset, row.bytes.size(), row.bytes));
      EXPECT_EQ(
          GetRecFieldValue(0, row.lid, row.field, record.data(), row.buf_len, &read, row.value_len),
          row.result);
      EXPECT_EQ(read, row.read);
    }
    std::string record(32, '.');
    EXPECT_EQ(SetRecFieldValue(0, kAudioLid, "band", record.data(), 32, &value, 4), VELK_SUCCESS);
    EXPECT_EQ(record, std::string(32, '.').replace(12, 4, "\x44\x83\x22\x11"));
  }

  void TryBits() const {
    RecordedTrace trace;
    const struct {
      const char* field;
      const char* bits;
      int buf_len, value;
      VELK_RESULT written;
      const char* flags;
      int read;  // or the result of the read, negated
    } kCases[] = {
        {"flags", "gain", 32, 2, VELK_SUCCESS, "\xBF\xFE", 2},
        {"flags", "gain", 32, -3, VELK_SUCCESS, "\x7F\xFF", 5},
        {"flags", "gain", 32, 8, VELK_FAILED, "\xFF\xFF", 7},
        {"flags", "muted", 32, 1, VELK_SUCCESS, "\xFD\xFF", 1},
        {"flags", "muted", 32, 2, VELK_INTERNAL_DB_ERROR, "\xFF\xFF", 3},
        {"flags", "muted", 3, 1, VELK_INTERNAL_DB_ERROR, "\xFF\xFF", -8},
        {"flags", "Gain", 32, 1, VELK_INTERNAL_DB_ERROR, "\xFF\xFF", -8},
        {"volume", "gain", 32, 1, VELK_INTERNAL_DB_ERROR, "\xFF\xFF", -8},
        {"letter", "long", 32, 0, VELK_INTERNAL_DB_ERROR, "\xFF\xFF", -8},  // ends in its neighbour
        {"flags", "", 32, 1, VELK_INVALID_ARGUMENTS, "\xFF\xFF", -10},
    };
    for (const auto& row : kCases) {
      SCOPED_TRACE(std::string(row.bits) + "=" + std::to_string(row.value));
      std::string record(32, '\xFF');
      EXPECT_EQ(SetRecFieldBitValue(0, kAudioLid, row.field, row.bits, record.data(), row.buf_len,
                                    row.value),
                row.written);
      EXPECT_EQ(record, std::string(32, '\xFF').replace(2, 2, row.flags));
      int read;
      const VELK_RESULT result =
          GetRecFieldBitValue(0, kAudioLid, row.field, row.bits, record.data(), row.buf_len, &read);
      EXPECT_EQ(result == VELK_SUCCESS ? read : -result, row.read);
    }
    EXPECT_THAT(trace.Take(), testing::AllOf(testing::HasSubstr("<- bitvalue: -------0|10------"),
                                             testing::HasSubstr("modified: 11111110|10111111"),
                                             testing::HasSubstr("=3{INVALID_BIT_VALUE}")));
  }
};
