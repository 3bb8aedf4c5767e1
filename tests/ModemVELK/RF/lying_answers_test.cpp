// Answers of the LTE and the NR radio whose counts and offsets fit neither their data nor the
// caller's record, and answers that never come.
#include <gtest/gtest.h>

#include "messages/modem/codes/rf_lte.h"
#include "support/bytes.h"
#include "support/radio_test.h"
#include "support/recorded_trace.h"
#include "velk/rf_lte.h"
#include "velk/rf_nr.h"

namespace {

constexpr std::uint16_t kLte = 91;

constexpr std::uint32_t kWait = 10000;  // ms

// Any record, to be passed as a pointer to it.
struct Room {
  // With 200000 bytes the room is larger than the longest answer below, 65000 bytes, so a whole
  // answer copied by mistake stays inside it and shows as changed bytes.
  explicit Room(char byte) : bytes(200000, byte) {}
  // The compiler deduces Record from the pointer type of the parameter, const or not, so one room
  // can be passed to functions with quite different records without a cast at the call.
  template <class Record>
  operator Record*() {
    return reinterpret_cast<Record*>(bytes.data());
  }
  std::string bytes;
};

// Holds the buffers that the tests pass as requests and results. Googletest builds a new fixture
// for every test, so a change to them doesn't reach the next test, though it does reach the next
// row of the same one.
class LyingAnswersTest : public ConnectedPhone {
 protected:
  Room zeros_{0};
  // None of the scripted data is made of 7, and a result that is merely cleared to zero counts as
  // changed too.
  Room result_{7};
};

// Each row scripts one answer, calls the function that receives it, and expects the row's result
// with no byte of the result record changed. Only the call after the loop may change something,
// the first four bytes.
TEST_F(LyingAnswersTest, FailAndLeaveTheResultAlone) {
  Room& req = zeros_;
  Room& out = result_;
  const auto mipi_words = [&] { return VELK_ERf_GetMIPICodeWord(kWait, 1, out); };
  const auto pa_mipi = [&] { return VELK_ERf_GetPaMipiData(kWait, req, out); };
  const auto routes_v2 = [&] { return VELK_ERf_GetRxTxSetting(req, kWait, out); };
  const auto routes_v3 = [&] { return VELK_ERf_GetRxTxSettingV3(req, kWait, out); };
  const auto ca_v5 = [&] { return VELK_ERf_QueryCaConfigTableV5(kWait, out); };
  const auto partial = [&] { return VELK_ERf_GetPartialBandInfo(kWait, out); };
  const auto fhc_v3 = [&] { return VELK_ERf_FHC_CaModeV3(req, kWait, out); };
  const auto nr_nsft = [&] { return VELK_NRf_Start_TrxNsftV7_r(0, req, kWait, out); };
  const auto nr_routes = [&] { return VELK_NRf_GetTxRouteByRx_V7_r(0, kWait, out); };
  // Both result pointers lead into the same room. That does no harm here, because neither may be
  // written when the answer is refused.
  const auto self_cal = [&] { return VELK_NRf_GetFR2SelfCalResult(0, kWait, req, out, out); };
  const auto fill = [](std::size_t size, char byte = 1) { return std::string(size, byte); };
  // param and data are the two parts of the scripted answer. Some contradict each other by
  // arithmetic: a count of 2 with 47, 255 or 399 bytes can't be right, since two equal entries
  // never make an odd length. For nr_nsft, 4 + 2 * 2884 - 1 = 5771 bytes are one short of a head
  // and two entries. Other rows have no data at all, or an offset such as FFFF behind 65000 bytes.
  // wanted is given only where it isn't VELK_FAILED.
  const struct {
    std::uint16_t message;
    std::uint32_t code;
    std::function<VELK_RESULT()> call;
    std::string param, data;
    VELK_RESULT wanted = VELK_FAILED;
  } kCases[] = {
      {92, 28, mipi_words, Bytes("0100 1100 0100"), fill(2000)},
      {92, 28, mipi_words, Bytes("0100 0200 0300"), fill(23)},
      {92, 33, [&] { return VELK_ERf_GetEtCalSetting(1, kWait, out); }, Bytes("01000000"), ""},
      {92, 36, [&] { return VELK_ERf_QueryNVRAMInfo(req, kWait, out); }, Bytes("01 03"), fill(11)},
      {92, 113, pa_mipi, Bytes("0100 0100 1C00"), fill(60000)},
      {92, 113, pa_mipi, Bytes("0100 0000 0200"), fill(3679)},
      {92, 113, pa_mipi, Bytes("0000 0000 0100"), fill(1840)},
      {92, 60, routes_v2, Bytes("01000000 0100 0100 0000 0600 0000 0000 0000 0000"), fill(65000)},
      {92, 60, routes_v2, Bytes("01000000 0100 0100 0000 0000 0000 0100 FFFF 0000"), fill(65000)},
      {92, 76, routes_v3, Bytes("01000000 0100 3A00 0000 0000 0000 0000 0000 0000"), fill(65000),
       VELK_COMMUNICATION_ERROR},
      {92, 76, routes_v3, Bytes("01000000 0100 0100 0000 0100 0100 0000 0000 0000"), fill(13490),
       VELK_COMMUNICATION_ERROR},
      {92, 76, routes_v3, Bytes("01000000") + fill(16, 0), "", VELK_COMMUNICATION_ERROR},
      {92, 44, [&] { return VELK_ERf_GetPathLossSettingEx(1, kWait, out); },
       Bytes("01000000 00000000"), fill(4368)},
      {92, 13, [&] { return VELK_ERf_GetAfcSetting(kWait, out); }, Bytes("00000000"), ""},
      {92, 23, [&] { return VELK_ERf_GetTadcSetting(kWait, out); }, Bytes("00000000"), ""},
      {92, 39, [&] { return VELK_ERf_GetEtPathDelayCheckResult(kWait, out); }, "", ""},
      {92, 108, [&] { return VELK_ERf_GetDpdRfCapability_V5(kWait, out); }, "", ""},
      {92, 109, [&] { return VELK_ERf_GetEtRfCapability_V5(kWait, out); }, "", ""},
      {92, 125, [&] { return VELK_ERf_GetPaBiasBandInfo(kWait, out); }, "", ""},
      {92, 140, [&] { return VELK_ERf_GetHLTempDc2dc_r(0, kWait, req, req, out, out); },
       Bytes("02000000"), fill(47)},
      {92, 48, [&] { return VELK_ERf_QueryCaConfigTable(kWait, out); }, "", fill(1480, 5)},
      {92, 48, [&] { return VELK_ERf_QueryCaConfigTable(kWait, out); }, "", ""},
      {92, 58, [&] { return VELK_ERf_QueryCaConfigTableV2(kWait, out); }, "", ""},
      {92, 75, [&] { return VELK_ERf_QueryCaConfigTableV3(kWait, out); }, "", ""},
      {92, 95, ca_v5, fill(16, 0), ""},
      {92, 95, ca_v5, Bytes("0100 B000 F0FFFFFF 0000 0000 00000000"), fill(52000)},
      {92, 95, ca_v5, Bytes("0000 0000 00000000 0600 FFFF 00000000"), fill(52000)},
      {92, 124, partial, fill(11, 0), ""},
      {92, 124, partial, Bytes("01000000 4100 0000 0000 0000"), fill(2000)},
      {92, 124, partial, Bytes("01000000 0100 0000 0100 0900"), fill(16)},
      {92, 81, fhc_v3, Bytes("01000000 0100 0000 0700 0000 0000 0000"), fill(65000)},
      {92, 81, fhc_v3, Bytes("01000000 0100 0000 0000 0000 0100 C101"), fill(846)},
      {92, 59, [&] { return VELK_ERf_FHC_CaModeV2(req, kWait, out); }, Bytes("01000000"),
       fill(61237)},
      {92, 132, [&] { return VELK_ERf_GetTxRouteByRx_V7_r(0, kWait, out); },
       Bytes("0200") + fill(7), ""},
      {92, 144, [&] { return VELK_ERf_StartSensRx_V7_r(0, kWait, req, out); }, fill(19), ""},
      {92, 143, [&] { return VELK_ERf_DumpSnrJudgement_V7_r(0, kWait, req, out, out); }, fill(12),
       fill(32767)},
      {102, 13, nr_nsft, "", fill(60000, 9)},
      {102, 13, nr_nsft, "", fill(4 + 2 * 2884 - 1, 2)},
      {102, 10, nr_routes, Bytes("03000000"), fill(8)},
      {102, 10, nr_routes, Bytes("01000000"), ""},
      {102, 8, [&] { return VELK_NRf_GetMixRxReport_V7_r(0, kWait, out); }, fill(171), ""},
      {102, 22, [&] { return VELK_NRf_FR2_GetRfInfo_V8_r(0, kWait, out); },
       Bytes("0100 0000 0000 0000 0100 0100"), fill(8)},
      {102, 62, [&] { return VELK_NRf_FR2_SFFT_List_mode_r(0, kWait, req, nullptr, 2, out); },
       Bytes("02000000"), fill(399)},
      {102, 24, [&] { return VELK_NRf_GetFR2SelfCalInfo(0, kWait, out, out); }, Bytes("0200"),
       fill(255)},
      {102, 31, [&] { return VELK_NRf_GetFR2ProfileInfo(0, kWait, out, out); }, Bytes("0100"), ""},
      {102, 26, self_cal, Bytes("4100") + fill(650, 0), ""},
      {102, 26, self_cal, Bytes("0200") + fill(19, 0), ""},
      {102, 26, self_cal, Bytes("0200  000000000000 0500 0900  000000000000 0100 0000"), fill(13)},
      {102, 27, [&] { return VELK_NRf_SetFR2SelfCalResult(0, kWait, req, req, out); },
       Bytes("4100") + fill(600), ""},
      {102, 27, [&] { return VELK_NRf_SetFR2SelfCalResult(0, kWait, req, req, out); }, fill(513, 0),
       ""},
  };
  RecordedTrace trace;
  for (const auto& c : kCases) {
    // Codes repeat between rows, so a failure also prints the start of the parameter. Rows with
    // equal parameters, such as the two of code 48, still look alike.
    SCOPED_TRACE(std::to_string(c.code) + ": " + Hex(c.param.substr(0, 20)));
    phone_.On(c.message, c.code).Local(c.message == 92 ? 12 : 16, c.param).Peer(c.data);
    EXPECT_EQ(c.call(), c.wanted);
    // The room isn't refilled between rows: once a call has written to it, this check fails for
    // every later row too, and the first trace printed names the culprit.
    EXPECT_EQ(out.bytes.find_first_not_of(7), out.bytes.npos);
  }

  // The status of layer 1 is told even then.
  phone_.On(kLte, ERF_TEST_CMD_START_NSFT_TX_RX_LIST_V3)
      .Peer(Bytes("01 00  03 01  00 01  09 02") + fill(31));
  EXPECT_EQ(VELK_ERf_Start_TrxNsftV3(req, kWait, out), VELK_FAILED);
  // The search begins at index 4, so the first four bytes may hold the status while the rest must
  // still be 7.
  EXPECT_EQ(out.bytes.find_first_not_of(7, 4), out.bytes.npos);
}

TEST_F(LyingAnswersTest, SilenceAndABadHandleGiveEachCommandsOwnResult) {
  Room& req = zeros_;
  Room& out = result_;
  // The commands don't report these failures alike: the first three give VELK_FAILED for both, the
  // last two call the silence VELK_TIMEOUT. Code shared between them must keep these differences.
  const struct {
    std::function<VELK_RESULT(int)> call;
    VELK_RESULT silence, bad_handle;
  } kCases[] = {
      {[&](int h) { return VELK_ERf_QueryCaConfigTableV5_r(h, 1, nullptr); }, VELK_FAILED,
       VELK_FAILED},
      {[&](int h) { return VELK_ERf_GetPartialBandInfo_r(h, 1, out); }, VELK_FAILED, VELK_FAILED},
      {[&](int h) { return VELK_ERf_QueryTempAuxAdc_r(h, 1, out); }, VELK_FAILED, VELK_FAILED},
      {[&](int h) { return VELK_ERf_QueryCaConfigTableV3_r(h, 1, out); }, VELK_COMMUNICATION_ERROR,
       VELK_INVALID_HANDLE},
      {[&](int h) { return VELK_ERf_FHC_CaModeV3_r(h, req, 1, out); }, VELK_COMMUNICATION_ERROR,
       VELK_INVALID_HANDLE},
      {[&](int h) { return VELK_ERf_GetRxTxSettingV3_r(h, req, 1, out); }, VELK_COMMUNICATION_ERROR,
       VELK_INVALID_HANDLE},
      {[&](int h) { return VELK_ERf_Start_TrxNsftV3_r(h, req, 1, out); }, VELK_COMMUNICATION_ERROR,
       VELK_INVALID_HANDLE},
      {[&](int h) { return VELK_ERf_GetTxRouteByRx_V7_r(h, 1, out); }, VELK_COMMUNICATION_ERROR,
       VELK_INVALID_HANDLE},
      {[&](int h) { return VELK_ERf_SetRxTxSettingV3_r(h, false, req, 1, out); }, VELK_TIMEOUT,
       VELK_INVALID_HANDLE},
      {[&](int h) { return VELK_ERf_GetRxTxSetting_r(h, req, 1, out); }, VELK_TIMEOUT,
       VELK_INVALID_HANDLE},
  };
  // The function without a handle refuses the null result as an argument, while the row for its _r
  // form expects VELK_FAILED with the same null pointer.
  EXPECT_EQ(VELK_ERf_QueryCaConfigTableV5(kWait, nullptr), VELK_INVALID_ARGUMENTS);
  VELK_SetAPITimoutValue(1, 1);
  // No command code is given, so one call silences the whole table.
  phone_.On(kLte).Silent();
  for (const auto& c : kCases) {
    // The difference of the two addresses is the index of the row, printed when the check fails.
    EXPECT_EQ(c.call(0), c.silence) << &c - kCases;
    EXPECT_EQ(c.call(5), c.bad_handle) << &c - kCases;
  }
}

}  // namespace
