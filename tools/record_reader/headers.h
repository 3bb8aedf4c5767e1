// What a set of headers declares, as the compiler lays it out.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace record_reader {

enum class Kind { kInteger, kFlag, kFloat, kEnum, kStruct, kUnion, kFunction, kVoid };

// An array, a pointer or a single value of a base type.
struct Type {
  Kind kind;
  std::string name;         // of an enum, struct or union
  bool is_message = false;  // whether that one is declared in a namespace
  bool is_signed = false;
  std::int64_t base_size = 0;  // of what arrays and pointers are made of
  int pointers = 0;
  std::vector<std::int64_t> extents;  // outermost first
  std::int64_t size = 0;              // all elements together
};

struct Member {
  std::string name;
  Type type;
  std::int64_t offset;
  std::string counted_by = {};
  bool secret = false;
  std::vector<std::string> marks = {};  // as records::Mark calls them
};

struct Record {
  std::string name;
  std::string spelling;  // how C++ calls it
  bool is_union;
  bool is_message;  // declared in a namespace; callers' records are not
  std::int64_t size;
  std::vector<Member> members;
};

struct Enumerator {
  std::string name;
  std::int64_t value;
  std::optional<std::string> traced_as;
};

struct Enum {
  std::string name;
  bool is_message;
  std::int64_t size;
  std::vector<Enumerator> values;
};

struct Typedef {
  std::string name;
  Type type;
};

struct Function {
  std::string name;
  std::string result;  // its type
  struct Parameter {
    std::string name;
    std::string type;
  };
  std::vector<Parameter> parameters;
  std::optional<std::string> on_handle = {};
  bool is_hand_written = false;
};

struct Headers {
  std::vector<Record> records;  // each after those it is made of
  std::vector<Enum> enums;
  std::vector<Typedef> typedefs;  // those of messages alone
  std::vector<Function> functions;
  std::vector<std::string> exports;  // the names of functions and variables
  std::vector<std::string> files;    // all that was read
};

// Reads the headers together, as C++: what they declare, and of the files that they include only
// the types that they use. A message, struct or alias, hides the callers' record of its name.
// Throws std::runtime_error with the compiler's messages, or with what the databases can't express.
// Without `with_records` only functions and variables are read, so any record is welcome.
Headers ReadHeaders(const std::vector<std::string>& headers,
                    const std::vector<std::string>& compiler_options, bool with_records = true);

// The forms in which a build uses them.

// The XML message database. `appended` is XML for what no header tells: platform values, logical
// ids.
std::string MessageDatabase(const Headers& headers, const std::string& appended);

// C++ source that defines what src/Utilities/Records/record_table.h declares.
std::string RecordTable(const Headers& headers, const std::vector<std::string>& includes);

// The records alone, as src/Utilities/Records/record_table.h describes them, from a function with
// this full name. It may stand beside the library's own table.
std::string MessageTable(const Headers& headers, const std::vector<std::string>& includes,
                         const std::string& function);

// An array in which sizeof and offsetof tell each layout again, for tests: the including file names
// it LAYOUT_ROWS, with a type of {record, member, offset, size}.
std::string LayoutRows(const Headers& headers, const std::vector<std::string>& includes);

// For each enumeration X, an array kXNames of CodeName: the including file has a type of that name
// with {value, name}.
std::string CodeNames(const Headers& headers);

// C++ source that defines each function which has a twin called the same with "_r" behind it and
// with a handle before its other parameters: it calls the twin on the default handle, or as
// its marks say (velk/plain_forms.h).
std::string PlainForms(const Headers& headers, const std::vector<std::string>& includes);

}  // namespace record_reader
