// A boot-ROM command, written down as its bytes.
#pragma once

#include <functional>
#include <optional>
#include <source_location>
#include <span>

#include "BurnkitLib/bootrom/brom_base.h"
#include "BurnkitLib/host/progress.h"
#include "BurnkitLib/host/steps.h"

namespace burnkit {

// A command that reads or writes words of memory: the command byte, an address and a count, which
// are steps 1 to 3, then the words.
struct BRomMemoryCommand {
  uint8_t code;
  STATUS_E word_step;
  int statuses = 0;    // the first comes before the words (step 4), the second after them
  bool echoes = true;  // the words that are written
};

// Each line sends or reads one field, under the number that the command reports when this line
// fails (Steps). A failure is traced in the name of the function that made the object; `what` says
// there what the host was about to do.
//
//   BRomExchange x(*this);
//   x.Command(1, 0xD5);
//   x.Echo32(2, jump_addr, "send jump address");
//   x.Status(3);
//   return x.result();
class BRomExchange : public Steps {
 public:
  explicit BRomExchange(BRom_Base& brom,
                        std::source_location where = std::source_location::current())
      : m_brom(brom), m_where(where) {}

  void Command(STATUS_E step, uint8_t code);
  void Echo16(STATUS_E step, uint16_t value, const char* what);
  void Echo32(STATUS_E step, uint32_t value, const char* what);
  void Write(STATUS_E step, std::span<const uint8_t> bytes, const char* what);

  // Numbers are 0 when this step or one before it fails.
  void Read(STATUS_E step, std::span<uint8_t> bytes, const char* what,
            uint32_t timeout_ms = BRom_Base::kAnswerTime);
  uint8_t Read8(STATUS_E step, const char* what, uint32_t timeout_ms = BRom_Base::kCommandTime);
  uint16_t Read16(STATUS_E step, const char* what, uint32_t timeout_ms = BRom_Base::kAnswerTime);
  uint32_t Read32(STATUS_E step, const char* what);
  // The boot ROM's status word. From 0x1000 on it is an error, and becomes the result.
  void Status(STATUS_E step, uint32_t timeout_ms = BRom_Base::kAnswerTime) {
    Accept(Read16(step, "get status", timeout_ms));
  }
  void Accept(uint16_t status);  // one that was read before
  // That of a bus, which must be 0; any other is the step after this one.
  void ZeroStatus(STATUS_E step);

  // Whole commands: constant words are written, others are read.
  template <class Word>
  STATUS_E Memory(const BRomMemoryCommand& command, uint32_t address, std::span<Word> words);

  // Data in packets, each told to `on_packet` by its length; then the sum that the boot ROM has of
  // it, and a status. These are `step` and the two after it.
  uint16_t Upload(STATUS_E step, std::span<const uint8_t> data,
                  const std::function<void(size_t)>& on_packet = {});
  // Fails with S_BROM_CHKSUM16_MEM_RESULT_DIFF unless the data's little-endian 16-bit words,
  // exclusively or'ed, give this.
  void ExpectCheckSum(std::span<const uint8_t> data, uint16_t brom_checksum);

  // What the line said of the transfer that failed, instead of its step; else the result.
  STATUS_E cause() const { return m_cause != S_DONE ? m_cause : result(); }

  static constexpr size_t kPacketLength = 1024;
  static constexpr uint32_t kBusTime = 1000;  // milliseconds for what I2C and PMIC answer

 private:
  template <class Transfer>
  void Try(STATUS_E step, const char* call, const char* what, Transfer transfer);

  BRom_Base& m_brom;
  const std::source_location m_where;
  STATUS_E m_cause = S_DONE;
};

// Keeps the caller of an upload informed.
class BRomUploadProgress {
 public:
  BRomUploadProgress(BRom_Base& brom, std::span<const BRomDataBlock> blocks,
                     const BRomUploadCallbacks& callbacks,
                     std::source_location where = std::source_location::current());

  // False when the port doesn't say how fast it is. Otherwise the caller was told of the beginning.
  bool ok() const { return m_progress.has_value(); }
  void Add(size_t length);

 private:
  const BRomUploadCallbacks& m_callbacks;
  uint32_t m_sent = 0, m_total = 0;
  std::optional<Progress> m_progress;
};

// Whether an upload can have so many blocks.
bool IsValidBlockCount(size_t count, std::source_location where = std::source_location::current());

}  // namespace burnkit
