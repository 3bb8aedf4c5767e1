// What can be done with one record of the memory controller.
#pragma once

#include <cstdint>
#include <span>

#include "burnkit/dram.h"

namespace burnkit {

// In sub_version of versions 12 and 13, for the agent: the record is the final one, or a discrete
// DRAM's first.
inline constexpr uint32_t kChosenRecord = 0x10000;
inline constexpr uint32_t kFirstDiscreteRecord = 0x20000;

inline std::span<const uint8_t> BytesOf(const EMI_SETTINGS& record) {
  return {reinterpret_cast<const uint8_t*>(&record), sizeof(record)};
}

// Into the caller's setting, whose bytes behind `length` stay.
void Place(const EMI_SETTINGS& record, size_t length, int version, DRAM_SETTING* setting);

// Built in, for preloaders that have no records of their own.
EMI_SETTINGS ApplyDefaultEMISetting();  // version 12
EMI_SETTINGS ConvertDummyV8ToV10EMI();

// Into the layouts that the agents take.
void AdaptV10EMI(int bloader_sub_ver, EMI_SETTINGS* record);
void ConvertEMI09ToEMI07(EMI_SETTINGS* record);

}  // namespace burnkit
