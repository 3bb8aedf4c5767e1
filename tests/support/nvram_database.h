// The NVRAM database of the simulated phone, simulator/phone/nvram.xml, and variants of it.
#pragma once

#include <initializer_list>
#include <string>
#include <string_view>
#include <utility>

#include "System/file.h"
#include "support/scratch_folder.h"

extern const char kNvramDatabase[];
inline constexpr char kAudioLid[] = "NVRAM_EF_AUDIO_LID";      // 0x1234; 2 records of 32 bytes
inline constexpr char kBarcodeLid[] = "NVRAM_EF_BARCODE_LID";  // 9; 16 plain bytes
inline constexpr char kWideLid[] = "NVRAM_EF_WIDE_LID";        // 0x11234; 4 bytes

// Writes it with some texts replaced, and gives the path.
inline std::string ChangedNvramDatabase(
    const ScratchFolder& folder,
    std::initializer_list<std::pair<std::string_view, std::string_view>> changes) {
  std::string xml = sys::ReadWholeFile(kNvramDatabase).value();
  for (const auto& [from, to] : changes) xml.replace(xml.find(from), from.size(), to);
  return folder.Write("changed.xml", xml);
}
