#include "ModemVELK/Platform/Connection/target_versions.h"

#include <string_view>

#include "CommonUtility/bounded.h"

extern const Family kTargetVersions{
    .name = "target versions",
    .make_state = [](VELK_HANDLE& handle) -> std::unique_ptr<IHandleState> {
      return std::make_unique<TargetVersions>(&handle);
    }};

namespace {

bool IsDigit(char c) { return c >= '0' && c <= '9'; }
bool IsWord(char c) {
  return IsDigit(c) || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || c == '_';
}

// Old modems name their release in the first place that looks like "LR12A.": a letter, R, one or
// two digits, perhaps another letter, and something behind it.
bool IsOldRelease(std::string_view software) {
  for (std::size_t place = 0; place + 3 < software.size(); ++place) {
    const std::string_view release = software.substr(place);
    if (!IsWord(release[0]) || release[1] != 'R' || !IsDigit(release[2])) continue;
    const bool has_two_digits = IsDigit(release[3]) && release.size() > 4;
    const int number =
        has_two_digits ? (release[2] - '0') * 10 + release[3] - '0' : release[2] - '0';
    const std::string_view rest = release.substr(has_two_digits ? 4 : 3);
    const bool has_a = rest.size() > 1 && rest[0] == 'A';
    if (release[0] == 'W') return number == 8;
    return release[0] == 'L' && (number == 9 || number == 11 || (number == 12 && !has_a));
  }
  return false;
}

// Tells the owner of an old modem that this library no longer knows all its commands.
void CheckSupportedModem(const HandleTrace& trace, const std::string& software) {
  if (!IsOldRelease(software)) return;
  trace.Warning().Print("Unknown version modem connected: %s", software.c_str());
  trace.Warning().Print("Such modems need an earlier release of this library");
}

}  // namespace

void TargetVersions::Change(const std::function<void(Version*)>& change) {
  const LinkDatabases& databases = handle_.link().databases();
  const unsigned modem = databases.GetActiveMdIndex();
  const unsigned modem_type = databases.GetMdTypeIndex(modem);
  Version version;
  {
    const std::lock_guard guard(lock_);
    change(&versions_[modem][modem_type]);
    version = versions_[modem][modem_type];
  }
  const HandleTrace& trace = handle_.trace();
  trace.Info().Print("HW Version[%u][%u]: %s", modem, modem_type, version.hardware.c_str());
  trace.Info().Print("SW Version[%u][%u]: %s", modem, modem_type, version.software.c_str());
  CheckSupportedModem(trace, version.software);
}

void TargetVersions::SetTargetVerInfo(const VerInfo_Cnf& info) {
  Change([&](Version* version) {
    *version = {FieldText(info.HW_VER), FieldText(info.SW_VER), FieldText(info.SW_FLAVOR)};
  });
}

void TargetVersions::SetTexts(const std::string& hardware, const std::string& software) {
  Change([&](Version* version) {
    version->hardware = hardware;
    version->software = software;
  });
}

TargetVersions::Version TargetVersions::Get(unsigned modem, unsigned modem_type) const {
  const std::lock_guard guard(lock_);
  return versions_.at(modem).at(modem_type);
}

void TargetVersions::ForgetTarget() {
  const std::lock_guard guard(lock_);
  versions_ = {};
}
