// The application processor's NVRAM, where it differs from the modem's.
#include "sp_velk/nvram.h"

#include <future>

#include "sp_velk/nvram_change.h"
#include "support/connected_smartphone.h"
#include "support/nvram_queries.h"
#include "velk/nvram_tree.h"

namespace {

constexpr std::uint16_t kReset = 18, kLock = 21, kRead = 22, kWrite = 24, kNewestVersions = 185;

class ApNvramThreads : public ConnectedSmartphone {
 protected:
  void SetUp() override {
    phone_.With([](simulator::Phone& phone) { phone.ap.software_version = "SIMULATED.W25.08"; });
    ConnectedSmartphone::SetUp();
    ASSERT_EQ(SP_VELK_NVRAM_Init(kNvramDatabase, &number_), VELK_SUCCESS);
  }
  void TearDown() override {
    SP_VELK_NVRAM_Init("", nullptr);
    ConnectedSmartphone::TearDown();
  }

  // What the callback of request(callback, token, user) gets.
  template <class Confirm, class Request>
  static Confirm Await(Request request) {
    std::promise<Confirm> told;
    const auto keep = [](const Confirm* cnf, int16_t, void* promise) {
      static_cast<std::promise<Confirm>*>(promise)->set_value(*cnf);
    };
    const VELK_RESULT result = request(+keep, nullptr, &told);
    EXPECT_EQ(result, VELK_SUCCESS);
    return result == VELK_SUCCESS ? told.get_future().get() : Confirm{};
  }

