// Backups and restores that nothing interrupts.
#include <unistd.h>

#include <atomic>
#include <chrono>
#include <functional>
#include <memory>
#include <thread>
#include <vector>

#include "ModemVELK/Backup/unexported.h"
#include "System/text.h"
#include "System/wait.h"
#include "VelkHandle/confirm_wait.h"
#include "messages/modem/codes/files.h"
#include "messages/modem/codes/misc.h"
#include "messages/modem/codes/rf_gsm.h"
#include "messages/modem/codes/utility.h"
#include "messages/modem/fat.h"
#include "messages/modem/misc.h"
#include "support/backup_fixture.h"
#include "support/recorded_trace.h"
#include "velk/fat.h"

namespace {

namespace fs = std::filesystem;
using simulator::Phone;

constexpr std::uint16_t kGsm = 0, kIsAlive = 8, kUtility = 14, kFat = 26, kMisc = 73, kMiscEx = 79;
constexpr std::uint32_t kOpenToWrite = 5, kStorage = 8;

class BackupThreads : public BackupFixture {
 protected:
  void Rename(const std::string& from, std::initializer_list<std::string> to) {
    const std::string content = OnPhone(from);
    phone_.With([&](Phone& phone) { phone.files.erase(from); });
    for (const std::string& path : to) Store(path, content);
  }
  void AddFolder() {
    Store("Z:\\NVRAM\\NVD_DATA\\USER_000", "");
    phone_.With([](Phone& phone) {
      auto& folders = phone.calibration.folders;
      folders.insert(folders.begin() + 1, "Z:\\NVRAM\\NVD_DATA");
    });
  }
  void HasStorage(bool has) {
    phone_.With([&](Phone& phone) {
      phone.unknown_commands.clear();
      if (!has) phone.unknown_commands.insert({kMiscEx, kStorage});
    });
  }
  // An old phone that does so spares the test five seconds.
  void RefuseMisc() { phone_.On(kMisc).Set("status", 1); }
  void ExpectRestores(decltype(VELK_RestoreCalibrationData)* form = VELK_RestoreCalibrationData) {
    const Files good = State().files;
    SetFiles(Spoilt(good));
    EXPECT_EQ(Restore(form), VELK_SUCCESS);
    EXPECT_EQ(State().files, good);
    EXPECT_TRUE(State().drives.is_restricted);
    EXPECT_TRUE(State().drives.open_files.empty());
  }
  void Move(const std::string& to) {
    fs::create_directories(fs::path(folder_ / to).parent_path());
    fs::rename(backup_, folder_ / to);
    backup_ = folder_ / to;
  }
};

TEST_F(BackupThreads, TheFullFormsBringEveryByteBack) {
  AddFolder();
  Store("Z:\\NVRAM\\NVD_DATA\\QX05_000", "the same name in another folder");
  Store("Z:\\NVRAM\\CALIBRAT\\MORE_000", "");
  Store("Z:\\@USER\\EMPTY", "");
  Settings(
      "\xEF\xBB\xBF[target backup and restore list]\r\n; a comment\r\nZ:\\@USER\\EMPTY = "
      "Z:\\@USER\\EMPTY ; a comment\r\n"
      "[Backup/Restore File Prefix-MORE]\r\nwish=more;too\r\n");
  stop_ = BOOT_STOP;
  RecordedTrace trace;
  ASSERT_EQ(Backup(), VELK_SUCCESS);
  EXPECT_EQ(progress_, "8/8");
  const std::string text = OnPc(backup_ + "/_velk_backup_res_0.txt");
  EXPECT_TRUE(text.starts_with(backup_ +
                               "/?1\n0\n148?16?69?2?35?115?21?8?1?255?1\n"
                               "1?Z:\\NVRAM\\CALIBRAT\\MORE_000?0?wish?0?" +
                               backup_ + "/Z/NVRAM/CALIBRAT/MORE_000?\n"))
      << text;
  EXPECT_TRUE(text.ends_with("?300?40?2?" + backup_ +
                             "/Z/NVRAM/NVD_IMEI/SML0_000?\n"
                             "2?Z:\\@USER\\EMPTY?0?" +
                             backup_ + "/Z/@USER/EMPTY?Z:\\@USER\\EMPTY?\n8\n"))
      << text;

  Move("elsewhere/Phone");
  ASSERT_EQ(BackupInfo(), VELK_SUCCESS);
  EXPECT_STREQ(info_.folder, "PHONE/");
  EXPECT_EQ(RestoreInfo(), VELK_RESTORE_RESULT_NOT_FOUND);
  ExpectRestores();
  trace.Expect(
      {"VELK_BackupCalibrationData_r(): Step 9: Calculate Number of Need Backup Files pass!",
       "VELK_RestoreCalibrationData_r(): Step 12: GetNumberOfNeedRestoreFiles(8) pass!"});
  EXPECT_EQ(State().calibration.copies_to_storage, 1);
  ASSERT_EQ(RestoreInfo(), VELK_SUCCESS);
  EXPECT_EQ(info_.item_count, 8u);
  EXPECT_TRUE(
      OnPc(backup_ + "/_velk_restore_res_0.txt")
          .ends_with("\n1?" + backup_ + "/Z/NVRAM/NVD_IMEI/SML0_000?" + kSml + "?300?2?40?\n8\n"));
  Move("renamed");
  EXPECT_EQ(Restore(), VELK_BACKUP_RESULT_INVALID);
  EXPECT_EQ(RestoreInfo(), VELK_RESTORE_RESULT_INVALID);
}

TEST_F(BackupThreads, ACopyWhoseFolderIsGoneTakesNoOtherFilesPlace) {
  AddFolder();
  Store("Z:\\NVRAM\\NVD_DATA\\QX05_000", std::string(2500, 'o'));
  ASSERT_EQ(Backup(), VELK_SUCCESS);
  Rename("Z:\\NVRAM\\NVD_DATA\\QX05_000", {});
  ExpectRestores();
}

TEST_F(BackupThreads, OneCopyDoesNotPassForTwoFilesOfItsName) {
  AddFolder();
  ASSERT_EQ(Backup(), VELK_SUCCESS);
  const std::string moved = "Z:\\NVRAM\\NVD_DATA\\QX05_000";
  Store(moved, OnPhone(kPathLoss));
  EXPECT_EQ(Restore(), VELK_BACKUP_FILES_MISSING);
  Rename(kPathLoss, {moved});
  ExpectRestores();
}

TEST_F(BackupThreads, CopiesOfOneNameDoNotChangePlaces) {
  // A backup may lack the second, whose IMEI this phone keeps elsewhere.
  for (const std::string path : {kPathLoss, "Z:\\NVRAM\\NVD_IMEI\\MP0B_001"}) {
    SCOPED_TRACE(path);
    const std::string name = path.substr(path.rfind('\\'));
    phone_.With([](Phone& phone) { phone = {}; });
    AddFolder();
    Store("Z:\\NVRAM\\NVD_DATA" + name, std::string(2500, 'o'));
    ASSERT_EQ(Backup(), VELK_SUCCESS);
    Rename("Z:\\NVRAM\\NVD_DATA" + name, {"Z:\\NVRAM\\B" + name});
    phone_.With([](Phone& phone) { phone.calibration.folders[1] = "Z:\\NVRAM\\B"; });
    ExpectRestores();
    Rename(path, {"Z:\\NVRAM\\A" + name});
    phone_.With([](Phone& phone) { phone.calibration.folders.push_back("Z:\\NVRAM\\A"); });
    EXPECT_EQ(Restore(), VELK_BACKUP_FILES_MISSING);
  }
}

TEST_F(BackupThreads, AListedFileOfTheSameNameStandsInNoFilesWay) {
  const std::string listed = "Z:\\@USER\\QX05_000";
  Store(listed, "listed");
  Settings("[Target Backup and Restore List]\n" + listed + '=' + listed);
  ASSERT_EQ(Backup(), VELK_SUCCESS);
  Rename(kPathLoss, {"Z:\\NVRAM\\A\\QX05_000"});
  phone_.With([](Phone& phone) { phone.calibration.folders.push_back("Z:\\NVRAM\\A"); });
  ExpectRestores();
}

TEST_F(BackupThreads, AFileMayBeListedOnceMoreInOtherCapitals) {
  std::string settings;
  for (const std::string listed : {"Z:\\@USER\\A.BIN", "Z:\\@User\\a.bin"}) {
    Store(listed, "the same file");
    settings += "[Target Backup and Restore List]\n" + listed + '=' + listed + '\n';
  }
  Settings(settings);
  ASSERT_EQ(Backup(), VELK_SUCCESS);
  ExpectRestores();
}

TEST_F(BackupThreads, ACopyThatOnlyEarlierSettingsNameIsNotForgotten) {
  const std::string path = kRamps;
  const std::string list = "[Target Backup and Restore List]\n" + path + '=' + path;
  Settings(list + "\n[Backup/Restore File Prefix-DELETE]\nx=QX06");
  ASSERT_EQ(Backup(), VELK_SUCCESS);
  ExpectRestores();
  Settings("");
  EXPECT_EQ(Restore(), VELK_BACKUP_FILES_MISSING);
  Settings(list);
  ExpectRestores();
  Settings(list + '\n' + kPathLoss + '=' + path);  // which would put one file over the other
  EXPECT_EQ(Restore(), VELK_INI_BACKUP_LIST_ERROR);
}

TEST_F(BackupThreads, FilesKeptOnceAndTwiceAreConverted) {
  ASSERT_EQ(Backup(), VELK_SUCCESS);
  Rename(kSml, {"Z:\\NVRAM\\NVD_IMEI\\SML0A000", "Z:\\NVRAM\\NVD_IMEI\\SML0B000"});
  EXPECT_EQ(Restore(), VELK_BACKUP_FILES_MISSING);
  HasStorage(false);
  ExpectRestores();
  EXPECT_EQ(progress_, "6/6");

  ASSERT_EQ(Backup(), VELK_SUCCESS);
  Rename("Z:\\NVRAM\\NVD_IMEI\\SML0A000", {});
  Rename("Z:\\NVRAM\\NVD_IMEI\\SML0B000", {kSml});
  HasStorage(true);
  ExpectRestores();
  EXPECT_EQ(progress_, "5/5");
}

TEST_F(BackupThreads, ACrossBranchFileMovesCopies) {
  AddFolder();
  ASSERT_EQ(Backup(), VELK_SUCCESS);
  Rename(kRamps, {"Z:\\NVRAM\\CALIBRAT\\QX06_001", "Z:\\NVRAM\\NVD_DATA\\QX06_002"});
  const std::string old = kRamps + std::string(":Z:\\NVRAM\\");
  for (const auto& [line, result] : std::map<std::string, int>{{"", 71},
                                                               {"\n", 119},
                                                               {old + "X?600?600?0", 119},
                                                               {old + "X? 600?600?0?", 119},
                                                               {old + "../X?600?600?0?", 119},
                                                               {old + "X?601?600?0?", 120},
                                                               {old + "X?600?600?1?", 120}}) {
    folder_.Write("phone/CrossBranch.cfg", line);
    EXPECT_EQ(Restore(), result) << line;
  }
  const std::string second = old + "NVD_DATA\\QX06_002?600?0?0?\r\n";
  folder_.Write("phone/CrossBranch.cfg", old + "NOWHERE\\QX06_001?600?600?0?\r\n" + second);
  EXPECT_EQ(Restore(), VELK_BACKUP_FILES_MISSING);
  folder_.Write("phone/CrossBranch.cfg",
                "\xEF\xBB\xBF" + old + "CALIBRAT\\QX06_001?600?600?0?\r\n" + second);
  ExpectRestores();

  // The copy doesn't get the size that a line claims.
  Store("Z:\\NVRAM\\NVD_DATA\\QX06_002", std::string(500, 'o'));
  folder_.Write("phone/CrossBranch.cfg",
                old + "CALIBRAT\\QX06_001?600?600?0?\n" + old + "NVD_DATA\\QX06_002?500?0?0?\n");
  EXPECT_EQ(Restore(), VELK_BACKUP_FILES_MISSING);
}

// As a memory stick does it.
TEST_F(BackupThreads, CopiesMayLoseTheirCapitals) {
  const std::string listed = "Z:\\@USER\\A.BIN";
  Store(listed, "listed");
  Settings("[Target Backup and Restore List]\n" + listed + '=' + listed);
  ASSERT_EQ(Backup(), VELK_SUCCESS);
  folder_.Write("phone/CrossBranch.cfg", "wrong");
  const std::string small = folder_ / "small/phone";
  for (const auto& entry : fs::recursive_directory_iterator(backup_)) {
    const std::string copy = small + sys::FoldCase(entry.path().string().substr(backup_.size()));
    fs::create_directories(fs::path(copy).parent_path());
    if (entry.is_regular_file()) fs::copy_file(entry.path(), copy);
  }
  backup_ = small;
  EXPECT_EQ(Restore(), VELK_CROSS_BRANCH_FORMAT_ERROR);
  sys::RemoveFile(small + "/crossbranch.cfg");
  ExpectRestores();
  // Nobody knows which of two it is.
  const std::string copy = small + "/z/nvram/calibrat/qx05_000";
  fs::copy_file(copy, small + "/z/nvram/calibrat/Qx05_000");
  EXPECT_EQ(Restore(), VELK_BACKUP_RESULT_INVALID);
}

TEST_F(BackupThreads, AFolderTakesOneBackupAlone) {
  // Another program begins when this one has found the folder empty.
  for (const char* const name : {"/_velk_backup_res_0.txt", "/_velk_backup_res_3.txt"}) {
    const std::string other = backup_ + name;
    phone_.On(kMisc, FT_MISC_OP_GET_IMEI_VALUE)
        .Do([other](auto&, auto&) { sys::ReplaceFile(other, "another's"); })
        .Then();
    EXPECT_EQ(Backup(), VELK_FOLDER_EMPTY_CHECK_FAILED);
    EXPECT_EQ(OnPc(other), "another's");
    EXPECT_EQ(sys::ListFolder(backup_).size(), 1u);
  }
}

// As where a drive is unmounted: its path leads to another one.
TEST_F(BackupThreads, AFolderThatGoesAwayKeepsNoHalfCopy) {
  const auto take_away = [](int, int done, void* folder) {
    if (done == 2) fs::remove_all(*static_cast<std::string*>(folder));
    return 0;
  };
  const MISC_BACKUP_REQ_T req{settings_.c_str(), backup_.c_str(), take_away, &backup_};
  EXPECT_EQ(VELK_BackupCalibrationData(&req, &stop_), VELK_BACKUP_FILE_FAILED);
  EXPECT_EQ(BackupInfo(), VELK_BACKUP_RESULT_INVALID);

  const std::string folder = folder_ / "copy";
  const auto copy_without = [&](const std::string& taken) {
    // The four files are opened once to learn their sizes.
    phone_.On(kFat, FT_FAT_OP_CLOSE).Do([closed = std::make_shared<int>(0), taken](auto&, auto&) {
      if (++*closed == 6) fs::remove_all(taken);
    });
    return VELK_FAT_CopyDirFromTarget(folder.c_str(), 1, "Z:\\NVRAM\\CALIBRAT", 1, nullptr, nullptr,
                                      nullptr);
  };
  // Another program may take the copies as they come.
  EXPECT_EQ(copy_without(folder + "/QX05_000"), VELK_SUCCESS);
  EXPECT_EQ(sys::ListFolder(folder).size(), 3u);
  EXPECT_EQ(copy_without(folder), VELK_FAILED);
  EXPECT_EQ(sys::ListFolder(folder).size(), 2u);
}

TEST_F(BackupThreads, NoOtherThreadEndsOneHalfWay) {
  std::atomic<bool> is_done = false;
  std::thread other([&] {
    FAT_DiskInfo_T disk;
    for (; !is_done; sys::Sleep(1)) VELK_FAT_GetDiskInfo('Z', &disk, nullptr);
  });
  EXPECT_EQ(Backup(), VELK_SUCCESS);
  EXPECT_EQ(Restore(), VELK_SUCCESS);
  EXPECT_EQ(VELK_FAT_CopyDirFromTarget((folder_ / "copy").c_str(), 1, "Z:\\NVRAM\\CALIBRAT", 1,
                                       nullptr, nullptr, nullptr),
            VELK_SUCCESS);
  is_done = true;
  other.join();
}

TEST_F(BackupThreads, AnotherUsersRecordBarsNoRestore) {
  ASSERT_EQ(Backup(), VELK_SUCCESS);
  folder_.Write("phone/_velk_restore_res_0.txt", "");
  fs::permissions(backup_ + "/_velk_restore_res_0.txt", fs::perms::owner_read);
  // Root may write it all the same.
  constexpr uid_t kSomebody = 12345;
  const bool is_root = chown(backup_.c_str(), kSomebody, 0) == 0;
  if (is_root) {
    ASSERT_EQ(chown(folder_.path().c_str(), kSomebody, 0), 0);
    ASSERT_EQ(setresuid(kSomebody, kSomebody, 0), 0);
  }
  EXPECT_EQ(Restore(), VELK_SUCCESS);
  ASSERT_TRUE(!is_root || setresuid(0, 0, 0) == 0);
  EXPECT_EQ(RestoreInfo(), VELK_SUCCESS);
}

TEST_F(BackupThreads, TheBasicFormsServeAnOldPhone) {
  EXPECT_EQ(Backup(VELK_BasicBackupCalibrationData), VELK_LOAD_NEEDS_NEW_API);
  phone_.With(simulator::MakeOld);
  Store("Z:\\NVRAM\\NVD_DATA\\QX0Q_000", "");
  ASSERT_EQ(Backup(VELK_BasicBackupCalibrationData), VELK_SUCCESS);
  EXPECT_EQ(progress_, "24/24");
  RefuseMisc();
  Move("elsewhere/phone");
  Rename("Z:\\NVRAM\\NVD_DATA\\MP00_000",
         {"Z:\\NVRAM\\NVD_DATA\\MP00A000", "Z:\\NVRAM\\NVD_DATA\\MP00B000"});
  ExpectRestores(VELK_BasicRestoreCalibrationData);
  EXPECT_EQ(progress_, "25/25");
}

TEST_F(BackupThreads, ANewerPhonesBackupHasOneOfTwoAdcFiles) {
  phone_.With(simulator::MakeOld);
  RefuseMisc();
  ASSERT_EQ(Backup(VELK_BasicBackupCalibrationData), VELK_SUCCESS);
  std::string result = OnPc(backup_ + "/_velk_backup_res_0.txt");
  result.replace(result.find("?0\n0\n"), 5, "?1\n0\n1?2?3?4?5?6?7?8?9?10?0\n");
  folder_.Write("phone/_velk_backup_res_0.txt", result);

  const std::string known = "Z:\\NVRAM\\NVD_DATA\\MP00_000";
  Store("Z:\\NVRAM\\NVD_DATA\\MP0w_000", OnPhone(known));
  EXPECT_EQ(Restore(VELK_BasicRestoreCalibrationData), VELK_SUCCESS);
  Rename(known, {});
  int code = 0;
  VELK_MISC_SetBackupRestoreErrorCallback(
      [](const BackupRestoreErrorRecord* error, void* code) {
        return *static_cast<int*>(code) = error->code;
      },
      &code);
  EXPECT_EQ(Restore(VELK_BasicRestoreCalibrationData), VELK_BACKUP_FILES_MISSING);
  EXPECT_EQ(code, VELK_MISC_ADC_FILE_NOT_IN_BACKUP);
}

TEST_F(BackupThreads, TheRadiosBandsTellWhichFilesAnOldPhoneMustHave) {
  phone_.With(simulator::MakeOld);
  RefuseMisc();
  Rename("Z:\\NVRAM\\NVD_DATA\\QX06_000", {"Z:\\NVRAM\\NVD_DATA\\ab12_000"});
  EXPECT_EQ(Backup(VELK_BasicBackupCalibrationData), VELK_INI_SETTINGS_ERROR);
  Settings("[Target NVRAM Backup and Restore List]\nNVRAM_EF_L1_RAMPTABLE_GSM850_LID=AB12");
  EXPECT_EQ(Backup(VELK_BasicBackupCalibrationData), VELK_SUCCESS);
  Settings(
      "[Backup and Restore Calibration Data Basic Settings]\nBackup NVRAM folder path=Z:\\NONE");
  EXPECT_EQ(Backup(VELK_BasicBackupCalibrationData), VELK_INI_SETTINGS_ERROR);

  // The oldest question alone is answered: no GSM850, and no 8-PSK.
  Settings("");
  phone_.On(kGsm).Set("param.ms_capability.ok", 0);
  EXPECT_EQ(Backup(VELK_BasicBackupCalibrationData), VELK_CAPABILITY_QUERY_FAILED);
  phone_.On(kGsm, RF_TEST_CMD_QUERY_MS_CAPABILITY)
      .Set("param.ms_capability.capability", 2)
      .Set("param.ms_capability.band_support.GSM850", 0);
  EXPECT_EQ(Backup(VELK_BasicBackupCalibrationData), VELK_SUCCESS);
  EXPECT_EQ(progress_, "15/15");

  const auto start = std::chrono::steady_clock::now();
  phone_.On(kGsm).Do([&](auto&, auto& answer) {
    answer.copies = 0;
    std::atomic_ref(stop_).store(BOOT_STOP);
  });
  EXPECT_EQ(Backup(VELK_BasicBackupCalibrationData), VELK_STOPPED_BY_USER);
  EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(3)) << "a time-out";
}

