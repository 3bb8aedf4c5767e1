// The sections, keys and values of one INI file, in the dialect that the system reads and writes.
//
// Names are found whatever the case of their letters. Values have no quotes, escapes or
// continuation lines; ";" and "#" begin a comment only at the start of a line. The key "${BASE}"
// names the section to look in for what its own section lacks; "${key}" and "${section:key}" inside
// a value stand for other values.
//
// Texts are the file's own bytes, so what isn't UTF-8 survives a save; comments don't. A file in
// UTF-16 is saved as UTF-8. One thread at a time may use a document.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

enum IniResult : int {
  IniOk = 0,
  IniUpdated = 1,
  IniInserted = 2,
  IniFail = -1,
  IniNoMemory = -2,
  IniFileError = -3,
};

class IniDocument {
 public:
  enum class Load {
    kKeepFirst,  // a repeated key keeps its value and counts as a duplicate
    kMerge,      // a repeated key takes the new value, and the sections are recorded
  };
  // Both add to what is there. Keys above the first header belong to the section without a name.
  IniResult LoadFromPath(std::string_view path, Load load);
  void LoadFromText(std::string_view text, Load load);

  std::optional<std::string> LookupValue(std::string_view section, std::string_view key) const;
  bool SectionExists(std::string_view section) const;
  bool KeyExists(std::string_view section, std::string_view key) const;  // in the section itself
  std::vector<std::string> ListSections() const;                         // by name, as are the keys
  std::vector<std::string> ListKeys(std::string_view section) const;
  // The keys that a load met again, as they were written there.
  std::vector<std::string> ListDuplicates(std::string_view section) const;

  // Records the section too. IniFail for texts that wouldn't read back.
  IniResult SetText(std::string_view section, std::string_view key, std::string_view value);
  bool Remove(std::string_view section);
  bool Remove(std::string_view section, std::string_view key);

  struct SaveOptions {
    bool recorded_only = false;   // only the sections that a merge or SetText touched
    bool with_signature = false;  // begin with the bytes that mark UTF-8
  };
  std::string ToText(SaveOptions options) const;
  // A failed save leaves the old file as it was.
  IniResult SaveToPath(std::string_view path, SaveOptions options) const;

 private:
  struct Key {
    std::string name;
    int order = 0;
    std::string value;
    std::string duplicate;  // the name as a load met it again
  };
  struct Section {
    std::string name;
    int order = 0;
    std::map<std::string, Key> keys;  // by folded name, like the sections
    bool recorded = false;
  };

  template <typename Item>
  Item& FindOrAdd(std::string_view name, std::map<std::string, Item>* items);
  struct Search;
  std::optional<std::string> Lookup(std::string_view section, std::string_view key,
                                    Search* search) const;
  std::string ExpandReferences(const Section& section, const Key& key, Search* search) const;

  std::map<std::string, Section> sections_;
  int last_order_ = 0;
};
