#include "CommonUtility/status_texts.h"

#include "System/text.h"

std::string SectionText(const std::string& section) { return "Section:[" + section + "]"; }

std::string SectionKeywordText(const std::string& section, const std::string& keyword) {
  return SectionText(section) + ", Keyword:" + keyword;
}

std::string InvalidEnumText(const std::string& text) { return "Invalid ENUM:" + text; }

std::string IndexOutOfRangeText(const std::string& text) { return "Index out of range:" + text; }

std::string NullPointerText(const std::string& text) { return "NULL pointer:" + text; }

std::string BufferTooSmallText(const std::string& text) { return "Buffer too small:" + text; }

std::string CommandResultText(const std::string& command, std::int32_t code) {
  return "Command:" + command + ", ReturnCode:" + std::to_string(code);
}

std::string CommandErrorText(const std::string& command, std::int32_t code,
                             const std::string& error) {
  return CommandResultText(command, code) + ", Error String: " + error;
}

std::string TestPointText(std::uint32_t testcase, std::uint16_t band, const std::string& test_path,
                          const std::string& sync_path, std::uint8_t carkit1, std::uint8_t carkit2,
                          std::uint8_t carkit3) {
  const auto carkit = [](std::uint8_t number) {
    return number == 255 ? "-" : std::to_string(number);
  };
  std::string text;
  if (testcase != 0) text += "Testcase:" + std::to_string(testcase) + ", ";
  if (band != 0) text += "Band:" + std::to_string(band) + ", ";
  if (!test_path.empty()) text += "TestPath:" + test_path + ", ";
  if (!sync_path.empty()) text += "SyncPath:" + sync_path + ", ";
  return text + "Carkit:" + carkit(carkit1) + '/' + carkit(carkit2) + '/' + carkit(carkit3);
}

std::string AwvSettingText(std::uint16_t testcase, std::uint16_t band, std::uint16_t head,
                           std::uint16_t bank, std::uint16_t v, std::uint16_t h) {
  return sys::Format(
      "Testcase:%u, Band:%u, TestPath:Head:(%u) Bank:(%u), AWVSetting:V:(%u) H:(%u), ", testcase,
      band, head, bank, v, h);
}

std::string CarkitNotFoundText(const std::string& test_path) {
  return "Carkit not found, TestPath:" + test_path;
}

std::string WaveformMissingText(const std::string& folder, const std::string& waveform) {
  return waveform.empty() ? "Check log to see what waveform is missing under " + folder
                          : "Check if waveform " + folder + waveform + " is existed.";
}

std::string CableLossRangeText(double frequency, char carkit) {
  return sys::Format("Check XML if %gMHz is out of range for carkit%c in cable loss table.",
                     frequency, carkit);
}

std::string PortNotDefinedText(std::uint16_t band, std::int16_t carkit, bool receive) {
  return sys::Format("%s port is not defined in the config for band%u and carkit%d",
                     receive ? "RX" : "TX", band, carkit);
}
