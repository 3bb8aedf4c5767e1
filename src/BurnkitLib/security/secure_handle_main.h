// What a target's security asks for while the agent writes, reads or erases.
#pragma once

#include <optional>

#include "BurnkitLib/images/dl_handle.h"
#include "BurnkitLib/images/security_files.h"
#include "BurnkitLib/security/secure_da_cmd.h"

namespace burnkit {

// Belongs to a connection. The handles stay the caller's; any may be null. Every hook runs at the
// moment that its name tells; anything but S_DONE ends the operation. S_UNSUPPORTED_OPERATION for
// what can't be proved to the target: signed and encrypted images, and agents that check all
// images.
class SECURE_HANDLE_MAIN {
 public:
  explicit SECURE_HANDLE_MAIN(DA_cmd& da) : m_sec_da(da) {}

  // The security word that the boot ROM gave (SECURE_HANDLE_BROM).
  void SetSecConfig(uint32_t sec_config) { m_sec_da.m_sec_config = sec_config; }
  void SetAuthHandle(const AUTH_HANDLE* handle) { m_auth_handle = handle; }
  void SetScertHandle(const SCERT_HANDLE* handle) { m_scert_handle = handle; }
  void SetImgDecHandle(const IMGDEC_HANDLE* handle) { m_imgdec_handle = handle; }

  STATUS_E onDownloadWillBegin(const DL_HANDLE& dl);
  STATUS_E onPreloaderWillBeDownloaded();
  STATUS_E onPreloaderDownloaded() { return NoteWhatWasWritten(); }
  STATUS_E onRomWillBeDownloaded(Layout& layout);
  STATUS_E onRomDownloaded() { return NoteWhatWasWritten(); }
  STATUS_E onReadbackWillBegin() { return CheckCustomer(); }
  STATUS_E onFormatWillBegin() { return CheckCustomer(); }

 private:
  std::optional<std::string> OwnCustomerName() const;  // when there is an authentication file
  STATUS_E NoteWhatWasWritten();
  STATUS_E CheckCustomer();
  STATUS_E CheckImage(const RomFile& rom) const;

  SECURE_DA_Cmd m_sec_da;
  const AUTH_HANDLE* m_auth_handle = nullptr;
  const SCERT_HANDLE* m_scert_handle = nullptr;
  const IMGDEC_HANDLE* m_imgdec_handle = nullptr;
};

}  // namespace burnkit
