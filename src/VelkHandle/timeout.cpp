#include "VelkHandle/timeout.h"

#include <algorithm>

#include "VelkHandle/velk_handle.h"

TimeoutFloors g_timeout_floors;

Timeout Exactly(std::uint32_t ms) {
  return {ms, [](VELK_HANDLE& /*handle*/, std::uint32_t given) { return given; }};
}

Timeout AtLeastMinimum(std::uint32_t ms) {
  return {ms, [](VELK_HANDLE& /*handle*/, std::uint32_t given) {
            return std::max<std::uint32_t>(given, g_timeout_floors.minimum);
          }};
}

Timeout Effective(std::uint32_t ms) { return {ms, GetEffectiveTimeout}; }

Timeout AtMostDebug(std::uint32_t ms) {
  return {ms, [](VELK_HANDLE& handle, std::uint32_t given) -> std::uint32_t {
            if (handle.link().mode_trace().IsConfigured()) return g_timeout_floors.debug;
            return std::max<std::uint32_t>(given, g_timeout_floors.minimum);
          }};
}

std::uint32_t GetEffectiveTimeout(VELK_HANDLE& handle, std::uint32_t ms) {
  const bool traces = handle.link().mode_trace().IsConfigured();
  return std::max<std::uint32_t>(ms, traces ? g_timeout_floors.debug : g_timeout_floors.minimum);
}
