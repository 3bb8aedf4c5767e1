#include <cstring>
#include <functional>
#include <memory>

#include "support/bytes.h"
#include "support/connected_phone.h"
#include "support/recorded_trace.h"
#include "velk/c2k_multimode.h"

namespace {

constexpr std::uint16_t kCrf = 97;

constexpr unsigned kLong = 10'000;

class C2kMultiMode : public ConnectedPhone {
 protected:
  std::string LastBlock() { return std::string(phone_.Requests().back().Payload()); }
  // Of the record behind the id.
  void ExpectSent(std::size_t size,
                  std::initializer_list<std::pair<std::size_t, const char*>> bytes) {
    const std::string record = LastBlock().substr(4);
    ASSERT_EQ(record.size(), size);
    for (const auto& [offset, hex] : bytes) {
      EXPECT_EQ(Hex(record.substr(offset, Bytes(hex).size())), Hex(Bytes(hex))) << offset;
    }
  }
};

// A request whose bytes are 1, 2, 3 and so on.
template <class Request>
const Request* Counting() {
  static Request request;
  for (std::size_t i = 0; i < sizeof request; ++i) reinterpret_cast<char*>(&request)[i] = i + 1;
  return &request;
}
template <class Request, class... Confirm>
auto With(VELK_RESULT (*function)(int, unsigned, const Request*, Confirm*...)) {
  return
      [=] { return function(0, kLong, Counting<Request>(), std::make_unique<Confirm>().get()...); };
}

TEST_F(C2kMultiMode, SendsItsBytes) {
  const MMC2K_TX_AGC_REQ agc{1, 2, 3, 4, 5, 6, -0.01, 23.5, -0.02, 1, {7, 8}, 9, 10, 0x10B};
  const MMC2K_NSFT_TX_POWER_REQ power{1, 2, -10.25};
  const MMC2K_MEID meid{"A1B20000C3D4", "not sent"};
  MMC2K_CAPABILITY capability;
  MMC2K_RSSI_CNF rssi;
  MMC2K_AFC_DATA afc;
  MMC2K_PA_BIAS bias;
  MMC2K_MEID told;
  std::uint32_t status;
  double detected;
  const std::pair<std::function<VELK_RESULT()>, const char*> rows[] = {
      {[&] { return VELK_MMC2K_QueryTargetCapability_r(0, kLong, &capability); },
       "00000000 00000000"},
      {[] { return VELK_MMC2K_InitRfDriver_r(0, kLong); }, "02000000 00000000"},
      {With(VELK_MMC2K_SetMIPICodeWord_r), "03000000 0102030405060708090A0B0C0D0E0F10"},
      {With(VELK_MMC2K_GetMIPICodeWord_r), "04000000 0102030405060708090A0B0C"},
      {With(VELK_MMC2K_SetBSI_r), "05000000 0102030405060708090A0B0C"},
      {With(VELK_MMC2K_GetBSI_r), "06000000 0102030405060708"},
      {With(VELK_MMC2K_TxControl_r),
       "07000000 01020304 0506 0000 090A0B0C 0D0E0F10 11121313 00000000 1516 00000000000000000000"},
      {With(VELK_MMC2K_RxControl_r), "08000000 0102030405060708"},
      {With(VELK_MMC2K_AfcConfig_r), "09000000 0102030405060708"},
      {[&] { return VELK_MMC2K_TxAgcConfig_r(0, kLong, &agc); },
       "0A000000 010203040506 0000 F002 FFFF 2000 0700 0800 09 0A 0B01"},
      {[&] { return VELK_MMC2K_GetPowerDetectorResult_r(0, kLong, &detected); }, "0B000000"},
      {With(VELK_MMC2K_RxAgcConfig_r), "0C000000 0102030405060708"},
      {With(VELK_MMC2K_Rssi_r), "0D000000 01020304"},
      {[&] { return VELK_MMC2K_Rssi_r(0, kLong, nullptr, &rssi); }, "0D000000 00000000"},
      {[] { return VELK_MMC2K_SetAfcData_r(0, kLong, 9, Counting<MMC2K_AFC_DATA>()); },
       "0E000000 01000000 0102030405060708"},
      {[&] { return VELK_MMC2K_GetAfcData_r(0, kLong, &afc); }, "0F000000 00000000"},
      {With(VELK_MMC2K_GetRxLnaConfig_r), "1A000000 010203040506"},
      {With(VELK_MMC2K_GetRxGainSetting_r), "1B000000 0102030405060708"},
      {With(VELK_MMC2K_GetTxGainSetting_r), "1C000000 01020304"},
      {With(VELK_MMC2K_SetBpiData_r), "1D000000 0102030405060708"},
      {With(VELK_MMC2K_GetBpiData_r), "1E000000 01020304"},
      {With(VELK_MMC2K_RxAgcConfigV7_r), "1F000000 0102030405060708090A0B0C"},
      {With(VELK_MMC2K_ConfigRxIqDumpV7_r), "20000000 0102030405060708090A0B0C0D0E0F10"},
      {With(VELK_MMC2K_ConfigTxIqDumpV7_r), "21000000 0102030405060708090A0B0C0D0E0F10"},
      {With(VELK_MMC2K_ConfigTxkIqDumpV7_r), "22000000 0102030405060708090A0B0C0D0E0F10"},
      {With(VELK_MMC2K_SetDpdCalibrationFlag_r), "26000000 0102030405060708"},
      {With(VELK_MMC2K_GetDpdCalibrationFlag_r), "27000000 01020304"},
      {[&] { return VELK_MMC2K_SetMeid_r(0, kLong, &meid); }, "2A000000 D4C30000 B2A10000"},
      {[&] { return VELK_MMC2K_GetMeid_r(0, kLong, &told); }, "2B000000 00000000"},
      {[] { return VELK_MMC2K_UbinModeSetup_r(0, kLong, 2); }, "2C000000 00000000"},
      {[] { return VELK_MMC2K_UbinModeSetup_r(0, kLong, 0); }, "2D000000 00000000"},
      {[] { return VELK_MMC2K_SetPaBias_r(0, kLong, 0, 5, 1, Counting<MMC2K_PA_BIAS>()); },
       "2E000000 00010500 0501 030405060708090A0B0C0D0E0F101112131415161718191A1B1C1D1E1F202122"},
      {[&] { return VELK_MMC2K_GetPaBias_r(0, kLong, 5, 1, &bias); }, "2F000000 01050000"},
      {With(VELK_MMC2K_NsftPowerUp_r), "00010000 010203040506"},
      {With(VELK_MMC2K_NsftGetFer_r), "01010000 0102030405060708"},
      {[&] { return VELK_MMC2K_NsftSetTxPower_r(0, kLong, &power, &status); },
       "02010000 0100 0200 70FD"},
      {With(VELK_MMC2K_NsftGetRssi_r), "03010000 01020304"},
      {With(VELK_MMC2K_NsftEnterTestMode_r), "05010000 01020304"},
      {With(VELK_MMC2K_NsftExitTestMode_r), "06010000 01020304"},
      {[] { return VELK_MMC2K_SetRxAntennaMode_r(0, kLong, 3); }, "20010000 03000000"},
  };
  RecordedTrace trace;
  for (const auto& [call, sent] : rows) {
    EXPECT_EQ(call(), VELK_SUCCESS) << sent;
    EXPECT_EQ(Hex(LastBlock()), Hex(Bytes(sent)));
  }
  EXPECT_EQ(std::tuple(detected, rssi.mainPower, rssi.divPower, afc.capId, bias.data[31]),
            std::tuple(23.5, -75., -76.5, 0x605, 0x22));
  EXPECT_STREQ(told.meid, "00A1B20000C3D4");
  trace.Expect({"req->bsiAddr=134678021(0x8070605)", "req->chParam.rc=17", "req->bandClass[4]=6",
                "cnf->mainRssi=-75.000000", "VELK_MMC2K_TxControl_r(): OK."});
}

TEST_F(C2kMultiMode, JudgesAnswers) {
  const std::pair<const char*, VELK_RESULT> rows[] = {
      {"0B000000 00000000 E0FF0000 FF", VELK_SUCCESS},
      {"0B000000 00000000 000000", VELK_BUFFER_SIZE_MISMATCH},
      {"0B000000 01000000 00000000", VELK_FAILED},
      {"0B000000 02000000 00000000", VELK_NOT_IMPLEMENTED},
      {"0B000100 00000000 00000000", VELK_NO_RESPONSE},
      {"0B000000 000000", VELK_NO_RESPONSE}};
  double power = 0;
  for (const auto& [block, result] : rows) {
    phone_.On(kCrf).Peer(Bytes(block));
    EXPECT_EQ(
        VELK_MMC2K_GetPowerDetectorResult_r(0, result == VELK_NO_RESPONSE ? 50 : kLong, &power),
        result);
    EXPECT_EQ(power, -1) << block;
  }
  phone_.On(kCrf).Peer(Bytes("00000000 00000000 14000000 03000000"));
  MMC2K_CAPABILITY capability = *Counting<MMC2K_CAPABILITY>();
  EXPECT_EQ(VELK_MMC2K_QueryTargetCapability_r(0, kLong, &capability), VELK_SUCCESS);
  EXPECT_EQ(std::tuple(capability.bandSupport, capability.rxCalCW), std::tuple(3u, 0u));

  std::string data(16385, 'x');
  EXPECT_EQ(VELK_MMC2K_SendCommand_r(0, kLong, 0, data.data(), 16384, data.data(), 8),
            VELK_SUCCESS);
  EXPECT_EQ(VELK_MMC2K_SendCommand_r(0, kLong, 0, data.data(), 16385, data.data(), 8),
            VELK_BUFFER_SIZE_MISMATCH);
  EXPECT_EQ(VELK_MMC2K_GetBSI_r(0, kLong, Counting<MMC2K_BSI_READ_REQ>(), nullptr),
            VELK_INVALID_ARGUMENTS);
  for (void* const there : {static_cast<void*>(data.data()), static_cast<void*>(nullptr)}) {
    const VELK_RESULT result = there != nullptr ? VELK_SUCCESS : VELK_INVALID_ARGUMENTS;
    EXPECT_EQ(VELK_MMC2K_SetDpdPaData_r(0, kLong, 0, 0, 0, there), result);
    EXPECT_EQ(VELK_MMC2K_GetDpdPaData_r(0, kLong, 0, 0, there), result);
    EXPECT_EQ(VELK_MMC2K_SetDpdAmPmData_r(0, kLong, 0, 0, there), result);
    EXPECT_EQ(VELK_MMC2K_GetDpdAmPmData_r(0, kLong, 0, there), result);
  }
}

TEST_F(C2kMultiMode, DumpsIqDataInBlocks) {
  const MMC2K_RX_IQ_DUMP_REQ request{0, 0, 0, 30'000};
  MMC2K_IQ_DUMP_CNF dump;
  ASSERT_EQ(VELK_MMC2K_ConfigRxIqDumpV7_r(0, kLong, &request, &dump), VELK_SUCCESS);
  ASSERT_EQ(dump.blockNum, 3u);
  std::vector<std::uint8_t> data(dump.bufferSize);
  ASSERT_EQ(VELK_MMC2K_DumpIqDataV7_r(0, kLong, 3, data.data(), data.size()), VELK_SUCCESS);
  for (std::size_t i = 0; i < data.size(); ++i) ASSERT_EQ(data[i], i % 251);
  EXPECT_EQ(VELK_MMC2K_DumpIqDataV7_r(0, kLong, 3, data.data(), data.size() - 1),
            VELK_BUFFER_SIZE_MISMATCH);
  for (const char* place : {"0000 00000000", "01C8 00000000", "0200 FFFFFFFF"}) {
    phone_.On(kCrf).Peer(Bytes("23000000 00000000 0000") + Bytes(place) + std::string(51200, 'x'));
    EXPECT_EQ(VELK_MMC2K_DumpIqDataV7_r(0, kLong, 1, data.data(), data.size()),
              VELK_BUFFER_SIZE_MISMATCH)
        << place;
  }
}

TEST_F(C2kMultiMode, KeepsCalibrationData) {
  static MMC2K_TX_DATA tx{-1,
                          2,
                          3,
                          4,
                          5,
                          {{}, {6, 3, 1.5, 7, 8, 9}},
                          {0, 0, 2},
                          {-3},
                          {0x104},
                          {{}, {{}, {0, 3}}},
                          {{}, {}, {{4}}},
                          {0, 0, -5}},
      tx_read;
  ASSERT_EQ(VELK_MMC2K_SetTxData_r(0, kLong, 9, 6, 2, &tx), VELK_SUCCESS);
  ExpectSent(3024, {{0, "01020600 05000000"},
                    {20, "6000 3000 0600 0700 0800 0900"},
                    {104, "E0FF 4000 6000 8000 0000 0000 FBFF 0000 FD"},
                    {128, "0401"},
                    {450, "6000"},
                    {2208, "FD"},
                    {2216, "0401"},
                    {2760, "8000"},
                    {3020, "4000 0000"}});
  ASSERT_EQ(VELK_MMC2K_GetTxData_r(0, kLong, 6, 2, &tx_read), VELK_SUCCESS);
  EXPECT_EQ(std::memcmp(&tx, &tx_read, sizeof tx), 0);

  static MMC2K_RX_DATA rx{{-3}, {0x104}, {{{0, 1}}}, {{{}, {2}}}}, rx_read;
  EXPECT_EQ(VELK_MMC2K_SetRxData_r(0, kLong, 0, 6, 3, &rx), VELK_INVALID_ARGUMENTS);
  ASSERT_EQ(VELK_MMC2K_SetRxData_r(0, kLong, 0, 6, 2, &rx), VELK_SUCCESS);
  ExpectSent(4180, {{0, "00060400 FD"}, {12, "0401"}, {46, "2000"}, {2092, "FD"}, {2164, "4000"}});
  ASSERT_EQ(VELK_MMC2K_GetRxData_r(0, kLong, 6, 2, &rx_read), VELK_SUCCESS);
  EXPECT_EQ(std::memcmp(&rx, &rx_read, sizeof rx), 0);

  std::string record(3020, '\0');
  phone_.On(kCrf).Peer(
      Bytes("13000000 00000000") +
      record.replace(4, 1, "\x50").replace(16, 1, "\x4F").replace(100, 2, "\xD0\xFF"));
  ASSERT_EQ(VELK_MMC2K_GetTxData_r(0, kLong, 6, 2, &tx_read), VELK_SUCCESS);
  EXPECT_EQ(
      std::tuple(tx_read.paSection[0].prf, tx_read.paSection[1].prf, tx_read.hysteresisStart0),
      std::tuple(3, 2, -1))
      << "halves go up";
}

TEST_F(C2kMultiMode, RunsLists) {
  static MMC2K_FHC_REQ steps{
      1, 2, 3, 4, 5, 6, 5000, {{}, {1, 2, 3, 0x104, -1}}, 7, {{}, {1, 2, 0x103, 4, 5, 6}}};
  static MMC2K_FHC_CNF results;
  RecordedTrace trace;
  ASSERT_EQ(VELK_MMC2K_StartFhc_r(0, kLong, &steps, &results), VELK_SUCCESS);
  ExpectSent(16020, {{0, "0100 0200 0300 0400 0500 0600 0000 8813"},
                     {24, "01020300 0401 E0FF"},
                     {8016, "0000 0700"},
                     {8028, "0102 0301 04050600"}});
  EXPECT_EQ(std::tuple(results.words[1], results.results[0][1], results.results[2][999]),
            std::tuple(7, -1., -76.5));
  EXPECT_EQ(trace.Expect({"txSteps[999]", "rxSteps[6]"}).find("rxSteps[7]"), std::string::npos);

  static MMC2K_NSFT_LIST_REQ list{9, {1}, {2}, {3}, {4}, {5}, {6}, {7}, {{}, {23}}, {8}};
  static MMC2K_NSFT_LIST_CNF measured;
  ASSERT_EQ(VELK_MMC2K_NsftListMode_r(0, kLong, &list, &measured), VELK_SUCCESS);
  ExpectSent(2552, {{0, "0901"},
                    {52, "02"},
                    {152, "03"},
                    {252, "04"},
                    {302, "05"},
                    {352, "06"},
                    {452, "07"},
                    {542, "C005"},
                    {2502, "08"}});
  EXPECT_EQ(std::tuple(measured.count, measured.array1[0], measured.results[1][49][19]),
            std::tuple(9, 1, -76.5));
}

}  // namespace
