#include "BurnkitLib/security/secure_da_cmd.h"

#include <algorithm>

#include "BurnkitLib/agent/agent_exchange.h"
#include "BurnkitLib/agent/command_codes.h"
#include "BurnkitLib/crypto/cipher_header.h"
#include "BurnkitLib/host/byte_reader.h"
#include "BurnkitLib/host/trace.h"
#include "BurnkitLib/security/auth_wrapper.h"

namespace burnkit {
namespace {

constexpr uint32_t kUpdateTime = 200000;
constexpr STATUS_E kRomInfoFailed = S_SECURITY_SECURE_USB_DL_ROM_INFO_UPDATE_REQUEST_FAIL;

constexpr STATUS_E kSigned = S_SECURITY_SECURE_USB_DL_DISABLED;

// By its first word, so that one that is cut short of a whole header doesn't pass for plain. Nor
// does one that can't be read.
STATUS_E Secure_USB_Check_For_Unsigned_Image(const RomFile& rom, bool was_encrypted) {
  std::vector<uint8_t> start;
  if (!ReadStretch(rom.m_flu, {0, std::min<uint64_t>(rom.m_flu.length(), 4)}, &start)) {
    FuncTrace(TraceKind::kError).Print("Fail to get header of '%s'", rom.m_name.c_str());
    return S_SECURITY_SECURE_USB_DL_IMAGE_NOT_FOUND;
  }
  const uint32_t word = ByteReader(start).U32(0);
  if (!was_encrypted && word != CipherHeader::kMagic && !IsSignedMagic(word)) return S_DONE;
  FuncTrace().Print("The image is signed or encrypted or fb signed");
  return kSigned;
}

}  // namespace

STATUS_E SECURE_DA_Cmd::CMD_Secure_USB_ReCheck() {
  FuncTrace().Print("current sec_config (0x%x)", m_sec_config);
  AgentExchange x(m_da);
  x.Write8(S_SECURITY_SECURE_USB_DL_CHECK_TARGET_STATUS_FAIL, DA_SECURE_USB_RECHECK_CMD);
  x.Write32(S_SECURITY_SECURE_USB_DL_SEND_CHIP_STATUS_FAIL, m_sec_config);
  m_status = static_cast<STATUS_E>(x.Read32(S_SECURITY_SECURE_USB_DL_CHECK_TARGET_STATUS_FAIL));
  if (!x.ok()) return x.result();
  FuncTrace().Print("S-USBDL Status (0x%x)", m_status);
  if (!IsStatusKnown()) {
    FuncTrace().Print("Unknown USBDL status");
    return S_DONE;
  }
  FuncTrace().Print(IsSecureUSBDL() ? "S-USBDL enabled" : "S-USBDL disabled");

  uint8_t modulus[256], exponent[5];  // of the key that images are signed with
  x.Read(S_SECURITY_SECURE_USB_DL_IMAGE_PUBLIC_N_KEY_READ_FAIL, modulus, sizeof(modulus));
  x.Read(S_SECURITY_SECURE_USB_DL_IMAGE_PUBLIC_E_KEY_READ_FAIL, exponent, sizeof(exponent));
  if (!x.ok()) return x.result();
  m_auth->Auth_Init_Key(modulus, exponent);
  if (!Auth_Challenge()) {
    FuncTrace(TraceKind::kError).Print("challenge for authentication.dll failed");
    return S_SECURITY_SECURE_USB_DL_FAIL;
  }
  x.Read(S_SECURITY_SECURE_USB_DL_FAIL, m_project_id.data(), m_project_id.size());
  if (x.ok()) FuncTrace().Print("project id '%s'", ByteReader(m_project_id).Text(0, 16).c_str());
  return x.result();
}

STATUS_E SECURE_DA_Cmd::CMD_Secure_USB_UpdateROMInfo() {
  AgentExchange x(m_da);
  x.Write8(kRomInfoFailed, DA_SECURE_USB_UPDATE_ROM_INFO_CMD);
  x.Ack(kRomInfoFailed, kRomInfoFailed, kUpdateTime);
  x.Ack(kRomInfoFailed, kRomInfoFailed, kUpdateTime);
  if (!x.ok()) return x.result();
  const STATUS_E result = CMD_Secure_USB_ReCheck();
  if (result == S_STOP || (result == S_DONE && IsStatusKnown())) return result;
  FuncTrace(TraceKind::kError)
      .Print("Unknown Status (0x%x)!", result == S_DONE ? m_status : result);
  return S_SECURITY_SECURE_USB_DL_DA_RETURN_INVALID_TYPE;
}

STATUS_E SECURE_DA_Cmd::CMD_Secure_CheckCustName(std::string* customer_name) {
  uint8_t name[32] = {};
  AgentExchange x(m_da);
  x.Write8(S_BK_DA_NO_RESPONSE, DA_SECURE_CHECK_CUST_NAME_CMD);
  x.Read(S_BK_DA_NO_RESPONSE, name, sizeof(name));
  *customer_name = ByteReader(name).Text(0, sizeof(name));
  FuncTrace().Print("ROM's cust name = %s", customer_name->c_str());
  return x.result();
}

STATUS_E SECURE_DA_Cmd::CMD_Secure_USB_GetBLSecVersion(uint32_t* version) {
  AgentExchange x(m_da);
  x.Write8(kRomInfoFailed, DA_SECURE_USB_GET_BL_SEC_VERSION_CMD);
  x.Ack(kRomInfoFailed, kRomInfoFailed, kUpdateTime);
  const uint32_t answer = x.Read32(kRomInfoFailed);
  if (x.ok()) *version = answer;
  return x.result();
}

STATUS_E SECURE_DA_Cmd::CMD_Secure_USB_Write() {
  constexpr STATUS_E kFailed = S_SECURITY_SEC_CFG_WRITE_CMD_INIT_FAIL;
  if (!IsSecureUSBDL()) return S_DONE;
  AgentExchange x(m_da);
  x.Write8(kFailed, DA_SECURE_USB_WRITE_CMD);
  x.Ack(kFailed, kFailed);
  x.Fail(static_cast<STATUS_E>(x.Read32(kFailed)));
  return x.result();
}

STATUS_E SECURE_DA_Cmd::Secure_USB_CheckPL(const Layout& layout) {
  constexpr std::string_view kTag = "AND_ROMINFO_v";
  if (!IsSecureUSBDL()) {
    FuncTrace().Print("SUSBDL is disabled. No check");
    return S_DONE;
  }
  for (const RomFile& rom : layout.m_rom_list) {
    if (rom.m_rom_type != SV5_BL_BIN) continue;
    const std::span<const uint8_t> loader = rom.m_flu.buffer();
    const auto tag = std::ranges::search(loader, kTag);
    if (!tag.empty()) return CheckRomInfo({tag.begin(), loader.end()}, rom.m_enable);
  }
  return S_DONE;
}

STATUS_E SECURE_DA_Cmd::CheckRomInfo(std::span<const uint8_t> record, bool is_written) {
  const FuncTrace trace, error(TraceKind::kError);
  ByteReader reader(record);
  const uint32_t version = reader.U32(16);
  trace.Print("PL ID '%s'", reader.Text(0, 16).c_str());
  trace.Print("PL Version '%u'", version);
  trace.Print("Platform ID '%s'", reader.Text(20, 16).c_str());
  trace.Print("Project ID '%s'", reader.Text(36, 16).c_str());
  if (!std::ranges::equal(reader.Bytes(36, 16), m_project_id)) {
    error.Print("Project ID Verify Fail ('%s')", ByteReader(m_project_id).Text(0, 16).c_str());
    return S_SECURITY_INVALID_PROJECT;
  }
  if (!is_written) {
    trace.Print("by pass bl sec version check");
    return S_DONE;
  }
  uint32_t on_target = 0;
  if (const STATUS_E result = CMD_Secure_USB_GetBLSecVersion(&on_target)) {
    error.Print("Fail to get bl sec version");
    return MapFailure(result, S_SECURITY_INVALID_PROJECT);
  }
  trace.Print("bl sec version is %u", on_target);
  if (version >= on_target) return S_DONE;
  error.Print("can't down grade from %u to %u", on_target, version);
  return S_SECURITY_INVALID_PROJECT;
}

STATUS_E SECURE_DA_Cmd::Secure_USB_Main(RomFile* rom, bool was_encrypted) {
  constexpr uint32_t kBypassed = 0x42424242, kChecked = 0x43434343, kForbidden = 0x45454545;
  const FuncTrace trace;
  trace.Print("VERIFY \"%s\" ...", rom->m_name.c_str());
  uint32_t answer = 0;
  if (const STATUS_E result = CMD_Secure_CheckBypass(*rom, &answer)) return result;
  if (answer == kForbidden) {
    FuncTrace(TraceKind::kError).Print("image is forbid to be downloaded.");
    return S_SECURITY_SF_FAT_DOWNLOAD_FORBIDDEN;
  }
  if (answer == kBypassed) {
    trace.Print("image is going to be by passed");
    return Secure_USB_Check_For_Unsigned_Image(*rom, was_encrypted);
  }
  if (answer != kChecked) trace.Print("unknown ret = 0x%x (should not by passed)", answer);
  return Prove(rom);
}

STATUS_E SECURE_DA_Cmd::Secure_USB_Sub(RomFile* rom, bool was_encrypted) {
  FuncTrace().Print("Check \"%s\" ...", rom->m_name.c_str());
  const STATUS_E result = Secure_USB_Check_For_Unsigned_Image(*rom, was_encrypted);
  return result == kSigned ? Prove(rom) : result;
}

STATUS_E SECURE_DA_Cmd::CMD_Secure_CheckBypass(const RomFile& rom, uint32_t* answer) {
  constexpr STATUS_E kFailed = S_BK_DA_NO_RESPONSE;
  constexpr uint32_t kTime = 20000;
  char name[16] = {};
  rom.m_name.copy(name, sizeof(name));
  AgentExchange x(m_da);
  x.Write8(kFailed, DA_SECURE_CHECK_BYPASS_CMD);
  x.Write(kFailed, name, sizeof(name));
  x.Read8(kFailed, kTime);
  x.Write64(kFailed, rom.m_begin_addr);
  x.Read8(kFailed, kTime);
  x.Write64(kFailed, rom.m_end_addr - rom.m_begin_addr);  // agents expect it one short
  x.Read8(kFailed, kTime);
  *answer = x.Read32(kFailed);
  return x.result();
}

STATUS_E SECURE_DA_Cmd::Prove(RomFile* rom) {
  SecurityInfo info;
  const STATUS_E result = Secure_USB_Authenticate_Image(*m_auth, &rom->m_flu, &info);
  return result == S_DONE ? Secure_USB_ImageInfo_Check(*rom, info) : result;
}

STATUS_E SECURE_DA_Cmd::Secure_USB_ImageInfo_Check(const RomFile& rom, const SecurityInfo& info) {
  constexpr uint32_t kPassed = 0x5555, kRefused = 0x4444;
  constexpr STATUS_E kNoTag = S_SECURITY_SECURE_USB_DL_IMAGE_INFO_CHECK_CMD_INIT_FAIL;
  constexpr STATUS_E kNoName = S_SECURITY_SECURE_USB_DL_IMAGE_INFO_CHECK_CMD_WRITE_IMAGE_NAME_FAIL;
  constexpr STATUS_E kNoNameLength =
      S_SECURITY_SECURE_USB_DL_IMAGE_INFO_CHECK_CMD_WRITE_IMAGE_NAME_LEN_FAIL;
  constexpr STATUS_E kNoHeader = S_SECURITY_SECURE_USB_DL_IMAGE_INFO_CHECK_CMD_WRITE_HEADER_FAIL;
  constexpr STATUS_E kNoSignature =
      S_SECURITY_SECURE_USB_DL_IMAGE_INFO_CHECK_CMD_WRITE_SIGNATURE_HASH_FAIL;
  constexpr STATUS_E kNoVerdict =
      S_SECURITY_SECURE_USB_DL_IMAGE_INFO_CHECK_CMD_UNKNOWN_CHECK_RESULT;
  AgentExchange x(m_da);
  const auto SendImageInfoCmd = [&](uint8_t tag) {
    x.Write8(kNoTag, tag);
    x.Ack(kNoTag, kNoTag);
  };
  const auto send_counted = [&](STATUS_E no_count, STATUS_E no_bytes, const auto& bytes) {
    x.Write32(no_count, static_cast<uint32_t>(bytes.size()));
    if (!bytes.empty()) x.Write(no_bytes, bytes.data(), static_cast<uint32_t>(bytes.size()));
  };

  SendImageInfoCmd(DA_SECURE_USB_IMG_INFO_CHECK_CMD);
  SendImageInfoCmd(0x44);
  send_counted(kNoNameLength, kNoName, rom.m_name);
  SendImageInfoCmd(0x66);
  x.Write32(S_SECURITY_SECURE_USB_DL_IMAGE_INFO_CHECK_CMD_WRITE_TYPE_FAIL, rom.m_rom_type);
  SendImageInfoCmd(0x11);
  send_counted(kNoHeader, kNoHeader, info.header.bytes);
  SendImageInfoCmd(0x55);
  x.Write32(S_SECURITY_SECURE_USB_DL_IMAGE_INFO_CHECK_CMD_WRITE_IMAGE_OFFSET_FAIL,
            static_cast<uint32_t>(rom.m_begin_addr));
  SendImageInfoCmd(0x22);
  send_counted(kNoSignature, kNoSignature, info.signature);
  if (info.header.HasExtensions()) {
    SendImageInfoCmd(0x77);
    send_counted(kNoSignature, kNoSignature, info.extensions);
  }
  SendImageInfoCmd(0x33);
  const uint32_t verdict = x.Read32(kNoVerdict);
  if (!x.ok()) return x.result();

  if (verdict == kPassed) {
    FuncTrace().Print("IMAGE INFO VERIFY PASS");
    return S_DONE;
  }
  if (verdict == kRefused) {
    FuncTrace(TraceKind::kError).Print("IMAGE INFO VERIFY FAIL");
    return S_SECURITY_SECURE_USB_DL_IMAGE_INFO_CHECK_CMD_DOWNLOAD_IMAGE_INVALID;
  }
  FuncTrace(TraceKind::kError).Print("%s (0x%x)", StatusToString(kNoVerdict), verdict);
  return kNoVerdict;
}

}  // namespace burnkit
