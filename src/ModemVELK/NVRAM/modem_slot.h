// Tells a target's modems, and the softwares of each, apart: what one of them has said holds for no
// other.
#pragma once

#include <cstddef>

#include "Utilities/DutCommunication/link_databases.h"

inline constexpr std::size_t kModemSlots = LinkDatabases::kModems * LinkDatabases::kModemTypes;

// That of the modem in operation.
inline std::size_t ModemSlot(const LinkDatabases& databases) {
  const unsigned modem = databases.GetActiveMdIndex();
  return modem * LinkDatabases::kModemTypes + databases.GetMdTypeIndex(modem);
}
