// The older chip. Its test modes are programmed register by register; only its packet generator has
// test parameters.
#pragma once

#include <array>

#include "ApVELK/WiFi/WPDNIC/adapter.h"

class CQX2080 final : public CAdapter {
 public:
  static constexpr std::uint32_t kChipId = 0x2080;

  CQX2080() : CAdapter(kOidConfig0) {}

  std::uint32_t getChipID() const override { return kChipId; }

  // Saves the registers that setStandBy and restoreTxRegisters write back, all or none.
  VELK_RESULT setTestMode() override;
  VELK_RESULT setStandBy() override;

  VELK_RESULT setChannel(std::int32_t khz) override { return setChannelConfig(khz); }
  VELK_RESULT getChannelList(std::span<std::uint32_t> khz) override;
  VELK_RESULT setPacketTxEx(const WIFI_TX_PARAM_T* param) override;
  VELK_RESULT setPacketRx(std::int32_t filter) override;
  VELK_RESULT setOutputPower(WIFI_TX_PARAM_T* param) override;
  VELK_RESULT setCarrierSuppression(const WIFI_TX_PARAM_T* param) override;
  VELK_RESULT setLocalFrequecy(std::int32_t gain, std::int32_t select) override;
  VELK_RESULT getATParam(std::uint32_t index, std::uint32_t* value) override;
  VELK_RESULT setXtalTrimToCr(std::uint32_t trim) override;
  VELK_RESULT setThermoEn(std::int32_t on) override;
  VELK_RESULT queryThermoInfo(std::int32_t* enabled, std::uint32_t* value) override;
  VELK_RESULT readTxPowerFromEEPromEx(std::int32_t khz, std::int32_t rate, std::int32_t* first,
                                      std::int32_t* second, std::int32_t* third) override;

  // qx2080_pins.cpp
  VELK_RESULT setOutputPin(std::int32_t pin, std::int32_t level) override;

  // --- What the library knows and doesn't export

  VELK_RESULT restoreTxRegisters();
  VELK_RESULT setTestHold(std::int32_t mode);  // 1 enters, 0 leaves
  VELK_RESULT setOptionFlag(std::uint32_t flag);
  VELK_RESULT setMcr54Select(std::int32_t select);
  VELK_RESULT queryConfigRecord(std::uint32_t* value);
  static std::uint8_t Sum(std::span<const std::uint8_t> bytes);
  VELK_RESULT getInputPin(std::int32_t pin, std::uint32_t* level);
  // For a board whose output pins are wired to its input pins. VELK_FAILED when one doesn't follow.
  // Mode 1 only reads.
  VELK_RESULT checkPinLoopback(std::int32_t mode);

 private:
  // A register gets `set`, and keeps the bits of `keep`. Without any to keep it isn't read.
  struct Change {
    std::uint32_t address, set, keep = 0;
  };

  VELK_RESULT Apply(std::initializer_list<Change> changes);
  Change Restored(std::uint32_t address) const;  // only once they are saved
  VELK_RESULT AwaitGenerator();
  VELK_RESULT ExpectInput(const Change& output, std::uint32_t address, std::uint32_t mask,
                          std::uint32_t wanted);

  std::optional<std::array<std::uint32_t, 14>> saved_;
  bool option_flag_ = false;
  struct Hold {
    std::uint32_t oid_value, mcr;
  };
  std::optional<Hold> hold_;
};
