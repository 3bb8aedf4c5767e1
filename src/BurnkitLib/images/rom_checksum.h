// The sums that prove that an image arrived as it was.
#pragma once

#include <cstdint>
#include <span>

namespace burnkit {

// The plain sum of the bytes, modulo 65536.
uint16_t CalcCheckSum16(std::span<const uint8_t> bytes);

// What was sent of one image: fed with every packet once, in order, then compared with the agent's
// sum of what it wrote.
class RomUnitCheckSum {
 public:
  void UpdateDLBufCheckSum(std::span<const uint8_t> packet);
  uint16_t GetCheckSum() const { return m_chksum; }

 private:
  uint16_t m_chksum = 0;
};

// The sum of an image as it was loaded, when there is one.
class HostRomCheckSum {
 public:
  void SetCheckSum(uint16_t value) {
    m_chksum = value;
    m_is_set = true;
  }
  bool is_set() const { return m_is_set; }
  bool Check(uint16_t value) const { return value == m_chksum; }

 private:
  uint16_t m_chksum = 0;
  bool m_is_set = false;
};

}  // namespace burnkit
