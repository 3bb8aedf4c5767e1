// What the library knows and doesn't export. The details of a status: what exactly is missing or
// wrong.
#pragma once

#include <cstdint>
#include <string>

std::string SectionText(const std::string& section);
std::string SectionKeywordText(const std::string& section, const std::string& keyword);
std::string InvalidEnumText(const std::string& text);
std::string IndexOutOfRangeText(const std::string& text);
std::string NullPointerText(const std::string& text);
std::string BufferTooSmallText(const std::string& text);
std::string CommandResultText(const std::string& command, std::int32_t code);
std::string CommandErrorText(const std::string& command, std::int32_t code,
                             const std::string& error);

// Zeros and empty paths are left out; carkit 255 is none.
std::string TestPointText(std::uint32_t testcase, std::uint16_t band, const std::string& test_path,
                          const std::string& sync_path, std::uint8_t carkit1, std::uint8_t carkit2,
                          std::uint8_t carkit3);
std::string AwvSettingText(std::uint16_t testcase, std::uint16_t band, std::uint16_t head,
                           std::uint16_t bank, std::uint16_t v, std::uint16_t h);
std::string CarkitNotFoundText(const std::string& test_path);
std::string WaveformMissingText(const std::string& folder, const std::string& waveform);
std::string CableLossRangeText(double frequency, char carkit);
std::string PortNotDefinedText(std::uint16_t band, std::int16_t carkit, bool receive);
