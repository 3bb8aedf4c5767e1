#include "ApVELK/Platform/ap_versions.h"

#include "ApVELK/workflow.h"
#include "VelkHandle/velk_handle.h"

ApVersions::Texts ApVersions::Get() const {
  const std::lock_guard guard(lock_);
  return texts_;
}

void ApVersions::Set(const std::string& chip, const std::string& software) {
  constexpr std::size_t kModelLength = 6;
  const std::lock_guard guard(lock_);
  texts_.m_Chip = chip.substr(0, kModelLength);
  texts_.m_Chip_Ver = chip;
  texts_.m_AP_SW_Ver = software;
}

void ApVersions::SetHardware(const std::string& hardware) {
  const std::lock_guard guard(lock_);
  texts_.hardware = hardware;
}

void ApVersions::ForgetTarget() {
  if (handle_.session().IsApOpen()) return;
  const std::lock_guard guard(lock_);
  texts_ = {};
}

// The query itself has kept the other texts.
void cb_target_ver_to_handle(const VerInfo_Cnf* cnf, std::int16_t /*token*/, void* handle) {
  static_cast<VELK_HANDLE*>(handle)->Get<ApVersions>().SetHardware(TextOf(cnf->HW_VER));
}
