// Files, keys and backups on their way between host and phone.
#include <sys/resource.h>

#include <csignal>
#include <functional>
#include <map>

#include "ApVELK/Files/backup_checksum.h"
#include "ApVELK/Files/transfer.h"
#include "ApVELK/Files/unexported.h"
#include "System/file.h"
#include "messages/ap/codes/keys.h"
#include "sp_velk/backup.h"
#include "sp_velk/files.h"
#include "sp_velk/keys.h"
#include "sp_velk/storage.h"
#include "sp_velk/target_log.h"
#include "support/connected_smartphone.h"
#include "support/recorded_trace.h"
#include "support/sweep.h"

namespace {

constexpr std::uint16_t kBackup = 94, kRestore = 96, kDrmKey = 153, kHdcp = 155, kFiles = 163;

using namespace std::string_literals;
using Files = std::map<std::string, std::string>;

std::string Pattern(std::size_t size) {
  std::string bytes(size, '\0');
  for (std::size_t i = 0; i < size; ++i) bytes[i] = static_cast<char>(i * 7 + i / 251);
  return bytes;
}

Files FilesIn(const ScratchFolder& folder) {
  Files files;
  for (const sys::FolderEntry& entry : sys::ListFolder(folder.path())) {
    files[entry.name] = sys::ReadWholeFile(folder / entry.name).value_or("no file");
  }
  return files;
}

class ApTransferTest : public ConnectedSmartphone {
 protected:
  template <class Function>
  auto WithAp(Function function) {
    return phone_.With([&](simulator::Phone& phone) { return function(phone.ap); });
  }
  VELK_RESULT BackUp(unsigned ms = kLong) {
    return SP_VELK_Nvram_Backup(ms, map_.c_str(), data_.c_str());
  }
  VELK_RESULT Receive(unsigned ms = kLong) {
    return SP_VELK_File_Operation_ReceiveFile(ms, "/data/f", data_.c_str());
  }

