// The message databases of a target's modems, with which the library reads their NVRAM records: the
// right one has to be loaded, and with some targets it has to bring a key.
#pragma once

#include <atomic>
#include <mutex>
#include <string>

#include "VelkHandle/velk_handle.h"

// From the tool's own source if it has one, or else from the file. VELK_FILE_ERROR without a file,
// VELK_NVRAM_DB_VERSION_UNSUPPORTED when it is too new. The modem then has no database.
VELK_RESULT Load_NVRAM_Database_Ex(VELK_HANDLE& handle, const std::string& path, unsigned modem,
                                   unsigned modem_type);

// Whether the database of the modem in operation belongs to the software that runs there:
// VELK_NVRAM_DB_INCONSISTENT when not, or when that can't be found out. No database is no mistake.
VELK_RESULT CheckActiveDbVersion(VELK_HANDLE& handle);
VELK_RESULT InternalCheckDbVersion_Ex(VELK_HANDLE& handle, unsigned modem, unsigned modem_type);

// The key without which a target with NVRAM security gives out no records. Any thread may call.
class DatabaseKey final : public IHandleState {
 public:
  explicit DatabaseKey(VELK_HANDLE* handle) : handle_(*handle) {}

  // Whether the target wants a key; it is asked once in a connection.
  bool IsNeeded();
  // From the tool, or else from the database of the modem in operation.
  VELK_RESULT RetrieveKey();
  // Empty until it is retrieved.
  std::string Get() const;

 private:
  VELK_RESULT ReadFromDatabase(std::string* key) const;
  void Keep(std::string key);
  void ResetState() override;

  VELK_HANDLE& handle_;
  mutable std::mutex lock_;  // for the key
  std::string key_;
  enum class Need { kUnknown, kNo, kYes };
  std::atomic<Need> need_{Need::kUnknown};
};
