// What the library knows and doesn't export. The settings that stand here change nothing; those that
// it reads are in library_settings.h.
#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "CommonUtility/library_settings.h"

// Bytes as "01 AB", and back: nothing when the text is anything but pairs of digits with one space
// after each.
std::string HexByteText(std::span<const std::uint8_t> bytes);
std::optional<std::vector<std::uint8_t>> HexTextBytes(std::string_view text);

// The process's choices, made before its other threads start.
void SetIniSettingsFileName(std::string_view name);
void SetIniReferencePath(std::string_view path);
void SetIniSpareText(std::string_view text);  // for the process's own use
const std::string& GetIniSpareText();
using ProcessCallback = std::int32_t (*)(std::int32_t value);
void SetProcessCallback(ProcessCallback callback);
std::int32_t CallProcessCallback(std::int32_t value);  // -1 without a callback

// These read any key, as IniReadInt does.
inline constexpr auto IniReadIntOrFail = IniReadInt;  // reading with a default can't fail
bool IniReadBool(std::string_view file_name, std::string_view reference_path,
                 std::string_view section, std::string_view key, bool default_value);
std::wstring IniReadStringW(std::string_view file_name, std::string_view reference_path,
                            std::string_view section, std::string_view key,
                            std::wstring_view default_value);

// These write one and create the file when it is missing. They throw std::runtime_error when that
// fails.
void IniWriteTextOrFail(std::string_view file_name, std::string_view reference_path,
                        std::string_view section, std::string_view key, std::string_view value);
void IniWriteIntOrFail(std::string_view file_name, std::string_view reference_path,
                       std::string_view section, std::string_view key, int value);

inline constexpr IniNumber IniGetSoftwareFlowControlMode{"Main menu", "Software Flow Control Mode",
                                                         1};
inline constexpr IniSwitch IniGetByPassC2kConnection{"ByPass Software configuration",
                                                     "ByPass C2K connection", false};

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