  const ScratchFolder folder_;
  const std::string map_ = folder_ / "map", data_ = folder_ / "data";
};

TEST_F(ApTransferTest, GivesEachBlockItsStageAndSize) {
  struct Sender {
    std::function<VELK_RESULT(const char*)> send;
    std::string block;  // its path in the request
    std::int64_t size;
  };
  const Sender senders[] = {
      {[](auto path) { return SP_VELK_File_Operation_SendFile(kLong, path, "/data/f"); },
       "cmd.sendfile_req.stream_block", 24576},
      {[](auto path) { return SP_VELK_DRMKey_Install_Set(kLong, path, nullptr); }, "cmd.set_req",
       1984},
      {[](auto path) { return SP_VELK_AttestationKey_Install_Set(kLong, path, nullptr); },
       "cmd.set_req", 1984},
      {[](auto path) { return SP_VELK_Nvram_Restore_DROV(kLong, path); }, "block", 1984},
  };
  for (const Sender& sender : senders) {
    const bool is_restore = sender.block == "block";
    const std::int64_t one = sender.size;
    const std::map<std::int64_t, std::string> stages = {{0, "5"},
                                                        {one - 1, "5"},
                                                        {one, is_restore ? "5" : "36"},
                                                        {2 * one, is_restore ? "36" : "326"},
                                                        {2 * one + 1, "326"}};
    for (const auto& [size, wanted] : stages) {
      SCOPED_TRACE(sender.block + ' ' + std::to_string(size));
      phone_.ForgetRequests();
      ASSERT_EQ(sender.send(folder_.Write("file", Pattern(size)).c_str()), VELK_SUCCESS);
      std::string told, bytes;
      for (const simulator::Message& request : phone_.Requests()) {
        told += std::to_string(request.Get(sender.block + ".stage"));
        EXPECT_EQ(request.Get(sender.block + ".file_size"),
                  is_restore && told != wanted ? 0 : size);
        EXPECT_EQ(request.peer.empty(), request.Payload().empty());
        bytes += request.Payload();
      }
      EXPECT_EQ(told, wanted);
      EXPECT_TRUE(bytes == Pattern(size));
    }
    phone_.ForgetRequests();
    EXPECT_EQ(sender.send(folder_.path().c_str()), VELK_FILE_ERROR);
    EXPECT_EQ(sender.send("/dev/zero"), VELK_FILE_ERROR) << "it isn't as long as it says";
    EXPECT_EQ(sender.send(nullptr), VELK_INVALID_ARGUMENTS);
    std::filesystem::resize_file(folder_ / "file", std::uint64_t{1} << 32);
    EXPECT_EQ(sender.send((folder_ / "file").c_str()), VELK_INVALID_ARGUMENTS);
    EXPECT_TRUE(phone_.Requests().empty());
  }
  EXPECT_TRUE(WithAp([](auto& ap) {
    return ap.keys["drm"] == Pattern(3969) && ap.keys["attestation"] == Pattern(3969);
  }));
}

TEST_F(ApTransferTest, StopsSendingAtARefusedBlock) {
  const std::string file = folder_.Write("file", Pattern(60000));
  const auto send = [&](const std::string& path) {
    return SP_VELK_File_Operation_SendFile(kLong, file.c_str(), path.c_str());
  };
  EXPECT_EQ(send(std::string(257, 'p')), VELK_INVALID_ARGUMENTS);
  phone_.ForgetRequests();
  On(kFiles).Twice().Then().Set("result.sendfile_cnf.send_result", 3);
  EXPECT_EQ(send(std::string(256, 'p')), VELK_FAILED);
  EXPECT_EQ(phone_.Requests().size(), 2);

  phone_.ForgetRequests();
  EXPECT_EQ(SP_VELK_Nvram_Restore(kLong, file.c_str(), data_.c_str()), VELK_FILE_ERROR);
  EXPECT_TRUE(phone_.Requests().empty()) << "no map without its data";
}

TEST_F(ApTransferTest, ListsAndReceivesFiles) {
  for (const std::size_t size : {0, 24576, 49152, 49153}) {
    WithAp([=](auto& ap) { ap.files["/data/f"] = Pattern(size); });
    ASSERT_EQ(Receive(), VELK_SUCCESS);
    EXPECT_TRUE(FilesIn(folder_) == (Files{{"data", Pattern(size)}})) << size;
  }
  EXPECT_EQ(SP_VELK_File_Operation_ReceiveFile(kLong, "/none", data_.c_str()), VELK_FAILED);
  EXPECT_EQ(SP_VELK_File_Operation_ReceiveFile(kLong, "/data/f", nullptr), VELK_FILE_ERROR);
  EXPECT_EQ(SP_VELK_File_Operation_ReceiveFile_rW(0, kLong, "/data/f", nullptr),
            VELK_INVALID_ARGUMENTS);
  const Sweep sweep(phone_, 163, kToAp);
  sweep(
      {"SP_VELK_File_Operation_Parse", 0},
      [](auto req, auto cnf) { return SP_VELK_File_Operation_Parse(kLong, req, cnf); },
      Put<FILE_OPERATION_PARSE_REQ>("cmd.parse_req"),
      Get<FILE_OPERATION_PARSE_CNF>("result.parse_cnf"));
  WithAp([](auto& ap) { ap.listed_files = {"/data/f"}; });
  sweep(
      {"SP_VELK_File_Operation_GetFileInfo", 1},
      [](auto req, auto cnf) { return SP_VELK_File_Operation_GetFileInfo(kLong, req, cnf); },
      Put<FILE_OPERATION_GETFILEINFO_REQ>("cmd.getfileinfo_req").With([](auto& req) {
        req.index = 0;
      }),
      Get<FILE_OPERATION_GETFILEINFO_CNF>("result.getfileinfo_cnf"));
}

TEST_F(ApTransferTest, BringsTheNvramBackByteForByte) {
  const decltype(simulator::Smartphone::nvram) nvram = {{{1, 1}, Pattern(5001)}, {{70000, 2}, "x"}};
  const auto wipe = [&] { return WithAp([](auto& ap) { return std::exchange(ap.nvram, {}); }); };
  WithAp([&](auto& ap) { ap.nvram = nvram; });
  ASSERT_EQ(SP_VELK_Nvram_Backup_Custom(kLong, map_.c_str(), data_.c_str(), "wifi;bt", 2, -1),
            VELK_SUCCESS);
  EXPECT_EQ(Sent(kBackup).local.substr(4, 8), "wifi;bt\0"s);
  EXPECT_EQ(std::pair(Sent(kBackup).Get("count"), Sent(kBackup).Get("mode")), std::pair(2L, -1L));
  wipe();
  ASSERT_EQ(SP_VELK_Nvram_Restore(kLong, map_.c_str(), data_.c_str()), VELK_SUCCESS);
  EXPECT_EQ(Sent(kRestore).Get("block.file_ID"), 0);

  EXPECT_EQ(SP_VELK_Nvram_Backup_DROV(kLong, data_.c_str()), VELK_COMMUNICATION_ERROR)
      << "a map came";
  WithAp([](auto& ap) { ap.backs_up_data_alone = true; });
  ASSERT_EQ(SP_VELK_Nvram_Backup_DROV(kLong, data_.c_str()), VELK_SUCCESS);
  EXPECT_TRUE(wipe() == nvram);
  ASSERT_EQ(SP_VELK_Nvram_Restore_DROV(kLong, data_.c_str()), VELK_SUCCESS);
  EXPECT_TRUE(wipe() == nvram);

  EXPECT_EQ(SP_VELK_Nvram_Backup_Custom(kLong, map_.c_str(), data_.c_str(),
                                        std::string(1025, 's').c_str(), 0, 0),
            VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(SP_VELK_Nvram_Backup_r(99, kLong, map_.c_str(), data_.c_str()), VELK_INVALID_HANDLE);
  EXPECT_EQ(SP_VELK_Nvram_Backup(kLong, "/none/map", data_.c_str()), VELK_COMMUNICATION_ERROR);
  EXPECT_EQ(SP_VELK_Nvram_Backup_DROV(kLong, "/none/data"), VELK_FILE_ERROR);
}

TEST_F(ApTransferTest, KeepsOlderFilesWhateverBreaks) {
  WithAp([](auto& ap) {
    ap.nvram = {{{1, 1}, Pattern(5000)}}, ap.files["/data/f"] = Pattern(60000);
  });
  const Files older = {{"data", "older data"}, {"map", "older map"}};
  const simulator::Script::Step faults[] = {
      [](auto&, auto& answer) { answer.message.Set("status", 1); },
      [](auto&, auto& answer) { answer.message.peer.pop_back(); },
      [](auto&, auto& answer) { answer.copies = 0; },
      [](auto&, auto&) { SP_VELK_CancelAllBlockingCall(); },
  };
  for (const bool is_backup : {true, false}) {
    for (const auto& fault : faults) {
      for (std::size_t block = 1; block <= (is_backup ? 4 : 3); ++block) {
        SCOPED_TRACE(testing::Message() << is_backup << ' ' << &fault - faults << ' ' << block);
        for (const auto& [name, content] : older) folder_.Write(name, content);
        phone_.SpoilAnswer(block, fault);
        EXPECT_NE(is_backup ? BackUp(100) : Receive(100), VELK_SUCCESS);
        EXPECT_TRUE(FilesIn(folder_) == older);
        ASSERT_EQ(SP_VELK_WaitForTargetReady(kLong, 1), VELK_SUCCESS);
        EXPECT_FALSE(phone_.TakeBackFaults());
      }
    }
  }

  // A disk that is full.
  rlimit usual;
  getrlimit(RLIMIT_FSIZE, &usual);
  const rlimit tight{4000, usual.rlim_max};
  const auto handler = std::signal(SIGXFSZ, SIG_IGN);
  setrlimit(RLIMIT_FSIZE, &tight);
  const std::pair results(BackUp(), Receive());
  setrlimit(RLIMIT_FSIZE, &usual);
  std::signal(SIGXFSZ, handler);
  EXPECT_EQ(results, std::pair(VELK_COMMUNICATION_ERROR, VELK_FILE_ERROR));
  EXPECT_TRUE(FilesIn(folder_) == older);
  EXPECT_EQ(BackUp(), VELK_SUCCESS);
}

TEST_F(ApTransferTest, GivesUpAFileWithoutAnEnd) {
  Exchange exchange(0, "ReceiveFile", SimpleCommand(ap_id::FT_NVRAM_BACKUP_REQ));
  On(kBackup).Peer(Pattern(24576));
  ASSERT_EQ(exchange.Wait(Exactly(kLong)), VELK_SUCCESS);
  sys::FileReplacement nowhere("/dev/null");
  const auto next = [](ap::FILE_STREAM_BLOCK*) { return VELK_SUCCESS; };
  EXPECT_EQ(ReceiveBlocks(exchange, nowhere, next), VELK_FAILED);
}

TEST_F(ApTransferTest, KeepsAPairWithAWrongChecksumOnlyWhereItReplacesNothing) {
  const auto spoil = [](auto&, auto& answer) { answer.message.peer[8] ^= 1; };
  phone_.SpoilAnswer(1, spoil);
  EXPECT_EQ(BackUp(), VELK_COMMUNICATION_ERROR);
  EXPECT_EQ(FilesIn(folder_).size(), 2);
  ASSERT_EQ(BackUp(), VELK_SUCCESS);
  const Files good = FilesIn(folder_);
  phone_.SpoilAnswer(1, spoil);
  EXPECT_EQ(BackUp(), VELK_COMMUNICATION_ERROR);
  EXPECT_TRUE(FilesIn(folder_) == good);

  // Nor is it a backup when only the map can't take its place.
  const std::string taken = folder_ / "taken";
  phone_.SpoilAnswer(1, [&](auto&, auto&) { std::filesystem::create_directory(taken); });
  EXPECT_EQ(SP_VELK_Nvram_Backup(kLong, taken.c_str(), data_.c_str()), VELK_COMMUNICATION_ERROR);
}

TEST_F(ApTransferTest, RefusesOneFileForBothHalvesOfAPair) {
  std::filesystem::create_symlink("data", folder_ / "link");
  for (const std::string& map : {data_, folder_ / "./data", folder_ / "link"})
    EXPECT_EQ(SP_VELK_Nvram_Backup(kLong, map.c_str(), data_.c_str()), VELK_INVALID_ARGUMENTS);
  EXPECT_EQ(FilesIn(folder_), (Files{{"link", "no file"}}));
}

TEST_F(ApTransferTest, TakesOnlyAnHdcpKeyOfTheRightSize) {
  HDCP_INSTALL_CNF cnf{};
  const auto install = [&](std::size_t data, std::size_t cek) {
    return SP_VELK_HDCP_Install(kLong, folder_.Write("data", Pattern(data)).c_str(),
                                folder_.Write("cek", Pattern(cek)).c_str(), &cnf);
  };
  for (const auto& [data, cek] : {std::pair{571, 16}, {573, 16}, {572, 15}, {572, 17}})
    EXPECT_EQ(install(data, cek), VELK_FILE_ERROR);
  On(kHdcp, ap::HDCP_OP_INSTALL).Set("result.hdcp_install_cnf.install_result", 5);
  EXPECT_EQ(install(572, 16), VELK_SUCCESS);
  EXPECT_EQ(cnf.install_result, 5);
  EXPECT_TRUE(WithAp([](auto& ap) {
    return ap.keys == Files{{"cek", Pattern(16)}, {"hdcp", Pattern(572)}};
  }));
}

TEST_F(ApTransferTest, KeepsAnMcidWithinItsRecord) {
  const Sweep sweep(phone_, 153, kToAp);
  sweep(
      {"SP_VELK_DRMKey_Install_Query", 1, kNoSupportRow},
      [](auto req, auto cnf) { return SP_VELK_DRMKey_Install_Query(kLong, req, cnf); },
      Put<DRMKEY_QUERY_REQ>("cmd.query_req"), Get<DRMKEY_INSTALL_QUERY_CNF>("result.keyresult"));
  sweep(
      {"SP_VELK_DRMKey_Write_MCID", 2, kNoSupportRow},
      [](auto req, auto cnf) { return SP_VELK_DRMKey_Write_MCID(kLong, req, cnf); },
      Put<DRMKEY_WRITE_MCID_REQ>("cmd.write_mcid_req").With([](auto& req) { req.keylength = 128; }),
      Get<DRMKEY_WRITE_MCID_CNF>("result.write_mcid_cnf"));
  sweep(
      {"SP_VELK_DRMKey_Read_MCID", 3, kNoSupportRow},
      [](auto req, auto cnf) { return SP_VELK_DRMKey_Read_MCID(kLong, req, cnf); },
      Put<DRMKEY_QUERY_REQ>("cmd.read_mcid_req"),
      Get<DRMKEY_READ_MCID_CNF>("result.read_mcid_cnf"));
  const DRMKEY_WRITE_MCID_REQ too_long{129, {}};
  DRMKEY_WRITE_MCID_CNF written;
  EXPECT_EQ(SP_VELK_DRMKey_Write_MCID(kLong, &too_long, &written), VELK_INVALID_ARGUMENTS);
  const DRMKEY_QUERY_REQ req{};
  DRMKEY_READ_MCID_CNF read;
  On(kDrmKey, ap::FT_DRMKEY_READ_MCID).Set("result.read_mcid_cnf.keylength", 129);
  EXPECT_EQ(SP_VELK_DRMKey_Read_MCID(kLong, &req, &read), VELK_FAILED);
}

TEST_F(ApTransferTest, ShowsNoSecretInTheTrace) {
  RecordedTrace trace;
  VELK_SetDebugLevel_r(0, TLogger::kVerbose);
  const std::string secret(572, '{'), key = folder_.Write("key", secret),
                                      cek = folder_.Write("cek", secret.substr(0, 16));
  WithAp([&](auto& ap) { ap.nvram = {{{1, 1}, secret}}; });
  const ENCRYPTED_PASSWORD password{"{{{{{{{{", 8};
  const DRMKEY_WRITE_MCID_REQ mcid{8, "{{{{{{{{"};
  const DRMKEY_QUERY_REQ query{};
  HDCP_INSTALL_CNF installed;
  DRMKEY_WRITE_MCID_CNF written;
  DRMKEY_READ_MCID_CNF read;
  uint8_t matches;
  for (const VELK_RESULT result :
       {SP_VELK_DRMKey_Install_Set(kLong, key.c_str(), nullptr),
        SP_VELK_AttestationKey_Install_Set(kLong, key.c_str(), nullptr),
        SP_VELK_HDCP_Install(kLong, key.c_str(), cek.c_str(), &installed),
        SP_VELK_DRMKey_Write_MCID(kLong, &mcid, &written),
        SP_VELK_DRMKey_Read_MCID(kLong, &query, &read),
        SP_VELK_ENCRYPTED_VertifyPwd(kLong, &password, &matches), BackUp(),
        SP_VELK_Nvram_Restore(kLong, map_.c_str(), data_.c_str())}) {
    EXPECT_EQ(result, VELK_SUCCESS);
  }
  EXPECT_EQ(SP_VELK_File_Operation_SendFile(kLong, key.c_str(), "/data/f"), VELK_SUCCESS);
  EXPECT_EQ(SP_VELK_File_Operation_ReceiveFile(kLong, "/data/f", cek.c_str()), VELK_SUCCESS);
  const std::string text = trace.Take();
  for (const char* part : {"7B 7B 7B", "{{{", "pwd[", "content[", "cek_data"}) {
    EXPECT_EQ(text.find(part), text.npos) << part;
  }
  EXPECT_NE(text.find("peer_msg[580]:\n(580 bytes)"), text.npos);
}

// --- On the host alone

TEST(BackupChecksumTest, TakesTurnsAndAddsTheRest) {
  const ScratchFolder folder;
  const std::pair<std::string, std::uint32_t> cases[] = {
      {"", 0},
      {"abc", 0x636262},
      {"\xFF\xFF\xFF\xFF\x03\0\0\0"s, 0x2 ^ 0x8},
      {"\x01\0\0\0\x02\0\0\0\x06\0\0\0"s, 5 ^ 12},
      {"\x01\0\0\0\x02\0\0\0\x06"s, 9 ^ 9}};
  for (const auto& [data, sum] : cases)
    EXPECT_EQ(FileOp_ComputeCheckSum({}, folder.Write("data", data)), sum);
  const std::string zero = folder.Write("map", std::string(4, '\0'));
  EXPECT_TRUE(NVM_IsCheckSum({}, zero, folder.Write("data", "")));
  EXPECT_FALSE(NVM_IsCheckSum({}, zero, folder / "none"));
}

std::string Field(std::string text, std::size_t size) {
  text.resize(size);
  return text;
}

TEST(BackupChecksumTest, StampsOnlyAMapThatIsWhole) {
  const ScratchFolder folder;
  const std::string header = Field("\x01\0\xFF\xFF\0\0\x01\0"s, 24);
  const auto entry = [](const std::string& name) { return "not touched!" + Field(name, 128); };
  const std::string longest(122, 'n');
  const std::string path = folder.Write("map", header + entry("/a") + entry(longest));
  ASSERT_TRUE(NVM_SetCheckSum({}, path, 0x04030201));
  EXPECT_EQ(sys::ReadWholeFile(path),
            Field("\1\2\3\4", 12) + header + entry("/data/a") + entry("/data" + longest));
  for (const std::string& map :
       {""s, header + entry("/a"), header + entry("/a") + entry(longest + 'n')}) {
    EXPECT_FALSE(NVM_SetCheckSum({}, folder.Write("map", map), 1));
    EXPECT_EQ(sys::ReadWholeFile(path), map);
  }
}

std::string Word(std::int32_t number) { return {reinterpret_cast<const char*>(&number), 4}; }
std::string Section(const std::string& type, const Files& files) {
  std::string bytes = Field(type + "_start", 16) + Word(files.size());
  for (const auto& [name, content] : files)
    bytes += Field(name, 64) + Word(content.size()) + content;
  return bytes + Field(type + "_end", 16);
}

TEST_F(ApTransferTest, SplitsAPulledArchive) {
  const TARGETLOG_PULL_REQ pull{};
  ASSERT_EQ(SP_VELK_Pull_Log(kLong, &pull, nullptr), VELK_SUCCESS);
  ASSERT_EQ(SP_VELK_File_Operation_ReceiveFile(kLong, "/data/logs.bin", data_.c_str()),
            VELK_SUCCESS);
  EXPECT_TRUE(extractLogFile_s(data_.c_str(), "SN1", folder_.path().c_str()));
  EXPECT_EQ(FilesIn(folder_), (Files{{"SN1_main.log", "the phone is in test mode\n"},
                                     {"SN1_modem.log", "the modem is ready\n"}}));
}

TEST(LogArchiveTest, SplitsWhatIsOddButWhole) {
  const ScratchFolder folder;
  const std::string longest(64, 'n');
  std::string archive = "aplog_start is only a word here: " +
                        Section("mdlog", {{"a_MDDB_1", Pattern(5 << 20)}, {longest, ""}});
  archive.replace(archive.size() - 20, 9, Word(-1) + "other");
  archive += Section("GPSlog", {}) + Section("FWlog", {{"log", "x"}});
  archive += Section("aplog", {{"log", "of another logger"}});
  EXPECT_TRUE(
      extractLogFile_s(folder.Write("archive", archive).c_str(), "p", folder.path().c_str()));
  EXPECT_TRUE(FilesIn(folder) == (Files{{"a_MDDB_1", Pattern(5 << 20)},
                                        {"p_" + longest, ""},
                                        {"p_log", "x"},
                                        {"p_2_log", "of another logger"}}));
}

TEST(LogArchiveTest, KeepsADamagedOneAndWritesNowhereElse) {
  const ScratchFolder folder;
  const std::string first = Section("mdlog", {}), whole = first + Section("aplog", {{"a", "text"}});
  std::vector<std::string> damaged = {
      "\0"s + whole, first + Section("other", {}),
      first + Field("aplog_start", 16) + Word(-1) + Field("aplog_end", 16),
      first + Field("aplog_start", 16) + Word(201)};
  for (std::size_t size = 0; size < whole.size(); ++size) {
    if (size != first.size()) damaged.push_back(whole.substr(0, size));
  }
  for (const char* name : {"", ".", "..", "../a", "..\\a", "/tmp/a", "sub/a"})
    damaged.push_back(Section("mdlog", {{name, "x"}}));
  sys::MakeFolders(folder / "out/sub");
  for (const std::string& archive : damaged) {
    EXPECT_FALSE(extractLogFile_s(folder.Write("archive", archive).c_str(), nullptr,
                                  (folder / "out").c_str()))
        << archive.size();
    EXPECT_EQ(FilesIn(folder), (Files{{"archive", archive}, {"out", "no file"}}));
    EXPECT_EQ(sys::ReadWholeFile(folder / "out/a").value_or("text"), "text");
  }
  EXPECT_TRUE(sys::ListFolder(folder / "out/sub").empty());

  const std::string namesake = Section("mdlog", {{"archive", "x"}});
  EXPECT_FALSE(
      extractLogFile_s(folder.Write("archive", namesake).c_str(), nullptr, folder.path().c_str()));
  EXPECT_EQ(sys::ReadWholeFile(folder / "archive"), namesake);
}

}  // namespace
