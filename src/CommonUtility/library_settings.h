// The library's settings, each with its place in the settings file and its default.
//
// A setting is called like a function: with the settings file's name and a reference path (that of
// the host program, for example), beside which the file lies; or without them, to read the file
// that the process has chosen. It gives the default when the file, the section or the key is
// missing.
#pragma once

#include <string>
#include <string_view>

// What the process has chosen.
const std::string& GetIniSettingsFileName();
const std::string& GetIniReferencePath();

// An absolute file name stays as it is.
std::string ResolveSettingsPath(std::string_view file_name, std::string_view reference_path);

// These read any key.
int IniReadInt(std::string_view file_name, std::string_view reference_path,
               std::string_view section, std::string_view key, int default_value);
std::string IniReadString(std::string_view file_name, std::string_view reference_path,
                          std::string_view section, std::string_view key,
                          std::string_view default_value);

template <typename Value, typename Default = Value>
struct IniSetting {
  const char* section;
  const char* key;
  Default default_value;

  Value operator()(std::string_view file_name = GetIniSettingsFileName(),
                   std::string_view reference_path = GetIniReferencePath()) const;
};
using IniNumber = IniSetting<int>;
using IniSwitch = IniSetting<bool>;  // exactly "yes" is true
using IniText = IniSetting<std::string, const char*>;

inline constexpr IniSwitch IniGetTurnOnDebugLog{"Debug Info", "TurnOnDebugLog", false};
// What a CDMA2000 modem wants to see before it takes a new identity. Its maker knows them.
inline constexpr IniText IniGetC2kIdentityWord1{"Target", "C2kIdentityWord1", "0"};
inline constexpr IniText IniGetC2kIdentityWord2{"Target", "C2kIdentityWord2", "0"};