TEST_F(BackupThreads, EachWrongSectionHasItsResult) {
  const std::string file = folder_.Write("file", "x");
  for (const auto& [text, result] : std::map<std::string, int>{
           {"[Target Backup and Restore List]\nZ:\\NONE=Z:\\A", 77},
           {"[Target Backup and Restore List]\nZ:\\NVRAM\\CALIBRAT\\QX0*=Z:\\A", 77},
           {"[Target Backup and Restore List]\nno equals sign", 77},
           {"[Target Backup and Restore List]\nZ:\\NONE=", 77},
           {"[Target Backup and Restore List]\n[Target Backup and Restore List]\nZ:\\NONE=Z:\\A",
            77},
           {"[Target Backup and Restore List]\nZ:\\NVRAM\\CALIBRAT\\QX05_000=Z:\\A\n"
            "Z:\\NVRAM\\CALIBRAT\\QX06_000=Z:\\A",
            0},
           {"[Target  Backup and Restore List]\nZ:\\A=Z:\\A", 77},
           {"[Backup Restore File Prefix-DELETE]\na=QX06", 83},
           {"[-Target Backup and Restore List]\nZ:\\A=Z:\\A\n[Tool]\nTarget=1", 0},
           {"[Upload PC files to Target List]\n" + file + "=A.bin", 78},
           {"[Upload PC files to Target List]\n" + file + "=Z:\\A.bin # new", 78},
           {"[Upload PC files to Target List]\n" + file + "=Z:\\Song # 1.mp3", 0},
           {"[Upload PC files to Target List]\n" + file + "=Z:\\a|b\\A", 78},
           {"[Upload PC files to Target List]\n" + file + "=Z:\\a=b\n=", 0},
           {"[Upload PC files to Target List]\n=Z:\\A", 78},
           {"[Upload PC files to Target List]\n" + file +
                "=Z:\\A\n[IMEI]\n"
                "[Upload PC files to Target List]\n" +
                file + "=Z:\\A\n" + file + "=Z:\\B",
            0},
           {"[Upload PC folder to Target List]\n/none=Z:\\A\\", 104},
           {"[Upload PC folder to Target List]\n/none=Z:\\A", 53},
           {"[Backup/Restore File Prefix-MORE]\na=AB12 ; five", 82},
           {"[Backup/Restore File Prefix-MORE]\na=NONE", 84},
           {"[Backup/Restore File Prefix-MORE]\n=NONE", 84},
           {"[Backup/Restore File Prefix-MORE]\na=", 0},
           {"[Backup/Restore File Prefix-DELETE]\na=qx05\n[Backup/Restore File "
            "Prefix-MORE]\nb=QX05",
            83},
           {"[Backup/Restore File Prefix-DELETE]\na=NVRA", 1},
           {"[Target NVRAM Backup and Restore List]\nonly=the basic forms read this", 0}}) {
    Settings(text);
    EXPECT_EQ(Backup(), result) << text;
  }
  const MISC_BACKUP_REQ_T req{settings_.c_str(), folder_.path().c_str(), nullptr, nullptr};
  EXPECT_EQ(VELK_BackupCalibrationData(&req, &stop_), VELK_FOLDER_EMPTY_CHECK_FAILED);
  EXPECT_EQ(VELK_BackupCalibrationData(&req, nullptr), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(VELK_RestoreCalibrationDataEx_rW(0, nullptr, &stop_), VELK_INVALID_ARGUMENTS);

  const MISC_BACKUP_REQ_T nowhere{settings_.c_str(), "/none", nullptr, nullptr};
  EXPECT_EQ(VELK_BackupCalibrationData(&nowhere, &stop_), VELK_FOLDER_EMPTY_CHECK_FAILED);
  backup_ = "/none";
  EXPECT_EQ(Restore(), VELK_BACKUP_RESULT_NOT_FOUND);
  sys::RemoveFile(settings_);
  EXPECT_EQ(Restore(), VELK_INVALID_ARGUMENTS);
}

TEST_F(BackupThreads, EachRefusedQuestionHasItsResult) {
  // From the last that is asked to the first.
  for (const auto& [code, result] :
       {std::pair{FT_MISC_OP_GET_IMEI_VALUE, VELK_IMEI_READ_FAILED},
        {FT_MISC_OP_DISABLE_PATH_LIMITION, VELK_MISC_NVRAM_COLLECT_FAILED},
        {FT_MISC_OP_GET_CAL_INFO, VELK_NVRAM_MUST_BACKUP_FAILED},
        {FT_MISC_OP_GET_NVRAM_FOLDER_AMOUNT, VELK_MISC_NVRAM_FOLDER_AMOUNT_FAILED},
        {FT_MISC_OP_QUERY_NVRAM_FOLDER, VELK_NVRAM_FOLDER_PATH_FAILED},
        {FT_MISC_OP_VERIFY_NVRAM_ATTR_SETTING_COMPLETE, VELK_NVRAM_CUSTOMIZATION_ERROR},
        {FT_MISC_OP_GET_IMEI_LOC, VELK_FAILED}}) {
    phone_.On(kMisc, code).Set("status", 1);
    EXPECT_EQ(Backup(), result) << code;
  }
}

TEST_F(BackupThreads, SilenceAloneMakesNoPhoneOld) {
  phone_.On(kMisc, FT_MISC_OP_GET_IMEI_LOC).Silent().Then();
  EXPECT_EQ(Backup(VELK_BasicBackupCalibrationData), VELK_LOAD_NEEDS_NEW_API);
  phone_.On(kMisc, FT_MISC_OP_GET_IMEI_LOC).Do([&](auto&, auto& answer) {
    answer.copies = 0;
    std::atomic_ref(stop_).store(BOOT_STOP);
  });
  EXPECT_EQ(Backup(), VELK_STOPPED_BY_USER);
  phone_.On(kMisc, FT_MISC_OP_GET_IMEI_LOC).Silent();
  phone_.On(kIsAlive).Silent();
  EXPECT_EQ(Backup(VELK_BasicBackupCalibrationData), VELK_TIMEOUT);
}

TEST_F(BackupThreads, OddAnswersMakeNoOddBackup) {
  phone_.On(kMisc, FT_MISC_OP_GET_NVRAM_FOLDER_AMOUNT).Set("result.m_u1NVRAMFolderAmount", 9);
  phone_.With([](Phone& phone) { phone.calibration.imei[0].resize(8); });
  EXPECT_EQ(Backup(), VELK_SUCCESS);
  EXPECT_EQ(BackupInfo(), VELK_SUCCESS);
  EXPECT_EQ(info_.imei_location, 1u);
  phone_.On(kFat, FT_FAT_OP_FILESIZE).Set("offset", 0).Then();
  EXPECT_EQ(Backup(), VELK_BACKUP_FILE_FAILED);
  phone_.With([](Phone& phone) { phone.calibration.files.clear(); });
  EXPECT_EQ(Backup(), VELK_NVRAM_MUST_BACKUP_FAILED);
}

TEST_F(BackupThreads, AListThatLostAnAnswerLeavesNoFileOut) {
  phone_.With([](Phone& phone) { phone.drives.piece = 100; });  // an answer for each name
  std::atomic<int> lost = 0;
  const auto lose = [&](const simulator::Message& request, simulator::Answer& answer) {
    // The loss of a last one is a time-out.
    const bool goes_on =
        request.Id() == kFat
            ? request.Code() == FT_FAT_OP_FIND_FILE &&
                  answer.message.As<modem::FT_FAT_OPERATION>().last_frame == 0
            : request.Id() == kMisc && request.Code() == FT_MISC_OP_GET_CAL_INFO &&
                  answer.message.As<modem::FT_MISC_CNF>().result.m_u1LastFrame == 0;
    if (!goes_on) return;
    answer.copies = 0;
    ++lost;
  };
  // The lists are among the first thirty answers.
  for (std::size_t number = 1; number <= 30; ++number) {
    phone_.SpoilAnswer(number, lose);
    EXPECT_EQ(Backup(), VELK_SUCCESS) << number;
    EXPECT_EQ(progress_, "5/5") << number;
    phone_.TakeBackFaults();
  }
  EXPECT_GE(lost, 8);
}

TEST_F(BackupThreads, AListWithoutAnEndIsGivenUp) {
  const auto start = std::chrono::steady_clock::now();
  std::string records;
  for (int i = 0; i < 5000; ++i) records += std::string("\1\0\0QX05000\0", 11);
  phone_.On(kMisc, FT_MISC_OP_GET_CAL_INFO)
      .Set("result.m_u1LastFrame", 0)
      .Peer(records)
      .Do([](auto&, auto& answer) { answer.copies = 14; })
      .Then()
      .Do([&](auto&, auto& answer) {
        answer.copies = 0;
        std::atomic_ref(stop_).store(BOOT_STOP);
      });
  EXPECT_EQ(Backup(), VELK_NVRAM_MUST_BACKUP_FAILED);
  EXPECT_EQ(Backup(), VELK_STOPPED_BY_USER);
  EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(10)) << "a time-out";
}

