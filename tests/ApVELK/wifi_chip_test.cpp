#include "sp_velk/wifi_chip.h"

#include <source_location>

#include "ApVELK/WiFi/WPDNIC/adapter_manager.h"
#include "ApVELK/WiFi/WPDNIC/qx2080.h"
#include "ApVELK/WiFi/WPDNIC/unexported.h"
#include "ApVELK/radio_fixture.h"
#include "System/file.h"
#include "System/text.h"
#include "messages/ap/codes/message_ids.h"
#include "messages/ap/codes/wireless.h"
#include "support/bytes.h"
#include "support/recorded_trace.h"

namespace {

using enum ap_id::ApMessage;
using enum ap::ApWifiOperation;

class WifiChipTest : public RadioFixture<59> {
 protected:
  static constexpr unsigned kMs = kLong;

  void Choose(uint32_t chip) {
    phone_.With([&](simulator::Phone& phone) { phone.ap.wifi.chip_version = chip; });
    uint32_t version;
    Expect(SP_VELK_WiFi_GetChipVersion(kMs, &version), "FFA0C000?00000000");
    EXPECT_EQ(version, chip);
  }
  void SetRegisters(std::map<uint32_t, uint32_t> registers) {
    phone_.With([&](simulator::Phone& phone) { phone.ap.wifi.registers = registers; });
  }

  // The requests since the last time, each with "=" for a setting or "?" for a query: a test
  // parameter as "AT3=12" in decimal, a register as "98=1C0114", another OID with all its bytes.
  std::string TakeSent() {
    std::string all;
    for (const simulator::Message& request : phone_.Requests()) {
      const std::string_view record = request.Payload();
      const auto word = [&](std::size_t i) {
        return uint32_t(simulator::ReadNumber(record, {4 * i, 4}));
      };
      EXPECT_EQ(word(1) + 8, record.size());
      const bool is_query = request.Code() == 1, is_at = word(0) == 0xFFA0C911;
      if (!all.empty()) all += ' ';
      if (is_at || word(0) == 0xFFA0C801) {
        all += sys::Format(is_at ? "AT%u%c" : "%X%c", word(2), is_query ? '?' : '=');
        if (!is_query || word(3) != 0) all += sys::Format(is_at ? "%u" : "%X", word(3));
      } else {
        std::string bytes = Hex(record.substr(8));
        std::erase(bytes, ' ');
        all += sys::Format("%X%c%s", word(0), is_query ? '?' : '=', bytes.c_str());
      }
    }
    phone_.ForgetRequests();
    return all;
  }
  void Expect(VELK_RESULT result, const std::string& sent, VELK_RESULT wanted = VELK_SUCCESS,
              std::source_location here = std::source_location::current()) {
    const testing::ScopedTrace line(here.file_name(), int(here.line()), "");
    EXPECT_EQ(result, wanted);
    EXPECT_EQ(TakeSent(), sent);
  }
  void ExpectRefused(VELK_RESULT result,
                     std::source_location here = std::source_location::current()) {
    Expect(result, "", VELK_INVALID_ARGUMENTS, here);
  }
  static std::string Zeros(std::size_t bytes) { return std::string(2 * bytes, '0'); }

