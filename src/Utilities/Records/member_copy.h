// Moves values between a caller's record and a message of the target: a member of the record
// belongs to the member of the message that has its name, whatever place and width the message's
// database gives it.
//
// Arrays run to their end, or to the count that another member gives; structs are entered. What is
// named "reserved…" and pointers exist in no message. No access leaves the message.
#pragma once

#include <span>
#include <string_view>
#include <type_traits>

#include "CommonUtility/handle_trace.h"
#include "CommonUtility/msg_log_entry.h"
#include "Utilities/DataLibraryWrapper/velk_db_parser.h"
#include "Utilities/Records/record_table.h"

// What lays a message's bytes out, or those of the data after it.
struct MessageLayout {
  const CVelkDbParser& database;
  std::string_view struct_name;
  const HandleTrace& trace;    // learns what can't be copied
  MsgLogEntry* log = nullptr;  // gets each value; null when nobody takes the message log
  bool skip_unknown = false;   // what the message lacks is left out, and that is no failure
};

// `path` leads to the struct whose members are meant, as in "param.rx[2]"; empty for the message
// itself. Both copy what they can, and return false when the message lacks a member of the record
// or elements of one, or a value doesn't fit. A value that doesn't fit is never cut.
bool FillMembers(const MessageLayout& layout, std::span<char> message, std::string_view path,
                 const records::Record& record, const void* source);
bool GetMembers(const MessageLayout& layout, std::span<const char> message, std::string_view path,
                const records::Record& record, void* destination);

// The same for a number, or a whole array of them, at a path; NumberAt describes it. Such an
// array is a buffer: it ends where the shorter side does.
bool FillMemberField(const MessageLayout& layout, std::span<char> message,
                     const records::Member& number, const void* source);
bool GetMemberField(const MessageLayout& layout, std::span<const char> message,
                    const records::Member& number, void* destination);

template <class T>
constexpr records::Member NumberAt(std::string_view path) {
  using Number = std::remove_extent_t<T>;
  static_assert(std::is_arithmetic_v<Number> || std::is_enum_v<Number>);
  using records::Kind;
  constexpr Kind kind = std::is_same_v<Number, bool>       ? Kind::kFlag
                        : std::is_floating_point_v<Number> ? Kind::kFloat
                        : std::is_unsigned_v<Number>       ? Kind::kUnsigned
                                                           : Kind::kSigned;
  return {path, 0, sizeof(Number), kind, std::rank_v<T>, {std::extent_v<T>}, nullptr, nullptr};
}
