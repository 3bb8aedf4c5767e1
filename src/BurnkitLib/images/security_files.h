// The files that a target's security asks for. They are handed on; only the boot ROM judges them.
#pragma once

#include "BurnkitLib/host/locks.h"
#include "BurnkitLib/images/file_load_unit.h"
#include "burnkit/handles.h"

namespace burnkit {

// A load that fails leaves the file that was there before. The exported functions and connects take
// m_rwlock.
struct AUTH_HANDLE {
  AUTH_HANDLE() = default;
  AUTH_HANDLE(const AUTH_HANDLE&) = delete;

  STATUS_E Load(const char* filepath);
  STATUS_E LoadBuf(std::span<const uint8_t> buffer);
  void Unload() { m_flu.Unload(); }
  STATUS_E IsReady(AUTH_INFO* info, bool check_if_updated) const;
  STATUS_E GetInfo(AUTH_INFO* info) const;
  void Dump() const;

  FileLoadUnit m_flu;
  uint32_t m_version = 0;
  std::string m_secure_custom_name;
  mutable rwlock_class m_rwlock{"AUTH_HANDLE->"};

 private:
  STATUS_E Take(const FileLoadUnit& file);
};

// Any bytes are accepted.
struct SCERT_HANDLE {
  SCERT_HANDLE() = default;
  SCERT_HANDLE(const SCERT_HANDLE&) = delete;

  STATUS_E Load(const char* filepath);
  STATUS_E LoadBuf(std::span<const uint8_t> buffer);
  void Unload() { m_flu.Unload(); }
  STATUS_E IsReady(SCERT_INFO* info, bool check_if_updated) const;
  STATUS_E GetInfo(SCERT_INFO* info) const;
  void Dump() const;

  FileLoadUnit m_flu;
  mutable rwlock_class m_rwlock{"SCERT_HANDLE->"};
};

// The key of encrypted images. It goes into no trace.
struct IMGDEC_HANDLE {
  IMGDEC_HANDLE() = default;
  IMGDEC_HANDLE(const IMGDEC_HANDLE&) = delete;

  STATUS_E Load(const char* filepath);
  void Unload();
  STATUS_E IsReady(IMGDEC_INFO* info, bool check_if_updated) const;
  STATUS_E GetInfo(IMGDEC_INFO* info) const;

  FileLoadUnit m_flu;
  uint8_t m_aes_key[32] = {};
  bool m_force_dec = false;
  mutable rwlock_class m_rwlock{"IMGDEC_HANDLE->"};
};

}  // namespace burnkit
