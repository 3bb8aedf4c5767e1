// A target in its boot ROM.
#pragma once

#include <functional>
#include <memory>
#include <span>

#include "BurnkitLib/host/bbchip_id.h"
#include "BurnkitLib/host/com_util.h"
#include "burnkit/boot_mode.h"

namespace burnkit {

class DAEntry;

// What a boot-ROM object is made with.
struct BRomSettings {
  std::shared_ptr<com_util> com;
  uint32_t ext_clock = AUTO_DETECT_EXT_CLOCK;
  uint32_t baud_rate = 115200;
  uint32_t ms_boot_timeout = 0;  // 0 waits without end
  uint32_t max_start_cmd_retry_count = 0;
  const int* p_bootstop = nullptr;  // the caller's stop word
  // Told once, when the host begins to call the boot ROM; may be null.
  CALLBACK_READY_TO_POWER_ON ready_power_on = nullptr;
  uintptr_t ready_power_on_wparam = 0;
  uintptr_t ready_power_on_lparam = 0;

  static BRomSettings From(const BOOT_BURNKIT_ARG& arg, std::shared_ptr<com_util> com,
                           const int* p_bootstop) {
    return {std::move(com),
            arg.m_ext_clock,
            arg.m_baud_rate,
            arg.ms_boot_timeout,
            arg.max_start_cmd_retry_count,
            p_bootstop,
            arg.m_ready_power_on_wnd,
            arg.m_ready_power_on_wparam,
            arg.m_ready_power_on_lparam};
  }
};

// Sends bytes and commands to the boot ROM over the port that it shares with the connection. The
// subclasses detect the chip (BRom_AutoBoot) and know its commands and registers (BRom_QX2550).
//
// One thread uses an object. Every value goes most significant byte first. Results are 0, S_STOP,
// the number of the step that failed, or the boot ROM's own status of 0x1000 and more; nothing is
// tried again.
class BRom_Base {
 public:
  // The command bytes that read and write memory. The older ones work before the chip is known.
  struct MemoryCommands {
    uint8_t read16, read32, write16, write32;
    bool with_status;  // the boot ROM answers with a status before the words and after them
  };
  static constexpr uint8_t kNewestVersion = 5;  // of a boot ROM that this library knows
  static constexpr MemoryCommands kOlderCommands{0xA2, 0xAF, 0xA1, 0xD4, false};

  explicit BRom_Base(BRomSettings settings, const MemoryCommands& commands = kOlderCommands)
      : m_settings(std::move(settings)), m_commands(commands) {}
  virtual ~BRom_Base() = default;
  BRom_Base(const BRom_Base&) = delete;

  // Bytes. A read waits for all of them; what doesn't come reads as 0. The echo forms compare what
  // the boot ROM sends back: 4 when it differs.
  STATUS_E WriteData(const void* data, uint32_t length);
  STATUS_E ReadData(void* buffer, uint32_t length, uint32_t timeout_ms);
  STATUS_E Read16Data(uint16_t* value, uint32_t timeout_ms = 30000);
  STATUS_E Read32Data(uint32_t* value, uint32_t timeout_ms = 30000);
  STATUS_E Write8DataWithEcho(uint8_t value, uint32_t timeout_ms = 10000);
  STATUS_E Write16DataWithEcho(uint16_t value);
  STATUS_E Write32DataWithEcho(uint32_t value);
  // A status word that accepts: below 0x1000.
  STATUS_E ReadStatus();
  // Data in packets, each told to `on_packet` by the bytes that have left, then the target's sum:
  // S_BROM_CHKSUM16_MEM_RESULT_DIFF when it isn't the data's. Steps: 1 data, 2 sum, 3 status.
  STATUS_E WriteDataWithCheckSum(std::span<const uint8_t> data,
                                 const std::function<void(uint32_t)>& on_packet = {});

  // Who answers: 3 when the target doesn't know the question.
  STATUS_E BRom_GetVer(uint8_t* version);
  STATUS_E BRom_GetBootLoaderVer(uint8_t* version);
  // A text that is too long for `text` is cut; it always ends with a NUL. *length is the whole one.
  STATUS_E BRom_GetFWVer(std::span<char> text, uint32_t* length);
  STATUS_E BRom_GetHWCode(uint16_t* hw_code);
  STATUS_E BRom_GetHWSWVer(uint16_t* hw_ver, uint16_t* sw_ver, uint16_t* hw_subcode);

