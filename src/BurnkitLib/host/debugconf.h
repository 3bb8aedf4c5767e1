// Switches for engineers, from the text file "libdebug.conf" beside the library.
//
// A line is "key = value", one word each, with a blank before the "="; the first line of a key
// counts, and a line of more than 255 characters ends the file. Without the file every question
// gets its default.
#pragma once

#include <cstdint>
#include <map>
#include <string>

namespace burnkit {

class debugconf {
 public:
  // Loaded on the first question; any thread may ask.
  static const debugconf& instance();

  int get_int(const std::string& key, int default_value) const;
  bool get_bool(const std::string& key, bool default_value) const;  // a number above 0 is true
  std::uint32_t get_hex(const std::string& key, std::uint32_t default_value) const;  // "0x..."
  std::string get_string(const std::string& key, const std::string& default_value) const;

  void load(const std::string& path);  // adds the keys that are not there yet
  void dump() const;                   // into the log

 private:
  std::map<std::string, std::string> m_values;
};

}  // namespace burnkit
