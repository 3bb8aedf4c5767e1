#include "CommonUtility/TraceConfiguration.h"

#include <array>
#include <ctime>

#include "System/system.h"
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

// The local time in the given format, then its milliseconds. A format may show with "%f" where they
// stand, which is always the end.
void AppendDateTime(const Line& line, std::string* out) {
  std::string format(line.date_format);
  if (const std::size_t at = format.find("%f"); at != std::string::npos) format.erase(at, 2);

  const sys::SystemTime now = sys::LocalTime();
  std::tm time{};
  time.tm_year = now.year - 1900;
  time.tm_mon = now.month - 1;
  time.tm_mday = now.day;
  time.tm_hour = now.hour;
  time.tm_min = now.minute;
  time.tm_sec = now.second;
  time.tm_isdst = -1;
  std::mktime(&time);  // completes the day of the year and the time zone

  std::array<char, 512> text;
  out->append(text.data(), std::strftime(text.data(), text.size(), format.c_str(), &time));
  *out += sys::Format("%03d", now.milliseconds);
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
