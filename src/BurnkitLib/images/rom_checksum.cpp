#include "BurnkitLib/images/rom_checksum.h"

#include <algorithm>

#include "BurnkitLib/host/trace.h"

namespace burnkit {

uint16_t CalcCheckSum16(std::span<const uint8_t> bytes) {
  // Every byte of a download passes here. The compiler vectorizes only loops of a known length.
  constexpr size_t kBlock = 256;
  uint16_t sum = 0;
  for (; bytes.size() >= kBlock; bytes = bytes.subspan(kBlock)) {
    for (size_t i = 0; i < kBlock; ++i) sum += bytes[i];
  }
  for (const uint8_t byte : bytes) sum += byte;
  return sum;
}

uint16_t CalcPageCheckSum16(std::span<const uint8_t> pages, uint32_t page_size,
                            uint32_t spare_size) {
  if (page_size == 0) return 0;
  uint16_t sum = 0;
  for (size_t offset = 0; offset < pages.size(); offset += size_t{page_size} + spare_size) {
    sum +=
        CalcCheckSum16(pages.subspan(offset, std::min<size_t>(page_size, pages.size() - offset)));
  }
  return sum;
}

void RomUnitCheckSum::SetNandImage(uint32_t rom_type, uint32_t page_size, uint32_t spare_size) {
  m_rom_type = rom_type;
  m_page_size = page_size;
  m_spare_size = spare_size;
}

void RomUnitCheckSum::UpdateDLBufCheckSum(std::span<const uint8_t> packet) {
  m_chksum += CalcCheckSum16(packet);
  m_sparse.Feed(packet);
  if (m_rom_type == YAFFS_IMG) {
    m_page_data_chksum += CalcPageCheckSum16(packet, m_page_size, m_spare_size);
  }
}

uint16_t RomUnitCheckSum::GetVerifyCheckSum() const {
  if (m_rom_type == YAFFS_IMG) return m_page_data_chksum;
  return m_sparse.expanded_size() ? m_sparse.sum() : m_chksum;
}

bool HostRomCheckSum::Check(uint16_t value) const {
  if (IsMatch(value)) return true;
  FuncTrace(TraceKind::kError)
      .Print("Buffer check failed, buffer checksum(0x%04X), ref(0x%04X).", value, m_chksum);
  return false;
}

}  // namespace burnkit
