// Signed and enciphered images, from their files to the storage.
#include <fcntl.h>
#include <gmock/gmock.h>
#include <unistd.h>

#include <future>

#include "BurnkitLib/crypto/digital_signature_utility.h"
#include "BurnkitLib/recorded_log.h"
#include "BurnkitLib/scoped_settings.h"
#include "BurnkitLib/session.h"
#include "simulator/chip/secure_files.h"
#include "support/bytes.h"

namespace burnkit {
namespace {

namespace chip = simulator::chip;
using chip::Command;
using chip::Enciphering;
using chip::Signing;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::SizeIs;

constexpr uint64_t kAddress = 0x100000;

std::span<const uint8_t> Span(const std::string& text) {
  return {reinterpret_cast<const uint8_t*>(text.data()), text.size()};
}

std::string With(std::string image, size_t offset, const char* hex) {
  return image.replace(offset, Bytes(hex).size(), Bytes(hex));
}

// Checks the simulator's signatures, with the key that the agent has told.
class Verifier : public Auth_Wrapper {
 public:
  void Auth_Init_Key(std::span<const uint8_t> n, std::span<const uint8_t> e) override {
    BuildRsaKeyRecord({{e.begin(), e.end()}, {n.begin() + 128, n.end()}}, &m_key);
  }
  int Auth_Hash(std::span<const uint8_t> data, std::span<uint8_t> digest) override {
    const auto found = Hash(digest.size() == 20 ? HashKind::HashSHA1 : HashKind::HashSHA256, data);
    if (found.size() != digest.size()) return -1;
    std::ranges::copy(found, digest.begin());
    return 0;
  }
  int Auth_Verify(std::span<const uint8_t> data, std::span<const uint8_t> signature) override {
    std::vector<uint8_t> plain, expected = Hash(HashKind::HashSHA256, data);
    rsa_block_process(m_key, RsaDirection::kDecrypt, SwapLimbBytes(signature), 63, &plain);
    expected.insert(expected.begin(), 126 - expected.size(), 0);
    return SwapLimbBytes(plain) == expected ? 0 : -1;
  }

