// The voltages and switches of "brom.ini" and "option.ini", which lie beside the host program.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "BurnkitLib/host/ini_reader.h"

namespace burnkit {

// Read when it is made. What is missing or can't be read has its default; a blow refuses the latter
// (FindTypo).
class EfuseOption {
 public:
  // The chip's section of brom.ini names a section for each.
  enum Group { kWriteOption, kReadOption, kVerifyOption, kDebugOption, kExtraOption };

  struct Voltage {
    uint32_t number;  // millivolts, or
    bool is_percent;  // of the core voltage that the chip has
  };
  struct ExtraReg {
    uint32_t address, value;
  };

  explicit EfuseOption(uint32_t model);  // 2690

  // The files are looked for there from now on, in any thread; empty for the program's folder.
  static void UseFolder(std::string folder);

  // Tells the log where the options of a blow were looked for.
  void TellPlace() const;

  uint32_t GetOption(Group group, const std::string& key, uint32_t default_value) const;
  std::optional<Voltage> GetVoltage(Group group, const std::string& key) const;
  // Up to the first line that is neither an option nor "0x... = 0x...".
  std::vector<ExtraReg> GetExtraRegs() const;

  bool EnableECC() const { return GetOption(kWriteOption, "EnableECC", 1) != 0; }
  bool AllowEmptyWrite() const { return GetOption(kDebugOption, "AllowEmptyWrite", 0) != 0; }
  bool IgnoreBrokenMark() const { return GetOption(kDebugOption, "IgnoreBrokenMark", 0) != 0; }
  bool IsBlownByBrom() const;  // which then sees to the voltages
  bool IsChipVariant() const;  // a QX3230 whose PMIC isn't asked what it is

  // What is wrong with the options of a blow: a file or a line that can't be read, a name in other
  // letters, an option in a section where it doesn't count, or a value that isn't a whole number,
  // or a percentage of vCore. Above all, no EnableECC=0 may be lost: the fuse that it forbids would
  // burn.
  std::optional<std::string> FindTypo() const;

 private:
  std::string SectionOf(Group group) const;
  IniReader::KeyList RegisterLines() const;

  std::optional<std::string> TypoOf(const std::string& section, const std::string& key,
                                    const std::string& text) const;
  std::vector<std::string> SectionsOfBlow() const;
  bool IsOfBlow(const std::string& section) const;
  bool IsLost(const std::string& section, std::string_view key) const;
  bool IsMeantForWriting(const std::string& section) const;

  const std::string m_chip_section;
  const IniReader m_brom_ini, m_option_ini;
};

}  // namespace burnkit
