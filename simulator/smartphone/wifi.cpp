// The Wi-Fi driver of either chip. What it has no meaning for, it accepts and sends back.
#include "messages/ap/codes/wireless.h"
#include "simulator/smartphone/behaviour.h"

namespace simulator {
namespace {

constexpr std::uint32_t kChipVersion = 0xFFA0C000, kRegister = 0xFFA0C801, kConfig = 0xFFA0C803,
                        kAtParameter = 0xFFA0C911;
constexpr std::uint32_t kAtCommand = 1, kAtPacketCount = 7, kAtReadEfuse = 45, kAtWriteEfuse = 67;

// Of the records: an OID or a length; a length or a parameter; then the data.
constexpr Place kFirst{0, 4}, kSecond{4, 4}, kIndex{8, 4}, kValue{12, 4};
constexpr Place kConfigIndex{9, 1}, kConfigValue{12, 2};
constexpr std::size_t kHead = 8;

std::uint32_t Read(std::string_view record, const Place& place) {
  return static_cast<std::uint32_t>(ReadNumber(record, place));
}

void SetParameter(WifiDriver& driver, std::uint32_t index, std::uint32_t value) {
  if ((index & 0xFFFF) == kAtWriteEfuse) {
    driver.efuse[index >> 16] |= value;
    return;
  }
  // A single packet is gone at once.
  const bool is_over =
      index == kAtCommand && value == 1 && driver.at_parameters[kAtPacketCount] == 1;
  driver.at_parameters[index] = is_over ? 0 : value;
}

void Set(WifiDriver& driver, const std::string& record) {
  switch (const std::uint32_t oid = Read(record, kFirst)) {
    case kRegister:
      driver.registers[Read(record, kIndex)] = Read(record, kValue);
      return;
    case kAtParameter:
      return SetParameter(driver, Read(record, kIndex), Read(record, kValue));
    case kConfig:
      driver.config[Read(record, kConfigIndex)] =
          static_cast<std::uint16_t>(Read(record, kConfigValue));
      return;
    default:
      driver.other_oids[oid] = record;
  }
}

void Query(WifiDriver& driver, std::string* record) {
  const std::uint32_t index = Read(*record, kIndex);
  switch (const std::uint32_t oid = Read(*record, kFirst)) {
    case kChipVersion:
      return WriteValue(record, kIndex, driver.chip_version);
    case kRegister:
      return WriteValue(record, kValue, driver.registers[index]);
    case kAtParameter:
      return WriteValue(record, kValue,
                        index == kAtReadEfuse ? driver.efuse[Read(*record, kValue)]
                                              : driver.at_parameters[index]);
    case kConfig:
      return WriteValue(record, kConfigValue, driver.config[Read(*record, kConfigIndex)]);
    default:
      if (driver.other_oids.contains(oid)) *record = driver.other_oids[oid];
  }
}

void Driver(Phone& phone, const Message& request, Message* answer) {
  WifiDriver& driver = phone.ap.wifi;
  std::string record(request.Payload());
  const bool is_oid = request.Code() <= ap::AP_FT_WIFI_TYPE_QUERY;
  if (is_oid && Read(record, kFirst) == 0) return;  // the driver fails
  answer->Set("drv_status", 1);
  switch (request.Code()) {
    case ap::AP_FT_WIFI_TYPE_SET:
      return Set(driver, record);
    case ap::AP_FT_WIFI_TYPE_QUERY:
      Query(driver, &record);
      break;
    case ap::AP_FT_WIFI_TYPE_WRITE_NVRAM:
      driver.nvram[Read(record, kSecond)] = record.substr(std::min(kHead, record.size()));
      return;
    case ap::AP_FT_WIFI_TYPE_READ_NVRAM: {
      const std::string& data = driver.nvram[Read(record, kSecond)];
      record.resize(kHead);
      WriteValue(&record, kFirst, std::ssize(data));
      record += data;
      break;
    }
    case ap::AP_FT_WIFI_CMD_QUERY_CHIP_INFO:
      WriteValue(&record, kFirst, driver.chip_version);
      break;
  }
  if (!record.empty()) answer->SetPayload(record);
}

constexpr ApBehaviour kBehaviours[] = {{ap_id::FT_WM_WIFI_REQ, {}, Driver}};

}  // namespace

std::span<const ApBehaviour> ApWifiBehaviours() { return kBehaviours; }

}  // namespace simulator
