// What an installation says of partitions in its "CustPT.ini", laid over partition_defaults.h. Text
// layouts go by it.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>

namespace burnkit {

class RomCustPartInfo {
 public:
  // With the file beside the program, as it was at the first call. Any thread may ask.
  static const RomCustPartInfo& Instance();
  // Nothing counts of a file with an incomplete section.
  explicit RomCustPartInfo(const std::string& path);

  uint32_t OperType(const std::string& partition) const;
  uint32_t DefaultType(const std::string& partition) const;
  // A file is a partition's image when its name has one of the prefixes and none of the suffixes.
  bool IsImagePrefixMatched(std::string_view file_name, const std::string& partition) const;
  bool IsImageSuffixMatched(std::string_view file_name, const std::string& partition) const;

 private:
  std::map<std::string, std::string> m_prefixes, m_suffixes;
  std::map<std::string, uint32_t> m_oper_types, m_rom_types;
};

}  // namespace burnkit
