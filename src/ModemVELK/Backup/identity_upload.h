// Writes the IMEIs and the Wi-Fi address that an upload's settings name.
#pragma once

#include "ModemVELK/Backup/procedure.h"
#include "velk/upload.h"

struct IdentityWritten {
  bool was_named = false;  // the settings have a key that means something, or may have
  // The first failure that no callback has learnt of.
  VELK_RESULT result = VELK_SUCCESS;
};

// The callbacks may be null.
IdentityWritten SetIMEIToTarget(const Procedure& procedure, VELK_ImeiResultCallback callback,
                                void* user);
IdentityWritten SetWifiMacAddrToTarget(const Procedure& procedure,
                                       VELK_WifiMacResultCallback callback, void* user);
