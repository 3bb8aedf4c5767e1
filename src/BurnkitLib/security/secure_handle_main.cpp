#include "BurnkitLib/security/secure_handle_main.h"

#include <algorithm>
#include <array>
#include <utility>

#include "BurnkitLib/host/byte_reader.h"
#include "BurnkitLib/host/steps.h"
#include "BurnkitLib/host/trace.h"
#include "BurnkitLib/security/image_key.h"

namespace burnkit {
namespace {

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

STATUS_E Traced(const char* step, STATUS_E result, STATUS_E code,
                std::source_location where = std::source_location::current()) {
  if (result != S_DONE)
    FuncTrace(TraceKind::kError, where).Print("%s: fail! ret(%d). ", step, result);
  return MapStepResult(result, code);
}

// An image that can't be read must not pass for a plain one.
STATUS_E CheckLoaded(const RomFile& rom) {
  std::vector<uint8_t> start;
  const FileLoadUnit& file = rom.m_flu;
  if (file.IsLoaded() && ReadStretch(file, {0, std::min<uint64_t>(file.length(), 4)}, &start)) {
    return S_DONE;
  }
  FuncTrace(TraceKind::kError)
      .Print("%s(\"%s\") is not loaded yet!", rom.m_name.c_str(), file.filepath().c_str());
  return S_SECURITY_CIPHER_ROM_NOT_LOADED;
}

// End and reference sum follow an image that has lost its security data. The sum that a large one
// was verified with is its content's already, unless that was enciphered.
void FitToContent(RomFile* rom, bool was_encrypted) {
  const uint64_t end_addr = rom->m_begin_addr + rom->m_flu.length() - 1;
  if (std::exchange(rom->m_end_addr, end_addr) == end_addr) return;
  if (!rom->m_flu.IsDLByPkg()) {
    rom->m_checksum.SetCheckSum(CalcCheckSum16(rom->m_flu.buffer()));
  } else if (was_encrypted) {
    rom->m_checksum = {};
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

STATUS_E SECURE_HANDLE_MAIN::onPreloaderWillBeDownloaded(const Layout& layout) {
  FuncTrace().Print("Check SUSBDL Status ..");
  const STATUS_E result = m_sec_da.CMD_Secure_USB_ReCheck();
  if (result != S_DONE) return result;
  FuncTrace().Print(m_sec_da.IsSecureUSBDL() ? "SUSBDL Enabled" : "SUSBDL Disabled");
  return Traced("m_sec_da.Secure_USB_CheckPL()", m_sec_da.Secure_USB_CheckPL(layout),
                S_BK_DOWNLOAD_FAIL);
}

STATUS_E SECURE_HANDLE_MAIN::NoteWhatWasWritten() {
  const STATUS_E result = m_sec_da.CMD_Secure_USB_UpdateROMInfo();
  if (result == S_DONE) return S_DONE;
  FuncTrace(TraceKind::kError)
      .Print("CMD_Secure_USB_UpdateROMInfo() failed, ret(%s)(%u)", StatusToString(result), result);
  return result;
}

STATUS_E SECURE_HANDLE_MAIN::onRomWillBeDownloaded(Layout& layout) {
  struct Image {
    RomFile* rom;
    bool was_encrypted = false;
  };
  std::vector<Image> images;
  const ImageKey key(m_imgdec_handle);
  for (RomFile& rom : layout.m_rom_list) {
    if (!rom.m_enable || rom.m_rom_type == SV5_BL_BIN) continue;
    FuncTrace().Print("CHECK \"%s\" ...", rom.m_name.c_str());
    images.push_back({&rom});
    STATUS_E result = CheckLoaded(rom);
    if (result == S_DONE) result = key.DecryptImage(&rom.m_flu, &images.back().was_encrypted);
    if (result != S_DONE) return Traced("DecryptImage()", result, S_BK_DOWNLOAD_FAIL);
  }

  for (const auto& [rom, was_encrypted] : images) {
    // Boot loaders are signed in another way, whatever their type.
    if (!rom->m_name.starts_with("PRELOADER") && !rom->m_name.starts_with("DSP_BL")) {
      const STATUS_E result =
          m_sec_da.IsSecureUSBDL()
              ? Traced("m_sec_da.Secure_USB_Main()", m_sec_da.Secure_USB_Main(rom, was_encrypted),
                       S_BK_DOWNLOAD_FAIL)
              : Traced("m_sec_da.Secure_USB_Sub()", m_sec_da.Secure_USB_Sub(rom, was_encrypted),
                       S_SECURITY_SECURE_USB_DL_INVALID_IMAGE_ARGUMENT);
      if (result != S_DONE) return result;
    }
    FitToContent(rom, was_encrypted);
  }
  return S_DONE;
}

STATUS_E SECURE_HANDLE_MAIN::onRomDownloaded() {
  const STATUS_E result = Traced("m_sec_da.CMD_Secure_USB_WriteSECCFG()",
                                 m_sec_da.CMD_Secure_USB_Write(), S_BK_NFB_DOWNLOAD_CODE_FAIL);
  return result == S_DONE ? NoteWhatWasWritten() : result;
}

STATUS_E SECURE_HANDLE_MAIN::GetBLSecVersion(uint32_t* version) {
  return Traced("CMD_Secure_USB_GetBLSecVersion()",
                m_sec_da.CMD_Secure_USB_GetBLSecVersion(version), S_BK_GET_PROJECT_ID_FAIL);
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
