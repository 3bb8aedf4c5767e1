// The other files and lists that a caller hands to the download library.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "BurnkitLib/images/da_handle.h"
#include "BurnkitLib/images/rb_handle.h"
#include "BurnkitLib/images/security_files.h"
#include "simulator/chip/files.h"
#include "support/bytes.h"
#include "support/scratch_folder.h"

namespace burnkit {
namespace {

using simulator::chip::AgentFile;

class HandlesTest : public testing::Test {
 protected:
  std::string File(const std::string& bytes) { return folder.Write("file", bytes); }

  ScratchFolder folder;
};

std::span<const uint8_t> Bytes(const std::string& text) {
  return {reinterpret_cast<const uint8_t*>(text.data()), text.size()};
}

TEST_F(HandlesTest, AgentsAreFoundByChip) {
  DA_HANDLE da;
  EXPECT_EQ(da.IsReady(nullptr, false), S_INVALID_DA_FILE);
  const std::string path = File(AgentFile{}.Bytes());
  ASSERT_EQ(da.Load(path.c_str(), true, false), S_DONE);
  EXPECT_EQ(da.IsReady(nullptr, true), S_DONE);
  EXPECT_FALSE(da.m_is_new_da_magic);

  DA_INFO info;
  ASSERT_EQ(da.GetInfo(&info), S_DONE);
  EXPECT_EQ(info.filepath, path);
  EXPECT_STREQ(info.version, "1.0");
  EXPECT_THAT(info.last_modified_date, testing::MatchesRegex("20../../.. ..:..:.."));
  EXPECT_EQ(info.load_from_buf, 0u);

  DA_LOAD_REGIONS regions;
  ASSERT_EQ(da.ParseDA(&regions, {0x2690, 0xCA00, 0}), S_DONE);
  EXPECT_EQ(regions.region_count, 3u);
  EXPECT_EQ(regions.entry_addr, regions.regions[0].start_addr);
  EXPECT_EQ(regions.regions[1].len, AgentFile{}.first_stage);
  EXPECT_EQ(da.ParseDA(&regions, {0x1234, 0, 0}), S_DA_HANDLE_IS_NOT_READY);
}

TEST_F(HandlesTest, AgentsThatFailLeaveTheOnesBefore) {
  DA_HANDLE da;
  ASSERT_EQ(da.Load(File(AgentFile{}.Bytes()).c_str(), true, false), S_DONE);
  const std::string cut = AgentFile{}.Bytes().substr(0, 5000);
  EXPECT_EQ(da.Load(File(cut).c_str(), true, false), S_INVALID_DA_FILE);
  EXPECT_EQ(da.LoadBuf(Bytes(cut), true, false), S_INVALID_DA_FILE);
  EXPECT_EQ(da.LoadBuf({}, false, false), S_INVALID_ARGUMENTS);
  EXPECT_EQ(da.Load((folder / "missing").c_str(), false, false), S_BKHND_FILE_LOAD_FAIL);
  DA_LOAD_REGIONS regions;
  EXPECT_EQ(da.ParseDA(&regions, {0x2690, 0xCA00, 0}), S_DONE);
}

TEST_F(HandlesTest, AnyBytesCanBeAnAgent) {
  DA_HANDLE da;
  da.m_default_start_addr = 0x40000000;
  const std::string code = "code of some chip";
  // Taken, but the caller learns that it isn't an agent file: it might be a damaged one.
  const std::string cut = AgentFile{}.Bytes().substr(0, 5000);
  EXPECT_EQ(da.LoadBuf(Bytes(cut), false, false), S_INVALID_DA_FILE);
  EXPECT_EQ(da.IsReady(nullptr, true), S_DONE);
  ASSERT_EQ(da.LoadBuf(Bytes(code), false, false), S_BUF_SIZE_TOO_SMALL);
  EXPECT_EQ(da.IsReady(nullptr, true), S_DONE);
  DA_LOAD_REGIONS regions;
  ASSERT_EQ(da.ParseDA(&regions, {0x1234, 0, 0}), S_DONE);
  EXPECT_EQ(regions.entry_addr, 0x40000000u);
  EXPECT_EQ(regions.regions[0].len, code.size());

  const std::string prefixed = std::string(128, 'x') + AgentFile{.magic = 0x55663388}.Bytes();
  EXPECT_EQ(da.LoadBuf(Bytes(prefixed), true, false), S_INVALID_DA_FILE);
  EXPECT_EQ(da.LoadBuf(Bytes(prefixed), true, true), S_DONE);
  EXPECT_TRUE(da.m_is_new_da_magic);
}

TEST_F(HandlesTest, ReadbacksNeedAPlace) {
  RB_HANDLE rb;
  RB_INFO info;
  uint8_t buffer[16];
  EXPECT_EQ(rb.IsReady(&info), S_BKHND_LIST_IS_EMPTY);
  EXPECT_EQ(rb.Append("", 0, 1), S_INVALID_ARGUMENTS);
  EXPECT_EQ(rb.Append("file", 0, 0), S_INVALID_ARGUMENTS);
  EXPECT_EQ(rb.Append("file", 0, 1), S_DONE);
  EXPECT_EQ(rb.Append_ReadToBuf(0, 17, buffer, 16), S_INVALID_ARGUMENTS);
  EXPECT_EQ(rb.Append_ReadToBuf(0, 16, nullptr, 16), S_INVALID_ARGUMENTS);
  EXPECT_EQ(rb.Append_ReadToBuf(0x1000, 16, buffer, 16), S_DONE);
  EXPECT_EQ(rb.IsReady(&info), S_DONE);

  EXPECT_EQ(rb.SetReadbackLength(1, 17), S_DONE);
  EXPECT_EQ(rb.IsReady(&info), S_BUF_SIZE_TOO_SMALL);
  EXPECT_EQ(info.index, 1u);
  EXPECT_EQ(info.buf, buffer);
  EXPECT_EQ(info.readback_addr, 0x1000u);
  EXPECT_EQ(rb.Set(1, &RB_ENTRY::m_enable, false), S_DONE);
  EXPECT_EQ(rb.IsReady(&info), S_DONE);

  EXPECT_EQ(rb.SetFilepath(0, "other"), S_DONE);
  EXPECT_EQ(rb.SetFilepath(1, "other"), S_DONE);
  EXPECT_EQ(rb.m_rb_list[1].m_filepath, "");
  EXPECT_EQ(rb.Delete(2), S_BKHND_ILLEGAL_INDEX);
  EXPECT_EQ(rb.Delete(0), S_DONE);
  EXPECT_EQ(rb.m_rb_list[0].m_buf, buffer);
  EXPECT_EQ(rb.SetPacketLength(1), S_DONE);
  EXPECT_EQ(rb.m_packet_length, 256u);
  EXPECT_EQ(rb.SetPacketLength(0xFFFFFFFF), S_DONE);
  EXPECT_EQ(rb.m_packet_length, 0xA00000u);
}

std::string Number(uint32_t value) {
  std::string bytes;
  for (int i = 0; i < 4; ++i) bytes.push_back(static_cast<char>(value >> (8 * i)));
  return bytes;
}

// An authentication file behind headers: the file's, then the record's block.
std::string SignedAuth(char signature_type = 2, uint32_t entry = 1) {
  std::string info = "MMM\1" + Number(56) + "FILE_INFO";
  info.resize(20);
  info += Number(1) + std::string(3, '\0') + signature_type + Number(0) + Number(2100) +
          Number(0xFFFFFFFF) + Number(2000);
  info.resize(56);
  std::string record = "MMM\3" + Number(1944 | 5 << 16) + "a customer";
  record.resize(40);
  record += Number(1) + Number(entry) + Number(1);
  record.resize(2044);
  return info + record;
}

TEST_F(HandlesTest, AuthenticationFilesNameACustomer) {
  const std::string plain = Number(4) + Number(1) + "a customer" + std::string(1100, '\0');
  const struct {
    const char* what;
    std::string file;
    STATUS_E result;
  } kCases[] = {
      {"plain", plain, S_DONE},
      {"cut", plain.substr(0, 1074), S_INVALID_AUTH_FILE},
      {"outside", Number(5000) + plain, S_INVALID_AUTH_FILE},
      {"another version", Number(4) + Number(2) + plain, S_INVALID_AUTH_FILE},
      {"signed", SignedAuth(), S_DONE},
      {"signed otherwise", SignedAuth(1), S_INVALID_AUTH_FILE},
      {"without an entry", SignedAuth(2, 2), S_INVALID_AUTH_FILE},
      {"signed and cut", SignedAuth().substr(0, 1990), S_INVALID_AUTH_FILE},
  };
  AUTH_HANDLE auth;
  EXPECT_EQ(auth.IsReady(nullptr, false), S_BKHND_FILE_IS_NOT_LOADED_YET);
  for (const auto& test : kCases) {
    EXPECT_EQ(auth.Load(File(test.file).c_str()), test.result) << test.what;
    AUTH_INFO info;
    EXPECT_EQ(auth.GetInfo(&info), S_DONE);  // what was loaded first stays
    EXPECT_STREQ(info.m_secure_custom_name, "a customer");
  }
  EXPECT_EQ(auth.LoadBuf(Bytes(plain)), S_DONE);
  AUTH_INFO info;
  EXPECT_EQ(auth.GetInfo(&info), S_DONE);
  EXPECT_EQ(info.m_buf_len, plain.size());
}

TEST_F(HandlesTest, CertificatesAreTakenAsTheyAre) {
  SCERT_HANDLE certificate;
  EXPECT_EQ(certificate.IsReady(nullptr, false), S_BKHND_FILE_IS_NOT_LOADED_YET);
  EXPECT_EQ(certificate.Load(File("any").c_str()), S_DONE);
  EXPECT_EQ(certificate.IsReady(nullptr, true), S_DONE);
}

TEST_F(HandlesTest, ImageKeysComeFromTheirFileAlone) {
  const std::string key = "0123456789ABCDEF0123456789ABCDEF";
  IMGDEC_HANDLE handle;
  IMGDEC_INFO info;
  EXPECT_EQ(handle.GetInfo(&info), S_BKHND_FILE_IS_NOT_LOADED_YET);
  const std::pair<std::string, STATUS_E> kCases[] = {
      {"\xEF\xBB\xBF"
       "# of the first batch\r\nFORCE_DEC=TRUE\r\nCUSTOM_AES_256 =" +
           key,
       S_DONE},
      {InUtf16("CUSTOM_AES_256 = " + key + "more\r\nFORCE_DEC = TRUE"), S_DONE},
      {"FORCE_DEC = TRUE CUSTOM_AES_256 = " + key + "\n// FORCE_DEC = FALSE", S_DONE},
      {"FORCE_DEC = yes", S_INVALID_IMGDEC_CFG},
      {"CUSTOM_AES_256 = " + key + "\nforce_dec = TRUE", S_INVALID_IMGDEC_CFG},
      {"CUSTOM_AES_256 = " + key + "\nFORCE_DEC = TRUE\nFORCE_ENC = FALSE", S_DONE},
      {"CUSTOM_AES_128 = " + key.substr(1), S_INVALID_IMGDEC_CFG},
      {"CUSTOM_AES_128  = " + key.substr(1), S_INVALID_IMGDEC_CFG},
  };
  for (const auto& [text, result] : kCases) {
    EXPECT_EQ(handle.Load(File(text).c_str()), result) << text;
    ASSERT_EQ(handle.GetInfo(&info), S_DONE);
    EXPECT_EQ(std::string(std::begin(info.m_aes_key), std::end(info.m_aes_key)), key);
    EXPECT_EQ(info.m_force_dec, 1);
  }
}

}  // namespace
}  // namespace burnkit
