#include "BurnkitLib/api/burnkit_api_handle.h"

#include "BurnkitLib/images/dl_handle.h"

namespace burnkit {

void BURNKIT_API_HANDLE::Bind(DL_HANDLE& dl) {
  dl.SetConnection(m_self);
  m_dl_handle = dl.m_self;
  const rwlock_read_sentry lock(dl.m_rwlock);
  if (m_reserved_region_addr == 0) m_reserved_region_addr = dl.m_otp_block_num;
}

Layout BURNKIT_API_HANDLE::CopyOf(const DL_HANDLE& dl) const {
  Layout layout = dl;
  layout.m_bmt_size_info = m_handshake.BmtInfoFor(m_da_report, dl);
  return layout;
}

void BURNKIT_API_HANDLE::SetReservedRegionAddr(uint64_t address, DL_HANDLE& dl) {
  m_reserved_region_addr = address;
  const rwlock_write_sentry lock(dl.m_rwlock);
  if (dl.m_otp_block_num != address) dl.SetOTPSize(address);
}

}  // namespace burnkit
