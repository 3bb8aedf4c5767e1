// A target in its boot ROM.
#pragma once

#include <memory>
#include <source_location>
#include <span>
#include <utility>

#include "BurnkitLib/host/bbchip_id.h"
#include "BurnkitLib/host/ports/com_util.h"
#include "burnkit/boot_mode.h"
#include "burnkit/brom.h"

namespace burnkit {

class BRomSecurity;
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

// A stretch for the target's memory.
struct BRomDataBlock {
  uint32_t m_baseaddr = 0;
  std::span<const uint8_t> m_data;
  uint32_t m_data_sig_len = 0;  // so many of its bytes are a signature
};

// Who is told that an upload begins, and how far it is. Either may be null.
struct BRomUploadCallbacks {
  CALLBACK_DOWNLOAD_DA_INIT init = nullptr;
  void* init_arg = nullptr;
  CALLBACK_DOWNLOAD_DA progress = nullptr;
  void* progress_arg = nullptr;
};

// Sends bytes and commands to the boot ROM over the port that it shares with the connection. Its
// commands are the older ones, which work before the chip is known. The subclasses detect the chip
// (BRom_AutoBoot) and know its commands and registers (BRom_QX2550).
//
// One thread uses an object. Every value goes most significant byte first. Results are 0, S_STOP,
// the number of the step that failed, or the boot ROM's own status of 0x1000 and more; nothing is
// tried again.
class BRom_Base {
 public:
  static constexpr uint8_t kNewestVersion = 5;  // of a boot ROM that this library knows
  // Milliseconds for the answer to a command byte, and for any other.
  static constexpr uint32_t kCommandTime = 10000, kAnswerTime = 30000;
  static constexpr STATUS_E kWrongEcho = 4;

  explicit BRom_Base(BRomSettings settings, const BBChipID& chip = {})
      : m_settings(std::move(settings)), m_bbchip_id(chip) {}
  virtual ~BRom_Base() = default;
  BRom_Base(const BRom_Base&) = delete;

  // The object for an identified chip; null when there is none for its type.
  static std::unique_ptr<BRom_Base> CreateObject(const BBChipID& chip, BRomSettings settings);

  // --- The line (brom_transport.cpp)

  // With `scale` the time-outs are those of a 13 MHz clock; a faster one gets less.
  STATUS_E SetBRomCommTimeouts(uint32_t read_timeout_ms, uint32_t write_timeout_ms,
                               bool scale = false);
  // The port runs at the clock times `multiple` times the base rate.
  STATUS_E SetBRomCommState(uint8_t multiple = 1);
  STATUS_E SwitchBaudrate();  // to the other one of the base rates 9600 and 57600

  // A read waits for all bytes; what doesn't come reads as 0. The echo forms compare what the boot
  // ROM sends back: kWrongEcho when it differs.
  STATUS_E WriteData(const void* data, uint32_t length);
  STATUS_E Write16Data(uint16_t value);
  STATUS_E Write32Data(uint32_t value);
  STATUS_E ReadData(void* buffer, uint32_t length, uint32_t timeout_ms);
  STATUS_E Read16Data(uint16_t* value, uint32_t timeout_ms = kAnswerTime);
  STATUS_E Read32Data(uint32_t* value, uint32_t timeout_ms = kAnswerTime);
  STATUS_E Write8DataWithEcho(uint8_t value, uint32_t timeout_ms = kCommandTime);
  STATUS_E Write16DataWithEcho(uint16_t value);
  STATUS_E Write32DataWithEcho(uint32_t value);

  // --- Commands (brom_commands.cpp)

