// The way to a chip's fuses and their supply, through its boot ROM or its agent.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

#include "BurnkitLib/agent/da_cmd.h"
#include "BurnkitLib/bootrom/brom_base.h"
#include "BurnkitLib/bootrom/brom_pwr.h"
#include "BurnkitLib/bootrom/chip_reg_map.h"

namespace burnkit {

// What a connection offers.
struct EfuseLink {
  uint32_t bbchip_type;
  BRom_Base* brom;  // null while the agent runs
  std::shared_ptr<com_sentry> com;
  const int* p_stopflag;
};

// Bits of EFUSE_CON.
inline constexpr uint32_t kEfuseValid = 1, kEfuseBusy = 2, kEfuseReload = 4;
inline constexpr uint32_t kEfuseReloadTime = 0x100000;  // milliseconds

// The first failure is the result. After it nothing is sent and every register reads as 0, so no
// step towards a blow can fail unseen; only Anyway goes on. After a command that broke off not even
// that sends a byte, as the target may take it for fuse data.
//
// The stop word counts at CheckStop alone, never within a command. One thread uses an object.
class EfuseComm {
 public:
  explicit EfuseComm(const EfuseLink& link);
  ~EfuseComm();
  EfuseComm(const EfuseComm&) = delete;

  STATUS_E result() const { return m_result; }
  bool ok() const { return m_result == S_DONE; }
  void Fail(STATUS_E result) {
    if (ok()) m_result = result;
  }
  void CheckStop();

  // The line may spoil an answer or bring it twice, and nothing in the protocol would tell. So what
  // decides over a fuse or a voltage counts once two readings in a row agree, or one with `before`.
  template <class Read, class Value = std::invoke_result_t<Read>>
  Value Agreed(const Read& read, std::optional<Value> before = std::nullopt) {
    for (int readings = 0; readings < kMostReadings; ++readings) {
      Value value = read();
      if (!ok() || value == before) return value;
      before = std::move(value);
      LetCopiesCome();
    }
    FailForDoubt();
    return read();  // zeros
  }
  // For a verification that has found this. False, and a failure, unless it is found again.
  template <class Value, class Read>
  bool IsConfirmed(const Value& wrong, const Read& read) {
    LetCopiesCome();
    if (read() != wrong) FailForDoubt();
    return ok();
  }

  // Runs also after a failure or a stop. Its own failure is the result if all was well before.
  void Anyway(const std::function<void()>& steps);
  // For steps that the target may refuse: false then. Only a broken link is a failure.
  bool Try(const std::function<void()>& steps);
  // Any failure of these steps but a stop becomes `code`.
  void FailAs(STATUS_E code, const std::function<void()>& steps,
              std::initializer_list<STATUS_E> unless = {});

  uint32_t bbchip_type() const { return m_link.bbchip_type; }
  const ChipRegMap& map() const { return m_map; }
  uint32_t Address(int32_t reg_id) const { return m_map[reg_id].value(); }

  // The words there go into no log, neither ours nor that of a command.
  void AddSecret(uint32_t address, uint32_t size) { m_secrets.push_back({address, size}); }
  std::string Show(uint32_t address, uint32_t value) const;

  std::vector<uint32_t> ReadCmd32(uint32_t address, size_t count);
  uint32_t ReadWord(uint32_t address) { return ReadCmd32(address, 1)[0]; }
  std::vector<uint32_t> ReadTwice(uint32_t address, size_t count) {
    return Agreed([&] { return ReadCmd32(address, count); });
  }
  // Of a word's other bits, any may be a weak fuse that reads differently each time.
  uint32_t ReadBitsTwice(uint32_t address, uint32_t bits) {
    return Agreed([&] { return ReadWord(address) & bits; });
  }
  void WriteAtOnce(uint32_t address, std::span<const uint32_t> words);
  // These four also wait until the controller is idle.
  void WriteCmd32(uint32_t address, std::span<const uint32_t> words);
  void WriteWord(uint32_t address, uint32_t value) { WriteCmd32(address, {&value, 1}); }
  void SetBits(uint32_t address, uint32_t mask, uint32_t value);  // unless they are so
  // The same for a fuse word, which gets no bit that was only read.
  void BlowBits(uint32_t address, uint32_t bits);

  struct Wait {
    uint32_t mask, expected;  // of EFUSE_CON
    uint32_t timeout_ms;
    uint32_t pause_ms = 100;  // before each look
    bool heeds_stop = true;
    STATUS_E timeout = S_BROM_EFUSE_WRITE_TIMEOUT_WITHOUT_EFUSE_VERIFY;
    STATUS_E unreadable = S_BROM_EFUSE_UNKNOW_EXCEPTION_WITHOUT_EFUSE_VERIFY;
  };
  void WaitForMask(const Wait& wait);

  // The power-management chip, read as by Agreed. Only the agent has the 8-bit bus.
  bool ReachesPmic() const { return !m_link.brom || m_link.brom->IsPWRCmdSupported(1); }
  uint16_t ReadPwr16(uint16_t address);
  void WritePwr16(uint16_t address, uint16_t value);
  uint8_t ReadPwr8(uint8_t address);
  void WritePwr8(uint8_t address, uint8_t value);

  void PrepareLink();  // a boot ROM's watchdog must not reset the chip amid a blow
  void OnBootRom(const std::function<STATUS_E(BRom_Base&)>& commands);

 private:
  struct Range {
    uint32_t address, size;
  };

  static constexpr int kMostReadings = 6;

  void LetCopiesCome() const;
  void FailForDoubt();
  bool IsSecret(uint32_t address, size_t count) const;
  void OnAgent(const std::function<STATUS_E(DA_cmd&)>& command);
  void OnWrapper(const std::function<STATUS_E(BRom_PWR&)>& command);

  const EfuseLink m_link;
  const ChipRegMap m_map;
  DA_cmd m_da;  // without a stop word
  std::optional<BRom_Base::IgnoreStop> m_ignore_stop;
  std::optional<BRom_PWR> m_pwr;  // once it is open
  // As last read or written. So the many small steps of a voltage need no second reading.
  std::map<uint16_t, std::optional<uint16_t>> m_known_pwr16;
  std::vector<Range> m_secrets;
  STATUS_E m_result = S_DONE;
  STATUS_E m_link_failure = S_DONE;
  bool m_heeds_stop = true;
  bool m_may_be_unprotected = false;
};

}  // namespace burnkit
