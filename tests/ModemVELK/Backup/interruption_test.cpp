// A fault at each message of a backup and of a restore, and disks that are full or broken.
#include <linux/magic.h>
#include <sys/syscall.h>
#include <sys/vfs.h>
#include <unistd.h>

#include <atomic>
#include <cerrno>
#include <set>

#include "CommonUtility/stop_word.h"
#include "VelkHandle/confirm_wait.h"
#include "VelkHandle/handle_table.h"
#include "messages/modem/codes/files.h"
#include "support/backup_fixture.h"
#include "velk/fat.h"

namespace {

std::atomic<int> waits = 0;  // for the disk
std::atomic<bool> is_broken = false;
std::atomic<int> file_system = EXT4_SUPER_MAGIC;

}  // namespace

// In place of the C library's.
extern "C" int fsync(int descriptor) {
  ++waits;
  return static_cast<int>(syscall(SYS_fsync, descriptor));
}
extern "C" int syncfs(int descriptor) noexcept {
  ++waits;
  if (!is_broken) return static_cast<int>(syscall(SYS_syncfs, descriptor));
  errno = EIO;
  return -1;
}
extern "C" int fstatfs(int, struct statfs* status) noexcept {
  status->f_type = file_system;
  return 0;
}

namespace {

using simulator::Answer;
using simulator::Message;
using simulator::Phone;

constexpr std::uint16_t kUtility = 14, kFat = 26;

enum class Fault {
  kRefusal,
  kCut,
  kDrop,
  kStop,
  kStopInSilence,
  kCancel,
  kPulledCable,
  kPulledCableAndStop
};

class InterruptionThreads : public BackupFixture, public testing::WithParamInterface<Fault> {
 protected:
  // Small, but with a file of several pieces in both directions, and one of each kind.
  void SetUp() override {
    phone_.With([](Phone& phone) {
      phone.max_control_buffer = 2056;
      phone.files.erase(kRamps);
      phone.files.erase("Z:\\NVRAM\\CALIBRAT\\MP09_000");
      phone.files.erase("Z:\\NVRAM\\CALIBRAT\\USER_000");
      phone.files.erase("/MODEM.DB");
      phone.files["Z:\\LISTED"] = "listed";
      std::erase_if(phone.calibration.files,
                    [](auto file) { return file.lid == 6 || file.lid == 9; });
    });
    BackupFixture::SetUp();
    Settings("[Target Backup and Restore List]\nZ:\\LISTED=Z:\\LISTED");
    good_ = State().files;
    VELK_SetAPITimoutValue(20, 0);  // so long a stopped call waits for each answer
    VELK_MISC_SetBackupRestoreErrorCallback(
        [](const BackupRestoreErrorRecord* error, void* stop) {
          EXPECT_FALSE(HoldsStop(static_cast<int*>(stop))) << error->code << " is only the stop";
          return 1;
        },
        &stop_);
  }

  void Strike(const Message& request, Answer& answer) {
    was_opening_ = request.Id() == kFat && (request.Code() == FT_FAT_OP_OPEN_AND_READ ||
                                            request.Code() == FT_FAT_OP_OPEN_AND_WRITE);
    switch (GetParam()) {
      case Fault::kRefusal:
        return answer.message.Set("status", request.Id() == kFat ? -22 : 1);
      case Fault::kCut:
        if (request.Id() == kUtility) return answer.message.Set("status", 1);  // else a time-out
        if (answer.message.Payload().empty()) return answer.message.local.resize(10);
        return answer.message.peer.pop_back();
      case Fault::kDrop:
        answer.copies = 0;
        is_silent_ = true;
        return;
      case Fault::kStopInSilence:
        phone_.Hold();
        struck_ = std::chrono::steady_clock::now();
        [[fallthrough]];
      case Fault::kStop:
        return std::atomic_ref(stop_).store(BOOT_STOP);
      case Fault::kCancel:
        VELK_CancelAllBlockingCall();
        return;
      case Fault::kPulledCableAndStop:  // by a tool that sees its port go
        std::atomic_ref(stop_).store(BOOT_STOP);
        [[fallthrough]];
      case Fault::kPulledCable:
        answer.copies = 0;
        answer.hang_up = is_silent_ = true;
    }
  }

