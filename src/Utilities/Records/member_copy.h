// Moves values between a caller's record and a message of the target: a member of the record
// belongs to the member of the message that has its name, whatever place and width the message's
// database gives it.
//
// Arrays run to their end, or to the count that another member gives; structs are entered. Pointers
// and what is marked as unused exist in no message. Only what is copied must lie inside the
// message, so that may end behind the last element that counts. No access leaves it.
#pragma once

#include <span>
#include <string_view>

#include "CommonUtility/handle_trace.h"
#include "Utilities/Records/member_rules.h"
#include "Utilities/Records/values.h"

class CVelkDbParser;
class MsgLogEntry;

// What lays a message's bytes out, or those of the data after it.
struct MessageLayout {
  const CVelkDbParser& database;
  std::string_view struct_name;
  const HandleTrace& trace;    // learns what can't be copied
  MsgLogEntry* log = nullptr;  // gets each value; null when nobody takes the message log
  // Members that a struct of the database lacks are left out, but not what is read by its path.
  bool skip_unknown = false;
  MemberRules rules = {};
};

// Of several outcomes the later one here counts.
enum class Copied {
  kAll,
  // The message lacks a member or elements of one, has another type, or a value doesn't fit. Such a
  // value is never cut.
  kNotAll,
  // A count exceeds its array, or a run the message's member. That array isn't copied, and such a
  // count is read as 0.
  kBadCount,
};

// `path` leads to what is meant, as in "param.rx[2]"; for a record it may be empty, which is the
// message itself. Both copy what they can.
Copied FillMembers(const MessageLayout& layout, std::span<char> message, std::string_view path,
                   const Values& source);
Copied GetMembers(const MessageLayout& layout, std::span<const char> message, std::string_view path,
                  const Values& destination);

// That of a struct or union; -1 when the database has neither.
int SizeOfStruct(const CVelkDbParser& database, std::string_view struct_name);
