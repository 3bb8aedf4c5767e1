#include "CommonUtility/library_settings.h"

#include <stdexcept>
#include <type_traits>

#include "CommonUtility/t_ini_file.h"
#include "CommonUtility/unexported.h"
#include "System/file.h"

namespace {

struct ProcessChoice {
  std::string settings_file_name;
  std::string reference_path;
  std::string spare_text;
  ProcessCallback callback = nullptr;
};
ProcessChoice& Chosen() {
  static ProcessChoice& choice = *new ProcessChoice;  // threads may read it while the process ends
  return choice;
}

}  // namespace

void SetIniSettingsFileName(std::string_view name) { Chosen().settings_file_name = name; }
const std::string& GetIniSettingsFileName() { return Chosen().settings_file_name; }
void SetIniReferencePath(std::string_view path) { Chosen().reference_path = path; }
const std::string& GetIniReferencePath() { return Chosen().reference_path; }
void SetIniSpareText(std::string_view text) { Chosen().spare_text = text; }
const std::string& GetIniSpareText() { return Chosen().spare_text; }

void SetProcessCallback(ProcessCallback callback) { Chosen().callback = callback; }

std::int32_t CallProcessCallback(std::int32_t value) {
  return Chosen().callback != nullptr ? Chosen().callback(value) : -1;
}

std::string ResolveSettingsPath(std::string_view file_name, std::string_view reference_path) {
  const std::string name = sys::NativePath(file_name);
  const std::string reference = sys::NativePath(reference_path);
  const std::size_t slash = reference.rfind('/');
  if (name.starts_with('/') || slash == std::string::npos || slash == 0) return name;
  return reference.substr(0, slash + 1) + name;
}

int IniReadInt(std::string_view file_name, std::string_view reference_path,
               std::string_view section, std::string_view key, int default_value) {
  return TIniFile(ResolveSettingsPath(file_name, reference_path))
      .ReadInt(section, key, default_value);
}

bool IniReadBool(std::string_view file_name, std::string_view reference_path,
                 std::string_view section, std::string_view key, bool default_value) {
  return IniReadInt(file_name, reference_path, section, key, default_value) == 1;
}

std::string IniReadString(std::string_view file_name, std::string_view reference_path,
                          std::string_view section, std::string_view key,
                          std::string_view default_value) {
  return TIniFile(ResolveSettingsPath(file_name, reference_path))
      .ReadString(section, key, default_value);
}

std::wstring IniReadStringW(std::string_view file_name, std::string_view reference_path,
                            std::string_view section, std::string_view key,
                            std::wstring_view default_value) {
  return TIniFile(ResolveSettingsPath(file_name, reference_path))
      .ReadStringW(section, key, default_value);
}

template <typename Value, typename Default>
Value IniSetting<Value, Default>::operator()(std::string_view file_name,
                                             std::string_view reference_path) const {
  if constexpr (std::is_same_v<Value, int>)
    return IniReadInt(file_name, reference_path, section, key, default_value);
  else if constexpr (std::is_same_v<Value, bool>)
    return IniReadString(file_name, reference_path, section, key, default_value ? "yes" : "no") ==
           "yes";
  else
    return IniReadString(file_name, reference_path, section, key, default_value);
}
template struct IniSetting<int>;
template struct IniSetting<bool>;
template struct IniSetting<std::string, const char*>;

std::string IniGetVelkAndMipcComPortFilters(std::string_view file_name,
                                            std::string_view reference_path) {
  return IniGetVelkComPortFilter(file_name, reference_path) + ' ' +
         IniGetMipcComPortFilter(file_name, reference_path);
}

std::string IniGetUsbComPrefix(std::string_view file_name, std::string_view reference_path,
                               bool network_diagnostics) {
  return IniReadString(file_name, reference_path, "USB COM", "Prefix",
                       network_diagnostics ? "\\Device\\LGANDNETDIAG" : "\\Device\\LGSIDIAG");
}

void IniWriteTextOrFail(std::string_view file_name, std::string_view reference_path,
                        std::string_view section, std::string_view key, std::string_view value) {
  TIniFile file(ResolveSettingsPath(file_name, reference_path));
  if (file.WriteString(section, key, value) != 0 || file.Save() != 0) {
    throw std::runtime_error("Write " + std::string(section) + "::" + std::string(key) + " to " +
                             file.GetFileName() + "failed");
  }
}

void IniWriteIntOrFail(std::string_view file_name, std::string_view reference_path,
                       std::string_view section, std::string_view key, int value) {
  IniWriteTextOrFail(file_name, reference_path, section, key, std::to_string(value));
}

void IniSetComportGenerateTimeout(std::string_view file_name, std::string_view reference_path,
                                  std::string_view value) {
  IniWriteTextOrFail(file_name, reference_path, IniGetComportGenerateTimeout.section,
                     IniGetComportGenerateTimeout.key, value);
}

std::string IniGetVelkLogPath() {
  const std::string folder = IniText{"Main menu", "VELK log path", ""}();
  return (folder.empty() ? sys::StateFolder() : folder + '/') + "VELK_C2K_DLL.dat";
}
