// What callers have of a connection, from the first stage to its end.
#include <gmock/gmock.h>

#include <functional>
#include <thread>

#include "BurnkitLib/host/export.h"
#include "BurnkitLib/host/last_error.h"
#include "BurnkitLib/recorded_log.h"
#include "BurnkitLib/session.h"
#include "System/ports.h"
#include "System/serial.h"
#include "support/bytes.h"

namespace burnkit {
namespace {

using simulator::chip::Command;
using simulator::chip::Stage;

TEST(ConnectionTest, GrowsInStages) {
  Session session;
  ASSERT_EQ(session.FindChip(), S_DONE);
  EXPECT_STREQ(Burnkit_GetBootResult(session.ft)->m_bbchip_name, "QX2690");
  const auto finish = [&] {
    return Burnkit_Connect_Download_LoopDA(&session.arg, &session.ft, &session.report,
                                           &session.stop);
  };
  EXPECT_EQ(finish(), S_INVALID_ARGUMENTS);  // too soon
  ASSERT_EQ(session.StartAgent(), S_DONE);
  EXPECT_EQ(session.report.m_emmc_ret, S_DONE);
  EXPECT_EQ(session.report.m_sdmmc_ret, S_UNDEFINED_ERROR);  // not known yet
  EXPECT_EQ(session.StartAgent(), S_INVALID_ARGUMENTS);
  ASSERT_EQ(finish(), S_DONE);
  EXPECT_EQ(session.report.m_emmc_ua_size, uint64_t{8} << 30);

  const std::string image = simulator::chip::Image(5000);
  session.AddImage("boot", 0x100000, image);
  EXPECT_EQ(session.Download(), S_DONE);
}

TEST(ConnectionTest, FailsWhenTheLayoutIsForAnotherTarget) {
  const struct {
    const char* what;
    void (*change)(DL_HANDLE& layout);
    STATUS_E expected;
    const char* told;
  } kCases[] = {
      {"chip", [](DL_HANDLE& dl) { dl.m_bbchip_type = 156; }, S_CHIP_TYPE_NOT_MATCH, "QX2650"},
      {"external id",
       [](DL_HANDLE& dl) {
         dl.m_general_setting.ext_id_check = true;
         dl.m_general_setting.ext_id_reg = 0x10001000;
         dl.m_general_setting.ext_id_value = 7;
       },
       S_CHIP_TYPE_NOT_MATCH, "Ext id"},
  };
  for (const auto& [what, change, expected, told] : kCases) {
    Session session;
    change(session.layout);
    const char* const device = session.target.Device().c_str();
    EXPECT_EQ(Burnkit_Connect_ByName(device, &session.arg, &session.report, 0, &session.stop,
                                     &session.ft, 1),
              expected)
        << what;
    EXPECT_EQ(session.ft, nullptr) << what;
    EXPECT_THAT(GetLastErrorMessage(), testing::HasSubstr(told));
    session.target.Restart();
    // In stages the caller keeps what was found out.
    EXPECT_EQ(Burnkit_Connect_BROM_ByName(device, &session.arg, &session.ft, &session.stop, 1),
              expected)
        << what;
    EXPECT_EQ(Burnkit_GetBootResult(session.ft)->m_bbchip_type, 140u) << what;
    EXPECT_EQ(session.StartAgent(), S_INVALID_ARGUMENTS) << what;
    EXPECT_EQ(Burnkit_Disconnect_BROM(&session.ft), S_DONE) << what;
    EXPECT_EQ(session.ft, nullptr) << what;
  }
}

std::string Reason() {
  char text[512];
  EXPECT_EQ(Burnkit_GetLastErrorMessage(nullptr, text), S_DONE);
  return text;
}

TEST(LastErrorTest, AFailureHasNoWordsOfAnEarlierOne) {
  Session session;
  const auto fail_with_words = [&] {
    EXPECT_EQ(DL_LoadScatter(&session.layout, "no-layout", nullptr), STATUS_SCATTER_FILE_INVALID);
    EXPECT_THAT(Reason(), testing::HasSubstr("no-layout"));
  };
  uint8_t plain[128]{};
  const std::function<STATUS_E()> kWithoutWords[] = {
      [&] {
        return Burnkit_Connect_ByName("/no/port", &session.arg, &session.report, 0, nullptr,
                                      &session.ft, 0);
      },
      [&] { return DL_Rom_Unload(&session.layout, 7); },
      [&] { return Burnkit_DecryptINI(plain, plain, 16); },
      [&] {  // another device's layout is refused meanwhile
        return WithoutExceptions([&] {
          std::thread(fail_with_words).join();
          return S_TIMEOUT;
        });
      },
  };
  for (const auto& call : kWithoutWords) {
    fail_with_words();
    EXPECT_NE(call(), S_DONE);
    EXPECT_EQ(Reason(), "") << &call - kWithoutWords;
  }

  // Callers clean up before they ask, and other devices fail meanwhile.
  fail_with_words();
  EXPECT_EQ(Burnkit_Disconnect(&session.ft), S_INVALID_ARGUMENTS);
  std::thread([&] {
    EXPECT_NE(kWithoutWords[1](), S_DONE);
    EXPECT_EQ(Reason(), "");
  }).join();
  EXPECT_THAT(Reason(), testing::HasSubstr("no-layout"));
}

TEST(ConnectionTest, TellsTheLogWhichStorageItFound) {
  Session session;
  const RecordedLog log;
  ASSERT_EQ(session.Connect(), S_DONE);
  const std::string user_area = std::to_string(session.report.m_emmc_ua_size >> 10);
  EXPECT_THAT(log.text,
              testing::ContainsRegex("INFO]: [A-Z_]+( [0-9]+){7} " + user_area + " [0-9]+"));
}

TEST(ConnectionTest, TellsAsMuchAsItKnowsWhenItFails) {
  Session session;
  session.target.Spoil(Command::kReport, 0, {.instead = ""});
  session.ExpectSilence();
  EXPECT_EQ(session.Connect(), S_BK_DA_NO_RESPONSE);
  EXPECT_EQ(session.ft, nullptr);
  EXPECT_STREQ(session.report.m_bbchip_name, "QX2690_S00");
  EXPECT_EQ(session.report.m_da_major_ver, 3);
  EXPECT_EQ(session.report.m_sdmmc_ret, S_UNDEFINED_ERROR);  // nobody has looked for a card
}

TEST(ConnectionTest, FindsAPortByItsNumber) {
  constexpr int kNumber = 985;
  Session session;
  sys::PortInfo port;
  port.number = kNumber;
  port.device = session.target.Device();
  sys::RegisterPort(kNumber, &port);
  EXPECT_EQ(
      Burnkit_Connect(kNumber, &session.arg, &session.report, 0, &session.stop, &session.ft, 0),
      S_DONE);
  EXPECT_EQ(Burnkit_Disconnect(&session.ft), S_DONE);
  EXPECT_EQ(Burnkit_Connect_BROM(kNumber, &session.arg, &session.ft, &session.stop, 0), S_DONE);
  sys::RegisterPort(kNumber, nullptr);
}

TEST(ConnectionTest, StopsWhileThePortDoesNotOpen) {
  static int stop;
  Burnkit_RegComFunctions(
      [](const char*, const char*, uint32_t) -> BURNKIT_HCOM {
        stop = BOOT_STOP;
        return BURNKIT_INVALID_HCOM;
      },
      nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr,
      nullptr, nullptr, nullptr, nullptr, nullptr, nullptr);
  Session session;
  BOOT_ARG arg{};
  arg.m_port_number = 7;
  arg.m_boot_mode = 1;
  arg.m_p_bootstop = &stop;
  const std::function<STATUS_E()> kCalls[] = {
      [&] { return Burnkit_Connect(7, &session.arg, &session.report, 0, &stop, &session.ft, 0); },
      [&] { return Burnkit_Connect_BROM_ByName("COM7", &session.arg, &session.ft, &stop, 0); },
      [&] { return BootROM_BootMode(&arg); },
      [&] { return Preloader_BootMode(&arg); },
  };
  for (const auto& call : kCalls) {
    stop = 0;
    EXPECT_EQ(call(), S_STOP) << &call - kCalls;
  }
  Burnkit_UnRegComFunctions();
}

TEST(ConnectionTest, LeavesTheCallersPortOpen) {
  Session session;
  const sys::Handle port = sys::OpenSerial(session.target.Device());
  ASSERT_EQ(Burnkit_Connect_ByhCOM(port, &session.arg, &session.report, 0, nullptr, &session.ft, 0),
            S_DONE);
  EXPECT_EQ(Burnkit_Disconnect(&session.ft), S_DONE);
  sys::SerialState state;
  EXPECT_TRUE(sys::GetSerialState(port, &state));
  sys::CloseHandle(port);
}

// An agent that somebody else has started, behind a transport of the caller's. It gets no second
// stage, since nobody has its file.
TEST(ConnectionTest, KnowsARunningAgentByTheCallersReport) {
  static std::string received;
  Burnkit_RegComFunctions(
      [](const char*, const char*, uint32_t) -> BURNKIT_HCOM { return 1; }, nullptr, nullptr,
      [](BURNKIT_HCOM, const void*, uint32_t size, uint32_t* written, const char*, uint32_t) {
        return *written = size, 1;
      },
      [](BURNKIT_HCOM, void* buffer, uint32_t size, uint32_t* read, const char*, uint32_t) {
        *read = static_cast<uint32_t>(received.copy(static_cast<char*>(buffer), size));
        received.erase(0, *read);
        return 1;
      },
      nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr,
      nullptr, nullptr);
  for (const auto& [hw_code, expected] :
       {std::pair{0x2690, S_DA_HANDLE_IS_NOT_READY}, {0, S_BK_DA_VERSION_INCORRECT}}) {
    received =
        Bytes("C0 00000BC8 0000 00000000") + std::string(16, '\0') + Bytes("030200 00000000");
    Session session;
    session.arg.m_boot_arg.m_da_handle = nullptr;
    session.report.m_bbchip_hw_code = static_cast<uint16_t>(hw_code);
    EXPECT_EQ(session.Connect(), expected) << hw_code;
  }
  Burnkit_UnRegComFunctions();
}

TEST(ConnectionTest, EndsBeforeOrAfterItsLayout) {
  Session session;
  DL_HANDLE* layout = nullptr;
  BURNKIT_API_HANDLE* connection = nullptr;
  ASSERT_EQ(DL_Create(&layout), S_DONE);
  session.arg.m_dl_handle = layout;
  ASSERT_EQ(Burnkit_Setup_API_Handle(0, &session.arg, &connection, &session.stop), S_DONE);
  ASSERT_EQ(Burnkit_Setup_API_Handle(0, &session.arg, &session.ft, &session.stop), S_DONE);
  BURNKIT_API_HANDLE* last = nullptr;
  EXPECT_EQ(DL_GetFTHandle(layout, &last), S_DONE);
  EXPECT_EQ(last, session.ft);
  DL_HANDLE* bound = nullptr;
  EXPECT_EQ(Burnkit_GetDLHandle(connection, &bound), S_DONE);
  EXPECT_EQ(bound, layout);
  Burnkit_Disconnect_BROM(&session.ft);
  EXPECT_EQ(DL_GetFTHandle(layout, &last), S_DONE);
  EXPECT_EQ(last, nullptr);
  DL_Destroy(&layout);
  EXPECT_EQ(Burnkit_Disconnect_BROM(&connection), S_DONE);
  EXPECT_EQ(Burnkit_Disconnect(&connection), S_INVALID_ARGUMENTS);
}

TEST(ConnectionTest, FinishesTheAgentUnlessItIsToStay) {
  for (const bool stays : {false, true}) {
    Session session({.stage = Stage::kAgent});
    session.Attach();
    session.ft->m_bDisableFinishCMD = stays;
    session.stop = BOOT_STOP;  // left over from an operation
    EXPECT_EQ(Burnkit_Disconnect(&session.ft), S_DONE);
    EXPECT_EQ(session.target.Requests(Command::kFinish).size(), stays ? 0u : 1u);
  }
}

TEST(ConnectionTest, AnswersQuestions) {
  Session session({.stage = Stage::kAgent});
  session.Attach();
  uint32_t speed = 0;
  std::string name;
  const USB_STATUS_ARG arg = {
      [](void* text, const char* speed) { *static_cast<std::string*>(text) = speed; }, &name};
  EXPECT_EQ(Burnkit_CheckUSBStatus(session.ft, &arg, &speed), S_DONE);
  EXPECT_EQ(speed, uint32_t{USB_HIGH_SPEED});
  EXPECT_EQ(name, "USB_HIGH_SPEED");
  session.stop = 1;
  EXPECT_FALSE(Burnkit_IsToStop(session.ft));
  session.stop = BOOT_STOP;
  EXPECT_TRUE(Burnkit_IsToStop(session.ft));
  session.report.m_random_id[0] = 7;
  EXPECT_EQ(Burnkit_SetDAReport(&session.ft, &session.report), S_DONE);
  DA_REPORT report;
  EXPECT_EQ(Burnkit_GetDAReport(&session.ft, &report), S_DONE);
  EXPECT_EQ(report.m_random_id[0], 7u);
}

// A boot ROM takes its first byte for a command that brings code.
TEST(ConnectionTest, TellsNoBootRomToFinish) {
  for (const uint32_t chip_of_layout : {140, 141}) {
    Session session;
    session.layout.m_bbchip_type = chip_of_layout;
    EXPECT_EQ(Burnkit_Connect_BROM_ByName(session.target.Device().c_str(), &session.arg,
                                          &session.ft, &session.stop, 1),
              chip_of_layout == 140 ? S_DONE : S_CHIP_TYPE_NOT_MATCH);
    const RecordedLog log;
    EXPECT_EQ(Burnkit_Disconnect(&session.ft), S_DONE);
    EXPECT_THAT(log.text, testing::Not(testing::HasSubstr("DA_FINISH_CMD")));
  }
}

TEST(ConnectionTest, WorksOnTheStorageOfTheReportThatItIsGiven) {
  Session session({.stage = Stage::kAgent});
  session.arg.m_storage_type = HW_STORAGE_NAND;
  ASSERT_EQ(Burnkit_Setup_API_Handle(0, &session.arg, &session.ft, &session.stop), S_DONE);
  const std::string device = session.target.Device();
  const COM_PORT_SETTING port{COM_PORT_BY_NAME, {.m_name = device.c_str()}};
  ASSERT_EQ(Burnkit_ChangeCOM_Ex(&session.ft, &port), S_DONE);
  ASSERT_EQ(Burnkit_SetDAReport(&session.ft, &session.report), S_DONE);
  uint32_t count = 0;
  EXPECT_EQ(Burnkit_ReadPartitionCount(session.ft, &count), S_DL_READ_PT_FAIL);
  EXPECT_EQ(session.target.Requests(Command::kReadNandTable).size(), 1u);
}

// On a factory line many targets get the same images at the same time.
TEST(ConnectionThreads, ShareALayout) {
  const std::string image = simulator::chip::Image(100000);
  Session lines[3];
  lines[0].AddImage("boot", 0x100000, image);
  std::vector<std::thread> threads;
  for (Session& line : lines) {
    line.arg.m_dl_handle = &lines[0].layout;
    line.arg.m_boot_arg.m_da_handle = &lines[0].agents;
    threads.emplace_back([&] {
      EXPECT_EQ(line.Connect(), S_DONE);
      EXPECT_EQ(line.Download(), S_DONE);
      EXPECT_EQ(Burnkit_Disconnect(&line.ft), S_DONE);
    });
  }
  for (std::thread& thread : threads) thread.join();
  for (Session& line : lines) {
    EXPECT_EQ(line.target.Storage(EMMC_PART_USER).Read(0x100000, image.size()), image);
  }
}

}  // namespace
}  // namespace burnkit
