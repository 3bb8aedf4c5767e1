#include "BurnkitLib/efuse/efuse_chips.h"

#include <utility>

#include "BurnkitLib/host/chip_types.h"

namespace burnkit {
namespace {

constexpr EfuseChip::ReadMode kTwoModeBits = {{EFUSE_CON, 0x30}, 0x10};
constexpr EfuseChip::ReadMode kOneModeBit = {{EFUSE_CON, 0x10}};
constexpr EfuseChip::ReadMode kMacroModeBit = {{kEfuseMacro, 0x8000000}};
constexpr EfuseChip::Bits kEccInCtrl = {EFUSE_CTRL, 0x200};

// A relative of `chip`, with what differs.
template <class Change>
constexpr EfuseChip Like(EfuseChip chip, const char* class_name, uint32_t model,
                         const PmicRow& pmic, Change change) {
  chip.class_name = class_name;
  chip.model = model;
  chip.pmic = &pmic;
  change(chip);
  return chip;
}

constexpr EfuseChip kQX2600 = {
    .class_name = "EfuseQX2600",
    .model = 2600,
    .layout = &kQX2600Layout,
    .pmic = &EfusePMIC_QX2590,
    .reblow_mark = {73, 0xC0000000},
    .broken_mark = {73, 0x30000000},
    .ecc_enable = {73, 0x1800000},
    .read_mode = kTwoModeBits,
    .fsource = 2000,
};

constexpr EfuseChip kQX2590 = Like(kQX2600, "EfuseQX2590", 2590, EfusePMIC_QX2590, [](auto& chip) {
  chip.layout = &kQX2590Layout;
  chip.reblow_mark = {73, 0x18000000};
  chip.broken_mark = {73, 0x6000000};
});

constexpr EfuseChip kQX2660 = {
    .class_name = "EfuseQX2660",
    .model = 2660,
    .layout = &kQX2660Layout,
    .pmic = &EfusePMIC_QX2590,
    .reblow_mark = {72, 0xC0000000},
    .broken_mark = {72, 0x30000000},
    .ecc_enable = kEccInCtrl,
    .read_mode = kTwoModeBits,
    .fsource = 2000,
    .write_vcore = 1150,
    .verify_vcores = {1150, 1070},
};

constexpr EfuseChip kQX2680 = Like(kQX2660, "EfuseQX2680", 2680, EfusePMIC_QX2680, [](auto& chip) {
  chip.read_mode = kMacroModeBit;
  chip.power_down = {0x1000000};
  chip.fsource = 1850;
  chip.write_vcore = 1000;
  chip.verify_vcores = {950, 1050};
  chip.verifies_without_fsource = true;
});

constexpr EfuseChip kQX2990 = Like(kQX2680, "EfuseQX2990", 2990, EfusePMIC_QX2990, [](auto& chip) {
  chip.write_vcore = 0;
  chip.levels = {950, 1000, 1150};
  chip.tells_sec_ctrl_bit9 = true;
});

constexpr EfuseChip kQX3280 = Like(kQX2680, "EfuseQX3280", 3280, EfusePMIC_QX3240, [](auto& chip) {
  chip.layout = &kQX3280Layout;
  chip.fsource = 1800;
  chip.write_vcore = 0;
  chip.levels = {950, 1050, 1150};
  chip.before_read = chip.before_vcore = {0x270, 0};
});

constexpr EfuseChip kQX2690 = Like(kQX2680, "EfuseQX2690", 2690, EfusePMIC_QX2690, [](auto& chip) {
  chip.links = EfuseChip::kEither;
  chip.levels = {1050, 1050, 1050};
  chip.verify_vcores = {1000};
  chip.pdn_vcore = 1000;
  chip.brom_may_supply = chip.reblows_with_ecc = true;
});

constexpr EfuseChip kQX2770 = {
    .class_name = "EfuseQX2770",
    .model = 2770,
    .links = EfuseChip::kBootRomReadsToo,
    .layout = &kQX2770Layout,
    .pmic = &EfusePMIC_QX2770,
    .reblow_mark = {72, 0x80000000},
    .broken_mark = {72, 0x60000000},
    .ecc_enable = kEccInCtrl,
    .read_mode = kTwoModeBits,
    .fsource = 2000,
    .levels = {1070, 1150, 1100},
    .verify_vcores = {1070, 1150},
    .reads_without_fsource = true,
};

constexpr EfuseChip kQX2650 = Like(kQX2770, "EfuseQX2650", 2650, EfusePMIC_QX2650, [](auto& chip) {
  chip.links = EfuseChip::kAgent;
  chip.layout = &kQX2650Layout;
  chip.fsource = 1900;
  chip.before_write = {0x558, 0x8B00};
  chip.before_read = {0x558, 0x8000};
  chip.reads_without_fsource = false;
});

constexpr EfuseChip kQX2820 = {
    .class_name = "EfuseQX2820",
    .model = 2820,
    .links = EfuseChip::kEither,
    .layout = &kQX2820Layout,
    .pmic = &EfusePMIC_2820,
    .reblow_mark = {76, 0x40000000},  // bit 31 is the USB ids' copy
    .broken_mark = {73, 0x30000000},
    .ecc_enable = {73, 0x40000000},
    .read_mode = kMacroModeBit,
    .fsource = 1850,
    .levels = {950, 1000, 1100},
    .verify_vcores = {950, 1000, 1100},
    .brom_may_supply = true,
};

constexpr EfuseChip kQX2840 = {
    .class_name = "EfuseQX2840",
    .model = 2840,
    .layout = &kQX2840Layout,
    .pmic = &EfusePMIC_QX2840,
    .reblow_mark = {72, 0xC0000},
    .broken_mark = {72, 0x30000},
    .ecc_enable = {73, 0x40000000},
    .read_mode = kMacroModeBit,
    .power_down = {0x1000000},
    .fsource = 1850,
    .levels = {1070, 1150, 1100},
    .verify_vcores = {1070, 1150},
    .before_write = {0xAF8, 0x4000},
};

constexpr EfuseChip kQX3000 = Like(kQX2840, "EfuseQX3000", 3000, EfusePMIC_QX2840, [](auto& chip) {
  chip.layout = &kQX3000Layout;
  chip.reblow_mark = {79, 0x30000000};
  chip.broken_mark = {79, 0xC0000000};
  chip.ecc_enable = {77, 0x10000000};
  chip.read_mode = {{kEfuseMacro, 0x800000}};
  chip.power_down = {0x1000000, 0x100000};
  chip.fsource = 1800;
  chip.levels = chip.verify_vcores = {950, 1000, 1050};
});

constexpr EfuseChip kQX3230 = {
    .class_name = "EfuseQX3230",
    .model = 3230,
    .layout = &kQX3230Layout,
    .pmic = nullptr,
    .reblow_mark = {26, 0xC0000},
    .broken_mark = {26, 0x30000},
    .ecc_enable = kEccInCtrl,
    .read_mode = kOneModeBit,
    .fsource = 2000,
    .reads_voltages_back = true,
};

constexpr EfuseChip kQX3390 = Like(kQX3230, "EfuseQX3390", 3390, EfusePMIC_QX3390, [](auto& chip) {
  chip.levels = {1037, 1150, 0};
  chip.verify_vcores = {1037, 1150};
  chip.before_chosen_vcore = {0x216, 0};
  chip.reads_voltages_back = false;
});

constexpr EfuseChip kQX3250 = Like(kQX3390, "EfuseQX3250", 3250, EfusePMIC_QX3250, [](auto&) {});

constexpr EfuseChip kQX3240 = {
    .class_name = "EfuseQX3240",
    .model = 3240,
    .links = EfuseChip::kEither,
    .layout = &kQX3240Layout,
    .pmic = &EfusePMIC_QX3240,
    .reblow_mark = {16, 0x30},
    .broken_mark = {16, 0xC0},
    .read_mode = kOneModeBit,
    .fsource = 2000,
    .levels = {950, 1050, 1150},
    .verify_vcores = {950, 1050, 1150},
};

constexpr std::pair<uint32_t, const EfuseChip*> kChips[] = {
    {QX2660, &kQX2660}, {QX2600, &kQX2600}, {QX3240, &kQX3240}, {QX2680, &kQX2680},
    {QX2590, &kQX2590}, {QX2690, &kQX2690}, {QX3230, &kQX3230}, {QX3280, &kQX3280},
    {QX2820, &kQX2820}, {QX2030, &kQX2600}, {QX3390, &kQX3390}, {QX2990, &kQX2990},
    {QX2770, &kQX2770}, {QX2650, &kQX2650}, {QX3250, &kQX3250}, {QX2840, &kQX2840},
    {QX3000, &kQX3000},
};

}  // namespace

uint32_t EfuseTypeOf(uint32_t bbchip_type) {
  return bbchip_type >= QX2770M && bbchip_type <= QX2780M ? uint32_t{QX2770} : bbchip_type;
}

const EfuseChip* FindEfuseChip(uint32_t efuse_type) {
  for (const auto& [type, chip] : kChips) {
    if (type == efuse_type) return chip;
  }
  return nullptr;
}

}  // namespace burnkit
