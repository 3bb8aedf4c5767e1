#include "velk/fat.h"

#include <atomic>
#include <thread>
#include <vector>

#include "System/text.h"
#include "support/bytes.h"
#include "support/phone_with_files.h"
#include "velk/fat_wide.h"

namespace {

using simulator::Phone;
using simulator::Utf16Of;

constexpr std::uint16_t kFat = 26;
constexpr std::uint32_t kRead = 2, kWrite = 4, kDelete = 10, kFind = 12, kFindRecursive = 13,
                        kDiskInfo = 15;

class FatThreads : public PhoneWithFiles {
 protected:
  int Open(const char* path, FAT_OPEN_MODE mode) {
    int file = -1;
    EXPECT_EQ(VELK_FAT_Open(path, mode, &file, nullptr), VELK_SUCCESS);
    return file;
  }
  int FileWith(const std::string& content) {
    Store("Z:\\A", content);
    return Open("Z:\\A", FAT_OPEN_READ);
  }
  VELK_RESULT ReadTo(int file, const std::string& path) {
    return VELK_FAT_Read_To_File(file, path.c_str(), nullptr, nullptr, nullptr);
  }
  VELK_RESULT Find() { return VELK_FAT_Find_Start("Z:\\D", "*", FAT_FIND_FILE, &list_, nullptr); }

  static int Report(unsigned char percent, int, int, short, void* user) {
    static_cast<FatThreads*>(user)->percents_.push_back(percent);
    return 0;
  }

