#include "velk/upload.h"

#include <atomic>
#include <vector>

#include "ModemVELK/Backup/unexported.h"
#include "VelkHandle/confirm_wait.h"
#include "messages/modem/codes/misc.h"
#include "messages/modem/codes/utility.h"
#include "support/backup_fixture.h"
#include "support/bytes.h"

namespace {

using simulator::Phone;
using Texts = std::vector<std::string>;

constexpr std::uint16_t kUtility = 14, kMisc = 73;
constexpr std::uint32_t kSetImei = 9, kSetMac = 31;

class UploadThreads : public BackupFixture {
 protected:
  void SetUp() override {
    BackupFixture::SetUp();
    folder_.Write("phone/tone", Pattern(3000));
  }

  VELK_RESULT Upload(const std::string& settings, bool has_callbacks = true) {
    Settings(settings);
    told_.clear();
    MISC_UPLOAD_REQ_EX2_T req{settings_.c_str(), Report, this,    TellImeis, &told_,
                              TellBytes,         &told_, TellMac, &told_};
    if (!has_callbacks) req.imei_result = nullptr, req.mac_result = nullptr;
    return VELK_UploadFilesToTarget_Ex2(&req, &stop_);
  }
  static void TellImeis(unsigned count, const char* values[], const char* states[], void* told) {
    for (unsigned i = 0; i < count; ++i) {
      if (values[i] != nullptr)
        static_cast<Texts*>(told)->push_back(std::to_string(i + 1) + ' ' + states[i]);
    }
  }
  static void TellMac(const char* message, const char*, void* told) {
    static_cast<Texts*>(told)->push_back(message);
  }
  static int TellBytes(unsigned char percent, int done, int, short, void* told) {
    static_cast<Texts*>(told)->push_back(std::to_string(percent) + "% " + std::to_string(done));
    return 0;
  }

