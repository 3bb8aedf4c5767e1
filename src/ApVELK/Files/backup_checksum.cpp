#include "ApVELK/Files/backup_checksum.h"

#include <algorithm>
#include <cstring>

#include "ApVELK/Files/unexported.h"
#include "ApVELK/workflow.h"
#include "System/file.h"

namespace {

// A map file is the checksum, 8 zeros, this header and the entries of one kind after the other.
constexpr std::size_t kPrefixSize = 12;
constexpr const char* kKinds[] = {"iApBootNum",  "iApCleanNum", "iMdBootNum", "iMdCleanNum",
                                  "iMdImpntNum", "iMdCoreNum",  "iMdDataNum"};
struct File_Title_Header {
  std::int16_t counts[std::size(kKinds)];
  std::int32_t iFileBufLen;
  std::int32_t BackupFlag;
};
static_assert(offsetof(File_Title_Header, iFileBufLen) == 16 && sizeof(File_Title_Header) == 24);
constexpr std::size_t kEntrySize = 140, kNameOffset = 12, kNameSize = 128;

bool Complain(const HandleTrace& trace, const char* text) {
  trace.Info().Print("%s", text);
  return false;
}

bool NVM_ConvertFileName(const HandleTrace& trace, std::string& map) {
  File_Title_Header header;
  std::size_t offset = kPrefixSize + sizeof header;
  if (map.size() < offset) return false;
  std::memcpy(&header, &map[kPrefixSize], sizeof header);
  std::size_t entries = 0;
  for (std::size_t kind = 0; kind < std::size(kKinds); ++kind) {
    trace.Info().Print("File_Title_Header %s(%d)", kKinds[kind], header.counts[kind]);
    entries += std::max<int>(header.counts[kind], 0);
  }
  trace.Info().Print("File_Title_Header iFileBufLen(%d)", header.iFileBufLen);
  trace.Info().Print("File_Title_Header BackupFlag(%d)", header.BackupFlag);
  if (entries > (map.size() - offset) / kEntrySize) return false;

  for (; entries > 0; --entries, offset += kEntrySize) {
    std::string name = "/data" + TextOf({&map[offset + kNameOffset], kNameSize});
    if (name.size() >= kNameSize) return false;
    trace.Info().Print("after convert:FileOp_BackupData (%s)", name.c_str());
    name.resize(kNameSize);
    map.replace(offset + kNameOffset, kNameSize, name);
  }
  return true;
}

}  // namespace

std::optional<std::uint32_t> FileOp_ComputeCheckSum(const HandleTrace& trace,
                                                    const std::string& data_path) {
  const auto size = sys::FileExists(data_path) ? sys::FileSize(data_path) : std::nullopt;
  const sys::Stream file(size ? sys::OpenFile(data_path, "rb") : nullptr);
  if (file == nullptr) {
    Complain(trace, "FileOp_ComputeCheckSum cannot open data file");
    return std::nullopt;
  }
  std::uint32_t sum = 0;
  for (std::uint64_t offset = 0; offset < *size; offset += sizeof sum) {
    std::uint32_t word = 0;
    const std::size_t wanted = std::min<std::uint64_t>(sizeof word, *size - offset);
    if (std::fread(&word, 1, wanted, file.get()) != wanted) {
      Complain(trace, "FileOp_ComputeCheckSum cannot read checksum data");
      return std::nullopt;
    }
    // Whole words take turns; the last bytes are always added.
    const bool is_added = wanted < sizeof word || offset / sizeof word % 2 == 1;
    sum = is_added ? sum + word : sum ^ word;
  }
  return sum ^ static_cast<std::uint32_t>(*size);
}

std::optional<std::uint32_t> FileOp_GetCheckSum(const HandleTrace& trace,
                                                const std::string& map_path) {
  const sys::Stream file(sys::FileExists(map_path) ? sys::OpenFile(map_path, "rb") : nullptr);
  std::uint32_t sum;
  if (file != nullptr && std::fread(&sum, sizeof sum, 1, file.get()) == 1) return sum;
  Complain(trace, file == nullptr ? "FileOp_GetCheckSum cannot open/create map data"
                                  : "FileOp_GetCheckSum cannot read checksum data");
  return std::nullopt;
}

bool NVM_IsCheckSum(const HandleTrace& trace, const std::string& map_path,
                    const std::string& data_path) {
  const auto saved = FileOp_GetCheckSum(trace, map_path);
  if (!saved) return Complain(trace, "[FileOp_RestoreData_All] GetCheckSum Fail !");
  const auto computed = FileOp_ComputeCheckSum(trace, data_path);
  if (!computed) return false;
  trace.Info().Print("FileOp_CheckSum:saved:%x,computed:%x", *saved, *computed);
  return saved == computed || Complain(trace, "check sum not match!");
}

bool NVM_SetCheckSum(const HandleTrace& trace, const std::string& map_path,
                     std::uint32_t checksum) {
  trace.Info().Print("set check sum:map file:%s", map_path.c_str());
  std::optional<std::string> map = sys::ReadWholeFile(map_path);
  if (!map) return Complain(trace, "Error NVM_SetCheckSum read map data");
  map->insert(0, kPrefixSize, '\0');
  std::memcpy(map->data(), &checksum, sizeof checksum);
  if (!NVM_ConvertFileName(trace, *map)) return Complain(trace, "convert File Name Fail");
  if (!sys::ReplaceFile(map_path, *map))
    return Complain(trace, "Error NVM_SetCheckSum write map data");
  trace.Info().Print("Set Check Sum OK");
  return true;
}
