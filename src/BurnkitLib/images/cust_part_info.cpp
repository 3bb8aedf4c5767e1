#include "BurnkitLib/images/cust_part_info.h"

#include <algorithm>
#include <cerrno>
#include <vector>

#include "BurnkitLib/host/ini_reader.h"
#include "BurnkitLib/host/trace.h"
#include "BurnkitLib/images/layout_enums.h"
#include "BurnkitLib/images/partition_defaults.h"
#include "BurnkitLib/images/rom_file.h"
#include "System/file.h"

namespace burnkit {
namespace {

struct Section {
  std::string scatter, prefix, rom_type, oper_type, suffix;
};
constexpr std::pair<const char*, std::string Section::*> kKeys[] = {
    {"scatter", &Section::scatter},   {"prefix", &Section::prefix},
    {"rom_type", &Section::rom_type}, {"oper_type", &Section::oper_type},
    {"suffix", &Section::suffix},
};

bool ParseSection(const IniReader& file, size_t number, Section* section) {
  const std::string name = "CustPart" + std::to_string(number);
  for (const auto& [key, member] : kKeys) {
    const std::string& value = section->*member = file.GetValue(name, key, "");
    if (value.empty()) {
      FuncTrace(TraceKind::kWarning)
          .Print("value() of key(%s) is NOT found in section(%s)!", key, name.c_str());
      return false;
    }
    FuncTrace().Print("section(%s), key(%s), value(%s).", name.c_str(), key, value.c_str());
  }
  return true;
}

// All sections, or none.
std::vector<Section> ParseAll(const IniReader& file) {
  std::vector<Section> sections(file.CountSections());
  bool is_complete = true;
  for (size_t i = 0; i < sections.size(); ++i)
    is_complete &= ParseSection(file, i + 1, &sections[i]);
  return is_complete ? sections : std::vector<Section>();
}

// A word that isn't known ends the file for this one table.
std::map<std::string, uint32_t> TypesOf(const std::vector<Section>& sections,
                                        std::string Section::*word,
                                        uint32_t (*convert)(std::string_view), uint32_t unknown) {
  std::map<std::string, uint32_t> types;
  for (const Section& section : sections) {
    const uint32_t type = convert(section.*word);
    if (type == unknown) {
      FuncTrace(TraceKind::kWarning)
          .Print("%s: unknown type(%s), the types of later sections don't count.",
                 section.scatter.c_str(), (section.*word).c_str());
      break;
    }
    types[section.scatter] = type;
  }
  return types;
}

template <class Value, class Default>
Default Query(const std::map<std::string, Value>& table, const std::string& partition,
              Default (*built_in)(std::string_view)) {
  const auto found = table.find(partition);
  return found == table.end() ? built_in(partition) : found->second;
}

// The pieces of a list with commas; a partition without a list has one that says so.
template <class Predicate>
bool AnyPiece(std::string_view list, Predicate matches) {
  if (list.empty()) list = "Unknown";
  for (size_t begin = 0, end = 0; begin < list.size(); begin = end + 1) {
    end = std::min(list.find(',', begin), list.size());
    if (end != begin && matches(list.substr(begin, end - begin))) return true;
  }
  return false;
}

}  // namespace

const RomCustPartInfo& RomCustPartInfo::Instance() {
  static const auto* const instance = new RomCustPartInfo(sys::ProgramFolder() + "CustPT.ini");
  return *instance;
}

RomCustPartInfo::RomCustPartInfo(const std::string& path) {
  const IniReader file(path);
  if (!file.IsFileExist()) {
    FuncTrace(TraceKind::kError)
        .Print("Cfg file(%s) could NOT be opened, error code(%d)!", path.c_str(), errno);
  }
  const std::vector<Section> sections = ParseAll(file);
  for (const Section& section : sections) {
    m_prefixes[section.scatter] = section.prefix;
    m_suffixes[section.scatter] = section.suffix;
  }
  m_oper_types =
      TypesOf(sections, &Section::oper_type, StrToPartitionOperation, UNKNOWN_PARTITION_OPERATION);
  m_rom_types = TypesOf(sections, &Section::rom_type, StrToRomType, UNKNOWN_ROM);
}

uint32_t RomCustPartInfo::OperType(const std::string& partition) const {
  return Query(m_oper_types, partition, RomOperType);
}

uint32_t RomCustPartInfo::DefaultType(const std::string& partition) const {
  return Query(m_rom_types, partition, RomDefaultType);
}

bool RomCustPartInfo::IsImagePrefixMatched(std::string_view file_name,
                                           const std::string& partition) const {
  return AnyPiece(Query(m_prefixes, partition, ImagePrefix),
                  [&](std::string_view prefix) { return file_name.starts_with(prefix); });
}

// Only where a suffix occurs first does it count.
bool RomCustPartInfo::IsImageSuffixMatched(std::string_view file_name,
                                           const std::string& partition) const {
  return AnyPiece(Query(m_suffixes, partition, ImageSuffix), [&](std::string_view suffix) {
    return file_name.ends_with(suffix) &&
           file_name.find(suffix) + suffix.size() == file_name.size();
  });
}

}  // namespace burnkit
