#include "sp_velk/wifi.h"

#include <numeric>

#include "ApVELK/radio_fixture.h"
#include "VelkHandle/raw_bytes.h"
#include "messages/ap/codes/message_ids.h"
#include "messages/ap/codes/wireless.h"
#include "support/bytes.h"

namespace {

using enum ap_id::ApMessage;
using enum ap::ApWifiOperation;

class WifiTest : public RadioFixture<59> {
 protected:
  std::string LastRecord() { return std::string(phone_.Requests().back().Payload()); }

  template <class Request, class Confirm>
  void ExpectAfc(VELK_RESULT (*function)(unsigned, const Request*, Confirm*), char command,
                 std::size_t request_words, std::size_t confirm_bytes) {
    Request req;
    Confirm cnf;
    std::iota(std::begin(req.words), std::end(req.words), 0x01020304);
    std::string answer(112, '\0');
    std::iota(answer.begin(), answer.end(), 1);
    On(FT_WM_WIFI_REQ, AP_FT_WIFI_OP_AFC).Peer(answer).Then().Peer(answer).Set("drv_status", 0);

    EXPECT_EQ(function(kLong, &req, &cnf), VELK_SUCCESS);
    EXPECT_EQ(LastRecord(), std::string({command, 0, 0, 0})
                                .append(RawSource(&req).bytes)
                                .append(32 - 4 * request_words, '\0'));
    EXPECT_EQ(RawSource(&cnf).bytes, answer.substr(4, confirm_bytes));
    EXPECT_EQ(function(kLong, &req, &cnf), VELK_FAILED);
    EXPECT_EQ(RawSource(&cnf).bytes, std::string(confirm_bytes, '\0'));
    EXPECT_EQ(function(kLong, nullptr, &cnf), VELK_INVALID_ARGUMENTS);
  }
};

TEST_F(WifiTest, CarriesEveryByte) {
  EXPECT_EQ(Row({"SP_VELK_WIFI_OPEN", 4, kNoSupportRow}, SP_VELK_WIFI_OPEN).peer, "");
  Row({"SP_VELK_WIFI_CLOSE", 5, kNoSupportRow}, SP_VELK_WIFI_CLOSE);
  Row({"SP_VELK_WiFi_SendScript", 6, kNoSupportRow}, SP_VELK_WiFi_SendScript,
      PutPeerBytes<WIFI_SCRIPT>(), GetPeerBytes<WIFI_SCRIPT>());
  Row({"SP_VELK_WIFI_PLCalibration", 8, kNoSupportRow}, SP_VELK_WIFI_PLCalibration,
      PutPeerBytes<WIFI_PL_CALIBRATION_REQ>().With(
          [](WIFI_PL_CALIBRATION_REQ& req) { req.count = 108; }),
      GetPeerBytes<WIFI_PL_CALIBRATION_CNF>());
  Row(
      {"SP_VELK_WIFI_Set_Chip_CalIdx", 10},
      [](unsigned ms, auto index) { return SP_VELK_WIFI_Set_Chip_CalIdx(77, ms, *index); },
      PutPeerBytes<uint32_t>());
  Row({"SP_VELK_WIFI_Query_Chip_Info", 11}, SP_VELK_WIFI_Query_Chip_Info,
      GetPeerBytes<WIFI_QUERY_DEVICE>());

  ExpectAfc(SP_VELK_WIFI_AFC_Calibration, 0, 5, 16);
  ExpectAfc(SP_VELK_WIFI_C0C1_Calibration, 1, 8, 108);
  ExpectAfc(SP_VELK_WIFI_AFC_Write_NVRAM_REQ, 2, 3, 4);
  ExpectAfc(SP_VELK_WIFI_AFC_Write_File_REQ, 2, 3, 4);
  ExpectAfc(SP_VELK_WIFI_AFC_Read_NVRAM_REQ, 2, 1, 12);
  ExpectAfc(SP_VELK_WIFI_AFC_Read_File_REQ, 2, 1, 12);
  ExpectAfc(SP_VELK_WIFI_FreErr_Calibration, 6, 2, 8);
}

TEST_F(WifiTest, KeepsToTheLimitsOfRecordsAndAnswers) {
  WIFI_PL_CALIBRATION_REQ req{};
  WIFI_PL_CALIBRATION_CNF cnf{{7, 7}};
  for (const uint32_t count : {109u, 0x40000000u}) {
    req.count = count;
    EXPECT_EQ(SP_VELK_WIFI_PLCalibration(kLong, &req, &cnf), VELK_FAILED);
  }
  EXPECT_TRUE(phone_.Requests().empty());

  req.count = 2;
  On(FT_WM_WIFI_REQ, AP_FT_WIFI_OP_PL_CALIBRATION)
      .Peer(std::string(1500, 'x'))
      .Then()
      .Peer("\x05")
      .Set("drv_status", 2)
      .Then()
      .Peer(std::string(1499, 'x'));
  EXPECT_EQ(SP_VELK_WIFI_PLCalibration(kLong, &req, &cnf), VELK_FAILED);
  EXPECT_EQ(cnf.words[0], 7u);
  EXPECT_EQ(LastRecord().size(), 24u);
  EXPECT_EQ(SP_VELK_WIFI_PLCalibration(kLong, &req, &cnf), VELK_SUCCESS);
  EXPECT_EQ(cnf.words[0], 5u);
  EXPECT_EQ(cnf.words[1], 0u);
  EXPECT_EQ(SP_VELK_WIFI_PLCalibration(kLong, &req, &cnf), VELK_SUCCESS);
}

TEST_F(WifiTest, WritesAndReadsNvramWithinTheCallersBuffer) {
  std::vector<uint8_t> data(1493, 'd');
  NVRAM_ACCESS_STRUCT access{};
  for (const NVRAM_ACCESS_STRUCT bad :
       {access, {1493, 0, data.data()}, {0xFFFFFFFC, 0, data.data()}}) {
    EXPECT_EQ(SP_VELK_WiFi_WriteNVRAM(kLong, &bad), VELK_FAILED);
    EXPECT_EQ(SP_VELK_WiFi_ReadNVRAM(kLong, &(access = bad)), VELK_FAILED);
  }
  EXPECT_EQ(SP_VELK_WiFi_ReadNVRAM(kLong, nullptr), VELK_INVALID_ARGUMENTS);
  EXPECT_TRUE(phone_.Requests().empty());

  EXPECT_EQ(SP_VELK_WiFi_WriteNVRAM(kLong, &(access = {1492, 9, data.data()})), VELK_SUCCESS);
  EXPECT_EQ(Sent(FT_WM_WIFI_REQ, AP_FT_WIFI_TYPE_WRITE_NVRAM).Payload(),
            Bytes("D4050000 09000000") + std::string(1492, 'd'));

  uint8_t read[5] = "....";
  EXPECT_EQ(SP_VELK_WiFi_ReadNVRAM(kLong, &(access = {3, 9, read})), VELK_SUCCESS);
  EXPECT_EQ(Sent(FT_WM_WIFI_REQ, AP_FT_WIFI_TYPE_READ_NVRAM).Payload(),
            Bytes("03000000 09000000 000000"));
  EXPECT_EQ(access.dataLen, 3u);
  On(FT_WM_WIFI_REQ, AP_FT_WIFI_TYPE_READ_NVRAM)
      .Peer(Bytes("01000000 06000000 41"))
      .Then()
      .Peer(Bytes("14000000 07000000 42"));
  EXPECT_EQ(SP_VELK_WiFi_ReadNVRAM(kLong, &access), VELK_SUCCESS);
  EXPECT_EQ(access.dataLen, 1u);
  EXPECT_EQ(SP_VELK_WiFi_ReadNVRAM(kLong, &access), VELK_FAILED);
  EXPECT_EQ(access.dataLen, 20u);
  EXPECT_EQ(access.parameter, 6u);
  EXPECT_STREQ(reinterpret_cast<char*>(read), "Add.");
}

}  // namespace
