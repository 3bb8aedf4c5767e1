#include "BurnkitLib/bootrom/chip_remap.h"

#include <algorithm>
#include <cstdio>
#include <string>

#include "BurnkitLib/host/trace.h"
#include "System/text.h"

namespace burnkit {
namespace {

std::string Text(const std::array<uint16_t, 4>& values) {
  return sys::Format("0x%04X, 0x%04X, 0x%04X, 0x%04X", values[0], values[1], values[2], values[3]);
}

}  // namespace

ChipRemap::ChipRemap(const debugconf& settings) {
  const int count = settings.get_int("ChipRemap.items_num", 0);
  if (count > 0) VelkTrace().Print("    ChipRemap.items_num = %d", count);
  for (int i = 0; i < count; ++i) {
    const std::string text = settings.get_string(sys::Format("ChipRemap.items[%d]", i), "");
    Identity from, to;
    int match_any = 0;
    if (std::sscanf(text.c_str(), "0x%hx,0x%hx,0x%hx,0x%hx,0x%hx,0x%hx,0x%hx,0x%hx,%d", &from[0],
                    &from[1], &from[2], &from[3], &to[0], &to[1], &to[2], &to[3],
                    &match_any) != 9) {
      VelkTrace().Print("    ChipRemap.items[%d]: invalid (%s)", i, text.c_str());
      continue;
    }
    VelkTrace().Print("    ChipRemap.items[%d] = %s, %s", i, Text(from).c_str(), Text(to).c_str());
    m_items.push_back({from, to, match_any != 0});
  }
}

// Never destroyed: threads of the host program may still connect while it exits.
const ChipRemap& ChipRemap::Instance() {
  static const ChipRemap& instance = *new ChipRemap(debugconf::instance());
  return instance;
}

bool ChipRemap::lookup(BBChipID* chip) const {
  auto& die = chip->DigitalDie;
  const Identity target = {die.hw_code, die.hw_subcode, die.hw_ver, die.sw_ver};
  const auto item = std::ranges::find_if(
      m_items, [&](const Item& item) { return item.match_any || item.from == target; });
  if (item == m_items.end()) return false;
  VelkTrace().Print("    ChipRemap.lookup(%s) = (%s)", Text(target).c_str(),
                    Text(item->to).c_str());
  die.hw_code = item->to[0];
  die.hw_subcode = item->to[1];
  die.hw_ver = item->to[2];
  die.sw_ver = item->to[3];
  return true;
}

}  // namespace burnkit
