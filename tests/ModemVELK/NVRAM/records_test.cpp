// Reading, writing, resetting and locking the modem's records.
#include <atomic>
#include <future>
#include <thread>

#include "ModemVELK/Platform/Connection/nvram_callbacks.h"
#include "messages/modem/codes/utility.h"
#include "support/nvram_phone.h"
#include "support/recorded_trace.h"
#include "velk/utility.h"

namespace {

constexpr std::uint16_t kUtility = 14, kReset = 18, kLock = 21, kRead = 22, kWrite = 24, kMisc = 73,
                        kFactory = 115;

const std::string kRecord = "0123456789abcdefghijklmnopqrstuv";

class NvramRecordsThreads : public NvramPhone {
 protected:
  VELK_RESULT Read(const char* lid, uint32_t room = 40, unsigned ms_timeout = kLong) {
    const FT_NVRAM_READ_REQ req{lid, 1};
    buffer_.assign(40, '?');
    read_ = {0, 0, 0, room, buffer_.data()};
    return VELK_NVRAM_4Bytes_LID_Read_Ex_r(0, ms_timeout, &req, &read_);
  }
  // Its user data are a promise of the confirm.
  template <class Confirm>
  static void Keep(const Confirm* cnf, int16_t, void* promise) {
    static_cast<std::promise<Confirm>*>(promise)->set_value(*cnf);
  }

