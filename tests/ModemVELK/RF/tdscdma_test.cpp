/*
 * Drives the AST calls of the TD-SCDMA radio against a simulated phone and checks the bytes sent,
 * the values returned and the trace. All commands share one message id, and its payload is a
 * frame: the length of the block, a code, a zero and the block itself. A test first scripts the
 * answer with Tell where it needs a certain one, then makes the call, then compares Sent with an
 * expected Frame. Sent also empties the phone's record, so each check covers just the calls since
 * the one before. Malformed answers, bad arguments and blocks full of 0xFF test the limits.
 */
#include <gtest/gtest.h>

#include <cstring>
#include <map>
#include <utility>

#include "support/connected_phone.h"
#include "support/record_values.h"
#include "support/recorded_trace.h"
#include "velk/rf_tdscdma.h"

namespace {

// Only requests with this id count as commands in Sent, and scripted answers are tied to it as
// well.
constexpr std::uint16_t kAux = 81;

constexpr unsigned kLong = 10000;  // ms

// "01 ff" as two bytes.
std::string Hex(const std::string& text) {
  std::string bytes;
  // Each byte takes two digits and exactly one separator, so a second space would shift all that
  // follows. Text without digits gives an empty string at once, as the commands without a block
  // need.
  for (std::size_t i = 0; i < text.size(); i += 3)
    bytes += char(std::stoi(text.substr(i, 2), nullptr, 16));
  return bytes;
}

// The length goes low byte first and does not include the head. Frame(225, "d1 00 00 00") in bytes
// is 04 00 e1 00 d1 00 00 00.
std::string Frame(int code, const std::string& block) {
  return std::string{char(block.size()), char(block.size() >> 8), char(code), 0} + block;
}

class TdscdmaTest : public ConnectedPhone {
 protected:
  // The commands since the last time.
  std::string Sent() {
    std::string frames;
    for (const simulator::Message& request : phone_.Requests()) {
      // Commands are joined in the order of sending, so a call that sends two gives two frames in
      // a row.
      if (request.Id() == kAux) frames += request.Payload();
    }
    phone_.ForgetRequests();
    return frames;
  }
  // An answer has 0 where a command has its code; another value there means failure. The answer
  // serves each later call until the next script, which is why one Tell can be followed by several
  // reads.
  void Tell(const std::string& block) { phone_.On(kAux).Peer(Frame(0, block)); }
};

TEST_F(TdscdmaTest, LaysEachCommandOut) {
  // The AST call is an argument, so it has already run when Sent is read here. The text in before
  // stands for commands that the call sends ahead of its own.
  const auto expect = [&](AST_RESULT result, int code, const char* block, std::string before = "") {
    EXPECT_EQ(result, AST_SUCCESS) << code;
    EXPECT_EQ(Sent(), before + Frame(code, Hex(block))) << code;
  };
  // The answer to a name is looked up by its code: 0xe0 is 224, the code of AST_CAL_stop. The name
  // is found in lower case too.
  expect(AST_CAL_QueryAPISupported(kLong, "ast_cal_stop"), 220, "e0 00 00 00");
  expect(AST_CAL_QueryAPISupported(kLong, "AST_Velk_NVRAM_Read_r"), 220, "fc 00 00 00");
  // The arguments are chosen so that the bytes count up: 0x201 is sent as 01 02, low byte first. A
  // swapped or misplaced member breaks the sequence.
  expect(AST_CAL_afc_start(kLong, 0x201, 0x403, 0x109, 0x605, 0x807), 221,
         "01 02 03 04 05 06 07 08 09 00 00 00");
  expect(AST_CAL_apc_start(kLong, 0x201, 0x403, 7, 0x605, 8, 9), 223,
         "01 02 03 04 05 06 07 08 09 00 00 00");
  expect(AST_CAL_apc_start_ex(kLong, 0x201, 0x403, 7, 0x605, 8, 9, 10, -2), 241,
         "01 02 03 04 05 06 07 08 09 0a fe 00");
  expect(AST_CAL_stop(kLong), 224, "");
  expect(AST_CAL_tl1_reset(kLong), 225, "00 00 00 00");
  expect(AST_CAL_write_abb_reg(kLong, 0x201, 0x403), 229, "01 02 03 04");
  const std::string reset = Frame(225, Hex("d1 00 00 00"));
  // A reset with d1 goes out before the test starts. The arguments are numbered by their place in
  // the block and not in the call, so the seventh after the timeout, 5, becomes the fifth byte.
  expect(AST_NSFT_Start(kLong, 0x201, 0x403, 7, 9, 8, 10, 5, 12, 0xE0D, 6, 11, -1, 16), 230,
         "01 02 03 04 05 06 07 08 09 00 00 00 0a 00 00 00 0b 0c 0d 0e ff 10 00 00", reset);
  // The additional argument of 5 arrives as 01, so it is sent as a flag and not as a number.
  expect(AST_NSFT_Start_Ex(kLong, 0x201, 0x403, 7, 9, 8, 10, 5, 12, 0xE0D, 6, 11, -1, 16, 5), 230,
         "01 02 03 04 05 06 07 08 09 00 00 00 0a 00 00 00 0b 0c 0d 0e ff 10 01 00", reset);
  expect(AST_NSFT_Stop(kLong), 232, "");
  expect(AST_RFTEST_RXOn(kLong, 0x201, 3), 233, "01 02 03 00");
  expect(AST_RFTEST_TXOn(kLong, 0x201, 3), 234, "01 02 03 00");
  expect(AST_NSFT_Modify(kLong, -3, 2), 236, "fd 02 00 00");
  const std::uint16_t mode = 1;
  expect(AST_UBIN_MODE_SETUP(kLong, &mode), 252, "01 00");

  std::uint16_t a, b;
  std::int16_t level;
  std::int8_t rssi;
  std::uint8_t gain;
  // One block serves five calls, each of which reads it by its own layout: fd 04 is -3 and 4 for
  // the gain control, but 0x4FD as a 16-bit number.
  Tell(Hex("01 02 fd 04"));
  expect(AST_CAL_agc(kLong, 0x201, 0x403, 5, 6, 7, &rssi, &a, &gain), 222,
         "01 02 03 04 05 06 07 00");
  EXPECT_EQ(std::tuple(a, rssi, gain), std::tuple(0x201, -3, 4));
  expect(AST_CAL_get_chipid(kLong, &b, &a), 226, "");
  EXPECT_EQ(std::tuple(b, a), std::tuple(0x201, 0x4FD));
  expect(AST_CAL_get_capability(kLong, &a, &b), 227, "");
  EXPECT_EQ(std::tuple(a, b), std::tuple(0x201, 0x4FD));
  expect(AST_CAL_read_abb_reg(kLong, 0x807, &b), 228, "07 08 00 00");
  expect(AST_CAL_get_pastage(kLong, &a), 240, "");
  EXPECT_EQ(std::tuple(a, b), std::tuple(0x201, 0x201));
  Tell(Hex("01 03 f8 ff 05 00"));
  expect(AST_CAL_agc_ex(kLong, 0x201, 0x403, 5, 6, 7, &level, &a, &gain), 235,
         "01 02 03 04 05 06 07 00");
  EXPECT_EQ(std::tuple(a, level, gain), std::tuple(0x301, -8, 5));
  Tell(Hex("fe ff"));
  expect(AST_NSFT_GetRscp(kLong, &level), 244, "");
  // Sets level back to 0, so the second call has to write -2 itself.
  EXPECT_EQ(std::exchange(level, 0), -2);
  expect(AST_CAL_get_pdmeasurement(kLong, &level), 247, "");
  EXPECT_EQ(level, -2);
  // Read as 16-bit numbers this is 1, 2, 3 and 0. Read as 32-bit counts it is 0x20001 and 3.
  Tell(Hex("01 00 02 00 03 00 00 00"));
  std::uint32_t total, errors;
  expect(AST_NSFT_GetBitCount(kLong, &total, &errors), 231, "");
  T_AST_RF_TEMPERATURE temperature{};
  expect(AST_GetRfTemperature(kLong, 0x201, &temperature), 246, "01 02");
  T_AST_TEMPERATURE_INFO info{};
  expect(AST_GetTemperatureInfo(kLong, &info), 248, "");
  EXPECT_EQ(std::tuple(total, errors, temperature.sum, info.tadc_dac),
            std::tuple(0x20001u, 3u, 3, 2));
}

TEST_F(TdscdmaTest, TakesOnlyAGoodAnswerOfTheRightSize) {
  // In turn: a code that is not 0, a length below and one above the four bytes that follow, one
  // byte too many, a head cut short, and nothing at all.
  for (const char* answer :
       {"04 00 01 00 01 01 01 01", "03 00 00 00 01 01 01 01", "05 00 00 00 01 01 01 01",
        "04 00 00 00 01 01 01 01 01", "04 00 00", ""}) {
    phone_.On(kAux).Peer(Hex(answer));
    std::uint16_t baseband = 9, radio = 9;
    EXPECT_EQ(AST_CAL_get_chipid(kLong, &baseband, &radio), AST_FAILED) << answer;
    // Both values started at 9, so a failed call must have set them to 0.
    EXPECT_EQ(baseband + radio, 0) << answer;
  }
  Sent();
  // The empty answer from the end of the loop is still in force, so the reset in front of the test
  // fails.
  EXPECT_EQ(AST_NSFT_Start(kLong, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0), AST_FAILED);
  EXPECT_EQ(Sent(), Frame(225, Hex("d1 00 00 00"))) << "nothing follows a failed reset";
  EXPECT_EQ(AST_CAL_stop_r(7, kLong), AST_FAILED);
  EXPECT_EQ(AST_CAL_QueryAPISupported(kLong, "AST_CAL_GET_VERION"), AST_SUCCESS);
  // The beginning of a known name is not enough.
  EXPECT_EQ(AST_CAL_QueryAPISupported(kLong, "AST_CAL_st"), AST_FAILED);
  EXPECT_EQ(AST_CAL_QueryAPISupported(kLong, nullptr), AST_FAILED);
  EXPECT_EQ(AST_CAL_get_chipid(kLong, nullptr, nullptr), AST_INVALID_ARGUMENTS);
  // None of the five calls above has reached the phone; they were decided from their arguments
  // alone.
  EXPECT_EQ(Sent(), "");
}

// The answer starts with byte offsets, and the first of them also tells how many there are: 8
// means two, 4 means one. The record has two offsets and fixed parts, so parts that are longer or
// shorter than expected have to be moved into place.
TEST_F(TdscdmaTest, ChecksTheOffsetsOfTheCapability) {
  const struct {
    std::vector<std::uint32_t> words;
    // In the second case the first part is two words long, 5 and 99. The record takes only the 5,
    // so the 6 from offset 16 lands right behind it. In the third case the missing second offset
    // becomes 0.
    std::vector<std::uint32_t> wanted;  // the record's first words; none for a failure
  } kCases[] = {
      {{8, 12, 5, 6, 7}, {8, 12, 5, 6, 7, 0}},
      {{8, 16, 5, 99, 6}, {8, 16, 5, 6, 0}},
      {{4, 5, 99}, {4, 0, 5, 0}},
      {{8, 8, 5}, {}},
      {{8, 14, 5, 6}, {}},
      {{8, 12, 5}, {}},
      {{8, 0xFFFFFFF0, 5}, {}},
      {{12, 16, 20, 5, 6, 7}, {}},
      {{0, 5}, {}},
      {{}, {}},
  };
  for (const auto& c : kCases) {
    Tell(std::string(reinterpret_cast<const char*>(c.words.data()), 4 * c.words.size()));
    T_AST_RF_CAPABILITY res;
    // The ones make leftovers visible: what the answer does not fill has to come back as zeros,
    // and so does the whole record after a failure.
    std::memset(&res, 1, sizeof res);
    EXPECT_EQ(AST_GetRfCapability(kLong, &res, 48), c.wanted.empty() ? AST_FAILED : AST_SUCCESS);
    std::vector<std::uint32_t> told(12), wanted = c.wanted;
    wanted.resize(12);
    std::memcpy(told.data(), &res, sizeof res);
    EXPECT_EQ(told, wanted);
  }
  // The head announces 255 bytes, but only 8 follow.
  phone_.On(kAux).Peer(Hex("ff 00 00 00 04 00 00 00 01 00 00 00"));
  T_AST_RF_CAPABILITY res{};
  EXPECT_EQ(AST_GetRfCapability(kLong, &res, 48), AST_FAILED) << "more than has come";
}

TEST_F(TdscdmaTest, RunsAListOfFrequencies) {
  const std::uint16_t frequencies[] = {0x201, 0x403}, data[] = {0x605};
  // The modes are 32 bits wide here but are sent as single bytes, so 0x107 has to arrive as 07.
  const std::int32_t modes[] = {0x107, 8, 9};
  // Builds a block of zeros of a fixed size with the given bytes at their offsets, since unused
  // list entries are sent as zeros.
  const auto block = [](std::size_t size, std::map<int, const char*> parts) {
    std::string bytes(size, '\0');
    for (const auto& [offset, text] : parts) bytes.replace(offset, Hex(text).size(), Hex(text));
    return bytes;
  };
  const T_AST_FHC_START first{2, frequencies, 4, 3, modes, 5, 1, modes + 1, data};
  ASSERT_EQ(AST_FHC_start(kLong, &first), AST_SUCCESS);
  // The lists have fixed places, and their counts follow the modes at the end: 2 frequencies, 1,
  // 3, 4 and 5.
  EXPECT_EQ(Sent(), Frame(237, block(108, {{0, "01 02 03 04"},
                                           {60, "05 06"},
                                           {84, "08"},
                                           {96, "07 08 09 02 01 03 04 05"}})));
  std::uint8_t done = 1;
  // The first check finds the run unfinished and clears done; only the second one succeeds.
  EXPECT_EQ(AST_FHC_check(kLong, &done), AST_FAILED);
  EXPECT_EQ(done, 0);
  EXPECT_EQ(AST_FHC_check(kLong, &done), AST_SUCCESS);
  EXPECT_EQ(done, 1);
  std::int16_t levels[360] = {}, powers[360];
  T_AST_FHC_RESULT result{levels};
  ASSERT_EQ(AST_FHC_get_result(kLong, &result), AST_SUCCESS);
  ASSERT_EQ(AST_FHC_get_result_ex(kLong, &result), AST_SUCCESS);
  // Two frequencies with three steps give six levels, so index 5 is the last one written.
  EXPECT_EQ(std::tuple(levels[5], levels[6]), std::tuple(-480, 0));

  Sent();
  const std::uint8_t gains[] = {10, 11, 12};
  const std::int8_t steps[] = {-1};
  T_AST_FHC_START_EX ex{2, frequencies, 4, 3, modes, gains, 5, 1, steps};
  // From 92 to 101 and from 101 to 110 there are nine places each for gains and modes. The longer
  // block has 32 of each, which moves the modes to 124 and the counts to 156.
  const std::string usual = block(116, {{0, "01 02 03 04"},
                                        {80, "ff"},
                                        {92, "0a 0b 0c"},
                                        {101, "07 08 09"},
                                        {110, "02 01 03 04 05"}});
  const std::string longer = block(162, {{0, "01 02 03 04"},
                                         {80, "ff"},
                                         {92, "0a 0b 0c"},
                                         {124, "07 08 09"},
                                         {156, "02 01 03 04 05"}});
  for (const auto start : {AST_FHC_start_ex, AST_FHC_start_ex2, AST_FHC_start_ex3}) {
    EXPECT_EQ(start(kLong, &ex), AST_SUCCESS);
  }
  EXPECT_EQ(Sent(), Frame(242, usual) + Frame(249, usual) + Frame(249, longer));
  // Ten steps do not fit the nine places of the usual block.
  ex.agc_step_num = 10;
  EXPECT_EQ(AST_FHC_start_ex(kLong, &ex), AST_INVALID_ARGUMENTS);
  ex = {};
  EXPECT_EQ(AST_FHC_start_ex(kLong, &ex), AST_SUCCESS) << "empty lists may be null";
  ex.freq_num = 1;
  EXPECT_EQ(AST_FHC_start_ex(kLong, &ex), AST_INVALID_ARGUMENTS);

  powers[0] = powers[2] = 9;
  T_AST_FHC_RESULT_EX2 both{0, 0, 0, levels, powers};
  // After four bytes of counts come 360 levels of two bytes, so the powers start at 724. Two are
  // counted: 6 and 7 are taken, while the 8 must not replace the 9 in powers[2].
  Tell(block(1444, {{0, "02 01 01 00 05 00"}, {724, "06 00 07 00 08 00"}}));
  ASSERT_EQ(AST_FHC_get_result_ex2_r(0, kLong, &both), AST_SUCCESS);
  EXPECT_EQ(std::tuple(both.freq_num, levels[0], powers[1], powers[2]), std::tuple(2, 5, 7, 9));
  // 0x13 is 19, and 19 * 19 = 361 is one more than the arrays hold.
  Tell(block(1444, {{0, "13 13 01"}}));
  EXPECT_EQ(AST_FHC_get_result_ex2_r(0, kLong, &both), AST_FAILED) << "361 levels";
  // The block has room for (184 - 4) / 2 = 90 levels, and 0x5b asks for 91.
  Tell(block(184, {{0, "5b"}}));
  EXPECT_EQ(AST_FHC_get_result(kLong, &result), AST_FAILED) << "91 levels";
  EXPECT_EQ(levels[0], 5);
}

TEST_F(TdscdmaTest, ReadsStoredBlocksBack) {
  const auto reads_back = [](auto written, T_FTA_RFCAL_NVRAM_READ head, int read_code, auto write,
                             auto read) {
    FillDistinct(&written, 1);
    // Has to come after the fill, which would otherwise leave arbitrary codes in the header.
    written.header.request = head;
    T_FTA_RFCAL_NVRAM_WRITE_RES done{};
    ASSERT_EQ(write(kLong, &written, &done), AST_SUCCESS);
    // Reading uses another code than writing, for example 0xABC6 after 0xABC7. The headers
    // therefore differ, and the comparison below leaves out their 8 bytes.
    head.common_code = read_code;
    decltype(written) told{};
    ASSERT_EQ(read(kLong, &head, &told), AST_SUCCESS);
    EXPECT_EQ(BytesOf(told).substr(8), BytesOf(written).substr(8));
  };
  reads_back(T_FTA_RFCAL_NVRAM_WRITE{}, {34, 1, 0, 0}, 0, AST_Velk_NVRAM_Pathloss_Write,
             AST_Velk_NVRAM_Pathloss_Read);
  reads_back(T_FTA_RFCAL_NVRAM_WRITE_8LEVEL{}, {34, 2, 0, 0}, 0,
             AST_Velk_NVRAM_Pathloss_8level_Write, AST_Velk_NVRAM_Pathloss_8level_Read);
  reads_back(T_FTA_RFCAL_NVRAM_TXPDDATA_RES{}, {34, 1, 0xABC7, 0}, 0xABC6, AST_Velk_NVRAM_TX_Write,
             AST_Velk_NVRAM_TX_Read);
  reads_back(T_FTA_RFCAL_NVRAM_TXDAC_DATA_RES{}, {34, 1, 0xABC9, 0}, 0xABC8,
             AST_Velk_NVRAM_TX_Write, AST_Velk_NVRAM_TX_Read);

  Sent();
  const T_FTA_RFCAL_NVRAM_READ write_code{34, 1, 0xABC1, 0};
  T_FTA_RFCAL_GET_INF_RSSI told;
  // The code of a write is refused for a read before anything is sent.
  EXPECT_EQ(AST_Velk_NVRAM_TX_Read(kLong, &write_code, &told), AST_INVALID_ARGUMENTS);
  T_FTA_RFCAL_GET_INF question{2, {}};
  EXPECT_EQ(AST_RFCAL_GetCalInfo(kLong, &question, &told), AST_INVALID_ARGUMENTS);
  question.get_inf_type = 1;
  EXPECT_EQ(AST_RFCAL_GetCalInfo(kLong, &question, &told), AST_SUCCESS);
  // A single frame shows that neither of the two refused calls sent one.
  EXPECT_EQ(Sent(), Frame(255, BytesOf(question)));
}

TEST_F(TdscdmaTest, TracesBlocksFieldByField) {
  RecordedTrace trace;
  // Taking the trace also empties it, so the absent texts are looked for only among the lines
  // since the last check.
  const auto expect = [&](std::vector<const char*> present, std::vector<const char*> absent = {}) {
    const std::string lines = trace.Take();
    for (const char* text : present) EXPECT_NE(lines.find(text), lines.npos) << text;
    for (const char* text : absent) EXPECT_EQ(lines.find(text), lines.npos) << text;
  };
  AST_CAL_stop_r(0, 500);
  expect({"[TDSCDMA] AST_CAL_stop(ms_timeout=500)",
          "Internal_TranslateTDACMD(): 224(0xe0) --> FTA_RFCAL_STOP."},
         {"ERROR"});
  T_AST_LIST_MODE_START list{};
  list.segment[0].b_stage3_valid = 1;
  list.segment[0].stage3_info.ul_code_stage3 = 17;
  T_AST_LIST_MODE_GETBER_RES counts;
  EXPECT_EQ(AST_LIST_MODE_start(kLong, &list, &counts), AST_SUCCESS);
  // The frame of the earlier stop is still on record, so only the end is compared: a reset with d2
  // and then the list.
  EXPECT_TRUE(Sent().ends_with(Frame(225, Hex("d2 00 00 00")) + Frame(251, BytesOf(list))));
  // Stage 2 was not marked as valid, so its fields must not be traced.
  expect({"-->param: segment[0].stage3_info.ul_code_stage3(17)(0x11)",
          "-->param: rscp[0][1][2](-480)(0xFFFFFE20)"},
         {"[TDSCDMA]", "stage2_info"});
  T_FTA_RFCAL_NVRAM_TXDAC_DATA_RES dac{};
  dac.header.request.common_code = 0xABC9;
  dac.compByTemp[2][7] = -3;
  T_FTA_RFCAL_NVRAM_WRITE_RES done{};
  AST_Velk_NVRAM_TX_Write(kLong, &dac, &done);
  expect({"Aux_TxDacDataTranslate_V3(): 254(0xfe) -->param: compByTemp[2][7](-3)",
          "midle_gain_offset(0)"});

  unsigned char answer[2000];
  int length;
  const auto send = [&](const std::string& command) {
    VELK_Aux_Func(kLong, reinterpret_cast<const unsigned char*>(command.data()), command.size(),
                  answer, &length);
  };
  // Four bytes end right after the level, so used_gain cannot be traced. The level of -8 is shown
  // in eighths, as -1.000.
  Tell(Hex("00 00 f8 ff"));
  // The head promises 12 bytes and only 3 follow. The frequency is complete and is traced; the
  // next value has one byte of its two and is left out.
  send(Hex("0c 00 eb 00 01 00 02"));
  expect({"Freq(1)(0x1)", "-->result: rssi_ex(-8)(0xFFFFFFF8): -1.000"}, {"AFC DAC", "used_gain"});
  // 0x0123 contains 0x20 and 0x100, the 32 and 256 in the expected line. The second number of the
  // capability has not come, so no band support is shown.
  Tell(Hex("23 01"));
  send(Frame(227, ""));
  expect({"-->ListMode(32),PathlossRscp(0),PdCheck(0),AgcExtLevel(256)"}, {"band support"});

  // Counts and offsets that lead far outside, in blocks of every length that matters.
  for (int code = 219; code <= 255; ++code) {
    for (const int size : {1, 5, 118, 456}) {
      Tell(std::string(size, '\xFF'));
      send(Frame(code, std::string(size, '\xFF')));
      // The answer comes back whole, with its head of 4 bytes, even if the code is unknown or the
      // trace cannot make sense of the block.
      ASSERT_EQ(length, 4 + size);
    }
  }
  expect({"Un-interpreted command", "freq_list[44]",
          "result_len = 5, sizeof(T_FTA_RFCAL_GET_INF_RSSI) = 216"},
         {"freq_list[45]", "calibrationItems"});
}

}  // namespace