  const std::string file_ =
      "[Upload PC files to Target List]\n" + folder_.Write("logo", Pattern(1000)) + "=Z:\\LOGO\n";
  const std::string tones_ = "[Upload PC folder to Target List]\n" + backup_ + "=C:\\Audio\n";
  const std::string imei_ = "[IMEI]\nimei2=49015420323751X\n";
  const std::string mac_ = "[WIFI MAC ADDR]\nother=1\nMac Addr=00-11-22-aa-BB-FF\n";
  Texts told_;
};

TEST_F(UploadThreads, WritesAllThatTheSettingsName) {
  ASSERT_EQ(Upload(tones_ + mac_ + file_ + imei_), VELK_SUCCESS);
  EXPECT_EQ(told_, Texts({"2 Set IMEI OK", "Set Wifi MAC ADDR 00-11-22-aa-BB-FF is successful",
                          "25% 1000", "100% 4000"}));
  EXPECT_EQ(progress_, "2/2");
  EXPECT_EQ(OnPhone("Z:\\LOGO"), Pattern(1000));
  EXPECT_EQ(OnPhone("C:\\Audio\\tone"), Pattern(3000));
  EXPECT_EQ(State().calibration.imei[1], Bytes("94 10 45 02 23 73 15 08 FF FF"));
  EXPECT_EQ(State().calibration.mac, Bytes("00 11 22 AA BB FF"));
}

TEST_F(UploadThreads, NoFileIsEmptiedForASourceThatWontDo) {
  Store("Z:\\LOGO", "old");
  stop_ = BOOT_STOP;
  EXPECT_EQ(Upload(file_), VELK_STOPPED_BY_USER);
  stop_ = 0;
  phone_.With([](Phone& phone) { phone.drives.clusters = 0; });
  EXPECT_EQ(Upload(file_), VELK_FAT_NOT_ENOUGH_SPACE);
  folder_.Write("logo", "");
  EXPECT_EQ(Upload(file_), VELK_RESTORE_FILE_FAILED);
  sys::RemoveFile(folder_ / "logo");
  EXPECT_EQ(Upload(file_), VELK_INI_SETTINGS_ERROR);
  EXPECT_EQ(Upload(file_ + "a=Z:\\"), VELK_INI_UPLOAD_FILES_ERROR);
  EXPECT_EQ(OnPhone("Z:\\LOGO"), "old");
}

TEST_F(UploadThreads, TheStopWordIsHeardWhileThePhoneIsSilent) {
  const auto upload = [&](const std::string& settings) {
    Settings(settings);
    return StopInSilence([&](int* stop) {
      MISC_UPLOAD_REQ_EX2_T req{};
      req.m_pIniFilePath = settings_.c_str();
      req.imei_result = TellImeis, req.imei_result_user = &told_;
      req.mac_result = TellMac, req.mac_result_user = &told_;
      return VELK_UploadFilesToTarget_Ex2(&req, stop);
    });
  };
  EXPECT_EQ(upload(imei_), std::set({VELK_STOPPED_BY_USER}));
  EXPECT_EQ(upload(mac_), std::set({VELK_STOPPED_BY_USER}));
  EXPECT_EQ(told_, Texts({"2 Set IMEI OK", "Set Wifi MAC ADDR 00-11-22-aa-BB-FF is successful"}))
      << "nothing of the calls that were stopped: the phone may have written it";
  EXPECT_EQ(upload(tones_ + mac_ + file_),
            std::set({VELK_STOPPED_BY_USER, VELK_RESTORE_FILE_FAILED}));
}

TEST_F(UploadThreads, AFailedImeiIsToldToTheCallbackOrIsTheResult) {
  const std::string imeis =
      "[IMEI]\nIMEI1=490154203237517\nIMEI2=4901542032375180\nIMEI10=49015420323751\n";
  EXPECT_EQ(Upload(imeis), VELK_SUCCESS);
  EXPECT_EQ(told_, Texts({"1 IMEI Check Digit Error", "2 Invalid IMEI",
                          "10 Requested IMEI Record Number Exceeds Limit on Target"}));
  EXPECT_EQ(Upload(imeis + file_, false), VELK_IMEI_CHECK_DIGIT_ERROR);
  EXPECT_EQ(OnPhone("Z:\\LOGO"), Pattern(1000));
  EXPECT_EQ(Count(kMisc, kSetImei), 0);
  for (const auto& [status, text] : std::map<int, std::string>{{8, "2 NVRAM lock is enabled"},
                                                               {17, "2 Other Unhandled Error"}}) {
    phone_.On(kMisc, kSetImei).Set("status", status);
    EXPECT_EQ(Upload(imei_), VELK_SUCCESS);
    EXPECT_EQ(told_, Texts({text}));
  }
  phone_.On(kMisc, FT_MISC_OP_GET_IMEI_VALUE).Set("status", 1);
  EXPECT_EQ(Upload(imei_), VELK_IMEI_READ_FAILED);
  phone_.On(kMisc, FT_MISC_OP_GET_IMEI_REC_NUM).Set("status", 1);
  EXPECT_EQ(Upload(imei_), VELK_FAILED);
}

TEST_F(UploadThreads, AWrongAddressIsNeverWritten) {
  for (const std::string mac : {"00-11-22-33-44", "00-11-22-33-44-100", "00-11-22-33-44-5G",
                                "00-11-22-33--55", "00-11-22-33-44-5"}) {
    EXPECT_EQ(Upload("[WIFI MAC ADDR]\nMAC ADDR=" + mac), VELK_MISC_INVALID_STRING_FORMAT) << mac;
  }
  EXPECT_EQ(Count(kMisc, kSetMac), 0);
  EXPECT_EQ(Upload("[WIFI MAC ADDR]\nMAC ADDR=0-11-22-AA-5-CC"), VELK_SUCCESS);
  EXPECT_EQ(State().calibration.mac, Bytes("00 11 22 AA 05 CC"));
  phone_.On(kMisc, kSetMac).Set("status", 1);
  EXPECT_EQ(Upload(mac_), VELK_SUCCESS);
  EXPECT_EQ(told_, Texts({"Set Wifi MAC ADDR 00-11-22-aa-BB-FF is failed. [General error]"}));
  EXPECT_EQ(Upload(mac_, false), VELK_FAILED);
  // Nor is it left out in silence because a question got lost.
  std::atomic<bool> is_silent = false;
  phone_.On(kUtility, FT_UTILCMD_CHECK_IF_FUNC_EXIST).Then().Do([&](auto&, auto& answer) {
    answer.copies = 0;
    is_silent = true;
  });
  const WaitsEndWhen in_vain([&] { return is_silent.exchange(false); });
  EXPECT_EQ(Upload(mac_ + file_), VELK_CANCELED);
  EXPECT_EQ(OnPhone("Z:\\LOGO"), Pattern(1000));
}

TEST_F(UploadThreads, AnIdentityBehindAnotherKeyIsNoSuccess) {
  const std::string good = "[IMEI]\nIMEI1=49015420323751\n";
  for (const std::string& settings :
       {std::string("[IMEI]\nIMEI=490154203237518"), good + "IMEI0=490154203237518",
        good + "imei_11=49-015420-323751-8", file_ + good + "IMEI_2=490154203237518",
        good + "Imei_SIM2=490154203237518", good + "IMEI2 (SIM2)=490154203237518",
        good + "IMEI[2]=490154203237518", good + "IEMI2=490154203237518",
        file_ + "[WIFI MAC ADDR]\nMAC=00:11:22:33:44:55"}) {
    EXPECT_EQ(Upload(settings), VELK_INI_SETTINGS_ERROR) << settings;
  }
  EXPECT_EQ(Count(kMisc, kSetImei), 0) << "they might go into the wrong records";
  EXPECT_EQ(OnPhone("Z:\\LOGO"), Pattern(1000));
  EXPECT_EQ(Upload(good + "IMEI2=\nIMEI_COUNT=1\nDATE=2026-12-28 04:16:14\nTIME=20261228041614\n" +
                   "MEID=49015420323751\nICCID=8944500102198304826\nIMEISV=4901542032375101\n" +
                   "Imei SV2=4901542032375101\n//IMEI=490154203237518"),
            VELK_SUCCESS);
  EXPECT_EQ(Upload(file_ + "[WIFI MAC ADDR]\nMAC ADDR=\nCOUNT=1"), VELK_SUCCESS);

  // Nobody knows which one is meant.
  phone_.ForgetRequests();
  const std::string other = "1=490154203237526";
  EXPECT_EQ(Upload(good + good + "IMEI" + other), VELK_INI_SETTINGS_ERROR);
  EXPECT_EQ(Upload(good + "imei" + other), VELK_INI_SETTINGS_ERROR);
  EXPECT_EQ(Upload(mac_ + "MAC ADDR=00-11-22-33-44-55"), VELK_INI_SETTINGS_ERROR);
  EXPECT_EQ(Upload(file_ + "[Upload PC files to Target List]\n" + settings_ + "=Z:\\logo"),
            VELK_INI_UPLOAD_FILES_ERROR);
  EXPECT_TRUE(phone_.Requests().empty());
}

TEST_F(UploadThreads, AFolderMayReplaceItself) {
  phone_.With([](Phone& phone) { phone.drives.clusters = 10; });
  EXPECT_EQ(Upload(tones_), VELK_SUCCESS);
  EXPECT_EQ(Upload(tones_), VELK_SUCCESS);
  phone_.With([](Phone& phone) { phone.files.erase("C:\\Audio\\tone"); });
  Store("C:\\Audio\\other", Pattern(3000));
  EXPECT_EQ(Upload(tones_), VELK_FAT_NOT_ENOUGH_SPACE);
}

TEST_F(UploadThreads, TheThreeFormsDifferInWhatTheyMiss) {
  const auto results = [&](const std::string& settings) {
    MISC_UPLOAD_REQ_T plain{settings_.c_str(), nullptr, nullptr};
    MISC_UPLOAD_REQ_EX_T with_imei{settings_.c_str(), nullptr, nullptr, nullptr, nullptr};
    const int third = Upload(settings);
    return std::vector<int>{VELK_UploadFilesToTarget(&plain, &stop_),
                            VELK_UploadFilesToTarget_Ex(&with_imei, &stop_), third};
  };
  EXPECT_EQ(results(""), std::vector({79, 81, 81}));
  EXPECT_EQ(results(imei_), std::vector({79, 0, 0}));
  EXPECT_EQ(results(mac_), std::vector({79, 81, 0}));
  phone_.With([](Phone& phone) { phone.unknown_commands = {{kMisc, kSetImei}}; });
  EXPECT_EQ(results(imei_), std::vector({79, 79, 81}));
  EXPECT_EQ(results(imei_ + file_), std::vector({0, 31, 31}));
}

TEST_F(UploadThreads, ARestoreWritesThemToo) {
  const std::string settings = file_ + tones_;
  backup_ = folder_ / "backup";
  sys::MakeFolders(backup_);
  ASSERT_EQ(Backup(), VELK_SUCCESS);
  Settings(settings);
  const MISC_RESTORE_REQ_EX_T req{
      {settings_.c_str(), backup_.c_str(), Report, this}, TellBytes, &told_};
  EXPECT_EQ(VELK_RestoreCalibrationDataEx(&req, &stop_), VELK_SUCCESS);
  EXPECT_EQ(told_, Texts({"100% 4000"}));
  EXPECT_EQ(OnPhone("Z:\\LOGO") + OnPhone("C:\\Audio\\tone"), Pattern(1000) + Pattern(3000));
  EXPECT_EQ(RestoreInfo(), VELK_SUCCESS);
  EXPECT_EQ(info_.item_count, 7u);
}

TEST_F(UploadThreads, BluetoothSettingsAreConvertedBothWays) {
  const CVELKFunLogSentry call(0, "test");
  Procedure procedure(call, "test", nullptr);
  const std::string settings(46, 's');
  EXPECT_EQ(InternalBtConvert_r(procedure, folder_.Write("bt", settings + "ab"), "Z:\\QX2P_000"),
            0);
  EXPECT_EQ(OnPhone("Z:\\QX2P_000"), settings + '\0' + "ab");
  EXPECT_EQ(InternalBtConvert_r(procedure, folder_.Write("bt", settings + "0ab"), "Z:\\QX1J_000"),
            0);
  EXPECT_EQ(OnPhone("Z:\\QX1J_000"), settings + "ab");
  EXPECT_NE(InternalBtConvert_r(procedure, folder_.Write("bt", settings + "a"), "Z:\\QX1J_000"), 0);
}

}  // namespace
