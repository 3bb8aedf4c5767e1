// Where a target's security has its say while the boot ROM is led somewhere.
#pragma once

#include "burnkit/boot_mode.h"

namespace burnkit {

class DAEntry;
struct DALoadRegion;

// Whoever starts a boot brings one along, made for the same boot-ROM object. Each hook runs at the
// moment that its name tells; anything but S_DONE ends the boot.
class BRomSecurity {
 public:
  virtual ~BRomSecurity() = default;

  // `from_boot_loader`: a boot loader answers, not the boot ROM.
  virtual STATUS_E onDAWillBeDownloaded(bool from_boot_loader, const BOOT_BURNKIT_ARG& arg,
                                        BOOT_RESULT* result) = 0;
  // Starts the agent whose first stage, `region`, was just sent.
  virtual STATUS_E onDADownloaded(const DALoadRegion& region, const DAEntry& entry,
                                  BOOT_RESULT* result) = 0;
  // `reboots` tells that the chip must start anew to be open.
  virtual STATUS_E onVelkModeWillBeEntered(const BOOT_ARG& arg, bool* reboots) = 0;
};

}  // namespace burnkit
