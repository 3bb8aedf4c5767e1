// An NVRAM database as one call works with it, the modem's or the application processor's.
//
// The call takes it once, so all its questions go to the same database, whoever loads another one
// meanwhile. What it hands out points into that database and lives as long as this value.
#pragma once

#include <cstdint>
#include <optional>
#include <string_view>
#include <utility>

#include "Utilities/DataLibraryWrapper/velk_db_parser.h"
#include "VelkHandle/fun_log_sentry.h"
#include "VelkHandle/velk_handle.h"

enum class NvramSide { kModem, kAp };

// Where a call finds its database.
struct NvramSource {
  NvramSide side;
  const char* name;                                    // for the trace
  CVelkDbParser::Pointer (*get)(VELK_HANDLE& handle);  // null when none is loaded
};
// That of the handle's modem in operation.
extern const NvramSource kModemNvram;

// Whether a struct has keys or a PIN. No log shows its members.
bool HoldsKeys(std::string_view struct_name);

class NvramDatabase {
 public:
  // `function` is the exported one, which the lines in the trace name.
  NvramDatabase(VELK_HANDLE& handle, const char* function, const NvramSource& source = kModemNvram)
      : NvramDatabase(handle, function, source.name, source.get(handle)) {}
  NvramDatabase(VELK_HANDLE& handle, const char* function, const char* name,
                CVelkDbParser::Pointer parser)
      : handle_(handle), function_(function), name_(name), parser_(std::move(parser)) {}

  VELK_HANDLE& handle() const { return handle_; }
  const HandleTrace& trace() const { return handle_.trace(); }
  const CVelkDlWrapper& members() const { return handle_.members(); }
  const char* function() const { return function_; }

  bool is_loaded() const { return parser_ != nullptr; }
  // VELK_NVRAM_DB_NOT_LOADED, with a line in the trace.
  VELK_RESULT CheckLoaded() const;
  // Only of a database that is loaded.
  const CVelkDbParser& parser() const { return *parser_; }
  const NvramRecordTypeMap& lids() const { return parser_->GetNvramLidTable(); }

  // All that follows finds nothing without a database, and says in the trace what it misses.

  // By its name, which may be null; but no LID whose struct the database lacks.
  const NVram_ID* GetNVram_ID(const char* name) const;
  // By its number; of several, the first in the order of names.
  const NVram_ID* GetNVram_IDByEnum(std::uint32_t lid_enum) const;

  // Also through a typedef.
  const edb::StructDef* FindStruct(const char* name) const;
  // The bytes of one record. A LID that was found by its name has them.
  std::optional<int> RecordLength(const NVram_ID& lid) const;
  static int RecordCount(const NVram_ID& lid) { return lid.is_struct ? lid.total : 1; }

 private:
  VELK_HANDLE& handle_;
  const char* const function_;
  const char* const name_;
  const CVelkDbParser::Pointer parser_;
};

// An exported call that needs no target: gives body(database, arguments...), whether one is loaded
// or not. It serves any handle from 0 to 31, also one that nobody occupies.
template <class Body, class... Arguments>
VELK_RESULT WithNvramDatabase(int handle, const char* function, const NvramSource& source,
                              Body body, Arguments... arguments) {
  const CVELKFunLogSentry call(handle, function, CVELKFunLogSentry::kAnySlot);
  if (call.handle() == nullptr) return VELK_INVALID_HANDLE;
  return call.Run([&]() -> VELK_RESULT {
    return body(NvramDatabase(*call.handle(), function, source), arguments...);
  });
}

// The same for the many that give VELK_NVRAM_DB_NOT_LOADED before they look at their arguments.
template <class Body, class... Arguments>
VELK_RESULT QueryNvram(int handle, const char* function, const NvramSource& source, Body body,
                       Arguments... arguments) {
  return WithNvramDatabase(handle, function, source, [&](const NvramDatabase& database) {
    const VELK_RESULT result = database.CheckLoaded();
    return result == VELK_SUCCESS ? body(database, arguments...) : result;
  });
}
