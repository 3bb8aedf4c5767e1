// The lists of steps that the LTE and the NR radio run on their own. They pass through as they are;
// only the trace looks into them, and it passes over what lies outside of a list.
#pragma once

#include <cstdint>
#include <cstring>
#include <span>
#include <string_view>

#include "VelkHandle/exchange.h"
#include "velk/rf_sequencer.h"

// How the trace shows the parameters or the result of a step: as the struct `name`, or by `print`.
// With neither it shows nothing.
struct StepBlock {
  std::size_t size = 0;
  std::string_view name = {};
  void (*print)(Exchange& exchange, std::string_view bytes) = nullptr;
};

template <class Record>
constexpr StepBlock Shown(std::string_view name = StructNameOf<Record>()) {
  return {sizeof(Record), name};
}

template <class Record, void kPrint(Exchange&, const Record&)>
constexpr StepBlock Printed() {
  return {sizeof(Record), {}, [](Exchange& exchange, std::string_view bytes) {
            Record record;
            std::memcpy(&record, bytes.data(), sizeof record);
            kPrint(exchange, record);
          }};
}

struct StepType {
  std::uint16_t type;
  StepBlock parameters = {};
  StepBlock result = {};
  StepBlock triggered_result = {};  // in the report of a list that waited for a signal
};

// What is a radio's own.
struct Sequencer {
  Message start, trigger, query;
  std::span<const StepType> steps;  // besides those that all radios have
  std::uint16_t change_frequency;   // the type of that step
  // For the trace.
  const char* prefix;  // of the names of units
  const char* list;
  const char* triggered_list;
  const char* mismatch;
};

VELK_RESULT RunList(const CVELKFunLogSentry& call, const Sequencer& radio, std::uint32_t ms_timeout,
                    const RfSequencerList* req, const void* req_pdu, int req_pdu_len,
                    RfSequencerReport* cnf, void* cnf_pdu, int cnf_pdu_len);
VELK_RESULT StartTriggeredList(const CVELKFunLogSentry& call, const Sequencer& radio,
                               std::uint32_t ms_timeout, const RfTriggeredList* req,
                               const void* req_pdu, int req_pdu_len,
                               MMRfTestCmd_EnRxTrigger_CnfParam* cnf);
VELK_RESULT QueryListReport(const CVELKFunLogSentry& call, const Sequencer& radio,
                            std::uint32_t ms_timeout, std::span<const std::uint16_t> step_types,
                            RfSequencerReport* cnf, void* cnf_pdu, int cnf_pdu_len);
