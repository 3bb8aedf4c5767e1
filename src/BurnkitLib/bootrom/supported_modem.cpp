#include "BurnkitLib/bootrom/supported_modem.h"

#include <algorithm>

#include "BurnkitLib/host/chip_types.h"
#include "BurnkitLib/host/trace.h"

namespace burnkit {
namespace {

// Every chip has one mode. It has another for each mask whose fuse isn't blown, and a last one
// unless all fuses of `last_mode` are.
constexpr struct ModemFuses {
  uint32_t bbchip_type;
  uint32_t address;
  uint32_t modes[4];
  uint32_t last_mode = 0;
} kModemFuses[] = {
    {QX2660, 0x10206044, {0x80, 0x1}},
    {QX2600, 0x10009170, {0x80000000, 0x40000000}},
    {QX2590, 0x10009170, {0x80000000}},
    {QX2820, 0x10206044, {0x80, 0x4000, 0x1, 0x1}},
    {QX2990, 0x10206044, {0x80, 0x1, 0x10000000, 0x10000000}},
    {QX2770, 0x10206044, {0x80, 0x4000, 0x1, 0x4000}, 0xC0000},
    {QX2650, 0x10009040, {0x20}},
    {QX2770M, 0x10206044, {0x80, 0x4000, 0x1, 0x4000}},
    {QX2830, 0x10206044, {0x80, 0x4000, 0x1, 0x4000}, 0xC0000},
    {QX2780T, 0x10206044, {0x80, 0x4000, 0x1, 0x4000}, 0xC0000},
    {QX2780M, 0x10206044, {0x80, 0x4000, 0x1, 0x4000}},
};

}  // namespace

STATUS_E Burnkit_GetSupportModemInternal(BRom_Base& brom, uint32_t* modem_type) {
  *modem_type = 0;
  const auto* const row =
      std::ranges::find(kModemFuses, brom.GetBBChipType(), &ModemFuses::bbchip_type);
  if (row == std::end(kModemFuses)) {
    FuncTrace(TraceKind::kWarning).Print("Chip Not Support this API.");
    return S_BK_GET_MODEM_FAIL;
  }
  uint32_t fuses = 0;
  const STATUS_E result = brom.BRom_ReadCmd32(row->address, {&fuses, 1});
  if (result != S_DONE) return result;
  const auto has = [&](uint32_t mask) { return (fuses & mask) != mask; };
  *modem_type =
      1 + static_cast<uint32_t>(std::ranges::count_if(row->modes, has)) + has(row->last_mode);
  FuncTrace().Print("[DIDU]0x%08x", fuses);
  FuncTrace().Print("modem_count: %u", *modem_type);
  return S_DONE;
}

}  // namespace burnkit
