// Writes the numbers of a TD-SCDMA block into the trace, a line for each. It never reads behind the
// block's end.
#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>
#include <string_view>

#include "CommonUtility/handle_trace.h"

struct TdaNumber {
  std::uint8_t size;
  bool is_signed;
};
inline constexpr TdaNumber kU8{1, false}, kU16{2, false}, kU32{4, false};
inline constexpr TdaNumber kI8{1, true}, kI16{2, true}, kI32{4, true};

// A number, or an array of them. Places are offsets in the block.
struct TdaField {
  static constexpr int kNone = -1;

  const char* label;
  TdaNumber type;
  std::uint8_t extents[2] = {};  // 0 for a dimension that it hasn't
  int at = kNone;                // else behind the field before it, in natural alignment
  int counted_at = kNone;        // a byte that tells how many elements are in use
  int only_if = kNone;           // a byte that is 0 when the field isn't in use
};

class TdaPrinter {
 public:
  // `kind` is "param" or "result".
  TdaPrinter(const HandleTrace& trace, const char* function, std::uint8_t code, const char* kind,
             std::string_view block)
      : trace_(trace), function_(function), code_(code), kind_(kind), block_(block) {}
  // The same block under the name of another function.
  TdaPrinter As(const char* function) const { return {trace_, function, code_, kind_, block_}; }

  const HandleTrace& trace() const { return trace_; }
  const char* function() const { return function_; }
  std::size_t size() const { return block_.size(); }
  std::optional<std::int64_t> Read(TdaNumber type, std::size_t at) const;

  // What stands behind the arrow.
  [[gnu::format(printf, 2, 3)]] void Line(const char* format, ...) const;
  // False, and no line, when the block ends before the number does. `remark` ends the line.
  bool Number(const char* label, TdaNumber type, std::size_t at, const char* remark = "") const;
  // Up to the first that doesn't fit.
  void Fields(std::span<const TdaField> fields) const;

 private:
  const HandleTrace& trace_;
  const char* const function_;
  const std::uint8_t code_;
  const char* const kind_;
  const std::string_view block_;
};
