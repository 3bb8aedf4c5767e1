// Single commands to a boot ROM, and chips that want to be convinced.
#include <gmock/gmock.h>

#include "BurnkitLib/recorded_log.h"
#include "BurnkitLib/scoped_settings.h"
#include "BurnkitLib/security/sla_sv1.h"
#include "BurnkitLib/session.h"
#include "System/serial.h"
#include "System/system.h"
#include "support/bytes.h"

namespace burnkit {
namespace {

using simulator::chip::Command;
using simulator::chip::kTargetSettings;
using simulator::chip::Options;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

const uint8_t* Data(const std::string& text) {
  return reinterpret_cast<const uint8_t*>(text.data());
}

// A chip on a port that the caller has opened.
struct OpenChip : Session {
  explicit OpenChip(Options options = {}) : Session(std::move(options)) {}
  ~OpenChip() {
    Brom_Destroy(&brom);
    sys::CloseHandle(port);
  }
  STATUS_E Create() {
    return Brom_Create(&brom, port, AUTO_DETECT_BBCHIP, AUTO_DETECT_EXT_CLOCK, 115200, &stop, 20000,
                       0, &result);
  }

  const sys::Handle port = sys::OpenSerial(target.Device());
  BRom_Base* brom = nullptr;
  BOOT_RESULT result;
};

// Signs by turning the challenge round, as the simulated chip expects.
struct Signer {
  static int Sign(void* self, const uint8_t* challenge, uint32_t length, uint8_t** response,
                  uint32_t* size) {
    Signer& signer = *static_cast<Signer*>(self);
    signer.seen.assign(challenge, challenge + length);
    signer.response.assign(signer.seen.rbegin(), signer.seen.rend());
    signer.response[0] += signer.error;
    *response = reinterpret_cast<uint8_t*>(signer.response.data());
    *size = length;
    return 0;
  }
  static int End(void* self, uint8_t*) { return ++static_cast<Signer*>(self)->ends; }