 private:
  RsaKeyRecord m_key;
};

struct SecureSession : Session {
  explicit SecureSession(chip::Options options = {}) : Session(AtAgent(std::move(options))) {
    Attach();
    ft->m_sec_handle.SetAuthWrapper(std::make_unique<Verifier>());
  }
  static chip::Options AtAgent(chip::Options options) {
    options.stage = chip::Stage::kAgent;
    return options;
  }
  // With the byte behind it, which must be untouched.
  bool Holds(uint64_t address, const std::string& content) {
    return target.Storage(EMMC_PART_USER).Read(address, content.size() + 1) == content + '\0';
  }
};

class SignedImageThreads : public testing::Test {
 protected:
  const ScopedSettings settings{std::string(chip::kTargetSettings) + "ImageKey=" + chip::kImageKey};
  const std::string content = chip::Image(250000);
  ScratchFolder folder;
};

TEST_F(SignedImageThreads, ArrivesAsItsContent) {
  std::vector<std::string> images = {Signing{.version = 3, .for_fastboot = true}.Bytes(content)};
  for (const int version : {1, 2, 3, 4}) {
    const std::string image = Signing{.version = version}.Bytes(content);
    images.push_back(image);
    images.push_back(Enciphering{.engine = 0, .offset = 100}.Bytes(image));
    images.push_back(Enciphering{.engine = 1, .resets = version > 2}.Bytes(image));
  }
  const RecordedLog log;
  for (const bool secure : {false, true}) {
    SecureSession session({.secure_download = secure});
    session.layout.m_checksum_level = 3;
    for (size_t i = 0; i < images.size(); ++i) {
      session.AddImage("image" + std::to_string(i), kAddress * (i + 1), images[i]);
    }
    ASSERT_EQ(session.Download(), S_DONE);
    for (size_t i = 0; i < images.size(); ++i) {
      EXPECT_TRUE(session.Holds(kAddress * (i + 1), content)) << i;
    }
    // The lengths of name, header, signature and extensions, with type and address between them.
    const auto shown = session.target.Requests(Command::kCheckImage);
    ASSERT_THAT(shown, SizeIs(images.size()));
    EXPECT_THAT(shown[0], ElementsAre(0x44, 6, 0x66, 1, 0x11, 64, 0x55, kAddress, 0x22, 128, 0x77,
                                      12 + 16 + 2 * 52 + 8, 0x33));
    EXPECT_THAT(shown[1],
                ElementsAre(0x44, 6, 0x66, 1, 0x11, 64, 0x55, 2 * kAddress, 0x22, 148, 0x33));
    EXPECT_THAT(session.target.Requests(Command::kKeepSecurityInfo), SizeIs(secure));
    if (secure) {
      EXPECT_THAT(session.target.Requests(Command::kAskBypass).at(0),
                  ElementsAre(kAddress, images[0].size() - 1));
    }
  }
  EXPECT_THAT(log.text, HasSubstr("Image is encrypted"));
  EXPECT_THAT(log.text, Not(HasSubstr(std::string(chip::kImageKey, 8))));
}

TEST_F(SignedImageThreads, IsSharedByDownloadsAndConnectionsAlsoWhenLarge) {
  std::string large;
  while (large.size() <= FileLoadUnit::kLargestInMemory) large += content;
  const std::string path = folder / "layout.txt";
  folder.Write("layout.txt", chip::Layout{{{"LARGE", "large.img", large.size()},
                                           {"PLAIN", "plain.img", large.size()},
                                           {"SMALL", "small.img", content.size()},
                                           {"LAST", "NONE", 0x1000}}}
                                 .Text());
  // They fit their partitions only without their security data.
  folder.Write("large.img",
               Enciphering{.engine = 1, .offset = 70}.Bytes(Signing{.version = 2}.Bytes(large)));
  const std::string plain = Signing{}.Bytes(large);
  folder.Write("plain.img", plain);
  folder.Write("small.img", Enciphering{.offset = 64}.Bytes(Signing{.version = 1}.Bytes(content)));
  DL_HANDLE layout;
  ASSERT_EQ(DL_LoadScatter(&layout, path.c_str(), nullptr), S_DONE);
  ASSERT_EQ(DL_AutoLoadRomImages(&layout, path.c_str()), S_DONE);
  // The caller knows the file's sum; the download compares the content's.
  RomChecksumArg verify{};
  verify.m_index = 2;
  verify.m_chksum = CalcCheckSum16(Span(plain));
  ASSERT_EQ(DL_VerifyROMMemBuf(&layout, &verify, 0), S_DONE);
  EXPECT_TRUE(layout.m_rom_list[2].m_checksum.IsMatch(CalcCheckSum16(Span(large))));

  SecureSession first({.packet_length = 1 << 20}), second({.packet_length = 100000});
  first.arg.m_dl_handle = second.arg.m_dl_handle = &layout;
  auto other = std::async(std::launch::async, [&] { return second.Download(); });
  EXPECT_EQ(first.Download(), S_DONE);
  EXPECT_EQ(other.get(), S_DONE);
  EXPECT_TRUE(first.Holds(kAddress, large + large + content));
  EXPECT_TRUE(second.Holds(kAddress, large + large + content));

  layout.m_rom_list[1].m_enable = layout.m_rom_list[2].m_enable = false;
  first.target.Storage(EMMC_PART_USER).Clear(0, 1 << 30);
  EXPECT_EQ(first.Download(), S_DONE);
  EXPECT_TRUE(first.Holds(kAddress + 2 * large.size(), content));
}

TEST_F(SignedImageThreads, IsRefusedWithItsReason) {
  const std::string v2 = Signing{.version = 2}.Bytes(content), v4 = Signing{}.Bytes(content);
  const std::string enciphered = Enciphering{}.Bytes(v4);
  const size_t crypto = 64 + content.size() + 128, fragment = crypto + 12, entry = fragment + 16;
  const std::pair<std::string, STATUS_E> kCases[] = {
      {With(v2, 5000, "00 01"), 6046},
      {With(v4, 200000, "00 01"), 6046},
      {With(v4, entry + 40, "00 01"), 6046},
      {With(v2, 60, "80").substr(0, v2.size() - 2), 6048},
      {With(v2, 52, "FFFFFFFF"), 6048},
      {With(v2, 56, "FFFFFFFF"), 6048},
      {With(v4, 56, "FFFFFFFF FFFFFFFF"), 6048},
      {With(v4, fragment, "00"), 6045},
      {With(v4, fragment + 8, "00000000"), 6047},
      {With(v4, fragment + 12, "FFFFFFFF"), 6048},
      {With(v4, crypto + 8, "09"), 6047},
      {With(v4, crypto + 9, "09"), 6047},
      {With(v4, entry + 8, "04"), 6047},
      {With(v4, entry + 16, "FFFFFFFF FFFFFFFF"), 6048},
      {With(v4, entry + 24, "00000000"), 6047},
      {Signing{.version = 3, .sparse_data = v4.substr(0, 100)}.Bytes(content), 6056},
      {"BFBF" + content, 6045},
      {Enciphering{}.Bytes(content), 6045},
      {With(enciphered, 52, "18000000"), 6108},
      {With(enciphered, 56, "02"), 6110},
      {With(enciphered, 48, "F0FFFFFF"), 6113},
  };
  for (int i = 0; const auto& [image, expected] : kCases) {
    SecureSession session;
    session.AddImage("plain", kAddress, content);
    session.AddImage("boot", 2 * kAddress, image);
    EXPECT_EQ(session.Download(), expected) << i++;
    EXPECT_THAT(session.target.Requests(Command::kWriteImage), IsEmpty());
  }
}

// Its cipher hides that it is sparse, and so how long it is on the storage.
TEST_F(SignedImageThreads, MustFitItsPartitionOnceItIsDeciphered) {
  const std::string sparse = chip::SparseImage{{{chip::SparseImage::kFill, 3, "abcd"}}}.Bytes();
  const std::string image = Enciphering{}.Bytes(Signing{}.Bytes(sparse));
  for (const uint64_t room : {0x2000, 0x3000}) {
    SecureSession session;
    session.AddImage("system", kAddress, image);
    session.layout.m_rom_list.back().m_must_fit = true;
    session.layout.m_rom_list.back().m_partition_size = room;
    session.AddImage("data", kAddress + room, content);
    EXPECT_EQ(session.Download(), room < 0x3000 ? S_NOT_ENOUGH_STORAGE_SPACE : S_DONE);
    EXPECT_THAT(session.target.Requests(Command::kWriteImage), SizeIs(room < 0x3000 ? 0 : 2));
  }
}

// Whichever of the host's reads fails.
TEST_F(SignedImageThreads, IsNeverTakenForAPlainOne) {
  struct Server {
    std::string image;
    int reads_left;
  };
  FileCallbacks callbacks;
  callbacks.get_file_len = [](const char*, uint64_t* length, void* server) {
    *length = static_cast<Server*>(server)->image.size();
    return 0;
  };
  callbacks.read_file_by_package = [](const char*, uint64_t offset, uint8_t* buffer,
                                      uint32_t length, void* arg) {
    Server& server = *static_cast<Server*>(arg);
    server.image.copy(reinterpret_cast<char*>(buffer), length, offset);
    return server.reads_left-- == 0 ? -1 : 0;
  };
  for (int reads = 0; reads < 30; ++reads) {
    Server server{Signing{}.Bytes(content), reads};
    callbacks.get_file_len_arg = callbacks.read_file_by_package_arg = &server;
    SecureSession session;
    session.AddImage("boot", kAddress, content);
    FileLoadUnit& file = session.layout.m_rom_list.back().m_flu;
    file.SetCallback(callbacks);
    ASSERT_EQ(file.ReferToPackage("http://host/boot.img"), S_DONE);
    const STATUS_E result = session.Download();
    EXPECT_TRUE(result != S_DONE || session.Holds(kAddress, content)) << reads;
  }
}

TEST_F(SignedImageThreads, HasNoCutThatPasses) {
  const std::string image = Signing{.sparse_data = "sparse"}.Bytes(chip::Image(30));
  Verifier verifier;
  for (size_t size = 1; size < image.size(); ++size) {
    const std::vector<uint8_t> cut(image.begin(), image.begin() + size);  // for the sanitizer
    FileLoadUnit file;
    file.LoadBuf(cut);
    SecurityInfo info;
    EXPECT_EQ(Secure_USB_Authenticate_Image(verifier, &file, &info), 6048) << size;
    EXPECT_EQ(WithoutSecurityData(file).length(), size);
  }
}

TEST_F(SignedImageThreads, IsUpToTheAgentToo) {
  const std::string image = Signing{}.Bytes(content);
  const struct {
    const std::string& image;
    Command command;
    int answer;
    const char* instead;
    STATUS_E expected;
  } kCases[] = {
      {content, Command::kAskBypass, 3, "42424242", S_DONE},
      {image, Command::kAskBypass, 3, "42424242", 6041},
      {image, Command::kAskBypass, 3, "45454545", 6016},
      {content, Command::kAskBypass, 3, "12345678", 6045},
      {image, Command::kCheckImage, 2, "A5", 6050},
      {image, Command::kCheckImage, 8, "00004444", 6058},
      {image, Command::kCheckImage, 8, "00000000", 6059},
      {image, Command::kKeepSecurityInfo, 1, "000017B8", 6072},
      {image, Command::kKeepSecurityInfo, 1, "00000001", 4014},
  };
  for (const auto& test : kCases) {
    SecureSession session({.secure_download = true});
    session.AddImage("boot", kAddress, test.image);
    session.target.Spoil(test.command, test.answer, {.instead = Bytes(test.instead)});
    EXPECT_EQ(session.Download(), test.expected) << test.instead;
  }
}

TEST_F(SignedImageThreads, TakesTheKeyOfHandleFileOrSettings) {
  const std::string image = Enciphering{}.Bytes(Signing{}.Bytes(content));
  const std::string other(32, 'x');
  folder.Write("right.ini",
               "FORCE_DEC = TRUE\nCUSTOM_AES_256 = " + std::string(chip::kImageKey) + '\n');
  folder.Write("wrong.ini", "CUSTOM_AES_256 = " + other);
  // The setting takes no path with blanks, which the folder may have.
  const int opened = open(folder.path().c_str(), O_PATH);
  const std::string plain = "/proc/self/fd/" + std::to_string(opened);
  const std::string right = plain + "/right.ini", wrong = plain + "/wrong.ini";
  const struct {
    std::string settings, handle;
    const std::string& image;
    STATUS_E expected;
  } kCases[] = {
      {"", "", image, 6110},
      {"ImageKeyFile=" + right + "\nImageKey=" + other, "", image, S_DONE},
      {"ImageKeyFile=" + wrong, right, image, S_DONE},
      {"ImageKeyFile=" + right, wrong, image, 6045},
      {"", right, content, 6119},
  };
  for (const auto& test : kCases) {
    const ScopedSettings own(test.settings);
    IMGDEC_HANDLE key;
    key.Load(test.handle.c_str());
    SecureSession session;
    EXPECT_EQ(Burnkit_DecryptImage_Config(session.ft, &key), S_DONE);
    session.AddImage("boot", kAddress, test.image);
    EXPECT_EQ(session.Download(), test.expected) << test.settings;
  }
  close(opened);
}

TEST_F(SignedImageThreads, CannotBeProvedByTheLibraryItself) {
  for (const int version : {1, 4}) {
    Session session({.stage = chip::Stage::kAgent});
    session.Attach();
    const std::string image = Signing{.version = version}.Bytes(content);
    session.AddImage("boot", kAddress, image);
    EXPECT_EQ(session.Download(), 6047);
    EXPECT_THAT(session.target.Requests(Command::kWriteImage), IsEmpty());
  }
}

TEST(SecureAgentTest, TakesNoBootLoaderOfAnotherProjectOrAnOlderVersion) {
  const std::tuple<const char*, const char*, bool, STATUS_E> kCases[] = {
      {"04", "simulated", true, S_DONE},
      {"03", "simulated", true, 6124},
      {"03", "simulated", false, S_DONE},
      {"04", "another", false, 6124},
  };
  SecureSession session({.secure_download = true});
  for (const auto& [version, project, is_written, expected] : kCases) {
    std::string loader = With("...AND_ROMINFO_v" + std::string(23, '\0'), 19, version) + project;
    loader.resize(100);
    session.layout.m_rom_list[0].m_flu.LoadBuf(Span(loader));
    session.layout.m_rom_list[0].m_enable = is_written;
    EXPECT_EQ(session.ft->m_sec_handle.onPreloaderWillBeDownloaded(session.layout), expected);
  }
  uint32_t version = 0;
  EXPECT_EQ(Burnkit_GetPLSecVersion(session.ft, &version), S_DONE);
  EXPECT_EQ(version, 4u);
}

TEST(SecureAgentTest, KnowsAnUnlockedReadOnlyImage) {
  const std::string unlocked = With(With("SSSS" + std::string(428, '\0'), 80, "48484848"), 176,
                                    "57575757 01000000 02000000");
  const std::string fastboot = "BFBF" + std::string(0x4000 - 4, '\0');
  const std::pair<std::string, int> kCases[] = {
      {unlocked, 0},
      {fastboot + unlocked, 0},
      {With(unlocked, 0, "00"), 1},
      {With(unlocked, 80, "00"), 2},
      {With(unlocked, 180, "00"), 3},
      {With(unlocked, 184, "03"), 4},
      {"SS", -1},
      {fastboot, -2},
      {unlocked.substr(0, 127), -3},
      {unlocked.substr(0, 431), -4},
  };
  DL_HANDLE layout;
  layout.m_rom_list.resize(1);
  for (const auto& [image, expected] : kCases) {
    layout.m_rom_list[0].m_flu.LoadBuf(Span(image));
    EXPECT_EQ(DL_CheckSecUnlockSecro(&layout, 0), expected);
  }
  EXPECT_EQ(DL_CheckSecUnlockSecro(&layout, 1), 1002);
}

}  // namespace
}  // namespace burnkit
