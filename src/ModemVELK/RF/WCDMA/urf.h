// What the commands of the WCDMA radio have in common.
#pragma once

#include <cstdint>
#include <string_view>

#include "VelkHandle/exchange.h"
#include "messages/modem/codes/message_ids.h"
#include "messages/modem/codes/rf_wcdma.h"
#include "velk/rf_3g.h"

// Targets differ in the members that they know; the others are left out. The trace names `scan`
// when the data after its answer are too short.
constexpr Message UrfCommand(std::uint32_t code, const char* scan = nullptr) {
  return {.request = modem_id::FT_URF_TEST_REQ,
          .confirm = modem_id::FT_URF_TEST_CNF,
          .operation = code,
          .skip_unknown = true,
          .peer_too_long = VELK_PEER_BUFFER_EXCEEDED,
          .handler = scan};
}

// What the trace says when the target refuses; each command has its own of the three.
inline constexpr char kUrfBadStatus[] = "m_Status!=ZERO!  velk_3grf_cnf.m_Status(0). ";
inline constexpr char kUrfRefused[] = "fail! ";
inline constexpr char kUrfFailed[] = "fail.";

// For a verdict that not all targets know: it is no failure when the database lacks it.
VELK_RESULT ExpectNoRefusal(Exchange& exchange, std::string_view path);
// For one with a single good value.
VELK_RESULT ExpectUrfStatus(const Exchange& exchange, std::string_view path, int good,
                            const char* complaint);

// For a member that the caller doesn't get: the message log shows what is read.
VELK_RESULT LogUrfMember(const Exchange& exchange, std::string_view path);

// The whole of a command that hands something over. One without a text for a refusal is content
// with a target that knows no verdict.
VELK_RESULT VELK_3Grf_SetInternal_r(const CVELKFunLogSentry& call, unsigned ms_timeout,
                                    std::uint32_t code, std::string_view path, const Source& source,
                                    const char* refusal = nullptr);
