// What a handle remembers of the versions that its application processor has told. The next phone
// may be another one, so they go with the port.
//
// Any thread may call.
#pragma once

#include <cstdint>
#include <mutex>
#include <string>

#include "VelkHandle/family.h"

class ApVersions final : public IHandleState {
 public:
  explicit ApVersions(VELK_HANDLE* handle) : handle_(*handle) {}

  // Empty until they are told.
  struct Texts {
    std::string m_Chip;      // the first six characters of the next
    std::string m_Chip_Ver;  // in upper case
    std::string m_AP_SW_Ver;
    std::string hardware;  // only cb_target_ver_to_handle sets it
  };

  Texts Get() const;
  void Set(const std::string& chip, const std::string& software);
  void SetHardware(const std::string& hardware);
  void ForgetTarget() override;

 private:
  VELK_HANDLE& handle_;
  mutable std::mutex lock_;
  Texts texts_;
};

// A callback for SP_VELK_GetTargetVerInfo_r with which the handle, a VELK_HANDLE*, also remembers
// the hardware's version.
void cb_target_ver_to_handle(const VerInfo_Cnf* cnf, std::int16_t token, void* handle);