  // Memory and registers. Steps: 1 to 3 command, address and count, 5 the words, 4 and 6 a status.
  STATUS_E BRom_ReadCmd16(uint32_t address, std::span<uint16_t> values);
  STATUS_E BRom_ReadCmd32(uint32_t address, std::span<uint32_t> values);
  STATUS_E BRom_WriteCmd16(uint32_t address, std::span<const uint16_t> values);
  STATUS_E BRom_WriteCmd32(uint32_t address, std::span<const uint32_t> values);
  // The target's sum over a stretch of its memory: its 16-bit words, exclusively or'ed.
  STATUS_E BRom_CheckSumCmd(uint32_t address, uint32_t word_count, uint16_t* checksum);

  // Makes the boot ROM check the agent's signatures before it starts the agent.
  STATUS_E BRom_JumpAndVerify4EndUser(uint32_t address, const DAEntry& entry, uint8_t* error_code);

  // What only an identified chip can do. The jumps leave the boot ROM, to the agent or to the boot
  // loader; Boot_Burnkit goes the whole way to the running agent of `arg`, and tells `result` what
  // the boot ROM says; BootMode boots the target into another mode.
  virtual STATUS_E BRom_JumpDACmd(uint32_t /*address*/) { return S_UNSUPPORTED_OPERATION; }
  virtual STATUS_E BRom_JumpBLCmd() { return S_UNSUPPORTED_OPERATION; }
  virtual STATUS_E Boot_Burnkit(const BOOT_BURNKIT_ARG& /*arg*/, BOOT_RESULT* /*result*/) {
    return S_UNSUPPORTED_OPERATION;
  }
  virtual STATUS_E BootMode(const BOOT_ARG& /*arg*/) { return S_UNSUPPORTED_OPERATION; }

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

  uint32_t GetBBChipType() const { return GetBaseBBChipType(m_bbchip_id.m_bbchip_type); }
  const BBChipID& bbchip_id() const { return m_bbchip_id; }
  uint32_t ext_clock() const { return m_settings.ext_clock; }
  bool brom_ver_valid() const { return m_brom_ver_valid; }  // it answered BRom_GetVer
  com_util& com() { return *m_settings.com; }

  uint32_t m_sec_config = 0;  // the chip's security word, for the connection

 protected:
  BRomSettings m_settings;
  BBChipID m_bbchip_id;

 private:
  friend class BRom_PowerKeyLockSentry;

  STATUS_E WriteWithEcho(std::span<const uint8_t> bytes, uint32_t timeout_ms);
  STATUS_E AskVersion(uint8_t question, uint8_t* version);
  // What stands before the words of a memory command, what happens to each, and what follows.
  template <class Words, class Transfer>
  STATUS_E MemoryCommand(uint8_t command, uint32_t address, Words words, Transfer transfer);

  const MemoryCommands& m_commands;
  bool m_brom_ver_valid = false;
};

// Keeps the target powered: holds its power key until the end of the scope, or for good.
class BRom_PowerKeyLockSentry {
 public:
  explicit BRom_PowerKeyLockSentry(BRom_Base& brom)
      : m_base(brom), m_locked(brom.SetReg_LockPowerKey() == S_DONE) {}
  ~BRom_PowerKeyLockSentry();
  BRom_PowerKeyLockSentry(const BRom_PowerKeyLockSentry&) = delete;

  bool locked() const { return m_locked; }
  void Dismiss() { m_locked = false; }

 private:
  BRom_Base& m_base;
  bool m_locked;
};

// Runs the start handshake, identifies the chip and makes its object; *out is null when the result
// isn't S_DONE. `result` gets what was found out, and may be null. `bbchip_type` other than
// AUTO_DETECT_BBCHIP gives S_UNSUPPORTED_OPERATION.
STATUS_E CreateBromObject_Internal(const char* caller, uint32_t bbchip_type, BRomSettings settings,
                                   BOOT_RESULT* result, std::unique_ptr<BRom_Base>* out);

// What a new BOOT_RESULT holds: an unknown chip and clock, all else zero.
void ResetBootResult(BOOT_RESULT* result);

}  // namespace burnkit
