/*
 * Translates the numbers of a status into readable text and keeps the result in a CVelkStatus.
 * Describe looks its three numbers up by position in arrays of names, while the setters for error
 * and info codes search one message table that both share. The range of a code is tested before
 * that search, so neither setter picks up a message from the other's range. The description is set
 * apart from message and detail, and FullText joins only the latter two.
 */
#include "CommonUtility/velk_status.h"

#include <algorithm>
#include <iterator>
#include <span>

namespace {

// The position is the category number, so 6 is LTE and new names belong at the end. The empty name
// at 0 counts as no name in Describe.
constexpr const char* kCategories[] = {"",    "General", "GSM",    "TDSCDMA", "C2K",  "WCDMA",
                                       "LTE", "NR",      "NR FR2", "GPS",     "WIFI", "BT"};
constexpr const char* kModes[] = {"", "Traditional", "List", "DPD", "ET", "APT"};
constexpr const char* kItems[] = {
    "Undefined Item",
    "Tool initial",
    "IMEI",
    "MEID",
    "Barcode",
    "Self Cal",
    "FR1 Self-Calibration",
    "FR2 Self-Calibration",
    "AFC",
    "MMRF AFC",
    "GPS Co-Clock",
    "MultiRat Tadc",
    "DCXO LPM",
    "RX Path Loss",
    "TPC",
    "W Coefficient",
    "GMSK Level, Ramp",
    "EPSK Level, Ramp",
    "Gain RF",
    "Interslot",
    "GMSK, Open loop TXPC",
    "EPSK, Open loop TXPC",
    "Temperature ADC",
    "Preself Calibration",
    "Post Calibration",
    "TX Rollback",
    "RX Diversity Path Loss",
    "PA Drift Compensation",
    "PRACH Tx Temperature Compensation",
    "DPD",
    "DPD Calibration",
    "DPD Tuning",
    "FR2 DPD",
    "ET",
    "ET Calibration",
    "ET Tuning",
    "Mipi TPA Profile",
    "POC",
    "DPD PA Profile",
    "CIM3",
    "Mipi PA",
    "Max PA Input",
    "TAS Tx",
    "TAS Rx",
    "Multi Coupler",
    "DPD Profile",
    "MIPI",
    "APT Profile",
    "SRS",
    "CO-TMS Calibration",
    "Calibration",
    "FHC",
    "TPC Calibration",
    "RX Path Loss Calibration",
    "Transceiver Power Limit Calibration",
    "Tuning",
    "TPC Tuning",
    "RX Path Loss Tuning",
    "NSFT",
    "TAS NSFT",
    "BIFT",
};
// Items are found by position, so an entry dropped or inserted by mistake would shift the names
// after it. The count catches that, but not two entries swapped.
static_assert(std::size(kItems) == 61);

// By thousands: 1 configuration file, 2 INI file, 3 tool, 4 device under test, 5 instrument, 6
// user.
struct Message {
  std::int32_t code;
  const char* text;
};
constexpr Message kMessages[] = {
    {0, "Undefined Info."},
    {1, "Start."},
    {2, "Stop by user."},
    {3, "End."},
    {4, "Success."},
    {999, "Undefined error"},
    {1000, "CFG - Missing section"},
    {1001, "CFG - Missing keyword"},
    {1002, "CFG - Invalid value"},
    {2000, "INI - Missing section"},
    {2001, "INI - Missing keyword"},
    {2002, "INI - Invalid value"},
    {3000, "Tool - Tool flow exception, please contact tool owner"},
    {3001, "Tool - Import data failed"},
    {3002, "Tool - Export data failed"},
    {3003, "Tool - Not yet init"},
    {3004, "Tool - Init failed"},
    {4000, "DUT - RF performance check failed"},
    {4001, "DUT - Execute command fail"},
    {4002, "DUT - Read calibration Data from DUT failed"},
    {4003, "DUT - Write calibration Data to DUT failed"},
    {4004, "DUT - Capability not supported"},
    {4005, "DUT - Invalid info"},
    {4006, "DUT - Execute list mode failed"},
    {4007, "DUT - Fetch list mode downlink result failed"},
    {4008, "DUT - Sync failed before uplink measurement "},
    {4009, "DUT - Sync failed before downlink measurement"},
    {4010, "DUT - Reset downlink BLER/RSSI count failed"},
    {4011, "DUT - Fetch downlink BLER/RSSI report failed"},
    {4012, "DUT - Measure downlink BLER/RSSI failed"},
    {4013, "DUT - Measure downlink sensitivity failed"},
    {5000, "Instrument - Connection failed"},
    {5001, "Instrument - Initialization failed"},
    {5002, "Instrument - Fetch uplink signal failed"},
    {5003, "Instrument - Execute list mode failed"},
    {5004, "Instrument - Fetch list mode uplink result data failed"},
    {5005, "Instrument - Switch RF port failed"},
    {5006, "Instrument - Change downlink signal power failed"},
    {5007, "Instrument - Downlink waveform file not found"},
    {5008, "Instrument - Downlink waveform not supported"},
    {5009, "Instrument - Presetting failed"},
    {5010, "Instrument - Reset failed"},
    {5011, "Instrument - Undefined error"},
    {5012, "Instrument - Cable loss invalid"},
    {5013, "Instrument - Get capability failed"},
    {5014, "Instrument - Config list mode failed"},
    {5015, "Instrument - Postsetting failed"},
    {6000, "User Operation - Invalid operate sequence"},
    {6001, "User Operation - Invalid test item"},
};

// The first match wins, so the table needs no sorting. Codes without an entry, such as 5 or 3005,
// give `otherwise`.
const char* FindMessage(std::int32_t code, const char* otherwise) {
  const auto* found = std::find_if(std::begin(kMessages), std::end(kMessages),
                                   [code](const Message& message) { return message.code == code; });
  return found != std::end(kMessages) ? found->text : otherwise;
}

const char* NameAt(std::span<const char* const> names, std::int32_t index) {
  // Numbers outside the array give an empty string rather than null, because Describe builds a
  // std::string from the result.
  return index >= 0 && static_cast<std::size_t>(index) < names.size() ? names[index] : "";
}

}  // namespace