TEST_F(BackupThreads, NoOtherPhoneGetsTheData) {
  ASSERT_EQ(Backup(), VELK_SUCCESS);
  phone_.With([](Phone& phone) { ++phone.calibration.imei[0][8]; });
  ExpectRestores();
  phone_.With([](Phone& phone) { ++phone.calibration.imei[0][7]; });
  phone_.ForgetRequests();
  EXPECT_EQ(Restore(), VELK_IMEI_DIFFERENT);
  EXPECT_EQ(Count(kFat, kOpenToWrite), 0);

  phone_.With([](Phone& phone) {
    phone.calibration.imei_location = 0;
    phone.calibration.sml_mark = "another";
    phone.files[kSml] = std::string(300, 'o');
  });
  const Files before = State().files;
  EXPECT_EQ(Restore(), VELK_SML_FILE_WRONG);
  EXPECT_EQ(State().files, before);
}

TEST_F(BackupThreads, AnOldBackupsSmlFileIsVerifiedToo) {
  ASSERT_EQ(Backup(), VELK_SUCCESS);
  folder_.Write(
      "phone/_velk_backup_res_0.txt",
      "/x/phone/?0\n1\n1?" + std::string(kSml) + "?300?a?0?/x/phone/Z/NVRAM/NVD_IMEI/SML0_000?\n1");
  phone_.With([](Phone& phone) {
    std::erase_if(phone.calibration.files, [](auto file) { return file.kind == 0; });
  });
  EXPECT_EQ(Restore(), VELK_SUCCESS);
  EXPECT_EQ(Count(kMisc, FT_MISC_OP_VERIFY_TEMP_SML_FILE), 1);
}

