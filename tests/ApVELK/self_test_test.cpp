// SP_VELK_UnitTest.
#include "sp_velk/self_test.h"

#include <algorithm>
#include <filesystem>
#include <regex>

#include "System/file.h"
#include "sp_velk/log.h"
#include "sp_velk/nvram_database.h"
#include "support/codec_sweep.h"
#include "support/connected_smartphone.h"
#include "support/nvram_database.h"
#include "support/scratch_folder.h"
#include "support/turn.h"
#include "velk/log.h"

namespace {

class ApSelfTest : public ConnectedSmartphone {
 protected:
  ApSelfTest() { setenv("XDG_STATE_HOME", folder_.path().c_str(), 1); }
  ~ApSelfTest() override {
    state_before_ ? setenv("XDG_STATE_HOME", state_before_->c_str(), 1)
                  : unsetenv("XDG_STATE_HOME");
  }

  // What the run has appended to the log.
  std::string Run(const std::vector<uint32_t>& ids) {
    const std::size_t before = sys::FileSize(log_).value_or(0);
    SP_VELK_UnitTest(ids.data(), static_cast<int>(ids.size()));
    return sys::ReadWholeFile(log_).value().substr(before);
  }

  const ScratchFolder folder_;
  const std::string log_ = folder_ / "velk/WmVelkUnitTestLogFile.log";

 private:
  static std::optional<std::string> StateHome() {
    const char* const value = std::getenv("XDG_STATE_HOME");
    return value != nullptr ? std::optional<std::string>(value) : std::nullopt;
  }
  const std::optional<std::string> state_before_ = StateHome();
};

// The transcript has each test's description, the ids of its requests and its lines, with "|" for
// the CR. This is the only test with settings: their file has one place, beside the program.
TEST_F(ApSelfTest, AllSendAndLogWhatTheTranscriptHas) {
  const Turn turn(sys::ProgramFolder());
  const std::string settings = sys::ProgramFolder() + "unit_test_config.ini";
  sys::RemoveFile(settings);
  for (const uint32_t id : {31001, 73002, 94001, 97001}) EXPECT_EQ(Run({id, 7}), "");
  ASSERT_TRUE(sys::ReplaceFile(settings, "[ENCRYPTED]\nPassword=" + std::string(33, 'x')));
  EXPECT_EQ(Run({73002}), "Fail! function name is SP_VELK_ENCRYPTED_VertifyPwd_r\r\n");

  const std::string key = folder_.Write("key", std::string(572, 'k'));
  const std::string cek = folder_.Write("cek", std::string(16, 'c'));
  const std::string database = CalibrationDatabase(Layout::kQx2720);
  ASSERT_TRUE(sys::ReplaceFile(
      settings, std::string("[NVRAM]\nNVRAM_DataBase_Path=") + kNvramDatabase +
                    "\n[ENCRYPTED]\nPassword=default_password\n[DRMKEY]\nDRMKEY_Install_Path=" +
                    key + "\n[HDCP]\nHDCP_File_Path=" + key + "\nHDCP_CekFile_Path=" + cek + '\n'));
  phone_.With([](simulator::Phone& phone) {
    phone.ap.software_version = "SIMULATED.W25.08";
    phone.ap.nvram[{7, 1}] = "four";
  });
  SP_VELK_NVRAM_Init(database.c_str(), nullptr);  // it has a record of the Bluetooth radio

  const VELK_TestCase* table;
  int count;
  ASSERT_EQ(SP_VELK_QueryTestCase(&table, &count), &count);
  EXPECT_EQ(count, 145);
  std::string transcript;
  for (const auto [id, description] : std::span(table, count)) {
    phone_.ForgetRequests();
    const std::string logged = Run({id});
    if (id == 61002) VELK_DebugOff();
    // Once this is answered, the phone has seen all that was sent before. A port that the test has
    // closed opens again.
    ASSERT_EQ(SP_VELK_WaitForTargetReady_r(0, kLong, 1), VELK_SUCCESS) << id;
    transcript += std::to_string(id) + " \"" + description + "\" sends";
    const std::vector<simulator::Message> requests = phone_.Requests();
    for (const auto& request : std::span(requests).first(requests.size() - 1)) {
      transcript += ' ' + std::to_string(request.Id());
    }
    transcript += '\n';
    transcript += std::regex_replace(logged, std::regex("\r\n"), "|\n");
  }
  sys::RemoveFile(settings);
  SP_VELK_NVRAM_Init("", nullptr);
  EXPECT_EQ(transcript, sys::ReadWholeFile(TRANSCRIPT).value());
}

TEST_F(ApSelfTest, SendsTheValuesOfItsRows) {
  Run({12002, 96001});
  std::string sent;
  for (const auto& request : phone_.Requests())
    sent.append(request.local).append(request.Payload());
  EXPECT_NE(sent.find("$P817,1*73\r\n"), sent.npos);
  EXPECT_NE(sent.find(std::string(2000, '\1')), sent.npos);
}

TEST_F(ApSelfTest, GoesOnAfterFailures) {
  const std::string kFailed =
      "Fail! function name is SP_VELK_CTPTest_r\r\nFail! function name is "
      "VELK_QueryLocalTime_r\r\n";
  phone_.Hold();
  EXPECT_EQ(Run({91001, 12345, 7}), kFailed);
  SP_VELK_Deinit();
  EXPECT_EQ(Run({91001, 7}), kFailed);
  SP_VELK_UnitTest(nullptr, 1);
  EXPECT_EQ(SP_VELK_QueryTestCase(nullptr, nullptr), nullptr);
}

TEST_F(ApSelfTest, SaysWhenItsLogFails) {
  const auto complaint = [] {
    const uint32_t id = 7;
    testing::internal::CaptureStderr();
    SP_VELK_UnitTest(&id, 1);
    return testing::internal::GetCapturedStderr();
  };
  std::filesystem::create_directories(log_);
  EXPECT_EQ(complaint(), "Error: Log File handler is NULL\n");
  std::filesystem::remove(log_);
  std::filesystem::create_symlink("/dev/full", log_);
  EXPECT_EQ(complaint(), "Error: Failed to write log file\n");
}

}  // namespace
