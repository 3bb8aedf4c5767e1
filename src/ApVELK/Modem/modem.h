// What the commands about the phone's modems have in common.
#pragma once

#include "ApVELK/workflow.h"
#include "messages/ap/codes/modems.h"
#include "sp_velk/modem.h"

constexpr Message ModemCommand(ap::ApModemOperation operation, const char* leaf = nullptr) {
  return ApCommand(ap_id::FT_MODEM_REQ, ap_id::FT_MODEM_CNF, operation, leaf);
}
