// A phone that brings its own database. Its tests are a program of their own, since a process reads
// the data folder once.
#pragma once

#include <cstdint>
#include <string>

#include "Utilities/DataLibraryWrapper/data_folder.h"
#include "support/connected_phone.h"
#include "support/record_values.h"

inline constexpr std::uint32_t kLong = 10000;  // ms

class OtherLayoutTest : public ConnectedPhone {
 protected:
  OtherLayoutTest() { DataFolder() = DATA_FOLDER; }

  template <class Confirm>
  void AnswerWith(std::uint16_t id, Confirm confirm, const std::string& payload = "") {
    phone_.On(id, confirm.type).Do([=](auto&, simulator::Answer& answer) {
      answer.message.local.resize(sizeof confirm.header);
      answer.message.local += BytesOf(confirm).substr(sizeof confirm.header);
      answer.message.SetPayload(payload);
    });
  }
};
