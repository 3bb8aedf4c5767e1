// What the application processor of the simulated phone remembers.
#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "simulator/smartphone/radios.h"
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
  std::string password = "default_password";  // of the storage
  std::uint8_t encryption_config = 0;

  std::int32_t car_tune_value = 100;
  std::map<std::string, std::string> sysenv;
  std::string rat = "C/Lf/Lt/W/T/G";
  std::string multi_sim = "dsds";
  std::uint32_t modem_type = 0;
  std::uint32_t modem_logger_action = 0;

  std::map<std::string, std::string> files;  // contents by path
  std::vector<std::string> listed_files;     // by the last parse
  std::string incoming;                      // a file whose last block is yet to come
  std::map<std::string, std::string> keys;   // "attestation", "drm", "hdcp", "cek", "mcid"
  bool backs_up_data_alone = false;          // as the DROV forms expect

  BluetoothController bluetooth;
  FmTuner fm;
  NfcTag nfc_tag;
  WifiDriver wifi;

  // As those of the modem (Phone).
  std::map<std::pair<std::uint32_t, std::uint16_t>, std::string> nvram;
  bool nvram_is_locked = false;
  std::set<std::uint16_t> unknown_requests;
  std::set<std::pair<std::uint16_t, std::optional<std::uint32_t>>> more_commands;
};

}  // namespace simulator
