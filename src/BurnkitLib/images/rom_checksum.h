// The sums that prove that an image arrived as it was.
#pragma once

#include <cstdint>
#include <span>

#include "BurnkitLib/images/unsparse.h"
#include "burnkit/enums.h"

namespace burnkit {

// The plain sum of the bytes, modulo 65536.
uint16_t CalcCheckSum16(std::span<const uint8_t> bytes);
// The same for a run of NAND pages, without the spare bytes behind each.
uint16_t CalcPageCheckSum16(std::span<const uint8_t> pages, uint32_t page_size,
                            uint32_t spare_size);

// What was sent of one image: fed with every packet once, in order, then compared with the agent's
// sum of what it wrote.
class RomUnitCheckSum {
 public:
  // For an image that goes to NAND, before its first packet. Packets hold whole pages.
  void SetNandImage(uint32_t rom_type, uint32_t page_size, uint32_t spare_size);
  void UpdateDLBufCheckSum(std::span<const uint8_t> packet);

  uint16_t GetCheckSum() const { return m_chksum; }  // of every byte
  // What the agent finds when it reads the image back: a YAFFS_IMG without its spare bytes, a
  // sparse image expanded.
  uint16_t GetVerifyCheckSum() const;
  std::optional<uint64_t> GetSparseExpandedSize() const { return m_sparse.expanded_size(); }
  bool IsCutShort() const { return m_sparse.IsCutShort(); }

 private:
  uint32_t m_rom_type = UNKNOWN_ROM;
  uint32_t m_page_size = 0;
  uint32_t m_spare_size = 0;
  uint16_t m_page_data_chksum = 0;
  Unsparse m_sparse;
  uint16_t m_chksum = 0;
};

// The sum of an image as the host has read it before, when there is one.
class HostRomCheckSum {
 public:
  void SetCheckSum(uint16_t value) {
    m_chksum = value;
    m_is_set = true;
  }
  bool is_set() const { return m_is_set; }
  bool IsMatch(uint16_t value) const { return value == m_chksum; }
  bool Check(uint16_t value) const;  // the same, with a line for the log

 private:
  uint16_t m_chksum = 0;
  bool m_is_set = false;
};

}  // namespace burnkit
