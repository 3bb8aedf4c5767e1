// A layout is made for any size of storage: its last partition takes what is left, and its
// reserved ones lie at the end. Here it is fitted to what the agent found.
#pragma once

#include "BurnkitLib/images/layout.h"
#include "burnkit/report.h"

namespace burnkit {

// Gives the layout's partitions their sizes on this target, and tells those of its table in their
// order: none when such a table can't be on this storage. S_NOT_ENOUGH_STORAGE_SPACE when they
// don't all have room; the layout is then of no use.
STATUS_E RegulatePTInfo(const DA_REPORT& report, Layout* layout, std::vector<RomFile>* table);

// For a layout that has been fitted: S_NOT_ENOUGH_STORAGE_SPACE when an image that
// must fit its partition would reach into what follows.
STATUS_E CheckImagesFit(const DA_REPORT& report, const Layout& layout);

// How much of the storage no partition with an image can have. It goes by other rules than the
// table does, and gives the reserved partitions and the last one their sizes by them.
STATUS_E CalcReservedRomSize(const DA_REPORT& report, Layout* layout, uint64_t* reserved);

// Notes for queries what these functions have worked out in a copy. The layout's own sizes stay,
// for the next target.
void NoteFittedSizes(const Layout& fitted, Layout* layout);

}  // namespace burnkit
