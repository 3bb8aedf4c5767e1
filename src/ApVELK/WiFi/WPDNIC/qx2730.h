// The newer chip. Its driver does all the work: each operation sets or reads test parameters.
#pragma once

#include "ApVELK/WiFi/WPDNIC/adapter.h"

// The operations that are one parameter, for CAdapter::setStep and getStep.
namespace qx2730 {

// Commands.
inline constexpr AtSetting setRxTest{kAtCommand, kAtStartRx};
inline constexpr AtSetting setTxRxIQCalibration{kAtCommand, 7};
inline constexpr AtSetting tssiCalibration{kAtCommand, 8};
inline constexpr AtSetting setDPDCalibration{kAtCommand, 9};

// Settings, which take their value.
struct Setting {
  constexpr AtSetting operator()(std::uint32_t value) const {
    return {index, value, step, failure};
  }

  std::uint32_t index;
  const char* step = nullptr;
  const char* failure = nullptr;
};
inline constexpr Setting setRate{kAtRate};
inline constexpr Setting setModeSelect{kAtPreamble};
inline constexpr Setting setBandwidth{15};
inline constexpr Setting setGuardinterval{16};
inline constexpr Setting setChannel{18};
inline constexpr Setting setTX1Channel{18 | 1 << 16};
inline constexpr Setting setTSSIEnableorDisable{29};
inline constexpr Setting setJMode{75, "set J Mode", "J Mode"};
inline constexpr Setting setDBDCIndex{104};
inline constexpr Setting setRXPath{106};
inline constexpr Setting setDBDCEnable{110};
inline constexpr Setting setTXPath{113};
inline constexpr Setting setNss{114};
inline constexpr Setting setAntSwap{153, nullptr, "Ant Swap"};
constexpr AtSetting writeEFuseAddr(std::uint16_t address, std::uint32_t value) {
  return {std::uint32_t{address} << 16 | 67, value};
}

enum Reading : std::uint32_t {
  readTxPower = kAtGain,
  readChannel = 18,
  receivedOKCount = 34,
  receivedErrorCount = 35,
  getResultInformation = 36,
  getTSSICalibrationResult = 38,
  getTemperatureSensorResult = 43,
  getVoltageSensorResult = 44,
  readEFuseAddr = 45,
  receivedRSSI = 46,
};

}  // namespace qx2730

class CQX2730 final : public CAdapter {
 public:
  static constexpr std::uint32_t kChipId = 0x2730;

  CQX2730() : CAdapter(0) {}

  std::uint32_t getChipID() const override { return kChipId; }
  // Any chip is asked in this way. 0 after a failure.
  VELK_RESULT queryChipVersion(std::uint32_t* version);

  VELK_RESULT setTestMode() override;
  VELK_RESULT setStandBy() override;
  VELK_RESULT setChannel(std::int32_t channel) override;
  VELK_RESULT setPacketTxEx(const WIFI_TX_PARAM_T* param) override;
  VELK_RESULT setOutputPower(WIFI_TX_PARAM_T* param) override;
  VELK_RESULT setCarrierSuppression(const WIFI_TX_PARAM_T* param) override;
  VELK_RESULT setLocalFrequecy(std::int32_t gain, std::int32_t select) override;
  VELK_RESULT getATParam(std::uint32_t index, std::uint32_t* value) override;
  VELK_RESULT queryThermoInfo(std::int32_t* enabled, std::uint32_t* value) override;

  VELK_RESULT setStep(const AtSetting& setting) override { return SetAll({setting}); }
  VELK_RESULT getStep(std::uint32_t index, std::uint32_t* value) override {
    return getATParam(index, value);
  }
  VELK_RESULT queryAntSwap(std::uint32_t* swap) override;
  VELK_RESULT setDutyCycle(const WIFI_TX_PARAM_T* param, std::int32_t duty) override;
  VELK_RESULT setCWMode(std::int32_t rate, std::int32_t tone) override;
  VELK_RESULT setBandwidthEx(std::uint32_t channel, std::uint32_t data,
                             std::uint32_t primary) override;

 private:
  VELK_RESULT BeginTx(const char* operation, const WIFI_TX_PARAM_T& param);
  VELK_RESULT SetModulation(const WIFI_TX_PARAM_T& param);
  VELK_RESULT Transmit(const WIFI_TX_PARAM_T& param, std::uint32_t command,
                       const char* failure = nullptr);
};
