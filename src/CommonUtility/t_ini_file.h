// Typed access to one INI file. The file is read when the object is made, or later once it exists;
// what is written reaches it by Save. One thread at a time may use an object.
//
// Operations that can fail return 0 or a code that ErrorText explains.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "CommonUtility/ini_document.h"
#include "System/text.h"

class TIniFile {
 public:
  explicit TIniFile(std::string_view path = {}) : file_name_(path) { EnsureLoaded(); }

  unsigned EnsureLoaded();
  static const char* ErrorText(unsigned code);
  const std::string& GetFileName() const { return file_name_; }
  IniDocument& GetDocument() { return document_; }

  // A missing file, section or key gives the default. A number ends where its digits do: "12abc" is
  // 12 and "abc" 0. Of the booleans only 1 is true.
  std::string ReadString(std::string_view section, std::string_view key,
                         std::string_view default_value);
  std::wstring ReadStringW(std::string_view section, std::string_view key,
                           std::wstring_view default_value) {
    return sys::Widen(ReadString(section, key, sys::Narrow(default_value)));
  }
  int ReadInt(std::string_view section, std::string_view key, int default_value);
  bool ReadBool(std::string_view section, std::string_view key, bool default_value);
  double ReadDouble(std::string_view section, std::string_view key, double default_value);

  // Writing creates the file when it is missing.
  unsigned WriteString(std::string_view section, std::string_view key, std::string_view value);
  unsigned WriteStringW(std::string_view section, std::string_view key, std::wstring_view value) {
    return WriteString(section, key, sys::Narrow(value));
  }
  unsigned WriteInt(std::string_view section, std::string_view key, int value);
  unsigned WriteDouble(std::string_view section, std::string_view key, double value,
                       int precision = 6);
  bool DeleteKey(std::string_view section, std::string_view key) {
    return document_.Remove(section, key);
  }
  bool DeleteSection(std::string_view section) { return document_.Remove(section); }

  unsigned Save() { return SaveAs(file_name_, {}); }
  unsigned SaveAs(std::string_view path, IniDocument::SaveOptions options);
  // Marks the file as UTF-8, for editors that would take it for something else.
  unsigned SaveAsNarrow(std::string_view path) { return SaveAs(path, {.with_signature = true}); }
  // Another file's values replace ours, and its sections count as recorded for SaveAs.
  unsigned MergeFile(std::string_view path);

  bool HasSection(std::string_view section);
  bool HasKey(std::string_view section, std::string_view key);
  std::vector<std::string> GetSections() const { return document_.ListSections(); }
  std::vector<std::string> GetKeys(std::string_view section) const {
    return document_.ListKeys(section);
  }

  bool SectionHasDuplicates(std::string_view section);
  bool IsFreeOfDuplicates() const { return DuplicateReport().empty(); }
  // The repeated keys, of all sections or of one; empty when there are none.
  std::string DuplicateReport() const;
  std::string DuplicateReport(std::string_view section) const;

 private:
  // For a section alone, `key` is empty.
  bool LoadToRead(std::string_view section, std::string_view key);
  std::optional<std::string> Lookup(std::string_view section, std::string_view key);

  const std::string file_name_;
  IniDocument document_;
  bool loaded_ = false;
};