  // Who answers: 3 when the target doesn't know the question.
  STATUS_E BRom_GetVer(uint8_t* version);
  STATUS_E BRom_GetBootLoaderVer(uint8_t* version);
  // A text that is too long for `text` is cut; it always ends with a NUL. *length is the whole one.
  STATUS_E BRom_GetFWVer(std::span<char> text, uint32_t* length);
  STATUS_E BRom_GetHWCode(uint16_t* hw_code);
  STATUS_E BRom_GetHWSWVer(uint16_t* hw_ver, uint16_t* sw_ver, uint16_t* hw_subcode);
  STATUS_E BRom_BootLoaderReady();  // when it isn't, its answer is the result
  // From then on bytes go to a preloader's challenge handler. Asks only once.
  STATUS_E Enable_PL_Chanllenge();

  // Memory and registers.
  STATUS_E BRom_ReadCmd16Old(uint32_t address, std::span<uint16_t> values);
  virtual STATUS_E BRom_ReadCmd16(uint32_t address, std::span<uint16_t> values) {
    return BRom_ReadCmd16Old(address, values);
  }
  virtual STATUS_E BRom_ReadCmd32(uint32_t address, std::span<uint32_t> values);
  virtual STATUS_E BRom_WriteCmd16(uint32_t address, std::span<const uint16_t> values);
  virtual STATUS_E BRom_WriteCmd32(uint32_t address, std::span<const uint32_t> values);
  // The target's sum over a stretch of its memory: its 16-bit words, exclusively or'ed.
  STATUS_E BRom_CheckSumCmd(uint32_t address, uint32_t word_count, uint16_t* checksum);
  // S_BROM_CHKSUM16_MEM_RESULT_DIFF when a block arrived damaged. Of three blocks and more the last
  // two stay with the host.
  virtual STATUS_E BRom_WriteBuf(std::span<const BRomDataBlock> blocks,
                                 const BRomUploadCallbacks& callbacks);

  // Ways out of the boot ROM. Those that verify make it check signatures first; *error_code is its
  // verdict.
  virtual STATUS_E BRom_JumpCmd(uint32_t jump_addr);
  virtual STATUS_E BRom_JumpDACmd(uint32_t /*jump_addr*/, bool /*waits_for_ack*/) {
    return S_UNSUPPORTED_OPERATION;
  }
  virtual STATUS_E BRom_JumpBLCmd();
  STATUS_E BRom_JumpTulmCmd();
  STATUS_E BRom_JumpAndVerify(uint32_t jump_addr, uint32_t sig_addr, uint32_t sig_len,
                              uint8_t* error_code);
  STATUS_E BRom_JumpAndVerify4EndUser(uint32_t jump_addr, const DAEntry& entry,
                                      uint8_t* error_code);

  // --- What only an identified chip can do

  // The whole way to the running agent of `arg`; `result` learns what the boot ROM says.
  virtual STATUS_E Boot_Burnkit(const BOOT_BURNKIT_ARG&, BRomSecurity&, BOOT_RESULT* /*result*/) {
    return S_UNSUPPORTED_OPERATION;
  }
  // Boots the target into another mode.
  virtual STATUS_E BootMode(const BOOT_ARG&, BRomSecurity&) { return S_UNSUPPORTED_OPERATION; }
  // Resets the target, with the SoftwareResetKey of the target settings.
  virtual STATUS_E SetReg_EnableWatchDogTimer() { return S_UNSUPPORTED_OPERATION; }

