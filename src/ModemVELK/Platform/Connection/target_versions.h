// The versions of the software and hardware of a target's modems.
//
// Any thread may call.
#pragma once

#include <array>
#include <functional>
#include <mutex>
#include <optional>
#include <string>

#include "VelkHandle/velk_handle.h"
#include "velk/connect.h"

class TargetVersions final : public IHandleState {
 public:
  struct Version {
    std::string hardware;
    std::string software;
    // Of the software's build. Newer modems tell it only when they are asked for all.
    std::optional<std::string> flavor;

    bool IsKnown(bool with_flavor) const {
      return !hardware.empty() && !software.empty() && (flavor || !with_flavor);
    }
  };

  explicit TargetVersions(VELK_HANDLE* handle) : handle_(*handle) {}

  // What the modem in operation has told.
  void SetTargetVerInfo(const VerInfo_Cnf& info);
  void SetTexts(const std::string& hardware, const std::string& software);
  Version Get(unsigned modem, unsigned modem_type) const;
  void ForgetTarget() override;

 private:
  using Table = std::array<std::array<Version, LinkDatabases::kModemTypes>, LinkDatabases::kModems>;

  void Change(const std::function<void(Version*)>& change);

  VELK_HANDLE& handle_;
  mutable std::mutex lock_;
  Table versions_;
};
