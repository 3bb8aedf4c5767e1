// What the radios of the simulated smartphone remember.
#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <string>

namespace simulator {

struct BluetoothController {
  bool is_on = false;
  std::map<std::uint32_t, std::string> nvram;
};

// Frequencies are in 100 kHz.
struct FmTuner {
  struct Station {
    std::int32_t level;
    std::string name;  // sent by RDS
  };
  std::map<std::int16_t, Station> stations{{899, {-71, "NEWS"}}, {1017, {-52, "SIM FM"}}};
  std::int16_t frequency = 875;
  std::map<std::uint8_t, std::uint16_t> registers;
};

// The one tag that lies on the phone.
struct NfcTag {
  std::string uid = "\x04\x5A\x3C\x12";
  std::uint32_t type = 0;
  std::string contents;  // an NFC_TagData
  std::uint32_t ndef_type = 0;
  std::string ndef;
};

struct WifiDriver {
  std::uint32_t chip_version = 0x2730;  // or 0x2080
  std::map<std::uint32_t, std::uint32_t> registers;
  std::map<std::uint32_t, std::uint32_t> at_parameters{{43, 31}, {46, 0xC8D0}};  // heat, RSSI
  std::map<std::uint32_t, std::uint32_t> efuse;
  std::array<std::uint16_t, 256> config{};
  std::map<std::uint32_t, std::string> other_oids;  // what they were set to
  std::map<std::uint32_t, std::string> nvram;       // by the request's parameter
};

}  // namespace simulator
