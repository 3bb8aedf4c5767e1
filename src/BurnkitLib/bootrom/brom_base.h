// A target in its boot ROM.
#pragma once

#include <memory>
#include <span>

#include "BurnkitLib/bootrom/bbchip_id.h"
#include "BurnkitLib/host/com_util.h"
#include "burnkit/connection.h"

namespace burnkit {

struct DALoadRegion;
class DAEntry;

// What a boot-ROM object is made with.
struct BRomSettings {
  std::shared_ptr<com_util> com;
  uint32_t ext_clock = AUTO_DETECT_EXT_CLOCK;
  uint32_t baud_rate = 115200;
  uint32_t ms_boot_timeout = 0;  // 0 waits without end
  uint32_t max_start_cmd_retry_count = 0;
  const int* p_bootstop = nullptr;  // the caller's stop word
};

// Sends bytes and commands to the boot ROM over the port that it shares with the connection. The
// subclasses detect the chip (BRom_AutoBoot) and know its registers (BRom_Chip).
//
// One thread uses an object. Every value goes most significant byte first. Results are 0, S_STOP,
// the number of the step that failed, or the boot ROM's own status of 0x1000 and more; nothing is
// tried again.
class BRom_Base {
 public:
  explicit BRom_Base(BRomSettings settings) : m_settings(std::move(settings)) {}
  virtual ~BRom_Base() = default;
  BRom_Base(const BRom_Base&) = delete;

  // Bytes. The echo forms compare what the boot ROM sends back.
  STATUS_E WriteData(const void* data, uint32_t length);
  STATUS_E ReadData(void* buffer, uint32_t length, uint32_t timeout_ms);
  STATUS_E Write16Data(uint16_t value);
  STATUS_E Write32Data(uint32_t value);
  STATUS_E Read16Data(uint16_t* value, uint32_t timeout_ms = 30000);
  STATUS_E Read32Data(uint32_t* value, uint32_t timeout_ms = 30000);
  STATUS_E Write8DataWithEcho(uint8_t value, uint32_t timeout_ms = 10000);
  STATUS_E Write16DataWithEcho(uint16_t value);
  STATUS_E Write32DataWithEcho(uint32_t value);

  // Who answers: 3 when the target doesn't know the question.
  STATUS_E BRom_GetVer(uint8_t* version);
  STATUS_E BRom_GetBootLoaderVer(uint8_t* version);
  STATUS_E BRom_GetFWVer(std::span<uint8_t> text, uint32_t* length);  // cut to `text`
  STATUS_E BRom_GetHWCode(uint16_t* hw_code);
  STATUS_E BRom_GetHWSWVer(uint16_t* hw_ver, uint16_t* sw_ver, uint16_t* hw_subcode);

  // Memory and registers. The older form here serves the detection; chips have their own.
  virtual STATUS_E BRom_ReadCmd16(uint32_t address, std::span<uint16_t> values);
  virtual STATUS_E BRom_ReadCmd32(uint32_t address, std::span<uint32_t> values);
  virtual STATUS_E BRom_WriteCmd16(uint32_t address, std::span<const uint16_t> values);
  virtual STATUS_E BRom_WriteCmd32(uint32_t address, std::span<const uint32_t> values);

  // The jumps out of the boot ROM. The verified one makes it check the agent's signatures.
  virtual STATUS_E BRom_JumpDACmd(uint32_t address);
  virtual STATUS_E BRom_JumpBLCmd();
  STATUS_E BRom_JumpAndVerify4EndUser(uint32_t address, const DAEntry& entry, uint8_t* error_code);

  // From here to the running agent of `arg`; `result` learns what the boot ROM tells.
  virtual STATUS_E Boot_Burnkit(const BOOT_BURNKIT_ARG& arg, BOOT_RESULT* result);

  // What differs by chip. 0 is success; a chip without such a thing succeeds.
  virtual STATUS_E SetReg_DisableWatchDogTimer() { return S_DONE; }
  virtual STATUS_E SetReg_Remap() { return S_DONE; }
  virtual STATUS_E SetReg_LockPowerKey() { return S_DONE; }
  virtual STATUS_E SetReg_ReleasePowerKey() { return S_DONE; }
  virtual STATUS_E SetReg_PowerOnDISPMFG() { return S_DONE; }
  virtual STATUS_E ForceCharge(uint32_t /*mode*/) { return S_DONE; }
  virtual void RefineBBChipType() {}
  // Whether a layout for this chip fits the target; if not, the last-error message says so.
  virtual bool IsChipTypeMatch(uint32_t layout_chip_type);

  const BBChipID& bbchip_id() const { return m_bbchip_id; }
  uint32_t GetBBChipType() const { return m_bbchip_id.m_bbchip_type; }
  uint32_t ext_clock() const { return m_settings.ext_clock; }
  bool brom_ver_valid() const { return m_brom_ver_valid; }  // it answered BRom_GetVer
  com_util& com() { return *m_settings.com; }

  uint32_t m_sec_config = 0;  // the chip's security word, for the connection

 protected:
  BRomSettings m_settings;
  BBChipID m_bbchip_id;
  uint8_t m_brom_ver = 0xFF;  // 0xFF: unknown
  bool m_brom_ver_valid = false;
  bool m_usb_cable = false;
};

// Runs the start handshake, identifies the chip and makes its object; *out is null when the result
// isn't S_DONE. `result` gets what was found out, and may be null. `bbchip_type` other than
// AUTO_DETECT_BBCHIP gives S_UNSUPPORTED_OPERATION.
STATUS_E CreateBromObject_Internal(const char* caller, uint32_t bbchip_type, BRomSettings settings,
                                   BOOT_RESULT* result, std::unique_ptr<BRom_Base>* out);

// What a new BOOT_RESULT holds: an unknown chip and clock, all else zero.
void ResetBootResult(BOOT_RESULT* result);

}  // namespace burnkit
