// Every mask, shift and trigger here is what the chip expects, also where it looks like a slip.
#include "BurnkitLib/efuse/efuse_fields.h"

#include <algorithm>

namespace burnkit {
namespace {

using Field = EfuseField;
using Ecc = EfuseField::Ecc;

constexpr Ecc Copy(int32_t reg_id, uint32_t mask, uint32_t shift) {
  return {EfuseEcc::kCopy, reg_id, mask, shift};
}

constexpr Ecc Trigger(uint32_t word) { return {EfuseEcc::kTrigger, 82, 0, 0, {word}}; }

// The later chips' triggers, by their low parts.
constexpr Ecc Blocks(int32_t reg_id, std::array<uint32_t, 8> triggers) {
  for (uint32_t& trigger : triggers) trigger += 0x6810000;
  return {EfuseEcc::kTrigger, reg_id, 0, 0, triggers};
}

constexpr Field Ctrl(uint32_t mask, Ecc ecc = {}, uint32_t taken = 0x17, uint32_t usb_id_bit = 0) {
  return {Field::kFlags, EFUSE_CTRL, mask, ecc, taken, usb_id_bit};
}
constexpr uint32_t kWithBit10 = 0x417;

// Without ROOT_CERT_EN.
constexpr Field SecCtrl(uint32_t mask, Ecc ecc = {}, uint32_t taken = 0xB7F) {
  return {Field::kFlags, EFUSE_SEC_CTRL, mask, ecc, taken};
}

constexpr Field Flags(int32_t reg_id, uint32_t mask, Ecc ecc = {}) {
  return {Field::kFlags, reg_id, mask, ecc, mask};
}
constexpr Field Number(int32_t reg_id, uint32_t mask, Ecc ecc = {}) {
  return {Field::kItem, reg_id, mask, ecc};
}
constexpr Field Data(Field::Source source, int32_t reg_id, Ecc ecc, uint32_t block) {
  return {.source = source, .reg_id = reg_id, .ecc = ecc, .block = block};
}
constexpr Field Bytes(int32_t reg_id, Ecc ecc = {}, uint32_t block = 0) {
  return Data(Field::kItem, reg_id, ecc, block);
}
constexpr Field AcKey(Ecc ecc = {}, uint32_t block = 0) {
  return Data(Field::kAcKey, EFUSE_AC_KEY, ecc, block);
}
constexpr Field Hash(Ecc ecc = {}, uint32_t block = 0) {
  return Data(Field::kPubkHash, EFUSE_SBC_PUBK_HASH, ecc, block);
}
constexpr Field UsbId(Ecc ecc = {}) { return Data(Field::kUsbId, EFUSE_USBVID, ecc, 0); }
constexpr Field StbId(int32_t reg_id, Ecc ecc = {}) { return {Field::kStbId, reg_id, 0xFFFF, ecc}; }
constexpr Field HdmiKey(uint32_t address) {
  return {.source = Field::kHdmiKey, .address = address};
}
constexpr Field HdmiLock(uint32_t address) {
  return {.source = Field::kHdmiLock, .mask = kHdmiKeyLock, .address = address};
}

// --- Without protection

constexpr Field kSecure[] = {AcKey(), Hash(), SecCtrl(0x3F)};
constexpr Field kCommon[] = {Ctrl(0x17), {Field::kSpare, EFUSE_SPARE0}, UsbId()};
constexpr Field kStb[] = {Flags(kStbCtrl, 0x1FFC), StbId(30), StbId(32), {Field::kStbKeys, 34}};
constexpr Field kExtra[] = {
    Flags(kExtraCtrl2, 6), Number(49, 0xFF), Number(50, 0xFF), Number(52, 0x3FFF),
    Number(51, 0xFFF),     Bytes(56),        Bytes(54),        Flags(kExtraCtrl, 0x33),
};
constexpr Field kLock[] = {Flags(EFUSE_LOCK, 7), Flags(EFUSE_SEC_LOCK, 7)};

constexpr Field k3240Secure[] = {AcKey(), Hash(), SecCtrl(0x7F)};
constexpr Field k3240Common[] = {Ctrl(0x1F), UsbId(), HdmiKey(0x100091C8)};
constexpr Field k3240Lock[] = {Flags(EFUSE_LOCK, 6), Flags(EFUSE_SEC_LOCK, 7),
                               HdmiLock(0x10009138)};

// --- With a trigger for each field

constexpr Field k2660Secure[] = {
    AcKey(Trigger(2)),
    Hash(Trigger(1)),
    SecCtrl(0x37F, Copy(73, 0x1FFE0, 5)),
};
constexpr Field k2660Common[] = {Ctrl(0x17, Copy(73, 0xFFC00000, 22)), UsbId(Trigger(4))};
constexpr Field k2660Lock[] = {
    Flags(EFUSE_LOCK, 6, Copy(73, 0x3E0000, 17)),
    Flags(EFUSE_SEC_LOCK, 7, Copy(73, 0x1F, 0)),
};

constexpr Field k3280Common[] = {k2660Common[0], k2660Common[1], HdmiKey(0x10206700)};
constexpr Field k3280Extra[] = {
    Flags(kExtraCtrl, 0x33, Copy(80, 0x3F, 0)),   Flags(kExtraCtrl2, 6),
    Number(49, 0x3FFE, Copy(74, 0xFFFC0000, 18)), Number(50, 0xFFE, Copy(74, 0x7FF8, 3)),
    Number(51, 0xFFF, Copy(80, 0x3FFC0, 6)),      Number(52, 0x3FFF, Copy(80, 0xFFFC0000, 18)),
};
constexpr Field kHdmiChipLock[] = {k2660Lock[0], k2660Lock[1], HdmiLock(0x10206138)};

constexpr Field k3230Secure[] = {
    AcKey(Trigger(2)),
    Hash(Trigger(1)),
    SecCtrl(0x7FF, Copy(73, 0xFFE0, 5)),
};
constexpr Field k3230Common[] = {k2660Common[0], k2660Common[1], HdmiKey(0x102061B0)};
constexpr Field k3230Stb[] = {
    Flags(kStbCtrl, 0x1FFC),
    StbId(30, Copy(31, 0xFFFF, 0)),
    StbId(32, Copy(33, 0xFFFF, 0)),
    Data(Field::kStbKeys, 34, Trigger(0), 0),  // each key has its own trigger, or a copy
};

constexpr Field k2600Secure[] = {
    {Field::kSwappedFlags, EFUSE_SEC_CTRL, 0xEF, Copy(72, 0xFFF00000, 20), 0xEF},
    Hash(Trigger(1)),
};
constexpr Field k2600Common[] = {Ctrl(0x17, Copy(72, 0x7FFF, 0)), UsbId(Trigger(4))};
constexpr Field k2600Lock[] = {
    Flags(EFUSE_LOCK, 6, Copy(72, 0xF8000, 15)),
    Flags(EFUSE_SEC_LOCK, 5, Copy(73, 0x1F, 0)),
};

constexpr Field k2590Secure[] = {SecCtrl(0xEF, Copy(72, 0xFFF00000, 20), 0x6F), Hash(Trigger(1))};
constexpr Field k2590Common[] = {
    UsbId(Trigger(4)),
    Data(Field::kSpareForUsbId, EFUSE_USBPID, Trigger(4), 0),
    Ctrl(0x4013, Copy(72, 0x7FFF, 0), 0x13, kHoldsUsbId),
};
constexpr Field k2590Lock[] = {k2600Lock[0], Flags(EFUSE_SEC_LOCK, 5, Copy(73, 0xF, 0))};

// --- With a trigger for each block

constexpr Field k2770Secure[] = {
    AcKey(Blocks(82, {0x10, 0x20}), 8),
    Hash(Blocks(82, {1, 2, 4, 8}), 8),
    SecCtrl(0x7F, Copy(73, 0x1FFF8, 3)),
};
constexpr Field k2770Common[] = {
    UsbId(Blocks(82, {0x40})),
    Ctrl(0x17, Copy(73, 0xFFC00000, 20), kWithBit10),
};
constexpr Field k2770Lock[] = {
    Flags(EFUSE_LOCK, 6, Copy(73, 0xE0000, 17)),
    Flags(EFUSE_SEC_LOCK, 7, Copy(73, 7, 0)),
};

constexpr Field k2650Secure[] = {k2770Secure[0], k2770Secure[1],
                                 SecCtrl(0x7F, Copy(73, 0x3FFF, 0))};
constexpr Field k2650Common[] = {
    Ctrl(0x17, Copy(73, 0x3FFFC000, 14), kWithBit10),
    UsbId(Blocks(82, {0x40})),
};
constexpr Field k2650Lock[] = {
    Flags(EFUSE_LOCK, 6, Copy(71, 0x38, 3)),
    Flags(EFUSE_SEC_LOCK, 7, Copy(71, 0x1C0, 6)),
};

constexpr Field k2820Secure[] = {
    AcKey(Blocks(82, {0, 1, 2, 3}), 4),
    Hash(Blocks(82, {4, 5, 6, 7, 8, 9, 0xA, 0xB}), 4),
    SecCtrl(0x7F, Copy(76, 0x1FFE0, 5)),
};
constexpr Field k2820Common[] = {
    UsbId(Blocks(82, {0x10})),
    Ctrl(0x205, Copy(76, 0xFFC00000, 22), 5, 0x200),
};
constexpr Field k2820Extra[] = {
    Flags(kExtraCtrl, 0x33, Copy(78, 0x3F, 0)),
    Number(49, 0xFF, Copy(77, 0xFF, 0)),
    Number(50, 0xFF, Copy(77, 0xFF00, 8)),
    Number(51, 0xFFF, Copy(78, 0x3FFC0, 6)),
    Number(52, 0x3FFF, Copy(78, 0xFFFC0000, 18)),
    Bytes(54, Blocks(82, {0xC, 0x18}), 4),
    Bytes(56, Blocks(82, {0xE, 0x1C}), 4),
};
constexpr Field k2820Lock[] = {
    Flags(EFUSE_LOCK, 6, Copy(76, 0x3E0000, 17)),
    Flags(EFUSE_SEC_LOCK, 7, Copy(76, 0x1F, 0)),
};

constexpr Field k2840Secure[] = {
    AcKey(Blocks(82, {0, 1}), 8),
    Hash(Blocks(82, {2, 3, 4, 5}), 8),
    SecCtrl(0x7F, Copy(75, 0x1FFF8, 3)),
};
constexpr Field k2840Common[] = {
    UsbId(Blocks(82, {6})),
    Ctrl(0x17, Copy(75, 0xFFF00000, 20), kWithBit10),
};
constexpr Field k2840Extra[] = {
    Number(51, 0xFFF, Copy(76, 0x3FFC0, 6)),
    Number(52, 0x3FFF, Copy(76, 0xFFFC0000, 18)),
    Bytes(54, Blocks(82, {7})),
    Bytes(56, Blocks(82, {8})),
    Flags(kExtraCtrl, 0x33, Copy(76, 0x3F, 0)),
};
constexpr Field k2840Lock[] = {
    Flags(EFUSE_LOCK, 6, Copy(75, 0xE0000, 17)),
    Flags(EFUSE_SEC_LOCK, 7, Copy(75, 7, 0)),
};

constexpr Field k3000Secure[] = {
    AcKey(Blocks(83, {0, 1, 2, 3}), 4),
    Hash(Blocks(83, {4, 5, 6, 7, 8, 9, 0xA, 0xB}), 4),
    SecCtrl(0x7F, Copy(86, 0x1FFF8, 3)),
};
constexpr Field k3000Common[] = {
    UsbId(Blocks(83, {0x10})),
    Ctrl(0x17, Copy(86, 0xFFF00000, 20), kWithBit10),
};
constexpr Field k3000Extra[] = {
    Number(49, 0xFF, Copy(88, 0xFF0000, 16)),
    Number(50, 0xFF, Copy(88, 0xFF000000, 24)),
    Number(51, 0xFFF, Copy(87, 0x3FFC0, 6)),
    Number(52, 0x3FFF, Copy(87, 0xFFFC0000, 18)),
    Bytes(54, Blocks(83, {0xC, 0xD}), 4),
    Bytes(56, Blocks(83, {0xF, 0x10}), 4),
    Flags(kExtraCtrl, 0x33, Copy(87, 0x3F, 0)),
};
constexpr Field k3000Lock[] = {
    Flags(EFUSE_LOCK, 6, Copy(86, 0xE0000, 17)),
    Flags(EFUSE_SEC_LOCK, 7, Copy(86, 7, 0)),
};

}  // namespace

constexpr EfuseLayout kGenericLayout = {kSecure, kCommon, kStb, kExtra, kLock};
constexpr EfuseLayout kQX2590Layout = {k2590Secure, k2590Common, kStb, kExtra, k2590Lock};
constexpr EfuseLayout kQX2600Layout = {k2600Secure, k2600Common, kStb, kExtra, k2600Lock};
constexpr EfuseLayout kQX2650Layout = {k2650Secure, k2650Common, kStb, kExtra, k2650Lock};
constexpr EfuseLayout kQX2660Layout = {k2660Secure, k2660Common, kStb, kExtra, k2660Lock};
constexpr EfuseLayout kQX2770Layout = {k2770Secure, k2770Common, kStb, kExtra, k2770Lock};
constexpr EfuseLayout kQX2820Layout = {k2820Secure, k2820Common, kStb, k2820Extra, k2820Lock};
constexpr EfuseLayout kQX2840Layout = {k2840Secure, k2840Common, kStb, k2840Extra, k2840Lock};
constexpr EfuseLayout kQX3000Layout = {k3000Secure, k3000Common, kStb, k3000Extra, k3000Lock};
constexpr EfuseLayout kQX3230Layout = {k3230Secure, k3230Common, k3230Stb, kExtra, kHdmiChipLock};
constexpr EfuseLayout kQX3240Layout = {k3240Secure, k3240Common, kStb, kExtra, k3240Lock};
constexpr EfuseLayout kQX3280Layout = {k2660Secure, k3280Common, kStb, k3280Extra, kHdmiChipLock};

const EfuseField* EfuseLayout::Find(EfuseField::Source source) const {
  for (const Fields fields : {secure, common, stb, extra, lock}) {
    const auto found = std::ranges::find(fields, source, &EfuseField::source);
    if (found != fields.end()) return &*found;
  }
  return nullptr;
}

}  // namespace burnkit
