#include "CommonUtility/trace.h"

#include <pthread.h>

#include <cstdarg>
#include <cstdio>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <utility>
#include <vector>

#include "CommonUtility/log_file.h"
#include "CommonUtility/trace_configuration.h"
#include "CommonUtility/trace_listeners.h"
#include "System/system.h"
#include "System/text.h"

namespace TLogger {
namespace {

// What a line needs to know. Never changed but replaced: a line under way keeps what it began with,
// the open file included.
struct State {
  Configuration configuration;
  std::shared_ptr<LogFile> file;
  bool enabled = true;
  bool to_output = false;  // while there is no file

  bool Admits(int level) const { return enabled && level >= configuration.threshold(); }
  bool HasPlace() const { return file != nullptr || to_output; }
};

class Logger final : public ILogger {
 public:
  Logger(std::string name, bool auto_flush) : name_(std::move(name)), auto_flush_(auto_flush) {}

  bool SetEnabled(bool on) override;
  std::unique_ptr<IConfiguration> GetConfiguration() const override;
  bool ApplyConfiguration(const IConfiguration& configuration) override;
  int AddListener(int level_mask, LogListenerCallback callback) override {
    return listeners_->Add(level_mask, std::move(callback));
  }
  bool RemoveListener(int id) override { return listeners_->Remove(id); }
  void Flush() override;
  void Close() override;
  bool Clear() override;
  bool Wants(int level) const override;
  void Log(int level, const char* file, const char* function, int line, const char* format,
           ...) override;
  void Release();  // the end of all output
  // While the process forks, nobody else has a lock: a child would wait for it for ever.
  void Hold();
  void GoOn();
  void GoOnInChild();  // without listeners, since it has no thread that would call them

 private:
  std::shared_ptr<const State> Now() const;
  template <typename Change>
  void Replace(Change change);

  const std::string name_;
  const bool auto_flush_;
  std::shared_ptr<Listeners> listeners_ = std::make_shared<Listeners>();
  std::mutex change_lock_;  // one change at a time; held while a file is opened
  mutable std::mutex state_lock_;
  std::shared_ptr<const State> state_ = std::make_shared<State>();
  std::unique_lock<std::mutex> held_file_;
};

std::shared_ptr<const State> Logger::Now() const {
  const std::lock_guard lock(state_lock_);
  return state_;
}

template <typename Change>
void Logger::Replace(Change change) {
  const std::lock_guard one_at_a_time(change_lock_);
  auto changed = std::make_shared<State>(*Now());
  change(changed.get());
  std::shared_ptr<const State> state = std::move(changed);
  const std::lock_guard lock(state_lock_);
  state_.swap(state);
}

bool Logger::SetEnabled(bool on) {
  Replace([on](State* state) { state->enabled = state->to_output = on; });
  return on;
}

std::unique_ptr<IConfiguration> Logger::GetConfiguration() const {
  return std::make_unique<Configuration>(Now()->configuration);
}

bool Logger::ApplyConfiguration(const IConfiguration& configuration) {
  const auto* given = dynamic_cast<const Configuration*>(&configuration);
  if (given == nullptr) return false;
  const std::string path = given->ActivePath();
  bool applied = true;
  Replace([&](State* state) {
    // Anew under the same name too: somebody may have moved the old file away, or deleted it.
    auto file = path.empty() ? nullptr : LogFile::Open(path);
    const bool is_same = path == state->configuration.ActivePath();
    if (file == nullptr && is_same) file = state->file;
    applied = path.empty() || (file != nullptr && file->IsOpenOn(path));
    if (!applied && !is_same) return;  // it goes on where it was
    state->configuration = *given;
    state->file = std::move(file);
  });
  return applied;
}

void Logger::Flush() {
  if (const auto file = Now()->file) file->Flush();
}

void Logger::Close() {
  Replace([](State* state) { state->file = nullptr; });
}

bool Logger::Clear() {
  const auto file = Now()->file;
  return file != nullptr && file->Clear();
}

bool Logger::Wants(int level) const {
  const auto state = Now();
  return state->Admits(level) && (state->HasPlace() || listeners_->Want(level));
}

void Logger::Log(int level, const char* file, const char* function, int line, const char* format,
                 ...) {
  const sys::KeepLastError keep;
  const auto state = Now();
  const bool listened = listeners_->Want(level);
  if (!state->Admits(level) || !(state->HasPlace() || listened)) return;

  va_list arguments;
  va_start(arguments, format);
  const std::string message = sys::FormatV(format, arguments);
  va_end(arguments);
  std::string text = state->configuration.ComposeLine(
      {level, OrEmpty(file), OrEmpty(function), line, name_, message, {}});

  if (state->file != nullptr) {
    state->file->Write(text, auto_flush_);
  } else if (state->to_output) {
    std::puts(text.c_str());  // an empty line follows each
    std::fflush(stdout);
  }
  if (listened) listeners_->Post(level, std::move(text));
}

void Logger::Release() {
  Replace([](State* state) {
    state->enabled = false;
    state->file = nullptr;
  });
  listeners_->Stop();
}

void Logger::Hold() {
  change_lock_.lock();
  if (const auto file = Now()->file) held_file_ = file->Hold();
  state_lock_.lock();
}

void Logger::GoOn() {
  state_lock_.unlock();
  held_file_ = {};
  change_lock_.unlock();
}

void Logger::GoOnInChild() {
  new std::shared_ptr(std::exchange(listeners_, std::make_shared<Listeners>()));  // never destroyed
  GoOn();
}

// Threads may still log while the process ends, so neither the registry nor a logger is ever
// destroyed.
struct LoggerRegistry {
  std::mutex lock;
  std::map<std::string, Logger*, std::less<>> loggers;
  std::vector<Logger*> released;

  void Hold() {
    lock.lock();
    for (const auto& [name, logger] : loggers) logger->Hold();
  }
  void GoOn(void (Logger::*go_on)()) {
    for (const auto& [name, logger] : loggers) (logger->*go_on)();
    lock.unlock();
  }
};

LoggerRegistry& Registry() {
  static LoggerRegistry& registry = *new LoggerRegistry;
  static const struct AtUnload {
    AtUnload() {
      pthread_atfork([] { registry.Hold(); }, [] { registry.GoOn(&Logger::GoOn); },
                     [] { registry.GoOn(&Logger::GoOnInChild); });
    }
    ~AtUnload() { ReleaseAll(); }
  } at_unload;
  return registry;
}

}  // namespace

ILogger* GetLogger(const char* name, bool create, bool auto_flush) {
  LoggerRegistry& registry = Registry();
  const std::lock_guard lock(registry.lock);
  const auto found = registry.loggers.find(name);
  if (found != registry.loggers.end()) return found->second;
  if (!create) return nullptr;
  return registry.loggers.emplace(name, new Logger(name, auto_flush)).first->second;
}

void FlushAll() {
  LoggerRegistry& registry = Registry();
  const std::lock_guard lock(registry.lock);
  for (const auto& [name, logger] : registry.loggers) logger->Flush();
}

void ReleaseAll() {
  LoggerRegistry& registry = Registry();
  std::map<std::string, Logger*, std::less<>> loggers;
  {
    const std::lock_guard lock(registry.lock);
    loggers.swap(registry.loggers);
    for (const auto& [name, logger] : loggers) registry.released.push_back(logger);
  }
  for (const auto& [name, logger] : loggers) logger->Release();
}

}  // namespace TLogger