TEST_F(BackupThreads, OnlyARefusalMakesAFileReadOnly) {
  const Files good = State().files;
  const auto restart = [&] { phone_.With([](Phone& phone) { phone.drives.open_files.clear(); }); };
  ASSERT_EQ(Backup(), VELK_SUCCESS);
  phone_.With([](Phone& phone) { phone.drives.read_only = {kRamps}; });
  EXPECT_EQ(Restore(), VELK_SUCCESS);
  for (const int status : {-5, -10, -21, -22, -50, -503}) {
    phone_.On(kFat, kOpenToWrite).Set("status", status).Then();
    EXPECT_EQ(Restore(), VELK_RESTORE_FILE_FAILED) << status;
    restart();
  }

  // Nor one that the phone still has open, since the answer to that got lost.
  std::atomic<bool> is_silent = false;
  phone_.On(kFat, kOpenToWrite)
      .Do([&](auto&, auto& answer) {
        answer.copies = 0;
        is_silent = true;
      })
      .Then();
  {
    const WaitsEndWhen in_vain([&] { return is_silent.exchange(false); });
    EXPECT_EQ(Restore(), VELK_RESTORE_FILE_FAILED);
  }
  EXPECT_EQ(Restore(), VELK_RESTORE_FILE_FAILED);
  restart();
  EXPECT_EQ(Restore(), VELK_SUCCESS);
  EXPECT_EQ(State().files, good);
}

