#include "ModemVELK/Platform/target_versions.h"

#include <cstring>
#include <string_view>
#include <utility>

#include "ModemVELK/Platform/platform_capability.h"
#include "velk/utility.h"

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

VELK_RESULT ReadVersions(VELK_HANDLE& handle) {
  constexpr unsigned kTimeout = 5000;
  if (VELK_QueryIfFunctionSupportedByTarget_r(handle.index(), kTimeout,
                                              "VELK_GetModemVersionInfo_r") != VELK_SUCCESS) {
    return VELK_GetTargetVerInfoEx_r(handle.index(), nullptr);
  }
  ModemVerInfo_cnf texts;
  const VELK_RESULT result = VELK_GetModemVersionInfo_r(handle.index(), kTimeout, &texts);
  if (result == VELK_SUCCESS) handle.Get<TargetVersions>().SetTexts(texts);
  return result;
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
  const auto text = [](const auto& array) {
    return std::string(array, strnlen(array, sizeof array));
  };
  Change([&](Version* version) {
    *version = {text(info.HW_VER), text(info.SW_VER), text(info.SW_FLAVOR)};
  });
}

void TargetVersions::SetTexts(const ModemVerInfo_cnf& texts) {
  Change([&](Version* version) {
    version->software = texts.text[3];
    version->hardware = texts.text[4];
  });
}

TargetVersions::Version TargetVersions::Get(unsigned modem, unsigned modem_type) const {
  const std::lock_guard guard(lock_);
  return versions_.at(modem).at(modem_type);
}

void TargetVersions::ResetState() {
  const std::lock_guard guard(lock_);
  versions_ = {};
}

VELK_RESULT GetTargetVersionInfo_Ex(VELK_HANDLE& handle, unsigned modem, unsigned modem_type) {
  if (modem >= LinkDatabases::kModems || modem_type >= LinkDatabases::kModemTypes) {
    handle.trace().Error().Print("%s(): md_index(%u), mdtype_index(%u)", __func__, modem,
                                 modem_type);
    return VELK_INVALID_ARGUMENTS;
  }
  const TargetVersions& versions = handle.Get<TargetVersions>();
  if (versions.Get(modem, modem_type).known()) return VELK_SUCCESS;

  PlatformCapability& platform = handle.Get<PlatformCapability>();
  const VELK_MD_Query_Result_T capability = platform.Get();
  LinkDatabases& databases = handle.link().databases();
  const unsigned entry_modem = databases.GetActiveMdIndex();
  const bool switches_modem = capability.md_switch_required && entry_modem != modem;
  VELK_RESULT result = VELK_SUCCESS;
  if (switches_modem) result = VELK_SwitchCurrentModem_r(handle.index(), 5000, modem);

  const unsigned entry_type = databases.GetActiveMdTypeIndex();
  const bool switches_type = capability.multi_mdtype && entry_type != modem_type;
  const auto switch_type = [&](unsigned other) {
    platform.SwitchModemType(databases.GetActiveMdIndex(), other);
    databases.SetActiveMdTypeIndex(other);  // where the answer is kept
  };
  if (result == VELK_SUCCESS && switches_type) switch_type(modem_type);
  // A switch asks the new modem already.
  if (result == VELK_SUCCESS && !versions.Get(modem, modem_type).known()) {
    result = ReadVersions(handle);
  }
  if (databases.GetActiveMdTypeIndex() != entry_type) switch_type(entry_type);
  if (switches_modem) {
    const VELK_RESULT back = VELK_SwitchCurrentModem_r(handle.index(), 1000, entry_modem);
    if (result == VELK_SUCCESS) result = back;
  }
  return result;
}

VELK_RESULT GetActiveTargetVersionInfo(VELK_HANDLE& handle) {
  const LinkDatabases& databases = handle.link().databases();
  return GetTargetVersionInfo_Ex(handle, databases.GetActiveMdIndex(),
                                 databases.GetActiveMdTypeIndex());
}
