// What a target says of its abilities: two tables of words, which stand behind each other in
// the data after the answer.
#pragma once

#include <algorithm>
#include <cstdint>
#include <cstring>
#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "CommonUtility/bit_picture.h"
#include "VelkHandle/exchange.h"

// Callers tell the sizes of both records. A wrong request is refused; about a wrong response there
// is only a line in the trace.
VELK_RESULT CheckCapabilityLengths(const Exchange& exchange, const records::Record& request,
                                   std::uint32_t request_length, const records::Record& response,
                                   std::uint32_t response_length);

// The room that a caller's record has for a table, beside the size that the caller believes it has.
struct CapabilityTable {
  CapabilityTable(std::span<std::uint32_t> words, std::uint32_t callers_size)
      : items(std::as_writable_bytes(words)), callers_size(callers_size) {}
  CapabilityTable(std::span<std::uint16_t> words, std::uint32_t callers_size)
      : items(std::as_writable_bytes(words)), callers_size(callers_size) {}

  std::span<std::byte> items;
  std::uint32_t callers_size;
};

enum CapabilitySizeFlags : std::uint32_t {
  kCapabilityCut = 1,         // the target has told more than there is room for
  kCapabilityCallerLess = 2,  // the caller believes in less room
  kCapabilityCallerMore = 4,
};

// Fills both tables, and answers the flags. Nothing when the target puts the tables outside of its
// data.
std::optional<std::uint32_t> ReadCapability(std::string_view payload,
                                            std::uint32_t capability_offset,
                                            std::uint32_t calibration_offset,
                                            const CapabilityTable& capability,
                                            const CapabilityTable& calibration);
// VELK_FAILED, with a line that says so.
VELK_RESULT RefuseCapability(const Exchange& exchange);

// What is a radio's own, where the caller tells the sizes of his records too.
template <class Request, class Result>
struct CapabilityQuery {
  Message message;
  // Reads the data after the answer. Nothing when they lack something; else the flags.
  std::optional<std::uint32_t> (*read)(const Answer& answer, const Request& req, Result* told);
  void (*trace)(const Exchange& exchange, const Result& told);
};

template <class Request, class Result>
VELK_RESULT QueryCapability(const CVELKFunLogSentry& call,
                            const CapabilityQuery<Request, Result>& radio, std::uint32_t ms_timeout,
                            const Request* req, std::uint32_t request_length, Result* cnf,
                            std::uint32_t response_length) {
  return Exchange(call, radio.message)
      .Need(req, cnf)
      .Then(CheckCapabilityLengths, records::RecordOf(req), request_length, records::RecordOf(cnf),
            response_length)
      .Then([=] { std::memset(static_cast<void*>(cnf), 0, response_length); })
      .Wait(Effective(ms_timeout))
      .Then([&](const Exchange& exchange) {
        Result told{};
        const auto flags = radio.read(exchange.answer(), *req, &told);
        if (!flags) return RefuseCapability(exchange);
        told.done = 1;
        told.sizeFlags = *flags;
        radio.trace(exchange, told);
        std::memcpy(cnf, &told, std::min<std::size_t>(response_length, sizeof told));
        return VELK_SUCCESS;
      });
}
