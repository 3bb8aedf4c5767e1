// What the simulated phone remembers, and how it answers when no test says otherwise.
#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "messages/modem/codes/message_ids.h"
#include "simulator/message.h"
#include "simulator/phone/c2k_modem.h"
#include "simulator/phone/storage.h"
#include "simulator/smartphone/smartphone.h"

namespace simulator {

struct Phone {
  std::map<std::uint32_t, std::uint16_t> registers;       // of the baseband; others read as 0
  std::map<std::uint32_t, std::uint16_t> pmic_registers;  // of the power-management chip
  std::map<std::uint8_t, std::uint32_t> adc;              // one measurement of each channel

  std::string software_version = "SIMULATED.W25.08";
  std::string hardware_version = "SIMULATED_HW_1";
  std::string database_signature = "0123456789ABCDEF";

  std::uint32_t max_control_buffer = 32768;
  std::uint8_t trace_mode = 0;

  // Of the multi-mode radio: the last query that repeats its request, and the items that it is yet
  // to get.
  std::uint32_t mmrf_query = 0, mmrf_outstanding = 0;
  std::map<std::string, std::string> mmrf_data;  // what it was sent to keep

  using Record = std::pair<std::uint32_t, std::uint16_t>;  // logical id and index
  std::map<Record, std::string> nvram;
  std::string nvram_key;         // with one it has NVRAM security
  std::string nvram_unproved;    // a record whose cipher is yet to come
  bool nvram_is_locked = false;  // no record can be written

  // What the radios were told to keep: by its name, then by band or route.
  std::map<std::string, std::map<std::uint32_t, std::string>> radio_settings;

  std::map<std::string, std::string> files = FactoryFiles();  // contents by path
  std::string database_file = "/MODEM.DB";
  Drives drives;
  Calibration calibration;

  // Requests that it neither answers nor says it knows. So it is an older phone, with short ids of
  // NVRAM records.
  std::set<std::uint16_t> unknown_requests{modem_id::FT_NVRAM_4BYTES_LID_READ_REQ,
                                           modem_id::FT_NVRAM_4BYTES_LID_WRITE_REQ};
  // Codes that it says it doesn't know, of requests that it does.
  std::set<std::pair<std::uint16_t, std::uint32_t>> unknown_commands;
  // Requests and codes that it says it knows besides those that it answers by itself; without a
  // code all.
  std::set<std::pair<std::uint16_t, std::optional<std::uint32_t>>> more_commands;

  // A behaviour puts here what follows its answer, as the further pieces of a file.
  std::vector<Message> further_answers;

  C2kModem c2k;
  Smartphone ap;  // all else is the modem's

  bool Knows(std::uint16_t request, std::uint32_t code,
             Processor processor = Processor::kModem) const;

  // Nothing when the phone doesn't know the request, or when that has no answer.
  std::optional<Message> Answer(const Message& request);
};

}  // namespace simulator
