#include <cmath>
#include <functional>
#include <memory>

#include "ModemVELK/C2kAgent/c2k_phone.h"
#include "messages/c2k/agent.h"
#include "sp_velk/connect.h"
#include "support/recorded_trace.h"

namespace {

constexpr std::uint16_t kListRssi = 996, kBandCapability = 1332, kRssiReport = 1474;

using C2kCommands = C2kPhone;

TEST_F(C2kCommands, SendTheirBytes) {
  struct Row {
    std::function<VELK_RESULT()> call;
    std::vector<const char*> sent;  // with the id
    const char* sent_to_oldest_chip = nullptr;
  };
  std::uint32_t word = 0x01020304;
  std::uint16_t half;
  std::uint8_t byte;
  double power;
  C2K_NSFT_RSSI_CNF rssi;
  const C2K_LOG_IQ_REQ iq{{1, 2, 3, 4, 5}, 99, {6, 7, 8, 9, 0x10A}};
  const C2K_AFC_CONFIG_EX_REQ afc{1, 3, 9, 0x104, 0, 0x205, 7, -2};
  const C2K_TX_AGC_REQ agc{0, 2, 3, -10.5, 1024.5, NAN, 4, 5, 0x106, 0x10207};
  const C2K_NSFT_LIST_MODE_POWER_REQ powers{2, {23, -0.01, 1e12}};
  const Row rows[] = {
      {[] { return VELK_C2K_SetSpi(kLong, 1, 2, 3); },
       {"B205 01 02000000 03000000 00 00 00000000 00000000 00000000"},
       "B205 01 02000000 03000000"},
      {[&] { return VELK_C2K_GetSpi(kLong, 1, 4, &word); },
       {"B305 01 04000000 00 00 00000000 00000000"},
       "B305 01 04000000"},
      {[] { return VELK_C2K_WriteMipi_r(0, kLong, 1, 2, 3, 4, 5); },
       {"B205 01 00000000 00000000 01 02 03000000 04000000 05000000"}},
      {[&] { return VELK_C2K_ReadMipi_r(0, kLong, 1, 2, 3, 4, &word); },
       {"B305 01 00000000 01 02 03000000 04000000"}},
      {[&] { return VELK_C2K_TxTone(kLong, 9, &word); }, {"BA05 01 05000000"}},
      {[&] { return VELK_C2K_LogIq(kLong, &iq); }, {"B405 0102030405 0600 0700 0800 0900 0A01"}},
      {[&] { return VELK_C2K_GetTemperatureAdc(kLong, &half); }, {"B505"}},
      {[&] { return VELK_C2K_GetTemperatureAdcEx_r(0, kLong, 3, &half); }, {"DE05 03"}},
      {[&] { return VELK_C2K_ReadCurrentTemperature_r(0, kLong, 2, &half); }, {"9B05 02"}},
      {[] { return VELK_C2K_TransmitterCtrl(kLong, 7, 1, 3, 0x104); }, {"B605 01 02 03 0401"}},
      {[] { return VELK_C2K_ReceiverCtrl(kLong, 0, 1, 3, 4, 0x105); }, {"B705 00 02 03 04 0501"}},
      {[] { return VELK_C2K_AfcConfig(kLong, 1, 3, 0, 0x104, 9, 0x205); },
       {"B805 02 03 00 0401 01 0502"}},
      {[&] { return VELK_C2K_AfcConfigEx_r(0, kLong, &afc); },
       {"B805 02 03 01 0401 00 0502 01 FEFF"},
       "B805 02 03 01 0401 00 0502"},
      {[&] { return VELK_C2K_AfcGetParam(kLong, 1, &half, &half); }, {"B905 02"}},
      {[] { return VELK_C2K_TxCdma(kLong, 1, 2); }, {"BB05 01 03 0202010000"}},
      {[&] { return VELK_C2K_TxAgcConfig(kLong, &agc); },
       {"BC05 01 02 0702 0000 0000 03 B0FE 1080 04 05 0601 00"}},
      {[&] { return VELK_C2K_ReadCurrentTxPower(kLong, &power); }, {"BD05"}},
      {[&] { return VELK_C2K_ReadCurrentTxPowerEx_r(0, kLong, 1, &power); }, {"D105 02"}},
      {[] { return VELK_C2K_RxAgcSetGain(kLong, 1, 2, 4, 5, 1.5); }, {"BE05 01 03 04 05 3000"}},
      {[] { return VELK_C2K_EnableRxTxSpy(kLong, 0); }, {"C105 00"}},
      {[&] { return VELK_C2K_PocCalibration_r(0, kLong, 2, &word); }, {"CE05 02"}},
      {[] { return VELK_C2K_PsPower(kLong, 5); }, {"0D00", "1505 01"}},
      {[] { return VELK_C2K_MPATestRelease(kLong); }, {"0120 010103"}},
      {[] { return VELK_C2K_NsftSetTestMode(kLong); }, {"1905 0400000000"}},
      {[] { return VELK_C2K_NsftPowerUp(kLong, 1, 0x102, 3, 4, 0x105, 6); },
       {"DE03 01 0201 03 04 0501 01"}},
      {[] { return VELK_C2K_NsftTxTrafficChannel(kLong, 1, 2, 23); }, {"DF03 01 02 C005"}},
      {[] { return VELK_C2K_NsftExitTestMode(kLong); }, {"E003"}},
      {[&] { return VELK_C2K_NsftRssi_r(0, kLong, 1, 0x102, &rssi); }, {"E303 01 0201"}},
      {[&] { return VELK_C2K_NsftListModeSetPower_r(0, kLong, &powers); },
       {"E503 02 C005 FFFF 0000 0000 0000 0000 0000 0000 0000 0000"}},
      {[&] { return VELK_C2K_CheckSIM1Inserted(kLong, &byte); }, {"F306"}},
      {[&] { return VELK_C2K_CheckSIM2Inserted(kLong, &byte); }, {"F306"}},
      {[] { return VELK_C2K_SendATCommand_r(0, kLong, "AT*PIN=12"); },
       {"005B 01", "015B 41542A50494E3D31320D0A00", "005B 00"}},
      {[] { return VELK_C2K_SendATCommand_r(0, kLong, "ATD**04*12"); },
       {"005B 01", "015B 4154442A2A30342A31320D0A00", "005B 00"}},
      {[] { return VELK_C2K_SetCalibrationFlag_r(0, kLong, 7); }, {"3601 07"}},
      {[&] { return VELK_C2K_GetCalibrationFlag_r(0, kLong, &word); }, {"3401"}},
      {[] { return VELK_C2K_ClearRfNvram(kLong); }, {"2C01 01"}},
      {[] { return VELK_C2K_CalInitNvram(kLong, 2); }, {"8305 02"}},
      {[] { return VELK_C2K_CalInitNvramEx_r(0, kLong, 2, 3); }, {"9805 03 02"}},
      {[] { return VELK_C2K_FlushNvram(kLong); }, {"2E01 63"}},
  };
  RecordedTrace trace;
  for (const bool is_oldest : {true, false}) {
    QueryChip(is_oldest ? 15 : 17);
    for (const Row& row : rows) {
      SCOPED_TRACE(row.sent[0]);
      Messages expected;
      for (const char* hex : row.sent) expected.push_back(Bytes(hex));
      if (is_oldest && row.sent_to_oldest_chip) expected = {Bytes(row.sent_to_oldest_chip)};
      EXPECT_EQ(row.call(), VELK_SUCCESS);
      EXPECT_EQ(TakeRequests(expected.size()), expected);
    }
  }
  trace.Expect({"[C2K] VELK_C2K_SetSpi_r(): spiType=1, spiAddress=2(0x2), spiData=3(0x3) (",
                "req->prf=-10.500000", "req->foePpb=-2", "VELK_C2K_SetSpi_r(): OK.",
                "VELK_C2K_SendATCommand_r(): atCmd=AT*PIN (",
                "VELK_C2K_SendATCommand_r(): atCmd=ATD ("});
}

TEST_F(C2kCommands, ReadTheirResponses) {
  Answer(c2k::kChipCapability,
         Bytes("00000000 10 0000000000 05") + std::string(43, '\0') + Bytes("070809 0000"));
  Answer(kBandCapability,
         Bytes("09 00  01 00000000 01 00  10 00000000 00 00  03 00000000 03 00  04 00000000 "
               "00 00  0F 00000000 02"));
  C2K_MS_CAPABILITY capability;
  ASSERT_EQ(VELK_C2K_QueryTargetCapability(kLong, &capability), VELK_SUCCESS);
  EXPECT_EQ(std::string(reinterpret_cast<char*>(&capability), sizeof capability),
            Bytes("1A800000 1A800000 01000000 00000000 04000000 07080900"));

  Answer(c2k::kNsftRssi, Bytes("01 0201 0302 B0FE 3000"));
  C2K_NSFT_RSSI_CNF nsft;
  ASSERT_EQ(VELK_C2K_NsftRssi_r(0, kLong, 0, 0, &nsft), VELK_SUCCESS);
  EXPECT_EQ(std::tuple(nsft.ok, nsft.pnOffset, nsft.strength, nsft.rssiMain, nsft.rssiRxd),
            std::tuple(1, 0x102, 0x203, -10.5, 1.5));

  ASSERT_EQ(VELK_C2K_ReceiverCtrl(kLong, 1, 0, 1, 0, 0), VELK_SUCCESS);
  phone_.SendC2k(Modem::Frame(kRssiReport, Bytes("01 2000 4000 FFFF 02 6000 E0FF FFFF")));
  C2K_RSSI_CNF rssi[100];
  EXPECT_EQ(VELK_C2K_Rssi(kLong, 101, rssi), VELK_INVALID_ARGUMENTS);
  ASSERT_EQ(VELK_MMC2K_InitRfDriver_r(0, kLong), VELK_SUCCESS);  // its answer comes behind that
  ASSERT_EQ(VELK_C2K_Rssi(kLong, 100, rssi), VELK_SUCCESS);
  EXPECT_EQ(rssi[98].dMainPower, -75);
  const C2K_RSSI_CNF& last = rssi[99];
  EXPECT_EQ(std::tuple(last.mainIndicator, last.dMainPower, last.dMainAux, last.divIndicator,
                       last.dDivPower, last.dDivAux),
            std::tuple(1u, 1., 2., 2u, 3., -1.));

  std::uint8_t inserted = 1;
  Answer(c2k::kSimState, Bytes("0101 0000"));
  EXPECT_EQ(VELK_C2K_CheckSIM2Inserted(kLong, &inserted), VELK_SUCCESS);
  EXPECT_EQ(inserted, 0);
  Answer(c2k::kNsftTrafficChannel, "NO");
  EXPECT_EQ(VELK_C2K_NsftTxTrafficChannel(kLong, 0, 0, 0), VELK_FAILED);
  Answer(c2k::kNsftTrafficChannel, "O");
  EXPECT_EQ(VELK_C2K_NsftTxTrafficChannel(kLong, 0, 0, 0), VELK_BUFFER_SIZE_MISMATCH);
  Answer(c2k::kNsftTrafficChannel, "OK, and more");
  EXPECT_EQ(VELK_C2K_NsftTxTrafficChannel(kLong, 0, 0, 0), VELK_SUCCESS);
}

TEST_F(C2kCommands, RunTheListMode) {
  const C2K_NSFT_LIST_MODE_POWER_REQ powers{3, {}};
  C2K_NSFT_LIST_MODE_PARAM list{2,      {},         {0, 1},   {0, 2}, {0, 3}, {0, 4}, {0, 0x10105},
                                {0, 6}, {0, 0x107}, {0, 300}, {0, 9}, {0, 23}};
  ASSERT_EQ(VELK_C2K_NsftListModeSetPower_r(0, kLong, &powers), VELK_SUCCESS);
  ASSERT_EQ(VELK_C2K_NsftListModeStart(kLong, &list), VELK_SUCCESS);
  std::string expected(651, '\0');
  for (const auto& [offset, hex] : {std::pair(0, "02"),
                                    {2, "01"},
                                    {52, "02"},
                                    {102, "03"},
                                    {152, "04"},
                                    {203, "0501"},
                                    {302, "06"},
                                    {352, "07"},
                                    {403, "2C01"},
                                    {502, "09"},
                                    {553, "C005"}}) {
    expected.replace(offset, Bytes(hex).size(), Bytes(hex));
  }
  EXPECT_EQ(TakeRequests(2).back(), Bytes("E103") + expected);

  // The reports stay until they are fetched, in any order.
  for (int i = 0; i < 3; ++i) ASSERT_EQ(VELK_C2K_ReceiverCtrl(kLong, 1, 0, 1, 0, 0), VELK_SUCCESS);
  std::uint32_t count, bad[50], total[50];
  ASSERT_EQ(VELK_C2K_NsftListModeGetFer(kLong, &count, bad, total), VELK_SUCCESS);
  EXPECT_EQ(std::tuple(count, bad[1], total[1]), std::tuple(2u, 3u, 300u));
  C2K_NSFT_LIST_MODE_RSSI_CNF rssi;
  ASSERT_EQ(VELK_C2K_NsftListModeRssi_r(0, kLong, &rssi), VELK_SUCCESS);
  EXPECT_EQ(std::tuple(rssi.listCount, rssi.rssiCount, rssi.rssiMain[1][2], rssi.rssiRxd[0][1],
                       rssi.rssiMain[2][0]),
            std::tuple(2, 3, -76.5, -76.75, 0.));

  phone_.SendC2k(Modem::Frame(c2k::kNsftPowerUp, Bytes("0400 2D01")));
  EXPECT_EQ(VELK_C2K_NsftGetFer(kLong, bad, total), VELK_SUCCESS);
  EXPECT_EQ(std::tuple(bad[0], total[0]), std::tuple(4u, 301u));

  // Too many steps, no such report, too many powers, and one whose first report was lost.
  for (const char* head : {"33 00 01", "01 0A 01", "01 00 0B", "01 01 02"}) {
    phone_.SendC2k(Modem::Frame(kListRssi, Bytes(head) + std::string(200, '\0')));
    EXPECT_EQ(VELK_C2K_NsftListModeRssi_r(0, kLong, &rssi), VELK_FAILED) << head;
  }
  phone_.SendC2k(Modem::Frame(c2k::kNsftListMode, std::string(401, 51)));
  EXPECT_EQ(VELK_C2K_NsftListModeGetFer(kLong, &count, bad, total), VELK_FAILED);
  EXPECT_EQ(count, 0u);
}

TEST_F(C2kCommands, HopInSeveralMessages) {
  const auto req = std::make_unique<C2K_FHC_REQ>();
  const auto cnf = std::make_unique<C2K_FHC_CNF>();
  req->commonReq.usTxRxDelay = 0x102;
  req->txReq.usTxStepNum = 170;
  req->rxReq.usRxStepNum = 150;
  req->txReq.txFreqSteps[160] = {1, 3, 283, 2, 0x13, 1, 2, 3};
  req->rxReq.rxFreqSteps[144] = {1, 31, 2047, 4, -10.5};
  ASSERT_EQ(VELK_C2K_FhcStart(kLong, req.get(), cnf.get()), VELK_SUCCESS);
  const std::pair<const char*, std::size_t> expected[] = {
      {"00 06 00 0201", 497}, {"01 06 01 50", 804},
      {"01 06 02 50", 804},   {"01 06 03 0A  01 191B 23 2000 4000 6000", 804},
      {"02 06 04 90", 868},   {"02 06 05 06  01 FFFF 04 B0FE", 868}};
  Messages messages;
  for (const auto& [head, size] : expected)
    messages.emplace_back(Bytes("BF05") + Bytes(head)).resize(2 + size);
  EXPECT_EQ(TakeRequests(), messages);
  EXPECT_EQ(std::tuple(cnf->txResultCount, cnf->pdResult[160], cnf->rxResultCount,
                       cnf->mainRssi[144], cnf->divRssi[144], cnf->temperature[149]),
            std::tuple(170, 1., 150, -10.5, -12., 25));

  req->txReq.usTxStepNum = req->rxReq.usRxStepNum = 0;
  const auto results = [](int type, int total, int index, int count) {
    return Modem::Frame(
        c2k::kFhcConfirm,
        std::string{char(type), char(total), char(index), char(count)} + std::string(720, '\0'));
  };
  std::string too_many;
  for (int i = 0; i < 9; ++i) too_many += results(0, 9, i, 255);
  for (const auto& [bytes, result] : {std::pair(results(1, 1, 0, 145), VELK_FAILED),
                                      {results(2, 1, 0, 0), VELK_NO_RESPONSE},
                                      {results(0, 3, 0, 9) + results(0, 3, 2, 9), VELK_NO_RESPONSE},
                                      {too_many, VELK_SUCCESS}}) {
    Script(c2k::kFhcRequest, bytes);
    EXPECT_EQ(VELK_C2K_FhcStart(kLong, req.get(), cnf.get()), result);
  }
  EXPECT_EQ(cnf->txResultCount, 2000);
  req->rxReq.usRxStepNum = 2001;
  EXPECT_EQ(VELK_C2K_FhcStart(kLong, req.get(), cnf.get()), VELK_INVALID_ARGUMENTS);
}

TEST_F(C2kCommands, ForgetTheLastPhonesChip) {
  QueryChip(15);
  ASSERT_EQ(Connect(0, VELK_MODEM_SRV_DHL, VELK_MODEM_CH_TUNNEL), VELK_SUCCESS) << "once more";
  EXPECT_EQ(VELK_C2K_SetSpi(kLong, 1, 2, 3), VELK_SUCCESS);
  EXPECT_EQ(TakeRequests(1).back().size(), 2 + 9u);
  ASSERT_EQ(VELK_DisconnectWithTarget(), VELK_SUCCESS);
  ConnectBoth();
  EXPECT_EQ(VELK_C2K_SetSpi(kLong, 1, 2, 3), VELK_SUCCESS);
  EXPECT_EQ(TakeRequests(1).back().size(), 2 + 23u);
}

TEST_F(C2kCommands, TakeNoReportOfTheLastPhone) {
  // The phone's port, through which the agent speaks, may be open before the modem is connected.
  ASSERT_EQ(VELK_DisconnectWithTarget(), VELK_SUCCESS);
  const VELK_COMPORT_INFO port{0, phone_.Device().c_str(), {}};
  ASSERT_EQ(SP_VELK_COMM_Start_Ex_r(0, &port, VELK_NO_FLOWCTRL), VELK_SUCCESS);
  ASSERT_EQ(ConnectAgent(), VELK_SUCCESS);
  std::uint32_t bad, total;
  for (const bool is_unplugged : {false, false, true}) {
    phone_.SendC2k(Modem::Frame(c2k::kNsftPowerUp, Bytes("0400 2D01")));
    ASSERT_EQ(VELK_C2K_SetSpi(kLong, 1, 2, 3), VELK_SUCCESS);  // its answer comes behind that
    if (is_unplugged) {
      phone_.HangUp();
      phone_.ComeBack();
    }
    ASSERT_EQ(Connect(0, VELK_MODEM_SRV_DHL, VELK_MODEM_CH_TUNNEL), VELK_SUCCESS);
    EXPECT_EQ(VELK_C2K_NsftGetFer(20, &bad, &total),
              is_unplugged ? VELK_NO_RESPONSE : VELK_SUCCESS);
  }
}

TEST_F(C2kCommands, StartTheModemUpAfterTheFirstLoopback) {
  Answer(0, "x");
  EXPECT_EQ(VELK_C2K_LoopbackTest_r(0, kLong, 7), VELK_SUCCESS);
  EXPECT_EQ(VELK_C2K_LoopbackTest_r(0, kLong, 8), VELK_SUCCESS);
  const Messages sent = TakeRequests();
  ASSERT_EQ(sent.size(), 26u);
  EXPECT_EQ(sent[1], Bytes("6500 000000"));
  EXPECT_EQ(sent[5], Bytes("810C 00000000"));
  EXPECT_EQ(sent[24], Bytes("6400 0000 5613 AB00") + std::string(171, '\0'));
}

TEST_F(C2kCommands, SendAllOfALogFilter) {
  std::string too_long = "Raw Tx: Len=1000,";
  for (int i = 0; i < 1000; ++i) too_long += " 1";
  const std::string path = folder_.Write(
      "filter.txt", "a note, 1 2 3\r\nRaw Tx: Len=0x3, 0x64 00 FF 05\r\nRaw Tx: Len=1, 1 2\n" +
                        too_long + "\n10:00 Raw Tx: Len= 10 ,  65 0 zz 1AB\r\n");
  EXPECT_EQ(VELK_C2K_LoadLogFilter(path.c_str()), VELK_BUFFER_SIZE_MISMATCH);
  EXPECT_EQ(TakeRequests(2), (Messages{Bytes("6400 FF"), Bytes("6500 00 AB")}));
  folder_.Write("filter.txt", InUtf16("Raw Tx: Len=3, 0x64 00 FF\r\n"));
  EXPECT_EQ(VELK_C2K_LoadLogFilter(path.c_str()), VELK_SUCCESS);
  EXPECT_EQ(TakeRequests(1), Messages{Bytes("6400 FF")});
  EXPECT_EQ(VELK_C2K_LoadLogFilter_rW(0, L"/no/such/file"), VELK_FAILED);
}

}  // namespace
