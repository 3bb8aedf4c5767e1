// From a chip's fuses to the caller's records.
#pragma once

#include "BurnkitLib/efuse/efuse_chips.h"

namespace burnkit {

// Whether a read has the records that it needs, and a buffer for each length in them.
bool CanBeReadInto(const EfuseRecords& records);

// `chip` is null for the older ones. A failure ends it; what was stored before stays.
void ReadRecords(EfuseComm& comm, const EfuseChip* chip, const EfuseRecords& records);

}  // namespace burnkit
