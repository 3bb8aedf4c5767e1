// A phone's Wi-Fi chip. Each operation is a sequence of OID requests, stops at the first that
// fails, and gives its result. A refused argument gives VELK_INVALID_ARGUMENTS before anything is
// sent. What a chip lacks does nothing: a setting succeeds, a reading gives VELK_NOT_IMPLEMENTED.
//
// Pointers are never null. One call at a time may use an adapter, after its setConnection.
#pragma once

#include <cstdint>
#include <initializer_list>
#include <memory>
#include <optional>
#include <span>
#include <string>

#include "ApVELK/WiFi/WPDNIC/oid.h"
#include "sp_velk/wifi_chip.h"

// The driver's numbered test parameters that both chips have.
enum AtIndex : std::uint32_t {
  kAtCommand = 1,
  kAtGain = 2,
  kAtRate = 3,
  kAtPreamble = 4,
  kAtPacketLength = 6,
  kAtPacketCount = 7,
  kAtAntenna = 23,
};
enum AtCommand : std::uint32_t { kAtStop = 0, kAtStartTx = 1, kAtStartRx = 2 };

// A parameter with its value. The texts are for the trace, before it is set and when that fails.
struct AtSetting {
  std::uint32_t index, value;
  const char* step = nullptr;
  const char* failure = nullptr;
};

class CAdapter {
 public:
  CAdapter(const CAdapter&) = delete;
  CAdapter& operator=(const CAdapter&) = delete;
  virtual ~CAdapter() = default;

  virtual std::uint32_t getChipID() const = 0;
  void setConnection(const OidConnection& connection) { transport_->connection = connection; }

  // Only a CAdapterManager gives names.
  std::string name;
  std::wstring wide_name;

  // --- What differs between the chips

  virtual VELK_RESULT setTestMode() = 0;
  virtual VELK_RESULT setStandBy() = 0;
  virtual VELK_RESULT setChannel(std::int32_t channel) = 0;
  virtual VELK_RESULT getChannelList(std::span<std::uint32_t> khz);
  virtual VELK_RESULT setPacketTxEx(const WIFI_TX_PARAM_T* param) = 0;
  virtual VELK_RESULT setOutputPower(WIFI_TX_PARAM_T* param) = 0;
  virtual VELK_RESULT setCarrierSuppression(const WIFI_TX_PARAM_T* param) = 0;
  virtual VELK_RESULT setLocalFrequecy(std::int32_t gain, std::int32_t select) = 0;
  virtual VELK_RESULT getATParam(std::uint32_t index, std::uint32_t* value) = 0;
  // The one operation whose pointers may be null.
  virtual VELK_RESULT queryThermoInfo(std::int32_t* enabled, std::uint32_t* value) = 0;

  // --- What only a CQX2730 has

  // An operation that is one parameter, a row of qx2730.h. A reading sends what `value` holds.
  virtual VELK_RESULT setStep(const AtSetting& /*setting*/) { return VELK_SUCCESS; }
  virtual VELK_RESULT getStep(std::uint32_t /*index*/, std::uint32_t* /*value*/) {
    return VELK_NOT_IMPLEMENTED;
  }
  virtual VELK_RESULT queryAntSwap(std::uint32_t* /*swap*/) { return VELK_NOT_IMPLEMENTED; }
  virtual VELK_RESULT setDutyCycle(const WIFI_TX_PARAM_T* /*param*/, std::int32_t /*duty*/) {
    return VELK_SUCCESS;
  }
  virtual VELK_RESULT setCWMode(std::int32_t /*rate*/, std::int32_t /*tone*/) {
    return VELK_SUCCESS;
  }
  virtual VELK_RESULT setBandwidthEx(std::uint32_t /*channel*/, std::uint32_t /*data*/,
                                     std::uint32_t /*primary*/) {
    return VELK_SUCCESS;
  }
  // A reading with an input of its own. Also getResultInformation and readEFuseAddr.
  VELK_RESULT getCalResult(std::uint32_t index, std::uint32_t input, std::uint32_t* value);
  // `antenna` is 0 or 1.
  VELK_RESULT receivedRSSI(int antenna, std::int32_t* rssi);

