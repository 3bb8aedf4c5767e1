// From the caller's records to the units of a blow. No target is needed for it.
#pragma once

#include "BurnkitLib/efuse/efuse_fields.h"
#include "BurnkitLib/efuse/efuse_option.h"

namespace burnkit {

struct EfusePlan {
  EfuseUnitList data, locks;
};

// Fails for a request that can't be blown exactly as it is. The extra registers of brom.ini follow
// the records' data.
STATUS_E Collect(const EfuseLayout& layout, const ChipRegMap& map, const EfuseRecords& records,
                 std::span<const EfuseOption::ExtraReg> extra_regs, EfusePlan* plan);

}  // namespace burnkit
