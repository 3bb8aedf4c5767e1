// Waiting for the port of a target that is plugged in or starts.
#pragma once

#include <cstdint>
#include <functional>
#include <span>
#include <string>
#include <vector>

#include "CommonUtility/handle_trace.h"
#include "CommonUtility/stop_word.h"
#include "System/ports.h"
#include "velk/types.h"

// Beginnings of hardware ids, behind their bus and in any letter case. Without any, all ports are
// meant.
class PortFilter {
 public:
  explicit PortFilter(const char* words = nullptr);  // separated by blanks
  explicit PortFilter(std::span<const char* const> ids);

  // The numbers of the ports that are there now, in ascending order.
  std::vector<int> List() const;

 private:
  bool Accepts(const sys::PortInfo& port) const;

  std::vector<std::string> ids_;
};

// It belongs to the thread that searches.
class PortScan {
 public:
  // In which the APIs' searches differ.
  struct Rules {
    VELK_RESULT no_port = VELK_TIMEOUT;  // when the time is over
    bool opens_port = true;              // it waits until the new port can be opened
    VELK_RESULT never_opens = VELK_TIMEOUT;
  };

  // The time runs from here. `stop` may be null; `function` is for the trace.
  PortScan(const HandleTrace& trace, const char* function, std::uint32_t timeout_ms, int* stop);

  // Until a port is there that wasn't at the look before. `hardware_id`, all zero, becomes that of
  // the port as far as there is room. VELK_USB_ENUMERATION_STOPPED by the stop word.
  VELK_RESULT Run(const Rules& rules, const PortFilter& filter, std::uint16_t* found,
                  std::span<char> hardware_id) const;

 private:
  VELK_RESULT Repeat(std::uint32_t pause_ms, VELK_RESULT too_late,
                     const std::function<bool()>& succeeds) const;

  const HandleTrace trace_;
  const char* const function_;
  const std::uint32_t timeout_ms_;
  const std::uint32_t start_;
  int* const stop_;
};

// A caller's buffer for a text, filled with zeros. Empty when there is none.
std::span<char> ClearedBuffer(char* data, int size);