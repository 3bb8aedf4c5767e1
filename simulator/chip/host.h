// The host as the chip meets it: what it asks, and what it gets for an answer.
#pragma once

#include <chrono>
#include <cstdint>
#include <initializer_list>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "simulator/chip/line.h"

namespace simulator::chip {

// What a host can ask for. The low byte is what it sends; the agent's commands have 0x100 added,
// and those without such a byte 0x200.
enum class Command : std::uint16_t {
  kStart = 0xA0,
  kOldWrite16 = 0xA1,
  kOldRead16 = 0xA2,
  kChecksum = 0xA4,
  kOldRead32 = 0xAF,
  kJumpAndVerify = 0xA8,
  kGetFirmwareVersion = 0xBF,
  kOldSendAuthentication = 0xC1,
  kOldGetChallenge = 0xC2,
  kOldAnswerChallenge = 0xC3,
  kOpenPmic = 0xC4,
  kClosePmic = 0xC5,
  kReadPmic = 0xC6,
  kWritePmic = 0xC7,
  kRead16 = 0xD0,
  kRead32 = 0xD1,
  kWrite16 = 0xD2,
  kWrite16NoEcho = 0xD3,
  kWrite32 = 0xD4,
  kJumpToAgent = 0xD5,
  kJumpToLoader = 0xD6,
  kSendAgent = 0xD7,
  kGetSecurity = 0xD8,
  kReserved = 0xDA,
  kSynchronise = 0xDB,
  kSendCertificate = 0xE0,
  kGetIdentity = 0xE1,
  kSendAuthentication = 0xE2,
  kChallenge = 0xE3,
  kGetVersions = 0xFC,
  kGetChip = 0xFD,
  kGetLoaderVersion = 0xFE,
  kGetRomVersion = 0xFF,

  kBootMode = 0x2F0,  // all that the preloader is told, byte by byte

  // The agent's start, in the order in which it goes.
  kAgentStart = 0x200,
  kSecondStage,
  kReport,

  kWriteBootLoaders = 0x151,
  kRemarkBadBlocks = 0x152,
  kSwitchPartition = 0x160,
  kWriteImage = 0x161,
  kWriteData = 0x162,
  kDisableResetPin = 0x164,
  kMoveToUsb = 0x170,
  kLoopback = 0x171,
  kGetUsbSpeed = 0x172,
  kMoveToUsbPort = 0x173,
  kReadRegister32 = 0x17A,
  kWriteRegister32 = 0x17B,
  kReadPower16 = 0x17C,
  kWritePower16 = 0x17D,
  kReadPower8 = 0x17E,
  kWritePower8 = 0x17F,
  // The codes for a one-time-programmable area of 16-bit words are this agent's own.
  kReadOtpWords = 0x190,
  kProgramOtpWords,
  kLockOtpWords,
  kAreOtpWordsLocked,
  kCheckOtp = 0x199,
  kGetOtpSize = 0x19A,
  kReadOtp = 0x19B,
  kProgramOtp = 0x19C,
  kLockOtp = 0x19D,
  kIsOtpLocked = 0x19E,
  kWriteNandPmt = 0x1A1,
  kReadNandTable = 0x1A2,
  kReadBadBlocks = 0x1A3,
  kWritePmt = 0x1A4,
  kReadTable = 0x1A5,
  kGetProductInfo = 0x1A6,
  kGetFlashInfo = 0x1A7,
  kWriteCustomerInfo = 0x1A8,
  kWriteGpt = 0x1A9,
  kReadNorTable = 0x1AA,
  kWriteNorPmt = 0x1AB,
  kNorBlockToAddress = 0x1B0,
  kNorAddressToBlock = 0x1B1,
  kWriteNorData = 0x1B2,
  kWriteNandData = 0x1B3,
  kCheckSecurity = 0x1B4,
  kWriteNorImage = 0x1B8,
  kCheckImage = 0x1B9,
  kKeepSecurityInfo = 0x1BA,
  kUpdateRomInfo = 0x1BB,
  kGetCustomerName = 0x1BC,
  kVerifyImage = 0x1BD,
  kAskBypass = 0x1BE,
  kGetLoaderSecurityVersion = 0x1BF,
  kGetBattery = 0x1D0,
  kPostProcess = 0x1D1,
  kChangeSpeed = 0x1D2,
  kFormat = 0x1D4,
  kReadBack = 0x1D6,
  kWriteRegister16 = 0x1D7,
  kReadRegister16 = 0x1D8,
  kFinish = 0x1D9,
  kGetDspVersion = 0x1DA,
  kEnableWatchdog = 0x1DB,
  kListNandImages = 0x1DD,
  kWriteNandImages = 0x1DE,
  kReadNandPages = 0x1DF,
  kCheckSecurityInfo = 0x1E0,
  kUpdateConfig = 0x1E1,
  kGetSecureAreaInfo = 0x1E5,
  kReadSecureArea = 0x1E6,
  kWriteSecureArea = 0x1E7,
  kEnableDram = 0x1E8,
  kGetProjectId = 0x1EF,
  kTestMemory = 0x1FE,

  // One packet of an image, and one of a read-back or a dump. They have no request of their own.
  kPacket = 0x210,
  kReadBackPacket,
};

struct Request {
  Command command;
  std::vector<std::uint64_t> arguments;  // every number, in the order on the wire
  bool operator==(const Request&) const = default;
};

// What goes wrong with an answer.
struct Fault {
  std::optional<std::string> instead = {};              // other bytes; none at all when empty
  std::string before = {};                              // bytes that don't belong to it
  bool damaged = false;                                 // the last byte is wrong
  std::uint32_t flipped = 0;                            // bits of its number that are wrong
  std::optional<std::chrono::milliseconds> again = {};  // it comes twice, with this between
  std::chrono::milliseconds late = {};
  bool hang_up = false;  // the cable is pulled
  int times = 1;         // for this many answers in a row
};

// A number on the wire, most significant byte first.
struct Field {
  std::uint64_t value;
  int size;
};
std::string Join(std::initializer_list<Field> fields);
// As the number lies in memory.
inline std::string Reversed(const std::string& bytes) { return {bytes.rbegin(), bytes.rend()}; }

enum Byte : std::uint8_t { kAck = 0x5A, kNack = 0xA5, kContinue = 0x69, kStop = 0x96 };

// Instead of an acknowledgement.
std::string Refusal(std::uint32_t status);

class Host {
 public:
  explicit Host(std::string device) : line_(std::move(device)) {}

  // --- For the exchanges, on the chip's thread

  Line& line() { return line_; }
  const Line& line() const { return line_; }

  // What is taken and answered from here on belongs to this command.
  void Begin(Command command);
  // The next number, which becomes an argument.
  std::uint64_t Take(int size);
  std::uint64_t TakeWithEcho(int size);
  // Data, which doesn't.
  std::string TakeData(std::size_t size);

  // False when something else was said: the chip then goes on as if it had meant that.
  bool Answer(std::string_view bytes, std::optional<Command> command = {});
  bool Answer(std::uint64_t value, int size) { return Answer(Join({{value, size}})); }
  bool Acknowledge() { return Answer(kAck, 1); }

  // --- For tests, on any thread

  void Spoil(Command command, int answer, Fault fault);
  std::vector<Request> Requests() const;

 private:
  struct Spoiled {
    Command command;
    int before;  // answers to this command before the spoiled one
    Fault fault;
  };
  std::optional<Fault> NextFault(Command command);

  Line line_;
  mutable std::mutex lock_;
  std::vector<Request> requests_;
  std::vector<Spoiled> spoiled_;
};

}  // namespace simulator::chip
