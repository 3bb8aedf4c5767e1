#include "ApVELK/WiFi/WPDNIC/unexported.h"

#include <algorithm>
#include <sstream>

#include "ApVELK/WiFi/wifi.h"
#include "System/file.h"

namespace {

template <class Read>
VELK_RESULT Query(CAdapter& adapter, std::uint32_t oid, std::size_t size, Read read,
                  std::string buffer = {}) {
  buffer.resize(size);
  const VELK_RESULT result = adapter.queryOID(oid, &buffer);
  if (result == VELK_SUCCESS) read(buffer);
  return result;
}

template <class Record>
VELK_RESULT QueryStart(CAdapter& adapter, std::uint32_t oid, std::size_t size, Record* record) {
  return Query(adapter, oid, size,
               [&](std::string_view answer) { *record = PaddedAt<Record>(answer, 0); });
}

constexpr std::uint32_t kC910Size = 20;

}  // namespace

VELK_RESULT queryMacAddress(CAdapter& adapter, std::array<std::uint8_t, 6>* address) {
  return QueryStart(adapter, OID_802_3_CURRENT_ADDRESS, address->size(), address);
}

VELK_RESULT querySupportedRates(CAdapter& adapter, std::span<std::uint16_t> rates) {
  std::array<std::uint8_t, 16> bytes;
  const VELK_RESULT result = QueryStart(adapter, OID_802_11_SUPPORTED_RATES, bytes.size(), &bytes);
  if (result == VELK_SUCCESS)
    std::copy_n(bytes.begin(), std::min(bytes.size(), rates.size()), rates.begin());
  return result;
}

VELK_RESULT setOidC502(CAdapter& adapter, std::uint32_t value) {
  return adapter.setOID(0xFFA0C502, WifiWords({value}));
}

VELK_RESULT setOidC516(CAdapter& adapter, bool on) {
  const VELK_RESULT result = adapter.setOID(0xFFA0C516, WifiWords({!on}));
  return result != VELK_SUCCESS || on ? result : adapter.setTestMode();
}

VELK_RESULT queryOidC521(CAdapter& adapter, std::span<std::uint16_t> values) {
  constexpr std::size_t kStep = 8;
  return Query(adapter, 0xFFA0C521, 1024, [&](std::string_view answer) {
    const std::size_t count =
        std::min<std::size_t>({values.size(), PaddedAt(answer, 0), answer.size() / kStep - 1});
    for (std::size_t i = 0; i < count; ++i)
      values[i] = PaddedAt<std::uint16_t>(answer, kStep * (i + 1));
  });
}

VELK_RESULT setOidC58A(CAdapter& adapter, std::uint16_t value) {
  return adapter.setOID(0xFFA0C58A, WifiWords({32u << 16 | value}));
}

VELK_RESULT queryOidC58A(CAdapter& adapter, std::array<std::uint8_t, 2>* bytes) {
  return QueryStart(adapter, 0xFFA0C58A, 4, bytes);
}

VELK_RESULT queryOidC905(CAdapter& adapter, std::array<std::uint32_t, 5>* values) {
  return Query(adapter, 0xFFA0C905, 12, [&](std::string_view answer) {
    *values = {PaddedAt(answer, 4), PaddedAt(answer, 0), PaddedAt<std::uint16_t>(answer, 8),
               PaddedAt<std::uint8_t>(answer, 10), PaddedAt<std::uint8_t>(answer, 11)};
  });
}

VELK_RESULT setOidC910(CAdapter& adapter, std::int32_t value) {
  const auto scaled = static_cast<std::uint32_t>(std::int64_t{value} * 1000 / 1024);
  return adapter.setOID(0xFFA0C910, WifiWords({kC910Size, scaled, 0, 0, 0}));
}

VELK_RESULT queryOidC910(CAdapter& adapter, std::uint32_t* flag, std::uint32_t* difference) {
  const auto read = [&](std::string_view answer) {
    *flag = PaddedAt<std::uint8_t>(answer, 8);
    const std::uint32_t from = PaddedAt(answer, 12), to = PaddedAt(answer, 16);
    if (*flag != 0) *difference = to - from - (to < from);
  };
  return Query(adapter, 0xFFA0C910, kC910Size, read, WifiWords({kC910Size}));
}

std::optional<std::size_t> loadHexWords(const char* path, std::span<std::uint16_t> words) {
  const auto text = sys::ReadWholeFile(path);
  if (!text) return std::nullopt;
  std::istringstream tokens(*text);
  std::size_t count = 0;
  for (std::uint32_t word; count < words.size() && tokens >> std::hex >> word;) {
    words[count++] = static_cast<std::uint16_t>(word);
  }
  return count;
}
