// The library's settings, each with its place in the settings file and its default.
//
// A setting is called like a function: with the settings file's name and a reference path (that of
// the host program, for example), beside which the file lies; or without them, to read the file
// that the process has chosen. It gives the default when the file, the section or the key is
// missing.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

// What the process has chosen, before its other threads start.
void SetIniSettingsFileName(std::string_view name);
const std::string& GetIniSettingsFileName();
void SetIniReferencePath(std::string_view path);
const std::string& GetIniReferencePath();
void SetIniSpareText(std::string_view text);  // for the process's own use
const std::string& GetIniSpareText();
using ProcessCallback = std::int32_t (*)(std::int32_t value);
void SetProcessCallback(ProcessCallback callback);
std::int32_t CallProcessCallback(std::int32_t value);  // -1 without a callback

// An absolute file name stays as it is.
std::string ResolveSettingsPath(std::string_view file_name, std::string_view reference_path);

// These read any key.
int IniReadInt(std::string_view file_name, std::string_view reference_path,
               std::string_view section, std::string_view key, int default_value);
inline constexpr auto IniReadIntOrFail = IniReadInt;  // reading with a default can't fail
bool IniReadBool(std::string_view file_name, std::string_view reference_path,
                 std::string_view section, std::string_view key, bool default_value);
std::string IniReadString(std::string_view file_name, std::string_view reference_path,
                          std::string_view section, std::string_view key,
                          std::string_view default_value);
std::wstring IniReadStringW(std::string_view file_name, std::string_view reference_path,
                            std::string_view section, std::string_view key,
                            std::wstring_view default_value);

// These write one and create the file when it is missing. They throw std::runtime_error when that
// fails.
void IniWriteTextOrFail(std::string_view file_name, std::string_view reference_path,
                        std::string_view section, std::string_view key, std::string_view value);
void IniWriteIntOrFail(std::string_view file_name, std::string_view reference_path,
                       std::string_view section, std::string_view key, int value);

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

inline constexpr IniNumber IniGetSoftwareFlowControlMode{"Main menu", "Software Flow Control Mode",
                                                         1};
inline constexpr IniSwitch IniGetTurnOnDebugLog{"Debug Info", "TurnOnDebugLog", false};
inline constexpr IniSwitch IniGetByPassC2kConnection{"ByPass Software configuration",
                                                     "ByPass C2K connection", false};
// What a CDMA2000 modem wants to see before it takes a new identity. Its maker knows them.
inline constexpr IniText IniGetC2kIdentityWord1{"Target", "C2kIdentityWord1", "0"};
inline constexpr IniText IniGetC2kIdentityWord2{"Target", "C2kIdentityWord2", "0"};

// Which serial ports belong to a target.
inline constexpr IniText IniGetComPortFilter{"USB Filter", "Com port filter", ""};
inline constexpr IniText IniGetSecondStageComPortFilter{
    "USB Filter", "Second stage connection Com port filter", ""};
inline constexpr IniText IniGetCompositePreloader{"USB Filter", "Composite preloader", "no"};
inline constexpr IniText IniGetPreloaderSinglePortFilter{"USB Filter",
                                                         "Preloader single port filter", ""};
inline constexpr IniText IniGetPreloaderCompositePortFilter{"USB Filter",
                                                            "Preloader composite port filter", ""};
inline constexpr IniText IniGetBootRomComPortFilter{"USB Filter", "BootROM com port filter", ""};
inline constexpr IniText IniGetKernelComPortFilter{"USB Filter", "Kernel com port filter", ""};
inline constexpr IniText IniGetDebugComPortFilter{"USB Filter", "Debug com port filter", ""};
inline constexpr IniText IniGetVelkComPortFilter{"USB Filter", "VELK com port filter", ""};
inline constexpr IniText IniGetMipcComPortFilter{"USB Filter", "MIPC com port filter", ""};
inline constexpr IniText IniGetApVelkComPortFilter{"USB Filter", "AP VELK com port filter", ""};
inline constexpr IniSwitch IniGetFindComPortByNumber{"USB Filter", "Find com port by number",
                                                     false};
inline constexpr IniNumber IniGetFixedBootComPortNumber{"Find Com Port Number",
                                                        "Fixed boot com port number", -1};
inline constexpr IniNumber IniGetFixedKernelComPortNumber{"Find Com Port Number",
                                                          "Fixed kernel com port number", -1};
std::string IniGetVelkAndMipcComPortFilters(std::string_view file_name,
                                            std::string_view reference_path);
std::string IniGetUsbComPrefix(std::string_view file_name, std::string_view reference_path,
                               bool network_diagnostics);

// Times in milliseconds. The keys' spelling is that of the files in use.
inline constexpr IniNumber IniGetComportGenerateTimeout{"SP Connect time",
                                                        "Comport Generate Timeout", 30000};
inline constexpr IniNumber IniGetCompositePreloaderDelay{
    "SP Connect time", "Access composite preloader USB delay time", 0};
inline constexpr IniNumber IniGetKernelUsbDelay{"SP Connect time", "Access kernel USB delay time",
                                                0};
inline constexpr IniNumber IniGetApConnectTimeout{"SP Connect time", "AP connect timeout", 10000};
inline constexpr IniNumber IniGetApCommandTimeoutShort{"SP Connect time",
                                                       "AP Command Timeout_short", 3000};
inline constexpr IniNumber IniGetApCommandTimeoutMiddle{"SP Connect time",
                                                        "AP Command Timeout_middle", 5000};
inline constexpr IniNumber IniGetApCommandTimeoutLong{"SP Connect time", "AP Command Timeout_long",
                                                      10000};
inline constexpr IniNumber IniGetMdCommandTimeoutShort{"MD Connect time",
                                                       "MD Command Timeout_short", 3000};
inline constexpr IniNumber IniGetMdCommandTimeoutMiddle{"MD Connect time",
                                                        "MD Command Timeout_middle", 5000};
inline constexpr IniNumber IniGetMdCommandTimeoutLong{"MD Connect time", "MD Command Timeout_long",
                                                      10000};
inline constexpr IniNumber IniGetExternalModemDownloadCheckTimeout{
    "SP Connect time", "External MODEM Downlod Check Timeout", 120000};
inline constexpr IniNumber IniGetVerifyEncryptedPasswordTimeout{
    "SP Connect time", "Veirfy Encrypted Password Timeout", 120000};
inline constexpr IniNumber IniGetSpUsbComPortEnumerationTimeout{
    "SP Connect time", "SP USB COM port enumeration timeout", 120000};

void IniSetComportGenerateTimeout(std::string_view file_name, std::string_view reference_path,
                                  std::string_view value);

// The log file of the C2K link, in the folder that the process's settings name.
std::string IniGetVelkLogPath();
