// What the NFC commands have in common.
#pragma once

#include "ApVELK/NFC/result_trace.h"
#include "ApVELK/workflow.h"
#include "messages/ap/codes/wireless.h"
#include "sp_velk/nfc.h"

constexpr Message NfcCommand(ap::ApNfcOperation operation, const char* leaf = nullptr) {
  return ApCommand(ap_id::FT_NFC_REQ, ap_id::FT_NFC_CNF, operation, leaf);
}

// For Then: the caller gets the record whole or not at all, and the trace shows it.
template <class Record>
auto GetResult(const char* path, Record* cnf, MemberRules rules = {}) {
  return [=](Exchange& exchange) {
    Record record;
    exchange.Get(path, &record, rules).Then([&] {
      *cnf = record;
      if (exchange.trace().Info()) TraceResult(exchange, record);
    });
  };
}
