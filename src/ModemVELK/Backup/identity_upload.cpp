#include "ModemVELK/Backup/identity_upload.h"

#include <array>
#include <charconv>

#include "CommonUtility/ini_lines.h"
#include "System/text.h"
#include "velk/log.h"

namespace {

constexpr unsigned kMostImeis = 10;

// By the status of the target's answer, from 1.
constexpr const char* kNvramErrors[] = {
    "Invalid or inexistent LID",
    "Peer buffer size of write request is different from registered size",
    "Invalid or inexistent record number (start from 1)",
    "NVRAM is in UNINIT state",
    "NVRAM is in INIT state",
    "Check sum error",
    "Single bank NOR flash is busy",
    "NVRAM lock is enabled",
    "Almost obsolete error code",
    "Unknown OTP error",
    "Write request is over OTP hardware range",
    "Fail to write OTP",
    "OTP is locked",
    "Input data is empty",
    "Write request is over registered OTP range (software level)",
    "Request area has been written before",
};

const char* StateOf(VELK_RESULT result, std::uint32_t status) {
  if (result == VELK_SUCCESS) return "Set IMEI OK";
  if (result == VELK_IMEI_CHECK_DIGIT_ERROR) return "IMEI Check Digit Error";
  if (result == VELK_INVALID_ARGUMENTS) return "Invalid IMEI";
  const bool has_text = result == VELK_FAILED && status - 1 < std::size(kNvramErrors);
  return has_text ? kNvramErrors[status - 1] : "Other Unhandled Error";
}

// 0 for a key that names none.
std::uint16_t RecordOf(std::string_view key) {
  const std::uint32_t record = sys::EqualsIgnoringCase(key.substr(0, 4), "IMEI")
                                   ? sys::ParseDigits(key.substr(4)).value_or(0)
                                   : 0;
  return static_cast<std::uint16_t>(record <= kMostImeis ? record : 0);
}

// Whether the value of a key that means nothing may be an IMEI or address. People also keep counts,
// dates and remarks there.
bool MayBeIdentity(std::string_view value, std::size_t digits) {
  return value.size() >= digits &&
         value.find_first_not_of("0123456789ABCDEFabcdefXx:-") == value.npos;
}

// Whether a key like "IMEI_SIM2" or "IEMI2" is meant for one, and not for another number, such as a
// MEID or IMEISV.
bool IsLikeImei(const std::string& key) {
  const std::string name = sys::FoldCase(key);
  if (name.starts_with("imei")) return name.find("sv") == name.npos;
  return name.find_first_not_of("ime0123456789 _-") == name.npos;
}

// Tells of the keys that name no record. False when one was meant to: counted from IMEI0, all the
// others would go into the wrong record, for good on some phones.
bool CheckImeiKeys(const Procedure& procedure) {
  for (const IniSettingEntry& entry : procedure.IniSettingsVec) {
    if (entry.type != SettingType::kImei || RecordOf(entry.key) != 0) continue;
    procedure.Fail(VELK_FAILED,
                   "ini file configuration error (Not Supported Key Value pair) Key->Value(%s->%s)",
                   entry.key.c_str(), entry.value.c_str());
    if (IsLikeImei(entry.key) && MayBeIdentity(entry.value, 14)) return false;
  }
  return true;
}

// The record keeps its software version. VELK_IMEI_READ_FAILED when it doesn't tell that.
VELK_RESULT WriteImei(const CVELKFunLogSentry& call, std::uint16_t record,
                      const std::string& digits, const char** state) {
  // With a digit too many, its beginning would be another IMEI.
  if (digits.size() > 15 && digits.find_first_not_of("0123456789") > 15) {
    *state = StateOf(VELK_INVALID_ARGUMENTS, 0);
    return VELK_INVALID_ARGUMENTS;
  }
  VELK_MISC_IMEI_DATA_T old{};
  if (VELK_GetIMEIValue_r(call, kQuestionMs, &old, record) != VELK_SUCCESS)
    return VELK_IMEI_READ_FAILED;
  VELK_MISC_IMEI_SET_REQ_T req{{}, record, old.buf[8]};
  digits.copy(req.imei, sizeof req.imei - 1);
  // Anything in place of the check digit asks us to find it.
  if (char& check_digit = req.imei[14]; check_digit < '0' || check_digit > '9') check_digit = '\0';
  std::uint16_t written;
  std::uint32_t status = 0;
  const VELK_RESULT result = SetIMEIValue(call, kQuestionMs, &req, &written, &status);
  *state = StateOf(result, status);
  return result;
}

std::optional<std::array<std::uint8_t, 6>> ParseMac(std::string_view text) {
  std::array<std::uint8_t, 6> mac;
  const std::vector<std::string_view> parts = SplitAt(text, '-');
  if (parts.size() != mac.size()) return std::nullopt;
  bool has_zero = false, has_single = false;
  for (std::size_t i = 0; i < mac.size(); ++i) {
    const std::string_view part = parts[i];
    const char* const end = part.data() + part.size();
    if (part.empty() || part.size() > 2) return std::nullopt;
    if (std::from_chars(part.data(), end, mac[i], 16).ptr != end) return std::nullopt;
    has_zero |= part.size() == 2 && part[0] == '0';
    has_single |= part.size() == 1;
  }
  // Beside leading zeros, a single digit is what is left of two.
  if (has_zero && has_single) return std::nullopt;
  return mac;
}

}  // namespace