  ScratchFolder folder_;
  uintptr_t number_ = 0;
};

TEST_F(ApNvramThreads, AnswersTheQueriesOfBothProcessors) {
  char names[9];
  int count;
  EXPECT_EQ(SP_VELK_NVRAM_GetAllRecFieldName_r(31, kWideLid, names, 9, &count), VELK_SUCCESS);
  EXPECT_EQ(std::string(names, 9), std::string("low\0high", 9));
  EXPECT_EQ(SP_VELK_NVRAM_GetAllRecFieldName(kWideLid, names, 8, &count),
            VELK_BUFFER_SIZE_MISMATCH);
  EXPECT_EQ(count, 1);
  NvramTree* tree = NvramTree_New(number_);
  EXPECT_EQ(NvramTree_GetStructSize(tree, "audio_struct"), 32);
  NvramTree_Delete(&tree);
  EXPECT_EQ(SP_VELK_NVRAM_Init(folder_.Write("cut", "\x1F\x8B\x08").c_str(), nullptr),
            VELK_FILE_ERROR);

  NvramQueries{SP_VELK_NVRAM_Init_r,
               SP_VELK_NVRAM_QueryIsLIDExist_r,
               SP_VELK_NVRAM_GetRecNum_r,
               SP_VELK_NVRAM_GetRecLen_r,
               SP_VELK_NVRAM_GetLIDVersion_r,
               SP_VELK_NVRAM_GetAllLIDNameLength_r,
               SP_VELK_NVRAM_GetAllLIDName_r,
               SP_VELK_NVRAM_GetRecStructNameLength_r,
               SP_VELK_NVRAM_GetRecStructName_r,
               SP_VELK_NVRAM_GetAllRecFieldNameLength_r,
               SP_VELK_NVRAM_CheckFieldNameExist_r,
               SP_VELK_NVRAM_SetRecFieldValue_r,
               SP_VELK_NVRAM_GetRecFieldValue_r,
               SP_VELK_NVRAM_SetRecFieldBitValue_r,
               SP_VELK_NVRAM_GetRecFieldBitValue_r,
               "",
               VELK_INVALID_LID,
               VELK_NVRAM_DB_NOT_LOADED}
      .TryAll();
}

TEST_F(ApNvramThreads, ComparesItsDatabaseWithThePhone) {
  const std::string path = ChangedNvramDatabase(
      folder_,
      {{"SIMULATED.W25.08", "W21.05"},
       {"<Platform>",
        R"(<Platform><Information name="TARGET_HW_VERSION_FOR_TRAWLIX" value="pf100_E1"/>)"}});
  const struct {
    const char* software;
    const char* chip;
    bool fits;
  } kCases[] = {{"w21.05", "PF100,E2", true}, {"W21.05X", "pf100", true},
                {"W21.05XY", "PF100", false}, {"W21.06X", "PF100", false},
                {"", "PF100", false},         {"W21.05", "PF1000", false}};
  for (const auto& [software, chip, fits] : kCases) {
    SCOPED_TRACE(std::string(software) + ' ' + chip);
    const VELK_RESULT result = fits ? VELK_SUCCESS : VELK_NVRAM_DB_INCONSISTENT;
    phone_.With([&](simulator::Phone& phone) {
      phone.ap.software_version = software;
      phone.ap.chip = chip;
      phone.ap.unknown_requests.clear();
    });
    EXPECT_EQ(SP_VELK_NVRAM_Init(path.c_str(), nullptr), result);
    phone_.With([](simulator::Phone& phone) { phone.ap.unknown_requests = {kNewestVersions}; });
    EXPECT_EQ(SP_VELK_NVRAM_CheckAPDbVersion(), result);
  }
  EXPECT_EQ(SP_VELK_NVRAM_CheckAPDbVersion_r(30), VELK_FAILED);
}

TEST_F(ApNvramThreads, WritesAndReadsARecordWithoutShowingIt) {
  RecordedTrace trace;
  const std::string record = "\xC1\xC2\xC3\xC4 is a secret";
  AP_FT_NVRAM_WRITE_REQ write{kBarcodeLid, 2, 16,
                              reinterpret_cast<const unsigned char*>(record.data())};
  On(kWrite).Set("write_status", 9);
  const auto written = Await<AP_FT_NVRAM_WRITE_CNF>(std::bind_front(SP_VELK_NVRAM_Write, &write));
  EXPECT_EQ(std::tuple(written.file_idx, written.para, written.write_status, written.status),
            std::tuple(9, 2, 9, 0));
  EXPECT_EQ(Sent(kWrite).local.substr(4), std::string("\x09\0\2\0", 4));

  unsigned char buffer[20];
  const AP_FT_NVRAM_READ_REQ read{kBarcodeLid, 2};
  AP_FT_NVRAM_READ_CNF cnf{0, 0, 0, sizeof buffer, buffer, 0};
  On(kRead)
      .Set("read_status", 8)
      .Then()
      .Set("status", 3)
      .CutPeer(0)
      .Then()
      .CutMessage(8)
      .Then()
      .CutPeer(0);  // a success without a record
  const auto ask = [&] {
    return Await<AP_FT_NVRAM_READ_CNF>(std::bind_front(SP_VELK_NVRAM_Read, &read, &cnf));
  };
  EXPECT_EQ(ask().read_status, 8);
  EXPECT_EQ(std::string(buffer, buffer + cnf.len), record);
  EXPECT_EQ(ask().status, 3);
  EXPECT_EQ(std::exchange(cnf.len, sizeof buffer), 0u);
  EXPECT_EQ(ask().status, 255);
  cnf.len = sizeof buffer;
  ask();
  EXPECT_EQ(std::tuple(cnf.status, cnf.len), std::tuple(0, 0u));
  EXPECT_EQ(trace.Take().find("C2 C3"), std::string::npos);

  write.len = 15;
  EXPECT_EQ(SP_VELK_NVRAM_Write(&write, nullptr, nullptr, nullptr), VELK_BUFFER_SIZE_MISMATCH);
  write = {kWideLid, 1, 4, buffer};
  EXPECT_EQ(SP_VELK_NVRAM_Write(&write, nullptr, nullptr, nullptr), VELK_NVRAM_LID_DENIED);
  EXPECT_EQ(SP_VELK_NVRAM_Read(nullptr, &cnf, nullptr, nullptr, nullptr), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(SP_VELK_NVRAM_Write_r(30, &write, nullptr, nullptr, nullptr), VELK_INVALID_HANDLE);
  SP_VELK_NVRAM_Init("", nullptr);
  EXPECT_EQ(SP_VELK_NVRAM_Write_r(30, &write, nullptr, nullptr, nullptr), VELK_NVRAM_DB_NOT_LOADED);
}

TEST_F(ApNvramThreads, IsResetAndLocked) {
  const struct {
    int asked;
    std::string sent;
  } kCases[] = {{0, {"\xFC\0\xCF\xFC", 4}},
                {1, {"\1\0\0\0", 4}},
                {3, {"\3\0\x34\x12", 4}},
                {7, {"\4\0\0\0", 4}}};
  On(kReset).Local(4, "\2\1");
  for (const auto& [asked, sent] : kCases) {
    phone_.ForgetRequests();
    const AP_FT_NVRAM_RESET_REQ req{static_cast<NVRAM_RESET_CATEGORY>(asked), kAudioLid};
    const auto cnf = Await<AP_FT_NVRAM_RESET_CNF>(std::bind_front(SP_VELK_NVRAM_Reset, &req));
    EXPECT_EQ(std::tuple(cnf.reset_status, cnf.status), std::tuple(2, 1));
    EXPECT_EQ(Sent(kReset).local.substr(4), sent);
  }
  EXPECT_EQ(SP_VELK_NVRAM_ResetToFactoryDefault_r(0, kLong), VELK_FAILED);
  EXPECT_EQ(Sent(kReset, {}, 2).Get("category"), 4);
  // That is the modem's, which isn't connected.
  EXPECT_EQ(SP_VELK_NVRAM_ResetToFactoryDefault(kLong), VELK_COMMUNICATION_ERROR);
  EXPECT_EQ(SP_VELK_NVRAM_OTP_LockDown(kLong), VELK_SUCCESS);
  EXPECT_EQ(Sent(kLock).Get("lock_en"), 3);
  On(kLock).CutMessage(4);
  EXPECT_EQ(SP_VELK_NVRAM_LockDown(kLong), VELK_FAILED);
  EXPECT_EQ(Sent(kLock, {}, 2).Get("lock_en"), 1);
}

TEST_F(ApNvramThreads, ComparesWithTheHandlesOwnDatabase) {
  const std::string next = ChangedNvramDatabase(folder_, {{R"(version="3")", R"(version="4")"}});
  int other;
  ASSERT_EQ(SP_VELK_GetAvailableHandle(&other), VELK_SUCCESS);
  EXPECT_EQ(SP_VELK_NVRAM_SWC_Database_Compare_r(other, next.c_str(), nullptr, nullptr, nullptr),
            VELK_NVRAM_DB_NOT_LOADED);
  EXPECT_EQ(SP_VELK_NVRAM_Init_r(other, next.c_str(), nullptr), VELK_SUCCESS);
  int modified = 0;
  EXPECT_EQ(SP_VELK_NVRAM_SWC_Database_Compare_r(0, next.c_str(), nullptr, &modified, nullptr),
            VELK_SUCCESS);
  EXPECT_EQ(modified, 1);
  LID_Info info{};
  EXPECT_EQ(SP_VELK_NVRAM_SWC_Get_Database_Compare_Result(nullptr, 0, &info, 1, nullptr, 0),
            VELK_SUCCESS);
  EXPECT_STREQ(info.lid_name, "");  // the modem has compared nothing
  EXPECT_EQ(SP_VELK_NVRAM_SWC_Get_Database_Compare_Result_r(0, nullptr, 0, &info, 1, nullptr, 0),
            VELK_SUCCESS);
  EXPECT_STREQ(info.lid_name, kAudioLid);
  const auto disk =
      Await<NVRAM_GetDiskInfo_Cnf>(std::bind_front(SP_VELK_NVRAM_SWC_Check_FAT_FreeSpace_r, 0));
  EXPECT_EQ(std::tuple(disk.status, disk.new_nvram_size, disk.overhead),
            std::tuple(0, 3072, 4096u));
  EXPECT_EQ(SP_VELK_NVRAM_SWC_GetAllChangedLIDCount_r(0, &modified), VELK_FAILED);
  SP_VELK_NVRAM_Init_r(other, "", nullptr);
  SP_VELK_Deinit_r(&other);
}

// Whose functions say their names in the trace.
TEST_F(ApNvramThreads, HandsFormsWithoutAHandleToTheModem) {
  int count;
  LID_Info lid;
  LID_STATUS status;
  const std::pair<std::string, std::function<VELK_RESULT()>> kForms[] = {
      {"GetAllChangedLIDCount", [&] { return SP_VELK_NVRAM_SWC_GetAllChangedLIDCount(&count); }},
      {"GetAllChangedLIDName", [&] { return SP_VELK_NVRAM_SWC_GetAllChangedLIDName(&lid, 1); }},
      {"QueryIfLIDChanged",
       [&] { return SP_VELK_NVRAM_SWC_QueryIfLIDChanged(kAudioLid, &status); }},
      {"RetrieveChangeList", SP_VELK_NVRAM_SWC_RetrieveChangeList},
      {"UpdateChangeList", SP_VELK_NVRAM_SWC_UpdateChangeList},
      {"Enable_ForceUpgrade", SP_VELK_NVRAM_SWC_Enable_ForceUpgrade},
      {"Disable_ForceUpgrade", SP_VELK_NVRAM_SWC_Disable_ForceUpgrade},
  };
  RecordedTrace trace;
  for (const auto& [name, form] : kForms) {
    form();
    trace.Expect({" VELK_NVRAM_SWC_" + name});
  }
}

}  // namespace
