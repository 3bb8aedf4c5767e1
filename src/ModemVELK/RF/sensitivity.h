// The tests of sensitivity, which LTE and NR have alike, each with records of its own.
#pragma once

#include <cstdint>

#include "VelkHandle/exchange.h"
#include "velk/rf_en.h"

// The trace shows the samples, if the request asks for them, as the struct `samples`.
template <class Request, class Result>
VELK_RESULT QuerySensitivity(const CVELKFunLogSentry& call, const Message& message,
                             std::uint32_t ms_timeout, const Request* req, Result* cnf,
                             const char* samples, const ShownAs& shown = {}) {
  return Exchange(call, message)
      .Need(cnf)
      .PutParam(req, shown)
      .Wait(Effective(ms_timeout))
      .GetParam(cnf)
      .Then([&](Exchange& exchange) {
        if (req->enableDebugMsg == 0) return;
        const std::string_view data = exchange.answer().payload();
        exchange.trace().Info().Print("%s() get debug info, size = %zu.", exchange.function(),
                                      data.size());
        exchange.TraceStructure(data, {samples});
      });
}

// The caller gets both results or neither.
template <class Request, class Result>
VELK_RESULT DumpSnrJudgement(const CVELKFunLogSentry& call, const Message& message,
                             std::uint32_t ms_timeout, const Request* req, Result* cnf,
                             RfIqDump* dump) {
  Result told;
  return Exchange(call, message)
      .Need(cnf, dump)
      .PutParam(req)
      .Wait(Effective(ms_timeout))
      .GetParam(&told)
      .GetData([=](AnswerData& data) { data.Slice(0, dump); })
      .Then([&] { *cnf = told; });
}
