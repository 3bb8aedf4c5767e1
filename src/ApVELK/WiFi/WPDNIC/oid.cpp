#include "ApVELK/WiFi/WPDNIC/oid.h"

#include <algorithm>

#include "ApVELK/WiFi/wifi.h"
#include "System/text.h"

namespace {

constexpr WifiOperation kSet{ap::AP_FT_WIFI_TYPE_SET, "setOID"};
constexpr WifiOperation kQuery{ap::AP_FT_WIFI_TYPE_QUERY, "queryOID"};
constexpr WifiOperation kEther{ap::AP_FT_WIFI_TYPE_SET, "MakeEtherRequest"};

constexpr std::size_t kOidHead = 8;  // the OID and the length

VELK_RESULT Send(const OidConnection& connection, const WifiOperation& operation,
                 std::string_view record, std::string* answer) {
  if (CheckWifiRecordLength(*connection.call, operation, record.size()))
    return VELK_INVALID_ARGUMENTS;
  return SendWifiRecord(*connection.call, operation, connection.ms_timeout, record, answer);
}

std::string OidRecord(std::uint32_t oid, std::string_view data) {
  return WifiWords({oid, static_cast<std::uint32_t>(data.size())}).append(data);
}

// Answers how much of the buffer is the answer's.
std::size_t Take(std::string_view data, std::size_t length, std::string* buffer) {
  const std::size_t room = buffer->size();
  data = data.substr(0, std::min(length, room));
  buffer->assign(data).resize(room);
  return data.size();
}

VELK_RESULT MakeEtherRequest(const OidConnection& connection, const std::wstring& adapter,
                             bool is_set, std::uint32_t oid, std::string_view data,
                             std::string* answer) {
  constexpr std::size_t kNameRoom = 128;
  // Of this one's data 2048 bytes behind the first word aren't sent.
  constexpr std::uint32_t kOidWithGap = 0xFFA0C904;
  constexpr std::size_t kGapBegin = 4, kGapEnd = 2052;

  std::u16string name = sys::ToUtf16(sys::Narrow(adapter)).substr(0, kNameRoom - 1);
  name.resize(kNameRoom);
  std::string record(reinterpret_cast<const char*>(name.data()), kNameRoom * sizeof name[0]);
  record += WifiWords({is_set, oid, static_cast<std::uint32_t>(data.size())});
  if (oid == kOidWithGap) {
    if (data.size() < kGapEnd) return VELK_INVALID_ARGUMENTS;
    record += data.substr(0, kGapBegin);
    data.remove_prefix(kGapEnd);
  }
  return Send(connection, kEther, record.append(data), answer);
}

}  // namespace

VELK_RESULT CLocalOID::setOID(const std::wstring& /*adapter*/, std::uint32_t oid,
                              std::string_view data) {
  return Send(connection, kSet, OidRecord(oid, data), nullptr);
}

VELK_RESULT CLocalOID::queryOID(const std::wstring& /*adapter*/, std::uint32_t oid,
                                std::string* buffer, std::size_t* written) {
  *written = 0;
  std::string answer;
  if (const VELK_RESULT result = Send(connection, kQuery, OidRecord(oid, *buffer), &answer))
    return result;
  const std::uint32_t length = PaddedAt(answer, sizeof oid);
  *written = Take(answer.erase(0, kOidHead), length, buffer);
  return VELK_SUCCESS;
}

VELK_RESULT CSocketOID::setOID(const std::wstring& adapter, std::uint32_t oid,
                               std::string_view data) {
  return MakeEtherRequest(connection, adapter, true, oid, data, nullptr);
}

VELK_RESULT CSocketOID::queryOID(const std::wstring& adapter, std::uint32_t oid,
                                 std::string* buffer, std::size_t* written) {
  *written = 0;
  std::string answer;
  const VELK_RESULT result = MakeEtherRequest(connection, adapter, false, oid, *buffer, &answer);
  if (result == VELK_SUCCESS) *written = Take(answer, answer.size(), buffer);
  return result;
}
