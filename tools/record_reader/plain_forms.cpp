#include <algorithm>
#include <sstream>
#include <stdexcept>

#include "headers.h"

namespace record_reader {
namespace {

std::vector<std::string> Types(const Function& function) {
  std::vector<std::string> types;
  for (const auto& parameter : function.parameters) types.push_back(parameter.type);
  return types;
}

std::string Declare(const std::string& type, const std::string& name) {
  const std::size_t pointer = type.find("(*)");  // to a function or an array
  if (pointer == std::string::npos) return type + " " + name;
  return std::string(type).insert(pointer + 2, name);
}

const Function* FindTwin(const Headers& headers, const Function& plain) {
  std::vector<std::string> types = Types(plain);
  types.insert(types.begin(), "int");
  const auto twin = std::ranges::find_if(headers.functions, [&](const Function& function) {
    return function.name == plain.name + "_r" && function.result == plain.result &&
           Types(function) == types;
  });
  return twin == headers.functions.end() ? nullptr : &*twin;
}

}  // namespace

std::string PlainForms(const Headers& headers, const std::vector<std::string>& includes) {
  std::ostringstream out;
  out << "// Written by record_reader: what works with the default handle.\n"
         "#include \"VelkHandle/handle_table.h\"\n";
  for (const std::string& include : includes) out << "#include \"" << include << "\"\n";
  for (const Function& plain : headers.functions) {
    const Function* const twin = FindTwin(headers, plain);
    if (twin == nullptr && plain.on_handle) {
      throw std::runtime_error("error: " + plain.name + " has no twin that takes a handle");
    }
    if (twin == nullptr || plain.is_hand_written) continue;
    std::string parameters;
    std::string arguments = plain.on_handle.value_or("g_DefaultHandle");
    for (const auto& [name, type] : plain.parameters) {
      parameters += (parameters.empty() ? "" : ", ") + Declare(type, name);
      arguments += ", " + name;
    }
    out << "\n"
        << plain.result << " " << plain.name << "(" << parameters << ") { return " << twin->name
        << "(" << arguments << "); }\n";
  }
  return out.str();
}

}  // namespace record_reader