  // Nothing when the procedure has fewer answers.
  template <class Procedure>
  std::optional<VELK_RESULT> RunWithFaultAt(std::size_t number, Procedure procedure) {
    phone_.SpoilAnswer(number,
                       [this](const Message& request, Answer& answer) { Strike(request, answer); });
    is_silent_ = false;
    VELK_RESULT result;
    {
      // In place of time-outs of five and ten seconds.
      const WaitsEndWhen in_vain([this] {
        return GetParam() == Fault::kDrop
                   ? is_silent_.exchange(false)
                   : is_silent_ && !MHA::Instance().GetHandle(0).session().IsOpen();
      });
      result = procedure();
    }
    const auto end = std::chrono::steady_clock::now();
    phone_.Release();
    if (phone_.TakeBackFaults()) return std::nullopt;
    if (GetParam() >= Fault::kPulledCable) {
      VELK_DisconnectInVelkMode();
      phone_.ComeBack();
      EXPECT_EQ(Connect(), VELK_SUCCESS);
    } else {
      EXPECT_EQ(VELK_GetTargetVerInfoEx(nullptr), VELK_SUCCESS);  // the clean-up has arrived then
      // After a stop or a cancel the answer still comes, and its file is closed then.
      const std::size_t lost = was_opening_ && GetParam() < Fault::kStop ? 1 : 0;
      EXPECT_TRUE(Eventually([&] { return State().drives.open_files.size() <= lost; }));
      EXPECT_TRUE(State().drives.is_restricted);
    }
    if (GetParam() == Fault::kStopInSilence) {
      EXPECT_TRUE(result == VELK_STOPPED_BY_USER || result == VELK_BACKUP_FILE_FAILED ||
                  result == VELK_RESTORE_FILE_FAILED)
          << result;
      EXPECT_LT(end - struck_, std::chrono::seconds(2));
    }
    EXPECT_TRUE(GetParam() != Fault::kCancel || result == VELK_CANCELED) << result;
    EXPECT_TRUE(GetParam() < Fault::kPulledCable || result == VELK_COMMUNICATION_ERROR) << result;
    phone_.With([](Phone& phone) { phone.drives = {}; });
    return result;
  }

