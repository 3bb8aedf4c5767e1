// An open database of definitions, whatever form its file has.
//
// It never changes, so any number of threads may ask at once without a lock. What it hands out
// lives as long as it does. Where nothing is found the answer is null. datalibrary_base.h has the
// operations for databases that are to be edited.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "MessageDatabase/database.h"
#include "Utilities/DataLibraryWrapper/member_table.h"

class CVelkDbParser {
 public:
  using Pointer = std::shared_ptr<const CVelkDbParser>;

  // As DLOpenDBFromFile and DLOpenDBFromBuffer, but who loads what is already there shares it.
  static Pointer LoadFromFile(const std::string& path);
  static Pointer LoadFromBuffer(std::string_view data);
  // For bytes that stay in place as long as the process runs, as the library's own databases do:
  // all connections share one copy.
  static Pointer LoadEmbedded(std::string_view data);
  // By the number that callers know it by, which is its address. Null when there is none, or no
  // more.
  static Pointer FindByNumber(std::uintptr_t number);

  explicit CVelkDbParser(std::unique_ptr<const edb::DatabaseHandle> database)
      : database_(std::move(database)) {}

  // Structs, unions, enums and typedefs by name.
  const edb::TypeEnvironment& types() const { return database_->image.Environment(0); }
  const edb::DatabaseHandle& database() const { return *database_; }

  // A path leads from the start of a struct or union to a member, as in "rx[2].level". The offset
  // is -1 when there is none; it is all that a second use of a path has to work out.
  const DlMember* GetMemberDefByPath(std::string_view struct_name, std::string_view path,
                                     int* offset) const;
  int GetMemberOffsetByPath(std::string_view struct_name, std::string_view path) const;

  const NvramRecordTypeMap& GetNvramLidTable() const { return database_->image.lids; }

 private:
  const std::unique_ptr<const edb::DatabaseHandle> database_;
  mutable MemberTable members_;
};
