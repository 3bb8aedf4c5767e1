#include "BurnkitLib/bootrom/brom_base.h"

#include <string>
#include <utility>

#include "BurnkitLib/host/last_error.h"
#include "BurnkitLib/host/trace.h"
#include "System/text.h"

namespace burnkit {

STATUS_E BRom_Base::SetReg_PowerOnDISPMFG() {
  FuncTrace().Print("Power on DISP & MFG, not support.");
  return S_DONE;
}

STATUS_E BRom_Base::ForceCharge(uint32_t) {
  FuncTrace().Print("USB download without battery is not supported.");
  return S_DONE;
}

bool BRom_Base::IsChipTypeMatch(uint32_t layout_chip_type) {
  const std::string layout = BBChipTypeToName(GetBaseBBChipType(layout_chip_type));
  const std::string target = BBChipTypeToName(GetBBChipType());
  if (sys::EqualsIgnoringCase(layout, target)) return true;
  FuncTrace(TraceKind::kError)
      .Print("Chip type not match, Target chip type is %s, but the load scatter chip type is %s.",
             target.c_str(), layout.c_str());
  SetLastErrorMessage("Chip type not match!\nTarget chip type is \t" + target +
                      " \nload scatter chip type is \t" + layout);
  return false;
}

BRom_PowerKeyLockSentry::BRom_PowerKeyLockSentry(BRom_Base& brom) : m_base(brom) {
  VelkTrace().Print("BRom_PowerKeyLockSentry(): execute m_base.SetReg_LockPowerKey(). ");
  m_locked = m_base.SetReg_LockPowerKey() == S_DONE;
}

BRom_PowerKeyLockSentry::~BRom_PowerKeyLockSentry() {
  if (!m_locked) return;
  VelkTrace().Print("~BRom_PowerKeyLockSentry(): execute m_base.SetReg_ReleasePowerKey(). ");
  // Also when the caller has asked to stop.
  const int* const stop = std::exchange(m_base.m_settings.p_bootstop, nullptr);
  m_base.SetReg_ReleasePowerKey();
  m_base.m_settings.p_bootstop = stop;
}

}  // namespace burnkit