// A shorter file is written only after a restore that may have cut it.
TEST_F(BackupThreads, OnlyItsOwnRestoreExcusesAShortFile) {
  ASSERT_EQ(Backup(), VELK_SUCCESS);
  const Files good = State().files;
  const std::string own = "148?16?69?2?35?115?21?8?1?255?1";
  const std::string other = "149" + own.substr(3);
  const std::string in_fat = other.substr(0, other.size() - 1) + '0';  // which tells no phone apart
  const auto restore_after = [&](const std::string& imei, const std::string& finished_imei = "",
                                 const std::string& port = "7", int finished_age = 30) {
    const auto leave = [&](const char* name, const std::string& rest, int age) {
      const std::string path = folder_.Write(name, backup_ + "/?1\n" + port + '\n' + rest);
      fs::last_write_time(path, fs::file_time_type::clock::now() - std::chrono::seconds(age));
    };
    for (const auto& file : sys::ListFolder(backup_)) {
      if (file.name.starts_with("_velk_restore")) sys::RemoveFile(backup_ + '/' + file.name);
    }
    leave("phone/_velk_restore_res_8.txt", imei + "\n1", 60);  // ends in a line that was cut
    if (!finished_imei.empty())
      leave("phone/_velk_restore_res_9.txt", finished_imei + "\n0\n", finished_age);
    SetFiles(good);
    Store(kRamps, "cut");
    return Restore();
  };
  EXPECT_EQ(restore_after(own), VELK_SUCCESS);
  EXPECT_EQ(restore_after(in_fat), VELK_SUCCESS);
  EXPECT_EQ(restore_after(other), VELK_BACKUP_FILES_MISSING);
  EXPECT_EQ(restore_after(own, own), VELK_BACKUP_FILES_MISSING);
  EXPECT_EQ(restore_after(own, own, "7", -3600), VELK_SUCCESS);  // the clock was set back
  EXPECT_EQ(restore_after(own, other), VELK_SUCCESS);
  EXPECT_EQ(restore_after(own, in_fat), VELK_BACKUP_FILES_MISSING);  // of the same port

  // A port that was opened by its name has no number.
  phone_.With([](Phone& phone) { phone.calibration.imei_location = 0; });
  EXPECT_EQ(restore_after(in_fat, "", "0?/dev/another"), VELK_SUCCESS);
  Store(kRamps, "cut");
  EXPECT_EQ(Restore(), VELK_SUCCESS);
  EXPECT_EQ(restore_after(in_fat, "", "0?" + phone_.Device()), VELK_SUCCESS);
  Store(kRamps, "short");
  EXPECT_EQ(Restore(), VELK_BACKUP_FILES_MISSING);
}

