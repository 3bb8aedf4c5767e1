// What the application processor of the simulated phone remembers.
#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <utility>

#include "sp_velk/modem.h"

namespace simulator {

struct Smartphone {
  std::string chip = "sim800ap";
  std::string software_version = "SIMULATED.AP.W25.08";
  std::string hardware_version = "SIMULATED_HW_1";

  // The modem answers only while it is ready.
  MODEM_STATE modem_state = MODEM_STATE_READY;
  // One that boots is ready once its state was asked for so many times; 0 for never.
  unsigned modem_boot_questions = 0;
  std::string modem_report;  // of its exception

  bool is_data_mounted = true;

  // As those of the modem (Phone).
  std::map<std::pair<std::uint32_t, std::uint16_t>, std::string> nvram;
  bool nvram_is_locked = false;
  std::set<std::uint16_t> unknown_requests;
  std::set<std::pair<std::uint16_t, std::optional<std::uint32_t>>> more_commands;
};

}  // namespace simulator
