// Where each chip keeps the settings, and how it protects them.
#pragma once

#include <array>
#include <span>

#include "BurnkitLib/efuse/efuse_records.h"
#include "BurnkitLib/efuse/efuse_unit.h"

namespace burnkit {

// The bit of EFUSE_CTRL by which QX2590 tells USB ids from spare bytes.
inline constexpr uint32_t kHoldsUsbId = 0x4000;
inline constexpr uint32_t kHdmiKeySize = 16, kHdmiKeyLock = 0x8;

struct EfuseField {
  enum Source {
    kFlags,         // those of the register
    kSwappedFlags,  // the same, but bits 6 and 7 change places
    kUsbId,
    kSpare,
    kSpareForUsbId,  // eight bytes where the USB ids would be
    kHdmiKey,
    kHdmiLock,
    kAcKey,
    kPubkHash,
    kStbId,
    kStbKeys,
    kItem,  // the extra item of the register
  };
  struct Ecc {
    EfuseEcc kind = EfuseEcc::kNone;
    int32_t reg_id = 0;
    uint32_t mask = 0, shift = 0;           // of a copy
    std::array<uint32_t, 8> triggers = {};  // for each block
  };

  Source source;
  int32_t reg_id = 0;
  uint32_t mask = 0;  // of flags and numbers. A value with other bits is refused
  Ecc ecc = {};
  uint32_t taken = 0;       // the flags that count; others are left out
  uint32_t usb_id_bit = 0;  // joins them when USB ids are blown
  uint32_t block = 0;       // bytes in each unit; 0 for all in one
  uint32_t address = 0;     // of what has no register id
};

// In the order of the blow. A field whose register the chip lacks is passed over.
struct EfuseLayout {
  using Fields = std::span<const EfuseField>;

  const EfuseField* Find(EfuseField::Source source) const;  // null without one

  Fields secure, common, stb, extra, lock;
};

extern const EfuseLayout kGenericLayout, kQX2590Layout, kQX2600Layout, kQX2650Layout, kQX2660Layout,
    kQX2770Layout, kQX2820Layout, kQX2840Layout, kQX3000Layout, kQX3230Layout, kQX3240Layout,
    kQX3280Layout;

}  // namespace burnkit