  char error = 0;
  std::string seen = {}, response = {};
  int ends = 0;
};

TEST(BootRomExportTest, MovesWordsAndRunsCode) {
  OpenChip chip;
  ASSERT_EQ(chip.Create(), S_DONE);
  EXPECT_EQ(chip.result.m_bbchip_type, 140u);
  const uint32_t dwords[] = {0x11223344, 0x55667788};
  uint16_t words[] = {0xAABB, 0}, sum = 0;
  uint32_t dword = 0;
  EXPECT_EQ(Brom_Write32Cmd(chip.brom, chip.port, 0x100, dwords, 2), S_DONE);
  EXPECT_EQ(Brom_Write16Cmd(chip.brom, chip.port, 0x102, words, 1), S_DONE);
  EXPECT_EQ(Brom_Read16Cmd(chip.brom, chip.port, 0x104, words, 2), S_DONE);
  EXPECT_EQ(Brom_Read32Cmd(chip.brom, chip.port, 0x100, &dword, 1), S_DONE);
  EXPECT_EQ(Brom_Checksum16Cmd(chip.brom, chip.port, 0x104, 2, &sum), S_DONE);
  EXPECT_EQ(std::tie(words[0], words[1], dword, sum),
            std::tuple(0x7788, 0x5566, 0xAABB3344, 0x22EE));

  EXPECT_EQ(Brom_Read32Cmd(chip.brom, chip.port + 1, 0x100, &dword, 1), 1002);
  EXPECT_EQ(Brom_Read32Cmd(chip.brom, chip.port, 0x100, nullptr, 1), 1002);
  chip.target.Spoil(Command::kRead32, 5, {.instead = Bytes("1234")});
  EXPECT_EQ(Brom_Read32Cmd(chip.brom, chip.port, 0x100, &dword, 1), 2014);
  chip.stop = BOOT_STOP;
  EXPECT_EQ(Brom_Read32Cmd(chip.brom, chip.port, 0x100, &dword, 1), 1000);
  chip.stop = 0;

  const std::string code = "code!";
  BROM_DATA_BLOCKS blocks{11, {{0x2000, Data(code), 5, 0}, {0x3000, Data(code), 5, 0}}};
  EXPECT_EQ(Brom_DownloadData(chip.brom, chip.port, &blocks, {}, {}, {}, {}), 2004);
  blocks.m_block_count = 2;
  EXPECT_EQ(Brom_DownloadData(chip.brom, chip.port, &blocks, {}, {}, {}, {}), S_DONE);
  EXPECT_EQ(chip.target.Memory().Read(0x2000, 5), code);
  // The status is the boot ROM's, whatever the address looks like.
  EXPECT_EQ(Brom_JumpCmd(chip.brom, chip.port, 0x3000, 0), 2007);
  EXPECT_EQ(Brom_JumpCmd(chip.brom, chip.port, 0x2000, 0), S_DONE);
}

TEST(BootRomExportTest, WorksOnAConnection) {
  Session session;
  ASSERT_EQ(session.FindChip(), S_DONE);
  const std::string code = "code";
  BROM_DOWNLOAD_ARG upload{};
  upload.m_baseaddr = 0x2000;
  upload.m_data = Data(code);
  upload.m_data_len = 4;
  const BROM_JUMP_ARG jump{{}, 0x2000};
  EXPECT_EQ(Brom_DownloadData_Ex(session.ft, &upload, 0), S_DONE);
  EXPECT_EQ(Brom_JumpCmd_Ex(session.ft, &jump, 1), S_DONE);
  BRom_Base* brom = session.ft->m_brom.get();
  EXPECT_EQ(Brom_DisConnect(&brom, &session.ft), S_DONE);
  EXPECT_FALSE(brom || session.ft);
}

TEST(SecuredChipTest, WantsCertificateFileAndChallenge) {
  const std::string certificate = "certificate", auth = Bytes("04000000 01") + std::string(1071, 0);
  const std::tuple<std::string, std::string, char, STATUS_E> kCases[] = {
      {certificate, auth, 0, S_DONE},
      {"another", auth, 0, 6028},
      {certificate, "another", 0, 6029},
      {certificate, auth, 1, 6004},
  };
  const RecordedLog log;
  for (const auto& [wanted_certificate, wanted_auth, error, expected] : kCases) {
    AUTH_HANDLE auth_handle;
    SCERT_HANDLE certificate_handle;
    Session session({.security = 7, .certificate = wanted_certificate, .auth_file = wanted_auth});
    ASSERT_EQ(auth_handle.LoadBuf({Data(auth), auth.size()}), S_DONE);
    certificate_handle.LoadBuf({Data(certificate), certificate.size()});
    Signer signer{error};
    auto& arg = session.arg.m_boot_arg;
    arg.m_auth_handle = &auth_handle;
    arg.m_scert_handle = &certificate_handle;
    arg.m_cb_sla_challenge = Signer::Sign;
    arg.m_cb_sla_challenge_end = Signer::End;
    arg.m_cb_sla_challenge_arg = arg.m_cb_sla_challenge_end_arg = &signer;
    EXPECT_EQ(session.Connect(), expected);
    const bool is_challenged = expected == S_DONE || expected == 6004;
    EXPECT_EQ(signer.seen, is_challenged ? "qZ#72kxW$9Bmv48T" : "");
    EXPECT_EQ(signer.ends, is_challenged);
  }
  EXPECT_THAT(log.text, HasSubstr("SLA Challenge procedure Pass!"));
  for (const char* secret : {"Zq7#", "qZ#7", "5A 71 37", "71 5A 23"}) {
    EXPECT_THAT(log.text, Not(HasSubstr(secret)));
  }
}

TEST(SecuredChipTest, KnowsTheFirstProtocolToo) {
  const std::string auth(1030, 'a');
  const std::tuple<std::string, char, STATUS_E> kCases[] = {
      {auth, 0, S_DONE}, {auth, 1, 6003}, {"another", 0, 6001}};
  for (const auto& [wanted, error, expected] : kCases) {
    OpenChip chip({.auth_file = wanted});
    ASSERT_EQ(chip.Create(), S_DONE);
    Signer signer{error};
    uint8_t brom_error = 0;
    EXPECT_EQ(
        CSLA_SV1(*chip.brom)
            .SerialLinkAuthentication({Data(auth), auth.size()},
                                      {Signer::Sign, &signer, Signer::End, &signer}, &brom_error),
        expected);
    EXPECT_EQ(brom_error != 0, expected != S_DONE);
    EXPECT_EQ(signer.seen, expected == 6001 ? "" : "qZ#72kxW$9Bmv48T");
  }
}

TEST(SecuredChipTest, TakesACertificateAndIsReset) {
  OpenChip chip({.hw_code = 0x2650, .security = 1, .certificate = "mine"});
  SCERT_HANDLE certificate;
  const std::string file = "mine";
  certificate.LoadBuf({Data(file), file.size()});
  const BOOT_SCERT_ARG arg{
      AUTO_DETECT_BBCHIP, AUTO_DETECT_EXT_CLOCK, 115200, 20000, 0, {}, {}, {}, {}, &certificate};
  EXPECT_EQ(Brom_SendSCERT(chip.port, &arg, &chip.result, nullptr), 1040);
  EXPECT_EQ(chip.target.Traffic(), 0u);

  const ScopedSettings settings(kTargetSettings);
  EXPECT_EQ(Brom_SendSCERT(chip.port, &arg, &chip.result, nullptr), S_DONE);
  EXPECT_THAT(chip.target.Requests(Command::kSendCertificate), ElementsAre(ElementsAre(4)));
  EXPECT_THAT(chip.target.Requests(Command::kWrite16),
              ElementsAre(ElementsAre(0x10007014, 1, 0x4B1D)));
}

TEST(SecuredChipTest, CarriesBytesToAPreloadersHandler) {
  uint8_t bytes[16] = {1, 2, 3};
  OpenChip rom, loader({.loader_version = 1});
  ASSERT_EQ(rom.Create(), S_DONE);
  ASSERT_EQ(loader.Create(), S_DONE);
  EXPECT_EQ(Burnkit_PL_Chanllenge(rom.brom, 0, bytes, 16), 0x40060001);
  EXPECT_EQ(Burnkit_PL_Chanllenge(loader.brom, 0, bytes, 16), 1040);
  EXPECT_THAT(loader.target.Requests(Command::kChallenge), IsEmpty());

  const ScopedSettings settings(kTargetSettings);
  EXPECT_EQ(Burnkit_PL_Chanllenge(loader.brom, 2, bytes, 16), 2044);
  EXPECT_EQ(Burnkit_PL_Chanllenge(loader.brom, 0, bytes, 16), S_DONE);
  EXPECT_EQ(Burnkit_PL_Chanllenge(loader.brom, 1, bytes, 16), S_DONE);
  EXPECT_EQ(bytes[13], 3);
  loader.ExpectSilence();
  EXPECT_EQ(Burnkit_PL_Chanllenge(loader.brom, 1, bytes, 1), 2044);
}

}  // namespace
}  // namespace burnkit
