// The channel to a running download agent.
#pragma once

#include <map>
#include <memory>
#include <source_location>
#include <span>
#include <string>

#include "BurnkitLib/host/big_endian.h"
#include "BurnkitLib/host/ports/com_sentry.h"
#include "burnkit/status.h"

namespace burnkit {

class RomUnitCheckSum;

// The protocol's control bytes, in either direction.
enum DAControlByte : uint8_t {
  ACK = 0x5A,
  NACK = 0xA5,       // the agent's status follows
  CONT_CHAR = 0x69,  // packet received, send the next
  SYNC_CHAR = 0xC0,
  STOP_CHAR = 0x96,
};

// Moves bytes and numbers to and from the agent; numbers go most significant byte first. The
// commands are functions over it (commands.h, storage/). One thread uses an object; it shares the
// port with its connection.
//
// Every transfer moves all its bytes or fails: 0; 1 for no bytes at all; 3 when the port reports an
// error; 99 when the time is up; S_STOP soon after the caller's stop word asks for it. A failure
// leaves the agent inside its command, and zeros where nothing was read.
class DA_cmd {
 public:
  // Milliseconds: of silence, and of a whole transfer beside one for each byte that moves.
  static constexpr uint32_t kTimeout = 10000;
  // A port takes its time for what it was given. Less at once lets a stop request be seen in
  // between.
  static constexpr uint32_t kLongestWrite = 8192;

  DA_cmd(std::shared_ptr<com_sentry> com, const int* p_stopflag);

  STATUS_E WriteData(const void* data, uint32_t length, uint32_t timeout_ms = kTimeout,
                     bool check_stop = true);
  STATUS_E ReadData(void* buffer, uint32_t length, uint32_t timeout_ms = kTimeout,
                    bool check_stop = true);
  template <class Number>
  STATUS_E WriteNumber(Number value, uint32_t timeout_ms = kTimeout, bool check_stop = true) {
    return WriteData(ToBigEndian(value).data(), sizeof(value), timeout_ms, check_stop);
  }
  // The value stays as it is when the transfer fails.
  template <class Number>
  STATUS_E ReadNumber(Number* value, uint32_t timeout_ms = kTimeout, bool check_stop = true) {
    std::array<uint8_t, sizeof(Number)> bytes;
    const STATUS_E result = ReadData(bytes.data(), sizeof(Number), timeout_ms, check_stop);
    if (result == S_DONE) *value = FromBigEndian<Number>(bytes);
    return result;
  }

  // Before each command: the late answer to one that failed would pass for its own.
  void DropLateAnswers();
  // Takes what comes until the line has been silent for so long. False once that is more than
  // `most` bytes. 0 ms: only what has come already.
  bool AwaitSilence(uint32_t ms, size_t most);

  // How many bytes the last transfer has moved, also one that failed.
  uint32_t last_moved() const { return m_last_moved; }

  com_sentry& com() { return *m_com; }
  const int* stopflag() const { return m_p_stopflag; }

  // 0 for a number that is no BaudrateId.
  static uint32_t BaudRateOf(uint32_t baudrate_id);
  // Whether the agent can mean this length of its packets.
  static bool IsPacketLength(uint32_t length) { return length != 0 && length <= 4u << 20; }

  // In how many steps to report the progress of a transfer: about three a second.
  uint64_t EstimateProgressSteps(uint64_t total_length) const;
  // Bit 0 for the first, bit 1 for the last image of a download.
  static uint8_t GetDLImageStatus(size_t index, size_t first, size_t last) {
    return (index == first ? 1 : 0) | (index == last ? 2 : 0);
  }

  uint32_t m_baudrate_id = 4;  // 115200
  // The agents of some chips want to know the host's time and address before data commands.
  bool m_send_phone_info = false;
  // Where an FTL 2.0 image begins on NAND.
  bool m_ftl20_info_valid = false;
  uint64_t m_ftl20_img_begin_addr = 0;
  // The sums of what was sent of each image, by its name, until the connection ends.
  std::map<std::string, std::shared_ptr<RomUnitCheckSum>> m_rom_chksum_obj_map;

 private:
  template <class Byte>
  STATUS_E Transfer(Byte* bytes, uint32_t length, uint32_t timeout_ms, bool check_stop,
                    std::source_location where = std::source_location::current());

  const std::shared_ptr<com_sentry> m_com;
  const int* const m_p_stopflag;
  uint32_t m_last_moved = 0;
};

}  // namespace burnkit
