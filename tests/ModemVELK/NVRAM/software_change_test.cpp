// Carrying the modem's NVRAM over a change of its software.
#include <future>

#include "Utilities/DataLibraryWrapper/data_library_open_db.h"
#include "messages/modem/codes/files.h"
#include "support/nvram_phone.h"
#include "velk/nvram_change.h"

namespace {

constexpr std::uint16_t kDiskInfo = 16, kWrite = 24, kFat = 26;

constexpr char kList[] = "Z:\\@USER\\SWCHANGE";
const std::string kLongName(64, 'N');

std::string Words(std::initializer_list<std::uint32_t> words) {
  return {reinterpret_cast<const char*>(words.begin()), 4 * words.size()};
}

std::string Text(const LID_Info& info) {
  return info.lid_name + (' ' + std::to_string(info.old_ver)) + '>' + std::to_string(info.new_ver);
}

class SoftwareChangeThreads : public NvramPhone {
 protected:
  // Its files take 512 bytes each, but 1024 for that of 511 bytes.
  std::string NextDatabase() {
    return ChangedNvramDatabase(folder_, {{R"(id="4660" version="3")", R"(id="4660" version="4")"},
                                          {kBarcodeLid, kLongName},
                                          {R"(record_count="16")", R"(record_count="511")"}});
  }
  NVRAM_GetDiskInfo_Cnf CheckFreeSpace() {
    using Promise = std::promise<NVRAM_GetDiskInfo_Cnf>;
    Promise told;
    const auto keep = [](const NVRAM_GetDiskInfo_Cnf* cnf, int16_t, void* promise) {
      static_cast<Promise*>(promise)->set_value(*cnf);
    };
    EXPECT_EQ(VELK_NVRAM_SWC_Check_FAT_FreeSpace(keep, nullptr, &told), VELK_SUCCESS);
    return told.get_future().get();
  }
  void SetList(const std::string& content) {
    phone_.With([&](simulator::Phone& phone) { phone.files[kList] = content; });
  }
  std::string File(const char* path) {
    return phone_.With([=](simulator::Phone& phone) {
      return phone.files.contains(path) ? phone.files[path] : "none";
    });
  }
  // -1 without a list.
  static int Count() {
    int count = -1;
    VELK_NVRAM_SWC_GetAllChangedLIDCount(&count);
    return count;
  }
  // Of a call whose first request about a file gets no answer.
  VELK_RESULT Unanswered(VELK_RESULT (*function)()) {
    phone_.ForgetRequests();
    phone_.Hold();
    auto result = std::async(std::launch::async, function);
    phone_.WaitForRequest(kFat);
    VELK_CancelAllBlockingCall();
    result.wait();
    phone_.Release();
    return result.get();
  }
  int SizeAfter(const std::string& path) {
    EXPECT_EQ(VELK_NVRAM_SWC_Database_Compare(path.c_str(), nullptr, nullptr, nullptr),
              VELK_SUCCESS);
    return CheckFreeSpace().new_nvram_size;
  }
};

TEST_F(SoftwareChangeThreads, ComparesTwoDatabases) {
  int added = 0, modified = 0, deleted = 0;
  ASSERT_EQ(VELK_NVRAM_SWC_Database_Compare(NextDatabase().c_str(), &added, &modified, &deleted),
            VELK_SUCCESS);
  EXPECT_EQ(std::tuple(added, modified, deleted), std::tuple(1, 1, 1));
  EXPECT_EQ(VELK_NVRAM_SWC_Database_Compare("none", &added, nullptr, nullptr), VELK_FILE_ERROR);
  LID_Info lids[3];
  EXPECT_EQ(VELK_NVRAM_SWC_Get_Database_Compare_Result(nullptr, 0, lids, -1, nullptr, 0),
            VELK_BUFFER_SIZE_MISMATCH);
  ASSERT_EQ(VELK_NVRAM_SWC_Get_Database_Compare_Result(lids, 1, lids + 1, 1, lids + 2, 1),
            VELK_SUCCESS);
  EXPECT_EQ(Text(lids[0]), kLongName.substr(1) + " 65535>1");
  EXPECT_EQ(Text(lids[1]), "NVRAM_EF_AUDIO_LID 3>4");
  EXPECT_EQ(Text(lids[2]), "NVRAM_EF_BARCODE_LID 1>65535");

  const std::string broken = ChangedNvramDatabase(folder_, {{"octet_struct", "none"}});
  EXPECT_EQ(VELK_NVRAM_SWC_Database_Compare(broken.c_str(), &added, nullptr, nullptr),
            VELK_INTERNAL_DB_ERROR);
  VELK_NVRAM_Init("", nullptr);
  EXPECT_EQ(VELK_NVRAM_SWC_Database_Compare(kNvramDatabase, &added, nullptr, nullptr),
            VELK_NVRAM_DB_NOT_LOADED);
}

TEST_F(SoftwareChangeThreads, WorksOutWhetherTheFilesFit) {
  // Only a container marks the LIDs that are kept twice.
  const auto next = DataLibraryOpenDB::Load(*sys::ReadWholeFile(NextDatabase()));
  next->image.lids[kAudioLid].flag_m = 1;
  const std::string path = folder_.Write("next.db", edb::WriteDatabase(*next).value());
  EXPECT_EQ(CheckFreeSpace().new_nvram_size, 0);
  EXPECT_EQ(SizeAfter(path), 2560 + 512 + 1024);
  LID_Info twice{};
  kLongName.copy(twice.lid_name, sizeof twice.lid_name);  // without an end
  ASSERT_EQ(VELK_NVRAM_SWC_ImportData(&twice, 1, 600), VELK_SUCCESS);
  EXPECT_EQ(SizeAfter(path), 2560 + 1024 + 1200);

  const struct {
    std::int64_t status, diskfilesize, overhead, freespace, told;
  } kCases[] = {{0, 784, 10, 4010, 0},
                {0, 784, 10, 4009, 2},
                {0, 0, 0, 0xF0000000, 0},
                {0, 0, 0xF0000000, 5000, 2},
                {3, 0, 0, 0, 3}};
  for (const auto& row : kCases) {
    phone_.On(kDiskInfo)
        .Set("status", row.status)
        .Set("diskfilesize", row.diskfilesize)
        .Set("overhead", row.overhead)
        .Set("freespace", row.freespace);
    EXPECT_EQ(CheckFreeSpace().status, row.told) << row.freespace;
  }
}

TEST_F(SoftwareChangeThreads, TakesOnlyWrittenRecordsOffTheList) {
  SetList(Words({3, 0x1234, 777, 9}));
  EXPECT_EQ(VELK_NVRAM_SWC_UpdateChangeList(), VELK_FAILED);
  ASSERT_EQ(VELK_NVRAM_SWC_RetrieveChangeList(), VELK_SUCCESS);
  LID_Info lids[3];
  EXPECT_EQ(VELK_NVRAM_SWC_GetAllChangedLIDName(lids, 2), VELK_INVALID_ARGUMENTS);
  ASSERT_EQ(VELK_NVRAM_SWC_GetAllChangedLIDName(lids, 3), VELK_SUCCESS);
  EXPECT_EQ(Text(lids[0]), "NVRAM_EF_BARCODE_LID 65535>1");
  EXPECT_EQ(Text(lids[1]), "UNKNOWN 65535>65535");

  phone_.On(kWrite).Set("status", 11).Then();
  EXPECT_EQ(Write(kAudioLid, std::string(32, 'a')), VELK_FAILED);
  EXPECT_EQ(Write(kBarcodeLid, std::string(16, 'b')), VELK_SUCCESS);
  LID_STATUS status;
  EXPECT_EQ(VELK_NVRAM_SWC_QueryIfLIDChanged(kAudioLid, &status), VELK_SUCCESS);
  EXPECT_EQ(status, LID_REPLACED_WITH_DEFAULT);
  EXPECT_EQ(VELK_NVRAM_SWC_QueryIfLIDChanged(kBarcodeLid, &status), VELK_SUCCESS);
  EXPECT_EQ(status, LID_SAME);
  EXPECT_EQ(VELK_NVRAM_SWC_QueryIfLIDChanged("none", &status), VELK_INVALID_LID);
  EXPECT_EQ(VELK_NVRAM_SWC_UpdateChangeList(), VELK_SUCCESS);
  EXPECT_EQ(File(kList), Words({2, 777, 0x1234}));
}

TEST_F(SoftwareChangeThreads, TakesRecordsOffAListThatIsOnItsWay) {
  SetList(Words({2, 9, 0x1234}));
  ASSERT_EQ(Write(kAudioLid, std::string(32, 'a')), VELK_SUCCESS);  // too early
  phone_.Hold();
  auto fetched = std::async(std::launch::async, VELK_NVRAM_SWC_RetrieveChangeList);
  phone_.WaitForRequest(kFat);
  auto written =
      std::async(std::launch::async, [&] { return Write(kBarcodeLid, std::string(16, 'b')); });
  phone_.WaitForRequest(kWrite, {}, 2);
  phone_.Release();
  EXPECT_EQ(written.get(), VELK_SUCCESS);
  EXPECT_EQ(fetched.get(), VELK_SUCCESS);
  EXPECT_EQ(VELK_NVRAM_SWC_UpdateChangeList(), VELK_SUCCESS);
  EXPECT_EQ(File(kList), Words({1, 0x1234}));
}

TEST_F(SoftwareChangeThreads, NeverTakesAListThatItDoesNotKnowForEmpty) {
  EXPECT_EQ(VELK_NVRAM_SWC_RetrieveChangeList(), VELK_SUCCESS);  // the phone says it has none
  EXPECT_EQ(Count(), 0);
  SetList(Words({1, 5}) + "..");
  EXPECT_EQ(VELK_NVRAM_SWC_RetrieveChangeList(), VELK_SUCCESS);
  const std::pair<std::string, VELK_RESULT> kDamaged[] = {
      {"", VELK_FAILED}, {"..", VELK_INTERNAL_DB_ERROR}, {Words({3, 5, 2}), VELK_FAILED}};
  for (const auto& [content, result] : kDamaged) {
    SetList(content);
    EXPECT_EQ(VELK_NVRAM_SWC_RetrieveChangeList(), result);
  }
  EXPECT_EQ(Unanswered(VELK_NVRAM_SWC_RetrieveChangeList), VELK_CANCELED);
  phone_.On(kFat).Set("status", -5).Then();  // it has too many files open
  EXPECT_EQ(VELK_NVRAM_SWC_RetrieveChangeList(), VELK_FILE_ERROR);
  EXPECT_EQ(Count(), 1);

  ASSERT_EQ(VELK_DisconnectInVelkMode(), VELK_SUCCESS);
  EXPECT_EQ(VELK_NVRAM_SWC_RetrieveChangeList(), VELK_SUCCESS);
  ASSERT_EQ(Connect(), VELK_SUCCESS);
  EXPECT_EQ(Count(), -1);
  EXPECT_EQ(VELK_NVRAM_SWC_UpdateChangeList(), VELK_FAILED);
  EXPECT_EQ(File(kList), Words({3, 5, 2}));
}

TEST_F(SoftwareChangeThreads, GivesNoPhoneTheListOfTheOneThatWasPulledOff) {
  ASSERT_EQ(VELK_NVRAM_SWC_RetrieveChangeList(), VELK_SUCCESS);
  ReconnectAfterPulledCable();
  SetList(Words({1, 5}));
  EXPECT_EQ(VELK_NVRAM_SWC_UpdateChangeList(), VELK_FAILED);
  EXPECT_EQ(File(kList), Words({1, 5}));
}

TEST_F(SoftwareChangeThreads, ForcesAnUpgradeByAMarker) {
  constexpr char kMarker[] = "Z:\\@USER\\SWFORCEUPGRADE";
  VELK_NVRAM_Init("", nullptr);
  phone_.On(kFat, FT_FAT_OP_WRITE).Set("status", -6).Then();  // it can't write
  EXPECT_EQ(VELK_NVRAM_SWC_Enable_ForceUpgrade(), VELK_FILE_ERROR);
  EXPECT_EQ(File(kMarker), "none");
  EXPECT_EQ(VELK_NVRAM_SWC_Enable_ForceUpgrade(), VELK_SUCCESS);
  phone_.With([&](simulator::Phone& phone) { phone.drives.restricted = kMarker; });
  EXPECT_EQ(VELK_NVRAM_SWC_Enable_ForceUpgrade(), VELK_FILE_ERROR);
  EXPECT_EQ(File(kMarker), Words({1}));  // still, for it wasn't opened
  EXPECT_EQ(VELK_NVRAM_SWC_Disable_ForceUpgrade(), VELK_SUCCESS);
  EXPECT_EQ(File(kMarker), "none");
  EXPECT_EQ(VELK_NVRAM_SWC_Disable_ForceUpgrade(), VELK_SUCCESS);
  EXPECT_EQ(Unanswered(VELK_NVRAM_SWC_Disable_ForceUpgrade), VELK_CANCELED);
  phone_.On(kFat).Set("status", -16).Then();  // it denies the access
  EXPECT_EQ(VELK_NVRAM_SWC_Disable_ForceUpgrade(), VELK_FILE_ERROR);
  EXPECT_EQ(Unanswered(VELK_NVRAM_SWC_Enable_ForceUpgrade), VELK_CANCELED);
}

TEST_F(SoftwareChangeThreads, LeavesNoEmptyMarkerWhenTheAnswerToItsOpeningIsLost) {
  constexpr char kMarker[] = "Z:\\@USER\\SWFORCEUPGRADE";
  VELK_NVRAM_Init("", nullptr);
  EXPECT_EQ(VELK_NVRAM_SWC_Enable_ForceUpgrade(), VELK_SUCCESS);
  phone_.On(kFat, FT_FAT_OP_OPEN_AND_WRITE).Silent().Then();
  EXPECT_EQ(VELK_NVRAM_SWC_Enable_ForceUpgrade(), VELK_FILE_ERROR);
  EXPECT_EQ(File(kMarker), "none");
}

}  // namespace
