#include "BurnkitLib/images/rom_checksum.h"

#include <numeric>

namespace burnkit {

uint16_t CalcCheckSum16(std::span<const uint8_t> bytes) {
  return static_cast<uint16_t>(std::accumulate(bytes.begin(), bytes.end(), uint32_t{0}));
}

void RomUnitCheckSum::UpdateDLBufCheckSum(std::span<const uint8_t> packet) {
  m_chksum = static_cast<uint16_t>(m_chksum + CalcCheckSum16(packet));
}

}  // namespace burnkit
