#include "ModemVELK/Platform/port_scan.h"

#include <algorithm>
#include <sstream>

#include "CommonUtility/stop_word.h"
#include "System/system.h"
#include "System/text.h"
#include "System/wait.h"
#include "Utilities/Others/com_port_info.h"

namespace {

constexpr std::uint32_t kPause = 20;       // ms, between two looks at the ports
constexpr std::uint32_t kRetryPause = 50;  // until a new port can be opened

}  // namespace

PortFilter::PortFilter(const char* words) {
  std::istringstream text(sys::FoldCase(words != nullptr ? words : ""));
  for (std::string word; text >> word;) ids_.push_back(word);
}

PortFilter::PortFilter(std::span<const char* const> ids) {
  for (const char* const id : ids) ids_.push_back(sys::FoldCase(id));
}

std::vector<int> PortFilter::List() const {
  std::vector<int> numbers;
  for (const sys::PortInfo& port : sys::ListPorts()) {
    if (Accepts(port)) numbers.push_back(port.number);
  }
  return numbers;
}

bool PortFilter::Accepts(const sys::PortInfo& port) const {
  return ids_.empty() || std::ranges::any_of(port.hardware_ids, [this](const std::string& id) {
           const std::string device = sys::FoldCase(id.substr(id.find('\\') + 1));
           return std::ranges::any_of(ids_, [&](const auto& id) { return device.starts_with(id); });
         });
}

PortScan::PortScan(const HandleTrace& trace, const char* function, std::uint32_t timeout_ms,
                   int* stop)
    : trace_(trace),
      function_(function),
      timeout_ms_(timeout_ms),
      start_(sys::TickCount()),
      stop_(stop) {
  trace_.Info().Print("%s(): ms_scan_time_out:%u ...", function_, timeout_ms_);
}

VELK_RESULT PortScan::Run(const Rules& rules, const PortFilter& filter, std::uint16_t* found,
                          std::span<char> hardware_id) const {
  std::vector<int> before = filter.List();
  trace_.Info().Print("%s(): Current Port Number: %zu", function_, before.size());
  int number = 0;
  VELK_RESULT result = Repeat(kPause, rules.no_port, [&] {
    std::vector<int> now = filter.List();
    const auto is_new = [&](int port) { return !std::ranges::binary_search(before, port); };
    const auto port = std::ranges::find_if(now, is_new);
    if (port != now.end()) number = *port;
    before = std::move(now);
    return number != 0;
  });
  if (result != VELK_SUCCESS) return result;
  trace_.Info().Print("%s(): Find a new com port : COM%d !", function_, number);
  *found = static_cast<std::uint16_t>(number);
  if (rules.opens_port) {
    int retries = 0;
    result = Repeat(kRetryPause, rules.never_opens, [&] {
      if (IsComPortReallyExist_r(trace_, number)) return true;
      trace_.Info().Print("Retry %d", retries++);
      return false;
    });
  }
  if (result == VELK_SUCCESS && !hardware_id.empty()) {
    GetHardwareIdOfComPort(number).copy(hardware_id.data(), hardware_id.size() - 1);
    trace_.Info().Print("%s(): %s", function_, hardware_id.data());
  }
  return result;
}

VELK_RESULT PortScan::Repeat(std::uint32_t pause_ms, VELK_RESULT too_late,
                             const std::function<bool()>& succeeds) const {
  do {
    if (HoldsStop(stop_)) {
      trace_.Error().Print("%s(): Stop enumerate USB port(): p_scanstop=SCAN_STOP.", function_);
      return VELK_USB_ENUMERATION_STOPPED;
    }
    if (succeeds()) return VELK_SUCCESS;
    sys::Sleep(pause_ms);
  } while (sys::TickCount() - start_ <= timeout_ms_);
  trace_.Error().Print(
      "%s(): enumerate usb port timeout! ms_scan_timeout(%u) < ms_total_scan_time(%u)", function_,
      timeout_ms_, sys::TickCount() - start_);
  return too_late;
}

std::span<char> ClearedBuffer(char* data, int size) {
  if (data == nullptr || size <= 0) return {};
  std::fill_n(data, size, '\0');
  return {data, static_cast<std::size_t>(size)};
}
