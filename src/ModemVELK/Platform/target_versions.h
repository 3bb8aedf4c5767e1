// The versions of the software and hardware of a target's modems, and whether the databases that
// are loaded for them belong to that software.
//
// Any thread may call.
#pragma once

#include <array>
#include <functional>
#include <mutex>
#include <string>

#include "VelkHandle/velk_handle.h"
#include "velk/connect.h"

class TargetVersions final : public IHandleState {
 public:
  struct Version {
    std::string hardware;
    std::string software;
    std::string flavor;  // of the software's build; empty until the modem has told all
    bool known() const { return !hardware.empty() && !software.empty(); }
  };

  explicit TargetVersions(VELK_HANDLE* handle) : handle_(*handle) {}

  // What the modem in operation has told.
  void SetTargetVerInfo(const VerInfo_Cnf& info);
  void SetTexts(const ModemVerInfo_cnf& texts);
  Version Get(unsigned modem, unsigned modem_type) const;

 private:
  using Table = std::array<std::array<Version, LinkDatabases::kModemTypes>, LinkDatabases::kModems>;

  void ResetState() override;
  void Change(const std::function<void(Version*)>& change);

  VELK_HANDLE& handle_;
  mutable std::mutex lock_;
  Table versions_;
};

// Asks a modem for its versions, unless they are known, and switches to it for that time if it
// must.
VELK_RESULT GetTargetVersionInfo_Ex(VELK_HANDLE& handle, unsigned modem, unsigned modem_type);
VELK_RESULT GetActiveTargetVersionInfo(VELK_HANDLE& handle);
