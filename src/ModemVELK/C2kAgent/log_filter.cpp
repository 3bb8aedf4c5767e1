// A log filter is a logging tool's record of the messages with which it set the modem up.
#include <sstream>

#include "CommonUtility/Portable/text.h"
#include "CommonUtility/ini_lines.h"
#include "ModemVELK/C2kAgent/agent_call.h"

using namespace c2k;

namespace {

// 0 when the text begins with no number.
std::uint32_t NumberOf(const std::string& text, int base) {
  std::uint32_t number = 0;
  return PortableStrToULong(&number, text.c_str(), nullptr, base) ? number : 0;
}

// The id and the data of a line like "Raw Tx: Len=3, 0x64 0x00 0x01"; nothing of any other.
std::string MessageOf(const std::string& line) {
  constexpr std::string_view kMark = "Raw Tx: Len=";
  const std::size_t mark = line.find(kMark);
  if (mark == line.npos) return {};
  const std::size_t begin = mark + kMark.size();
  const std::size_t end = line.find(',', begin);
  if (end == line.npos) return {};
  const std::string number = line.substr(begin, end - begin);
  const std::size_t length = NumberOf(number, number.find("0x") != number.npos ? 16 : 10);
  if (length > kLongestFrame) return {};

  std::string message;
  std::istringstream tokens(line.substr(line.find(',') + 1));
  for (std::string token; message.size() < length && tokens >> token;) {
    message += static_cast<char>(NumberOf(token, 16));
  }
  return message;
}

VELK_RESULT LoadLogFilter(AgentCall& call, const std::string& path) {
  const std::optional<std::string> text = sys::ReadWholeFile(path);
  if (!text) return VELK_FAILED;
  VELK_RESULT first_failure = VELK_SUCCESS;
  std::istringstream lines(InUtf8(*text));
  for (std::string line; std::getline(lines, line);) {
    const std::string message = MessageOf(line);
    std::uint16_t id;
    if (message.copy(Room(&id).data(), sizeof id) < sizeof id) continue;
    const VELK_RESULT result = call.SendRequest(id, message.substr(sizeof id));
    if (first_failure == VELK_SUCCESS) first_failure = result;
  }
  return first_failure;
}

}  // namespace

VELK_RESULT VELK_C2K_LoadLogFilter_r(int handle, const char* path) {
  AgentCall call(handle, "VELK_C2K_LoadLogFilter_rW");
  if (call.Need(path != nullptr, "PathName==NULL").failed()) return call;
  return call.Tell("PathName=%s", path).Then([&] { return LoadLogFilter(call, path); });
}

VELK_RESULT VELK_C2K_LoadLogFilter_rW(int handle, const wchar_t* PathName) {
  return VELK_C2K_LoadLogFilter_r(handle,
                                  PathName != nullptr ? sys::Narrow(PathName).c_str() : nullptr);
}
