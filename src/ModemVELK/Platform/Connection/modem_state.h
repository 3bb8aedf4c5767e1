// Why a modem behind an application processor doesn't answer: that processor knows.
#pragma once

#include <atomic>
#include <cstdint>
#include <string>

#include "VelkHandle/velk_handle.h"

// The questions, as the application-processor API asks them. It sets them when it is there.
struct ApModemQueries {
  template <class Told>
  using Query = VELK_RESULT (*)(int handle, std::uint32_t timeout_ms, std::uint32_t modem, Told*);

  // Whether the target knows both others.
  bool (*are_supported)(int handle, std::uint32_t timeout_ms);
  Query<std::uint32_t> get_state;
  Query<std::string> get_exception;
};
extern std::atomic<const ApModemQueries*> g_ap_modem_queries;

bool CanQueryModemState(VELK_HANDLE& handle);
// VELK_SUCCESS while the modem boots, so that its answer can be waited for. What it says of an
// exception goes to the handle's system-trace callback; VELK_CANCELED when the wait for that is.
VELK_RESULT QueryModemState(VELK_HANDLE& handle, std::uint32_t modem);

// The text without the folders of the source file that it names.
std::string TrimSourcePath(const std::string& text);