const char* CVelkStatus::ErrorMessage(std::int32_t code) {
  constexpr const char* kUndefined = "Undefined error.";
  // Without the range test, code 4 would come back from here as "Success.".
  return IsErrorCode(code) ? FindMessage(code, kUndefined) : kUndefined;
}

const char* CVelkStatus::InfoMessage(std::int32_t code) {
  constexpr const char* kUndefined = "Undefined info.";
  return IsInfoCode(code) ? FindMessage(code, kUndefined) : kUndefined;
}

void CVelkStatus::Describe(std::int32_t category, std::int32_t item, std::int32_t mode) {
  description_ = NameAt(kCategories, category);
  // A number without a name, such as 0 or 12, leaves category_ at its earlier value.
  if (!description_.empty()) category_ = category;
  // Describe(6, 8, 2) gives "LTE AFC List", and mode 0 would leave "LTE AFC".
  for (const std::string name : {NameAt(kItems, item), NameAt(kModes, mode)})
    if (!name.empty()) description_ += ' ' + name;
}

void CVelkStatus::SetErrorCode(std::int32_t code, const char* detail) {
  // Info codes are raised to 999, but the message is looked up with the code as passed: 5 is
  // stored as 999 with "Undefined error.". An unlisted error code such as 7000 is stored unchanged
  // with the same text.
  code_ = std::max(code, 999);
  message_ = ErrorMessage(code);
  SetDetail(detail);
}

void CVelkStatus::SetInfoCode(std::int32_t code, const char* detail) {
  code_ = IsInfoCode(code) ? code : 0;
  message_ = InfoMessage(code);
  SetDetail(detail);
}

void CVelkStatus::SetDetail(const char* text) {
  // A std::string can't be assigned from null. An empty text, unlike null, does clear the detail.
  if (text != nullptr) detail_ = text;
}

void CVelkStatus::CopyFrom(const VelkStatusRecord& record) {
  code_ = record.code;
  kind_ = record.kind;
  // The search ends with the array, so a message that fills all 512 characters without a
  // terminating zero is still copied within bounds.
  message_.assign(record.message,
                  std::find(std::begin(record.message), std::end(record.message), '\0'));
  SetDetail(record.detail);
}

std::string CVelkStatus::FullText() const {
  return detail_.empty() ? message_ : message_ + '(' + detail_ + ')';
}
