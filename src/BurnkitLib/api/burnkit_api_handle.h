// One connection to a target.
#pragma once

#include <memory>

#include "BurnkitLib/agent/da_cmd.h"
#include "BurnkitLib/agent/da_download_base.h"
#include "BurnkitLib/bootrom/brom_base.h"
#include "BurnkitLib/host/com_sentry.h"
#include "BurnkitLib/host/locks.h"
#include "BurnkitLib/security/secure_handle_main.h"
#include "burnkit/connection.h"

namespace burnkit {

// From Burnkit_Connect to Burnkit_Disconnect. The exported functions hold m_mutex for their whole
// run, and take the locks of other handles after it: mutex, list of layouts, layout. Members marked
// "the caller's" must outlive the connection.
struct BURNKIT_API_HANDLE {
  BURNKIT_API_HANDLE(std::shared_ptr<com_sentry> com, const int* p_stopflag)
      : m_com(std::move(com)), m_p_stopflag(p_stopflag), m_da_cmd(m_com, p_stopflag) {
    m_da_report.m_expected_da_major_ver = 3;
    m_da_report.m_expected_da_minor_ver = 2;
  }
  ~BURNKIT_API_HANDLE() {
    if (m_dl_handle && m_dl_handle->m_bk_handle == this) m_dl_handle->m_bk_handle = nullptr;
  }
  BURNKIT_API_HANDLE(const BURNKIT_API_HANDLE&) = delete;

  mutex_class m_mutex;
  const std::shared_ptr<com_sentry> m_com;
  const int* const m_p_stopflag;  // the caller's stop word
  DA_cmd m_da_cmd;

  DA_REPORT m_da_report{};
  BOOT_RESULT m_boot_result{};
  BBChipID m_bbchip_id;
  bool m_is_connect_with_bootrom = false;
  uint32_t m_sec_config = 0;  // the chip's security word

  DL_HANDLE* m_dl_handle = nullptr;                  // the caller's; DL_Destroy clears it
  uint32_t m_local_storage_type = HW_STORAGE_NAND;   // that the caller wants
  uint32_t m_target_storage_type = HW_STORAGE_NONE;  // that there is
  bool m_bDisableFinishCMD = false;

  std::unique_ptr<BRom_Base> m_brom;                   // while the target is in its boot ROM
  std::unique_ptr<DADownloadBase> m_da_download_base;  // between the halves of a staged connect
  std::unique_ptr<SECURE_HANDLE_MAIN> m_sec_handle;    // once the agent runs
};

}  // namespace burnkit