  // --- What only a CQX2080 has

  virtual VELK_RESULT setPacketRx(std::int32_t /*filter*/) { return VELK_SUCCESS; }
  virtual VELK_RESULT setOutputPin(std::int32_t /*pin*/, std::int32_t /*level*/) {
    return VELK_SUCCESS;
  }
  virtual VELK_RESULT setXtalTrimToCr(std::uint32_t /*trim*/) { return VELK_SUCCESS; }
  virtual VELK_RESULT setThermoEn(std::int32_t /*on*/) { return VELK_SUCCESS; }
  virtual VELK_RESULT readTxPowerFromEEPromEx(std::int32_t /*khz*/, std::int32_t /*rate*/,
                                              std::int32_t* /*first*/, std::int32_t* /*second*/,
                                              std::int32_t* /*third*/) {
    return VELK_NOT_IMPLEMENTED;
  }

  // --- The same for both: adapter.cpp

  VELK_RESULT setOID(std::uint32_t oid, std::string_view data);
  // VELK_FAILED for an answer of fewer bytes than are `needed`, which would read as zeros.
  VELK_RESULT queryOID(std::uint32_t oid, std::string* buffer, std::size_t needed = 1);
  VELK_RESULT readMCR32(std::uint32_t address, std::uint32_t* value);
  VELK_RESULT writeMCR32(std::uint32_t address, std::uint32_t value);
  VELK_RESULT setATParam(std::uint32_t index, std::uint32_t value);
  VELK_RESULT setNormalMode();
  VELK_RESULT switchAntenna(std::uint32_t antenna) { return setATParam(kAtAntenna, antenna); }
  VELK_RESULT getChannel(std::int32_t* khz);
  VELK_RESULT setChannelConfig(std::uint32_t khz);
  VELK_RESULT getPacketRxStatus(WIFI_RXSTATUS_T* status);
  VELK_RESULT setPnpPower(std::int32_t state);

  // --- Configuration data, 256 words of 16 bits: config_data.cpp

  VELK_RESULT queryConfig(CFG_SRC_TYPE_T* source);
  VELK_RESULT readConfigData(std::uint32_t index, std::uint32_t* value, CFG_SRC_TYPE_T source);
  VELK_RESULT writeConfigData(std::uint32_t index, std::uint32_t value, CFG_SRC_TYPE_T source);
  VELK_RESULT eepromReadByteStr(std::uint32_t offset, std::uint32_t count, char* text,
                                CFG_SRC_TYPE_T source);
  VELK_RESULT eepromWriteByteStr(std::uint32_t offset, std::uint32_t count, const char* text,
                                 CFG_SRC_TYPE_T source);

 protected:
  explicit CAdapter(std::uint32_t config_oid) : config_oid_(config_oid) {}

  const CVELKFunLogSentry& call() const { return *transport_->connection.call; }
  VELK_RESULT Refuse(const char* complaint) const;
  VELK_RESULT Pause(std::uint32_t ms) const;  // VELK_CANCELED after a cancel
  VELK_RESULT SetAll(std::initializer_list<AtSetting> settings);
  // Sends the words. The last of them becomes the answer's word at its place.
  VELK_RESULT QueryWord(std::uint32_t oid, std::initializer_list<std::uint32_t> words,
                        std::uint32_t* last);
  VELK_RESULT QueryConfigRecord(std::uint32_t oid, std::string record, std::uint32_t* value);
  VELK_RESULT ReadConfigBytes(std::uint32_t offset, std::span<std::uint8_t> bytes,
                              CFG_SRC_TYPE_T source);
  std::uint32_t ConfigOid(CFG_SRC_TYPE_T source) const;

 private:
  const std::unique_ptr<COID> transport_ = std::make_unique<CLocalOID>();
  std::uint32_t config_oid_;  // what queryConfig has chosen
};

struct WifiChannel {
  std::uint32_t band;  // 0 for 2.4 GHz, 1 for 5 GHz
  std::uint32_t number;
};
std::optional<WifiChannel> lookupChannel(std::uint32_t khz);
std::uint32_t FrequencyOf(const WifiChannel& channel);  // in kHz
