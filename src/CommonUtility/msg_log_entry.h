// A structure as the message log shows it: its fields with their values, nested like the structure.
#pragma once

#include <concepts>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

class MsgLogEntry {
 public:
  explicit MsgLogEntry(std::string_view name) : name_(name) {}
  const std::string& name() const { return name_; }

  void AddField(std::string_view name, std::string_view text);
  void AddField(std::string_view name, const char* text) {  // null is shown as nothing
    AddField(name, std::string_view(text != nullptr ? text : ""));
  }
  // Numbers are shown in decimal, and so are characters.
  template <std::integral Number>
  void AddField(std::string_view name, Number value) {
    AddField(name, std::string_view(std::to_string(value)));
  }
  // The new entry belongs to this one and stays where it is.
  MsgLogEntry& AddStructField(std::string_view name);

  // Adds a field by its path in the structure, such as "header.items[2]", below the entries of the
  // path's other parts.
  template <typename Value>
  void AddMember(std::string_view path, const Value& value) {
    std::string_view name;
    FindOrAddParent(path, &name).AddField(name, value);
  }

  // Style 1 writes up to 15 fields a line, style 0 one; for any other the text is empty.
  std::string ToString(int style) const;

 private:
  struct Field {
    std::string name;
    std::string text;
    std::unique_ptr<MsgLogEntry> nested;
  };

  // Cuts the path's last part off: the field's name.
  MsgLogEntry& FindOrAddParent(std::string_view path, std::string_view* name);
  MsgLogEntry& FindOrAddStruct(std::string_view name);
  void ToStringVerbose(const std::string& indent, std::string* out) const;
  void ToStringCompact(const std::string& indent, std::string* out) const;

  std::string name_;
  std::vector<Field> fields_;
};
