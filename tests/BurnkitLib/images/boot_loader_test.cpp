// Boot loaders: their headers and proofs, their extensions, and how they are sent.
#include "BurnkitLib/images/boot_loader.h"

#include <gmock/gmock.h>

#include "BurnkitLib/crypto/rsa.h"
#include "BurnkitLib/host/last_error.h"
#include "BurnkitLib/session.h"
#include "BurnkitLib/storage/boot_loader_download.h"
#include "simulator/chip/file_fields.h"
#include "support/scratch_folder.h"

namespace burnkit {
namespace {

namespace chip = simulator::chip;
using chip::Number;
using chip::Preloader;
using testing::ElementsAre;

// The bytes must outlive it.
RomFile Loader(const std::string& bytes, const char* name = "PRELOADER") {
  RomFile rom;
  rom.m_name = name;
  rom.m_rom_type = SV5_BL_BIN;
  rom.m_enable = true;
  rom.m_flu.LoadBuf({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()});
  return rom;
}

STATUS_E Check(const std::string& bytes, const char* name = "PRELOADER", uint32_t chip_type = 140) {
  RomFile rom = Loader(bytes, name);
  return UpdateRomFileInfoByPreloader(&rom, chip_type, nullptr);
}

std::string Changed(std::string bytes, ptrdiff_t offset) {
  bytes[offset < 0 ? bytes.size() + offset : offset] ^= 1;
  return bytes;
}

// With the exponent 1 a signature is its own plain text.
std::string KeyHeader() {
  RsaKeyRecord key{.exponent_limbs = 1, .modulus_limbs = 64, .CutLen = 64, .exponent = {1}};
  std::fill_n(key.modulus.begin(), 128, 0xFF);
  return Preloader::Header(3, {key.bytes().begin(), key.bytes().end()});
}

std::string AntiClone(uint32_t length) {
  return Preloader::Header(2, Number(0x0100, 4) + Number(16, 4) + Number(length, 4));
}

TEST(BootLoaderTest, IsProvedByItsHeadersHashAndSignature) {
  const std::string plain = Preloader{}.Bytes();
  const std::string signed_only = Preloader{.more_headers = KeyHeader(), .proof = 2}.Bytes();
  const std::string both = Preloader{.more_headers = KeyHeader(), .proof = 3}.Bytes();
  const std::tuple<const char*, std::string, STATUS_E> kCases[] = {
      {"hash", plain, S_DONE},
      {"signature", signed_only, S_DONE},
      {"both", both, S_DONE},
      {"content changed", Changed(plain, 5000), S_DL_BL_HASH_MISMATCH},
      {"signed content changed", Changed(signed_only, 5000), S_DL_BL_SIG_MISMATCH},
      {"signature changed", Changed(both, -128), S_DL_BL_SIG_MISMATCH},
      {"no key", Preloader{.proof = 2}.Bytes(), S_DL_BL_SIG_FAIL},
      {"short key", Preloader{.more_headers = Preloader::Header(3, "key!")}.Bytes(),
       S_DL_PC_BL_INVALID_BL_SEC_K},
      {"no proof", Changed(plain, 27), S_DL_BL_SIG_TYPE_UNSUPPORTED},
      {"proof longer than the file", Changed(plain, 47), S_DL_BL_HASH_FAIL},
      {"cut", plain.substr(0, plain.size() - 2), S_DL_PC_BL_INVALID_GFH_FILE_INFO},
      {"no headers", "12", S_DL_PC_BL_INVALID_GFH_FILE_INFO},
      {"no GFH_BL_INFO", Changed(plain, 63), S_DL_PC_BL_INVALID_GFH_BL_INFO},
      {"bound beyond its end", Preloader{.more_headers = AntiClone(1 << 20)}.Bytes(),
       S_DL_PC_BL_INVALID_GFH_ANTI_CLONE},
  };
  for (const auto& [what, bytes, expected] : kCases) {
    EXPECT_EQ(Check(bytes), expected) << what;
    EXPECT_EQ(Check(bytes, "PRELOADER", 180), S_DONE) << what;
  }
  EXPECT_EQ(Check(plain, "DSP_BL"), S_DL_PC_BL_INVALID_GFH_FILE_INFO);
  EXPECT_EQ(Check(Changed(Preloader{.file_type = 3}.Bytes(), 5000), "DSP_BL"), S_DONE);
}

TEST(BootLoaderTest, NoChangedByteOfItsHeadersGoesUnnoticed) {
  const std::string whole =
      Preloader{.more_headers = AntiClone(64), .content = chip::Image(100)}.Bytes();
  ASSERT_EQ(Check(whole), S_DONE);
  for (size_t i = 0; i < 88; ++i) {
    std::string bytes = whole;
    bytes[i] ^= 0x80;
    EXPECT_NE(Check(bytes), S_DONE) << i;
    EXPECT_NE(Check(whole.substr(0, i + 1)), S_DONE) << i;
  }
}

TEST(BootLoaderTest, AnExtensionIsForSomeRevisionsOfAChip) {
  const struct {
    uint16_t code, sub, hw, sw;
    uint32_t version;
    bool fits;
  } kCases[] = {
      {0x2630, 0x8A00, 0xCB00, 0xE201, 1, true},
      {0x2630, 0x8A00, 0xCA00, 0xE100, 1, false},
      {0x2630, 0x8A00, 0xCB00, 0xE201, 0x8A00E202, false},
      {0x2630, 0x8B00, 0xCB00, 0xE100, 1, false},
      {0x2630, 0x8B00, 0xCB00, 0xE100, 0x8B00E100, true},
      {0x2630, 0x8B00, 0xCB00, 0xE100, 0x8B00E201, false},
      {0x2640, 0x8B00, 0xCA00, 0xE100, 0x8B00E201, true},
      {0x2660, 0x8A00, 0xCA01, 1, 0x8A000001, true},
      {0x2660, 0x8A00, 0xCA01, 1, 0x8A000000, false},
      {0x2690, 0x8A00, 0xCA00, 0, 0x8A000000, false},
  };
  for (const auto& [code, sub, hw, sw, version, fits] : kCases) {
    BBChipID chip;
    chip.DigitalDie = {hw, sw, code, sub};
    EXPECT_EQ(CheckPreloaderExtVer(chip, version), fits) << std::hex << code << ' ' << version;
  }
}

class BootLoaderDownloadTest : public testing::Test {
 protected:
  BootLoaderDownloadTest() {
    session.Attach();
    layout.m_storage_type = HW_STORAGE_EMMC;
    chip.DigitalDie = {0xCA00, 0, 0x2660, 0x8A00};
  }
  void Add(const std::string& bytes, const char* name, uint32_t part, uint64_t address) {
    RomFile rom = Loader(bytes, name);
    ASSERT_EQ(UpdateRomFileInfoByPreloader(&rom, 180, nullptr), S_DONE);
    rom.m_part_id = part;
    rom.m_begin_addr = address;
    rom.m_partition_size = 0x40000;
    layout.m_rom_list.push_back(rom);
  }
  STATUS_E Send() { return CMD_DownloadBootLoader(session.ft->m_da_cmd, layout, 0, chip, {}); }
  auto Passes() { return session.target.Requests(chip::Command::kWriteBootLoaders); }

