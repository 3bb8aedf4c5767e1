#include "BurnkitLib/images/rom_file.h"

#include <algorithm>
#include <array>

#include "BurnkitLib/images/layout.h"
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

STATUS_E CheckWhole(const RomFile& rom) {
  if (rom.m_flu.IsDLByPkg() && IsRemoteFile(rom.m_flu.filepath())) return S_DONE;
  const FileLoadUnit content = WithoutSecurityData(rom.m_flu);
  const std::unique_ptr<Iv_FileMgr> file = content.Open();
  // What fills up an odd length isn't in the file.
  const uint64_t length = std::min(content.length(), rom.m_flu.file_length());
  Unsparse sparse;
  for (uint64_t offset = 0; offset < length;) {
    std::array<uint8_t, 64> buffer;
    const auto piece = std::span(buffer).first(std::min<uint64_t>(buffer.size(), length - offset));
    if (!(file ? file->ReadDataFromFile(offset, piece.data(), static_cast<uint32_t>(piece.size()))
               : content.GetDLFileContentByOffset(offset, piece))) {
      break;
    }
    sparse.Feed(piece);
    offset += piece.size();
    offset += sparse.Skip(length - offset);
    if (!sparse.IsCutShort()) return S_DONE;
  }
  return sparse.IsCutShort() ? RefuseCutImage(rom) : S_DONE;
}

STATUS_E RefuseCutImage(const RomFile& rom) {
  return RefuseRom(S_BKHND_FILE_LOAD_FAIL, rom,
                   "the sparse image " + rom.m_flu.filepath() + " is cut short.");
}

}  // namespace burnkit