TEST_F(BackupThreads, ARestoreThatStillRunsExcusesNoShortFile) {
  ASSERT_EQ(Backup(), VELK_SUCCESS);
  simulator::Target second;
  int handle;
  ASSERT_EQ(VELK_GetAvailableHandle(&handle), VELK_SUCCESS);
  VELK_ConnectModemRequest request = RequestFor(second);
  ASSERT_EQ(VELK_ConnectModem_r(handle, &request, nullptr), VELK_SUCCESS);
  for (simulator::Target* const target : {&phone_, &second})
    target->With([](Phone& phone) { phone.calibration.imei_location = 0; });
  second.With([](Phone& phone) { phone.files[kRamps] = "short"; });

  std::vector<VELK_RESULT> results;
  std::function<void()> restore_second = [&] {
    const MISC_RESTORE_REQ_T req{settings_.c_str(), backup_.c_str(), nullptr, nullptr};
    int stop;
    results.push_back(VELK_RestoreCalibrationData_r(handle, &req, &stop));
  };
  const auto after_a_file = [](int, int, void* restore) {
    (*static_cast<std::function<void()>*>(restore))();
    return 0;
  };
  const MISC_RESTORE_REQ_T req{settings_.c_str(), backup_.c_str(), after_a_file, &restore_second};
  EXPECT_EQ(VELK_RestoreCalibrationData(&req, &stop_), VELK_SUCCESS);
  EXPECT_EQ(results, std::vector(5, VELK_BACKUP_FILES_MISSING));
  VELK_Deinit_r(&handle);
}

