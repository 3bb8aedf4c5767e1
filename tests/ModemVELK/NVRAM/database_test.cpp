// Loading a modem's NVRAM database, and what it answers.
#include <thread>

#include "ModemVELK/Platform/Connection/modem_databases.h"
#include "support/connected_phone.h"
#include "support/nvram_queries.h"
#include "velk/nvram_database.h"

namespace {

class NvramDatabaseTest : public ConnectedPhone {
 protected:
  void SetUp() override { ASSERT_EQ(VELK_Init(nullptr), VELK_SUCCESS); }
  void TearDown() override {
    VELK_NVRAM_SetCallback({}, {}, {}, {}, {}, {}, {}, {});
    for (const unsigned modem : {0, 1, 2}) VELK_NVRAM_Init_Ex_Mdtype(modem, 0, "", nullptr);
    ConnectedPhone::TearDown();
  }

  ScratchFolder folder_;
};
using NvramDatabaseThreads = NvramDatabaseTest;

TEST_F(NvramDatabaseTest, AnswersTheQueriesOfBothProcessors) {
  NvramQueries{VELK_NVRAM_Init_r,
               VELK_NVRAM_QueryIsLIDExist_r,
               VELK_NVRAM_GetRecNum_r,
               VELK_NVRAM_GetRecLen_r,
               VELK_NVRAM_GetLIDVersion_r,
               VELK_NVRAM_GetAllLIDNameLength_r,
               VELK_NVRAM_GetAllLIDName_r,
               VELK_NVRAM_GetRecStructNameLength_r,
               VELK_NVRAM_GetRecStructName_r,
               VELK_NVRAM_GetAllRecFieldNameLength_r,
               VELK_NVRAM_CheckFieldNameExist_r,
               VELK_NVRAM_SetRecFieldValue_r,
               VELK_NVRAM_GetRecFieldValue_r,
               VELK_NVRAM_SetRecFieldBitValue_r,
               VELK_NVRAM_GetRecFieldBitValue_r,
               "NVRAM_EF_WIDE_LI",
               VELK_SUCCESS,
               VELK_INVALID_LID}
      .TryAll();
}

TEST_F(NvramDatabaseTest, DescribesItsStructs) {
  ASSERT_EQ(VELK_NVRAM_Init(kNvramDatabase, nullptr), VELK_SUCCESS);
  const struct {
    const char* field;
    unsigned offset, size;
    int dimensions;
    std::string type;
    VELK_RESULT is_struct;
  } kFields[] = {
      {"flags", 2, 2, 0, "USHORT", VELK_FAILED},       {"taps", 6, 4, 2, "CHAR", VELK_FAILED},
      {"taps[1]", 8, 2, 1, "CHAR", VELK_FAILED},       {"band", 12, 4, 0, "band_t", VELK_SUCCESS},
      {"route", 16, 4, 0, "route_union", VELK_FAILED},
  };
  unsigned size, offset;
  int number;
  char text[16] = "";
  for (const auto& row : kFields) {
    SCOPED_TRACE(row.field);
    EXPECT_EQ(VELK_NVRAM_QueryRecField(kAudioLid, row.field, &size, &offset), VELK_SUCCESS);
    EXPECT_EQ(std::pair(offset, size), std::pair(row.offset, row.size));
    EXPECT_EQ(VELK_NVRAM_GetFieldDimension("audio_struct", row.field, &number), VELK_SUCCESS);
    EXPECT_EQ(number, row.dimensions);
    EXPECT_EQ(VELK_NVRAM_QueryIsFieldStruct("audio_struct", row.field), row.is_struct);
    ASSERT_EQ(VELK_NVRAM_GetFieldTypeNameLength("audio_struct", row.field, &number), VELK_SUCCESS);
    EXPECT_EQ(VELK_NVRAM_GetFieldTypeName("audio_struct", row.field, number - 1, text),
              VELK_BUFFER_SIZE_MISMATCH);
    EXPECT_EQ(VELK_NVRAM_GetFieldTypeName("audio_struct", row.field, number, text), VELK_SUCCESS);
    EXPECT_EQ(text, row.type);
  }
  EXPECT_EQ(VELK_NVRAM_QueryField("band_t", "x", &size, &offset),
            VELK_NVRAM_FIELD_OFFSET_NOT_FOUND);
  EXPECT_EQ(VELK_NVRAM_QueryField("band_t", "low", &size, nullptr), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(VELK_NVRAM_QueryIsFieldStruct("band_t", "x"), VELK_INTERNAL_DB_ERROR);
  EXPECT_EQ(VELK_NVRAM_GetFieldDimension("band_t", "x", &number), VELK_FAILED);
  EXPECT_EQ(VELK_NVRAM_GetStructSize("FT_H", &number), VELK_MISC_FIELD_SIZE_FAILED);
  EXPECT_EQ(VELK_NVRAM_GetStructSize("band_t", &number), VELK_SUCCESS);
  EXPECT_EQ(number, 4);
  EXPECT_EQ(VELK_NVRAM_GetAllFieldNameName("band_t", text, 9, &number), VELK_SUCCESS);
  EXPECT_EQ(std::string(text, 9), std::string("low\0high", 9));
  EXPECT_EQ(number, 2);
  EXPECT_EQ(VELK_NVRAM_GetLIDEnumbyName(kWideLid, &size), VELK_SUCCESS);
  EXPECT_EQ(size, 0x11234u);
  EXPECT_EQ(VELK_NVRAM_GetLIDEnumbyName("x", &size), VELK_FAILED);
}

TEST_F(NvramDatabaseTest, TellsWhatItWasMadeFor) {
  char text[33];
  EXPECT_EQ(VELK_NVRAM_GetDBSWVersion(nullptr, 1), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(VELK_NVRAM_GetDBSWVersion(text, 33), VELK_NVRAM_DB_NOT_LOADED);
  ASSERT_EQ(VELK_NVRAM_Init(kNvramDatabase, nullptr), VELK_SUCCESS);
  EXPECT_EQ(VELK_NVRAM_GetDBSWVersion(text, 17), VELK_SUCCESS);
  EXPECT_STREQ(text, "SIMULATED.W25.08");
  // The whole name of the project has to fit.
  EXPECT_EQ(VELK_NVRAM_GetDBFlavor_r(0, text, 18), VELK_BUFFER_SIZE_MISMATCH);
  EXPECT_EQ(VELK_NVRAM_GetDBFlavor_r(0, text, 19), VELK_SUCCESS);
  EXPECT_STREQ(text, "DEFAULT");
  for (const auto& [project, flavor] :
       {std::pair("A(B)C)D", "B)C"), {"AB)C", "AB"}, {"A(BCD", "BCD"}, {"A)B(CDE", "CDE"}}) {
    EXPECT_EQ(FlavorOf(project), flavor);
  }
  EXPECT_EQ(VELK_NVRAM_GetDBSignature_r(0, text, 33), VELK_SUCCESS);
  EXPECT_STREQ(text, "30313233343536373839414243444546");
}

TEST_F(NvramDatabaseTest, LoadsOnlyForModemsThatMayExist) {
  uintptr_t number = 0;
  EXPECT_EQ(VELK_NVRAM_Init_r(5, kNvramDatabase, &number), VELK_INVALID_HANDLE);
  EXPECT_EQ(VELK_NVRAM_Init_r(0, nullptr, &number), VELK_FILE_ERROR);
  EXPECT_EQ(VELK_NVRAM_Init_rW(0, nullptr, &number), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(VELK_NVRAM_Init_Ex(2, kNvramDatabase, &number), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(VELK_NVRAM_Init_Ex_Mdtype(9, 0, kNvramDatabase, &number), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(VELK_NVRAM_Init_Ex_Mdtype(0, 9, kNvramDatabase, &number), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(number, 0u);
  EXPECT_EQ(VELK_NVRAM_Init_Ex(1, kNvramDatabase, &number), VELK_SUCCESS);
  EXPECT_NE(number, 0u);
  EXPECT_EQ(VELK_NVRAM_QueryIsLIDExist(kAudioLid), VELK_NVRAM_DB_NOT_LOADED);
  EXPECT_EQ(VELK_NVRAM_Init_2(kNvramDatabase, "not needed", nullptr), VELK_SUCCESS);
  ASSERT_EQ(Connect(), VELK_SUCCESS);
  EXPECT_EQ(VELK_NVRAM_Init_Ex(1, kNvramDatabase, nullptr), VELK_INVALID_ARGUMENTS);
}

TEST_F(NvramDatabaseTest, GivesTwoModemsOneDatabaseOrTwo) {
  const auto two_modems = [](void*) {
    VELK_MD_Query_Result_T word{};
    word.number_of_md = 2;
    word.active_md_idx = 1;
    word.multi_talk = 1;
    word.number_of_mdSwImg = 1;
    return word;
  };
  ASSERT_EQ(VELK_Init_Ex_2_r(0, nullptr, two_modems, nullptr, nullptr, nullptr, nullptr, nullptr),
            VELK_SUCCESS);
  ASSERT_EQ(Connect(), VELK_SUCCESS);
  uintptr_t number = 0;
  EXPECT_EQ(VELK_NVRAM_Init(kNvramDatabase, &number), VELK_SUCCESS);
  EXPECT_NE(number, 0u);
  EXPECT_EQ(VELK_NVRAM_QueryIsLIDExist(kAudioLid), VELK_SUCCESS);
  const std::string second = ChangedNvramDatabase(folder_, {{kAudioLid, "SECOND"}});
  EXPECT_EQ(VELK_NVRAM_Init_2(kNvramDatabase, second.c_str(), nullptr), VELK_SUCCESS);
  EXPECT_EQ(VELK_NVRAM_QueryIsLIDExist("SECOND"), VELK_SUCCESS);
}

TEST_F(NvramDatabaseTest, IsComparedWithAConnectedTarget) {
  phone_.With([](simulator::Phone& phone) { phone.nvram_key = "k"; });
  ASSERT_EQ(Connect(), VELK_SUCCESS);
  EXPECT_EQ(VELK_NVRAM_CheckDbVersion(0, 0), VELK_SUCCESS);
  std::string path = ChangedNvramDatabase(folder_, {{"NVRAM_DB_Key_enum_t", "other"}});
  EXPECT_EQ(VELK_NVRAM_Init(path.c_str(), nullptr), VELK_NVRAM_DB_KEY_MISSING);
  VELK_NVRAM_SetCallback([](unsigned* length, void*) { return *length = 1, 0; }, nullptr,
                         [](char* key, unsigned, void*) { return *key = 'k', 0; }, nullptr, nullptr,
                         nullptr, nullptr, nullptr);
  EXPECT_EQ(VELK_NVRAM_Init(path.c_str(), nullptr), VELK_SUCCESS);

  path = ChangedNvramDatabase(folder_, {{"3031", "0000"}});
  EXPECT_EQ(VELK_NVRAM_Init(path.c_str(), nullptr), VELK_NVRAM_DB_INCONSISTENT);
  EXPECT_EQ(VELK_NVRAM_QueryIsLIDExist(kAudioLid), VELK_SUCCESS);
  EXPECT_EQ(VELK_NVRAM_CheckDbVersion(0, 0), VELK_NVRAM_DB_INCONSISTENT);
  EXPECT_EQ(VELK_NVRAM_Init_Ex_Mdtype(2, 0, path.c_str(), nullptr), VELK_SUCCESS);
}

TEST_F(NvramDatabaseThreads, IsReloadedWhileItAnswers) {
  ASSERT_EQ(VELK_NVRAM_Init(kNvramDatabase, nullptr), VELK_SUCCESS);
  const std::jthread asker([](std::stop_token stop) {
    char record[32] = {};
    while (!stop.stop_requested()) {
      ASSERT_EQ(VELK_NVRAM_SetRecFieldBitValue(kAudioLid, "flags", "gain", record, 32, 1),
                VELK_SUCCESS);
    }
  });
  for (int i = 0; i < 50; ++i) EXPECT_EQ(VELK_NVRAM_Init(kNvramDatabase, nullptr), VELK_SUCCESS);
}

}  // namespace
