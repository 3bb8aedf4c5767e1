// Where the database of a modem and its key come from when not from a file: a tool may keep both
// elsewhere. For the whole process.
#pragma once

#include <mutex>
#include <optional>
#include <string>
#include <utility>

class NvramCallbacks {
 public:
  // The tool says how much there is, then fills a buffer of that size. Both return 0 on success.
  struct Source {
    int (*get_length)(unsigned* length, void* argument) = nullptr;
    void* get_length_argument = nullptr;
    int (*get)(char* buffer, unsigned length, void* argument) = nullptr;
    void* get_argument = nullptr;
    bool is_set() const { return get_length != nullptr && get != nullptr; }
  };
  enum class Step { kNone, kLength, kBuffer, kContent };
  struct Outcome {
    Step failed = Step::kNone;  // kBuffer: there is no content, or no room for it
    int status = 0;             // of the last callback
    unsigned length = 0;
  };

  static NvramCallbacks& Instance();

  // Gives those that were set before.
  std::pair<Source, Source> Set(const Source& database, const Source& key);
  // Nothing when the tool has no such source. Its callbacks run one at a time, on this thread.
  std::optional<Outcome> ReadDatabase(std::string* content) { return Read(database_, content); }
  std::optional<Outcome> ReadKey(std::string* content) { return Read(key_, content); }

 private:
  std::optional<Outcome> Read(const Source& source, std::string* content);

  std::recursive_mutex lock_;  // a callback may load another database
  Source database_;
  Source key_;
};
