#include "BurnkitLib/images/rom_file.h"

#include "BurnkitLib/images/layout_enums.h"
#include "System/text.h"

namespace burnkit {

std::string_view RomFile::BaseName() const {
  std::string_view name = m_name;
  ParsePartitionType(&name);
  return name;
}

bool RomFile::IsPreloader() const { return sys::EqualsIgnoringCase(BaseName(), "PRELOADER"); }

uint64_t GetRomFileRealLen(const RomFile& rom) {
  std::array<uint8_t, Unsparse::kFileHeader> head;
  Unsparse sparse;
  if (rom.m_flu.length() >= head.size() && rom.m_flu.GetDLFileContentByOffset(0, head)) {
    sparse.Feed(head);
  }
  return sparse.expanded_size().value_or(rom.m_flu.length());
}

}  // namespace burnkit