  std::string buffer_;
  FT_NVRAM_4BYTES_LID_READ_CNF read_{};
};

TEST_F(NvramRecordsThreads, TravelByTheWidthOfTheTargetsIds) {
  EXPECT_EQ(Write(kAudioLid, kRecord), VELK_SUCCESS);
  EXPECT_EQ(phone_.WaitForRequest(kWrite).local.substr(8), std::string("\x34\x12\x01\0\x01\0", 6));
  EXPECT_EQ(written_.file_idx, 0x1234u);
  EXPECT_EQ(written_.para, 1);
  EXPECT_EQ(Read(kAudioLid), VELK_SUCCESS);
  EXPECT_EQ(phone_.WaitForRequest(kRead).local.substr(8),
            std::string("\x34\x12\x01\0\0\0\0\0\0\0", 10));
  EXPECT_EQ(buffer_, kRecord + "????????");
  EXPECT_EQ(read_.len, 32u);
  EXPECT_EQ(Read(kAudioLid, 3), VELK_SUCCESS);
  EXPECT_EQ(buffer_.substr(0, 4), "012?");
  EXPECT_EQ(read_.len, 3u);

  // The low bytes of its id are those of the other record.
  const FT_NVRAM_RESET_REQ reset{NVRAM_RESET_ONE_LID, kWideLid};
  EXPECT_EQ(Write(kWideLid, "wide"), VELK_NVRAM_LID_DENIED);
  EXPECT_EQ(Read(kWideLid), VELK_NVRAM_LID_DENIED);
  EXPECT_EQ(VELK_NVRAM_Reset(&reset, nullptr, nullptr, nullptr), VELK_NVRAM_LID_DENIED);
  EXPECT_EQ(Stored(0x1234), kRecord);

  ASSERT_EQ(Read(kAudioLid), VELK_SUCCESS);
  phone_.With(simulator::UseLongNvramIds);
  EXPECT_EQ(Read(kAudioLid), VELK_NVRAM_LID_DENIED);  // by its notice, for it isn't asked again
  Reconnect();
  phone_.ForgetRequests();
  EXPECT_EQ(Write(kWideLid, "wide"), VELK_SUCCESS);
  EXPECT_EQ(Read(kWideLid), VELK_SUCCESS);
  EXPECT_EQ(buffer_.substr(0, 5), "wide?");
  EXPECT_EQ(read_.file_idx, 0x11234u);
  EXPECT_EQ(VELK_NVRAM_Read_Ex(kLong, nullptr, nullptr), VELK_NVRAM_LID_DENIED);
  EXPECT_EQ(VELK_NVRAM_Write_Ex(kLong, nullptr, nullptr), VELK_NVRAM_LID_DENIED);
  EXPECT_EQ(phone_.Requests().size(), 3u);
}

TEST_F(NvramRecordsThreads, AskForTheWidthAgainAfterACancel) {
  phone_.With(simulator::UseLongNvramIds);
  phone_.ForgetRequests();
  phone_.Hold();
  auto read = std::async(std::launch::async, [&] { return Read(kWideLid); });
  phone_.WaitForRequest(kUtility, FT_UTILCMD_CHECK_IF_FUNC_EXIST);
  VELK_CancelAllBlockingCall();
  EXPECT_NE(read.get(), VELK_SUCCESS);
  phone_.Release();
  EXPECT_EQ(Read(kWideLid), VELK_SUCCESS);
}

TEST_F(NvramRecordsThreads, AskForTheWidthAgainWhenItWasWrong) {
  phone_.With(simulator::UseLongNvramIds);
  phone_.On(kUtility).Set("status", 1).Then();  // what a lost answer is taken for
  EXPECT_EQ(Read(kAudioLid), VELK_NVRAM_LID_DENIED);
  EXPECT_EQ(Read(kAudioLid), VELK_SUCCESS);
}

TEST_F(NvramRecordsThreads, AskForTheWidthOnlyWhereItMatters) {
  phone_.ForgetRequests();
  EXPECT_EQ(Read("none"), VELK_INVALID_LID);
  EXPECT_EQ(phone_.Requests().size(), 0u);
  ASSERT_EQ(Read(kAudioLid), VELK_SUCCESS);
  ASSERT_EQ(Read(kWideLid), VELK_NVRAM_LID_DENIED);
  phone_.ForgetRequests();
  EXPECT_EQ(Read(kWideLid), VELK_NVRAM_LID_DENIED);
  EXPECT_EQ(Read(kAudioLid), VELK_SUCCESS);
  EXPECT_EQ(phone_.Requests().size(), 1u);
  Reconnect();
  ASSERT_EQ(Read(kAudioLid), VELK_SUCCESS);
  phone_.With(simulator::UseLongNvramIds);  // whose answer was lost
  EXPECT_EQ(Read(kWideLid), VELK_SUCCESS);
}

TEST_F(NvramRecordsThreads, AskTheNextPhoneForItsWidthAfterAPulledCable) {
  ASSERT_EQ(Read(kAudioLid), VELK_SUCCESS);
  ReconnectAfterPulledCable();
  phone_.With(simulator::UseLongNvramIds);
  EXPECT_EQ(Read(kWideLid), VELK_SUCCESS);
}

TEST_F(NvramRecordsThreads, SendNothingThatCanNotBeRight) {
  const FT_NVRAM_READ_REQ req{kAudioLid, 1};
  FT_NVRAM_WRITE_REQ write{kAudioLid, 1, 32, kRecord.data()};
  EXPECT_EQ(Read("none"), VELK_INVALID_LID);
  EXPECT_EQ(Read("none", 0), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(Write("none", ""), VELK_INVALID_LID);
  EXPECT_EQ(Write(kAudioLid, ""), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(Write(kAudioLid, kRecord.substr(1)), VELK_BUFFER_SIZE_MISMATCH);
  EXPECT_EQ(Write(kAudioLid, kRecord + '!'), VELK_BUFFER_SIZE_MISMATCH);
  EXPECT_EQ(VELK_NVRAM_Write_Ex(kLong, &write, nullptr), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(VELK_NVRAM_Read_Ex(kLong, &req, nullptr), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(VELK_NVRAM_Reset(nullptr, nullptr, nullptr, nullptr), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(VELK_NVRAM_Read_Ex_r(30, kLong, &req, nullptr), VELK_NVRAM_DB_NOT_LOADED);
  EXPECT_EQ(VELK_NVRAM_Write_r(30, &write, nullptr, nullptr, nullptr), VELK_INVALID_HANDLE);
  VELK_NVRAM_Init("", nullptr);
  EXPECT_EQ(Write(kAudioLid, kRecord), VELK_NVRAM_DB_NOT_LOADED);
  EXPECT_EQ(VELK_NVRAM_Reset(nullptr, nullptr, nullptr, nullptr), VELK_NVRAM_DB_NOT_LOADED);
  EXPECT_EQ(VELK_WaitForTargetReady(kLong, 1), VELK_SUCCESS);
  EXPECT_EQ(RequestsOf(kReset) + RequestsOf(kRead) + RequestsOf(kWrite), 0);
}

TEST_F(NvramRecordsThreads, FailWithTheTargetsStatus) {
  RecordedTrace trace;
  phone_.With([](simulator::Phone& phone) { phone.nvram[{0x1234, 1}] = "0123"; });
  EXPECT_EQ(Read(kAudioLid), VELK_FAILED) << "with a part of the record";
  EXPECT_EQ(std::string(read_.buf, read_.len), "0123");
  phone_.On(kRead).Peer("").Then().Set("status", 4).Peer("").Then().CutMessage(12).Then().Silent();
  EXPECT_EQ(Read(kAudioLid), VELK_FAILED) << "without a record";
  EXPECT_EQ(Read(kAudioLid), VELK_FAILED);
  EXPECT_EQ(read_.status, 4);
  EXPECT_EQ(read_.len, 0u);
  EXPECT_NE(trace.Take().find("4 --> LID is invalid."), std::string::npos);
  EXPECT_EQ(Read(kAudioLid, 40, 0), VELK_TIMEOUT);

  EXPECT_EQ(VELK_NVRAM_OTP_LockDown(kLong), VELK_SUCCESS);
  EXPECT_EQ(phone_.WaitForRequest(kLock).Get("lock_en"), 3);
  EXPECT_EQ(VELK_NVRAM_LockDown(kLong), VELK_SUCCESS);
  EXPECT_EQ(Write(kAudioLid, kRecord), VELK_FAILED);
  EXPECT_EQ(written_.status, 11);
  EXPECT_NE(trace.Take().find("11 --> Global software lock"), std::string::npos);

  phone_.On(kLock).Set("status", 1);
  EXPECT_EQ(VELK_NVRAM_LockDown(kLong), VELK_FAILED);
  EXPECT_EQ(VELK_NVRAM_Factory_Backup_r(0, kLong), VELK_SUCCESS);
  phone_.On(kFactory).Set("result", 5);
  EXPECT_EQ(VELK_NVRAM_Factory_Backup_r(0, kLong), VELK_FAILED);
}

TEST_F(NvramRecordsThreads, AreNotWrittenIntoACallThatHasEnded) {
  ASSERT_EQ(Read(kAudioLid), VELK_SUCCESS);
  phone_.Hold();
  EXPECT_EQ(Read(kAudioLid, 40, 0), VELK_TIMEOUT);
  const FT_NVRAM_READ_REQ req{kAudioLid, 1};
  FT_NVRAM_READ_CNF cnf{0, 0, 0, 40, buffer_.data()};
  EXPECT_EQ(VELK_NVRAM_Read(
                &req, &cnf, [](auto, auto, auto) { FAIL(); }, nullptr, nullptr),
            VELK_SUCCESS);
  VELK_CancelAllBlockingCall();
  phone_.WaitForRequest(kRead, {}, 3);
  phone_.Release();
  Reconnect();
  EXPECT_EQ(buffer_, std::string(40, '?'));
}

TEST_F(NvramRecordsThreads, ProveTheKeyWithoutShowingIt) {
  phone_.With(simulator::UseNvramSecurity);
  RecordedTrace trace;
  Reconnect();
  // RFC 6229 has the stream of this key.
  const std::string stream = "\x97\xab\x8a\x1b\xf0\xaf\xb9\x61\x32\xf2\xf6\x72\x58\xda\x15\xa8";
  const std::string zeros(16, '\0');
  EXPECT_EQ(Write(kBarcodeLid, zeros), VELK_SUCCESS);
  const simulator::Message plain = phone_.WaitForRequest(kWrite),
                           cipher = phone_.WaitForRequest(kWrite, {}, 2);
  EXPECT_EQ(plain.Payload(), zeros);
  EXPECT_EQ(cipher.Payload(), stream);
  EXPECT_EQ(cipher.local.substr(4), plain.local.substr(4, 8) + "\x02\x01");
  EXPECT_EQ(Read(kAudioLid), VELK_SUCCESS);
  EXPECT_EQ(phone_.WaitForRequest(kRead).local.substr(12, 5), "\x01\xa3\xb9\x8b\x1b");
  std::string text = trace.Take();
  std::ranges::transform(text, text.begin(), ::tolower);
  for (const char* secret : {"97 ab", "a3 b9", "b9 8b", "01 02 03", "ciphered_data"}) {
    EXPECT_EQ(text.find(secret), std::string::npos) << secret;
  }

  std::promise<FT_NVRAM_WRITE_CNF> written;
  const FT_NVRAM_WRITE_REQ req{kAudioLid, 2, 32, kRecord.data()};
  EXPECT_EQ(VELK_NVRAM_Write(&req, Keep, nullptr, &written), VELK_SUCCESS);
  EXPECT_EQ(written.get_future().get().para, 2);
  EXPECT_EQ(Stored(0x1234, 2), kRecord);

  phone_.With([](simulator::Phone& phone) { phone.nvram_key = "another"; });
  EXPECT_EQ(Read(kAudioLid), VELK_NVRAM_DENIED);
  EXPECT_EQ(Write(kAudioLid, kRecord), VELK_NVRAM_DENIED);
  phone_.On(kWrite).Set("status", 6).Then().Silent();  // refused after its first message
  EXPECT_EQ(Write(kAudioLid, kRecord), VELK_FAILED);
  EXPECT_EQ(written_.status, 6);
}

TEST_F(NvramRecordsThreads, ProveTheKeyOnceTheyWereRefusedWithoutIt) {
  phone_.With(simulator::UseNvramSecurity);
  // What a lost answer is taken for.
  phone_.On(kUtility, FT_UTILCMD_CHECK_IF_TARGET_NV_SEC_ON).Set("result.value8", 0).Then();
  Reconnect();
  EXPECT_EQ(Read(kAudioLid), VELK_NVRAM_DENIED);
  EXPECT_EQ(Read(kAudioLid), VELK_SUCCESS);
}

// A request opens the port again, but no connect has asked for the key then.
TEST_F(NvramRecordsThreads, ProveTheKeyAfterADisconnect) {
  phone_.With(simulator::UseNvramSecurity);
  Reconnect();
  ASSERT_EQ(VELK_DisconnectInVelkMode(), VELK_SUCCESS);
  EXPECT_EQ(Write(kAudioLid, kRecord), VELK_SUCCESS);
  ASSERT_EQ(VELK_DisconnectInVelkMode(), VELK_SUCCESS);
  EXPECT_EQ(Read(kAudioLid), VELK_SUCCESS);

  static std::atomic<int> questions;
  questions = 0;
  const auto refuse = [](unsigned*, void*) { return ++questions; };
  NvramCallbacks::Instance().Set({}, {refuse, nullptr, [](char*, unsigned, void*) { return 1; }});
  ASSERT_EQ(VELK_DisconnectInVelkMode(), VELK_SUCCESS);
  for (int record = 0; record < 3; ++record) EXPECT_EQ(Read(kAudioLid), VELK_NVRAM_DENIED);
  EXPECT_EQ(questions, 1);
  NvramCallbacks::Instance().Set({}, {});
}

TEST_F(NvramRecordsThreads, AskForNoKeyOnceTheyAreCancelled) {
  ASSERT_EQ(VELK_DisconnectInVelkMode(), VELK_SUCCESS);
  phone_.ForgetRequests();
  phone_.Hold();
  auto read = std::async(std::launch::async, [&] { return Read(kAudioLid); });
  phone_.WaitForRequest(kUtility);  // for the width of its ids
  VELK_CancelAllBlockingCall();
  EXPECT_EQ(read.wait_for(std::chrono::seconds(3)), std::future_status::ready);
  phone_.Release();
  EXPECT_EQ(read.get(), VELK_CANCELED);
  EXPECT_EQ(phone_.Requests().size(), 1u);
}

TEST_F(NvramRecordsThreads, ShowNoKeysThatTheyHold) {
  const std::string path =
      ChangedNvramDatabase(folder_, {{"\"audio_struct\"", "\"nvram_ef_btradio_rfmd3500_struct\""},
                                     {"\"audio_struct\"", "\"nvram_ef_btradio_rfmd3500_struct\""}});
  ASSERT_EQ(VELK_NVRAM_Init(path.c_str(), nullptr), VELK_SUCCESS);
  RecordedTrace trace;
  EXPECT_EQ(Write(kAudioLid, kRecord), VELK_SUCCESS);
  EXPECT_EQ(Read(kAudioLid), VELK_SUCCESS);
  EXPECT_EQ(buffer_.substr(0, 32), kRecord);
  EXPECT_EQ(trace.Take().find("30 31 32"), std::string::npos);
}

TEST_F(NvramRecordsThreads, ReachTheirCallbacks) {
  ASSERT_EQ(Write(kAudioLid, kRecord), VELK_SUCCESS);
  std::promise<FT_NVRAM_READ_CNF> found, missing;
  char buffers[2][40];
  FT_NVRAM_READ_CNF cnfs[] = {{0, 0, 0, 40, buffers[0]}, {0, 0, 0, 40, buffers[1]}};
  const FT_NVRAM_READ_REQ reqs[] = {{kAudioLid, 1}, {kAudioLid, 9}};
  EXPECT_EQ(VELK_NVRAM_Read(&reqs[0], &cnfs[0], Keep, nullptr, &found), VELK_SUCCESS);
  EXPECT_EQ(VELK_NVRAM_Read(&reqs[1], &cnfs[1], Keep, nullptr, &missing), VELK_SUCCESS);
  const FT_NVRAM_READ_CNF first = found.get_future().get(), second = missing.get_future().get();
  EXPECT_EQ(std::string(first.buf, first.len), kRecord);
  EXPECT_EQ(second.status, 1);
  EXPECT_EQ(second.len, 0u);
}

TEST_F(NvramRecordsThreads, AreResetByCategory) {
  const struct {
    int asked, category, file_idx;
  } kCases[] = {{0, 0, 0}, {2, 2, 0}, {3, 3, 0x1234}, {9, 4, 0}, {-1, 4, 0}};
  phone_.On(kReset).Set("status", 7);
  for (const auto& [asked, category, file_idx] : kCases) {
    phone_.ForgetRequests();
    std::promise<FT_NVRAM_RESET_CNF> done;
    const FT_NVRAM_RESET_REQ req{static_cast<NVRAM_RESET_CATEGORY>(asked), kAudioLid};
    ASSERT_EQ(VELK_NVRAM_Reset(&req, Keep, nullptr, &done), VELK_SUCCESS);
    EXPECT_EQ(done.get_future().get().status, 7);
    EXPECT_EQ(phone_.WaitForRequest(kReset).Get("category"), category);
    EXPECT_EQ(phone_.WaitForRequest(kReset).Get("file_idx"), file_idx);
  }
  VELK_NVRAM_Init("", nullptr);
  EXPECT_EQ(VELK_NVRAM_ResetToFactoryDefault(kLong), VELK_FAILED);
  EXPECT_EQ(phone_.WaitForRequest(kReset, {}, 2).Get("category"), 4);
}

TEST_F(NvramRecordsThreads, HoldTheAutoTestFlag) {
  const auto store = [&](std::uint16_t index, const char* bytes) {
    phone_.With([=](simulator::Phone& phone) { phone.nvram[{2, index}] = bytes; });
  };
  store(3, "abcdefg");
  EXPECT_EQ(VELK_NVRAM_SetAutoTestiFlag(), VELK_FAILED);
  EXPECT_EQ(RequestsOf(kWrite), 0);
  store(3, "abcdefgh");
  EXPECT_EQ(VELK_NVRAM_SetAutoTestiFlag(), VELK_SUCCESS);
  EXPECT_EQ(Stored(2, 3), "\1bcdefgh");
  store(3, "abcdefgh");
  phone_.With(simulator::UseLongNvramIds);
  Reconnect();
  EXPECT_EQ(VELK_NVRAM_SetAutoTestiFlag(), VELK_SUCCESS);
  EXPECT_EQ(Stored(2, 3), "\1bcdefgh");

  const auto load = [&](const char* type) {
    const std::string path = ChangedNvramDatabase(
        folder_, {{"nvram_sys_cache_enum", type},
                  {"NVRAM_SYS_AUTO_TEST", "NVRAM_SETTING_AUTO_TEST"},
                  {"NVRAM_EF_SYS_CACHE_OCTET_LID", "NVRAM_EF_CACHE_BYTE_LID"}});
    ASSERT_EQ(VELK_NVRAM_Init(path.c_str(), nullptr), VELK_SUCCESS);
    store(1, "stuvwxyz");
  };
  load("BYTEDATA");
  EXPECT_EQ(VELK_NVRAM_SetAutoTestiFlag(), VELK_SUCCESS);
  EXPECT_EQ(Stored(2, 1), "stu\1wxyz");

  load("mmi_rp_fw_nvram_mgr_mmi_cache_enum");
  constexpr char kIndex[] = "result.m_u2NvramDataIndexOfMmiCacheEnumValue";
  static constexpr std::uint32_t kCacheIndex = 30;
  phone_.With([](simulator::Phone& phone) { phone.more_commands.insert({kMisc, kCacheIndex}); });
  phone_.On(kMisc, kCacheIndex).Set(kIndex, 8).Then().Set(kIndex, 7);
  EXPECT_EQ(VELK_NVRAM_SetAutoTestiFlag(), VELK_FAILED);
  EXPECT_EQ(VELK_NVRAM_SetAutoTestiFlag(), VELK_SUCCESS);
  EXPECT_EQ(phone_.WaitForRequest(kMisc, kCacheIndex).Get("cmd.m_u2MmiCacheEnumValue"), 3);
  EXPECT_EQ(Stored(2, 1), "stuvwxy\1");
}

}  // namespace
