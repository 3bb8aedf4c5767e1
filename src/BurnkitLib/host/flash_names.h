// The names of NOR and NAND flashes by the id that an agent reports.
#pragma once

#include <cstdint>
#include <span>

namespace burnkit {

class FlashDeviceNameMap {
 public:
  struct Entry {
    uint16_t id;
    const char* name;
  };

  // The entries are constant and in the order of their ids.
  constexpr explicit FlashDeviceNameMap(std::span<const Entry> entries = {}) : m_entries(entries) {}

  const char* GetName(uint16_t id) const;  // "Unnamed Flash" without an entry
  void DumpDebug() const;

 private:
  std::span<const Entry> m_entries;
};

// No flash is known by name so far.
inline constexpr FlashDeviceNameMap kNorFlashNames, kNandFlashNames;

}  // namespace burnkit