  WIFI_TX_PARAM_T tx_{1000, 2, 6, 30, 99, 1, 0x144, 77, 99, 99, 55};
  uint32_t value_ = 0;
  int32_t number_ = 0;
};

TEST_F(WifiChipTest, ChoosesTheAdapterByTheChipsVersion) {
  Expect(SP_VELK_WiFi_setStandBy(kMs), "", VELK_FAILED);
  Expect(SP_VELK_WiFi_setStandBy_r(32, kMs), "", VELK_INVALID_HANDLE);
  ExpectRefused(SP_VELK_WiFi_GetChipVersion(kMs, nullptr));
  for (const auto& [version, sent] : {std::pair{0x2730, "AT3=5"},
                                      {0x2080, ""},
                                      {0x0200, "AT3=5"},
                                      {0x12730, ""},
                                      {0x2730, "AT3=5"}}) {
    Choose(version);
    Expect(SP_VELK_WiFi_setRate(kMs, 5), sent);
  }
  On(FT_WM_WIFI_REQ).Set("drv_status", 0);
  Expect(SP_VELK_WiFi_GetChipVersion(kMs, &(value_ = 7)), "FFA0C000?00000000", VELK_FAILED);
  EXPECT_EQ(value_, 0u);
  Expect(SP_VELK_WiFi_readEFuseAddr(kMs, 3, &value_), "", VELK_NOT_IMPLEMENTED);
  EXPECT_EQ(value_, 0u);
  TearDown();
  SetUp();
  Expect(SP_VELK_WiFi_setRate(kMs, 5), "", VELK_FAILED);
}

TEST_F(WifiChipTest, SendsTheSameToBothChips) {
  for (const uint32_t chip : {0x2080, 0x2730}) {
    Choose(chip);
    Expect(SP_VELK_WiFi_setNormalMode(kMs), "AT1=0 FFA0C906=00000000");
    Expect(SP_VELK_WiFi_setPnpPower(kMs, 4), "FD010101=04000000");
    Expect(SP_VELK_WiFi_switchAntenna(kMs, 2), "AT23=2");
    Expect(SP_VELK_WiFi_writeMCR32(kMs, 0x44, chip), sys::Format("44=%X", chip));
    Expect(SP_VELK_WiFi_readMCR32(kMs, 0x44, &value_), "44?");
    EXPECT_EQ(value_, chip);
    Expect(SP_VELK_WiFi_SetATParam(kMs, 200, 9), "AT200=9");
    Expect(SP_VELK_WiFi_GetATParam(kMs, 200, &(value_ = 5)), chip == 0x2730 ? "AT200?5" : "AT200?");
    EXPECT_EQ(value_, 9u);
    Expect(SP_VELK_WiFi_WriteConfigData(kMs, 255, 0x1234, CFG_SRC_0), "FFA0C803=01FF00003412");
    Expect(SP_VELK_WiFi_ReadConfigData(kMs, 255, &value_, CFG_SRC_0), "FFA0C803?01FF00000000");
    EXPECT_EQ(value_, 0x1234u);
    Expect(SP_VELK_WiFi_WriteConfigData(kMs, 1, 2, CFG_SRC_1), "FFA0C941=010100000200");
    ExpectRefused(SP_VELK_WiFi_WriteConfigData(kMs, 256, 0, CFG_SRC_0));
    ExpectRefused(SP_VELK_WiFi_ReadConfigData(kMs, 256, &value_, CFG_SRC_0));
    ExpectRefused(SP_VELK_WiFi_getChannel(kMs, nullptr));
    ExpectRefused(SP_VELK_WiFi_setOutputPower(kMs, nullptr));
    ExpectRefused(SP_VELK_WiFi_setPacketTxEx(kMs, &(tx_ = {})));
  }

  // Longer than the buffer, then shorter than it claims.
  std::string counters = Bytes("03C9A0FF 00010000");
  for (char i = 0; i < 64; ++i) counters += {char(10 * i), 0, 0, 0};
  On(FT_WM_WIFI_REQ).Peer(counters).Then().Peer(Bytes("42C9A0FF 04000000 02"));
  WIFI_RXSTATUS_T status;
  Expect(SP_VELK_WiFi_getPacketRxStatus(kMs, &status), "FFA0C903?" + Zeros(48));
  EXPECT_EQ(std::vector(status.words, status.words + 6),
            (std::vector{-10u, 50u, 80u, 90u, 100u, 110u}));
  CFG_SRC_TYPE_T source;
  Expect(SP_VELK_WiFi_QueryConfig(kMs, &source), "FFA0C942?00000000 FFA0C943?00000000");
  EXPECT_EQ(source, 3);
  Expect(SP_VELK_WiFi_WriteConfigData(kMs, 1, 2, source), "FFA0C941=010100000200");
}

TEST_F(WifiChipTest, DrivesTheQx2730ByItsParameters) {
  Choose(0x2730);
  Expect(SP_VELK_WiFi_setTestMode(kMs), "FFA0C901=");
  Expect(SP_VELK_WiFi_setStandBy(kMs), "AT1=0");
  Expect(SP_VELK_WiFi_setRxTest(kMs), "AT1=2");
  Expect(SP_VELK_WiFi_setTxRxIQCalibration(kMs), "AT1=7");
  Expect(SP_VELK_WiFi_TSSICalibration(kMs), "AT1=8");
  Expect(SP_VELK_WiFi_setDPDCalibration(kMs), "AT1=9");
  Expect(SP_VELK_WiFi_setModeSelect(kMs, 5), "AT4=5");
  Expect(SP_VELK_WiFi_setBandwidth(kMs, 5), "AT15=5");
  Expect(SP_VELK_WiFi_setGuardinterval(kMs, 5), "AT16=5");
  Expect(SP_VELK_WiFi_setChannel(kMs, 5), "AT18=5");
  Expect(SP_VELK_WiFi_setTSSIEnableorDisable(kMs, 5), "AT29=5");
  Expect(SP_VELK_WiFi_setJMode(kMs, 5), "AT75=5");
  Expect(SP_VELK_WiFi_SetDBDCIndex(77, kMs, 5), "AT104=5");
  Expect(SP_VELK_WiFi_setRXPath(kMs, 5), "AT106=5");
  Expect(SP_VELK_WiFi_SetDBDCEnable(77, kMs, 5), "AT110=5");
  Expect(SP_VELK_WiFi_setTXPath(kMs, 5), "AT113=5");
  Expect(SP_VELK_WiFi_setNss(kMs, 5), "AT114=5");
  Expect(SP_VELK_WiFi_SetAntSwap(kMs, 5), "AT153=5");
  Expect(SP_VELK_WiFi_setTX1Channel(kMs, 5), "AT65554=5");
  Expect(SP_VELK_WiFi_setBandwidthEx(kMs, 1, 2, 3), "AT71=1 AT72=2 AT73=3");
  Expect(SP_VELK_WiFi_setLocalFrequecy(kMs, 0x109, 1), "AT31=0 AT2=9 AT1=5");
  Expect(SP_VELK_WiFi_setCWMode(kMs, 4, 8), "AT3=4 AT65=8 AT1=10");
  Expect(SP_VELK_WiFi_setPacketTxEx(kMs, &tx_), "AT6=1000 AT7=30 AT2=324 AT3=6 AT4=2 AT1=1");
  Expect(SP_VELK_WiFi_setOutputPower(kMs, &tx_), "AT6=1000 AT7=30 AT2=324 AT3=6 AT4=2 AT1=4");
  Expect(SP_VELK_WiFi_setDutyCycle(kMs, &tx_, 40),
         "AT2=324 AT3=6 AT4=2 AT6=50 AT7=500 AT1=1 AT1=0 AT2=324 AT3=6 AT4=2 AT65=40 AT1=10");
  tx_.is_gain_given = 0;
  Expect(SP_VELK_WiFi_setCarrierSuppression(kMs, &tx_), "AT6=1000 AT7=30 AT3=6 AT4=2 AT1=6");

  const std::pair<decltype(&SP_VELK_WiFi_readTxPower), const char*> readings[] = {
      {SP_VELK_WiFi_readTxPower, "AT2?"},
      {SP_VELK_WiFi_ReceivedOKCount, "AT34?"},
      {SP_VELK_WiFi_ReceivedErrorCount, "AT35?"},
      {SP_VELK_WiFi_getTSSICalibrationResult, "AT38?"},
      {SP_VELK_WiFi_getVoltageSensorResult, "AT44?"},
      {SP_VELK_WiFi_QueryAntSwap, "FFA0CD00?00000000"},
      {SP_VELK_WiFi_getTemperatureSensorResult, "AT43?"}};
  for (const auto& [function, sent] : readings) Expect(function(kMs, &(value_ = 0)), sent);
  EXPECT_EQ(value_, 31u);
  Expect(SP_VELK_WiFi_queryThermoInfo(kMs, nullptr, &value_), "AT43?31");
  Expect(SP_VELK_WiFi_getResultInformation(kMs, 3, &value_), "AT36?3");
  Expect(SP_VELK_WiFi_getCalResult(kMs, 90, 4, &value_), "AT90?4");
  Expect(SP_VELK_WiFi_writeEFuseAddr(kMs, 0x12, 5), sys::Format("AT%d=5", 0x120043));
  ExpectRefused(SP_VELK_WiFi_writeEFuseAddr(kMs, 0x10012, 5));
  Expect(SP_VELK_WiFi_readEFuseAddr(kMs, 0x12, &value_), "AT45?18");
  EXPECT_EQ(value_, 5u);
  Expect(SP_VELK_WiFi_ReceivedRSSI(kMs, &number_), "AT46?");
  EXPECT_EQ(number_, -47);
  Expect(SP_VELK_WiFi_ReceivedRSSI1(kMs, &(number_ = 0)), "AT46?");
  EXPECT_EQ(number_, -55);
  Expect(SP_VELK_WiFi_setOutputPin(kMs, 0, 1), "");
  Expect(SP_VELK_WiFi_readTxPowerFromEEPromEx(kMs, 0, 2, &number_, &number_, &number_), "",
         VELK_NOT_IMPLEMENTED);

  RecordedTrace trace;
  On(FT_WM_WIFI_REQ).Then().Then().Set("drv_status", 0);
  Expect(SP_VELK_WiFi_setPacketTxEx(kMs, &tx_), "AT6=1000 AT7=30 AT3=6", VELK_FAILED);
  trace.Expect({"Send packet count...", "Failed to set Tx rate!"});
}

TEST_F(WifiChipTest, DrivesTheQx2080ByItsRegisters) {
  Choose(0x2080);
  SetRegisters({{0x60, 0x40000001}});
  On(FT_WM_WIFI_REQ).Then().Then().Set("drv_status", 0).Then();
  Expect(SP_VELK_WiFi_setTestMode(kMs), "FFA0C901=04000000 68? 6C?", VELK_FAILED);
  Expect(SP_VELK_WiFi_setStandBy(kMs), "384=0 60? 60=80000001");
  SetRegisters({{0x60, 0x40000001},
                {0x78, 0xF3},
                {0x84, 0x80000084},
                {0x98, 0x98},
                {0xF4, 0x100},
                {0x410, ~0u}});
  Expect(SP_VELK_WiFi_setTestMode(kMs),
         "FFA0C901=04000000 68? 6C? 90? 94? 11C? 120? 124? 128? 98? 24C? 250? 258? 60? 84?");
  Expect(SP_VELK_WiFi_setCarrierSuppression(kMs, &tx_),
         "98=1C0114 60? 60=C0000001 84? 84=84 78? 78=F2 388=244 384=9008");
  EXPECT_EQ(SP_VELK_WiFi_setTestMode(kMs), VELK_SUCCESS);  // before each of several tests
  phone_.ForgetRequests();
  Expect(SP_VELK_WiFi_setStandBy(kMs), "384=0 60? 60=80000001 98=98 84=80000084");
  Expect(SP_VELK_WiFi_setLocalFrequecy(kMs, 0x109, 3), "98=1C0114 390=7F7F 388=209 384=8");
  Expect(SP_VELK_WiFi_setPacketRx(kMs, 5, 9), "AT1=0 F4? F4=127 AT9=1 AT1=2");
  Expect(SP_VELK_WiFi_setXtalTrimToCr(kMs, 0x81), "410? 410=F03FFFFF");
  Expect(SP_VELK_WiFi_setChannel(kMs, 2437000),
         "D010211=000000006400000000000000882F2500" + Zeros(16));
  Expect(SP_VELK_WiFi_getChannel(kMs, &number_), "D010211?" + Zeros(32));
  EXPECT_EQ(number_, 2437000);
  const std::string rest = " AT4=2 AT9=77 AT10=131072 AT13=1 AT14=2 AT1=1";
  Expect(SP_VELK_WiFi_setPacketTxEx(kMs, &tx_), "AT6=1000 AT7=30 AT5=55 AT3=6 AT2=324" + rest);
  tx_.is_gain_given = 0;
  for (const auto& [rate, gain] : {std::pair{3, 46}, {4, 51}, {6, 50}, {8, 51}, {99, 51}}) {
    tx_.rate = rate;
    Expect(SP_VELK_WiFi_setPacketTxEx(kMs, &tx_),
           sys::Format("AT6=1000 AT7=30 AT5=55 AT3=%d AT2=%d", rate, gain) + rest);
  }

  const struct {
    uint32_t rate, index, signal;
  } powers[] = {{22, 3, 0x0E44}, {222, 3, 0x4E44}, {18, 5, 0xBE44}, {308, 11, 0xB244}};
  for (const auto& row : powers) {
    tx_.rate = row.rate;
    Expect(SP_VELK_WiFi_setOutputPower(kMs, &tx_),
           sys::Format(
               "AT3=%u AT6=100 AT7=1 AT13=1 AT1=1 AT1? 98=1C0114 60? 60=C0000001 388=%X 384=C008",
               row.index, row.signal));
    EXPECT_EQ(tx_.rate, row.rate % 200);
  }
  tx_.rate = 13;
  ExpectRefused(SP_VELK_WiFi_setOutputPower(kMs, &tx_));
  Expect(SP_VELK_WiFi_setDutyCycle(kMs, &tx_, 1), "");

  Expect(SP_VELK_WiFi_queryThermoInfo(kMs, &number_, &(value_ = 1)), "178?");
  EXPECT_EQ(number_ + value_, 0u);
  SetRegisters({{0x178, 0x65}});
  Expect(SP_VELK_WiFi_setThermoEn(kMs, 1), "178? 178=80000065");
  Expect(SP_VELK_WiFi_queryThermoInfo(kMs, nullptr, &value_), "178? 178?");
  EXPECT_EQ(value_, 0x25u);
  SetRegisters({{0x178, 0xA0000001}});
  EXPECT_EQ(SP_VELK_WiFi_queryThermoInfo(kMs, &number_, &value_), VELK_SUCCESS);
  EXPECT_EQ(phone_.Requests().size(), 101u);
  EXPECT_EQ(value_, 0xFFFFFFFF);
}

TEST_F(WifiChipTest, SetsThePinsOfTheQx2080) {
  Choose(0x2080);
  const struct {
    int pin, level;
    const char* sent;
  } cases[] = {
      {0, 0, "90? 90=FDF3FDFF"},
      {1, 0, "90? 90=F3FDFDFF"},
      {2, 0, "90? 90=FDFDFBFF"},
      {4, 1, "68? 68=FFF5FFF5 6C? 6C=80020000"},
      {5, 7, "68? 68=FFFBFFFB 6C? 6C=80010000"},
      {7, 1, "6C? 6C=80040000"},
      {8, 1, "6C? 6C=80080000"},
      {11, 1, "6C? 6C=80100000"},
      {14, 1, "6C? 6C=80800000"},
      {19, 0, "98? 98=FFFFF8FF 11C=0 120=0 124=0 128=0 120=40000000 11C=3"},
      {20, 1, "94=2000000"},
  };
  for (const auto& row : cases) {
    SetRegisters({{0x68, ~0u}, {0x90, 0xFDFDFDFF}, {0x98, ~0u}});
    Expect(SP_VELK_WiFi_setOutputPin(kMs, row.pin, row.level), row.sent);
  }
  ExpectRefused(SP_VELK_WiFi_setOutputPin(kMs, 3, 1));
}

TEST_F(WifiChipTest, WritesAndReadsTheEepromAsText) {
  Choose(0x2080);
  phone_.With([](simulator::Phone& phone) { phone.ap.wifi.config.fill(0x2211); });
  const std::string first = "FFA0C803?013400000000 FFA0C803=0134000011AB FFA0C803=01350000CDEF";
  Expect(SP_VELK_WiFi_eepromWriteByteStr(kMs, 105, 4, "abCDef01 and more"),
         first + " FFA0C803?013600000000 FFA0C803=013600000122");
  char text[512] = "mine";
  Expect(SP_VELK_WiFi_eepromReadByteStr(kMs, 107, 2, text),
         "FFA0C803?013500000000 FFA0C803?013600000000");
  EXPECT_STREQ(text, "EF01");
  int32_t power[3];
  Expect(SP_VELK_WiFi_readTxPowerFromEEPromEx(kMs, 2437000, 12, power, power + 1, power + 2),
         "FFA0C803?013400000000 FFA0C803?013500000000");
  EXPECT_EQ(std::vector(power, power + 3), (std::vector{0xAB, 0xCD, 0xEF}));
  ExpectRefused(SP_VELK_WiFi_readTxPowerFromEEPromEx(kMs, 4980000, 12, power, power, power));

  for (const auto& [offset, count] : {std::pair{0u, 0u}, {0, 256}, {511, 2}, {~0u, 2}}) {
    ExpectRefused(SP_VELK_WiFi_eepromReadByteStr(kMs, offset, count, text));
    ExpectRefused(
        SP_VELK_WiFi_eepromWriteByteStr(kMs, offset, count, std::string(512, '0').c_str()));
  }
  for (const char* bad : {"12345", "12345g"})
    ExpectRefused(SP_VELK_WiFi_eepromWriteByteStr(kMs, 0, 3, bad));

  // An answer without the word, or with half of it, mustn't make its other byte 0.
  for (const char* answer : {"03C8A0FF 00000000", "03C8A0FF 06000000 0134000011"}) {
    On(FT_WM_WIFI_REQ).Peer(Bytes(answer));
    Expect(SP_VELK_WiFi_eepromWriteByteStr(kMs, 105, 1, "AB"), "FFA0C803?013400000000",
           VELK_FAILED);
  }
  On(FT_WM_WIFI_REQ).Peer(Bytes("11C9A0FF 04000000 22000000"));
  Expect(SP_VELK_WiFi_GetATParam(kMs, 34, &(value_ = 7)), "AT34?", VELK_FAILED);
  EXPECT_EQ(value_, 7u);

  On(FT_WM_WIFI_REQ).Then().Then().Set("status", 1).Then().Then().Set("drv_status", 0);
  Expect(SP_VELK_WiFi_eepromWriteByteStr(kMs, 105, 7, "abCDef01020304"), first, VELK_FAILED);
  EXPECT_EQ(SP_VELK_WiFi_eepromReadByteStr(kMs, 0, 6, text), VELK_FAILED);
  EXPECT_STREQ(text, "EF01");
}

TEST_F(WifiChipTest, HasTheOperationsThatNoExportCalls) {
  const CVELKFunLogSentry call(0, "Test");
  CQX2080 chip;
  chip.setConnection({&call, kMs});
  SetRegisters({{0x6C, 1 << 30}, {0x90, 0x3FF}, {0x11C, 5}, {0x150, 0x40001}});
  chip.setTestMode();
  TakeSent();
  Expect(chip.getInputPin(6, &value_), "6C? 6C=C0000000 6C?");
  EXPECT_EQ(value_, 1u);
  Expect(chip.getInputPin(9, &value_), "6C?");
  Expect(chip.getInputPin(2, &value_), "90? 90=1FF 90?");
  Expect(chip.restoreTxRegisters(),
         "68=0 6C=40000000 90=3FF 94=0 11C=0 120=0 124=0 128=0 11C=5 98=0");
  Expect(chip.setMcr54Select(512), "54=60000");
  chip.setOID(0xFFA0C588, Bytes("01000000"));
  TakeSent();
  Expect(chip.setTestHold(0), "");
  Expect(chip.setTestHold(1), "FFA0C588?00000000 FFA0C588=00000000 150? 150=1");
  Expect(chip.setTestHold(1), "");
  Expect(chip.setTestHold(0), "FFA0C588=01000000 150=40001");
  Expect(setOidC910(chip, 2048), "FFA0C910=14000000D0070000" + Zeros(12));
  Expect(setOidC58A(chip, 0x1234), "FFA0C58A=34122000");
  ExpectRefused(chip.setOID(1, std::string(1493, 'x')));
  EXPECT_EQ(chip.checkPinLoopback(0), VELK_FAILED) << "the simulated pins aren't wired";
  EXPECT_TRUE(TakeSent().ends_with("6C=40000000 90=3FF"));

  CSocketOID socket;
  socket.connection = {&call, kMs};
  EXPECT_EQ(socket.setOID(L"w", 0xFFA0C904, "head" + std::string(2048, '-') + "tail"),
            VELK_SUCCESS);
  EXPECT_EQ(Sent(FT_WM_WIFI_REQ, AP_FT_WIFI_TYPE_SET).Payload(),
            "w" + std::string(255, '\0') + Bytes("01000000 04C9A0FF 08080000") + "headtail");
}

TEST_F(WifiChipTest, TakesTheFurtherAnswersApart) {
  const CVELKFunLogSentry call(0, "Test");
  CQX2080 chip;
  chip.setConnection({&call, kMs});
  const auto answer = [&](const char* data) {
    On(FT_WM_WIFI_REQ).Peer(Bytes("00000000 00040000") + Bytes(data));
  };

  answer("01000000 02000000 0300 04 05");
  std::array<uint32_t, 5> values;
  Expect(queryOidC905(chip, &values), "FFA0C905?" + Zeros(12));
  EXPECT_EQ(values, (std::array<uint32_t, 5>{2, 1, 3, 4, 5}));

  answer("02000000 FFFFFFFF 0600FFFF FFFFFFFF 0700FFFF FFFFFFFF 0800");
  std::array<uint16_t, 3> list{9, 9, 9};
  Expect(queryOidC521(chip, list), "FFA0C521?" + Zeros(1024));
  EXPECT_EQ(list, (std::array<uint16_t, 3>{6, 7, 9}));

  answer("14000000 00000000 01FFFFFF 05000000 03000000");
  uint32_t flag;
  Expect(queryOidC910(chip, &flag, &value_), "FFA0C910?14000000" + Zeros(16));
  EXPECT_EQ(std::pair(flag, value_), std::pair(1u, -3u));

  answer("02 84 0B 16");
  Expect(querySupportedRates(chip, list), "D01020E?" + Zeros(16));
  EXPECT_EQ(list, (std::array<uint16_t, 3>{2, 0x84, 11}));
}

TEST_F(WifiChipTest, NamesTheEfuseMarkerAfterTheChipOrWritesNone) {
  const ScratchFolder folder;
  const std::string prefix = folder / "phone-";
  On(FT_GET_CHIPID_REQ).Set("status", 31).Then().Set("chipId", Bytes("01 A2 00 33"));
  EXPECT_EQ(SP_VELK_BackupEFuseToFile(kMs, nullptr), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(SP_VELK_BackupEFuseToFile(kMs, prefix.c_str()), VELK_NOT_IMPLEMENTED);
  EXPECT_FALSE(sys::FileExists(prefix + ".txt"));
  EXPECT_EQ(SP_VELK_BackupEFuseToFile(kMs, prefix.c_str()), VELK_SUCCESS);
  EXPECT_EQ(sys::ReadWholeFile(prefix + "01a2.txt"), "#*#*");
  EXPECT_EQ(SP_VELK_BackupEFuseToFile(kMs, (prefix + "missing/").c_str()), VELK_FAILED);
}

TEST(WifiAdapterManagerTest, KeepsTheAdaptersThatItsProviderStillFinds) {
  struct Provider : CSocketOID {
    bool queryChipID(uint32_t* chip_id, const std::wstring& name) override {
      *chip_id = name == L"new chip" ? 0x2730 : 0x12080;
      return true;
    }
    bool enumAdapters(Names* found) override { return !(*found = names).empty(); }
    Names names{{L"a", L"A"}, {L"new chip", L"N"}, {L"b", L"B"}};
  };
  auto owned = std::make_unique<Provider>();
  Provider& provider = *owned;
  CAdapterManager manager(std::move(owned), "bench");
  manager.refresh();
  ASSERT_EQ(manager.getAdapterCount(), 2u);
  const auto b = manager.acquireAdapter("B@bench");
  ASSERT_NE(b, nullptr);

  provider.names = {{L"c", L"C"}, {L"b", L"renamed"}};
  manager.refresh();
  EXPECT_EQ(manager.acquireAdapter("B@bench"), b);
  EXPECT_EQ(manager.acquireAdapter("A@bench"), nullptr);
  EXPECT_EQ(manager.getAdapterName(0), "C@bench");
  EXPECT_EQ(manager.getAdapterName(-1) + manager.getAdapterName(2), "");
}

}  // namespace
