// The key without which a target with NVRAM security gives out no records.
//
// Any thread may call.
#pragma once

#include <atomic>
#include <mutex>
#include <optional>
#include <string>
#include <string_view>

#include "VelkHandle/velk_handle.h"

class DatabaseKey final : public IHandleState {
 public:
  explicit DatabaseKey(VELK_HANDLE* handle) : handle_(*handle) {}

  // Whether the target wants a key; it is asked once in a connection.
  bool InternalConnectCheckNvSecurityFeature();
  // From the tool, or else from the database of the modem in operation; none for a target that
  // wants none. After a failure the handle has no key.
  VELK_RESULT RetrieveKey();
  // Nothing until it is retrieved. A database's key may be empty.
  std::optional<std::string> Get() const;
  // With RC4, from the start of the key stream; nothing without a key. Retrieves it when nobody has
  // tried yet: a request may have opened the connection, and only connects ask for the key.
  std::optional<std::string> Encipher(std::string_view bytes);
  // Forgets the target's answer and the key.
  void InternalClearVelkAuthenticationContext();

 private:
  std::optional<VELK_RESULT> ReadFromTool(std::string* key) const;
  VELK_RESULT ReadFromDatabase(std::string* key) const;
  void Keep(const std::string* key, bool has_tried);
  void ForgetTarget() override { InternalClearVelkAuthenticationContext(); }

  VELK_HANDLE& handle_;
  mutable std::mutex lock_;  // both change under it
  std::optional<std::string> key_;
  std::atomic<bool> has_tried_{false};  // to retrieve it, in this connection
  enum class Need { kUnknown, kNo, kYes };
  std::atomic<Need> need_{Need::kUnknown};
};