  std::vector<int> percents_;
  int list_ = 0;
};

TEST_F(FatThreads, FilesOfAnySizeTravelBothWays) {
  for (const int size : {0, 1, 2048, 38400, 70000}) {
    SCOPED_TRACE(size);
    const std::string content = Pattern(size);
    int file = Open("Z:\\A", FAT_OPEN_WRITE);
    EXPECT_EQ(VELK_FAT_Write(file, content.data(), size, nullptr, nullptr, nullptr), 0);
    EXPECT_EQ(VELK_FAT_Close(&file, nullptr), 0);
    EXPECT_EQ(file, -1);

    file = Open("Z:\\A", FAT_OPEN_READ);
    std::string buffer(size, '?');
    percents_.clear();
    EXPECT_EQ(VELK_FAT_UTF_Read(file, buffer.data(), size, Report, this, nullptr), 0);
    EXPECT_EQ(buffer, content);
    EXPECT_EQ(percents_.size(), size == 0 ? 0 : std::max(size / 3840, 1));
    EXPECT_TRUE(size != 38400 ||
                percents_ == std::vector({10, 20, 30, 40, 50, 60, 70, 80, 90, 100}));

    const std::string copy = folder_.Write("ü", "old");
    const std::wstring wide = sys::Widen(folder_.path()) + L"ü";
    EXPECT_EQ(VELK_FAT_UTF_Read_To_File(file, wide.c_str(), nullptr, nullptr, nullptr), 0);
    file = Open("Z:\\B", FAT_OPEN_WRITE);
    EXPECT_EQ(VELK_FAT_Write_By_File(file, copy.c_str(), nullptr, nullptr, nullptr), 0);
    EXPECT_EQ(VELK_FAT_Close(&file, nullptr), 0);
    EXPECT_EQ(OnPhone("Z:\\B"), content);
  }
}

TEST_F(FatThreads, RequestsHaveTheirCodesAndPaths) {
  int number;
  int16_t token = -1;
  FAT_DiskInfo_T disk;
  const auto expect = [&](VELK_RESULT result, VELK_RESULT expected, int code,
                          const std::string& data) {
    const simulator::Message request = phone_.Requests().back();
    EXPECT_EQ(result, expected) << code;
    EXPECT_EQ(request.local[8], code);
    EXPECT_EQ(request.Payload(), data);
  };
  const std::string a = Utf16Of("Z:\\a"), b = Utf16Of("Z:\\b"), root = Bytes("5A00 3A00 5C00 0000");
  expect(VELK_FAT_UTF_Open(L"Z:\\a", FAT_OPEN_MODE{7}, &number, &token), VELK_FAT_FILE_NOT_FOUND, 3,
         a);
  EXPECT_EQ(token, phone_.Requests().back().Token());
  expect(VELK_FAT_Open("Z:\\a", FAT_OPEN_WRITE, &number, nullptr), VELK_SUCCESS, 5, a);
  expect(VELK_FAT_GetFileSize(77, &number, nullptr), VELK_FAT_INVALID_FILE_HANDLE, 9, "");
  expect(VELK_FAT_Close(&number, nullptr), VELK_SUCCESS, 8, "");
  expect(VELK_FAT_Move("Z:\\a", "Z:\\b", nullptr), VELK_SUCCESS, 11, a + b);
  expect(VELK_FAT_UTF_DeleteEx(L"Z:\\b", nullptr, nullptr), VELK_SUCCESS, 10, b);
  expect(VELK_FAT_RemoveDir("Z:\\a"), VELK_FAT_PATH_NOT_FOUND, 16, a);
  expect(VELK_FAT_Find_Start("Z:\\a", "Z:\\b", FAT_FIND_MODE{7}, &number, nullptr),
         VELK_FAT_FILE_NOT_FOUND, 14, a + b);
  expect(VELK_FAT_GetDiskInfo('Z', &disk, nullptr), VELK_SUCCESS, 15, root);
  expect(VELK_FAT_UTF_GetDriveType(10000, L'Z', &number), VELK_SUCCESS, 17, root);
  EXPECT_EQ(number, FAT_DRIVE_NAND);
  EXPECT_EQ(disk.TotalSize, 32u << 20);

  for (const auto& [status, result] : std::map<int, int>{{-3, 17},
                                                         {-4, 20},
                                                         {-5, 23},
                                                         {-7, 14},
                                                         {-16, 22},
                                                         {-21, 16},
                                                         {-22, 15},
                                                         {-50, 32},
                                                         {-500, 40},
                                                         {-501, 41},
                                                         {-502, 42},
                                                         {-503, 80}}) {
    phone_.On(kFat).Set("status", status);
    EXPECT_EQ(VELK_FAT_Delete("Z:\\a", nullptr), result);
  }
}

TEST_F(FatThreads, OnlyNamesThatExistMayBeNoUtf8) {
  const char* const path = "Z:\\M\xFCller";
  int file;
  Store(path, "1");
  phone_.ForgetRequests();
  EXPECT_EQ(VELK_FAT_Open(path, FAT_OPEN_WRITE, &file, nullptr), VELK_FAILED);
  EXPECT_EQ(VELK_FAT_Move("Z:\\a", path, nullptr), VELK_FAILED);
  EXPECT_TRUE(phone_.Requests().empty());
  EXPECT_EQ(VELK_FAT_Delete(path, nullptr), VELK_SUCCESS);
}

TEST_F(FatThreads, BadArgumentsSendNothing) {
  int number;
  phone_.ForgetRequests();
  const std::string empty = folder_.Write("empty", "");
  FAT_FILE_INFO_REQ_EX_T space{'Z', "file", ""};
  EXPECT_EQ(VELK_FAT_Open("", FAT_OPEN_READ, &number, nullptr), 1);
  EXPECT_EQ(VELK_FAT_UTF_Open(L"", FAT_OPEN_READ, &number, nullptr), 10);
  EXPECT_EQ(VELK_FAT_Open("Z:\\a", FAT_OPEN_READ, nullptr, nullptr), 10);
  EXPECT_EQ(VELK_FAT_Open_r(9, "Z:\\a", FAT_OPEN_READ, &number, nullptr), 13);
  EXPECT_EQ(VELK_FAT_Open(std::string(16380, 'a').c_str(), FAT_OPEN_READ, &number, nullptr), 1);
  EXPECT_EQ(VELK_FAT_UTF_Move(L"Z:\\a", nullptr, nullptr), 10);
  EXPECT_EQ(VELK_FAT_Close(nullptr, nullptr), 10);
  EXPECT_EQ(VELK_FAT_Read(1, nullptr, 5, nullptr, nullptr, nullptr), 10);
  EXPECT_EQ(VELK_FAT_Write(1, "a", -1, nullptr, nullptr, nullptr), 10);
  EXPECT_EQ(ReadTo(1, folder_ / "no/folder"), 10);
  EXPECT_EQ(VELK_FAT_Write_By_File(1, (folder_ / "none").c_str(), nullptr, nullptr, nullptr), 10);
  EXPECT_EQ(VELK_FAT_Write_By_File_Ex(1, empty.c_str(), nullptr, nullptr, nullptr, nullptr), 103);
  EXPECT_EQ(VELK_FAT_GetDriveType(1, '1', &number), 10);
  EXPECT_EQ(VELK_FAT_GetDriveType(1, 0, &number), 1);
  EXPECT_EQ(VELK_FAT_CheckEnoughSpaceEx(&space), 10);
  EXPECT_TRUE(phone_.Requests().empty());
}

TEST_F(FatThreads, AFailedReadLeavesTheOldFile) {
  const int file = FileWith(Pattern(5000));
  const std::string path = folder_.Write("copy", "old");
  {
    const FileSizeLimit full(4999);
    EXPECT_EQ(ReadTo(file, path), VELK_FAILED);
  }
  phone_.On(kFat, kRead).Then().Set("last_frame", 1);
  EXPECT_EQ(ReadTo(file, path), VELK_FAILED);
  phone_.On(kFat, kRead).Then().Peer("");
  EXPECT_EQ(ReadTo(file, path), VELK_FAILED);
  phone_.On(kFat, kRead).Then().Set("status", -16);
  EXPECT_EQ(ReadTo(file, path), VELK_FAT_ACCESS_DENIED);
  EXPECT_EQ(OnPc(path), "old");
  EXPECT_EQ(sys::ListFolder(folder_.path()).size(), 1u);
}

TEST_F(FatThreads, ABufferIsNeverOverrun) {
  const int file = FileWith(Pattern(5000));
  for (const int room : {0, 2048, 4999}) {
    std::vector<char> buffer(room + 1, '!');
    EXPECT_EQ(VELK_FAT_Read(file, buffer.data(), room, nullptr, nullptr, nullptr), 5);
    EXPECT_EQ(buffer.back(), '!');
  }
  phone_.With([](Phone& phone) { phone.drives.piece = 5000; });
  EXPECT_EQ(ReadTo(file, folder_ / "copy"), 0);
  EXPECT_EQ(OnPc(folder_ / "copy"), Pattern(5000));
}

TEST_F(FatThreads, AWrongOffsetIsAskedAgainEightTimes) {
  const std::string content = Pattern(40000);
  const int file = Open("Z:\\A", FAT_OPEN_WRITE);
  phone_.On(kFat, kWrite).Then().Set("offset", 0).Then();
  EXPECT_EQ(VELK_FAT_Write(file, content.data(), 40000, nullptr, nullptr, nullptr), 0);
  EXPECT_EQ(OnPhone("Z:\\A"), content);
  EXPECT_EQ(Count(kFat, kWrite), 3);

  phone_.On(kFat, kRead).Set("offset", 1);
  EXPECT_EQ(ReadTo(file, folder_ / "copy"), VELK_FAILED);
  EXPECT_EQ(Count(kFat, kRead), 9);
}

TEST_F(FatThreads, ATransferAdmitsOnlyItsOwnThreadAndHeedsTheStopWord) {
  const int file = FileWith(Pattern(20000));
  int stop = BOOT_STOP;
  VELK_SetAPITimoutValue(20, 0);
  phone_.On(kFat, kDelete).After(std::chrono::milliseconds(200));
  const auto progress = [](unsigned char, int, int, short, void* word) {
    *static_cast<int*>(word) = BOOT_STOP;
    EXPECT_EQ(VELK_FAT_Delete("Z:\\none", nullptr), VELK_FAT_FILE_NOT_FOUND) << "not stopped";
    std::thread([] { EXPECT_EQ(VELK_FAT_Delete("Z:\\none", nullptr), VELK_BUSY); }).join();
    return 0;
  };
  EXPECT_EQ(
      VELK_FAT_Read_To_File_Ex(file, (folder_ / "copy").c_str(), progress, &stop, nullptr, &stop),
      59);
  EXPECT_EQ(Count(kFat, kRead), 2);
  std::thread([] { EXPECT_EQ(VELK_FAT_Delete("Z:\\A", nullptr), 0); }).join();
}

TEST_F(FatThreads, TheStopWordIsHeardWhileThePhoneIsSilent) {
  Store("Z:\\D\\a", Pattern(3000));
  Store("Z:\\D\\S\\b", "b");
  const std::string pc = folder_ / "tree";
  const std::set<VELK_RESULT> stopped{VELK_STOPPED_BY_USER};
  EXPECT_EQ(StopInSilence([&](int* stop) {
              return VELK_FAT_CopyDirFromTarget(pc.c_str(), 1, "Z:\\D", 4, nullptr, nullptr, stop);
            }),
            stopped);
  EXPECT_EQ(StopInSilence([&](int* stop) {
              return VELK_FAT_CopyDirFromPc("C:\\E", 4, pc.c_str(), 1, nullptr, nullptr, stop);
            }),
            stopped);
  const std::string copy = pc + "/a";
  const int source = Open("Z:\\D\\a", FAT_OPEN_READ), target = Open("C:\\a", FAT_OPEN_WRITE);
  EXPECT_EQ(StopInSilence([&](int* stop) {
              return VELK_FAT_Read_To_File_Ex(source, copy.c_str(), nullptr, nullptr, nullptr,
                                              stop);
            }),
            stopped);
  EXPECT_EQ(StopInSilence([&](int* stop) {
              return VELK_FAT_Write_By_File_Ex(target, copy.c_str(), nullptr, nullptr, nullptr,
                                               stop);
            }),
            stopped);

  // Nor does it wait for a thread that waits for the phone.
  phone_.Hold();
  std::thread other([] { VELK_FAT_Delete("Z:\\none", nullptr); });
  phone_.WaitForRequest(kFat, kDelete);
  int stop = BOOT_STOP;
  EXPECT_EQ(VELK_FAT_CopyDirFromPc("C:\\E", 4, pc.c_str(), 1, nullptr, nullptr, &stop),
            VELK_STOPPED_BY_USER);
  phone_.Release();
  other.join();
}

// People stop a call when the phone hangs, which may be the line's fault.
TEST_F(FatThreads, HalfAnAnswerCostsOnlyTheCallThatIsStopped) {
  int file = FileWith(Pattern(5000)), stop = 0;
  phone_.On(kFat, kRead).CutFrame(40).Do([&](auto&, auto&) {
    std::atomic_ref(stop).store(BOOT_STOP);
  });
  EXPECT_EQ(
      VELK_FAT_Read_To_File_Ex(file, (folder_ / "copy").c_str(), nullptr, nullptr, nullptr, &stop),
      VELK_STOPPED_BY_USER);
  EXPECT_EQ(VELK_FAT_Close(&file, nullptr), VELK_SUCCESS);
}

TEST_F(FatThreads, AListComesInSeveralAnswersAndIsSorted) {
  const std::string b = Bytes("10000000") + Utf16Of("b");
  phone_.On(kFat, kFind)
      .Set("status", 0)
      .Peer(b + b + std::string(6, '\0'))
      .Twice()
      .Also()
      .Set("last_frame", 1)
      .Peer(Bytes("20000000") + Utf16Of("a23456789012"));
  ASSERT_EQ(Find(), 0);
  char name[20];
  wchar_t wide[20];
  int size;
  EXPECT_EQ(VELK_FAT_Find_Prev(list_), 1);
  EXPECT_EQ(VELK_FAT_Find_GetFileInfo(list_, name, 8, &size), 0);
  EXPECT_STREQ(name, "a234567");
  EXPECT_EQ(size, 32);
  for (const auto& [room, length] :
       std::map<int, std::size_t>{{1, 0}, {10, 8}, {11, 8}, {12, 10}, {13, 12}}) {
    EXPECT_EQ(VELK_FAT_UTF_Find_GetFileInfo(list_, wide, room, nullptr), 0);
    EXPECT_EQ(std::wcslen(wide), length);
  }
  EXPECT_EQ(VELK_FAT_Find_Next(list_), 0);
  EXPECT_EQ(VELK_FAT_Find_Next(list_), 0);
  EXPECT_EQ(VELK_FAT_Find_Next(list_), 1);
  EXPECT_EQ(VELK_FAT_Find_GetFileInfo(list_, name, 20, &size), 0);
  EXPECT_STREQ(name, "b");
  const int closed = list_;
  EXPECT_EQ(VELK_FAT_Find_Close(&list_), 0);
  EXPECT_EQ(VELK_FAT_Find_Close(&list_), 10);
  EXPECT_EQ(VELK_FAT_Find_Head(closed), 10);
}

TEST_F(FatThreads, ADamagedListIsNoList) {
  const std::string good = Bytes("01000000") + Utf16Of("a");
  for (const char* rest : {"02", "02000000 6200", "02000000 0000"}) {
    phone_.On(kFat, kFind).Set("status", 0).Set("last_frame", 1).Peer(good + Bytes(rest));
    EXPECT_EQ(Find(), VELK_FAILED) << rest;
  }
  phone_.On(kFat, kFind).Set("status", 0).Peer(good).Also().Set("last_frame", 1);
  EXPECT_EQ(Find(), VELK_FAT_FILE_NOT_FOUND);
  // Nor is one without an end.
  phone_.On(kFat, kFind)
      .Set("status", 0)
      .Peer(Bytes("01000000") + Utf16Of(std::string(30000, 'a')))
      .Do([](auto&, auto& answer) { answer.copies = 1200; });
  EXPECT_EQ(Find(), VELK_FAILED);
  EXPECT_EQ(list_, 0);
}

TEST_F(FatThreads, DiskSizesAreReckonedIn64Bits) {
  const auto tell = [&](int type, int sectors, std::int64_t free) {
    phone_.On(kFat, kDiskInfo)
        .Peer("FT_FAT_DiskInfo_T", {{"Type", type},
                                    {"SectorsPerCluster", sectors},
                                    {"TotalClusters", 4000000},
                                    {"FreeClusters", free}});
  };
  FAT_DiskInfo_T small;
  FAT_DiskInfo_EX_T large;
  tell(32, 4, 1);
  EXPECT_EQ(VELK_FAT_GetDiskInfo('Z', &small, nullptr), 114);
  EXPECT_EQ(VELK_FAT_GetDiskInfo_Ex('Z', &large, nullptr), 0);
  EXPECT_EQ(std::vector<std::int64_t>(
                {large.Type, large.TotalSize_high, large.TotalSize_low, large.FreeSpace_low}),
            std::vector<std::int64_t>({2, 1, 3897032704, 2048}));

  const std::string path = folder_.Write("file", Pattern(4097));
  FAT_FILE_INFO_REQ_EX_T req{'Z', path.c_str(), "Z:\\A"};
  tell(16, 8, 1);
  EXPECT_EQ(VELK_FAT_CheckEnoughSpaceEx(&req), 43);
  Store("Z:\\A", "1");
  EXPECT_EQ(VELK_FAT_CheckEnoughSpaceEx(&req), 0);
  FAT_FILE_INFO_REQ_T whole_folder{'Z', folder_.path().c_str()};
  EXPECT_EQ(VELK_FAT_CheckEnoughSpace(&whole_folder), 43);
  tell(16, 8, 0x80000000);
  EXPECT_EQ(VELK_FAT_CheckEnoughSpace(&whole_folder), 0);
  tell(16, 0, 1);
  EXPECT_EQ(VELK_FAT_CheckEnoughSpaceEx(&req), 14);
  tell(24, 1, 1);
  EXPECT_EQ(VELK_FAT_GetDiskInfo_Ex('Z', &large, nullptr), 14);
  EXPECT_EQ(VELK_FAT_CheckEnoughSpaceEx(&req), 1);
  phone_.On(kFat, kDiskInfo).Peer(Bytes("10000000"));
  EXPECT_EQ(VELK_FAT_GetDiskInfo_Ex('Z', &large, nullptr), 8);
  EXPECT_TRUE(State().drives.open_files.empty());
}

TEST_F(FatThreads, FoldersAreCopiedBothWays) {
  const std::string pc = folder_ / "tree";
  const auto from_target = [&] {
    return VELK_FAT_CopyDirFromTarget(pc.c_str(), 1, "Z:\\D", 4, Report, this, nullptr);
  };
  const auto from_pc = [&] {
    return VELK_FAT_CopyDirFromPc("C:\\E", 4, pc.c_str(), 1, nullptr, nullptr, nullptr);
  };
  EXPECT_EQ(from_target(), 100);
  EXPECT_EQ(from_pc(), 100);
  Store("Z:\\D\\a", Pattern(1000));
  Store("Z:\\D\\S\\b", Pattern(3000));
  EXPECT_EQ(from_target(), 0);
  EXPECT_EQ(percents_, std::vector({75, 100}));
  EXPECT_EQ(from_pc(), 0);
  EXPECT_EQ(OnPhone("C:\\E\\S\\b"), Pattern(3000));

  sys::RemoveFile(pc + "/S/b");
  phone_.With([](Phone& phone) { phone.drives.piece = 20; });  // an answer for each name
  phone_.SpoilAnswer(
      1, [](const simulator::Message&, simulator::Answer& answer) { answer.copies = 0; });
  EXPECT_EQ(from_target(), 0);
  EXPECT_EQ(OnPc(pc + "/S/b"), Pattern(3000));

  // Each of two lists lacks another file, and the second has one twice.
  const auto found = [](const std::string& name) { return Bytes("01000000") + Utf16Of(name); };
  phone_.On(kFat, kFindRecursive)
      .Set("last_frame", 1)
      .Peer(found("Z:\\D\\a"))
      .Then()
      .Set("last_frame", 1)
      .Peer(found("Z:\\D\\S\\b") + found("Z:\\D\\S\\b"));
  percents_.clear();
  EXPECT_EQ(from_target(), 0);
  EXPECT_EQ(percents_, std::vector({75, 100}));

  folder_.Write("tree/a", "");
  EXPECT_EQ(from_pc(), 103);
  EXPECT_EQ(OnPhone("C:\\E\\a"), Pattern(1000));
  EXPECT_TRUE(State().drives.open_files.empty());
}

}  // namespace
