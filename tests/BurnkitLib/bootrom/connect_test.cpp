// From a chip's boot ROM to its running agent.
#include <gmock/gmock.h>

#include "BurnkitLib/script.h"
#include "BurnkitLib/security/sla_sv5.h"
#include "BurnkitLib/session.h"
#include "System/serial.h"
#include "System/system.h"
#include "modules/sla_challenge.h"

namespace burnkit {
namespace {

using simulator::chip::Command;
using simulator::chip::Fault;
using simulator::chip::Options;
using testing::ElementsAre;

std::vector<Command> Commands(const Session& session) {
  std::vector<Command> commands;
  for (const auto& request : session.target.Requests()) commands.push_back(request.command);
  return commands;
}

TEST(ConnectTest, ReachesTheAgent) {
  Session session;
  ASSERT_EQ(session.Connect(), S_DONE);
  EXPECT_STREQ(session.report.m_bbchip_name, "QX2690_S00");
  EXPECT_EQ(session.report.m_bbchip_type, 140u);
  EXPECT_EQ(session.report.m_bbchip_hw_code, 0x2690);
  EXPECT_EQ(session.report.m_ext_clock, uint32_t{EXT_26M});
  EXPECT_EQ(session.report.m_emmc_ret, S_DONE);
  EXPECT_EQ(session.report.m_emmc_ua_size, uint64_t{8} << 30);
  EXPECT_EQ(session.report.m_ext_ram_size, 512u << 20);
  EXPECT_THAT(Commands(session),
              ElementsAre(Command::kStart, Command::kGetChip, Command::kGetVersions,
                          Command::kWrite32, Command::kGetLoaderVersion, Command::kGetIdentity,
                          Command::kGetIdentity, Command::kGetSecurity, Command::kGetSecurity,
                          Command::kGetRomVersion, Command::kGetLoaderVersion, Command::kSendAgent,
                          Command::kJumpToAgent, Command::kAgentStart, Command::kSecondStage,
                          Command::kReport, Command::kGetDspVersion));
  // Versions, chip selects, the NAND's usual timing, no bad blocks, no charging, the clock.
  EXPECT_THAT(session.target.Requests(Command::kAgentStart),
              ElementsAre(ElementsAre(5, 0xFE, 0, 0, 0, 0x7007FFFF, 0, 0, 1, 1, 2, 0)));
}

TEST(ConnectTest, FindsItsWayBackIntoStep) {
  const struct {
    const char* what;
    Fault fault;
    uint32_t ext_clock;
  } kCases[] = {
      {"late, clock known", {.late = std::chrono::milliseconds(25)}, EXT_26M},
      {"late, clock unknown", {.late = std::chrono::milliseconds(25)}, AUTO_DETECT_EXT_CLOCK},
      {"wrong", {.instead = std::string(1, '\0'), .times = 3}, EXT_26M},
      {"silent", {.instead = "", .times = 5}, AUTO_DETECT_EXT_CLOCK},
      {"noisy", {.instead = "\x5F\x5F\x5F\x5F"}, EXT_26M},
  };
  for (const auto& [what, fault, ext_clock] : kCases) {
    for (int answer = 0; answer < 4; ++answer) {
      Session session;
      session.arg.m_boot_arg.m_ext_clock = ext_clock;
      session.target.Spoil(Command::kStart, answer, fault);
      EXPECT_EQ(session.FindChip(), S_DONE) << what << ", answer " << answer;
    }
  }
}

TEST(ConnectTest, TriesBothRatesWhileTheClockIsUnknown) {
  Session session({.baud_rate = 19200});
  EXPECT_EQ(session.FindChip(), S_DONE);
}

TEST(ConnectTest, GivesUpInTime) {
  Session session({.baud_rate = 300});
  session.arg.m_boot_arg.ms_boot_timeout = 100;
  EXPECT_EQ(session.FindChip(), S_BROM_CMD_STARTCMD_TIMEOUT);
  EXPECT_EQ(session.ft, nullptr);

  session.arg.m_boot_arg.ms_boot_timeout = 0;  // without end
  session.arg.m_boot_arg.m_ready_power_on_wnd = [](uint32_t message, uintptr_t stop, uintptr_t) {
    EXPECT_EQ(message, 0x8888u);
    *reinterpret_cast<int*>(stop) = BOOT_STOP;
  };
  session.arg.m_boot_arg.m_ready_power_on_wparam = reinterpret_cast<uintptr_t>(&session.stop);
  EXPECT_EQ(session.FindChip(), S_STOP);
}

TEST(ConnectTest, KnowsChipsByWhatTheyReport) {
  const struct {
    uint16_t hw_code, hw_subcode, sw_ver;
    STATUS_E expected;
    uint32_t type;
  } kCases[] = {
      {0x2690, 0x8A00, 0x0001, S_DONE, 140},
      {0x2690, 0x8A00, 0x1234, S_DONE, 140},  // an unknown version of a known chip
      {0x9126, 0x8A00, 0x0000, S_DONE, 215},
      {0x9127, 0x8A00, 0x0000, S_DONE, 215},
      {0x3190, 0x8A00, 0x0000, S_DONE, 145},
      {0x2690, 0x1111, 0x0000, S_NOT_ENOUGH_MEMORY, 0},
      {0x2670, 0x8A00, 0x0000, S_DONE, 134},
      {0x1234, 0x8A00, 0x0000, S_BROM_FAIL_TO_GET_BBCHIP_HW_VER, 0},
  };
  for (const auto& [hw_code, hw_subcode, sw_ver, expected, type] : kCases) {
    Session session({.hw_code = hw_code, .hw_subcode = hw_subcode, .sw_ver = sw_ver});
    session.arg.m_boot_arg.max_start_cmd_retry_count = 2;
    EXPECT_EQ(session.FindChip(), expected) << std::hex << hw_code;
    EXPECT_EQ(session.ft ? Burnkit_GetBootResult(session.ft)->m_bbchip_type : 0, type)
        << std::hex << hw_code;
    const size_t questions = expected == S_BROM_FAIL_TO_GET_BBCHIP_HW_VER ? 3 : 1;
    EXPECT_EQ(session.target.Requests(Command::kGetChip).size(), questions) << std::hex << hw_code;
  }
}

TEST(ConnectTest, TellsChipsApartByARegister) {
  for (const auto& [segment, name] : {std::pair{"\xC1", "QX2750"}, {"\x01", "QX2880"}}) {
    Session session({.hw_code = 0x9114});
    session.target.Memory().Write(0x11C507E0, segment);
    EXPECT_EQ(session.FindChip(), S_DONE);
    EXPECT_STREQ(session.ft->m_brom->bbchip_id().m_bbchip_name, name);
  }
  // Nothing tells these apart, so a layout for one fits the other.
  Session session({.hw_code = 0x2840});
  ASSERT_EQ(session.FindChip(), S_DONE);
  EXPECT_TRUE(session.ft->m_brom->IsChipTypeMatch(BBChipTypeFromBBChipName("QX2790")));
  EXPECT_FALSE(session.ft->m_brom->IsChipTypeMatch(BBChipTypeFromBBChipName("QX2850D")));
  // A fuse tells these apart. While it can't be read nobody knows.
  for (const auto& [fuse, layout_type, matches] : {std::tuple{'\x00', 155, true},
                                                   {'\x80', 155, false},
                                                   {'\x80', 159, true},
                                                   {'\x00', 140, false}}) {
    Session session({.hw_code = 0x2770});
    session.target.Memory().Write(0x102061B3, std::string(1, fuse));
    ASSERT_EQ(session.FindChip(), S_DONE);
    BRom_Base& brom = *session.ft->m_brom;
    EXPECT_EQ(brom.IsChipTypeMatch(layout_type), matches) << layout_type;
    EXPECT_EQ(brom.GetBBChipType(), fuse == 0 ? 155u : 159u);
    session.target.Spoil(Command::kRead32, 0, {.instead = "?"});
    session.ExpectSilence();
    EXPECT_FALSE(brom.IsChipTypeMatch(layout_type));
  }
}

// The caller learns who they are, also when their power can't be latched.
TEST(ConnectTest, AsksTheOldestChipsInTheirOwnWay) {
  const struct {
    Options options;
    const char* name;
  } kCases[] = {{{.hw_code = 0x2610}, "QX2610_S01"},
                {{.hw_code = 0x2630, .hw_subcode = 0x8B00, .sw_ver = 0x1234}, "QX2640_S00"}};
  for (const auto& [options, name] : kCases) {
    Session session(options);
    session.target.Memory().Write(0x70026004, "\x01\xCA");
    const sys::Handle port = sys::OpenSerial(session.target.Device());
    BOOT_RESULT result;
    EXPECT_EQ(Boot_Burnkit(port, &session.arg.m_boot_arg, &result, nullptr),
              S_BROM_LOCK_POWERKEY_FAIL);
    sys::CloseHandle(port);
    EXPECT_STREQ(result.m_bbchip_name, name);
    EXPECT_EQ(session.target.Requests(Command::kGetChip).size(), 2u) << name;
  }
}

TEST(ConnectTest, CountsTheRadioModesByTheFuses) {
  const struct {
    uint16_t hw_code;
    std::string fuses;  // lowest byte first
    uint32_t modes;
  } kCases[] = {{0x2690, "", 0},       {0x2660, "80", 2},     {0x2770, "", 6},
                {0x2770, "000004", 6}, {0x2770, "00400C", 3}, {0x2820, "8140", 1}};
  for (const auto& [hw_code, fuses, expected] : kCases) {
    Session session({.hw_code = hw_code});
    session.target.Memory().Write(0x10206044, Bytes(fuses));
    ASSERT_EQ(session.FindChip(), S_DONE);
    uint32_t modes = 9;
    EXPECT_EQ(Burnkit_GetSupportModem(session.ft, &modes), S_DONE);
    EXPECT_EQ(modes, expected) << std::hex << hw_code << ' ' << fuses;
  }
}

TEST(ConnectTest, RefusesArgumentsBeforeItCalls) {
  const struct {
    uint32_t bbchip_type, ext_clock;
    STATUS_E expected;
  } kCases[] = {{UNKNOWN_BBCHIP_TYPE, UNKNOWN_EXT_CLOCK, S_INVALID_BBCHIP_TYPE},
                {AUTO_DETECT_BBCHIP, UNKNOWN_EXT_CLOCK, S_INVALID_EXT_CLOCK},
                {AUTO_DETECT_BBCHIP, 0, S_INVALID_EXT_CLOCK},
                {140, AUTO_DETECT_EXT_CLOCK, S_UNSUPPORTED_OPERATION}};
  Session session;
  for (const auto& [bbchip_type, ext_clock, expected] : kCases) {
    session.arg.m_boot_arg.m_bbchip_type = bbchip_type;
    session.arg.m_boot_arg.m_ext_clock = ext_clock;
    EXPECT_EQ(session.FindChip(), expected);
    EXPECT_EQ(session.ft, nullptr);
  }
}

TEST(ConnectTest, SaysWhyTheAgentDoesNotStart) {
  const struct {
    const char* what;
    STATUS_E expected;
    void (*change)(Session& session);
  } kCases[] = {
      {"upload damaged", S_BROM_CHKSUM16_MEM_RESULT_DIFF,
       [](Session& s) { s.target.Spoil(Command::kSendAgent, 5, {.damaged = true}); }},
      {"upload refused", S_BROM_DOWNLOAD_DA_FAIL,
       [](Session& s) { s.target.Spoil(Command::kSendAgent, 4, {.instead = "\x10\x04"}); }},
      {"jump refused", S_BROM_CMD_JUMP_DA_FAIL,
       [](Session& s) { s.target.Spoil(Command::kJumpToAgent, 2, {.instead = "\x1D\x0C"}); }},
      {"no security word", S_SECURITY_GET_SEC_CONFIG_FAIL,
       [](Session& s) { s.target.Spoil(Command::kGetSecurity, 1, {.instead = ""}); }},
      {"no agent handle", S_UNDEFINED_ERROR,
       [](Session& s) { s.arg.m_boot_arg.m_da_handle = nullptr; }},
      {"no agent file", S_INVALID_DA_FILE, [](Session& s) { s.agents.Unload(); }},
      {"no agent for the chip", S_UNSUPPORTED_VER_OF_DA,
       [](Session& s) { s.LoadAgents({.hw_code = 0x3240}); }},
      {"the caller minds the port", S_BKHND_CALLBACK_COM_INIT_STAGE_FAIL,
       [](Session& s) { s.arg.m_boot_arg.m_cb_com_init_stage = [](auto...) { return 1; }; }},
      {"the caller minds the target", STATUS_CALLBACK_BROM_STAGE_FAIL,
       [](Session& s) { s.arg.m_boot_arg.m_cb_in_brom_stage = [](auto...) { return 1; }; }},
      {"stopped", S_STOP,
       [](Session& s) {
         s.arg.m_boot_arg.m_cb_download_da_init = [](void* stop) {
           *static_cast<int*>(stop) = BOOT_STOP;
         };
         s.arg.m_boot_arg.m_cb_download_da_init_arg = &s.stop;
       }},
  };
  for (const auto& [what, expected, change] : kCases) {
    Session session;
    ASSERT_EQ(session.FindChip(), S_DONE);
    change(session);
    session.ExpectSilence();
    EXPECT_EQ(session.StartAgent(), expected) << what;
  }
}

TEST(ConnectTest, ConvincesSecuredChips) {
  AUTH_HANDLE auth;
  SCERT_HANDLE certificate;
  const uint8_t file[] = {1, 2, 3};
  auth.m_flu.LoadBuf(file);
  certificate.m_flu.LoadBuf(file);
  const struct {
    const char* what;
    Options options;
    bool has_files;
    STATUS_E expected;
    size_t files_sent;
  } kCases[] = {
      {"open", {}, true, S_DONE, 1},
      {"wants the file", {.security = 5}, true, S_DONE, 2},
      {"wants the file", {.security = 5}, false, S_AUTH_HANDLE_IS_NOT_READY, 0},
      {"wants a signature", {.security = 7}, true, S_SECURITY_SLA_FAIL, 2},
      {"newer than we know", {.rom_version = 6}, true, S_UNSUPPORTED_VER_OF_BOOT_ROM, 1},
      {"a boot loader answers", {.loader_version = 1, .security = 7}, true, S_DONE, 0},
  };
  for (const auto& [what, options, has_files, expected, files_sent] : kCases) {
    Session session(options);
    if (has_files) {
      session.arg.m_boot_arg.m_auth_handle = &auth;
      session.arg.m_boot_arg.m_scert_handle = &certificate;
    }
    ASSERT_EQ(session.FindChip(), S_DONE);
    session.ExpectSilence();
    EXPECT_EQ(session.StartAgent(), expected) << what;
    EXPECT_EQ(session.target.Requests(Command::kSendCertificate).size() +
                  session.target.Requests(Command::kSendAuthentication).size(),
              files_sent)
        << what;
  }
}

TEST(ConnectTest, LetsTheBootRomCheckTheAgent) {
  Session session;
  session.LoadAgents({.magic = DAEntrySet::kNewInfoMagic});
  session.arg.m_boot_arg.m_usb_cable = 1;
  ASSERT_EQ(session.Connect(), S_DONE);
  EXPECT_STREQ(session.report.m_fw_ver, "FW 1");
  EXPECT_EQ(session.target.Requests(Command::kJumpAndVerify).size(), 1u);
}

TEST(BootModeTest, SendsTheTargetIntoAMode) {
  // The second chip keeps a byte of the mode where no register shows it.
  for (const auto& [hw_code, stored] : {std::pair{0x2690, 0x101}, {0x2850, 0}}) {
    simulator::chip::Target target({.hw_code = static_cast<uint16_t>(hw_code)});
    int stop = 0;
    BOOT_ARG arg{};
    arg.m_bbchip_type = AUTO_DETECT_BBCHIP;
    arg.m_ext_clock = AUTO_DETECT_EXT_CLOCK;
    arg.m_ms_boot_timeout = 20000;
    arg.m_baud_rate = 115200;
    arg.m_p_bootstop = &stop;
    arg.m_symbolic_name_enable = 1;
    target.Device().copy(arg.m_symbolic_name, sizeof(arg.m_symbolic_name) - 1);
    arg.m_boot_mode = 0x101;
    EXPECT_EQ(BootROM_BootMode(&arg), S_DONE) << std::hex << hw_code;
    EXPECT_EQ(target.Memory().Read(0x10206008, 2), std::string(2, stored ? 1 : 0));
    EXPECT_EQ(target.Requests(Command::kJumpToLoader).size(), 1u);
  }
  EXPECT_EQ(BootROM_BootMode(nullptr), S_INVALID_ARGUMENTS);
}

// The target's challenge is signed by the caller, with the bytes of each pair swapped on the wire.
TEST(SerialLinkAuthenticationTest, SendsWhatTheCallerSigns) {
  const auto com = std::make_shared<com_sentry>(100, 1500);
  const ScriptedTarget target(com.get(),
                              {{Bytes("E3"), Bytes("E3 0000 00000012") + "badcfehgjilknmporq"},
                               {Bytes("00000004"), Bytes("00000004 0000")},
                               {"olev", Bytes("0000")}});
  struct Caller {
    std::string message, response = "love";
    int ended = 0;
  } caller;
  SLAChallenge challenge;
  challenge.sign = [](void* arg, const uint8_t* message, uint32_t length, uint8_t** response,
                      uint32_t* response_length) {
    Caller& caller = *static_cast<Caller*>(arg);
    caller.message.assign(message, message + length);
    *response = reinterpret_cast<uint8_t*>(caller.response.data());
    *response_length = static_cast<uint32_t>(caller.response.size());
    return 0;
  };
  challenge.end = [](void* arg, uint8_t*) { return ++static_cast<Caller*>(arg)->ended; };
  challenge.sign_arg = challenge.end_arg = &caller;
  BRom_Base brom({com});
  EXPECT_EQ(CSLA_SV5_EX(brom).SerialLinkAuthentication(challenge), S_DONE);
  EXPECT_EQ(caller.message, "abcdefghijklmnop");
  EXPECT_EQ(caller.ended, 1);
}

TEST(SerialLinkAuthenticationTest, PutsTheChipsIdFirstWhenTheLibraryWantsIt) {
  auto* const library = static_cast<ChallengeScript*>(
      sys::FindSymbol(sys::LoadLibrary("SLA_Challenge.dll"), "challenge_script"));
  ASSERT_TRUE(library);
  const std::string id = "ABCDEFGHIJKLMNOP";
  std::vector<ScriptRow> rows;
  for (uint32_t offset = 0; offset < id.size(); offset += 4) {
    const std::string address = simulator::chip::Join({{0x11C10140 + offset, 4}});
    rows.push_back({Bytes("AF"), Bytes("AF")});
    rows.push_back({address, address});
    rows.push_back({Bytes("00000001"), Bytes("00000001") + id.substr(offset, 4)});
  }
  rows.push_back({Bytes("E3"), Bytes("E3 0000 00000010") + "badcfehgjilknmpo"});
  const auto com = std::make_shared<com_sentry>(100, 1500);
  const ScriptedTarget target(com.get(), rows);

  std::string message;
  const SLAChallenge challenge{
      .sign =
          [](void* arg, const uint8_t* bytes, uint32_t length, uint8_t**, uint32_t*) {
            static_cast<std::string*>(arg)->assign(bytes, bytes + length);
            return 1;
          },
      .sign_arg = &message,
      .end = [](void*, uint8_t*) { return 0; }};
  BRom_Base brom({com});
  library->feature = 1;
  EXPECT_EQ(CSLA_SV5_EX(brom).SerialLinkAuthentication(challenge),
            S_SECURITY_CALLBACK_SLA_CHALLENGE_FAIL);
  library->feature = 0;
  EXPECT_EQ(message, id + "abcdefghijklmnop");
}

}  // namespace
}  // namespace burnkit
