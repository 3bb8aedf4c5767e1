#include <cstring>
#include <filesystem>
#include <future>

#include "ModemVELK/C2kAgent/c2k_phone.h"
#include "ModemVELK/C2kAgent/frame_parser.h"
#include "System/file.h"
#include "System/shmslot.h"
#include "System/text.h"
#include "messages/c2k/agent.h"
#include "messages/modem/codes/message_ids.h"
#include "support/turn.h"
#include "velk/baseband.h"
#include "velk/log.h"

namespace {

using C2kTransportThreads = C2kPhone;

struct Heard final : c2k::FrameParser::Listener {
  void OnFrameComplete(std::string_view frame) override { all += "frame " + Hex(frame); }
  void OnDumpData(std::string_view memory) override { all += "dump " + Hex(memory); }
  void OnDumpEnd() override { all += "end "; }
  void OnWrongSync(const char*, std::size_t, std::uint8_t, std::uint8_t) override { all += "? "; }
  void OnWrongLength(std::size_t length) override { all += std::to_string(length) + "! "; }
  std::string all;
};

TEST(C2kFrameParser, FindsFramesAndDumpsWhereverTheStreamIsSplit) {
  const std::string stream = Bytes(
      "11 22  FE FEDCBA98 0300 0100 FE  FEDCBA98 0100  FEDCBA98 E903  FEDC FEDCBA98 0200 0200"
      "0FEDCBA9 0400 0000 EDCB  0FEDCBA9 0300 0000 0F  EDCBA9870000EDDE  FEDCBA98 0200 0300");
  for (std::size_t split = 0; split < stream.size(); ++split) {
    c2k::FrameParser parser;
    Heard heard;
    parser.ParseRxData(stream.substr(0, split), heard);
    parser.ParseRxData(stream.substr(split), heard);
    EXPECT_EQ(heard.all,
              "? frame 01 00 FE 1! 1001! ? frame 02 00 dump ED CB dump 0F end frame 03 00 ");
  }
}

TEST_F(C2kTransportThreads, TakesNoLateResponseForTheNextCommand) {
  std::uint16_t adc = 0;
  Script(c2k::kTemperatureAdc, "");
  EXPECT_EQ(VELK_C2K_GetTemperatureAdc(20, &adc), VELK_NO_RESPONSE);
  EXPECT_STREQ(VELK_C2K_GetErrorString(0), VELK_GetErrorString(VELK_NO_RESPONSE));
  AwaitRequests(1);
  phone_.SendC2k(Modem::Frame(c2k::kTemperatureAdc, Bytes("0100")));
  ASSERT_EQ(VELK_MMC2K_InitRfDriver_r(0, kLong), VELK_SUCCESS);  // its answer comes behind that
  EXPECT_EQ(VELK_C2K_GetTemperatureAdc(kLong, &adc), VELK_SUCCESS);
  EXPECT_EQ(adc, 2048);
}

TEST_F(C2kTransportThreads, TellsALateResponseByALoopback) {
  for (std::uint32_t address : {1, 2, 3})
    ASSERT_EQ(VELK_C2K_SetSpi(kLong, 0, address, address), VELK_SUCCESS);
  const auto read = [](std::uint32_t address, unsigned ms_timeout = kLong) {
    std::uint32_t data = 0;
    const VELK_RESULT result = VELK_C2K_GetSpi(ms_timeout, 0, address, &data);
    return std::pair(result, data);
  };
  const auto right = [](std::uint32_t address) { return std::pair(VELK_SUCCESS, address); };
  const std::pair missed(VELK_NO_RESPONSE, 0u);
  const auto is_busy = [&](bool is) { WithModem([=](Modem& modem) { modem.is_busy = is; }); };

  is_busy(true);
  EXPECT_EQ(VELK_C2K_LoopbackTest_r(0, 20, 2), VELK_NO_RESPONSE);
  EXPECT_EQ(read(1, 20), missed);
  EXPECT_EQ(read(2, 20), missed);
  TakeRequests(4);
  is_busy(false);
  EXPECT_EQ(read(3), right(3));
  EXPECT_EQ(TakeRequests().size(), 2u) << "the loopback, too";
  EXPECT_EQ(read(2), right(2));
  EXPECT_EQ(TakeRequests().size(), 1u);

  is_busy(true);
  EXPECT_EQ(read(1, 20), missed);
  is_busy(false);
  for (int i = 0; i < 2; ++i)  // the first one has messages behind it
    EXPECT_EQ(VELK_C2K_LoopbackTest_r(0, kLong, 2), VELK_SUCCESS);
  TakeRequests();
  EXPECT_EQ(read(2), right(2));
  EXPECT_EQ(TakeRequests().size(), 1u) << "the tool has sent the loopback";

  is_busy(true);
  EXPECT_EQ(read(1, 20), missed);
  ASSERT_EQ(VELK_C2K_DisconnectWithTarget(), VELK_SUCCESS);
  ASSERT_EQ(ConnectAgent(), VELK_SUCCESS);
  is_busy(false);
  EXPECT_EQ(read(2), right(2));

  Script(c2k::kReadRegister, "");
  EXPECT_EQ(read(1, 20), missed);
  for (const auto& told : {missed, right(2)}) {
    Script(c2k::kLoopback, "");
    EXPECT_EQ(read(2, 100), told) << "it sends no echoes any more";
  }

  // From a modem without loopbacks, and from one that answers them with another byte.
  for (const std::string& answer : {std::string(), Modem::Frame(c2k::kLoopback, "?")}) {
    ASSERT_EQ(ConnectAgent(), VELK_SUCCESS);
    Script(c2k::kReadRegister, "");
    EXPECT_EQ(read(1, 20), missed);
    Script(c2k::kLoopback, answer);
    EXPECT_EQ(read(2, 500), right(2)) << Hex(answer);
  }
}

TEST_F(C2kTransportThreads, HalfAnAnswerCostsOnlyTheCallThatIsCancelled) {
  const RegRead_Req req{1};
  phone_.On(modem_id::FT_REG_READ_CNF).Peer(std::string(5000, 'x')).CutFrame(40);
  ASSERT_EQ(VELK_BB_RegRead(&req, nullptr, nullptr, nullptr), VELK_SUCCESS);
  auto cancelled =
      std::async(std::launch::async, [] { return VELK_C2K_LoopbackTest_r(0, kLong, 1); });
  AwaitRequests(1);
  EXPECT_EQ(cancelled.wait_for(std::chrono::milliseconds(500)), std::future_status::timeout);
  VELK_CancelAllBlockingCall();
  EXPECT_EQ(cancelled.get(), VELK_CANCELED);
  EXPECT_EQ(VELK_C2K_LoopbackTest_r(0, kLong, 2), VELK_SUCCESS);
}

TEST_F(C2kTransportThreads, TakesNoResultsOfACancelledCalibration) {
  const auto req = std::make_unique<C2K_FHC_REQ>();
  const auto cnf = std::make_unique<C2K_FHC_CNF>();
  req->txReq.usTxStepNum = req->rxReq.usRxStepNum = 1;
  const auto start = [&] { return VELK_C2K_FhcStart(kLong, req.get(), cnf.get()); };
  WithModem([](Modem& modem) { modem.is_busy = true; });
  auto cancelled = std::async(std::launch::async, start);
  AwaitRequests(3);
  VELK_CancelAllBlockingCall();
  EXPECT_EQ(cancelled.get(), VELK_CANCELED);
  WithModem([](Modem& modem) { modem.is_busy = false; });
  req->txReq.txFreqSteps[0].prf = 5;
  EXPECT_EQ(start(), VELK_SUCCESS);
  EXPECT_EQ(cnf->pdResult[0], 5);
}

TEST_F(C2kTransportThreads, TakesNoReportOfAListThatWasGivenUp) {
  std::uint32_t count, bad[C2K_LIST_STEPS], total[C2K_LIST_STEPS];
  C2K_NSFT_LIST_MODE_RSSI_CNF rssi;
  const auto get_fer = [&](unsigned ms) {
    return VELK_C2K_NsftListModeGetFer(ms, &count, bad, total);
  };
  const auto get_rssi = [&](unsigned ms) { return VELK_C2K_NsftListModeRssi_r(0, ms, &rssi); };
  const auto start = [](std::uint8_t steps) {
    C2K_NSFT_LIST_MODE_PARAM list{};
    list.ucCount = steps;
    return VELK_C2K_NsftListModeStart(kLong, &list);
  };
  for (const bool misses_fer : {true, false}) {
    WithModem([](Modem& modem) { modem.is_busy = true; });
    ASSERT_EQ(start(1), VELK_SUCCESS);
    EXPECT_EQ(misses_fer ? get_fer(20) : get_rssi(20), VELK_NO_RESPONSE);
    ASSERT_EQ(start(2), VELK_SUCCESS);
    WithModem([](Modem& modem) { modem.is_busy = false; });
    ASSERT_EQ(VELK_C2K_SetSpi(kLong, 0, 1, 1), VELK_SUCCESS);  // brings all that is late
    EXPECT_EQ(get_fer(kLong), VELK_SUCCESS);
    EXPECT_EQ(get_rssi(kLong), VELK_SUCCESS);
    EXPECT_EQ(std::pair(count, rssi.listCount), std::pair(2u, std::uint16_t(2))) << misses_fer;
  }

  // A modem that reports no levels, and may know no loopbacks, mustn't make the frames wait.
  C2K_NSFT_LIST_MODE_POWER_REQ no_powers{};
  ASSERT_EQ(VELK_C2K_NsftListModeSetPower_r(0, kLong, &no_powers), VELK_SUCCESS);
  ASSERT_EQ(start(1), VELK_SUCCESS);
  EXPECT_EQ(get_fer(kLong), VELK_SUCCESS);
  EXPECT_EQ(get_rssi(20), VELK_NO_RESPONSE);
  TakeRequests();
  ASSERT_EQ(start(2), VELK_SUCCESS);
  EXPECT_EQ(get_fer(kLong), VELK_SUCCESS);
  EXPECT_EQ(TakeRequests().size(), 2u) << "one loopback, for the levels";
}

TEST_F(C2kTransportThreads, KeepsTheResponsesToARawCommand) {
  const std::string data(993, 'x');
  char response[2];
  Script(5, Modem::Frame(6, "no") + Modem::Frame(5, "ok"));
  EXPECT_EQ(VELK_C2K_SendCommand_r(0, 5, data.data(), 992), VELK_SUCCESS);
  EXPECT_EQ(VELK_C2K_SendCommand_r(0, 6, data.data(), 993), VELK_BUFFER_SIZE_MISMATCH);
  EXPECT_EQ(VELK_C2K_WaitResponse_r(0, kLong, 5, response, 2), VELK_SUCCESS);
  EXPECT_EQ(std::string(response, 2), "ok");
  phone_.SendC2k(Modem::Frame(6, "no"));
  EXPECT_EQ(VELK_C2K_WaitResponse_r(0, 50, 6, response, 2), VELK_NO_RESPONSE);

  phone_.SendC2k(Modem::Frame(c2k::kNsftPowerUp, "late"));
  EXPECT_EQ(VELK_C2K_LoopbackTest_r(0, kLong, 2), VELK_SUCCESS);
  EXPECT_EQ(VELK_C2K_WaitResponse_r(0, 50, c2k::kNsftPowerUp, response, 2), VELK_NO_RESPONSE);
}

TEST_F(C2kTransportThreads, EndsWaitsAndLeavesNoModeOn) {
  const C2K_DB_IDENTITY identity{0, "A1", ""};
  std::size_t sent = 2;
  for (const auto end :
       {+[] { VELK_CancelAllBlockingCall(); }, +[] { VELK_C2K_DisconnectWithTarget(); }}) {
    Script(c2k::kWriteIdentity, "");
    auto result = std::async(std::launch::async,
                             [&] { return VELK_C2K_WriteNvram(100'000, 0, 12, &identity, 0); });
    AwaitRequests(sent);
    end();
    EXPECT_EQ(result.get(), VELK_CANCELED);
    EXPECT_EQ(TakeRequests(++sent).back(), Bytes("3705 00"));  // the next time with a loopback
  }
  EXPECT_EQ(VELK_C2K_SendATCommand_r(0, kLong, std::string(990, 'A').c_str()),
            VELK_BUFFER_SIZE_MISMATCH);
  EXPECT_EQ(TakeRequests(2), (Messages{Bytes("005B 01"), Bytes("005B 00")}));

  Script(c2k::kFlushNvram, "");
  auto result = std::async(std::launch::async, [] { return VELK_C2K_FlushNvram(100'000); });
  AwaitRequests(1);
  VELK_DisconnectWithTarget();
  EXPECT_EQ(result.get(), VELK_CANCELED);
}

TEST_F(C2kTransportThreads, ChecksHandleOccupationAndTunnel) {
  const C2K_LIB_CONFIG_W config{};
  for (const int handle : {0, -1, 32})
    EXPECT_EQ(VELK_C2K_InitW(handle, &config, 0), VELK_INVALID_HANDLE);
  EXPECT_EQ(VELK_C2K_InitW(1, nullptr, 0), VELK_INVALID_ARGUMENTS);
  for (const int handle : {9, -1, 32}) {
    EXPECT_EQ(VELK_C2K_TxCdma_r(handle, kLong, 0, 0), VELK_INVALID_HANDLE);
    EXPECT_EQ(VELK_MMC2K_InitRfDriver_r(handle, kLong), VELK_INVALID_HANDLE);
  }
  EXPECT_EQ(VELK_C2K_DeInit(0), VELK_SUCCESS);
  EXPECT_EQ(VELK_C2K_DisconnectWithTarget(), VELK_SUCCESS);
  ASSERT_EQ(VELK_DisconnectWithTarget(), VELK_SUCCESS);
  ASSERT_EQ(Connect(), VELK_SUCCESS);
  EXPECT_EQ(ConnectAgent(), VELK_SUCCESS);
  EXPECT_EQ(VELK_C2K_FlushNvram(kLong), VELK_FAILED);
  EXPECT_STREQ(VELK_C2K_GetRfChipIdName(18), "QX2220L");
  EXPECT_STREQ(VELK_C2K_GetRfChipIdName(7), "RF ID: 7");
  unsigned own = 0, librarys = 1;
  EXPECT_EQ(VELK_C2K_GetDLLVer(&own, nullptr, nullptr, nullptr), 0);
  VELK_GetDLLVer(&librarys, nullptr, nullptr, nullptr);
  EXPECT_EQ(own, librarys);
}

TEST_F(C2kTransportThreads, LeavesOneDumpOfEachCrash) {
  std::string memory;
  while (memory.size() < 5000)
    memory += Bytes("FEDCBA98 EDCBA9870000EDDE") + std::to_string(memory.size());
  phone_.SendC2k(
      WithModem([&](Modem& modem) { return modem.Crash(memory) + modem.Crash("another"); }));
  ASSERT_EQ(VELK_MMC2K_InitRfDriver_r(0, kLong), VELK_SUCCESS);
  EXPECT_EQ(VELK_C2K_DisconnectWithTarget(), VELK_SUCCESS);
  const auto files = sys::ListFolder(folder_.path());
  ASSERT_EQ(files.size(), 3u);
  EXPECT_TRUE(files[0].name.starts_with("C2K_crash_memory_dump_2"));
  EXPECT_EQ(sys::ReadWholeFile(folder_ / files[0].name), memory);
  EXPECT_EQ(sys::ReadWholeFile(folder_ / files[1].name), "another");
}

TEST_F(C2kTransportThreads, WaitsForADumpThatIsStillArriving) {
  const std::string memory(3000, 'm');
  const std::string stream = WithModem([&](Modem& modem) { return modem.Crash(memory); });
  for (const bool arrives : {true, false}) {
    ASSERT_EQ(ConnectAgent(), VELK_SUCCESS);
    phone_.SendC2k(stream.substr(0, 2000));
    ASSERT_EQ(VELK_MMC2K_InitRfDriver_r(0, kLong), VELK_SUCCESS);
    auto result = std::async(std::launch::async, [] { return VELK_C2K_DisconnectWithTarget(); });
    EXPECT_EQ(result.wait_for(std::chrono::milliseconds(100)), std::future_status::timeout);
    if (arrives) {
      phone_.SendC2k(stream.substr(2000));
    } else {
      VELK_CancelAllBlockingCall();
    }
    EXPECT_EQ(result.get(), VELK_SUCCESS);
    const auto files = sys::ListFolder(folder_.path());
    ASSERT_EQ(files.size(), 2u);
    const std::string dump = folder_ / files[0].name;
    EXPECT_EQ(sys::ReadWholeFile(dump) == memory, arrives);
    std::filesystem::remove(dump);
  }
}

TEST_F(C2kTransportThreads, ForgetsTheOldestResponsesThatNobodyTakes) {
  for (char power = 0; power < 5; ++power) {
    std::string frames;
    for (int i = 0; i < 50; ++i) {
      frames +=
          Modem::Frame(c2k::kRssiReport, std::string(2, '\0') + power + std::string(11, '\0'));
    }
    phone_.SendC2k(frames);
  }
  ASSERT_EQ(VELK_MMC2K_InitRfDriver_r(0, kLong), VELK_SUCCESS);
  char report[14];
  ASSERT_EQ(VELK_C2K_WaitResponse_r(0, kLong, c2k::kRssiReport, report, 14), VELK_SUCCESS);
  EXPECT_EQ(report[2], 1);
  C2K_RSSI_CNF rssi[2];
  ASSERT_EQ(VELK_C2K_Rssi(kLong, 2, rssi), VELK_SUCCESS);
  EXPECT_EQ(rssi[0].dMainPower, 4 * 256 / 32.);
  EXPECT_EQ(VELK_C2K_Rssi(20, 1, rssi), VELK_NO_RESPONSE) << "the others are older";
}

TEST_F(C2kTransportThreads, LogsWholeRecordsFromBothThreads) {
  for (int i = 0; i < 20; ++i) ASSERT_EQ(VELK_C2K_EnableRxTxSpy(kLong, i < 19), VELK_SUCCESS);
  ASSERT_EQ(VELK_C2K_DisconnectWithTarget(), VELK_SUCCESS);
  EXPECT_EQ(std::filesystem::status(log_).permissions(), std::filesystem::perms(0600));
  const std::string file = sys::ReadWholeFile(log_).value();
  ASSERT_TRUE(file.starts_with("SCCSST@E" + Bytes("0200")));
  std::map<std::string, int> counts;  // by kind and bytes
  for (std::size_t at = 10; at != file.size();) {
    ASSERT_LT(at + 12, file.size());
    double days;
    std::uint16_t length;
    std::memcpy(&days, &file[at], 8);
    std::memcpy(&length, &file[at + 10], 2);
    ASSERT_NEAR(days, 25569 + std::time(nullptr) / 86400., 0.6);
    ++counts[file.substr(at + 8, 2) + file.substr(at + 12, length)];
    at += 12 + length;
  }
  EXPECT_EQ(counts[Bytes("0100 C105 01")], 19);
  EXPECT_EQ(counts[Bytes("0000 C105")], 20);
  EXPECT_EQ(counts[Bytes("0100 DCFF") + "[VELK C2K] CmdID=1473(0x05C1), CmdLen=3" + '\0'], 20);
  EXPECT_EQ(counts[Bytes("0100 DCFF") + "[VELK C2K] AddResponse()" + '\0'], 1920);
}

TEST_F(C2kTransportThreads, KeepsOneDebugLogOverAllConnects) {
  const std::string path = folder_ / "debug.log";
  ASSERT_TRUE(sys::ReplaceFile(path, "of another day"));
  ASSERT_EQ(VELK_C2K_DebugOn_With_FilePathW(sys::Widen(path).c_str()), VELK_SUCCESS);
  for (int connects = 1; connects <= 3; ++connects) {
    ASSERT_EQ(ConnectAgent(), VELK_SUCCESS);
    EXPECT_EQ(VELK_C2K_FlushNvram(kLong), VELK_SUCCESS);
    const std::string file = sys::ReadWholeFile(path).value();
    EXPECT_TRUE(file.starts_with("SCCSST@E"));
    int commands = 0;
    for (auto at = file.find("CmdID=302"); at != file.npos; at = file.find("CmdID=302", at + 1)) {
      ++commands;
    }
    EXPECT_EQ(commands, connects);
  }
  EXPECT_EQ(VELK_C2K_DebugOn_With_FilePath(nullptr), VELK_INVALID_ARGUMENTS);
  VELK_C2K_DebugOn_With_FilePath("");
}

TEST_F(C2kTransportThreads, SharesTheTrafficWithAToolThatMayStall) {
  const Turn turn;
  ASSERT_EQ(VELK_C2K_SetLoggingRelay_r(0, true), VELK_SUCCESS);
  ASSERT_EQ(ConnectAgent(), VELK_SUCCESS);
  sys::SharedSlot in, out;
  ASSERT_TRUE(in.Open("VELK_HOV_0", 131070) && out.Open("HOV_VELK_0", 131070));
  in.SetReady(true);
  const std::string frame = Modem::Frame(0, "?");
  ASSERT_GT(out.Write(frame.data(), frame.size(), kLong), 0);
  std::string heard;  // what the connect was told may come first
  for (char echo[20]; !heard.ends_with(frame);) heard.append(echo, in.Read(echo, sizeof echo));
  for (int i = 0; i < 30; ++i) ASSERT_EQ(VELK_C2K_FlushNvram(5000), VELK_SUCCESS);
  EXPECT_EQ(VELK_C2K_DisconnectWithTarget(), VELK_SUCCESS);
}

}  // namespace
