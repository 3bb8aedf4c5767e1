// Opening and saving message databases.
#pragma once

#include <cstddef>
#include <cstdint>
#include <iosfwd>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "MessageDatabase/database_image.h"

namespace edb {

enum class DatabaseForm : std::uint8_t { kPlain = 1, kChunked = 2 };

// An open database. Any number of threads may query it; edits, saving and closing need it alone.
struct DatabaseHandle {
  DatabaseForm form = DatabaseForm::kPlain;
  DatabaseImage image;
  // Chunked databases have one, unless it couldn't be read.
  std::optional<ExtensionRecord> extension;
  bool is_xml = false;  // its paths have rules of their own
};

// Makes a decoded database ready for queries: sets members apart that don't lie inside their
// struct, and builds the indexes.
void FinishLoading(DatabaseHandle& database);

// What one implementation does its own way. Files, streams and buffers are all read whole.
class DBInterface {
 public:
  virtual int GetImplementationKind() const = 0;
  virtual int GetMaxDatabaseVersion() const = 0;
  virtual std::unique_ptr<DatabaseHandle> CreateDatabase() const = 0;
  // Null when the bytes are damaged or of a form that the implementation doesn't know.
  virtual std::unique_ptr<DatabaseHandle> ReadDatabase(std::string_view bytes) const = 0;

 protected:
  ~DBInterface() = default;
};

// Knows the plain form.
class CTDBImp : public DBInterface {
 public:
  int GetImplementationKind() const override { return 1; }
  int GetMaxDatabaseVersion() const override { return 5; }
  std::unique_ptr<DatabaseHandle> CreateDatabase() const override;
  std::unique_ptr<DatabaseHandle> ReadDatabase(std::string_view bytes) const override;
};

// Knows both forms.
class LDDBImp final : public CTDBImp {
 public:
  int GetImplementationKind() const override { return 2; }
  int GetMaxDatabaseVersion() const override { return 11; }
  std::unique_ptr<DatabaseHandle> CreateDatabase() const override;
  std::unique_ptr<DatabaseHandle> ReadDatabase(std::string_view bytes) const override;
};

// In the database's own form; nothing when it holds what that form can't say.
std::optional<std::string> WriteDatabase(const DatabaseHandle& database);

}  // namespace edb