TEST_F(BackupThreads, AnotherProgramsResultFileHidesNoInterruptedRestore) {
  ASSERT_EQ(Backup(), VELK_SUCCESS);
  const std::string result = backup_ + "/_velk_restore_res_0.txt";
  std::function<void(int)> after_a_file = [&](int done) {
    if (done == 1) sys::ReplaceFile(result, "another's");
    if (done == 2) stop_ = BOOT_STOP;
  };
  const auto report = [](int, int done, void* user) {
    (*static_cast<std::function<void(int)>*>(user))(done);
    return 0;
  };
  const MISC_RESTORE_REQ_T req{settings_.c_str(), backup_.c_str(), report, &after_a_file};
  EXPECT_EQ(VELK_RestoreCalibrationData(&req, &stop_), VELK_STOPPED_BY_USER);
  EXPECT_TRUE(OnPc(result).starts_with(backup_ + "/?1\n")) << OnPc(result);
}

TEST_F(BackupThreads, AToolMayOverlookWhatIsMissing) {
  static std::vector<std::string> told;
  told.clear();
  Settings("[Backup/Restore File Prefix-MORE]\nwish=NONE");
  phone_.With([](Phone& phone) { phone.calibration.files.push_back({77, 0, "GONE"}); });
  EXPECT_EQ(Backup(), VELK_NVRAM_FILES_CHECK_ERROR);
  VELK_MISC_SetBackupRestoreErrorCallback(
      [](const BackupRestoreErrorRecord* error, void*) {
        const auto& detail = error->detail;
        told.push_back(std::to_string(error->code) + ' ' +
                       (error->code == 90   ? detail.setting.key
                        : error->code == 92 ? detail.target_file.name
                        : error->code == 95 ? detail.mismatch.file.lidName
                                            : detail.calibration_file.prefix));
        return 0;
      },
      nullptr);
  ASSERT_EQ(Backup(), VELK_SUCCESS);
  Store(kRamps, "shorter, though no restore was interrupted");
  EXPECT_EQ(Restore(), VELK_SUCCESS);
  EXPECT_EQ(told, std::vector<std::string>({"89 GONE", "90 wish", "96 GONE", "90 wish",
                                            "92 " + std::string(kRamps), "95 6"}));
  EXPECT_EQ(progress_, "4/4");
}

TEST_F(BackupThreads, APackedFileMayHaveAnotherSize) {
  Store("Z:\\NVRAM\\CALIBRAT\\PACKALID", "packed");
  Store("Z:\\NVRAM\\CALIBRAT\\INFO_LID", "index");
  phone_.With([](Phone& phone) { phone.calibration.files.push_back({77, 0, "PACK"}); });
  ASSERT_EQ(Backup(), VELK_SUCCESS);
  const Files good = State().files;
  Store("Z:\\NVRAM\\CALIBRAT\\PACKALID", "packed anew");
  Store("Z:\\NVRAM\\CALIBRAT\\INFO_LID", "");
  EXPECT_EQ(Restore(), VELK_SUCCESS);
  EXPECT_EQ(State().files, good);

  Store("Z:\\NVRAM\\CALIBRAT\\PACKALID", "packed anew");
  phone_.With([](Phone& phone) { phone.drives.read_only = {"Z:\\NVRAM\\CALIBRAT\\PACKALID"}; });
  EXPECT_EQ(Restore(), VELK_SUCCESS);
}

