#include "CommonUtility/msg_log_entry.h"

#include <algorithm>

void MsgLogEntry::AddField(std::string_view name, std::string_view text) {
  fields_.push_back({std::string(name), std::string(text), nullptr});
}

MsgLogEntry& MsgLogEntry::AddStructField(std::string_view name) {
  fields_.push_back({std::string(name), {}, std::make_unique<MsgLogEntry>(name)});
  return *fields_.back().nested;
}

MsgLogEntry& MsgLogEntry::FindOrAddStruct(std::string_view name) {
  // From the end: the members of a structure mostly come one after another.
  const auto found = std::find_if(fields_.rbegin(), fields_.rend(), [&](const Field& field) {
    return field.nested != nullptr && field.name == name;
  });
  return found != fields_.rend() ? *found->nested : AddStructField(name);
}

MsgLogEntry& MsgLogEntry::FindOrAddParent(std::string_view path, std::string_view* name) {
  path.remove_prefix(std::min(path.find_first_not_of(' '), path.size()));
  path = path.substr(0, path.find_last_not_of(' ') + 1);
  if (path.ends_with('.')) path.remove_suffix(1);

  MsgLogEntry* parent = this;
  for (std::size_t dot; (dot = path.find('.')) != std::string_view::npos;) {
    parent = &parent->FindOrAddStruct(path.substr(0, dot));
    path.remove_prefix(dot + 1);
  }
  // The elements of an array stand below its name.
  const std::size_t bracket = path.ends_with(']') ? path.rfind('[') : std::string_view::npos;
  if (bracket != std::string_view::npos) {
    parent = &parent->FindOrAddStruct(path.substr(0, bracket));
    path.remove_prefix(bracket);
  }
  *name = path;
  return *parent;
}

std::string MsgLogEntry::ToString(int style) const {
  std::string out;
  if (style == 0) ToStringCompact("  ", &out);
  if (style == 1) ToStringVerbose("  ", &out);
  return out;
}

void MsgLogEntry::ToStringVerbose(const std::string& indent, std::string* out) const {
  constexpr int kFieldsPerLine = 15;
  *out += indent + name_ + ":{";
  int on_line = 0;
  for (const Field& field : fields_) {
    const bool last = &field == &fields_.back();
    if (field.nested != nullptr) {
      *out += '\n';
      field.nested->ToStringVerbose(indent + "  ", out);
      if (!last) *out += ',';
      on_line = 0;
      continue;
    }
    if (on_line++ % kFieldsPerLine == 0) *out += '\n' + indent + "  ";
    *out += field.name + ':' + field.text;
    if (!last) *out += ", ";
  }
  *out += '\n' + indent + '}';
}

void MsgLogEntry::ToStringCompact(const std::string& indent, std::string* out) const {
  *out += indent + name_ + '\n' + indent + "{\n";
  for (const Field& field : fields_) {
    if (field.nested != nullptr)
      field.nested->ToStringCompact(indent + "  ", out);
    else
      *out += indent + "  " + field.name + " = " + field.text;
    *out += '\n';
  }
  *out += indent + '}';
}
