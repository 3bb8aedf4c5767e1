// What the older chips have for their power: a real-time clock that holds it, and a
// power-management chip on an I2C bus or behind the boot ROM's wrapper.
#pragma once

#include "simulator/chip/target.h"

namespace simulator::chip {

// Lives while the boot ROM runs.
class Power {
 public:
  Power(Host& host, Hardware& hardware);

  // False for a command that isn't one of the buses'.
  bool Run(std::uint8_t command);

  // Registers that are more than memory.
  void BeforeRead(std::uint64_t address);
  void AfterWrite(std::uint64_t address);

 private:
  void RunI2C(int operation, bool has_channel);
  void RunWrapper(Command command);
  void CommitClock();
  void TransferByRegisters();
  void WriteToPmic(const std::string& bytes);

  std::uint16_t Get(std::uint64_t address) const;
  void Set(std::uint64_t address, std::uint16_t value);

  Host& host_;
  Hardware& hardware_;
  const std::uint64_t clock_;
  std::vector<std::uint16_t> unlock_words_;  // the last two
  std::uint8_t pmic_register_ = 0;
  bool bus_is_open_ = false;
  std::string fifo_;
};

}  // namespace simulator::chip
