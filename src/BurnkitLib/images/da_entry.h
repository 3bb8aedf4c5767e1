// The agents in a download-agent file: one for each chip, in stages.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "burnkit/status.h"

namespace burnkit {

enum DASection : uint32_t {
  DA_SECTION_EPP,
  DA_SECTION_DA_INIT,  // what the boot ROM loads
  DA_SECTION_DA_LOOP,  // what the first stage loads
  DA_SECTION_NAND_TABLE,
  DA_SECTION_END,
};
const char* GetDASectionName(uint32_t section);

// One stage. The bytes belong to the file's buffer.
struct DALoadRegion {
  std::span<const uint8_t> m_buf;
  uint32_t m_start_addr = 0;
  uint32_t m_sig_offset = 0;
  uint32_t m_sig_len = 0;
};

// The agent for one chip.
class DAEntry {
 public:
  uint16_t m_magic = 0;
  uint16_t m_bbchip_hw_code = 0;
  uint16_t m_bbchip_hw_sub_code = 0;
  uint16_t m_bbchip_hw_ver = 0;
  uint16_t m_bbchip_sw_ver = 0;
  uint16_t m_entry_region_index = 0;
  std::vector<DALoadRegion> m_regions;  // in file order, at most nine

  uint32_t m_info_ver = 0;  // decides which region is which section; 0 without a header

  // S_INVALID_DA_FILE when the agent has no such section.
  STATUS_E QueryDALoadRegion(DASection section, DALoadRegion* region) const;
  void Dump() const;  // into the log
};

// All agents of a file. It is built once and then only read; the buffer must outlive it.
class DAEntrySet {
 public:
  // S_INVALID_DA_FILE when anything in the header, a record or a region isn't sound.
  STATUS_E Parse(std::span<const uint8_t> file);
  // Takes bytes that are no agent file as the first stage for whatever chip there is.
  void ParseRaw(std::span<const uint8_t> agent, uint32_t start_addr);

  // The agent for a chip and its software version, or the next newer one; null when the file has
  // none.
  const DAEntry* GetDAEntry(uint16_t hw_code, uint16_t sw_ver) const;
  const std::vector<DAEntry>& entries() const { return m_entries; }

  std::string m_da_identifier;
  std::string m_da_description;
  uint32_t m_info_ver = 0;
  uint32_t m_info_magic = 0;

  static constexpr uint32_t kInfoMagic = 0x22668899;
  static constexpr uint32_t kNewInfoMagic = 0x55663388;  // with signatures for the boot ROM

 private:
  std::vector<DAEntry> m_entries;
};

// Chips that run another chip's agent.
uint16_t RemapBBChipHwCode(uint16_t hw_code);

}  // namespace burnkit
