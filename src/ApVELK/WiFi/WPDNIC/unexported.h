// What the library knows and doesn't export.
//
// Either chip's driver answers to these. Several are known by their OID alone.
#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <span>

#include "ApVELK/WiFi/WPDNIC/adapter.h"

VELK_RESULT queryMacAddress(CAdapter& adapter, std::array<std::uint8_t, 6>* address);
// At most 16 are written.
VELK_RESULT querySupportedRates(CAdapter& adapter, std::span<std::uint16_t> rates);

VELK_RESULT setOidC502(CAdapter& adapter, std::uint32_t value);
// Switching it off also enters the test mode.
VELK_RESULT setOidC516(CAdapter& adapter, bool on);
// As many are written as the driver has.
VELK_RESULT queryOidC521(CAdapter& adapter, std::span<std::uint16_t> values);
VELK_RESULT setOidC58A(CAdapter& adapter, std::uint16_t value);
VELK_RESULT queryOidC58A(CAdapter& adapter, std::array<std::uint8_t, 2>* bytes);
VELK_RESULT queryOidC905(CAdapter& adapter, std::array<std::uint32_t, 5>* values);
VELK_RESULT setOidC910(CAdapter& adapter, std::int32_t value);
// `difference` is written only with a `flag` other than 0.
VELK_RESULT queryOidC910(CAdapter& adapter, std::uint32_t* flag, std::uint32_t* difference);

// Reads hexadecimal numbers from a text file, and answers how many. None without the file.
std::optional<std::size_t> loadHexWords(const char* path, std::span<std::uint16_t> words);
