// How a logger writes its lines: patterns, date format, threshold and file path. A value: a logger
// never changes the one that it uses but replaces it.
#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "CommonUtility/trace.h"

namespace TLogger {

// Callers may pass null for any text that they don't have.
template <typename Character>
const Character* OrEmpty(const Character* text) {
  static constexpr Character kEmpty[1] = {};
  return text != nullptr ? text : kEmpty;
}

struct Line {
  int level;
  std::string_view file;
  std::string_view function;
  int line;
  std::string_view logger;
  std::string_view message;
  std::string_view date_format;
};

// A pattern cut into its tokens and the texts between them: writing a line searches nothing, and a
// token's name inside a message stays text.
class LinePattern {
 public:
  explicit LinePattern(std::string_view pattern);
  const std::string& text() const { return text_; }
  std::string Compose(const Line& line) const;

 private:
  struct Piece {
    void (*append)(const Line& line, std::string* out);  // null for a text
    std::string text;
  };

  std::string text_;
  std::vector<Piece> pieces_;
};

class Configuration final : public IConfiguration {
 public:
  void SetPattern(const char* pattern) override;
  void SetLevelPattern(int level, const char* pattern) override;
  void SetDateTimeFormat(const char* format) override;
  void SetFilePath(const char* path) override;
  void SetFilePathW(const wchar_t* path) override;
  void SetLevel(int threshold) override { threshold_ = threshold; }
  const char* GetFilePath() const override { return path_.c_str(); }
  const wchar_t* GetFilePathW() const override { return wide_path_.c_str(); }
  const void* Get(int what) const override;

  int threshold() const { return threshold_; }
  std::string ActivePath() const;            // the path that was set last, as narrow text
  std::string ComposeLine(Line line) const;  // with its line feed

 private:
  LinePattern pattern_{"%datetime %level %msg"};
  std::map<int, LinePattern> level_patterns_;
  std::string date_format_ = "%Y-%m-%d %H:%M:%S";
  int threshold_ = kInfo;
  std::string path_;
  std::wstring wide_path_;
  bool path_is_wide_ = false;
};

}  // namespace TLogger
