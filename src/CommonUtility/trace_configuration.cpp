#include "CommonUtility/trace_configuration.h"

#include <array>
#include <chrono>
#include <ctime>
#include <utility>

#include "System/fork.h"
#include "System/text.h"
#include "System/wait.h"

namespace TLogger {
namespace {

const char* LevelName(int level) {
  switch (level) {
    case kVerbose:
      return "Verbos";
    case kInfo:
      return "Info";
    case kReport:
      return "Report";
    case kWarning:
      return "Warning";
    case kError:
      return "Error";
    case kFatal:
      return "Fatal";
    default:
      return "";
  }
}

std::string FormatTime(std::time_t when, std::string format) {
  // "%f" shows in a format where the milliseconds stand, which is always the end.
  if (const std::size_t at = format.find("%f"); at != std::string::npos) format.erase(at, 2);
  const std::tm time = sys::LocalCalendar(when);
  std::array<char, 512> text;
  return {text.data(), std::strftime(text.data(), text.size(), format.c_str(), &time)};
}

void AppendDateTime(const Line& line, std::string* out) {
  // Making the text is slow, so each is kept for its second.
  // In arrays: a thread that ends the process still logs after its own objects are destroyed.
  thread_local struct {
    std::time_t second = 0;
    char format[128] = {};  // a longer one is never found again
    char text[512] = {};
  } last;
  const auto now = std::chrono::floor<std::chrono::milliseconds>(std::chrono::system_clock::now());
  const std::time_t second = std::chrono::system_clock::to_time_t(now);
  const auto milliseconds = now.time_since_epoch().count() % 1000;
  if (second != last.second || last.format != line.date_format) {
    last = {second};
    line.date_format.copy(last.format, sizeof last.format - 1);
    FormatTime(second, std::string(line.date_format)).copy(last.text, sizeof last.text - 1);
  }
  *out += last.text + std::to_string(1000 + milliseconds).substr(1);
}

void AppendFileName(const Line& line, std::string* out) {
  if (const std::size_t slash = line.file.find_last_of("\\/"); slash != std::string_view::npos)
    *out += line.file.substr(slash + 1);
}

struct Token {
  std::string_view name;
  void (*append)(const Line& line, std::string* out);
};
constexpr Token kTokens[] = {
    {"%datetime", AppendDateTime},
    {"%file", AppendFileName},
    {"%line", [](const Line& line, std::string* out) { *out += std::to_string(line.line); }},
    {"%func", [](const Line& line, std::string* out) { *out += line.function; }},
    {"%msg", [](const Line& line, std::string* out) { *out += line.message; }},
    {"%thread",
     [](const Line&, std::string* out) { *out += std::to_string(sys::CurrentThreadId()); }},
    {"%level", [](const Line& line, std::string* out) { *out += LevelName(line.level); }},
    {"%logger", [](const Line& line, std::string* out) { *out += line.logger; }},
    {"%process",
     [](const Line&, std::string* out) { *out += std::to_string(sys::CurrentProcessId()); }},
};

}  // namespace

LinePattern::LinePattern(std::string_view pattern) : text_(pattern) {
  const auto token_at = [&](std::size_t at) -> const Token* {
    for (const Token& token : kTokens)
      if (pattern.substr(at).starts_with(token.name)) return &token;
    return nullptr;
  };
  for (std::size_t at = 0; at < pattern.size();) {
    if (const Token* token = token_at(at)) {
      pieces_.push_back({token->append, {}});
      at += token->name.size();
    } else {
      if (pieces_.empty() || pieces_.back().append != nullptr) pieces_.push_back({nullptr, {}});
      pieces_.back().text += pattern[at++];
    }
  }
}

std::string LinePattern::Compose(const Line& line) const {
  std::string out;
  for (const Piece& piece : pieces_) {
    if (piece.append != nullptr)
      piece.append(line, &out);
    else
      out += piece.text;
  }
  return out;
}

void Configuration::SetPattern(const char* pattern) { pattern_ = LinePattern(OrEmpty(pattern)); }

void Configuration::SetLevelPattern(int level, const char* pattern) {
  level_patterns_.insert_or_assign(level, LinePattern(OrEmpty(pattern)));
}

void Configuration::SetDateTimeFormat(const char* format) { date_format_ = OrEmpty(format); }

void Configuration::SetFilePath(const char* path) {
  path_ = OrEmpty(path);
  path_is_wide_ = false;
}

void Configuration::SetFilePathW(const wchar_t* path) {
  wide_path_ = OrEmpty(path);
  path_is_wide_ = true;
}

const void* Configuration::Get(int what) const {
  switch (what) {
    case 1:
      return pattern_.text().c_str();
    case 2:
      return date_format_.c_str();
    case 3:
      return path_is_wide_ ? static_cast<const void*>(wide_path_.c_str()) : path_.c_str();
    case 4:
      return LevelName(threshold_);
    default:
      return nullptr;
  }
}

std::string Configuration::ActivePath() const {
  return path_is_wide_ ? sys::Narrow(wide_path_) : path_;
}

std::string Configuration::ComposeLine(Line line) const {
  line.date_format = date_format_;
  const auto own = level_patterns_.find(line.level);
  return (own != level_patterns_.end() ? own->second : pattern_).Compose(line) + '\n';
}

}  // namespace TLogger
