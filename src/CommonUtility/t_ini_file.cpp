#include "CommonUtility/t_ini_file.h"

#include "CommonUtility/Portable/text.h"
#include "System/file.h"
#include "System/system.h"
#include "System/text.h"

namespace {

unsigned ErrorCode(IniResult result) { return result < 0 ? -result : 0; }

std::string Place(std::string_view section, std::string_view key) {
  return std::string(section).append(key.empty() ? "" : "::").append(key);
}

}  // namespace

const char* TIniFile::ErrorText(unsigned code) {
  switch (code) {
    case 0:
      return "OK";
    case 1:
      return "Generic failure";
    case 2:
      return "Out of memory error";
    case 3:
      return "File error";
    default:
      return "Unexpected error code";
  }
}

unsigned TIniFile::EnsureLoaded() {
  if (loaded_) return 0;
  const IniResult result = document_.LoadFromPath(file_name_, IniDocument::Load::kKeepFirst);
  loaded_ = result == IniOk;
  return ErrorCode(result);
}

bool TIniFile::LoadToRead(std::string_view section, std::string_view key) {
  if (EnsureLoaded() == 0) return true;
  sys::DebugOutput("Read " + Place(section, key) + " from " + file_name_ +
                   " failed (load file failed)");
  return false;
}

std::optional<std::string> TIniFile::Lookup(std::string_view section, std::string_view key) {
  if (!LoadToRead(section, key)) return std::nullopt;
  return document_.LookupValue(section, key);
}

std::string TIniFile::ReadString(std::string_view section, std::string_view key,
                                 std::string_view default_value) {
  return Lookup(section, key).value_or(std::string(default_value));
}

int TIniFile::ReadInt(std::string_view section, std::string_view key, int default_value) {
  std::int32_t number = default_value;
  if (const auto text = Lookup(section, key))
    PortableStrToLong(&number, text->c_str(), nullptr, 10);
  return number;
}

bool TIniFile::ReadBool(std::string_view section, std::string_view key, bool default_value) {
  return ReadInt(section, key, default_value) == 1;
}

double TIniFile::ReadDouble(std::string_view section, std::string_view key, double default_value) {
  const auto text = Lookup(section, key);
  return text ? sys::ParseDouble(text->c_str(), nullptr) : default_value;
}

unsigned TIniFile::WriteString(std::string_view section, std::string_view key,
                               std::string_view value) {
  const auto report = [&](const char* reason) {
    sys::DebugOutput("Write " + Place(section, key) + " to " + file_name_ + " failed (" + reason +
                     " file failed)");
  };
  // A file that exists but can't be read is left alone.
  if (EnsureLoaded() != 0 && !sys::FileExists(file_name_)) {
    if (const unsigned error = Save(); error != 0) return report("create"), error;
  }
  if (const unsigned error = EnsureLoaded(); error != 0) return report("load"), error;
  return ErrorCode(document_.SetText(section, key, value));
}

unsigned TIniFile::WriteInt(std::string_view section, std::string_view key, int value) {
  return WriteString(section, key, std::to_string(value));
}

unsigned TIniFile::WriteDouble(std::string_view section, std::string_view key, double value,
                               int precision) {
  return WriteString(section, key, sys::Format("%.*f", precision, value));
}

unsigned TIniFile::SaveAs(std::string_view path, IniDocument::SaveOptions options) {
  return ErrorCode(document_.SaveToPath(path, options));
}

unsigned TIniFile::MergeFile(std::string_view path) {
  return ErrorCode(document_.LoadFromPath(path, IniDocument::Load::kMerge));
}

bool TIniFile::HasSection(std::string_view section) {
  return LoadToRead(section, "") && document_.SectionExists(section);
}

bool TIniFile::HasKey(std::string_view section, std::string_view key) {
  return LoadToRead(section, key) && document_.KeyExists(section, key);
}

bool TIniFile::SectionHasDuplicates(std::string_view section) {
  return LoadToRead(section, "") && !document_.ListDuplicates(section).empty();
}

std::string TIniFile::DuplicateReport() const {
  std::string report;
  for (const std::string& section : document_.ListSections()) report += DuplicateReport(section);
  return report.empty() ? report : "The following sections and keys are duplicated: \n" + report;
}

std::string TIniFile::DuplicateReport(std::string_view section) const {
  std::string report;
  for (const std::string& key : document_.ListDuplicates(section)) report += "    " + key + '\n';
  return report.empty() ? report : '[' + std::string(section) + "]\n" + report;
}
