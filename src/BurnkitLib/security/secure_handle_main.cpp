#include "BurnkitLib/security/secure_handle_main.h"

#include <algorithm>
#include <array>

#include "BurnkitLib/host/byte_reader.h"
#include "BurnkitLib/host/steps.h"
#include "BurnkitLib/host/trace.h"

namespace burnkit {
namespace {

// What the first word of an image says.
constexpr uint32_t kEncrypted = 0x63636363;
constexpr uint32_t kSigned = 0x53535353;
constexpr uint32_t kSignedForFastboot = 0x46424642;

// The header block of a boot loader that names its customer.
constexpr std::array<uint8_t, 4> kBlockMagic{'M', 'M', 'M', 1};
constexpr uint16_t kCustomerBlock = 8;
constexpr size_t kCustomerNameLength = 32;

constexpr STATUS_E kNamesDiffer =
    S_SECURITY_SECURE_CUSTOM_NAME_NOT_MATCH_BETWEEN_AUTH_AND_DL_HANDLE;

// Empty when the boot loader names none.
std::string FindCustomerName(std::span<const uint8_t> boot_loader) {
  ByteReader reader(boot_loader);
  for (auto block = boot_loader.begin();; ++block) {
    block = std::search(block, boot_loader.end(), kBlockMagic.begin(), kBlockMagic.end());
    if (block == boot_loader.end()) return "";
    const size_t offset = block - boot_loader.begin();
    if (reader.U16(offset + 6) == kCustomerBlock) {
      return reader.Text(offset + 12, kCustomerNameLength);
    }
  }
}

}  // namespace

std::optional<std::string> SECURE_HANDLE_MAIN::OwnCustomerName() const {
  if (!m_auth_handle) return std::nullopt;
  const rwlock_read_sentry lock(m_auth_handle->m_rwlock);
  if (!m_auth_handle->m_flu.IsLoaded()) return std::nullopt;
  return m_auth_handle->m_secure_custom_name;
}

// A boot loader of another customer would lock the target.
STATUS_E SECURE_HANDLE_MAIN::onDownloadWillBegin(const DL_HANDLE& dl) {
  const std::optional<std::string> own_name = OwnCustomerName();
  if (!own_name) return S_DONE;
  for (const RomFile& rom : dl.m_rom_list) {
    if (rom.m_rom_type != SV5_BL_BIN) continue;
    const std::string name = FindCustomerName(rom.m_flu.buffer());
    if (name.empty() || name == own_name) continue;
    FuncTrace(TraceKind::kError)
        .Print("Cust Name Verify Fail \"%s\" != \"%s\"", own_name->c_str(), name.c_str());
    return kNamesDiffer;
  }
  return S_DONE;
}

STATUS_E SECURE_HANDLE_MAIN::onPreloaderWillBeDownloaded() {
  FuncTrace().Print("Check SUSBDL Status ..");
  const STATUS_E result = m_sec_da.CMD_Secure_USB_ReCheck();
  if (result != S_DONE) return result;
  if (!m_sec_da.IsSecureUSBDL()) return S_DONE;
  FuncTrace(TraceKind::kError).Print("SUSBDL Enabled");
  return S_UNSUPPORTED_OPERATION;
}

STATUS_E SECURE_HANDLE_MAIN::NoteWhatWasWritten() {
  const STATUS_E result = m_sec_da.CMD_Secure_USB_UpdateROMInfo();
  if (result == S_DONE) return S_DONE;
  FuncTrace(TraceKind::kError)
      .Print("CMD_Secure_USB_UpdateROMInfo() failed, ret(%s)(%u)", StatusToString(result), result);
  return result;
}

STATUS_E SECURE_HANDLE_MAIN::onRomWillBeDownloaded(Layout& layout) {
  for (const RomFile& rom : layout.m_rom_list) {
    if (!rom.m_enable || rom.m_rom_type == SV5_BL_BIN) continue;
    const STATUS_E result = CheckImage(rom);
    if (result != S_DONE) return result;
  }
  return S_DONE;
}

STATUS_E SECURE_HANDLE_MAIN::CheckImage(const RomFile& rom) const {
  std::array<uint8_t, 4> magic{};  // an image that is shorter is a plain one
  if (!rom.m_flu.IsLoaded() ||
      (rom.m_flu.length() >= magic.size() && !rom.m_flu.GetDLFileContentByOffset(0, magic))) {
    FuncTrace(TraceKind::kError)
        .Print("%s(\"%s\") is not loaded yet!", rom.m_name.c_str(), rom.m_flu.filepath().c_str());
    return S_SECURITY_CIPHER_ROM_NOT_LOADED;
  }
  bool has_key = false, must_be_encrypted = false;
  if (m_imgdec_handle) {
    const rwlock_read_sentry lock(m_imgdec_handle->m_rwlock);
    has_key = m_imgdec_handle->IsReady(nullptr, false) == S_DONE;
    must_be_encrypted = has_key && m_imgdec_handle->m_force_dec;
  }
  const uint32_t kind = ByteReader(magic).U32(0);
  STATUS_E result = S_DONE;
  if (kind == kEncrypted) {
    result = has_key ? S_UNSUPPORTED_OPERATION : S_SECURITY_CIPHER_KEY_INVALID;
  } else if (must_be_encrypted) {
    result = S_SECURITY_IMGDEC_FAIL_IMAGE_NOT_ENCRYPTED;
  } else if (kind == kSigned || kind == kSignedForFastboot) {
    result = S_UNSUPPORTED_OPERATION;
  }
  if (result == S_DONE) return S_DONE;
  FuncTrace(TraceKind::kError)
      .Print("\"%s\": %s", rom.m_name.c_str(),
             result == S_SECURITY_IMGDEC_FAIL_IMAGE_NOT_ENCRYPTED
                 ? "Image is not encrypted"
                 : "The image is signed or encrypted or fb signed");
  return result;
}

STATUS_E SECURE_HANDLE_MAIN::CheckCustomer() {
  const std::optional<std::string> own_name = OwnCustomerName();
  if (!own_name) return S_DONE;
  std::string name;
  const STATUS_E result = m_sec_da.CMD_Secure_CheckCustName(&name);
  if (result != S_DONE || name.empty() || name == *own_name) return result;
  FuncTrace(TraceKind::kError)
      .Print("customer name mismatch with AUTH file %s != %s", own_name->c_str(), name.c_str());
  return kNamesDiffer;
}

}  // namespace burnkit
