// Where a chip has the registers of its real-time clock and of its fuses.
#pragma once

#include <cstdint>
#include <optional>

namespace burnkit {

// The ids behind these, up to 88, are further fuse registers of the later chips.
enum ChipRegId : int32_t {
  RTC_BBPU,
  RTC_POWERKEY1,
  RTC_POWERKEY2,
  RTC_CLR1,
  RTC_CLR2,
  RTC_CLR3,
  RTC_UNLOCK,
  RTC_WRITE_TRIG,
  EFUSE_CON,
  EFUSE_PGMT,
  EFUSE_BPKEY,
  EFUSE_CTRL,
  EFUSE_LOCK,
  EFUSE_USBPID,
  EFUSE_USBVID,
  EFUSE_SPARE0,
  EFUSE_SPARE1,
  EFUSE_SPARE2,
  EFUSE_SEC_CTRL,
  EFUSE_SEC_LOCK,
  EFUSE_AC_KEY,
  EFUSE_SBC_PUBK_HASH,
  EFUSE_HRID,
  EFUSE_SW_RES,
  EFUSE_M_HW_RES0,
};

class ChipRegMap {
 public:
  // The map of a type without one is empty. QX2770M to QX2780M have none: QX2770 serves them.
  explicit ChipRegMap(uint32_t bbchip_type);

  std::optional<uint32_t> operator[](int32_t reg_id) const;
  bool Has(int32_t reg_id) const { return (*this)[reg_id].has_value(); }

  struct Row;

 private:
  const Row* m_row = nullptr;
};

}  // namespace burnkit
