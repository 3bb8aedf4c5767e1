#include "BurnkitLib/host/debugconf.h"

#include <cstdio>
#include <cstdlib>
#include <sstream>

#include "BurnkitLib/host/trace.h"
#include "CommonUtility/ini_lines.h"
#include "System/file.h"

namespace burnkit {

const debugconf& debugconf::instance() {
  static const debugconf& configuration = []() -> const debugconf& {
    auto* loaded = new debugconf;
    loaded->load(sys::ModuleFolder() + "libdebug.conf");
    loaded->dump();
    return *loaded;
  }();
  return configuration;
}

void debugconf::load(const std::string& path) {
  const auto text = sys::ReadWholeFile(path);
  if (!text) {
    VelkTrace(TraceKind::kWarning).Print("debugconf::load(%s): file doesn't exist", path.c_str());
    return;
  }
  VelkTrace().Print("debugconf::load(%s).", path.c_str());
  std::istringstream file(InUtf8(*text));
  char line[256];
  // A last line without its line break may be one that is still being written.
  while (file.getline(line, sizeof line) && !file.eof()) {
    if (line[0] == '#') {
      VelkTrace().Print("debugconf::load(): %s ==> ignored", line);
      continue;
    }
    std::istringstream words(line);
    std::string key, value;
    char equals = 0;
    if (words >> key >> equals >> value && equals == '=') {
      VelkTrace().Print("debugconf::load(): %s ==> %s, %s", line, key.c_str(), value.c_str());
      m_values.emplace(key, value);
    } else {
      VelkTrace(TraceKind::kError).Print("debugconf::load(): scan %s fail", line);
    }
  }
}

void debugconf::dump() const {
  for (const auto& [key, value] : m_values) {
    VelkTrace().Print("debugconf::dump(): %s => %s", key.c_str(), value.c_str());
  }
}

std::string debugconf::get_string(const std::string& key, const std::string& default_value) const {
  const auto found = m_values.find(key);
  return found == m_values.end() ? default_value : found->second;
}

int debugconf::get_int(const std::string& key, int default_value) const {
  const auto found = m_values.find(key);
  return found == m_values.end() ? default_value : std::atoi(found->second.c_str());
}

bool debugconf::get_bool(const std::string& key, bool default_value) const {
  return get_int(key, default_value) > 0;
}

uint32_t debugconf::get_hex(const std::string& key, uint32_t default_value) const {
  unsigned value = 0;
  return std::sscanf(get_string(key, "").c_str(), "0x%x", &value) == 1 ? value : default_value;
}

}  // namespace burnkit