  // What differs by chip. 0 is success; a chip without such a thing succeeds.
  virtual STATUS_E Init() { return S_DONE; }  // runs once, after the handshake
  virtual STATUS_E SetReg_DisableWatchDogTimer() { return S_DONE; }
  virtual STATUS_E SetReg_Remap() { return S_DONE; }
  virtual STATUS_E SetReg_LockPowerKey() { return S_DONE; }
  virtual STATUS_E SetReg_ReleasePowerKey() { return S_DONE; }
  virtual STATUS_E SetReg_PowerOnDISPMFG();
  virtual STATUS_E ForceCharge(uint32_t mode);
  virtual STATUS_E RefineBBChipType() { return S_DONE; }
  virtual STATUS_E GetBusFreq(uint32_t* khz);  // 0 when it isn't known
  virtual STATUS_E BRom_SetWatchDogTimeout(uint32_t /*timeout_ms*/) { return S_DONE; }
  virtual STATUS_E Brom_SetupUSB(uint32_t action);  // takes the target off the USB
  virtual STATUS_E Brom_WrapInitCmd() { return S_DONE; }
  virtual STATUS_E Brom_WrapWrite16Cmd(uint16_t /*address*/, uint16_t /*value*/) { return S_DONE; }
  virtual STATUS_E Brom_WrapRead16Cmd(uint16_t /*address*/, uint16_t* /*value*/) { return S_DONE; }
  virtual STATUS_E Brom_WrapDeInitCmd() { return S_DONE; }
  // For CreateBRomI2C and CreateBRomPWR. 0: there is no such bus.
  virtual uint32_t GetI2CBaseAddr(uint32_t /*version*/, uint32_t /*channel*/) const { return 0; }
  virtual bool IsPWRCmdSupported(uint32_t /*version*/) const { return false; }
  // Whether a layout for this chip fits the target; if not, the last-error message says so.
  virtual bool IsChipTypeMatch(uint32_t layout_chip_type);

  uint32_t GetBBChipType() const { return GetBaseBBChipType(m_bbchip_id.m_bbchip_type); }
  const BBChipID& bbchip_id() const { return m_bbchip_id; }
  uint32_t ext_clock() const { return m_settings.ext_clock; }
  bool brom_ver_valid() const { return m_brom_ver_valid; }  // it answered BRom_GetVer
  com_util& com() { return *m_settings.com; }
  const int* stopflag() const { return m_settings.p_bootstop; }
  // How many commands have ended in their middle, where the boot ROM may still wait for bytes.
  uint32_t broken_commands() const { return m_broken_commands; }

  // For what must be done also when the caller has asked to stop.
  class IgnoreStop {
   public:
    explicit IgnoreStop(BRom_Base& brom)
        : m_brom(brom), m_stop(std::exchange(brom.m_settings.p_bootstop, nullptr)) {}
    ~IgnoreStop() { m_brom.m_settings.p_bootstop = m_stop; }
    IgnoreStop(const IgnoreStop&) = delete;

   private:
    BRom_Base& m_brom;
    const int* const m_stop;
  };

 protected:
  // Whether the caller asks to stop, which the log is told in the name of the function that asks.
  bool IsToStop(std::source_location where = std::source_location::current()) const;

  BRomSettings m_settings;
  BBChipID m_bbchip_id;
  uint32_t m_baud_rate = 9600;  // the base rate
  bool m_usb_cable = false;     // data needn't be echoed
  // A stop waits for the end of the command, unless the target has fallen silent. Whoever latches
  // the power needs a boot ROM that still listens when it is to be released.
  bool m_finishes_commands = false;

 private:
  friend class BRomExchange;

  template <class Number>
  STATUS_E WriteWithEcho(Number value, uint32_t timeout_ms,
                         std::source_location where = std::source_location::current());
  STATUS_E AskVersion(const char* name, uint8_t question, uint8_t* version,
                      std::source_location where = std::source_location::current());

  uint32_t m_broken_commands = 0;
  bool m_brom_ver_valid = false;
  bool m_pl_challenge_done = false;
};

// Keeps the target powered: holds its power key until the end of the scope, or for good.
class BRom_PowerKeyLockSentry {
 public:
  explicit BRom_PowerKeyLockSentry(BRom_Base& brom);
  ~BRom_PowerKeyLockSentry();
  BRom_PowerKeyLockSentry(const BRom_PowerKeyLockSentry&) = delete;

  bool locked() const { return m_locked; }
  void Dismiss() { m_locked = false; }

 private:
  BRom_Base& m_base;
  bool m_locked = false;
};

}  // namespace burnkit
