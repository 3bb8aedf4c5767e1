// What a target's security asks for while the agent writes, reads or erases.
#pragma once

#include "BurnkitLib/agent/da_cmd.h"
#include "BurnkitLib/images/dl_handle.h"
#include "BurnkitLib/images/security_files.h"

namespace burnkit {

// Belongs to a connection. The handles stay the caller's. Every hook runs at the moment that its
// name tells; anything but S_DONE ends the operation.
class SECURE_HANDLE_MAIN {
 public:
  // `sec_config` is the security word that the boot ROM gave (BRom_Base).
  SECURE_HANDLE_MAIN(DA_cmd& da, uint32_t sec_config) : m_da(da), m_sec_config(sec_config) {}

  void SetAuthHandle(AUTH_HANDLE* handle) { m_auth_handle = handle; }
  void SetScertHandle(SCERT_HANDLE* handle) { m_scert_handle = handle; }
  void SetImgDecHandle(IMGDEC_HANDLE* handle) { m_imgdec_handle = handle; }

  STATUS_E onDownloadWillBegin(const DL_HANDLE& dl);
  STATUS_E onPreloaderWillBeDownloaded(const DL_HANDLE& dl);
  STATUS_E onPreloaderDownloaded(const DL_HANDLE& dl);
  STATUS_E onRomWillBeDownloaded(const DL_HANDLE& dl);
  STATUS_E onRomDownloaded(const DL_HANDLE& dl);
  STATUS_E onReadbackWillBegin();
  STATUS_E onFormatWillBegin();

 private:
  DA_cmd& m_da;
  const uint32_t m_sec_config;
  AUTH_HANDLE* m_auth_handle = nullptr;
  SCERT_HANDLE* m_scert_handle = nullptr;
  IMGDEC_HANDLE* m_imgdec_handle = nullptr;
  bool m_bSecureUSBDL = false;  // the agent checks images, too
};

}  // namespace burnkit
