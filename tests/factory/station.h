// What a factory tool does with one device. It knows the library by its public headers alone.
#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "burnkit.h"
#include "velk.h"

namespace factory {

// They throw when something fails, with the step and the library's reason.

// Writes the firmware of a folder onto a chip that may be blank: layout.txt with its images, and
// agent.bin.
void Flash(const std::string& port, const std::string& folder);

// A phone that has started in its test mode, and the modem in it.
class Phone {
 public:
  explicit Phone(const std::string& port);
  ~Phone();
  Phone(const Phone&) = delete;
  Phone& operator=(const Phone&) = delete;

  std::string Software();
  void LoadNvramDatabase(const std::string& path);

  // What the receiver loses on each channel, in eighths of a dB. A generator sends them at -58 dBm.
  using Losses = std::array<std::int8_t, 3>;
  static constexpr std::array<std::int16_t, 3> kChannels = {1, 62, 124};  // of GSM900
  Losses Calibrate();
  void StoreLosses(const Losses& losses);

  void StoreImei(const std::string& digits);

  // Calibration data, into an empty folder and back.
  void BackUp(const std::string& settings, const std::string& folder);
  void Restore(const std::string& settings, const std::string& folder);

  void Disconnect();

 private:
  void WriteRecord(const char* lid, const std::string& bytes);

  int handle_ = -1;
};

}  // namespace factory
