#include "ModemVELK/RF/rf_capability.h"

#include <algorithm>
#include <cstring>
#include <string>

VELK_RESULT CheckCapabilityLengths(const Exchange& exchange, const records::Record& request,
                                   std::uint32_t request_length, const records::Record& response,
                                   std::uint32_t response_length) {
  const auto print = [&](const HandleTrace::Line& line, const char* what, std::uint32_t length,
                         const records::Record& record) {
    line.Print("%s(): %sLength(%u) != sizeof(%s)(%u). ", exchange.function(), what, length,
               std::string(record.name).c_str(), record.size);
  };
  if (request_length != request.size) {
    print(exchange.trace().Error(), "request", request_length, request);
    return VELK_INVALID_ARGUMENTS;
  }
  if (response_length != response.size) {
    print(exchange.trace().Warning(), "response", response_length, response);
  }
  return VELK_SUCCESS;
}

std::optional<std::uint32_t> ReadCapability(std::string_view payload,
                                            std::uint32_t capability_offset,
                                            std::uint32_t calibration_offset,
                                            const CapabilityTable& capability,
                                            const CapabilityTable& calibration) {
  if (capability_offset > calibration_offset || calibration_offset > payload.size()) return {};
  std::uint32_t flags = 0;
  const auto copy = [&flags](std::string_view bytes, const CapabilityTable& table) {
    if (bytes.size() > table.items.size_bytes()) flags |= kCapabilityCut;
    std::memcpy(table.items.data(), bytes.data(), std::min(bytes.size(), table.items.size_bytes()));
  };
  copy(payload.substr(capability_offset, calibration_offset - capability_offset), capability);
  copy(payload.substr(calibration_offset), calibration);

  const auto differs = [&](auto compare) {
    return compare(capability.callers_size, capability.items.size_bytes()) ||
           compare(calibration.callers_size, calibration.items.size_bytes());
  };
  if (differs(std::greater<std::size_t>())) {
    flags |= kCapabilityCallerMore;
  } else if (differs(std::less<std::size_t>())) {
    flags |= kCapabilityCallerLess;
  }
  return flags;
}

VELK_RESULT RefuseCapability(const Exchange& exchange) {
  const std::size_t size = exchange.answer().payload().size();
  if (size == 0) {
    exchange.trace().Error().Print("%s(): peer_buf_data_len = 0", exchange.handler());
  } else {
    exchange.trace().Error().Print("%s(): the tables don't lie in the %zu bytes of the answer",
                                   exchange.handler(), size);
  }
  return VELK_FAILED;
}
