// What a layout file says about the whole storage.
#pragma once

#include <cstdint>
#include <string>

namespace burnkit {

// The fields are named like their keys.
struct GeneralSetting {
  std::string general;
  std::string config_version;
  std::string platform;
  std::string type;
  std::string project;
  std::string storage;
  std::string boot_channel;
  uint32_t block_size = 0;
  bool skip_pmt_operate = false;
  bool skip_write_dl_info = false;
  bool ext_id_check = false;
  uint32_t ext_id_reg = 0;
  uint32_t ext_id_value = 0;
  bool check_bootloaders_consistency = false;
  bool modem_check = false;
  std::string modem;
};

}  // namespace burnkit
