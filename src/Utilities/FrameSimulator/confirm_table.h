// Which requests the engine answers, and with what. The values mean nothing: they are constants,
// counters and echoes by which a test knows that each member has found its way.
#pragma once

#include <cstddef>
#include <cstdint>
#include <span>

#include "Utilities/FrameSimulator/confirm.h"

inline constexpr std::uint32_t kAnyType = UINT32_MAX;

struct ConfirmRow {
  std::uint32_t type;  // of the command
  void (*fill)(SimulatedConfirm& cnf);
  const char* data = nullptr;  // the struct after the message; else the filler may make some
  const char* name = "GenerateConcreateMessage";  // in the trace
};

struct ConfirmFamily {
  std::uint16_t request;  // the confirm has the next id
  std::size_t type_size;  // the type follows the header, and the confirm repeats it; 0 for none
  std::span<const ConfirmRow> rows;
  const char* builder = "IFtTaskMessageBase";  // in the trace
};

std::span<const ConfirmFamily> ConfirmFamilies();

std::span<const ConfirmRow> GsmConfirms();
std::span<const ConfirmRow> WcdmaConfirms();
std::span<const ConfirmRow> LteConfirms();
std::span<const ConfirmRow> MultiModeConfirms();
std::span<const ConfirmRow> NrConfirms();

// Fillers of several radios.
inline void ParamOk(SimulatedConfirm& cnf) { cnf.Local("param.ok").Set(1); }
inline void ResultOk(SimulatedConfirm& cnf) { cnf.Local("result").Set(1); }