  Files good_;
  std::atomic<bool> was_opening_ = false, is_silent_ = false;
  std::chrono::steady_clock::time_point struck_;
};

TEST_P(InterruptionThreads, ABackupIsWholeOrRefused) {
  std::size_t number = 1;
  for (; const auto result = RunWithFaultAt(number, [&] { return Backup(); }); ++number) {
    SCOPED_TRACE(number);
    EXPECT_EQ(BackupInfo() == VELK_SUCCESS, result == VELK_SUCCESS);
    if (result == VELK_SUCCESS) {
      EXPECT_EQ(Copies(), good_);
    } else {
      EXPECT_EQ(Restore(), BackupInfo());
    }
  }
  EXPECT_GT(number, 30u);
}

TEST_P(InterruptionThreads, ARestoreIsCompletedByTheNext) {
  ASSERT_EQ(Backup(), VELK_SUCCESS);
  const auto spoil_and_restore = [&] {
    SetFiles(Spoilt(good_));
    return Restore();
  };
  std::size_t number = 1;
  for (; const auto result = RunWithFaultAt(number, spoil_and_restore); ++number) {
    SCOPED_TRACE(number);
    if (result != VELK_SUCCESS) {
      EXPECT_EQ(Restore(), VELK_SUCCESS);
    }
    Files files = State().files;
    // Nobody could ask to delete it.
    if (GetParam() >= Fault::kCancel) files.erase("Z:\\NVRAM\\NVD_IMEI\\msml_0");
    EXPECT_EQ(files, good_);
  }
  EXPECT_GT(number, 40u);
  EXPECT_EQ(Copies(), good_);
}

INSTANTIATE_TEST_SUITE_P(Faults, InterruptionThreads,
                         testing::Values(Fault::kRefusal, Fault::kCut, Fault::kDrop, Fault::kStop,
                                         Fault::kStopInSilence, Fault::kCancel, Fault::kPulledCable,
                                         Fault::kPulledCableAndStop));

using FullDiskThreads = BackupFixture;

TEST_F(FullDiskThreads, OnThisMachine) {
  Store(kPathLoss, Pattern(2500));
  const Files good = State().files;
  Store("Z:\\NVRAM\\CALIBRAT\\MP09_000", "");
  Store(kPathLoss, "");
  Store(kRamps, "");
  ASSERT_EQ(Backup(), VELK_SUCCESS);
  const std::size_t whole = OnPc(backup_ + "/_velk_backup_res_0.txt").size();
  for (const std::size_t room : {std::size_t{10}, whole - 10, whole - 1}) {
    const FileSizeLimit full(room);
    EXPECT_EQ(Backup(), VELK_BACKUP_RESULT_WRITE_FAILED) << room;
    EXPECT_NE(BackupInfo(), VELK_SUCCESS);
    EXPECT_EQ(sys::ListFolder(backup_).empty(), room == 10);
  }
  SetFiles(good);
  {
    const FileSizeLimit full(2499);
    EXPECT_EQ(Backup(), VELK_BACKUP_FILE_FAILED);
  }

  ASSERT_EQ(Backup(), VELK_SUCCESS);
  SetFiles(Spoilt(good));
  {
    const FileSizeLimit full(10);
    EXPECT_EQ(Restore(), VELK_FAILED);
  }
  EXPECT_EQ(State().files, Spoilt(good));
  {
    const FileSizeLimit full(backup_.size() + 100);
    EXPECT_EQ(Restore(), VELK_RESTORE_RESULT_WRITE_FAILED);
  }
  EXPECT_EQ(State().files, good);
}

TEST_F(FullDiskThreads, ManyNewFilesWaitForTheDiskOnce) {
  const std::string copy = folder_ / "copy";
  const auto copy_folder = [&] {
    waits = 0;
    return VELK_FAT_CopyDirFromTarget(copy.c_str(), 1, "Z:\\NVRAM\\CALIBRAT", 1, nullptr, nullptr,
                                      nullptr);
  };
  is_broken = true;
  EXPECT_EQ(Backup(), VELK_BACKUP_FILE_FAILED);
  EXPECT_NE(BackupInfo(), VELK_SUCCESS);
  EXPECT_EQ(copy_folder(), VELK_FAILED);
  is_broken = false;

  waits = 0;
  EXPECT_EQ(Backup(), VELK_SUCCESS);
  const int together = waits;
  std::filesystem::remove_all(copy);
  EXPECT_EQ(copy_folder(), VELK_SUCCESS);
  EXPECT_EQ(waits, 2);
  // What replaces an old file is whole before.
  EXPECT_EQ(copy_folder(), VELK_SUCCESS);
  EXPECT_EQ(waits, 8);

  // Where that may pass over a lost file, each waits on its own.
  file_system = FUSE_SUPER_MAGIC;
  is_broken = true;
  waits = 0;
  EXPECT_EQ(Backup(), VELK_SUCCESS);
  EXPECT_EQ(waits - together, 2 * static_cast<int>(Copies().size()) - 2);
  is_broken = false;
  file_system = EXT4_SUPER_MAGIC;
}

TEST_F(FullDiskThreads, OnTheTarget) {
  Store("Z:\\LISTED", Pattern(2000));
  Settings("[Target Backup and Restore List]\nZ:\\LISTED=Z:\\LISTED");
  ASSERT_EQ(Backup(), VELK_SUCCESS);
  const Files good = State().files;
  std::set<int> results;
  for (std::uint32_t clusters = 0; clusters <= 16; ++clusters) {
    SetFiles(Spoilt(good));
    Store("Z:\\LISTED", "");
    phone_.With([=](Phone& phone) { phone.drives.clusters = clusters; });
    const VELK_RESULT result = Restore();
    EXPECT_TRUE(result != VELK_SUCCESS || State().files == good) << clusters;
    results.insert(result);
  }
  EXPECT_EQ(results, std::set({0, 43, 70}));
  phone_.On(kFat, FT_FAT_OP_WRITE).Then().Set("status", -22);
  EXPECT_EQ(Restore(), VELK_RESTORE_FILE_FAILED);
}

}  // namespace
