// What the commands of the TD-SCDMA radio have in common: a line in the trace, a block of
// parameters for the target, and a block of results from it.
#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>
#include <type_traits>

#include "VelkHandle/fun_log_sentry.h"
#include "messages/modem/rf_tdscdma.h"
#include "velk/rf_tdscdma.h"

// Nothing for a negative handle, and nothing is formatted while nobody reads it.
[[gnu::format(printf, 2, 3)]] void AstPrint(int handle, const char* format, ...);

// The commands of one call, which a cancel ends together. A negative handle is the default one.
struct TdaCall {
  TdaCall(int handle, unsigned ms_timeout);

  const CVELKFunLogSentry channel;
  const unsigned ms_timeout;
};

// The bytes of a block, or none.
struct TdaParam : std::span<const std::byte> {
  TdaParam() = default;
  TdaParam(const void* block, std::size_t size)
      : span(static_cast<const std::byte*>(block), size) {}
  template <class Block>
  requires std::is_class_v<Block> || std::is_integral_v<Block> TdaParam(const Block& block)
      : TdaParam(&block, sizeof block) {}
};
struct TdaResult : std::span<std::byte> {
  TdaResult() = default;
  TdaResult(void* block, std::size_t size) : span(static_cast<std::byte*>(block), size) {}
  template <class Block>
  TdaResult(Block* block) : TdaResult(block, sizeof *block) {}
};

// The target must answer with success, and with a block of just the result's size. Only then is
// the result written.
AST_RESULT AST_SendTdaCommand(const TdaCall& call, FtaCommand code, TdaParam param = {},
                              TdaResult result = {});
// The same for a block of any size up to that of `room`, which it answers.
std::optional<std::size_t> SendTdaQuery(const TdaCall& call, FtaCommand code, TdaResult room);
// Resets the radio for a test, and then sends the command.
AST_RESULT ResetAndSend(const TdaCall& call, modem::TdaResetMode mode, FtaCommand code,
                        TdaParam param, TdaResult result = {});

constexpr std::uint8_t LowByte(int value) { return static_cast<std::uint8_t>(value); }