TEST_F(BackupThreads, NoNameLeadsOutOfTheFolderOrToAnUnreadableBackup) {
  const RecordedTrace names_are_no_formats;
  phone_.With([](Phone& phone) { phone.drives.piece = 20000; });
  const Files good = State().files;
  const std::string base = "Z:\\NVRAM\\CALIBRAT\\";
  for (const auto& [name, result] :
       std::map<std::string, int>{{base + "..\\..\\..\\..\\QX05", 55},
                                  {base + "../../../../QX05", 55},
                                  {base + "QX05?1", 55},
                                  {base + "QX05\n", 55},
                                  {base + "QX05\r", 55},
                                  {base + "QX05%s%n", 0},
                                  {base + "a/QX05", 0},
                                  {"Z:/NVRAM/CALIBRAT/QX05_000", 55},
                                  {"QX05", 55},
                                  {"\\tmp\\QX05", 55},
                                  {"_:velk_backup_res_QX05.txt", 55},
                                  {base + std::string(5000, 'x') + "QX05", 55}}) {
    SetFiles(good);
    Store(name, "x");
    phone_.On(kFat, FT_FAT_OP_FIND_FILE)
        .Do([name = name](const simulator::Message&, simulator::Answer& answer) {
          answer.message.SetPayload(std::string(answer.message.Payload()) +
                                    std::string("\1\0\0\0", 4) + simulator::Utf16Of(name));
        })
        .Then();
    EXPECT_EQ(Backup(), result) << name;
    EXPECT_EQ(BackupInfo(), result == 0 ? 0 : 68) << name;
    EXPECT_EQ(sys::ListFolder(folder_.path()).size(), 2u) << name;
  }
  Settings("[Backup/Restore File Prefix-MORE]\nwhy?=USER");
  EXPECT_EQ(Backup(), VELK_BACKUP_FILE_FAILED);
  backup_ = folder_ / "a?b";
  sys::MakeFolders(backup_);
  EXPECT_EQ(Backup(), VELK_INVALID_ARGUMENTS);
}

TEST_F(BackupThreads, AResultFileIsReadAsOtherMachinesWriteIt) {
  sys::MakeFolders(backup_ + "/Z");
  folder_.Write("phone/Z/A", "12345");
  folder_.Write("outside", "12345");
  fs::create_symlink(folder_ / "outside", backup_ + "/Z/LINK");
  fs::create_symlink(folder_.path(), backup_ + "/UP");
  const auto read = [&](const std::string& rest,
                        const std::string& imei = "1?2?3?4?5?6?7?8?9?10?5") {
    folder_.Write("phone/_velk_backup_res_3.txt",
                  "C:\\Old\\Phone\\?1\r\n17\r\n" + imei + "\r\n" + rest);
    return BackupInfo();
  };
  const auto item = [](const std::string& path) {
    return "1?Z:\\" + std::string(5000, 'A') + "?5?7?0?" + path + "?\r\n";
  };
  const std::string good = item("c:\\old\\Phone\\Z\\A");
  EXPECT_EQ(BackupInfo(), VELK_BACKUP_RESULT_NOT_FOUND);
  ASSERT_EQ(read(good + "2?Z:\\A?5?C:\\Old\\Phone\\Z\\A?Z:\\B?\r\n2\r\n"), VELK_SUCCESS);
  EXPECT_STREQ(info_.folder, "PHONE\\");
  EXPECT_EQ(std::vector<unsigned>({info_.is_full, info_.com_port, info_.imei[9],
                                   info_.imei_location, info_.item_count}),
            std::vector({1u, 17u, 10u, 0u, 2u}));

  for (const std::string& rest :
       {std::string(), good, good + "2", good + "1\n" + good, "3" + good + "1",
        std::string("1?Z:\\A?4?7?0?C:\\Old\\Phone\\Z\\A?\n1")}) {
    EXPECT_EQ(read(rest), VELK_BACKUP_RESULT_INVALID) << rest.substr(0, 30);
  }
  for (const std::string path : {"..\\outside", "Z\\LINK", "UP\\outside", "Z\\NONE"}) {
    EXPECT_EQ(read(item("C:\\Old\\Phone\\" + path) + "1"), VELK_BACKUP_RESULT_INVALID) << path;
  }
  EXPECT_EQ(read(item(folder_ / "outside") + "1"), VELK_BACKUP_RESULT_INVALID);
  EXPECT_EQ(read(good + "1", "1?2?3?4?5?6?7?8?9?1"), VELK_BACKUP_RESULT_INVALID);
  folder_.Write("phone/_velk_backup_res_4.txt", "");
  EXPECT_EQ(BackupInfo(), VELK_TOO_MANY_BACKUP_RESULTS);
}

TEST_F(BackupThreads, ATargetsOwnOldCopyIsNotForgotten) {
  ASSERT_EQ(Backup(), VELK_SUCCESS);
  phone_.On(kUtility, FT_UTILCMD_CHECK_IF_FUNC_EXIST).Do([](const auto& request, auto& answer) {
    if (request.Get("cmd.CheckIfFuncExist.query_ft_msg_id") == kMiscEx) answer.copies = 0;
  });
  EXPECT_EQ(Restore(), VELK_TIMEOUT);
}

TEST_F(BackupThreads, FilesAreFoundByPattern) {
  std::uint64_t size = 0;
  std::size_t count = 0;
  EXPECT_FALSE(CheckIfPCFileExist_EX(backup_, "*.log", &size, &count));
  folder_.Write("phone/a.log", "12");
  folder_.Write("phone/b.log", "123");
  folder_.Write("phone/c.txt", "1");
  EXPECT_TRUE(CheckIfPCFileExist_EX(backup_, "*.log", &size, &count));
  EXPECT_EQ(std::tuple(size, count), std::tuple(3u, 2u));
}

TEST_F(BackupThreads, LinksAreNeitherWrittenThroughNorEmptied) {
  ASSERT_EQ(Backup(), VELK_SUCCESS);
  const std::string outside = folder_.Write("outside", "mine");
  fs::create_symlink(outside, backup_ + "/_velk_restore_res_0.txt");
  fs::create_symlink(folder_.path(), backup_ + "/Z/UP");
  folder_.Write("phone/..\\outside", "");
  EXPECT_EQ(Restore(), VELK_SUCCESS);
  Settings("[Target Backup and Restore List]\nZ:\\UP\\outside=Z:\\A");
  EXPECT_EQ(Restore(), VELK_INI_BACKUP_LIST_ERROR);
  EXPECT_EQ(VELK_DeleteAllFilesInBackupFolder(backup_.c_str()), VELK_SUCCESS);
  EXPECT_TRUE(fs::is_empty(backup_));
  EXPECT_EQ(OnPc(outside), "mine");
  EXPECT_EQ(VELK_DeleteAllFilesInBackupFolder((folder_ / "none").c_str()),
            VELK_FOLDER_REMOVE_FAILED);
}

}  // namespace
