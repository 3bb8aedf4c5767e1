// What the commands of the GSM radio have in common. The oldest ones call back, the others wait.
#pragma once

#include <cstdint>
#include <functional>
#include <string_view>

#include "VelkHandle/exchange.h"
#include "messages/modem/codes/message_ids.h"
#include "messages/modem/codes/rf_gsm.h"
#include "velk/gsm/types.h"

// Targets differ in the members that they know; the others are left out.
constexpr Message GsmCommand(std::uint32_t code) {
  return {.request = modem_id::FT_RF_TEST_REQ,
          .confirm = modem_id::FT_RF_TEST_CNF,
          .operation = code,
          .skip_unknown = true};
}

// One that needs every member.
constexpr Message StrictGsmCommand(std::uint32_t code) {
  Message message = GsmCommand(code);
  message.skip_unknown = false;
  return message;
}

// --- Verdicts

// What the trace says when the target refuses.
inline constexpr char kGsmRefused[] = "rf_cnf.m_bOk == false!";

// For a verdict that a command has worked out itself.
VELK_RESULT GsmVerdict(const Exchange& exchange, bool ok, VELK_RESULT otherwise = VELK_FAILED);
// The usual one.
VELK_RESULT ExpectGsmOk(Exchange& exchange);
// That of a status, which is 0 for "done".
VELK_RESULT ExpectGsmZero(const Exchange& exchange, std::string_view path);
// That of commands which touch the target's calibration.
VELK_RESULT ExpectNvramAccess(const Exchange& exchange);
// Some answers have none: all went well when they tell the value.
VELK_RESULT GetGsmValue(const Exchange& exchange, std::string_view path, const Destination& value);
// The data after the answer, also when the verdict at the path is bad.
VELK_RESULT GetPeerAndVerdict(Exchange& exchange, const char* struct_name,
                              const Destination& record, std::string_view ok_path);
// Before a verdict, so that a refusal leaves nothing of an earlier command.
void ClearResult(const Exchange& exchange, const Destination& record);

// --- The whole of a command that hands something over, or nothing, and waits for the verdict

VELK_RESULT VELK_RF_InternalGeneralFunction_r(const CVELKFunLogSentry& call, unsigned ms_timeout,
                                              std::uint32_t code, std::string_view path,
                                              const Source& source);
VELK_RESULT VELK_RF_InternalGeneralFunction_r(const CVELKFunLogSentry& call, unsigned ms_timeout,
                                              std::uint32_t code);

// What Exchange::Post does with the answer: calls back with the target's verdict, or with the
// record that `read` makes of it. Nothing when there is no callback.
std::function<void(const Answer&)> CallBack(VELK_RfOkCallback callback, void* user);
template <auto read, class Record>
std::function<void(const Answer&)> CallBack(void (*callback)(const Record*, std::int16_t, void*),
                                            void* user) {
  if (callback == nullptr) return nullptr;
  return [=](const Answer& answer) {
    const Record record = read(answer);
    callback(&record, answer.confirm().token, user);
  };
}
