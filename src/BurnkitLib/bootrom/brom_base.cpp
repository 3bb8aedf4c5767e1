#include "BurnkitLib/bootrom/brom_base.h"

#include <string>

#include "BurnkitLib/host/last_error.h"
#include "BurnkitLib/host/trace.h"

namespace burnkit {

STATUS_E BRom_Base::SetReg_PowerOnDISPMFG() {
  FuncTrace().Print("Power on DISP & MFG, not support.");
  return S_DONE;
}

STATUS_E BRom_Base::ForceCharge(uint32_t) {
  FuncTrace().Print("USB download without battery is not supported.");
  return S_DONE;
}

STATUS_E BRom_Base::GetBusFreq(uint32_t* khz) {
  FuncTrace().Print("Cannot get bus freq from the BRom_Base structure.");
  *khz = 0;
  return S_DONE;
}

STATUS_E BRom_Base::Brom_SetupUSB(uint32_t) {
  FuncTrace().Print("Dummy implementation.");
  return S_DONE;
}

bool BRom_Base::IsChipTypeMatch(uint32_t layout_chip_type) {
  if (IsTakenForSameChip(layout_chip_type, GetBBChipType())) return true;
  const std::string layout = BBChipTypeToName(GetBaseBBChipType(layout_chip_type));
  const std::string target = BBChipTypeToName(GetBBChipType());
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
  const BRom_Base::IgnoreStop in_any_case(m_base);
  m_base.SetReg_ReleasePowerKey();
}

}  // namespace burnkit
