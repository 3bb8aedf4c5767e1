#include "ModemVELK/RF/MMRF/data_items.h"

#include <algorithm>
#include <cstdint>

namespace {

bool IsSelected(std::uint32_t bitmap, std::size_t item) { return (bitmap >> item & 1) != 0; }

}  // namespace

VELK_RESULT PutItems(Exchange& exchange, ItemKinds kinds, std::uint32_t bitmap,
                     std::string_view area, std::span<const MMRfTestDataItem> items,
                     ItemSlots slots) {
  std::size_t total = 0;
  for (std::size_t n = 0; n < kinds.size(); ++n) {
    if (IsSelected(bitmap, n)) total += items[n].count * kinds[n].size;
  }
  if (ExceedsPeerBuffer(exchange, total)) return VELK_INVALID_ARGUMENTS;

  std::size_t in_order = 0;
  for (std::size_t n = 0; n < kinds.size(); ++n) {
    if (!IsSelected(bitmap, n)) continue;
    const std::size_t size = items[n].count * kinds[n].size;
    // A pointer below the area gives an offset that is too large as well.
    const std::size_t offset = slots.empty() ? in_order
                                             : reinterpret_cast<std::uintptr_t>(items[n].entries) -
                                                   reinterpret_cast<std::uintptr_t>(area.data());
    in_order += size;
    if (offset > total - size) {
      if (size == 0) continue;
      exchange.trace().Error().Print("%s(): item %zu lies outside of the %zu bytes that are sent",
                                     exchange.function(), n, total);
      return VELK_INVALID_ARGUMENTS;
    }
    const std::string_view entries = area.substr(offset, size);
    if (slots.empty()) {  // candidates, which no target has told
      CheckEntries(exchange, kinds[n], entries);
    } else {
      slots[n] = {static_cast<std::uint16_t>(items[n].count), static_cast<std::uint16_t>(offset)};
      exchange.TraceStructure(std::span(entries), {kinds[n].name});
    }
  }
  return exchange.PutPeerBytes(area.substr(0, total));
}

VELK_RESULT GetItems(Exchange& exchange, ItemKinds kinds, std::uint32_t bitmap, ItemSlots slots,
                     std::span<char> area, std::span<MMRfTestDataItem> items) {
  const std::string_view data = exchange.answer().payload();
  for (std::size_t n = 0; n < kinds.size(); ++n) {
    const std::size_t end = slots[n].mem_offset + slots[n].entry_cnt * kinds[n].size;
    if (!IsSelected(bitmap, n) || end <= std::min(data.size(), area.size())) continue;
    exchange.trace().Error().Print(
        "%s() extract result fail: peerBufferLen(%zu), required_size(%zu)", exchange.function(),
        data.size(), end);
    return VELK_FAILED;
  }
  for (std::size_t n = 0; n < kinds.size(); ++n) {
    if (!IsSelected(bitmap, n)) continue;
    const auto [count, offset] = slots[n];
    const std::string_view entries = data.substr(offset, count * kinds[n].size);
    items[n] = {area.data() + offset, count};
    entries.copy(area.data() + offset, entries.size());
    exchange.TraceStructure(std::span(entries), {kinds[n].name});
  }
  return VELK_SUCCESS;
}

bool RepeatsSelection(const Exchange& exchange, const char* what, ItemsEcho asked, ItemsEcho told) {
  const auto line = exchange.trace().Error();
  if (told.num_of_bw != asked.num_of_bw) {
    line.Print(
        "%s() extract result fail: cnfLocal->get_%s_cnf.num_of_bw(%d) != reqLocal->num_of_bw(%d)",
        exchange.function(), what, told.num_of_bw, asked.num_of_bw);
    return false;
  }
  if (told.bitmap != asked.bitmap) {
    line.Print(
        "%s() extract result fail: cnfLocal->%s_cal_data_bitmap(0x%X) != "
        "reqLocal->%s_cal_data_bitmap(0x%X)",
        exchange.function(), what, told.bitmap, what, asked.bitmap);
    return false;
  }
  return true;
}
