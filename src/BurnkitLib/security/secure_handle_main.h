// What a target's security asks for while the agent writes, reads or erases.
#pragma once

#include <optional>

#include "BurnkitLib/images/dl_handle.h"
#include "BurnkitLib/images/security_files.h"
#include "BurnkitLib/security/secure_da_cmd.h"

namespace burnkit {

// Belongs to a connection. The handles stay the caller's; any may be null. Every hook runs at the
// moment that its name tells; anything but S_DONE ends the operation.
class SECURE_HANDLE_MAIN {
 public:
  explicit SECURE_HANDLE_MAIN(DA_cmd& da) : m_sec_da(da) {}

  // The security word that the boot ROM gave (SECURE_HANDLE_BROM).
  void SetSecConfig(uint32_t sec_config) { m_sec_da.m_sec_config = sec_config; }
  void SetAuthHandle(const AUTH_HANDLE* handle) { m_auth_handle = handle; }
  void SetScertHandle(const SCERT_HANDLE* handle) { m_scert_handle = handle; }
  void SetImgDecHandle(const IMGDEC_HANDLE* handle) { m_imgdec_handle = handle; }
  void SetAuthWrapper(std::unique_ptr<Auth_Wrapper> auth) { m_sec_da.m_auth = std::move(auth); }

  STATUS_E onDownloadWillBegin(const DL_HANDLE& dl);
  STATUS_E onPreloaderWillBeDownloaded(const Layout& layout);
  STATUS_E onPreloaderDownloaded() { return NoteWhatWasWritten(); }
  // Leaves each image of the download's own layout as it is to be written: deciphered, and without
  // its security data.
  STATUS_E onRomWillBeDownloaded(Layout& layout);
  STATUS_E onRomDownloaded();
  STATUS_E onReadbackWillBegin() { return CheckCustomer(); }
  STATUS_E onFormatWillBegin() { return CheckCustomer(); }
  STATUS_E GetBLSecVersion(uint32_t* version);

 private:
  std::optional<std::string> OwnCustomerName() const;  // when there is an authentication file
  STATUS_E NoteWhatWasWritten();
  STATUS_E CheckCustomer();

  SECURE_DA_Cmd m_sec_da;
  const AUTH_HANDLE* m_auth_handle = nullptr;
  const SCERT_HANDLE* m_scert_handle = nullptr;
  const IMGDEC_HANDLE* m_imgdec_handle = nullptr;
};

}  // namespace burnkit
