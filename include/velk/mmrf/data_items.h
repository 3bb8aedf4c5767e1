// How the data of pre-distortion and envelope tracking travel from V8 on: as numbered items, of
// which a bitmap selects some. Bit n selects item n.
//
// A record of items has an area of 61,440 bytes and a MMRfTestDataItem for each item. For a write
// the caller lays the selected items into the area, from its start and without gaps, and points at
// each; one that lies outside of those bytes gives VELK_INVALID_ARGUMENTS. A read fills the area
// and the selected items as the target lays them out. To write back fewer items than were read,
// move them together first. Candidates are laid out in the order of their bits, and only their
// counts are looked at.
#ifndef VELK_MMRF_DATA_ITEMS_H
#define VELK_MMRF_DATA_ITEMS_H

#include "velk/mmrf/types.h"

typedef struct MMRfTestDataItem {
  void* entries;  // inside the area
  uint32_t count;
} MMRfTestDataItem;

#endif