  Session session{{.stage = chip::Stage::kAgent}};
  Layout layout;
  BBChipID chip;
};

TEST_F(BootLoaderDownloadTest, AnnouncesEachWithItsProfileAndTheExtensionLast) {
  const std::string own =
      Preloader{.file_type = 9, .file_version = 0x8A000000, .content = "own!"}.Bytes();
  const std::string other = Preloader{.file_type = 9, .file_version = 0x8A000001}.Bytes();
  const std::string preloader =
      Preloader{.more_headers = AntiClone(64), .content = own + other}.Bytes();
  const std::string bare = "no headers";
  Add(preloader, "PRELOADER", EMMC_PART_BOOT1, 0);
  Add(bare, "OFF", EMMC_PART_BOOT1, 0x30000);
  Add(bare, "BARE", EMMC_PART_BOOT1, 0x40000);
  layout.m_rom_list[1].m_enable = false;
  ASSERT_EQ(Send(), S_DONE);
  const std::vector<uint64_t> expected = {
      32,   8192, 5, 4,                                                                     //
      0x5A, 5,    1, 0,       0x30000, 1, 0x40000, 1, 88 + 16, 64, preloader.size(), 0, 0,  //
      0xA5,                                                                                 //
      0x5A, 5,    0, 0x40000, 0x80000, 0, 0,       0, 0,       0,  bare.size(),      0, 0,  //
      0x5A, 5,    9, 0,       0x80000, 1, 0x40000, 0, 68,      0,  own.size(),       0, 0};
  EXPECT_THAT(Passes(), ElementsAre(expected));
  EXPECT_EQ(session.target.Storage(EMMC_PART_BOOT1).Read(0, own.size()), own);
}

TEST_F(BootLoaderDownloadTest, TakesAPassForEachBootPart) {
  const std::string first = "1", second = "22", third = "333";
  Add(first, "PRELOADER", 10, 0);
  ASSERT_EQ(Send(), S_DONE);
  layout.m_rom_list[0].m_part_id = EMMC_PART_BOOT1;
  Add(second, "COPY", EMMC_PART_BOOT2, 0);
  ASSERT_EQ(Send(), S_DONE);
  Add(third, "BEHIND_THE_COPY", EMMC_PART_BOOT2, 0x40000);
  EXPECT_EQ(Send(), S_INVALID_ARGUMENTS);
  std::vector<uint64_t> sizes;
  for (const auto& pass : Passes()) sizes.push_back(pass.at(14));
  EXPECT_THAT(sizes, ElementsAre(1, 1, 1, 2));
}

TEST(BootLoaderTest, TwoOfAKindMustLieInDifferentParts) {
  const std::string bytes = Preloader{}.Bytes();
  DL_HANDLE dl;
  dl.m_rom_list = {Loader(bytes), Loader(bytes, "COPY")};
  for (RomFile& rom : dl.m_rom_list) {
    rom.m_end_addr = 1;
    UpdateRomFileInfoByPreloader(&rom, 140, nullptr);
  }
  EXPECT_EQ(dl.IsReady(nullptr, false), S_DL_PC_BL_FILE_TYPE_IS_DUPLICATED);
  EXPECT_THAT(GetLastErrorMessage(), testing::HasSubstr("the same m_file_type (0x0001)"));
  dl.m_rom_list[1].m_part_id = EMMC_PART_BOOT2;
  EXPECT_EQ(dl.IsReady(nullptr, false), S_DONE);
}

TEST(BootLoaderTest, OneBesideTheLayoutIsReplacedOnlyByAGoodOne) {
  const ScratchFolder folder;
  const std::string first = folder.Write("first", Preloader{}.Bytes());
  const std::string second = folder.Write("second", Preloader{.content = "12"}.Bytes());
  DL_HANDLE dl;
  BL_INFO info;
  EXPECT_EQ(DL_BL_IsReady(&dl, &info, 1), S_DONE);
  EXPECT_EQ(DL_BL_GetInfo(&dl, &info), S_BKHND_FILE_IS_NOT_LOADED_YET);
  EXPECT_EQ(DL_BL_Load(&dl, first.c_str()), S_DONE);
  EXPECT_EQ(DL_BL_Load(&dl, second.c_str()), S_DONE);
  EXPECT_EQ(DL_BL_Load(&dl, folder.Write("bad", Changed(Preloader{}.Bytes(), -33)).c_str()),
            S_DL_INVALID_BOOTLOADER);
  EXPECT_EQ(DL_BL_EXT_Load(&dl, folder.Write("ext", "\x01\x02\x03\x04\x10").c_str()), S_DONE);
  std::filesystem::last_write_time(second, {});
  ASSERT_EQ(DL_BL_IsReady(&dl, &info, 1), S_BKHND_FILE_IS_UPDATED);
  EXPECT_EQ(info.m_filepath, second);
  EXPECT_EQ(info.m_filesize, 572u);
  EXPECT_EQ(info.m_ext_filesize, 8u);
  EXPECT_EQ(info.m_ext_chksum, 0x04030201u ^ 0xFF10u);
}

}  // namespace
}  // namespace burnkit
