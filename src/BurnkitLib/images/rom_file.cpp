#include "BurnkitLib/images/rom_file.h"

#include "BurnkitLib/images/layout_enums.h"
#include "BurnkitLib/images/signed_image.h"
#include "System/text.h"

namespace burnkit {

std::string_view RomFile::BaseName() const {
  std::string_view name = m_name;
  ParsePartitionType(&name);
  return name;
}

bool RomFile::IsPreloader() const { return sys::EqualsIgnoringCase(BaseName(), "PRELOADER"); }

bool RomFile::IsMainCode() const {
  return m_rom_type != SV5_BL_BIN && sys::EqualsIgnoringCase(m_name, "ROM");
}

uint64_t GetRomFileRealLen(const RomFile& rom) {
  const FileLoadUnit content = WithoutSecurityData(rom.m_flu);
  std::array<uint8_t, Unsparse::kFileHeader> head;
  Unsparse sparse;
  if (content.length() >= head.size() && content.GetDLFileContentByOffset(0, head)) {
    sparse.Feed(head);
  }
  return sparse.expanded_size().value_or(content.length());
}

}  // namespace burnkit
