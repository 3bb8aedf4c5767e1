#include "simulator/chip/power.h"

namespace simulator::chip {
namespace {

constexpr std::uint16_t kDone = 0, kBusClosed = 0x1001, kNoSuchSlave = 0x1002;
constexpr std::uint64_t kPmicSlave = 0xC0;

// The real-time clock, with the words of kTargetSettings.
constexpr std::uint64_t kControl = 0x00, kKey1 = 0x50, kKey2 = 0x54, kUnlock = 0x68, kCommit = 0x74;
constexpr std::uint16_t kReloading = 0x40;
constexpr std::uint16_t kLatch = 0x9A0D, kRelease = 0x9A00;

// The I2C controller that the power-management chip hangs on.
constexpr std::uint64_t kData = 0xC1014000, kSlave = kData + 4, kInterrupts = kData + 12;
constexpr std::uint64_t kLength = kData + 20, kStart = kData + 36, kClearFifo = kData + 56;

}  // namespace

Power::Power(Host& host, Hardware& hardware)
    : host_(host),
      hardware_(hardware),
      clock_(hardware.options.hw_code == 0x2610 ? 0x70014000 : 0xC1003000) {}

std::uint16_t Power::Get(std::uint64_t address) const {
  const std::string bytes = hardware_.memory.Read(address, 2);
  return static_cast<std::uint8_t>(bytes[0]) | static_cast<std::uint8_t>(bytes[1]) << 8;
}

void Power::Set(std::uint64_t address, std::uint16_t value) {
  hardware_.memory.Write(address, Join({{value, 1}, {value / 256u, 1}}));
}

bool Power::Run(std::uint8_t command) {
  const bool is_i2c = command >= 0xB0 && command <= 0xBA && command != 0xB5;
  if (!is_i2c && (command < 0xC4 || command > 0xC7)) return false;
  host_.Begin(Command{command});
  host_.Answer(command, 1);
  is_i2c ? RunI2C((command - 0xB0) % 6, command >= 0xB6) : RunWrapper(Command{command});
  return true;
}

// The first byte names a register.
void Power::WriteToPmic(const std::string& bytes) {
  if (bytes.empty()) return;
  pmic_register_ = bytes[0];
  hardware_.pmic.Write(pmic_register_, bytes.substr(1));
}

void Power::RunI2C(int operation, bool has_channel) {
  enum { kOpen, kClose, kWrite, kRead, kSetSpeed };
  if (has_channel) host_.TakeWithEcho(4);
  if (operation == kOpen || operation == kClose) {
    if (has_channel && operation == kOpen) host_.TakeWithEcho(4);
    bus_is_open_ = operation == kOpen;
    host_.Answer(kDone, 2);
    return;
  }
  const std::uint64_t slave = host_.TakeWithEcho(4), size = host_.TakeWithEcho(4);
  const bool is_there = operation == kSetSpeed || slave == kPmicSlave;
  host_.Answer(!bus_is_open_ ? kBusClosed : !is_there ? kNoSuchSlave : kDone, 2);
  if (!bus_is_open_ || !is_there) return;
  if (operation == kWrite) WriteToPmic(host_.TakeData(size));
  host_.Answer(kDone, 2);
  if (operation == kRead) host_.Answer(hardware_.pmic.Read(pmic_register_, size));
}

// Its registers hold their high byte first.
void Power::RunWrapper(Command command) {
  if (command == Command::kOpenPmic || command == Command::kClosePmic) {
    bus_is_open_ = command == Command::kOpenPmic;
    for (int i = 0; bus_is_open_ && i < 2; ++i) host_.TakeWithEcho(4);
    host_.Answer(kDone, 2);
    return;
  }
  const std::uint64_t address = host_.TakeWithEcho(2);
  const bool writes = command == Command::kWritePmic;
  const std::uint64_t value = writes ? host_.TakeWithEcho(2) : 0;
  const bool is_accepted = host_.Answer(bus_is_open_ ? kDone : kBusClosed, 2) && bus_is_open_;
  if (!is_accepted && !writes) return;
  if (is_accepted && writes) hardware_.pmic.Write(address, Join({{value, 2}}));
  host_.Answer(kDone, 2);
  if (!writes) host_.Answer(hardware_.pmic.Read(address, 2));
}

void Power::BeforeRead(std::uint64_t address) {
  if (address == kData && !fifo_.empty()) {
    Set(kData, static_cast<std::uint8_t>(fifo_[0]));
    fifo_.erase(0, 1);
  }
  // It is busy for one look.
  if (address == clock_ + kControl) {
    const bool is_busy = Get(clock_ + kCommit) != 0;
    Set(address, (Get(address) & ~kReloading) | (is_busy ? kReloading : 0));
    Set(clock_ + kCommit, 0);
  }
}

void Power::AfterWrite(std::uint64_t address) {
  if (address == clock_ + kCommit) CommitClock();
  if (address == clock_ + kUnlock) {
    unlock_words_ = {unlock_words_.empty() ? std::uint16_t{0} : unlock_words_.back(), Get(address)};
  }
  if (address == kData) fifo_ += static_cast<char>(Get(kData));
  if (address == kClearFifo) fifo_.clear();
  if (address == kInterrupts) Set(kInterrupts, 0);
  if (address == kStart && Get(kStart) != 0) TransferByRegisters();
}

void Power::CommitClock() {
  const bool is_open = Get(clock_ + kKey1) == 0x1A2B && Get(clock_ + kKey2) == 0x3C4D &&
                       unlock_words_ == std::vector<std::uint16_t>{0x5E6F, 0x70F1};
  const std::uint16_t control = Get(clock_ + kControl);
  if (is_open && (control == kLatch || control == kRelease)) {
    hardware_.holds_power = control == kLatch;
  }
}

void Power::TransferByRegisters() {
  const bool is_there = (Get(kSlave) & ~1u) == kPmicSlave;
  if (is_there && Get(kSlave) & 1) {
    fifo_ = hardware_.pmic.Read(pmic_register_, Get(kLength));
  } else if (is_there) {
    WriteToPmic(fifo_.substr(0, Get(kLength)));
  }
  Set(kInterrupts, is_there ? 1 : 2);
}

}  // namespace simulator::chip
