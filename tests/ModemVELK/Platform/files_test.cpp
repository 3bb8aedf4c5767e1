// What a MIPC target offers besides requests.
#include "velk/files.h"

#include <gtest/gtest.h>

#include <cstring>
#include <functional>
#include <mutex>
#include <string>
#include <vector>

#include "System/file.h"
#include "System/text.h"
#include "VelkHandle/handle_table.h"
#include "VelkHandle/mipc_service.h"
#include "simulator/phone/mipc_commands.h"
#include "support/connected_phone.h"
#include "support/scratch_folder.h"
#include "velk/baseband.h"
#include "velk/utility.h"

namespace {

constexpr unsigned kLong = 10000;
constexpr std::uint16_t kFileService = 115;

class FilesTest : public ConnectedPhone {
 protected:
  void SetUp() override {
    ConnectedPhone::SetUp();
    memory_.files = {{"/MODEM.DB", std::string(150'000, 'x') + "end"}};
    phone_.OnCommand([this](const simulator::Packet& command) {
      const std::lock_guard guard(lock_);
      commands_.push_back(command);
      auto answers = simulator::DoMipcCommand(memory_, command);
      if (damage_) damage_(answers[0]);
      return answers;
    });
    ASSERT_EQ(VELK_DisconnectInVelkMode(), VELK_SUCCESS);
    ASSERT_EQ(Connect(0, VELK_MODEM_SRV_MIPC), VELK_SUCCESS);
  }
  void TearDown() override {
    ConnectedPhone::TearDown();
    phone_.OnCommand(nullptr);
    Damage(nullptr);  // waits for a command under way
  }

  VELK_RESULT GetContent(const std::string& name, std::uint32_t size, const std::string& folder) {
    VELK_FILE_OPERATION_GET_CONTENT_REQ req{};
    req.file_size = size;
    name.copy(req.file_name, sizeof req.file_name);
    sys::Widen(folder).copy(req.local_folder, std::size(req.local_folder));
    return VELK_File_Operation_GetFileContent_r(0, kLong, &req);
  }
  std::vector<simulator::Packet> Commands() {
    const std::lock_guard guard(lock_);
    return commands_;
  }
  std::size_t Count(std::uint16_t command) {
    return std::ranges::count(Commands(), command, &simulator::Packet::command);
  }

  void Damage(std::function<void(simulator::Packet& answer)> damage) {
    const std::lock_guard guard(lock_);
    damage_ = std::move(damage);
  }

  std::mutex lock_;  // the phone may still work on a command whose call has given up
  simulator::Phone memory_;
  std::function<void(simulator::Packet& answer)> damage_;
  std::vector<simulator::Packet> commands_;
  const ScratchFolder folder_;
};

TEST_F(FilesTest, CopiesTheModemsDatabase) {
  VELK_FILE_OPERATION_GET_MDDBNAME_CNF name{};
  ASSERT_EQ(VELK_File_Operation_GetMDDBFileName_r(0, kLong, &name), VELK_SUCCESS);
  EXPECT_STREQ(name.file_name, "/MODEM.DB");
  VELK_FILE_OPERATION_GET_SIZE_REQ file{};
  std::strcpy(file.file_name, name.file_name);
  std::uint32_t size = 0;
  ASSERT_EQ(VELK_File_Operation_GetFileSize_r(0, kLong, &file, &size), VELK_SUCCESS);
  ASSERT_EQ(size, 150'003u);
  ASSERT_EQ(GetContent(name.file_name, size, folder_.path()), VELK_SUCCESS);
  EXPECT_EQ(Count(kFileService), 5u) << "name, size and three pieces";
  EXPECT_TRUE(sys::ReadWholeFile(folder_ / "MODEM.DB") == memory_.files["/MODEM.DB"]);
  ASSERT_TRUE(sys::MakeFolders(folder_ / "taken/MODEM.DB"));
  EXPECT_EQ(GetContent(name.file_name, size, folder_ / "taken"), VELK_FILE_ERROR);
  EXPECT_EQ(Count(kFileService), 5u) << "nothing is read in vain";
}

TEST_F(FilesTest, TheSupportQueryAsksForTheSameOperations) {
  VELK_FILE_OPERATION_GET_MDDBNAME_CNF name{};
  const VELK_FILE_OPERATION_GET_SIZE_REQ file{"/MODEM.DB"};
  std::uint32_t size;
  const std::pair<const char*, std::function<VELK_RESULT()>> functions[] = {
      {"VELK_File_Operation_GetMDDBFileName_r",
       [&] { return VELK_File_Operation_GetMDDBFileName_r(0, kLong, &name); }},
      {"VELK_File_Operation_GetFileSize_r",
       [&] { return VELK_File_Operation_GetFileSize_r(0, kLong, &file, &size); }},
      {"VELK_File_Operation_GetFileContent_r",
       [&] { return GetContent("/MODEM.DB", 10, folder_.path()); }}};
  for (const auto& [function, call] : functions) {
    ASSERT_EQ(call(), VELK_SUCCESS);
    const simulator::Packet command = Commands().back();
    EXPECT_EQ(VELK_QueryIfFunctionSupportedByTarget(kLong, function), VELK_SUCCESS);
    EXPECT_EQ(Commands().back().command, command.command) << function;
    EXPECT_EQ(Commands().back().local, command.local.substr(0, 4)) << function;
  }
}

TEST_F(FilesTest, LeavesNothingBehindWhenItFails) {
  EXPECT_EQ(GetContent("/MODEM.DB", 150'004, folder_.path()), VELK_FAILED) << "too short";
  EXPECT_EQ(GetContent("/other", 1, folder_.path()), VELK_FAILED);
  EXPECT_EQ(GetContent("a/../../b", 1, folder_.path()), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(GetContent("", 1, folder_.path()), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(GetContent("/MODEM.DB", 1, folder_ / "missing/"), VELK_FILE_ERROR);
  EXPECT_TRUE(sys::ListFolder(folder_.path()).empty());
}

TEST_F(FilesTest, RefusesStrangeAnswers) {
  VELK_SetAPITimoutValue(20, 20);
  const struct {
    const char* what;
    std::function<void(simulator::Packet& answer)> damage;
    VELK_RESULT result;
  } cases[] = {
      {"the target doesn't know it", [](auto& answer) { answer.local[0] = 5; },
       VELK_NOT_IMPLEMENTED},
      {"another operation's answer", [](auto& answer) { answer.peer[0] = 2; }, VELK_FAILED},
      {"an unknown operation's", [](auto& answer) { answer.peer[0] = 7; }, VELK_TIMEOUT},
      {"no size", [](auto& answer) { answer.peer.resize(8); }, VELK_FAILED},
      {"no status", [](auto& answer) { answer.peer.resize(4); }, VELK_FAILED},
      {"no result", [](auto& answer) { answer.local.resize(2); }, VELK_TIMEOUT},
      {"damage on the way", [](auto& answer) { answer.damage.checksum = true; }, VELK_TIMEOUT},
      {"items beyond the end", [](auto& answer) { answer.damage.length = 0xFFFF; }, VELK_TIMEOUT},
      // Of the call before, not of the next, which may wait already when the phone gets to this.
      {"another call's answer", [](auto& answer) { --answer.token; }, VELK_TIMEOUT},
      {"an unknown message", [](auto& answer) { answer.command = 0x75; }, VELK_TIMEOUT},
  };
  const VELK_FILE_OPERATION_GET_SIZE_REQ file{"/MODEM.DB"};
  for (const auto& [what, damage, result] : cases) {
    Damage(damage);
    std::uint32_t size = 7;
    EXPECT_EQ(
        VELK_File_Operation_GetFileSize_r(0, result == VELK_TIMEOUT ? 1 : kLong, &file, &size),
        result)
        << what;
    EXPECT_EQ(size, 7u) << what;
  }
}

TEST_F(FilesTest, NeedsAMipcLink) {
  VELK_FILE_OPERATION_GET_MDDBNAME_CNF name{};
  EXPECT_EQ(VELK_File_Operation_GetMDDBFileName_r(0, kLong, nullptr), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(VELK_File_Operation_GetMDDBFileName_r(32, kLong, &name), VELK_INVALID_HANDLE);
  ASSERT_EQ(VELK_DisconnectInVelkMode(), VELK_SUCCESS);
  ASSERT_EQ(Connect(), VELK_SUCCESS);
  EXPECT_EQ(VELK_File_Operation_GetMDDBFileName_r(0, kLong, &name), VELK_NOT_IMPLEMENTED);
}

TEST_F(FilesTest, OpensAndClosesThePort) {
  ASSERT_EQ(Commands().size(), 2u);
  EXPECT_EQ(Commands()[0].command, 0x301);
  EXPECT_EQ(Commands()[0].local, std::string("\2\0\0\0", 4));
  EXPECT_EQ(Commands()[0].peer, std::string("VELK", 5));
  EXPECT_EQ(Commands()[1].command, 0x307);
  EXPECT_EQ(Commands()[1].local, "\x19\x40");
  ASSERT_EQ(VELK_DisconnectInVelkMode(), VELK_SUCCESS);
  ASSERT_EQ(Commands().size(), 4u);
  EXPECT_EQ(Commands()[2].command, 0x309);
  EXPECT_EQ(Commands()[3].command, 0x303);
  // A request opens the connection again. An answer about the port needn't say anything.
  Damage([](simulator::Packet& answer) { answer.local.clear(); });
  const RegRead_Req req{1};
  RegRead_Cnf cnf{};
  EXPECT_EQ(VELK_BB_RegRead_Ex(kLong, &req, &cnf), VELK_SUCCESS);
  EXPECT_EQ(Count(0x301), 2u);
}

TEST_F(FilesTest, AsksWhatTheTargetKnows) {
  VELK_HANDLE& handle = MHA::Instance().GetHandle(0);
  const std::uint32_t mark = handle.confirms().cancel_mark();
  EXPECT_EQ(QueryMipcFunctionSupport(handle, mark, kLong, kFileService, 2), VELK_SUCCESS);
  EXPECT_EQ(QueryMipcFunctionSupport(handle, mark, kLong, kFileService, 3), VELK_NOT_IMPLEMENTED);
}

}  // namespace
