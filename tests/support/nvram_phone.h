// A test with a phone that has the records of its NVRAM database, and with that database loaded.
#pragma once

#include <algorithm>
#include <string>

#include "simulator/phone/nvram.h"
#include "support/connected_phone.h"
#include "support/nvram_database.h"
#include "velk/nvram.h"

class NvramPhone : public ConnectedPhone {
 protected:
  static constexpr unsigned kLong = 10000;

  void SetUp() override {
    phone_.With(simulator::FillNvram);
    ConnectedPhone::SetUp();
    ASSERT_EQ(VELK_NVRAM_Init(kNvramDatabase, nullptr), VELK_SUCCESS);
  }
  void TearDown() override {
    VELK_NVRAM_Init("", nullptr);
    ConnectedPhone::TearDown();
  }
  void Reconnect() {
    ASSERT_EQ(VELK_DisconnectInVelkMode(), VELK_SUCCESS);
    ASSERT_EQ(Connect(), VELK_SUCCESS);
  }
  void ReconnectAfterPulledCable() {
    phone_.HangUp();
    phone_.ComeBack();
    ASSERT_EQ(Connect(), VELK_SUCCESS);
  }

  VELK_RESULT Write(const char* lid, const std::string& record) {
    const FT_NVRAM_WRITE_REQ req{lid, 1, static_cast<uint32_t>(record.size()), record.data()};
    return VELK_NVRAM_4Bytes_LID_Write_Ex_r(0, kLong, &req, &written_);
  }
  std::string Stored(std::uint32_t lid, std::uint16_t index = 1) {
    return phone_.With([=](simulator::Phone& phone) { return phone.nvram[{lid, index}]; });
  }
  int RequestsOf(std::uint16_t id) {
    return static_cast<int>(std::ranges::count(phone_.Requests(), id, &simulator::Message::Id));
  }

  ScratchFolder folder_;
  FT_NVRAM_4BYTES_LID_WRITE_CNF written_{};
};
