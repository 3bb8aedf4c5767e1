// One connection to a target.
#pragma once

#include <memory>
#include <optional>

#include "BurnkitLib/agent/da_cmd.h"
#include "BurnkitLib/agent/da_download_base.h"
#include "BurnkitLib/bootrom/brom_base.h"
#include "BurnkitLib/host/export.h"
#include "BurnkitLib/host/locks.h"
#include "BurnkitLib/host/ports/com_sentry.h"
#include "BurnkitLib/security/secure_handle_main.h"
#include "BurnkitLib/storage/partition_table.h"
#include "burnkit/connection.h"

namespace burnkit {

// From Burnkit_Connect to Burnkit_Disconnect. The exported functions hold m_mutex for their whole
// run, and take the locks of other handles after it: mutex, list of layouts, layout.
struct BURNKIT_API_HANDLE {
  BURNKIT_API_HANDLE(std::shared_ptr<com_sentry> com, const int* p_stopflag)
      : m_com(std::move(com)), m_p_stopflag(p_stopflag), m_da_cmd(m_com, p_stopflag) {
    m_da_report.m_expected_da_major_ver = 3;
    m_da_report.m_expected_da_minor_ver = 2;
    for (STATUS_E* const memory :
         {&m_da_report.m_nor_ret, &m_da_report.m_nand_ret, &m_da_report.m_emmc_ret,
          &m_da_report.m_sdmmc_ret, &m_da_report.m_extra_storage_ret, &m_da_report.m_int_sram_ret,
          &m_da_report.m_ext_ram_ret}) {
      *memory = S_UNDEFINED_ERROR;  // until the agent has looked for it
    }
  }
  BURNKIT_API_HANDLE(const BURNKIT_API_HANDLE&) = delete;

  // Lets layout and connection know each other. The connection keeps the reserved region of the
  // first layout that has one. Both take the layout's lock.
  void Bind(DL_HANDLE& dl);
  // For this target alone, with the pool for bad blocks that its NAND has. The caller holds the
  // layout's lock.
  Layout CopyOf(const DL_HANDLE& dl) const;
  // Where the partition table lies: where the last download went, before one on the target's.
  uint32_t TableStorageType() const {
    return m_written_storage_type.value_or(m_target_storage_type);
  }
  // For the connection and the layout: moves the layout's OTP area there.
  void SetReservedRegionAddr(uint64_t address, DL_HANDLE& dl);

  mutex_class m_mutex;
  const std::shared_ptr<com_sentry> m_com;
  const int* const m_p_stopflag;  // the caller's stop word, which must outlive the connection
  DA_cmd m_da_cmd;
  SECURE_HANDLE_MAIN m_sec_handle{m_da_cmd};
  PTCmd m_pt_cmd{m_da_cmd};

  DA_REPORT m_da_report{};
  BOOT_RESULT m_boot_result{};
  BBChipID m_bbchip_id;
  bool m_is_connect_with_bootrom = false;
  bool m_agent_runs = false;                         // and has come through its handshake
  uint32_t m_modem_type = 0;                         // how many radio modes; 0 when not known
  uint32_t m_local_storage_type = HW_STORAGE_NAND;   // that the caller names
  uint32_t m_target_storage_type = HW_STORAGE_NONE;  // that one, or what the agent found instead
  std::optional<uint32_t> m_written_storage_type;    // its layout's, once a download has begun
  bool m_bDisableFinishCMD = false;                  // the agent outlives the connection
  bool m_download_done = false;                      // one has succeeded
  uint64_t m_reserved_region_addr = 0;
  std::weak_ptr<DL_HANDLE> m_dl_handle;  // that was bound last
  // The caller's, for a port that takes the first one's place.
  uint32_t m_com_ms_read_timeout = com_sentry::kKeep, m_com_ms_write_timeout = com_sentry::kKeep;

  DADownloadBase m_handshake;                        // the agent's, once it is over
  std::unique_ptr<BRom_Base> m_brom;                 // while the target is in its boot ROM
  std::optional<DADownloadBase> m_da_download_base;  // between the halves of the agent's handshake

  // For those who may outlive the connection: they hold weak pointers to it.
  const std::shared_ptr<BURNKIT_API_HANDLE> m_self{std::make_shared<char>(), this};
};

// Runs the work of an exported function that needs a connection and has it for itself meanwhile.
template <class Work>
STATUS_E ExportOn(const Checkpoint& checkpoint, BURNKIT_API_HANDLE* ft_handle, const Work& work) {
  return Export(checkpoint, [&]() -> STATUS_E {
    if (!ft_handle) {
      FuncTrace(TraceKind::kError, checkpoint.where).Print("invalid arguments! ft_handle is NULL");
      return S_INVALID_ARGUMENTS;
    }
    const mutex_sentry lock(ft_handle->m_mutex, checkpoint.where);
    return work(*ft_handle);
  });
}

}  // namespace burnkit
