// What the commands of the GSM radio have in common. The oldest ones call back, the others wait.
#pragma once

#include <cstdint>
#include <functional>
#include <string_view>

#include "VelkHandle/exchange.h"
#include "messages/modem/codes/message_ids.h"
#include "messages/modem/codes/rf_gsm.h"
#include "velk/rf_gsm.h"

// Targets differ in the members that they know; the others are left out.
constexpr Message GsmCommand(std::uint32_t code) {
  return {.request = modem_id::FT_RF_TEST_REQ,
          .confirm = modem_id::FT_RF_TEST_CNF,
          .operation = code,
          .skip_unknown = true};
}

// What the trace says when the target refuses.
inline constexpr char kGsmRefused[] = "rf_cnf.m_bOk == false!";

// The whole of a command that hands something over and waits for the target's verdict.
template <class Source>
VELK_RESULT VELK_RF_InternalGeneralFunction_r(const CVELKFunLogSentry& call, unsigned ms_timeout,
                                              std::uint32_t code, std::string_view path,
                                              const Source& source) {
  return Exchange(call, GsmCommand(code))
      .Put(path, source)
      .Wait(Effective(ms_timeout))
      .ExpectSet("param.ok", kGsmRefused);
}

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
