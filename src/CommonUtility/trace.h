// The trace: named loggers that write lines to a file and hand them to listeners.
//
// Loggers live until the library is unloaded. Every function may be called from any thread.
// A line is written to the file by the caller's thread; listeners get it on the logger's own
// thread, with no lock held.
#pragma once

#include <functional>
#include <memory>

namespace TLogger {

// One bit each; a caller passes one level per line.
enum Level : int {
  kVerbose = 1,
  kInfo = 2,
  kMessageLog = 4,
  kReport = 16,
  kWarning = 32,
  kError = 64,
  kFatal = 128,
};

using LogListenerCallback = std::function<void(int level, const char* line)>;

class IConfiguration {
 public:
  virtual ~IConfiguration() = default;
  // Tokens: %datetime %file %line %func %msg %thread %level %logger %process
  virtual void SetPattern(const char* pattern) = 0;
  virtual void SetLevelPattern(int level, const char* pattern) = 0;
  virtual void SetDateTimeFormat(const char* format) = 0;
  virtual void SetFilePath(const char* path) = 0;
  virtual void SetFilePathW(const wchar_t* path) = 0;
  virtual void SetLevel(int threshold) = 0;
  virtual const char* GetFilePath() const = 0;
  virtual const wchar_t* GetFilePathW() const = 0;
  // 1 pattern, 2 date format, 3 active path (wide when it was set wide), 4 name of the threshold.
  virtual const void* Get(int what) const = 0;
};

class ILogger {
 public:
  virtual ~ILogger() = default;
  // Until this is called with true, a logger without a file writes nowhere: the host program's
  // standard output isn't ours.
  virtual bool SetEnabled(bool on) = 0;
  // A copy, to be changed and applied.
  virtual std::unique_ptr<IConfiguration> GetConfiguration() const = 0;
  // False when the log file can't be opened: the logger goes on as before.
  virtual bool ApplyConfiguration(const IConfiguration& configuration) = 0;
  virtual int AddListener(int level_mask, LogListenerCallback callback) = 0;  // -1 for none
  // Waits for a call under way, for 3 seconds at most; the callback isn't called again.
  virtual bool RemoveListener(int id) = 0;
  virtual void Flush() = 0;
  virtual void Close() = 0;
  virtual bool Clear() = 0;  // empties the log file; later lines go on into it
  // Whether anybody takes lines of this level: ask before building a costly text.
  virtual bool Wants(int level) const = 0;
  // Keeps the thread's last error.
  [[gnu::format(printf, 6, 7)]] virtual void Log(int level, const char* file, const char* function,
                                                 int line, const char* format, ...) = 0;
};

ILogger* GetLogger(const char* name, bool create, bool auto_flush);
void FlushAll();
// Ends all output and forgets the names; runs when the library is unloaded.
void ReleaseAll();

}  // namespace TLogger
