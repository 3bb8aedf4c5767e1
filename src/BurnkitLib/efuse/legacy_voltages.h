// The voltages and clocks that the host must see to while it blows an older chip's fuses. Failures
// become the result of `comm`.
#pragma once

#include "BurnkitLib/efuse/efuse_comm.h"

namespace burnkit {

enum VCoreLevel { kLowVol, kNormalVol, kHighVol };

void SetQX2610VCore(EfuseComm& comm, VCoreLevel level);
void SetQX2630VCore(EfuseComm& comm, VCoreLevel level);
void SetQX2670VCore(EfuseComm& comm, VCoreLevel level);

// Of QX2670. The test voltages are "efuse.vcore" and "efuse.fsource" of the debug switches.
void SetBlowFSourceVol(EfuseComm& comm);
void SetBlowTestVol(EfuseComm& comm);

// Of QX2630 and QX2640. They stay down.
void PowerDownMEMPLL(EfuseComm& comm);
void PowerDownMDPLL(EfuseComm& comm);

}  // namespace burnkit