IdentityWritten SetIMEIToTarget(const Procedure& procedure, VELK_ImeiResultCallback callback,
                                void* user) {
  std::uint16_t record_count;
  if (GetIMEIRecNum(procedure.call, kQuestionMs, &record_count) != VELK_SUCCESS) {
    return {true, procedure.Fail(VELK_FAILED, "VELK_MISC_GetIMEIRecNum_r failed")};
  }
  if (!CheckImeiKeys(procedure)) return {true, VELK_INI_SETTINGS_ERROR};
  IdentityWritten written;
  const char* values[kMostImeis] = {};
  const char* states[kMostImeis] = {};
  for (const IniSettingEntry& entry : procedure.IniSettingsVec) {
    const std::uint16_t record = entry.type == SettingType::kImei ? RecordOf(entry.key) : 0;
    if (record == 0) continue;
    const char* const value = entry.value.c_str();
    written.was_named = true;
    values[record - 1] = value;
    const char*& state = states[record - 1];
    state = "Requested IMEI Record Number Exceeds Limit on Target";
    const VELK_RESULT result = record <= record_count
                                   ? WriteImei(procedure.call, record, entry.value, &state)
                                   : VELK_INVALID_ARGUMENTS;
    if (result == VELK_IMEI_READ_FAILED)
      return {true, procedure.Fail(result, "GetIMEIValue failed")};
    if (result == VELK_CANCELED) return {true, result};
    if (result == VELK_SUCCESS) {
      procedure.Note("VELK_MISC_SetIMEIValue_r() success: IMEI: %s, Record Number: %d", value,
                     record);
    } else {
      procedure.Fail(result, "VELK_MISC_SetIMEIValue_r() failed: %s, Key->Value(%s->%s)", state,
                     entry.key.c_str(), value);
      if (callback == nullptr && written.result == VELK_SUCCESS) written.result = result;
    }
  }
  if (callback != nullptr) callback(kMostImeis, values, states, user);
  return written;
}

IdentityWritten SetWifiMacAddrToTarget(const Procedure& procedure,
                                       VELK_WifiMacResultCallback callback, void* user) {
  IdentityWritten nothing;
  for (const IniSettingEntry& entry : procedure.IniSettingsVec) {
    if (entry.type != SettingType::kWifiMac) continue;
    if (!sys::EqualsIgnoringCase(entry.key, "MAC ADDR")) {
      procedure.Warn("not supported key/value: %s = %s", entry.key.c_str(), entry.value.c_str());
      if (MayBeIdentity(entry.value, 12)) nothing.result = VELK_INI_SETTINGS_ERROR;
      continue;
    }
    const char* const text = entry.value.c_str();
    const auto mac = ParseMac(text);
    if (!mac)
      return {true,
              procedure.Fail(VELK_MISC_INVALID_STRING_FORMAT, "\"%s\" is no MAC address", text)};
    std::uint32_t status;
    const VELK_RESULT result = SetWifiMacAddr(procedure.call, 3000, mac->data(), &status);
    const std::string message = result == VELK_SUCCESS
                                    ? sys::Format("Set Wifi MAC ADDR %s is successful", text)
                                    : sys::Format("Set Wifi MAC ADDR %s is failed. [%s]", text,
                                                  VELK_GetErrorString(result));
    procedure.Note("%s", message.c_str());
    if (callback == nullptr || result == VELK_CANCELED) return {true, result};
    callback(message.c_str(), text, user);
    return {true, VELK_SUCCESS};
  }
  return nothing;
}
